// The Projector Configuration panel, operated in its window.
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/placement/choice_ids.h"
#include "host/attributes/attribute_manager.h"
#include "host/dialogs/desktop.h"
#include "host/driver/window_driver.h"
#include "host/plugins/commands.h"
#include "host/system/answers.h"
#include "host/system/console.h"
#include "plugin/configuration/config_fields.h"
#include "plugin/configuration/configuration.h"
#include "tests/support/small_catalogue.h"

namespace kavel {
namespace {

using Texts = std::vector<std::string>;

// Drives the configuration panel as a user would and then checks the projectors' containers,
// names, attributes and undo steps. A test adds projectors, selects them and opens the panel by
// its command; gadgets are then operated through a window driver, and Apply writes the pending
// edits and closes the panel. Pending edits show in the label of the Apply button, so "Apply (2)"
// means two changes and a bare "Apply" means none. Settle lets the host catch up after a selection
// or an edit, and has to run before the result is read. Projectors that are created later come
// earlier in the document, which decides which of several selected ones is shown.
class Panel : public SmallCatalogue {
 protected:
  static host::WindowDriver Window() { return host::WindowDriver(kProjectorConfigCommand); }
  static bool IsOpen() { return host::IsWindowOpen(kProjectorConfigCommand); }

  // Replaces the selection: the null call clears it, then the objects are added one by one. Settle
  // comes last so that an open panel has followed the new selection before the caller reads it.
  void Select(std::initializer_list<host::BaseObject*> objects) {
    document_->SetActiveObject(nullptr);
    for (host::BaseObject* object : objects) {
      document_->SetActiveObject(object, host::SelectionMode::kAdd);
    }
    Settle();
  }
  host::WindowDriver OpenFor(std::initializer_list<host::BaseObject*> objects) {
    Select(objects);
    EXPECT_TRUE(host::CallCommand(kProjectorConfigCommand));
    return Window();
  }
  // Also a check in itself: a click on Apply has to close the panel, whether or not edits are
  // pending. A test that wants to go on must therefore open it again.
  static void Apply() {
    Window().Click(CONFIG_APPLY);
    EXPECT_FALSE(IsOpen());
    Settle();
  }

  static std::string Text(std::int32_t gadget) { return Window().State(gadget).text; }
  // Compares whole drawn strings, so "Front" does not match a longer text that contains it.
  static bool Shows(std::int32_t gadget, const std::string& text) {
    return std::ranges::count(Window().DrawnTexts(gadget), text) > 0;
  }
  // Packs the stored frame as x = width, y = height and z = depth, the order of the expected
  // vectors in the tests.
  static host::Vector FrameOf(const host::BaseObject& projector) {
    const host::BaseContainer& data = projector.Data();
    return {Get(data, CUSTOM_FRAME_WIDTH), Get(data, CUSTOM_FRAME_HEIGHT),
            Get(data, CUSTOM_FRAME_DEPTH)};
  }
  // Finds the eye through the field table, so the gadget must have an entry there; the lookup is
  // dereferenced without a check.
  static std::int32_t EyeOf(ConfigGadget field) { return EyeGadget(FindConfigField(field)->eye); }

  // Asks the attribute manager instead of the container, so it tests what the user would see. The
  // result is also false when the manager cannot show the node at all.
  static bool AttributesShow(const host::BaseObject& projector, std::int32_t id) {
    host::AttributeManager manager;
    return manager.ShowNode(projector) && host::WindowDriver(manager).Has(id);
  }
};

TEST_F(Panel, OpensAfterCreationAndFromTheButtonOfItsProjector) {
  host::CreateObject(*document_, kProjectorObject)->SetName("Front");
  EXPECT_FALSE(IsOpen());
  // Creating the projector does not open the panel at once; that happens when the host settles,
  // hence the check for a closed panel just before.
  Settle();
  EXPECT_EQ(Window().DrawnTexts(CONFIG_HEADER), (Texts{"Custom", "Front"}));
  EXPECT_FALSE(Window().State(CONFIG_APPLY).enabled);
  Window().Click(CONFIG_CLOSE);

  host::BaseObject& unselected = AddModel("Ten");
  unselected.SetName("Side");
  // The button opens the panel for its own projector even though another one is selected.
  host::PressButton(unselected, BUTTON_CONFIGURE);
  EXPECT_EQ(Window().DrawnTexts(CONFIG_HEADER), (Texts{"Database", "Side"}));
  Window().Choose(CONFIG_FRAME, "Custom frame");
  Window().ClickCloseBox();

  Settle();
  // A restored layout has no button behind it, so the panel goes back to Front and not to Side,
  // which it showed last.
  ASSERT_TRUE(host::RestoreCommandLayout(kProjectorConfigCommand));
  EXPECT_TRUE(Shows(CONFIG_HEADER, "Front"));
}

TEST_F(Panel, ApplyWritesAllSelectedProjectorsInOneUndoStep) {
  host::BaseObject& first = AddCustom();
  host::BaseObject& second = AddCustom();
  auto window =
      OpenFor({&first, &second, document_->InsertObject(host::BaseObject::Alloc(host::Onull))});
  EXPECT_TRUE(Shows(CONFIG_HEADER, "2 selected"));
  window.Choose(CONFIG_TYPE, "From database");
  window.Choose(CONFIG_BRAND, "Maker");
  EXPECT_TRUE(Shows(CONFIG_SPEC_SHEET, "2000 x 1000"));
  EXPECT_FALSE(window.State(CONFIG_ACCESSORY).visible);
  // The first two choices are the fixed ones, no frame and a custom frame, so index 2 is the first
  // frame from the catalogue.
  window.Choose(CONFIG_FRAME, window.State(CONFIG_FRAME).choices.at(2).text.Utf8());
  EXPECT_TRUE(Shows(CONFIG_SPEC_SHEET, "4 / N.C"));
  // Three choices give a count of 4, because the brand brought a model with it, as the spec sheet
  // showed before the frame was chosen.
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply (4)");

  const std::size_t steps = document_->GetUndoSteps();
  Apply();
  for (const host::BaseObject* projector : {&first, &second}) {
    EXPECT_EQ(Get(projector->Data(), PROJECTOR_FRAME_CHOICE), ChoiceIdFromDatabaseId(kFrame));
    EXPECT_EQ(Get(projector->Data(), SUMMARY_MATRIX), "2000 x 1000");
    EXPECT_TRUE(projector->GetName().Utf8().starts_with("Maker Ten"));
  }
  // One step for both projectors means that a single undo has to turn both back into custom ones.
  EXPECT_EQ(document_->GetUndoSteps(), steps + 1);
  ASSERT_TRUE(document_->DoUndo());
  EXPECT_TRUE(IsCustom(first.Data()) && IsCustom(second.Data()));
}

TEST_F(Panel, ADoubleClickAppliesTheModelWithoutTheFrameThatItLacks) {
  host::BaseObject& projector = AddModel("Ten");
  Edit(projector, PROJECTOR_FRAME_CHOICE, ChoiceIdFromDatabaseId(kFrame));
  auto window = OpenFor({&projector});
  // The double click selects and applies in one gesture, so the Apply button is not touched and
  // the panel must already be closed on the next line.
  window.DoubleClick(CONFIG_MODEL_LIST, window.FindText(CONFIG_MODEL_LIST, "Bare")->Centre());
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_MODEL), kModelWithoutLenses);
  // The frame was stored for Ten and Bare does not offer it, so it must be reset together with the
  // model change.
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_FRAME_CHOICE), kNoFrameChoice);
}

TEST_F(Panel, ASeriesNarrowsTheModels) {
  // Setting the series to the model's own id puts the two models into different series, so that
  // the panel opens on a list of one.
  UpdateCatalogue(
      R"(INSERT INTO Series (IdSerie, IdBrand, Label) VALUES (1, 1, 'Hall'), (2, 1, 'Studio');
                     UPDATE Projectors SET IdSerie = IdProjector)");
  auto window = OpenFor({&AddModel("Ten")});
  EXPECT_EQ(window.DrawnTexts(CONFIG_MODEL_LIST), (Texts{"Ten", "MODEL", "1"}));
  window.ClickText(CONFIG_SERIES_LIST, "All");
  EXPECT_EQ(window.DrawnTexts(CONFIG_MODEL_LIST), (Texts{"Ten", "Bare", "MODEL", "2"}));
  // The series is a filter of the list and not a property of the projector, so changing it leaves
  // nothing to apply.
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply");
}

TEST_F(Panel, TheCustomFormReachesItsParameters) {
  host::BaseObject& projector = AddModel("Ten");
  // Writes raw values that the form has to interpret: a depth of 0 shows as the default 110, and a
  // shift of 30 is read as a percentage and shows as 0.3.
  Set(*projector.GetDataInstance(), CUSTOM_BODY_DEPTH, 0);
  Set(*projector.GetDataInstance(), CUSTOM_SHIFT_LEFT, 30);
  auto window = OpenFor({&projector});
  window.Choose(CONFIG_TYPE, "Custom");
  EXPECT_EQ(Text(CONFIG_BODY_DEPTH), "110");
  EXPECT_EQ(Text(CONFIG_SHIFT_LEFT), "0.3");
  EXPECT_FALSE(window.State(CONFIG_LENS_L2).visible);
  window.Choose(CONFIG_LENS_TYPE, "90 degrees");
  EXPECT_EQ(Text(FieldLabelGadget(CONFIG_LENS_L1)), "L1 (cm)");
  EXPECT_FALSE(window.State(CONFIG_LENS_L3).visible);
  // A decimal comma is accepted, so this is stored as 12.5.
  window.Enter(CONFIG_LENS_L2, "12,5");
  window.Enter(CONFIG_MATRIX_WIDTH, "4096");
  // Text that is no number leaves the field at its old value; the lumens are still 5000 after
  // Apply and do not count as a change.
  window.Enter(CONFIG_LUMENS, "bright");
  window.Enter(CONFIG_SHIFT_UP, "60");
  window.Click(CONFIG_FRAME_ENABLED);
  // The six are the type, the lens type, L2, the matrix width, the upward shift and the frame. The
  // interpreted depth and left shift are not counted, as nobody edited them.
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply (6)");
  Apply();

  const host::BaseContainer& data = projector.Data();
  EXPECT_EQ(Get(data, CUSTOM_LENS_L2), 12.5);
  EXPECT_EQ(Get(data, SUMMARY_MATRIX), "4096 x 1080");
  EXPECT_EQ(Get(data, CUSTOM_LUMENS), 5000);
  EXPECT_DOUBLE_EQ(Get(data, CUSTOM_SHIFT_UP), 0.6);
  EXPECT_DOUBLE_EQ(Get(data, CUSTOM_SHIFT_LEFT), 0.3);
  EXPECT_EQ(Get(data, PROJECTOR_FRAME_CHOICE), kCustomFrameChoice);
  EXPECT_FALSE(Get(data, DISPLAY_THROW_RANGE));
}

// A fresh custom frame is 1.2 times the body: 80 x 40 x 110 gives 96 x 48 x 132. An existing frame
// keeps its own ratio when the body changes: height 50 around 40 is 1.25, so a body height of 90
// gives 112.5. A typed frame size wins over both, as with width 60 where the body of 100 would
// have led to 120. Edits that do not concern the body leave the frame as it is.
TEST_F(Panel, ACustomFrameFollowsTheBodyExceptWhereItWasTyped) {
  struct Gesture {
    bool framed;  // beforehand: 96 x 50 x 130 around the body of 80 x 40 x 110
    std::vector<std::pair<ConfigGadget, const char*>> typed;
    host::Vector frame;
    // The second projector receives the typed values but keeps its own body width, so its fitted
    // frame is 50 x 1.2 = 60 wide. Where the body or frame width itself is typed, both end up
    // equal.
    host::Vector other;  // of a second selected projector, whose body is 50 wide
  };
  const Gesture gestures[] = {
      {false, {}, {96, 48, 132}, {60, 48, 132}},
      {false, {{CONFIG_BODY_HEIGHT, "90"}}, {96, 108, 132}, {60, 108, 132}},
      {false, {{CONFIG_FRAME_DEPTH, "150"}}, {96, 48, 150}, {60, 48, 150}},
      {true, {{CONFIG_BODY_HEIGHT, "90"}}, {96, 112.5, 130}, {60, 112.5, 130}},
      {true,
       {{CONFIG_BODY_WIDTH, "100"}, {CONFIG_FRAME_WIDTH, "60"}},
       {60, 50, 130},
       {60, 50, 130}},
      {true, {{CONFIG_FRAME_HEIGHT, "70"}}, {96, 70, 130}, {60, 70, 130}},
      {true, {{CONFIG_LUMENS, "7000"}}, {96, 50, 130}, {60, 50, 130}},
  };
  for (const Gesture& gesture : gestures) {
    SCOPED_TRACE(&gesture - gestures);
    host::BaseObject& other = AddCustom();
    // Created after the other one, so that this is the projector that the panel shows and the
    // other merely receives the changes.
    host::BaseObject& projector = AddCustom();
    Edit(other, CUSTOM_BODY_WIDTH, 50);
    for (host::BaseObject* object : {&projector, &other}) {
      if (!gesture.framed) continue;
      Edit(*object, PROJECTOR_FRAME_CHOICE, kCustomFrameChoice);
      // Only height and depth are set apart from the fitted values; the width stays at 96 or 60.
      Edit(*object, CUSTOM_FRAME_HEIGHT, 50);
      Edit(*object, CUSTOM_FRAME_DEPTH, 130);
    }
    auto window = OpenFor({&projector, &other});
    // The frame is switched on before anything is typed, so the unframed cases also test that a
    // new frame follows later body edits.
    if (!gesture.framed) window.Click(CONFIG_FRAME_ENABLED);
    for (const auto& [gadget, text] : gesture.typed) window.Enter(gadget, text);
    Apply();
    EXPECT_LT(Length(FrameOf(projector) - gesture.frame), 1e-9);
    EXPECT_LT(Length(FrameOf(other) - gesture.other), 1e-9);
    // Both are removed so that the next gesture starts without projectors from this one.
    document_->DeleteObject(&projector);
    document_->DeleteObject(&other);
  }
}

TEST_F(Panel, ACustomFrameThatWasChosenForAModelFitsTheCustomProjectorsToo) {
  host::BaseObject& custom = AddCustom();
  // The shown projector is a model, so no body size is on display that could serve the custom one;
  // its frame has to come from its own body.
  OpenFor({&AddModel("Ten"), &custom}).Choose(CONFIG_FRAME, "Custom frame");
  Apply();
  EXPECT_LT(Length(FrameOf(custom) - host::Vector(96, 48, 132)), 1e-9);
}

// Selects projectors that differ in type, model and frame, and changes one thing at a time. Each
// must keep what was not changed, and must ignore a change that does not fit it.
TEST_F(Panel, TheOtherProjectorsGetOnlyWhatWasChanged) {
  host::BaseObject& custom = AddCustom();
  host::BaseObject& bare = AddModel("Bare");
  host::BaseObject& ten = AddModel("Ten");
  Edit(custom, PROJECTOR_FRAME_CHOICE, kCustomFrameChoice);
  Edit(custom, CUSTOM_BODY_WIDTH, 50);
  // Returns two numbers for each projector: its model, with 0 for a custom one, and the frame that
  // is in effect. Ten is the one shown.
  const auto apply = [&](std::int32_t combo, const char* choice) {
    OpenFor({&ten, &bare, &custom}).Choose(combo, choice);
    EXPECT_EQ(Text(CONFIG_APPLY), "Apply (1)");
    Apply();
    std::vector<std::int32_t> kept;
    for (const host::BaseObject* projector : {&ten, &bare, &custom}) {
      const host::BaseContainer& data = projector->Data();
      kept.push_back(IsCustom(data) ? 0 : Get(data, PROJECTOR_MODEL));
      kept.push_back(EffectiveFrameChoice(data));
    }
    return kept;
  };
  const std::int32_t frame = ChoiceIdFromDatabaseId(kFrame);
  // Only one of the models offers this frame.
  EXPECT_EQ(
      apply(CONFIG_FRAME, "Frame (Full frame)"),
      (std::vector{kModel, frame, kModelWithoutLenses, kNoFrameChoice, 0, kCustomFrameChoice}));
  EXPECT_EQ(apply(CONFIG_FRAME, "Custom frame"),
            (std::vector{kModel, kCustomFrameChoice, kModelWithoutLenses, kCustomFrameChoice, 0,
                         kCustomFrameChoice}));
  // The body is 50 wide, so the frame is 50 x 1.2 = 60; the size was not copied from Ten.
  EXPECT_EQ(FrameOf(custom).x, 60);

  host::BaseObject& unframed = AddModel("Ten");
  host::BaseObject& shown = AddCustom();
  auto window = OpenFor({&shown, &unframed, &ten, &custom});
  window.Enter(CONFIG_LUMENS, "7000");
  window.Click(EyeOf(CONFIG_LUMENS));
  window.Click(CONFIG_FRAME_ENABLED);
  window.Enter(CONFIG_FRAME_HEIGHT, "60");
  Apply();
  for (const host::BaseObject* model : {&ten, &unframed}) {
    // The typed height of 60 reaches both models, while width and depth stay fitted to the model's
    // body. One of them had a custom frame already and the other had none, yet they end up equal.
    EXPECT_LT(Length(FrameOf(*model) - host::Vector(57.6, 60, 67.2)), 1e-9);
  }
  EXPECT_EQ(Get(custom.Data(), CUSTOM_LUMENS), 7000);
  // The shown projector has a body 80 wide, but that field was not edited, so the 50 must survive.
  // Likewise only the eye that was clicked shows its parameter.
  EXPECT_EQ(Get(custom.Data(), CUSTOM_BODY_WIDTH), 50);
  EXPECT_EQ(Get(ten.Data(), SUMMARY_MATRIX), "2000 x 1000");
  EXPECT_TRUE(AttributesShow(custom, CUSTOM_LUMENS.id));
  EXPECT_FALSE(AttributesShow(custom, CUSTOM_BODY_WIDTH.id));
}

TEST_F(Panel, AChosenModelReachesAllSelectedProjectorsWithoutTheFrameThatItLacks) {
  host::BaseObject& custom = AddCustom();
  host::BaseObject& framed = AddModel("Ten");
  host::BaseObject& shown = AddModel("Ten");
  // The framed projector is not the shown one, so the panel never displays this frame; Apply still
  // has to drop it when the model becomes Bare.
  Edit(framed, PROJECTOR_FRAME_CHOICE, ChoiceIdFromDatabaseId(kFrame));
  auto window = OpenFor({&shown, &framed, &custom});
  window.ClickText(CONFIG_MODEL_LIST, "Bare");
  Apply();
  for (const host::BaseObject* projector : {&shown, &framed, &custom}) {
    EXPECT_FALSE(IsCustom(projector->Data()));
    EXPECT_EQ(Get(projector->Data(), PROJECTOR_MODEL), kModelWithoutLenses);
    EXPECT_EQ(Get(projector->Data(), PROJECTOR_FRAME_CHOICE), kNoFrameChoice);
  }
}

TEST_F(Panel, AnotherTypeLeavesEachProjectorItsOwnMachine) {
  host::BaseObject& custom = AddCustom();
  host::BaseObject& bare = AddModel("Bare");
  host::BaseObject& ten = AddModel("Ten", "Wide");  // the last one is shown
  Edit(custom, CUSTOM_LUMENS, 31000);
  Edit(custom, PROJECTOR_FRAME_CHOICE, kCustomFrameChoice);
  Edit(custom, CUSTOM_FRAME_HEIGHT, 70);
  const auto apply = [&](const char* type) {
    OpenFor({&ten, &bare, &custom}).Choose(CONFIG_TYPE, type);
    // Kept as an object of its own and not as a reference, since the caller compares it with the
    // container after Apply.
    const host::BaseContainer before = custom.Data();
    EXPECT_EQ(Text(CONFIG_APPLY), "Apply (1)");
    Apply();
    return before;
  };
  const auto models = [&] {
    std::vector<std::int32_t> found;
    for (const host::BaseObject* projector : {&ten, &bare, &custom}) {
      const host::BaseContainer& data = projector->Data();
      found.push_back(IsCustom(data) ? 0 : Get(data, PROJECTOR_MODEL));
    }
    return found;
  };

  const host::BaseContainer described = apply("Custom");
  EXPECT_EQ(models(), (std::vector{0, 0, 0}));
  // The projector was custom already, so the whole container must be unchanged, including the
  // 31000 lumens and the frame height of 70.
  EXPECT_EQ(custom.Data(), described);
  EXPECT_EQ(Get(ten.Data(), CUSTOM_LUMENS), 5000);

  // Only the one that never had a model gets the shown one.
  apply("From database");
  // Ten and Bare return to the models they had before, and Ten to its wide lens. The custom values
  // are kept as well, which the next change of type proves.
  EXPECT_EQ(models(), (std::vector{kModel, kModelWithoutLenses, kModel}));
  EXPECT_EQ(Get(ten.Data(), PROJECTOR_LENS), kWideLens);
  apply("Custom");
  EXPECT_EQ(Get(custom.Data(), CUSTOM_LUMENS), 31000);
  EXPECT_LT(Length(FrameOf(custom) - host::Vector(96, 70, 132)), 1e-9);

  // Each Apply was one step. Two undos take back the last change to custom and the change to the
  // database before it; the third restores the two models and the original custom projector.
  ASSERT_TRUE(document_->DoUndo());
  ASSERT_TRUE(document_->DoUndo());
  EXPECT_EQ(models(), (std::vector{0, 0, 0}));
  ASSERT_TRUE(document_->DoUndo());
  EXPECT_EQ(models(), (std::vector{kModel, kModelWithoutLenses, 0}));
}

TEST_F(Panel, ANewCustomProjectorBecomesAModelOnlyOnceOneIsChosen) {
  host::BaseObject& projector = AddCustom();
  host::BaseObject& other = AddCustom();
  auto window = OpenFor({&projector, &other});
  window.Choose(CONFIG_TYPE, "From database");
  // Without a model the type alone is no change: there is nothing that a database projector could
  // be built from, so the button stays disabled.
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply");
  EXPECT_FALSE(window.State(CONFIG_APPLY).enabled);
  // An eye is a change that can be applied, which enables the button. The type chosen before must
  // not slip in with it, and the projector must still yield a light source.
  window.Click(EyeGadget(EYE_SPEC));
  Apply();
  EXPECT_TRUE(IsCustom(projector.Data()) && IsCustom(other.Data()));
  EXPECT_TRUE(ReadGeneratorLightSource(&projector));

  OpenFor({&projector, &other}).Choose(CONFIG_TYPE, "From database");
  window = Window();
  window.Choose(CONFIG_BRAND, "Maker");
  window.ClickText(CONFIG_MODEL_LIST, "Ten");
  Apply();
  EXPECT_EQ(Get(projector.Data(), SUMMARY_MATRIX), "2000 x 1000");
  EXPECT_EQ(Get(other.Data(), SUMMARY_MATRIX), "2000 x 1000");
}

TEST_F(Panel, LookingAtAnotherModelLeavesTheFrame) {
  host::BaseObject& other = AddModel("Ten");
  host::BaseObject& shown = AddModel("Ten");
  const std::int32_t frame = ChoiceIdFromDatabaseId(kFrame);
  Edit(shown, PROJECTOR_FRAME_CHOICE, frame);
  Edit(other, PROJECTOR_FRAME_CHOICE, frame);
  auto window = OpenFor({&shown, &other});
  window.ClickText(CONFIG_MODEL_LIST, "Bare");
  // Bare does not offer the frame, so the panel shows none while Bare is looked at, but the old
  // choice has to come back with Ten.
  EXPECT_EQ(Text(CONFIG_FRAME), "No frame");
  window.ClickText(CONFIG_MODEL_LIST, "Ten");
  EXPECT_EQ(Text(CONFIG_FRAME), "Frame (Full frame)");
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply");
  // Gives Apply something to write, so that a frame lost on the way through Bare would show up in
  // the containers.
  window.Click(EyeGadget(EYE_SPEC));
  Apply();
  EXPECT_EQ(Get(shown.Data(), PROJECTOR_FRAME_CHOICE), frame);
  EXPECT_EQ(Get(other.Data(), PROJECTOR_FRAME_CHOICE), frame);

  // Nor does a frame that was picked for another model stay behind, or get lost.
  window = OpenFor({&AddModel("Bare")});
  window.ClickText(CONFIG_MODEL_LIST, "Ten");
  window.Choose(CONFIG_FRAME, "Frame (Full frame)");
  window.ClickText(CONFIG_MODEL_LIST, "Bare");
  EXPECT_EQ(Text(CONFIG_FRAME), "No frame");
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply");
  window.ClickText(CONFIG_MODEL_LIST, "Ten");
  EXPECT_EQ(Text(CONFIG_FRAME), "Frame (Full frame)");
  // The two are the model and the frame picked for it. While Bare was shown the same pick was
  // hidden and not counted.
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply (2)");
}

TEST_F(Panel, ApplyLeavesUntouchedFieldsAlone) {
  host::BaseObject& other = AddCustom();
  host::BaseObject& projector = AddCustom();
  Set(*projector.GetDataInstance(), CUSTOM_LENS_L1, 0);
  Edit(projector, CUSTOM_BODY_DEPTH, 60);
  // Gives the offset of the body in the generated geometry. The part must exist among the direct
  // children of the cache, because the search has no other end.
  const auto body = [](const host::BaseObject& object) {
    const host::BaseObject* part = object.GetCache()->GetDown();
    while (part->GetName() != "Body (Custom)") part = part->GetNext();
    return part->GetMl().off;
  };
  const host::Vector place = body(projector);
  auto window = OpenFor({&projector});
  // The stored 0 is displayed as 15. Writing the displayed value back would change a field that
  // nobody touched and could move the body.
  EXPECT_EQ(Text(CONFIG_LENS_L1), "15");
  window.Enter(CONFIG_LUMENS, "7000");
  Apply();
  EXPECT_EQ(Get(projector.Data(), CUSTOM_LENS_L1), 0);
  EXPECT_EQ(body(projector), place);

  // A copy is the same machine.
  OpenFor({&projector, &other});
  // With several projectors selected and no edit pending, Apply copies the shown one to the
  // others. The raw 0 has to be copied too, not the 15 on display.
  Apply();
  EXPECT_EQ(Get(projector.Data(), CUSTOM_LENS_L1), 0);
  EXPECT_EQ(Get(other.Data(), CUSTOM_BODY_DEPTH), 60);
  EXPECT_EQ(body(other), place);
}

TEST_F(Panel, TheFieldsKeepTheLimitsOfTheAttributes) {
  auto window = OpenFor({&AddCustom()});
  struct Entry {
    ConfigGadget field;
    const char* typed;
    const char* shown;
  };
  // Shifts are fractions, but large entries count as percentages: 60 becomes 0.6, and 5000 becomes
  // 50, which is then limited to 10. An entry of 1.2 is taken as it stands. The other rows show
  // that a lower limit need not be positive: the lens offset accepts -5, while the lens centre
  // stops at -2.
  const Entry entries[] = {
      {CONFIG_MATRIX_WIDTH, "0", "1"},       {CONFIG_MATRIX_HEIGHT, "70000", "65536"},
      {CONFIG_BODY_WIDTH, "-80", "1"},       {CONFIG_LUMENS, "-1", "0"},
      {CONFIG_LENS_DIAMETER, "0", "0.1"},    {CONFIG_LENS_OFFSET_X, "-5", "-5"},
      {CONFIG_CENTER_LENS_X, "-3", "-2"},    {CONFIG_SHIFT_UP, "-1", "0"},
      {CONFIG_SHIFT_UP, "60", "0.6"},        {CONFIG_SHIFT_UP, "5000", "10"},
      {CONFIG_SHIFT_LEFT, "10 %", "0.1"},    {CONFIG_SHIFT_LEFT, "1.2", "1.2"},
      {CONFIG_THROW_RATIO_MIN, "0", "0.01"}, {CONFIG_FRAME_WIDTH, "-1", "1"},
  };
  for (const Entry& entry : entries) {
    window.Enter(entry.field, entry.typed);
    // Read before any Apply, so the limits must act when the entry is made.
    EXPECT_EQ(Text(entry.field), entry.shown) << FindConfigField(entry.field)->label;
  }
}

TEST_F(Panel, ShowsTheFirstSelectedProjectorHoweverItIsOpened) {
  host::BaseObject& second = AddCustom();
  host::BaseObject& first = AddCustom();
  first.SetName("First");
  second.SetName("Second");
  // Opens and closes on the second projector first; a panel that held on to its last one would
  // show the wrong header below.
  OpenFor({&second}).ClickCloseBox();
  OpenFor({&first, &second});
  EXPECT_TRUE(Shows(CONFIG_HEADER, "First"));
  Window().ClickCloseBox();

  host::AttributeManager manager;
  ASSERT_TRUE(manager.ShowSelection());
  host::WindowDriver(manager).Click(BUTTON_CONFIGURE);
  EXPECT_TRUE(Shows(CONFIG_HEADER, "First"));
}

// Only the automatic part of a name is replaced, and text that was typed around it stays. The four
// cases are the plain automatic name, one with a prefix, one that lacks the lens but has a suffix,
// and one that is wholly typed.
TEST_F(Panel, AMachineMadeCustomLosesItsAutomaticName) {
  host::BaseObject& automatic = AddModel("Ten", "Wide");
  host::BaseObject& extended = AddModel("Ten", "Wide");
  host::BaseObject& shortened = AddModel("Ten", "Wide");
  host::BaseObject& typed = AddModel("Ten", "Wide");
  extended.SetName("Left: " + extended.GetName().Utf8());
  shortened.SetName("Maker Ten, right");
  typed.SetName("Balcony");
  const auto names = [&] {
    return Texts{automatic.GetName().Utf8(), extended.GetName().Utf8(), shortened.GetName().Utf8(),
                 typed.GetName().Utf8()};
  };
  const auto apply = [&](const char* type) {
    OpenFor({&automatic, &extended, &shortened, &typed}).Choose(CONFIG_TYPE, type);
    Apply();
  };
  apply("Custom");
  EXPECT_EQ(names(), (Texts{"Custom Projector", "Left: Custom Projector", "Custom Projector, right",
                            "Balcony"}));
  document_->DoUndo();
  EXPECT_EQ(names(),
            (Texts{"Maker Ten – Wide", "Left: Maker Ten – Wide", "Maker Ten, right", "Balcony"}));
  apply("Custom");
  apply("From database");
  // The shortened name returns with its lens, because the full automatic name now takes the place
  // of "Custom Projector".
  EXPECT_EQ(names(), (Texts{"Maker Ten – Wide", "Left: Maker Ten – Wide", "Maker Ten – Wide, right",
                            "Balcony"}));
  // This edit bypasses the panel; the automatic part follows the lens all the same and the prefix
  // is kept.
  Edit(extended, PROJECTOR_LENS, kLongLens);
  EXPECT_EQ(extended.GetName(), "Left: Maker Ten – Long");
}

TEST_F(Panel, CloseAsksWhileEditsArePending) {
  auto window = OpenFor({&AddCustom()});
  window.Enter(CONFIG_BODY_WIDTH, "90");
  // The answer has to be set before the click that raises the question. This one refuses, so the
  // panel stays open with its edit.
  host::AnswerQuestion(false);
  window.Click(CONFIG_CLOSE);
  window.Enter(CONFIG_MATRIX_WIDTH, "800");
  window.Click(EyeOf(CONFIG_LUMENS));
  window.Enter(CONFIG_BODY_HEIGHT, "41");
  // Back to the original 40, so the height no longer counts. That leaves the body width, the
  // matrix width and the eye: 3 changes.
  window.Enter(CONFIG_BODY_HEIGHT, "40");
  host::AnswerQuestion(true);
  window.Click(CONFIG_CLOSE);
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(host::ShownTexts(host::PromptKind::kQuestion),
            (Texts{"Close without applying 1 change?", "Close without applying 3 changes?"}));
  // The brackets hold the old and the new value of each field, so 80 became 90 and 1920 became
  // 800.
  EXPECT_EQ(host::ConsoleLines().back().text,
            "[BC] pending: eye:1306 flt:1112[80.000000|90.000000] int:1121[1920|800]");

  // Closing without applying does not discard the edits: the reopened panel still shows 90.
  host::CallCommand(kProjectorConfigCommand);
  EXPECT_EQ(Text(CONFIG_BODY_WIDTH), "90");
}

TEST_F(Panel, EachEyeShowsTheFieldThatItNames) {
  host::BaseObject& projector = AddCustom();
  // Straight and 90 degree lenses hide some of the length fields, so their eyes could not be
  // clicked there.
  Edit(projector, CUSTOM_LENS_TYPE, kLensBent180);
  Select({&projector});
  for (const ConfigFieldSpec& field : CustomFieldTable()) {
    // Relies on the order of the table: the rows before this one belong to the machine, and the
    // loop ends at the first frame row.
    if (field.gadget == CONFIG_FRAME_ENABLED) break;  // the frame's fields follow the frame choice
    SCOPED_TRACE(field.label);
    // Must still be hidden although earlier rounds have shown other fields. Two rows sharing an
    // eye, or an eye naming the wrong field, would fail here.
    EXPECT_FALSE(AttributesShow(projector, field.parameter));
    host::CallCommand(kProjectorConfigCommand);
    Window().Click(EyeGadget(field.eye));
    Window().Click(CONFIG_APPLY);
    EXPECT_TRUE(AttributesShow(projector, field.parameter));
  }
}

TEST_F(Panel, GroupEyesSwitchAllTheirRows) {
  host::BaseObject& projector = AddCustom();
  auto window = OpenFor({&projector});
  window.Click(EyeOf(CONFIG_LENS_DIAMETER));
  // A right click does not switch the group; the count stays at the one eye clicked before.
  window.RightClick(EyeGadget(EYE_OPTICS));
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply (1)");
  // With one eye on and the rest off, the click switches the others on as well and does not turn
  // everything off. Only when all are on does a click on the common eye hide them, which is the
  // initial state and thus no change.
  window.Click(EyeGadget(EYE_OPTICS));
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply (16)");
  window.Click(EyeGadget(EYE_ALL));
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply (27)");
  window.Click(EyeGadget(EYE_ALL));
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply");
}

TEST_F(Panel, HidingEverythingIsNotReadBackAsShowingEverything) {
  host::BaseObject& projector = AddModel("Ten");
  OpenFor({&projector}).Click(CONFIG_DATABASE_SHOW_ALL);
  Apply();
  EXPECT_FALSE(AttributesShow(projector, DISPLAY_BEAM.id));
  EXPECT_FALSE(AttributesShow(projector, PROJECTOR_INFO_SHEET.id));

  // The panel has to read the stored state as all hidden. Were it taken for all shown, this click
  // would hide the spec rows and leave the beam visible, the reverse of what is expected below.
  OpenFor({&projector}).Click(EyeGadget(EYE_SPEC));
  Apply();
  EXPECT_FALSE(AttributesShow(projector, DISPLAY_BEAM.id));
  EXPECT_TRUE(AttributesShow(projector, PROJECTOR_INFO_SHEET.id));
}

TEST_F(Panel, KeepsItsProjectorWhileThatIsSelectedAndCopiesItToTheOthers) {
  host::BaseObject& bound = AddCustom();
  host::BaseObject& other = AddCustom();  // comes first in the document
  Edit(bound, CUSTOM_LUMENS, 7000);
  OpenFor({&bound});
  // The other projector would be first by document order, but the panel keeps the bound one as
  // long as it is still selected. Apply then copies 7000 lumens from it to the other.
  Select({&other, &bound});
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply");
  Apply();
  EXPECT_EQ(Get(other.Data(), CUSTOM_LUMENS), 7000);

  OpenFor({&bound}).Enter(CONFIG_LUMENS, "1");
  Window().Click(CONFIG_BODY_WIDTH);
  // Typed without leaving the field, so the "9" is unfinished when the selection moves on. Losing
  // the focus afterwards must not enter it for the new projector, and the pending lumens of 1 must
  // not carry over either.
  Window().Type("9");
  Select({&other});
  Window().ClearFocus();
  EXPECT_EQ(Text(CONFIG_LUMENS), "7000");
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply");
}

TEST_F(Panel, AnUndoShowsAndPendingEditsStay) {
  host::BaseObject& projector = AddCustom();
  Select({&projector});
  Edit(projector, CUSTOM_LUMENS, 7000);
  OpenFor({&projector}).Enter(CONFIG_BODY_WIDTH, "90");
  // Takes back the edit made outside the panel. The lumens field follows to 5000, while the
  // pending body width is independent of it and stays.
  ASSERT_TRUE(document_->DoUndo());
  Settle();
  EXPECT_EQ(Text(CONFIG_LUMENS), "5000");
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply (1)");
  Apply();
  EXPECT_EQ(Get(projector.Data(), CUSTOM_LUMENS), 5000);
  EXPECT_EQ(Get(projector.Data(), CUSTOM_BODY_WIDTH), 90);
}

TEST_F(Panel, LetsGoOfADeletedProjectorAndOfAClosedDocument) {
  OpenFor({&AddCustom()}).Enter(CONFIG_BODY_WIDTH, "90");
  host::DeleteSelection(*document_);
  Settle();
  // The bound projector is gone, so the pending edit has no target, and the button is disabled.
  EXPECT_EQ(Window().DrawnTexts(CONFIG_HEADER), Texts{"No projector selected"});
  EXPECT_FALSE(Window().State(CONFIG_APPLY).enabled);

  ASSERT_TRUE(document_->DoUndo());
  // Fetches the projector from the document again after the undo. The field shows the stored 80,
  // so the pending 90 was dropped with the deletion.
  Select({document_->GetFirstObject()});
  EXPECT_EQ(Text(CONFIG_BODY_WIDTH), "80");

  // No change event comes between the closing and the click.
  Window().Enter(CONFIG_BODY_WIDTH, "90");
  host::CloseDocument(document_);
  // The panel still believes it has a projector and an edit here. The click must notice that the
  // document is gone, write nothing and close.
  Apply();
}

TEST_F(Panel, ABrandWithoutModelsLeavesTheProjectorItsOwn) {
  UpdateCatalogue("INSERT INTO Brands (IdBrand, Label) VALUES (2, 'Nobody')");
  host::BaseObject& projector = AddModel("Ten");
  OpenFor({&projector}).Choose(CONFIG_BRAND, "Nobody");
  EXPECT_TRUE(Shows(CONFIG_MODEL_LIST, "No model in this brand."));
  // The brand was chosen but offers no model, so neither is written; storing the brand alone would
  // leave a model of another brand with it.
  Apply();
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_BRAND), 1);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_MODEL), kModel);
}

TEST_F(Panel, WithoutACatalogueOnlyTheFixedChoicesRemain) {
  host::BaseObject& projector = AddModel("Ten");
  Edit(projector, PROJECTOR_FRAME_CHOICE, ChoiceIdFromDatabaseId(kFrame));
  // An id written directly, to see that Apply carries a value through that the panel cannot look
  // up.
  Set(*projector.GetDataInstance(), PROJECTOR_ACCESSORY_CHOICE, 1234);
  CloseCatalogue();
  auto window = OpenFor({&projector});
  EXPECT_TRUE(window.State(CONFIG_BRAND).choices.empty());
  EXPECT_EQ(window.State(CONFIG_FRAME).choices.size(), 2u);
  EXPECT_TRUE(Shows(CONFIG_SPEC_SHEET, "No model selected"));
  // The stored model and frame cannot be found, but that is no edit. The eye below makes Apply
  // write something, and the ids must survive it.
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply");
  window.Click(EyeGadget(EYE_SPEC));
  Apply();
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_MODEL), kModel);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_FRAME_CHOICE), ChoiceIdFromDatabaseId(kFrame));
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_ACCESSORY_CHOICE), 1234);
}

TEST_F(Panel, AModelThatTheCatalogueLacksKeepsItsFrame) {
  host::BaseObject& projector = AddModel("Ten");
  Edit(projector, PROJECTOR_FRAME_CHOICE, ChoiceIdFromDatabaseId(kFrame));
  // Removes the model together with the links to its accessories. The frame now looks like one
  // that the model lacks, but with the model itself unknown it must not be reset.
  UpdateCatalogue("DELETE FROM Projectors WHERE IdProjector = 1; DELETE FROM ProjectorAccessories");
  OpenFor({&projector}).Click(EyeGadget(EYE_SPEC));
  Apply();
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_FRAME_CHOICE), ChoiceIdFromDatabaseId(kFrame));
}

TEST_F(Panel, FollowsTheCatalogueAndTheLensAndKeepsPendingEdits) {
  // The conflict applies to one lens only, so the label of the frame changes when the lens goes
  // from Wide to Long.
  UpdateCatalogue(R"(INSERT INTO RelationAccessoryConflict (IdProjector, IdLens, IdAccessory,
                         ConflictType) VALUES (1, 2, 7, 1))");
  host::BaseObject& projector = AddModel("Ten", "Wide");
  auto window = OpenFor({&projector});
  window.Choose(CONFIG_FRAME, "Custom frame");
  const auto offers = [&] { return window.State(CONFIG_FRAME).choices.at(2).text.Utf8(); };
  EXPECT_EQ(offers(), "Frame (Full frame)");
  Edit(projector, PROJECTOR_LENS, kLongLens);
  EXPECT_EQ(offers(), "Frame (Full frame) -- shadowed by the lens");

  UpdateCatalogue("UPDATE Projectors SET MatrixH = 4000; UPDATE Accessories SET Label = 'Cage'");
  // Both the sheet and the choices must be read again from the catalogue, without touching the
  // pending custom frame.
  Settle();
  EXPECT_TRUE(Shows(CONFIG_SPEC_SHEET, "4000 x 1000"));
  EXPECT_EQ(offers(), "Cage (Full frame) -- shadowed by the lens");
  EXPECT_EQ(Text(CONFIG_FRAME), "Custom frame");
  EXPECT_EQ(Text(CONFIG_APPLY), "Apply (1)");
}

TEST_F(Panel, AChangeElsewhereRedrawsNothingAndANewNameTheHeader) {
  host::BaseObject& projector = AddModel("Ten");
  // Draws the window once so that no redraw is outstanding; otherwise the refresh below would
  // report that one.
  OpenFor({&projector}).Picture();
  document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  host::BroadcastCoreMessage(host::EVMSG_CHANGE);
  EXPECT_FALSE(host::RefreshWindows());

  projector.SetName("Left");
  Settle();
  EXPECT_TRUE(Shows(CONFIG_HEADER, "Left"));
}

}  // namespace
}  // namespace kavel

// What the attribute manager shows of a projector, and what its controls do.
#include <cmath>
#include <functional>
#include <limits>
#include <tuple>

#include "host/attributes/attribute_manager.h"
#include "host/driver/window_driver.h"
#include "host/plugins/description.h"
#include "plugin/projector/object/card_parameters.h"
#include "plugin/projector/object/display_switches.h"
#include "plugin/shaders/shaders.h"
#include "tests/support/projector_scene.h"

namespace kavel {
namespace {

// Drives projector objects through their attributes and checks what comes back. A test adds a
// custom or catalogue projector to the scene, changes parameters by edit, by button or through a
// driven form, and then reads the description, the enabling, the stored data or the beam. The
// helpers ask the projector for a fresh description on each call, so a check sees the state that
// the last edit left. Hidden and greyed out are separate answers: the first is a flag in the
// description, the second a query for a single id.
class Attributes : public ProjectorScene {
 protected:
  static host::Description Described(host::BaseObject& projector) {
    host::Description description;
    EXPECT_TRUE(projector.GetNodeData()->GetDDescription(projector, description));
    return description;
  }

  // The description is a temporary that dies with this statement, so the entry is returned as a
  // copy. The id must exist in the description, because the lookup result is dereferenced
  // unchecked; a hidden entry still counts as existing.
  static host::BaseContainer Entry(host::BaseObject& projector, std::int32_t id) {
    return *Described(projector).GetParameter(id);
  }

  static std::string Name(host::BaseObject& projector, std::int32_t id) {
    return Entry(projector, id).GetString(host::DESC_NAME).Utf8();
  }

  // Returns the ids in menu order, and callers compare that order as well as the contents.
  static std::vector<std::int32_t> Menu(host::BaseObject& projector, std::int32_t id) {
    std::vector<std::int32_t> choices;
    // Held in a local so that the container outlives the loop over its entries.
    const host::BaseContainer cycle = Entry(projector, id).GetContainer(host::DESC_CYCLE);
    for (const auto& entry : cycle.Entries()) choices.push_back(entry.id);
    return choices;
  }

  // Looks at the hide flag of each entry alone. A child of a hidden group is not reported as
  // hidden unless its own flag is set, so tests name groups and fields separately.
  static void ExpectShown(host::BaseObject& projector, std::initializer_list<std::int32_t> shown,
                          std::initializer_list<std::int32_t> hidden) {
    for (const std::int32_t id : shown) {
      EXPECT_FALSE(Entry(projector, id).GetBool(host::DESC_HIDE)) << id;
    }
    for (const std::int32_t id : hidden) {
      EXPECT_TRUE(Entry(projector, id).GetBool(host::DESC_HIDE)) << id;
    }
  }

  // The card's settings that the projector offers.
  static std::vector<host::DescriptionEntry> CardSettings(host::BaseObject& projector) {
    std::vector<host::DescriptionEntry> settings = Described(projector).Entries();
    // Groups go because callers compare and reset single settings.
    std::erase_if(settings, [](const host::DescriptionEntry& entry) {
      return !IsCardParameter(entry.id.id) || entry.type == host::ParameterType::kGroup;
    });
    // An empty list would let the loops in the callers pass without checking anything.
    EXPECT_FALSE(settings.empty());
    return settings;
  }

  static bool Enabled(const host::BaseObject& projector, std::int32_t id) {
    return projector.GetNodeData()->GetDEnabling(projector, id);
  }
};

TEST_F(Attributes, ACustomProjectorShowsTheFieldsThatItsMaskNames) {
  host::BaseObject& projector = AddCustom();
  ExpectShown(projector, {GROUP_OPTICS, GROUP_DISPLAY, NOTE_CUSTOM, STACK_TYPED_PITCH.id},
              {GROUP_CUSTOM_BODY, GROUP_CUSTOM_IMAGE, GROUP_CUSTOM_LENS, GROUP_SPEC,
               PROJECTOR_LENS.id, GROUP_CUSTOM_FRAME, StackUnitLine(1).id});
  // The entry keeps its id while its name depends on the lens type: "Protrusion" here, "L1" once
  // the lens is bent.
  EXPECT_EQ(Name(projector, CUSTOM_LENS_L1.id), "Protrusion");

  Edit(projector, CUSTOM_LENS_TYPE, kLensBent90);
  Edit(projector, SHOW_LENS_L2, true);
  // L3 is switched on as well, yet it must stay hidden for a lens with a single 90 degree bend, so
  // the lens type has a say beside the switch.
  Edit(projector, SHOW_LENS_L3, true);
  ExpectShown(projector, {GROUP_CUSTOM_LENS, CUSTOM_LENS_L2.id},
              {CUSTOM_LENS_L3.id, CUSTOM_LENS_DIAMETER.id});
  EXPECT_EQ(Name(projector, CUSTOM_LENS_L1.id), "L1");

  // Without a stored mask the body fields appear and the typed pitch goes. The frame choice is
  // made before the check because the frame depth is among the fields expected.
  Remove(*projector.GetDataInstance(), SHOW_FIELDS_MASK);
  Edit(projector, PROJECTOR_FRAME_CHOICE, 1);
  ExpectShown(projector, {GROUP_CUSTOM_BODY, CUSTOM_LUMENS.id, CUSTOM_FRAME_DEPTH.id},
              {STACK_TYPED_PITCH.id});
}

TEST_F(Attributes, ACatalogueProjectorOffersTheLensesThatReach) {
  host::BaseObject& projector = AddModel("H20", "NG-14");
  ExpectShown(projector, {PROJECTOR_LENS.id, GROUP_SPEC, GROUP_QUAD_PIXEL, PROJECTOR_TR_SCALE.id},
              {GROUP_CUSTOM_BODY, BUTTON_SAVE_PRESET, PROJECTOR_FORMULA_RANGE.id});
  // At this throw ratio the menu shrinks to the entry 0 and two lenses.
  Edit(projector, PROJECTOR_THROW_RATIO, 2.26);
  EXPECT_EQ(Menu(projector, PROJECTOR_LENS.id), (std::vector{0, LensId("NG-14"), LensId("NG-22")}));
  EXPECT_EQ(Menu(projector, PROJECTOR_FRAME_CHOICE.id).size(), 3);

  // Locking the lens widens the menu from three entries to six, and the formula range, hidden at
  // the start, takes its place in the description.
  Edit(projector, PROJECTOR_LENS_LOCKED, true);
  EXPECT_EQ(Menu(projector, PROJECTOR_LENS.id).size(), 6);
  ExpectShown(projector, {PROJECTOR_FORMULA_RANGE.id}, {PROJECTOR_LENS_COUNT.id});

  // Model 0 stands for no model: the groups for optics, result, display and specification vanish,
  // and the lens control is disabled too.
  Edit(projector, PROJECTOR_MODEL, 0);
  ExpectShown(projector, {}, {GROUP_OPTICS, GROUP_RESULT, GROUP_DISPLAY, GROUP_SPEC});
  EXPECT_FALSE(Enabled(projector, PROJECTOR_LENS.id));
}

TEST_F(Attributes, TheOpenFormFollowsTheProjector) {
  host::BaseObject& projector = AddModel("H20");
  document_->SetActiveObject(&projector);
  host::AttributeManager manager;
  // Fatal on failure, since the rest of the test operates the form that this call opens.
  ASSERT_TRUE(manager.ShowSelection());
  host::WindowDriver form(manager);
  // Settles after the click so that the next look at the form sees the outcome of the edit.
  const auto click = [&](std::int32_t id) {
    form.Click(id);
    Settle();
  };

  form.Reveal(PROJECTOR_TR_SCALE.id);
  // The point lies 40 in from the right edge of the control and 10 down, so it follows the width
  // of the layout: a control 300 wide is hit at 260.
  form.DoubleClick(PROJECTOR_TR_SCALE.id,
                   {{form.State(PROJECTOR_TR_SCALE.id).place.width - 40, 10}});
  form.Key(host::KEY_BACKSPACE);
  form.Type("5");
  // The typed throw ratio of 5 takes effect with Enter, and the lens field must then name a lens
  // that suits it.
  form.Key(host::KEY_ENTER);
  Settle();
  EXPECT_TRUE(form.State(PROJECTOR_LENS.id).text.starts_with("NG-42"));
  click(PROJECTOR_LENS_LOCKED.id);
  EXPECT_TRUE(form.Has(PROJECTOR_FORMULA_RANGE.id));
  EXPECT_EQ(form.State(PROJECTOR_LENS.id).choices.size(), 6);
  click(STACK_ENABLED.id);
  EXPECT_TRUE(form.Has(StackUnitLine(1).id));
  form.Reveal(PROJECTOR_BANK.id);
  form.Enter(PROJECTOR_BANK.id, "270");
  Settle();
  EXPECT_TRUE(form.State(PROJECTOR_BANK.id).text.starts_with("270")) << "a portrait picture";
  // Without a target to hold to, the bank field leaves the form instead of being greyed out.
  click(PROJECTOR_FREE_FROM_TARGET.id);
  EXPECT_FALSE(form.Has(PROJECTOR_BANK.id));

  // The same form is used on without another call to show the selection, so it has to notice the
  // new active object by itself.
  document_->SetActiveObject(&AddCustom());
  Edit(*document_->GetActiveObject(), SHOW_FIELDS_MASK, 0);
  Edit(*document_->GetActiveObject(), SHOW_LENS_L2, true);
  // Chosen by its visible label, as a user would. L2 was switched on beforehand, so this choice is
  // the last step before the field is looked for.
  form.Choose(CUSTOM_LENS_TYPE.id, "90 degrees");
  Settle();
  EXPECT_TRUE(form.Has(CUSTOM_LENS_L2.id));
}

TEST_F(Attributes, ControlsWithoutEffectAreGreyedOut) {
  host::BaseObject& projector = AddCustom();
  const std::int32_t grid = CardParameterId(CARD_SHOW_GRID.id);
  EXPECT_FALSE(Enabled(projector, STACK_ROWS.id));
  EXPECT_TRUE(Enabled(projector, grid));
  EXPECT_TRUE(Enabled(projector, PROJECTOR_THROW_RATIO.id));

  Edit(projector, PROJECTOR_SLIDE_IMAGE, "facade.png");
  // The grid switch and the throw ratio were enabled before the slide image and the typed width.
  // Afterwards both are greyed, while the group around the card settings stays usable.
  Type(projector, CalcMode::kWidth, 400);
  EXPECT_FALSE(Enabled(projector, grid));
  EXPECT_TRUE(Enabled(projector, GROUP_TEST_CARD));
  EXPECT_FALSE(Enabled(projector, PROJECTOR_THROW_RATIO.id));
}

TEST_F(Attributes, AMeasuredFigureIsShownWithoutItsLastDigits) {
  host::BaseObject& projector = AddCustom();
  const auto shown = [&](double height) {
    // Written straight into the container and read back through the parameter, so a difference
    // between the two comes from the reading side.
    Set(*projector.GetDataInstance(), PROJECTOR_IMAGE_HEIGHT, height);
    host::GeData value;
    EXPECT_TRUE(projector.GetParameter(PROJECTOR_IMAGE_HEIGHT.id, value));
    return value.GetFloat();
  };
  // Worked out at a throw ratio of 1.5: 1337 cm / 1.5 is 891.33 cm of width, and times 2160 / 4096
  // gives this height. Its seventh decimal is a 5, so rounding half up to six places would part it
  // from the next smaller double, which must look the same.
  const double height = 470.0390625;  // of 4096 x 2160 pixels at 13.37 m
  EXPECT_EQ(shown(std::nextafter(height, 0)), shown(height));
  EXPECT_NEAR(shown(height), height, 1e-6);
}

TEST_F(Attributes, TheShiftIsShownInHalfPicturesAndHeldToTheLens) {
  host::BaseObject& projector = AddCustom();
  // Both stored parts are fractions of the picture width. Across, 0.1 is 0.2 of a half picture.
  // Upwards, half a 16:9 picture is 0.28125 wide units, so 0.1 / 0.28125 is 0.35555..., and the
  // expected figure stops after four places without rounding up.
  StoreShift(*projector.GetDataInstance(), {0.1, 0.1});
  EXPECT_NEAR(Get(projector, PROJECTOR_SHIFT_H), 0.2, 1e-12);
  EXPECT_NEAR(Get(projector, LEGACY_SHIFT_V), 0.3555, 1e-12);

  ASSERT_TRUE(ResetLensShift(&projector));
  // Seven half pictures exceed the lens, so the shift stops at one: 0.5625 / 2 in stored units.
  Edit(projector, PROJECTOR_SHIFT_V, 7.0);
  EXPECT_NEAR(ReadLensShift(&projector)->y, 0.5625 / 2, 1e-12);
  // A value that is not a number must leave the shift at the limit reached before.
  Edit(projector, PROJECTOR_SHIFT_V, NAN);
  EXPECT_NEAR(Get(projector, PROJECTOR_SHIFT_V), 1, 1e-12);
}

TEST_F(Attributes, AnAxisWithoutShiftLeavesTheOtherOneAlone) {
  host::BaseObject& projector = AddModel("R50", "ZP-L4");
  Edit(projector, PROJECTOR_SHIFT_V, 1);
  const Point2 limit = *ReadLensShift(&projector);
  // Guards the comparison below, which would prove little if the vertical shift had been zero from
  // the start.
  ASSERT_GT(limit.y, 0.05);
  // This lens has no horizontal shift. Asking for some must not pull the vertical one off its
  // limit, hence the exact comparison of the whole point.
  Edit(projector, PROJECTOR_SHIFT_H, 0.1);
  EXPECT_EQ(*ReadLensShift(&projector), limit);

  host::BaseObject& both = AddModel("H20");
  Edit(both, PROJECTOR_SHIFT_V, 1);
  Edit(both, PROJECTOR_SHIFT_H, 0.1);
  // The counterpart with a lens that shifts both ways: 0.1 half pictures are 0.05 of the width,
  // and the bound leaves room for the lens to hold back a little.
  EXPECT_GT(ReadLensShift(&both)->x, 0.04);
}

TEST_F(Attributes, AnotherLensDropsOnlyTheShiftThatItLacks) {
  host::BaseObject& projector = AddModel("A50");
  Edit(projector, PROJECTOR_SHIFT_V, 0.2);
  Edit(projector, PROJECTOR_SHIFT_H, 0.1);
  const Point2 before = *ReadLensShift(&projector);
  // The new model cannot shift sideways, so that part falls to zero while the vertical part
  // survives unchanged.
  Edit(projector, PROJECTOR_MODEL, ModelId("R50"));
  EXPECT_EQ(*ReadLensShift(&projector), (Point2{0, before.y}));
}

TEST_F(Attributes, TheButtonsSwitchViewAndCardTogether) {
  host::BaseObject& projector = AddCustom();
  // A reference to the live data, so the later checks read what the buttons and edits have written
  // since.
  const host::BaseContainer& card = SlideCardShader(projector)->Data();
  EXPECT_EQ(Name(projector, NOTE_DRAWN_COUNT), "15 of 16 drawn");
  host::PressButton(projector, BUTTON_TOGGLE_OVERLAYS);
  EXPECT_EQ(Name(projector, NOTE_DRAWN_COUNT), "0 of 16 drawn");
  EXPECT_EQ(Name(projector, BUTTON_TOGGLE_OVERLAYS), "Show all");
  EXPECT_FALSE(Get(card, CARD_SHOW_CIRCLES));
  // Showing all turns on 16 overlays, one more than the 15 of the initial state. The toggle
  // therefore does not remember what was drawn before; the reset button brings the 15 back.
  host::PressButton(projector, BUTTON_TOGGLE_OVERLAYS);
  EXPECT_EQ(Name(projector, NOTE_DRAWN_COUNT), "16 of 16 drawn");

  projector.SetParameter(CardParameterId(CARD_GRID_STEP.id), 37);
  Edit(projector, PROJECTOR_BODY_COLOUR, {0.2, 0.4, 1});
  EXPECT_EQ(Get(card, CARD_GRID_STEP), 37);
  EXPECT_EQ(BeamColour(projector), (Rgb{0.2, 0.4, 1}));
  host::PressButton(projector, BUTTON_RESET_DISPLAY);
  EXPECT_EQ(Name(projector, NOTE_DRAWN_COUNT), "15 of 16 drawn");
  EXPECT_EQ(Get(card, CARD_GRID_STEP), 100);
  EXPECT_EQ(Get(card, CARD_BACKGROUND_COLOUR), host::Vector(1));
  EXPECT_EQ(Get(card, CARD_TITLE.text), projector.GetName());
}

// A projector offers its card's settings under other ids and names.
TEST_F(Attributes, ACardSettingIsTheSameForTheProjectorAndTheCard) {
  host::BaseObject& projector = AddCustom();
  host::Description card;
  ASSERT_TRUE(card.LoadDescription(kTestPatternShader));
  // Takes the settings by value, so dropping the name does not touch the description. Names may
  // differ between projector and card; the remaining settings must match.
  const auto limits = [](host::BaseContainer settings) {
    settings.Remove(host::DESC_NAME);
    return settings;
  };
  for (const host::DescriptionEntry& offered : CardSettings(projector)) {
    // Offered ids are the card's own ids moved by a constant, so subtracting the id for 0 gives
    // the card's id back.
    const std::int32_t id = offered.id.id - CardParameterId(0);
    const auto own =
        std::ranges::find(card.Entries(), host::DescId(id), &host::DescriptionEntry::id);
    // Fatal, because the next check dereferences the entry found.
    ASSERT_NE(own, card.Entries().end()) << "Xtestpattern.json lacks " << id;
    EXPECT_TRUE(offered.type == own->type && limits(offered.settings) == limits(own->settings))
        << offered.id.id << " in projector.json differs from " << id << " in Xtestpattern.json";
    EXPECT_EQ(offered.group == GROUP_CARD_OVERLAYS, IsOverlaySwitch(offered.id.id))
        << "projector.json and kCardOverlays differ in " << id;
  }
  // The opposite direction: an overlay switch of the card must be offered exactly once. Other card
  // settings may be left out by the projector.
  for (const host::DescriptionEntry& own : card.Entries()) {
    const host::DescId id = CardParameterId(own.id.id);
    EXPECT_TRUE(!IsOverlaySwitch(id.id) ||
                std::ranges::count(CardSettings(projector), id, &host::DescriptionEntry::id) == 1)
        << "projector.json lacks " << id.id << ", which kCardOverlays lists";
  }
}

TEST_F(Attributes, ResettingTheDisplayRestoresEveryCardSettingThatTheProjectorOffers) {
  host::BaseObject& projector = AddCustom();
  host::BaseContainer& card = *SlideCardShader(projector)->GetDataInstance();
  // A copy, unlike the reference above it, so it keeps the initial values while the card is
  // emptied.
  const host::BaseContainer initial = card;
  for (const host::DescriptionEntry& offered : CardSettings(projector)) {
    // With the value gone, a setting that the reset passes over stays missing and shows up in the
    // comparison at the end.
    card.Remove(offered.id.id - CardParameterId(0));
  }
  // Cards from earlier versions print the model across the title.
  Set(card, CARD_SECONDARY.y, CARD_SECONDARY.y.fallback);
  Set(card, CARD_SECONDARY.size, CARD_SECONDARY.size.fallback);
  host::PressButton(projector, BUTTON_RESET_DISPLAY);
  EXPECT_EQ(Get(card, CARD_SECONDARY.y), Get(initial, CARD_SECONDARY.y));
  EXPECT_EQ(Get(card, CARD_SECONDARY.size), Get(initial, CARD_SECONDARY.size));
  for (const host::DescriptionEntry& offered : CardSettings(projector)) {
    const std::int32_t id = offered.id.id - CardParameterId(0);
    EXPECT_TRUE(card.GetData(id) == initial.GetData(id)) << "InitialCardSettings lacks " << id;
  }
}

TEST_F(Attributes, OneUndoRestoresTheDisplayWithTheCardAndTheSlide) {
  host::BaseObject& projector = AddCustom();
  Edit(projector, PROJECTOR_BODY_COLOUR, {0.2, 0.4, 1});
  Edit(projector, PROJECTOR_SLIDE_IMAGE, "facade.png");
  const auto edit_card = [&](const auto& param, const host::GeData& value) {
    host::EditParameter(*document_, projector, CardParameterId(param.id), value);
    Settle();
  };
  edit_card(CARD_TEXTS[0].text, "Stage left");
  edit_card(CARD_GRID_STEP, 37);

  const host::BaseShader& card = *SlideCardShader(projector);
  // The tuple holds copies of the three containers, so a snapshot taken earlier does not change
  // along with the scene.
  const auto state = [&] {
    return std::tuple(projector.Data(), card.Data(), card.GetMaterial()->Data());
  };
  const auto before = state();
  const std::size_t steps = document_->GetUndoSteps();
  const std::function<void()> gestures[] = {
      [&] { host::PressButton(projector, BUTTON_RESET_DISPLAY); },
      [&] { host::PressButton(projector, BUTTON_TOGGLE_OVERLAYS); },
      [&] { edit_card(CARD_TEXTS[0].text, "Stage right"); },
  };
  // Each gesture starts from the same state, because the one before it has been undone. That is
  // also why the expected step count does not grow from round to round.
  for (const auto& gesture : gestures) {
    gesture();
    Settle();
    // Without a visible change, the comparison after the undo would pass for a gesture that did
    // nothing.
    EXPECT_NE(state(), before);
    EXPECT_EQ(document_->GetUndoSteps(), steps + 1);
    document_->DoUndo();
    Settle();
    EXPECT_EQ(state(), before);
  }
}

TEST_F(Attributes, TheLensMenuOfOneModelLeavesAnotherAlone) {
  host::BaseObject& other = AddModel("P30");
  Type(other, CalcMode::kLux, 700);
  host::BaseObject& first = AddModel("M15", "BT-080");
  document_->SetActiveObject(&first);
  // Both projectors are selected, so the form edits them together, although the chosen lens
  // belongs to the model of the first.
  document_->SetActiveObject(&other, host::SelectionMode::kAdd);
  Settle();
  const host::BaseContainer before = other.Data();
  host::AttributeManager manager;
  ASSERT_TRUE(manager.ShowSelection());
  const std::int32_t lens = LensId("BT-080");
  host::WindowDriver(manager).Choose(PROJECTOR_LENS.id,
                                     GetProjectorDatabase()->FindLens(lens)->Label);
  Settle();
  EXPECT_EQ(Get(first.Data(), PROJECTOR_LENS), lens);
  EXPECT_EQ(other.Data(), before);

  for (const Param<std::int32_t>& menu : {PROJECTOR_FRAME_CHOICE, PROJECTOR_ACCESSORY_CHOICE}) {
    // The last argument selects frames or accessories to match the menu of this round. The list
    // must not be empty, since its first item is used.
    const auto offered = DescribeAccessoryConflicts(*GetProjectorDatabase(), ModelId("M15"), 0,
                                                    menu.id == PROJECTOR_FRAME_CHOICE.id);
    Edit(first, menu, offered.front().Value);
    // The value was offered for the other model, so it must not be stored here and the choice
    // stays 0.
    Edit(other, menu, offered.front().Value);
    EXPECT_EQ(Get(first.Data(), menu), offered.front().Value);
    EXPECT_EQ(Get(other.Data(), menu), 0);
  }
}

TEST_F(Attributes, TheCustomFrameAndTheLensFollowTheBody) {
  host::BaseObject& projector = AddCustom();
  Edit(projector, PROJECTOR_FRAME_CHOICE, 1);
  EXPECT_DOUBLE_EQ(Get(projector.Data(), CUSTOM_FRAME_HEIGHT), 48);
  // The stored frame height moves from 48 to 12 with the lower body, and the lens diameter ends
  // equal to the new body height.
  Edit(projector, CUSTOM_BODY_HEIGHT, 10.0);
  EXPECT_DOUBLE_EQ(Get(projector.Data(), CUSTOM_FRAME_HEIGHT), 12);
  EXPECT_DOUBLE_EQ(Get(projector.Data(), CUSTOM_LENS_DIAMETER), 10);
}

// Every number that the description offers takes every kind of wrong value.
TEST_F(Attributes, NoValueBreaksAProjector) {
  for (host::BaseObject* projector : {&AddCustom(), &AddModel("H20")}) {
    Edit(*projector, STACK_ENABLED, true);
    // Taken once, so the loop walks a fixed list of entries even while bad values change what the
    // projector would describe.
    const host::Description description = Described(*projector);
    const ProjectorCone before = Cone(*projector);
    for (const host::DescriptionEntry& entry : description.Entries()) {
      const bool number =
          entry.type == host::ParameterType::kFloat || entry.type == host::ParameterType::kInt32;
      if (!number || IsCardParameter(entry.id.id)) continue;
      // Besides zero and a negative number, this covers a value far beyond the range of a 32 bit
      // integer and one that is not a number.
      for (const double value : {0.0, -1.0, 1e300, std::numeric_limits<double>::quiet_NaN()}) {
        host::EditParameter(*document_, *projector, entry.id, value);
        // The passes run while the wrong value is in place, so the scene has to be built with it
        // before the undo takes it back.
        document_->ExecutePasses();
        ASSERT_TRUE(document_->DoUndo());
        document_->ExecutePasses();
        // A corner that is not a number fails here too, as such a comparison is false.
        ASSERT_LT(Length(Corners(Cone(*projector))[0] - Corners(before)[0]), 1e-6)
            << entry.id.id << " = " << value;
      }
    }
  }
}

}  // namespace
}  // namespace kavel

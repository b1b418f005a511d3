// The three gadgets, operated in the attribute manager.
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "engine/display/tr_axis.h"
#include "host/attributes/attribute_manager.h"
#include "host/dialogs/desktop.h"
#include "host/driver/window_driver.h"
#include "host/system/answers.h"
#include "plugin/base/lens_loss_override.h"
#include "plugin/projector/optics/spec_parameters.h"
#include "tests/support/small_catalogue.h"

namespace kavel {
namespace {

using Texts = std::vector<std::string>;

constexpr std::int32_t kBlock = PROJECTOR_CALC_BLOCK.id;
constexpr std::int32_t kScale = PROJECTOR_TR_SCALE.id;
constexpr std::int32_t kSheet = PROJECTOR_INFO_SHEET.id;

// A window that calls `changed` at each change event, after the windows that were opened before it.
class ChangeWatcher final : public host::GeDialog {
 public:
  explicit ChangeWatcher(std::function<void()> changed) : changed_(std::move(changed)) { Open({}); }
  ~ChangeWatcher() override { Close(); }

  bool CoreMessage(std::int32_t, const host::BaseContainer&) override {
    changed_();
    return true;
  }

 private:
  std::function<void()> changed_;
};

// A projector of 2000 x 1000 pixels and 10000 lm, 5 m from its target, with lenses for the throw
// ratios 1 to 1.5 and 2 to 3.
class Gadgets : public SmallCatalogue {
 protected:
  Gadgets() : projector_(AddModel("Ten", "Wide")) { Select(projector_); }

  void Select(host::BaseObject& object, host::SelectionMode mode = host::SelectionMode::kNew) {
    document_->SetActiveObject(&object, mode);
    EXPECT_TRUE(manager_.ShowSelection());
    Settle();
  }
  host::WindowDriver Window() { return host::WindowDriver(manager_); }
  int Width(std::int32_t gadget) {
    Window().Reveal(gadget);
    return Window().State(gadget).place.width;
  }
  Texts Drawn(std::int32_t gadget) {
    Window().Reveal(gadget);
    return Window().DrawnTexts(gadget);
  }
  bool Shows(std::int32_t gadget, const std::string& text) {
    return std::ranges::count(Drawn(gadget), text) > 0;
  }
  // The texts after the last one that reads `label`.
  Texts After(std::int32_t gadget, const std::string& label, int count = 1) {
    const Texts drawn = Drawn(gadget);
    const auto next = std::find(drawn.rbegin(), drawn.rend(), label).base();
    return next == drawn.begin() ? Texts() : Texts(next, std::min(next + count, drawn.end()));
  }

  void ChooseMode(const std::string& tab) {
    Window().Reveal(kBlock);
    Window().ClickText(kBlock, tab);
    Settle();
  }
  host::PixelPoint BlockValue() { return {Width(kBlock) - 60, 40}; }
  host::PixelPoint ScaleValue() { return {Width(kScale) - 40, 10}; }
  void Enter(std::int32_t gadget, const std::string& text, std::int32_t key = host::KEY_ENTER) {
    Window().DoubleClick(gadget, gadget == kBlock ? BlockValue() : ScaleValue());
    Window().Key(host::KEY_BACKSPACE);
    Window().Type(text);
    Window().Key(key);
    Settle();
  }
  host::PixelPoint OnScale(double ratio) {
    const TrScaleData& scale = *Get(projector_.Data(), PROJECTOR_TR_SCALE);
    return {TrAxis(scale.axis_min, scale.axis_max, Width(kScale)).ColumnOf(ratio), 40};
  }

  const CalcBlockData& Block() const { return *Get(projector_.Data(), PROJECTOR_CALC_BLOCK); }
  static double Ratio(const host::BaseObject& object) {
    return Get(object.Data(), PROJECTOR_THROW_RATIO);
  }

  host::BaseObject& projector_;
  host::AttributeManager manager_;
};

TEST_F(Gadgets, ATypedValueDrivesTheProjectorAndTheOtherFiguresFollow) {
  const struct {
    const char* tab;
    const char* typed;
    const char* distance;
    const char* width;
    const char* pixel;
    const char* lux;
  } cases[] = {{"L", "6", "6.00 m", "6.00 m", "3.00 mm", "556 lux"},
               {"SW", "5,0", "6.00 m", "5.00 m", "2.50 mm", "800 lux"},
               {"Pixel", "2.25", "6.00 m", "4.50 m", "2.25 mm", "988 lux"},
               {"Lux", "1250", "6.00 m", "4.00 m", "2.00 mm", "1250 lux"}};
  for (const auto& [tab, typed, distance, width, pixel, lux] : cases) {
    SCOPED_TRACE(tab);
    ChooseMode(tab);
    Enter(kBlock, typed);
    EXPECT_EQ(After(kBlock, "Distance from target"), Texts{distance});
    EXPECT_EQ(After(kBlock, "Screen width"), Texts{width});
    EXPECT_EQ(After(kBlock, "Pixel size"), Texts{pixel});
    EXPECT_EQ(After(kBlock, "Illuminance"), Texts{lux});
  }
}

TEST_F(Gadgets, TextThatIsNoNumberAndEscapeChangeNothing) {
  const std::size_t steps = document_->GetUndoSteps();
  for (const std::int32_t gadget : {kBlock, kScale}) {
    for (const char* text : {"", "wide", "-,", "."}) Enter(gadget, text);
    Enter(gadget, "2", host::KEY_ESC);
    Enter(gadget, std::string(400, '9'));
  }
  Enter(kScale, "0");
  Window().Click(kScale, ScaleValue());
  Window().Key(host::KEY_ENTER);
  EXPECT_EQ(document_->GetUndoSteps(), steps);
}

TEST_F(Gadgets, ArrowsAndDragsStepTheWantedValue) {
  ChooseMode("Lux");
  Enter(kBlock, "1000");
  Window().Click(kBlock, {{Width(kBlock) - 5, 40}});
  Settle();
  EXPECT_DOUBLE_EQ(Block().lux_in, 1010);

  const std::size_t steps = document_->GetUndoSteps();
  const auto [x, y] = BlockValue();
  Window().Drag(kBlock, {{x, y}, {x - 7, y}, {x + 40, y}});
  Settle();
  EXPECT_DOUBLE_EQ(Block().lux_in, 1210);
  EXPECT_EQ(document_->GetUndoSteps(), steps + 1);
}

TEST_F(Gadgets, ADistanceDragEndsWhereThePointerDoes) {
  const auto [x, y] = BlockValue();
  Window().Drag(kBlock, {{x, y}, {x + 10, y}, {x + 50, y}, {x + 30, y}});
  Settle();
  EXPECT_NEAR(Block().l_cm, 530, 1e-6);
}

TEST_F(Gadgets, LosingTheFocusCommits) {
  for (const std::int32_t gadget : {kBlock, kScale}) {
    Enter(gadget, gadget == kBlock ? "8" : "1,25", host::KEY_END);
    Window().ClearFocus();
    Settle();
  }
  EXPECT_NEAR(Block().l_cm, 800, 1e-6);
  EXPECT_DOUBLE_EQ(Ratio(projector_), 1.25);
}

TEST_F(Gadgets, AnOpenEditorIsDroppedWithItsSelection) {
  host::BaseObject& second = AddModel("Ten", "Wide");
  Type(second, CalcMode::kDistance, 2000);
  Edit(second, PROJECTOR_THROW_RATIO, 1.3);
  const std::size_t steps = document_->GetUndoSteps();
  for (const std::int32_t gadget : {kBlock, kScale}) {
    for (const bool form_follows_first : {true, false}) {
      Select(projector_);
      Window().DoubleClick(gadget, gadget == kBlock ? BlockValue() : ScaleValue());
      Window().Type("1.4");
      document_->SetActiveObject(&second);
      if (form_follows_first) Settle();
      Window().ClearFocus();
      host::RunFor(200);
      Settle();
    }
  }
  EXPECT_EQ(document_->GetUndoSteps(), steps);
  EXPECT_TRUE(Shows(kBlock, "20.00 m"));
}

TEST_F(Gadgets, AnUnchangedTextSendsNothingAlthoughItIsRounded) {
  Enter(kScale, "1.37");
  for (const char* tab : {"SW", "L", "Pixel", "Lux"}) {
    SCOPED_TRACE(tab);
    ChooseMode(tab);
    const std::size_t steps = document_->GetUndoSteps();
    Window().DoubleClick(kBlock, BlockValue());
    Window().Key(host::KEY_ENTER);
    Window().DoubleClick(kBlock, BlockValue());
    Window().ClearFocus();
    Settle();
    EXPECT_EQ(document_->GetUndoSteps(), steps);
  }
}

TEST_F(Gadgets, AModeTabAfterAMoveChangesOnlyTheMode) {
  for (const char* tab : {"SW", "Pixel", "Lux"}) {
    SCOPED_TRACE(tab);
    ChooseMode("L");
    Enter(kBlock, "5");
    Edit(projector_, Param<host::Vector>{host::ID_BASEOBJECT_REL_POSITION},
         projector_.GetMg().off - host::Vector(0, 0, 500));
    const double width = Block().sw_cm;
    ASSERT_NEAR(width, 1000, 1e-6);
    ChooseMode(tab);
    EXPECT_NEAR(Block().sw_cm, width, 1e-6);
    EXPECT_NEAR(Block().l_cm, 1000, 1e-6);
  }
}

TEST_F(Gadgets, AModeTabTakesWhatWasBeingTyped) {
  Window().DoubleClick(kBlock, BlockValue());
  Window().Key(host::KEY_BACKSPACE);
  Window().Type("7");
  Window().ClickText(kBlock, "SW");
  Settle();
  EXPECT_NEAR(Block().l_cm, 700, 1e-6);
  EXPECT_NEAR(Block().sw_cm, 700, 1e-6);
}

TEST_F(Gadgets, ThePointerOverAValueOffersToDragIt) {
  Window().Hover(kBlock, BlockValue());
  Settle();
  EXPECT_TRUE(Shows(kBlock, "<"));
  EXPECT_EQ(Window().Hover(kBlock, BlockValue()), host::MOUSE_ARROW_H);
  EXPECT_EQ(Window().Hover(kScale, OnScale(2)), host::MOUSE_ARROW_H);
  Settle();
  EXPECT_FALSE(Shows(kBlock, "<"));
}

TEST_F(Gadgets, ADragOverTwoEqualScalesChangesBothLensesInOneUndoStep) {
  host::BaseObject& second = AddModel("Ten", "Wide");
  Select(second, host::SelectionMode::kAdd);
  Window().Drag(kScale, {OnScale(1.2), OnScale(1.4), OnScale(2.2), OnScale(2.5)});
  Settle();
  for (const host::BaseObject* object : {&projector_, &second}) {
    EXPECT_NEAR(Ratio(*object), 2.5, 0.01);
    EXPECT_EQ(Get(object->Data(), PROJECTOR_LENS), kLongLens);
  }
  EXPECT_TRUE(Shows(kScale, "Long"));

  ASSERT_TRUE(document_->DoUndo());
  Settle();
  for (const host::BaseObject* object : {&projector_, &second}) {
    EXPECT_DOUBLE_EQ(Ratio(*object), 1);
    EXPECT_EQ(Get(object->Data(), PROJECTOR_LENS), kWideLens);
  }
}

TEST_F(Gadgets, EscapeTakesBackADrag) {
  host::BaseObject& second = AddModel("Ten", "Wide");
  Select(second, host::SelectionMode::kAdd);
  Enter(kScale, "1.3");
  const std::size_t steps = document_->GetUndoSteps();
  const auto drag = [&](std::int32_t gadget, const std::vector<host::PixelPoint>& path) {
    SCOPED_TRACE(path.size());
    const CalcBlockData before = Block();
    Window().Drag(gadget, path, {}, host::DragEnd::kEscape);
    Settle();
    EXPECT_EQ(document_->GetUndoSteps(), steps);
    for (const host::BaseObject* object : {&projector_, &second}) {
      EXPECT_EQ(Ratio(*object), 1.3);
      EXPECT_EQ(Get(object->Data(), PROJECTOR_LENS), kWideLens);
    }
    EXPECT_EQ(Block(), before);
    EXPECT_TRUE(Shows(kScale, "1.300"));
  };
  drag(kScale, {OnScale(1.4)});
  drag(kScale, {OnScale(1.4), OnScale(2.2), OnScale(2.5)});
  const auto [x, y] = BlockValue();
  drag(kBlock, {{x, y}});
  drag(kBlock, {{x, y}, {x + 20, y}, {x + 40, y}});
}

TEST_F(Gadgets, EachStepOfADragBuildsTheProjectorOnceAndTheFiguresFollow) {
  std::vector<int> builds;
  Texts shown;
  const auto drag = [&](std::int32_t gadget, const std::vector<host::PixelPoint>& path,
                        const std::string& label) {
    builds.clear();
    shown.clear();
    const int before = projector_.GetEvaluationLog().builds;
    const ChangeWatcher watcher([&] {
      builds.push_back(projector_.GetEvaluationLog().builds - before);
      shown.push_back(After(gadget, label).at(0));
    });
    Window().Drag(gadget, path);
  };

  const auto [x, y] = BlockValue();
  drag(kBlock, {{x, y}, {x + 10, y}, {x + 50, y}, {x + 30, y}}, "Screen width");
  EXPECT_EQ(builds, (std::vector{1, 2, 3}));
  EXPECT_EQ(shown, (Texts{"5.10 m", "5.50 m", "5.30 m"}));
  Settle();

  drag(kScale, {OnScale(1.2), OnScale(2.5), OnScale(1.4)}, "Throw Ratio");
  EXPECT_EQ(builds, (std::vector{1, 2, 3}));
  EXPECT_EQ(shown, (Texts{"W-1", "Long", "W-1"}));
}

TEST_F(Gadgets, ADragThatMakesTheBlocksDifferStopsAndClosesItsUndoStep) {
  ChooseMode("SW");
  host::BaseObject& locked = AddModel("Ten", "Wide");
  Edit(locked, PROJECTOR_LENS_LOCKED, true);
  Type(locked, CalcMode::kWidth, Block().sw_in_cm);
  Select(locked, host::SelectionMode::kAdd);

  const std::size_t steps = document_->GetUndoSteps();
  const auto [x, y] = BlockValue();
  const std::vector<host::PixelPoint> path = {{x, y}, {x - 20, y}, {x - 300, y}, {x - 10, y}};
  Window().Drag(kBlock, path, {}, host::DragEnd::kEscape);
  host::RunUntilIdle();
  EXPECT_EQ(After(kBlock, "Screen width"), Texts{"5.00 m"});
  EXPECT_EQ(document_->GetUndoSteps(), steps);

  Window().Drag(kBlock, path);
  host::RunUntilIdle();
  EXPECT_EQ(Drawn(kBlock), Texts{"Selection differs"});
  EXPECT_EQ(document_->GetUndoSteps(), steps + 1);
}

TEST_F(Gadgets, TheScaleTakesRatiosOnItsAxisAndOnlyInDistanceMode) {
  Enter(kScale, "40");
  EXPECT_DOUBLE_EQ(Ratio(projector_), 3);

  host::CopyStringToClipboard("abc1.2.3x4");
  Enter(kScale, "", host::KEY_END);
  Window().Key('V', host::QCTRL);
  Window().Key('A', host::QCTRL);
  Window().Key('X', host::QCTRL);
  EXPECT_EQ(host::GetStringFromClipboard(), "1.234");
  Window().Key(host::KEY_ENTER);

  ChooseMode("SW");
  const double ratio = Ratio(projector_);
  EXPECT_FALSE(Window().Click(kScale, OnScale(1.2)));
  EXPECT_EQ(Ratio(projector_), ratio);
}

TEST_F(Gadgets, DifferingValuesShowAsMixedAndATypedRatioUnitesThem) {
  host::BaseObject& second = AddModel("Ten", "Long");
  Select(second, host::SelectionMode::kAdd);
  EXPECT_EQ(Drawn(kBlock), Texts{"Selection differs"});
  EXPECT_EQ(Drawn(kScale), (Texts{"Throw Ratio", "Mixed"}));
  EXPECT_TRUE(Shows(kSheet, "Multiple projectors selected"));
  EXPECT_FALSE(Window().Click(kBlock, {{Width(kBlock) - 5, 40}}));
  EXPECT_FALSE(Window().Click(kScale, OnScale(1.2)));

  Enter(kScale, "1.25");
  EXPECT_DOUBLE_EQ(Ratio(projector_), 1.25);
  EXPECT_DOUBLE_EQ(Ratio(second), 1.25);
}

TEST_F(Gadgets, EqualProjectorsShareTheirFiguresWhereverTheyStand) {
  Enter(kScale, "1.5");  // the end of the lens
  Enter(kBlock, "12.3");
  for (int number = 1; number <= 5; ++number) {
    host::BaseObject& parent = *document_->InsertObject(host::BaseObject::Alloc(host::Onull));
    host::BaseObject& copy = *document_->InsertObject(projector_.GetClone(), &parent);
    Settle();
    parent.SetRelPos({number * 137.7, 210.3, -41.9});
    parent.SetRelRot({number * 0.7, -0.3, 0.1});
    Select(copy, host::SelectionMode::kAdd);
  }
  const auto expect_nothing_mixed = [&] {
    for (const host::GadgetState& gadget : Window().States()) EXPECT_FALSE(gadget.mixed);
  };
  EXPECT_EQ(After(kBlock, "Distance from target"), Texts{"12.30 m"});
  expect_nothing_mixed();

  ChooseMode("SW");
  expect_nothing_mixed();
  Enter(kBlock, "9.5");
  EXPECT_EQ(After(kBlock, "Screen width"), Texts{"9.50 m"});
  for (const host::BaseObject* projector : document_->GetActiveObjects()) {
    EXPECT_NEAR(Get(projector->Data(), PROJECTOR_WIDTH), 950, 1e-6);
  }
  expect_nothing_mixed();
}

TEST_F(Gadgets, AButtonForSeveralProjectorsMakesOneUndoStep) {
  host::BaseObject& second = AddModel("Ten", "Wide");
  Select(second, host::SelectionMode::kAdd);
  for (const std::int32_t button : {BUTTON_TOGGLE_OVERLAYS, BUTTON_RESET_DISPLAY}) {
    SCOPED_TRACE(button);
    Edit(projector_, DISPLAY_SCREEN, true);
    Edit(second, DISPLAY_SCREEN, true);
    const std::size_t steps = document_->GetUndoSteps();
    Window().Reveal(button);
    Window().Click(button);
    Settle();
    EXPECT_FALSE(Get(projector_.Data(), DISPLAY_SCREEN) || Get(second.Data(), DISPLAY_SCREEN));
    EXPECT_EQ(document_->GetUndoSteps(), steps + 1);
    ASSERT_TRUE(document_->DoUndo());
    EXPECT_TRUE(Get(projector_.Data(), DISPLAY_SCREEN) && Get(second.Data(), DISPLAY_SCREEN));
  }
}

TEST_F(Gadgets, TheSheetFollowsTheThrowRatioTheSelectionAndTheCatalogue) {
  EXPECT_FALSE(Shows(kSheet, "AT CURRENT THROW"));
  EXPECT_EQ(Window().State(kSheet).place.height, 620);
  const ScopedLensLossPref losses(true);
  Enter(kScale, "1.25");
  EXPECT_EQ(After(kSheet, "AT CURRENT THROW"), Texts{"5.0 %"});
  EXPECT_EQ(Window().State(kSheet).place.height, 658);

  Edit(projector_, PROJECTOR_QUAD_PIXEL, true);
  EXPECT_EQ(After(kSheet, "ENHANCED RESOLUTION"), Texts{"4000 x 2000"});
  Select(AddModel("Ten", "Wide"), host::SelectionMode::kAdd);
  EXPECT_EQ(After(kSheet, "AT CURRENT THROW"), Texts{"Multiple"});
  EXPECT_EQ(After(kSheet, "NATIVE RESOLUTION"), Texts{"2000 x 1000"});

  CloseCatalogue();
  Settle();
  EXPECT_EQ(Drawn(kSheet), Texts{"The projector database is not loaded."});
}

TEST_F(Gadgets, AChangeElsewhereRedrawsNoGadget) {
  for (const std::int32_t gadget : {kBlock, kSheet}) {
    Drawn(gadget);
    document_->InsertObject(host::BaseObject::Alloc(host::Onull));
    host::BroadcastCoreMessage(host::EVMSG_CHANGE);
    EXPECT_FALSE(host::RefreshWindows());
  }
}

TEST_F(Gadgets, TheTextsAndTheNumberFieldStandBesideTheGadgets) {
  for (const auto& [param, text] : kSpecParameters) {
    EXPECT_EQ(Window().State(param.id).text, Get(projector_.Data(), param).Utf8());
  }
  EXPECT_TRUE(Window().State(PROJECTOR_THROW_RATIO.id).enabled);
  EXPECT_EQ(Window().State(PROJECTOR_IMAGE_HEIGHT.id).text, "2.50 m");
}

struct ModeTab : ProjectorScene {
  void Click(host::BaseObject& projector, const char* tab) {
    document_->SetActiveObject(&projector);
    host::AttributeManager manager;
    ASSERT_TRUE(manager.ShowSelection());
    host::WindowDriver window(manager);
    window.Reveal(kBlock);
    window.ClickText(kBlock, tab);
    Settle();
  }
};

TEST_F(ModeTab, KeepsAPictureThatMissedTheTypedIlluminance) {
  const ScopedLensLossPref losses(true);
  host::BaseObject& projector = AddModel("F75");
  Type(projector, CalcMode::kLux, 1900);
  const double width = Cone(projector).sw;
  Click(projector, "SW");
  EXPECT_NEAR(Cone(projector).sw, width, 0.01);
}

// It stands at the end of its lens's range, and the width from the pixel size is rounded.
TEST_F(ModeTab, KeepsTheBeamOfAFreeProjectorWithoutAChosenLens) {
  for (const char* tab : {"SW", "Pixel", "Lux"}) {
    host::BaseObject& projector = AddModel("H15B", "NG-05");
    Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
    Edit(projector, PROJECTOR_LENS, 0);
    const double width = Cone(projector).sw;
    Click(projector, tab);
    ASSERT_TRUE(ReadGeneratorLightSource(&projector)) << tab;
    EXPECT_NEAR(Cone(projector).sw, width, 0.01) << tab;
  }
}

struct RigGadgets : ProjectorScene {};

TEST_F(RigGadgets, EscapeAlsoTakesBackTheMessageOfADrag) {
  host::BaseObject& rig = AddModel("O17");
  Edit(rig, STACK_ENABLED, true);
  Edit(rig, PROJECTOR_SHIFT_V, 2);
  document_->SetActiveObject(&rig);
  host::AttributeManager manager;
  ASSERT_TRUE(manager.ShowSelection());
  host::WindowDriver window(manager);
  window.Reveal(kScale);
  const int end = window.State(kScale).place.width - 30;
  for (const host::DragEnd drag : {host::DragEnd::kEscape, host::DragEnd::kRelease}) {
    window.Drag(kScale, {{20, 40}, {end, 40}}, {}, drag);
    Settle();
    EXPECT_EQ(host::ShownTexts(host::PromptKind::kMessage).size(),
              drag == host::DragEnd::kRelease ? 1u : 0u);
  }
}

}  // namespace
}  // namespace kavel

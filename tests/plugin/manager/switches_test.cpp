/*
 * Plays a user's clicks and drags on the manager's cells and checks what becomes of the scene:
 * which projectors are lit, their colour, size, banking and target, and how many undo steps that
 * took. The fixture's constructor adds four projectors, two of them in the group Stage, and the
 * tests reach the cells through the helpers of ManagerWindow. The names compared with Lit() follow
 * scene order. Where a result depends on an evaluated scene, such as a picture's width after a
 * drag, Settle comes before the reading.
 */
#include <numbers>

#include "host/viewport/view.h"
#include "plugin/manager/tallies.h"
#include "tests/plugin/manager/manager_window.h"

namespace kavel {
namespace {

constexpr char kLockedNotice[] = "Locked -- unlock the row to change it";

class ManagerSwitches : public ManagerWindow {
 protected:
  ManagerSwitches() {
    Add({"Left", "Right"}, "Stage");
    Add({"Tower", "Spare"});
  }

  const Names all_ = {"Left", "Right", "Tower", "Spare"};
};

TEST_F(ManagerSwitches, CutAllSparesLockedProjectorsAndComesBackWhenNothingIsLit) {
  Click("Spare", "A");
  Click("Spare", "LK");
  EXPECT_TRUE(Shows(kManagerHeader, "3 / 4 ON"));
  // The count is a label and no switch: a click on it leaves the three lit.
  window_.ClickText(kManagerHeader, "3 / 4 ON");
  EXPECT_EQ(Lit().size(), 3u);

  window_.ClickText(kManagerHeader, "CUT ALL");
  EXPECT_TRUE(Shows(kManagerHeader, "0 / 4 ON"));
  // Nothing is lit now, so the same button switches on. Spare was locked while off and stays so,
  // which leaves three of the four.
  window_.ClickText(kManagerHeader, "CUT ALL");
  EXPECT_EQ(Lit(), (Names{"Left", "Right", "Tower"}));
  // Takes back the second press alone, which leaves the dark state of the first.
  Undo();
  EXPECT_EQ(Lit(), Names{});
}

TEST_F(ManagerSwitches, AMixedSelectionOrGroupIsSwitchedOnFirstAndThenOff) {
  Click("Right", "L");
  Select({"Right", "Tower", "Spare"});
  // Right is off while Tower and Spare are on. One that is off makes the click switch on the whole
  // selection; with all three on, the next click switches them off.
  Click("Tower", "L");
  EXPECT_EQ(Lit(), all_);
  Click("Tower", "L");
  EXPECT_EQ(Lit(), Names{"Left"});

  // The group's row follows the same rule for its members: Left is on and Right off, so L lights
  // both, and A then turns both off.
  Click("Stage", "L");
  EXPECT_EQ(Lit(), (Names{"Left", "Right"}));
  Click("Stage", "A");
  EXPECT_EQ(Lit(), Names{});
  // The five switch clicks count one step each, however many projectors they changed; the
  // selection adds none.
  EXPECT_EQ(UndoSteps(), 5u);
}

TEST_F(ManagerSwitches, ALockedProjectorHasNoSayInTheDirectionOfASwitch) {
  const auto cut_all = [&] { window_.ClickText(kManagerHeader, "CUT ALL"); };
  Click("Right", "LK");
  // Right is lit and locked, so it stays lit. The second press switches on all the same, because
  // no unlocked projector is lit.
  cut_all();
  EXPECT_EQ(Lit(), Names{"Right"});
  cut_all();
  EXPECT_EQ(Lit(), all_);

  for (const char* column : {"A", "L"}) {
    SCOPED_TRACE(column);
    // Right is locked and lit at the start of each pass. It is unlocked, switched off and locked
    // again, and the end of the pass puts this back for the next column.
    Click("Right", "LK");
    Click("Right", column);
    Click("Right", "LK");
    Select({"Right", "Tower"});
    // The selection looks mixed, but Right is locked, so Tower alone decides and goes off.
    Click("Tower", column);
    EXPECT_EQ(Lit(), (Names{"Left", "Spare"}));
    // A press on the locked row still serves the selection it belongs to: Tower comes back on and
    // Right stays off.
    Click("Right", column);
    EXPECT_EQ(Lit(), (Names{"Left", "Tower", "Spare"}));

    window_.Click(kManagerList);
    const std::vector<host::PixelPoint> down = {At("Stage", column), At("Tower", column)};
    // The stroke takes its direction from the unlocked Left. Left is on, so Left and Tower go off;
    // if Right counted, the group would be mixed and the stroke would switch on.
    window_.Drag(kManagerList, down);
    EXPECT_EQ(Lit(), Names{"Spare"});
    window_.Drag(kManagerList, down);
    EXPECT_EQ(Lit(), (Names{"Left", "Tower", "Spare"}));
    Click("Right", "LK");
    Click("Right", column);
    Click("Right", "LK");
    EXPECT_EQ(Lit(), all_);
  }
}

TEST_F(ManagerSwitches, ASwitchThatWasNeverUsedHasItsDefault) {
  host::BaseObject* const projectors[] = {&Projector("Left")};
  // The result is the value that a click would set. Unset, active counts as on and locked as off,
  // so the two switches give opposite answers.
  EXPECT_FALSE(SwitchToggleTarget(projectors, MANAGER_ACTIVE));
  EXPECT_TRUE(SwitchToggleTarget(projectors, MANAGER_LOCKED));
}

TEST_F(ManagerSwitches, EachSelectedRowFlipsItsOwnLock) {
  Click("Left", "LK");
  Select({"Left", "Tower"});
  // Unlike A and L, this sets no common direction: Left was locked and Tower not, and one click
  // swaps them.
  Click("Tower", "LK");
  EXPECT_FALSE(State("Left").locked);
  EXPECT_TRUE(State("Tower").locked);
}

TEST_F(ManagerSwitches, SoloMutesTheOthersAndEndingItRestoresWhatWasOn) {
  Click("Spare", "L");
  Select({"Left", "Tower"});
  // Solo goes to the whole selection, so Left and Tower stay lit and Right is muted. Spare was off
  // before and has to stay off when the solo ends.
  Click("Left", "SO");
  Settle();
  EXPECT_EQ(Lit(), (Names{"Left", "Tower"}));
  // The luma map and the lux meter gather their projectors this way.
  EXPECT_EQ(Those([](auto* it) { return GatherActiveProjectorSource(it).has_value(); }), Lit());

  Click("Tower", "SO");
  EXPECT_EQ(Lit(), (Names{"Left", "Right", "Tower"}));
  // Calls the document and not Undo(), which would settle the scene: the solo has to be back at
  // once.
  ASSERT_TRUE(document_->DoUndo());
  EXPECT_EQ(Lit(), (Names{"Left", "Tower"}));
}

TEST_F(ManagerSwitches, PaintingSetsEveryRowThatItCrossesInOneUndoStep) {
  Click("Tower", "LK");
  const std::size_t steps = UndoSteps();
  // One jump over three rows, and back again.
  window_.Drag(kManagerList, {At("Left", "A"), At("Spare", "COL"), At("Right", "A")});
  // The press fixes the column and the value, so passing through COL and crossing Right a second
  // time alters nothing. Tower is locked and stays lit.
  EXPECT_EQ(Lit(), Names{"Tower"});
  EXPECT_EQ(UndoSteps(), steps + 1);
  Undo();
  EXPECT_EQ(Lit(), all_);

  // Tower refuses the press because it is locked, so the stroke has no value to carry on to Left.
  window_.Drag(kManagerList, {At("Tower", "A"), At("Left", "A")});
  EXPECT_EQ(Lit(), all_) << "a refused press paints nothing";

  // Solo is not held back by the lock: Tower is still locked here and is soloed with Spare.
  window_.Drag(kManagerList, {At("Spare", "SO"), At("Tower", "SO")});
  EXPECT_EQ(Lit(), (Names{"Tower", "Spare"}));
}

TEST_F(ManagerSwitches, ALockedProjectorRefusesEditsWithANoticeAndNoUndoStep) {
  Select({"Left", "Right"});
  // One click locks both selected rows. Stage then has no unlocked member, and the press on its A
  // further down gets the notice too.
  Click("Left", "LK");
  window_.Click(kManagerList);
  Settle();
  const host::BaseContainer before = Projector("Left").Data();
  const host::Matrix place = Projector("Left").GetMg();

  for (const char* column : {"A", "L", "COL", "TG", "SZ", "BK"}) {
    SCOPED_TRACE(column);
    // A press with a pull tries the switches and the dragged values alike.
    Drag("Left", column, {{20, 0}});
    EXPECT_TRUE(Shows(kManagerButtons, kLockedNotice));
    window_.Click(kManagerList);
    EXPECT_FALSE(Shows(kManagerButtons, kLockedNotice));
  }
  Click("Stage", "A");
  EXPECT_TRUE(Shows(kManagerButtons, kLockedNotice));
  window_.DoubleClick(kManagerList, At("Left", "BK"));
  EXPECT_TRUE(Shows(kManagerButtons, kLockedNotice));

  EXPECT_TRUE(Projector("Left").Data() == before);
  EXPECT_EQ(Projector("Left").GetMg(), place);
  // The one step is the locking itself.
  EXPECT_EQ(UndoSteps(), 1u);
}

TEST_F(ManagerSwitches, TheChosenColourGoesToTheUnlockedSelection) {
  const auto colour_of = [&](const char* name) {
    return Get(Projector(name).Data(), PROJECTOR_BODY_COLOUR);
  };
  const host::Vector before = colour_of("Right");
  Click("Right", "LK");
  Select({"Left", "Right", "Tower"});
  // The first picker is dismissed and must leave no undo step; the two counted below are the lock
  // and the blue.
  host::AnswerColour(std::nullopt);
  Click("Left", "COL");
  host::AnswerColour(host::Vector(0, 0, 1));
  Click("Left", "COL");

  EXPECT_EQ(colour_of("Tower"), host::Vector(0, 0, 1));
  EXPECT_EQ(colour_of("Right"), before);
  EXPECT_EQ(window_.Pixel(kManagerList, At("Left", "COL")), (host::Rgb8{0, 0, 255}));
  EXPECT_EQ(UndoSteps(), 2u);
}

TEST_F(ManagerSwitches, TheCameraColumnLooksThroughAProjectorAndBackWithoutUndo) {
  const host::BaseDraw& view = *document_->GetActiveBaseDraw();
  Click("Left", "CAM");
  // Tower takes the view over from Left directly. Clicking the row that is already looked through
  // gives the view back, with no scene camera set.
  Click("Tower", "CAM");
  EXPECT_EQ(view.GetSceneCamera(document_), &Projector("Tower"));
  Click("Tower", "CAM");
  EXPECT_EQ(view.GetSceneCamera(document_), nullptr);
  EXPECT_EQ(UndoSteps(), 0u);
}

TEST_F(ManagerSwitches, DraggingTheSizeScalesThePictureInOneUndoStep) {
  const double width = State("Tower").screen_width;
  // Moving straight down changes no size, so nothing is recorded.
  Drag("Tower", "SZ", {{0, 5}});
  EXPECT_EQ(UndoSteps(), 0u);

  // The size follows the offset from the press and not the path: 25 pixels left give 0.8 of the
  // width, whatever was shown at 400.
  Drag("Tower", "SZ", {{-400, 0}, {-25, 9}});
  Settle();
  EXPECT_NEAR(State("Tower").screen_width, 0.8 * width, 0.5);
  EXPECT_EQ(UndoSteps(), 1u);
  Undo();
  EXPECT_NEAR(State("Tower").screen_width, width, 1e-6);
}

TEST_F(ManagerSwitches, ASizeBeyondTheLensMountsAWiderOneWhileItIsNeeded) {
  for (const char* model : {"T55", "D19W"}) {
    SCOPED_TRACE(model);
    host::BaseObject& hall = AddModel(model);
    hall.SetName("Hall");
    Type(hall, CalcMode::kDistance, 200);
    const double width = State("Hall").screen_width;
    const std::int32_t lens = Get(hall.Data(), PROJECTOR_LENS);
    // The drag asks for more than the lens gives and then returns. A wider lens mounted on the way
    // has to be gone again at the end.
    Drag("Hall", "SZ", {{80, 0}, {0, 0}});
    Settle();
    EXPECT_NEAR(State("Hall").screen_width, width, 1e-6);
    EXPECT_EQ(Get(hall.Data(), PROJECTOR_LENS), lens);

    Drag("Hall", "SZ", {{80, 0}});
    Settle();
    EXPECT_GT(State("Hall").screen_width, 1.2 * width);
    EXPECT_NE(Get(hall.Data(), PROJECTOR_LENS), lens);
    // Taken out so that the next model is the one row named Hall.
    hall.Remove();
  }
}

TEST_F(ManagerSwitches, ASizeThatNoLensGivesLeavesTheWidestPicture) {
  host::BaseObject& hall = AddModel("C21", "QM-038");  // with a mirror, far ahead of the others
  hall.SetName("Hall");
  Type(hall, CalcMode::kDistance, 200);
  const double width = State("Hall").screen_width;
  // With no wider lens to be had, the drag to the right ends at the width it began with.
  Drag("Hall", "SZ", {{30, 0}});
  Settle();
  EXPECT_NEAR(State("Hall").screen_width, width, 1e-6);
}

TEST_F(ManagerSwitches, ASizeFarBeyondTheLensMountsAWiderOneWithoutATarget) {
  host::BaseObject& hall = AddModel("H10");
  hall.SetName("Hall");
  Edit(hall, PROJECTOR_FREE_FROM_TARGET, true);
  Type(hall, CalcMode::kDistance, 200);
  const double width = State("Hall").screen_width;
  Drag("Hall", "SZ", {{60, 0}, {120, 0}});
  Settle();
  EXPECT_GT(State("Hall").screen_width, 2 * width);
}

// The machines reach the larger picture only.
TEST_F(ManagerSwitches, ADraggedSizeMovesAStacksPictureOnlyWhereItEnds) {
  host::BaseObject& tower = Projector("Tower");
  Edit(tower, STACK_ROWS, 4);
  Edit(tower, STACK_ENABLED, true);
  const auto corners = Corners(Cone(tower));
  const auto messages = [] { return host::ShownTexts(host::PromptKind::kMessage).size(); };
  // The picture passes a size that the stack cannot follow and comes back. Neither a shifted
  // corner nor a message may remain; the next drag ends at that size and shows one message.
  Drag("Tower", "SZ", {{-400, 0}, {0, 0}});
  Settle();
  for (int i = 0; i < 4; ++i) EXPECT_LE(Length(Corners(Cone(tower))[i] - corners[i]), 0.01);
  EXPECT_EQ(messages(), 0);

  Drag("Tower", "SZ", {{-400, 0}});
  Settle();
  EXPECT_EQ(messages(), 1);
}

TEST_F(ManagerSwitches, ADraggedSizeNarrowsAGapOnlyWhereItEnds) {
  host::BaseObject& tower = Projector("Tower");
  Edit(tower, STACK_ROWS, 1);
  Edit(tower, STACK_COLUMNS, 2);
  Edit(tower, STACK_ENABLED, true);
  Edit(tower, STACK_GAP, 100);
  // The drag returns to its start, so the gap has to be 100 again. Ending at -75 is what narrows
  // it.
  Drag("Tower", "SZ", {{-75, 0}, {0, 0}});
  Settle();
  EXPECT_NEAR(Get(tower.Data(), STACK_GAP), 100, 1e-6);
  Drag("Tower", "SZ", {{-75, 0}});
  Settle();
  EXPECT_LT(Get(tower.Data(), STACK_GAP), 90);
}

TEST_F(ManagerSwitches, BankingFollowsTheDragAndADoubleClickResetsIt) {
  // Half a degree a pixel, taken from the last offset: -10 gives -5 degrees.
  Drag("Tower", "BK", {{4, 0}, {-10, 0}});
  Settle();
  EXPECT_NEAR(State("Tower").banking, -5 * std::numbers::pi / 180, 1e-9);
  window_.DoubleClick(kManagerList, At("Tower", "BK"));
  EXPECT_EQ(State("Tower").banking, 0);
  EXPECT_EQ(UndoSteps(), 2u);
  Edit(Projector("Tower"), PROJECTOR_BANK, std::numbers::pi);
  // From 180 degrees, 20 pixels add 10, and 190 wraps to -170.
  Drag("Tower", "BK", {{20, 0}});
  EXPECT_NEAR(State("Tower").banking, -170 * std::numbers::pi / 180, 1e-9);

  Edit(Projector("Tower"), PROJECTOR_BANK, 0);
  Edit(Projector("Tower"), PROJECTOR_FREE_FROM_TARGET, true);
  // A projector that is free from its target ignores the drag.
  Drag("Tower", "BK", {{10, 0}});
  EXPECT_EQ(State("Tower").banking, 0);
}

TEST_F(ManagerSwitches, TheTargetFollowsThePointerInTheViewAndTheLensStays) {
  host::BaseDraw& view = *document_->GetActiveBaseDraw();
  view.SetFrame({{0, 0, 640, 480}});
  const host::BaseObject& tower = Projector("Tower");
  const auto on_screen = [&] { return view.WorldToScreen(*ScreenCentreOfGenerator(&tower)); };
  const host::Vector start = on_screen();
  // A matrix times the zero vector gives its offset, here the lens position in the world.
  const host::Vector lens = Cone(tower).world * host::Vector();

  // One pixel each way is still too little for a drag: the press selects the row and records
  // nothing.
  Drag("Tower", "TG", {{1, 1}});
  Settle();
  EXPECT_EQ(Selected(), Names{"Tower"});
  EXPECT_EQ(UndoSteps(), 0u);

  Drag("Tower", "TG", {{5, 0}, {12, -7}});
  Settle();
  // The picture's centre moves by the last offset, (12, -7), and not by the sum of the stops.
  EXPECT_NEAR(on_screen().x, start.x + 12, 1e-6);
  EXPECT_NEAR(on_screen().y, start.y - 7, 1e-6);
  EXPECT_NEAR((Cone(tower).world * host::Vector()).x, lens.x, 2);
  EXPECT_EQ(UndoSteps(), 1u);
  Undo();
  EXPECT_NEAR(on_screen().x, start.x, 1e-6);
}

TEST_F(ManagerSwitches, AClickOnTheTargetPutsTheOriginThereAndLeavesTheBeam) {
  const host::BaseObject& tower = Projector("Tower");
  const host::Vector lens = Cone(tower).world.off;
  const host::Vector target = ScreenCentreOfGenerator(&tower).value();
  // The origin has to lie off the target at first, or the click would have nothing to move.
  ASSERT_GT(Length(tower.GetMg().off - target), 1);
  Click("Tower", "TG");
  Settle();
  EXPECT_LE(Length(tower.GetMg().off - target), 1e-6);
  EXPECT_LE(Length(Cone(tower).world.off - lens), 1e-6);
  EXPECT_EQ(UndoSteps(), 0u);
}

TEST_F(ManagerSwitches, EscapeAndUndoRestoreADraggedProjectorWithItsOriginAndChildren) {
  host::BaseObject& tower = Projector("Tower");
  host::BaseObject& child = *document_->InsertObject(host::BaseObject::Alloc(host::Onull), &tower);
  // Placed off its parent, so that a Tower left moved or turned shows in the child's world matrix
  // too.
  child.SetRelPos({10, 20, 30});
  Settle();
  const auto state = [&] {
    // The tuple holds copies, so before keeps its values while the drags change the scene.
    return std::tuple(tower.GetMg(), child.GetMg(), Cone(tower).world, State("Tower").screen_width,
                      State("Tower").banking);
  };
  const auto before = state();
  for (const char* column : {"TG", "SZ", "BK"}) {
    SCOPED_TRACE(column);
    Drag("Tower", column, {{-20, 5}, {-30, -10}}, host::DragEnd::kEscape);
    Settle();
    EXPECT_EQ(UndoSteps(), 0u);
    EXPECT_EQ(state(), before);

    Drag("Tower", column, {{-20, 5}, {-30, -10}});
    Settle();
    EXPECT_NE(state(), before);
    EXPECT_EQ(UndoSteps(), 1u);
    // The undo also takes its step off the count, which lets the next column start from 0.
    Undo();
    EXPECT_EQ(state(), before);
  }
}

TEST_F(ManagerSwitches, TheTargetCellOnlySelectsAFreeProjector) {
  host::BaseObject& tower = Projector("Tower");
  Edit(tower, PROJECTOR_FREE_FROM_TARGET, true);
  const host::Vector lens = Cone(tower).world.off;
  // Counted after the edit above, so that a step of its own does not matter.
  const std::size_t steps = UndoSteps();
  Click("Tower", "TG");
  Drag("Tower", "TG", {{12, -7}});
  Settle();
  EXPECT_EQ(Selected(), Names{"Tower"});
  EXPECT_EQ(UndoSteps(), steps);
  EXPECT_EQ(Cone(tower).world.off, lens);

  // Moving the object itself still carries the lens along, 600 for 600.
  tower.SetAbsPos(tower.GetMg().off + host::Vector(0, 0, 600));
  Settle();
  EXPECT_NEAR(Cone(tower).world.off.z, lens.z + 600, 1e-6);
}

}  // namespace
}  // namespace kavel

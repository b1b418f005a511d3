/*
 * Groups, drags, renames and folds projectors in the manager window and reads back both the
 * visible list and the group list stored in the document. The list shows the groups in their
 * stored order, each followed by its members, and then the projectors without a group. The number
 * of undo steps is checked along the way, since changes of membership and name can be undone,
 * while selecting, folding and moving a group cannot.
 */
#include "plugin/base/projector_link_hook.h"
#include "tests/plugin/manager/manager_window.h"
#include "tests/support/reopening.h"

namespace kavel {
namespace {

class ManagerGroups : public ManagerWindow {
 protected:
  ManagerGroups() {
    WriteManagerGroups(document_, {{"Stage"}, {"Façade"}});
    Add({"Left", "Right"}, "Stage");
    Add({"Tower"}, "Façade");
    Add({"Spare"});
  }

  // What is typed replaces the old name whole, and Enter confirms it.
  void Rename(const std::string& group, const std::string& name) {
    Choose(group, "Rename group...");
    window_.Type(name);
    window_.Key(host::KEY_ENTER);
  }
  GroupList Groups() const { return ReadManagerGroups(document_); }
};

TEST_F(ManagerGroups, TheButtonsGroupAndUngroupTheSelection) {
  window_.ClickText(kManagerButtons, "Group");
  EXPECT_TRUE(host::ShownPrompts().empty()) << "nothing is selected";

  Select({"Tower", "Spare"});
  // The prompt is cancelled, then answered with an empty name, then with Roof. All three suggest
  // "Group", and just the last one changes the scene, with one undo step for both projectors.
  for (const std::optional<host::String>& name : {std::optional<host::String>(), {""}, {"Roof"}}) {
    host::AnswerRename(name);
    window_.ClickText(kManagerButtons, "Group");
  }
  EXPECT_EQ(host::ShownTexts(host::PromptKind::kRename), Names(3, "Group"));
  EXPECT_EQ(Listed(), (Names{"Stage", "Left", "Right", "Façade", "Roof", "Tower", "Spare"}));
  EXPECT_EQ(UndoSteps(), 1u);

  window_.ClickText(kManagerButtons, "Ungroup");
  // Neither Roof nor Façade has members now, and both are gone from the list.
  EXPECT_EQ(Listed(), (Names{"Stage", "Left", "Right", "Tower", "Spare"}));
  Undo();
  EXPECT_EQ(State("Spare").group, "Roof");
}

TEST_F(ManagerGroups, AGroupRowSelectsItsMembersAndTheEmptyListDeselects) {
  Click("Spare");
  // With Ctrl the members join the selection, so Spare stays in it.
  Click("Stage", "PROJECTOR", host::QCTRL);
  EXPECT_EQ(Selected(), (Names{"Left", "Right", "Spare"}));
  Choose("Façade", "Select members");
  // A right click on the empty part keeps the selection; the plain click after it clears it.
  window_.RightClick(kManagerList);
  EXPECT_EQ(Selected(), Names{"Tower"});
  window_.Click(kManagerList);
  EXPECT_EQ(Selected(), Names{});
  EXPECT_EQ(UndoSteps(), 0u);
}

TEST_F(ManagerGroups, ARowIsDraggedIntoAndOutOfGroups) {
  Drag("Spare", "PROJECTOR", {{2, -2}});
  EXPECT_EQ(Selected(), Names{"Spare"}) << "four pixels are a click";
  // Five pixels are a drag, but it ends on its own row, so it neither selects nor moves. A drop on
  // a member of the same group changes nothing either.
  Drag("Left", "PROJECTOR", {{5, 0}});
  window_.Drag(kManagerList, {At("Left"), At("Right")});
  // Passes over Tower but is released left of the list, which cancels the drag.
  window_.Drag(kManagerList, {At("Left"), At("Tower"), {-30, At("Tower").y}});
  EXPECT_EQ(Selected(), Names{"Spare"});
  EXPECT_EQ(UndoSteps(), 0u);

  window_.Drag(kManagerList, {At("Left"), At("Façade")});
  EXPECT_EQ(Listed(), (Names{"Stage", "Right", "Façade", "Left", "Tower", "Spare"}));

  // Dragging one selected row takes the whole selection along. Stage loses its last member and
  // disappears.
  Select({"Spare", "Right"});
  window_.Drag(kManagerList, {At("Spare"), At("Tower")});
  EXPECT_EQ(Listed(), (Names{"Façade", "Left", "Right", "Tower", "Spare"}));

  // Below the last row means out of every group. Spare is still selected and leaves too, as its
  // place after Right shows.
  Drag("Right", "PROJECTOR", {{0, 200}});
  EXPECT_EQ(Listed(), (Names{"Façade", "Left", "Tower", "Right", "Spare"}));
  // One step for each drop that changed something, however many projectors it moved.
  EXPECT_EQ(UndoSteps(), 3u);
}

TEST_F(ManagerGroups, TheMenuMovesProjectorsAndDeletesAFoldedGroup) {
  Choose("Spare", "Move to \"Façade\"");
  Choose("Left", "Remove from group");
  EXPECT_EQ(Listed(), (Names{"Stage", "Right", "Façade", "Tower", "Spare", "Left"}));

  Fold("Façade");
  Choose("Façade", "Delete group");
  // The members survive the deletion and return to the ungrouped rows in scene order.
  EXPECT_EQ(Listed(), (Names{"Stage", "Right", "Left", "Tower", "Spare"}));
  Undo();
  // Undo brings the group back unfolded, with its members showing.
  EXPECT_EQ(Listed(), (Names{"Stage", "Right", "Façade", "Tower", "Spare", "Left"}));
}

TEST_F(ManagerGroups, OrderAndFoldingSurviveSavingAndLoading) {
  // Stage is already the first group, so moving it up has no effect.
  Choose("Stage", "Move up");
  Choose("Stage", "Move down");
  Fold("Stage");
  EXPECT_EQ(UndoSteps(), 0u);

  document_ = Reopened(document_);
  Settle();
  // A folded group shows its own row and hides Left and Right.
  EXPECT_EQ(Listed(), (Names{"Façade", "Tower", "Stage", "Spare"}));
  Fold("Stage");
  EXPECT_EQ(Listed(), (Names{"Façade", "Tower", "Stage", "Left", "Right", "Spare"}));
}

TEST_F(ManagerGroups, RenamingKeepsAGroupsPlaceAndATakenNameMergesTwo) {
  Fold("Stage");
  Rename("Stage", "Floor");
  // The renamed group keeps its first place and its folded state.
  EXPECT_EQ(Groups(), (GroupList{{"Floor", true}, {"Façade", false}}));
  EXPECT_EQ(State("Right").group, "Floor");

  Rename("Façade", "Floor");
  // The group that already had the name keeps its entry and stays folded, and Tower moves into it.
  EXPECT_EQ(Groups(), (GroupList{{"Floor", true}}));
  EXPECT_EQ(State("Tower").group, "Floor");
  EXPECT_EQ(UndoSteps(), 2u);
}

TEST_F(ManagerGroups, ADamagedListShowsEveryProjectorOnce) {
  const auto entry = [](const host::GeData& name) {
    host::BaseContainer group;
    group.SetData(GROUP_NAME.id, name);
    return group;
  };
  // The entries are a good one, a string, a name that is a number, a repeated name and, after the
  // missing index 4, one more. The first Façade is used, the others are skipped, and nothing after
  // the gap appears. Stage is missing here but is named by its members, so it follows at the end.
  host::BaseContainer list;
  list.SetData(0, entry("Façade"));
  list.SetData(1, "no container");
  list.SetData(2, entry(7));
  list.SetData(3, entry("Façade"));
  list.SetData(5, entry("After a gap"));
  Set(*document_->FindSceneHook(kInteractionHook)->GetDataInstance(), HOOK_MANAGER_GROUPS, list);
  Settle();
  EXPECT_EQ(Listed(), (Names{"Façade", "Tower", "Stage", "Left", "Right", "Spare"}));

  Choose("Façade", "Move down");
  // Moving a group writes the list anew, without the damaged entries.
  EXPECT_EQ(Groups(), (GroupList{{"Stage"}, {"Façade"}}));
}

TEST(GroupNames, TheBaseIsReturnedWhenEverySuffixIsTaken) {
  Names names = {"Lamp"};
  // Takes the suffixes 1 to 998, which leaves 999 as the last free one. With that gone too, the
  // base comes back although it is taken.
  for (int suffix = 1; suffix < 999; ++suffix) names.push_back("Lamp." + std::to_string(suffix));
  EXPECT_EQ(UniqueName(names, "Lamp"), "Lamp.999");
  names.push_back("Lamp.999");
  EXPECT_EQ(UniqueName(names, "Lamp"), "Lamp");
}

}  // namespace
}  // namespace kavel

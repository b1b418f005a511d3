/*
 * Checks how the manager list keeps up with the scene and what it does when the two disagree. The
 * window shows a snapshot that it renews on a tick after a change event, so a row can outlive its
 * projector or belong to another document. Several tests remove objects or switch documents on
 * purpose without a refresh, then click, drag or type on such a row. The others cover redrawing,
 * renaming in place and scrolling.
 */
#include "host/plugins/commands.h"
#include "plugin/manager/rows.h"
#include "tests/plugin/manager/manager_window.h"

namespace kavel {
namespace {

using ManagerList = ManagerWindow;

TEST_F(ManagerList, FollowsTheSceneAtTheNextTickAndAfterALayoutIsRestored) {
  EXPECT_EQ(Listed(), Names{"No projector in this scene."});
  Add({"Tower"});
  Projector("Tower").SetName("Roof");
  // SetName alone sends no event, so even a long wait leaves the old name in the list.
  host::RunFor(500);
  EXPECT_EQ(Listed(), Names{"Tower"}) << "there was no change event";
  host::EventAdd();
  host::RunFor(150);
  EXPECT_EQ(Listed(), Names{"Roof"});

  window_.ClickCloseBox();
  Add({"Spare"});
  ASSERT_TRUE(host::RestoreCommandLayout(kProjectorManagerCommand));
  // The old driver belongs to the closed window, so a new one is needed for the restored window.
  // It also shows Spare, which was added while no window was open.
  window_ = host::WindowDriver(kProjectorManagerCommand);
  EXPECT_EQ(Listed(), (Names{"Roof", "Spare"}));
}

TEST_F(ManagerList, DrawsNothingWhileNothingChanges) {
  Add({"Tower"}, "Stage");
  // The pointer rests on the padlock, so a preview is showing while the draws are counted.
  window_.Hover(kManagerList, At("Tower", "LK"));
  Settle();
  const auto count_draws = [&] {
    return window_.DrawCount(kManagerHeader) + window_.DrawCount(kManagerList) +
           window_.DrawCount(kManagerButtons);
  };
  const int draws = count_draws();
  Settle();
  EXPECT_EQ(count_draws(), draws);

  window_.Leave();
  Settle();
  // Exactly one draw more over the three areas, so the header and the buttons are not redrawn.
  EXPECT_EQ(count_draws(), draws + 1) << "the list drops its preview of the padlock";
}

TEST_F(ManagerList, DetailsNameWhatTheNameLeavesOut) {
  host::BaseObject& projector = AddModel("H20", "NG-14");
  const ProjectorLabels labels = ProjectorListLabels(&projector);
  const auto details = [&](const std::string& name) {
    projector.SetName(name);
    // Reads the model straight from the document, so no refresh is needed after SetName.
    return ReadManagerModel(*document_).rows.at(0).details;
  };
  EXPECT_EQ(details("Tower"), " – " + labels.model + " – " + labels.lens);
  // Whatever label the name already contains is dropped from the details.
  EXPECT_EQ(details("Left " + labels.model), " – " + labels.lens);
  EXPECT_EQ(details(labels.lens + labels.model), "");
}

TEST_F(ManagerList, AProjectorIsRenamedInPlace) {
  Add({"Tower", "Spare"});
  const host::PixelPoint name = At("Tower");
  const int left = window_.FindText(kManagerList, "Tower")->x;
  // With no rename open the list does not use the key.
  EXPECT_FALSE(window_.Key('X', 0, "x"));

  window_.DoubleClick(kManagerList, name);
  window_.Type("Lost");
  window_.Key(host::KEY_ESC);
  window_.DoubleClick(kManagerList, name);
  // The whole name is selected when the field opens, so one Backspace empties it. An empty name is
  // refused, and an unchanged one below leaves no undo step.
  window_.Key(host::KEY_BACKSPACE);
  window_.Key(host::KEY_ENTER);
  window_.DoubleClick(kManagerList, name);
  window_.Key(host::KEY_ENTER);
  EXPECT_EQ(Listed(), (Names{"Tower", "Spare"}));
  EXPECT_EQ(UndoSteps(), 0u);

  window_.DoubleClick(kManagerList, name);
  // A click just inside the first letter puts the caret before it, so the typed text goes in front
  // of Tower.
  window_.Click(kManagerList, {{left + 3, name.y}});
  window_.Type("Côté ");
  // The rename belongs to the projector and not to the row number, so it must survive the move.
  Add({"Left"}, "Stage");  // the row moves down
  Click("Spare", "A");
  EXPECT_EQ(Listed(), (Names{"Stage", "Left", "Côté Tower", "Spare"}));
  EXPECT_TRUE(State("Spare").active) << "that click only ended the rename";
  Undo();
  EXPECT_TRUE(Shows(kManagerList, "Tower"));
}

TEST_F(ManagerList, ARenameEndsWithItsWindow) {
  Add({"Tower", "Spare"});
  window_.DoubleClick(kManagerList, At("Tower"));
  window_.Type("Lost");
  window_.ClickCloseBox();
  window_ = OpenManager();
  // If the rename had survived the closed window, this click would merely end it. Instead it
  // switches Spare off.
  Click("Spare", "A");
  EXPECT_EQ(Listed(), (Names{"Tower", "Spare"}));
  EXPECT_FALSE(State("Spare").active);
}

TEST_F(ManagerList, AProjectorDeletedSinceTheLastRefreshIsLeftAlone) {
  Add({"Left", "Right", "Centre"}, "Stage");
  Add({"Tower", "Roof", "Spare"});
  // Removed without a change event, so the list still shows the row.
  Projector("Left").Remove();
  Click("Stage", "A");
  // The click switches off Right and Centre, the members that still exist.
  EXPECT_EQ(Lit(), (Names{"Tower", "Roof", "Spare"}));

  Projector("Tower").Remove();
  // The drag starts on a projector that is gone, so it has nothing to paint and Roof keeps its
  // state.
  window_.Drag(kManagerList, {At("Tower", "L"), At("Roof", "L")});
  EXPECT_EQ(Lit(), (Names{"Roof", "Spare"}));

  const double width = State("Spare").screen_width;
  Projector("Roof").Remove();
  Drag("Roof", "SZ", {{30, 0}});
  // The drag must not fall through to the neighbouring row.
  EXPECT_EQ(State("Spare").screen_width, width);

  window_.DoubleClick(kManagerList, At("Right"));
  window_.Type("Gone");
  Projector("Right").Remove();
  window_.Key(host::KEY_ENTER);
  EXPECT_EQ(Listed(), (Names{"Stage", "Centre", "Spare"}));
  // The one step is the click on Stage; none of the later actions found a projector to change.
  EXPECT_EQ(UndoSteps(), 1u);
}

TEST_F(ManagerList, RowsOfAnotherDocumentDoNotActOnTheActiveOne) {
  Add({"Left"}, "Stage");
  host::BaseDocument* copy = host::InsertDocument(document_->GetClone());
  Choose("Stage", "Rename group...");
  window_.Type("Floor");
  host::SetActiveDocument(copy);
  // The rename was begun in the other document, so Enter must not touch the group of the same name
  // in the copy.
  window_.Key(host::KEY_ENTER);
  EXPECT_EQ(Listed(), (Names{"Stage", "Left"}));

  host::CloseDocument(copy);
  // The rows still come from the closed copy, so this click does not switch off Left in the
  // document.
  Click("Left", "A");
  EXPECT_EQ(Lit(), Names{"Left"});

  EXPECT_TRUE(Shows(kManagerHeader, "1 / 1 ON"));
  // From here on the checks look at the window alone, since the document of the fixture is closed.
  host::CloseDocument(document_);
  Click("Left", "A");
  window_.ClickText(kManagerHeader, "CUT ALL");
  Settle();
  EXPECT_EQ(Listed(), Names{"No projector in this scene."});
  EXPECT_TRUE(Shows(kManagerHeader, "0 / 0 ON"));
}

TEST_F(ManagerList, ALongListScrollsUnderItsHeaderAndWhilePainting) {
  Names names;
  for (int i = 0; i < 14; ++i) names.push_back("P" + std::to_string(i));
  Add(names);
  window_.Resize({420, 220});
  ASSERT_FALSE(Shows(kManagerList, "P13"));

  // The drag starts on P1 and then stays below the window, where the list scrolls on with every
  // further point. It switches off P1 to P13, including rows that came into view on the way.
  std::vector<host::PixelPoint> path(30, {At("P1", "A").x, 400});
  path.front() = At("P1", "A");
  window_.Drag(kManagerList, path);
  EXPECT_TRUE(Shows(kManagerList, "P13"));
  EXPECT_EQ(Lit(), Names{"P0"});

  const host::PixelPoint title = At("A", "A");
  // Six pixels below the title is still the header, with a scrolled row beneath it.
  window_.Click(kManagerList, {{title.x, title.y + 6}});
  EXPECT_EQ(Lit(), Names{"P0"}) << "the header covers that row";
}

}  // namespace
}  // namespace kavel

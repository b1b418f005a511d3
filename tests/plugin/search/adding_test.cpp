// Both ways from the catalogue into the scene.
#include "host/system/faults.h"
#include "tests/plugin/search/search_window.h"

namespace kavel {
namespace {

using host::WindowDriver;
using CatalogueBrowser = ProjectorScene;

// The user's steps are registered first because the command opens a modal window and returns when
// it has closed. They must therefore end by closing it.
void Browse(std::function<void(WindowDriver&)> user) {
  host::WhenModalOpens(std::move(user));
  EXPECT_TRUE(host::CallCommand(kCatalogCommand));
}

// The words of the query match in either order and in any case, and the arrow key moves the
// selection from H20 to H20B. The custom projector is there beforehand, so the active object shows
// that the new one took over the selection.
TEST_F(CatalogueBrowser, AddsTheSelectedModelWithItsDefaultLens) {
  AddCustom();
  Browse([](WindowDriver& window) {
    EXPECT_EQ(window.State(CATALOG_STATUS).text, "125 projectors");
    window.Type("h2 ALVIK");
    window.Key(host::KEY_DOWN);
    EXPECT_EQ(window.TreeRows(CATALOG_LIST),
              (std::vector<host::TreeRowState>{{"Norvessa Alvik Hall H20", 0, false},
                                               {"Norvessa Alvik Hall H20B", 0, true}}));
    window.Key(host::KEY_ENTER);
  });
  const host::BaseObject* added = document_->GetActiveObject();
  ASSERT_NE(added, nullptr);
  EXPECT_EQ(added->GetName().Utf8(), "Norvessa Alvik Hall H20B – NG-14 1.42-2.3:1");
  EXPECT_EQ(Get(added->Data(), PROJECTOR_MODEL), ModelId("H20B"));
  EXPECT_NE(added->GetCache(), nullptr);
}

TEST_F(CatalogueBrowser, PicksByALeftClickOrOk) {
  Browse([](WindowDriver& window) {
    // A right click must neither pick nor close, or the left click after it would come too late.
    window.ClickRow(CATALOG_LIST, 2, {.button = host::BFM_INPUT_MOUSERIGHT});
    window.ClickRow(CATALOG_LIST, 1);
  });
  EXPECT_EQ(Get(document_->GetActiveObject()->Data(), PROJECTOR_MODEL), ModelId("M12"));
  // OK without a click takes the row that a fresh window has selected, M10, and not the M12 picked
  // last time.
  Browse([](WindowDriver& window) { window.PressOk(); });
  EXPECT_EQ(Get(document_->GetActiveObject()->Data(), PROJECTOR_MODEL), ModelId("M10"));
}

TEST_F(CatalogueBrowser, AddsNothingWithoutAPickOrAnObject) {
  Browse([](WindowDriver& window) {
    window.Type("no such model");
    // Enter without a match leaves the window open, which is why Esc has to follow.
    window.Key(host::KEY_ENTER);
    window.Key(host::KEY_ESC);
  });
  host::MakeFail(host::Fault::kAllocation, kProjectorObject);
  Browse([](WindowDriver& window) { window.PressOk(); });

  DatabaseService::Instance().SetCandidatePaths({});
  Browse([](WindowDriver& window) {
    EXPECT_TRUE(window.State(CATALOG_STATUS).text.ends_with("Force Database Update."));
    // Without a catalogue OK has nothing to add and does not close the window either.
    window.PressOk();
    window.ClickCloseBox();
  });
  EXPECT_EQ(document_->GetFirstObject(), nullptr);
}

TEST_F(SearchWindow, ComparesThreeModelsAndAddsOneWithAChosenLens) {
  window_.Enter(SEARCH_QUERY, "lumens>18000 throw<0.8 quad=yes");
  for (const char* model : {"Alvik Grand G30", "Corvane C21", "Alvik Hall H20"}) Pin(model);
  window_.ClickText(SEARCH_TABS, "Compare");
  EXPECT_FALSE(window_.State(SEARCH_RESULTS).visible);
  EXPECT_EQ(window_.DrawnTexts(SEARCH_TABS), (Texts{"Results", "14", "Compare", "3"}));
  // BEST stands on the row of 30 000 and to the left of the second model's column, so it marks the
  // model that was pinned first.
  const host::Rect best = Place(SEARCH_COMPARE_TABLE, "BEST");
  EXPECT_EQ(best.y, Place(SEARCH_COMPARE_TABLE, "30 000").y);
  EXPECT_LT(best.x, Place(SEARCH_COMPARE_TABLE, "Corvane C21").x);

  window_.ClickText(SEARCH_TABS, "Results");
  window_.ClickText(SEARCH_RESULTS, "Corvane C21");
  window_.ClickText(SEARCH_LENSES, "QM-085 0.84-1.03:1");
  window_.ClickText(SEARCH_BOTTOM_BAR, "Add to Scene");
  EXPECT_FALSE(window_.IsOpen());
  // The window closes at once, but the projector is inserted by a later job that Settle() lets
  // run.
  EXPECT_EQ(document_->GetFirstObject(), nullptr);
  Settle();

  const host::BaseObject* added = document_->GetActiveObject();
  ASSERT_NE(added, nullptr);
  EXPECT_EQ(added->GetName().Utf8(), "Quellbrook Corvane C21 – QM-085 0.84-1.03:1");
  EXPECT_EQ(Get(added->Data(), PROJECTOR_MODEL), ModelId("C21"));
  EXPECT_EQ(Get(added->Data(), PROJECTOR_LENS), LensId("QM-085"));
  EXPECT_NEAR(Get(added->Data(), PROJECTOR_THROW_RATIO), 0.84, 0.02);
  // One undo step has to take back the whole addition.
  EXPECT_TRUE(document_->DoUndo());
  EXPECT_EQ(document_->GetFirstObject(), nullptr);
}

TEST_F(SearchWindow, AddsByADoubleClickOnAModelOrALens) {
  // Adding closes the window, so it is opened again for the next double click, after Settle() has
  // let the insertion happen.
  const auto double_click = [this](std::int32_t area, const std::string& text) {
    window_.DoubleClick(area, Place(area, text).Centre());
    Settle();
    window_ = Open();
    return Get(document_->GetActiveObject()->Data(), PROJECTOR_LENS);
  };
  EXPECT_EQ(double_click(SEARCH_LENSES, "BT-230 2.3-3.65:1"), LensId("BT-230"));
  EXPECT_EQ(double_click(SEARCH_RESULTS, "Torrin Max M18"), LensId("BT-230"));  // still current
  // A different model drops the lens chosen before and takes its own.
  EXPECT_EQ(double_click(SEARCH_RESULTS, "Torrin Max M15"), LensId("BT-125"));
}

TEST_F(SearchWindow, StaysOpenWhenNothingCanBeAdded) {
  // If the job cannot be started the window stays open, and the same window is used for the next
  // query.
  host::MakeFail(host::Fault::kJob);
  window_.ClickText(SEARCH_BOTTOM_BAR, "Add to Scene");
  window_.Enter(SEARCH_QUERY, "lumens>90000");
  EXPECT_TRUE(Shows(SEARCH_RESULTS, "Nothing matches this search."));
  EXPECT_TRUE(Shows(SEARCH_CARD, "Select a projector."));
  window_.ClickText(SEARCH_BOTTOM_BAR, "Add to Scene");
  Settle();
  EXPECT_EQ(document_->GetFirstObject(), nullptr);

  window_.Enter(SEARCH_QUERY, "umbrin");
  // From here document_ must not be used, which is why the check for an empty scene comes before.
  host::CloseDocument(document_);
  window_.ClickText(SEARCH_BOTTOM_BAR, "Add to Scene");
  EXPECT_TRUE(window_.IsOpen());
  window_.ClickText(SEARCH_BOTTOM_BAR, "Close");
  EXPECT_FALSE(window_.IsOpen());
}

}  // namespace
}  // namespace kavel

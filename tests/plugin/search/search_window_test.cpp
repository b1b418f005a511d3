/*
 * Plays user input into an open search window and checks what it then draws and holds in its
 * controls. The tests go through window_, a driver that clicks on drawn texts, drags, types and
 * reads back. AnswerMenu lines up the choice for a popup, so it comes before the click that opens
 * the menu. The steps within a test build on each other: widths, scroll positions, pins and
 * grouping levels carry over from one line to the next, and counts such as "10 of 125" rest on the
 * catalogue in use.
 */
#include "tests/plugin/search/search_window.h"

#include <algorithm>
#include <cstdlib>

#include "engine/catalogue/storage/schema.h"
#include "host/dialogs/area_gadget.h"
#include "host/dialogs/desktop.h"
#include "host/dialogs/window.h"
#include "host/plugins/commands.h"
#include "plugin/base/lens_loss_override.h"
#include "tests/engine/catalogue/scratch_catalogue.h"

namespace kavel {
namespace {

using host::PixelPoint;

TEST_F(SearchWindow, ControlsAndQueryFollowEachOther) {
  // The brand matches whatever its case, and the combo shows the catalogue's spelling. The strict
  // bound <9000 still puts the slider at 9000.
  window_.Enter(SEARCH_QUERY, "brand=TAVRIN lumens>=6000 lumens<9000");
  EXPECT_EQ(TextOf(SEARCH_BRAND), "Tavrin");
  EXPECT_EQ(TextOf(SEARCH_LUMENS_MIN), "6000");
  EXPECT_EQ(window_.State(SEARCH_LUMENS_MAX_SLIDER).value.GetInt32(), 9000);
  EXPECT_EQ(TextOf(SEARCH_COUNT), "10 of 125");

  window_.Enter(SEARCH_QUERY, "brand=nor lumens=7000");
  // An exact value is not kept as an upper limit: raising the minimum turns lumens=7000 into a
  // range up to 50000, the top of the scale. The partial brand "nor" stays as typed.
  window_.Enter(SEARCH_LUMENS_MIN, "8000");
  EXPECT_EQ(TextOf(SEARCH_QUERY), "brand=nor lumens=8000-50000");
  EXPECT_EQ(window_.State(SEARCH_LUMENS_MIN_SLIDER).value.GetInt32(), 8000);
  // A maximum below the minimum is raised to it, so 4000 against 8000 gives 8000-8000, not a
  // reversed range.
  window_.Enter(SEARCH_LUMENS_MAX, "4000");
  EXPECT_EQ(TextOf(SEARCH_QUERY), "brand=nor lumens=8000-8000");
  // Both drags end well outside their sliders and so reach the ends of the scale. A range that
  // covers the whole scale is no condition, and its term leaves the query.
  window_.Drag(SEARCH_LUMENS_MAX_SLIDER, {{40, 8}, {2000, 8}});
  window_.Drag(SEARCH_LUMENS_MIN_SLIDER, {{40, 8}, {-100, 8}});
  EXPECT_EQ(TextOf(SEARCH_QUERY), "brand=nor");

  window_.Enter(SEARCH_QUERY, "brand=nor lumens=7000");
  // The old brand term is taken out and the new one is appended, which is why the brand now stands
  // after the lumens.
  window_.Choose(SEARCH_BRAND, "Tavrin");
  EXPECT_EQ(TextOf(SEARCH_QUERY), "lumens=7000 brand=Tavrin");
  window_.Choose(SEARCH_BRAND, "All brands");
  EXPECT_EQ(TextOf(SEARCH_QUERY), "lumens=7000");
}

TEST_F(SearchWindow, ChipsRemoveTermsAndTheFieldsMenuStartsOne) {
  window_.Enter(SEARCH_QUERY, "quad=maybe \"rain hood\" weight<40");
  // The right button must leave the chip alone, or the left click on the next line would have
  // nothing to hit.
  window_.ClickText(SEARCH_CHIPS, "weight < 40 kg", {.button = host::BFM_INPUT_MOUSERIGHT});
  window_.ClickText(SEARCH_CHIPS, "weight < 40 kg");
  EXPECT_EQ(TextOf(SEARCH_QUERY), "quad=maybe \"rain hood\"");

  // The answer is a path, submenu before the slash and entry after it. Typing goes on without a
  // click into the query, so choosing a field must leave the focus behind the new term. The term
  // quad=maybe has no valid value and therefore no chip.
  host::AnswerMenu("Lenses/throw:   Throw ratio (e.g. <0.8, 1.2-2.0)");
  window_.ClickText(SEARCH_QUERY_BUTTONS, "Fields");
  window_.Type("<1");
  EXPECT_EQ(window_.DrawnTexts(SEARCH_CHIPS), (Texts{"\"rain hood\"", "throw < 1"}));
}

TEST_F(SearchWindow, ArrangesTheListAndResetsEverything) {
  // Taken before any change, as the state that Reset has to bring back at the end.
  const Texts at_first = window_.DrawnTexts(SEARCH_RESULTS);
  host::AnswerMenu("Power band");
  window_.ClickText(SEARCH_GROUP_BAR, "Add level");
  // One answer serves two clicks: the first adds the third level, and the second has to give the
  // message instead of another menu. The last menu shown is thus still that of the first click.
  window_.ClickText(SEARCH_GROUP_BAR, "Add level");
  EXPECT_EQ(host::ShownTexts(host::PromptKind::kMessage),
            Texts{"Three levels is as deep as the tree goes. Drop one to add another."});
  EXPECT_EQ(host::ShownMenus().back().size(), 24u);
  // Clicking a level drops it, and clicking a group's row folds it. Bryndal is therefore followed
  // directly by Fendrake in the texts below, with no models between them.
  window_.ClickText(SEARCH_GROUP_BAR, "Resolution");
  window_.ClickText(SEARCH_RESULTS, "Bryndal");
  EXPECT_FALSE(Shows(SEARCH_RESULTS, "Torrin T55"));

  host::AnswerMenu("Weight");
  window_.RightClick(SEARCH_RESULTS);
  // A bullet marks a column that is already shown, so choosing this entry removes the column,
  // while "Weight" above added one.
  host::AnswerMenu("• Resolution");
  window_.RightClick(SEARCH_RESULTS);
  window_.ClickText(SEARCH_RESULTS, "WEIGHT");
  window_.ClickText(SEARCH_RESULTS, "WEIGHT ↓");
  const Texts drawn = window_.DrawnTexts(SEARCH_RESULTS);
  // The headings are drawn after the rows, so the list of texts begins with the groups and their
  // counts. The first model row then has just its name, lumens and weight, as the resolution
  // column is gone.
  EXPECT_EQ(Texts(drawn.begin(), drawn.begin() + 9),
            (Texts{"Bryndal", "13", "Fendrake", "10", "600 - 1200 W", "4", "Ostrel O11",
                   "11 000 ISO", "33.0 kg"}));

  // Changes the pins, the query, the card's width and the open tab, so that Reset has something to
  // undo in each. The drag moves the left edge 60 outwards, from 212 to 272.
  Pin("Ostrel O11");
  window_.Enter(SEARCH_QUERY, "brand=fendrake");
  window_.Drag(SEARCH_CARD, {{0, 50}, {-60, 50}});
  window_.ClickText(SEARCH_TABS, "Compare");
  window_.ClickText(SEARCH_QUERY_BUTTONS, "Reset");
  EXPECT_EQ(window_.DrawnTexts(SEARCH_RESULTS), at_first);
  EXPECT_EQ(window_.DrawnTexts(SEARCH_TABS), (Texts{"Results", "125", "Compare", "0"}));
  // Joining the two texts checks both at once: the sum is "All brands" only if the query is empty.
  EXPECT_EQ(TextOf(SEARCH_QUERY) + TextOf(SEARCH_BRAND), "All brands");
  EXPECT_EQ(WidthOf(SEARCH_CARD), 212);
}

TEST_F(SearchWindow, ShowsAFlatListWithEveryColumn) {
  // Wide enough for all columns at once, since a heading outside the pane would not be drawn.
  window_.Resize({3000, 700});
  // The loop runs over the texts as they were before the first click, so dropping levels on the
  // way does not disturb it.
  for (const std::string& level : window_.DrawnTexts(SEARCH_GROUP_BAR)) {
    if (level != "GROUP BY" && level != "Add level") window_.ClickText(SEARCH_GROUP_BAR, level);
  }
  EXPECT_TRUE(Shows(SEARCH_GROUP_BAR, "Flat list"));
  host::AnswerMenu("Add all");
  window_.RightClick(SEARCH_RESULTS);
  EXPECT_TRUE(Shows(SEARCH_RESULTS, "MAX INCLINATION"));
  EXPECT_EQ(window_.DrawnTexts(SEARCH_RESULTS).front(), "Karvost K50") << "the brightest";
  host::AnswerMenu("Remove all");
  window_.RightClick(SEARCH_RESULTS);
  const host::Menu& columns = host::ShownMenus().back();
  // This menu was built before "Remove all" took effect. After "Add all" each column has its
  // bullet, and the two entries without one are "Add all" and "Remove all" themselves.
  EXPECT_EQ(std::ranges::count_if(
                columns, [](const auto& column) { return column.text.Utf8().starts_with("•"); }),
            columns.size() - 2);
  // Headings come last, so the final text shows that the model column remains. With the lumens
  // column gone, the list is sorted by model instead.
  EXPECT_EQ(window_.DrawnTexts(SEARCH_RESULTS).back(), "MODEL ↑");
  EXPECT_FALSE(Shows(SEARCH_RESULTS, "WEIGHT"));
}

TEST_F(SearchWindow, KeepsTheScrollPositionUnlessTheOrderChanges) {
  window_.Wheel(SEARCH_RESULTS, -360);
  window_.Wheel(SEARCH_CARD, -360);
  const int y = Place(SEARCH_RESULTS, "Torrin T90").y;
  // Choosing a lens must not scroll the card back, so its "MODEL" line stays out of view above the
  // top.
  window_.ClickText(SEARCH_LENSES, "BT-050 0.5:1");
  EXPECT_FALSE(Shows(SEARCH_CARD, "MODEL"));
  window_.ClickText(SEARCH_RESULTS, "Torrin T90");
  EXPECT_EQ(CardModel(), "Bryndal - Torrin T90");
  EXPECT_EQ(Place(SEARCH_RESULTS, "Torrin T90").y, y);

  // The header covers a model's row there.
  window_.Click(SEARCH_RESULTS, PixelPoint{600, 20});
  EXPECT_EQ(CardModel(), "Bryndal - Torrin T90");
  // A new order does move the list: the first group is visible again only if the list has returned
  // to its top.
  window_.ClickText(SEARCH_RESULTS, "MODEL");
  EXPECT_TRUE(Shows(SEARCH_RESULTS, "Bryndal"));
}

TEST_F(SearchWindow, ResizesAColumnAtItsBoundary) {
  // Looked up anew for each use, because the boundary moves with the column's width.
  const auto boundary = [this] {
    return PixelPoint{Place(SEARCH_RESULTS, "LUMENS ↓").Right() + 5, 9};
  };
  const PixelPoint start = boundary();
  EXPECT_EQ(window_.Hover(SEARCH_RESULTS, start), host::MOUSE_ARROW_H);
  // Escape has to restore the old width, or the next drag, which begins at the same place, would
  // miss the boundary. That drag passes through 20 and ends at 50, and the width follows the last
  // point, not the sum of 70.
  window_.Drag(SEARCH_RESULTS, {start, {start.x + 20, 9}}, {}, host::DragEnd::kEscape);
  window_.Drag(SEARCH_RESULTS, {start, {start.x + 20, 9}, {start.x + 50, 9}});
  EXPECT_EQ(boundary().x, start.x + 50);
  window_.DoubleClick(SEARCH_RESULTS, boundary());
  EXPECT_EQ(boundary().x, start.x);

  // The automatic width is that of the bold "50 000 ISO" and 8 more; the least is 40.
  const int next_column = Place(SEARCH_RESULTS, "RESOLUTION").x;
  window_.Drag(SEARCH_RESULTS, {start, {0, 9}});
  EXPECT_FALSE(Shows(SEARCH_RESULTS, "18 000 ISO"));
  // Measured at the next column, which moves left by as much as this one shrinks. From 78 down to
  // the least width of 40 makes 38, and the tolerance allows 34 to 42.
  EXPECT_NEAR(next_column - Place(SEARCH_RESULTS, "RESOLUTION").x, 78 - 40, 4);
}

TEST_F(SearchWindow, ResizesTheCardAtEitherEdge) {
  // Takes hold of the card's first or last pixel column and returns the widths of the card and the
  // lens pane afterwards. Each call starts from the layout that the previous one left.
  const auto drag = [this](bool right_edge, int by) {
    const int x = right_edge ? WidthOf(SEARCH_CARD) - 1 : 0;
    window_.Drag(SEARCH_CARD, {{x, 50}, {x + by, 50}});
    return std::pair(WidthOf(SEARCH_CARD), WidthOf(SEARCH_LENSES));
  };
  EXPECT_EQ(drag(true, -50), std::pair(162, 390));
  // The left edge trades width with the results, so the lens pane keeps its 390: 162 + 38 = 200,
  // and then 200 - 500 stops at the least width of 120.
  EXPECT_EQ(drag(false, -38), std::pair(200, 390));
  EXPECT_EQ(drag(false, 500), std::pair(120, 390));
  // The card gets all of the 300, 120 + 300 = 420. That would leave the lens pane 390 - 300 = 90,
  // but it stops at 160.
  EXPECT_EQ(drag(true, 300), std::pair(420, 160));
}

using Guides = std::vector<std::pair<SearchGadget, int>>;

// The pane and the x of every guide line on the screen. Unlike the driver, it does not redraw
// first, so after a drag it sees the drag's last frame.
Guides GuidesOnScreen() {
  constexpr host::Rgb8 kGuideColour = {47, 127, 216};
  Guides guides;
  for (const SearchGadget pane : {SEARCH_RESULTS, SEARCH_CARD, SEARCH_LENSES}) {
    host::Gadget& gadget = *host::OpenWindows().at(0)->GetPanel().Find(pane);
    const host::Surface& canvas = dynamic_cast<host::AreaGadget&>(gadget).Canvas();
    for (int x = 0; x < gadget.Place().width; ++x) {
      // One row near the top is enough to find a line that runs down the pane. The colour must
      // match exactly, so a blended line would be missed.
      if (canvas.Pixel({x, 1}) == kGuideColour) guides.emplace_back(pane, x);
    }
  }
  return guides;
}

TEST_F(SearchWindow, MarksWhereADraggedCardEdgeWouldLand) {
  const int results = WidthOf(SEARCH_RESULTS);
  // Each x counts from the left of the pane that holds the line. An edge pulled outwards shows its
  // line in the neighbour, and one pushed inwards shows it in the card: 212 - 120 = 92 for the
  // third case, 212 - 30 = 182 for the fourth.
  const struct {
    int from;
    int by;
    Guides guides;
  } cases[] = {
      {0, -30, {{SEARCH_RESULTS, results - 30}}}, {0, 30, {{SEARCH_CARD, 30}}},
      {0, 500, {{SEARCH_CARD, 212 - 120}}},  // the card is at least 120 wide
      {211, -30, {{SEARCH_CARD, 182}}},           {211, 30, {{SEARCH_LENSES, 30}}},
  };
  for (const auto& [from, by, guides] : cases) {
    // By way of the other side, whose line must go again.
    window_.Drag(SEARCH_CARD, {{from, 50}, {from - by, 50}, {from + by, 50}}, {},
                 host::DragEnd::kEscape);
    // Has to come before the width is read, because the driver redraws and the line is then gone,
    // as the last check shows.
    EXPECT_EQ(GuidesOnScreen(), guides) << from << " " << by;
    EXPECT_EQ(WidthOf(SEARCH_CARD), 212);
    EXPECT_EQ(GuidesOnScreen(), Guides{});
  }
}

TEST_F(SearchWindow, FollowsTheLensLossPreference) {
  EXPECT_FALSE(Shows(SEARCH_LENSES, "LUMINOSITY LOSS"));
  // Needs a name: a temporary would end at the semicolon, before the window has seen the
  // preference.
  const ScopedLensLossPref loss(true);
  Settle();
  EXPECT_TRUE(Shows(SEARCH_LENSES, "LUMINOSITY LOSS"));
  EXPECT_EQ(WidthOf(SEARCH_LENSES), 470);
}

TEST_F(SearchWindow, ScrollsAndThinsOutTheComparison) {
  for (const char* model : {"T90", "T78", "T65", "T55", "Max M18", "Max M15", "Max M12"}) {
    Pin(std::string("Torrin ") + model);
  }
  window_.ClickText(SEARCH_TABS, "Compare");
  window_.ClickText(SEARCH_COMPARE_BAR, "Differences only");
  // All seven models are of one brand, so that row holds no difference and disappears.
  EXPECT_FALSE(Shows(SEARCH_COMPARE_TABLE, "BRAND"));
  const host::Rect table = window_.State(SEARCH_COMPARE_TABLE).place;
  // Drags the scroll bar at the table's lower edge to bring the last column into view. The cross
  // lies 138 to the right of the start of the model's name, and the check below makes sure that it
  // can be clicked.
  window_.Drag(SEARCH_COMPARE_TABLE, {{100, table.height - 5}, {900, table.height - 5}});
  const int cross = Place(SEARCH_COMPARE_TABLE, "Torrin Max M12").x + 138;
  EXPECT_LT(cross, table.width);
  window_.Click(SEARCH_COMPARE_TABLE, PixelPoint{cross, 15});
  EXPECT_FALSE(Shows(SEARCH_COMPARE_TABLE, "Torrin Max M12"));
  EXPECT_TRUE(Shows(SEARCH_TABS, "6"));
}

TEST_F(SearchWindow, LightsTheButtonUnderThePointer) {
  // Five pixels left of the label is still inside the button but clear of its letters, so the
  // pixel shows the button's ground.
  const PixelPoint inside = {Place(SEARCH_BOTTOM_BAR, "Close").x - 5, 18};
  const host::Rgb8 plain = window_.Pixel(SEARCH_BOTTOM_BAR, inside);
  window_.Hover(SEARCH_BOTTOM_BAR, inside);
  host::RunFor(70);
  EXPECT_NE(window_.Pixel(SEARCH_BOTTOM_BAR, inside), plain);
  window_.Leave();
  host::RunFor(70);
  EXPECT_EQ(window_.Pixel(SEARCH_BOTTOM_BAR, inside), plain);
}

TEST_F(SearchWindow, KeepsAccentedTextLegibleInBothThemes) {
  for (const host::Theme& theme : {host::Theme::Dark(), host::Theme::Light()}) {
    host::SetTheme(theme);
    const host::Rect label = Place(SEARCH_TABS, "Results");
    // The ground is read just beside the label and compared with the strongest pixel along the
    // label's middle row. Green stands in for brightness, to which it contributes most.
    const int ground = window_.Pixel(SEARCH_TABS, {label.x - 3, label.y}).g;
    int contrast = 0;
    for (int x = label.x; x < label.Right(); ++x) {
      const int green = window_.Pixel(SEARCH_TABS, {x, label.Centre().y}).g;
      contrast = std::max(contrast, std::abs(green - ground));
    }
    EXPECT_GT(contrast, 100);
  }
}

TEST_F(SearchWindow, SurvivesAnyQuery) {
  std::string megabyte;
  while (megabyte.size() < 1'000'000) megabyte += "a lumens>1 ";
  // In order: very many terms, a number of a million digits with an open range, a bound beyond the
  // largest double (about 1.8e308), bytes that are not valid UTF-8, and a quote that is never
  // closed.
  const std::pair<std::string, std::string> cases[] = {
      {megabyte, "91 of 125"},
      {std::string(1'000'000, '1') + "-", "0 of 125"},
      {"lumens<" + std::string(500, '9'), "91 of 125"},
      {"\xFF\xC3(", "0 of 125"},
      {"brand=\"zyn", "3 of 125"},
  };
  for (const auto& [query, count] : cases) {
    host::CopyStringToClipboard(query);
    // Pasting over the selected text puts the whole query in at once, in place of the previous
    // case.
    window_.Click(SEARCH_QUERY);
    window_.Key('A', host::QCTRL);
    window_.Key('V', host::QCTRL);
    EXPECT_EQ(TextOf(SEARCH_COUNT), count);
    EXPECT_EQ(TextOf(SEARCH_LUMENS_MAX), "50000");
    // The first three queries have 1 000 010, 1 000 001 and 507 characters and must end their
    // chips with " more"; the two short ones must not.
    EXPECT_EQ(window_.DrawnTexts(SEARCH_CHIPS).back().ends_with(" more"), query.size() > 100);
  }
}

TEST_F(SearchWindow, KeepsItsCatalogueUntilItIsOpenedAgain) {
  Pin("Torrin T55");
  Pin("Torrin T65");
  const ScratchCatalogue file;
  ASSERT_TRUE(CreateEmptyCatalogue(file.Path()));
  // The brand is not entered, so the card shows the bare label "Successor" without a brand before
  // it.
  file.Run(
      "INSERT INTO Projectors (IdProjector, IdBrand, Label, Ref) VALUES (2, 1, 'Successor', '')");
  DatabaseService::Instance().SetCandidatePaths({file.Path()});
  Settle();
  // A model that is only in the old catalogue must still be found, although the paths already
  // point to the new file.
  window_.Enter(SEARCH_QUERY, "umbrin");
  EXPECT_EQ(CardModel(), "Zyndell - Umbrin U14");

  window_.ClickCloseBox();
  EXPECT_TRUE(host::RestoreCommandLayout(kSearchCommand));
  // The old driver belongs to the closed window, so the restored one needs a new driver.
  window_ = host::WindowDriver(kSearchCommand);
  EXPECT_EQ(CardModel(), "Successor");
  EXPECT_TRUE(Shows(SEARCH_HEADER, "DATABASE · 1 MODELS"));
  EXPECT_TRUE(Shows(SEARCH_LENSES, "No compatible lens recorded."));
  window_.ClickText(SEARCH_TABS, "Compare");
  EXPECT_TRUE(Shows(SEARCH_COMPARE_TABLE, "Successor"));
  EXPECT_FALSE(Shows(SEARCH_COMPARE_TABLE, "Torrin T55"));
}

TEST_F(SearchWindow, CanOnlyBeClosedWithoutACatalogue) {
  const std::string status =
      "Projector database not found or unreadable. Check the plugin installation.";
  // A copy, as auto drops a reference, so the paths outlive the call that clears them.
  const auto paths = DatabaseService::Instance().CandidatePaths();
  DatabaseService::Instance().SetCandidatePaths({});
  window_.Reinitialise();
  EXPECT_TRUE(Shows(SEARCH_BOTTOM_BAR, status));
  EXPECT_FALSE(window_.State(SEARCH_QUERY).enabled);
  EXPECT_FALSE(Shows(SEARCH_RESULTS, "Bryndal"));
  // None of these three may do anything without a catalogue. The results still being visible shows
  // that the tab did not change.
  window_.ClickText(SEARCH_QUERY_BUTTONS, "Fields");
  window_.ClickText(SEARCH_TABS, "Compare");
  window_.ClickText(SEARCH_BOTTOM_BAR, "Add to Scene");
  EXPECT_TRUE(window_.State(SEARCH_RESULTS).visible);
  window_.ClickText(SEARCH_BOTTOM_BAR, "Close");
  EXPECT_FALSE(window_.IsOpen());

  DatabaseService::Instance().SetCandidatePaths(paths);
  window_ = Open();
  EXPECT_FALSE(Shows(SEARCH_BOTTOM_BAR, status));
  window_.Enter(SEARCH_QUERY, "zyndell");
  EXPECT_EQ(TextOf(SEARCH_COUNT), "3 of 125");
}

TEST_F(SearchWindow, ShowsTheCatalogueThatArrivesWhileItIsOpen) {
  const auto paths = DatabaseService::Instance().CandidatePaths();
  DatabaseService::Instance().SetCandidatePaths({});
  window_.Reinitialise();
  DatabaseService::Instance().SetCandidatePaths(paths);
  // Tells the open window that something changed. Unlike a window that already has a catalogue,
  // one without any looks again and fills itself without being reopened.
  host::EventAdd();
  host::RunUntilIdle();
  window_.Enter(SEARCH_QUERY, "zyndell");
  EXPECT_EQ(TextOf(SEARCH_COUNT), "3 of 125");
}

}  // namespace
}  // namespace kavel

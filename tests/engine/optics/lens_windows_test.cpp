/*
 * Checks how catalogue rows that link a lens to a projector become throw ratio windows, and what
 * is decided from those windows: coverage, the allowed range, status, light loss and the order and
 * choice of lenses in a menu. Each window takes its bounds from formulas where they give a
 * positive ratio and from the commercial range otherwise. Bounds that are not positive count as
 * missing throughout, and -1 as a lens count means there was nothing to count.
 */
#include "engine/optics/lens_windows.h"

#include <gtest/gtest.h>

#include <cmath>
#include <string>

#include "engine/optics/lens_choice.h"
#include "engine/optics/lens_menu.h"

namespace kavel {
namespace {

LensThrowWindow Window(std::int32_t lens, double low, double high) {
  return {.lens_id = lens, .tr_min = low, .tr_max = high};
}

// Rows belong to projector 1 unless a test changes that. A lower rank sorts earlier.
RelationRow Relation(std::int32_t lens, double low, double high, std::int32_t rank = 0,
                     bool is_default = false) {
  return {.IdProjector = 1,
          .IdLens = lens,
          .CommercialRatioMin = low,
          .CommercialRatioMax = high,
          .IsDefault = is_default,
          .PriorityLensesRange = rank};
}

TEST(LensThrowWindow, TakesEachBoundFromItsFormulaOrTheCatalogue) {
  // Each end falls back on its own stored figure before the two are put in order. With the wide
  // end stored as 2.0, a wide formula of -3 gives 2 to 4, and with the tele end stored as 1.5, an
  // unreadable tele formula gives 1 to 1.5. Formulas over L are used in distance mode and those
  // over SW in the width and pixel modes. A width of 0 or a distance of 0.0005 m is too small to
  // evaluate, so both ends come from the catalogue.
  struct Case {
    const char* what;
    const char *wide_by_width, *tele_by_width, *wide_by_distance, *tele_by_distance;
    CalcModeIndex mode;
    double sw_m, l_m;
    double tr_min, tr_max, formula_min, formula_max;
  };
  // The commercial range is stored as 2.0 to 1.5.
  const Case cases[] = {
      {"no formulas", "", "", "", "", kModeWidth, 3, 5, 1.5, 2, 0, 0},
      {"by width", "SW/2", "SW", "7", "8", kModeWidth, 3, 5, 1.5, 3, 1.5, 3},
      {"by pixel size", "SW/2", "SW", "7", "8", kModePixel, 3, 5, 1.5, 3, 1.5, 3},
      {"by distance", "7", "8", "L/5", "L", kModeDistance, 3, 5, 1, 5, 1, 5},
      {"distance too short", "7", "8", "L/5", "L", kModeDistance, 3, 0.0005, 1.5, 2, 0, 0},
      {"no width", "7", "8", "L/5", "L", kModeLux, 0, 5, 1.5, 2, 0, 0},
      {"negative wide end", "-3", "4", "", "", kModeWidth, 3, 5, 2, 4, 0, 4},
      {"unreadable tele end", "1", "?", "", "", kModeWidth, 3, 5, 1, 1.5, 1, 0},
  };
  for (const Case& c : cases) {
    RelationRow relation = Relation(7, 2.0, 1.5);
    relation.FormulaRatioLWSW = c.wide_by_width;
    relation.FormulaRatioLTSW = c.tele_by_width;
    relation.FormulaRatioLWL = c.wide_by_distance;
    relation.FormulaRatioLTL = c.tele_by_distance;
    const LensThrowWindow window =
        EvaluateLensThrowWindow(relation, {.mode = c.mode, .sw_m = c.sw_m, .l_m = c.l_m});
    EXPECT_EQ(window.tr_min, c.tr_min) << c.what;
    EXPECT_EQ(window.tr_max, c.tr_max) << c.what;
    EXPECT_EQ(window.formula_min, c.formula_min) << c.what;
    EXPECT_EQ(window.formula_max, c.formula_max) << c.what;
    // The stored figures are kept as they are, reversed order included; only tr_min and tr_max are
    // sorted.
    EXPECT_EQ(window.commercial_min, 2.0) << c.what;
    // The flag tells that formula texts are present, even where they give no usable ratio.
    EXPECT_EQ(window.has_formulas, std::string(c.what) != "no formulas");
  }
}

std::string Ids(const std::vector<LensThrowWindow>& windows) {
  std::string ids;
  for (const LensThrowWindow& window : windows) ids += std::to_string(window.lens_id) + " ";
  return ids;
}

TEST(LensThrowWindow, PreferredLensesComeFirst) {
  // Lens 5 leads with rank -1. Among those of rank 5 the default lens 3 comes first despite its
  // high ratio, then 2 and 4, which start at 1.2, and then 1, which starts at 2.
  std::vector<RelationRow> relations = {Relation(1, 2, 3, 5),       Relation(2, 1.2, 3, 5),
                                        Relation(3, 9, 9, 5, true), Relation(4, 1.2, 2, 5),
                                        Relation(5, 8, 9, -1),      Relation(6, 1, 1, 0)};
  // Lens 6 now belongs to another projector and must drop out.
  relations.back().IdProjector = 2;
  EXPECT_EQ(Ids(CollectLensThrowWindows(relations, 1, {})), "5 3 2 4 1 ");

  ProjectorDatabase database("");
  database.TakeTables({.Relations = relations});
  EXPECT_EQ(Ids(CollectProjectorLensWindows(database, 1, {})), "5 3 2 4 1 ");
  EXPECT_TRUE(CollectProjectorLensWindows(database, 0, {}).empty());
}

TEST(LensWindowCovers, ToleratesOnlyAroundASingleRatio) {
  // A window with one ratio, or with only one positive bound, accepts a small deviation: 2 covers
  // 1.97 and 2.03 but not 1.95. A real range gets no such margin, so 1.49 is outside 1.5 to 3. A
  // reversed range and a window without bounds cover nothing.
  const struct {
    double low, high, tr;
    bool covers;
  } cases[] = {{1.5, 3, 1.5, true}, {1.5, 3, 3, true},     {1.5, 3, 1.49, false},
               {2, 2, 1.97, true},  {2, 2, 2.03, true},    {2, 2, 1.95, false},
               {0, 2, 1.97, true},  {1.5, -1, 1.52, true}, {0, 0, 0, false},
               {-1, -1, 1, false},  {3, 1.5, 2, false}};
  for (const auto& c : cases) {
    EXPECT_EQ(LensWindowCovers(Window(1, c.low, c.high), c.tr), c.covers)
        << c.low << " " << c.high << " " << c.tr;
  }
  // The last argument replaces the default margin, so 0.02 away from 1.5 is now too far.
  EXPECT_FALSE(LensWindowCovers(Window(1, 1.5, 0), 1.52, 0.001));
}

TEST(ThrowRatioEnvelope, NeedsABoundOnEachSide) {
  using Windows = std::vector<LensThrowWindow>;
  // The lower end is the smallest lower bound and the upper end the largest upper bound, and they
  // may come from different lenses.
  EXPECT_EQ(ThrowRatioEnvelope(Windows{Window(1, 0, 2), Window(2, 1.2, 0)}), (RatioSpan{1.2, 2}));
  // The only lower bound, 2.2, lies above the only upper bound, 2, so no range is left.
  EXPECT_EQ(ThrowRatioEnvelope(Windows{Window(1, 0, 2), Window(2, 2.2, 0)}), std::nullopt);
  EXPECT_EQ(ThrowRatioEnvelope(Windows{Window(1, 0, 0)}), std::nullopt);
  EXPECT_EQ(ThrowRatioEnvelope(Windows{}), std::nullopt);
}

TEST(ThrowRatioRange, FollowsFromHowTheLensesAreUsed) {
  // This lens has a reversed catalogue range of 2 to 1.2 and only an upper formula bound;
  // formula_min stays 0.
  LensThrowWindow formula = Window(1, 1.1, 2.1);
  formula.commercial_min = 2;
  formula.commercial_max = 1.2;
  formula.formula_max = 2.1;
  formula.has_formulas = true;
  LensThrowWindow short_throw = Window(2, 0.005, 0.009);
  short_throw.commercial_min = 0.005;
  short_throw.commercial_max = 0.009;
  LensThrowWindow unbounded = Window(3, 0, 0);
  unbounded.commercial_min = 1.5;

  using Windows = std::vector<LensThrowWindow>;
  // An untrusted range reads 1 to 1 and must not be used for clamping. With the formula range, the
  // locked lens takes 2.1 from its formula but 1.2 from the catalogue, because its lower formula
  // bound is missing. The unbounded lens has only 1.5 in the catalogue, and its missing end
  // becomes 0.01. Ratios of 0.005 and 0.009 are raised to 0.01. Custom bounds are put in order,
  // but a bound of 0.001 or NaN makes the range untrusted.
  const struct {
    const char* what;
    Windows windows;
    LensUse use;
    ThrowRatioRange range;
  } cases[] = {
      {"nothing, unlocked", {}, {0, false, false, false, 0.8, 1.6}, {1, 1, false}},
      {"nothing, locked", {}, {1, true, false, false, 0.8, 1.6}, {0.8, 1.6, true}},
      {"custom", {formula}, {1, false, false, true, 1.6, 0.8}, {0.8, 1.6, true}},
      {"custom, half a range", {formula}, {1, true, false, true, 0.001, 1.6}, {1, 1, false}},
      {"custom, no number", {}, {0, false, false, true, std::nan(""), 1.6}, {1, 1, false}},
      {"all lenses", {formula, Window(4, 3, 4)}, {1, false, true}, {1.1, 4, true}},
      {"no envelope, active lens", {unbounded}, {3}, {0.01, 1.5, true}},
      {"no envelope", {unbounded}, {1}, {1, 1, false}},
      {"locked", {formula}, {1, true}, {1.2, 2, true}},
      {"locked, by formula", {formula}, {1, true, true}, {1.2, 2.1, true}},
      {"locked, another lens", {formula}, {9, true}, {1, 1, false}},
      {"locked, very short", {short_throw}, {2, true}, {0.01, 0.01, true}},
  };
  for (const auto& c : cases) {
    const ThrowRatioRange range = ResolveThrowRatioRange(c.windows, c.use);
    EXPECT_EQ(range.tr_min, c.range.tr_min) << c.what;
    EXPECT_EQ(range.tr_max, c.range.tr_max) << c.what;
    EXPECT_EQ(range.trusted, c.range.trusted) << c.what;
  }
}

TEST(LensStatus, FollowsFromTheCount) {
  EXPECT_EQ(CountLensesCovering({}, 1), -1);
  // The second lens is fixed at 2.04 and counts for a ratio of 2 because of the margin around a
  // single ratio.
  EXPECT_EQ(CountLensesCovering({Window(1, 1, 2), Window(2, 2.04, 0)}, 2), 2);
  EXPECT_EQ(StatusFromCoverCount(-1, false, true), kFeasible);
  EXPECT_EQ(StatusFromCoverCount(0, false, true), kOutOfRange);
  // When the last argument is false the status stays unknown, however many lenses were counted.
  EXPECT_EQ(StatusFromCoverCount(3, false, false), kUnknown);
  EXPECT_EQ(StatusFromCoverCount(0, true, false), kFeasible);
}

TEST(LensLightLoss, LiesBetweenItsTwoFigures) {
  // The figures are the losses at the short and the long end, followed by the two ratios. Ratio
  // 1.5 is halfway from 1 to 2, so the loss is halfway from 10 to 20. Ratios outside take the
  // nearer end, and without a ratio range the first loss applies. A negative loss is unknown: the
  // other figure stands in for it, or 0 if both are missing.
  const struct {
    LensLossFigures figures;
    double tr, percent;
    bool unknown;
  } cases[] = {{{10, 20, 1, 2}, 1.5, 15, false}, {{10, 20, 1, 2}, 0.5, 10, false},
               {{10, 20, 2, 1}, 3, 20, false},   {{10, 20, 0, 0}, 3, 10, false},
               {{-1, 20, 1, 2}, 1.5, 20, true},  {{-1, -1, 1, 2}, 1.5, 0, true}};
  for (const auto& c : cases) {
    const LensLightLoss loss = LensLightLossPercent(c.figures, c.tr);
    EXPECT_DOUBLE_EQ(loss.percent, c.percent) << c.tr;
    EXPECT_EQ(loss.unknown, c.unknown) << c.tr;
  }
  EXPECT_EQ(LumensAfterLoss(5000, 20), 4000);
  // A loss above 100 percent ends at 0 and never gives negative light.
  EXPECT_EQ(LumensAfterLoss(5000, 120), 0);
  EXPECT_EQ(LumensAfterLoss(-1, 0), 0);
}

class LensMenu : public testing::Test {
 protected:
  LensMenu() {
    const auto lens = [](std::int32_t id, const char* label, const char* ref = "") {
      return LensRow{.IdLens = id, .Ref = ref, .Label = label};
    };
    // Lens 7 has no relation, and relation 8 no lens.
    database_.TakeTables(
        {.Lenses = {lens(1, "b"), lens(2, "B"), lens(3, ""), lens(4, "", "Ba"), lens(5, "z"),
                    lens(6, "a"), lens(7, "x")},
         .Relations = {Relation(1, 1, 2), Relation(2, 1, 2), Relation(3, 1, 2), Relation(4, 1, 2),
                       Relation(5, -1, 2), Relation(6, 9, 9, -1), Relation(8, 1, 1)}});
  }

  // Writes the ids without separators, so they have to be single digits. A null pointer becomes a
  // dash.
  static std::string Ids(const std::vector<const LensRow*>& lenses) {
    std::string ids;
    for (const LensRow* lens : lenses) ids += lens ? std::to_string(lens->IdLens) : "-";
    return ids;
  }

  ProjectorDatabase database_{""};
};

TEST_F(LensMenu, OrdersByRankRatioAndName) {
  // Rank -1 puts lens 6 first. Lenses 2, 4, 3 and 1 share the range 1 to 2 and are ordered by name
  // with capitals before small letters, lens 4 by its Ref because its label is empty. Lens 5 has
  // only the bound 2 and comes last.
  EXPECT_EQ(Ids(ListProjectorLenses(database_, 1, LensOrder::kMenu)), "624315");
  // The search order uses the lower bound as stored, so the -1 of lens 5 comes before the 1 of the
  // others, which follow by id.
  EXPECT_EQ(Ids(ListProjectorLenses(database_, 1, LensOrder::kSearch)), "651234");
  EXPECT_EQ(Ids(ListProjectorLenses(database_, 2, LensOrder::kMenu)), "");

  std::vector<const LensRow*> lenses;
  // No lens has id 99, so the list holds a null pointer that both orders have to accept. Lens 7
  // exists but has no relation to the projector.
  for (const std::int32_t id : {7, 99, 1, 6}) lenses.push_back(database_.FindLens(id));
  SortLensesForMenu(database_, 1, lenses, LensOrder::kMenu);
  EXPECT_EQ(Ids(lenses), "61-7");
  SortLensesForMenu(database_, 1, lenses, LensOrder::kSearch);
  EXPECT_EQ(Ids(lenses), "6-71");
}

TEST_F(LensMenu, OffersTheLensesThatReachTheRatio) {
  const std::vector<std::int32_t> ids = {5, 4, 3, 2, 1};
  const std::vector<LensThrowWindow> windows = {Window(1, 1.2, 1.8), Window(2, 2, 2),
                                                Window(3, 0, 0), Window(4, 5, 6)};
  // Lenses 5 and 3 have no window or no bounds, so nothing rules them out and they stay. Lens 2 is
  // fixed at 2 and returns at 1.97, within its margin. The active lens 4 is kept although it
  // starts at 5. A locked lens or a ratio of 0.001 switches the filter off.
  const struct {
    std::int32_t active;
    bool locked;
    double tr;
    std::vector<std::int32_t> offered;
  } cases[] = {{0, false, 1.8, {5, 3, 1}},    {0, false, 1.9, {5, 3}}, {0, false, 1.97, {5, 3, 2}},
               {4, false, 1.8, {5, 4, 3, 1}}, {0, true, 1.8, ids},     {0, false, 0.001, ids}};
  for (const auto& c : cases) {
    EXPECT_EQ(LensesOfferedInMenu(ids, windows, c.active, c.locked, c.tr), c.offered) << c.tr;
  }
  EXPECT_EQ(LensesOfferedInMenu(ids, {}, 0, false, 1.8), ids);
}

}  // namespace
}  // namespace kavel

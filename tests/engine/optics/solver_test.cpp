/*
 * Checks the solver that brings width, distance, throw ratio, pixel size and lux into agreement
 * for one projector. The mode says which quantity is given. The ratio is held within the range of
 * the lenses, a measured scene distance overrides the nominal one, and the remaining figures
 * follow. The gap tests cover the step that moves a width whose ratio falls between two lenses. A
 * state describes either a custom projector with one ratio range or a catalogue projector with
 * lens relations, and lengths are in units of a hundredth of a metre.
 */
#include "engine/optics/solver.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine/optics/lens_choice.h"
#include "engine/optics/lens_gaps.h"

namespace kavel {
namespace {

RelationRow Lens(std::int32_t id, double low, double high) {
  return {.IdProjector = 1, .IdLens = id, .CommercialRatioMin = low, .CommercialRatioMax = high};
}

// Without database mode or relations, the ratio range is the only limit, and no lenses are
// counted.
OpticsState CustomProjector(double tr_min, double tr_max) {
  return {.custom_tr_min = tr_min, .custom_tr_max = tr_max};
}

// The selected lens is set as both the built and the selected one; 0 means none.
OpticsState CatalogueProjector(std::vector<RelationRow> lenses, std::int32_t selected = 0) {
  return {.relations = std::move(lenses),
          .id_projector = 1,
          .db_mode = true,
          .has_db_data = true,
          .built_lens_id = selected,
          .selected_lens_id = selected};
}

TEST(OpticsState, CopiesRelationsWithoutTheirImageCircles) {
  RelationRow lens = Lens(5, 1, 2);
  lens.FormulaRatioLTL = "L";
  lens.LuminosityLossW = 3;
  // The copies keep formulas and losses but must drop the image circles.
  lens.ImageCirclePolygon = "[]";
  lens.ImageCirclePoints = {{1, 2}};
  ProjectorDatabase database("");
  database.TakeTables({.Relations = {lens}});
  const std::vector<RelationRow> copies = CopyRelationsOfProjector(database, 1);
  ASSERT_EQ(copies.size(), 1u);
  EXPECT_EQ(copies[0].FormulaRatioLTL, "L");
  EXPECT_EQ(copies[0].LuminosityLossW, 3);
  EXPECT_TRUE(copies[0].ImageCirclePolygon.empty() && copies[0].ImageCirclePoints.empty());
  EXPECT_TRUE(CopyRelationsOfProjector(database, 0).empty());
}

TEST(LensGaps, WidthLeavesTheGapForTheEdgeOfALens) {
  const std::vector<RelationRow> zooms = {Lens(1, 1, 1.5), Lens(2, 2, 3)};
  // The ratio is distance / width, and the two zooms leave a gap between 1.5 and 2. At 350 / 200 =
  // 1.75 both edges are equally far and the lower one wins, while 1.8 is nearer to 2. An edge of
  // the selected lens goes first, so at 1.9 lens 1 still pulls the ratio down to 1.5. The factors
  // 0.999999 and 1.000001 put the result just inside the lens and not on its edge.
  const struct {
    const char* what;
    std::vector<RelationRow> lenses;
    std::int32_t selected;
    double throw_distance, width, snapped;
  } cases[] = {
      {"a tie goes below", zooms, 0, 350, 200, 350 / (1.5 * 0.999999)},
      {"nearer above", zooms, 0, 360, 200, 360 / (2.0 * 1.000001)},
      {"the selected lens", zooms, 2, 350, 200, 350 / (2.0 * 1.000001)},
      {"the selected lens, farther", zooms, 1, 380, 200, 380 / (1.5 * 0.999999)},
      {"the selected lens, sharing its edge",
       {Lens(1, 1, 1.5), Lens(2, 2, 3), Lens(3, 1.2, 1.5)},
       3,
       380,
       200,
       380 / (1.5 * 0.999999)},
      {"beyond all", zooms, 0, 800, 200, 800 / (3 * 0.999999)},
      {"covered", zooms, 0, 250, 200, 200},
      {"near a fixed lens", {Lens(1, 2, 2)}, 0, 406, 200, 200},
      {"no lenses", {}, 0, 350, 200, 200},
      {"no bounds", {Lens(1, -1, -1)}, 0, 350, 200, 200},
      {"no width", zooms, 0, 350, 0.001, 0.001},
  };
  for (const auto& c : cases) {
    EXPECT_DOUBLE_EQ(SnapWidthOutOfLensGap(CatalogueProjector(c.lenses, c.selected),
                                           {kModeWidth, c.width, 0}, c.throw_distance),
                     c.snapped)
        << c.what;
  }
  // A locked lens rules out a switch, so the width stays at 200 although its ratio of 1.75 lies in
  // the gap.
  OpticsState locked = CatalogueProjector(zooms);
  locked.lens_locked = true;
  EXPECT_EQ(SnapWidthOutOfLensGap(locked, {kModeWidth, 200, 0}, 350), 200);
}

// The edge depends on the width, so the width has to converge to a fixed point.
TEST(LensGaps, WidthSettlesOnAMovingEdge) {
  RelationRow lens = Lens(1, 1, 1.5);
  // SW is in metres, so the edge is 1.52 at a width of 200. That gives a width of about 263, which
  // moves the edge to about 1.526, and so on.
  lens.FormulaRatioLTSW = "1,5+SW/100";
  const OpticsState state = CatalogueProjector({lens, Lens(2, 5, 6)});
  const double width = SnapWidthOutOfLensGap(state, {kModeWidth, 200, 0}, 400);
  EXPECT_NEAR(400 / width, (1.5 + width / 1e4) * 0.999999, 1e-6);

  // Here the width oscillates between 2 and 8 m forever.
  lens.FormulaRatioLTSW = "SW/2";
  // At 2 m the edge is at ratio 1, which asks for 800 / 1 or 8 m. At 8 m the edge is at 4, which
  // leads back to 2 m. The search has to stop after a limited number of steps; the margin of 1
  // allows for the factors near the edge.
  EXPECT_NEAR(SnapWidthOutOfLensGap(CatalogueProjector({lens}), {kModeWidth, 200, 0}, 800), 200, 1);
}

// From a ratio of 5, both distances round to 4.1, but one lens ends one ulp higher.
TEST(LensGaps, NearlyEqualEdgesAreToldApart) {
  RelationRow lens = Lens(2, 0.2, 0.5);
  lens.FormulaRatioLTSW = "(4-SW)*0.45";  // 0.9 at 2 m; invalid (so 0.5) at the resulting width
  // Lens 1 ends one ulp below 0.9, so lens 2 has the nearest edge. Its formula turns negative at
  // the resulting 11 m, which leaves its catalogue end of 0.5. Following lens 1 would give a width
  // of about 1111 instead of 2000.
  const OpticsState state = CatalogueProjector({Lens(1, 0.1, std::nextafter(0.9, 0)), lens});
  EXPECT_DOUBLE_EQ(SnapWidthOutOfLensGap(state, {kModeWidth, 200, 0}, 1000),
                   1000 / (0.5 * 0.999999));
}

TEST(LensGaps, WidthStaysWithinTheRange) {
  const OpticsState custom = CustomProjector(1.2, 2);
  // A ratio of 300 / 400 = 0.75 is too low, so the width shrinks to 300 / 1.2 = 250. Below, a
  // ratio of 3 is too high, and the width grows to 300 / 2 = 150.
  EXPECT_DOUBLE_EQ(ClampWidthToLensRange(custom, {kModeWidth, 400, 0}, 300), 250);
  EXPECT_DOUBLE_EQ(ClampWidthToLensRange(custom, {kModeWidth, 100, 0}, 300), 150);
  // A lower bound of 0.001 counts as missing, so the range is not trusted and the width is left
  // alone.
  EXPECT_EQ(ClampWidthToLensRange(CustomProjector(0.001, 2), {kModeWidth, 400, 0}, 300), 400);
  EXPECT_FALSE(ThrowRatioRangeAt(CustomProjector(0.001, 2), {}).trusted);
}

TEST(LensGaps, AppliesAWidthRequest) {
  const OpticsState state = CustomProjector(1, 2);
  OpticsInputs inputs{.width = 200, .requested_width = 250, .throw_ratio = 1.5};
  const WidthRequestResult nominal = ApplyWidthRequest(state, inputs);
  EXPECT_TRUE(nominal.applied);
  EXPECT_EQ(nominal.width, 250);
  // No distance was measured, so the old width and ratio fix it at 200 * 1.5 = 300, and the new
  // ratio follows from that.
  EXPECT_EQ(nominal.throw_ratio, 300. / 250);
  inputs.scene_distance = 600;
  const WidthRequestResult measured = ApplyWidthRequest(state, inputs);
  // The request is kept as entered even though the width is not: 600 / 250 = 2.4 is beyond 2, so
  // the width becomes 600 / 2 = 300.
  EXPECT_EQ(measured.requested_width, 250);
  EXPECT_EQ(measured.width, 300);
  for (const double nothing : {-5., std::nan("")}) {
    inputs.requested_width = nothing;
    EXPECT_FALSE(ApplyWidthRequest(state, inputs).applied);
  }
}

TEST(LensGaps, TellsWhetherALockedLensReachesARatio) {
  OpticsState state = CatalogueProjector({Lens(1, 1.2, 2), Lens(2, 1, 9)}, 1);
  const auto within = [&](double tr) { return IsThrowWithinLensRange(state, {}, tr); };
  // The answer is -1 while no lens is locked, 1 within the range and 0 outside.
  EXPECT_EQ(within(1.5), -1);
  state.lens_locked = true;
  // The range of 1.2 to 2 has a margin of about 0.0001 at both ends, so 1.1999 passes and 1.1998
  // does not. Lens 2 would reach these ratios but is not the locked one.
  EXPECT_EQ(within(1.1999), 1);
  EXPECT_EQ(within(2.0001), 1);
  EXPECT_EQ(within(1.1998), 0);
  EXPECT_EQ(within(2.0003), 0);
  state.built_lens_id = 3;
  // Lens 3 has no relation here, so the answer is again -1 and not a refusal.
  EXPECT_EQ(within(1.5), -1);
}

TEST(LensGaps, OpticsFollowANewDistance) {
  RelationRow lens = Lens(1, 1, 2);
  lens.LuminosityLossW = 10;
  lens.LuminosityLossT = 20;
  OpticsState state = CatalogueProjector({lens}, 1);
  state.lens_loss_preference = true;
  state.matrix_h = state.matrix_v = 1000;

  // The requested 400 would need a ratio of 300 / 400 = 0.75, but the lens starts at 1, so the
  // width ends at 300. The old width and distance play no part.
  const DistanceOptics wide =
      OpticsAtDistance(state, {.width = 100, .requested_width = 400, .distance = 50}, 300);
  EXPECT_TRUE(wide.valid);
  EXPECT_DOUBLE_EQ(wide.width, 300);
  EXPECT_DOUBLE_EQ(wide.throw_ratio, 1);
  EXPECT_EQ(wide.distance, 300);

  const DistanceOptics pixel = OpticsAtDistance(state, {.mode = kModePixel, .width = 200}, 300);
  EXPECT_TRUE(pixel.pixel_set && !pixel.lux_set);
  // A width of 200 is 2000 mm, shared by 1000 pixels.
  EXPECT_DOUBLE_EQ(pixel.pixel_mm, 2);

  const OpticsInputs by_lux{.mode = kModeLux, .width = 200};
  // The state has no lumens yet, so there is no lux to report.
  EXPECT_FALSE(OpticsAtDistance(state, by_lux, 300).lux_set);
  state.lumens = 4000;
  // The square image of 2 m by 2 m has 4 square metres, so 4000 lumens give 1000 lux. Ratio 1.5 is
  // halfway between the losses of 10 and 20 percent, which leaves 850.
  EXPECT_DOUBLE_EQ(OpticsAtDistance(state, by_lux, 300).lux, 850);

  // In distance mode the distance is itself the input, so there is nothing to follow.
  EXPECT_FALSE(OpticsAtDistance(state, {.mode = kModeDistance, .width = 200}, 300).valid);
  EXPECT_FALSE(OpticsAtDistance(state, {.width = 200}, 0.0009).valid);
  EXPECT_FALSE(OpticsAtDistance(state, {.width = 200}, std::nan("")).valid);
}

TEST(OpticsSolver, SolvesACustomProjector) {
  struct Case {
    const char* what;
    OpticsInputs inputs;
    double lumens;
    double width, throw_ratio, distance, needed_distance;
  };
  // The image needs 5000 / 500 = 10 square metres, and its height is 0.5625 of its width. The
  // width in metres is therefore sqrt(10 / 0.5625), and the factor 100 turns it into scene units.
  const double lit_width = 100 * std::sqrt(5000 / (500 * 0.5625));
  // Custom projector with ratios 1 to 2. A measured distance of 500 replaces the ratio of 1.5 by
  // 500 / 300. When 400 is requested at 200, the width stops at 200, and needed_distance tells
  // that the request would take 400 * 1 = 400. A pixel of 2 mm times 1920 is 3840 mm, or 384
  // units. Lux without lumens cannot give a width, so 300 stays. With no input at all the width is
  // 5.
  const Case cases[] = {
      {"width", {.width = 300, .throw_ratio = 1.5}, 0, 300, 1.5, 450, 450},
      {"width, ratio out of range", {.width = 300, .throw_ratio = 2.5}, 0, 300, 2, 600, 600},
      {"width, measured distance",
       {.width = 300, .throw_ratio = 1.5, .scene_distance = 500},
       0,
       300,
       500. / 300,
       500,
       500},
      {"requested width out of reach",
       {.width = 300, .requested_width = 400, .throw_ratio = 1.5, .scene_distance = 200},
       0,
       200,
       1,
       200,
       400},
      {"distance",
       {.mode = kModeDistance, .width = 1, .distance = 450, .throw_ratio = 1.5},
       0,
       300,
       1.5,
       450,
       450},
      {"pixel size", {.mode = kModePixel, .pixel_mm = 2, .throw_ratio = 1}, 0, 384, 1, 384, 384},
      {"lux",
       {.mode = kModeLux, .lux = 500, .throw_ratio = 1},
       5000,
       lit_width,
       1,
       lit_width,
       lit_width},
      {"lux without light",
       {.mode = kModeLux, .width = 300, .lux = 500, .throw_ratio = 1},
       0,
       300,
       1,
       300,
       300},
      {"nothing given", {}, 0, 5, 1, 5, 5},
  };
  for (const Case& c : cases) {
    OpticsState state = CustomProjector(1, 2);
    state.lumens = c.lumens;
    const OpticsSolution solution = SolveOptics(state, c.inputs);
    EXPECT_DOUBLE_EQ(solution.width, c.width) << c.what;
    EXPECT_DOUBLE_EQ(solution.throw_ratio, c.throw_ratio) << c.what;
    EXPECT_DOUBLE_EQ(solution.distance, c.distance) << c.what;
    EXPECT_DOUBLE_EQ(solution.needed_distance, c.needed_distance) << c.what;
    // Without lumens the requested lux is passed through, raised to the floor of 0.1.
    EXPECT_NEAR(solution.lux, std::max(c.inputs.lux, 0.1), 1e-9) << c.what;
    EXPECT_EQ(solution.status, kFeasible) << c.what;
    EXPECT_EQ(solution.lens_count, -1) << c.what;
  }
}

TEST(OpticsSolver, ReportsTheWholePicture) {
  OpticsState state = CustomProjector(1, 2);
  const OpticsSolution solution = SolveOptics(state, {.width = 300, .throw_ratio = 1.5});
  EXPECT_DOUBLE_EQ(solution.height, 168.75);
  EXPECT_DOUBLE_EQ(solution.pixel_mm, 1.5625);
  // The nearest and farthest distances are the width times both ends of the ratio range, 300 * 1
  // and 300 * 2.
  EXPECT_EQ(solution.min_distance, 300);
  EXPECT_EQ(solution.max_distance, 600);
  EXPECT_TRUE(solution.tr_range_trusted);
  const OpticsInputs too_near{.requested_width = 400, .throw_ratio = 1.5, .scene_distance = 300};
  // The requested width of 400 needs at least 400 * 1.5 = 600, twice the measured distance.
  EXPECT_EQ(SolveOptics(CustomProjector(1.5, 2), too_near).needed_distance, 600);

  // A pixel scale of 2 halves the pixel size and doubles the displayed resolution both ways.
  state.pixel_scale = 2;
  const OpticsSolution quad = SolveOptics(state, {.width = 300, .throw_ratio = 1.5});
  EXPECT_DOUBLE_EQ(quad.pixel_mm, 0.78125);
  EXPECT_EQ(quad.display_h, 3840);
  EXPECT_EQ(quad.display_v, 2160);
  // Doubling the largest 32-bit number would overflow, so the displayed count has to stop at that
  // number.
  state.matrix_h = std::numeric_limits<std::int32_t>::max();
  EXPECT_EQ(SolveOptics(state, {}).display_h, state.matrix_h);
}

TEST(OpticsSolver, StoresTheWidthRequestUnlessAHandleIsDragged) {
  const OpticsState state = CustomProjector(1, 2);
  OpticsInputs inputs{.width = 300, .distance = 900, .throw_ratio = 2.5};
  EXPECT_TRUE(SolveOptics(state, inputs).store_sw_request);
  EXPECT_EQ(SolveOptics(state, inputs).requested_width, 300);
  // During a drag the ratio is neither clamped to 2 nor turned into a stored request, so 2.5
  // survives.
  inputs.target_drag = true;
  const OpticsSolution dragged = SolveOptics(state, inputs);
  EXPECT_FALSE(dragged.store_sw_request);
  EXPECT_EQ(dragged.requested_width, 0);
  EXPECT_EQ(dragged.throw_ratio, 2.5);
  // In distance mode the request is reported during a drag as well. It is 900 / 2 = 450, so the
  // ratio of 2.5 was clamped here.
  inputs.mode = kModeDistance;
  EXPECT_EQ(SolveOptics(state, inputs).requested_width, 450);
}

TEST(OpticsSolver, CountsTheLensesOfAFreeCatalogueProjector) {
  OpticsState state = CatalogueProjector({Lens(1, 1, 1.5), Lens(2, 2, 3)}, 2);
  OpticsInputs inputs{.width = 200, .throw_ratio = 1, .previous_lens_count = 2};
  const OpticsSolution free = SolveOptics(state, inputs);
  EXPECT_EQ(free.throw_ratio, 2);  // clamped to the selected lens
  EXPECT_EQ(free.windows.size(), 2u);
  EXPECT_EQ(free.selected_window, 1);
  // The count is made afresh, giving 1, although the previous count passed in was 2.
  EXPECT_EQ(free.lens_count, 1);

  // The drag leaves 1.7 unclamped, in the gap between both lenses, so none covers it.
  inputs.target_drag = true;
  inputs.throw_ratio = 1.7;
  const OpticsSolution in_gap = SolveOptics(state, inputs);
  EXPECT_EQ(in_gap.lens_count, 0);
  EXPECT_EQ(in_gap.status, kOutOfRange);

  state.lens_locked = true;
  const OpticsSolution locked = SolveOptics(state, inputs);
  // With a locked lens the others do not matter, so nothing is counted and -1 leads to a feasible
  // status.
  EXPECT_EQ(locked.lens_count, -1);
  EXPECT_EQ(locked.status, kFeasible);

  const OpticsSolution no_lenses = SolveOptics(CatalogueProjector({}), {.width = 200});
  EXPECT_EQ(no_lenses.throw_ratio, 1);
  EXPECT_FALSE(no_lenses.tr_range_trusted);
  EXPECT_EQ(no_lenses.lens_count, -1);
}

TEST(OpticsSolver, FindsTheWidthForALuxThroughTheLens) {
  RelationRow lens = Lens(1, 1, 2);
  // The loss rises from 10 percent at ratio 1 to 30 at ratio 2. The width decides the ratio at the
  // fixed distance of 600, the ratio the loss, and the loss the width that gives 500 lux, so the
  // solver has to bring them into agreement.
  lens.LuminosityLossW = 10;
  lens.LuminosityLossT = 30;
  OpticsState state = CatalogueProjector({lens}, 1);
  state.lumens = 5000;
  state.lens_loss_preference = true;
  const OpticsInputs inputs{.mode = kModeLux, .lux = 500, .throw_ratio = 1, .scene_distance = 600};
  const OpticsSolution solution = SolveOptics(state, inputs);
  EXPECT_NEAR(solution.lux, 500, 1e-3);
  EXPECT_NEAR(solution.lens_loss_percent, 10 + 20 * (600 / solution.width - 1), 1e-9);
  EXPECT_DOUBLE_EQ(solution.lumens_out, 5000 * (1 - solution.lens_loss_percent / 100));
  state.lens_loss_preference = false;
  EXPECT_EQ(SolveOptics(state, inputs).lumens_out, 5000);
  state.lens_loss_preference = true;
  state.has_db_data = false;
  // The loss comes from catalogue data, so without that data the full lumens remain even with the
  // preference on.
  EXPECT_EQ(SolveOptics(state, inputs).lumens_out, 5000);
}

TEST(OpticsSolver, TakesTheRatioFromTheDistanceFormulas) {
  // The distance of 400 is 4 m, so L/4 and L/2 give a range of 1 to 2, which clamps 9 and 0.5. If
  // only one formula gives a ratio, that ratio is the single choice, 4 / 3. If neither does, the
  // catalogue range of 1 to 2 applies and 1.4 stays.
  const struct {
    const char *wide, *tele;
    double throw_ratio, solved;
  } cases[] = {{"L/4", "L/2", 1.5, 1.5}, {"L/4", "L/2", 9, 2},     {"L/4", "L/2", 0.5, 1},
               {"L/3", "", 1.4, 4. / 3}, {"", "L/3", 1.2, 4. / 3}, {"-1", "?", 1.4, 1.4}};
  for (const auto& c : cases) {
    RelationRow lens = Lens(1, 1, 2);
    lens.FormulaRatioLWL = c.wide;
    lens.FormulaRatioLTL = c.tele;
    OpticsState state = CatalogueProjector({lens}, 1);
    state.use_formula_range = true;
    const OpticsSolution solution =
        SolveOptics(state, {.mode = kModeDistance, .distance = 400, .throw_ratio = c.throw_ratio});
    EXPECT_DOUBLE_EQ(solution.throw_ratio, c.solved) << c.wide << " " << c.tele;
    EXPECT_DOUBLE_EQ(solution.width, 400 / c.solved) << c.wide << " " << c.tele;
  }
}

// Any input must produce finite, positive results.
TEST(OpticsSolver, BadFiguresStillGiveASolution) {
  // The relations have negative, missing and reversed ranges, and matrix size and pixel scale are
  // negative, so the fallbacks have to work together and not just one by one.
  OpticsState state = CatalogueProjector({Lens(1, -1, -1), Lens(2, 0, 0), Lens(3, 3, 1)}, 1);
  state.matrix_h = state.matrix_v = state.pixel_scale = -1;
  const auto expect_figures = [&](double bad, CalcModeIndex mode) {
    const OpticsSolution solution = SolveOptics(state, {.mode = mode,
                                                        .width = bad,
                                                        .requested_width = bad,
                                                        .distance = bad,
                                                        .pixel_mm = bad,
                                                        .lux = bad,
                                                        .throw_ratio = bad,
                                                        .scene_distance = bad});
    for (const double value : {solution.width, solution.distance, solution.throw_ratio,
                               solution.pixel_mm, solution.lux, solution.height}) {
      EXPECT_TRUE(std::isfinite(value) && value > 0) << bad << " " << mode << " " << value;
    }
  };
  for (const double lumens : {-1, 5000}) {
    for (const bool locked : {false, true}) {
      for (const double scale : {100.0, 0.0, -1.0}) {
        state.lumens = lumens;
        state.lens_locked = locked;
        state.unit_scale = scale;
        for (const double bad : {-1.0, std::nan(""), std::numeric_limits<double>::infinity()}) {
          // The numbers run from -1 to 4, more than the four named modes, so unknown modes must
          // give usable figures too.
          for (const int mode : {-1, 0, 1, 2, 3, 4}) expect_figures(bad, CalcModeIndex{mode});
        }
      }
    }
  }
}

}  // namespace
}  // namespace kavel

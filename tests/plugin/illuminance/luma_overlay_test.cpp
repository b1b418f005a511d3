/*
 * Checks the luma map drawn over the view by comparing LumaMapOverlay with LuxMeasure, with an
 * overlay that starts from nothing, and with the texts and polygons a redraw records. Cells()
 * updates one overlay that lives as long as the test, so what it keeps is carried from edit to
 * edit, while FreshCells() has nothing to carry. The other tests cover the legend's labels and
 * mouse handling, the budget warning and the statistics file.
 */
#include <cstdlib>
#include <iostream>
#include <limits>
#include <random>

#include "host/driver/view_input.h"
#include "host/system/console.h"
#include "tests/plugin/illuminance/lit_scene.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

using Texts = std::vector<std::string>;

class Overlay : public LitScene {
 protected:
  // Flattens the tiles in the order in which the overlay hands them out, so comparing two results
  // also compares that order.
  std::vector<LumaCell> CellsOf(LumaMapOverlay& overlay) {
    overlay.Update(document_, &View());
    std::vector<LumaCell> cells;
    overlay.Cells().ForEachTile([&cells](const MeasuredTile& tile) {
      cells.insert(cells.end(), tile.cells.begin(), tile.cells.end());
    });
    return cells;
  }
  std::vector<LumaCell> Cells() { return CellsOf(overlay_); }
  std::vector<LumaCell> FreshCells() {
    LumaMapOverlay fresh;
    return CellsOf(fresh);
  }

  host::BaseVideoPost& map_ = AddLumaMap();
  LumaMapOverlay overlay_;
};

TEST_F(Overlay, AgreesWithTheMeterExceptWithinATexelOfAShadowsEdge) {
  // About 0.98 cm on the wall, where the picture is 400 cm wide.
  constexpr double kTexel = 1.25 * 400 / 512;
  AddPlate(At(0, 0, 400), 100, 50);
  Set(map_, LUMA_CELL_SIZE, 25);
  Set(map_, LUMA_SHOW_UNLIT, true);
  LuxMeasure measure;
  int lit = 0, shadowed = 0;
  for (const LumaCell& cell : Cells()) {
    const auto& [position, lux] = cell.corners[0];
    const host::Vector point(position.x, position.y, position.z);
    const host::Vector local = point - lens_;
    // The plate stands halfway, so its shadow has edges at 100 and 50 cm from the axis. The value
    // is negative inside it: (75, 25) gives max(-25, -25) = -25. The tests of local.z leave out
    // the plate itself, at 400.
    const double outside = std::max(std::abs(local.x) - 100, std::abs(local.y) - 50);
    if (local.z > 700 && std::abs(outside) < kTexel) continue;
    measure.MeasureAt(document_, point, true);
    ASSERT_NEAR(lux, measure.Reading().total_lux, 1e-6) << local.x << ' ' << local.y;
    lit += lux > 0;
    shadowed += local.z > 700 && outside < 0;
  }
  // Guards against a loop that compared next to nothing. A 25 cm grid through the wall's centre
  // has 7 x 3 = 21 points strictly inside the shadow.
  EXPECT_GT(lit, 100);
  EXPECT_GT(shadowed, 20);
}

TEST_F(Overlay, EqualsAFreshOneAfterRandomEdits) {
  Set(map_, LUMA_CELL_SIZE, 40);
  std::vector<host::BaseObject*> plates = {&AddPlate(At(0, 0, 400), 60, 30, 6)};
  std::mt19937 random(7);
  const auto between = [&random](int low, int high) {
    // The remainder becomes a double before low is added; in an unsigned sum a low of -80 would
    // wrap. Both ends can occur.
    return low + random() % (high - low + 1) * 1.0;
  };
  for (int step = 0; step < 16; ++step) {
    // Sixteen steps run each of the eight edits twice, first with one worker and then with eight.
    host::SetWorkerCount(step < 8 ? 1 : 8);
    // The list is never empty: steps 0 and 8 add a copy, steps 6 and 14 take one plate out.
    auto& plate = static_cast<host::PolygonObject&>(*plates[random() % plates.size()]);
    switch (step % 8) {
      case 0:  // the copy's tiles equal the original's
        plates.push_back(document_->InsertObject(plate.GetClone()));
        break;
      case 1:
        plate.SetRelPos(At(between(-80, 80), between(-40, 40), between(300, 700)));
        break;
      case 2:  // a point that the cheap hash does not sample
        plate.GetPointW()[1].y += between(20, 40);
        plate.Message(host::MSG_UPDATE);
        break;
      case 3:  // only signs change
        plate.SetMl({plate.GetMl().off, -plate.GetMl().v1, -plate.GetMl().v2, plate.GetMl().v3});
        break;
      case 4:
        Edit(projector_, CUSTOM_LUMENS, between(4000, 12000));
        break;
      case 5:
        // The plate moves while shadows are off, and the updates in between show overlay_ that
        // state. Shadows kept from before the move would be out of date when they return.
        Set(map_, LUMA_SHADOWS, false);
        Cells();
        plate.SetRelPos(At(between(-80, 80), 0, 500));
        Cells();
        Set(map_, LUMA_SHADOWS, true);
        break;
      case 6:
        plate.SetEditorMode(host::MODE_OFF);
        // The hidden plate stays in the document, but later steps have to edit one that still
        // shows.
        std::erase(plates, &plate);
        break;
      default:
        Set(map_, LUMA_SHOW_UNLIT, !Get(map_, LUMA_SHOW_UNLIT));
    }
    const std::vector<LumaCell> cells = Cells();
    ASSERT_FALSE(cells.empty());
    ASSERT_TRUE(cells == FreshCells()) << "step " << step;
  }
  // The fresh overlay has to build everything while parallel loops fail, and must still arrive at
  // the same cells.
  host::MakeFail(host::Fault::kParallelLoop, host::kAnyType, host::kAlways);
  EXPECT_TRUE(Cells() == FreshCells());
}

TEST_F(Overlay, RedoesOnlyWhatChanged) {
  host::BaseObject& aside = AddPlate(At(0, 2000, 400), 10, 10);
  host::BaseObject& in_beam = AddPlate(At(0, 0, 400), 10, 10);
  // Both refer into overlay_, so they show the latest update without being fetched again.
  const LumaMapOverlay::Statistics& statistics = overlay_.GetStatistics();
  const LumaCells::Summary& built = overlay_.Cells().GetSummary();
  Cells();
  View().GetEditorCamera().SetRelPos({});
  Cells();
  EXPECT_EQ(statistics.rebuilds, 1);
  EXPECT_EQ(statistics.receivers, 3);

  // One plate moves far outside the beam and the other is marked dirty without a change: the
  // overlay rebuilds, but no shadow map and no tile is done again.
  aside.SetRelPos(At(0, 3000, 400));
  in_beam.SetDirty(host::DIRTYFLAGS_DATA);
  Cells();
  EXPECT_EQ(statistics.rebuilds, 2);
  EXPECT_EQ(statistics.maps_rebuilt, 0);
  EXPECT_EQ(built.measured, 0);

  // Without this plate the shadow changes, so the map is rebuilt and every tile is measured again.
  document_->DeleteObject(&in_beam);
  Cells();
  EXPECT_EQ(statistics.maps_rebuilt, 1);
  EXPECT_EQ(built.measured, built.tiles);
}

TEST_F(Overlay, IgnoresSondesAndBrokenPolygons) {
  const std::vector<LumaCell> plain = Cells();
  host::BaseObject& sonde = *document_->InsertObject(host::BaseObject::Alloc(kSondeObject));
  // A whole plate here would cast a shadow of 200 x 100 cm and add cells of its own, so equality
  // shows that the five below are neither casters nor receivers.
  sonde.InsertLast(AddPlate(At(0, 0, 400), 100, 50).Remove());
  AddPlate(At(0, 0, 400), 100, 50).GetPolygonW()[0].d = -1;
  AddPlate(At(0, 0, 400), 100, 50).GetPointW()[3].x = std::numeric_limits<double>::quiet_NaN();
  AddPlate(At(0, 0, 400), 100, 0);
  AddPlate({}, 100, 50).SetMl({At(0, 0, 400), {}, {}, {}});
  EXPECT_TRUE(Cells() == plain);

  projector_.SetMl({{}, {}, {}, {}});
  Set(map_, LUMA_SHOW_UNLIT, true);
  EXPECT_TRUE(Cells().empty());
}

TEST_F(Overlay, IsShownOnlyWhileViewAndFirstPostHaveItOn) {
  const auto shown = [this] {
    host::RedrawView(View());
    return DrawnTexts() == Texts{"1000 lux", "0.0 lux", "Luma Map"};
  };
  EXPECT_TRUE(shown());
  View().SetParameter(host::VIEW_LIGHT_MAP, 0);
  EXPECT_FALSE(shown());
  // AddLumaMap also switches the view back on. Disabling the new post then hides the map although
  // map_ is still enabled, so the new one is the post that counts.
  host::BaseVideoPost& first = AddLumaMap();
  EXPECT_TRUE(shown());
  first.SetBit(host::BIT_VPDISABLED);
  EXPECT_FALSE(shown());
  EXPECT_TRUE(Cells().empty());
}

TEST_F(Overlay, WithoutAGradientItDoesNotCountAsShown) {
  EXPECT_TRUE(IsLumaMapShownInView(document_, &View()));
  map_.GetDataInstance()->SetData(LUMA_GRADIENT, 0);
  EXPECT_TRUE(Cells().empty());
  EXPECT_FALSE(IsLumaMapShownInView(document_, &View()));
}

TEST_F(Overlay, ARangeWithEqualEndsSpansOneLux) {
  Set(map_, LUMA_AUTO_RANGE, false);
  Set(map_, LUMA_MIN_LUX, 500);
  Set(map_, LUMA_MAX_LUX, 500);
  host::RedrawView(View());
  EXPECT_EQ(DrawnTexts(), (Texts{"501 lux", "500 lux", "Luma Map"}));
}

TEST_F(Overlay, WarnsOnceWhenTheSceneExceedsItsBudgets) {
  // The plate almost fills the beam, which is 350 x 175 cm there. Cells of 0.2 cm would make 1700
  // x 850 = 1,445,000 of them.
  AddPlate(At(0, 0, 700), 340, 170, 10);
  Set(map_, LUMA_CELL_SIZE, 0.2);
  host::ClearConsole();
  for (const double opacity : {0.5, 1.0}) {
    Set(map_, LUMA_OPACITY, opacity);
    host::RedrawView(View());
  }
  EXPECT_EQ(DrawnTexts().back(), "Luma Map (partial)");
  EXPECT_LT(Drawn<host::drawn::Polygon>().size(), 220'000u);
  ASSERT_EQ(host::ConsoleLines().size(), 1u);
  EXPECT_TRUE(host::ConsoleLines()[0].text.starts_with("[LumaMap] overlay budget reached"));
}

// The variable is read once, so this needs a process of its own.
TEST_F(Overlay, AppendsAStatisticsLineForEachUpdate) {
  const auto print_statistics = [this] {
    const ScratchFolder folder;
    const std::string path = folder.Path() / "statistics";
    setenv("KAVEL_LUMA_STATS_FILE", path.c_str(), 1);
    Cells();
    Cells();
    std::cerr << ReadWholeFile(path);
  };
  // The threadsafe style runs the test program anew for the child, which therefore has not read
  // the variable yet. EXPECT_EXIT matches what the child writes to stderr, hence the copy of the
  // file to std::cerr. The second line repeats rebuilds=1, since nothing changed between the
  // updates.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  EXPECT_EXIT((print_statistics(), std::_Exit(0)), testing::ExitedWithCode(0),
              "^(rebuilds=1 beams=1 maps_rebuilt=1 receivers=1 tasks=[0-9]+ measured=[0-9]+ "
              "samples=[0-9]+ cells=[0-9]+( (gather|walk|maps|sample|draw)_ms=[0-9]+\\.[0-9]{3}){5}"
              "\n){2}$");
}

TEST_F(Overlay, TheLegendIsHitMovedAndResized) {
  View().SetFrame(host::ViewFrame{0, 0, 800, 600});
  StoreLegendPlacement({1, 1, 1});
  // The legend cannot be hit before the overlay's first update, wherever its placement puts it.
  EXPECT_EQ(LumaLegendHitTest(overlay_, &View(), 700, 400), OverlayHit::kNone);
  Cells();
  const LegendLayout layout = LumaLegendLayout(View(), PrefsLegendPlacement());
  EXPECT_EQ(layout.position, (Point2{670, 388}));
  EXPECT_EQ((Point2{layout.width, layout.height}), (Point2{112, 192}));
  EXPECT_EQ(LumaLegendHitTest(overlay_, &View(), 700, 400), OverlayHit::kBox);
  // The box ends at 670 + 112 = 782 and 388 + 192 = 580; the grip reaches two pixels further.
  EXPECT_EQ(LumaLegendHitTest(overlay_, &View(), 784, 582), OverlayHit::kGrip);
  EXPECT_EQ(LumaLegendHitTest(overlay_, &View(), 785, 583), OverlayHit::kNone);

  host::RedrawView(View());
  // Moves the box to (344, 200), halfway along its range on both axes. Its corner is then at (456,
  // 392), so the next press, at (454, 390), takes the grip.
  host::PressInView(View(),
                    {.x = 700, .y = 400, .qualifier = host::QCTRL, .steps = {{-326, -188}}});
  EXPECT_EQ(PrefsLegendPlacement(), (OverlayPlacement{0.5, 0.5, 1}));
  host::PressInView(View(), {.x = 454, .y = 390, .qualifier = host::QCTRL, .steps = {{40, 60}}});
  EXPECT_GT(PrefsLegendPlacement().scale, 1);
}

}  // namespace
}  // namespace kavel

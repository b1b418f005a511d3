// What a view shows of a projector.
#include "host/system/faults.h"
#include "plugin/base/luma_map_switch.h"
#include "plugin/base/preference_gradient.h"
#include "plugin/base/preference_store.h"
#include "plugin/projector/view/primitives.h"
#include "tests/plugin/projector/view/view_scene.h"

namespace kavel {
namespace {

using Drawing = ViewScene;

// Runs for a custom projector and for a model, both below a turned parent and with shift and bank,
// so a corner worked out in the wrong space or without one of these would not match a drawn line.
TEST_F(Drawing, TheFrustumHasTheCornersOfTheCone) {
  for (host::BaseObject* projector :
       {&AddCustom(AddTurnedParent()), &AddModel("H20", "NG-14", AddTurnedParent())}) {
    Select(*projector);
    Edit(*projector, PROJECTOR_SHIFT_H, 0.2);
    Edit(*projector, PROJECTOR_SHIFT_V, -0.3);
    Edit(*projector, PROJECTOR_BANK, 0.4);
    const ProjectorCone cone = Cone(*projector);
    // Guards the test itself: without a shift in both directions the frustum would be symmetrical
    // and the corner checks would prove less.
    ASSERT_TRUE(cone.h != 0 && cone.v != 0);
    const auto corners = Corners(cone);
    for (const host::Vector& corner : corners) EXPECT_TRUE(HasLine(cone.world.off, corner));
    EXPECT_TRUE(HasLine(cone.world.off, Target(*projector)));

    // The dial's hand points to the top of the picture, and the width handle sits there.
    const double radius = cone.sw * cone.aspect / 4;
    // The radius is a quarter of the picture's height: a width of 400 at an aspect of 9/16 is 225
    // high and gives 56.25.
    EXPECT_TRUE(HasLine(Target(*projector), Target(*projector) + cone.world.v2 * radius));
    const host::HandleInfo width =
        host::ObjectDataOf(*projector)
            ->GetHandle(*projector, static_cast<std::int32_t>(Handle::kWidthDrag));
    // The handle's position is local to the object, so GetMg takes it to the world, where the
    // middle of the first two corners is the middle of the top edge.
    EXPECT_AT(projector->GetMg() * width.position, Lerp(corners[0], corners[1], 0.5), 1e-6);
  }
}

TEST_F(Drawing, AStackHasAFrustumForEachMachine) {
  host::BaseObject& projector = Select(AddModel("H20", "NG-14"));
  Edit(projector, STACK_ENABLED, true);
  // Finds the lens ends of the frusta through the lines that end on the first picture corner. The
  // length bound leaves out shorter lines that end there too. It reads the scene anew on each call
  // and keeps the drawing order, on which the height comparison below relies.
  const auto apexes = [&] {
    std::vector<host::Vector> found;
    for (const auto& line : SceneLines()) {
      if (Length(line.to - Corners(Cone(projector))[0]) < 1e-6 &&
          Length(line.to - line.from) > 300) {
        found.push_back(line.from);
      }
    }
    return found;
  };
  ASSERT_EQ(apexes().size(), 2u);
  EXPECT_GT(apexes()[1].y - apexes()[0].y, 20);
  // The projector's own lens lies midway between the two machines, so neither apex coincides with
  // it.
  EXPECT_AT(Lerp(apexes()[0], apexes()[1], 0.5), Lens(projector), 1e-6);

  Edit(projector, STACK_SHOW_OUTLINE, false);
  ASSERT_EQ(apexes().size(), 1u);
  EXPECT_AT(apexes()[0], Lens(projector), 1e-6);
}

TEST_F(Drawing, TheRangeFramesHoldTheDistanceOrTheWidth) {
  host::BaseObject& projector = Select(AddCustom());  // 0.8 to 1.5
  // The frame is 16:9, so half its height is 9/32 of the width. A width of 400 puts the corner at
  // (200, 112.5), and the dash runs 80 inwards to x = 120.
  const auto has_dash_from = [&](double width, double distance) {
    const host::Vector corner = {width / 2, width * 9 / 32, distance};
    return HasLine(corner, corner - host::Vector(0.2 * width, 0, 0));
  };
  const double distance = Cone(projector).d_scr;
  // The throw ratio is distance over width. With the distance held, each end of the range gives a
  // width: at 600 these are 750 and 400.
  EXPECT_TRUE(has_dash_from(distance / 0.8, distance));
  EXPECT_TRUE(has_dash_from(distance / 1.5, distance));
  Type(projector, CalcMode::kWidth, 400);
  // With the width held at 400, the same ends give distances instead: 0.8 * 400 = 320 and 1.5 *
  // 400 = 600.
  EXPECT_TRUE(has_dash_from(400, 320));
  EXPECT_TRUE(has_dash_from(400, 600));
}

TEST_F(Drawing, OnlySelectedOrPinnedActiveProjectorsAreDrawn) {
  host::BaseObject& projector = AddCustom();
  EXPECT_TRUE(SceneLines().empty());
  Edit(projector, DISPLAY_UNSELECTED, true);
  EXPECT_FALSE(SceneLines().empty());
  // The projector is now both pinned and selected, so this shows that being inactive outweighs
  // either.
  SetProjectorFlag(&Select(projector), MANAGER_ACTIVE, false);
  Settle();
  EXPECT_TRUE(Drawn<host::drawn::Line>().empty());
  EXPECT_TRUE(Drawn<host::drawn::Texture>().empty());
}

TEST_F(Drawing, TheFillsGoFarToNearAndNeedTheLampOnAndTheLumaMapOff) {
  host::BaseObject& projector = Select(AddCustom());
  Edit(projector, DISPLAY_SCREEN, true);
  // Fills are told apart by the identity of their bitmap, so this works only while the drawing
  // uses the very bitmap that the getter returns.
  const auto fills = [&](const host::BaseBitmap* bitmap) {
    std::vector<host::drawn::Texture> found = Drawn<host::drawn::Texture>();
    std::erase_if(found, [&](const auto& texture) { return texture.bitmap != bitmap; });
    return found;
  };
  EXPECT_EQ(fills(ScreenFillTile()).size(), 1u);
  // One fill for each side of the frustum, in drawing order. Transparent sides have to be drawn
  // from far to near to blend properly.
  const auto sides = fills(BeamFadeRamp(document_, 1));
  ASSERT_EQ(sides.size(), 4u);
  // The camera is on the right, which is towards -x in beam space.
  EXPECT_GT(sides.front().corners[2].point.x + sides.front().corners[3].point.x, 100);
  EXPECT_LT(sides.back().corners[2].point.x + sides.back().corners[3].point.x, -100);

  // The line count is the baseline for each step below: switching the fills must leave the
  // outlines as they are.
  const std::size_t lines = SceneLines().size();
  const auto expect_fills = [&](std::size_t count) {
    Settle();
    EXPECT_EQ(fills(ScreenFillTile()).size() + fills(BeamFadeRamp(document_, 1)).size(), count);
    EXPECT_EQ(SceneLines().size(), lines);
  };
  document_->GetActiveRenderData()->InsertVideoPost(host::BaseVideoPost::Alloc(kLumaMapVideoPost));
  View().SetParameter(host::VIEW_LIGHT_MAP, 1);
  expect_fills(0);
  // The video post stays in the document, so turning off the view's parameter alone has to bring
  // back all five fills, one for the screen and four for the sides.
  View().SetParameter(host::VIEW_LIGHT_MAP, 0);
  expect_fills(5);
  SetProjectorFlag(&projector, MANAGER_LAMP, false);
  expect_fills(0);
}

// Each lens's light loss calls for the other, so the solver stops at the end of one's range.
TEST_F(Drawing, ABeamBetweenTwoLensesIsDrawn) {
  StoreTypedPreference(PREFS_LENS_LOSS, true);
  host::BaseObject& projector = Select(AddModel("H20"));
  Type(projector, CalcMode::kDistance, 2000);
  for (const double lux : {1190, 1220, 1250}) {
    Type(projector, CalcMode::kLux, lux);
    EXPECT_EQ(Get(projector.Data(), SUMMARY_STATUS), "Feasible");
    // The status alone could read well while nothing is drawn, so the frustum's first edge is
    // looked for too.
    EXPECT_TRUE(HasLine(Lens(projector), Corners(Cone(projector))[0])) << lux;
  }
}

TEST_F(Drawing, WithoutACoveringLensOnlyTheGaugeShowsTheWayBack) {
  host::BaseObject& projector = Select(AddModel("H20", "NG-14"));
  // Read while a lens still covers the ratio, because the lines are compared with this place after
  // the ratio has changed.
  const host::Vector lens = Lens(projector);
  Set(*projector.GetDataInstance(), PROJECTOR_THROW_RATIO, 0.8);  // between two lenses
  host::RedrawView(View());
  const auto from_lens = [&](const auto& line) { return Length(line.from - lens) < 1e-6; };
  // A frustum would add four more lines from the lens, one to each corner.
  EXPECT_EQ(std::ranges::count_if(SceneLines(), from_lens), 1);  // the aim line
  EXPECT_TRUE(State(projector).gauge.valid);
}

TEST_F(Drawing, NoToolIsLitUnderAPointerThatOnlyHovers) {
  Select(AddCustom());
  const auto rectangles = [&] { return Drawn<host::drawn::Polygon>().size(); };
  // The count without a pointer is the reference: a lit tool would add a polygon to it.
  const std::size_t unlit = rectangles();
  for (const HudIcon tool : {HudIcon::kProjector, HudIcon::kAxisCentre, HudIcon::kBanking}) {
    const Point2 place = IconPlaces(tool).back();
    host::HoverInView(View(), place.x, place.y);
    host::RedrawView(View());
    EXPECT_EQ(rectangles(), unlit);
  }
}

TEST_F(Drawing, ThePanelTellsModelsWithTheSameLensApart) {
  // Gives the red channel of the panel's name as painted, so that names are compared by what can
  // be seen.
  const auto name_band = [&](const char* model, const char* added = "") {
    host::BaseObject& projector = Select(AddModel(model, "FO-135"));
    projector.SetName(projector.GetName() + added);
    const ScreenBox band = Cell(projector).NameBand();
    const auto painted = host::PaintView(View());
    std::vector<std::uint8_t> pixels;
    // Starts one pixel in and stops before the far edge, which leaves the band's border out: from
    // 10 to 20 it reads 11 to 19.
    for (int y = static_cast<int>(band.y0) + 1; y < band.y1; ++y) {
      for (int x = static_cast<int>(band.x0) + 1; x < band.x1; ++x) {
        pixels.push_back(painted->GetPixel(x, y).r);
      }
    }
    // Frees the seat, so the next projector's panel is painted in the same place and the pixels
    // can be compared.
    document_->DeleteObject(&projector);
    return pixels;
  };
  // Painting the same model twice has to give the same pixels, or the differences below would
  // prove nothing.
  EXPECT_EQ(name_band("O17"), name_band("O17"));
  EXPECT_NE(name_band("O17"), name_band("O20"));
  EXPECT_NE(name_band("O17", ".1"), name_band("O20", ".1")) << "named as copies are";
}

TEST_F(Drawing, AnUnchangedRedrawMakesNoBitmap) {
  host::BaseObject& projector = Select(AddModel("H20", "NG-14"));
  Edit(projector, DISPLAY_SCREEN, true);
  const std::vector<host::DrawCall> before = View().GetCalls();
  const auto textures = Drawn<host::drawn::Texture>().size();
  // From here on a redraw that needs a new bitmap cannot get it, and its draw calls would differ
  // from those before.
  host::MakeFail(host::Fault::kBitmap);
  host::RedrawView(View());
  EXPECT_TRUE(View().GetCalls() == before);

  projector.SetName("Left");
  host::RedrawView(View());
  EXPECT_EQ(Drawn<host::drawn::Texture>().size(), textures - 1) << "only the name is made anew";
}

TEST_F(Drawing, TheFadeFollowsTheGradientOfThePreferences) {
  const int alpha = BeamFadeRamp(document_, 1)->GetAlpha(0, 0);
  // Compares pointers: opacities near 1 or above it share one ramp, so they do not each make a
  // bitmap.
  EXPECT_EQ(BeamFadeRamp(document_, 0.996), BeamFadeRamp(document_, 7));
  EXPECT_NEAR(BeamFadeRamp(document_, 0.5)->GetAlpha(0, 0), alpha / 2.0, 1);
  EditPreferences([](host::BaseContainer& preferences) {
    // Full value at both ends makes the gradient flat, so even the last row must be opaque. A ramp
    // kept from before the change would fail here.
    WriteGradientKnots({{{.position = 0, .value = 1}, {.position = 1, .value = 1}}}, preferences);
  });
  StorePrefsGradient(*LoadPrefsGradient());
  EXPECT_EQ(BeamFadeRamp(document_, 1)->GetAlpha(0, 255), 255);
}

TEST_F(Drawing, PanelsTakeTheirSeatsInDocumentOrder) {
  std::vector<host::BaseObject*> projectors;
  // Each new projector goes to the front of the list because the latest one added comes first in
  // the document.
  for (int i = 0; i < 4; ++i) projectors.insert(projectors.begin(), &AddCustom());
  for (host::BaseObject* each : projectors)
    document_->SetActiveObject(each, host::SelectionMode::kAdd);
  const auto seats = [&] {
    Settle();
    std::vector<int> columns;
    // A panel column is 135 wide, so an icon at x = 300 is in column 2.
    for (const Point2 icon : IconPlaces(HudIcon::kProjector)) columns.push_back(int(icon.x / 135));
    return columns;
  };
  EXPECT_EQ(seats(), (std::vector{0, 1, 2, 3}));
  SetProjectorFlag(projectors[0], MANAGER_ACTIVE, false);  // keeps its seat
  EXPECT_EQ(seats(), (std::vector{1, 2, 3}));
  // Unlike an inactive projector, one with its panel hidden gives up its seat, so the two after it
  // move up by one.
  Edit(*projectors[1], DISPLAY_HUD, false);
  EXPECT_EQ(seats(), (std::vector{1, 2}));
  document_->DeleteObject(projectors[0]);
  EXPECT_EQ(seats(), (std::vector{0, 1}));
}

TEST_F(Drawing, DashesStartAndEndOnTheEnds) {
  // With dashes of 10, a length of 100 takes six dashes and five gaps of 8, so the last one starts
  // at 90. A length of 25 or 1e12 is drawn as a single line, the latter instead of billions of
  // dashes.
  const struct {
    double length;
    std::size_t dashes;
    double last_from;
  } cases[] = {{100, 6, 90}, {25, 1, 0}, {1e12, 1, 0}};
  for (const auto& c : cases) {
    // Starts each case from a fresh drawing, so that only the dashes of this case are counted.
    host::RedrawView(View());
    DrawDashedLine(View(), {}, {c.length, 0, 0}, 10);
    const auto lines = Drawn<host::drawn::Line>();
    ASSERT_EQ(lines.size(), c.dashes) << c.length;
    EXPECT_NEAR(lines.back().from.x, c.last_from, 1e-9);
    EXPECT_NEAR(lines.back().to.x, c.length, 1e-9);
  }
}

}  // namespace
}  // namespace kavel

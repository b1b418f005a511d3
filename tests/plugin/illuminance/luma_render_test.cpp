/*
 * Renders small pictures, or paints the view, and compares the pixels at two known points of the
 * wall with the knots of the default gradient. Both ways use a frame of the same size, so that one
 * projection finds a point in either picture. The test of stopping calls the video post's Execute
 * directly, with a made-up volume and thread in place of a render. Most tests show unlit surfaces
 * as well, because an unlit pixel then tells whether the map was painted at all.
 */
#include "host/render/render.h"
#include "tests/plugin/illuminance/lit_scene.h"

namespace kavel {
namespace {

// The default gradient's knots.
constexpr host::Rgb8 kDarkest = {74, 29, 11};
// The colour for half of the range, such as 1000 lux when it runs from 0 to 2000.
constexpr host::Rgb8 kMiddle = {255, 90, 31};
constexpr host::Rgb8 kBrightest = {255, 243, 221};

// The power 2.2 and the sRGB curve differ in the darks.
testing::AssertionResult IsNear(host::Rgb8 a, host::Rgb8 b, int tolerance = 9) {
  if (std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)}) <= tolerance) {
    return testing::AssertionSuccess();
  }
  // Names only the first colour, so pass the measured one first.
  return testing::AssertionFailure() << int{a.r} << ' ' << int{a.g} << ' ' << int{a.b};
}

class LumaRender : public LitScene {
 protected:
  LumaRender() {
    Edit(projector_, DISPLAY_SLIDE, false);  // plain light, so that no test card is drawn
    View().SetFrame(kFrame);
    // The frame starts at 0, so its right and bottom edges are also the width and height.
    Settings().SetParameter(host::RDATA_XRES, kFrame.right);
    Settings().SetParameter(host::RDATA_YRES, kFrame.bottom);
    Settle();
  }

  host::RenderData& Settings() const { return *document_->GetActiveRenderData(); }

  // The point must lie inside the frame, as the projected place is used as a pixel index without a
  // check.
  host::Rgb8 PixelAt(const host::BaseBitmap& picture, const host::Vector& point) const {
    const host::Vector place = View().GetProjection(kFrame).WorldToScreen(point);
    return picture.GetPixel(static_cast<int>(place.x), static_cast<int>(place.y));
  }
  // Renders anew at each call, so it shows the settings of that moment.
  host::Rgb8 Rendered(const host::Vector& point) const {
    return PixelAt(*host::RenderPicture(*document_), point);
  }

  static constexpr host::ViewFrame kFrame = {0, 0, 96, 80};
  host::BaseVideoPost& map_ = AddLumaMap();
  // The picture reaches 200 cm to the side and 100 cm up, the wall 500 and 300. So lit_ gets 1000
  // lux, and unlit_ is on the wall but outside the picture.
  const host::Vector lit_ = At(150, 0, 800);
  const host::Vector unlit_ = At(300, 200, 800);
};

TEST_F(LumaRender, RenderViewAndLegendShowAValueInTheSameColour) {
  Set(map_, LUMA_AUTO_RANGE, false);
  Set(map_, LUMA_MAX_LUX, 2000);
  StoreLegendPlacement({0, 0, 0.5});
  for (const int colour_management : {1, 0}) {
    document_->Data().SetData(host::DOCUMENT_COLOR_MANAGEMENT, colour_management);
    EXPECT_TRUE(IsNear(Rendered(lit_), kMiddle));
    Set(map_, LUMA_SHOW_LEGEND, false);  // which would cover the surface
    // Compared more strictly than with the knot, since view and render should agree even where
    // both are a little off it.
    EXPECT_TRUE(IsNear(PixelAt(*host::PaintView(View()), lit_), Rendered(lit_), 1));
    Set(map_, LUMA_SHOW_LEGEND, true);
    // The bar is 30 pixels high, from y = 36.
    EXPECT_TRUE(IsNear(host::PaintView(View())->GetPixel(21, 51), kMiddle));
  }
}

TEST_F(LumaRender, TheAutomaticRangeEndsAtTheBrightestSurface) {
  EXPECT_TRUE(IsNear(Rendered(lit_), kBrightest));
  // 2000 lux, so the wall is in the middle of the scale.
  AddPlate(At(-80, 0, 556.6), 100, 100);
  // The plate ends at x = -30, so its shadow on the wall ends near -43 and leaves lit_, at 150, in
  // the light.
  EXPECT_TRUE(IsNear(Rendered(lit_), kMiddle));
}

TEST_F(LumaRender, ShadowsAndUnlitSurfacesFollowTheirSwitches) {
  // Covers x from 60 to 90 halfway to the wall, so its shadow runs from 120 to 180 and takes in
  // lit_.
  AddPlate(At(75, 0, 400), 30, 30);
  Set(map_, LUMA_AUTO_RANGE, false);
  map_.SetBit(host::BIT_VPDISABLED);
  const auto plain = host::RenderPicture(*document_);
  map_.DelBit(host::BIT_VPDISABLED);
  // With unlit surfaces left out, shadowed and unlit pixels must equal those of a render without
  // the post, hence the tolerance of 0.
  EXPECT_TRUE(IsNear(Rendered(lit_), PixelAt(*plain, lit_), 0));
  EXPECT_TRUE(IsNear(Rendered(unlit_), PixelAt(*plain, unlit_), 0));
  Set(map_, LUMA_SHOW_UNLIT, true);
  Set(map_, LUMA_SHADOWS, false);
  EXPECT_TRUE(IsNear(Rendered(lit_), kBrightest));
  EXPECT_TRUE(IsNear(Rendered(unlit_), kDarkest));
}

TEST_F(LumaRender, TheViewShowsTheMapFromTheLitSideAndFromTheFront) {
  constexpr host::Vector kForward = {1, 1, 1}, kMirrored = {-1, 1, 1}, kTurned = {-1, 1, -1};
  const host::Vector at_projector = At(0, 150, 100), beyond_wall = At(0, 150, 1500);
  // The wall's front faces the projector when its z axis points forward, and away from it when
  // turned. From beyond the wall, the map is therefore expected only on the turned one. From the
  // projector's side it is expected in each case, even on the back of the turned wall.
  const struct {
    host::Vector axes;
    host::Vector camera;
    bool shown = true;
  } cases[] = {{kForward, at_projector},
               {kForward, beyond_wall, false},
               {kMirrored, at_projector},
               {kTurned, at_projector},
               {kTurned, beyond_wall}};
  host::BaseObject& wall = AddPlate(At(0, 0, 800), 2000, 1000);
  wall_.Remove();
  Set(map_, LUMA_SHOW_LEGEND, false);
  Set(map_, LUMA_SHOW_UNLIT, true);
  for (const auto& [axes, camera, shown] : cases) {
    wall.SetMl({wall.GetMl().off, {axes.x, 0, 0}, {0, axes.y, 0}, {0, 0, axes.z}});
    const double ahead = camera.z < lit_.z ? 1 : -1;
    // Turns the camera towards the wall. Flipping x together with z makes this a rotation by 180
    // degrees; flipping z alone would mirror the picture.
    View().GetEditorCamera().SetMl({camera, {ahead, 0, 0}, {0, 1, 0}, {0, 0, ahead}});
    for (const bool parallel : {false, true}) {
      View().SetProjectionType(parallel);
      Settle();
      const auto painted = host::PaintView(View());
      for (const auto& [point, colour] : {std::pair{lit_, kBrightest}, {unlit_, kDarkest}}) {
        // Where the map is not expected, neither point may have its colour.
        EXPECT_EQ(IsNear(PixelAt(*painted, point), colour), shown)
            << axes.x << ' ' << axes.z << ' ' << ahead << ' ' << parallel << ' ' << point.x;
      }
    }
  }
}

TEST_F(LumaRender, ShadowsComeFromWhatRendersShow) {
  host::BaseObject& plate = AddPlate(At(75, 0, 400), 30, 30);
  Set(map_, LUMA_SHOW_UNLIT, true);
  // Hidden in the editor but not in renders, the plate still shades lit_. The second half swaps
  // the two modes and the shadow goes.
  plate.SetEditorMode(host::MODE_OFF);
  EXPECT_TRUE(IsNear(Rendered(lit_), kDarkest));
  plate.SetEditorMode(host::MODE_ON);
  plate.SetRenderMode(host::MODE_OFF);
  EXPECT_TRUE(IsNear(Rendered(lit_), kBrightest));
}

TEST_F(LumaRender, LeavesThePictureAloneWithoutALitProjectorOrInThePreviewEngine) {
  Set(map_, LUMA_SHOW_UNLIT, true);
  const auto is_painted = [this] { return bool(IsNear(Rendered(unlit_), kDarkest)); };
  Settings().SetParameter(host::RDATA_RENDERENGINE, host::RENDERENGINE_PREVIEW);
  EXPECT_FALSE(is_painted());
  Settings().SetParameter(host::RDATA_RENDERENGINE, host::RENDERENGINE_STANDARD);
  EXPECT_TRUE(is_painted());
  // With its only projector's lamp off, the map paints nothing, not even the unlit surfaces it was
  // asked to show.
  SetProjectorFlag(&projector_, MANAGER_LAMP, false);
  EXPECT_FALSE(is_painted());
}

// Every pixel of a column of 64 shows the middle of the lit wall.
class Column : public host::RenderVolume, public host::BaseThread {
 public:
  explicit Column(const host::Vector& point) : point_(point) {}

  // Column 1 from row 2 on. Column 0 and the first two rows lie outside and must stay 0.
  host::PixelRegion GetRegion() const override { return {1, 2, 1, 63}; }
  host::FragmentRow GetFragments(int, int y, int) const override {
    last_row_ = y;
    return {{{point_, host::kFullCoverage}}, {1}};
  }
  // Asks for a stop once a row at or past the limit has been read, so the stop depends on progress
  // and not on timing. The default of 1000 is beyond the 64 rows and never stops.
  bool TestBreak() override { return last_row_ >= stop_at_row; }

  int stop_at_row = 1000;

 private:
  host::Vector point_;
  mutable int last_row_ = 0;
};

TEST_F(LumaRender, AStopKeepsTheFinishedBandsOfTheRegion) {
  Set(map_, LUMA_AUTO_RANGE, false);
  Column column(lit_);
  column.stop_at_row = 40;
  // Two pixels of four floats make a line of eight: line[0] is the first channel of column 0,
  // line[4] that of column 1.
  host::VPBuffer buffer(2, 64, 4);
  const host::VideoPostStruct call = {
      .thread = &column, .document = document_, .rgba = &buffer, .volume = &column};
  host::VideoPostData& post = *host::VideoPostDataOf(map_);
  // Fails one allocation, so the first call reports it and the second goes through on the same
  // post.
  host::MakeFail(host::Fault::kLineBuffer);
  EXPECT_EQ(post.Execute(map_, call), host::RenderResult::kOutOfMemory);
  EXPECT_EQ(post.Execute(map_, call), host::RenderResult::kOk);
  for (int y = 0; y < 64; ++y) {
    std::array<float, 8> line = {};
    ASSERT_TRUE(buffer.GetLine(0, y, line));
    EXPECT_EQ(line[0], 0);
    // Rows 2 to 33 form a finished band of 32. The stop at row 40 falls into the next band, none
    // of which is written, and the call still returns kOk.
    EXPECT_EQ(line[4], y >= 2 && y < 34 ? 1 : 0) << y;
  }
}

TEST_F(LumaRender, TheMaximumIsEditableOnlyWithoutTheAutomaticRange) {
  const auto is_enabled = [this](const auto& param) {
    return map_.GetNodeData()->GetDEnabling(map_, param.id);
  };
  // The automatic range sets just the upper end, so the minimum stays editable.
  EXPECT_FALSE(is_enabled(LUMA_MAX_LUX));
  EXPECT_TRUE(is_enabled(LUMA_MIN_LUX));
  Set(map_, LUMA_AUTO_RANGE, false);
  EXPECT_TRUE(is_enabled(LUMA_MAX_LUX));
}

}  // namespace
}  // namespace kavel

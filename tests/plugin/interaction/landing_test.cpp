// Where the card of a shifted and banked projector lands, by each of the ways to project it.
#include "host/render/render.h"
#include "host/scene/light.h"
#include "plugin/shaders/shaders.h"
#include "tests/plugin/interaction/mapped_scene.h"

namespace kavel {
namespace {

using Quad = std::array<host::Vector, 4>;

constexpr host::ViewFrame kFrame = {0, 0, 240, 180};

// In pixels, from the nearest edge of a clockwise quad; negative outside.
double DepthInside(const Quad& quad, double x, double y) {
  double depth = 1e9;
  for (std::size_t i = 0; i < quad.size(); ++i) {
    const host::Vector& from = quad[i];
    const host::Vector& to = quad[(i + 1) % quad.size()];
    const host::Vector along = host::Normalized({to.x - from.x, to.y - from.y, 0});
    depth = std::min(depth, along.x * (y - from.y) - along.y * (x - from.x));
  }
  return depth;
}

class Landing : public MappedScene {
 protected:
  Landing() : projector_(AddProjector()) {
    Edit(projector_, PROJECTOR_SHIFT_H, 0.2);
    Edit(projector_, PROJECTOR_SHIFT_V, 0.5);
    Edit(projector_, PROJECTOR_BANK, 0.35);
    PaintCard(*SlideCardShader(projector_));

    // The wall stands in the picture's plane, and the camera faces it from half-way.
    const ProjectorCone cone = Cone(projector_);
    const Quad corners = Corners(cone);
    const host::Vector middle = Lerp(corners[0], corners[2], 0.5);
    wall_ = &AddBox({}, {9000, 9000, 2});
    wall_->SetMl({middle - cone.world.v3, -cone.world.v1, cone.world.v2, -cone.world.v3});
    host::BaseObject& camera = *document_->InsertObject(host::BaseObject::Alloc(host::Ocamera));
    camera.SetRelPos(middle - host::Vector(0, 0, cone.d_scr / 2));
    camera.SetParameter(host::CAMERA_FOCUS, 12 * cone.tr);
    View().SetSceneCamera(&camera);
    Settings().SetParameter(host::RDATA_XRES, kFrame.Width());
    Settings().SetParameter(host::RDATA_YRES, kFrame.Height());
    Settle();
  }

  // All blue, with a green block in the top left quarter.
  static void PaintCard(host::BaseShader& card) {
    for (const Param<bool>& part :
         {CARD_SHOW_FRAME, CARD_SHOW_CENTRE_CROSS, CARD_SHOW_CENTRE_ARROWS, CARD_SHOW_GRID,
          CARD_SHOW_EDGE_ARROWS, CARD_SHOW_DIAGONALS, CARD_SHOW_CORNER_ARROWS, CARD_SHOW_CIRCLES,
          CARD_GREYSCALE, CARD_SOFT_TEXT_STYLE, CARD_TITLE.enabled, CARD_SECONDARY.enabled,
          CARD_FOOTER.enabled, CARD_RESOLUTION_LABEL.enabled, CARD_RATIO_LABEL.enabled}) {
      Set(card, part, false);
    }
    Set(card, CARD_BACKGROUND_COLOUR, {0, 0, 1});
    Set(card, CARD_TEXT_FILL_COLOUR, {0, 1, 0});
    Set(card, CARD_TEXT_OUTLINE_WIDTH, 0);
    Set(card, CARD_TEXTS[0].text, "█");
    Set(card, CARD_TEXTS[0].size, 0.2);
    Set(card, CARD_TEXTS[0].x, 0.2);
    Set(card, CARD_TEXTS[0].y, 0.2);
  }

  host::RenderData& Settings() const { return *document_->GetActiveRenderData(); }

  Quad CornersOnScreen(const host::ViewFrame& frame) const {
    Quad quad = Corners(Cone(projector_));
    for (host::Vector& corner : quad) corner = View().GetProjection(frame).WorldToScreen(corner);
    return quad;
  }

  void ExpectCardOnTheCone() const {
    const std::unique_ptr<host::BaseBitmap> picture = host::RenderPicture(*document_);
    ASSERT_NE(picture, nullptr);
    const Quad quad = CornersOnScreen(kFrame);
    const host::Vector middle = Lerp(quad[0], quad[2], 0.5);
    const Quad top_left = {quad[0], Lerp(quad[0], quad[1], 0.5), middle,
                           Lerp(quad[0], quad[3], 0.5)};
    int misplaced = 0;
    int green = 0;
    for (int y = 0; y < kFrame.Height(); ++y) {
      for (int x = 0; x < kFrame.Width(); ++x) {
        const host::Rgb8 pixel = picture->GetPixel(x, y);
        const bool on_card = std::max(pixel.g, pixel.b) > pixel.r + 20;
        const double depth = DepthInside(quad, x + 0.5, y + 0.5);
        misplaced += on_card ? depth < -1 : depth > 1;
        if (pixel.g <= pixel.b + 20) continue;
        ++green;
        misplaced += DepthInside(top_left, x + 0.5, y + 0.5) < 0;
      }
    }
    EXPECT_EQ(misplaced, 0);
    EXPECT_GT(green, 20);
  }

  host::BaseObject& projector_;
  host::BaseObject* wall_ = nullptr;
};

TEST_F(Landing, ByTagThenBySlideOnceSelectedThenByGobo) {
  ASSERT_GT(Cone(projector_).h * Cone(projector_).v, 0.01);
  EXPECT_EQ(ProjectorsOn(*wall_).size(), 1);
  ExpectCardOnTheCone();
  EXPECT_EQ(host::GetLastRender().lights.size(), 0);

  Select(&projector_);
  EXPECT_EQ(ProjectorsOn(*wall_).size(), 0);
  ExpectCardOnTheCone();

  Settings().SetParameter(host::RDATA_RENDERENGINE, host::RENDERENGINE_REDSHIFT);
  Settle();
  ExpectCardOnTheCone();
  ASSERT_EQ(host::GetLastRender().lights.size(), 1);
  EXPECT_TRUE(host::GetLastRender().lights[0].parameters.Has(host::REDSHIFT_LIGHT_TEXTURE));
}

TEST_F(Landing, FillsTheFrameOfTheMapCamera) {
  ASSERT_TRUE(IsMappingCamera(*projector_.GetDown()));
  View().SetSceneCamera(projector_.GetDown());
  const Quad seen = CornersOnScreen({0, 0, 320, 180});
  const Point2 frame[] = {{0, 0}, {320, 0}, {320, 180}, {0, 180}};
  for (std::size_t i = 0; i < seen.size(); ++i) {
    EXPECT_NEAR(seen[i].x, frame[i].x, 1e-6);
    EXPECT_NEAR(seen[i].y, frame[i].y, 1e-6);
  }
}

}  // namespace
}  // namespace kavel

// Where the card of a shifted and banked projector lands, by each of the ways to project it.
#include "host/render/render.h"
#include "host/scene/light.h"
#include "tests/plugin/interaction/mapped_scene.h"
#include "tests/support/marked_card.h"

namespace kavel {
namespace {

// Lights a wall with one shifted and banked projector and checks that its card, or its plain
// light, falls where the projector's cone ends. The fixture's constructor builds projector, wall
// and camera; the tests then change selection, render engine or slide and measure again. The
// expected outline comes from CornersOnScreen, which looks through the view's camera, so that
// camera and the render size have to match the picture that is judged. The last test renders
// nothing and looks through the projector's own map camera.
constexpr host::ViewFrame kFrame = {0, 0, 240, 180};

class Landing : public MappedScene {
 protected:
  Landing() : projector_(AddProjector()) {
    Edit(projector_, PROJECTOR_SHIFT_H, 0.2);
    Edit(projector_, PROJECTOR_SHIFT_V, 0.5);
    Edit(projector_, PROJECTOR_BANK, 0.35);
    MarkCard(*SlideCardShader(projector_));

    // The wall stands in the picture's plane, and the camera faces it from half-way.
    const ProjectorCone cone = Cone(projector_);
    const Quad corners = Corners(cone);
    // The corners run round the picture, so 0 and 2 lie opposite each other and half-way between
    // them is its centre.
    const host::Vector middle = Lerp(corners[0], corners[2], 0.5);
    wall_ = &AddBox({}, {9000, 9000, 2});
    // The box is 2 thick, so moving its centre by one unit of v3 puts a face exactly in the
    // picture's plane. Negating both v1 and v3 is a half turn about v2, which does not mirror the
    // wall.
    wall_->SetMl({middle - cone.world.v3, -cone.world.v1, cone.world.v2, -cone.world.v3});
    host::BaseObject& camera = *document_->InsertObject(host::BaseObject::Alloc(host::Ocamera));
    camera.SetRelPos(middle - host::Vector(0, 0, cone.d_scr / 2));
    camera.SetParameter(host::CAMERA_FOCUS, 12 * cone.tr);
    View().SetSceneCamera(&camera);
    // At the size of kFrame, a pixel of the render and a point from CornersOnScreen share one
    // coordinate system.
    Settings().SetParameter(host::RDATA_XRES, kFrame.Width());
    Settings().SetParameter(host::RDATA_YRES, kFrame.Height());
    Settle();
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
    ExpectMarkedCardOn(*picture, CornersOnScreen(kFrame), 20);
  }

  // Grey all over, and bright only where the card would be.
  void ExpectPlainLight() const {
    const std::unique_ptr<host::BaseBitmap> picture = host::RenderPicture(*document_);
    ASSERT_NE(picture, nullptr);
    const Quad quad = CornersOnScreen(kFrame);
    int wrong = 0;
    for (int y = 0; y < kFrame.Height(); ++y) {
      for (int x = 0; x < kFrame.Width(); ++x) {
        const double depth = DepthInside(quad, x + 0.5, y + 0.5);
        const host::Rgb8 pixel = picture->GetPixel(x, y);
        const bool grey = pixel.g == pixel.r && pixel.b == pixel.r;
        // Positive depth is inside the outline. Within one pixel of the edge only greyness counts,
        // as such a pixel may be partly lit: r = 90 passes at depth 0.5 but is wrong at depth 3.
        wrong += !grey || (std::abs(depth) > 1 && (pixel.r > 150) != (depth > 0));
      }
    }
    EXPECT_EQ(wrong, 0);
  }

  host::BaseObject& projector_;
  host::BaseObject* wall_ = nullptr;
};

TEST_F(Landing, ByTagThenBySlideOnceSelectedThenByGobo) {
  ASSERT_GT(Cone(projector_).h * Cone(projector_).v, 0.01);
  EXPECT_EQ(ProjectorsOn(*wall_).size(), 1);
  ExpectCardOnTheCone();
  EXPECT_EQ(host::GetLastRender().lights.size(), 0);

  // Selecting takes the map tag off the wall, yet the card has to stay where it was.
  Select(&projector_);
  EXPECT_EQ(ProjectorsOn(*wall_).size(), 0);
  ExpectCardOnTheCone();

  Settings().SetParameter(host::RDATA_RENDERENGINE, host::RENDERENGINE_REDSHIFT);
  Settle();
  ExpectCardOnTheCone();
  ASSERT_EQ(host::GetLastRender().lights.size(), 1);
  EXPECT_TRUE(host::GetLastRender().lights[0].parameters.Has(host::REDSHIFT_LIGHT_TEXTURE));

  Edit(projector_, STACK_ENABLED, true);
  ExpectCardOnTheCone();
  const std::vector<host::RenderRecord::Lamp> lights = host::GetLastRender().lights;
  ASSERT_EQ(lights.size(), 2);
  EXPECT_NE(lights[0].parameters.GetContainer(host::REDSHIFT_LIGHT_TEXTURE),
            lights[1].parameters.GetContainer(host::REDSHIFT_LIGHT_TEXTURE));
}

TEST_F(Landing, PlainLightByEachOfTheWaysWithoutItsSlide) {
  Edit(projector_, DISPLAY_SLIDE, false);
  ASSERT_EQ(ProjectorsOn(*wall_).size(), 1);
  ExpectPlainLight();

  Select(&projector_);
  ExpectPlainLight();
  ASSERT_EQ(host::GetLastRender().lights.size(), 1);

  Settings().SetParameter(host::RDATA_RENDERENGINE, host::RENDERENGINE_REDSHIFT);
  Settle();
  ExpectPlainLight();
  ASSERT_EQ(host::GetLastRender().lights.size(), 1);
  EXPECT_FALSE(host::GetLastRender().lights[0].parameters.Has(host::REDSHIFT_LIGHT_TEXTURE));

  // The engine is still Redshift here, which the test above does not try with an unselected
  // projector.
  Select(nullptr);
  Edit(projector_, DISPLAY_SLIDE, true);
  ExpectCardOnTheCone();
}

TEST_F(Landing, FillsTheFrameOfTheMapCamera) {
  ASSERT_TRUE(IsMappingCamera(*projector_.GetDown()));
  View().SetSceneCamera(projector_.GetDown());
  const Quad seen = CornersOnScreen({0, 0, 320, 180});
  // In the order of Corners, clockwise from the top left, and as large as the default matrix of
  // AddProjector.
  const Point2 frame[] = {{0, 0}, {320, 0}, {320, 180}, {0, 180}};
  for (std::size_t i = 0; i < seen.size(); ++i) {
    EXPECT_NEAR(seen[i].x, frame[i].x, 1e-6);
    EXPECT_NEAR(seen[i].y, frame[i].y, 1e-6);
  }
}

}  // namespace
}  // namespace kavel

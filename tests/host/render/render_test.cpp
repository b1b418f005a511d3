// What a render shows, and how it ends.
#include <limits>
#include <thread>

#include "host/viewport/redraw.h"
#include "tests/host/render/render_fixture.h"
#include "tests/support/scratch_folder.h"

namespace host {
namespace {

// Takes the picture as one run of three bytes per pixel, which relies on the rows following each
// other without gaps.
std::string BytesOf(const BaseBitmap& picture) {
  return {picture.Row(0), picture.Row(0) + 3 * picture.GetWidth() * picture.GetHeight()};
}

// The flag fills `area`, upright and unmirrored.
void ExpectFlag(const BaseBitmap& picture, const PixelRegion& area) {
  // For kPicture the right half starts at column 100 and the lower half at row 50.
  const int right_half = area.left + area.Width() / 2;
  const int lower_half = (area.top + area.bottom + 1) / 2;
  // The lead of more than 50 lets the flag be found on a lit surface too: (51, 51, 153) still
  // counts as blue.
  const auto wins = [](int channel, int a, int b) { return channel > std::max(a, b) + 50; };
  EXPECT_EQ(RectangleOf(picture, [&](Rgb8 p) { return wins(p.r, p.g, p.b); }),
            (PixelRegion{area.left, area.top, right_half - 1, lower_half - 1}));
  EXPECT_EQ(RectangleOf(picture, [&](Rgb8 p) { return wins(p.g, p.r, p.b); }),
            (PixelRegion{right_half, area.top, area.right, lower_half - 1}));
  EXPECT_EQ(RectangleOf(picture, [&](Rgb8 p) { return wins(p.b, p.r, p.g); }),
            (PixelRegion{area.left, lower_half, area.right, area.bottom}));
}

TEST_F(RenderTest, ASpotThrowsItsSlideAndLightsNothingElse) {
  AddProjector();
  // Far from the origin single precision could not resolve the slide.
  for (const Vector& place : {Vector(), Vector(3e6, -2e6, 5e6)}) {
    root_->SetRelPos(place);
    // The camera turns along with the scene, so each place must give the same picture.
    root_->SetRelRot({0.4, -0.3, 0.2});
    EXPECT_EQ(RectangleOf(Rendered(), IsLit), kPicture);
    ExpectFlag(*picture_, kPicture);
  }
  // At (-495, 245) on the wall the cosine is 1000 / 1142.39.
  EXPECT_EQ(picture_->GetPixel(50, 25), (Rgb8{223, 0, 0}));
  // Two pictures, each with one init and one free.
  EXPECT_EQ(flag_->calls, "init free init free ");
}

TEST_F(RenderTest, APlateAtHalfTheThrowCastsAShadowTwiceItsSize) {
  // Wide enough to light the whole view, so a dark pixel can only be shadow.
  BaseObject* spot = AddSpot(3, 3);
  BaseObject* holder = root_->InsertLast(BaseObject::Alloc(Onull));
  BaseObject* plate = holder->InsertLast(BaseObject::Alloc(Ocube));
  plate->SetParameter(CUBE_SIZE, Vector(100, 50, 0));
  // Halfway to the wall everything doubles: x from 50 to 150 becomes 100 to 300 cm, columns 110 to
  // 129, and y from 25 to 75 becomes 50 to 150 cm, rows 35 to 44.
  plate->SetRelPos({100, 50, 500});
  const PixelRegion shadow = {110, 35, 129, 44};
  const auto dark = [this] { return RectangleOf(Rendered(), IsDark); };
  EXPECT_EQ(dark(), shadow);

  // The tag sits on the parent and has to work on the plate below it.
  BaseTag* tag = holder->MakeTag(Tcompositing);
  tag->SetParameter(COMPOSITINGTAG_CAST_SHADOW, 0);
  tag->SetParameter(COMPOSITINGTAG_RECEIVE_SHADOW, 0);
  // Neither of these two switches takes the shadow away; the next one does.
  EXPECT_EQ(dark(), shadow);
  tag->SetParameter(COMPOSITINGTAG_SEEN_BY_RAYS, 0);
  EXPECT_EQ(dark(), PixelRegion());
  // Every way to remove the shadow is undone before the next is tried, so that none can hide
  // behind another.
  holder->RemoveTag(tag);

  holder->SetRenderMode(MODE_OFF);
  EXPECT_EQ(dark(), PixelRegion());
  holder->SetRenderMode(MODE_UNDEF);
  spot->SetParameter(LIGHT_SHADOWTYPE, LIGHT_SHADOW_NONE);
  EXPECT_EQ(dark(), PixelRegion());
  spot->SetParameter(LIGHT_SHADOWTYPE, LIGHT_SHADOW_HARD);

  InExcludeData list;
  // Listing the parent excludes the plate below it as well.
  list.InsertObject(holder, 15);
  spot->SetParameter(LIGHT_EXCLUSION_LIST, list.ToData());
  spot->SetParameter(LIGHT_EXCLUSION_MODE, kListExcludes);
  EXPECT_EQ(dark(), PixelRegion());
  list.InsertObject(wall_, 15);
  spot->SetParameter(LIGHT_EXCLUSION_LIST, list.ToData());
  // With the wall excluded too, the light has nothing left to fall on.
  EXPECT_EQ(RectangleOf(Rendered(), IsLit), PixelRegion());
}

TEST_F(RenderTest, AFloorOnWhichASpotLiesCastsNoShadow) {
  // Turned by odd angles, so that rounding puts the spot slightly off the plane of the floor; a
  // shadow test without tolerance would then darken parts of the wall.
  root_->SetRelRot({0.7, 0.3, -0.5});
  AddSpot(3, 3);
  BaseObject* floor = root_->InsertLast(BaseObject::Alloc(Ocube));
  floor->SetParameter(CUBE_SIZE, Vector(1000, 0, 1000));
  EXPECT_EQ(RectangleOf(Rendered(), IsDark), PixelRegion());
}

TEST_F(RenderTest, ADistantLightCastsAShadowOfTheSameSize) {
  BaseObject* sun = AddSpot();
  sun->SetParameter(LIGHT_TYPE, LIGHT_TYPE_DISTANT);
  sun->SetRelRot({-std::atan(0.75), 0, 0});  // moves 375 cm to the right on 500 cm
  // The edges at -25 and 75 cm move 375 cm on the way to the wall, to 350 and 450, which are
  // columns 135 to 144. The size stays because the rays are parallel.
  AddPlate({25, 0, 500}, 100, 100);
  EXPECT_EQ(RectangleOf(Rendered(), IsDark), (PixelRegion{135, 45, 144, 54}));
  // The light meets the wall at an angle whose cosine is 0.8, and 0.8 * 255 = 204.
  EXPECT_EQ(picture_->GetPixel(0, 0), (Rgb8{204, 204, 204}));
}

TEST_F(RenderTest, TwoSpotsAddBeforeThePictureIsEncoded) {
  AddSpot()->SetParameter(LIGHT_BRIGHTNESS, 0.2);
  BaseObject* red = AddSpot();
  red->SetParameter(LIGHT_BRIGHTNESS, 0.4);
  red->SetParameter(LIGHT_COLOR, Vector(1, 0, 0));
  // Red gets 0.2 + 0.4 = 0.6 of 255, the other two channels 0.2.
  EXPECT_EQ(Rendered().GetPixel(100, 50), (Rgb8{153, 51, 51}));
  document_->Data().SetData(DOCUMENT_LINEAR_WORKFLOW, true);
  // The sums 0.6 and 0.2 encode to 203 and 124. Encoding each light before adding would have
  // pushed red to 255.
  EXPECT_EQ(Rendered().GetPixel(100, 50), (Rgb8{203, 124, 124}));
}

TEST_F(RenderTest, ATransparentSurfaceFiltersOnceAlsoAlongItsDiagonal) {
  AddSpot();
  BaseMaterial* glass = document_->InsertMaterial(BaseMaterial::Alloc(Mmaterial));
  glass->SetChannelState(CHANNEL_TRANSPARENCY, true);
  glass->SetParameter(MATERIAL_TRANSPARENCY_COLOR, Vector(1, 0.4, 0));
  Cover(AddPlate({0, 0, 1}, 2, 2), glass);
  Rendered();
  // The pixel at column 99 looks through the diagonal where the plate's two triangles meet, the
  // one at column 100 beside it. Both must be filtered once: 0.4 * 255 = 102.
  for (const int x : {99, 100}) EXPECT_EQ(picture_->GetPixel(x, 49), (Rgb8{255, 102, 0}));
  Cover(AddPlate({0, 0, 2}, 4, 4), glass);
  // Behind the second plate green is filtered twice: 0.4 * 0.4 * 255 = 41.
  EXPECT_EQ(Rendered().GetPixel(99, 49), (Rgb8{255, 41, 0}));
}

TEST_F(RenderTest, ShadersGetThePixelsFootprintOnTheSlide) {
  AddProjector();
  std::vector<Vector> seen;
  flag_->watch = [&seen](const ChannelData& sample) {
    seen = {sample.p, sample.d, sample.vd->hit, sample.vd->points[2]};
  };
  const RenderOptions one_pixel = {.region = PixelRegion{60, 30, 60, 30}};
  ASSERT_EQ(Render(one_pixel), RenderResult::kOk);
  // The middle of pixel (60, 30) is at (-395, 195) on the wall and so at (-0.395, 0.195) on the
  // slide. From the top left corner (-0.5, 0.25) that is 0.105 of the width 1 and 0.11 of the
  // height 0.5. A pixel is 10 cm on the wall and 0.01 cm on the slide, hence 0.01 and 0.02. The
  // last vector is the slide's bottom right corner.
  const Vector expected[] = {
      {0.105, 0.11, 0}, {0.01, 0.02, 0}, {-0.395, 0.195, 1}, {0.5, -0.25, 1}};
  ASSERT_EQ(seen.size(), 4u);
  for (int i = 0; i < 4; ++i) EXPECT_LT(Length(seen[i] - expected[i]), 1e-11) << i;
  EXPECT_EQ(RectangleOf(*picture_, IsLit), one_pixel.region);

  MakeFail(Fault::kUvDerivatives);
  ASSERT_EQ(Render(one_pixel), RenderResult::kOk);
  // Under the fault the shader is still called, but with a footprint of zero.
  EXPECT_EQ(seen[1], Vector());
}

TEST_F(RenderTest, AShaderThatFailsIsBlack) {
  AddProjector();
  flag_->init_result = InitRenderResult::kFailed;
  EXPECT_EQ(RectangleOf(Rendered(), IsLit), PixelRegion());
  // A shader whose init failed is freed all the same.
  EXPECT_EQ(flag_->calls, "init free ");
}

TEST_F(RenderTest, LuminanceMultipliesOrAddsItsShader) {
  BaseMaterial* glow = AddFlagMaterial(CHANNEL_LUMINANCE, MATERIAL_LUMINANCE_SHADER);
  Cover(wall_, glow);
  glow->SetParameter(MATERIAL_LUMINANCE_BRIGHTNESS, 0.4);
  glow->SetParameter(MATERIAL_LUMINANCE_MIX_STRENGTH, 0.2);
  // Multiplying gives 0.4 * red = 102, and the mix strength plays no part.
  EXPECT_EQ(Rendered().GetPixel(0, 0), (Rgb8{102, 0, 0}));
  glow->SetParameter(MATERIAL_LUMINANCE_MIX_MODE, MIXMODE_ADD);
  // Adding gives 0.4 in every channel plus 0.2 * red: 153, 102, 102.
  EXPECT_EQ(Rendered().GetPixel(0, 0), (Rgb8{153, 102, 102}));
}

TEST_F(RenderTest, AMappedTagAddsItsPictureOnceAndWithoutShadows) {
  EXPECT_EQ(Rendered().GetPixel(100, 50), (Rgb8{255, 255, 255})) << "lit from the camera";
  BaseObject* lens = root_->InsertLast(BaseObject::Alloc(Ocamera));
  // The unshifted picture would fill kPicture; a quarter of 100 columns moves it 25 to the right,
  // and a fifth of 50 rows moves it 10 up.
  lens->SetParameter(CAMERA_FILM_OFFSET_X, 0.25);
  lens->SetParameter(CAMERA_FILM_OFFSET_Y, -0.2);
  BaseMaterial* card = AddFlagMaterial(CHANNEL_LUMINANCE, MATERIAL_LUMINANCE_SHADER);
  card->SetParameter(MATERIAL_LUMINANCE_BRIGHTNESS, 0.4);
  // The wall gets the material twice, from its own tag and from its parent's, yet the picture may
  // be added only once.
  for (BaseObject* receiver : {root_, wall_}) {
    BaseTag* tag = Cover(receiver, card);
    tag->SetParameter(TEXTURETAG_PROJECTION, PROJECTION_CAMERA);
    tag->SetParameter(TEXTURETAG_CAMERA, BaseLink(lens));
    tag->SetParameter(TEXTURETAG_CAMERA_ASPECT, 2.0);
  }
  // Stands between the lens and the wall, where a real projector would cast a shadow.
  AddPlate({0, 0, 500}, 100, 100);
  const PixelRegion shifted = {75, 15, 174, 64};
  ExpectFlag(Rendered(), shifted);
  // The picture adds 0.4 * 255 = 102 to the 51 that all channels have; added twice, blue would
  // reach 255.
  EXPECT_EQ(picture_->GetPixel(100, 50), (Rgb8{51, 51, 153}));

  BaseDraw& view = *document_->GetActiveBaseDraw();
  view.SetFrame(ViewFrame{0, 0, 200, 100});
  ExpectFlag(*PaintView(view), shifted);
}

TEST_F(RenderTest, AViewShowsTheSlideAndRepaintsItsImageOnlyAfterAChange) {
  AddProjector();
  BaseDraw& view = *document_->GetActiveBaseDraw();
  view.SetFrame(ViewFrame{0, 0, 200, 100});
  ExpectFlag(*PaintView(view), kPicture);
  EXPECT_TRUE(IsLit(PaintView(view)->GetPixel(0, 0))) << "the scene outside the beam";
  // The slide was painted twice by now, but its image was made once and reused.
  EXPECT_EQ(flag_->calls, "init free ");
  // Any change in the shader's data has to make the image stale, even a value that the Flag does
  // not read.
  flag_->GetNode()->GetDataInstance()->SetData(1, true);
  PaintView(view);
  EXPECT_EQ(flag_->calls, "init free init free ");
}

TEST_F(RenderTest, OnlyTheRedshiftEngineThrowsAGobo) {
  const kavel::ScratchFolder folder;
  const auto gobo = BaseBitmap::Alloc(100, 100);
  // Fills the bitmap with the flag, which is then saved as the file that the light loads.
  Flag().InitGLImage(*BaseShader::Alloc(Flag::kType), nullptr, nullptr, *gobo, true);
  ASSERT_TRUE(gobo->Save(folder.Path() / "gobo.png", ImageFormat::kPng));
  BaseObject* light = root_->InsertLast(BaseObject::Alloc(Oredshiftlight));
  light->SetParameter(REDSHIFT_LIGHT_CONE_ANGLE, 2 * std::atan(0.25));
  light->SetParameter({REDSHIFT_LIGHT_TEXTURE, TEXTURE_PATH_FILE}, folder.Path() / "gobo.png");
  // Under the default engine the wall is as white as in a scene without lights.
  EXPECT_EQ(Rendered().GetPixel(100, 50), (Rgb8{255, 255, 255}));
  settings_.SetData(RDATA_RENDERENGINE, RENDERENGINE_REDSHIFT);
  // The cone is 0.5 cm wide at 1 cm, so 500 cm on the wall, which is 50 x 50 pixels around the
  // middle.
  ExpectFlag(Rendered(), {75, 25, 124, 74});
  EXPECT_EQ(RectangleOf(*picture_, IsLit), (PixelRegion{75, 25, 124, 74}));
}

TEST_F(RenderTest, ASpotScaledToZeroLightsNothing) {
  // The X axis has no length, so this frame has no inverse.
  AddSpot()->SetMl({{0, 0, 10}, {}, {0, 1, 0}, {0, 0, 1}});
  EXPECT_EQ(RectangleOf(Rendered(), IsLit), PixelRegion());
}

TEST_F(RenderTest, TheLaterOfTwoSurfacesInOnePlaneShowsWithoutSpeckles) {
  // After the turn the two planes agree only up to rounding, so a plain comparison of depths would
  // pick a winner pixel by pixel.
  root_->SetRelRot({0.7, 0.3, -0.5});
  AddSpot(3, 3);
  BaseObject* screen = AddPlate({0, 0, 1000}, 1000, 500);
  screen->SetParameter(ID_BASEOBJECT_USECOLOR, kColourAlways);
  screen->SetParameter(ID_BASEOBJECT_COLOR, Vector(1, 0, 0));
  EXPECT_EQ(RectangleOf(Rendered(), [](Rgb8 pixel) { return pixel.g == 0; }), kPicture);
  // A dark pixel would mean that one of the two surfaces shadows the other.
  EXPECT_EQ(RectangleOf(*picture_, IsDark), PixelRegion());
}

TEST_F(RenderTest, BrokenPolygonsAndCamerasShowNothing) {
  constexpr double kNan = std::numeric_limits<double>::quiet_NaN();
  const std::string before = BytesOf(Rendered());
  for (const double x : {kNan, 1e300, -std::numeric_limits<double>::infinity()}) {
    static_cast<PolygonObject*>(AddPlate({0, 0, 800}, 100, 100))->GetPointW()[0].x = x;
  }
  // The plate has the points 0 to 3, so this index is out of range.
  static_cast<PolygonObject*>(AddPlate({0, 0, 800}, 100, 100))->GetPolygonW()[0].d = 4;
  // Without width the polygon has no area and no normal to smooth.
  AddPlate({0, 0, 800}, 0, 100)->MakeTag(Tphong);
  // Not compared by EXPECT_EQ, which would print 60,000 bytes on a failure.
  EXPECT_TRUE(BytesOf(Rendered()) == before);
  for (const Matrix& frame :
       {Matrix{Vector(kNan)}, Matrix{{}, {}, {}, {}}, Matrix{Vector(1e200)}}) {
    // The frames have no position, no axes, or a position whose square overflows a double.
    camera_->SetMl(frame);
    EXPECT_EQ(RectangleOf(Rendered(), IsLit), PixelRegion());
  }
}

TEST_F(RenderTest, AnyNumberOfWorkersGivesTheSameBytes) {
  AddProjector();
  for (int i = 0; i < 40; ++i) {
    BaseObject* cube = root_->InsertLast(BaseObject::Alloc(Ocube));
    // The remainders scatter the cubes over the view, so that workers meet rows of unequal cost.
    cube->SetRelPos({i * 37 % 900 - 450.0, i * 91 % 500 - 250.0, 900});
    cube->SetRelRot(Vector(i));
  }
  AddSpot(2, 1)->SetRelPos({-300, 200, 0});
  settings_.SetData(RDATA_ANTIALIASING, ANTIALIASING_BEST);
  SetWorkerCount(1);
  const std::string alone = BytesOf(Rendered());
  SetWorkerCount(8);
  // Also renders away from the main thread, which must not change a byte.
  std::thread([&] { EXPECT_TRUE(BytesOf(Rendered()) == alone); }).join();
  // With the parallel loop failing for good, the render has to finish without it.
  MakeFail(Fault::kParallelLoop, kAnyType, kAlways);
  EXPECT_TRUE(BytesOf(Rendered()) == alone);
}

TEST_F(RenderTest, AStoppedRenderKeepsItsRows) {
  struct Impatient : BaseThread {
    bool TestBreak() override {
      // The workers must not ask: the thread object is polled by the caller of the render alone.
      EXPECT_EQ(std::this_thread::get_id(), caller);
      return ++polls > 30;
    }
    std::thread::id caller = std::this_thread::get_id();
    int polls = 0;
  } thread;
  AddProjector();
  EXPECT_EQ(Render({.thread = &thread}), RenderResult::kUserBreak);
  // The 31st poll stops the render, and rows 0 to 29 are done by then. The beam starts at row 25,
  // so five lit rows remain.
  EXPECT_EQ(RectangleOf(*picture_, IsLit), (PixelRegion{50, 25, 149, 29}));
  // The shader is freed although the render was broken off.
  EXPECT_EQ(flag_->calls, "init free ");
  MakeFail(Fault::kRenderBreak, 40);
  EXPECT_EQ(Render(), RenderResult::kUserBreak);
  EXPECT_EQ(RectangleOf(*picture_, IsLit).bottom, 39);
}

TEST_F(RenderTest, FailsWithoutAPictureToMake) {
  // Column 200 is the first one outside the picture, so the region holds no pixel.
  EXPECT_EQ(Render({.region = PixelRegion{200, 0, 300, 10}}), RenderResult::kFailed);
  MakeFail(Fault::kRender, 77);
  EXPECT_EQ(Render(), RenderResult{77});
  // The settings now ask for 201 columns, but the bitmap has 200.
  settings_.SetData(RDATA_XRES, 201);
  EXPECT_EQ(Render(), RenderResult::kFailed);
  document_->GetActiveRenderData()->SetParameter(RDATA_XRES, 2000000000);
  EXPECT_EQ(RenderPicture(*document_), nullptr);
  document_->GetActiveRenderData()->Remove();
  EXPECT_EQ(RenderPicture(*document_), nullptr);
}

TEST_F(RenderTest, TheRenderCommandWorksOnAClone) {
  BaseObject* spot = AddProjector();
  BaseObject* cube = root_->InsertLast(BaseObject::Alloc(Ocube));
  InExcludeData list;
  // The cube surrounds the spot and would block all its light. The clone's list therefore has to
  // name the clone's cube; a link to the original would leave the picture dark.
  list.InsertObject(cube, 15);
  spot->SetParameter(LIGHT_EXCLUSION_LIST, list.ToData());
  spot->SetParameter(LIGHT_EXCLUSION_MODE, kListExcludes);
  root_->SetRelPos({1, 2, 3});
  ExpectFlag(*RenderPicture(*document_), kPicture);
  // No passes ran on the original document, and its shader was not touched.
  EXPECT_EQ(cube->GetCache(), nullptr);
  EXPECT_EQ(flag_->calls, "");
  // The camera sits at the origin of the moved root, so its world position is the root's.
  EXPECT_EQ(GetLastRender().camera.off, Vector(1, 2, 3));
  EXPECT_EQ(GetLastRender().lights.size(), 1u);
}

}  // namespace
}  // namespace host

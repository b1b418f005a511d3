/*
 * Checks which colour the projector texture shader returns for a point: the casing decal if casing
 * sizes are set, otherwise the catalogue image, otherwise a flat grey, tinted. The fixture writes
 * a small catalogue and points the database service to it. The shader takes its image in
 * InitRender, so a test sets the parameters first, then calls InitRender, and only then samples
 * with At.
 */
#include <cmath>

#include "engine/catalogue/database_service.h"
#include "engine/geometry/casing_decal.h"
#include "host/pictures/image_files.h"
#include "host/plugins/description.h"
#include "host/system/faults.h"
#include "tests/engine/catalogue/scratch_catalogue.h"
#include "tests/plugin/shaders/shader_fixture.h"

namespace kavel {
namespace {

constexpr double kLinearHalf = 0.21404114;  // sRGB 0.5

class ProjectorTextureTest : public ShaderTest {
 protected:
  // Texture 1 is red and green above blue and black; 2 is no image; 3 is empty.
  ProjectorTextureTest() : ShaderTest(kProjectorTextureShader) {
    const auto png = catalogue_.Write(
        "texture.png", host::EncodePng({2, 2, 3, {255, 0, 0, 0, 255, 0, 0, 0, 255, 0, 0, 0}}));
    std::string hex;
    // The bytes are unsigned so that both halves are valid indices: 255 gives 15 and 15, "ff". The
    // SQL blob literal needs two digits for each byte.
    for (const unsigned char byte : ReadWholeFile(png)) {
      hex += {"0123456789abcdef"[byte / 16], "0123456789abcdef"[byte % 16]};
    }
    catalogue_.Run(OneBrand("A") + "INSERT INTO Texture (IdTexture, FileData) VALUES (1, x'" + hex +
                   "'), (2, x'00ff'), (3, x'')");
    DatabaseService::Instance().SetCandidatePaths({catalogue_.Path()});
  }

  host::Vector At(double u, double v) { return Output({.p = {u, v, 0}, .d = {}}); }

  const ModelFile catalogue_;
};

TEST_F(ProjectorTextureTest, FiltersTheCatalogueTextureInLinearColour) {
  Set(Data(), DBTEXTURE_ID, 1);
  Set(Data(), DBTEXTURE_TINT, {1, 0.5, 1});
  InitRender();
  EXPECT_EQ(At(0.25, 0.25), host::Vector(1, 0, 0));
  // Whole tiles are dropped, so this is the point (0.75, 0.25), the centre of the green pixel,
  // whose 1 the tint halves.
  EXPECT_EQ(At(1.75, -0.75), host::Vector(0, 0.5, 0));
  // The mean of the four pixels is 0.25 in each channel before the tint. Had they been mixed as
  // sRGB values, 0.25 would come out as about 0.05.
  EXPECT_EQ(At(0.5, 0.5), host::Vector(0.25, 0.125, 0.25));
  EXPECT_EQ(At(0, 0.99), host::Vector(0, 0, 1)) << "opposite edges do not bleed";
  EXPECT_EQ(At(NAN, INFINITY), host::Vector(1, 0, 0));
  Instance().FreeRender(*shader_);
  EXPECT_NEAR(At(0.25, 0.25).x, kLinearHalf, 1e-8);
}

TEST_F(ProjectorTextureTest, ShowsTheTintedFlatColourWithoutATexture) {
  Set(Data(), DBTEXTURE_TINT, {1, 0, 0});
  const auto expect_flat = [&](std::int32_t id) {
    Set(Data(), DBTEXTURE_ID, id);
    InitRender();
    EXPECT_NEAR(At(0.25, 0.25).x, kLinearHalf, 1e-8) << id;
    EXPECT_EQ(At(0.25, 0.25).y, 0) << id;
  };
  // Starts from a loaded image, so that each of the following ids also has to get rid of it. They
  // stand for no texture, a damaged or empty one, and a missing record.
  Set(Data(), DBTEXTURE_ID, 1);
  InitRender();
  for (const std::int32_t id : {0, -1, 2, 3, 99}) expect_flat(id);
  DatabaseService::Instance().SetCandidatePaths({});
  expect_flat(1);
}

TEST_F(ProjectorTextureTest, PrefersTheCasingDecal) {
  Set(Data(), DBTEXTURE_ID, 1);
  // The width alone already puts the decal before texture 1: the result is the flat grey and not
  // the image's red.
  Set(Data(), DBTEXTURE_CASING_WIDTH, 0.5);
  InitRender();
  EXPECT_NEAR(At(0.25, 0.25).x, kLinearHalf, 1e-8) << "a body without height has no decal";

  Set(Data(), DBTEXTURE_CASING_HEIGHT, 0.2);
  Set(Data(), DBTEXTURE_CASING_DEPTH, 0.6);
  Set(Data(), DBTEXTURE_CASING_LENS_X, 0.1);
  Set(Data(), DBTEXTURE_CASING_LENS_Y, -0.02);
  Set(Data(), DBTEXTURE_CASING_LENS_DIAMETER, 0.09);
  const GreyImage decal = RenderBodyDecal({0.5, 0.2, 0.6, 0.1, -0.02}, 2048, true, 0.09);
  EXPECT_TRUE(RenderProjectorTextureToBuffer(Data()).pixels ==
              GreyToColourBuffer(decal, 3, false).pixels);
  InitRender();
  // At the corner the filter has no neighbour to mix in, so the first pixel comes through exactly.
  EXPECT_EQ(At(0, 0), host::Vector(SRGBToLinearExact(decal.pixels[0] / 255.0)));

  host::MakeFail(host::Fault::kAllocation, kProjectorTextureShader);
  EXPECT_TRUE(RenderProjectorTextureToBuffer(Data()).pixels.empty());
}

TEST_F(ProjectorTextureTest, HasADescriptionAndNeedsAContainer) {
  EXPECT_TRUE(host::Description().LoadDescription(kProjectorTextureShader));
  // Has to last, since both the InitRender and the Alloc below must fail.
  host::MakeFail(host::Fault::kContainer, kProjectorTextureShader, host::kAlways);
  EXPECT_EQ(Instance().InitRender(*shader_, {}), host::InitRenderResult::kFailed);
  EXPECT_EQ(host::BaseShader::Alloc(kProjectorTextureShader), nullptr);
}

}  // namespace
}  // namespace kavel

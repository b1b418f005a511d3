/*
 * Checks a rendered grey image that is laid over the box of a procedural body. Most tests count
 * dark pixels in small areas, so they prove that a line or a drawing lies where it belongs without
 * comparing whole pictures. The mesh's texture coordinates and the image must share one atlas
 * layout, and one test takes its sample places from the mesh to hold the two together. The rest
 * cover the lens, the name plate and extreme input.
 */
#include "engine/geometry/casing_decal.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "engine/geometry/body_mesh.h"
#include "engine/geometry/model_mesh.h"

namespace kavel {
namespace {

constexpr ProceduralBody kBody = {.width = 0.8, .height = 0.4, .depth = 1.1};

// In pixels; x1 and y1 are exclusive.
struct Area {
  int x0, y0, x1, y1;
};

// Counts pixels darker than 128. Nothing clips the area, so it must lie inside the image.
int CountInk(const GreyImage& image, const Area& area) {
  int ink = 0;
  for (int y = area.y0; y < area.y1; ++y) {
    for (int x = area.x0; x < area.x1; ++x) ink += image.pixels[y * image.width + x] < 128;
  }
  return ink;
}

// For the standard body the atlas is 196 by 198 cm, so 2048 pixels of height give 2048 x 196 / 198
// = 2027 of width. Small bodies stop at 40 pixels per centimetre: a 10 cm cube needs 26 by 38 cm,
// hence 1040 by 1520. A size below 16 or an unusable dimension gives an empty image, and 1e307 is
// refused because it overflows once turned into centimetres.
TEST(CasingDecal, ImageKeepsTheShapeOfTheAtlas) {
  const double inf = std::numeric_limits<double>::infinity();
  const struct {
    ProceduralBody body;
    std::int32_t size, width, height;
  } cases[] = {
      {kBody, 2048, 2027, 2048},
      {kBody, 512, 507, 512},
      {kBody, 15, 0, 0},
      {{0.1, 0.1, 0.1}, 4096, 1040, 1520},  // 40 pixels per centimetre
      {{0, 0.4, 1.1}, 512, 0, 0},
      {{0.8, -1, 1.1}, 512, 0, 0},
      {{0.8, 0.4, inf}, 512, 0, 0},
      {{0.8, 1e307, 1.1}, 512, 0, 0},
      {{0.8, 0.4, 1e9}, 16, 16, 16},
      {{0.8, 0.4, 1e-9}, 512, 512, 271},
  };
  for (const auto& c : cases) {
    const GreyImage image = RenderBodyDecal(c.body, c.size, true, 0.2);
    EXPECT_EQ(image.width, c.width) << c.size;
    EXPECT_EQ(image.height, c.height) << c.size;
    // The cast comes before the product so that the multiplication is done in the wider type.
    EXPECT_EQ(image.pixels.size(), static_cast<std::size_t>(c.width) * c.height);
  }
}

TEST(CasingDecal, EveryFaceOfTheBodyMeshShowsItsFrame) {
  const ModelMesh mesh = BuildBodyMesh(kBody.width, kBody.height, kBody.depth);
  const GreyImage image = RenderBodyDecal(kBody, 2048, true, 0.2);
  for (std::size_t face = 0; face < 6; ++face) {
    // Corners 0 and 2 of a face lie diagonally opposite, which is enough to find its four edges.
    const ModelMesh::Uv corner = mesh.uvs[4 * face];
    const ModelMesh::Uv opposite = mesh.uvs[4 * face + 2];
    const int x0 = std::lround(corner[0] * image.width),
              x1 = std::lround(opposite[0] * image.width);
    const int y0 = std::lround(corner[1] * image.height),
              y1 = std::lround(opposite[1] * image.height);
    const int middle = (y0 + y1) / 2;
    // A strip across an edge meets a line of three pixels. It reaches 9 pixels out, less than the
    // 2 cm or 20 pixels between faces, so a neighbour's line cannot be counted by mistake.
    EXPECT_EQ(CountInk(image, {x0 - 9, middle, x0 + 9, middle + 1}), 3) << face;
    EXPECT_EQ(CountInk(image, {x1 - 9, middle, x1 + 9, middle + 1}), 3) << face;
    EXPECT_EQ(CountInk(image, {x0 - 9, middle, x0 - 1, middle + 1}), 0) << face;
    EXPECT_EQ(CountInk(image, {x0 + 40, y0 - 9, x0 + 41, y0 + 9}), 3) << face;
    EXPECT_EQ(CountInk(image, {x0 + 40, y1 - 9, x0 + 41, y1 + 9}), 3) << face;
  }
}

// At 2027 x 2048 a centimetre has 10.34 pixels, and the front's middle lies at (434, 228).
TEST(CasingDecal, FrontCarriesTheLensOrAGrille) {
  const Area around_middle = {434 - 110, 228 - 110, 434 + 110, 228 + 110};
  const GreyImage lens = RenderBodyDecal(kBody, 2048, true, 0.2);
  // The box reaches 100 pixels from the middle at its corners, just inside the lens radius of 10
  // cm or 103 pixels.
  EXPECT_EQ(CountInk(lens, {434 - 80, 228 - 60, 434 + 80, 228 + 60}), 0);
  // The outer ring ends 1.12 x 10 + 0.3 cm from the middle; its stroke has two pixels.
  const int ring = 434 + static_cast<int>(11.5 * 10.34);
  EXPECT_EQ(CountInk(lens, {ring - 3, 228, ring + 2, 229}), 2);

  const GreyImage grille = RenderBodyDecal(kBody, 2048, true, 0);
  EXPECT_GT(CountInk(grille, around_middle), 5000);
  // A lens diameter that is not a number is treated like no lens.
  EXPECT_EQ(RenderBodyDecal(kBody, 2048, true, NAN).pixels, grille.pixels);

  ProceduralBody aside = kBody;
  // 0.1 m moves the lens 103 pixels to the right, and 0.05 m moves it 52 up, which lowers y.
  aside.offsetX = 0.1;
  aside.offsetY = 0.05;
  const GreyImage moved = RenderBodyDecal(aside, 2048, true, 0.2);
  EXPECT_EQ(CountInk(moved, {434 + 103 - 80, 228 - 52 - 60, 434 + 103 + 80, 228 - 52 + 60}), 0);
}

TEST(CasingDecal, NameStandsOnItsPlateOnlyWhenAskedFor) {
  const GreyImage with = RenderBodyDecal(kBody, 2048, true, 0.2);
  const GreyImage without = RenderBodyDecal(kBody, 2048, false, 0.2);
  // The plate on the top is 24 cm wide and 6.8 cm high around (434, 1458).
  const Area plate = {434 - 120, 1458 - 32, 434 + 120, 1458 + 32};
  EXPECT_EQ(CountInk(without, plate), 0);
  const int name = CountInk(with, plate);
  EXPECT_GT(name, 1000);
  const Area all = {0, 0, with.width, with.height};
  // The whole image may differ by the name's ink and nothing else.
  EXPECT_EQ(CountInk(with, all) - CountInk(without, all), name);
  // Upside down: the descender of the g is above the baseline, left of centre.
  EXPECT_GT(CountInk(with, {434 - 120, 1458 - 25, 434, 1458 - 15}), 0);
  EXPECT_EQ(CountInk(with, {434, 1458 - 25, 434 + 120, 1458 - 15}), 0);
}

TEST(CasingDecal, TakesAnyLensPlace) {
  // The largest values overflow when scaled to centimetres. They are tried as lens place and as
  // diameter, and the image must still get its full height.
  for (const double extreme : {1e3, 1e306, -1e306, 1e308, double{NAN}}) {
    ProceduralBody body = kBody;
    body.offsetX = extreme;
    body.offsetY = -extreme;
    EXPECT_EQ(RenderBodyDecal(body, 256, true, 0.2).height, 256);
    EXPECT_EQ(RenderBodyDecal(kBody, 256, true, extreme).height, 256);
  }
}

}  // namespace
}  // namespace kavel

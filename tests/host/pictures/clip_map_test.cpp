/*
 * Paints small clip maps and compares them with pictures made of text, in which a hash marks a
 * pixel equal to the fill colour and a dot marks any other.
 */
#include "host/pictures/clip_map.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace host {
namespace {

constexpr Rgba8 kRed = {255, 0, 0, 170};

std::string Drawn(const GeClipMap& map) {
  std::string picture;
  for (int y = 0; y < map.GetBitmap().GetHeight(); ++y) {
    for (int x = 0; x < map.GetBitmap().GetWidth(); ++x) {
      picture += map.GetPixelRGBA(x, y) == kRed ? '#' : '.';
    }
    picture += '\n';
  }
  return picture;
}

TEST(GeClipMap, FillsShapes) {
  const auto rectangle = GeClipMap::Alloc(5, 3);
  // Both corners belong to the rectangle, so columns 1 to 3 are filled, and the bottom at 9 is cut
  // to the last row, 2.
  rectangle->FillRect({1, 1, 3, 9}, kRed);
  EXPECT_EQ(Drawn(*rectangle),
            ".....\n"
            ".###.\n"
            ".###.\n");

  const auto ellipse = GeClipMap::Alloc(8, 6);
  ellipse->FillEllipse({0, 0, 7, 5}, kRed);
  EXPECT_EQ(Drawn(*ellipse),
            "..####..\n"
            ".######.\n"
            "########\n"
            "########\n"
            ".######.\n"
            "..####..\n");

  const auto polygon = GeClipMap::Alloc(6, 5);
  const std::vector<PixelPoint> hook = {{0, 0}, {6, 0}, {6, 4}, {4, 4}, {4, 2}, {0, 2}};
  // Polygon corners lie on the edges between pixels: x = 6 fills up to column 5, and y = 4 up to
  // row 3.
  polygon->FillPolygon(hook, kRed);
  EXPECT_EQ(Drawn(*polygon),
            "######\n"
            "######\n"
            "....##\n"
            "....##\n"
            "......\n");
}

TEST(GeClipMap, ReplacesWhatIsUnderAShape) {
  const auto map = GeClipMap::Alloc(2, 1);
  EXPECT_EQ(map->GetPixelRGBA(0, 0), (Rgba8{0, 0, 0, 255}));
  map->FillRect({0, 0, 1, 0}, kRed);
  // The fill replaces all four channels even though its alpha is 0; blending would have left the
  // red.
  map->FillRect({0, 0, 0, 0}, {1, 2, 3, 0});
  EXPECT_EQ(map->GetPixelRGBA(0, 0), (Rgba8{1, 2, 3, 0}));
  EXPECT_EQ(map->GetBitmap().GetAlpha(1, 0), 170);
}

}  // namespace
}  // namespace host

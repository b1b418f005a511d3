/*
 * Draws command icons from tables of coloured shapes. DrawCommandIcon looks up the icon's list,
 * fills its shapes in order on a canvas four times as wide and high as the icon, and averages each
 * 4 x 4 block into one pixel, which smooths the edges. Coverage is carried in the alpha channel
 * from the canvas to the bitmap.
 */
#include "plugin/base/drawn_icons.h"

#include <algorithm>
#include <map>
#include <variant>
#include <vector>

#include "host/pictures/clip_map.h"

namespace kavel {
namespace {

using host::PixelPoint;
using host::Rgba8;

constexpr int kCanvas = 128;
constexpr int kIcon = 32;
// Canvas pixels per icon pixel along one side: 128 / 32 = 4. Keep kCanvas a multiple of kIcon, or
// the blocks no longer reach the right and bottom edges.
constexpr int kBlock = kCanvas / kIcon;

constexpr Rgba8 kLight = {169, 174, 214};
constexpr Rgba8 kMid = {127, 134, 200};
constexpr Rgba8 kDark = {84, 90, 153};
constexpr Rgba8 kInk = {30, 28, 46};
constexpr Rgba8 kGold = {240, 208, 140};
// The components of a translucent colour are already multiplied by alpha / 255, because
// BlockColour divides by the mean coverage: 160 * 255 / 170 = 240, the red of kGold. A plain 240
// here would come out as 360 and be clamped to 255.
constexpr Rgba8 kBeam = {160, 139, 93, 170};
constexpr Rgba8 kGlow = {188, 163, 110, 200};
constexpr Rgba8 kCut = {0, 0, 0, 0};  // erases what was drawn before

// Rectangle and Ellipse hold the same data but are separate types, so that the variant's
// alternative alone tells Fill what to draw.
struct Rectangle {
  host::PixelBox box;
};
struct Ellipse {
  host::PixelBox box;
};
using Polygon = std::vector<PixelPoint>;
struct Shape {
  std::variant<Rectangle, Ellipse, Polygon> outline;
  Rgba8 colour;
};

// Both corners belong to the box, as in the full-canvas fill that ends at kCanvas - 1. A box from
// (12, 24) to (43, 59) covers 32 x 36 canvas pixels, which is exactly 8 x 9 icon pixels.
Shape Box(int x1, int y1, int x2, int y2, Rgba8 colour) {
  return {Rectangle{{x1, y1, x2, y2}}, colour};
}
Shape Oval(int x1, int y1, int x2, int y2, Rgba8 colour) {
  return {Ellipse{{x1, y1, x2, y2}}, colour};
}
Shape Area(Polygon points, Rgba8 colour) {
  return {std::move(points), colour};
}

// Later shapes cover earlier ones.
const std::map<CommandIcon, std::vector<Shape>>& Drawings() {
  // In kSearch the kCut oval must stay last, since it punches the hole through the disc. Icons
  // such as kReport and kStack have no entry, which DrawCommandIcon answers with null.
  static const std::map<CommandIcon, std::vector<Shape>> drawings = {
      {CommandIcon::kCatalog,
       {Box(12, 24, 43, 59, kLight), Box(50, 24, 81, 59, kMid), Box(88, 24, 119, 59, kMid),
        Box(12, 68, 43, 103, kMid), Box(50, 68, 81, 103, kMid), Box(88, 68, 119, 103, kMid),
        Oval(20, 34, 35, 49, kInk)}},
      {CommandIcon::kSearch,
       {Area({{69, 83}, {103, 117}, {117, 103}, {83, 69}}, kDark), Oval(16, 16, 91, 91, kMid),
        Oval(29, 29, 78, 78, kCut)}},
      {CommandIcon::kDatabaseUpdate,
       {Oval(22, 92, 105, 119, kDark), Box(22, 72, 105, 105, kDark), Oval(22, 58, 105, 85, kMid),
        Box(22, 87, 105, 89, kMid), Box(56, 8, 71, 35, kLight),
        Area({{40, 34}, {88, 34}, {64, 64}}, kLight)}},
      {CommandIcon::kConfigure,
       {Box(16, 27, 111, 36, kDark), Box(16, 59, 111, 68, kDark), Box(16, 91, 111, 100, kDark),
        Oval(68, 16, 99, 47, kLight), Oval(78, 26, 89, 37, kMid), Oval(28, 48, 59, 79, kLight),
        Oval(38, 58, 49, 69, kMid), Oval(76, 80, 107, 111, kLight), Oval(86, 90, 97, 101, kMid)}},
      {CommandIcon::kManager,
       {Box(12, 19, 37, 44, kDark), Box(46, 27, 89, 36, kMid), Box(12, 51, 37, 76, kDark),
        Box(46, 59, 89, 68, kMid), Box(12, 83, 37, 108, kDark), Box(46, 91, 89, 100, kMid),
        Area({{98, 35}, {105, 43}, {111, 37}, {103, 30}}, kGold),
        Area({{111, 42}, {123, 25}, {117, 20}, {105, 38}}, kGold), Oval(103, 56, 117, 71, kLight),
        Oval(103, 88, 117, 103, kLight)}},
      {CommandIcon::kGenerator,
       {Area({{76, 72}, {124, 36}, {124, 108}}, kBeam), Box(12, 48, 67, 95, kMid),
        Box(20, 36, 43, 47, kDark), Oval(49, 53, 86, 90, kLight), Oval(58, 62, 77, 81, kInk)}},
      {CommandIcon::kSonde,
       {Area({{22, 15}, {48, 39}, {52, 33}, {26, 9}}, kGlow),
        Area({{102, 9}, {76, 33}, {80, 39}, {106, 15}}, kGlow),
        Area({{60, 6}, {60, 28}, {68, 28}, {68, 6}}, kGlow), Oval(36, 99, 91, 116, kDark),
        Box(58, 52, 69, 107, kMid), Oval(46, 30, 81, 65, kLight), Oval(56, 40, 71, 55, kDark)}},
      {CommandIcon::kLuxMeter,
       {Area({{25, 15}, {47, 37}, {53, 31}, {31, 9}}, kGlow),
        Area({{97, 9}, {75, 31}, {81, 37}, {103, 15}}, kGlow),
        Area({{60, 6}, {60, 26}, {68, 26}, {68, 6}}, kGlow), Oval(47, 32, 80, 55, kLight),
        Box(32, 48, 95, 111, kMid), Box(40, 60, 87, 89, kInk), Box(46, 70, 61, 75, kLight),
        Box(66, 70, 81, 75, kLight)}},
  };
  return drawings;
}

void Fill(host::GeClipMap& canvas, const Shape& shape) {
  if (const auto* rectangle = std::get_if<Rectangle>(&shape.outline)) {
    canvas.FillRect(rectangle->box, shape.colour);
  } else if (const auto* ellipse = std::get_if<Ellipse>(&shape.outline)) {
    canvas.FillEllipse(ellipse->box, shape.colour);
  } else {
    // The polygon is the only alternative left here, so std::get cannot throw. A new kind of
    // outline needs its own branch above.
    canvas.FillPolygon(std::get<Polygon>(shape.outline), shape.colour);
  }
}

// Averages a block of the canvas, weighted by coverage so that the black background does not darken
// the edges.
Rgba8 BlockColour(const host::GeClipMap& canvas, int left, int top) {
  int r = 0, g = 0, b = 0, coverage = 0;
  for (int y = top; y < top + kBlock; ++y) {
    for (int x = left; x < left + kBlock; ++x) {
      const Rgba8 pixel = canvas.GetPixelRGBA(x, y);
      r += pixel.r;
      g += pixel.g;
      b += pixel.b;
      coverage += pixel.a;
    }
  }
  constexpr int kPixels = kBlock * kBlock;
  // Below 16 the integer mean would be 0 and the division by it undefined, so a nearly empty block
  // becomes fully transparent.
  if (coverage < kPixels) return kCut;
  const int mean = coverage / kPixels;
  const auto channel = [mean](int sum) {
    // Undoes the darkening by empty pixels. With 8 of 16 pixels in opaque kMid, red sums to 1016
    // and gives 63, the mean coverage is 2040 / 16 = 127, and 63 * 255 / 127 = 126, close to the
    // full 127. The clamp matters only when a channel's sum exceeds the coverage sum.
    return static_cast<std::uint8_t>(std::min(255, sum / kPixels * 255 / mean));
  };
  return {channel(r), channel(g), channel(b), static_cast<std::uint8_t>(mean)};
}

}  // namespace

std::unique_ptr<host::BaseBitmap> DrawCommandIcon(CommandIcon icon) {
  const auto drawing = Drawings().find(icon);
  if (drawing == Drawings().end()) return nullptr;
  const std::unique_ptr<host::GeClipMap> canvas = host::GeClipMap::Alloc(kCanvas, kCanvas);
  std::unique_ptr<host::BaseBitmap> bitmap = host::BaseBitmap::Alloc(kIcon, kIcon);
  if (canvas == nullptr || bitmap == nullptr || !bitmap->AddAlpha()) return nullptr;

  // Starts from zero coverage, so that pixels which no shape touches add nothing to the block
  // sums.
  canvas->FillRect({0, 0, kCanvas - 1, kCanvas - 1}, kCut);
  for (const Shape& shape : drawing->second) Fill(*canvas, shape);
  for (int y = 0; y < kIcon; ++y) {
    for (int x = 0; x < kIcon; ++x) {
      // The last icon pixel, (31, 31), averages canvas pixels 124 to 127 in both directions.
      const Rgba8 pixel = BlockColour(*canvas, x * kBlock, y * kBlock);
      bitmap->SetPixel(x, y, {pixel.r, pixel.g, pixel.b});
      bitmap->SetAlpha(x, y, pixel.a);
    }
  }
  return bitmap;
}

}  // namespace kavel

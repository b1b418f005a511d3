/*
 * Draws the outlines, grilles, screws and fittings of a projector's six faces into one grey image
 * laid out as the casing atlas. RenderBodyDecal checks the sizes, converts metres to centimetres
 * and lets DecalSheet choose the pixel scale. For each face, OpenFace draws the frame and hands
 * out a Face whose canvas is limited to that panel, and a Draw function then adds the details in
 * centimetres from the panel's upper left corner. The faces share the sheet's image, so Take comes
 * last.
 */
#include "engine/geometry/casing_decal.h"

#include <algorithm>
#include <cmath>

#include "engine/geometry/casing_atlas.h"
#include "engine/geometry/decal_canvas.h"
#include "engine/geometry/stroke_font.h"
#include "engine/math/finite.h"

namespace kavel {
namespace {

constexpr double kMostPixelsPerCm = 40;

// One face of the casing. Its sides w and h, like all lengths here, are in centimetres.
struct Face {
  DecalCanvas canvas;
  double w = 0;
  double h = 0;
  double inset = 0;  // inset of the inner frame
};

void DrawScrews(DecalCanvas& canvas, const DecalArea& corners, double radius) {
  for (const double x : {corners.x0, corners.x1}) {
    for (const double y : {corners.y0, corners.y1}) canvas.DrawScrew({x, y}, radius);
  }
}

void DrawLensPlate(Face& face, const Point2& lens, double half) {
  const double edge = face.inset + 0.4;
  // A square of side 2 * half around the lens, cut off where it would come within 0.4 cm of the
  // inner frame. A lens beyond the face can leave a negative side, which the size test below
  // drops.
  const DecalArea plate = {std::max(edge, lens.x - half), std::max(edge, lens.y - half),
                           std::min(face.w - edge, lens.x + half),
                           std::min(face.h - edge, lens.y + half)};
  const double shorter = std::min(plate.Width(), plate.Height());
  if (!(shorter > 1)) return;
  face.canvas.StrokeRoundedRect(plate, 2, std::min(1.0, 0.08 * half));
  const double screw = std::clamp(0.05 * half, 0.2, 0.45);
  const double k = screw + 0.5;
  // The screws sit k inside the corners and need room between them. A half of 5 gives a screw of
  // 0.25, k = 0.75 and so a shorter side above 4.5.
  if (!(shorter > 6 * k)) return;
  DrawScrews(face.canvas, {plate.x0 + k, plate.y0 + k, plate.x1 - k, plate.y1 - k}, screw);
}

void DrawFront(Face face, const Point2& lens_offset, double lens_diameter) {
  const double left = face.inset + 1.2;
  const double right = face.w - left;
  const double top = 0.16 * face.h;
  const double bottom = 0.84 * face.h;
  // A diameter that is not finite arrives as 0 and also gets one grille across the whole front.
  if (!(lens_diameter > 0)) {
    face.canvas.DrawGrille({left, top, right, bottom});
    return;
  }
  const double radius = lens_diameter / 2;
  // The offset counts upwards while y grows downwards on the face, hence the minus.
  const Point2 lens = {face.w / 2 + lens_offset.x, face.h / 2 - lens_offset.y};
  const double half = 1.35 * radius + 0.8;
  DrawLensPlate(face, lens, half);
  face.canvas.StrokeCircle(lens, 1.12 * radius + 0.3, 2);
  face.canvas.StrokeCircle(lens, 1.04 * radius + 0.1, 1);
  // Each grille stops 1.2 cm short of the uncut plate. On a face 40 wide and 15 high with a 10 cm
  // lens in the middle, half is 7.55 and the grilles run from 1.725 to 11.25 and from 28.75 to
  // 38.275.
  face.canvas.DrawGrille({left, top, std::min(right, lens.x - half - 1.2), bottom});
  face.canvas.DrawGrille({std::max(left, lens.x + half + 1.2), top, right, bottom});
}

void DrawBack(Face face, double screw) {
  auto& [canvas, w, h, inset] = face;
  const double square = std::min(0.16 * h, 4.0);
  const double right = w - inset - 1;
  const double top = inset + 1;
  canvas.StrokeRoundedRect({right - square, top, right, top + square}, 1, 0);
  canvas.DrawGrille({0.08 * w, 0.2 * h, 0.56 * w, 0.82 * h});
  // The square above ends at inset + 1 + square, so the first bound leaves 0.8 cm below it on a
  // low face.
  canvas.DrawGrille({0.62 * w, std::max(inset + 1.8 + square, 0.2 * h), 0.92 * w, 0.82 * h});
  canvas.DrawScrew({0.59 * w, 0.9 * h}, screw);
}

// Draws a side's two seams: a vertical one at `x` and one along the bottom.
void DrawSeams(Face& face, double x) {
  face.canvas.StrokeSegment({x, face.inset}, {x, face.h - face.inset});
  face.canvas.StrokeSegment({face.inset, 0.86 * face.h}, {face.w - face.inset, 0.86 * face.h});
}

void DrawRightSide(Face face, double screw) {
  // The front edge is on the left of this panel and on the right of the other side's, so 0.07 here
  // and 0.93 there put both seams near the front.
  DrawSeams(face, 0.07 * face.w);
  face.canvas.DrawGrille({0.14 * face.w, 0.14 * face.h, 0.92 * face.w, 0.76 * face.h});
  DrawScrews(face.canvas, {0.105 * face.w, 0.2 * face.h, 0.955 * face.w, 0.78 * face.h}, screw);
}

// Nine round sockets in a square block.
void DrawSockets(DecalCanvas& canvas, const DecalArea& block) {
  canvas.StrokeRoundedRect(block, 1, 0);
  const double side = block.Width();
  for (int i = 0; i < 3; ++i) {
    for (int j = 0; j < 3; ++j) {
      // Centres at 0.2, 0.5 and 0.8 of the side with a radius of 0.1 leave equal gaps of 0.1
      // between sockets and to the border.
      canvas.StrokeCircle({block.x0 + (0.2 + 0.3 * i) * side, block.y0 + (0.2 + 0.3 * j) * side},
                          0.1 * side, 1);
    }
  }
}

void DrawConnectors(DecalCanvas& canvas, const DecalArea& plate) {
  const double w = plate.Width();
  const double h = plate.Height();
  canvas.StrokeRoundedRect(plate, 2, 0.3);

  const double side = std::min(0.28 * w, 0.9 * h);
  const double block_x = plate.x0 + 0.05 * h;
  const double block_y = plate.y0 + (h - side) / 2;
  DrawSockets(canvas, {block_x, block_y, block_x + side, block_y + side});

  const double left = block_x + side + 0.04 * w;
  const double right = plate.x1 - 0.04 * w;
  // Aims at cells of at least 3.2 cm: 20 cm give 6 of them, 3.33 wide. The lower limit of 1 keeps
  // the next division valid on a narrow plate.
  const int slots = static_cast<int>(std::clamp(std::floor((right - left) / 3.2), 1.0, 8.0));
  const double cell = (right - left) / slots;
  for (int i = 0; i < slots; ++i) {
    canvas.StrokeRoundedRect({left + i * cell + 0.3, plate.y0 + 0.12 * h,
                              left + (i + 1) * cell - 0.3, plate.y0 + 0.42 * h},
                             1, 0.15);
  }
  const double inlet = right - std::min(0.2 * w, 4.0);
  canvas.StrokeRoundedRect({inlet, plate.y0 + 0.58 * h, right, plate.y0 + 0.9 * h}, 2, 0.2);
  canvas.DrawGrille({left, plate.y0 + 0.56 * h, inlet - 0.04 * w, plate.y0 + 0.92 * h});
}

void DrawLeftSide(Face face, double screw) {
  DrawSeams(face, 0.93 * face.w);
  const DecalArea plate = {0.1 * face.w, 0.18 * face.h, 0.88 * face.w, 0.8 * face.h};
  DrawConnectors(face.canvas, plate);
  const double gap = std::min(0.02 * face.w, 1.2);
  DrawScrews(face.canvas, {plate.x0 - gap, plate.y0 + 0.6, plate.x1 + gap, plate.y1 - 0.6}, screw);
}

// Draws the name centred and upside down, to be read from behind the projector. `unit` is the cap
// height.
void DrawName(Face& face, double unit) {
  constexpr double kMiddle = 0.675;  // vertical centre of the letters, in cap heights
  const double width = std::max(1.0, 0.13 * unit * face.canvas.PixelsPerCm());
  double pen = -NameTextWidth() / 2;
  const auto place = [&](const Point2& p) -> Point2 {
    // Subtracting both coordinates from the centre turns the name by half a turn rather than
    // mirroring it.
    return {face.w / 2 - (pen + p.x) * unit, face.h / 2 - (p.y - kMiddle) * unit};
  };
  for (const char letter : kNameOnCasing) {
    const Glyph& glyph = StrokeFontGlyph(letter);
    for (const std::vector<Point2>& stroke : glyph.strokes) {
      for (std::size_t i = 1; i < stroke.size(); ++i) {
        face.canvas.StrokeSegment(place(stroke[i - 1]), place(stroke[i]), width);
      }
    }
    // NameTextWidth has to count the same advances, or the name drifts off centre.
    pen += glyph.advance + kLetterGap;
  }
}

void DrawTop(Face face, bool draw_name) {
  auto& [canvas, w, h, inset] = face;
  for (const double y : {0.16 * h, 0.84 * h, 0.84 * h + 0.4}) {
    canvas.StrokeSegment({inset, y}, {w - inset, y});
  }
  // The last bound limits the height. The plate is 2.25 units high and the name takes 0.84 of its
  // width, so the plate covers at most 0.42 of h.
  const double plate = std::min({24.0, w / 2, h / 2 * NameTextWidth() / 2.25});
  const double unit = 0.84 * plate / NameTextWidth();
  canvas.StrokeRoundedRect(
      {w / 2 - plate / 2, h / 2 - 1.125 * unit, w / 2 + plate / 2, h / 2 + 1.125 * unit}, 1,
      0.2 * unit);
  if (draw_name) DrawName(face, unit);
  for (int i = 0; i < 3; ++i) {
    const double x = 0.08 * w + 1.6 * i;
    canvas.StrokeRoundedRect({x, 0.95 * h - 0.5, x + 0.9, 0.95 * h}, 1, 0);
  }
}

void DrawBottom(Face face) {
  auto& [canvas, w, h, inset] = face;
  const double foot = std::min(0.06 * std::min(w, h), 2.2);
  // Leaves 0.8 cm between a foot and the inner frame: at 40 by 30, a foot of 1.8 and an inset of
  // 1.05 give 3.65.
  const double c = foot + inset + 0.8;
  for (const Point2& centre : {Point2{c, c}, {c, h - c}, {w - c, c}, {w - c, h - c}}) {
    canvas.StrokeCircle(centre, foot, 2);
    canvas.StrokeCircle(centre, 0.6 * foot, 1);
    canvas.StrokeCircle(centre, 0.2 * foot, 1);
  }
  const double rail = std::min(0.03 * w, 1.5);
  for (const double x : {0.27 * w, 0.73 * w}) {
    canvas.StrokeRoundedRect({x - rail, 0.14 * h, x + rail, 0.86 * h}, 1, 0.4);
  }
  canvas.StrokeRoundedRect({0.38 * w, 0.36 * h, 0.62 * w, 0.64 * h}, 1, 0.4);
  DrawScrews(canvas, {0.4 * w, 0.3 * h, 0.6 * w, 0.7 * h}, std::min(0.02 * w, 0.45));
  canvas.DrawGrille({0.36 * w, 0.72 * h, 0.64 * w, 0.84 * h});
}

// The atlas image and the faces on it.
class DecalSheet {
 public:
  DecalSheet(const CasingAtlas& atlas, std::int32_t size) : atlas_(atlas) {
    // Fits the longer side to size unless that exceeds the cap. A body of 40 x 15 x 30 cm has an
    // atlas of 86 x 68. A size of 2048 gives it 23.8 pixels per cm and an image of 2048 x 1619,
    // while 4096 is held at 40 and gives 3440 x 2720.
    const double scale = std::min(kMostPixelsPerCm, size / std::max(atlas.width, atlas.height));
    image_.width = std::max(1, static_cast<std::int32_t>(std::lround(atlas.width * scale)));
    image_.height = std::max(1, static_cast<std::int32_t>(std::lround(atlas.height * scale)));
    image_.pixels.assign(static_cast<std::size_t>(image_.width) * image_.height, 255);
    // Rounding to whole pixels gives each axis a slightly different scale.
    scale_x_ = image_.width / atlas.width;
    scale_y_ = image_.height / atlas.height;
    scale_ = {std::min(scale_x_, scale_y_),
              std::max(1.0, std::max(image_.width, image_.height) / 2048.0)};
  }

  // Starts a face by drawing its frame.
  Face OpenFace(CasingFace face, double w, double h) {
    const AtlasPanel& panel = atlas_.panels[face];
    const double left = panel.left * scale_x_;
    const double top = panel.top * scale_y_;
    // Rounded outwards so that a pixel partly covered by the panel's edge can still be drawn.
    const DecalCanvas::Clip clip = {
        static_cast<int>(std::floor(left)), static_cast<int>(std::floor(top)),
        std::min(image_.width, static_cast<int>(std::ceil(panel.right * scale_x_))),
        std::min(image_.height, static_cast<int>(std::ceil(panel.bottom * scale_y_)))};
    // Divided by the common scale that the canvas receives, not by the axis scale, so that
    // multiplying by it again leads back to the panel's own pixel.
    const Point2 origin = {left / scale_.pixels_per_cm, top / scale_.pixels_per_cm};
    const double inset = std::clamp(0.035 * std::min(w, h), 0.5, 2.0);
    Face opened = {DecalCanvas(image_, clip, origin, scale_), w, h, inset};
    opened.canvas.StrokeRoundedRect({0, 0, w, h}, 3, 0);
    opened.canvas.StrokeRoundedRect({inset, inset, w - inset, h - inset}, 1, 0.6 * inset);
    return opened;
  }

  GreyImage Take() { return std::move(image_); }

 private:
  // Held by reference, so the atlas has to outlive the sheet.
  const CasingAtlas& atlas_;
  GreyImage image_;
  double scale_x_ = 1;
  double scale_y_ = 1;
  DecalScale scale_;
};

}  // namespace

GreyImage RenderBodyDecal(const ProceduralBody& body, std::int32_t size, bool draw_name,
                          double lens_diameter) {
  if (!IsLength(body.width) || !IsLength(body.height) || !IsLength(body.depth) || size < 16) {
    return {};
  }
  const CasingAtlas atlas = LayOutCasing(body.width, body.height, body.depth);
  // Finite sizes can still overflow when multiplied by 100 or added up.
  if (!IsLength(atlas.width) || !IsLength(atlas.height)) return {};
  const double w = 100 * body.width;
  const double h = 100 * body.height;
  const double d = 100 * body.depth;
  const double screw = std::min(0.03 * h, 0.45);
  const Point2 lens_offset = {FiniteOrZero(100 * body.offsetX), FiniteOrZero(100 * body.offsetY)};

  DecalSheet sheet(atlas, size);
  // The sizes passed must match the panels of the atlas: the two sides are d wide, and top and
  // bottom are d high.
  DrawFront(sheet.OpenFace(kFrontFace, w, h), lens_offset, FiniteOrZero(100 * lens_diameter));
  DrawBack(sheet.OpenFace(kBackFace, w, h), screw);
  DrawRightSide(sheet.OpenFace(kRightFace, d, h), screw);
  DrawLeftSide(sheet.OpenFace(kLeftFace, d, h), screw);
  DrawTop(sheet.OpenFace(kTopFace, w, d), draw_name);
  DrawBottom(sheet.OpenFace(kBottomFace, w, d));
  return sheet.Take();
}

}  // namespace kavel

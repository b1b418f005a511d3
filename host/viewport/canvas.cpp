/*
 * Rasterises triangles and masks onto a grid kFineness times finer than the picture in both
 * directions; Picture then averages blocks of samples into pixels. Fills blend over the background
 * in call order. A triangle is cut into rows, each row into a span of columns, and each sample in
 * the span is tested for depth before it is coloured. Greater nearness means closer to the viewer.
 * Translucent paint leaves the stored depth alone, so surfaces behind it must be painted first.
 */
#include "host/viewport/canvas.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "host/pictures/srgb.h"
#include "host/viewport/canvas_texture.h"

namespace host {
namespace {

// Depth tolerance: coplanar surfaces differ by rounding errors.
constexpr double kSameDepth = 1e-6;
// Opacities from this value up count as fully opaque.
constexpr double kOpaque = 1 - 1e-6;

// The first sample whose centre lies at or after `edge`, clamped to [0, size].
int FirstSample(double edge, int size) {
  // Edge 2.5 gives sample 2, whose centre is at 2.5, and 2.6 gives 3. Clamping precedes the
  // conversion because converting an infinite or huge double to int is undefined.
  return static_cast<int>(Within(std::ceil(edge - 0.5), 0, size));
}

// A triangle on the grid of samples.
class Triangle {
 public:
  // Half-open: `end` is not painted, so a sample on the border of two adjoining triangles goes to
  // just one of them.
  struct Range {
    int begin;
    int end;
  };

  // Keeps a reference to `corners`, which must outlive the triangle.
  explicit Triangle(const std::array<CanvasCorner, 3>& corners) : corners_(corners) {
    for (int i = 0; i < 3; ++i) {
      points_[i] = {corners[i].x * Canvas::kFineness, corners[i].y * Canvas::kFineness};
    }
    b_ = {points_[1].x - points_[0].x, points_[1].y - points_[0].y};
    c_ = {points_[2].x - points_[0].x, points_[2].y - points_[0].y};
    // Signed by the winding. SharesAt needs the sign, because dividing by it makes the shares
    // positive inside for either winding.
    area_ = b_.x * c_.y - b_.y * c_.x;
  }

  // Also true if a corner is not finite.
  bool IsEmpty() const { return area_ == 0 || !std::isfinite(area_); }
  // Both return twice the triangle's area.
  double Area() const { return std::abs(area_); }
  double TextureArea() const {
    const auto& [a, b, c] = corners_;
    return std::abs((b.u - a.u) * (c.v - a.v) - (b.v - a.v) * (c.u - a.u));
  }

  Range Rows(int height) const {
    const auto [top, bottom] = std::minmax({points_[0].y, points_[1].y, points_[2].y});
    return {FirstSample(top, height), FirstSample(bottom, height)};
  }
  Range Columns(int row, int width) const {
    const double y = row + 0.5;
    // If no edge crosses the row, these infinities clamp to begin = width and end = 0, an empty
    // range.
    double left = std::numeric_limits<double>::infinity();
    double right = -left;
    for (int i = 0; i < 3; ++i) {
      const Point& from = points_[i];
      const Point& to = points_[(i + 1) % 3];
      // Counting an end that lies exactly on the row as above it keeps the crossings paired at
      // corners. It also skips horizontal edges, for which Crossing would divide by zero.
      if ((from.y <= y) == (to.y <= y)) continue;
      const double x = Crossing(from, to, y);
      left = std::min(left, x);
      right = std::max(right, x);
    }
    return {FirstSample(left, width), FirstSample(right, width)};
  }

  // The barycentric coordinates of a sample.
  std::array<double, 3> SharesAt(int column, int row) const {
    const Point at = {column + 0.5 - points_[0].x, row + 0.5 - points_[0].y};
    // With corners (0, 0), (4, 0) and (0, 4), the area value is 16. Sample (0, 0) has its centre
    // at (0.5, 0.5), so of_b and of_c are 2 / 16 = 0.125 and the first corner gets 0.75.
    const double of_b = (at.x * c_.y - at.y * c_.x) / area_;
    const double of_c = (at.y * b_.x - at.x * b_.y) / area_;
    return {1 - of_b - of_c, of_b, of_c};
  }

 private:
  struct Point {
    double x;
    double y;
  };

  // Where the edge crosses a row. Two triangles that share an edge get the same result, which
  // avoids gaps and overlaps between them.
  static double Crossing(Point a, Point b, double y) {
    if (a.y > b.y) std::swap(a, b);
    return a.x + (y - a.y) * ((b.x - a.x) / (b.y - a.y));
  }

  const std::array<CanvasCorner, 3>& corners_;
  std::array<Point, 3> points_;
  Point b_;  // edges from the first corner
  Point c_;
  double area_;
};

std::uint8_t ToByte(double share) {
  return static_cast<std::uint8_t>(Within(share, 0, 1) * 255 + 0.5);
}

}  // namespace

Canvas::Canvas(int width, int height, const Vector& top, const Vector& bottom)
    : width_(width * kFineness),
      height_(height * kFineness),
      samples_(static_cast<std::size_t>(width_) * height_) {
  for (int row = 0; row < height_; ++row) {
    const Vector colour = top + (bottom - top) * ((row + 0.5) / height_);
    // Infinitely far, so that any finite nearness passes the depth test against the background.
    const Sample sample = {-std::numeric_limits<float>::infinity(),
                           {ToByte(colour.x), ToByte(colour.y), ToByte(colour.z)}};
    std::fill_n(&samples_[std::size_t(row) * width_], width_, sample);
  }
}

// Overwrites colour and depth without a depth or bounds check, so the caller must keep the
// position inside the grid.
void Canvas::SetSample(int column, int row, double nearness, Rgb8 colour) {
  samples_[std::size_t(row) * width_ + column] = {static_cast<float>(nearness),
                                                  {colour.r, colour.g, colour.b}};
}

void Canvas::Blend(Sample& sample, const Vector& colour, double opacity, bool linear) {
  const ColourCoding& coding = ColourCoding::Get(linear);
  for (int i = 0; i < 3; ++i) {
    // `colour` must already be multiplied by `opacity`; just the old colour is scaled here. The
    // mix happens on decoded values, and the result is encoded again for storage.
    sample.colour[i] = coding.Encode(coding.Decode(sample.colour[i]) * (1 - opacity) + colour[i]);
  }
}

void Canvas::FillTriangle(const std::array<CanvasCorner, 3>& corners, const CanvasPaint& paint) {
  const Triangle triangle(corners);
  if (triangle.IsEmpty()) return;
  if (paint.texture != nullptr) {
    const double texels =
        triangle.TextureArea() * paint.texture->GetWidth() * paint.texture->GetHeight();
    // Both areas are doubled, so the factor cancels. The root turns texels per sample into a ratio
    // along one side: 400 texels over 100 samples give 2.
    paint.texture->ChooseSize(std::sqrt(texels / triangle.Area()));
  }
  const auto [top, bottom] = triangle.Rows(height_);
  for (int row = top; row < bottom; ++row) {
    const auto [left, right] = triangle.Columns(row, width_);
    Sample* samples = &samples_[std::size_t(row) * width_];
    for (int column = left; column < right; ++column) {
      PaintSample(samples[column], corners, triangle.SharesAt(column, row), paint);
    }
  }
}

void Canvas::PaintSample(Sample& sample, const std::array<CanvasCorner, 3>& corners,
                         const std::array<double, 3>& shares, const CanvasPaint& paint) {
  double nearness = 0;
  for (int i = 0; i < 3; ++i) nearness += shares[i] * corners[i].nearness;
  // The tolerance lets a later surface at the same depth win. It uses the absolute value so that
  // it also moves negative nearness towards the viewer.
  if (paint.depth && nearness + std::abs(nearness) * kSameDepth < sample.nearness) return;

  CanvasCorner here = {.weight = 0, .colour = {}};
  for (int i = 0; i < 3; ++i) {
    // Values are summed with their weights and divided by the total weight below. Halfway between
    // corners of weight 1 and 3, the second contributes 1.5 / 2 = 0.75 of the colour instead of
    // half.
    const double share = shares[i] * corners[i].weight;
    here.weight += share;
    here.colour += corners[i].colour * share;
    here.u += corners[i].u * share;
    here.v += corners[i].v * share;
  }
  Vector colour = here.colour * (paint.opacity / here.weight);
  double opacity = paint.opacity;
  if (paint.texture != nullptr) {
    const CanvasTexture::Sample texel =
        paint.texture->At(here.u / here.weight, here.v / here.weight);
    // The colour is not multiplied by texel.alpha, because Blend takes premultiplied colours and
    // texel.colour is treated as one already.
    colour = Scaled(colour, texel.colour);
    opacity *= texel.alpha;
  }
  Blend(sample, colour, opacity, paint.linear);
  if (paint.depth && opacity >= kOpaque) sample.nearness = static_cast<float>(nearness);
}

void Canvas::FillMask(int x, int y, int fine_width, const std::vector<std::uint8_t>& coverage,
                      const Vector& colour, double opacity) {
  for (std::size_t i = 0; i < coverage.size(); ++i) {
    // x and y are in picture pixels, while the mask holds fine samples row by row, fine_width to a
    // row. Clipping per sample lets a mask hang over the border. Depth is neither tested nor
    // changed.
    const std::int64_t column = std::int64_t(x) * kFineness + i % fine_width;
    const std::int64_t row = std::int64_t(y) * kFineness + i / fine_width;
    if (coverage[i] == 0 || column < 0 || row < 0 || column >= width_ || row >= height_) continue;
    const double share = opacity * coverage[i] / 255;
    Blend(samples_[row * width_ + column], colour * share, share);
  }
}

std::unique_ptr<BaseBitmap> Canvas::Picture() const {
  std::unique_ptr<BaseBitmap> picture = BaseBitmap::Alloc(width_ / kFineness, height_ / kFineness);
  if (picture == nullptr) return nullptr;
  constexpr unsigned kSamples = kFineness * kFineness;
  for (int y = 0; y < picture->GetHeight(); ++y) {
    std::uint8_t* pixel = picture->Row(y);
    for (int x = 0; x < picture->GetWidth(); ++x, pixel += 3) {
      // Starting at half the divisor rounds to nearest: with 4 samples summing to 510, (510 + 2) /
      // 4 gives 128, not 127.
      std::array<unsigned, 3> sum = {kSamples / 2, kSamples / 2, kSamples / 2};
      for (int part = 0; part < static_cast<int>(kSamples); ++part) {
        // `part` walks the pixel's block row by row: the quotient is the row within it, the
        // remainder the column.
        const std::size_t row = std::size_t(y) * kFineness + part / kFineness;
        const Sample& sample = samples_[row * width_ + x * kFineness + part % kFineness];
        for (int i = 0; i < 3; ++i) sum[i] += sample.colour[i];
      }
      for (int i = 0; i < 3; ++i) pixel[i] = static_cast<std::uint8_t>(sum[i] / kSamples);
    }
  }
  return picture;
}

}  // namespace host

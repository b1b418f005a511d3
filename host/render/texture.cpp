/*
 * Filters a bitmap through a chain of ever smaller copies: the constructor builds the chain, and
 * Sample blends the two levels whose texels best fit the sample's extent. Texels are stored
 * encoded and decoded before each blend, so averages are taken of decoded values.
 */
#include "host/render/texture.h"

#include <algorithm>
#include <cmath>

#include "host/loop/parallel.h"

namespace host {
namespace {

// Into 0 to 1. The far edge stays where it is, and NaN becomes 0.
double Repeated(double coordinate) {
  if (coordinate >= 0 && coordinate <= 1) return coordinate;
  return std::isfinite(coordinate) ? coordinate - std::floor(coordinate) : 0;
}

}  // namespace

ImageTexture::ImageTexture(const BaseBitmap& bitmap, const ColourCoding& coding) : coding_(coding) {
  Level full = {bitmap.GetWidth(), bitmap.GetHeight(), {}};
  full.texels.resize(std::size_t(full.width) * full.height);
  static_assert(sizeof(Rgb8) == 3);
  // One copy takes all rows, which relies on them lying end to end at three bytes a pixel.
  std::copy_n(bitmap.Row(0), 3 * full.texels.size(),
              reinterpret_cast<std::uint8_t*>(full.texels.data()));
  levels_.push_back(std::move(full));
  while (levels_.back().texels.size() > 1) levels_.push_back(Halved(levels_.back()));
}

// Sizes round up, so 5 x 3 shrinks to 3 x 2, 2 x 1 and 1 x 1. Along an even side, each new texel's
// centre falls midway between two old ones and averages them.
ImageTexture::Level ImageTexture::Halved(const Level& level) const {
  Level half = {(level.width + 1) / 2, (level.height + 1) / 2, {}};
  half.texels.resize(std::size_t(half.width) * half.height);
  ForEachIndex(half.height, [&](int y) {
    for (int x = 0; x < half.width; ++x) {
      half.texels[std::size_t(y) * half.width + x] =
          coding_.Encode(Bilinear(level, (x + 0.5) / half.width, (y + 0.5) / half.height));
    }
  });
  return half;
}

Vector ImageTexture::Bilinear(const Level& level, double u, double v) const {
  // Texel centres lie at half steps: in a row of 4, u = 0.5 gives 1.5, an equal mix of texels 1
  // and 2. Clamping extends the edge texels instead of wrapping around.
  const double x = std::clamp(u * level.width - 0.5, 0.0, level.width - 1.0);
  const double y = std::clamp(v * level.height - 0.5, 0.0, level.height - 1.0);
  const int left = static_cast<int>(x);
  const int top = static_cast<int>(y);
  const int right = std::min(left + 1, level.width - 1);
  const auto along_row = [&](int row) {
    const Rgb8* texels = &level.texels[std::size_t(row) * level.width];
    return Lerp(coding_.Decode(texels[left]), coding_.Decode(texels[right]), x - left);
  };
  return Lerp(along_row(top), along_row(std::min(top + 1, level.height - 1)), y - top);
}

Vector ImageTexture::Sample(const ChannelData& sample) const {
  const double u = Repeated(sample.p.x);
  const double v = Repeated(sample.p.y);
  // A bilinear look-up covers two texels.
  const double texel_size =
      std::max(sample.d.x * levels_[0].width, sample.d.y * levels_[0].height) / 2;
  if (!(texel_size > 1)) return Bilinear(levels_[0], u, v);
  // An extent of 8 texels gives a size of 4 and so level 2, where the sample spans 2 texels.
  const double level = std::log2(texel_size);
  // Tested before the cast, so that an infinite level is not converted to int and `finer + 1`
  // exists.
  if (level >= static_cast<double>(levels_.size() - 1)) return Bilinear(levels_.back(), u, v);
  const int finer = static_cast<int>(level);
  return Lerp(Bilinear(levels_[finer], u, v), Bilinear(levels_[finer + 1], u, v), level - finer);
}

}  // namespace host

/*
 * Stores a bitmap as premultiplied RGBA texels and reads blended samples from it. ChooseSize picks
 * the copy that suits the drawing scale, halving further copies on demand, and leaves its choice
 * in the members that At reads. UseOnly goes back to full size, so a ChooseSize for another scale
 * has to follow it.
 */
#include "host/viewport/canvas_texture.h"

#include <algorithm>
#include <numbers>

#include "host/viewport/canvas.h"

namespace host {

CanvasTexture::CanvasTexture(const BaseBitmap& bitmap, bool use_alpha)
    : copies_{{bitmap.GetWidth(), bitmap.GetHeight(), {}}} {
  std::vector<std::array<std::uint8_t, 4>>& texels = copies_[0].texels;
  texels.reserve(std::size_t(GetWidth()) * GetHeight());
  for (int y = 0; y < GetHeight(); ++y) {
    const std::uint8_t* pixel = bitmap.Row(y);
    for (int x = 0; x < GetWidth(); ++x, pixel += 3) {
      const unsigned alpha = use_alpha ? bitmap.GetAlpha(x, y) : 255;
      const auto weighed = [alpha](unsigned channel) -> std::uint8_t {
        return (channel * alpha + 127) / 255;
      };
      texels.push_back({weighed(pixel[0]), weighed(pixel[1]), weighed(pixel[2]),
                        static_cast<std::uint8_t>(alpha)});
    }
  }
  ChooseSize(1);
}

CanvasTexture::Copy CanvasTexture::Halved(const Copy& copy) {
  Copy half = {std::max(copy.width / 2, 1), std::max(copy.height / 2, 1), {}};
  half.texels.reserve(std::size_t(half.width) * half.height);
  for (int y = 0; y < half.height; ++y) {
    for (int x = 0; x < half.width; ++x) {
      // Starting at 2 rounds the division by 4: texels 1, 1, 2 and 2 reach 8 and give 2, not 1.
      std::array<unsigned, 4> sum = {2, 2, 2, 2};
      for (int part = 0; part < 4; ++part) {
        const int column = std::min(2 * x + part % 2, copy.width - 1);
        const int row = std::min(2 * y + part / 2, copy.height - 1);
        const auto& texel = copy.texels[std::size_t(row) * copy.width + column];
        for (int i = 0; i < 4; ++i) sum[i] += texel[i];
      }
      std::array<std::uint8_t, 4> mean;
      for (int i = 0; i < 4; ++i) mean[i] = static_cast<std::uint8_t>(sum[i] / 4);
      half.texels.push_back(mean);
    }
  }
  return half;
}

// From 0.25 to 0.5 of 8 texels gives 2 to 3, as an end on a texel's border leaves out the next
// one. An empty span still gives one texel.
CanvasTexture::Range CanvasTexture::Texels(double from, double to, int size) {
  const double last = size - 1;
  const double first_used = Within(std::floor(std::min(from, to) * size), 0, last);
  const double last_used = Within(std::ceil(std::max(from, to) * size) - 1, first_used, last);
  return {static_cast<int>(first_used), static_cast<int>(last_used)};
}

void CanvasTexture::UseOnly(double u1, double v1, double u2, double v2) {
  u1_ = u1;
  v1_ = v1;
  u2_ = u2;
  v2_ = v2;
  ChooseSize(1);
}

void CanvasTexture::ChooseSize(double texels_across_sample) {
  std::size_t copy = 0;
  // Halving stops at no more than sqrt 2 texels per sample: 3 becomes 1.5, then 0.75, on the third
  // copy.
  for (; texels_across_sample > std::numbers::sqrt2; texels_across_sample /= 2) {
    const Copy& last = copies_[copy];
    if (last.width == 1 && last.height == 1) break;
    // `last` may dangle once push_back reallocates, so each step and `chosen_` look the copy up
    // again.
    if (++copy == copies_.size()) copies_.push_back(Halved(last));
  }
  // The band in which neighbouring texels blend narrows as their size approaches one pixel, so that
  // a bitmap drawn at its native size stays sharp.
  const double texels_across_pixel = texels_across_sample * Canvas::kFineness;
  // Half a texel per sample is one per pixel and gives the narrowest band; the lower limit keeps
  // At from dividing by zero.
  mixing_ = std::clamp(std::abs(1 - texels_across_pixel), 1e-6, 1.0);
  chosen_ = &copies_[copy];
  columns_ = Texels(u1_, u2_, chosen_->width);
  rows_ = Texels(v1_, v2_, chosen_->height);
}

CanvasTexture::Sample CanvasTexture::At(double u, double v) const {
  // Texel centres lie at half-integers: u = 0.5 in a width of 4 gives 1.5, midway between texels 1
  // and 2.
  const double x = Within(u * chosen_->width - 0.5, columns_.first, columns_.last);
  const double y = Within(v * chosen_->height - 0.5, rows_.first, rows_.last);
  const int left = static_cast<int>(x);
  const int top = static_cast<int>(y);
  const int right = std::min(left + 1, columns_.last);
  const int bottom = std::min(top + 1, rows_.last);
  // With a band of 0.5, a fraction of 0.6 gives 0.7, and up to 0.25 the left texel counts alone.
  const double to_right = Within((x - left - 0.5) / mixing_ + 0.5, 0, 1);
  const double to_bottom = Within((y - top - 0.5) / mixing_ + 0.5, 0, 1);
  Sample mixed;
  const auto add = [&](int column, int row, double share) {
    const auto& texel = chosen_->texels[std::size_t(row) * chosen_->width + column];
    mixed.colour += Vector(texel[0], texel[1], texel[2]) * (share / 255);
    mixed.alpha += texel[3] * (share / 255);
  };
  add(left, top, (1 - to_right) * (1 - to_bottom));
  add(right, top, to_right * (1 - to_bottom));
  add(left, bottom, (1 - to_right) * to_bottom);
  add(right, bottom, to_right * to_bottom);
  return mixed;
}

}  // namespace host

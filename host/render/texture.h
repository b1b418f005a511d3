// What shading looks colours up in: shaders and images behind one interface.
#pragma once

#include <memory>
#include <vector>

#include "host/pictures/srgb.h"
#include "host/plugins/shader_data.h"

namespace host {

class Texture {
 public:
  virtual ~Texture() = default;
  // Called by many threads at once.
  virtual Vector Sample(const ChannelData& sample) const = 0;
};

class FlatTexture final : public Texture {
 public:
  explicit FlatTexture(const Vector& colour) : colour_(colour) {}
  Vector Sample(const ChannelData&) const override { return colour_; }

 private:
  Vector colour_;
};

// A bitmap, repeated outside 0 to 1 and filtered over the extent of the sample.
class ImageTexture final : public Texture {
 public:
  ImageTexture(const BaseBitmap& bitmap, const ColourCoding& coding);
  Vector Sample(const ChannelData& sample) const override;

 private:
  struct Level {
    int width;
    int height;
    std::vector<Rgb8> texels;
  };

  Level Halved(const Level& level) const;
  Vector Bilinear(const Level& level, double u, double v) const;

  const ColourCoding& coding_;
  std::vector<Level> levels_;  // each half the size of the one before, down to one texel
};

}  // namespace host

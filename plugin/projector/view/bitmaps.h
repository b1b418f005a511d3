// The small bitmaps that projectors draw with. Each is made once and stays owned by its cache; null
// means that it could not be made. Main thread.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/pictures/pixel_buffer.h"
#include "host/pictures/bitmap.h"

namespace kavel {

enum class HudIcon : std::int32_t { kScreenWidth, kLensShift, kBanking, kProjector, kAxisCentre };

// Null for an unknown icon and for a missing file, which is not looked for again.
const host::BaseBitmap* DescriptionIcon(HudIcon icon);

// White, with the opacity profile of the preferences from the lens (top row) to the picture.
const host::BaseBitmap* BeamFadeRamp(const host::BaseDocument* document, double intensity);
// Translucent white.
const host::BaseBitmap* ScreenFillTile();
// The colour of a text band's background.
const host::BaseBitmap* IcSolidTile();
// Frees all of the above. Call before the host shuts down.
void ReleaseViewBitmaps();

// Into the bitmap's top left corner; with the alpha channel if both have one.
void CopyPixelBufferToBitmap(const PixelBuffer& buffer, host::BaseBitmap& bitmap);

// One line of text on a dark background, in the top left corner of a power-of-two texture.
class TextBand {
 public:
  struct Content {
    host::String text;
    std::int32_t width = 0;
    std::int32_t height = 0;
    std::int32_t pad = 0;  // left and right of the text

    friend bool operator==(const Content&, const Content&) = default;
  };

  // Renders only when the content has changed. Null for a band below 8 x 6 pixels.
  const host::BaseBitmap* RenderTextBand(const Content& content);
  // The share of the last texture that the band takes.
  double U() const { return u_; }
  double V() const { return v_; }

 private:
  Content content_;
  std::unique_ptr<host::BaseBitmap> bitmap_;
  double u_ = 1;
  double v_ = 1;
};

}  // namespace kavel

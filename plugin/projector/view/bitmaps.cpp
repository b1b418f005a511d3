/*
 * Builds small textures when they are first asked for and lends them out as plain pointers. The
 * icons, ramps and tiles live in one shared store, and ReleaseViewBitmaps empties it, which ends
 * the life of each pointer lent from there. A TextBand owns its texture itself, so that one goes
 * with the band. Pixels are first made in a PixelBuffer and then copied into a host bitmap.
 */
#include "plugin/projector/view/bitmaps.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string>

#include "engine/pictures/text_label.h"
#include "plugin/base/icons.h"
#include "plugin/base/label_font.h"
#include "plugin/base/preference_gradient.h"

namespace kavel {
namespace {

// In the order of HudIcon, whose values are the indices: kLensShift is 1 and finds the second
// name. A new icon needs the same position in both.
constexpr std::array kIconFiles = {"screen-width.png", "lens-shift.png", "banking.png",
                                   "projector.png", "axis-centre.png"};
constexpr std::array<std::uint8_t, 3> kBandBackground = {38, 39, 47};
constexpr int kRampRows = 256;

using Bitmap = std::unique_ptr<host::BaseBitmap>;
// Nullopt until it was tried; null if that failed.
using TriedBitmap = std::optional<Bitmap>;

struct Ramp {
  Bitmap bitmap;
  std::int32_t revision = 0;  // of the gradient that it shows
};

struct SharedBitmaps {
  std::array<TriedBitmap, kIconFiles.size()> icons;
  TriedBitmap screen_fill;
  Bitmap solid_tile;
  // 101 places, because both 0 and 100 percent have one.
  std::array<Ramp, 101> ramps;  // by percent of intensity
  bool ramp_failed = false;     // no further ramp is tried
};

SharedBitmaps& Shared() {
  static SharedBitmaps bitmaps;
  return bitmaps;
}

// The alpha channel must be added before the copy, which otherwise leaves out the fourth channel.
// Null if either step fails; the half-made bitmap is then freed.
Bitmap BitmapOf(const PixelBuffer& buffer) {
  Bitmap bitmap = host::BaseBitmap::Alloc(buffer.width, buffer.height);
  if (bitmap == nullptr || (buffer.channels == 4 && !bitmap->AddAlpha())) return nullptr;
  CopyPixelBufferToBitmap(buffer, *bitmap);
  return bitmap;
}

// The result only points into the static string, which therefore has to outlive each use. It is
// loaded once and is not part of what ReleaseViewBitmaps frees.
FontBytes LabelFont() {
  static const std::string bytes = LoadLabelFont();
  return {reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()};
}

}  // namespace

// Also forgets the failures, so a later request tries again.
void ReleaseViewBitmaps() {
  Shared() = {};
}

const host::BaseBitmap* DescriptionIcon(HudIcon icon) {
  const auto index = static_cast<std::size_t>(icon);
  // A negative value becomes a huge index in the cast, so this one comparison catches both ends.
  if (index >= kIconFiles.size()) return nullptr;
  TriedBitmap& slot = Shared().icons[index];
  // Asks whether the icon was tried, not whether it loaded: after a failure the slot holds a null
  // pointer and counts as filled.
  if (!slot) slot = LoadPluginIcon(kIconFiles[index]);
  return slot->get();
}

// Intensities of the same percent share a ramp, made with whichever came first. A new gradient
// revision makes the ramp stale, and rebuilding it frees the old bitmap, so the pointer should not
// be kept from one redraw to the next.
const host::BaseBitmap* BeamFadeRamp(const host::BaseDocument* document, double intensity) {
  SharedBitmaps& shared = Shared();
  Ramp& ramp = shared.ramps[static_cast<std::size_t>(OpacityPercent(intensity))];
  const std::int32_t revision = PrefsGradientRevision();
  if (ramp.bitmap != nullptr && ramp.revision == revision) return ramp.bitmap.get();
  if (shared.ramp_failed) return nullptr;

  // Without samples the last ramp is better than none.
  if (const auto samples = SamplePrefsGradient(document, kRampRows)) {
    ramp = {BitmapOf(MakeAlphaRampBuffer(*samples, intensity)), revision};
    shared.ramp_failed = ramp.bitmap == nullptr;
  }
  return ramp.bitmap.get();
}

const host::BaseBitmap* ScreenFillTile() {
  TriedBitmap& tile = Shared().screen_fill;
  if (!tile) tile = BitmapOf(MakeWhiteSwatch4x4());
  return tile->get();
}

const host::BaseBitmap* IcSolidTile() {
  Bitmap& tile = Shared().solid_tile;
  if (tile == nullptr) tile = BitmapOf(MakeDarkSwatch8x8(4));
  return tile.get();
}

// Expects rows without padding and three or four channels, because the pointer simply runs on from
// pixel to pixel.
void CopyPixelBufferToBitmap(const PixelBuffer& buffer, host::BaseBitmap& bitmap) {
  const bool alpha = buffer.channels == 4 && bitmap.HasAlpha();
  const std::uint8_t* pixel = buffer.pixels.data();
  for (int y = 0; y < buffer.height; ++y) {
    for (int x = 0; x < buffer.width; ++x, pixel += buffer.channels) {
      bitmap.SetPixel(x, y, {pixel[0], pixel[1], pixel[2]});
      if (alpha) bitmap.SetAlpha(x, y, pixel[3]);
    }
  }
}

const host::BaseBitmap* TextBand::RenderTextBand(const Content& content) {
  if (content.width < 8 || content.height < 6) return nullptr;
  if (bitmap_ != nullptr && content == content_) return bitmap_.get();

  const std::int32_t width = PowerOfTwoTextureEdge(content.width);
  const std::int32_t height = PowerOfTwoTextureEdge(content.height);
  const auto [red, green, blue] = kBandBackground;
  // The whole texture gets the background colour, so that filtering at the band's edge blends in
  // nothing foreign. A failure leaves `bitmap_` null, which keeps the shortcut above from matching
  // next time.
  bitmap_ = BitmapOf(MakeFilledBuffer(width, height, 3, red, green, blue));
  if (bitmap_ == nullptr) return nullptr;
  const TextLabelFrame frame = {.width = std::min(content.width, width),
                                .height = std::min(content.height, height),
                                .margin = content.pad,
                                .channels = 3,
                                .background = kBandBackground};
  CopyPixelBufferToBitmap(RenderTextLabelBuffer(content.text.Utf8(), frame, LabelFont()), *bitmap_);
  // The caller draws only this share of the texture: a band of 100 pixels in a texture of 128
  // gives 0.78125.
  u_ = static_cast<double>(content.width) / width;
  v_ = static_cast<double>(content.height) / height;
  content_ = content;
  return bitmap_.get();
}

}  // namespace kavel

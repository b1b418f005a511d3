/*
 * Turns the icons of the viewport tools into small tinted squares for the drag columns, with drawn
 * symbols as the fallback. A source bitmap becomes a grey coverage map, then a white square with
 * that map as its alpha, and finally takes one colour. ColumnIcons keeps the three results until
 * another size or colour is asked for, so a pointer from ColumnIcon lasts only until then.
 */
#include "plugin/manager/column_icons.h"

#include <algorithm>

#include "engine/math/unit_range.h"
#include "engine/pictures/pixel_buffer.h"
#include "plugin/projector/projector.h"

namespace kavel {
namespace {

// In the order of DragIcon.
constexpr std::array kSources = {HudIcon::kScreenWidth, HudIcon::kLensShift, HudIcon::kBanking};

// Pixels are appended row by row, so the order of the loops fixes the layout. Without alpha the
// brightest channel counts: (200, 40, 0) gives 200.
GreyImage Coverage(const host::BaseBitmap& bitmap) {
  GreyImage grey = {.width = bitmap.GetWidth(), .height = bitmap.GetHeight()};
  for (int y = 0; y < grey.height; ++y) {
    for (int x = 0; x < grey.width; ++x) {
      const host::Rgb8 pixel = bitmap.GetPixel(x, y);
      grey.pixels.push_back(bitmap.HasAlpha() ? bitmap.GetAlpha(x, y)
                                              : std::max({pixel.r, pixel.g, pixel.b}));
    }
  }
  return grey;
}

void Tint(host::BaseBitmap& icon, const Colour& colour) {
  const host::Rgb8 pixel = {UnitToByte(colour.x), UnitToByte(colour.y), UnitToByte(colour.z)};
  for (int y = 0; y < icon.GetHeight(); ++y) {
    for (int x = 0; x < icon.GetWidth(); ++x) icon.SetPixel(x, y, pixel);
  }
}

}  // namespace

std::unique_ptr<host::BaseBitmap> MakeWhiteAlphaIcon(const host::BaseBitmap* bitmap,
                                                     std::int32_t size) {
  std::unique_ptr<host::BaseBitmap> icon = host::BaseBitmap::Alloc(size, size);
  if (bitmap == nullptr || icon == nullptr) return nullptr;
  const PixelBuffer pixels = GreyToSquareAlphaIcon(Coverage(*bitmap), size);
  if (pixels.pixels.empty()) return nullptr;
  icon->AddAlpha();
  CopyPixelBufferToBitmap(pixels, *icon);
  return icon;
}

std::unique_ptr<host::BaseBitmap> ManagerColumnIcon(DragIcon icon, std::int32_t size) {
  const auto index = static_cast<std::size_t>(icon);
  // A negative value turns into a huge index in the cast, so this one test covers both ends.
  if (index >= kSources.size()) return nullptr;
  return MakeWhiteAlphaIcon(DescriptionIcon(kSources[index]), size);
}

const host::BaseBitmap* ColumnIcons::ColumnIcon(DragIcon icon, int size, const Colour& colour) {
  // One change remakes all three. An icon that could not be made stays null and is not tried again
  // until the next change.
  if (size != size_ || colour != colour_) {
    size_ = size;
    colour_ = colour;
    for (std::size_t index = 0; index < bitmaps_.size(); ++index) {
      bitmaps_[index] = ManagerColumnIcon(static_cast<DragIcon>(index), size);
      if (bitmaps_[index] != nullptr) Tint(*bitmaps_[index], colour);
    }
  }
  return bitmaps_[static_cast<std::size_t>(icon)].get();
}

void ColumnIcons::DrawColumnIcon(const IconPlace& place, DragIcon icon, const Colour& colour,
                                 const Colour& background) {
  if (const host::BaseBitmap* bitmap = ColumnIcon(icon, place.size, colour)) {
    place.area.DrawSetPen(background);
    // The source rectangle is the whole bitmap, which ColumnIcon made place.size pixels square.
    place.area.DrawBitmap(*bitmap, place.Square(), {0, 0, place.size, place.size});
  } else if (icon == DragIcon::kSize) {
    DrawWidthIcon(place, colour);
  } else if (icon == DragIcon::kTarget) {
    DrawTargetIcon(place, colour, background);
  } else {
    DrawBankingIcon(place, colour);
  }
}

}  // namespace kavel

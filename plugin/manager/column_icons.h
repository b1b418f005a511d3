// The icons of the three columns that are dragged, made from those of the projector's viewport
// tools. Main thread.
#pragma once

#include <array>
#include <cstdint>
#include <memory>

#include "host/pictures/bitmap.h"
#include "plugin/manager/marks.h"

namespace kavel {

enum class DragIcon : std::int32_t { kSize, kTarget, kBanking };

// A white square whose alpha is the bitmap's alpha, or else its brightness. Null for null, for an
// empty picture and for a size that no bitmap can have.
std::unique_ptr<host::BaseBitmap> MakeWhiteAlphaIcon(const host::BaseBitmap* bitmap,
                                                     std::int32_t size);
// Also null for an unknown icon.
std::unique_ptr<host::BaseBitmap> ManagerColumnIcon(DragIcon icon, std::int32_t size);

// The icons in one colour. They are made again only when the size or the colour changes.
class ColumnIcons {
 public:
  // Falls back on a drawn symbol.
  void DrawColumnIcon(const IconPlace& place, DragIcon icon, const Colour& colour,
                      const Colour& background);

 private:
  const host::BaseBitmap* ColumnIcon(DragIcon icon, int size, const Colour& colour);

  std::array<std::unique_ptr<host::BaseBitmap>, 3> bitmaps_;
  int size_ = 0;
  Colour colour_;
};

}  // namespace kavel

// The lenses of the current model, with their throw ratios as bars on a common scale and, if the
// preferences ask for it, their luminosity loss. Main thread.
#pragma once

#include <optional>

#include "plugin/search/search_area.h"

namespace kavel {

class LensListArea final : public SearchArea {
 public:
  using SearchArea::SearchArea;

  // Nullopt is automatic. Applies at the next layout.
  void SetPreferredWidth(std::optional<int> width) { preferred_width_ = width; }

  host::Size GetMinSize() override;

 private:
  struct LensColumns {
    int bar_x = 0;
    int bar_width = 0;
    int range_right = 0;
    int loss_x = 0;
    int loss_width = 0;  // 0 without that column
  };

  int Pitch() const { return LineHeight() + 13; }
  LensColumns LayoutLensColumns();

  void Draw() override;
  void DrawLensRow(const LensListEntry& lens, bool odd, const host::Rect& place,
                   const LensColumns& columns);
  void DrawLossCell(const LensListEntry& lens, const host::Rect& cell);
  void DrawLensHeader(const LensColumns& columns);

  std::optional<int> preferred_width_;
};

}  // namespace kavel

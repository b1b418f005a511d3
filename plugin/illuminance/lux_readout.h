// Shows a lux reading in a view: a cross at the point and a panel of text beside it. Main thread.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "engine/luma/lux_reading.h"
#include "engine/luma/screen_layout.h"
#include "engine/math/vector3d.h"
#include "host/viewport/view.h"

namespace kavel {

// Fills a dark panel, on which text can be read over any picture.
void FillPanel(host::BaseDraw& view, const ScreenBox& panel);

class LuxReadout {
 public:
  // Formats and measures the text, unless it already shows the same.
  void Show(const LuxReading& reading, const ReadoutFields& fields);

  // Draws nothing if the point is behind the view's camera. The panel keeps clear of the object
  // `anchor`, which may be null.
  void Draw(host::BaseDraw& view, const host::Vector& point, const host::BaseObject* anchor) const;

 private:
  void DrawPanel(host::BaseDraw& view, const host::Vector& point,
                 const host::BaseObject* anchor) const;

  std::optional<std::pair<LuxReading, ReadoutFields>> shown_;
  std::vector<host::String> lines_;
  Point2 panel_size_;
};

}  // namespace kavel

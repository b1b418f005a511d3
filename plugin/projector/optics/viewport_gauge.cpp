/*
 * Lays out the throw-ratio gauge and decides when it may edit a projector. The layout asks the
 * preferences for its style on each call, while both edit checks take the calculation mode from
 * the projector's own data.
 */
#include "plugin/projector/optics/viewport_gauge.h"

#include "engine/optics/gauge.h"
#include "host/pictures/text.h"
#include "plugin/base/preferences.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {

TrGaugeCache LayoutTrGauge(const std::vector<LensThrowWindow>& windows, const GaugeView& view) {
  GaugeStyle style{.horizontal = PrefsGaugeHorizontal(),
                   .thickness = PrefsGaugeThickness(),
                   .length = PrefsGaugeLength(),
                   .text_height = host::kTextHeight,
                   .text_width = [](std::string_view text) { return host::TextWidth(text); }};
  // With no position in the preferences, the style keeps the default that GaugeStyle gives it.
  if (const auto position = PrefsGaugePosition()) {
    style.position = Point2{position->first, position->second};
  }
  return LayoutTrGauge(windows, view, style);
}

bool ViewportTrEditable(const host::BaseContainer& data) {
  return TrEditable(CalcModeIndexOf(data), kViewportGauge);
}

bool GaugeTrChangeApplies(const host::BaseContainer& data, double throw_ratio) {
  return ThrowRatioDiffers(CalcModeIndexOf(data), throw_ratio, Get(data, PROJECTOR_THROW_RATIO));
}

}  // namespace kavel

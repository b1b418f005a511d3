/*
 * Prepares the data of a throw-ratio scale, namely its bands with their colours, and its caption.
 * The indices returned run parallel to the bands, so a band can be traced back to its window.
 */
#include "engine/display/tr_scale.h"

#include "engine/base/text.h"
#include "engine/catalogue/labels.h"
#include "engine/display/colours.h"

namespace kavel {

std::vector<std::int32_t> FillTrScaleWindows(const std::vector<LensThrowWindow>& windows,
                                             GaugeRequest request, TrScaleData& scale) {
  // The loop below writes to the fixed array of bands without a check of its own, so it relies on
  // this limit.
  if (request.max_entries < 1 || request.max_entries > TrScaleData::kMaxBands) {
    request.max_entries = TrScaleData::kMaxBands;
  }
  const GaugeWindowSet shown = CollectGaugeWindows(windows, request);
  scale.tr = shown.tr;
  scale.axis_min = shown.axis_min;
  scale.axis_max = shown.axis_max;
  scale.count = 0;
  std::vector<std::int32_t> indices;
  for (const GaugeWindowEntry& entry : shown.entries) {
    scale.bands[indices.size()] = {entry.tr_min, entry.tr_max,
                                   ThrowRangeColour(entry.tr_min, entry.tr_max), entry.active};
    indices.push_back(entry.window_index);
    ++scale.count;
  }
  return indices;
}

std::string TrScaleLensName(const LensRow& lens) {
  std::string name = LabelOr(lens.Ref, lens.Model3DName, lens.Label);
  // Becomes the cut position. It moves back while the first byte cut off continues a character, so
  // that none is split.
  std::size_t length = TrScaleData::kMaxLensNameBytes;
  if (name.size() <= length) return name;
  while (length > 0 && ContinuesCharacter(name[length])) --length;
  name.resize(length);
  return name;
}

Rgb ThrowRangeColour(double tr_min, double tr_max) {
  return ThrowRatioSpectralColor(LensWindowMidTr(tr_min, tr_max));
}

}  // namespace kavel

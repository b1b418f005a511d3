/*
 * Turns the parameters of the luma map's video post into a LumaMapSettings whose numbers are
 * limited to usable ranges. The colour gradient is prepared for the document and sampled into a
 * table, so that later colouring needs no host gradient. The same sampling serves the default
 * gradient, which is built from the engine's colour stops. A step that cannot get its data returns
 * an empty result, and the settings are then empty as a whole.
 */
#include "plugin/illuminance/luma_settings.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

#include "engine/display/colours.h"
#include "engine/math/unit_range.h"
#include "host/pictures/gradient.h"
#include "plugin/base/host_colours.h"
#include "plugin/base/luma_map_switch.h"
#include "plugin/illuminance/parameters.h"

namespace kavel {
namespace {

constexpr int kTableSize = 256;
constexpr std::int32_t kKnotInterpolation = 2;

void FillDefaultLumaGradient(host::Gradient& gradient) {
  // Knots already in the gradient would otherwise mix with the default stops.
  gradient.knots.clear();
  for (const ColourStop& stop : LumaColourStops()) {
    gradient.knots.push_back({.colour = ToHostColour(stop.colour),
                              .position = stop.t,
                              .interpolation = kKnotInterpolation});
  }
}

std::vector<Rgb> ColourTableOf(const host::Gradient& gradient) {
  std::vector<Rgb> table(kTableSize);
  // Dividing by 255 puts the first entry at 0 and the last at exactly 1; entry 51 lies at 0.2.
  for (int i = 0; i < kTableSize; ++i) table[i] = ToRgb(gradient.ColourAt(i / (kTableSize - 1.0)));
  return table;
}

}  // namespace

std::optional<LumaMapSettings> ReadLumaMapSettings(const host::BaseVideoPost* post,
                                                   const host::BaseDocument* document) {
  // A disabled post counts as none, which makes LumaMapOverlay free its map.
  if (post == nullptr || document == nullptr || post->GetBit(host::BIT_VPDISABLED)) return {};
  const host::BaseContainer* data = post->GetDataInstance();
  if (data == nullptr) return {};
  std::optional<std::vector<Rgb>> table =
      SampleLumaGradient(data->GetData(LUMA_GRADIENT), document);
  if (!table) return {};
  // For a NaN std::fmax returns its other operand, so a lux value that is NaN becomes 0, just as
  // -5 does, and such a cell size becomes the smallest one allowed.
  return LumaMapSettings{
      .opacity = ClampToUnit(Get(*data, LUMA_OPACITY)),
      .show_unlit = Get(*data, LUMA_SHOW_UNLIT),
      .show_legend = Get(*data, LUMA_SHOW_LEGEND),
      .auto_range = Get(*data, LUMA_AUTO_RANGE),
      .min_lux = std::fmax(Get(*data, LUMA_MIN_LUX), 0.0),
      .max_lux = std::fmax(Get(*data, LUMA_MAX_LUX), 0.0),
      .cell_size = std::fmax(Get(*data, LUMA_CELL_SIZE), kSmallestLumaCell),
      .edge_refinement = std::clamp(Get(*data, LUMA_EDGE_REFINEMENT), 0, kMostEdgeRefinement),
      .shadows = Get(*data, LUMA_SHADOWS),
      .colour_table = std::move(*table),
      .data_dirty = post->GetDirty(host::DIRTYFLAGS_DATA)};
}

std::optional<LumaMapSettings> ReadDocumentLumaMapSettings(const host::BaseDocument* document) {
  return ReadLumaMapSettings(FindLumaMapVideoPost(document), document);
}

host::GeData MakeDefaultLumaGradient() {
  const std::unique_ptr<host::Gradient> gradient = host::Gradient::Alloc();
  if (gradient == nullptr) return {};
  FillDefaultLumaGradient(*gradient);
  return gradient->ToData();
}

std::optional<std::vector<Rgb>> SampleLumaGradient(const host::GeData& gradient,
                                                   const host::BaseDocument* document) {
  const auto prepared = PrepareGradient(gradient, document);
  if (prepared == nullptr) return {};
  return ColourTableOf(*prepared);
}

std::optional<GradientSample> LumaDefaultGradient(double t) {
  // The same t is looked up in the gradient itself and in its 256-entry table, so a caller can
  // compare the two.
  const auto gradient = PrepareGradient(MakeDefaultLumaGradient(), host::GetActiveDocument());
  if (gradient == nullptr) return {};
  return GradientSample{.rgb = ToRgb(gradient->ColourAt(t)),
                        .rgb_lut = SampleColourStops(ColourTableOf(*gradient), t)};
}

}  // namespace kavel

// Values derived from a projector's lens throw windows: the usable throw-ratio range, the number of
// lenses that cover a ratio, and a lens's light loss. Pure functions; thread-safe.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/optics/lens_windows.h"

namespace kavel {

// Returns the range from the lowest to the highest bound of all windows, or nullopt if either is
// missing.
std::optional<RatioSpan> ThrowRatioEnvelope(const std::vector<LensThrowWindow>& windows);

// How a projector uses its lenses.
struct LensUse {
  std::int32_t active_lens_id = 0;
  bool lens_locked = false;
  bool use_formula_range = false;  // for a locked lens, instead of its commercial range
  bool is_custom = false;          // not a catalogue projector
  double custom_tr_min = 0;
  double custom_tr_max = 0;
};

struct ThrowRatioRange {
  double tr_min = 1;
  double tr_max = 1;
  bool trusted = false;  // comes from real data
};

// Returns the range of all lenses, of the locked lens, or the custom range; [1, 1] if it is
// unknown. Never below 0.01.
ThrowRatioRange ResolveThrowRatioRange(const std::vector<LensThrowWindow>& windows,
                                       const LensUse& use);

// Returns -1 for an empty list.
std::int32_t CountLensesCovering(const std::vector<LensThrowWindow>& windows, double tr);

enum OpticsStatus : std::int32_t { kFeasible = 0, kOutOfRange = 1, kUnknown = 2 };

// `cover_count` is the result of CountLensesCovering.
OpticsStatus StatusFromCoverCount(std::int32_t cover_count, bool is_custom, bool has_projector);

// A lens's light loss at the two ends of its commercial range, in percent. Negative means unknown.
struct LensLossFigures {
  double loss_w = -1;
  double loss_t = -1;
  double commercial_min = 0;
  double commercial_max = 0;
};

struct LensLightLoss {
  bool unknown = false;  // a loss value is missing
  double percent = 0;
};

LensLightLoss LensLightLossPercent(const LensLossFigures& figures, double tr);

// Returns the flux that remains after the lens.
double LumensAfterLoss(double lumens, double loss_percent);

}  // namespace kavel

// What follows from a projector's lens throw windows: the range of throw ratios in use, how many
// lenses cover a ratio, the lens to take for it, and the light that a lens swallows. Pure
// functions; safe on any thread.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/optics/lens_windows.h"

namespace kavel {

// From the lowest to the highest bound that any window gives; nothing without both.
std::optional<RatioSpan> ThrowRatioEnvelope(const std::vector<LensThrowWindow>& windows);

// How a projector uses its lenses.
struct LensUse {
  std::int32_t active_lens_id = 0;
  bool lens_locked = false;
  bool use_formula_range = false;  // of a locked lens, in place of its commercial range
  bool is_custom = false;          // no projector of the catalogue
  double custom_tr_min = 0;
  double custom_tr_max = 0;
};

struct ThrowRatioRange {
  double tr_min = 1;
  double tr_max = 1;
  bool trusted = false;  // comes from real data
};

// The range that the projector works with: of all lenses, of the locked one, or the custom range;
// 1 to 1 where none of them is known. Never under 0.01.
ThrowRatioRange ResolveThrowRatioRange(const std::vector<LensThrowWindow>& windows,
                                       const LensUse& use);

// -1 for an empty list.
std::int32_t CountLensesCovering(const std::vector<LensThrowWindow>& windows, double tr);

struct LensChoice {
  std::int32_t lens_id = 0;
  std::int32_t match_count = 0;  // lenses that cover the ratio
  bool switched = false;
  bool from_gap_fallback = false;  // no lens covers the ratio; the nearest was taken
};

// The lens for a throw ratio; `windows` has the preferred ones first. The current lens stays while
// it covers the ratio, and also when no lens does and it is one of the projector's.
LensChoice ChooseLensForThrowRatio(const std::vector<LensThrowWindow>& windows,
                                   std::int32_t current_lens_id, double tr);

enum OpticsStatus : std::int32_t { kFeasible = 0, kOutOfRange = 1, kUnknown = 2 };

// `cover_count` as CountLensesCovering answers it.
OpticsStatus StatusFromCoverCount(std::int32_t cover_count, bool is_custom, bool has_projector);

// The light that a lens swallows at the two ends of its commercial range, in percent; a negative
// loss is unknown.
struct LensLossFigures {
  double loss_w = -1;
  double loss_t = -1;
  double commercial_min = 0;
  double commercial_max = 0;
};

struct LensLightLoss {
  bool unknown = false;  // a figure is missing
  double percent = 0;
};

LensLightLoss LensLightLossPercent(const LensLossFigures& figures, double tr);

// What is left of a projector's light behind a lens.
double LumensAfterLoss(double lumens, double loss_percent);

}  // namespace kavel

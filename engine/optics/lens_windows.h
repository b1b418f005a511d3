// Lens throw windows: the interval of throw ratios that each lens gives a projector at a width or
// a distance, and which ratios it covers. Metres. Pure functions; safe on any thread.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/ratio_span.h"

namespace kavel {

// Which value the user fixed; the others follow from it.
enum CalcModeIndex : std::int32_t {
  kModeWidth = 0,
  kModeDistance = 1,
  kModePixel = 2,
  kModeLux = 3
};

// A throw ratio counts as given above this.
inline constexpr double kSmallestRatio = 0.001;

// Throw ratios within this part of a fixed lens's ratio count as covered.
inline constexpr double kCoverTolerance = 0.02;

// A bound of 0 or less is not given.
struct LensThrowWindow {
  std::int32_t lens_id = 0;
  double tr_min = 0;
  double tr_max = 0;
  std::int32_t fit = 0;  // rank of the lens; smaller is preferred
  bool is_default = false;
  double commercial_min = 0;  // as stored, neither ordered nor clamped
  double commercial_max = 0;
  double formula_min = 0;  // 0 where no formula gave a positive value
  double formula_max = 0;
  bool has_formulas = false;
};

// What the user gave: the pixel matrix, and the image width or the throw distance.
struct ThrowSituation {
  CalcModeIndex mode = kModeWidth;
  std::int32_t matrix_h = 1920;
  std::int32_t matrix_v = 1080;
  double sw_m = 0;
  double l_m = 0;
};

LensThrowWindow EvaluateLensThrowWindow(const RelationRow& relation,
                                        const ThrowSituation& situation);

// The windows of one projector, preferred lenses first.
std::vector<LensThrowWindow> CollectLensThrowWindows(const std::vector<RelationRow>& relations,
                                                     std::int32_t id_projector,
                                                     const ThrowSituation& situation);
std::vector<LensThrowWindow> CollectProjectorLensWindows(const ProjectorDatabase& database,
                                                         std::int32_t id_projector,
                                                         const ThrowSituation& situation);

// The first window of that lens, or null.
const LensThrowWindow* FindLensWindow(const std::vector<LensThrowWindow>& windows,
                                      std::int32_t lens_id);

// A zoom lens covers its interval; a lens with a single ratio, or a single known bound, also what
// lies within `tolerance` of it.
bool LensWindowCovers(const LensThrowWindow& window, double tr, double tolerance = kCoverTolerance);

// The bounds of a window, one that is not given taken from the other; nothing without either.
std::optional<RatioSpan> WindowPositiveRange(const LensThrowWindow& window);

// Whether the window holds a single ratio: a fixed lens.
bool IsPointWindow(const LensThrowWindow& window);

// The middle of a window on a logarithmic scale. A bound of 0 or less leaves the other.
double LensWindowMidTr(double low, double high);

}  // namespace kavel

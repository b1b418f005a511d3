// Lens throw windows: the interval of throw ratios that each lens gives a projector at a width or a
// distance, and which ratios it covers. Lengths are in metres. Pure functions; thread-safe.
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

// Throw ratios up to this value are treated as unset.
inline constexpr double kSmallestRatio = 0.001;

// Relative tolerance within which a fixed lens covers a throw ratio.
inline constexpr double kCoverTolerance = 0.02;

// A bound of 0 or less is unknown.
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

// The formula inputs: the pixel matrix, and the image width or the throw distance.
struct ThrowSituation {
  CalcModeIndex mode = kModeWidth;
  std::int32_t matrix_h = 1920;
  std::int32_t matrix_v = 1080;
  double sw_m = 0;
  double l_m = 0;
};

LensThrowWindow EvaluateLensThrowWindow(const RelationRow& relation,
                                        const ThrowSituation& situation);

// Return the windows of one projector, preferred lenses first.
std::vector<LensThrowWindow> CollectLensThrowWindows(const std::vector<RelationRow>& relations,
                                                     std::int32_t id_projector,
                                                     const ThrowSituation& situation);
std::vector<LensThrowWindow> CollectProjectorLensWindows(const ProjectorDatabase& database,
                                                         std::int32_t id_projector,
                                                         const ThrowSituation& situation);

// Returns the first window of that lens, or null.
const LensThrowWindow* FindLensWindow(const std::vector<LensThrowWindow>& windows,
                                      std::int32_t lens_id);

// A zoom lens covers its interval. A lens with a single ratio or a single known bound also covers
// ratios within `tolerance` of it.
bool LensWindowCovers(const LensThrowWindow& window, double tr, double tolerance = kCoverTolerance);

// Returns the window's bounds, using one for both if the other is unknown; nullopt if both are.
std::optional<RatioSpan> WindowPositiveRange(const LensThrowWindow& window);

// Returns true if the window is a single ratio, as for a fixed lens.
bool IsPointWindow(const LensThrowWindow& window);

// Returns the geometric mean of the bounds. If one is 0 or less, returns the other.
double LensWindowMidTr(double low, double high);

}  // namespace kavel

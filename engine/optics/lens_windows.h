// Lens throw windows: the interval of throw ratios that each lens gives a projector at a width or
// a distance, and what follows from them: the range in use, the lenses that cover a ratio, the
// lens to take, the light it swallows. Metres. Pure functions; safe on any thread.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/catalogue/projector_database.h"

namespace kavel {

// Which value the user fixed; the others follow from it.
enum CalcModeIndex : std::int32_t { kModeWidth = 0, kModeDistance = 1, kModePixel = 2, kModeLux = 3 };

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

struct ThrowRatioRange {
  double tr_min = 1;
  double tr_max = 1;
  bool trusted = false;  // comes from real data
};

struct LensChoice {
  std::int32_t lens_id = 0;
  std::int32_t match_count = 0;
  bool switched = false;
  bool from_gap_fallback = false;  // no lens covers the ratio; the nearest was taken
};

struct LensLightLoss {
  bool unknown = false;
  double percent = 0;
};

// What the user gave: the pixel matrix, and the image width or the throw distance.
struct ThrowSituation {
  std::int32_t mode = kModeWidth;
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

}  // namespace kavel

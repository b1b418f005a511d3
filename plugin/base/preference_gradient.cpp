/*
 * Keeps an opacity curve as plain numbers in the preferences container and turns it back into a
 * host gradient that can be sampled. Stored knots pass from ReadGradientKnots through MakeGradient
 * to Sample, and the default knots stand in when fewer than two can be read. Writes go through
 * EditPreferences, and a counter tells users of the curve that their samples are out of date.
 */
#include "plugin/base/preference_gradient.h"

#include <algorithm>
#include <atomic>

#include "host/scene/document.h"
#include "plugin/base/preference_store.h"

namespace kavel {
namespace {

// Applied on writing, on reading and in SampleKnotGradient. With four numbers to a knot, the knots
// take up at most 64 ids from PREFS_FIRST_KNOT on.
constexpr std::size_t kMostKnots = 16;

std::atomic<std::int32_t> revision = 0;

std::unique_ptr<host::Gradient> MakeGradient(std::span<const OpacityKnot> knots) {
  std::unique_ptr<host::Gradient> gradient = host::Gradient::Alloc();
  if (gradient == nullptr) return nullptr;
  gradient->mode = host::GradientMode::kAlpha;
  for (const OpacityKnot& knot : knots) {
    gradient->knots.push_back({.brightness = knot.value,
                               .position = knot.position,
                               .bias = knot.bias,
                               .interpolation = knot.interpolation});
  }
  return gradient;
}

std::optional<std::vector<double>> Sample(std::unique_ptr<host::Gradient> gradient,
                                          const host::BaseDocument* document,
                                          std::span<const double> positions) {
  if (gradient == nullptr || !gradient->InitRender(document)) return {};
  std::vector<double> values;
  for (const double position : positions) {
    values.push_back(std::clamp(gradient->ColourAt(position).x, 0.0, 1.0));
  }
  return values;
}

}  // namespace

std::vector<OpacityKnot> DefaultGradientKnots() {
  return {{0, 0.27, 0.2476, 3}, {0.66, 0, 0.5, 3}};
}

bool HasGradientKnots(const host::BaseContainer& data) {
  return data.Has(PREFS_KNOT_COUNT);
}

void WriteGradientKnots(std::span<const OpacityKnot> knots, host::BaseContainer& data) {
  knots = knots.first(std::min(knots.size(), kMostKnots));
  // Knots of an earlier, longer curve stay behind in the container; this count keeps them from
  // being read.
  data.SetData(PREFS_KNOT_COUNT, static_cast<double>(knots.size()));
  std::int32_t id = PREFS_FIRST_KNOT;
  for (const OpacityKnot& knot : knots) {
    for (const double value : {knot.position, knot.value, knot.bias, double(knot.interpolation)}) {
      data.SetData(id++, value);
    }
  }
}

std::optional<std::vector<OpacityKnot>> ReadGradientKnots(const host::BaseContainer& data) {
  // The 0.5 makes the cast below round to the nearest count: 2 becomes 2.5 and then 2. The negated
  // test also turns away NaN, and the minimum is taken before the cast so that a huge number
  // cannot overflow it: 1000 gives 16.
  const double stored = data.GetFloat(PREFS_KNOT_COUNT) + 0.5;
  if (!(stored >= 2)) return {};
  const int count = static_cast<int>(std::min(stored, double(kMostKnots)));
  std::vector<OpacityKnot> knots;
  for (std::int32_t id = PREFS_FIRST_KNOT; id < PREFS_FIRST_KNOT + 4 * count; id += 4) {
    knots.push_back({data.GetFloat(id), data.GetFloat(id + 1, 1), data.GetFloat(id + 2, 0.5),
                     host::GeData(data.GetFloat(id + 3) + 0.5).GetInt32()});
  }
  return knots;
}

std::unique_ptr<host::Gradient> LoadPrefsGradient() {
  return MakeGradient(ReadGradientKnots(PrefsCopy()).value_or(DefaultGradientKnots()));
}

void StorePrefsGradient(const host::Gradient& gradient) {
  std::vector<OpacityKnot> knots;
  for (const host::GradientKnot& knot : gradient.knots) {
    knots.push_back({knot.position, knot.brightness, knot.bias, knot.interpolation});
  }
  // The counter moves only after the knots are written, so whoever sees the new number also finds
  // the new curve.
  if (EditPreferences([&knots](host::BaseContainer& data) { WriteGradientKnots(knots, data); })) {
    ++revision;
  }
}

std::int32_t PrefsGradientRevision() {
  return revision;
}

std::optional<std::vector<double>> SamplePrefsGradient(const host::BaseDocument* document,
                                                       int count) {
  if (count < 2) return {};
  std::vector<double> positions;
  // A count of 5 gives 0, 0.25, 0.5, 0.75 and 1. A count of 1 would divide by zero.
  for (int i = 0; i < count; ++i) positions.push_back(double(i) / (count - 1));
  return Sample(LoadPrefsGradient(), document, positions);
}

std::optional<std::vector<double>> SampleKnotGradient(std::span<const OpacityKnot> knots,
                                                      std::span<const double> positions) {
  if (knots.size() < 2) return {};
  return Sample(MakeGradient(knots.first(std::min(knots.size(), kMostKnots))),
                host::GetActiveDocument(), positions);
}

}  // namespace kavel

// The opacity profile that the user edits as a gradient: its knots in the preferences, and samples
// of its curve. Any thread.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "host/pictures/gradient.h"
#include "host/values/container.h"

namespace kavel {

struct OpacityKnot {
  double position = 0;
  double value = 1;
  double bias = 0.5;
  std::int32_t interpolation = 0;

  friend bool operator==(const OpacityKnot&, const OpacityKnot&) = default;
};

std::vector<OpacityKnot> DefaultGradientKnots();

// As they stand in a container; at most 16 are kept. Fewer than two are no gradient.
bool HasGradientKnots(const host::BaseContainer& data);
void WriteGradientKnots(std::span<const OpacityKnot> knots, host::BaseContainer& data);
std::optional<std::vector<OpacityKnot>> ReadGradientKnots(const host::BaseContainer& data);

// The stored profile, or the default one, as the host edits it. Null when the host makes none.
std::unique_ptr<host::Gradient> LoadPrefsGradient();
void StorePrefsGradient(const host::Gradient& gradient);
// Counts the changes in this run.
std::int32_t PrefsGradientRevision();

// `count` values from 0 to 1 along the stored profile, both of its ends included. Nothing for
// fewer than two, or when the host cannot prepare the gradient.
std::optional<std::vector<double>> SamplePrefsGradient(const host::BaseDocument* document,
                                                       int count);
// The same for any knots and positions, in the active document.
std::optional<std::vector<double>> SampleKnotGradient(std::span<const OpacityKnot> knots,
                                                      std::span<const double> positions);

}  // namespace kavel

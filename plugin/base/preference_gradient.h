// The beam's opacity profile, which the user edits as a gradient: storing its knots in the
// preferences, and sampling its curve. Any thread.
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

// Knots in a container. At most 16 are stored; reading fewer than two returns nullopt.
bool HasGradientKnots(const host::BaseContainer& data);
void WriteGradientKnots(std::span<const OpacityKnot> knots, host::BaseContainer& data);
std::optional<std::vector<OpacityKnot>> ReadGradientKnots(const host::BaseContainer& data);

// Returns the stored or default profile as a host gradient, or null if allocation fails.
std::unique_ptr<host::Gradient> LoadPrefsGradient();
void StorePrefsGradient(const host::Gradient& gradient);
// Incremented whenever the gradient is stored; starts at 0 in every run.
std::int32_t PrefsGradientRevision();

// Samples the stored profile at `count` evenly spaced positions, including both ends, clamped to
// [0, 1]. Returns nullopt if `count` is below 2 or the host cannot prepare the gradient.
std::optional<std::vector<double>> SamplePrefsGradient(const host::BaseDocument* document,
                                                       int count);
// The same for any knots and positions, in the active document.
std::optional<std::vector<double>> SampleKnotGradient(std::span<const OpacityKnot> knots,
                                                      std::span<const double> positions);

}  // namespace kavel

// The container that holds the user's settings, and the defaults and ranges of the numeric ones.
// The host saves it with its own preferences. Any thread: one lock guards every access.
#pragma once

#include <cstdint>
#include <functional>
#include <span>

#include "host/values/container.h"
#include "plugin/base/preference_ids.h"

namespace kavel {

// The id of the preferences page and of its container.
inline constexpr std::int32_t kPreferencesId = 1070099;

enum class PrefsKind { kReal, kInteger, kFlag };

struct PrefsDefaultRow {
  std::int32_t id = 0;
  double default_value = 0;
  double minimum = 0;
  double maximum = 0;
  PrefsKind kind = PrefsKind::kReal;

  // NaN gives the default.
  double Clamp(double value) const;
};

// The numeric settings.
std::span<const PrefsDefaultRow> PrefsDefaultRows();
// Returns null for a setting that is not numeric.
const PrefsDefaultRow* FindPrefsDefaultRow(std::int32_t id);

// Returns the stored number clamped to its range, or its default. `id` must have a row.
double PrefsNumber(std::int32_t id);
// Returns the stored value of any setting, or nil if it has none.
host::GeData PrefsData(std::int32_t id);
// A copy of the whole container.
host::BaseContainer PrefsCopy();

// Fills in missing defaults, then calls `change` on the container. Returns false if the host
// refuses to store one. `change` runs under the lock, so it must not call any preference function.
bool EditPreferences(const std::function<void(host::BaseContainer&)>& change);
// Stores every default that is missing.
bool EnsurePrefsDefaults();

}  // namespace kavel

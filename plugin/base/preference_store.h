// The container that keeps the user's settings, and the settings that are plain numbers. The host
// saves it with its own preferences. Any thread: one lock guards every access.
#pragma once

#include <cstdint>
#include <functional>

#include "host/values/container.h"
#include "plugin/base/preference_ids.h"

namespace kavel {

// The preferences page and the container behind it.
inline constexpr std::int32_t kPreferencesId = 1070099;

enum class PrefsKind { kReal, kInteger, kFlag };

struct PrefsDefaultRow {
  std::int32_t id = 0;
  double default_value = 0;
  double minimum = 0;
  double maximum = 0;
  PrefsKind kind = PrefsKind::kReal;

  // Not a number counts as not set.
  double Clamp(double value) const;
};

// Null for a setting that is no plain number.
const PrefsDefaultRow* FindPrefsDefaultRow(std::int32_t id);

// The stored number within its limits, or its default. `id` must have a row.
double PrefsNumber(std::int32_t id);
// The stored value of any setting; nothing when it has none.
host::GeData PrefsData(std::int32_t id);
// Everything that is stored.
host::BaseContainer PrefsCopy();

// Changes the container, completed with every default that it lacks. False when the host keeps no
// container. `change` must not call anything here.
bool EditPreferences(const std::function<void(host::BaseContainer&)>& change);
// Stores every default that is missing.
bool EnsurePrefsDefaults();

}  // namespace kavel

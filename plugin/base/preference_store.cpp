/*
 * Guards the host's settings container with one lock and fills it with defaults from a table of
 * ids and ranges. Readers take a copy of a value or of the whole container under the lock, and
 * they get an empty one if the container does not exist yet. Only EditPreferences creates and
 * completes it, before it hands it to the caller's change.
 */
#include "plugin/base/preference_store.h"

#include <algorithm>
#include <cmath>
#include <mutex>

#include "host/system/system.h"
#include "plugin/base/preference_gradient.h"

namespace kavel {
namespace {

using enum PrefsKind;

constexpr PrefsDefaultRow kRows[] = {
    {PREFS_BODY_GLOW, 0.3, 0, 1, kReal},
    {PREFS_PART_GLOW, 0.1, 0, 1, kReal},
    {PREFS_ICON_SIZE, 28, 12, 64, kInteger},
    {PREFS_TEXT_SIZE, 22, 10, 48, kInteger},
    {PREFS_PANEL_OPACITY, 0.2, 0, 1, kReal},
    {PREFS_GAUGE_HORIZONTAL, 0, 0, 1, kInteger},
    {PREFS_GAUGE_THICKNESS, 4, 2, 24, kInteger},
    {PREFS_GAUGE_LENGTH, 0.9, 0.1, 1, kReal},
    {PREFS_BEAM_FADE, 1, 0, 1, kFlag},
    {PREFS_CAMERA_MAPPING, 1, 0, 1, kFlag},
    {PREFS_LIGHT_KEEPER_COUNT, 3, 0, 100, kInteger},
    {PREFS_HUD_X, 0, 0, 1, kReal},
    {PREFS_HUD_Y, 1, 0, 1, kReal},
    {PREFS_HUD_SCALE, 1, 0.25, 4, kReal},
    {PREFS_LEGEND_X, 0, 0, 1, kReal},
    {PREFS_LEGEND_Y, 1, 0, 1, kReal},
    {PREFS_LEGEND_SCALE, 1, 0.25, 4, kReal},
    {PREFS_CHECK_FOR_UPDATES, 1, 0, 1, kFlag},
    {PREFS_LENS_LOSS, 0, 0, 1, kFlag},
    {PREFS_SLIDE_IMAGE_WIDTH, 0.12, 0.01, 1, kReal},
    {PREFS_SLIDE_TITLE_SIZE, 0.7, 0.05, 1, kReal},
    {PREFS_GAUGE_X, -1, -1, 1, kReal},
    {PREFS_GAUGE_Y, -1, -1, 1, kReal},
};

// Not recursive: a change run by EditPreferences already holds it, so calling PrefsData,
// PrefsNumber or PrefsCopy there would lock it twice. The row lookups do not take it and may be
// used.
std::mutex mutex;

// Returns the container with missing defaults filled in, or null if the host refuses to store it.
host::BaseContainer* CompleteContainer() {
  // The caller must hold the mutex for as long as it uses the returned pointer.
  host::BaseContainer* data = host::GetWorldPluginData(kPreferencesId);
  if (data == nullptr) {
    host::SetWorldPluginData(kPreferencesId, host::BaseContainer());
    data = host::GetWorldPluginData(kPreferencesId);
    if (data == nullptr) return nullptr;
  }
  for (const PrefsDefaultRow& row : kRows) {
    if (!data->Has(row.id)) data->SetData(row.id, row.default_value);
  }
  // The count alone decides, so a stored curve is left as it is even if it has too few knots to be
  // read.
  if (!HasGradientKnots(*data)) WriteGradientKnots(DefaultGradientKnots(), *data);
  return data;
}

}  // namespace

double PrefsDefaultRow::Clamp(double value) const {
  // NaN is tested first because it compares false with both bounds, so std::clamp would return it
  // unchanged.
  return std::isnan(value) ? default_value : std::clamp(value, minimum, maximum);
}

std::span<const PrefsDefaultRow> PrefsDefaultRows() {
  return kRows;
}

const PrefsDefaultRow* FindPrefsDefaultRow(std::int32_t id) {
  const auto row =
      std::ranges::find_if(kRows, [id](const PrefsDefaultRow& r) { return r.id == id; });
  return row == std::end(kRows) ? nullptr : row;
}

host::GeData PrefsData(std::int32_t id) {
  std::lock_guard lock(mutex);
  const host::BaseContainer* data = host::GetWorldPluginData(kPreferencesId);
  return data == nullptr ? host::GeData() : data->GetData(id);
}

host::BaseContainer PrefsCopy() {
  std::lock_guard lock(mutex);
  const host::BaseContainer* data = host::GetWorldPluginData(kPreferencesId);
  return data == nullptr ? host::BaseContainer() : *data;
}

double PrefsNumber(std::int32_t id) {
  const PrefsDefaultRow& row = *FindPrefsDefaultRow(id);
  // Clamping on reading as well covers values that were not stored through Clamp: an icon size of
  // 100 reads as 64.
  return row.Clamp(PrefsData(id).GetFloat(row.default_value));
}

bool EditPreferences(const std::function<void(host::BaseContainer&)>& change) {
  std::lock_guard lock(mutex);
  host::BaseContainer* data = CompleteContainer();
  if (data == nullptr) return false;
  change(*data);
  return true;
}

bool EnsurePrefsDefaults() {
  return EditPreferences([](host::BaseContainer&) {});
}

}  // namespace kavel

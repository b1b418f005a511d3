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
    {1000, 0.3, 0, 1, kReal},     {1001, 0.1, 0, 1, kReal},     {1010, 28, 12, 64, kInteger},
    {1011, 22, 10, 48, kInteger}, {1012, 0.2, 0, 1, kReal},     {1020, 0, 0, 1, kInteger},
    {1021, 4, 2, 24, kInteger},   {1022, 0.9, 0.1, 1, kReal},   {1030, 1, 0, 1, kFlag},
    {1050, 1, 0, 1, kFlag},       {1051, 3, 0, 100, kInteger},  {1060, 0, 0, 1, kReal},
    {1061, 1, 0, 1, kReal},       {1062, 1, 0.25, 4, kReal},    {1070, 0, 0, 1, kReal},
    {1071, 1, 0, 1, kReal},       {1072, 1, 0.25, 4, kReal},    {1090, 1, 0, 1, kFlag},
    {1170, 0, 0, 1, kFlag},       {1182, 0.12, 0.01, 1, kReal}, {1183, 0.7, 0.05, 1, kReal},
    {1023, -1, -1, 1, kReal},     {1024, -1, -1, 1, kReal},
};

std::mutex mutex;

// Null when the host refuses to keep one.
host::BaseContainer* CompleteContainer() {
  host::BaseContainer* data = host::GetWorldPluginData(kPreferencesId);
  if (data == nullptr) {
    host::SetWorldPluginData(kPreferencesId, host::BaseContainer());
    data = host::GetWorldPluginData(kPreferencesId);
    if (data == nullptr) return nullptr;
  }
  for (const PrefsDefaultRow& row : kRows) {
    if (!data->Has(row.id)) data->SetData(row.id, row.default_value);
  }
  if (!HasGradientKnots(*data)) WriteGradientKnots(DefaultGradientKnots(), *data);
  return data;
}

}  // namespace

double PrefsDefaultRow::Clamp(double value) const {
  return std::isnan(value) ? default_value : std::clamp(value, minimum, maximum);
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

#include "plugin/base/preferences.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>

#include "plugin/base/host_values.h"
#include "plugin/base/preference_store.h"

namespace kavel {
namespace {

struct Setting {
  std::int32_t id;
  double value;
};

void Store(std::initializer_list<Setting> settings) {
  EditPreferences([settings](host::BaseContainer& data) {
    for (const auto& [id, value] : settings) {
      data.SetData(id, FindPrefsDefaultRow(id)->Clamp(value));
    }
  });
}

bool Flag(std::int32_t id) {
  return PrefsNumber(id) >= 0.5;
}

// Three settings in a row: x, y and scale.
OverlayPlacement ReadPlacement(std::int32_t first) {
  return {PrefsNumber(first), PrefsNumber(first + 1), PrefsNumber(first + 2)};
}

void StorePlacement(std::int32_t first, const OverlayPlacement& placement) {
  const auto rounded = [](double v) { return std::round(v * 1000) / 1000; };
  Store({{first, rounded(placement.x)},
         {first + 1, rounded(placement.y)},
         {first + 2, rounded(placement.scale)}});
}

double Fraction(double start, double end, double at) {
  return start >= end ? 0 : std::clamp((at - start) / (end - start), 0.0, 1.0);
}

}  // namespace

double PrefsValue1000() {
  return PrefsNumber(1000);
}
double PrefsValue1001() {
  return PrefsNumber(1001);
}
double PrefsValue1010() {
  return PrefsNumber(1010);
}
double PrefsValue1011() {
  return PrefsNumber(1011);
}
double PrefsValue1012() {
  return PrefsNumber(1012);
}
double PrefsValue1021() {
  return PrefsNumber(1021);
}
double PrefsValue1022() {
  return PrefsNumber(1022);
}
double PrefsValue1182() {
  return PrefsNumber(1182);
}
double PrefsValue1183() {
  return PrefsNumber(1183);
}
std::int32_t PrefsCount1051() {
  return static_cast<std::int32_t>(PrefsNumber(1051) + 0.5);
}

bool PrefsFlag1020() {
  return Flag(1020);
}
bool PrefsFlag1030() {
  return Flag(1030);
}
bool PrefsFlag1050() {
  return Flag(1050);
}
bool PrefsFlag1090() {
  return Flag(1090);
}
bool PrefsFlag1170() {
  return Flag(1170);
}

host::Filename PrefsFilename1180() {
  return PrefsData(1180).GetFilename();
}

NetworkPreferences PrefsNetwork() {
  return {ToStdString(PrefsData(1190).GetString()), PrefsData(1191).GetFilename().string()};
}

std::optional<std::pair<double, double>> PrefsPair1023() {
  const double first = PrefsNumber(1023);
  const double second = PrefsNumber(1024);
  if (first < 0 || second < 0) return {};
  return std::pair(first, second);
}

void SetPrefsPair1023(double first, double second) {
  if (first < 0) second = first = -1;
  Store({{1023, first}, {1024, second}});
}

void SetPrefs1021And1022(double fraction, double count) {
  Store({{1022, std::round(500 * fraction) / 500}, {1021, std::round(count)}});
}

OverlayPlacement PrefsOverlayPlacement1060() {
  return ReadPlacement(1060);
}
OverlayPlacement PrefsOverlayPlacement1070() {
  return ReadPlacement(1070);
}
void StoreOverlayPlacement1060(const OverlayPlacement& placement) {
  StorePlacement(1060, placement);
}
void StoreOverlayPlacement1070(const OverlayPlacement& placement) {
  StorePlacement(1070, placement);
}

double RangeFractionX(const ViewRange& range, double x) {
  return Fraction(range.x1, range.x2, x);
}
double RangeFractionY(const ViewRange& range, double y) {
  return Fraction(range.y1, range.y2, y);
}

bool StoreTypedPreference(std::int32_t id, double typed) {
  const PrefsDefaultRow* row = FindPrefsDefaultRow(id);
  if (row == nullptr) return false;
  if (row->kind == PrefsKind::kReal && typed > 1 && row->maximum <= 1) typed /= 100;
  if (id == 1020) {
    Store({{1020, typed}, {1023, -1}, {1024, -1}});
  } else {
    Store({{id, typed}});
  }
  return true;
}

void ResetDisplayPreferences() {
  EditPreferences([](host::BaseContainer& data) {
    for (const std::int32_t id : {1021, 1022, 1023, 1024, 1060, 1061, 1062, 1070, 1071, 1072}) {
      data.SetData(id, FindPrefsDefaultRow(id)->default_value);
    }
  });
}

}  // namespace kavel

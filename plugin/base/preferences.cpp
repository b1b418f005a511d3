/*
 * Gives each setting a typed getter over the numeric store and gathers the writes into a few
 * functions that round, convert and clamp. Numeric getters go through PrefsNumber, so they yield
 * values in range. Writes go through Store or straight to EditPreferences, which puts related
 * settings into one locked edit. No writer here refreshes the dialogs; that takes a separate call
 * to SignalPrefsChanged.
 */
#include "plugin/base/preferences.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>

#include "host/loop/events.h"
#include "plugin/base/host_values.h"
#include "plugin/base/lens_loss_override.h"
#include "plugin/base/preference_store.h"

namespace kavel {
namespace {

struct Setting {
  std::int32_t id;
  double value;
};

void Store(std::initializer_list<Setting> settings) {
  // The capture copies only the list's handle, not its array. That holds because EditPreferences
  // runs the change before it returns, while the caller's braces are still alive. Each id must
  // have a default row, since the lookup is not checked.
  EditPreferences([settings](host::BaseContainer& data) {
    for (const auto& [id, value] : settings) {
      data.SetData(id, FindPrefsDefaultRow(id)->Clamp(value));
    }
  });
}

bool Flag(std::int32_t id) {
  // Flags are stored as reals, so the middle of the range separates off from on.
  return PrefsNumber(id) >= 0.5;
}

// A placement is three consecutive ids: x, y and scale.
OverlayPlacement ReadPlacement(std::int32_t first) {
  return {PrefsNumber(first), PrefsNumber(first + 1), PrefsNumber(first + 2)};
}

void StorePlacement(std::int32_t first, const OverlayPlacement& placement) {
  // Three decimals: 0.12345 is stored as 0.123.
  const auto rounded = [](double v) { return std::round(v * 1000) / 1000; };
  Store({{first, rounded(placement.x)},
         {first + 1, rounded(placement.y)},
         {first + 2, rounded(placement.scale)}});
}

double Fraction(double start, double end, double at) {
  // The first test avoids dividing by zero. In a range from 100 to 300, 150 gives 0.25 and 350
  // gives 1.
  return start >= end ? 0 : std::clamp((at - start) / (end - start), 0.0, 1.0);
}

}  // namespace

double PrefsBodyGlow() {
  return PrefsNumber(PREFS_BODY_GLOW);
}
double PrefsPartGlow() {
  return PrefsNumber(PREFS_PART_GLOW);
}
double PrefsIconSize() {
  return PrefsNumber(PREFS_ICON_SIZE);
}
double PrefsTextSize() {
  return PrefsNumber(PREFS_TEXT_SIZE);
}
double PrefsPanelOpacity() {
  return PrefsNumber(PREFS_PANEL_OPACITY);
}
double PrefsGaugeThickness() {
  return PrefsNumber(PREFS_GAUGE_THICKNESS);
}
double PrefsGaugeLength() {
  return PrefsNumber(PREFS_GAUGE_LENGTH);
}
double PrefsSlideImageWidth() {
  return PrefsNumber(PREFS_SLIDE_IMAGE_WIDTH);
}
double PrefsSlideTitleSize() {
  return PrefsNumber(PREFS_SLIDE_TITLE_SIZE);
}
std::int32_t PrefsLightKeeperCount() {
  // Rounds to nearest, so 2.6 gives 3; the clamped range of 0 to 100 keeps the cast from
  // overflowing.
  return static_cast<std::int32_t>(PrefsNumber(PREFS_LIGHT_KEEPER_COUNT) + 0.5);
}

bool PrefsGaugeHorizontal() {
  return Flag(PREFS_GAUGE_HORIZONTAL);
}
bool PrefsBeamFade() {
  return Flag(PREFS_BEAM_FADE);
}
bool PrefsCameraMapping() {
  return Flag(PREFS_CAMERA_MAPPING);
}
bool PrefsCheckForUpdates() {
  return Flag(PREFS_CHECK_FOR_UPDATES);
}
bool PrefsLensLoss() {
  // A forced value wins even when it is false; the stored flag is read only when there is none.
  const std::optional<bool> forced = ScopedLensLossPref::Current();
  return forced ? *forced : Flag(PREFS_LENS_LOSS);
}

host::Filename PrefsSlideImage() {
  return PrefsData(PREFS_SLIDE_IMAGE).GetFilename();
}

NetworkPreferences PrefsNetwork() {
  return {ToStdString(PrefsData(PREFS_PROXY).GetString()),
          PrefsData(PREFS_CERTIFICATE_BUNDLE).GetFilename().string()};
}

std::optional<std::pair<double, double>> PrefsGaugePosition() {
  const double x = PrefsNumber(PREFS_GAUGE_X);
  const double y = PrefsNumber(PREFS_GAUGE_Y);
  // The default of -1 in both rows is what marks a position as unset.
  if (x < 0 || y < 0) return {};
  return std::pair(x, y);
}

void StoreGaugePosition(double x, double y) {
  // Both coordinates are unset together, so no old y is left to pair with a later x.
  if (x < 0) y = x = -1;
  Store({{PREFS_GAUGE_X, x}, {PREFS_GAUGE_Y, y}});
}

void StoreGaugeSize(double length, double thickness) {
  // The length moves in steps of 0.002, so 0.8567 becomes 0.856, and the thickness in whole
  // pixels. Store clamps after this rounding.
  Store({{PREFS_GAUGE_LENGTH, std::round(500 * length) / 500},
         {PREFS_GAUGE_THICKNESS, std::round(thickness)}});
}

OverlayPlacement PrefsHudPlacement() {
  return ReadPlacement(PREFS_HUD_X);
}
OverlayPlacement PrefsLegendPlacement() {
  return ReadPlacement(PREFS_LEGEND_X);
}
void StoreHudPlacement(const OverlayPlacement& placement) {
  StorePlacement(PREFS_HUD_X, placement);
}
void StoreLegendPlacement(const OverlayPlacement& placement) {
  StorePlacement(PREFS_LEGEND_X, placement);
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
  // Typing 35 for an opacity stores 0.35, and 150 becomes 1.5, which Store clamps to 1. Scales
  // reach up to 4, so a 2 stays 2. Flags and integers are left out: a 5 divided down to 0.05 would
  // read as off instead of on.
  if (row->kind == PrefsKind::kReal && typed > 1 && row->maximum <= 1) typed /= 100;
  if (id == PREFS_GAUGE_HORIZONTAL) {
    // A change of orientation also unsets the gauge's position, in the same edit.
    Store({{PREFS_GAUGE_HORIZONTAL, typed}, {PREFS_GAUGE_X, -1}, {PREFS_GAUGE_Y, -1}});
  } else {
    Store({{id, typed}});
  }
  return true;
}

void SignalPrefsChanged() {
  host::GeUpdateUI();
}

void ResetDisplayPreferences() {
  EditPreferences([](host::BaseContainer& data) {
    // Only placement and size are reset; the gauge keeps its orientation. Writing -1 to its
    // coordinates unsets its position.
    for (const std::int32_t id :
         {PREFS_GAUGE_THICKNESS, PREFS_GAUGE_LENGTH, PREFS_GAUGE_X, PREFS_GAUGE_Y, PREFS_HUD_X,
          PREFS_HUD_Y, PREFS_HUD_SCALE, PREFS_LEGEND_X, PREFS_LEGEND_Y, PREFS_LEGEND_SCALE}) {
      data.SetData(id, FindPrefsDefaultRow(id)->default_value);
    }
  });
}

}  // namespace kavel

// Typed access to the user's settings. Getters clamp to the setting's range and return its default
// if nothing is stored. Any thread.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>

#include "host/values/container.h"

namespace kavel {

double PrefsBodyGlow();         // self-illumination of projector bodies, 0 to 1
double PrefsPartGlow();         // self-illumination of the other parts, 0 to 1
double PrefsIconSize();         // size of the icons in the viewport, in pixels
double PrefsTextSize();         // largest size of the tool bar icons, in pixels
double PrefsPanelOpacity();     // opacity of the panels in the viewport
double PrefsGaugeThickness();   // thickness of the throw-ratio gauge's bars, in pixels
double PrefsGaugeLength();      // length of the gauge, as a fraction of the view
double PrefsSlideImageWidth();  // width of the image on a slide, as a fraction of the slide
double PrefsSlideTitleSize();   // size of a slide's title

bool PrefsGaugeHorizontal();  // whether the throw-ratio gauge is horizontal
bool PrefsBeamFade();         // whether beams fade with distance
bool PrefsCameraMapping();    // whether pictures are camera-mapped instead of cast by lights
bool PrefsCheckForUpdates();  // whether to look for a newer catalogue at start-up
bool PrefsLensLoss();         // whether luminosity losses are shown

// How many machines keep their lights under camera mapping; a rig counts with each of its own.
std::int32_t PrefsLightKeeperCount();

host::Filename PrefsSlideImage();  // the image on a slide

struct NetworkPreferences {
  std::string proxy;               // address; may hold a user name and password
  std::string certificate_bundle;  // file path
};
NetworkPreferences PrefsNetwork();

// The position of the throw-ratio gauge as fractions of the view, or nullopt unless both
// coordinates are set.
std::optional<std::pair<double, double>> PrefsGaugePosition();
// A negative `x` unsets the position.
void StoreGaugePosition(double x, double y);

// `length` is a fraction of the view; `thickness` is that of the bars, in pixels.
void StoreGaugeSize(double length, double thickness);

// An overlay's position, as fractions of the view, and its scale.
struct OverlayPlacement {
  double x = 0;
  double y = 0;
  double scale = 1;

  friend bool operator==(const OverlayPlacement&, const OverlayPlacement&) = default;
};
OverlayPlacement PrefsHudPlacement();     // the projector overlay
OverlayPlacement PrefsLegendPlacement();  // the luma map's legend
void StoreHudPlacement(const OverlayPlacement& placement);
void StoreLegendPlacement(const OverlayPlacement& placement);

// In view pixels.
struct ViewRange {
  double x1 = 0;
  double x2 = 0;
  double y1 = 0;
  double y2 = 0;
};
// Both return a coordinate's position in the range, clamped to [0, 1], or 0 if the range is empty.
double RangeFractionX(const ViewRange& range, double x);
double RangeFractionY(const ViewRange& range, double y);

// Stores a number that the user typed. In a setting that is a fraction, a value above 1 is read as
// a percentage. Returns false if the setting is not numeric.
bool StoreTypedPreference(std::int32_t id, double typed);
// Resets the position and size of everything that the user can drag in the viewport.
void ResetDisplayPreferences();

// Call after writing preferences, so that the open dialogs show them.
void SignalPrefsChanged();

}  // namespace kavel

// The user's settings as the rest of the module reads and writes them. What is read lies within the
// limits of its setting, and is its default while nothing is stored. Any thread.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>

#include "host/values/container.h"

namespace kavel {

double PrefsBodyGlow();         // how far the bodies of projectors shine by themselves
double PrefsPartGlow();         // the same of every other part
double PrefsIconSize();         // size of the icons in the viewport, in pixels
double PrefsTextSize();         // text size in the viewport, in pixels
double PrefsPanelOpacity();     // opacity of the panels in the viewport
double PrefsGaugeThickness();   // thickness of the throw-ratio gauge's bars, in pixels
double PrefsGaugeLength();      // length of the gauge, as a fraction of the view
double PrefsSlideImageWidth();  // width of the image on a slide, as a fraction of the slide
double PrefsSlideTitleSize();   // size of a slide's title

bool PrefsGaugeHorizontal();  // whether the throw-ratio gauge lies flat
bool PrefsBeamFade();         // whether beams fade on their way
bool PrefsCameraMapping();    // whether pictures are mapped onto the scene instead of lighting it
bool PrefsCheckForUpdates();  // whether to look for a newer catalogue at start-up
bool PrefsLensLoss();         // whether luminosity losses are shown

// How many projectors light the scene all the same: those selected last.
std::int32_t PrefsLightKeeperCount();

host::Filename PrefsSlideImage();  // the image on a slide

struct NetworkPreferences {
  std::string proxy;               // address; may hold a user name and password
  std::string certificate_bundle;  // file
};
NetworkPreferences PrefsNetwork();

// Where the user put the throw-ratio gauge, as fractions of the view; nothing unless both are set.
std::optional<std::pair<double, double>> PrefsGaugePosition();
// A negative `first` unsets the pair.
void StoreGaugePosition(double x, double y);

// `fraction` is the length of the gauge, `count` the thickness of its bars.
void StoreGaugeSize(double length, double thickness);

// Where an overlay lies in a view, as fractions of the view, and its size.
struct OverlayPlacement {
  double x = 0;
  double y = 0;
  double scale = 1;

  friend bool operator==(const OverlayPlacement&, const OverlayPlacement&) = default;
};
OverlayPlacement PrefsHudPlacement();     // of the projector
OverlayPlacement PrefsLegendPlacement();  // of the luma map's legend
void StoreHudPlacement(const OverlayPlacement& placement);
void StoreLegendPlacement(const OverlayPlacement& placement);

// How far a coordinate lies into a range: 0 at its start, 1 at its end, 0 in an empty range.
struct ViewRange {
  double x1 = 0;
  double x2 = 0;
  double y1 = 0;
  double y2 = 0;
};
double RangeFractionX(const ViewRange& range, double x);
double RangeFractionY(const ViewRange& range, double y);

// Stores what the user typed into a setting that is a number. More than 1 in a fraction is a
// percentage. False for a setting that is none.
bool StoreTypedPreference(std::int32_t id, double typed);
// Puts everything back that the user can drag in the viewport.
void ResetDisplayPreferences();

}  // namespace kavel

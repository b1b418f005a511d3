// The user's settings as the rest of the module reads and writes them. What is read lies within the
// limits of its setting, and is its default while nothing is stored. Any thread.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>

#include "host/values/container.h"

namespace kavel {

double PrefsValue1000();  // how far the bodies of projectors shine by themselves
double PrefsValue1001();  // the same of every other part
double PrefsValue1010();  // size of the icons in the viewport, in pixels
double PrefsValue1011();  // text size in the viewport, in pixels
double PrefsValue1012();  // opacity of the panels in the viewport
double PrefsValue1021();  // thickness of the throw-ratio gauge's bars, in pixels
double PrefsValue1022();  // length of the gauge, as a fraction of the view
double PrefsValue1182();  // width of the image on a slide, as a fraction of the slide
double PrefsValue1183();  // size of a slide's title

bool PrefsFlag1020();  // whether the throw-ratio gauge lies flat
bool PrefsFlag1030();  // whether beams fade on their way
bool PrefsFlag1050();  // whether pictures are mapped onto the scene instead of lighting it
bool PrefsFlag1090();  // whether to look for a newer catalogue at start-up
bool PrefsFlag1170();  // whether luminosity losses are shown

// How many projectors light the scene all the same: those selected last.
std::int32_t PrefsCount1051();

host::Filename PrefsFilename1180();  // the image on a slide

struct NetworkPreferences {
  std::string proxy;               // address; may hold a user name and password
  std::string certificate_bundle;  // file
};
NetworkPreferences PrefsNetwork();

// Where the user put the throw-ratio gauge, as fractions of the view; nothing unless both are set.
std::optional<std::pair<double, double>> PrefsPair1023();
// A negative `first` unsets the pair.
void SetPrefsPair1023(double first, double second);

// `fraction` is the length of the gauge, `count` the thickness of its bars.
void SetPrefs1021And1022(double fraction, double count);

// Where an overlay lies in a view, as fractions of the view, and its size.
struct OverlayPlacement {
  double x = 0;
  double y = 0;
  double scale = 1;

  friend bool operator==(const OverlayPlacement&, const OverlayPlacement&) = default;
};
OverlayPlacement PrefsOverlayPlacement1060();  // of the projector
OverlayPlacement PrefsOverlayPlacement1070();  // of the luma map's legend
void StoreOverlayPlacement1060(const OverlayPlacement& placement);
void StoreOverlayPlacement1070(const OverlayPlacement& placement);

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

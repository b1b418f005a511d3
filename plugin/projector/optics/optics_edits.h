// Single steps that keep width, distance, throw ratio and pixel size consistent after one of them
// changed. They need only the container. Any thread. A `record` is the projector's catalogue
// record, or null. Centimetres.
#pragma once

#include "engine/settings/projector_settings.h"
#include "host/values/container.h"

namespace kavel {

// Stores how far away the target is, and the width (in distance mode) or the throw ratio that
// follows.
void StoreTargetDistance(host::BaseContainer& data, double distance);
// The same for a new lens, in every mode but the distance mode.
void ResyncOpticsToTarget(host::BaseContainer& data, const ProjectorSettings* record,
                          double distance);

// Returns false, writing nothing, when the width cannot be applied.
bool ApplyScreenWidthInput(host::BaseContainer& data, const ProjectorSettings* record,
                           double requested_width, double scene_distance);
// The nearest width that a lens gives at that distance.
double ClampScreenWidthToThrow(const host::BaseContainer& data, const ProjectorSettings* record,
                               double requested_width, double distance);
double SnapScreenWidthOutOfLensGap(const host::BaseContainer& data, const ProjectorSettings* record,
                                   double width, double distance);

// Whether the lens could not give the requested width at the last optics update, so that it stands
// at the end of its range.
bool HasUnmetRequest(const host::BaseContainer& data);
// Replaces a requested width, pixel size or illuminance that the lens could not give with the one
// that it gave at the last optics update.
void DropUnmetRequest(host::BaseContainer& data);

// The width that the next optics update gives, with another lens if that is better.
double SolvedWidth(const host::BaseContainer& data, const ProjectorSettings* record);

// For a locked lens, stores as the lens count whether it covers the throw ratio.
// `slack` is the fraction by which the ratio may miss its range.
void StoreLockedLensCoverage(host::BaseContainer& data, const ProjectorSettings* record,
                             double slack = 0);
// The same for a throw ratio that was just solved.
void StoreSolvedLensCoverage(host::BaseContainer& data, const ProjectorSettings* record);
// Keeps the picture when quad-pixel drive is switched while the pixel size is given.
void RescalePixelSize(host::BaseContainer& data, const ProjectorSettings* record);

// Both bring the throw ratio into a custom lens's range. The first raises the bounds that the user
// typed; the second fills in missing bounds and swaps reversed ones.
void ClampCustomThrowRangeParams(host::BaseContainer& data);
void NormalizeCustomThrowRangeParams(host::BaseContainer& data);

}  // namespace kavel

// Values that many parts of the projector derive from its parameters in the same way. Any thread.
// A `record` is the projector's catalogue record, or null.
#pragma once

#include <cstdint>

#include "engine/settings/projector_settings.h"
#include "host/scene/object.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {

// Widths, distances and throw ratios are raised to this before anything is divided by them.
inline constexpr double kOpticsFloor = 0.001;

// False for null.
bool IsProjector(const host::BaseList2D* node);
// A camera below a projector that follows one of the projector's generated cameras.
bool IsMappingCamera(const host::BaseObject& object);

bool IsCustom(const host::BaseContainer& data);
CalcModeIndex CalcModeIndexOf(const host::BaseContainer& data);

// `record` when it describes a model of the catalogue, else null.
const ProjectorSettings* LoadedRecord(const ProjectorSettings* record);
// Also the one that "(auto)" has mounted.
std::int32_t MountedLens(const host::BaseContainer& data, const ProjectorSettings* record);

// At least kOpticsFloor, also for NaN.
double FlooredWidth(const host::BaseContainer& data);
double FlooredThrowRatio(const host::BaseContainer& data);
// The throw distance for this width and ratio.
double NominalDistance(const host::BaseContainer& data);

struct MatrixSize {
  std::int32_t width = 1920;  // at least 1, as is the height
  std::int32_t height = 1080;

  double Aspect() const { return static_cast<double>(height) / width; }
};
// The native matrix: a custom projector's own, else that of a loaded record, else the last one that
// the optics update found, else 1920 x 1080.
MatrixSize MatrixSizeOf(const host::BaseContainer& data, const ProjectorSettings* record);

// The lens shift that the user set, and the same with the lens's own offset from the centre.
Point2 StoredShift(const host::BaseContainer& data);
void StoreShift(host::BaseContainer& data, Point2 shift);
Point2 ShiftWithLensCentre(const host::BaseContainer& data);

// The stored value, or `usual` when that is not positive.
double PositiveOr(const host::BaseContainer& data, const Param<double>& param, double usual);

// A custom frame is at first this many times as large as the body in it.
inline constexpr double kFrameToBody = 1.2;

// The custom body; 80, 40 and 110 stand in for sides that are not positive.
host::Vector CustomBodySize(const host::BaseContainer& data);

// The frame choice, with the switch of older documents resolved.
std::int32_t EffectiveFrameChoice(const host::BaseContainer& data);

// The stored lens count; -1 when there is none, 0 for text that is not a number.
std::int32_t ReadPreviousLensCount(const host::BaseContainer& data);
// False when no lens covers the throw ratio and none is locked in place.
bool HasMountedLens(const host::BaseContainer& data);

// At least 0.
double SlideStrength(const host::BaseContainer& data);

}  // namespace kavel

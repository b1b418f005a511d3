// The geometry that a view shows of a projector's beam. Points are in beam space: the lens is at
// the origin, the beam runs along -z and x points to the picture's left. Centimetres. Any thread
// that may use the object. A `record` is the projector's catalogue record, or null.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/optics/lens_windows.h"
#include "plugin/projector/optics/stack_footprint.h"
#include "plugin/projector/placement/placement.h"

namespace kavel {

struct BeamModel {
  host::Matrix frame;  // from beam space to the world
  ProjectionParams picture;
  double distance = 0;  // to the screen

  // The screen has the stored width; the picture is what the throw ratio gives at that distance.
  HostCorners Screen() const { return HostRectCorners(ProjectedScreenAt(picture, distance)); }
  HostCorners Picture() const { return HostRectCorners(ProjectedRectAt(picture, distance)); }
};

BeamModel ReadBeamModel(const Placement& placement, const ProjectorSettings* record);

bool IsFinite(const host::Vector& point);
bool IsFinite(const host::Matrix& matrix);
bool IsFinite(const HostCorners& corners);

struct LensRange {
  RatioSpan ratios;  // that the mounted lens zooms through
  // The lenses that may be mounted; none for a custom projector and while the lens is locked.
  std::vector<LensThrowWindow> candidates;
  std::optional<LensThrowWindow> mounted;  // among them
  bool covered = true;                     // false when none of them gives the throw ratio
};

LensRange ReadLensRange(const host::BaseContainer& data, const ProjectorSettings* record);

// The pictures at both ends of the range, with either the distance or the width held.
std::array<HostCorners, 2> RangeFrames(const BeamModel& beam, RatioSpan ratios, bool hold_distance);

struct Frustum {
  host::Vector apex;
  HostCorners corners;
};

// One for each machine of a stack; empty for a single machine.
std::vector<Frustum> StackFrusta(const host::BaseContainer& data, const ProjectorSettings* record,
                                 const BeamModel& beam);

}  // namespace kavel

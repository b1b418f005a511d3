// The tree of objects that a projector builds, before its lights are fitted. Runs
// wherever the scene is evaluated.
#pragma once

#include <optional>
#include <vector>

#include "engine/beam/beam_frame.h"
#include "engine/beam/projection.h"
#include "plugin/projector/scene/group_nulls.h"

namespace kavel {

struct ProjectorSettings;

// A lens that throws a picture: the single machine's, or that of one unit of a stack.
struct Emitter {
  host::BaseObject& parent;  // the root or the unit's null; its origin is the lens
  ProjectionParams picture;
  std::optional<StackUnitPlace> unit;
  // Children of `parent`. Null without a lens, and while the picture is camera-mapped instead; the
  // light also while the lamp is off.
  host::BaseObject* light = nullptr;
  host::BaseObject* box = nullptr;
};

// The picture of the whole projector, as of the last optics update. It has no screen width.
ProjectionParams PictureOf(const host::BaseContainer& data);

// Adds the machines to `root`. `model` is the projector's loaded record, or null; `beam` is in the
// root's coordinates. An inactive projector gets only its nulls.
std::vector<Emitter> BuildProjectorHierarchy(host::BaseObject& root, host::BaseObject& projector,
                                             const ProjectorSettings* model, const BeamFrame& beam);

}  // namespace kavel

// The tree of objects that a projector builds, before it is placed and its lights are fitted. Runs
// wherever the scene is evaluated.
#pragma once

#include <optional>
#include <vector>

#include "engine/beam/projection.h"
#include "plugin/projector/placement/root_placement.h"
#include "plugin/projector/scene/group_nulls.h"

namespace kavel {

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

struct ProjectorHierarchy {
  host::Owned<host::BaseObject> root;  // null when allocation fails
  BuiltBody body;
  std::vector<Emitter> emitters;
};

// The picture of the whole projector, as of the last optics update. It has no screen width.
ProjectionParams PictureOf(const host::BaseContainer& data);

// A null `record` is read from the catalogue. An inactive projector gets only its nulls.
ProjectorHierarchy BuildProjectorHierarchy(host::BaseObject& projector,
                                           const ProjectorSettings* record);

}  // namespace kavel

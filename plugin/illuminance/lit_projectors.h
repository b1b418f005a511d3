// The projectors of a document that really shine: enabled, lit and with a beam. Any thread that may
// read the scene.
#pragma once

#include <vector>

#include "engine/base/change_hash.h"
#include "engine/luma/beam_set.h"
#include "host/scene/document.h"

namespace kavel {

struct ProjectorCone;

struct LumaBeamSource {
  ProjectorLightSource source;  // without a name
  LumaBeam beam;
};

// Throws std::runtime_error if the cone's axes are degenerate.
LumaBeamSource LumaBeamFromCone(const ProjectorCone& cone);

// Parallel lists, in hierarchy order.
struct LitProjectors {
  std::vector<const host::BaseObject*> objects;
  std::vector<ProjectorLightSource> sources;
  LumaBeamSet beam_set;  // without shadow masks
};

// Empty for a null document.
LitProjectors CollectLitProjectorSources(const host::BaseDocument* document);

// These change whenever the projector, or any of them, lights something differently.
ChangeHash HashBeam(const LitProjectors& projectors, std::size_t index);
std::uint64_t HashBeams(const LitProjectors& projectors);

}  // namespace kavel

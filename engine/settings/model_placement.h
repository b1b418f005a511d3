// Where the parts of a catalogue model lie and which of them are built, in a projector's settings.
// Safe on any thread.
#pragma once

#include <functional>

#include "engine/geometry/model_mesh.h"
#include "engine/settings/projector_settings.h"

namespace kavel {

// Makes the shared mesh for the host, in centimetres.
SharedMesh MakeSharedMesh(const ModelMesh& mesh);

// Places the body and the lens, either of which may be null, in fresh settings. Whoever keeps
// shared meshes gives a `share` that finds them again.
void ApplyDbModelPlacement(
    ProjectorSettings& settings, const ModelMesh* body, const ModelMesh* lens,
    const std::function<SharedMesh(const ModelMesh&)>& share = MakeSharedMesh);

}  // namespace kavel

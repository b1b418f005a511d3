// Fills a projector's settings with the placement of a catalogue model's parts and which of them
// are procedural. Thread-safe.
#pragma once

#include <functional>

#include "engine/geometry/model_mesh.h"
#include "engine/settings/projector_settings.h"

namespace kavel {

// Converts a mesh to the host's layout, in centimetres.
SharedMesh MakeSharedMesh(const ModelMesh& mesh);

// Places the body and the lens, either of which may be null, in fresh settings. Pass `share` to
// reuse cached meshes.
void ApplyDbModelPlacement(
    ProjectorSettings& settings, const ModelMesh* body, const ModelMesh* lens,
    const std::function<SharedMesh(const ModelMesh&)>& share = MakeSharedMesh);

}  // namespace kavel

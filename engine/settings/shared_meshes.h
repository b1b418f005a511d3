// The catalogue's 3D models in the host's layout, converted once per catalogue. Thread-safe.
#pragma once

#include <string>

#include "engine/catalogue/projector_database.h"
#include "engine/settings/projector_settings.h"

namespace kavel {

// `mesh` must be owned by `database`.
SharedMesh SharedMeshOf(const ProjectorDatabase& database, const ModelMesh& mesh);

// Returns an empty mesh if the catalogue cannot load the model.
SharedMesh SharedMeshOf(const ProjectorDatabase& database, const std::string& model);

}  // namespace kavel

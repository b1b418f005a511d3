// The catalogue's 3D models as the host takes them, converted once for each catalogue. Safe on any
// thread.
#pragma once

#include <string>

#include "engine/catalogue/projector_database.h"
#include "engine/settings/projector_settings.h"

namespace kavel {

// `mesh` is one that the catalogue owns.
SharedMesh SharedMeshOf(const ProjectorDatabase& database, const ModelMesh& mesh);

// Empty when the catalogue cannot load the model.
SharedMesh SharedMeshOf(const ProjectorDatabase& database, const std::string& model);

}  // namespace kavel

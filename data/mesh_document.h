// A mesh as the JSON document in which the catalogue keeps its 3D models.
#pragma once

#include <string>

#include "engine/geometry/model_mesh.h"

namespace kavel {

// Vertices, texture coordinates and faces with their material slots, and the reference points that
// the mesh has.
std::string MeshDocument(const ModelMesh& mesh);

}  // namespace kavel

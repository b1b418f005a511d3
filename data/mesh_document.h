// Serialises a mesh to the JSON format of the catalogue's 3D models.
#pragma once

#include <string>

#include "engine/geometry/model_mesh.h"

namespace kavel {

// Writes vertices, texture coordinates, faces with their material slots, and any reference points.
std::string MeshDocument(const ModelMesh& mesh);

}  // namespace kavel

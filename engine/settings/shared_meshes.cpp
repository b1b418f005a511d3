/*
 * Converts a catalogue mesh on first use and keeps the result among the catalogue's derived
 * values. The address of the source mesh is the key, so that mesh must stay in place.
 */
#include "engine/settings/shared_meshes.h"

#include "engine/catalogue/derived_values.h"
#include "engine/settings/model_placement.h"

namespace kavel {

SharedMesh SharedMeshOf(const ProjectorDatabase& database, const ModelMesh& mesh) {
  if (SharedMesh found = database.Derived().Find<MeshArrays>(&mesh)) return found;
  return database.Derived().Keep(&mesh, MakeSharedMesh(mesh));
}

SharedMesh SharedMeshOf(const ProjectorDatabase& database, const std::string& model) {
  const ModelMesh* mesh = database.GetModel3D(model);
  return mesh != nullptr ? SharedMeshOf(database, *mesh) : SharedNone<MeshArrays>();
}

}  // namespace kavel

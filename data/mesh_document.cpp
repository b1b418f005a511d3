/*
 * Writes a mesh as a JSON document with a single part. Optional sections are left out when the
 * mesh has no data for them. A material's index is its position in the slot list.
 */
#include "data/mesh_document.h"

#include "engine/base/json.h"

namespace kavel {
namespace {

// Reference points use +x as forward, whereas vertices use +z.
OrderedJson Node(const char* name, const ModelMesh::Point& at) {
  return {{"name", name},
          {"transform", {{"position", {{"x", at[2]}, {"y", at[1]}, {"z", -at[0]}}}}}};
}

OrderedJson Faces(const ModelMesh& mesh) {
  OrderedJson faces = OrderedJson::array();
  for (const ModelMesh::Face& face : mesh.faces) {
    faces.push_back({face[0], face[1], face[2]});
    // A negative fourth corner marks a triangle, which is written with three indices.
    if (face[3] >= 0) faces.back().push_back(face[3]);
  }
  return faces;
}

}  // namespace

std::string MeshDocument(const ModelMesh& mesh) {
  OrderedJson part = {{"vertices", mesh.vertices}, {"faces", Faces(mesh)}};
  if (!mesh.uvs.empty()) part["uvs"] = mesh.uvs;
  if (!mesh.faceMaterials.empty()) part["face_materials"] = mesh.faceMaterials;
  OrderedJson document;
  for (const std::string& name : mesh.materialSlotNames) {
    // The size before the append is the new index; the first access creates an empty value of size
    // 0.
    document["materials"].push_back({{"index", document["materials"].size()}, {"name", name}});
  }
  document["meshes"].push_back(std::move(part));
  if (mesh.hasBoxOrigin) document["nodes"].push_back(Node("BoxOrigin", mesh.boxOrigin));
  if (mesh.hasProjectionDirection) {
    document["nodes"].push_back(Node("Dir", mesh.projectionDirection));
  }
  return document.dump();
}

}  // namespace kavel

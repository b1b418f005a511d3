/*
 * Composes JSON documents for a body, a lens, a closing ring and a frame from the engine's mesh
 * builders. A mesh goes through Part, which pairs its geometry with a transform; Position converts
 * the transform's axes, whereas vertices keep +z as forward. Bodies and frames are moved by minus
 * the mount offset, so that the lens stays at the origin.
 */
#include "data/models.h"

#include "engine/base/json.h"
#include "engine/geometry/frame_mesh.h"
#include "engine/geometry/lens_mesh.h"
#include "engine/geometry/model_mesh.h"

namespace kavel {
namespace {

constexpr double kFoot = 0.02;
constexpr double kTube = 0.04;

// Points of a document's transforms and nodes look along +x instead of +z.
OrderedJson Position(double x, double y, double z) {
  return {{"position", {{"x", z}, {"y", y}, {"z", -x}}}};
}

OrderedJson Part(const ModelMesh& mesh, OrderedJson transform) {
  OrderedJson part = {{"transform", std::move(transform)}, {"vertices", mesh.vertices}};
  if (!mesh.uvs.empty()) part["uvs"] = mesh.uvs;
  for (const ModelMesh::Face& face : mesh.faces) {
    OrderedJson corners = {face[0], face[1], face[2]};
    if (face[3] >= 0) corners.push_back(face[3]);
    part["faces"].push_back(std::move(corners));
  }
  if (!mesh.faceMaterials.empty()) part["face_materials"] = mesh.faceMaterials;
  return part;
}

// The builders' lenses shine towards -z.
ModelMesh BuildLens(const ProceduralLensGeometry& lens, bool with_glass) {
  LensBuildResult built = BuildLensGeometry(lens);
  // Negating x and z is a half-turn about y, so the faces keep their winding.
  for (ModelMesh::Point& point : built.mesh.vertices) point = {-point[0], point[1], -point[2]};
  if (!with_glass) {
    // Cutting the list at the first glass face relies on the glass coming last. The material list
    // would then no longer match the faces, so it is dropped too.
    built.mesh.faces.resize(built.glassFirstFace);
    built.mesh.faceMaterials.clear();
  }
  return std::move(built.mesh);
}

}  // namespace

std::string BodyDocument(const BodyShape& body) {
  const double x = -body.mount_x, y = -body.mount_y;
  const ModelMesh casing = BuildBodyMesh(body.width, body.height - kFoot, body.depth);
  const ModelMesh foot = BuildBodyMesh(0.05, kFoot, 0.05);
  // Raising the casing by half of kFoot keeps casing and feet together centred on y: for a height
  // of 0.2 the casing spans y - 0.08 to y + 0.1 and the feet y - 0.1 to y - 0.08.
  OrderedJson parts = OrderedJson::array({Part(casing, Position(x, y + kFoot / 2, 0))});
  for (const double side : {-1, 1}) {
    for (const double z : {-0.05, 0.1 - body.depth}) {
      const double beside = side * (body.width / 2 - 0.06);
      parts.push_back(Part(foot, Position(x + beside, y - (body.height - kFoot) / 2, z)));
    }
  }
  return OrderedJson{{"meshes", parts}}.dump();
}

std::string LensDocument(const ProceduralLensGeometry& lens) {
  const ModelMesh mesh = BuildLens(lens, true);
  OrderedJson materials;
  for (const std::string& name : mesh.materialSlotNames) {
    materials.push_back({{"index", materials.size()}, {"name", name}});
  }
  // "Dir" is a point one metre ahead of the barrel's end, not a vector.
  return OrderedJson{{"materials", materials},
                     {"meshes", OrderedJson::array({Part(mesh, Position(0, 0, 0))})},
                     {"nodes",
                      {{{"name", "BoxOrigin"}, {"transform", Position(0, 0, lens.l1)}},
                       {{"name", "Dir"}, {"transform", Position(0, 0, lens.l1 + 1)}}}}}
      .dump();
}

std::string RingDocument(double diameter) {
  const ModelMesh ring = BuildLens({.diameter = diameter, .l1 = 0.015}, false);
  return OrderedJson{{"meshes", OrderedJson::array({Part(ring, Position(0, 0, 0))})}}.dump();
}

std::string FrameDocument(const BodyShape& body, double pitch) {
  // Measured over the tubes, the extra 0.12 is 0.08 for a tube on either side and 0.02 of room
  // beside the body at each.
  const FrameGeometry size = {.width = body.width + 3 * kTube,
                              .height = pitch,
                              .depth = body.depth + 3 * kTube,
                              .tube = kTube};
  const ModelMesh frame = BuildFrameGeometry(size).mesh;
  return OrderedJson{
      {"meshes",
       OrderedJson::array({Part(frame, Position(-body.mount_x, -body.mount_y, -body.depth / 2))})}}
      .dump();
}

}  // namespace kavel

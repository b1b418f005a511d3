/*
 * Turns the JSON text of a 3D model into a ModelMesh. A procedural preset is handed to its own
 * reader; any other document has its parts merged into a single vertex list and a single face
 * list. Vertices are read first, because UVs are checked against their number and faces need each
 * part's starting index. Bad or missing values become defaults or -1, or cause the item to be
 * skipped, so one broken element does not reject the whole model.
 */
#include "engine/catalogue/model_document.h"

#include <cmath>
#include <cstdint>
#include <vector>

#include "engine/catalogue/json_values.h"
#include "engine/presets/procedural_preset.h"

namespace kavel {
namespace {

// Bounds the growth of materialSlotNames, which is sized by the largest index in the document.
// Indices 0 to 4095 are accepted; without the cap, a single entry with index 2000000000 would
// request that many strings.
constexpr std::int32_t kMostSlots = 4096;

// Returns the named member, or a JSON null.
const Json& Member(const Json& object, std::string_view name) {
  // Static because the returned reference must outlive the call. Returning a null value instead of
  // a pointer lets callers nest lookups, as ReadPosition does.
  static const Json nothing;
  const Json* member = FindMember(object, name);
  return member != nullptr ? *member : nothing;
}

// Returns the named member if it is an array, else an empty array.
const Json& ArrayMember(const Json& object, std::string_view name) {
  static const Json empty = Json::array();
  const Json& member = Member(object, name);
  return member.is_array() ? member : empty;
}

double NumberAt(const Json& element, std::size_t index, double missing = 0) {
  return JsonToDouble(element.is_array() && index < element.size() ? &element[index] : nullptr,
                      missing);
}

// Truncates `value`. Returns -1 if the result does not fit an int32.
std::int32_t WholeIndex(double value) {
  // The range is tested before the cast, since converting a double that does not fit is undefined
  // behaviour. NaN fails the comparison and gives -1 too; 3.9 gives 3.
  return std::fabs(value) < 2147483648.0 ? static_cast<std::int32_t>(value) : -1;
}

// `missing` applies to each axis separately: positions default to 0 and scales to 1, so an absent
// scale leaves the size unchanged.
ModelMesh::Point ReadTriple(const Json& object, double missing) {
  return {JsonToDouble(&Member(object, "x"), missing), JsonToDouble(&Member(object, "y"), missing),
          JsonToDouble(&Member(object, "z"), missing)};
}

ModelMesh::Point ReadPosition(const Json& item) {
  return ReadTriple(Member(Member(item, "transform"), "position"), 0);
}

void ReadSlotNames(const Json& document, ModelMesh& mesh) {
  for (const Json& material : ArrayMember(document, "materials")) {
    const std::int32_t slot = WholeIndex(JsonToDouble(&Member(material, "index"), -1));
    const Json& name = Member(material, "name");
    if (slot < 0 || slot >= kMostSlots || !name.is_string()) continue;
    const std::size_t position = static_cast<std::size_t>(slot);
    // Gaps are filled with empty names: indices 0 and 3 give four entries, with 1 and 2 blank. If
    // an index occurs twice, the later name wins.
    if (mesh.materialSlotNames.size() <= position) mesh.materialSlotNames.resize(position + 1);
    mesh.materialSlotNames[position] = name.get<std::string>();
  }
}

// Appends the vertices of all parts. Returns each part's first index, or -1 if it has no vertices.
std::vector<std::int64_t> ReadVertices(const Json& parts, std::size_t most, ModelMesh& mesh) {
  std::vector<std::int64_t> starts(parts.size(), -1);
  for (std::size_t i = 0; i < parts.size(); ++i) {
    const Json& vertices = ArrayMember(parts[i], "vertices");
    // Parts that come after the vertex limit is reached also keep -1, so ReadFaces skips their
    // faces.
    if (vertices.empty() || mesh.vertices.size() >= most) continue;
    starts[i] = static_cast<std::int64_t>(mesh.vertices.size());
    const ModelMesh::Point scale = ReadTriple(Member(Member(parts[i], "transform"), "scale"), 1);
    // The position's x moves z, and its z is subtracted from x. Vertex (1, 2, 3) with scale (2, 1,
    // 1) and position (10, 20, 30) becomes (-28, 22, 13). The sign of a scale is dropped, so a
    // negative one does not mirror the part.
    const ModelMesh::Point position = ReadPosition(parts[i]);
    for (const Json& vertex : vertices) {
      if (mesh.vertices.size() >= most) break;
      // Positions are stored in a frame that is rotated about Y relative to the vertices.
      mesh.vertices.push_back({NumberAt(vertex, 0) * std::fabs(scale[0]) - position[2],
                               NumberAt(vertex, 1) * std::fabs(scale[1]) + position[1],
                               NumberAt(vertex, 2) * std::fabs(scale[2]) + position[0]});
    }
  }
  return starts;
}

void ReadUvs(const Json& parts, ModelMesh& mesh) {
  mesh.uvs.reserve(mesh.vertices.size());
  for (const Json& part : parts) {
    for (const Json& uv : ArrayMember(part, "uvs")) {
      if (mesh.uvs.size() >= mesh.vertices.size()) return;
      mesh.uvs.push_back({NumberAt(uv, 0), NumberAt(uv, 1)});
    }
  }
  // UVs are matched to vertices by position, so a list that is too short is dropped entirely: 6
  // UVs for 8 vertices leave none.
  if (mesh.uvs.size() != mesh.vertices.size()) mesh.uvs = {};
}

// Reads a face of the part that starts at vertex `start`. Invalid indices become -1.
ModelMesh::Face ReadFace(const Json& element, std::int64_t start, std::size_t vertex_count) {
  ModelMesh::Face face;
  for (std::size_t corner = 0; corner < face.size(); ++corner) {
    // A missing fourth index makes a triangle; any other missing index is 0.
    const double number = NumberAt(element, corner, corner == 3 ? NAN : 0);
    // Face indices count from the start of their part: with `start` 8, [0, 1, 2] becomes {8, 9,
    // 10, -1}. The NaN for a missing fourth index fails the range test and yields that -1.
    const std::int64_t index =
        std::fabs(number) < 2147483648.0 ? start + static_cast<std::int64_t>(number) : -1;
    const bool exists = index >= 0 && static_cast<std::size_t>(index) < vertex_count;
    face[corner] = exists ? static_cast<std::int32_t>(index) : -1;
  }
  return face;
}

void ReadFacesOfPart(const Json& part, std::int64_t start, std::size_t most, ModelMesh& mesh) {
  const Json& faces = ArrayMember(part, "faces");
  const Json& slots = Member(part, "face_materials");
  for (std::size_t i = 0; i < faces.size() && mesh.faces.size() < most; ++i) {
    const ModelMesh::Face face = ReadFace(faces[i], start, mesh.vertices.size());
    // Only the first three corners are required. `i` still advances past a skipped face, so later
    // faces keep their own entry in `slots`.
    if (face[0] < 0 || face[1] < 0 || face[2] < 0) continue;
    mesh.faces.push_back(face);
    if (!slots.is_array()) continue;
    // Pads for earlier faces that came without slots. If 12 such faces precede this one, 12
    // entries of -1 are added before its own; if the lists already match, nothing changes.
    mesh.faceMaterials.resize(mesh.faces.size() - 1, -1);
    mesh.faceMaterials.push_back(WholeIndex(NumberAt(slots, i, -1)));
  }
}

void ReadFaces(const Json& parts, const std::vector<std::int64_t>& starts, std::size_t most,
               ModelMesh& mesh) {
  for (std::size_t i = 0; i < parts.size(); ++i) {
    if (starts[i] >= 0) ReadFacesOfPart(parts[i], starts[i], most, mesh);
  }
  // Pads the faces after the last one with a slot. The list thus ends up either empty or exactly
  // as long as `faces`, which is what HasFaceSlots tests.
  if (!mesh.faceMaterials.empty()) mesh.faceMaterials.resize(mesh.faces.size(), -1);
}

void ReadReferencePoints(const Json& document, ModelMesh& mesh) {
  for (const Json& node : ArrayMember(document, "nodes")) {
    const Json& name = Member(node, "name");
    // The first node with a matching name wins. Positions are stored as written, without the axis
    // change that ReadVertices applies.
    if (!mesh.hasBoxOrigin && name == "BoxOrigin") {
      mesh.hasBoxOrigin = true;
      mesh.boxOrigin = ReadPosition(node);
      const Json& rotation = Member(Member(node, "transform"), "rotation");
      mesh.boxOriginRotationY = JsonToDouble(&Member(rotation, "y"), 0);
    }
    if (!mesh.hasProjectionDirection && (name == "Dir" || name == "Direction_Projection")) {
      mesh.hasProjectionDirection = true;
      mesh.projectionDirection = ReadPosition(node);
    }
  }
}

}  // namespace

std::unique_ptr<ModelMesh> ParseModelDocument(const std::string& text, const ModelLimits& limits) {
  // The final `false` makes malformed text give a discarded value instead of an exception. Empty
  // text takes this path too, so GetModel3D gets null for a model that does not exist.
  const Json document = Json::parse(text, nullptr, false);
  if (document.is_discarded()) return nullptr;
  auto mesh = std::make_unique<ModelMesh>();
  if (Member(document, "format") == kProceduralFormat) {
    mesh->isProcedural = ReadProceduralPreset(text, mesh->procedural);
    return mesh->isProcedural ? std::move(mesh) : nullptr;
  }
  ReadSlotNames(document, *mesh);
  const Json& parts = ArrayMember(document, "meshes");
  const std::vector<std::int64_t> starts = ReadVertices(parts, limits.vertices, *mesh);
  ReadUvs(parts, *mesh);
  ReadFaces(parts, starts, limits.faces, *mesh);
  ReadReferencePoints(document, *mesh);
  // Faces are not required: a document with only a reference point still yields a mesh.
  const bool usable = !mesh->vertices.empty() || mesh->hasBoxOrigin || mesh->hasProjectionDirection;
  return usable ? std::move(mesh) : nullptr;
}

}  // namespace kavel

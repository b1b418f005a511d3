/*
 * Turns JSON descriptions of a projector's body and lens into engine structures, has the engine
 * place them, and writes the outcome back as JSON. One entry point resolves a procedural casing
 * from presets and reports the result directly. The other lets the engine fill a fresh
 * ProjectorSettings from up to two model meshes and reports what the settings then hold. Positions
 * in both answers leave through ModelPointToJson, so they share one frame and one unit. Nothing is
 * kept between calls.
 */
#include "calculations/models/model_placement.h"

#include <numbers>
#include <optional>

#include "calculations/calculation.h"
#include "calculations/models/casing_json.h"
#include "calculations/models/mesh_probe.h"
#include "calculations/vector_json.h"
#include "engine/geometry/casing_placement.h"
#include "engine/settings/model_placement.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"

namespace kavel {
namespace {

// Copies the components without scaling or flipping z, so mesh points and bounds reach the engine
// in the frame and unit of the input.
ModelMesh::Point ReadPoint(const Json& value) {
  const Vector3D point = ParseVec3Json(value);
  return {point.x, point.y, point.z};
}

// Without its rotation, whose key differs between the two calculations.
ProceduralLensGeometry ReadLensGeometry(const Json& lens) {
  return {.type = LensShape{JsonIntegerAt(lens, "type")},
          .diameter = JsonNumberAt(lens, "diameter"),
          .l1 = JsonNumberAt(lens, "l1"),
          .l2 = JsonNumberAt(lens, "l2"),
          .l3 = JsonNumberAt(lens, "l3")};
}

// A preset, centre or bounds that the input leaves out keeps its default in `inputs`, so the
// resolver can tell a missing one from one made of zeros. The fallback body size has no default
// here: `at` throws when it is missing.
CasingInputs ReadCasingInputs(const Json& input) {
  CasingInputs inputs;
  if (const Json* body = OptionalMember(input, "body_preset")) {
    inputs.body_preset = ProceduralBody{
        JsonNumberAt(*body, "width"), JsonNumberAt(*body, "height"), JsonNumberAt(*body, "depth"),
        JsonNumberAt(*body, "lens_offset_x"), JsonNumberAt(*body, "lens_offset_y")};
  }
  if (const Json* lens = OptionalMember(input, "lens_preset")) {
    inputs.lens_preset = ReadLensGeometry(*lens);
    // Has to follow the assignment above, which replaces the whole preset and would wipe out a
    // rotation set earlier.
    inputs.lens_preset->rotationDeg = JsonNumberAt(*lens, "rotation_deg");
  }
  if (const Json* centre = OptionalMember(input, "body_center")) {
    inputs.body_center = ParseVec3Json(*centre);
  }
  if (const Json* bounds = OptionalMember(input, "lens_mesh_bounds")) {
    // Expects an array of two points, taken in the order given; `at` throws when either is
    // missing.
    inputs.lens_mesh_bounds =
        ModelExtents{true, ReadPoint(bounds->at(0)), ReadPoint(bounds->at(1))};
  }
  inputs.fallback_body_size = ParseVec3Json(input.at("fallback_body_size"));
  inputs.has_lens_mesh = input.value("has_lens_mesh", false);
  return inputs;
}

// A kind other than "projector" is read as a lens, so a misspelt kind shows up as a missing "lens"
// member. The offsets and the rotation may be left out and then count as 0, while the sizes are
// read without a default.
ProceduralPreset ReadProceduralJson(const Json& description) {
  ProceduralPreset preset;
  if (JsonTextAt(description, "kind") == "projector") {
    const Json& body = description.at("body");
    preset.kind = ProceduralPreset::kProjector;
    preset.width = JsonNumberAt(body, "width");
    preset.height = JsonNumberAt(body, "height");
    preset.depth = JsonNumberAt(body, "depth");
    preset.offsetX = body.value("offsetX", 0.0);
    preset.offsetY = body.value("offsetY", 0.0);
  } else {
    const Json& lens = description.at("lens");
    preset.kind = ProceduralPreset::kLens;
    preset.lens = ReadLensGeometry(lens);
    preset.lens.rotationDeg = lens.value("rotationDeg", 0.0);
  }
  return preset;
}

// JSON null stands for no model and becomes nullopt. A model with neither "vertices" nor "faces"
// is still a model, with empty lists, and reaches the engine as one.
std::optional<ModelMesh> ReadModelMeshJson(const Json& value) {
  if (value.is_null()) return std::nullopt;
  ModelMesh mesh;
  if (value.contains("procedural")) {
    mesh.isProcedural = true;
    mesh.procedural = ReadProceduralJson(value.at("procedural"));
    // A procedural description wins: vertices, faces, box origin and direction in the same object
    // are not read.
    return mesh;
  }
  for (const Json& vertex : value.value("vertices", Json::array())) {
    mesh.vertices.push_back(ReadPoint(vertex));
  }
  for (const Json& face : value.value("faces", Json::array())) {
    // A triangle gets -1 as its fourth index, so [0, 1, 2] is stored as {0, 1, 2, -1} and [0, 1,
    // 2, 3] as it is. Entries after the fourth are ignored, and fewer than three throw.
    mesh.faces.push_back({JsonInteger(face.at(0)), JsonInteger(face.at(1)), JsonInteger(face.at(2)),
                          face.size() > 3 ? JsonInteger(face.at(3)) : -1});
  }
  if (value.contains("box_origin")) {
    mesh.hasBoxOrigin = true;
    mesh.boxOrigin = ReadPoint(value.at("box_origin").at("position"));
    mesh.boxOriginRotationY = value.at("box_origin").value("rotation_y", 0.0);
  }
  if (value.contains("direction")) {
    mesh.hasProjectionDirection = true;
    mesh.projectionDirection = ReadPoint(value.at("direction").at("position"));
    value.at("direction").value("rotation_y", 0.0);  // unused, but it must be a number
  }
  return mesh;
}

// A point of the settings, or the origin when they have none.
Json ScenePointToJson(const Vector3D& point, bool present = true) {
  return ModelPointToJson(present ? ToHostVector(point) : host::Vector());
}

// A point of the models' frame, after being stored in the settings.
Json StoredPointToJson(const Vector3D& point) {
  // Negates z and scales to host units, so that the point goes out through the same conversion as
  // one read from the settings. A z of 0.5 is passed on as -0.5 times kHostUnitsPerMetre.
  return ScenePointToJson(Vector3D{point.x, point.y, -point.z} * kHostUnitsPerMetre);
}

// The substitute lens is only turned to face the beam.
Json FallbackLensFrameToJson(const LensPreset& lens) {
  const host::Matrix local = host::HPBToMatrix({0, std::numbers::pi, 0});
  Json frame = LensPlacementToJson(local);
  // `update` overwrites keys that the placement already wrote, so these values win. The exit lies
  // L1 along the lens's own z axis and is carried through the same half turn as the frame, which
  // keeps the two in agreement.
  frame.update({{"cx", 0.0},
                {"cy", 0.0},
                {"roll_rad", 0.0},
                {"l1_eff", lens.L1 * kMetresPerHostUnit},
                {"lens_exit", ModelPointToJson(local * host::Vector(0, 0, lens.L1))},
                {"proj_dir", Vec3ToJson({0, 0, 1})}});
  return frame;
}

// A value whose flag is unset is still written, as the origin, a zero length or the direction (0,
// 0, 1). The flags go out beside the values because a reader could not otherwise tell such a
// filler from a real result.
Json PlacementToJson(const ProjectorSettings& placed) {
  // The box origin is the mesh shift with its sign reversed: a shift of (0, 0, -30) means an
  // origin at (0, 0, 30), before conversion. When a procedural lens is built, the shift is still
  // reported but the box origin is given as absent.
  const bool has_box_origin = placed.HasMeshShift && !placed.BuildLens;
  const auto lens_length = [&](double length) {
    return placed.HasLensGeometry ? length * kMetresPerHostUnit : 0.0;
  };
  return {{"body_size", Vec3ToJson(placed.BodySize * kMetresPerHostUnit)},
          {"body_center", ScenePointToJson(placed.BodyCenter, placed.HasBodyCenter)},
          {"body_base", ScenePointToJson(placed.BodyBase, placed.HasBodyBase)},
          {"body_box_origin", ScenePointToJson(placed.BodyBoxOrigin)},
          {"base_pivot", ScenePointToJson(placed.BasePivot)},
          {"box_origin", ScenePointToJson(-placed.MeshShift, has_box_origin)},
          {"mesh_shift", ScenePointToJson(placed.MeshShift, placed.HasMeshShift)},
          {"proj_dir", placed.HasProjDir ? ModelDirectionToJson(ToHostVector(placed.ProjDir))
                                         : Vec3ToJson({0, 0, 1})},
          {"has_body_mesh", placed.HasBodyMesh},
          {"has_body_center", placed.HasBodyCenter},
          {"has_body_base", placed.HasBodyBase},
          {"has_lens_mesh", placed.HasLensMesh},
          {"has_lens_geometry", placed.HasLensGeometry},
          {"has_mesh_shift", placed.HasMeshShift},
          {"has_proj_dir", placed.HasProjDir},
          {"has_procedural_body", placed.HasProceduralBody},
          {"has_procedural_lens", placed.HasProceduralLens},
          {"fallback_lens", placed.FallbackLens},
          {"fallback_body", !placed.HasBodyMesh},
          {"has_box_origin", has_box_origin},
          {"lens_diameter", lens_length(placed.LensDiameter)},
          {"lens_protrusion", lens_length(placed.LensProtrusion)},
          {"procedural",
           {{"build_body", placed.HasProceduralBody},
            {"build_lens", placed.BuildLens},
            {"mount", ScenePointToJson(placed.Mount)}}}};
}

}  // namespace

// Points go through the conversion for stored values, while the direction and the two lens lengths
// are written just as the resolver returned them. The "body" and "lens" members come from the
// sizes converted to centimetres, so they are not in the unit of the points.
Json AnswerProceduralDbCasing(const Json& input) {
  const ProceduralCasing casing = ResolveProceduralDbCasing(ReadCasingInputs(input));
  const CasingParametersCm sizes = CasingInCentimetres(casing.body, casing.lens);
  return {{"build_body", casing.build_body},
          {"build_lens", casing.build_lens},
          {"mount", StoredPointToJson(casing.mount)},
          {"body_center", StoredPointToJson(casing.body_center)},
          {"body_base", StoredPointToJson(casing.body_base)},
          {"body_box_origin", StoredPointToJson(casing.body_box_origin)},
          {"mesh_shift", StoredPointToJson(casing.mesh_shift)},
          {"proj_dir", Vec3ToJson(casing.proj_dir)},
          {"has_mesh_shift", casing.has_mesh_shift},
          {"has_proj_dir", casing.has_proj_dir},
          {"lens_diameter", casing.lens_diameter},
          {"lens_protrusion", casing.lens_protrusion},
          {"body", CasingBodyToJson(sizes.Body)},
          {"lens", CasingLensToJson(sizes.Lens)}};
}

// Both keys must be present, but either may be null, which reaches the engine as a null pointer.
// The optionals are locals because the engine is handed pointers into them.
Json AnswerDbModelPlacement(const Json& input) {
  const std::optional<ModelMesh> body = ReadModelMeshJson(input.at("body"));
  const std::optional<ModelMesh> lens = ReadModelMeshJson(input.at("lens"));
  ProjectorSettings placed;
  ApplyDbModelPlacement(placed, body ? &*body : nullptr, lens ? &*lens : nullptr);
  Json answer = PlacementToJson(placed);
  // The two extra members exist just when the engine chose the substitute lens, so a reader should
  // look at "fallback_lens" before asking for them.
  if (placed.FallbackLens) {
    answer["fallback_lens_params"] = CasingLensToJson(placed.FallbackLensParams);
    answer["fallback_lens_frame"] = FallbackLensFrameToJson(placed.FallbackLensParams);
  }
  return answer;
}

}  // namespace kavel

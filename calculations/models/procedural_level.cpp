// Level L6: the meshes of the part objects and the assembled custom projector, as the host builds
// them in a scratch document. Metres, in the frame of the 3D models.
#include <algorithm>
#include <stdexcept>
#include <string>

#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/models/casing_json.h"
#include "calculations/models/mesh_probe.h"
#include "calculations/models/model_placement.h"
#include "calculations/scratch/objects.h"
#include "calculations/vector_json.h"
#include "host/scene/document.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/base/part_objects.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {
namespace {

// A generator that can be given parameters and built.
class ScratchObject {
 public:
  ScratchObject(std::int32_t type, const char* refusal)
      : scene_(AllocScratchScene(type, refusal)) {}

  // Gives the object's own container rather than a copy, so values set through it need no storing
  // back. They show in the mesh after the next Build.
  host::BaseContainer& Data() { return *scene_.object.GetDataInstance(); }

  // Returns the object's cache after that many evaluations, or null.
  const host::BaseObject* Build(int evaluations) {
    // The parameters were written straight into the container, so the object is marked dirty to
    // have the passes rebuild it from them. Once is enough, since nothing is written between the
    // passes.
    scene_.object.SetDirty(host::DIRTYFLAGS_DATA);
    for (int i = 0; i < evaluations; ++i) scene_.document->ExecutePasses();
    return scene_.object.GetCache();
  }
  // Null when there is no cache or when the cache is not a polygon object, so callers test it
  // before probing. The mesh belongs to the scratch scene: use it while this object lives and
  // before building again.
  const host::PolygonObject* BuildMesh() { return AsMesh(Build(2)); }

 private:
  ScratchScene scene_;
};

// Both defaults are empty objects, so an input without "_probe", or without an entry for this
// mesh, asks for no single vertices, faces or uvs and still gets the counts and bounds.
Json ProbeOf(const Json& input, const char* mesh) {
  return input.value("_probe", Json::object()).value(mesh, Json::object());
}

// Sets the parameters first and builds once, because the mesh reflects what the container holds at
// the time of the build. Segments default to 24 and bend segments to 1. Without a mesh the answer
// is JSON null.
Json AnswerLensMesh(const Json& input) {
  const Json& sizes = input.at("lens");
  const std::int32_t segments = JsonIntegerOr(input, "segments", 24);
  const std::int32_t bend_segments = JsonIntegerOr(input, "bend_segments", 1);
  const LensShape type{JsonIntegerAt(sizes, "type")};
  const LensPreset preset = LensPresetFromJson(sizes);

  ScratchObject lens(kLensObject, "no Lens Generator");
  Set(lens.Data(), LENS_TYPE, type);
  Set(lens.Data(), LENS_DIAMETER, preset.Diameter);
  Set(lens.Data(), LENS_L1, preset.L1);
  Set(lens.Data(), LENS_L2, preset.L2);
  Set(lens.Data(), LENS_L3, preset.L3);
  Set(lens.Data(), LENS_SEGMENTS, segments);
  Set(lens.Data(), LENS_BEND_SEGMENTS, bend_segments);
  const host::PolygonObject* mesh = lens.BuildMesh();
  if (mesh == nullptr) return nullptr;
  const Json geometry = MeshProbeJson(*mesh, ProbeOf(input, "geometry"));
  return {{"glass_first_face", GlassFirstFace(*mesh)},
          {"smooth_angle_deg", SmoothAngleDegrees(*mesh)},
          {"geometry", geometry}};
}

// A size that is left out is set to 0 explicitly, so the generator's own default never takes its
// place. Without a mesh the answer is JSON null, as for the lens.
Json AnswerFrameMesh(const Json& input) {
  ScratchObject frame(kFrameObject, "no Frame");
  Set(frame.Data(), FRAME_WIDTH, LengthOr(input, "width", 0));
  Set(frame.Data(), FRAME_HEIGHT, LengthOr(input, "height", 0));
  Set(frame.Data(), FRAME_DEPTH, LengthOr(input, "depth", 0));
  Set(frame.Data(), FRAME_BAR, LengthOr(input, "thickness", 0));
  const host::PolygonObject* mesh = frame.BuildMesh();
  if (mesh == nullptr) return nullptr;
  const Json geometry = MeshProbeJson(*mesh, ProbeOf(input, "geometry"));
  return {{"smooth_angle_deg", SmoothAngleDegrees(*mesh)}, {"geometry", geometry}};
}

// Fills a container of its own, which AnswerGateMesh merges into the object. Bad input therefore
// throws before a scratch scene is allocated.
host::BaseContainer ReadGateParameters(const Json& params) {
  host::BaseContainer data;
  Set(data, OPENBOX_WIDTH, LengthOr(params, "width", 100));
  Set(data, OPENBOX_HEIGHT, LengthOr(params, "height", 100));
  Set(data, OPENBOX_DEPTH, LengthOr(params, "depth", 100));
  Set(data, OPENBOX_SHIFT_X, LengthOr(params, "offset_right", 0));
  Set(data, OPENBOX_SHIFT_Y, LengthOr(params, "offset_up", 0));
  Set(data, OPENBOX_SLIDE, params.value("show_slide", true));
  const bool collar = params.value("collar", false);
  for (std::size_t i = 0; i < std::size(OPENBOX_CORNERS); ++i) {
    // The corners are read just when there is a collar, and then the list must have an entry for
    // each corner parameter, or `at` throws. Without a collar they are written as zero vectors.
    const host::Vector corner =
        collar ? ParseVectorJson(params.at("cone_corners").at(i)) : host::Vector();
    // Turns the axes as well as scaling: x goes to y, y to z, and z to x with its sign reversed. A
    // corner (1, 2, 3) becomes (-3, 1, 2) before the scale to host units.
    Set(data, OPENBOX_CORNERS[i], host::Vector(-corner.z, corner.x, corner.y) * kHostUnitsPerMetre);
  }
  const Json scale = params.value("collar_scale", Json());
  // A missing scale, a null and anything else that is not a number count as 1. A given 0 is a
  // number and stays 0.
  Set(data, OPENBOX_CORNER_SCALE, scale.is_number() ? scale.get<double>() : 1);
  return data;
}

// Where the lens and the frame answer null without a mesh, the gate answers with zero counts and a
// slide face of -1, so a reader finds the same two keys either way.
Json AnswerGateMesh(const Json& input) {
  const host::BaseContainer parameters = ReadGateParameters(input.at("params"));
  ScratchObject box(kOpenBoxObject, "no OpenBox");
  box.Data().Merge(parameters);
  const host::PolygonObject* mesh = box.BuildMesh();
  if (mesh == nullptr) {
    return {{"slide_face", -1}, {"geometry", {{"face_count", 0}, {"vertex_count", 0}}}};
  }
  const Json geometry = MeshProbeJson(*mesh, ProbeOf(input, "geometry"));
  return {{"slide_face", LastSelectedFace(*mesh, kSlideSelection)}, {"geometry", geometry}};
}

CasingParametersCm ReadCasing(const Json& input) {
  const Json& body = input.at("body");
  return CasingParametersFromJson(body, input.at("lens"));
}

Json CasingToJson(const CasingParametersCm& casing) {
  return {{"body", CasingBodyToJson(casing.Body)}, {"lens", CasingLensToJson(casing.Lens)}};
}

// Applies the engine's limits directly to the centimetres, without a host object.
// AnswerClampCasing gets its figures by way of a built projector instead.
Json AnswerSanitize(const Json& input) {
  CasingParametersCm casing = ReadCasing(input);
  ClampBodyAndLensCm(casing);
  return CasingToJson(casing);
}

Json AnswerCasingFrame(const Json& input) {
  const CasingParametersCm casing = ReadCasing(input);
  return LensExitToJson(casing, ScaledLensExitCm(casing));
}

// Calls `visit(parameter, field)` for each real number of a custom projector's casing.
template <class Casing, class Visit>
void ForEachNumber(Casing& casing, const Visit& visit) {
  // One list serves both directions: with a constant casing the visitor receives values to store,
  // and with a mutable one it receives references to fill. A real parameter added here is thus
  // both written and read back. The lens type is an integer, so the callers handle it separately.
  visit(CUSTOM_BODY_WIDTH, casing.Body.Width);
  visit(CUSTOM_BODY_HEIGHT, casing.Body.Height);
  visit(CUSTOM_BODY_DEPTH, casing.Body.Depth);
  visit(CUSTOM_LENS_OFFSET_X, casing.Body.LensOffsetX);
  visit(CUSTOM_LENS_OFFSET_Y, casing.Body.LensOffsetY);
  visit(CUSTOM_LENS_DIAMETER, casing.Lens.Diameter);
  visit(CUSTOM_LENS_L1, casing.Lens.L1);
  visit(CUSTOM_LENS_L2, casing.Lens.L2);
  visit(CUSTOM_LENS_L3, casing.Lens.L3);
  visit(CUSTOM_LENS_ROTATION, casing.Lens.RotationDeg);
}

// The object has yet to be built with this casing.
ScratchObject MakeScratchCustomProjector(const CasingParametersCm& casing) {
  ScratchObject projector(kProjectorObject, "no projector generator");
  // This evaluation runs on the default parameters and its cache is ignored. The casing is written
  // afterwards, as a change to a projector that has already been evaluated once.
  projector.Build(1);
  host::BaseContainer& data = projector.Data();
  Set(data, PROJECTOR_KIND, ProjectorKind::kCustom);
  Set(data, CUSTOM_LENS_TYPE, static_cast<std::int32_t>(casing.Lens.Type));
  ForEachNumber(casing, [&](const Param<double>& param, double value) { Set(data, param, value); });
  return projector;
}

// Passes given to a projector after its casing is written, before its parameters or its cache are
// read. The single part objects make do with the two of BuildMesh.
constexpr int kEvaluationsToSettle = 3;

// Writes the casing as given, lets the projector evaluate, then reads the same parameters back, so
// the answer shows what the object itself kept. Reading before the build would merely return the
// input.
Json AnswerClampCasing(const Json& input) {
  ScratchObject projector = MakeScratchCustomProjector(ReadCasing(input));
  projector.Build(kEvaluationsToSettle);
  const host::BaseContainer& data = projector.Data();
  CasingParametersCm kept;
  kept.Lens.Type = LensShape{Get(data, CUSTOM_LENS_TYPE)};
  ForEachNumber(kept, [&](const Param<double>& param, double& value) { value = Get(data, param); });
  return CasingToJson(kept);
}

// Looks through the direct children and returns the first with that name, or null. Deeper
// descendants are not searched.
const host::BaseObject* FindChildByName(const host::BaseObject& parent, const host::String& name) {
  const host::BaseObject* child = parent.GetDown();
  while (child != nullptr && child->GetName() != name) child = child->GetNext();
  return child;
}

Json AnswerAssembly(const Json& input) {
  const CasingParametersCm casing = ReadCasing(input);
  // A negative angle counts as none in the frame below, so the projector gets none either.
  CasingParametersCm built = casing;
  // An angle of -15 becomes 0 and one of 400 becomes 360. `casing` keeps the given angle, because
  // the exit frame below is calculated from it and not from the built projector.
  built.Lens.RotationDeg = std::clamp(casing.Lens.RotationDeg, 0.0, 360.0);
  ScratchObject projector = MakeScratchCustomProjector(built);
  const host::BaseObject* root = projector.Build(kEvaluationsToSettle);
  if (root == nullptr) throw std::runtime_error("no cache");

  const LensExitFrame exit = ScaledLensExitCm(casing);
  const host::Vector exit_point = ToHostVector(exit.LensExit);
  const Json direction = ModelDirectionToJson(ToHostVector(exit.ExitDir));
  Json assembly = {{"proj_dir", direction},
                   {"mesh_shift", ModelPointToJson(-exit_point)},
                   {"frame", LensExitToJson(casing, exit)}};

  // The parts are reported where they stand before the lens exit is moved to the origin.
  const host::Matrix unshift = {.off = exit_point};
  // Undoes the shift reported as "mesh_shift": the part's own matrix applies first, then the exit
  // point is added. With the exit at (0, 0, 20), a body standing at (0, 0, -20) is reported at the
  // origin. A part that is not found leaves its key out of the answer.
  if (const host::PolygonObject* body = AsMesh(FindChildByName(*root, "Body (Custom)"))) {
    assembly["body"] = MeshProbeJson(*body, ProbeOf(input, "body"), unshift * body->GetMl());
  }
  const host::BaseObject* lens = FindChildByName(*root, "Lens");
  // The lens child holds its mesh in its own cache, so two local matrices count: the mesh's within
  // the lens, then the lens's within the projector. Leaving either out would misplace the lens
  // whenever that matrix is not the identity.
  if (const host::PolygonObject* mesh = lens != nullptr ? AsMesh(lens->GetCache()) : nullptr) {
    const Json geometry =
        MeshProbeJson(*mesh, ProbeOf(input, "lens"), unshift * lens->GetMl() * mesh->GetMl());
    assembly["lens"] = {{"exit_point", ModelPointToJson(exit_point)},
                        {"exit_dir", direction},
                        {"glass_first_face", GlassFirstFace(*mesh)},
                        {"geometry", geometry}};
  }
  return assembly;
}

// The handlers share one signature, a JSON input to a JSON answer, which lets one lookup serve
// them. The last two come from the model placement and use no scratch scene.
constexpr Calculation kCalculations[] = {
    {"BuildProceduralLensMesh", AnswerLensMesh},
    {"BuildTubeFrameMesh", AnswerFrameMesh},
    {"BuildProjectionGate", AnswerGateMesh},
    {"SanitizeProceduralCasing", AnswerSanitize},
    {"ResolveProceduralCasingFrame", AnswerCasingFrame},
    {"ClampCustomCasingParameters", AnswerClampCasing},
    {"BuildProceduralAssembly", AnswerAssembly},
    {"ResolveProceduralDbCasing", AnswerProceduralDbCasing},
    {"ResolveDbModelPlacement", AnswerDbModelPlacement},
};

}  // namespace

Json ParityLevelL6(const std::string& name, const Json& input) {
  return Calculate(kCalculations, "unknown or Blender-only function: ", name, input);
}

}  // namespace kavel

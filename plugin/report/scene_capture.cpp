/*
 * Turns a host document into the plain figures of a ReportScene. CaptureReportScene evaluates the
 * document, takes a snapshot of each projector and passes it to CaptureProjector, which adds the
 * equipment, the beam and the machines. The camera choices are then built from the finished
 * projectors, and the plan hash comes last because it reads the filled scene. Figures that are not
 * known stay empty optionals, so that they are not mistaken for a real zero.
 */
#include "plugin/report/scene_capture.h"

#include "engine/catalogue/labels.h"
#include "engine/catalogue/manifest.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/host_values.h"
#include "plugin/base/scene_walk.h"
#include "plugin/projector/projector.h"
#include "plugin/report/plan_hash.h"

namespace kavel {
namespace {

// Zero and negative figures count as not stated: 0 gives an empty optional, 12000 comes back as
// 12000.
std::optional<double> Stated(double figure) {
  return figure > 0 ? std::optional(figure) : std::nullopt;
}

// The pixels on the picture, which a quad-pixel drive doubles each way.
std::optional<ReportResolution> ResolutionOf(const host::BaseContainer& data) {
  // Both sides must be positive: 1920 x 0 gives no resolution at all, not half of one.
  const ReportResolution pixels = {Get(data, COMPUTED_MATRIX_WIDTH),
                                   Get(data, COMPUTED_MATRIX_HEIGHT)};
  return pixels.width > 0 && pixels.height > 0 ? std::optional(pixels) : std::nullopt;
}

void ReadEquipment(const host::BaseContainer& data, ReportProjector& projector) {
  if (IsCustom(data)) {
    projector.model = "Custom";
    projector.resolution = ResolutionOf(data);
    projector.rated_lumens = Stated(Get(data, CUSTOM_LUMENS));
    return;
  }
  // Held until the function ends, since `lens` below is a plain pointer obtained from this
  // database.
  const std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
  ProjectorSettings figures;
  ReadDatabaseOptics(data, figures);
  if (database == nullptr || !figures.FromDatabase) return;
  projector.model = AutoNameOfContainer(data).head;
  // In place of a lens that is not listed for the model, the figures are those of another one.
  const std::int32_t chosen = Get(data, PROJECTOR_LENS);
  // A choice below 1 accepts whatever lens the figures have. With a choice of 7 and figures for
  // lens 9, the lens stays unnamed, but the other figures are still filled in.
  const bool is_listed = figures.HasRelation && (chosen < 1 || chosen == figures.IdLens);
  const LensRow* lens = is_listed ? database->FindLens(figures.IdLens) : nullptr;
  if (lens != nullptr && HasMountedLens(data)) projector.lens = LabelOr(lens->Label, lens->Ref);
  projector.resolution = ResolutionOf(data);
  projector.rated_lumens = Stated(figures.Lumens);
  projector.power_w = Stated(figures.PowerNormal220);
  projector.weight_kg = Stated(figures.Weight);
}

// The width follows from the throw, so that the figures of a row always agree.
ReportBeam BeamOf(const ProjectorCone& cone) {
  // The throw ratio is distance over width, and `aspect` is height over width: a distance of 600
  // at a ratio of 1.5 gives a width of 400, and an aspect of 0.5625 then a height of 225. `tr`
  // must not be zero.
  const double width = cone.d_scr / cone.tr;
  return {cone.d_scr, width, width * cone.aspect, cone.tr, cone.lumens};
}

ReportMachine MachineOf(const StackUnitSnapshot& unit) {
  return {.row = unit.row,
          .column = unit.column,
          .position = ToVector3D(unit.position),
          .shift_h = unit.shift_h,
          .shift_v = unit.shift_v,
          .residual_h = unit.residual_h,
          .residual_v = unit.residual_v,
          .miss_distance = unit.miss_distance};
}

// The scene goes on with stand-ins for the figures of a missing model. Nobody must build from them.
void ForgetStandIns(ReportProjector& projector) {
  // The beam keeps its distance, width and throw ratio.
  if (projector.beam) projector.beam->height = projector.beam->lumens = std::nullopt;
  for (ReportMachine& machine : projector.machines) machine.shift_v.reset();
  // A lone projector stops here and keeps its position and horizontal shift. In a rig, both are
  // dropped together with the pitches, while the rows and columns stay.
  if (!projector.rig) return;
  projector.rig->vertical_pitch = projector.rig->horizontal_pitch = std::nullopt;
  for (ReportMachine& machine : projector.machines) {
    machine.position.reset();
    machine.shift_h.reset();
  }
}

ReportProjector CaptureProjector(const host::BaseObject& object,
                                 const ProjectorSnapshot& snapshot) {
  ReportProjector projector = {.id = ProjectorCameraId(object),
                               .name = object.GetName().Utf8(),
                               .lit = ThrowsLight(&object) && IsShownAnywhere(object),
                               .shift_checked = snapshot.region_has_area,
                               .lens_offset_h = snapshot.lens_offset_h,
                               .lens_offset_v = snapshot.lens_offset_v};
  ReadEquipment(object.Data(), projector);

  projector.angles = {snapshot.angles.heading, snapshot.angles.pitch, snapshot.angles.bank};
  // Without a cone the beam stays empty, and the projector is still part of the scene.
  if (const std::optional<ProjectorCone> cone = ReadGeneratorLightSource(&object)) {
    projector.beam = BeamOf(*cone);
  }

  if (snapshot.multi) {
    // Set only for a stack. The units of a single projector are still listed by the loop below.
    projector.rig = {snapshot.rows, snapshot.columns, snapshot.vertical_pitch,
                     snapshot.horizontal_pitch, snapshot.fits};
  }
  for (const StackUnitSnapshot& unit : snapshot.units) {
    projector.machines.push_back(MachineOf(unit));
  }
  // This has to follow the beam, the rig and the machines, because it clears what they filled in;
  // an earlier call would find nothing to clear.
  if (projector.model.empty()) ForgetStandIns(projector);
  return projector;
}

std::vector<CameraChoice> UserCameras(const host::BaseDocument& document) {
  std::vector<CameraChoice> cameras;
  for (const host::BaseObject& object : SceneWalk(document)) {
    if (object.GetType() != host::Ocamera || IsMappingCamera(object)) continue;
    cameras.push_back({SceneCameraId(object), object.GetName().Utf8()});
  }
  return cameras;
}

}  // namespace

ReportScene CaptureReportScene(host::BaseDocument& document) {
  document.ExecutePasses();  // or a document that was just loaded would still have no beams
  ReportScene scene = {.document_name = document.GetFile().filename().string()};
  if (GetProjectorDatabase() != nullptr) {
    scene.database_version = InstalledDatabaseVersion(GetProjectorDatabasePath());
  }
  for (const host::BaseObject* object : CollectSceneProjectors(&document)) {
    // An object that yields no snapshot is passed over, so the scene can hold fewer projectors
    // than were collected.
    if (const std::optional<ProjectorSnapshot> snapshot = SnapshotProjectorForReport(object)) {
      scene.projectors.push_back(CaptureProjector(*object, *snapshot));
    }
  }
  scene.cameras = ListCameraChoices(scene.projectors, UserCameras(document));
  // Whatever should count towards the plan must be in the scene before this line. ReportRender
  // shows a picture only beside its own plan, so this value decides whether older pictures still
  // fit.
  scene.plan = HashPlan(document, scene);
  return scene;
}

// The id serves in two roles: CheckViews passes it both as the camera of a view and as the
// projector whose test pattern is shown.
std::string ProjectorCameraId(const host::BaseObject& projector) {
  return MakeCameraId(kProjectorCameraPrefix, HashObjectIdentity(&projector));
}

std::string SceneCameraId(const host::BaseObject& camera) {
  return MakeCameraId(kSceneCameraPrefix, camera.GetGUID());
}

}  // namespace kavel

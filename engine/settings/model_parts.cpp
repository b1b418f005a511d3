// Fills in the frame and accessories of a projector's settings.
#include "engine/catalogue/stack_frames.h"
#include "engine/math/units.h"
#include "engine/placement/choice_ids.h"
#include "engine/settings/catalogue_fill.h"
#include "engine/settings/shared_meshes.h"

namespace kavel {
namespace {

void CopyFrame(const FrameChoice& frame, ProjectorSettings& settings) {
  settings.HasFrame = true;
  settings.FrameIdAccessory = frame.IdAccessory;
  settings.FrameLabel = frame.Label;
  settings.FrameIdFrameType = frame.IdFrameType;
  settings.FrameStackMaxTableMount = frame.StackMaxTableMount;
  settings.FrameStackMaxCeilingMount = frame.StackMaxCeilingMount;
  settings.FrameStackHeight = frame.StackHeight;
  settings.FrameWeight = frame.Weight;
  settings.FrameConflictType = frame.ConflictType;
  settings.FrameMaterialId = frame.IdPbrMaterial;
  settings.FrameHasMesh = frame.HasFaces;
  // Without bounds the size stays as it was, which is the zero that ReadModelParts has just set.
  if (!frame.HasBounds) return;
  settings.FrameSize = Vector3D{frame.Size[0], frame.Size[1], frame.Size[2]} * kCentimetresPerMetre;
}

}  // namespace

void ReadModelParts(const ProjectorDatabase& database, const ProjectorChoices& choices,
                    ProjectorSettings& settings, bool load_meshes) {
  const StackSetup setup =
      ResolveStackSetup(database, choices.model, choices.lens,
                        ResolveStackFrameChoice(choices.frame, choices.custom_frame),
                        {DatabaseIdFromChoiceId(choices.accessory)});
  // Loading is separate from existing: without `load_meshes` a part still records that it has a
  // mesh, but gets the shared empty one, so the pointer is never null.
  const auto mesh_of = [&](bool exists, const std::string& model) {
    return exists && load_meshes ? SharedMeshOf(database, model) : SharedNone<MeshArrays>();
  };
  const auto part_of = [&](const MountedAccessory& mounted) {
    return ModelPart{mounted.IdAccessory,  mounted.Label,
                     mounted.ConflictType, mounted.IdPbrMaterial,
                     mounted.HasMesh,      mesh_of(mounted.HasMesh, mounted.Model3DName)};
  };

  // The settings may hold an earlier frame, and CopyFrame runs only if a new one is found. Without
  // this reset the old frame would seem to be mounted still. The other frame fields may keep old
  // values, as they count only while HasFrame is set.
  settings.HasFrame = settings.FrameHasMesh = false;
  settings.FrameSize = {};
  if (setup.Frame.Found) CopyFrame(setup.Frame, settings);
  // Must follow CopyFrame, which sets the flag read here. Without a frame this also drops the
  // earlier mesh.
  settings.FrameMesh = mesh_of(settings.FrameHasMesh, setup.Frame.Model3DName);

  settings.Caps.clear();
  for (const MountedAccessory& cap : setup.Caps) settings.Caps.push_back(part_of(cap));
  settings.HasHandAccessory = !setup.HandAccessories.empty();
  // Only the first hand accessory is kept. With none, an empty part replaces the one from an
  // earlier fill.
  settings.HandAccessory =
      settings.HasHandAccessory ? part_of(setup.HandAccessories.front()) : ModelPart();
  settings.Clashing = setup.Clashing;
}

}  // namespace kavel

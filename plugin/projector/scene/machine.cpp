/*
 * Builds the body, lens, chassis and accessories of one machine and paints them. A Layout is
 * worked out first, in one of three ways: from custom parameters, from a catalogue record, or from
 * plain substitute values when there is no record. The part makers then read positions and sizes
 * from that Layout alone, so the parts fit together whichever source was used. ProjectionDirection
 * and LensOverhang derive their answers from the same Layout and stay in step with the visible
 * machine.
 */
#include "plugin/projector/scene/machine.h"

#include <cmath>

#include "engine/placement/choice_ids.h"
#include "plugin/base/host_colours.h"
#include "plugin/base/host_values.h"
#include "plugin/base/part_objects.h"
#include "plugin/base/scene_objects.h"
#include "plugin/projector/parameters/casing_key.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/scene/group_nulls.h"
#include "plugin/projector/scene/part_materials.h"

namespace kavel {
namespace {

using Part = host::Owned<host::BaseObject>;

constexpr double kBodyPhongDegrees = 80;
constexpr double kLensPhongDegrees = 70;
constexpr double kShortestBarrel = 0.001;
constexpr double kUsualFrameBar = 3;

// The lens of a model that the catalogue lacks.
LensPreset ReadSubstituteLens(const host::BaseContainer& data) {
  return {.Type = LensShape{Get(data, CUSTOM_LENS_TYPE)},
          .Diameter = PositiveOr(data, CUSTOM_LENS_DIAMETER, kUsualLens.Diameter),
          .L1 = std::fmax(Get(data, CUSTOM_LENS_L1), kShortestBarrel),
          .L2 = std::fmax(Get(data, CUSTOM_LENS_L2), kShortestBarrel),
          .L3 = std::fmax(Get(data, CUSTOM_LENS_L3), kShortestBarrel)};
}

// Where a machine's parts go, and the sizes of those that are not catalogue meshes.
struct Layout {
  host::Vector origin;  // of the coordinates that the meshes are modelled in
  host::Vector size;    // of the body
  host::Vector face;    // the middle of the body's lens face
  host::Vector centre;  // of the body
  CasingParametersCm casing;
  LensExitFrame exit;
  host::Vector mount;                   // the point that the lens centre is measured from
  host::Vector direction = {0, 0, -1};  // in which the body projects

  host::Vector HalfDepth() const { return {0, 0, size.z / 2}; }
  // Call it after `origin` is final, because the mount is copied from there. Of the exit frame it
  // fills in just L1Eff.
  void UsePlainLens(const LensPreset& lens) {
    casing.Lens = lens;
    exit.L1Eff = lens.L1;
    mount = origin;
  }
};

Layout CustomLayout(const host::BaseContainer& data) {
  Layout layout;
  layout.size = CustomBodySize(data);
  layout.casing = ReadCustomCasing(data);
  layout.exit = ScaledLensExitCm(layout.casing);
  // The casing is computed in its own coordinates, and moving everything by minus the exit point
  // puts the exit on the root's origin. With an exit at z = -5 the face lies at z = 5, and a body
  // 40 cm deep has its centre at z = 25.
  layout.origin = layout.face = layout.mount = -ToHostVector(layout.exit.LensExit);
  layout.centre = layout.face + layout.HalfDepth();
  layout.direction = ToHostVector(layout.exit.ExitDir);
  return layout;
}

Layout CatalogueLayout(const ProjectorSettings& model) {
  Layout layout;
  // Comes first, since the face, centre and mount below are all shifted by it. Without a mesh
  // shift the origin stays at zero.
  if (model.HasMeshShift) layout.origin = ToHostVector(model.MeshShift);
  layout.size = ToHostVector(model.BodySize);
  layout.face = ToHostVector(model.BodyBoxOrigin) + layout.origin;
  layout.centre =
      (model.HasBodyCenter ? ToHostVector(model.BodyCenter) : layout.HalfDepth()) + layout.origin;
  if (model.BuildLens) {
    layout.casing = {model.CasingBody, model.CasingLens};
    layout.exit = model.CasingExit;
    layout.mount = ToHostVector(model.Mount) + layout.origin;
  } else {
    layout.UsePlainLens(model.FallbackLensParams);
  }
  // Taken as stored, at whatever length; ProjectionDirection normalises it. Otherwise the default
  // along negative z remains.
  if (model.HasProjDir) layout.direction = ToHostVector(model.ProjDir);
  return layout;
}

Layout SubstituteLayout(const host::BaseContainer& data) {
  Layout layout;
  layout.size = CustomBodySize(data);
  layout.centre = layout.HalfDepth();
  layout.UsePlainLens(ReadSubstituteLens(data));
  return layout;
}

Layout LayoutOf(const host::BaseContainer& data, const ProjectorSettings* model) {
  // The custom test precedes the one for the record, so a custom projector is laid out from its
  // own parameters even if a record is passed.
  if (IsCustom(data)) return CustomLayout(data);
  return model != nullptr ? CatalogueLayout(*model) : SubstituteLayout(data);
}

Part Named(Part part, const host::String& name) {
  if (part != nullptr) part->SetName(name);
  return part;
}

Part MakeMesh(const SharedMesh& mesh, const host::Vector& position, double phong_degrees) {
  Part part = MakePolygonObjectFromArrays(*mesh);
  if (part == nullptr) return nullptr;
  part->SetRelPos(position);
  AddPhongTag(*part, phong_degrees);
  return part;
}

// Each step runs when the one before gave nothing: the catalogue mesh, then the procedural body,
// then a cube. The result may therefore be a different object type, which the painting functions
// check before they use faces.
Part MakeBody(const Layout& layout, const ProjectorSettings* model) {
  Part body;
  if (model != nullptr && model->HasBodyMesh) {
    body = MakeMesh(model->BodyMesh, layout.origin, kBodyPhongDegrees);
  }
  if (body == nullptr) body = MakeProceduralBodyObject(layout.size, layout.face);
  // Centre minus half the depth is the middle of the front: a centre at z = 25 and a depth of 40
  // give z = 5.
  if (body == nullptr) body = MakeBodyCube(layout.size, layout.centre - layout.HalfDepth());
  return body;
}

Part MakeLens(const Layout& layout, const ProjectorSettings* model) {
  // BuildLens takes precedence over a lens mesh, because the layout then holds the casing and exit
  // that the generator needs.
  if (model != nullptr && model->HasLensMesh && !model->BuildLens) {
    return Named(MakeMesh(model->LensMesh, layout.origin, kLensPhongDegrees), "Lens");
  }
  return MakeLensGeneratorObject(layout.casing, layout.exit, layout.mount);
}

Part MakeCustomFrame(const host::BaseContainer& data, const Layout& layout) {
  Part frame = Named(host::BaseObject::Alloc(kFrameObject), "Chassis (Custom)");
  if (frame == nullptr) return nullptr;
  const host::Vector usual = layout.size * kFrameToBody;
  // Each measure falls back separately, so a user can set the width alone and keep the height and
  // depth derived from the body.
  Set(*frame, FRAME_WIDTH, PositiveOr(data, CUSTOM_FRAME_WIDTH, usual.x));
  Set(*frame, FRAME_HEIGHT, PositiveOr(data, CUSTOM_FRAME_HEIGHT, usual.y));
  Set(*frame, FRAME_DEPTH, PositiveOr(data, CUSTOM_FRAME_DEPTH, usual.z));
  Set(*frame, FRAME_BAR, PositiveOr(data, CUSTOM_FRAME_TUBE_DIAMETER, kUsualFrameBar));
  frame->SetRelPos(layout.centre);
  return frame;
}

Part MakeChassis(const host::BaseObject& projector, const Layout& layout,
                 const ProjectorSettings* model) {
  // The custom choice is tested before the record, so it also works for a projector that has none.
  // A null result below simply means a machine without a chassis.
  if (EffectiveFrameChoice(projector.Data()) == kCustomFrameChoice) {
    return MakeCustomFrame(projector.Data(), layout);
  }
  if (model == nullptr || !model->HasFrame || !model->FrameHasMesh) return nullptr;
  Part chassis = Named(MakeMesh(model->FrameMesh, layout.origin, kBodyPhongDegrees), "Chassis");
  if (chassis != nullptr) PaintPart(*chassis, projector, model->FrameMaterialId);
  return chassis;
}

// Null when no accessory has a mesh.
Part MakeAccessories(const host::BaseObject& projector, const Layout& layout,
                     const ProjectorSettings& model) {
  Part group;
  // The group is created with the first accessory that yields a mesh, so an empty null is never
  // left in the scene. The parts sit at zero because the group already carries the layout's
  // origin; adding it to both would shift them twice.
  const auto add = [&](const ModelPart& accessory) {
    if (!accessory.HasMesh) return;
    Part part = Named(MakeMesh(accessory.Mesh, {}, kBodyPhongDegrees), accessory.Label);
    if (part == nullptr) return;
    if (group == nullptr) group = MakeGroupNull("Accessories", layout.origin);
    if (group == nullptr) return;
    // Painting has to come before the insertion, which moves the part out of `part`.
    PaintPart(*part, projector, accessory.IdPbrMaterial, ToHostColour(model.MaterialColour));
    group->InsertLast(std::move(part));
  };
  for (const ModelPart& cap : model.Caps) add(cap);
  if (model.HasHandAccessory) add(model.HandAccessory);
  return group;
}

}  // namespace

host::Vector ProjectionDirection(const host::BaseContainer& data, const ProjectorSettings* model) {
  const host::Vector direction = LayoutOf(data, model).direction;
  // A vector shorter than 1e-10 has no usable direction, and normalising it would divide by almost
  // zero; the default (0, 0, -1) is used instead.
  return SquaredLength(direction) < 1e-20 ? Layout().direction : Normalized(direction);
}

double LensOverhang(const host::BaseContainer& data, const ProjectorSettings* model) {
  // What remains is the plain lens, from a record without a lens mesh or from the substitute
  // values.
  if (IsCustom(data) || (model != nullptr && (model->BuildLens || model->HasLensMesh))) return 0;
  const Layout layout = LayoutOf(data, model);
  // The barrel runs from the mount towards negative z, and the root's origin is at zero. A length
  // of 12 on a mount at z = 3 reaches 9 past it; on a mount at z = 15 it ends before the origin,
  // and the result is 0.
  return std::fmax(layout.exit.L1Eff - layout.mount.z, 0);
}

bool HasLens(const host::BaseContainer& data) {
  return IsCustom(data) || HasMountedLens(data);
}

Machine BuildMachine(host::BaseObject& projector, const ProjectorSettings* model) {
  const host::BaseContainer& data = projector.Data();
  const Layout layout = LayoutOf(data, model);
  // Selects the lit materials. It needs a lens as well as a working lamp, so a body without a lens
  // is painted as unlit.
  const bool lit = HasLens(data) && ThrowsLight(&projector);

  Machine machine;
  machine.body = Named(MakeBody(layout, model), IsCustom(data) ? "Body (Custom)" : "Body");
  if (HasLens(data)) machine.lens = MakeLens(layout, model);
  machine.chassis = MakeChassis(projector, layout, model);
  // A record decides the materials when there is one. A projector that is neither custom nor in
  // the catalogue keeps its parts unpainted.
  if (model != nullptr) {
    machine.accessories = MakeAccessories(projector, layout, *model);
    if (machine.body != nullptr) PaintCatalogueBody(*machine.body, projector, *model, lit);
    if (machine.lens != nullptr) PaintCatalogueLens(*machine.lens, projector, *model, lit);
  } else if (IsCustom(data)) {
    if (machine.body != nullptr) PaintCustomBody(*machine.body, projector);
    if (machine.lens != nullptr) PaintCustomLens(*machine.lens, projector, lit);
  }
  return machine;
}

}  // namespace kavel

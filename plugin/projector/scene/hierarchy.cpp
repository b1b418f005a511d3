/*
 * Assembles the object tree of a projector, either one machine directly under the root or a grid
 * of copies under unit nulls. Each machine placed adds an Emitter, which records the parent, the
 * picture and, in a stack, the unit's place. Lights and gate boxes come in a second pass over the
 * emitters, because the lights' exclusion list must already name the bodies and lenses of all
 * units.
 */
#include "plugin/projector/scene/hierarchy.h"

#include <utility>

#include "plugin/base/frame_conversions.h"
#include "plugin/projector/optics/stack_footprint.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/projection_box.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/scene/gate_box.h"
#include "plugin/projector/scene/machine.h"
#include "plugin/projector/scene/projection_light.h"

namespace kavel {
namespace {

struct Tree {
  host::BaseObject& root;
  std::vector<Emitter> emitters;
  // The bodies and lenses, which the projector's own lights leave out.
  std::vector<const host::BaseObject*> unlit;
};

// The parts are moved out of `machine`. Since the lens goes in front of the body, the children end
// up as lens, body, chassis, accessories, or with the chassis first for a custom projector.
void AddSingleMachine(Tree& tree, const host::BaseContainer& data, Machine machine) {
  host::BaseObject& root = tree.root;
  tree.unlit.push_back(root.InsertFirst(std::move(machine.body)));
  tree.unlit.push_back(root.InsertFirst(std::move(machine.lens)));
  if (IsCustom(data)) {
    root.InsertFirst(std::move(machine.chassis));
  } else {
    root.InsertLast(std::move(machine.chassis));
  }
  root.InsertLast(std::move(machine.accessories));
  tree.emitters.push_back({.parent = root, .picture = PictureOf(data), .unit = std::nullopt});
}

// The grid lies across the beam, which a bent lens turns away from the body's axes.
void BuildStackUnits(Tree& tree, const host::BaseContainer& data, const Machine& machine,
                     const std::vector<StackFootprintUnit>& units, const BeamFrame& beam) {
  const host::Matrix grid = BeamFrameToHostMatrix(beam);
  for (const StackFootprintUnit& unit : units) {
    const StackUnitPlace place = {unit.row, unit.column};
    host::BaseObject* parent = tree.root.InsertLast(MakeStackUnitNull(place, grid * unit.offset));
    // A unit without its null gets neither parts nor an emitter; the remaining units are still
    // built.
    if (parent == nullptr) continue;

    // Every unit gets clones, and the original parts are never inserted. The caller's Machine
    // still owns them and frees them when the build ends.
    const auto copy = [&](const host::Owned<host::BaseObject>& part, const char* name) {
      host::BaseObject* clone = parent->InsertLast(part != nullptr ? part->GetClone() : nullptr);
      if (clone != nullptr) clone->SetName(name + place.Label());
      return clone;
    };
    tree.unlit.push_back(copy(machine.body, "Stack Body "));
    tree.unlit.push_back(copy(machine.lens, "Stack Lens "));
    copy(machine.chassis, "Stack Chassis ");
    copy(machine.accessories, "Stack Accessories ");

    ProjectionParams picture = PictureOf(data);
    // Replaces the shift from PictureOf with the computed lens centre plus this unit's own share,
    // so each unit throws its own part of the stack's picture.
    picture.shift_h = Get(data, COMPUTED_CENTER_LENS_X) + unit.shift.x;
    picture.shift_v = Get(data, COMPUTED_CENTER_LENS_Y) + unit.shift.y;
    tree.emitters.push_back({.parent = *parent, .picture = picture, .unit = place});
  }
}

// `exclusions` is shared by all lights of a stack.
void BuildProjectionForUnit(host::BaseObject& projector, const host::GeData& exclusions,
                            Emitter& emitter) {
  // With the lamp off `light` stays null, but the box is still made. It is inserted last and
  // therefore precedes the light among the children.
  if (ThrowsLight(&projector)) {
    emitter.light = emitter.parent.InsertFirst(MakeProjectionLight());
    if (emitter.light != nullptr) ExcludeFromLight(*emitter.light, exclusions);
  }
  emitter.box = emitter.parent.InsertFirst(MakeGateBox(projector, emitter.picture));
}

}  // namespace

ProjectionParams PictureOf(const host::BaseContainer& data) {
  const std::int32_t width = Get(data, COMPUTED_MATRIX_WIDTH);
  const std::int32_t height = Get(data, COMPUTED_MATRIX_HEIGHT);
  const Point2 shift = ShiftWithLensCentre(data);
  return {.throw_ratio = OneUnlessPositive(Get(data, PROJECTOR_THROW_RATIO)),
          .aspect = width >= 1 && height >= 1 ? static_cast<double>(height) / width : 1,
          .shift_h = shift.x,
          .shift_v = shift.y};
}

std::vector<Emitter> BuildProjectorHierarchy(host::BaseObject& root, host::BaseObject& projector,
                                             const ProjectorSettings* model,
                                             const BeamFrame& beam) {
  const host::BaseContainer& data = projector.Data();
  const bool active = IsProjectorActive(&projector);
  // An inactive projector gets an empty Machine, whose null parts run through the same code, so a
  // stack still receives its unit nulls.
  Machine machine = active ? BuildMachine(projector, model) : Machine();
  const RigSettings rig = ReadRigSettings(data, model);
  Tree tree = {root, {}, {}};
  if (rig.IsStacked()) {
    BuildStackUnits(tree, data, machine,
                    FitStackFootprint(data, model, rig, Get(data, STACK_FITS), FlooredWidth(data)),
                    beam);
  } else {
    AddSingleMachine(tree, data, std::move(machine));
  }

  if (active && HasLens(data) && !ProjectionBoxSuppressed(&projector)) {
    // Must follow the building of all units: one list serves every light, so no unit's light falls
    // on another unit's body or lens.
    const host::GeData exclusions = ExclusionList(tree.unlit);
    for (Emitter& emitter : tree.emitters) BuildProjectionForUnit(projector, exclusions, emitter);
  }
  // A member of a local object is not moved implicitly on return; without std::move the vector
  // would be copied.
  return std::move(tree.emitters);
}

}  // namespace kavel

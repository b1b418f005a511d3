/*
 * Carries the host's calls on a projector object to the placement, optics, scene and view
 * functions, together with the records that the instance keeps. In an evaluation, Execute runs on
 * both sides of the build: materials first, then the placement, then the host's own call of
 * GetVirtualObjects, and last the work on the built scene. Messages go through Message to
 * HandleMessage and from there to buttons, edits, arrivals and drags. Drawing and handles start
 * from Viewed, which refreshes the record cache before the view code uses it. A Placement is made
 * only once HasContainer has said yes, so a new entry point needs that test too.
 */
#include "plugin/projector/object/projector_generator.h"

#include <memory>

#include "host/loop/events.h"
#include "host/plugins/command_data.h"
#include "host/plugins/registration.h"
#include "plugin/base/configuration_command.h"
#include "plugin/base/held_catalogue.h"
#include "plugin/base/icons.h"
#include "plugin/base/main_jobs.h"
#include "plugin/base/projector_link_hook.h"
#include "plugin/projector/object/description.h"
#include "plugin/projector/object/display_switches.h"
#include "plugin/projector/object/edit_follow_ups.h"
#include "plugin/projector/object/initial_values.h"
#include "plugin/projector/object/parameter_access.h"
#include "plugin/projector/object/storage.h"
#include "plugin/projector/optics/model_rules.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/placement/hold_modes.h"
#include "plugin/projector/placement/move_tracking.h"
#include "plugin/projector/placement/parent_moves.h"
#include "plugin/projector/projector.h"
#include "plugin/projector/rules/stacking.h"
#include "plugin/projector/scene/scene_build.h"
#include "plugin/projector/view/drawing.h"
#include "plugin/projector/view/grabbing.h"
#include "plugin/projector/view/handles.h"

namespace kavel {
namespace {

// The host builds generators at priority 5000.
enum ExecutionStep : std::int32_t {
  // Far ahead of the build, so the materials have been synced by the time that the scene is built.
  kMaterialsStep = 1000,
  // The last priority before the build: a position corrected here is the one that the build of the
  // same pass sees.
  kBeforeBuildStep = 4999,
  // The first priority after it, when the object's cache already holds the new scene.
  kAfterBuildStep = 5001,
};

// The cast is unchecked. It holds because the class is registered with RegisterObjectPlugin, so
// its nodes are objects.
host::BaseObject& AsObject(host::BaseList2D& node) {
  return static_cast<host::BaseObject&>(node);
}

// Asks for the pointer, which can be null, before other code takes the container by reference
// through Data().
bool HasContainer(const host::BaseList2D& node) {
  return node.GetDataInstance() != nullptr;
}

// Only for messages whose data is a DescId, such as MSG_BUTTON and MSG_EDITED; the cast cannot
// tell. A message without data gives 0.
std::int32_t IdIn(const void* message_data) {
  return message_data == nullptr ? 0 : static_cast<const host::DescId*>(message_data)->id;
}

// By the time that it runs, the new projector is the selected one.
void OpenConfigDialogJob() {
  host::CallCommand(kProjectorConfigCommand);
}

}  // namespace

// Without a container there is nowhere to put the initial values, so the node is refused.
bool ProjectorGenerator::Init(host::BaseList2D& node) {
  if (!HasContainer(node)) return false;
  WriteInitialValues(AsObject(node));
  return true;
}

// Succeeds even when ReadAimHold took nothing over, so an aim that is too old or cut short does
// not fail the object's loading.
bool ProjectorGenerator::Read(host::BaseList2D&, host::HyperFile& file, std::int32_t level) {
  ReadAimHold(Records().hold, Records().moves, file, level);
  return true;
}

// Unlike in Read, a failure is passed on to the host here.
bool ProjectorGenerator::Write(const host::BaseList2D&, host::HyperFile& file) const {
  return WriteAimHold(Records().hold, file);
}

// The destination has to be of this class, as the cast does not check it. Records that
// CopyProjectorRecords leaves out, such as the cache and the built state, stay those of the
// destination.
bool ProjectorGenerator::CopyTo(host::NodeData& destination, const host::BaseList2D& source,
                                host::BaseList2D&) const {
  auto& copy = static_cast<ProjectorGenerator&>(destination);
  CopyProjectorRecords(static_cast<const host::BaseObject&>(source), Records(), copy.Records());
  copy.View().grab.reset();  // an undo may bring back an object whose drag never ended
  return true;
}

// Whatever a branch does, the message goes on to ObjectData at the end. The two messages handled
// here do not depend on a container, except for the test for a custom projector; the others are
// dropped without one.
bool ProjectorGenerator::Message(host::BaseList2D& node, std::int32_t type, void* data) {
  host::BaseObject& object = AsObject(node);
  if (type == host::MSG_REAL_CAMERA && data != nullptr) {
    // The camera is one of the generated objects, so the answer is the one that the last build
    // left in the cache.
    static_cast<host::RealCamera*>(data)->camera = FindProjectorCamera(object.GetCache());
  } else if (type == host::MSG_CREATED) {
    EnsureProtectionTag(object);
    UpdateSlideMaterial(object, Records().cache, static_cast<host::BaseDocument*>(data));
    if (HasContainer(object) && IsCustom(object.Data())) PostMainThreadJob(OpenConfigDialogJob);
  } else if (HasContainer(object)) {
    HandleMessage(PlacementOf(object, Records()), type, data);
  }
  return ObjectData::Message(node, type, data);
}

void ProjectorGenerator::HandleMessage(const Placement& placement, std::int32_t type, void* data) {
  switch (type) {
    case host::MSG_BUTTON:
      PressButton(placement.object, IdIn(data));
      break;
    case host::MSG_EDITED:
      FollowUpEdit(placement, Records().cache, Records().upkeep, IdIn(data));
      break;
    case MSG_PROJECTOR_RECONFIGURED:
      FollowUpReconfiguration(placement, Records().cache, static_cast<host::BaseContainer*>(data));
      break;
    case host::MSG_DOCUMENT_INFO:
      if (data != nullptr) Arrive(placement, *static_cast<host::DocumentInfo*>(data));
      break;
    // A handle that is still held is let go before the zoom. Shift is sampled once, at the start,
    // so pressing or releasing it during the zoom changes nothing here.
    case host::MSG_ZOOM_STARTED:
      ReleaseGrab(placement.object, View());
      placement.moves.target_follows_move = IsShiftHeld();
      break;
    case host::MSG_DRAG_ENDED:
      ReleaseGrab(placement.object, View());
      EndDragHold(placement);
      break;
    default:
      break;
  }
}

void ProjectorGenerator::PressButton(host::BaseObject& object, std::int32_t id) {
  switch (id) {
    case BUTTON_TOGGLE_OVERLAYS:
      ToggleAllOverlays(object, Records().cache);
      break;
    case BUTTON_RESET_DISPLAY:
      ResetDisplay(object, Records().cache, Records().upkeep);
      break;
    case BUTTON_CONFIGURE:
      // The object goes along with the message, whereas OpenConfigDialogJob passes none.
      host::SendCommandMessage(kProjectorConfigCommand, MSG_CONFIGURE_PROJECTOR, &object);
      break;
    case BUTTON_SAVE_PRESET:
      SaveCustomProjectorPreset(object);
      break;
    case BUTTON_LOAD_PRESET:
      LoadCustomProjectorPreset(object, Records().upkeep);
      break;
    default:
      break;
  }
}

// How much is done depends on the message. A merge gets the tag, the migration and the anchor. An
// arrival that names another object gets the same. An arrival that names no object also adopts the
// card and updates the slide, and one that names this very object brings the aim of its original
// as well.
void ProjectorGenerator::Arrive(const Placement& placement, const host::DocumentInfo& info) {
  host::BaseObject& object = placement.object;
  const bool arrived = info.type == host::DOCUMENT_INFO_ARRIVED;
  if (!arrived && info.type != host::DOCUMENT_INFO_MERGED) return;
  EnsureProtectionTag(object);
  MigrateLegacyShiftTravel(placement.data);
  DropAnchorOfFreeLens(placement);
  if (arrived && info.object == &object) BringAimOfOriginal(placement);
  if (arrived && (info.object == nullptr || info.object == &object)) {
    AdoptArrivedCard(object, Records(), info.document);
    UpdateSlideMaterial(object, Records().cache, info.document);
    // The card and the slide may be different now, so the object has to be built again.
    object.SetDirty(host::DIRTYFLAGS_DATA);
  }
}

// Without a container the description still loads, only unadapted. It fails only when the
// description itself cannot be loaded.
bool ProjectorGenerator::GetDDescription(host::BaseList2D& node, host::Description& description) {
  if (!description.LoadDescription(node.GetType())) return false;
  if (HasContainer(node)) {
    AdaptProjectorDescription(description, AsObject(node),
                              ProjectorRecordForObject(Records().cache, node.Data()));
  }
  return true;
}

std::optional<host::GeData> ProjectorGenerator::GetDParameter(const host::BaseList2D& node,
                                                              const host::DescId& id) const {
  return GetProjectorParameter(static_cast<const host::BaseObject&>(node), id.id);
}

// A missing container also answers false, which leaves the value to the host.
bool ProjectorGenerator::SetDParameter(host::BaseList2D& node, const host::DescId& id,
                                       const host::GeData& value) {
  return HasContainer(node) && SetProjectorParameter(PlacementOf(AsObject(node), Records()),
                                                     Records().cache, id.id, value);
}

bool ProjectorGenerator::GetDEnabling(const host::BaseList2D& node, const host::DescId& id) const {
  return IsProjectorParameterEnabled(node.Data(), id.id);
}

// The host hands each listed priority back to Execute, which picks its work by it. A new step
// therefore needs an entry in the enum, in this list and in that switch.
bool ProjectorGenerator::AddToExecution(host::BaseObject& object, host::PriorityList& list) {
  for (const ExecutionStep step : {kMaterialsStep, kBeforeBuildStep, kAfterBuildStep}) {
    list.push_back({&object, step});
  }
  return true;
}

void ProjectorGenerator::Execute(host::BaseObject& object, host::BaseDocument& document,
                                 std::int32_t priority) {
  if (!HasContainer(object)) return;
  switch (priority) {
    case kMaterialsStep:
      SyncProjectorMaterials(object, Records().cache, Records().upkeep, document);
      break;
    case kBeforeBuildStep:
      RememberObjectLink(object);
      SettlePlacement(PlacementOf(object, Records()));
      break;
    case kAfterBuildStep:
      SyncBuiltScene(object, Records().built, document);
      break;
    default:
      break;
  }
}

// Catches up on what a document brought with it: a stored position, or an older origin of its rig.
void ProjectorGenerator::SettlePlacement(const Placement& placement) {
  RecordCache& cache = Records().cache;
  // A restored position already says where the object belongs, so a change of the stack's origin
  // is not applied on top of it in this pass.
  if (PlaceAtRestoredPosition(placement)) return;
  // The optics are solved again only if the origin did change; otherwise this step costs little on
  // each pass.
  if (ApplyStackOriginChange(placement, cache)) RefreshOptics(placement, cache);
}

// The scene depends on where the object stands, not just on its parameters. A move since the
// recorded build therefore counts as changed data and leads to a new build.
void ProjectorGenerator::CheckDirty(host::BaseObject& object, host::BaseDocument&) {
  if (MovedSinceBuild(Records().built, object)) object.SetDirty(host::DIRTYFLAGS_DATA);
}

// A scene with keep_cache set leaves the description alone. Any other result marks it dirty, so
// that the host asks GetDDescription again.
host::VirtualObjects ProjectorGenerator::GetVirtualObjects(host::BaseObject& object,
                                                           const host::HierarchyHelp* help) {
  if (!HasContainer(object)) return {};
  host::VirtualObjects scene =
      BuildProjectorScene(PlacementOf(object, Records()), Records().cache, help);
  // Its entries depend on the same data, and on the lens that the build has chosen.
  if (!scene.keep_cache) object.SetDirty(host::DIRTYFLAGS_DESCRIPTION);
  return scene;
}

ViewedProjector ProjectorGenerator::Viewed(host::BaseObject& object) {
  // Called for its effect on the cache; the record that it returns is not needed here.
  ProjectorRecordForObject(Records().cache, object.Data());
  return {PlacementOf(object, Records()), Records().cache, View()};
}

host::DrawResult ProjectorGenerator::Draw(host::BaseObject& object, host::DrawPass pass,
                                          host::BaseDraw& view, const host::BaseDrawHelp&) {
  if (!HasContainer(object)) return host::DrawResult::kSkip;
  // A named local, so it lasts until DrawProjector has returned. As the first one declared, it is
  // also the last one destroyed.
  const HeldCatalogue catalogue;
  const ViewedProjector projector = Viewed(object);
  // Upkeep rides along with the object pass, so the other passes of a redraw do not repeat it, and
  // the thread test keeps it on the main thread.
  if (pass == host::DrawPass::kObject && host::GeIsMainThread()) {
    SyncBuiltObjects(object, Records().built);
    WatchAccessoryClashes(object, Records().cache, Records().upkeep);
  }
  return DrawProjector(projector, pass, view);
}

// The count does not depend on the object, so ids stay the same while its settings change.
std::int32_t ProjectorGenerator::GetHandleCount(const host::BaseObject&) const {
  return kProjectorHandleCount;
}

host::HandleInfo ProjectorGenerator::GetHandle(host::BaseObject& object, std::int32_t id) {
  if (!HasContainer(object)) return {};
  // A statement of its own, because Current() must be read after the refresh in Viewed, and the
  // order in which a call's arguments are evaluated is not fixed.
  const ViewedProjector projector = Viewed(object);
  return GetProjectorHandle(projector, projector.cache.Current(), Handle{id});
}

void ProjectorGenerator::SetHandle(host::BaseObject& object, std::int32_t id,
                                   const host::Vector& position, const host::HandleInfo&) {
  if (HasContainer(object)) SetProjectorHandle(Viewed(object), Handle{id}, position);
}

std::int32_t ProjectorGenerator::DetectHandle(host::BaseObject& object, host::BaseDraw& view,
                                              std::int32_t x, std::int32_t y,
                                              std::int32_t qualifier) {
  if (!HasContainer(object)) return host::kNoHandle;
  const auto handle = DetectProjectorHandle(Viewed(object), view, PixelAt(x, y), qualifier);
  // The enum's value serves as the host's id and comes back as Handle{id} in the other handle
  // calls.
  return handle ? static_cast<std::int32_t>(*handle) : host::kNoHandle;
}

bool ProjectorGenerator::MoveHandle(host::BaseObject& object, host::BaseObject* undo,
                                    const host::Vector& pointer, std::int32_t id,
                                    std::int32_t qualifier, host::BaseDraw& view) {
  // The order matters: without a container nothing moves and the call still succeeds, then the
  // projector's own handles get their try, and only a move that they decline goes to the host's
  // default.
  return !HasContainer(object) ||
         MoveProjectorHandle(Viewed(object), view, Handle{id}, {pointer.x, pointer.y}, qualifier) ||
         ObjectData::MoveHandle(object, undo, pointer, id, qualifier, view);
}

bool RegisterProjectorGenerator() {
  const std::unique_ptr<host::BaseBitmap> icon = LoadCommandIcon(CommandIcon::kGenerator);
  // The level given here is stored with the object and comes back in Read. Raising it makes
  // ReadAimHold skip files of the former level unless that function learns to read them. The icon
  // is only lent, as its owner ends with this function.
  return host::RegisterObjectPlugin(
      {.id = kProjectorObject,
       .name = kProjectorClassName,
       .flags = host::OBJECT_GENERATOR | host::OBJECT_CALL_ADDEXECUTION,
       .allocate = [] { return std::make_unique<ProjectorGenerator>(); },
       .description = "projector",
       .icon = icon.get(),
       .disk_level = kProjectorDiskLevel});
}

}  // namespace kavel

#include "plugin/projector/object/projector_generator.h"

#include <memory>

#include "host/plugins/registration.h"
#include "host/system/input.h"
#include "plugin/base/icons.h"
#include "plugin/base/projector_link_hook.h"
#include "plugin/projector/object/description.h"
#include "plugin/projector/object/display_switches.h"
#include "plugin/projector/object/edit_follow_ups.h"
#include "plugin/projector/object/initial_values.h"
#include "plugin/projector/object/parameter_access.h"
#include "plugin/projector/object/storage.h"
#include "plugin/projector/optics/model_rules.h"
#include "plugin/projector/optics/optics_update.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/placement/hold_modes.h"
#include "plugin/projector/placement/move_tracking.h"
#include "plugin/projector/projector.h"
#include "plugin/projector/rules/stacking.h"
#include "plugin/projector/scene/scene_build.h"

namespace kavel {
namespace {

// The host builds generators at priority 5000.
enum ExecutionStep : std::int32_t {
  kMaterialsStep = 1000,
  kBeforeBuildStep = 4999,
  kAfterBuildStep = 5001,
};

host::BaseObject& AsObject(host::BaseList2D& node) {
  return static_cast<host::BaseObject&>(node);
}

bool HasContainer(const host::BaseList2D& node) {
  return node.GetDataInstance() != nullptr;
}

std::int32_t IdIn(const void* message_data) {
  return message_data == nullptr ? 0 : static_cast<const host::DescId*>(message_data)->id;
}

bool IsShiftHeld() {
  host::BaseContainer state;
  return host::GetInputState(host::BFM_INPUT_KEYBOARD, 0, state) &&
         (state.GetInt32(host::BFM_INPUT_QUALIFIER) & host::QSHIFT) != 0;
}

}  // namespace

bool ProjectorGenerator::Init(host::BaseList2D& node) {
  if (!HasContainer(node)) return false;
  WriteInitialValues(AsObject(node));
  return true;
}

bool ProjectorGenerator::Read(host::BaseList2D&, host::HyperFile& file, std::int32_t level) {
  ReadAimHold(Records().hold, Records().moves, file, level);
  return true;
}

bool ProjectorGenerator::Write(const host::BaseList2D&, host::HyperFile& file) const {
  return WriteAimHold(Records().hold, file);
}

bool ProjectorGenerator::CopyTo(host::NodeData& destination, const host::BaseList2D&,
                                host::BaseList2D&) const {
  CopyProjectorRecords(Records(), static_cast<ProjectorGenerator&>(destination).Records());
  return true;
}

bool ProjectorGenerator::Message(host::BaseList2D& node, std::int32_t type, void* data) {
  host::BaseObject& object = AsObject(node);
  if (type == host::MSG_REAL_CAMERA && data != nullptr) {
    static_cast<host::RealCamera*>(data)->camera = FindProjectorCamera(object.GetCache());
  } else if (type == host::MSG_CREATED) {
    EnsureProtectionTag(object);
    UpdateSlideMaterial(object, Records().cache, static_cast<host::BaseDocument*>(data));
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
    case host::MSG_ZOOM_STARTED:
      placement.moves.target_follows_move = IsShiftHeld();
      break;
    case host::MSG_DRAG_ENDED:
      EndDragHold(placement);
      break;
    default:
      break;
  }
}

void ProjectorGenerator::PressButton(host::BaseObject& object, std::int32_t id) {
  switch (id) {
    case BUTTON_TOGGLE_OVERLAYS:
      ToggleAllOverlays(object);
      break;
    case BUTTON_RESET_DISPLAY:
      ResetDisplay(object, Records().upkeep);
      UpdateSlideMaterial(object, Records().cache);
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

void ProjectorGenerator::Arrive(const Placement& placement, const host::DocumentInfo& info) {
  host::BaseObject& object = placement.object;
  const bool arrived = info.type == host::DOCUMENT_INFO_ARRIVED;
  if (!arrived && info.type != host::DOCUMENT_INFO_MERGED) return;
  EnsureProtectionTag(object);
  MigrateLegacyShiftTravel(placement.data);
  if (arrived && (info.object == nullptr || info.object == &object)) {
    UpdateSlideMaterial(object, Records().cache, info.document);
    object.SetDirty(host::DIRTYFLAGS_DATA);
  }
}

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

bool ProjectorGenerator::SetDParameter(host::BaseList2D& node, const host::DescId& id,
                                       const host::GeData& value) {
  return HasContainer(node) && SetProjectorParameter(PlacementOf(AsObject(node), Records()),
                                                     Records().cache, id.id, value);
}

bool ProjectorGenerator::GetDEnabling(const host::BaseList2D& node, const host::DescId& id) const {
  return IsProjectorParameterEnabled(node.Data(), id.id);
}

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
      SyncBuiltScene(object, document);
      break;
    default:
      break;
  }
}

// Catches up on what a document brought with it: a stored position, or an older origin of its rig.
void ProjectorGenerator::SettlePlacement(const Placement& placement) {
  RecordCache& cache = Records().cache;
  if (PlaceAtRestoredPosition(placement) || !ApplyStackOriginChange(placement, cache)) return;
  const ProjectorSettings* record = ProjectorRecordForObject(cache, placement.data);
  ApplyProjectorRecord(placement.data, record);
  BuildOpticsSummary(placement.object, record, false);
}

void ProjectorGenerator::CheckDirty(host::BaseObject& object, host::BaseDocument&) {
  if (MovedSinceBuild(Records().built, object)) object.SetDirty(host::DIRTYFLAGS_DATA);
}

host::VirtualObjects ProjectorGenerator::GetVirtualObjects(host::BaseObject& object,
                                                           const host::HierarchyHelp* help) {
  if (!HasContainer(object)) return {};
  return BuildProjectorScene(PlacementOf(object, Records()), Records().cache, help);
}

bool RegisterProjectorGenerator() {
  const std::unique_ptr<host::BaseBitmap> icon = LoadCommandIcon(CommandIcon::kGenerator);
  return host::RegisterObjectPlugin(
      {.id = kProjectorObject,
       .name = "Custom Projector",
       .flags = host::OBJECT_GENERATOR | host::OBJECT_CALL_ADDEXECUTION,
       .allocate = [] { return std::make_unique<ProjectorGenerator>(); },
       .description = "projector",
       .icon = icon.get(),
       .disk_level = kProjectorDiskLevel});
}

}  // namespace kavel

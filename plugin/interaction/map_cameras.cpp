/*
 * Keeps one hidden map camera below a projector for each camera wanted. Existing ones are matched
 * by unit number, surplus ones deleted and missing ones added, and each then follows its projector
 * camera. Whatever the user has put below a map camera is moved out before that camera is deleted.
 */
#include "plugin/interaction/map_cameras.h"

#include <algorithm>
#include <unordered_map>

#include "plugin/base/node_bits.h"

namespace kavel {
namespace {

constexpr char kMapCameraName[] = "BC_MapCamera";
constexpr char kUnitMapCameraName[] = "BC_MapCamera_Unit";

// Older documents have map cameras without the mark.
bool IsMapCamera(const host::BaseObject& object) {
  return object.GetType() == host::Ocamera &&
         (HasMappingMark(object) || object.GetName() == kMapCameraName);
}

host::BaseObject* AddMapCamera(host::BaseObject& projector, std::int32_t unit) {
  host::Owned<host::BaseObject> camera = host::BaseObject::Alloc(host::Ocamera);
  host::BaseContainer* data = camera == nullptr ? nullptr : camera->GetDataInstance();
  if (data == nullptr) return nullptr;
  camera->SetName(unit == 0 ? kMapCameraName : kUnitMapCameraName);
  // Later syncs find the camera again by this number, not by its name.
  Set(*data, CAMERA_UNIT_NUMBER, unit);
  return projector.InsertFirst(std::move(camera));
}

// Returns whether it changed the map camera.
bool SyncMapCamera(host::BaseObject& map_camera, const host::BaseObject& projector_camera) {
  // If any of the three is missing, as on a camera known only by its name, all are set again and
  // the camera counts as changed.
  const bool marked = HasMappingMark(map_camera) && map_camera.GetNBit(NBIT_EDITOR_HIDE) &&
                      map_camera.GetNBit(NBIT_UNLISTED);
  if (!marked) MarkAsMapping(map_camera);
  // FollowCamera stands first so that it runs even when the mark alone makes the result true.
  return FollowCamera(map_camera, projector_camera) || !marked;
}

// Goes backwards, because each object lands directly after `anchor`.
void MoveUserObjectsOut(host::BaseObject& parent, host::BaseObject& anchor) {
  host::BaseObject* previous = nullptr;
  for (host::BaseObject* child = parent.GetDownLast(); child != nullptr; child = previous) {
    // Read before the child is unlinked, which would lose its place in the list.
    previous = child->GetPred();
    if (HasMappingMark(*child)) {
      // A marked child stays and goes with its parent, but the user's objects below it are still
      // brought out.
      MoveUserObjectsOut(*child, anchor);
    } else {
      // The world matrix is taken before the move and set after it, so the object stays where it
      // is under its new parent. Children A, B, C are inserted as C, B, A and so end up in their
      // old order after the anchor.
      const host::Matrix world = child->GetMg();
      anchor.InsertAfter(child->Remove())->SetMg(world);
    }
  }
}

}  // namespace

void MarkAsMapping(host::BaseList2D& node) {
  if (host::BaseContainer* data = node.GetDataInstance()) Set(*data, MAPPING_CAMERA_MARK, 1);
  node.ChangeNBit(NBIT_EDITOR_HIDE, true);
  node.ChangeNBit(NBIT_UNLISTED, true);
}

bool HasMappingMark(const host::BaseList2D& node) {
  return Get(node.Data(), MAPPING_CAMERA_MARK) == 1;
}

MapCameras SyncMapCameras(host::BaseObject& projector, std::span<const NumberedCamera> wanted) {
  MapCameras result;
  std::unordered_map<std::int32_t, host::BaseObject*> by_unit;
  host::BaseObject* next = nullptr;
  for (host::BaseObject* child = projector.GetDown(); child != nullptr; child = next) {
    next = child->GetNext();
    if (!IsMapCamera(*child)) continue;
    const std::int32_t unit = Get(child->Data(), CAMERA_UNIT_NUMBER);
    const bool is_wanted = std::ranges::count(wanted, unit, &NumberedCamera::number) > 0;
    // The first child with a wanted number is kept. A second with the same number, such as a copy,
    // falls through and is deleted.
    if (is_wanted && by_unit.try_emplace(unit, child).second) continue;
    DeleteMapCamera(*child);
    result.changed = true;
  }

  for (const auto& [unit, projector_camera] : wanted) {
    const auto kept = by_unit.find(unit);
    host::BaseObject* camera = kept != by_unit.end() ? kept->second : AddMapCamera(projector, unit);
    // A camera that could not be made is left out, so `result.cameras` may be shorter than
    // `wanted`.
    if (camera == nullptr) continue;
    result.changed |= SyncMapCamera(*camera, *projector_camera);  // always true for a new one
    result.cameras.push_back(camera);
  }
  return result;
}

void DeleteMapCamera(host::BaseObject& camera) {
  // The camera is its own anchor, so the user's objects land beside it and survive its removal.
  MoveUserObjectsOut(camera, camera);
  camera.Remove();
}

}  // namespace kavel

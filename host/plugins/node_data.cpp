/*
 * Supplies the behaviour that a plug-in class gets for methods it does not override. Most defaults
 * just report success or an empty result, and GetDDescription loads the registered description.
 * DetectHandle and MoveHandle do real work on top of GetHandleCount, GetHandle and SetHandle, so a
 * class that overrides those three gets handles that can be picked and dragged.
 */
#include "host/plugins/node_data.h"

#include "host/plugins/description.h"
#include "host/plugins/object_data.h"
#include "host/viewport/view.h"

namespace host {

bool NodeData::Init(BaseList2D&) {
  return true;
}
bool NodeData::Read(BaseList2D&, HyperFile&, std::int32_t) {
  return true;
}
bool NodeData::Write(const BaseList2D&, HyperFile&) const {
  return true;
}
bool NodeData::CopyTo(NodeData&, const BaseList2D&, BaseList2D&) const {
  return true;
}
bool NodeData::Message(BaseList2D&, std::int32_t, void*) {
  return true;
}
bool NodeData::GetDDescription(BaseList2D& node, Description& description) {
  // The node's type serves as the plug-in id by which the resource is found.
  return description.LoadDescription(node.GetType());
}
std::optional<GeData> NodeData::GetDParameter(const BaseList2D&, const DescId&) const {
  return {};
}
bool NodeData::SetDParameter(BaseList2D&, const DescId&, const GeData&) {
  return false;
}
bool NodeData::GetDEnabling(const BaseList2D&, const DescId&) const {
  return true;
}

bool ObjectData::AddToExecution(BaseObject&, PriorityList&) {
  return true;
}
void ObjectData::Execute(BaseObject&, BaseDocument&, std::int32_t) {}
void ObjectData::CheckDirty(BaseObject&, BaseDocument&) {}
VirtualObjects ObjectData::GetVirtualObjects(BaseObject&, const HierarchyHelp*) {
  return {};
}
DrawResult ObjectData::Draw(BaseObject&, DrawPass, BaseDraw&, const BaseDrawHelp&) {
  return DrawResult::kOk;
}
void ObjectData::GetDimension(const BaseObject&, Vector& middle, Vector& radius) const {
  middle = radius = Vector();
}

std::int32_t ObjectData::GetHandleCount(const BaseObject&) const {
  return 0;
}
HandleInfo ObjectData::GetHandle(BaseObject&, std::int32_t) {
  return {};
}
void ObjectData::SetHandle(BaseObject&, std::int32_t, const Vector&, const HandleInfo&) {}

std::int32_t ObjectData::DetectHandle(BaseObject& object, BaseDraw& view, std::int32_t x,
                                      std::int32_t y, std::int32_t) {
  constexpr double kRange = 10;  // pixels
  // Where handles overlap on screen, the lowest id wins.
  for (std::int32_t id = 0; id < GetHandleCount(object); ++id) {
    const HandleInfo handle = GetHandle(object, id);
    if (handle.type == HandleConstraint::kNone) continue;
    // Handle positions are relative to the object, so its global matrix is applied before the
    // comparison with the pointer.
    if (view.IsPointInRange(object.GetMg() * handle.position, kRange, x, y)) return id;
  }
  return kNoHandle;
}

bool ObjectData::MoveHandle(BaseObject& object, BaseObject* undo, const Vector& pointer,
                            std::int32_t id, std::int32_t, BaseDraw& view) {
  // Without the undo copy there is no starting state to drag from; the object is left as it is.
  if (undo == nullptr) return true;
  // The handle and the local matrix come from the undo copy, so each step of a drag is computed
  // from the same start and movements do not add up. With a parent shifted by 100 and an undo copy
  // at 5, both along x and unrotated, the start is 105, wherever the object is now.
  const HandleInfo handle = ObjectDataOf(*undo)->GetHandle(*undo, id);
  const Matrix at_start = object.GetUpMg() * undo->GetMl();
  SetHandle(object, id, handle.CalculateNewPosition(view, at_start, pointer), handle);
  return true;
}

}  // namespace host

#include "host/plugins/node_data.h"

#include "host/plugins/description.h"
#include "host/plugins/object_data.h"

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

}  // namespace host

// The class behind the "Custom Projector" object. It owns the records and forwards the host's
// calls.
#pragma once

#include "plugin/projector/view/view_state.h"

namespace kavel {

// Adapts a projector node to the host's object interface, one instance for each node. The
// overrides cover storage, parameters, building and viewing, and they meet in the records and the
// view state: messages and edits change these, the execution steps and the build bring the scene
// in line with them, and drawing and handles work on the outcome through Viewed. The overrides can
// come in many orders, so none may count on another having run just before.
class ProjectorGenerator final : public ProjectorViewData {
 public:
  bool Init(host::BaseList2D& node) override;
  bool Read(host::BaseList2D& node, host::HyperFile& file, std::int32_t level) override;
  bool Write(const host::BaseList2D& node, host::HyperFile& file) const override;
  // Serves undo as well as duplicates, so state that belongs to a drag in progress must not
  // survive it.
  bool CopyTo(host::NodeData& destination, const host::BaseList2D& source,
              host::BaseList2D& destination_node) const override;
  bool Message(host::BaseList2D& node, std::int32_t type, void* data) override;

  bool GetDDescription(host::BaseList2D& node, host::Description& description) override;
  std::optional<host::GeData> GetDParameter(const host::BaseList2D& node,
                                            const host::DescId& id) const override;
  bool SetDParameter(host::BaseList2D& node, const host::DescId& id,
                     const host::GeData& value) override;
  bool GetDEnabling(const host::BaseList2D& node, const host::DescId& id) const override;

  bool AddToExecution(host::BaseObject& object, host::PriorityList& list) override;
  void Execute(host::BaseObject& object, host::BaseDocument& document,
               std::int32_t priority) override;
  void CheckDirty(host::BaseObject& object, host::BaseDocument& document) override;
  // An empty set for an object without its container.
  host::VirtualObjects GetVirtualObjects(host::BaseObject& object,
                                         const host::HierarchyHelp* help) override;

  host::DrawResult Draw(host::BaseObject& object, host::DrawPass pass, host::BaseDraw& view,
                        const host::BaseDrawHelp& help) override;
  std::int32_t GetHandleCount(const host::BaseObject& object) const override;
  host::HandleInfo GetHandle(host::BaseObject& object, std::int32_t id) override;
  void SetHandle(host::BaseObject& object, std::int32_t id, const host::Vector& position,
                 const host::HandleInfo& info) override;
  std::int32_t DetectHandle(host::BaseObject& object, host::BaseDraw& view, std::int32_t x,
                            std::int32_t y, std::int32_t qualifier) override;
  // True means that the move needs no further handling, not that something has moved.
  bool MoveHandle(host::BaseObject& object, host::BaseObject* undo, const host::Vector& pointer,
                  std::int32_t id, std::int32_t qualifier, host::BaseDraw& view) override;

 private:
  // With its cache brought up to date. The object must have its container.
  ViewedProjector Viewed(host::BaseObject& object);
  // The messages that need the object's container.
  void HandleMessage(const Placement& placement, std::int32_t type, void* data);
  // Ids other than those of the projector's own buttons do nothing.
  void PressButton(host::BaseObject& object, std::int32_t id);
  // Ignores document messages other than an arrival or a merge.
  void Arrive(const Placement& placement, const host::DocumentInfo& info);
  // Has to run before the build, which takes the position as it finds it.
  void SettlePlacement(const Placement& placement);
};

}  // namespace kavel

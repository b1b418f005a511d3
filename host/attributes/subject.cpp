/*
 * Gives nodes and tools one interface for being described, read and edited. OfNode holds a link
 * that can lose its target, asks the node's NodeData for descriptions and enabling, and reports
 * edits and button presses as messages. OfTool looks its tool up by id in each call and keeps the
 * values in the tool's own settings.
 */
#include "host/attributes/subject.h"

#include "host/plugins/guard.h"
#include "host/plugins/node_data.h"
#include "host/plugins/tools.h"

namespace host {
namespace {

class OfNode final : public Subject {
 public:
  explicit OfNode(const BaseList2D& node) : link_(&node) {}

  BaseList2D* Node() const override { return link_.Target(); }
  bool Exists() const override { return Node() != nullptr; }
  String Name() const override { return Node()->GetName(); }

  bool Describe(Description& description) override {
    NodeData* data = Node()->GetNodeData();
    return data != nullptr && CallModule("NodeData::GetDDescription", [&] {
             return data->GetDDescription(*Node(), description);
           });
  }

  GeData Get(std::int32_t id) const override {
    GeData value;
    // The result decides: whatever a failed GetParameter left in `value` is dropped.
    return Node()->GetParameter(id, value) ? value : GeData();
  }

  bool IsEnabled(std::int32_t id) const override {
    const NodeData* data = Node()->GetNodeData();
    // A node without NodeData cannot be described, but its parameters still count as enabled.
    return data == nullptr ||
           CallModule("NodeData::GetDEnabling", [&] { return data->GetDEnabling(*Node(), id); });
  }

  void Set(std::int32_t id, const GeData& value) override {
    if (Node()->SetParameter(id, value)) Tell(MSG_EDITED, id);
  }

  void PressButton(std::int32_t id) override { Tell(MSG_BUTTON, id); }

 private:
  void Tell(std::int32_t message, DescId id) {
    // Looked up afresh, since in Set the node's SetParameter has run since the last check.
    if (Exists()) Node()->Message(message, &id);
  }

  BaseLink link_;
};

// Node stays null and the base class's defaults apply: parameters are enabled, and pressing a
// button does nothing.
class OfTool final : public Subject {
 public:
  explicit OfTool(std::int32_t id) : id_(id) {}

  bool Exists() const override { return FindTool(id_) != nullptr; }
  String Name() const override { return FindTool(id_)->name; }
  bool Describe(Description& description) override { return description.LoadDescription(id_); }
  GeData Get(std::int32_t id) const override { return FindTool(id_)->settings.GetData(id); }
  void Set(std::int32_t id, const GeData& value) override {
    FindTool(id_)->settings.SetData(id, value);
  }

 private:
  std::int32_t id_;
};

}  // namespace

std::shared_ptr<Subject> NodeSubject(const BaseList2D& node) {
  return std::make_shared<OfNode>(node);
}

std::shared_ptr<Subject> ToolSubject(std::int32_t tool_id) {
  return std::make_shared<OfTool>(tool_id);
}

}  // namespace host

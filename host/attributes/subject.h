// What the attribute manager shows and edits: a node, or the settings of a tool.
#pragma once

#include <memory>

#include "host/plugins/description.h"

namespace host {

class Subject {
 public:
  virtual ~Subject() = default;

  // Null for a tool, and for a node that is gone.
  virtual BaseList2D* Node() const { return nullptr; }
  virtual bool Exists() const = 0;

  // The rest needs a subject that exists.
  virtual String Name() const = 0;
  virtual bool Describe(Description& description) = 0;
  // Nil when the parameter has no value.
  virtual GeData Get(std::int32_t id) const = 0;
  virtual bool IsEnabled(std::int32_t /*id*/) const { return true; }
  // As the user's edit: a node gets MSG_EDITED.
  virtual void Set(std::int32_t id, const GeData& value) = 0;
  virtual void PressButton(std::int32_t /*id*/) {}
};

std::shared_ptr<Subject> NodeSubject(const BaseList2D& node);
std::shared_ptr<Subject> ToolSubject(std::int32_t tool_id);

}  // namespace host

#include "host/plugins/registry.h"

#include <algorithm>
#include <map>

#include "host/dialogs/custom_gui.h"
#include "host/plugins/commands.h"
#include "host/plugins/registration.h"
#include "host/scene/host_types.h"
#include "host/system/faults.h"
#include "host/system/system.h"
#include "host/values/custom_data.h"

namespace host {
namespace {

using Classes = std::map<std::pair<NodeKind, std::int32_t>, NodeClass>;

Classes HostClasses() {
  Classes classes;
  for (NodeClass& own : HostTypes()) classes[{own.kind, own.type}] = std::move(own);
  return classes;
}

Classes& TheClasses() {
  static Classes classes = HostClasses();
  return classes;
}

std::map<std::int32_t, std::shared_ptr<const BaseBitmap>>& TheIcons() {
  static std::map<std::int32_t, std::shared_ptr<const BaseBitmap>> icons;
  return icons;
}

bool Register(const NodeClass& added) {
  const std::pair key(added.kind, added.type);
  const bool valid = added.allocate != nullptr && !TheClasses().contains(key);
  if (!AcceptRegistration(added.name, added.type, valid)) return false;
  TheClasses().emplace(key, added);
  return true;
}

}  // namespace

bool AcceptRegistration(const String& name, std::int32_t id, bool valid) {
  if (!FailsNow(Fault::kRegistration, id) && valid) return true;
  ConsoleWarn(FormatText("The class \"@\" cannot be registered with the id @.",
                         {name, String::FromInt(id)}));
  return false;
}

std::shared_ptr<const BaseBitmap> CopyIcon(const BaseBitmap* icon) {
  return icon == nullptr ? nullptr : icon->GetClone();
}

const NodeClass* FindNodeClass(NodeKind kind, std::int32_t type) {
  const Classes& classes = TheClasses();
  const auto found = classes.find({kind, type});
  return found == classes.end() ? nullptr : &found->second;
}

std::vector<const NodeClass*> NodeClassesOf(NodeKind kind) {
  std::vector<const NodeClass*> found;
  for (const auto& [key, node_class] : TheClasses()) {
    if (node_class.kind == kind) found.push_back(&node_class);
  }
  std::ranges::stable_sort(found, {}, &NodeClass::priority);
  return found;
}

const BaseBitmap* FindIcon(std::int32_t id) {
  const auto found = TheIcons().find(id);
  return found == TheIcons().end() ? nullptr : found->second.get();
}

bool RegisterIcon(std::int32_t id, const BaseBitmap& icon) {
  std::shared_ptr<const BaseBitmap> copy = CopyIcon(&icon);
  if (copy == nullptr) return false;
  TheIcons()[id] = std::move(copy);
  return true;
}

bool RegisterObjectPlugin(ObjectRegistration registration) {
  return Register({.kind = NodeKind::kObject,
                   .type = registration.id,
                   .name = std::move(registration.name),
                   .info = registration.flags,
                   .allocate = std::move(registration.allocate),
                   .description = std::move(registration.description),
                   .icon = CopyIcon(registration.icon),
                   .disk_level = registration.disk_level});
}

bool RegisterShaderPlugin(ShaderRegistration registration) {
  return Register({.kind = NodeKind::kShader,
                   .type = registration.id,
                   .name = std::move(registration.name),
                   .info = registration.flags,
                   .allocate = std::move(registration.allocate),
                   .description = std::move(registration.description),
                   .disk_level = registration.disk_level});
}

void ForgetRegistrations() {
  ForgetCommands();
  ForgetCustomGuis();
  ForgetCustomDataTypes();
  TheClasses() = HostClasses();
  TheIcons().clear();
}

}  // namespace host

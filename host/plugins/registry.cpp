#include "host/plugins/registry.h"

#include <map>

#include "host/plugins/registration.h"
#include "host/scene/host_types.h"
#include "host/system/faults.h"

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

// The host keeps a copy of the icon. A missing one is accepted.
std::shared_ptr<const BaseBitmap> CopyOf(const BaseBitmap* icon) {
  return icon == nullptr ? nullptr : icon->GetClone();
}

bool Register(NodeClass registered) {
  if (FailsNow(Fault::kRegistration, registered.type) || registered.allocate == nullptr) {
    return false;
  }
  return AddNodeClass(std::move(registered));
}

}  // namespace

const NodeClass* FindNodeClass(NodeKind kind, std::int32_t type) {
  const Classes& classes = TheClasses();
  const auto found = classes.find({kind, type});
  return found == classes.end() ? nullptr : &found->second;
}

std::vector<const NodeClass*> RegisteredClasses(NodeKind kind) {
  std::vector<const NodeClass*> registered;
  for (const auto& [key, each] : TheClasses()) {
    if (each.kind == kind && each.allocate != nullptr) registered.push_back(&each);
  }
  return registered;
}

bool AddNodeClass(NodeClass added) {
  const std::pair key(added.kind, added.type);
  return TheClasses().try_emplace(key, std::move(added)).second;
}

bool RegisterObjectPlugin(ObjectRegistration registration) {
  return Register({.kind = NodeKind::kObject,
                   .type = registration.id,
                   .name = std::move(registration.name),
                   .info = registration.flags,
                   .allocate = std::move(registration.allocate),
                   .description = std::move(registration.description),
                   .icon = CopyOf(registration.icon),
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
  TheClasses() = HostClasses();
}

}  // namespace host

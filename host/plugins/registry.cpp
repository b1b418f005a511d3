/*
 * Keeps node classes in one map, keyed by kind and id, and icons in another, keyed by id alone.
 * The functions that register a class turn their struct into a NodeClass and pass it to Register,
 * which checks and stores it. Lookups hand out pointers into the maps and take no lock, so both
 * maps must be complete before other threads read them.
 */
#include "host/plugins/registry.h"

#include <algorithm>
#include <limits>
#include <map>

#include "host/dialogs/custom_gui.h"
#include "host/plugins/commands.h"
#include "host/plugins/preferences_page.h"
#include "host/plugins/registration.h"
#include "host/plugins/scene_hook_data.h"
#include "host/plugins/tools.h"
#include "host/plugins/video_post_data.h"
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

// Built on first use, so the host's own types are in the map before a module's class can be added,
// and Register refuses a module that claims one of their ids within the same kind.
Classes& TheClasses() {
  static Classes classes = HostClasses();
  return classes;
}

std::map<std::int32_t, std::shared_ptr<const BaseBitmap>>& TheIcons() {
  static std::map<std::int32_t, std::shared_ptr<const BaseBitmap>> icons;
  return icons;
}

// The key is the pair of kind and id: an object and a shader may share an id, but a second object
// with it is refused.
bool Register(const NodeClass& added) {
  const std::pair key(added.kind, added.type);
  const bool valid = added.allocate != nullptr && !TheClasses().contains(key);
  if (!AcceptRegistration(added.name, added.type, valid)) return false;
  TheClasses().emplace(key, added);
  return true;
}

template <class Data>
bool RegisterRanked(NodeKind kind, RankedRegistration<Data> registration) {
  // An empty allocate function stays empty when it is converted to the function type in NodeClass,
  // so Register still detects and refuses it.
  return Register({.kind = kind,
                   .type = registration.id,
                   .name = std::move(registration.name),
                   .info = registration.flags,
                   .allocate = std::move(registration.allocate),
                   .description = std::move(registration.description),
                   .disk_level = registration.disk_level,
                   .priority = registration.priority});
}

}  // namespace

// FailsNow comes first, so it is asked at every attempt, even an invalid one. A forced failure
// gives the caller the same warning and result as a real refusal.
bool AcceptRegistration(const String& name, std::int32_t id, bool valid) {
  if (!FailsNow(Fault::kRegistration, id) && valid) return true;
  ConsoleWarn(FormatText("The class \"@\" cannot be registered with the id @.",
                         {name, String::FromInt(id)}));
  return false;
}

std::shared_ptr<const BaseBitmap> CopyIcon(const BaseBitmap* icon) {
  return icon == nullptr ? nullptr : icon->GetClone();
}

// Later registrations leave the returned pointer valid, because a std::map does not move its
// entries. ForgetRegistrations ends its life.
const NodeClass* FindNodeClass(NodeKind kind, std::int32_t type) {
  const Classes& classes = TheClasses();
  const auto found = classes.find({kind, type});
  return found == classes.end() ? nullptr : &found->second;
}

std::vector<const NodeClass*> NodeClassesOf(NodeKind kind) {
  std::vector<const NodeClass*> found;
  const Classes& classes = TheClasses();
  // The map is ordered by kind and then by id, so the classes of one kind lie together. Starting
  // from the smallest possible id also catches negative ids.
  for (auto each = classes.lower_bound({kind, std::numeric_limits<std::int32_t>::min()});
       each != classes.end() && each->second.kind == kind; ++each) {
    found.push_back(&each->second);
  }
  // Equal priorities stay in ascending order of id. Ids 10, 20 and 30 with priorities 5, 0 and 5
  // come out as 20, 10, 30.
  std::ranges::stable_sort(found, {}, &NodeClass::priority);
  return found;
}

// Finds only icons from RegisterIcon; one given with an object's registration is kept in its
// NodeClass. The registry keeps ownership, so don't hold the pointer across a new RegisterIcon for
// the same id or ForgetRegistrations.
const BaseBitmap* FindIcon(std::int32_t id) {
  const auto found = TheIcons().find(id);
  return found == TheIcons().end() ? nullptr : found->second.get();
}

bool RegisterPreferencesPage(PreferencesPageRegistration registration) {
  return Register({.kind = NodeKind::kPreferencesPage,
                   .type = registration.id,
                   .name = std::move(registration.title),
                   .allocate = std::move(registration.allocate),
                   .description = std::move(registration.description)});
}

bool RegisterIcon(std::int32_t id, const BaseBitmap& icon) {
  // Copied before the map is touched, so that a failed copy leaves an earlier icon in place.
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

bool RegisterVideoPostPlugin(RankedRegistration<VideoPostData> registration) {
  return RegisterRanked(NodeKind::kVideoPost, std::move(registration));
}

bool RegisterSceneHookPlugin(RankedRegistration<SceneHookData> registration) {
  return RegisterRanked(NodeKind::kSceneHook, std::move(registration));
}

void ForgetRegistrations() {
  ForgetTools();
  ForgetCommands();
  ForgetCustomGuis();
  ForgetCustomDataTypes();
  // Assigning a fresh map also destroys the modules' allocate functions. This must happen while
  // their code is still loaded, since destroying a std::function can run code of the module that
  // made it.
  TheClasses() = HostClasses();
  TheIcons().clear();
}

}  // namespace host

#include "plugin/projector/rules/naming.h"

#include <string_view>

#include "engine/base/text.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/projector_links.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

std::int64_t ModelAndLensKey(const host::BaseContainer& data) {
  return std::int64_t{Get(data, PROJECTOR_MODEL)} << 32 |
         static_cast<std::uint32_t>(Get(data, PROJECTOR_LENS));
}

// Whether the host gave the name to a new projector. It may have numbered it: "Custom Projector.2".
bool IsClassName(std::string_view name) {
  if (!name.starts_with(kProjectorClassName)) return false;
  name.remove_prefix(kProjectorClassName.size());
  return name.empty() ||
         (name.front() == '.' && name.find_first_not_of("0123456789", 1) == std::string_view::npos);
}

// The machine that an automatic name names is no longer there.
void RemoveAutoName(host::BaseObject& object, host::BaseContainer& data) {
  const std::string automatic = Get(data, PROJECTOR_AUTO_NAME).Utf8();
  if (automatic.empty()) return;
  const std::string current = object.GetName().Utf8();
  const bool whole = current.find(automatic) != std::string::npos;
  const std::string name =
      ReplaceAll(current, whole ? automatic : SplitAutoName(automatic).head, kProjectorClassName);
  if (name != current) object.SetName(name);
  Remove(data, PROJECTOR_AUTO_NAME);
  Remove(data, PROJECTOR_AUTO_NAME_KEY);
}

}  // namespace

AutoName AutoNameOfContainer(const host::BaseContainer& data) {
  const std::int32_t model = Get(data, PROJECTOR_MODEL);
  const auto database = model < 1 ? nullptr : GetProjectorDatabase();
  if (database == nullptr) return {};
  return ComposeAutoName(*database, model, Get(data, PROJECTOR_LENS));
}

ProjectorLabels ProjectorListLabels(const host::BaseObject* object) {
  const host::BaseContainer* data = object == nullptr ? nullptr : object->GetDataInstance();
  if (data == nullptr || IsCustom(*data)) return {};
  AutoName name = AutoNameOfContainer(*data);
  return {.model = std::move(name.model), .lens = std::move(name.lens)};
}

void AutoRenameProjector(host::BaseObject& object, Renaming renaming) {
  host::BaseContainer* data = object.GetDataInstance();
  if (data == nullptr) return;
  if (IsCustom(*data)) return RemoveAutoName(object, *data);
  const host::String remembered = Get(*data, PROJECTOR_AUTO_NAME);
  const std::int64_t key = ModelAndLensKey(*data);
  if (remembered.IsEmpty() ? renaming == Renaming::kOnlyWhenRemembered
                           : Get(*data, PROJECTOR_AUTO_NAME_KEY) == key) {
    return;
  }
  const std::string current = object.GetName().Utf8();
  const AutoName fresh = AutoNameOfContainer(*data);
  const AutoRename rename = RenameWithAutoName(current, remembered.Utf8(), fresh);
  if (!rename.valid) return;
  // A projector without an automatic name so far may have one that the user typed. The name of the
  // class stands for the machine, also among typed words.
  const bool typed = remembered.IsEmpty() && !IsClassName(current);
  const std::string name =
      ReplaceAll(typed ? current : rename.new_name, kProjectorClassName, AutoNameFull(fresh));
  if (name != current) object.SetName(name);
  Set(*data, PROJECTOR_AUTO_NAME, rename.remember);
  Set(*data, PROJECTOR_AUTO_NAME_KEY, key);
}

}  // namespace kavel

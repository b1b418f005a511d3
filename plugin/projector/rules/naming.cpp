#include "plugin/projector/rules/naming.h"

#include "plugin/base/catalogue_access.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

std::int64_t ModelAndLensKey(const host::BaseContainer& data) {
  return std::int64_t{Get(data, PROJECTOR_MODEL)} << 32 |
         static_cast<std::uint32_t>(Get(data, PROJECTOR_LENS));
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
  if (data == nullptr || IsCustom(*data)) return;
  const host::String remembered = Get(*data, PROJECTOR_AUTO_NAME);
  const std::int64_t key = ModelAndLensKey(*data);
  if (remembered.IsEmpty() ? renaming == Renaming::kOnlyWhenRemembered
                           : Get(*data, PROJECTOR_AUTO_NAME_KEY) == key) {
    return;
  }
  const AutoRename rename =
      RenameWithAutoName(object.GetName().Utf8(), remembered.Utf8(), AutoNameOfContainer(*data));
  if (!rename.valid) return;
  if (rename.new_name != object.GetName().Utf8()) object.SetName(rename.new_name);
  Set(*data, PROJECTOR_AUTO_NAME, rename.remember);
  Set(*data, PROJECTOR_AUTO_NAME_KEY, key);
}

}  // namespace kavel

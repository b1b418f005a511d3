/*
 * Keeps one container per id in a map, and converts the map to and from a file that holds a mark
 * followed by pairs of id and container. Loading parses into a separate map and installs it only
 * once the whole file was read, so a damaged file leaves nothing half loaded. The world container
 * lives in the same map under id 0 and is saved with the rest.
 */
#include "host/system/preferences.h"

#include <map>
#include <memory>

#include "host/system/faults.h"
#include "host/system/files.h"
#include "host/system/system.h"
#include "host/values/hyper_file.h"

namespace host {
namespace {

constexpr std::int32_t kFileMark = 0x50524631;  // "PRF1"

using Preferences = std::map<std::int32_t, std::unique_ptr<BaseContainer>>;

Preferences& ThePreferences() {
  static Preferences preferences;
  return preferences;
}

bool ReadPreferences(HyperFile& file, Preferences& preferences) {
  std::int32_t mark = 0;
  if (!file.ReadInt32(mark) || mark != kFileMark) return false;
  while (!file.AtEnd()) {
    std::int32_t id = 0;
    BaseContainer data;
    if (!file.ReadInt32(id) || !file.ReadContainer(data)) return false;
    // If an id occurs twice, the later container wins.
    preferences[id] = std::make_unique<BaseContainer>(std::move(data));
  }
  return true;
}

// Renames an unreadable file so that the next save does not overwrite it; it may be recoverable.
void SetAside(const Filename& file) {
  Filename aside = file;
  aside += ".damaged";
  std::error_code error;
  // A failed rename does not throw; it only leaves the second '@' of the warning empty. An earlier
  // ".damaged" file is replaced.
  std::filesystem::rename(file, aside, error);
  ConsoleWarn(FormatText(
      "The preferences in @ cannot be read and were reset.@",
      {file.string(), error ? "" : " The old file was kept as " + aside.string() + "."}));
}

}  // namespace

void LoadPreferences(const Filename& file) {
  ForgetPreferences();
  std::error_code error;
  if (!std::filesystem::exists(file, error)) return;
  const std::optional<std::string> bytes = ReadFile(file);
  HyperFile stored = HyperFile::OfHost(bytes.value_or(""));
  Preferences read;
  // A file that exists but cannot be read is treated like a damaged one.
  if (!bytes || !ReadPreferences(stored, read)) {
    SetAside(file);
    return;
  }
  ThePreferences() = std::move(read);
}

bool SavePreferences(const Filename& file) {
  HyperFile stored = HyperFile::OfHost();
  bool written = stored.WriteInt32(kFileMark);
  for (const auto& [id, data] : ThePreferences()) {
    // The first failure skips the remaining writes, and the file on disk is then not touched.
    written = written && stored.WriteInt32(id) && stored.WriteContainer(*data);
  }
  return written && WriteFile(file, stored.Bytes());
}

// Destroys the containers, so pointers from the getters below must not be used afterwards.
void ForgetPreferences() {
  ThePreferences().clear();
}

BaseContainer* GetWorldPluginData(std::int32_t id) {
  const auto found = ThePreferences().find(id);
  return found == ThePreferences().end() ? nullptr : found->second.get();
}

BaseContainer* GetWorldContainerInstance() {
  constexpr std::int32_t kHostId = 0;
  constexpr std::int32_t kDefaultLights = 8;
  if (FailsNow(Fault::kWorldPreferences)) return nullptr;
  std::unique_ptr<BaseContainer>& stored = ThePreferences()[kHostId];
  if (stored == nullptr) {
    stored = std::make_unique<BaseContainer>();
    // Defaults are set only when the container is created, not added to one that was loaded
    // without them.
    stored->SetData(WORLD_VIEW_LIGHTS, kDefaultLights);
    stored->SetData(WORLD_VIEW_SHADOW_LIGHTS, kDefaultLights);
  }
  return stored.get();
}

bool SetWorldPluginData(std::int32_t id, const BaseContainer& data) {
  if (FailsNow(Fault::kWorldData, id)) return false;
  std::unique_ptr<BaseContainer>& stored = ThePreferences()[id];
  // An existing container is assigned to, not replaced, so pointers handed out earlier stay valid
  // and see the new data.
  if (stored == nullptr) stored = std::make_unique<BaseContainer>();
  *stored = data;
  return true;
}

}  // namespace host

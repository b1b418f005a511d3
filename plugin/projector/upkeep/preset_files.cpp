// Saves a custom projector to a preset file, and loads one into a projector.
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/presets/file_name.h"
#include "host/loop/events.h"
#include "host/system/files.h"
#include "host/system/prompts.h"
#include "plugin/base/main_jobs.h"
#include "plugin/base/undo_step.h"
#include "plugin/base/write_failure.h"
#include "plugin/projector/parameters/custom_fields.h"
#include "plugin/projector/parameters/parameters.h"
#include "plugin/projector/upkeep/upkeep.h"

namespace kavel {
namespace {

// A file of exactly 4,194,304 bytes still passes, because only larger ones are refused.
constexpr std::uintmax_t kLargestPresetBytes = 4 * 1024 * 1024;

// Scripts name the file in the environment, which skips the dialog.
std::optional<host::Filename> AskPresetFile(host::FileSelectMode mode,
                                            const host::String& suggested_name = {}) {
  const char* fixed = std::getenv("BC_PRESET_FILE");
  if (fixed != nullptr && *fixed != '\0') return fixed;

  host::Filename file;
  const std::string stem = SanitizeFileName(suggested_name.Utf8());
  // The extension is added only to a stem that has text, so an empty one does not suggest a file
  // called ".json".
  if (!stem.empty()) file = stem + ".json";
  const bool chosen = mode == host::FileSelectMode::kSave
                          ? host::FileSelect(file, mode, "Save Custom Projector Preset", "json")
                          : host::FileSelect(file, mode, "Load Custom Projector Preset");
  return chosen ? std::optional(file) : std::nullopt;
}

// Tells the user why when it returns nullopt.
std::optional<CustomProjectorPreset> ReadPresetFile(const host::Filename& file) {
  const auto refuse = [](const std::string& reason) {
    host::MessageDialog("The preset was not loaded: " + reason);
    return std::nullopt;
  };
  std::error_code unreadable;
  // The overload with an error code reports a missing file through `unreadable` instead of
  // throwing. Asking for the size first keeps an oversized file from being read into memory.
  const std::uintmax_t size = std::filesystem::file_size(file, unreadable);
  if (unreadable || size == 0 || size > kLargestPresetBytes) {
    return refuse("the file could not be read, or is not a preset.\n\n" + file.string());
  }
  const std::optional<std::string> text = host::ReadFile(file);
  if (!text) return refuse("the file could not be read.\n\n" + file.string());

  CustomProjectorPreset preset;
  std::string error;
  // Whatever the reader had already put into `preset` is dropped on failure, because `refuse`
  // returns nullopt. The projector's data is not touched until a whole preset has been returned.
  if (!ReadCustomProjectorPreset(*text, preset, &error)) {
    return refuse(error + ".\n\n" + file.string() + "\n\nThe projector was left as it was.");
  }
  return preset;
}

// Nullopt when the user chose no file or it was refused.
std::optional<CustomProjectorPreset> AskPreset() {
  const auto file = AskPresetFile(host::FileSelectMode::kLoad);
  const auto preset = file ? ReadPresetFile(*file) : std::nullopt;
  if (preset) host::StatusSetText("Loaded " + file->string());
  return preset;
}

// The host presses the button of one selected projector after the other. The answer to the first
// press holds for the others, until the host has finished the click.
class SharedPreset {
 public:
  // With A, B and C selected, the press on A asks and leaves B and C waiting. B then removes
  // itself from the list and takes the stored answer, and C does the same. A stored nullopt is
  // handed out too, so one cancelled dialog is not followed by two more.
  std::optional<CustomProjectorPreset> For(const host::BaseObject& projector) {
    // The erase is both the test and the removal: each waiting projector gets the stored answer
    // once, and a further press on it asks again.
    if (std::erase(waiting_, host::BaseLink(&projector)) > 0) return preset_;
    waiting_ = OthersSelectedWith(projector);
    preset_ = AskPreset();
    // Clears the projectors that never got their press. Left in the list, they would silently
    // receive the old preset at a later click. The callback may hold `this` because the one
    // instance is a static.
    if (!waiting_.empty()) end_of_click_.Post([this] { waiting_.clear(); });
    return preset_;
  }

 private:
  static std::vector<host::BaseLink> OthersSelectedWith(const host::BaseObject& projector) {
    const host::BaseDocument* document = projector.GetDocument();
    // A projector that is not selected, or is in no document, waits for nobody, so its answer is
    // not shared.
    if (document == nullptr || !projector.GetBit(host::BIT_ACTIVE)) return {};
    std::vector<host::BaseObject*> others = document->GetActiveObjects();
    std::erase(others, &projector);
    return {others.begin(), others.end()};
  }

  std::optional<CustomProjectorPreset> preset_;
  std::vector<host::BaseLink> waiting_;
  PostOnce end_of_click_;
};

void ApplyUndoably(host::BaseObject& object, host::BaseContainer& data,
                   const CustomProjectorPreset& preset) {
  // The step must be opened, and the object entered in it, before the data is written, so that
  // undo has the old values to return to. It lives until the function ends. An object outside a
  // document is changed without an undo step.
  std::optional<UndoStep> step;
  if (object.GetDocument() != nullptr) step.emplace(*object.GetDocument()).Change(object);
  ApplyCustomProjectorPreset(data, preset);
}

}  // namespace

void SaveCustomProjectorPreset(host::BaseObject& object) {
  if (object.GetDataInstance() == nullptr || !host::GeIsMainThread()) return;
  const auto file = AskPresetFile(host::FileSelectMode::kSave, object.GetName());
  if (!file) return;

  // Read after the dialog, so a cancelled save builds no preset.
  const CustomProjectorPreset preset =
      CustomProjectorPresetFromObject(object.Data(), object.GetName());
  if (host::WriteFile(*file, WriteCustomProjectorPreset(preset))) {
    host::StatusSetText("Saved " + file->string());
  } else {
    ShowWriteFailure("The preset was not saved: the file could not be written.", *file);
  }
}

void LoadCustomProjectorPreset(host::BaseObject& object, Upkeep& upkeep) {
  host::BaseContainer* data = object.GetDataInstance();
  if (data == nullptr || !host::GeIsMainThread()) return;
  // Static, because the answer to one press has to outlive this call to reach the next projector.
  // The thread check above keeps it to the main thread, so it needs no lock.
  static SharedPreset shared;
  const std::optional<CustomProjectorPreset> preset = shared.For(object);
  if (!preset) return;

  // The order matters: the data holds the new values before the upkeep and the object hear of the
  // change. A refused or cancelled preset has returned above and leaves no undo step.
  ApplyUndoably(object, *data, *preset);
  NoteCasingEdit(object, upkeep);
  object.Message(MSG_PROJECTOR_RECONFIGURED);
}

}  // namespace kavel

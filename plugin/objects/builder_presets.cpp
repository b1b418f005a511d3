/*
 * Turns the fields of a Projector Builder into a JSON preset, and for a body also into a PNG
 * texture beside it. A save first settles the target file from the folder and the name, then asks
 * before replacing anything foreign, and only then reads the design and writes. Each of these
 * steps can end the save. A PresetSubject carries what differs between body and lens, so both take
 * the same path.
 */
#include "plugin/objects/builder_presets.h"

#include <filesystem>
#include <optional>
#include <string>

#include "engine/presets/file_name.h"
#include "host/loop/events.h"
#include "host/system/files.h"
#include "host/system/prompts.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/write_failure.h"
#include "plugin/materials/materials.h"
#include "plugin/objects/builder_parameters.h"

namespace kavel {
namespace {

// What differs between saving a body and saving a lens.
struct PresetSubject {
  ProceduralPreset::Kind kind;
  const char* noun;
  const char* name_label;
  Param<host::String> name;
  Param<host::String> status;

  // For the lens and the reason "no save folder is set." this gives "The lens preset was not
  // saved: no save folder is set."
  std::string NotSaved(const std::string& reason) const {
    return std::string("The ") + noun + " preset was not saved: " + reason;
  }
};

constexpr PresetSubject kBodySubject = {ProceduralPreset::kProjector, "projector", "Projector Name",
                                        BUILDER_PROJECTOR_NAME, BUILDER_PROJECTOR_STATUS};
constexpr PresetSubject kLensSubject = {ProceduralPreset::kLens, "lens", "Lens Name",
                                        BUILDER_LENS_NAME, BUILDER_LENS_STATUS};

// Tells the user why when it returns nullopt.
std::optional<host::Filename> PresetFileOf(const host::BaseContainer& data,
                                           const PresetSubject& subject) {
  const auto refuse = [&](const std::string& reason) {
    host::MessageDialog(subject.NotSaved(reason));
    return std::nullopt;
  };
  const host::Filename folder = Get(data, BUILDER_SAVE_FOLDER);
  if (folder.empty()) {
    return refuse(
        "no save folder is set.\n\nChoose a folder in \"Save Folder\" at the top of the Projector "
        "Builder, then press Save again.");
  }
  // With an error code the check does not throw; a folder that cannot be examined is treated like
  // a missing one.
  std::error_code ignored;
  if (!std::filesystem::is_directory(folder, ignored)) {
    return refuse("the save folder does not exist.\n\n" + folder.string() +
                  "\n\nCreate it, or choose another folder in \"Save Folder\".");
  }
  // Checked after sanitizing, since the cleaned name is what the file gets, and an empty stem
  // would leave a file called just ".json".
  const std::string stem = SanitizeFileName(Get(data, subject.name).Utf8());
  if (stem.empty()) {
    return refuse(std::string("\"") + subject.name_label +
                  "\" is empty.\n\nThe file is named after it. Fill it in, then press Save again.");
  }
  return folder / (stem + ".json");
}

// Takes the path by value, so the caller's path keeps its extension. "Hall.json" gives "Hall.png"
// in the same folder.
host::Filename TextureFileOf(host::Filename preset) {
  return preset.replace_extension(".png");
}

// Only an earlier preset of the same kind, with its texture, is replaced without a question.
bool MayReplace(const host::Filename& file, const PresetSubject& subject) {
  // True if no regular file is in the way, or if the user agrees to replace it.
  const auto may_go = [](const host::Filename& other, const std::string& what_it_is_not) {
    std::error_code ignored;
    return !std::filesystem::is_regular_file(other, ignored) ||
           host::QuestionDialog("A file of this name exists and is not " + what_it_is_not +
                                ".\n\n" + other.string() + "\n\nReplace it?");
  };
  const std::optional<std::string> text = host::ReadFile(file);
  ProceduralPreset existing;
  // A readable preset of the same kind also vouches for the texture beside it, so neither file is
  // asked about. A lens preset in the way of a projector preset does not count and leads to the
  // question.
  if (text && ReadProceduralPreset(*text, existing) && existing.kind == subject.kind) return true;
  // Up to two questions for a body, one for a lens, which has no texture. Declining the first
  // skips the second and ends the save.
  return may_go(file, std::string("a ") + subject.noun + " preset") &&
         (subject.kind == ProceduralPreset::kLens ||
          may_go(TextureFileOf(file), "the texture of a preset"));
}

// The design is in centimetres and the preset in metres, so a width of 80 is stored as 0.8. A lens
// preset leaves the body fields at their defaults, and a body preset the lens fields.
ProceduralPreset PresetOf(const CasingParametersCm& design, ProceduralPreset::Kind kind,
                          const host::String& name) {
  ProceduralPreset preset;
  preset.kind = kind;
  preset.name = name.Utf8();
  if (kind == ProceduralPreset::kLens) {
    preset.lens = {.type = design.Lens.Type,
                   .diameter = CentimetresAsMetres(design.Lens.Diameter),
                   .l1 = CentimetresAsMetres(design.Lens.L1),
                   .l2 = CentimetresAsMetres(design.Lens.L2),
                   .l3 = CentimetresAsMetres(design.Lens.L3),
                   .rotationDeg = design.Lens.RotationDeg};
    return preset;
  }
  // The offsets are taken from the computed lens exit, not from the LensOffset fields of the
  // design.
  const LensExitFrame exit = ScaledLensExitCm(design);
  preset.width = CentimetresAsMetres(design.Body.Width);
  preset.height = CentimetresAsMetres(design.Body.Height);
  preset.depth = CentimetresAsMetres(design.Body.Depth);
  preset.offsetX = CentimetresAsMetres(exit.Cx);
  preset.offsetY = CentimetresAsMetres(exit.Cy);
  return preset;
}

}  // namespace

void SaveBuilderPreset(host::BaseList2D& builder, ProceduralPreset::Kind kind) {
  host::BaseContainer* data = builder.GetDataInstance();
  if (data == nullptr) return;
  const PresetSubject& subject = kind == ProceduralPreset::kLens ? kLensSubject : kBodySubject;
  const std::optional<host::Filename> file = PresetFileOf(*data, subject);
  // Nothing more is said here: PresetFileOf has explained its refusal, and in MayReplace the user
  // has declined.
  if (!file || !MayReplace(*file, subject)) return;

  const CasingParametersCm design = ReadBuilderFields(*data);
  const ProceduralPreset preset = PresetOf(design, kind, Get(*data, subject.name));
  // The preset is written before the texture. If the texture then fails, the preset stays on disk,
  // the message says so, and the status text is not updated.
  if (!host::WriteFile(*file, WriteProceduralPreset(preset))) {
    ShowWriteFailure(subject.NotSaved("the file could not be written."), *file);
    return;
  }
  std::string status = "Saved " + file->string();
  if (kind == ProceduralPreset::kProjector) {
    const host::Filename texture = TextureFileOf(*file);
    if (!SaveCasingTexturePng(texture, design, ScaledLensExitCm(design))) {
      ShowWriteFailure("The projector preset was saved, but its texture could not be written.",
                       texture);
      return;
    }
    status += " and " + texture.string();
  }
  Set(*data, subject.status, status);
  // The status is a parameter of the builder, so its description is marked dirty and an event is
  // queued to show the new text.
  builder.SetDirty(host::DIRTYFLAGS_DESCRIPTION);
  host::EventAdd();
}

}  // namespace kavel

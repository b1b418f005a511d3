/*
 * Converts procedural presets to and from JSON. The kind selects what is read and written: "lens"
 * for a lens, "body" and "lensMount" for a projector; the other kind's fields stay at their
 * defaults on reading and are left out on writing. Parse runs the shared header check and readers
 * on a fresh preset and throws at the first error, which ReadProceduralPreset turns into a
 * message.
 */
#include "engine/presets/procedural_preset.h"

#include <cmath>
#include <stdexcept>

#include "engine/base/fail.h"
#include "engine/presets/preset_document.h"

namespace kavel {
namespace {

constexpr AmountWording kWording = {.number = "a number", .zero = "0"};

// The kind has no default: if it is absent, null or not one of the two strings, the preset is
// refused.
ProceduralPreset::Kind ReadKind(const Json& document) {
  const Json* kind = FindPresetValue(document, "kind");
  if (kind && *kind == "projector") return ProceduralPreset::kProjector;
  if (kind && *kind == "lens") return ProceduralPreset::kLens;
  throw std::runtime_error("\"kind\" must be \"projector\" or \"lens\"");
}

// Absent, null and wrongly typed sections all give the caller's message, because a preset without
// its main section describes nothing.
PresetSection NeededSection(const Json& document, const char* key, const char* message) {
  const Json* members = FindPresetValue(document, key);
  if (!members || !members->is_object()) throw std::runtime_error(message);
  return {key, members};
}

void ReadProjector(const Json& document, ProceduralPreset& preset) {
  const PresetSection body =
      NeededSection(document, "body", "a projector preset needs a \"body\" object");
  ReadPresetAmount(body, "width", AmountBound::kAboveZero, kWording, preset.width);
  ReadPresetAmount(body, "height", AmountBound::kAboveZero, kWording, preset.height);
  ReadPresetAmount(body, "depth", AmountBound::kAboveZero, kWording, preset.depth);

  const Json* members = FindPresetValue(document, "lensMount");
  // The mount is optional and read leniently: if it is not an object it counts as absent, and the
  // offsets keep their defaults.
  const PresetSection mount("lensMount", members && members->is_object() ? members : nullptr);
  ReadPresetNumber(mount, "offsetX", preset.offsetX);
  ReadPresetNumber(mount, "offsetY", preset.offsetY);
}

void ReadLens(const Json& document, ProceduralLensGeometry& lens) {
  const PresetSection section =
      NeededSection(document, "lens", "a lens preset needs a \"lens\" object");
  // These are references into `lens`, listed in the member order of PresetLens.
  ReadPresetLens(section, kWording,
                 {lens.type, lens.diameter, lens.l1, lens.l2, lens.l3, lens.rotationDeg});
}

ProceduralPreset Parse(std::string_view text) {
  const Json document = ParsePresetObject(text);
  CheckPresetHead(document, kProceduralFormat);
  ProceduralPreset preset;
  const Json* name = FindPresetValue(document, "name");
  if (name && name->is_string()) preset.name = name->get<std::string>();
  // Must come before the branch, which decides by kind which section is required.
  preset.kind = ReadKind(document);
  if (preset.kind == ProceduralPreset::kLens) {
    ReadLens(document, preset.lens);
  } else {
    ReadProjector(document, preset);
  }
  return preset;
}

}  // namespace

const char* LensTypeName(LensShape type) {
  if (type == kLensBent90) return "bent90";
  if (type == kLensBent180) return "bent180";
  return "straight";
}

double FullTurn(double degrees) {
  if (!std::isfinite(degrees)) return 0;
  // std::fmod keeps the sign of its first argument: -450 leaves -90, and adding 360 gives 270.
  const double rest = std::fmod(degrees, 360);
  return rest < 0 ? rest + 360 : rest;
}

bool ReadProceduralPreset(std::string_view text, ProceduralPreset& preset, std::string* error) {
  try {
    ProceduralPreset read = Parse(text);
    // Segment counts are not stored in the file.
    read.lens.segments = preset.lens.segments;
    read.lens.bend_segments = preset.lens.bend_segments;
    preset = std::move(read);
    return true;
  } catch (const std::runtime_error& refusal) {
    return Fail(error, refusal.what());
  }
}

std::string WriteProceduralPreset(const ProceduralPreset& preset) {
  const bool is_lens = preset.kind == ProceduralPreset::kLens;
  // The header is the same for both kinds and names the current version, so CheckPresetHead
  // accepts it on reading.
  OrderedJson document = {{"format", kProceduralFormat},
                          {"version", kPresetVersion},
                          {"kind", is_lens ? "lens" : "projector"},
                          {"name", preset.name},
                          {"units", "m"}};
  // Only the section that Parse requires for this kind is added. A lens preset thus loses any
  // casing sizes it holds, and a projector preset its lens geometry.
  if (is_lens) {
    const ProceduralLensGeometry& lens = preset.lens;
    document["lens"] = {{"type", LensTypeName(lens.type)},
                        {"diameter", lens.diameter},
                        {"l1", lens.l1},
                        {"l2", lens.l2},
                        {"l3", lens.l3},
                        {"rotationDeg", lens.rotationDeg}};
  } else {
    document["body"] = {
        {"width", preset.width}, {"height", preset.height}, {"depth", preset.depth}};
    document["lensMount"] = {{"offsetX", preset.offsetX}, {"offsetY", preset.offsetY}};
  }
  return PresetText(document);
}

}  // namespace kavel

// Reads and writes custom projector preset files.
#include <cmath>
#include <stdexcept>

#include "engine/base/fail.h"
#include "engine/presets/custom_projector.h"
#include "engine/presets/preset_document.h"
#include "engine/presets/procedural_preset.h"

namespace kavel {
namespace {

constexpr char kFormat[] = "kavel.customprojector";
// The zero text is pasted into messages as it is, as in "body.width must be > 0.000000". It plays
// no part in the comparison.
constexpr AmountWording kWording = {.number = "a finite number", .zero = "0.000000"};

// The two preset formats are easily confused, so this mistake gets its own message.
void RefuseProceduralPreset(const Json& document) {
  // A document with no format, or with another one, passes here and is left to CheckPresetHead.
  const Json* format = FindPresetValue(document, "format");
  if (!format || *format != kProceduralFormat) return;
  throw std::runtime_error(
      "this is a procedural 3D preset for the database (a body or a lens alone), not a custom "
      "projector preset");
}

// An absent or null section is returned with null members, so its values keep their defaults. A
// value of another type, such as "body": 3, is refused.
PresetSection GetPresetSection(const Json& document, const char* key) {
  const Json* members = FindPresetValue(document, key);
  if (members && !members->is_object()) {
    throw std::runtime_error("\"" + std::string(key) + "\" must be an object");
  }
  return {key, members};
}

// The sections in validation order. All of them are checked before any value.
struct Sections {
  explicit Sections(const Json& document)
      : frame(GetPresetSection(document, "frame")),
        optical_centre(GetPresetSection(document, "opticalCentre")),
        body(GetPresetSection(document, "body")),
        lens_mount(GetPresetSection(document, "lensMount")),
        lens(GetPresetSection(document, "lens")),
        matrix(GetPresetSection(document, "matrix")),
        shift(GetPresetSection(document, "shift")),
        throw_ratio(GetPresetSection(document, "throwRatio")) {}

  // Members are initialised in the order of this declaration, whatever the order of the
  // constructor's list. It therefore decides which error is reported first: if both "frame" and
  // "body" are malformed, the message is about "frame". Keep the two lists in the same order.
  PresetSection frame, optical_centre, body, lens_mount, lens, matrix, shift, throw_ratio;
};

void ReadSize(const PresetSection& section, const char* key, double& value) {
  ReadPresetAmount(section, key, AmountBound::kAboveZero, kWording, value);
}

// Zero is allowed but a negative value is not, as each direction has its own key.
void ReadShift(const PresetSection& section, const char* key, double& value) {
  ReadPresetAmount(section, key, AmountBound::kZeroOrMore, kWording, value);
}

void ReadPresetPixels(const PresetSection& section, const char* key, std::int32_t& value) {
  const Json* member = section.Find(key);
  if (!member) return;
  // The test is on the JSON type, so 1920.0 is refused although its value is whole.
  if (!member->is_number_integer()) section.Refuse(key, "a whole number of pixels");
  // The range is checked on a double, before narrowing. A value such as 3000000000 does not fit in
  // 32 bits and is thus refused instead of being converted to a wrong number.
  const double pixels = member->get<double>();
  if (pixels < 1 || pixels > 1000000) section.Refuse(key, "between 1 and 1000000");
  value = static_cast<std::int32_t>(pixels);
}

void ReadLumens(const Json& document, double& value) {
  const Json* lumens = FindPresetValue(document, "lumens");
  if (!lumens) return;
  // Anything but a number becomes -1, so it fails the check below and shares its message with
  // negative values.
  const double given = lumens->is_number() ? lumens->get<double>() : -1;
  if (!(given >= 0 && std::isfinite(given))) {
    throw std::runtime_error("\"lumens\" must be a number >= 0");
  }
  value = given;
}

void ReadThrowRatio(const PresetSection& section, CustomProjectorPreset& preset) {
  ReadSize(section, "min", preset.ThrowRatioMin);
  ReadSize(section, "max", preset.ThrowRatioMax);
  // Compared only after both reads, so a file that gives one bound is checked against the default
  // of the other. The message names "max" even if only "min" was given.
  if (preset.ThrowRatioMin > preset.ThrowRatioMax) section.Refuse("max", ">= throwRatio.min");
}

// A frame section enables the frame unless it explicitly disables it.
void ReadFrame(const PresetSection& section, CustomProjectorPreset& preset) {
  // Without a section the preset's own default for FrameEnabled stands, whereas an empty object
  // enables the frame. The sizes below are checked even when "enabled" is false.
  if (!section.Exists()) return;
  preset.FrameEnabled = true;
  if (const Json* enabled = section.Find("enabled")) {
    if (!enabled->is_boolean()) section.Refuse("enabled", "true or false");
    preset.FrameEnabled = enabled->get<bool>();
  }
  ReadSize(section, "width", preset.FrameWidth);
  ReadSize(section, "height", preset.FrameHeight);
  ReadSize(section, "depth", preset.FrameDepth);
  ReadSize(section, "tubeDiameter", preset.FrameTubeDiameter);
}

// Fills a fresh preset, so members missing from the file get default values and not those of the
// caller's earlier preset. The first error leaves by exception.
CustomProjectorPreset Parse(std::string_view text) {
  const Json document = ParsePresetObject(text);
  // Has to run before CheckPresetHead, which would refuse the same document with its general
  // message about "format".
  RefuseProceduralPreset(document);
  CheckPresetHead(document, kFormat);
  CustomProjectorPreset preset;
  const Json* name = FindPresetValue(document, "name");
  // A name that is not a string is ignored, unlike the other values, which are refused when they
  // have the wrong type.
  if (name && name->is_string()) preset.Name = name->get<std::string>();

  const Sections sections(document);
  ReadSize(sections.body, "width", preset.BodyWidth);
  ReadSize(sections.body, "height", preset.BodyHeight);
  ReadSize(sections.body, "depth", preset.BodyDepth);
  ReadPresetNumber(sections.lens_mount, "offsetX", preset.OffsetX);
  ReadPresetNumber(sections.lens_mount, "offsetY", preset.OffsetY);
  // The braces build a PresetLens of references, so the reader writes straight into `preset`.
  // Their order must match the members of PresetLens; swapping two lengths would still compile.
  ReadPresetLens(
      sections.lens, kWording,
      {preset.LensType, preset.Diameter, preset.L1, preset.L2, preset.L3, preset.RotationDeg});
  ReadPresetPixels(sections.matrix, "width", preset.MatrixWidth);
  ReadPresetPixels(sections.matrix, "height", preset.MatrixHeight);
  ReadLumens(document, preset.Lumens);
  ReadShift(sections.shift, "up", preset.ShiftUp);
  ReadShift(sections.shift, "down", preset.ShiftDown);
  ReadShift(sections.shift, "left", preset.ShiftLeft);
  ReadShift(sections.shift, "right", preset.ShiftRight);
  ReadPresetNumber(sections.optical_centre, "x", preset.OpticalCentreX);
  ReadPresetNumber(sections.optical_centre, "y", preset.OpticalCentreY);
  ReadThrowRatio(sections.throw_ratio, preset);
  ReadFrame(sections.frame, preset);
  return preset;
}

}  // namespace

bool ReadCustomProjectorPreset(std::string_view text, CustomProjectorPreset& preset,
                               std::string* error) {
  try {
    // Parse either returns a complete preset or throws before the assignment, so `preset` keeps
    // its old value when the text is refused.
    preset = Parse(text);
    return true;
  } catch (const std::runtime_error& refusal) {
    return Fail(error, refusal.what());
  }
}

// The keys have to match those that Parse looks up, since a misspelt one would silently read back
// as a default. Values are written unchecked. The frame section is always written, and its
// "enabled" member is essential: without it, reading the file would turn a disabled frame on.
std::string WriteCustomProjectorPreset(const CustomProjectorPreset& preset) {
  return PresetText({
      {"format", kFormat},
      {"version", kPresetVersion},
      {"name", preset.Name},
      {"units", "m"},
      {"body",
       {{"width", preset.BodyWidth}, {"height", preset.BodyHeight}, {"depth", preset.BodyDepth}}},
      {"lensMount", {{"offsetX", preset.OffsetX}, {"offsetY", preset.OffsetY}}},
      {"lens",
       {{"type", LensTypeName(preset.LensType)},
        {"diameter", preset.Diameter},
        {"l1", preset.L1},
        {"l2", preset.L2},
        {"l3", preset.L3},
        {"rotationDeg", preset.RotationDeg}}},
      {"opticalCentre", {{"x", preset.OpticalCentreX}, {"y", preset.OpticalCentreY}}},
      {"matrix", {{"width", preset.MatrixWidth}, {"height", preset.MatrixHeight}}},
      {"lumens", preset.Lumens},
      {"shift",
       {{"up", preset.ShiftUp},
        {"down", preset.ShiftDown},
        {"left", preset.ShiftLeft},
        {"right", preset.ShiftRight}}},
      {"throwRatio", {{"min", preset.ThrowRatioMin}, {"max", preset.ThrowRatioMax}}},
      {"frame",
       {{"enabled", preset.FrameEnabled},
        {"width", preset.FrameWidth},
        {"height", preset.FrameHeight},
        {"depth", preset.FrameDepth},
        {"tubeDiameter", preset.FrameTubeDiameter}}},
  });
}

}  // namespace kavel

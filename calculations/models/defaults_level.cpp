// Level L15: what new objects and shaders hold, and a custom projector's presets. Defaults are
// read from fresh nodes, so that a changed default shows in the results.
#include <optional>
#include <stdexcept>
#include <utility>

#include "calculations/calculation.h"
#include "calculations/levels.h"
#include "calculations/models/custom_fields_json.h"
#include "calculations/scratch/objects.h"
#include "engine/card/srgb_tables.h"
#include "engine/presets/file_name.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/part_objects.h"
#include "plugin/projector/parameters/custom_fields.h"
#include "plugin/projector/parameters/records.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/shaders/shaders.h"

namespace kavel {
namespace {

TestCardSettings MakeDefaultCardSettings() {
  const host::Owned<host::BaseShader> shader = host::BaseShader::Alloc(kTestPatternShader);
  if (shader == nullptr) throw std::runtime_error("cannot allocate the test card");
  const std::optional<TestCardSettings> settings = ReadTestCardSettings(shader.get());
  if (!settings) throw std::runtime_error("the test card gave no parameters");
  // Returns a copy, because the shader is released when this function ends.
  return *settings;
}

host::BaseContainer CopyDefaultObjectContainer(std::int32_t type) {
  // The object lives only until the end of this statement, so the container has to be returned by
  // value.
  return AllocScratchObject(type, "cannot allocate object " + std::to_string(type))->Data();
}

host::Owned<host::BaseObject> NewProjector() {
  return AllocScratchObject(kProjectorObject, "cannot allocate a projector");
}

Json SafeFileStem(const Json& input) {
  return {{"text", SanitizeFileName(JsonTextAt(input, "name"))}};
}

// The decoding function is a template argument rather than a captured value, so that each instance
// is a plain function that fits in the table of calculations below. ImagePositions and
// DefaultMatrixSide do the same with a field and a parameter.
template <double (*decode)(double)>
Json DecodeSrgb(const Json& input) {
  return {{"value", decode(JsonNumberAt(input, "c"))}};
}

Json CustomTextX(const Json&) {
  // Reports the x of the first entry alone and takes no index, unlike CustomTextY.
  return {{"value", MakeDefaultCardSettings().textEntries[0].x}};
}

Json CustomTextY(const Json& input) {
  const std::int32_t i = JsonIntegerAt(input, "i");
  // Valid indices run from 0 to kCardEntries - 1. std::cmp_greater_equal compares the values
  // correctly even if the two integer types differ in sign.
  if (i < 0 || std::cmp_greater_equal(i, kCardEntries)) {
    throw std::runtime_error("no custom text " + std::to_string(i));
  }
  return {{"value", MakeDefaultCardSettings().textEntries[i].y}};
}

template <double CardImageEntry::* coordinate>
Json ImagePositions(const Json&) {
  const TestCardSettings card = MakeDefaultCardSettings();
  Json values = Json::array();
  // Gives one number per image entry, in the order of the card.
  for (const CardImageEntry& image : card.imageEntries) values.push_back(image.*coordinate);
  return {{"value", values}};
}

Json FrameDefaults(const Json&) {
  const host::BaseContainer frame = CopyDefaultObjectContainer(kFrameObject);
  return {{"width", MetresOf(frame, FRAME_WIDTH)},
          {"height", MetresOf(frame, FRAME_HEIGHT)},
          {"depth", MetresOf(frame, FRAME_DEPTH)},
          {"thickness", MetresOf(frame, FRAME_BAR)}};
}

Json LensDefaults(const Json&) {
  const host::BaseContainer lens = CopyDefaultObjectContainer(kLensObject);
  // The rotation is a fixed 0. The other members are read from the new object, with lengths turned
  // into metres.
  return {{"lens",
           {{"type", Get(lens, LENS_TYPE)},
            {"diameter", MetresOf(lens, LENS_DIAMETER)},
            {"l1", MetresOf(lens, LENS_L1)},
            {"l2", MetresOf(lens, LENS_L2)},
            {"l3", MetresOf(lens, LENS_L3)},
            {"rotation_deg", 0.0}}},
          {"segments", Get(lens, LENS_SEGMENTS)},
          {"bend_segments", Get(lens, LENS_BEND_SEGMENTS)}};
}

Json ProjectorDefaults(const Json&) {
  // The temporary projector lives until the whole statement is done, so its data can be read
  // throughout the call.
  return {{"fields", CustomFieldsToJson(NewProjector()->Data())}};
}

template <const Param<std::int32_t>& side>
Json DefaultMatrixSide(const Json&) {
  return {{"value", Get(NewProjector()->Data(), side)}};
}

Json ImageAspect(const Json& input) {
  const auto projector = NewProjector();
  const std::int32_t width = JsonIntegerAt(input, "h");
  const std::int32_t height = JsonIntegerAt(input, "v");
  // The aspect depends on the two input numbers alone, yet the calculation still fails if a new
  // projector has no records.
  if (RecordsOf(projector.get()) == nullptr) throw std::runtime_error("no generator data");
  return {{"value", MatrixAspect(width, height)}};
}

Json PresetToFields(const Json& input) {
  const auto projector = NewProjector();
  CustomProjectorPreset preset;
  // A preset that cannot be read gives a JSON null instead of an error, and the projector is left
  // untouched.
  if (!ReadCustomProjectorPreset(JsonTextAt(input, "json"), preset)) return nullptr;
  // Writes through the object's own container, so that the Data() call below sees the preset's
  // values on top of the defaults.
  ApplyCustomProjectorPreset(*projector->GetDataInstance(), preset);
  return {{"fields", CustomFieldsToJson(projector->Data())}};
}

Json FieldsToPreset(const Json& input) {
  const auto projector = NewProjector();
  // The fields are laid over a new projector's defaults, so a field that is left out keeps its
  // default in the preset. An input without "fields" throws, while a null there gives the preset
  // of an unchanged projector.
  ApplyCustomFieldsJson(*projector->GetDataInstance(), input.at("fields"));
  return {{"preset", CustomPresetToJson(CustomProjectorPresetFromObject(
                         projector->Data(), JsonTextAt(input, "name")))}};
}

}  // namespace

Json ParityLevelL15(const std::string& name, const Json& input) {
  // Pairs the name that a caller asks for with the function that answers it. The names are matched
  // as text, so changing one breaks the callers that use it, whatever the function is called.
  static constexpr Calculation kCalculations[] = {
      {"SafeFileStem", SafeFileStem},
      {"SRGBToLinear", DecodeSrgb<SRGBToLinear>},
      {"SRGBToLinearExact", DecodeSrgb<SRGBToLinearExact>},
      {"DefaultCustomTextY", CustomTextY},
      {"kDefCustomTextX", CustomTextX},
      {"kDefImageX", ImagePositions<&CardImageEntry::x>},
      {"kDefImageY", ImagePositions<&CardImageEntry::y>},
      {"FrameObjectDefaults", FrameDefaults},
      {"ProceduralLensDefaults", LensDefaults},
      {"CustomProjectorDefaults", ProjectorDefaults},
      {"kDefaultMatrixH", DefaultMatrixSide<CUSTOM_MATRIX_WIDTH>},
      {"kDefaultMatrixV", DefaultMatrixSide<CUSTOM_MATRIX_HEIGHT>},
      {"ImageAspect", ImageAspect},
      {"CustomPresetToFields", PresetToFields},
      {"FieldsToCustomPreset", FieldsToPreset},
  };
  return Calculate(kCalculations, "generator: no L15 function ", name, input);
}

}  // namespace kavel

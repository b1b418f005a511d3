/*
 * Maps the parameters of a custom projector to a flat JSON object and back, and writes presets as
 * nested JSON. The tables kCustomNumbers and kCustomIntegers drive both directions, so a row added
 * to one of them is read and written without a change here. A few members outside the tables are
 * handled by name.
 */
#include "calculations/models/custom_fields_json.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "engine/placement/choice_ids.h"
#include "host/scene/object.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/part_objects.h"
#include "plugin/projector/parameters/custom_field_table.h"
#include "plugin/projector/parameters/custom_fields.h"

namespace kavel {
namespace {

// The row of that name, or null.
template <class Row, std::size_t n>
const Row* FindField(const Row (&table)[n], const std::string& key) {
  // The array size is deduced from the table, and a search that finds nothing ends one past its
  // last row, which becomes null.
  const Row* found = std::find_if(table, table + n, [&](const Row& row) { return row.key == key; });
  return found == table + n ? nullptr : found;
}

}  // namespace

Json CustomFieldsToJson(const host::BaseContainer& parameters) {
  const CustomProjectorFields fields = ReadCustomProjectorFields(parameters);
  // The two segment counts come from this fresh lens object, not from the given parameters. If it
  // cannot be created, both counts are 0.
  const host::Owned<host::BaseObject> lens = host::BaseObject::Alloc(kLensObject);
  const auto count = [&](const Param<std::int32_t>& param) {
    return lens ? Get(lens->Data(), param) : 0;
  };
  Json json = {{"lens_segments", count(LENS_SEGMENTS)},
               {"lens_bend_segments", count(LENS_BEND_SEGMENTS)},
               {"name_plate", fields.NamePlate},
               {"frame_enabled", fields.FrameEnabled}};
  for (const CustomNumber& number : kCustomNumbers) json[number.key] = fields.*number.field;
  for (const CustomInteger& integer : kCustomIntegers) json[integer.key] = fields.*integer.field;
  return json;
}

void ApplyCustomFieldsJson(host::BaseContainer& parameters, const Json& fields) {
  if (fields.is_null()) return;
  // The conversion to an object throws for an array, text or number, before anything is written.
  for (const auto& [key, value] : fields.get<Json::object_t>()) {
    if (const CustomNumber* number = FindField(kCustomNumbers, key)) {
      // Lengths arrive in metres and are stored in host units, so 1.5 becomes 150. Other numbers
      // are stored as they come.
      const double scale = number->is_length ? kHostUnitsPerMetre : 1;
      Set(parameters, number->param, value.get<double>() * scale);
    } else if (const CustomInteger* integer = FindField(kCustomIntegers, key)) {
      Set(parameters, integer->param, JsonInteger(value));
    } else if (key == "frame_enabled") {
      // Either value overwrites the frame choice, so false also drops a catalogue frame that was
      // chosen before.
      Set(parameters, PROJECTOR_FRAME_CHOICE,
          value.get<bool>() ? kCustomFrameChoice : kNoFrameChoice);
    } else if (key != "lens_segments" && key != "lens_bend_segments" && key != "name_plate") {
      // The three names excluded above are written by CustomFieldsToJson but cannot be set here.
      // They are skipped without an error, so that its output can be passed back in as it is.
      throw std::runtime_error("no Custom field " + key);
    }
  }
}

Json CustomPresetToJson(const CustomProjectorPreset& preset) {
  // Copies the numbers as the preset holds them, without the unit scaling that the casing forms
  // apply.
  return {{"name", preset.Name},
          {"body",
           {{"width", preset.BodyWidth},
            {"height", preset.BodyHeight},
            {"depth", preset.BodyDepth},
            {"lens_offset_x", preset.OffsetX},
            {"lens_offset_y", preset.OffsetY}}},
          {"lens",
           {{"type", preset.LensType},
            {"diameter", preset.Diameter},
            {"l1", preset.L1},
            {"l2", preset.L2},
            {"l3", preset.L3},
            {"rotation_deg", preset.RotationDeg}}},
          {"matrix_width", preset.MatrixWidth},
          {"matrix_height", preset.MatrixHeight},
          {"lumens", preset.Lumens},
          {"shift_up", preset.ShiftUp},
          {"shift_down", preset.ShiftDown},
          {"shift_left", preset.ShiftLeft},
          {"shift_right", preset.ShiftRight},
          {"throw_ratio_min", preset.ThrowRatioMin},
          {"throw_ratio_max", preset.ThrowRatioMax},
          {"frame",
           {{"enabled", preset.FrameEnabled},
            {"width", preset.FrameWidth},
            {"height", preset.FrameHeight},
            {"depth", preset.FrameDepth},
            {"tube_diameter", preset.FrameTubeDiameter}}}};
}

}  // namespace kavel

// The tables of the configuration panel: its gadgets, the projector parameter behind each field,
// and the eyes that show or hide parameters in the attribute manager. Any thread.
#pragma once

#include <cstdint>
#include <span>

#include "engine/presets/procedural_preset.h"
#include "plugin/projector/projector.h"

namespace kavel {

enum ConfigGadget : std::int32_t {
  CONFIG_TYPE = 1000,
  CONFIG_CUSTOM_SCROLL = 1002,
  CONFIG_CUSTOM_FORM = 1003,
  CONFIG_HEADER = 1004,
  CONFIG_SPEC_SHEET = 1005,
  CONFIG_MODEL_LIST = 1006,
  CONFIG_DATABASE_FORM = 1008,
  CONFIG_SERIES_LIST = 1009,
  CONFIG_BRAND = 1010,
  CONFIG_MODEL = 1011,  // a value only: the model list chooses it
  CONFIG_LISTS = 1012,
  CONFIG_BRAND_LABEL = 1013,
  CONFIG_TYPE_GROUP = 1014,
  CONFIG_FORMS = 1015,
  CONFIG_FRAME_GROUP = 1016,
  CONFIG_FRAME = 1017,
  CONFIG_ACCESSORY = 1018,
  CONFIG_ACCESSORY_LABEL = 1019,
  CONFIG_BODY_WIDTH = 1112,
  CONFIG_BODY_HEIGHT = 1113,
  CONFIG_BODY_DEPTH = 1114,
  CONFIG_MATRIX_WIDTH = 1121,
  CONFIG_MATRIX_HEIGHT = 1122,
  CONFIG_LUMENS = 1123,
  CONFIG_LENS_TYPE = 1131,
  CONFIG_LENS_DIAMETER = 1132,
  CONFIG_LENS_L1 = 1133,
  CONFIG_LENS_OFFSET_X = 1134,
  CONFIG_LENS_OFFSET_Y = 1135,
  CONFIG_SHIFT_UP = 1136,
  CONFIG_SHIFT_DOWN = 1137,
  CONFIG_SHIFT_LEFT = 1138,
  CONFIG_SHIFT_RIGHT = 1139,
  CONFIG_THROW_RATIO_MIN = 1140,
  CONFIG_THROW_RATIO_MAX = 1141,
  CONFIG_LENS_L2 = 1143,
  CONFIG_LENS_L3 = 1144,
  CONFIG_LENS_ROTATION = 1145,
  CONFIG_CENTER_LENS_X = 1146,
  CONFIG_CENTER_LENS_Y = 1147,
  CONFIG_FRAME_ENABLED = 1151,
  CONFIG_FRAME_WIDTH = 1152,
  CONFIG_FRAME_HEIGHT = 1153,
  CONFIG_FRAME_DEPTH = 1154,
  CONFIG_FRAME_TUBE_DIAMETER = 1155,
  CONFIG_APPLY = 1200,
  CONFIG_CLOSE = 1201,
};

// The eyes of the custom form's rows are in CustomFieldTable.
enum ConfigEye : std::int32_t {
  // These two have no row and are always stored as open.
  EYE_RESERVED_1 = 1020,
  EYE_RESERVED_2 = 1021,
  EYE_DISPLAY = 1022,
  EYE_SPEC = 1023,
  EYE_BODY = 2001,
  EYE_MATRIX = 2002,
  EYE_OPTICS = 2003,
  EYE_FRAME = 2004,
  EYE_ALL = 2020,  // of the form that is shown
};

// Gadgets that belong to an eye or to the row of a field. EYE_ALL has one in each form.
constexpr std::int32_t EyeGadget(std::int32_t eye) {
  return 6000 + eye;
}
inline constexpr std::int32_t CONFIG_DATABASE_SHOW_ALL = 1007;
constexpr std::int32_t FieldRowGadget(std::int32_t field) {
  return 10000 + field;
}
constexpr std::int32_t FieldLabelGadget(std::int32_t field) {
  return 20000 + field;
}

enum class ConfigFieldKind {
  kInteger,
  kReal,
  kShiftLimit,   // a real; see AsFraction
  kFrameSwitch,  // on for the custom frame choice
};

struct ConfigFieldSpec {
  std::int32_t gadget;
  std::int32_t parameter;
  ConfigFieldKind kind = ConfigFieldKind::kInteger;
  std::int32_t eye = 0;
  const char* label = "";
  LensShape least_bend = kLensStraight;  // a straighter lens has no such row
  double fallback = 0;                   // shown for a stored 0, except by a shift limit
};

// Where the state of an eye is stored: in a bit of SHOW_FIELDS_MASK, or else in a flag of its own.
struct VisibilityEye {
  std::int32_t eye;
  std::int32_t bit = 0;
  const Param<bool>* flag = nullptr;
};

// A titled part of the custom form, with the fields in the order of their rows.
struct VisibilityGroup {
  ConfigEye eye;
  const char* title;
  std::span<const ConfigGadget> fields;
};

std::span<const ConfigFieldSpec> CustomFieldTable();
std::span<const ConfigFieldSpec> DatabaseFieldTable();
std::span<const VisibilityEye> VisibilityEyeTable();
std::span<const VisibilityGroup> VisibilityGroups();

// Searches both field tables. Null for any other gadget.
const ConfigFieldSpec* FindConfigField(std::int32_t gadget);

}  // namespace kavel

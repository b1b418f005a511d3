/*
 * Joins each gadget of the panel to a projector parameter and to the eye beside it, and hands
 * these tables out as spans. The rows are compile-time constants, but the custom fields are copied
 * once at run time to receive their fallback values. The eye table is then derived from the custom
 * rows: a row with a bit in the mask gives a bit eye, and a short second list supplies the flag
 * eyes. That derivation looks fields up through FindConfigField, so the field tables must never
 * depend on the eye table in return.
 */
#include "plugin/configuration/config_fields.h"

#include <algorithm>
#include <vector>

namespace kavel {
namespace {

using enum ConfigFieldKind;

// clang-format off
constexpr ConfigFieldSpec kCustomFields[] = {
  {CONFIG_BODY_WIDTH,          CUSTOM_BODY_WIDTH.id,          kReal,        1301, "Width (cm)"},
  {CONFIG_BODY_HEIGHT,         CUSTOM_BODY_HEIGHT.id,         kReal,        1302, "Height (cm)"},
  {CONFIG_BODY_DEPTH,          CUSTOM_BODY_DEPTH.id,          kReal,        1303, "Depth (cm)"},
  {CONFIG_MATRIX_WIDTH,        CUSTOM_MATRIX_WIDTH.id,        kInteger,     1304, "Resolution H (px)"},
  {CONFIG_MATRIX_HEIGHT,       CUSTOM_MATRIX_HEIGHT.id,       kInteger,     1305, "Resolution V (px)"},
  {CONFIG_LUMENS,              CUSTOM_LUMENS.id,              kReal,        1306, "Brightness (lm)"},
  {CONFIG_LENS_TYPE,           CUSTOM_LENS_TYPE.id,           kInteger,     1307, "Type"},
  {CONFIG_LENS_DIAMETER,       CUSTOM_LENS_DIAMETER.id,       kReal,        1308, "Diameter (cm)"},
  {CONFIG_LENS_L1,             CUSTOM_LENS_L1.id,             kReal,        1309, "Protrusion (cm)"},
  {CONFIG_LENS_L2,             CUSTOM_LENS_L2.id,             kReal,        1328, "L2 (cm)", kLensBent90},
  {CONFIG_LENS_L3,             CUSTOM_LENS_L3.id,             kReal,        1329, "L3 (cm)", kLensBent180},
  {CONFIG_LENS_ROTATION,       CUSTOM_LENS_ROTATION.id,       kReal,        1330, "Rotation (deg)", kLensBent90},
  {CONFIG_LENS_OFFSET_X,       CUSTOM_LENS_OFFSET_X.id,       kReal,        1310, "Offset X from Center (cm)"},
  {CONFIG_LENS_OFFSET_Y,       CUSTOM_LENS_OFFSET_Y.id,       kReal,        1311, "Offset Y from Center (cm)"},
  {CONFIG_CENTER_LENS_X,       CUSTOM_CENTER_LENS_X.id,       kReal,        1331, "Optical Centre X"},
  {CONFIG_CENTER_LENS_Y,       CUSTOM_CENTER_LENS_Y.id,       kReal,        1332, "Optical Centre Y"},
  {CONFIG_SHIFT_UP,            CUSTOM_SHIFT_UP.id,            kShiftLimit,  1312, "Max Shift Up (1 = half height)"},
  {CONFIG_SHIFT_DOWN,          CUSTOM_SHIFT_DOWN.id,          kShiftLimit,  1313, "Max Shift Down (1 = half height)"},
  {CONFIG_SHIFT_LEFT,          CUSTOM_SHIFT_LEFT.id,          kShiftLimit,  1314, "Max Shift Left (1 = half width)"},
  {CONFIG_SHIFT_RIGHT,         CUSTOM_SHIFT_RIGHT.id,         kShiftLimit,  1315, "Max Shift Right (1 = half width)"},
  {CONFIG_THROW_RATIO_MIN,     CUSTOM_THROW_RATIO_MIN.id,     kReal,        1316, "Throw Ratio min"},
  {CONFIG_THROW_RATIO_MAX,     CUSTOM_THROW_RATIO_MAX.id,     kReal,        1317, "Throw Ratio max"},
  {CONFIG_FRAME_ENABLED,       PROJECTOR_FRAME_CHOICE.id,     kFrameSwitch, 1318, "Enable frame"},
  {CONFIG_FRAME_WIDTH,         CUSTOM_FRAME_WIDTH.id,         kReal,        1319, "Width (cm)"},
  {CONFIG_FRAME_HEIGHT,        CUSTOM_FRAME_HEIGHT.id,        kReal,        1320, "Height (cm)"},
  {CONFIG_FRAME_DEPTH,         CUSTOM_FRAME_DEPTH.id,         kReal,        1321, "Depth (cm)"},
  {CONFIG_FRAME_TUBE_DIAMETER, CUSTOM_FRAME_TUBE_DIAMETER.id, kReal,        1322, "Diameter (cm)"},
};
// clang-format on

constexpr ConfigFieldSpec kDatabaseFields[] = {{CONFIG_BRAND, PROJECTOR_BRAND.id},
                                               {CONFIG_MODEL, PROJECTOR_MODEL.id},
                                               {CONFIG_FRAME, PROJECTOR_FRAME_CHOICE.id},
                                               {CONFIG_ACCESSORY, PROJECTOR_ACCESSORY_CHOICE.id}};

// These arrays set the order of the rows in the form, which need not be the order of
// kCustomFields. A field that is in none of them gets no row in the layout, and its eye is not
// reached by a group eye.
constexpr ConfigGadget kBodyRows[] = {CONFIG_BODY_WIDTH, CONFIG_BODY_HEIGHT, CONFIG_BODY_DEPTH};
constexpr ConfigGadget kMatrixRows[] = {CONFIG_MATRIX_WIDTH, CONFIG_MATRIX_HEIGHT, CONFIG_LUMENS};
constexpr ConfigGadget kOpticsRows[] = {
    CONFIG_LENS_TYPE,     CONFIG_LENS_DIAMETER, CONFIG_LENS_L1,         CONFIG_LENS_OFFSET_X,
    CONFIG_LENS_OFFSET_Y, CONFIG_CENTER_LENS_X, CONFIG_CENTER_LENS_Y,   CONFIG_SHIFT_UP,
    CONFIG_SHIFT_DOWN,    CONFIG_SHIFT_LEFT,    CONFIG_SHIFT_RIGHT,     CONFIG_LENS_L2,
    CONFIG_LENS_L3,       CONFIG_LENS_ROTATION, CONFIG_THROW_RATIO_MIN, CONFIG_THROW_RATIO_MAX};
constexpr ConfigGadget kFrameRows[] = {CONFIG_FRAME_ENABLED, CONFIG_FRAME_WIDTH,
                                       CONFIG_FRAME_HEIGHT, CONFIG_FRAME_DEPTH,
                                       CONFIG_FRAME_TUBE_DIAMETER};

// The eye of a group has no stored state and is absent from VisibilityEyeTable. ConfigValues works
// it out from the eyes of the rows listed here. The spans point at the arrays above, which live as
// long as the program.
constexpr VisibilityGroup kGroups[] = {{EYE_BODY, "Projector body", kBodyRows},
                                       {EYE_MATRIX, "Matrix", kMatrixRows},
                                       {EYE_OPTICS, "Optics", kOpticsRows},
                                       {EYE_FRAME, "Frame", kFrameRows}};

// These fields have no bit in SHOW_FIELDS_MASK.
constexpr std::pair<ConfigGadget, const Param<bool>*> kFlaggedFields[] = {
    {CONFIG_LENS_L2, &SHOW_LENS_L2},
    {CONFIG_LENS_L3, &SHOW_LENS_L3},
    {CONFIG_LENS_ROTATION, &SHOW_LENS_ROTATION},
    {CONFIG_CENTER_LENS_X, &SHOW_CENTER_LENS_X},
    {CONFIG_CENTER_LENS_Y, &SHOW_CENTER_LENS_Y}};

// Returns the gadget of the first row whose eye has neither a bit nor a flag, or 0.
constexpr std::int32_t FindFieldWithoutSwitch() {
  // Runs at compile time for the assertion below. A new row in kCustomFields therefore breaks the
  // build until FieldBit knows its parameter or kFlaggedFields lists its gadget. Without either,
  // its eye would be missing from ListEyes and its state could not be stored.
  for (const ConfigFieldSpec& field : kCustomFields) {
    const auto is_field = [&](const auto& flagged) { return flagged.first == field.gadget; };
    const bool has_switch =
        FieldBit(field.parameter) != 0 || std::ranges::any_of(kFlaggedFields, is_field);
    if (!has_switch) return field.gadget;
  }
  return 0;
}
static_assert(FindFieldWithoutSwitch() == 0, "the eye beside this gadget has no switch");

std::vector<VisibilityEye> ListEyes() {
  // The two reserved bits are given as literals because no field stands behind them. EYE_SPEC
  // leaves its bit at 0, and a reader tests the flag pointer first to tell the two kinds apart.
  std::vector<VisibilityEye> eyes = {{EYE_RESERVED_1, 0x1},
                                     {EYE_RESERVED_2, 0x2},
                                     {EYE_DISPLAY, FieldBit(GROUP_DISPLAY)},
                                     {.eye = EYE_SPEC, .flag = &SHOW_SPEC_SHEET}};
  // A bit of 0 means that the parameter has no place in the mask. Such a field is skipped here and
  // added by the next loop, so each row ends up with one eye.
  for (const ConfigFieldSpec& field : kCustomFields) {
    if (const std::int32_t bit = FieldBit(field.parameter)) eyes.push_back({field.eye, bit});
  }
  for (const auto& [gadget, flag] : kFlaggedFields) {
    // The lookup result is used without a null check, so every gadget in kFlaggedFields must also
    // have a row in a field table.
    eyes.push_back({.eye = FindConfigField(gadget)->eye, .flag = flag});
  }
  return eyes;
}

// Takes the fallbacks from a default CustomProjectorFields, written to a scratch container under
// the same parameter ids that a projector uses. The form and the defaults of the engine thus
// cannot drift apart, and no number has to be repeated in kCustomFields.
std::vector<ConfigFieldSpec> ListCustomFields() {
  host::BaseContainer initial;
  WriteCustomFields(initial, CustomProjectorFields(), /*round=*/true);
  std::vector<ConfigFieldSpec> fields(std::begin(kCustomFields), std::end(kCustomFields));
  for (ConfigFieldSpec& field : fields) field.fallback = initial.GetFloat(field.parameter);
  return fields;
}

}  // namespace

std::span<const ConfigFieldSpec> CustomFieldTable() {
  // Built at the first call, and the language makes that safe for several threads at once. The
  // vector is never changed afterwards, so spans and pointers into it stay valid until the program
  // ends.
  static const std::vector<ConfigFieldSpec> fields = ListCustomFields();
  return fields;
}

std::span<const ConfigFieldSpec> DatabaseFieldTable() {
  return kDatabaseFields;
}

std::span<const VisibilityEye> VisibilityEyeTable() {
  // The first call also builds the custom field table, because ListEyes searches it.
  static const std::vector<VisibilityEye> eyes = ListEyes();
  return eyes;
}

std::span<const VisibilityGroup> VisibilityGroups() {
  return kGroups;
}

// Goes by gadget and not by parameter, since CONFIG_FRAME_ENABLED and CONFIG_FRAME share
// PROJECTOR_FRAME_CHOICE and a search by parameter would be ambiguous. The pointer leads into a
// static table, so callers may keep it.
const ConfigFieldSpec* FindConfigField(std::int32_t gadget) {
  for (const auto table : {CustomFieldTable(), DatabaseFieldTable()}) {
    const auto found = std::ranges::find(table, gadget, &ConfigFieldSpec::gadget);
    if (found != table.end()) return &*found;
  }
  return nullptr;
}

}  // namespace kavel

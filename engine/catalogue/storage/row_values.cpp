/*
 * Describes the columns of four row structs in static tables and turns a row into named SQL values
 * from them. Each table sorts its columns by how an unknown value is written: plain columns go out
 * unchanged, while optional and not_negative ones pass through OptionalValue, which can make them
 * NULL. ValuesOf walks these three lists in that order and leaves out the keys, which UpsertRow
 * and UpdateRow take separately. Adding a field therefore means choosing the right list, not
 * changing ValuesOf.
 */
#include "engine/catalogue/storage/row_values.h"

#include <cassert>

namespace kavel {
namespace {

// Unknown are an id of 0, a negative number and an empty text. Some records keep ids as texts.
bool IsId(std::string_view column) {
  // The prefix alone decides, and case matters: IdBrand is an id, IsDefault is not.
  return column.starts_with("Id");
}

// The name plays no part for a double: 0.0 is a known value and is kept, -1.0 becomes NULL.
SqlValue OptionalValue(std::string_view, double value) {
  return OptionalReal(value);
}
// Zero is where the two cases differ: it is NULL for an id but a valid count otherwise. Negative
// numbers are NULL in both.
SqlValue OptionalValue(std::string_view column, std::int32_t value) {
  return IsId(column) ? OptionalId(value) : OptionalCount(value);
}
// An id kept as the text "42" is written as the integer 42, and as NULL if the text has no leading
// integer. Other texts are NULL only when empty.
SqlValue OptionalValue(std::string_view column, const std::string& value) {
  return IsId(column) ? IdFromText(value) : OptionalText(value);
}

}  // namespace

// The row type is deduced from the return type, so each specialisation needs no explicit template
// argument.
template <>
const TableColumns<ProjectorRow>& ColumnsOf() {
  using Row = ProjectorRow;
  // Built on the first call and kept for the rest of the program, so the returned reference stays
  // valid. In each entry the first name is the one ValuesOf writes. The second can differ between
  // tables for the same field, as with id_projector here and id_projo in RelationRow, so it must
  // be spelled out each time.
  static const TableColumns<Row> columns = {
      .keys = {{"IdProjector", "id_projector", &Row::IdProjector}},
      .plain = {{"IdBrand", "id_brand", &Row::IdBrand},
                {"Label", "label", &Row::Label},
                {"Ref", "ref", &Row::Ref},
                {"MatrixH", "matrix_h", &Row::MatrixH},
                {"MatrixV", "matrix_v", &Row::MatrixV},
                {"Width", "width", &Row::Width},
                {"Height", "height", &Row::Height},
                {"Depth", "depth", &Row::Depth},
                {"StackMaxWNF", "stack_max", &Row::StackMaxWNF},
                {"ImageRatioH", "image_ratio_h", &Row::ImageRatioH},
                {"ImageRatioV", "image_ratio_v", &Row::ImageRatioV},
                {"HasQuadPixelDrive", "has_quad_pixel_drive", &Row::HasQuadPixelDrive}},
      .optional = {{"Model3DName", "model_name", &Row::Model3DName},
                   {"IdChipTechnology", "chip_technology", &Row::IdChipTechnology},
                   {"IdLampType", "lamp_type", &Row::IdLampType},
                   {"IdPbrMaterial", "id_pbr_material", &Row::IdPbrMaterial},
                   {"IdChassisColor", "id_chassis_color", &Row::IdChassisColor},
                   {"IdLensMounting", "id_lens_mounting", &Row::IdLensMounting},
                   {"IdSerie", "id_serie", &Row::IdSerie}},
      .not_negative = {{"ChipSizeD", "chip_size_d", &Row::ChipSizeD},
                       {"LumensNormalISO", "lumens_normal_iso", &Row::LumensNormalISO},
                       {"LumensNormalANSI", "lumens_normal_ansi", &Row::LumensNormalANSI},
                       {"LumensEcoISO", "lumens_eco_iso", &Row::LumensEcoISO},
                       {"LumensEcoANSI", "lumens_eco_ansi", &Row::LumensEcoANSI},
                       {"Weight", "weight", &Row::Weight},
                       {"PowerNormal220", "power_normal_220", &Row::PowerNormal220},
                       {"PowerEco220", "power_eco_220", &Row::PowerEco220},
                       {"RefreshRate", "refresh_rate", &Row::RefreshRate},
                       {"ContrastRatio", "contrast_ratio", &Row::ContrastRatio},
                       {"VInclination", "v_inclination", &Row::VInclination},
                       {"HInclination", "h_inclination", &Row::HInclination},
                       {"PowerStrike220", "power_strike_220", &Row::PowerStrike220},
                       {"ChipSizeL", "chip_size_l", &Row::ChipSizeL},
                       {"StackHeightWNF", "hauteur_stack_sf", &Row::StackHeightWNF}}};
  return columns;
}

template <>
const TableColumns<LensRow>& ColumnsOf() {
  using Row = LensRow;
  // Ref is optional here but plain for projectors: an empty one is written as NULL for a lens and
  // unchanged for a projector. IdBrand differs in the same way.
  static const TableColumns<Row> columns = {
      .keys = {{"IdLens", "id_lens", &Row::IdLens}},
      .plain = {{"Label", "label", &Row::Label},
                {"MinFValue", "min_f_value", &Row::MinFValue},
                {"MaxFValue", "max_f_value", &Row::MaxFValue}},
      .optional = {{"Ref", "ref", &Row::Ref},
                   {"Model3DName", "model_name", &Row::Model3DName},
                   {"IdBrand", "brand", &Row::IdBrand},
                   {"IdPbrMaterial", "id_pbr_material", &Row::IdPbrMaterial},
                   {"IdLensType", "id_lens_type", &Row::IdLensType}},
      .not_negative = {{"Weight", "weight", &Row::Weight}}};
  return columns;
}

template <>
const TableColumns<RelationRow>& ColumnsOf() {
  using Row = RelationRow;
  // A relation is identified by both keys together. CenterLensX and CenterLensY are plain because
  // not_negative would turn an offset left of or below zero into NULL. The optional list is left
  // out and thus empty; designated initialisers must otherwise follow the order in which the
  // members are declared.
  static const TableColumns<Row> columns = {
      .keys = {{"IdProjector", "id_projo", &Row::IdProjector}, {"IdLens", "id_lens", &Row::IdLens}},
      .plain = {{"CommercialRatioMin", "commercial_ratio_min", &Row::CommercialRatioMin},
                {"CommercialRatioMax", "commercial_ratio_max", &Row::CommercialRatioMax},
                {"FormulaRatioLWSW", "formula_ratio_lw_sw", &Row::FormulaRatioLWSW},
                {"FormulaRatioLTSW", "formula_ratio_lt_sw", &Row::FormulaRatioLTSW},
                {"FormulaRatioLWL", "formula_ratio_lw_l", &Row::FormulaRatioLWL},
                {"FormulaRatioLTL", "formula_ratio_lt_l", &Row::FormulaRatioLTL},
                {"ImageCirclePolygon", "image_circle_polygon", &Row::ImageCirclePolygon},
                {"IsDefault", "is_default", &Row::IsDefault},
                {"CenterLensX", "center_lens_x", &Row::CenterLensX},
                {"CenterLensY", "center_lens_y", &Row::CenterLensY},
                {"PriorityLensesRange", "priority_lenses_range", &Row::PriorityLensesRange}},
      .not_negative = {{"LuminosityLossW", "luminosity_loss_w", &Row::LuminosityLossW},
                       {"LuminosityLossT", "luminosity_loss_t", &Row::LuminosityLossT}}};
  return columns;
}

template <>
const TableColumns<AccessoryRow>& ColumnsOf() {
  using Row = AccessoryRow;
  // Gives seven values per accessory: one plain, five optional and one not_negative. A Weight of
  // -1 becomes NULL, a Weight of 0 stays 0.
  static const TableColumns<Row> columns = {
      .keys = {{"IdAccessory", "id_accessory", &Row::IdAccessory}},
      .plain = {{"Label", "label", &Row::Label}},
      .optional = {{"Ref", "ref", &Row::Ref},
                   {"IdAccessoryType", "id_accessory_type", &Row::IdAccessoryType},
                   {"IdBrand", "id_brand", &Row::IdBrand},
                   {"Model3DName", "model_name", &Row::Model3DName},
                   {"IdPbrMaterial", "id_pbr_material", &Row::IdPbrMaterial}},
      .not_negative = {{"Weight", "weight", &Row::Weight}}};
  return columns;
}

// The column names in the result may refer to the static tables, which outlive it, while the field
// values are held by the result itself.
template <class Row>
RowValues ValuesOf(const Row& row) {
  RowValues values;
  for (const TableColumn<Row>& column : ColumnsOf<Row>().plain) {
    // The visit recovers the member pointer's type, so that the field converts to the matching
    // SqlValue alternative.
    std::visit([&](auto field) { values.push_back({column.name, row.*field}); }, column.field);
  }
  const auto add_optional = [&](const TableColumn<Row>& column) {
    // The field's type picks the OptionalValue overload at compile time; the column name then
    // separates ids from other values at run time.
    const auto value = [&](auto field) { return OptionalValue(column.name, row.*field); };
    values.push_back({column.name, std::visit(value, column.field)});
  };
  for (const TableColumn<Row>& column : ColumnsOf<Row>().optional) {
    // Guards the sorting of the tables: a number that is no id would silently lose its negative
    // values in this list. Whoever lists one as not_negative states that negative means unknown.
    assert((IsId(column.name) || std::holds_alternative<std::string Row::*>(column.field)) &&
           "numbers are listed as not_negative, or as plain if they can be negative");
    add_optional(column);
  }
  for (const TableColumn<Row>& column : ColumnsOf<Row>().not_negative) add_optional(column);
  return values;
}

// The template's body is visible only here, so other source files can link only against the
// instantiations listed below. A new row type needs its own ColumnsOf specialisation, placed
// before this point, and a line here.
template RowValues ValuesOf(const ProjectorRow&);
template RowValues ValuesOf(const LensRow&);
template RowValues ValuesOf(const RelationRow&);
template RowValues ValuesOf(const AccessoryRow&);

}  // namespace kavel

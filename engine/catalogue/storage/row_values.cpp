#include "engine/catalogue/storage/row_values.h"

namespace kavel {
namespace {

// Unknown are an id of 0, a negative number and an empty text. Some records keep ids as texts.
bool IsId(std::string_view column) {
  return column.starts_with("Id");
}

SqlValue OptionalValue(std::string_view, double value) {
  return OptionalReal(value);
}
SqlValue OptionalValue(std::string_view column, std::int32_t value) {
  return IsId(column) ? OptionalId(value) : OptionalCount(value);
}
SqlValue OptionalValue(std::string_view column, const std::string& value) {
  return IsId(column) ? IdFromText(value) : OptionalText(value);
}

}  // namespace

template <>
const TableColumns<ProjectorRow>& ColumnsOf() {
  using Row = ProjectorRow;
  static const TableColumns<Row> columns = {
      .keys = {{"IdProjector", &Row::IdProjector}},
      .required = {{"IdBrand", &Row::IdBrand},
                   {"Label", &Row::Label},
                   {"Ref", &Row::Ref},
                   {"MatrixH", &Row::MatrixH},
                   {"MatrixV", &Row::MatrixV},
                   {"Width", &Row::Width},
                   {"Height", &Row::Height},
                   {"Depth", &Row::Depth},
                   {"StackMaxWNF", &Row::StackMaxWNF},
                   {"ImageRatioH", &Row::ImageRatioH},
                   {"ImageRatioV", &Row::ImageRatioV},
                   {"HasQuadPixelDrive", &Row::HasQuadPixelDrive}},
      .optional = {{"Model3DName", &Row::Model3DName},
                   {"IdChipTechnology", &Row::IdChipTechnology},
                   {"ChipSizeD", &Row::ChipSizeD},
                   {"IdLampType", &Row::IdLampType},
                   {"LumensNormalISO", &Row::LumensNormalISO},
                   {"LumensNormalANSI", &Row::LumensNormalANSI},
                   {"LumensEcoISO", &Row::LumensEcoISO},
                   {"LumensEcoANSI", &Row::LumensEcoANSI},
                   {"Weight", &Row::Weight},
                   {"PowerNormal220", &Row::PowerNormal220},
                   {"PowerEco220", &Row::PowerEco220},
                   {"IdPbrMaterial", &Row::IdPbrMaterial},
                   {"RefreshRate", &Row::RefreshRate},
                   {"ContrastRatio", &Row::ContrastRatio},
                   {"VInclination", &Row::VInclination},
                   {"HInclination", &Row::HInclination},
                   {"PowerStrike220", &Row::PowerStrike220},
                   {"ChipSizeL", &Row::ChipSizeL},
                   {"StackHeightWNF", &Row::StackHeightWNF},
                   {"IdChassisColor", &Row::IdChassisColor},
                   {"IdLensMounting", &Row::IdLensMounting},
                   {"IdSerie", &Row::IdSerie}}};
  return columns;
}

template <>
const TableColumns<LensRow>& ColumnsOf() {
  using Row = LensRow;
  static const TableColumns<Row> columns = {.keys = {{"IdLens", &Row::IdLens}},
                                            .required = {{"Label", &Row::Label},
                                                         {"MinFValue", &Row::MinFValue},
                                                         {"MaxFValue", &Row::MaxFValue}},
                                            .optional = {{"Ref", &Row::Ref},
                                                         {"Model3DName", &Row::Model3DName},
                                                         {"IdBrand", &Row::IdBrand},
                                                         {"Weight", &Row::Weight},
                                                         {"IdPbrMaterial", &Row::IdPbrMaterial},
                                                         {"IdLensType", &Row::IdLensType}}};
  return columns;
}

template <>
const TableColumns<RelationRow>& ColumnsOf() {
  using Row = RelationRow;
  static const TableColumns<Row> columns = {
      .keys = {{"IdProjector", &Row::IdProjector}, {"IdLens", &Row::IdLens}},
      .required = {{"CommercialRatioMin", &Row::CommercialRatioMin},
                   {"CommercialRatioMax", &Row::CommercialRatioMax},
                   {"FormulaRatioLWSW", &Row::FormulaRatioLWSW},
                   {"FormulaRatioLTSW", &Row::FormulaRatioLTSW},
                   {"FormulaRatioLWL", &Row::FormulaRatioLWL},
                   {"FormulaRatioLTL", &Row::FormulaRatioLTL},
                   {"ImageCirclePolygon", &Row::ImageCirclePolygon},
                   {"IsDefault", &Row::IsDefault},
                   {"CenterLensX", &Row::CenterLensX},
                   {"CenterLensY", &Row::CenterLensY},
                   {"PriorityLensesRange", &Row::PriorityLensesRange}},
      .optional = {{"LuminosityLossW", &Row::LuminosityLossW},
                   {"LuminosityLossT", &Row::LuminosityLossT}}};
  return columns;
}

template <>
const TableColumns<AccessoryRow>& ColumnsOf() {
  using Row = AccessoryRow;
  static const TableColumns<Row> columns = {.keys = {{"IdAccessory", &Row::IdAccessory}},
                                            .required = {{"Label", &Row::Label}},
                                            .optional = {{"Ref", &Row::Ref},
                                                         {"IdAccessoryType", &Row::IdAccessoryType},
                                                         {"IdBrand", &Row::IdBrand},
                                                         {"Model3DName", &Row::Model3DName},
                                                         {"IdPbrMaterial", &Row::IdPbrMaterial},
                                                         {"Weight", &Row::Weight}}};
  return columns;
}

template <class Row>
RowValues ValuesOf(const Row& row) {
  RowValues values;
  for (const RowField<Row>& column : ColumnsOf<Row>().required) {
    std::visit([&](auto field) { values.push_back({column.name, row.*field}); }, column.field);
  }
  for (const RowField<Row>& column : ColumnsOf<Row>().optional) {
    const auto value = [&](auto field) { return OptionalValue(column.name, row.*field); };
    values.push_back({column.name, std::visit(value, column.field)});
  }
  return values;
}

template RowValues ValuesOf(const ProjectorRow&);
template RowValues ValuesOf(const LensRow&);
template RowValues ValuesOf(const RelationRow&);
template RowValues ValuesOf(const AccessoryRow&);

}  // namespace kavel

// Loads a catalogue's main tables from a JSON document.
#include "engine/base/fail.h"
#include "engine/catalogue/json_values.h"
#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/storage/row_fields.h"

namespace kavel {
namespace {

// A missing or null value leaves a field at its default.
void ReadMember(const Json* value, std::int32_t& field) {
  field = WholeInt32(JsonToDouble(value, field));
}
void ReadMember(const Json* value, double& field) {
  field = JsonToDouble(value, field);
}
void ReadMember(const Json* value, bool& field) {
  field = JsonToDouble(value, 0) != 0;
}
void ReadMember(const Json* value, std::string& field) {
  field = JsonToText(value, "");
}

template <class Row>
std::vector<Row> ReadRows(const Json& document, std::string_view name,
                          const RowFields<Row>& fields) {
  std::vector<Row> rows;
  const Json* const array = FindMember(document, name);
  if (array == nullptr || !array->is_array()) return rows;
  for (const Json& element : *array) {
    if (!element.is_object()) continue;
    Row& row = rows.emplace_back();
    for (const RowField<Row>& field : fields) {
      const Json* const value = FindMember(element, field.name);
      std::visit([&](auto member) { ReadMember(value, row.*member); }, field.field);
    }
  }
  return rows;
}

std::vector<LookupRow> ReadLookup(const Json& document, std::string_view name,
                                  std::string_view id) {
  return ReadRows<LookupRow>(document, name, {{id, &LookupRow::Id}, {"label", &LookupRow::Label}});
}

const RowFields<SerieRow>& SerieFields() {
  using Row = SerieRow;
  static const RowFields<Row> fields = {
      {"id_serie", &Row::IdSerie}, {"id_brand", &Row::IdBrand}, {"label", &Row::Label}};
  return fields;
}

const RowFields<ProjectorRow>& ProjectorFields() {
  using Row = ProjectorRow;
  static const RowFields<Row> fields = {{"id_projector", &Row::IdProjector},
                                        {"id_brand", &Row::IdBrand},
                                        {"label", &Row::Label},
                                        {"ref", &Row::Ref},
                                        {"matrix_h", &Row::MatrixH},
                                        {"matrix_v", &Row::MatrixV},
                                        {"width", &Row::Width},
                                        {"height", &Row::Height},
                                        {"depth", &Row::Depth},
                                        {"model_name", &Row::Model3DName},
                                        {"stack_max", &Row::StackMaxWNF},
                                        {"hauteur_stack_sf", &Row::StackHeightWNF},
                                        {"chip_technology", &Row::IdChipTechnology},
                                        {"chip_size_d", &Row::ChipSizeD},
                                        {"chip_size_l", &Row::ChipSizeL},
                                        {"lamp_type", &Row::IdLampType},
                                        {"lumens_normal_iso", &Row::LumensNormalISO},
                                        {"lumens_normal_ansi", &Row::LumensNormalANSI},
                                        {"lumens_eco_iso", &Row::LumensEcoISO},
                                        {"lumens_eco_ansi", &Row::LumensEcoANSI},
                                        {"image_ratio_h", &Row::ImageRatioH},
                                        {"image_ratio_v", &Row::ImageRatioV},
                                        {"weight", &Row::Weight},
                                        {"power_normal_220", &Row::PowerNormal220},
                                        {"power_eco_220", &Row::PowerEco220},
                                        {"has_quad_pixel_drive", &Row::HasQuadPixelDrive},
                                        {"id_pbr_material", &Row::IdPbrMaterial},
                                        {"refresh_rate", &Row::RefreshRate},
                                        {"contrast_ratio", &Row::ContrastRatio},
                                        {"v_inclination", &Row::VInclination},
                                        {"h_inclination", &Row::HInclination},
                                        {"power_strike_220", &Row::PowerStrike220},
                                        {"id_chassis_color", &Row::IdChassisColor},
                                        {"id_lens_mounting", &Row::IdLensMounting},
                                        {"id_serie", &Row::IdSerie}};
  return fields;
}

const RowFields<LensRow>& LensFields() {
  using Row = LensRow;
  static const RowFields<Row> fields = {{"id_lens", &Row::IdLens},
                                        {"ref", &Row::Ref},
                                        {"label", &Row::Label},
                                        {"model_name", &Row::Model3DName},
                                        {"brand", &Row::IdBrand},
                                        {"weight", &Row::Weight},
                                        {"id_pbr_material", &Row::IdPbrMaterial},
                                        {"id_lens_type", &Row::IdLensType},
                                        {"min_f_value", &Row::MinFValue},
                                        {"max_f_value", &Row::MaxFValue}};
  return fields;
}

const RowFields<RelationRow>& RelationFields() {
  using Row = RelationRow;
  static const RowFields<Row> fields = {{"id_projo", &Row::IdProjector},
                                        {"id_lens", &Row::IdLens},
                                        {"commercial_ratio_min", &Row::CommercialRatioMin},
                                        {"commercial_ratio_max", &Row::CommercialRatioMax},
                                        {"formula_ratio_lw_sw", &Row::FormulaRatioLWSW},
                                        {"formula_ratio_lt_sw", &Row::FormulaRatioLTSW},
                                        {"formula_ratio_lw_l", &Row::FormulaRatioLWL},
                                        {"formula_ratio_lt_l", &Row::FormulaRatioLTL},
                                        {"is_default", &Row::IsDefault},
                                        {"center_lens_x", &Row::CenterLensX},
                                        {"center_lens_y", &Row::CenterLensY},
                                        {"priority_lenses_range", &Row::PriorityLensesRange},
                                        {"luminosity_loss_w", &Row::LuminosityLossW},
                                        {"luminosity_loss_t", &Row::LuminosityLossT}};
  return fields;
}

}  // namespace

bool ProjectorDatabase::LoadFromJson(std::string_view text, std::string* error) {
  Clear();
  path_.clear();
  const Json document = Json::parse(text, nullptr, false);
  if (!document.is_object()) {
    state_ = kMissing;
    return Fail(error, "not a JSON object");
  }
  CatalogueTables tables;
  tables.Brands = ReadLookup(document, "brands", "id_brand");
  tables.Series = ReadRows(document, "series", SerieFields());
  tables.ChassisColor = ReadLookup(document, "chassis_colors", "id_chassis_color");
  tables.LensMounting = ReadLookup(document, "lens_mountings", "id_lens_mounting");
  tables.ChipTechnology = ReadLookup(document, "chip_technologies", "id_chip_technology");
  tables.LampType = ReadLookup(document, "lamp_types", "id_lamp_type");
  tables.LensType = ReadLookup(document, "lens_types", "id_lens_type");
  tables.Projectors = ReadRows(document, "projectors", ProjectorFields());
  tables.Lenses = ReadRows(document, "lenses", LensFields());
  tables.Relations = ReadRows(document, "relations", RelationFields());
  TakeTables(std::move(tables));
  return true;
}

}  // namespace kavel

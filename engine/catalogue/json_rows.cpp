#include "engine/catalogue/json_rows.h"

namespace kavel {

void ReadJsonField(const Json* value, std::int32_t& field) {
  field = WholeInt32(JsonToDouble(value, field));
}
void ReadJsonField(const Json* value, double& field) {
  field = JsonToDouble(value, field);
}
void ReadJsonField(const Json* value, bool& field) {
  field = JsonToDouble(value, 0) != 0;
}
void ReadJsonField(const Json* value, std::string& field) {
  field = JsonToText(value, "");
}

const RowFields<ProjectorRow>& ProjectorJsonFields() {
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

const RowFields<LensRow>& LensJsonFields() {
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

const RowFields<RelationRow>& RelationJsonFields() {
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

}  // namespace kavel

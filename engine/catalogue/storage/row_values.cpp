#include "engine/catalogue/storage/row_values.h"

namespace kavel {

RowValues ProjectorValues(const ProjectorRow& row) {
  return {{"IdBrand", row.IdBrand},
          {"Label", row.Label},
          {"Ref", row.Ref},
          {"MatrixH", row.MatrixH},
          {"MatrixV", row.MatrixV},
          {"Width", row.Width},
          {"Height", row.Height},
          {"Depth", row.Depth},
          {"Model3DName", OptionalText(row.Model3DName)},
          {"StackMaxWNF", row.StackMaxWNF},
          {"IdChipTechnology", IdFromText(row.IdChipTechnology)},
          {"ChipSizeD", OptionalReal(row.ChipSizeD)},
          {"IdLampType", IdFromText(row.IdLampType)},
          {"LumensNormalISO", OptionalReal(row.LumensNormalISO)},
          {"LumensNormalANSI", OptionalReal(row.LumensNormalANSI)},
          {"LumensEcoISO", OptionalReal(row.LumensEcoISO)},
          {"LumensEcoANSI", OptionalReal(row.LumensEcoANSI)},
          {"ImageRatioH", row.ImageRatioH},
          {"ImageRatioV", row.ImageRatioV},
          {"Weight", OptionalReal(row.Weight)},
          {"PowerNormal220", OptionalReal(row.PowerNormal220)},
          {"PowerEco220", OptionalReal(row.PowerEco220)},
          {"HasQuadPixelDrive", row.HasQuadPixelDrive},
          {"IdPbrMaterial", OptionalId(row.IdPbrMaterial)},
          {"RefreshRate", OptionalReal(row.RefreshRate)},
          {"ContrastRatio", OptionalCount(row.ContrastRatio)},
          {"VInclination", OptionalReal(row.VInclination)},
          {"HInclination", OptionalReal(row.HInclination)},
          {"PowerStrike220", OptionalReal(row.PowerStrike220)},
          {"ChipSizeL", OptionalReal(row.ChipSizeL)},
          {"StackHeightWNF", OptionalReal(row.StackHeightWNF)},
          {"IdChassisColor", OptionalId(row.IdChassisColor)},
          {"IdLensMounting", OptionalId(row.IdLensMounting)},
          {"IdSerie", OptionalId(row.IdSerie)}};
}

RowValues LensValues(const LensRow& row) {
  return {{"Ref", OptionalText(row.Ref)},
          {"Label", row.Label},
          {"Model3DName", OptionalText(row.Model3DName)},
          {"IdBrand", OptionalId(row.IdBrand)},
          {"Weight", OptionalReal(row.Weight)},
          {"IdPbrMaterial", OptionalId(row.IdPbrMaterial)},
          {"IdLensType", OptionalId(row.IdLensType)},
          {"MinFValue", row.MinFValue},
          {"MaxFValue", row.MaxFValue}};
}

RowValues RelationValues(const RelationRow& row) {
  return {{"CommercialRatioMin", row.CommercialRatioMin},
          {"CommercialRatioMax", row.CommercialRatioMax},
          {"FormulaRatioLWSW", row.FormulaRatioLWSW},
          {"FormulaRatioLTSW", row.FormulaRatioLTSW},
          {"FormulaRatioLWL", row.FormulaRatioLWL},
          {"FormulaRatioLTL", row.FormulaRatioLTL},
          {"ImageCirclePolygon", row.ImageCirclePolygon},
          {"IsDefault", row.IsDefault},
          {"CenterLensX", row.CenterLensX},
          {"CenterLensY", row.CenterLensY},
          {"PriorityLensesRange", row.PriorityLensesRange},
          {"LuminosityLossW", OptionalReal(row.LuminosityLossW)},
          {"LuminosityLossT", OptionalReal(row.LuminosityLossT)}};
}

RowValues AccessoryValues(const AccessoryRow& row) {
  return {{"Label", row.Label},
          {"Ref", OptionalText(row.Ref)},
          {"IdAccessoryType", OptionalId(row.IdAccessoryType)},
          {"IdBrand", OptionalId(row.IdBrand)},
          {"Model3DName", OptionalText(row.Model3DName)},
          {"IdPbrMaterial", OptionalId(row.IdPbrMaterial)},
          {"Weight", OptionalReal(row.Weight)}};
}

}  // namespace kavel

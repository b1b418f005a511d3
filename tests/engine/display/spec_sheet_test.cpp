/*
 * Checks how projector figures turn into display text, first in a full record and then in one with
 * almost nothing filled in. A missing single figure becomes a dash, while a gap inside a group of
 * figures is marked in its place. The last test takes a record through the database and the sheet
 * layout, so it also covers the lookup by projector id.
 */
#include "engine/display/spec_sheet.h"

#include <gtest/gtest.h>

#include "engine/catalogue/projector_database.h"
#include "engine/display/info_sheet.h"

namespace kavel {
namespace {

TEST(SpecSheet, FormatsEveryFigureWithItsUnit) {
  // Each figure differs from its neighbours, so a swapped pair, such as the two lumen values or
  // the three power values, would show in the text.
  const SpecSheetTexts texts = MakeSpecSheetTexts({.Found = true,
                                                   .MatrixH = 1920,
                                                   .MatrixV = 1200,
                                                   .HasQuadPixelDrive = true,
                                                   .QuadMatrixH = 3840,
                                                   .QuadMatrixV = 2400,
                                                   .ChipSizeD = 0.96,
                                                   .ChipSizeL = 0.81,
                                                   .RefreshRate = 120,
                                                   .ContrastRatio = 2000,
                                                   .LumensNormalISO = 5000,
                                                   .LumensNormalANSI = 4600,
                                                   .Width = 0.48,
                                                   .Height = 0.17,
                                                   .Depth = 0.56,
                                                   .Weight = 24.5,
                                                   .PowerNormal220 = 800,
                                                   .PowerEco220 = 600,
                                                   .PowerStrike220 = 900,
                                                   .VInclination = 360,
                                                   .HInclination = 0,
                                                   .LensFound = true,
                                                   .MinFValue = 2,
                                                   .MaxFValue = 2.5});
  EXPECT_EQ(texts.matrix, "1920 x 1200 -> 3840 x 2400 (XPR)");
  // 1920 to 1200 reduces to 8:5, but the text keeps the customary 16:10.
  EXPECT_EQ(texts.image_ratio, "16:10");
  EXPECT_EQ(texts.chip_size, "0.96\" diag / 0.81\"");
  EXPECT_EQ(texts.refresh_rate, "120 Hz");
  EXPECT_EQ(texts.contrast, "2000:1");
  EXPECT_EQ(texts.normal_lumens, "5000 / 4600 lm");
  EXPECT_EQ(texts.size, "0.480 x 0.170 x 0.560 m");
  EXPECT_EQ(texts.weight, "24.5 kg");
  EXPECT_EQ(texts.power, "800 / 600 / 900 W");
  // One angle of zero is a real value as long as the other is set. The next test shows that two
  // zeros together count as not published.
  EXPECT_EQ(texts.inclination, "360° / 0°");
  EXPECT_EQ(texts.f_numbers, "F2.0 - F2.5");
}

TEST(SpecSheet, ShowsADashForWhatIsNotPublished) {
  // The fields left out keep their defaults, which stand for unpublished figures. Found, LensFound
  // and HasQuadPixelDrive are set on purpose: the dashes must come from the missing figures and
  // not from a missing projector or lens, and the drive flag alone must not produce an arrow or a
  // suffix in the matrix text.
  const SpecSheetTexts texts = MakeSpecSheetTexts({.Found = true,
                                                   .HasQuadPixelDrive = true,
                                                   .VInclination = 0,
                                                   .HInclination = 0,
                                                   .LensFound = true});
  for (const std::string& text :
       {texts.brand, texts.matrix, texts.chip_size, texts.refresh_rate, texts.contrast,
        texts.eco_lumens, texts.size, texts.weight, texts.power, texts.inclination,
        texts.stack_limit, texts.lens_name, texts.f_numbers}) {
    EXPECT_EQ(text, "-");
  }
  // Here -1 means missing and 0 is a value, so a half-known pair keeps its gap, and this text
  // carries no unit. With both missing the result is empty, and the dash seen above is put in
  // elsewhere.
  EXPECT_EQ(SpecPairText(-1, 0, " lm"), "N.C / 0");
  EXPECT_EQ(SpecPairText(-1, -1, " lm"), "");
}

TEST(InfoSheet, MarksADimensionThatIsNotPublished) {
  CatalogueTables tables;
  // A height of -1 must not blank the whole size, as the width and depth are still known.
  tables.Projectors = {{.IdProjector = 1, .Width = 0.48, .Height = -1, .Depth = 0.56}};
  ProjectorDatabase database("");
  // The tables are handed over directly, and the moved-from local must not be read afterwards.
  database.TakeTables(std::move(tables));
  const InfoSheet sheet = LayoutInfoSheet({.ids = {.id_projector = 1}}, database);
  EXPECT_EQ(sheet.sections.at(2).cells.at(0).value, "0.480 x N.C x 0.560 m");
}

}  // namespace
}  // namespace kavel

/*
 * Compares the texts of the spec sheet with catalogue rows and with hand-made figures. Rows are
 * fetched by model and frame choice, then joined to one string so that order, labels and values
 * are checked together. A figure that is not published shows as blank, a dash or N.C, depending on
 * its row.
 */
#include "engine/display/spec_sheet.h"
#include "engine/placement/choice_ids.h"
#include "tests/support/small_catalogue.h"

namespace kavel {
namespace {

using SpecRows = SmallCatalogue;

// The rows from `first` on, one line each.
std::string Rows(std::int32_t model, std::int32_t frame_choice, std::size_t first) {
  const auto rows = SpecSheetRows(GetProjectorDatabase().get(), model, frame_choice);
  std::string text;
  for (std::size_t i = first; i < rows.size(); ++i) {
    text += rows[i].label + "=" + rows[i].value + "\n";
  }
  return text;
}

TEST_F(SpecRows, ListWhatIsPublished) {
  UpdateCatalogue(
      "UPDATE Projectors SET LumensEcoISO = 8000, LumensEcoANSI = 7400, ContrastRatio = 2500, "
      "RefreshRate = -1, VInclination = 360");
  // The model has 14 rows with a catalogue frame. The refresh rate of -1 leaves its value blank,
  // and 2000 / 1000 pixels give the ratio 2.00.
  EXPECT_EQ(Rows(kModel, ChoiceIdFromDatabaseId(kFrame), 0),
            "RESOLUTION=2000 x 1000\nRATIO=2.00:1\nCHIP=\nLUMENS (ISO / ANSI)=10000 / N.C\n"
            "ECO (ISO / ANSI)=8000 / 7400 lm\nCONTRAST=2500:1\nWEIGHT=25.0 kg\nPOWER=800 W\n"
            "REFRESH=\nMAX STACK=3\nTILT=360 deg\nSIZE (CM)=48 x 17 x 56\nFRAME=F-7\n"
            "STACK WITH FRAME (TABLE / CEILING)=4 / N.C\n");
  // Row 12 is the frame's. A custom frame ends the list there, without the stack row that follows
  // a catalogue frame.
  EXPECT_EQ(Rows(kModel, kCustomFrameChoice, 12), "FRAME=Custom Frame\n");
  // Without lenses the list ends at row 11, even though a frame is chosen.
  EXPECT_EQ(Rows(kModelWithoutLenses, ChoiceIdFromDatabaseId(kFrame), 11), "SIZE (CM)=\n");
  EXPECT_EQ(Rows(99, kCustomFrameChoice, 0), "");
  EXPECT_TRUE(SpecSheetRows(nullptr, kModel, 0).empty());
}

TEST(SpecTexts, NeverShowAnUnpublishedFigureAsANumber) {
  ProjectorSpec spec;
  spec.Found = spec.LensFound = true;
  EXPECT_EQ(MakeSpecSheetTexts(spec).inclination, "-");

  spec.LumensNormalISO = 5000;
  spec.PowerEco220 = 310;
  spec.ChipSizeD = 0.96;
  spec.VInclination = 360;
  // The value -1 counts as unpublished, so the range ends in N.C.
  spec.MinFValue = 1.8;
  spec.MaxFValue = -1;
  const SpecSheetTexts texts = MakeSpecSheetTexts(spec);
  EXPECT_EQ(texts.normal_lumens, "5000 / N.C lm");
  EXPECT_EQ(texts.power, "N.C / 310 / N.C W");
  EXPECT_EQ(texts.chip_size, "0.96\" diag / N.C");
  EXPECT_EQ(texts.inclination, "360° / N.C");
  EXPECT_EQ(texts.f_numbers, "F1.8 - N.C");
}

}  // namespace
}  // namespace kavel

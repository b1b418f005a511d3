// The gadgets' names that no level passes on as they are.
#include "calculations/optics/gadget_level.h"

#include <gtest/gtest.h>

#include "tests/support/small_catalogue.h"

namespace kavel {
namespace {

class GadgetLevel : public SmallCatalogue {
 protected:
  // The handle from GetProjectorDatabase lives until the call returns, so the raw pointer stays
  // valid throughout.
  static Json Sheet(const Json& input) {
    return AmGadgetsL12("InfoSheet", input, GetProjectorDatabase().get());
  }
};

TEST_F(GadgetLevel, TheSheetOfAModelWithLensAndFrame) {
  // -1 marks an unpublished figure, which the sheet prints as N.C beside a known one, here 1.8 /
  // N.C.
  UpdateCatalogue("UPDATE Lenses SET MinFValue = 1.8, MaxFValue = -1");
  const Json sheet = Sheet({{"id_projector", kModel},
                            {"id_lens", kWideLens},
                            {"frame_ref", kFrame},
                            {"loss_shown", true},
                            {"live_tr", 1.1}});
  // Cells without a value keep their caption with an empty text. The loss at the current throw is
  // interpolated between the ends of the lens: at 1.1 in the range 1.0 to 1.5 it is (1.1 - 1.0) /
  // 0.5 * 10 % = 2.0 %.
  EXPECT_EQ(sheet, Json::parse(R"sheet({
    "title": "Ten", "subtitle": "Maker", "frame": "Frame", "frame_ref": "F-7",
    "empty_reason": "No model selected.",
    "sections": [
      {"caption": "IMAGING", "cells": [
        ["CHIP TECHNOLOGY", ""], ["LAMP TYPE", ""], ["NATIVE RESOLUTION", "2000 x 1000"],
        ["IMAGE RATIO", "2/1"], ["CHIP SIZE", ""], ["REFRESH RATE", ""], ["CONTRAST", ""],
        ["QUAD PIXEL DRIVE", "Yes"]]},
      {"caption": "LUMINOSITY", "cells": [
        ["CENTER LUMENS", ""], ["NORMAL (ISO / ANSI)", "10000 / N.C"], ["ECO (ISO / ANSI)", ""]]},
      {"caption": "PHYSICAL AND ELECTRICAL", "cells": [
        ["DIMENSIONS (W x H x D)", "0.480 x 0.170 x 0.560 m"], ["WEIGHT", "25.0 kg"],
        ["CHASSIS COLOUR", ""], ["LENS MOUNTING", ""],
        ["POWER (STRIKE / NORMAL / ECO)", "N.C / 800 / N.C W"], ["MAX TILT (V / H)", ""],
        ["STACK MAX WITH NO FRAME", "3"], ["WITH FRAME (TABLE / CEILING)", "4 / N.C"]]},
      {"caption": "LENS", "cells": [
        ["MODEL", "Wide"], ["REFERENCE", "W-1"], ["TYPE", ""], ["F-VALUE", "1.8 / N.C"],
        ["LIGHT LOSS (WIDE / TELE)", "0.0 % / 10.0 %"], ["AT CURRENT THROW", "2.0 %"],
        ["THROW RATIO", "1.000 - 1.500"]]}]})sheet"));
}

TEST_F(GadgetLevel, LightLossesAsTheyArePublished) {
  const struct {
    const char* published;
    const char* ends;
    const char* current;
  } cases[] = {{"LuminosityLossW = 12, LuminosityLossT = 12", "12.0 %", "12.0 %"},
               {"LuminosityLossW = -1, LuminosityLossT = 15", "N.C / 15.0 %", "15.0 %"},
               {"LuminosityLossW = -1, LuminosityLossT = -1", "", ""}};
  for (const auto& [published, ends, current] : cases) {
    // Changes all relations, as there is no WHERE. Equal ends collapse into one figure, a single
    // known end also serves as the current loss, and two unknown ends leave both cells blank.
    UpdateCatalogue(std::string("UPDATE Relations SET ") + published);
    const Json sheet = Sheet(
        {{"id_projector", kModel}, {"id_lens", kWideLens}, {"loss_shown", true}, {"live_tr", 1.1}});
    EXPECT_EQ(sheet["sections"][3]["cells"][4][1], ends);
    EXPECT_EQ(sheet["sections"][3]["cells"][5][1], current);
  }
}

TEST_F(GadgetLevel, SheetsThatLackSomething) {
  // 0 means that nothing is selected, whereas an id that is not found is named in the message.
  EXPECT_EQ(Sheet({{"id_projector", 0}})["empty_reason"], "No model selected.");
  EXPECT_EQ(Sheet({{"id_projector", 99}})["empty_reason"], "Model 99 is not in this database.");
  EXPECT_EQ(AmGadgetsL12("InfoSheet", {{"id_projector", kModel}}, nullptr)["title"], "");

  UpdateCatalogue("UPDATE Projectors SET Label = ''");
  const Json bare = Sheet({{"id_projector", kModelWithoutLenses}, {"frame_ref", -1}});
  EXPECT_EQ(bare["title"], "Reference 2");
  EXPECT_EQ(bare["frame_ref"], "Custom Frame");
  // The physical section has one cell fewer than with the frame from the catalogue, and the lens
  // section shrinks from 7 cells to 2.
  EXPECT_EQ(bare["sections"][2]["cells"].size(), 7u);
  EXPECT_EQ(bare["sections"][3]["cells"].size(), 2u);
}

TEST(GadgetGrid, HoldsEverySpanAndEveryStyle) {
  const Json grid = AmGadgetsL8("Grid", Json::parse(R"({"spans": [[1, 4]], "trs": [1.5]})"));
  EXPECT_EQ(grid["graduation"][0]["labels"], Json({"1.0", "1.0", "2.0", "3.0", "4.0"}));
  EXPECT_EQ(grid["log_ticks"], Json::parse("[[1, 2, 3]]"));
  // The pairs in fixed show the ratio with 0 to 4 decimals, first padded and then without trailing
  // zeros; with no decimals, 1.5 rounds to 2.
  EXPECT_EQ(grid["texts"], Json::parse(R"([{"compact": "1.5", "field": "1.500", "fixed":
      [["2", "2"], ["1.5", "1.5"], ["1.50", "1.5"], ["1.500", "1.5"], ["1.5000", "1.5"]]}])"));
  // Names are case-sensitive and belong to a level: Grid is known to level 8 but not to level 12.
  EXPECT_THROW(AmGadgetsL8("grid", {}), std::runtime_error);
  EXPECT_THROW(AmGadgetsL12("Grid", {}, nullptr), std::runtime_error);
}

}  // namespace
}  // namespace kavel

/*
 * Checks the JSON that describes a projector's beam for drawing. ModelOf builds it from a
 * projector's placement and its cached records. The tests compare its points and ranges with known
 * figures, once for a custom projector with a shift and once for a stack with a catalogue lens.
 */
#include "calculations/beam/draw_model_json.h"
#include "calculations/vector_json.h"
#include "tests/support/projector_scene.h"

namespace kavel {
namespace {

class DrawModel : public ProjectorScene {
 protected:
  static Json ModelOf(host::BaseObject& projector) {
    ProjectorRecords& records = *RecordsOf(&projector);
    return DrawModelJson(PlacementOf(projector, records), records.cache.Current());
  }

  static void ExpectPoint(const Json& point, const host::Vector& expected) {
    EXPECT_NEAR(Length(ParseVectorJson(point) - expected), 0, 1e-9) << point;
  }
};

// 500 cm away at a ratio of 0.8 in a range up to 1.5, so 625 cm wide.
TEST_F(DrawModel, HasTheShiftedPictureAndBothKindsOfMarkers) {
  host::BaseObject& projector = AddCustom();
  Edit(projector, PROJECTOR_SHIFT_H, 0.2);  // half pictures
  const Json model = ModelOf(projector);
  ExpectPoint(model["draw_mat"]["v1"], {-1, 0, 0});
  ExpectPoint(model["draw_mat"]["v3"], {0, 0, -1});
  EXPECT_EQ(model["d_scr"], 500);
  EXPECT_EQ(model["tr_max"], 1.5);
  EXPECT_EQ(model["apexes"], Json::array());
  // 0.2 half pictures are 0.1 of the width, so the corner at -0.5 goes to -0.6 and the opposite
  // one to 0.4, or 250 cm. 9 / 32 is half the height at 16:9.
  const host::Vector first_corner = {-0.6, 9.0 / 32, 0};  // per width
  ExpectPoint(model["far"][0], first_corner * 625 + host::Vector(0, 0, -500));
  ExpectPoint(model["screen"][2], {250, -625 * 9.0 / 32, -500});
  // At the ratio 1.5 a width of 625 cm needs 937.5 cm; at 500 cm the picture is 333.3 cm wide.
  ExpectPoint(model["markers_width"][1][0], first_corner * 625 + host::Vector(0, 0, -937.5));
  ExpectPoint(model["markers_l"][1][0], first_corner * (500 / 1.5) + host::Vector(0, 0, -500));
}

TEST_F(DrawModel, HasTheMountedLensRangeAndTheMachinesOfAStack) {
  host::BaseObject& projector = AddModel("H20", "NG-14");
  Edit(projector, STACK_ENABLED, true);
  Edit(projector, STACK_SHOW_OUTLINE, false);
  const Json model = ModelOf(projector);
  EXPECT_NEAR(model["tr_min"], 1.42, 0.05);
  EXPECT_NEAR(model["tr_max"], 2.3, 0.05);
  ASSERT_EQ(model["apexes"].size(), 2u);
  ExpectPoint(model["apexes"][0]["apex"], -ParseVectorJson(model["apexes"][1]["apex"]));
  EXPECT_EQ(model["apexes"][1]["c"], model["far"]);
}

}  // namespace
}  // namespace kavel

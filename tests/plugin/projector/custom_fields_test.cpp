#include "plugin/projector/parameters/custom_fields.h"

#include <gtest/gtest.h>

#include "host/plugins/registration.h"
#include "plugin/objects/objects.h"
#include "plugin/projector/parameters/custom_fields_json.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {
namespace {

TEST(CustomShiftTravel, IsMeasuredInImageWidths) {
  const struct {
    std::int32_t width, height;
    double up, down, left, right;
    ShiftTravel travel;
  } cases[] = {
      {1920, 1080, 50, 50, 50, 50, {0.140625, 0.140625, 0.25, 0.25, 0.5625}},
      {0, -3, 10, 10.5, 0.25, -3, {5, 0.0525, 0.125, 0, 1}},
  };
  for (const auto& c : cases) {
    host::BaseContainer parameters;
    Set(parameters, CUSTOM_MATRIX_WIDTH, c.width);
    Set(parameters, CUSTOM_MATRIX_HEIGHT, c.height);
    Set(parameters, CUSTOM_SHIFT_UP, c.up);
    Set(parameters, CUSTOM_SHIFT_DOWN, c.down);
    Set(parameters, CUSTOM_SHIFT_LEFT, c.left);
    Set(parameters, CUSTOM_SHIFT_RIGHT, c.right);
    const ShiftTravel travel = ReadCustomShiftTravel(parameters);
    EXPECT_DOUBLE_EQ(travel.up, c.travel.up);
    EXPECT_DOUBLE_EQ(travel.down, c.travel.down);
    EXPECT_DOUBLE_EQ(travel.left, c.travel.left);
    EXPECT_DOUBLE_EQ(travel.right, c.travel.right);
    EXPECT_DOUBLE_EQ(travel.aspect, c.travel.aspect);
  }
}

TEST(CustomFields, AreCentimetresInTheObject) {
  host::BaseContainer parameters;
  CustomProjectorFields fields;
  fields.LensL1 = 1.1;  // 110.00000000000001 when multiplied
  WriteCustomFields(parameters, fields, true);
  EXPECT_EQ(Get(parameters, CUSTOM_LENS_L1), 110);
  EXPECT_EQ(Get(parameters, CUSTOM_SHIFT_UP), 1);
  EXPECT_FALSE(Has(parameters, PROJECTOR_FRAME_CHOICE));
  fields.LensType = 5;
  WriteCustomFields(parameters, fields, false);
  EXPECT_EQ(Get(parameters, CUSTOM_LENS_L1), 1.1 * 100);
  EXPECT_EQ(Get(parameters, CUSTOM_LENS_TYPE), 0);
}

// Each field gets a distinct value, so that swapped fields are detected.
TEST(CustomFields, RoundTripThroughObjectAndJson) {
  Json fields = CustomFieldsToJson(host::BaseContainer());
  EXPECT_EQ(fields.size(), 30u);
  int next = 2;
  for (auto& [key, value] : fields.items()) {
    if (value.is_number_integer()) value = next++;
    if (value.is_number_float()) value = 0.25 * next++;
  }
  fields["frame_enabled"] = true;
  fields["lens_type"] = 2;
  host::BaseContainer parameters;
  ApplyCustomFieldsJson(parameters, fields);
  EXPECT_EQ(Get(parameters, CUSTOM_BODY_WIDTH), fields["body_width"].get<double>() * 100);
  EXPECT_EQ(Get(parameters, PROJECTOR_FRAME_CHOICE), 1);
  fields["lens_segments"] = fields["lens_bend_segments"] = 0;  // not stored in the projector
  EXPECT_EQ(CustomFieldsToJson(parameters), fields);

  host::BaseContainer copy;
  WriteCustomFields(copy, ReadCustomProjectorFields(parameters), true);
  Set(copy, PROJECTOR_FRAME_CHOICE, 1);
  EXPECT_EQ(CustomFieldsToJson(copy), fields);
}

TEST(CustomFields, GiveAndTakePresets) {
  host::BaseContainer parameters;
  WriteCustomFields(parameters, {}, true);
  Set(parameters, CUSTOM_BODY_WIDTH, 0.0);
  Set(parameters, PROJECTOR_LEGACY_CUSTOM_FRAME, true);
  const CustomProjectorPreset preset = CustomProjectorPresetFromObject(parameters, "Stage");
  EXPECT_EQ(preset.Name, "Stage");
  EXPECT_EQ(preset.BodyWidth, 0.8);
  EXPECT_EQ(preset.ShiftUp, 0.5);
  EXPECT_EQ(preset.ShiftLeft, 0.25);
  EXPECT_TRUE(preset.FrameEnabled);
  SyncCustomBodySize(parameters);
  EXPECT_EQ(Get(parameters, CUSTOM_BODY_SIZE), host::Vector(80, 40, 110));

  // The legacy switch must not bring the frame back.
  for (const bool framed : {false, true}) {
    ApplyCustomProjectorPreset(parameters, {.BodyWidth = 0.5, .FrameEnabled = framed});
    EXPECT_EQ(ReadCustomProjectorFields(parameters).FrameEnabled, framed);
    EXPECT_FALSE(Get(parameters, PROJECTOR_LEGACY_CUSTOM_FRAME));
    EXPECT_EQ(Get(parameters, CUSTOM_BODY_SIZE).x, 50);
  }
  Set(parameters, PROJECTOR_FRAME_CHOICE, 1005);
  EXPECT_FALSE(ReadCustomProjectorFields(parameters).FrameEnabled);
}

TEST(CustomFieldsJson, StopsAtTheFirstBadField) {
  const struct {
    const char* fields;
    const char* error;
    double width;
  } cases[] = {
      {R"({"name_plate": false, "lens_segments": 8})", "", 0},
      {"null", "", 0},
      {R"({"body_width": 1, "zoom": 2})", "no Custom field zoom", 100},
      {R"({"aaa": 1, "body_width": 1})", "no Custom field aaa", 0},
      {R"({"body_width": 1.2, "lumens": "many"})", "type must be number, but is string", 120},
      {R"({"matrix_h": true})", "type must be number, but is boolean", 0},
      {R"({"matrix_h": 3000000000})", "32-bit integer expected, got 3000000000", 0},
      {"[]", "type must be object, but is array", 0},
  };
  for (const auto& c : cases) {
    host::BaseContainer parameters;
    std::string error;
    try {
      ApplyCustomFieldsJson(parameters, Json::parse(c.fields));
    } catch (const std::exception& failure) {
      error = failure.what();
    }
    EXPECT_EQ(error.empty(), *c.error == '\0') << error;
    EXPECT_NE(error.find(c.error), std::string::npos) << error;
    EXPECT_EQ(Get(parameters, CUSTOM_BODY_WIDTH), c.width) << c.fields;
    EXPECT_EQ(parameters.Size(), c.width > 0 ? 1u : 0u) << c.fields;
  }
}

TEST(CustomFieldsJson, ReportsTheDefaultLensSubdivision) {
  ASSERT_TRUE(RegisterLensGenerator());
  const Json fields = CustomFieldsToJson(host::BaseContainer());
  host::ForgetRegistrations();
  EXPECT_EQ(fields["lens_segments"], 24);
  EXPECT_EQ(fields["lens_bend_segments"], 1);
  EXPECT_EQ(CustomFieldsToJson(host::BaseContainer())["lens_segments"], 0);
}

TEST(CustomPresetToJson, HasNoOpticalCentre) {
  const Json json = CustomPresetToJson({.Name = "Stage", .OpticalCentreX = 1});
  EXPECT_EQ(json.size(), 13u);
  EXPECT_EQ(json["name"], "Stage");
  EXPECT_EQ(json["lens"]["type"], 0);
  EXPECT_EQ(json["matrix_width"], 1920);
  EXPECT_EQ(json["frame"].size(), 5u);
}

}  // namespace
}  // namespace kavel

/*
 * Checks the JSON form of a projector's custom fields in both directions. JSON goes into a
 * parameter container through ApplyCustomFieldsJson and is read back with CustomFieldsToJson, once
 * directly and once after a detour through ReadCustomProjectorFields and WriteCustomFields.
 * Further tests pin what a bad field leaves behind, how a registered lens generator changes the
 * defaults, and what a preset exports.
 */
#include "calculations/models/custom_fields_json.h"

#include <gtest/gtest.h>

#include "host/plugins/registration.h"
#include "plugin/objects/objects.h"
#include "plugin/projector/parameters/custom_fields.h"
#include "plugin/projector/parameters/parameters.h"

namespace kavel {
namespace {

// Each field gets a distinct value, so that swapped fields are detected.
TEST(CustomFieldsJson, RoundTripsThroughTheObject) {
  Json fields = CustomFieldsToJson(host::BaseContainer());
  EXPECT_EQ(fields.size(), 30u);
  int next = 2;
  for (auto& [key, value] : fields.items()) {
    if (value.is_number_integer()) value = next++;
    // Quarters and their hundredfold are exact in binary, so the comparisons below need no
    // tolerance.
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
  // The expected fields have frame_enabled true, so the copy needs the frame choice as well.
  Set(copy, PROJECTOR_FRAME_CHOICE, 1);
  EXPECT_EQ(CustomFieldsToJson(copy), fields);
}

TEST(CustomFieldsJson, StopsAtTheFirstBadField) {
  const struct {
    const char* fields;
    const char* error;
    // Expected width in centimetres after the call. Fields before the bad one stay applied:
    // body_width 1 is stored as 100 although zoom then fails, while aaa fails first and leaves 0.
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
    // Searching for an empty text succeeds in any message, so this line alone catches an
    // unexpected error.
    EXPECT_EQ(error.empty(), *c.error == '\0') << error;
    EXPECT_NE(error.find(c.error), std::string::npos) << error;
    EXPECT_EQ(Get(parameters, CUSTOM_BODY_WIDTH), c.width) << c.fields;
    EXPECT_EQ(parameters.Size(), c.width > 0 ? 1u : 0u) << c.fields;
  }
}

TEST(CustomFieldsJson, ReportsTheDefaultLensSubdivision) {
  ASSERT_TRUE(RegisterLensGenerator());
  const Json fields = CustomFieldsToJson(host::BaseContainer());
  // Taken back before the checks, because the last one expects 0 when no generator is registered.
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

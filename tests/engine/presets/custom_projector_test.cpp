/*
 * Checks the JSON preset of a custom projector: reading with precise error messages, writing, and
 * conversion to and from the editable fields. The test documents are small patches laid over a
 * minimal valid one. Reading is all or nothing, so a refused document leaves the caller's preset
 * as it was. Converting from fields does not refuse anything but repairs bad values, and its
 * result must pass the reader's checks.
 */
#include "engine/presets/custom_projector.h"

#include <gtest/gtest.h>

#include "engine/base/json.h"
#include "engine/presets/file_name.h"

namespace kavel {
namespace {

std::string Document(const char* patch) {
  Json document = {{"format", "kavel.customprojector"}};
  // update replaces whole top-level values, so a patch can also override the format set above.
  document.update(Json::parse(patch));
  return document.dump();
}

CustomProjectorPreset Read(const char* patch) {
  // The old values differ from the defaults on purpose: a reader that filled in only what the
  // document holds would leave them behind.
  CustomProjectorPreset preset = {.Name = "old", .BodyWidth = 7};
  std::string error;
  EXPECT_TRUE(ReadCustomProjectorPreset(Document(patch), preset, &error)) << patch << error;
  return preset;
}

TEST(CustomProjectorPreset, RefusesWithTheFirstFault) {
  const struct {
    const char *patch, *message;
  } cases[] = {
      {R"({"format": "kavel.procedural3d", "version": 9})",
       "this is a procedural 3D preset for the database (a body or a lens alone), not a custom "
       "projector preset"},
      {R"({"format": null})", R"("format" must be "kavel.customprojector")"},
      {R"({"format": 1})", R"("format" must be "kavel.customprojector")"},
      {R"({"version": 1.0})", R"("version" must be an integer)"},
      {R"({"version": 2})", "preset version 2 is newer than this build understands (1)"},
      {R"({"units": "mm"})", R"("units" must be "m" (lengths are metres))"},
      {R"({"body": {"width": -1}, "shift": 3})", R"("shift" must be an object)"},
      {R"({"body": [], "frame": 3})", R"("frame" must be an object)"},
      {R"({"body": {"width": 0}})", "body.width must be > 0.000000"},
      {R"({"body": {"width": "1"}})", "body.width must be a finite number"},
      {R"({"lensMount": {"offsetY": []}})", "lensMount.offsetY must be a finite number"},
      {R"({"lens": {"type": "Bent90"}})", R"(lens.type must be "straight", "bent90" or "bent180")"},
      {R"({"lens": {"l2": -1}})", "lens.l2 must be >= 0.000000"},
      {R"({"matrix": {"width": 1920.0}})", "matrix.width must be a whole number of pixels"},
      {R"({"matrix": {"width": 0}})", "matrix.width must be between 1 and 1000000"},
      {R"({"matrix": {"height": 1000001}})", "matrix.height must be between 1 and 1000000"},
      {R"({"matrix": {"height": 18446744073709551615}})",
       "matrix.height must be between 1 and 1000000"},
      {R"({"lumens": -1, "shift": {"up": -1}})", R"("lumens" must be a number >= 0)"},
      {R"({"lumens": "5"})", R"("lumens" must be a number >= 0)"},
      {R"({"shift": {"up": -0.1}})", "shift.up must be >= 0.000000"},
      {R"({"opticalCentre": {"x": "0"}})", "opticalCentre.x must be a finite number"},
      {R"({"throwRatio": {"min": 2, "max": 1}})", "throwRatio.max must be >= throwRatio.min"},
      {R"({"throwRatio": {"min": 2}})", "throwRatio.max must be >= throwRatio.min"},
      {R"({"frame": {"enabled": 1}})", "frame.enabled must be true or false"},
      {R"({"frame": {"enabled": false, "width": 0}})", "frame.width must be > 0.000000"},
  };
  for (const auto& [patch, message] : cases) {
    CustomProjectorPreset preset = {.Name = "kept"};
    std::string error;
    EXPECT_FALSE(ReadCustomProjectorPreset(Document(patch), preset, &error)) << patch;
    EXPECT_EQ(error, message);
    // A failed read must not leave a half-filled preset.
    EXPECT_EQ(preset, CustomProjectorPreset{.Name = "kept"});
  }
  CustomProjectorPreset preset;
  std::string error;
  EXPECT_FALSE(ReadCustomProjectorPreset("[]", preset, &error));
  EXPECT_EQ(error, "not a JSON object");
}

TEST(CustomProjectorPreset, AbsentAndNullValuesKeepTheirDefaults) {
  EXPECT_EQ(Read("{}"), CustomProjectorPreset());
  // Null counts as absent, a name that is not text falls back to the default, and unknown keys are
  // ignored.
  EXPECT_EQ(Read(R"({"version": 0, "units": null, "name": 3, "lumens": null, "more": 1,
                     "lens": {"type": null, "l1": null}, "throwRatio": {"max": null}})"),
            CustomProjectorPreset());
  // The mere presence of the section switches the frame on; only an explicit false keeps it off.
  EXPECT_EQ(Read(R"({"frame": {}})"), CustomProjectorPreset{.FrameEnabled = true});
  EXPECT_FALSE(Read(R"({"frame": {"enabled": false}})").FrameEnabled);
  EXPECT_EQ(Read(R"({"lens": {"rotationDeg": -90}})").RotationDeg, 270);
  // Angles are brought into one turn: 725 - 2 * 360 = 5, just as -90 becomes 270 above.
  EXPECT_EQ(Read(R"({"lens": {"rotationDeg": 725, "l1": 0}})").RotationDeg, 5);
  EXPECT_EQ(Read(R"({"throwRatio": {"min": 1.2, "max": 1.2}})").ThrowRatioMax, 1.2);
}

// Every value differs from its default and from the others.
CustomProjectorPreset Unusual() {
  // The values are matched by position, so they depend on the order in which the struct declares
  // its fields.
  return {"Übung", 1.5,  2,   3,    0.1,  -0.2, kLensBent180, 0.3,  0.4, 0.5, 0.6,
          45,      800,  600, 7000, 0.11, 0.12, 0.13,         0.14, 1.1, 2.2, 0.01,
          0.02,    true, 4,   5,    6,    0.07};
}

TEST(CustomProjectorPreset, ComesBackAsItWasWritten) {
  for (const CustomProjectorPreset& preset : {CustomProjectorPreset(), Unusual()}) {
    CustomProjectorPreset read;
    ASSERT_TRUE(ReadCustomProjectorPreset(WriteCustomProjectorPreset(preset), read));
    EXPECT_EQ(read, preset);
  }
  std::vector<std::string> keys;
  // The ordered type keeps the keys as they stand in the text, which lets the test check their
  // order.
  const OrderedJson written = OrderedJson::parse(WriteCustomProjectorPreset({}));
  for (const auto& [key, value] : written.items()) keys.push_back(key);
  const std::vector<std::string> expected = {
      "format",        "version", "name",   "units", "body",       "lensMount", "lens",
      "opticalCentre", "matrix",  "lumens", "shift", "throwRatio", "frame"};
  EXPECT_EQ(keys, expected);
  // Lumens are written as a floating point number, but the matrix as integers, because the reader
  // refuses 1920.0 there.
  EXPECT_EQ(written["lumens"].dump(), "5000.0");
  EXPECT_EQ(written["matrix"].dump(), R"({"width":1920,"height":1080})");
  EXPECT_EQ(written["lens"]["type"], "straight");
}

TEST(CustomProjectorFields, TurnIntoAPresetAndBack) {
  const CustomProjectorPreset preset = Unusual();
  const CustomProjectorFields fields = CustomProjectorFieldsFromPreset(preset);
  // The fields hold twice the preset's shift: 0.11 becomes 0.22, and the way back halves it again.
  EXPECT_EQ(fields.ShiftUp, 0.22);
  EXPECT_EQ(fields.LensSegments, 24);
  EXPECT_EQ(CustomProjectorPresetFromFields(fields, preset.Name), preset);
  EXPECT_EQ(CustomProjectorFieldsFromPreset({}).ShiftUp, 0.5);
}

TEST(CustomProjectorFields, OutOfRangeValuesBecomeAReadablePreset) {
  const CustomProjectorPreset usual = CustomProjectorPresetFromFields({}, "A");
  EXPECT_EQ(usual.ShiftUp, 0.5);
  EXPECT_EQ(usual.ShiftLeft, 0.25);
  EXPECT_EQ(usual.FrameWidth, 0.36);

  const double infinity = std::numeric_limits<double>::infinity();
  CustomProjectorFields fields;
  fields.BodyWidth = fields.BodyHeight = fields.BodyDepth = 0;
  fields.LensType = 3;
  fields.LensDiameter = fields.LensL1 = fields.LensL2 = fields.LensL3 = -1;
  fields.MatrixH = fields.MatrixV = 0;
  fields.Lumens = -5;
  fields.ThrowRatioMin = 0;
  fields.ThrowRatioMax = 0.5;
  fields.ShiftUp = 50;
  fields.ShiftDown = -3;
  fields.CenterLensX = infinity;
  fields.FrameWidth = fields.FrameHeight = fields.FrameDepth = fields.FrameTubeDiameter = 0;
  const CustomProjectorPreset preset = CustomProjectorPresetFromFields(fields, "A");

  // Starts from the defaults, so whatever is not overwritten below must have fallen back to them:
  // the unknown lens type, the infinite lens centre, the shift of 50 and the sizes of 0.
  CustomProjectorPreset expected = {.Name = "A"};
  // Zero is allowed for these lengths, so -1 is raised to 0; the diameter falls back to its
  // default instead.
  expected.L1 = expected.L2 = expected.L3 = 0;
  expected.MatrixWidth = expected.MatrixHeight = 1;
  expected.Lumens = 0;
  expected.ShiftDown = 0;
  expected.ThrowRatioMax = 0.8;
  // Copied from the result because these two are computed, and the exact comparison would trip
  // over rounding; they are checked with a tolerance below.
  expected.FrameHeight = preset.FrameHeight;
  expected.FrameDepth = preset.FrameDepth;
  EXPECT_EQ(preset, expected);
  EXPECT_NEAR(preset.FrameHeight, 0.48, 1e-12);
  EXPECT_NEAR(preset.FrameDepth, 1.32, 1e-12);
  CustomProjectorPreset read;
  EXPECT_TRUE(ReadCustomProjectorPreset(WriteCustomProjectorPreset(preset), read));
}

TEST(SanitizeFileName, LeavesWhatAFileSystemTakes) {
  // Forbidden characters and tabs become underscores one by one. Spaces go from both ends, but
  // dots only from the end, so "..a. ." keeps its leading dots. Nothing may be left at all, and
  // letters beyond ASCII pass unchanged.
  const std::pair<const char*, const char*> cases[] = {{"  my:preset?. ", "my_preset_"},
                                                       {"...", ""},
                                                       {"   ", ""},
                                                       {"..a. .", "..a"},
                                                       {"a\tb/c\\d", "a_b_c_d"},
                                                       {"Größe 1,5 m", "Größe 1,5 m"}};
  for (const auto& [text, name] : cases) EXPECT_EQ(SanitizeFileName(text), name);
}

}  // namespace
}  // namespace kavel

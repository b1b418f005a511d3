/*
 * Feeds small JSON texts to ReadProceduralPreset and checks the result, the preset and the error
 * text, then sends presets through WriteProceduralPreset and reads them back. Document supplies a
 * minimal valid text, so that a case states only what it changes. A refused text must leave the
 * caller's preset as it was, while an accepted one gives absent values their defaults.
 */
#include "engine/presets/procedural_preset.h"

#include <gtest/gtest.h>

#include "engine/base/json.h"

namespace kavel {
namespace {

// Returns a valid document of `kind` with `patch` merged into it.
std::string Document(const char* kind, const char* patch) {
  // update replaces whole top-level values and stores null as a value, so the patch {"body": null}
  // gives a document whose body is null, not one without a body.
  Json document = {{"format", "kavel.procedural3d"}, {"kind", kind}};
  document[std::string(kind) == "lens" ? "lens" : "body"] = Json::object();
  document.update(Json::parse(patch));
  return document.dump();
}

// The preset starts with a name and a width that must not survive the read: absent means the
// default, not the caller's old value. A lensMount that is no object is passed over, not refused.
TEST(ProceduralPreset, AbsentValuesKeepTheirDefaults) {
  ProceduralPreset preset = {.name = "old", .width = 7};
  preset.lens.segments = 12;
  ASSERT_TRUE(ReadProceduralPreset(Document("projector", R"({"lensMount": 3})"), preset));
  ProceduralPreset expected;
  expected.lens.segments = 12;  // not part of the file
  EXPECT_EQ(preset, expected);
  EXPECT_EQ(preset.lens.l1, 0.05);
}

TEST(ProceduralPreset, RefusesWithOneMessage) {
  const struct {
    const char *kind, *patch, *message;
  } cases[] = {
      {"lens", R"({"format": "kavel.other"})", R"("format" must be "kavel.procedural3d")"},
      {"lens", R"({"format": null})", R"("format" must be "kavel.procedural3d")"},
      {"lens", R"({"version": 1.0})", R"("version" must be an integer)"},
      {"lens", R"({"version": 2})", "preset version 2 is newer than this build understands (1)"},
      {"lens", R"({"version": 18446744073709551615})",
       "preset version 18446744073709551615 is newer than this build understands (1)"},
      {"lens", R"({"units": "cm"})", R"("units" must be "m" (lengths are metres))"},
      {"lens", R"({"kind": null})", R"("kind" must be "projector" or "lens")"},
      {"projector", R"({"body": null})", R"(a projector preset needs a "body" object)"},
      {"lens", R"({"lens": 1})", R"(a lens preset needs a "lens" object)"},
      {"projector", R"({"body": {"width": 0}})", "body.width must be > 0"},
      {"projector", R"({"body": {"width": "1"}})", "body.width must be a number"},
      {"projector", R"({"lensMount": {"offsetX": true}})",
       "lensMount.offsetX must be a finite number"},
      {"lens", R"({"lens": {"l1": -0.01}})", "lens.l1 must be >= 0"},
      {"lens", R"({"lens": {"type": 1}})",
       R"(lens.type must be "straight", "bent90" or "bent180")"},
      {"lens", R"({"lens": {"rotationDeg": "9"}})", "lens.rotationDeg must be a finite number"},
  };
  // The name "kept" would be lost if a read wrote into the preset before it found the mistake.
  for (const auto& [kind, patch, message] : cases) {
    ProceduralPreset preset = {.name = "kept"};
    std::string error;
    EXPECT_FALSE(ReadProceduralPreset(Document(kind, patch), preset, &error)) << patch;
    EXPECT_EQ(error, message);
    EXPECT_EQ(preset, ProceduralPreset{.name = "kept"});
  }
  // Broken syntax, JSON that is no object and a byte that is not UTF-8 share one message.
  for (const char* text : {"", "{", "[1]", "3", "{\"format\": \"\xff\"}"}) {
    ProceduralPreset preset;
    std::string error;
    EXPECT_FALSE(ReadProceduralPreset(text, preset, &error));
    EXPECT_EQ(error, "not a JSON object");
    // The error pointer may be left out even when the read fails.
    EXPECT_FALSE(ReadProceduralPreset(text, preset));
  }
}

// Only a newer version is refused, so -3 passes; null counts as absent, and a name of the wrong
// type is tolerated. Rotations wrap into one turn: -90 + 360 = 270, and 720 - 2 * 360 = 0.
TEST(ProceduralPreset, AcceptsWhatTheRulesAllow) {
  const struct {
    const char* patch;
    double rotation;
  } cases[] = {{R"({"version": -3, "units": null, "name": 5})", 0},
               {R"({"version": 1, "units": "m", "lens": {"type": null, "l1": 0}})", 0},
               {R"({"lens": {"rotationDeg": -90}})", 270},
               {R"({"lens": {"rotationDeg": 720}})", 0}};
  for (const auto& [patch, rotation] : cases) {
    ProceduralPreset preset;
    std::string error;
    EXPECT_TRUE(ReadProceduralPreset(Document("lens", patch), preset, &error)) << patch << error;
    EXPECT_EQ(preset.lens.rotationDeg, rotation);
    EXPECT_EQ(preset.lens.type, kLensStraight);
  }
}

// The exact text pins the key order, the indent, the unescaped umlaut and the 1.0 for a whole
// number.
TEST(ProceduralPreset, IsWrittenForPeopleToo) {
  const ProceduralPreset projector = {.name = "Gehäuse", .width = 1, .offsetY = -0.1};
  EXPECT_EQ(WriteProceduralPreset(projector), R"({
  "format": "kavel.procedural3d",
  "version": 1,
  "kind": "projector",
  "name": "Gehäuse",
  "units": "m",
  "body": {
    "width": 1.0,
    "height": 0.4,
    "depth": 1.1
  },
  "lensMount": {
    "offsetX": 0.0,
    "offsetY": -0.1
  }
})");
  ProceduralPreset lens = {.kind = ProceduralPreset::kLens, .name = "Optik"};
  lens.lens = {.type = kLensBent180, .diameter = 0.2, .l1 = 0.3, .rotationDeg = 45};
  for (const ProceduralPreset& preset : {projector, lens}) {
    ProceduralPreset read;
    ASSERT_TRUE(ReadProceduralPreset(WriteProceduralPreset(preset), read));
    EXPECT_EQ(read, preset);
  }
  // EF BF BD is U+FFFD in UTF-8: a bad byte in a name is replaced and does not make writing fail.
  EXPECT_NE(WriteProceduralPreset({.name = "\xff"}).find("\xEF\xBF\xBD"), std::string::npos);
}

// A value outside the enumeration, such as 7, still gets a name, that of the straight lens.
TEST(ProceduralPreset, LensTypesHaveNames) {
  EXPECT_STREQ(LensTypeName(kLensBent90), "bent90");
  EXPECT_STREQ(LensTypeName(LensShape{7}), "straight");
}

}  // namespace
}  // namespace kavel

/*
 * Runs the L12 "DbScan" over a catalogue and checks the lens picks, throw windows and spec sheets
 * it lists for the models. The small catalogue has contents that can be spelled out here; the
 * sample one is checked for completeness and for giving the same scan twice. Scan reads the shared
 * database, while GeneratorHookL12 is handed one, so a lacking catalogue is reported differently
 * by the two.
 */
#include "calculations/catalogue/spec_sheet_json.h"
#include "calculations/levels.h"
#include "tests/support/small_catalogue.h"
#include "tests/support/thrown_text.h"

namespace kavel {
namespace {

using SpecSheetSweep = SmallCatalogue;
using SpecSheetSweepOfTheSample = ProjectorScene;

Json Scan() {
  return ParityLevelL12("DbScan", Json());
}

// Collects one field from the entries in list order. An entry without the key makes at() throw,
// which fails the test.
Json Each(const Json& list, const char* key) {
  Json values = Json::array();
  for (const Json& entry : list) values.push_back(entry.at(key));
  return values;
}

TEST_F(SpecSheetSweep, PicksEveryLensAndShowsEveryFrame) {
  const Json scan = Scan();
  EXPECT_EQ(scan["brands"], Json::parse(R"({"ids": [1], "labels": ["Maker"]})"));
  EXPECT_EQ(Each(scan["unknown_model"], "has_projector"), Json({false, false}));

  const Json& bare = scan["models"][0];
  EXPECT_EQ(bare["catalog"], Json({0, 0}));
  EXPECT_EQ(bare["windows"], Json::array());
  EXPECT_EQ(bare["picks"].size(), 2u);  // the second with a lens that does not fit
  EXPECT_EQ(bare["sheets"].size(), 2u);

  const Json& model = scan["models"][1];
  EXPECT_EQ(Json({model["id"], model["lumens"], model["report_lumens"]}),
            Json({kModel, 10000, 10000}));
  EXPECT_EQ(model["catalog"], Json({kLongLens, 3}));
  // The second lens has its ends as 3 and 2, and its window must still come out as lo 2, hi 3.
  EXPECT_EQ(model["windows"], Json::parse(R"([[1, 1, 1.5, {"lo": 1, "hi": 1.5}],
                                              [2, 3, 2, {"lo": 2, "hi": 3}]])"));
  EXPECT_EQ(Each(model["picks"], "throw_ratio"), Json({2, 1, 2}));
  const Json& sheets = model["sheets"];
  EXPECT_EQ(Each(sheets, "lens_name"), Json({"", "Wide", "Long", "Wide", "Wide"}));
  // The inner call takes out the sheets, the outer one their frames. The first three sheets vary
  // the lens; the last two keep "Wide" and vary the frame.
  EXPECT_EQ(Each(Each(sheets, "sheet"), "frame_ref"), Json({"", "", "", "Custom Frame", "F-7"}));
  EXPECT_EQ(sheets[3]["card"]["cells"].back()[1], "Custom Frame");
  EXPECT_EQ(sheets[4]["card"]["cells"].back()[1], "4 / N.C");
}

TEST_F(SpecSheetSweep, SaysWhenItNeedsACatalogue) {
  const auto database = GetProjectorDatabase();
  EXPECT_EQ(ThrownText([&] { return GeneratorHookL12("X", {}, database.get()); }),
            "generator: no L12 function X");
  // Without a database the unknown "X" gets the same message as "Pick", so that check comes before
  // the name is looked up.
  for (const std::string name : {"X", "Pick"}) {
    EXPECT_EQ(ThrownText([&] { return GeneratorHookL12(name, {}, nullptr); }),
              "generator: L12 " + name + " needs a database");
  }
  CloseCatalogue();
  EXPECT_EQ(ThrownText(Scan), "the shared database is not loaded");
}

TEST_F(SpecSheetSweepOfTheSample, CoversEveryModelAndRepeats) {
  const Json first = Scan();
  EXPECT_EQ(first["models"].size(), GetProjectorDatabase()->Projectors().size());
  // Compared inside EXPECT_TRUE, so a failure does not print two whole scans.
  EXPECT_TRUE(first == Scan());
}

}  // namespace
}  // namespace kavel

/*
 * Runs the DbScan generator over a small catalogue and over the full sample. For a model the scan
 * replays the gauge in sets, which hold lens windows, layouts at several ratios, picks and scales,
 * and it recalculates the scale for given inputs. The tests read single entries by index, so they
 * depend on the order in which the scan lists models, sets and ratios.
 */
#include "calculations/levels.h"
#include "tests/support/small_catalogue.h"
#include "tests/support/thrown_text.h"

namespace kavel {
namespace {

using GaugeSweep = SmallCatalogue;
using GaugeSweepOfTheSample = ProjectorScene;

// The catalogue lists its models by label.
constexpr std::size_t kWithoutLenses = 0;
constexpr std::size_t kWithLenses = 1;

Json Scan() {
  return GeneratorHookL14("DbScan", Json::object());
}

TEST_F(GaugeSweep, ReplaysTheGaugeAtRatiosAroundTheLensesRange) {
  const Json model = Scan()["models"][kWithLenses];
  EXPECT_EQ(model["relations"], 2);
  ASSERT_EQ(model["sets"].size(), 4u);
  const Json& set = model["sets"][3];
  EXPECT_EQ(Json({set["mode"], set["sw_m"], set["l_m"]}), Json({"L", 8, 15}));
  EXPECT_EQ(set["windows"], Json::parse("[[2, 2, 3, 0], [1, 1, 1.5, 0]]"));
  // The window from 2 to 3 is listed first, but the one from 1 to 1.5 comes first by ratio.
  EXPECT_EQ(set["order"], Json({1, 0}));
  ASSERT_EQ(set["layouts"].size(), 9u);
  const Json& at_lowest = set["layouts"][1];
  EXPECT_EQ(at_lowest["g"], Json({1, 3}));
  EXPECT_EQ(at_lowest["pos"], at_lowest["track"][3]);
  ASSERT_EQ(set["picks"].size(), 18u);
  EXPECT_EQ(set["picks"][10][0]["move_tr"], false);
  EXPECT_EQ(set["picks"][10][1]["switch_lens"], true);
  // Two scales for each layout: 18 for the 9 here, and 2 for the single one of the model without
  // lenses.
  ASSERT_EQ(set["scales"].size(), 18u);
  EXPECT_EQ(set["scales"][1]["bands"].size(), 1u);
  EXPECT_EQ(set["scales"][1]["bands"][0]["lens_id"], kWideLens);
}

TEST_F(GaugeSweep, RecalculatesTheScaleWithTheDefaultLens) {
  const Json recalcs = Scan()["models"][kWithLenses]["recalcs"];
  ASSERT_EQ(recalcs.size(), 24u);
  const Json& by_distance = recalcs[6];
  // An input is the lock, the mode and the value. Ratio 2.5 lies in the window from 2 to 3, which
  // the long lens covers.
  EXPECT_EQ(by_distance["in"], Json({false, "L", 2.5}));
  EXPECT_EQ(by_distance["tr"], 2.5);
  EXPECT_EQ(by_distance["lens"], kLongLens);
  EXPECT_EQ(by_distance["wire"], "One");
  EXPECT_EQ(by_distance["scale"]["editable"], 1);
  EXPECT_EQ(by_distance["scale"]["lens_name"], "Long");
  EXPECT_EQ(by_distance["scale"]["bands"][0][5], 1);

  const Json& locked = recalcs[12];
  EXPECT_EQ(locked["in"], Json({true, "SW", 0.4}));
  EXPECT_EQ(locked["tr"], 2);
  EXPECT_EQ(Json({locked["count"], locked["wire"], locked["mounted"]}), Json({-1, "None", true}));
  EXPECT_EQ(locked["scale"]["bands"].size(), 1u);
}

TEST_F(GaugeSweep, CopesWithoutLensesOrModelsButNeedsACatalogue) {
  const Json model = Scan()["models"][kWithoutLenses];
  EXPECT_EQ(model["recalcs"], Json::array());
  const Json& set = model["sets"][0];
  for (const char* list : {"windows", "spans", "order", "picks"}) {
    EXPECT_EQ(set[list], Json::array()) << list;
  }
  // Without windows a single invalid layout remains, at ratio 1.5 and with the rest zero or empty.
  EXPECT_EQ(set["layouts"], Json::parse(R"([{"tr": 1.5, "valid": false, "g": [0, 0],
                                             "track": [0, 0, 0, 0], "pos": 0, "slots": []}])"));
  EXPECT_EQ(set["scales"].size(), 2u);

  UpdateCatalogue("DELETE FROM Projectors");
  EXPECT_EQ(Scan(), Json::parse(R"({"models": []})"));
  CloseCatalogue();
  EXPECT_EQ(ThrownText(Scan), "the shared database is not loaded");
}

TEST_F(GaugeSweepOfTheSample, CoversEveryModelAndRepeats) {
  const Json first = Scan();
  EXPECT_EQ(first["models"].size(), GetProjectorDatabase()->Projectors().size());
  // Compared with == inside EXPECT_TRUE, so a failure does not print two whole scans.
  EXPECT_TRUE(first == Scan());
}

}  // namespace
}  // namespace kavel

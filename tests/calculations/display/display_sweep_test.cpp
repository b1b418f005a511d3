/*
 * Runs the L8 "DbScan" and checks the names, ratios, labels and grids it produces. The "db" part
 * depends on the catalogue and is compared with a small one whose contents are known. The other
 * parts are long fixed grids, for which sizes and a few samples stand in for the full lists. Both
 * the values and their order matter, as the samples are addressed by index.
 */
#include "calculations/display/projector_labels.h"
#include "calculations/levels.h"
#include "tests/support/small_catalogue.h"
#include "tests/support/thrown_text.h"

namespace kavel {
namespace {

using DisplaySweep = SmallCatalogue;
using DisplaySweepOfTheSample = ProjectorScene;

Json Scan() {
  return ParityLevelL8("DbScan", Json());
}

TEST_F(DisplaySweep, NamesEveryModelWithEveryLensAndListsEveryBrand) {
  // The card shows 2.5 by 1.5 as "3:2": both numbers are rounded, halves upwards. Reducing the
  // exact ratio would give 5:3.
  UpdateCatalogue("UPDATE Projectors SET ImageRatioH = 2.5, ImageRatioV = 1.5 WHERE Ref = 'T-10'");
  const Json scan = Scan()["db"];
  const Json& bare = scan["projectors"][0];
  // A model without lenses still gets names for the lens ids 0, -1 and 999999.
  EXPECT_EQ(bare["names"].size(), 3u);
  EXPECT_EQ(bare["info_ratio"], "-");

  const Json& model = scan["projectors"][1];
  EXPECT_EQ(Json({model["id"], model["brand"], model["card_ratio"]}), Json({kModel, 1, "3:2"}));
  Json names = Json::array();
  for (const Json& name : model["names"]) names.push_back({name["lens_id"], name["full"]});
  // Ids that match no lens fall back to the plain model name, and the model's own lenses follow
  // them.
  EXPECT_EQ(names, Json::parse(R"([[0, "Maker Ten"], [-1, "Maker Ten"], [999999, "Maker Ten"],
                                   [1, "Maker Ten – Wide"], [2, "Maker Ten – Long"]])"));

  Json brands = Json::array();
  for (const Json& list : scan["catalogues"]) brands.push_back({list["brand"], list["item_refs"]});
  // The ids that match no brand give empty lists instead of an error.
  EXPECT_EQ(brands, Json::parse("[[0, []], [-1, []], [999999, []], [1, [1, 2]]]"));
}

TEST_F(DisplaySweep, KeepsTheValuesAndOrderOfItsGrids) {
  const Json scan = Scan();
  // The 415 values are 401 steps followed by 14 extra ones. The 31 solo lists are those of length
  // 0 to 4: 1 + 2 + 4 + 8 + 16.
  const std::pair<const char*, std::size_t> sizes[] = {
      {"/pg/colours", 415},   {"/pg/gauge", 415},      {"/am/texts", 415}, {"/pg/mids", 585},
      {"/pg/log_ticks", 585}, {"/am/graduation", 585}, {"/pg/ratios", 14}, {"/pg/renames", 800},
      {"/pg/splits", 800},    {"/gradient", 105},      {"/lux", 17},       {"/lux_text", 17},
      {"/ranges", 90},        {"/solo", 31},           {"/groups", 30},
  };
  for (const auto& [path, size] : sizes) {
    EXPECT_EQ(scan.at(Json::json_pointer(path)).size(), size) << path;
  }
  // Keys are JSON pointers into the scan. Gauge 200 is halfway from 0.05 to 250 on a logarithmic
  // scale: the root of 0.05 * 250 is 3.54. Solo 8 follows 1 + 2 + 4 shorter lists and the
  // all-false list of three, so it is the one with just the first flag set. In group 12 "Stage"
  // and "Stage.1" are taken, which leaves "Stage.2".
  const Json samples = Json::parse(R"({
      "/pg/gauge/0": "0.05", "/pg/gauge/200": "3.54", "/pg/gauge/400": "250",
      "/pg/gauge/401": "0.00", "/pg/gauge/414": "15.0",
      "/pg/log_ticks/582/0": 0.5, "/pg/log_ticks/582/6": 7,
      "/pg/ratios/1": ["16:10", "8:5", "16/10"], "/pg/ratios/6/1": "16:9",
      "/pg/renames/0": null, "/pg/renames/2": ["Panasonic PT-RQ50K", "Panasonic PT-RQ50K"],
      "/pg/renames/799/1": "Panasonic PT-RQ35K – ET-D3QS500",
      "/pg/splits/64/head": "X - Y", "/pg/splits/32/lens": "ET-D3QS400",
      "/ranges/0/in": [-1, 0, 0, false], "/ranges/89/in": [5000, 200, 1000, true],
      "/ranges/88/out": [200, 1000],
      "/solo/0": {"solo": [], "muted": []},
      "/solo/8": {"solo": [true, false, false], "muted": [false, true, true]},
      "/groups/0": {"taken": [], "wanted": "", "name": "Group"},
      "/groups/12": {"taken": ["Stage", "Stage.1"], "wanted": "Stage", "name": "Stage.2"}})");
  for (const auto& [path, value] : samples.items()) {
    EXPECT_EQ(scan.at(Json::json_pointer(path)), value) << path;
  }
}

TEST_F(DisplaySweep, SaysWhenItNeedsACatalogue) {
  for (const std::string name : {"ComposeAutoName", "DbScanPg"}) {
    // The hook is not given a database, so these names fail although the catalogue is still open.
    EXPECT_EQ(ThrownText([&] { return GeneratorHookL8(name, {}); }), name + " needs a database");
  }
  CloseCatalogue();
  EXPECT_EQ(ThrownText(Scan), "no shared database");
}

TEST_F(DisplaySweepOfTheSample, CoversEveryModelAndRepeats) {
  const Json first = Scan();
  EXPECT_EQ(first["db"]["projectors"].size(), GetProjectorDatabase()->Projectors().size());
  EXPECT_TRUE(first == Scan());
}

}  // namespace
}  // namespace kavel

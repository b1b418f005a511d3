#include "engine/update/delta.h"

#include <gtest/gtest.h>

#include "engine/catalogue/json_rows.h"
#include "engine/update/update_error.h"
#include "tests/engine/catalogue/scratch_catalogue.h"
#include "tests/support/servers/update_site.h"

namespace kavel {
namespace {

// `values` with null for every other field of the record.
template <class Row>
std::string Complete(const char* values) {
  Json row = Json::parse(values);
  for (const RowField<Row>& field : JsonFieldsOf<Row>()) row.emplace(field.name, nullptr);
  return row.dump();
}

std::string Change(const std::string& operation, const std::string& row) {
  return R"({"op": ")" + operation + R"(", "row": )" + row + "}";
}

class DeltaTest : public testing::Test {
 protected:
  DeltaTest() { file_.Write("projectors.db", CatalogueWithBrand("First")); }

  std::string Apply(const std::string& changes) const {
    try {
      return std::to_string(ApplyDelta(R"({"changes": [)" + changes + "]}", file_.Path()));
    } catch (const UpdateError& error) {
      return error.what();
    }
  }

  const ScratchCatalogue file_;
};

TEST_F(DeltaTest, EveryOperationReachesItsRow) {
  const auto projector = Complete<ProjectorRow>;
  const auto lens = Complete<LensRow>;
  const auto relation = Complete<RelationRow>;
  const auto accessory = [](int id, const std::string& label) {
    return R"({"id_accessory": )" + std::to_string(id) + R"(, "label": ")" + label +
           R"(", "ref": "R", "id_accessory_type": 4, "id_brand": 5, "model_name": "m",
               "id_pbr_material": 6, "weight": null})";
  };
  const std::string keys = R"({"id_projector": 7, "id_lens": 8, "id_accessory": 9)";
  const char* const brands = "SELECT * FROM Brands";
  const char* const projectors = "SELECT Label, Weight FROM Projectors WHERE Label <> 'Model'";
  const char* const lenses = "SELECT Label, IdBrand FROM Lenses";
  const char* const relations = "SELECT IdProjector, IdLens, ImageCirclePolygon FROM Relations";
  const char* const accessories = "SELECT Label FROM Accessories";
  struct Step {
    const char* operation;
    std::string row;
    const char* query;
    const char* rows;
  };
  const Step steps[] = {
      {"insert_brand", R"({"id_brand": 2, "label": "B"})", brands, "1|First;2|B"},
      {"upsert_brand", R"({"id_brand": 5, "label": "E"})", brands, "1|First;2|B;5|E"},
      {"update_brand", R"({"id_brand": 2, "label": "C"})", brands, "1|First;2|C;5|E"},
      {"delete_brand", R"({"id_brand": 1})", brands, "2|C;5|E"},
      {"get_or_create_lookup_row", R"({"id_lamp_type": 1, "label": "Laser"})",
       "SELECT * FROM LampType", "1|Laser"},
      {"insert_projector", projector(R"({"id_projector": 2, "label": "P", "weight": 2.5})"),
       projectors, "P|2.5"},
      {"update_projector", projector(R"({"id_projector": 2, "label": "Q"})"), projectors, "Q|NULL"},
      {"delete_projector", R"({"id_projector": 2})", projectors, ""},
      {"insert_lens", lens(R"({"id_lens": 1, "label": "L", "brand": 2})"), lenses, "L|2"},
      {"update_lens", lens(R"({"id_lens": 1, "label": "M", "brand": 5})"), lenses, "M|5"},
      {"delete_lens", R"({"id_lens": 1})", lenses, ""},
      {"upsert_relation", relation(R"({"id_projo": 7, "id_lens": 8, "image_circle_polygon": "a"})"),
       relations, "7|8|a"},
      {"update_relation", relation(R"({"id_projo": 7, "id_lens": 8, "image_circle_polygon": "b"})"),
       relations, "7|8|b"},
      {"insert_accessory", accessory(1, "A"), "SELECT * FROM Accessories", "1|A|R|4|5|m|6|NULL"},
      {"upsert_accessory", accessory(9, "B"), accessories, "A;B"},
      {"update_accessory", accessory(9, "C"), accessories, "A;C"},
      {"delete_accessory", R"({"id_accessory": 1})", accessories, "C"},
      {"upsert_relation_accessory", keys + "}", "SELECT * FROM RelationAccessories", "7|8|9"},
      {"delete_relation_accessory", keys + "}", "SELECT * FROM RelationAccessories", ""},
      {"upsert_projector_accessory", keys + "}", "SELECT * FROM ProjectorAccessories", "7|9"},
      {"delete_projector_accessory", keys + "}", "SELECT * FROM ProjectorAccessories", ""},
      {"upsert_accessory_frame",
       R"({"id_accessory": 9, "id_frame_type": 2, "stack_max_table_mount": 3,
           "stack_max_ceiling_mount": 4, "stack_height": 0.5})",
       "SELECT * FROM AccessoryFrame", "9|2|3|4|0.5"},
      {"delete_accessory_frame", R"({"id_accessory": 9})", "SELECT * FROM AccessoryFrame", ""},
      {"upsert_relation_accessory_conflict", keys + R"(, "conflict_type": 2})",
       "SELECT * FROM RelationAccessoryConflict", "7|8|9|2"},
      {"delete_relation_accessory_conflict", keys + "}", "SELECT * FROM RelationAccessoryConflict",
       ""},
      {"delete_relation", R"({"id_projo": 7, "id_lens": 8})", relations, ""},
  };
  for (const Step& step : steps) {
    ASSERT_EQ(Apply(Change(step.operation, step.row)), "1");
    EXPECT_EQ(file_.Rows(step.query), step.rows) << step.operation;
  }
}

TEST_F(DeltaTest, OneChangeThatDoesNotFitUndoesAll) {
  const std::pair<std::string, const char*> cases[] = {
      {Change("insert_brand", R"({"id_brand": 3, "label": "B"})"), "got the id 2, not 3"},
      {Change("update_brand", R"({"id_brand": 3, "label": "B"})"), "there is no such row"},
      {Change("delete_lens", R"({"id_lens": 3})"), "there is no such row"},
      {Change("insert_lens", R"({"id_lens": 1})"), "its row has no label"},
      {Change("update_brand", R"({"id_brand": 1, "label": ["B"]})"),
       "its label has the wrong type"},
      {Change("upsert_brand", R"({"id_brand": {}, "label": "B"})"),
       "its id_brand has the wrong type"},
      {Change("upsert_brand", R"({"id_brand": null, "label": "B"})"), "its id_brand is null"},
      {Change("insert_lens", Complete<LensRow>(R"({"id_lens": 1, "weight": "heavy"})")),
       "its weight has the wrong type"},
      {Change("update_projector",
              Complete<ProjectorRow>(R"({"id_projector": 1, "contrast_ratio": 3e9})")),
       "its contrast_ratio has the wrong type"},
      {Change("upsert_brand", R"({"id_brand": 2.5, "label": "B"})"),
       "its id_brand has the wrong type"},
      {Change("get_or_create_lookup_row", R"({"id_chassis_color": 1, "label": "White"})"),
       "got the id 2, not 1"},
      {Change("get_or_create_lookup_row", R"({"id_serie": 1, "label": "S"})"), "no key of a"},
      {Change("upsert_relation_accessory_conflict",
              R"({"id_projector": 1, "id_lens": 1, "id_accessory": 1, "conflict_type": 3})"),
       "ConflictType must be"},
      {Change("exec", "{}"), "there is no such operation"},
      {"7", "has no row"},
      {"{", "has no list of changes"},
  };
  const std::string good = Change("update_brand", R"({"id_brand": 1, "label": "Changed"})");
  for (const auto& [change, reason] : cases) {
    const std::string error = Apply(good + "," + change);
    EXPECT_NE(error.find(reason), std::string::npos) << error;
    EXPECT_EQ(file_.Rows("SELECT * FROM Brands"), "1|First");
  }
}

}  // namespace
}  // namespace kavel

/*
 * Checks the import of a catalogue from JSON text, from the conversion of single values up to
 * whole tables. Conversions are lenient: numbers, strings and booleans are accepted for one
 * another, and a fallback covers what can't be used. Only text that isn't exactly one JSON object
 * is refused. Each import replaces what the one before it left in the database, also when it
 * fails.
 */
#include <gtest/gtest.h>

#include "engine/catalogue/json_values.h"
#include "engine/catalogue/projector_database.h"

namespace kavel {
namespace {

TEST(CatalogueJson, ReadsAnyValueAsNumberOrText) {
  struct Case {
    const char* json;
    double number;
    const char* text;
  };
  // Text from a number is cut towards zero, so -3.7 gives -3, and 1e300 gives the fallback because
  // it fits no integer. A string yields its leading number, or 0 without one. The number fallback
  // serves only null and a missing value, which is why an array gives 0 and not -1.
  for (const Case& test : {
           Case{"null", -1, "none"},
           Case{"41.9", 41.9, "41"},
           Case{"-3.7", -3.7, "-3"},
           Case{"12", 12, "12"},
           Case{"1e300", 1e300, "none"},
           Case{"true", 1, "none"},
           Case{"false", 0, "none"},
           Case{R"(" 42abc")", 42, " 42abc"},
           Case{R"("abc")", 0, "abc"},
           Case{R"("")", 0, ""},
           Case{"[1]", 0, "none"},
           Case{"{}", 0, "none"},
       }) {
    const Json value = Json::parse(test.json);
    EXPECT_EQ(JsonToDouble(&value, -1), test.number) << test.json;
    EXPECT_EQ(JsonToText(&value, "none"), test.text) << test.json;
  }
  EXPECT_EQ(JsonToDouble(nullptr, -1), -1);
  EXPECT_EQ(JsonToText(nullptr, "none"), "none");
}

TEST(CatalogueJson, FillsTheMainTables) {
  ProjectorDatabase database("somewhere.db");
  // The lookups below dereference their results unchecked, so a refused import has to end the test
  // here.
  ASSERT_TRUE(database.LoadFromJson(R"({
      "brands": [{"id_brand": 3, "label": "Lumo"}],
      "series": [{"id_serie": 4, "id_brand": 3, "label": "S"}],
      "chassis_colors": [{"id_chassis_color": 5, "label": "Black"}],
      "lens_mountings": [{"id_lens_mounting": 6, "label": "Built-In"}],
      "chip_technologies": [{"id_chip_technology": 7, "label": "DLP"}],
      "lamp_types": [{"id_lamp_type": 8, "label": "Laser"}],
      "lens_types": [{"id_lens_type": 9, "label": "Zoom"}],
      "projectors": [7, {"id_projector": 41.9, "label": 12.9, "chip_technology": 7,
          "lamp_type": "8", "has_quad_pixel_drive": 0.5, "contrast_ratio": 600.6, "weight": "",
          "stack_max": 3, "hauteur_stack_sf": 0.3, "id_serie": 3e10}, {"id_projector": 41}],
      "lenses": [{"id_lens": 1, "brand": 3, "model_name": "tube", "luminosity_loss": 5}],
      "relations": [{"id_projo": 41, "id_lens": 1, "priority_lenses_range": -2,
                     "is_default": "true", "luminosity_loss_w": 4},
                    {"id_projector": 41, "id_lens": 1, "is_default": "1"}],
      "accessories": [{"id_accessory": 1}]})"));
  EXPECT_TRUE(database.Loaded());
  // The path given at construction doesn't survive an import from text.
  EXPECT_TRUE(database.Path().empty());
  EXPECT_EQ(database.FindBrand(3)->Label, "Lumo");
  EXPECT_EQ(database.FindSerie(4)->IdBrand, 3);
  EXPECT_EQ(database.FindChassisColor(5)->Label, "Black");
  EXPECT_EQ(database.FindLensMounting(6)->Label, "Built-In");
  EXPECT_EQ(database.FindChipTechnology(7)->Label, "DLP");
  EXPECT_EQ(database.FindLampType(8)->Label, "Laser");
  EXPECT_EQ(database.FindLensType(9)->Label, "Zoom");

  // The bare 7 in the list is skipped, leaving the two objects.
  ASSERT_EQ(database.Projectors().size(), 2u);
  const ProjectorRow& projector = database.Projectors()[0];
  EXPECT_EQ(projector.IdProjector, 41);
  EXPECT_EQ(projector.Label, "12");
  EXPECT_EQ(projector.IdChipTechnology, "7");
  EXPECT_EQ(projector.IdLampType, "8");
  // A fraction isn't cut before the test for truth, so 0.5 counts as set.
  EXPECT_TRUE(projector.HasQuadPixelDrive);
  EXPECT_EQ(projector.ContrastRatio, 600);
  EXPECT_EQ(projector.Weight, 0);
  EXPECT_EQ(projector.StackMaxWNF, 3);
  EXPECT_EQ(projector.StackHeightWNF, 0.3);
  // 3e10 exceeds a 32-bit integer and becomes 0 instead of wrapping.
  EXPECT_EQ(projector.IdSerie, 0);
  // Both rows have id 41 once 41.9 is cut. Both are kept, but a lookup finds the later one, whose
  // absent contrast ratio reads -1.
  EXPECT_EQ(database.FindProjector(41), &database.Projectors()[1]);
  EXPECT_EQ(database.FindProjector(41)->ContrastRatio, -1);

  EXPECT_EQ(database.FindLens(1)->IdBrand, 3);
  EXPECT_EQ(database.FindLens(1)->Model3DName, "tube");
  EXPECT_EQ(database.FindLens(1)->LuminosityLoss, 0);
  ASSERT_EQ(database.Relations().size(), 2u);
  EXPECT_EQ(database.Relations()[0].PriorityLensesRange, -2);
  // The string "true" has no leading number and so counts as false, while "1" counts as true.
  EXPECT_FALSE(database.Relations()[0].IsDefault);
  EXPECT_EQ(database.Relations()[0].LuminosityLossW, 4);
  EXPECT_EQ(database.Relations()[0].LuminosityLossT, -1);
  // Relations take the projector from id_projo; the key id_projector isn't read there.
  EXPECT_EQ(database.Relations()[1].IdProjector, 0);
  EXPECT_TRUE(database.Relations()[1].IsDefault);
  EXPECT_TRUE(database.Accessories().empty());
}

TEST(CatalogueJson, EveryImportStartsAnew) {
  ProjectorDatabase database("");
  ASSERT_TRUE(database.LoadFromJson(R"({"brands": [{"id_brand": 3}]})"));
  // A table that is an object instead of a list is no error, it just stays empty, and the brand
  // from the first import is gone.
  ASSERT_TRUE(database.LoadFromJson(R"({"brands": {"id_brand": 3}})"));
  EXPECT_EQ(database.FindBrand(3), nullptr);
  // Trailing content and comments are refused as well, and the outcome is the same for each text.
  for (const char* text : {"", "[]", "7", "{", "{} {}", "{/* none */}"}) {
    std::string error;
    EXPECT_FALSE(database.LoadFromJson(text, &error)) << text;
    EXPECT_EQ(error, "not a JSON object");
    EXPECT_EQ(database.State(), 1);
    EXPECT_FALSE(database.Loaded());
  }
}

}  // namespace
}  // namespace kavel

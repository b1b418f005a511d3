/*
 * Checks which projectors a query keeps, in two ways. On the sample catalogue each query is paired
 * with an SQL condition, and both have to select the same ids; on the five-model catalogue the ids
 * are written by hand. Both tests pass through Found, which tokenizes, parses and filters, then
 * writes the ids in the form that the SQL result has.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/search/search_index.h"
#include "tests/engine/catalogue/scratch_catalogue.h"
#include "tests/engine/search/five_models.h"

namespace kavel {
namespace {

// The set puts the ids in ascending order whatever order the filter returns, so the text can be
// compared directly with a result sorted by SQL, such as "1;2;5".
std::string Found(const SearchIndex& index, std::string_view query) {
  std::set<std::int32_t> found;
  for (const IndexedModel* model : index.Filter(ParseQuery(TokenizeQuery(query)))) {
    found.insert(model->row->IdProjector);
  }
  std::string ids;
  for (const std::int32_t id : found) ids.append(ids.empty() ? "" : ";").append(std::to_string(id));
  return ids;
}

// The column has the same name in both tables, so "p." ties the outer one to Projectors. The
// condition therefore works only in a statement that gives Projectors the alias p.
std::string Labelled(const std::string& table, const std::string& id, const std::string& word) {
  return "p." + id + " IN (SELECT " + id + " FROM " + table + " WHERE Label LIKE '%" + word + "%')";
}

// The condition is tested on one relation and its lens at a time, so parts joined by AND must hold
// for the same lens.
std::string HasLens(const std::string& condition) {
  return "IdProjector IN (SELECT IdProjector FROM Relations JOIN Lenses USING (IdLens) WHERE " +
         condition + ")";
}

std::string HasAccessory(const std::string& table, const std::string& word) {
  return "IdProjector IN (SELECT IdProjector FROM " + table +
         " JOIN Accessories USING (IdAccessory) WHERE Label LIKE '%" + word + "%')";
}

TEST(Filter, AgreesWithSqlOnTheSampleCatalogue) {
  // A throw query compares with a lens's range: "<" looks at its minimum, ">" at its maximum, and
  // 0.55-0.68 needs only an overlap. The limits 100000 and 1000 pair with ">= 0", which shows that
  // an unknown, negative figure does not pass a "<" test. A colon before a number means "at
  // least", and 0,75 is read as 0.75.
  const std::pair<std::string, std::string> cases[] = {
      {"brand=QUELL", Labelled("Brands", "IdBrand", "quell")},
      {"series:hall", Labelled("Series", "IdSerie", "hall")},
      {"label=max ref>w", "Label LIKE '%max%' AND Ref LIKE '%w%'"},
      {"model=nr-a3", "Model3DName = 'NR-A3'"},
      {"chip=lcd", Labelled("ChipTechnology", "IdChipTechnology", "lcd")},
      {"lamp=\"rgb laser\"", Labelled("LampType", "IdLampType", "rgb laser")},
      {"chassis=white", Labelled("ChassisColor", "IdChassisColor", "white")},
      {"mount=built", Labelled("LensMounting", "IdLensMounting", "built")},
      {"res=x2160", "MatrixV = 2160"},
      {"lumens>25000 weight<80 quad=yes",
       "LumensNormalISO > 25000 AND Weight < 80 AND HasQuadPixelDrive"},
      {"lumens=5000-10000 quad=no",
       "LumensNormalISO BETWEEN 5000 AND 10000 AND NOT HasQuadPixelDrive"},
      {"lumens<100000 weight<1000", "LumensNormalISO >= 0 AND Weight >= 0"},
      {"lumensansi:20000", "LumensNormalANSI >= 20000"},
      {"ecolumens<=5000", "LumensEcoISO BETWEEN 0 AND 5000"},
      {"contrast>1000000", "ContrastRatio > 1000000"},
      {"power=520", "PowerNormal220 = 520"},
      {"width>0.6", "Width > 0.6"},
      {"height<0.15", "Height < 0.15"},
      {"depth>=0,75", "Depth >= 0.75"},
      {"refresh>60", "RefreshRate > 60"},
      {"stack>2", "StackMaxWNF > 2"},
      {"hpix=1920 vpix<1200", "MatrixH = 1920 AND MatrixV < 1200"},
      {"throw<0.5", HasLens("CommercialRatioMin < 0.5")},
      {"throw>7.2", HasLens("CommercialRatioMax > 7.2")},
      {"throw=0.9", HasLens("0.9 BETWEEN CommercialRatioMin AND CommercialRatioMax")},
      {"tr=0.55-0.68", HasLens("CommercialRatioMin <= 0.68 AND CommercialRatioMax >= 0.55")},
      {"f<1.8", HasLens("MinFValue < 1.8")},
      {"lens=-08 throw>1", HasLens("Label LIKE '%-08%' AND CommercialRatioMax > 1")},
      {"lenstype=ultra",
       HasLens("IdLensType IN (SELECT IdLensType FROM LensType WHERE Label LIKE 'ultra%')")},
      {"norvessa nr-h1 ng-05", "Ref LIKE 'NR-H1%' AND " + HasLens("Ref = 'NG-05'")},
      {"\"rain hood\"", HasAccessory("ProjectorAccessories", "rain hood")},
      {"\"lens cradle\"", HasAccessory("RelationAccessories", "lens cradle")},
  };
  const std::filesystem::path file = ProjectorDatabase::DefaultPath();
  const std::shared_ptr<ProjectorDatabase> database = MakeSharedProjectorDatabase(file);
  ASSERT_TRUE(database->Open());
  const SearchIndex index(database);
  for (const auto& [query, where] : cases) {
    const std::string expected =
        SqlRows(file, "SELECT IdProjector FROM Projectors p WHERE " + where + " ORDER BY 1");
    EXPECT_EQ(Found(index, query), expected) << query;
    // A case that selects nothing or everything would show little.
    EXPECT_NE(expected, "") << query;
    EXPECT_NE(expected, Found(index, "")) << query;
  }
}

TEST(Filter, HandlesUnknownValuesAndOddInput) {
  // 400 digits exceed the largest double, about 1.8e308. As an upper limit the number still admits
  // the four models with known lumens; as an exact value it matches none.
  const std::string huge(400, '9');
  // Equality has a small tolerance: 5000.004 counts as 5000 but not as 5000.02. A lens without
  // label or reference is found as "lens", which is why model 2 matches through lens 3. Upper and
  // lower case are not equated for É, and an unknown key such as "colour" does not fall back to
  // searching its value.
  const std::pair<std::string, std::string> cases[] = {
      {"", "1;2;3;4;5"},
      {"lumens=5000", "2"},
      {"lumens=5000.02", ""},
      {"lumens<" + huge, "1;2;4;5"},
      {"lumens=" + huge, ""},
      {"throw=0.36", "1"},  // the missing minimum is the maximum
      {"throw<0.36", ""},
      {"throw=1.5", "1;2"},
      {"throw<0.8 lens=long", ""},  // two different lenses
      {"fvalue<=2.8 lenstype=zoom", "1"},
      {"fvalue<100", "1"},
      {"lens=lens", "2"},
      {"stage hood cage", "1"},
      {"bigap", ""},  // a word does not span two names
      {"z-\u00C9", "4"},
      {"z-\u00E9", ""},
      {"colour=big", ""},
      {"\xFF", ""},
  };
  const SearchIndex index(CatalogueOf(FiveModels()));
  for (const auto& [query, ids] : cases) EXPECT_EQ(Found(index, query), ids) << query;
}

}  // namespace
}  // namespace kavel

/*
 * Checks the automatic names of projectors through their whole life: composed from catalogue rows,
 * split back into projector and lens, and replaced inside a name that the user may have edited.
 * The remembered name links the steps, as it tells which part of the current text was generated.
 */
#include "engine/display/automatic_names.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

TEST(AutomaticNames, AreComposedFromTheCatalogue) {
  CatalogueTables tables;
  tables.Brands = {{1, "Acme"}};
  // Projector 2 has an unknown brand and no label, so its Ref stands alone, and projector 3 has
  // only the generic word.
  tables.Projectors = {{.IdProjector = 1, .IdBrand = 1, .Label = "X1"},
                       {.IdProjector = 2, .IdBrand = 9, .Ref = "X2"},
                       {.IdProjector = 3}};
  tables.Lenses = {{.IdLens = 1, .Ref = "ZL-2"}, {.IdLens = 2}};
  ProjectorDatabase database("");
  database.TakeTables(std::move(tables));
  const struct {
    std::int32_t projector, lens;
    const char* name;
  } cases[] = {
      {1, 1, "Acme X1 \u2013 ZL-2"}, {1, 0, "Acme X1"}, {1, 9, "Acme X1"}, {2, 2, "X2 \u2013 Lens"},
      {3, 0, "Projector"},           {0, 1, ""},        {9, 1, ""}};
  // An unknown lens such as 9 is left out, while a known lens without a name becomes "Lens".
  // Without a known projector the whole name is empty, even if the lens exists.
  for (const auto& c : cases) {
    EXPECT_EQ(AutoNameFull(ComposeAutoName(database, c.projector, c.lens)), c.name);
  }
}

TEST(AutomaticNames, SplitAtTheLastSeparator) {
  const struct {
    const char *name, *head, *lens;
  } cases[] = {{"Acme X1 \u2013 ZL-2", "Acme X1", "ZL-2"},
               {"A - B - C", "A - B", "C"},
               {"A \u2013 B - C", "A", "B - C"},
               {"Plain", "Plain", ""}};
  // The en dash takes precedence over a hyphen, even one further right. Only a name without an en
  // dash is split at its last hyphen.
  for (const auto& c : cases) {
    EXPECT_EQ(SplitAutoName(c.name).head, c.head);
    EXPECT_EQ(SplitAutoName(c.name).lens, c.lens);
  }
}

TEST(AutomaticNames, KeepTheWordsOfTheUser) {
  const std::string old = "Acme X1 \u2013 ZL-2";
  const struct {
    std::string current, remembered;
    AutoName fresh;
    std::string renamed, remember;
  } cases[] = {
      {old, old, {"Acme X2", "", "ZL-3"}, "Acme X2 \u2013 ZL-3", "Acme X2 \u2013 ZL-3"},
      {"Mine", "", {"Acme X2", "", ""}, "Acme X2", "Acme X2"},
      {old + " left",
       old,
       {"Acme X2", "", "ZL-3"},
       "Acme X2 \u2013 ZL-3 left",
       "Acme X2 \u2013 ZL-3"},
      // Without a new lens, the old one stays in the name and in the remembered name.
      {old + " left", old, {"Acme X2", "", ""}, "Acme X2 \u2013 ZL-2 left", old},
      // The old name has no lens to replace.
      {"Acme X1 left", "Acme X1", {"Acme X2", "", "ZL-3"}, "Acme X1 left", "Acme X2 \u2013 ZL-3"},
  };
  // With nothing remembered, "Mine" is replaced as a whole. With a remembered name, only that part
  // changes and " left" stays.
  for (const auto& c : cases) {
    const AutoRename result = RenameWithAutoName(c.current, c.remembered, c.fresh);
    EXPECT_TRUE(result.valid);
    EXPECT_EQ(result.new_name, c.renamed);
    EXPECT_EQ(result.remember, c.remember);
  }
  EXPECT_FALSE(RenameWithAutoName(old, old, {}).valid);
}

}  // namespace
}  // namespace kavel

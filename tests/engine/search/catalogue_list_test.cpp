/*
 * Checks the flat projector list on the five-model catalogue: which rows a word search keeps, how
 * the selection moves, and how a projector and lens become a named pick. Within a test the calls
 * build on each other, so each step starts from the rows and selection the step before left.
 */
#include "engine/search/catalogue_list.h"

#include <gtest/gtest.h>

#include "tests/engine/search/five_models.h"

namespace kavel {
namespace {

std::string Shown(const CatalogueList& list) {
  std::string text;
  for (std::size_t row = 0; row < list.RowCount(); ++row) {
    text += list.Row(row).label + (list.Selected() == row ? "*|" : "|");
  }
  return text + list.StatusText();
}

TEST(CatalogueList, KeepsTheModelsThatContainEveryWord) {
  CatalogueList list(CatalogueOf(FiveModels()).get());
  // Words are split at blanks and may match in different fields: "TAGE" is in the series, "ap-1"
  // in the reference and "me" in the brand. Quotes are ordinary characters here, and "é" does not
  // match "É".
  const std::pair<std::string, std::string> cases[] = {
      {" \t", "Acme Pro Big*|Acme Pro Dark|Acme Pro mid|Projector|zeta Z-É|5 projectors"},
      {"TAGE\tap-1 me", "Acme Pro Big*|1 of 5 projectors"},
      {"\"big\"", "0 of 5 projectors"},
      {"é", "0 of 5 projectors"},
  };
  for (const auto& [words, shown] : cases) {
    list.Search(words);
    EXPECT_EQ(Shown(list), shown) << words;
  }
}

TEST(CatalogueList, MovesTheSelectionWithinItsRows) {
  CatalogueList list(CatalogueOf(FiveModels()).get());
  list.MoveSelection(false);
  EXPECT_EQ(list.Selected(), 0u);
  // Row 5 is one past the last of the five rows, so nothing stays selected.
  list.Select(5);
  EXPECT_EQ(list.Selected(), std::nullopt);
  list.MoveSelection(false);
  list.MoveSelection(true);
  EXPECT_EQ(list.Selected(), 4u);
  EXPECT_FALSE(list.Search(""));
  list.MoveSelection(false);
  EXPECT_EQ(list.Selected(), 3u);
}

TEST(Pick, DropsALensThatDoesNotFitAndNamesWhatIsKnown) {
  const auto database = CatalogueOf(FiveModels());
  EXPECT_EQ(PickWithLens(*database, 1, 1), (ProjectorPick{2, 1, {1, 1.2}}));
  EXPECT_EQ(PickWithLens(*database, 1, 3), (ProjectorPick{2, 1}));
  EXPECT_EQ(PickWithLens(*database, 99, 1), std::nullopt);

  // The brand comes from the pick, not from the model's row: model 4 belongs to brand 1, yet brand
  // 3 with its empty label adds nothing. Unknown lens 77 is left out, while lens 3, which exists
  // without a name, becomes "Lens".
  const std::pair<ProjectorPick, std::string> names[] = {{{2, 1, {2}}, "Acme Pro Big – Short"},
                                                         {{3, 4, {3}}, "Z-É – Lens"},
                                                         {{1, 99, {77}}, "zeta Projector"}};
  for (const auto& [pick, name] : names) EXPECT_EQ(NameOfPick(database.get(), pick), name);
  EXPECT_EQ(NameOfPick(nullptr, {2, 1, {2}}), "Projector");
}

}  // namespace
}  // namespace kavel

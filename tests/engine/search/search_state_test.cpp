/*
 * Drives the whole search state as a user would: open a catalogue, search, select a projector and
 * a lens, change the table's columns and groups, and compare models. The fixture turns the
 * resulting tree, lens list and comparison into short texts. Changes to the tree controls show
 * once the tree is rebuilt, which Rows does before reading; the lens list and comparison are read
 * as the calls left them.
 */
#include "engine/search/search_state.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "tests/engine/search/five_models.h"

namespace kavel {
namespace {

using enum ResultColumn;

class Search : public testing::Test {
 protected:
  Search() { OpenCatalogue(state_, CatalogueOf(FiveModels())); }

  // A group is written with one ">" for each level and its member count.
  std::string Rows() {
    // Tests change the controls directly, so a tree read without this step could still show the
    // earlier columns, order or groups.
    RebuildResultTree(state_);
    std::string text;
    for (const TreeRow& row : state_.tree.rows) {
      if (row.IsGroup()) {
        text.append(row.level + 1, '>').append(row.label);
        text.append("#").append(std::to_string(row.member_count));
      } else {
        text += row.model->Name();
      }
      text += "|";
    }
    return text;
  }

  std::string Lenses() const {
    std::string text;
    for (const LensListEntry& lens : state_.current.lenses) {
      text += lens.name + (lens.id == state_.current.lens ? "*|" : "|");
    }
    return text;
  }

  // The best cells are marked "*".
  std::string Compared(std::string_view label) const {
    const auto row = std::ranges::find(state_.comparison.rows, label, &CompareRow::label);
    // A row that is missing must differ from one whose cells are empty, since hiding equal rows is
    // part of what is tested.
    if (row == state_.comparison.rows.end()) return "no row";
    std::string text = row->axis_text;
    for (const CompareCell& cell : row->cells) {
      text += "|" + cell.text + cell.unit + (cell.is_best ? "*" : "");
    }
    return text;
  }

  SearchState state_;
  // This refers into state_, so a change made through it is what the next rebuild uses.
  TreeControls& controls_ = state_.tree_controls;
};

TEST_F(Search, WritesEveryColumn) {
  // The argument is a position in the index, not an id: cells(0) is projector 1.
  const auto cells = [this](int model) {
    std::string text;
    for (const IndexedCell& cell : state_.index->Models()[model].cells) text += cell.text + "|";
    return text;
  };
  // The throw range spans both lenses, from 0.36 of the short one to 2.4 of the long one. Sizes
  // are stored in metres and shown in centimetres.
  EXPECT_EQ(cells(0),
            "Big|Acme Pro|Acme Pro - Stage|23 400 ISO|||3840 × 2160|DLP|0.96\"||25 000:1|15.0 kg|"
            "1 200 W|||120 Hz|3|||16 : 9|Yes|60 × 30 × 72 cm|V N.C / H 30°|2|0.360 - 2.400|"
            "20000 lm and up|1200 W and up|");
  // A weight of 0 is shown as a figure, but a power of 0 counts as unknown and gives "Power N.C".
  EXPECT_EQ(cells(2),
            "Dark|Acme Pro|||||1920 × 1200|||||0.0 kg|||||||||No|||||Brightness N.C|Power N.C|");
  EXPECT_EQ(state_.index->Models()[1].Cell(kThrowRange).text, "1.500 - 1.500");
  EXPECT_EQ(CellText(state_.Database(), state_.Database().Projectors()[0], ResultColumn{99}), "");
}

TEST_F(Search, GroupsByLabelNumberOrBand) {
  // An outer group counts the models of its subgroups, so Acme Pro has 3. Resolutions run from
  // high to low, and groups without a value come last.
  EXPECT_EQ(Rows(),
            ">Acme Pro#3|>>3840 × 2160#1|Big|>>1920 × 1200#2|mid|Dark|>zeta#1|>>(N.C)#1|Z-É|"
            ">(N.C)#1|>>(N.C)#1|Projector|");
  EXPECT_EQ(state_.tree.widest_name, "Projector");
  EXPECT_EQ(state_.tree.columns[0].widest, "23 400 ISO");
  controls_.group_levels = {kBrightnessBand};
  // Bands include their lower edge: 5000.004 falls in "5000 - 10000 lm" and 4999.4 below it. In
  // the same way 300 W opens the second power band used below and 1200 W the highest.
  EXPECT_EQ(Rows(),
            ">Under 5000 lm#1|Z-É|>5000 - 10000 lm#1|mid|>20000 lm and up#2|Big|Projector|"
            ">Brightness N.C#1|Dark|");
  controls_.group_levels = {kPowerBand};
  EXPECT_EQ(Rows(), ">300 - 600 W#1|mid|>1200 W and up#1|Big|>Power N.C#3|Projector|Z-É|Dark|");
}

TEST_F(Search, SortsUnknownNumbersLastAndTiesByName) {
  controls_.group_levels.clear();
  // The clicks build on each other. Lumens starts out descending, so the first click turns it
  // round, while a newly chosen number column starts with its largest value. Dark has no lumens
  // and stays last both ways. Mid and Z-É both weigh 12 and so follow their names.
  const std::pair<ResultColumn, std::string> clicks[] = {
      {kLumens, "Z-É|mid|Big|Projector|Dark|"}, {kLumens, "Big|Projector|mid|Z-É|Dark|"},
      {kWeight, "Big|mid|Z-É|Dark|Projector|"}, {kBrand, "Projector|Big|Dark|mid|Z-É|"},
      {kModel, "Big|Dark|mid|Projector|Z-É|"},  {kModel, "Z-É|Projector|mid|Dark|Big|"},
  };
  for (const auto& [column, rows] : clicks) {
    controls_.SortBy(column);
    EXPECT_EQ(Rows(), rows);
  }
}

TEST_F(Search, SortsByNameOnceTheSortColumnIsHidden) {
  controls_.ShowAllColumns(true);
  EXPECT_EQ(controls_.columns.size(), 24u);
  controls_.ToggleColumn(kWeight);
  EXPECT_EQ(controls_.sort_column, kLumens);
  controls_.ToggleColumn(kLumens);
  EXPECT_EQ(controls_.sort_column, kModel);
  controls_.SortBy(kModel);
  controls_.ShowAllColumns(false);
  // With the columns gone, the order has to be by name and ascending, whatever the last click
  // chose.
  EXPECT_TRUE(controls_.columns.empty() && controls_.ascending);
}

TEST_F(Search, RemembersCollapsedGroupsUntilTheLevelsChange) {
  // The first key belongs to Acme Pro. The search without results that follows must not make the
  // tree forget that this group is closed.
  controls_.ToggleGroup(state_.tree.group_keys[0]);
  RunSearch(state_, "nothing");
  EXPECT_EQ(state_.current.projector, 0);
  RunSearch(state_, "weight>=0");
  EXPECT_EQ(Rows(), ">Acme Pro#3|>zeta#1|>>(N.C)#1|Z-É|");
  // Projector 4 is the first model in view, since those of Acme Pro are hidden in the closed
  // group.
  EXPECT_EQ(state_.current.projector, 4);
  // Only levels 0 and 1 exist, so 2 is refused. Removing level 1 changes the levels, and Acme Pro
  // opens again.
  EXPECT_FALSE(controls_.RemoveLevel(2));
  EXPECT_TRUE(controls_.RemoveLevel(1));
  EXPECT_EQ(Rows(), ">Acme Pro#3|Big|mid|Dark|>zeta#1|Z-É|");
}

TEST_F(Search, NarrowsTheLensesByFreeWordsAndKeepsTheChosenOne) {
  EXPECT_EQ(Lenses(), "Short|Long*|");
  RunSearch(state_, "acme short");
  // "acme" belongs to the model and "short" to one lens, so only that lens remains. When each word
  // names a different lens, as in the next search, both are listed and the chosen one is kept.
  EXPECT_EQ(Lenses(), "Short*|");
  RunSearch(state_, "long short");
  SelectProjector(state_, 1);
  EXPECT_EQ(Lenses(), "Short*|Long|");
  EXPECT_EQ(state_.current.lenses[0].type + state_.current.lenses[1].aperture_text,
            "-f/0.0 - f/2.8");
  RunSearch(state_, "lumens<6000");
  EXPECT_EQ(Lenses(), "Lens*|");
  EXPECT_EQ(state_.current.axis_text, "1.500 – 1.500");
  // The minimum and maximum are both 1.5, so the end of the axis is moved up by a tenth, to 1.65,
  // while the text keeps the true range.
  EXPECT_EQ(state_.current.axis, (RatioSpan{1.5, 1.65})) << "a bar needs some width";
}

TEST_F(Search, FillsTheCardAndListsTheAccessoriesOfTheLens) {
  // Lens 2 has to be selected first, because the hood and the cage's collision are recorded for it
  // alone.
  SelectLens(state_, 2);
  const std::vector<SpecRow> card = {{"Model", "Acme Pro - Big"},
                                     {"Lumens", "23 400", "ISO"},
                                     {"Resolution", "3840 × 2160"},
                                     {"Chip", "DLP · 0.96\""},
                                     {"Source", ""},
                                     {"Contrast", "25 000:1"},
                                     {"Weight", "15.0", "kg"},
                                     {"Power", "1 200", "W"},
                                     {"Refresh", "120", "Hz"},
                                     {"Max stack", "3"},
                                     {"Image ratio", "16 : 9"},
                                     {"Quad Pixel Drive", "Yes"},
                                     {"Dimensions", "60 × 30 × 72", "cm"},
                                     {"Max inclination", "V N.C / H 30°"},
                                     {"Stacking frame", "35", "cm"},
                                     {"Series", "Stage"},
                                     {"Frame", "Cage · Collides"},
                                     {"-", "Hood"}};
  EXPECT_EQ(state_.current.card, card);
  RunSearch(state_, "cage");
  // The word also narrows the accessories: the hood is gone, so the cage is now the last row.
  EXPECT_EQ(state_.current.card.back().value, "Cage · Collides");
  SelectLens(state_, 1);
  EXPECT_EQ(state_.current.card.back().value, "Cage");
}

TEST_F(Search, MarksTheBestValuesAndTheDifferences) {
  // Id 99 has no model and the second 1 is already present, so four columns remain, in the order
  // 2, 1, 3, 4.
  for (const int id : {2, 1, 99, 3, 4, 1}) SetCompareMembership(state_, id, true);
  EXPECT_EQ(state_.comparison.rows.size(), 24u);
  EXPECT_TRUE(state_.comparison.headers[1].is_current);
  SelectProjector(state_, 2);
  EXPECT_TRUE(state_.comparison.headers[0].is_current);
  EXPECT_EQ(Compared("Lumens"), "|5 000ISO|23 400ISO*||4 999ISO");
  // The lowest weight is best and a tie marks both. The 0.0 kg of model 3 is not taken as the
  // lowest.
  EXPECT_EQ(Compared("Weight"), "|12.0kg*|15.0kg|0.0kg|12.0kg*");
  EXPECT_EQ(Compared("Dimensions"), "||60 × 30 × 72||");
  EXPECT_EQ(Compared("Throw coverage"), "0.360 – 2.400|1.500 – 1.500|0.360 – 2.400||");

  // Models 2 and 4 remain and both weigh 12 kg, so no cell is marked and the row disappears once
  // only differences are shown.
  for (const int id : {1, 3}) SetCompareMembership(state_, id, false);
  EXPECT_EQ(Compared("Weight"), "|12.0kg|12.0kg");
  ToggleDifferencesOnly(state_);
  EXPECT_EQ(Compared("Weight"), "no row");
  EXPECT_EQ(Compared("Brand"), "|Acme Pro|zeta");
  SetCompareMembership(state_, 4, false);
  EXPECT_TRUE(state_.comparison.rows.empty());
}

}  // namespace
}  // namespace kavel

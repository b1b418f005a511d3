/*
 * Fills each report table from sample scenes and compares the cells, their red marks and the notes
 * with figures worked out by hand. RowsOf turns a table into one string per row, so that a whole
 * table can be compared at once. The same expectations run in the usual locale and under a decimal
 * comma; further tests cover rounding, totals, unknown values and the notes, which must match what
 * the table shows.
 */
#include "engine/report/tables.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "tests/support/decimal_comma.h"
#include "tests/support/report_samples.h"

namespace kavel {
namespace {

using Lines = std::vector<std::string>;

// Cells between bars; a red one ends in "!".
Lines RowsOf(TableSource source, const ReportScene& scene, const TableOptions& options = {}) {
  Lines lines;
  for (const ReportRow& row : FillReportTable(source, scene, options).rows) {
    std::string& line = lines.emplace_back();
    // Every cell ends in a bar, so an empty cell shows as two bars in a row, and a red 2 reads
    // "2!|".
    for (const ReportCell& cell : row.cells) line += cell.text + (cell.red ? "!|" : "|");
  }
  return lines;
}

// Puts three cases side by side: a complete projector, a rig of two machines, and one whose
// figures are mostly unknown and must appear as dashes. Its x of -0.04 is too small to show and
// must print as 0.000, without a minus sign.
ReportScene MixedScene() {
  const ReportProjector bare = {.name = "Bare",
                                .model = "Custom",
                                .lit = true,
                                .machines = {{.position = Vector3D{-0.04, 0, 0}}}};
  return SampleScene({SampleProjector("Left"), SampleRig("Rig", 2, 1), bare});
}

// Kept apart from the tests so that it can run under either locale.
void ExpectHandWorkedFigures() {
  const ReportScene scene = MixedScene();
  // The whole rig row is red because one of its machines has a shift out of range, as the lens
  // shift table below shows. The total counts machines: 1 + 2 + 1 = 4.
  EXPECT_EQ(RowsOf(TableSource::kInventory, scene),
            (Lines{"1|Left|Norvane H20|NG-14|1920 × 1200|20000|1|",
                   "2!|Rig!|Norvane H20!|NG-14!|1920 × 1200!|20000!|2!|", "3|Bare|Custom|—|—|—|1|",
                   "|Total|||||4|"}));
  // With the flag off nothing is red. The rig has a summary row and then one row for each machine,
  // here 1.000 and 1.400 high, which matches the pitch of 40 cm.
  EXPECT_EQ(RowsOf(TableSource::kPlacement, scene, {.flag_shift_range = false}),
            (Lines{"1|Left|-2.500|4.123|-12.000|-12.50|4.00|0.00|",
                   "2|Rig|2 machines: 2 rows × 1 column, pitch V 40.0 cm|",
                   "2|1,1|0.000|1.000|-12.000|-12.50|4.00|0.00|",
                   "2|2,1|0.000|1.400|-12.000|-12.50|4.00|0.00|",
                   "3|Bare|0.000|0.000|0.000|0.00|0.00|0.00|"}));
  EXPECT_EQ(RowsOf(TableSource::kSurfaces, scene).at(0), "1|Left|12.00|8.00|5.00|1.500|4.17|500|");
  EXPECT_EQ(RowsOf(TableSource::kSurfaces, scene).at(2), "3|Bare|—|—|—|—|—|—|");
  // A rig counts each machine: 2 * 1650 = 3300. The sum 1650 + 3300 = 4950 lacks the figures of
  // Bare, so it is given as "at least".
  EXPECT_EQ(RowsOf(TableSource::kPower, scene, {.flag_shift_range = false}),
            (Lines{"1|Left|1|1650|1650|7.5|49.5|", "2|Rig|2|1650|3300|15.0|99.0|",
                   "3|Bare|1|—|—|—|—|", "|Total|4||at least 4950|at least 22.5|at least 148.5|"}));
  // Only the -4.00 of machine 2,1 is out of range, and it marks its own cell and the rig's summary
  // row. Bare is "not checked" and stays black.
  EXPECT_EQ(
      RowsOf(TableSource::kLensShift, scene),
      (Lines{"1|Left|+10.00|-35.50|0.0|",
             "2!|Rig!|2 machines: 2 rows × 1 column, pitch V 40.0 cm!|", "2|1,1|0.00|0.00|0.0|",
             "2|2,1|0.00|-4.00!|12.5|", "3|Bare|0.00|0.00|not checked|"}));
}

TEST(ReportTables, HaveTheHandWorkedFigures) {
  ExpectHandWorkedFigures();
}

TEST(ReportTables, IgnoreTheLocale) {
  ExpectWithDecimalComma(ExpectHandWorkedFigures);
}

TEST(ReportTables, RoundingErrorsChangeNoFigure) {
  ReportProjector projector = SampleProjector("A");
  // Sets every value afresh on each call, so earlier errors do not add up.
  const auto rows_with = [&](double error) {
    // These values lie where a tiny error can tip the last digit shown, as 12.345 does between
    // 12.34 and 12.35 at two decimals.
    projector.machines[0].position = Vector3D{100.05 + error, 33.35 - error, -0.05 + error};
    projector.machines[0].shift_h = 12.345 - error;
    projector.beam->width = 512.5 + error;
    // The first angle comes close to 180 from one side and to -180 from the other, which is the
    // same direction and must print alike. The third becomes a tiny negative or a negative zero,
    // and its sign must not show.
    projector.angles = {std::copysign(180 - std::abs(error), error), 11.125 + error, -error};
    const ReportScene scene = SampleScene({projector});
    return std::array{RowsOf(TableSource::kPlacement, scene), RowsOf(TableSource::kSurfaces, scene),
                      RowsOf(TableSource::kLensShift, scene)};
  };
  for (const double error : {1e-12, -1e-12}) EXPECT_EQ(rows_with(error), rows_with(0));
}

TEST(ReportTables, TotalsAreExactOrUnknownWhenAllFiguresAre) {
  ReportProjector projector = SampleProjector("A");
  projector.weight_kg.reset();
  projector.lit = false;
  const ReportScene scene = SampleScene({projector});
  // With no weight known at all, the total is a dash and not "at least 0"; known figures are
  // summed without "at least".
  EXPECT_EQ(RowsOf(TableSource::kPower, scene).back(), "|Total|1||1650|7.5|—|");
  EXPECT_TRUE(RowsOf(TableSource::kSurfaces, scene).at(0).ends_with("|4.17|off|"));
}

TEST(ReportTables, NotesExplainOnlyWhatTheTableShows) {
  const auto notes = [](TableSource source, const ReportScene& scene, TableOptions options) {
    Lines starts;
    for (const ReportCell& note : FillReportTable(source, scene, options).notes) {
      // Seven characters are enough to tell the notes apart, and leave their wording free to
      // change.
      starts.push_back(note.text.substr(0, 7));
    }
    return starts;
  };
  const ReportScene mixed = MixedScene();
  EXPECT_EQ(notes(TableSource::kLensShift, mixed, {}), (Lines{"In red:", "100 % m", "A rig's"}));
  // With both options off the rig shrinks to one row and nothing is red, so the notes on red
  // figures and on rigs must go as well.
  EXPECT_EQ(notes(TableSource::kLensShift, mixed, {false, false}), Lines{"100 % m"});
  EXPECT_EQ(RowsOf(TableSource::kLensShift, mixed, {false, false}).size(), 3u);
  EXPECT_EQ(notes(TableSource::kPower, SampleScene({SampleProjector("A")}), {}), Lines{"Weights"});
  // An empty scene gives a note in place of the table, and not even a total row.
  EXPECT_EQ(notes(TableSource::kPower, {}, {}), Lines{"No proj"});
  EXPECT_EQ(RowsOf(TableSource::kPower, {}), Lines{});
}

TEST(ReportTables, SayWhichProjectorsHaveGapsForWantOfTheirModel) {
  // The dash in the name is the same sign that marks an unknown figure, and the name must not be
  // taken for a gap.
  ReportScene scene = SampleScene(std::vector(3, SampleProjector("A — B")));
  // The first projector has a gap too but knows its model, so the note must not list it. Indices 1
  // and 2 are printed as No. 2 and 3.
  scene.projectors[0].beam->height.reset();
  for (int missing : {1, 2}) {
    scene.projectors[missing].model = "";
    scene.projectors[missing].beam->height.reset();
  }
  const std::vector<ReportCell> notes = FillReportTable(TableSource::kSurfaces, scene).notes;
  ASSERT_EQ(notes.size(), 1u);
  EXPECT_EQ(notes[0].text, "Model not in the catalogue, so its figures are unknown: No. 2, 3.");
  EXPECT_EQ(FillReportTable(TableSource::kPlacement, scene).notes.size(), 1u);
}

TEST(ReportTables, FixedOffsetsAreNotedBesideTheShiftsToSet) {
  ReportScene scene = SampleScene(std::vector(4, SampleProjector("A")));
  // Projectors with the same offset share a note, so 1 and 4 are listed together, 3 gets its own,
  // and 2, without an offset, is not mentioned.
  scene.projectors[0].lens_offset_v = scene.projectors[3].lens_offset_v = 100;
  scene.projectors[2].lens_offset_h = -24;
  const std::vector<ReportCell> notes = FillReportTable(TableSource::kLensShift, scene).notes;
  ASSERT_EQ(notes.size(), 3u);
  EXPECT_EQ(
      notes[1].text,
      "Off-centre lens, which adds a fixed H 0.00 %, V +100.00 % to the shift set: No. 1, 4.");
  EXPECT_TRUE(notes[2].text.ends_with("H -24.00 %, V 0.00 % to the shift set: No. 3."));
  // The offset appears only in the note; the table keeps the shift that has to be set.
  EXPECT_EQ(RowsOf(TableSource::kLensShift, scene).at(0), "1|A|+10.00|-35.50|0.0|");
}

}  // namespace
}  // namespace kavel

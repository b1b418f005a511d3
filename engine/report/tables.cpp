/*
 * Fills a report table with printed text from a scene's snapshot. RecipeOf picks a recipe of
 * columns, cell functions and notes for the source; AddRows applies it to the projectors in scene
 * order and, where the recipe has one, ends with a total. Cell functions return formatted text,
 * and a figure that is not known becomes a dash that HasUnknownFigure later searches for. Red is
 * set while rows are added, then ApplyShiftFlag keeps or clears it, and most notes depend on what
 * the finished rows show.
 */
#include "engine/report/tables.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <iterator>
#include <ranges>
#include <span>

#include "engine/base/number_text.h"
#include "engine/math/units.h"
#include "engine/optics/illuminance.h"
#include "engine/report/page_style.h"

namespace kavel {
namespace {

constexpr char kUnknown[] = "—";
constexpr double kMainsVolts = 220;
// Numbers are never wrapped, so the columns of larger ones would not fit the page.
constexpr double kLargestFigure = 1e8;

using Figure = std::optional<double>;
using Cells = std::vector<ReportCell>;

ReportCell Text(const std::string& text) {
  return {text.empty() ? kUnknown : text};
}

// A click on a handle can leave rounding errors behind. They must not decide what is printed for a
// figure that lies half-way between two printed ones.
double WithoutRoundingErrors(double value) {
  // Nine decimals remain, more than RbFixed prints: 0.37499999999999 becomes 0.375, so both print
  // alike.
  constexpr double kSteps = 1e9;
  return std::round(value * kSteps) / kSteps;
}

ReportCell Number(Figure value, int decimals) {
  // The comparison is negated so that NaN, which fails it, also prints as unknown; infinity and
  // figures from 1e8 up do too.
  if (!value || !(std::abs(*value) < kLargestFigure)) return {kUnknown};
  return {RbFixed(WithoutRoundingErrors(*value), decimals)};
}

Figure Times(Figure value, double factor) {
  return value ? Figure(*value * factor) : std::nullopt;
}

ReportCell Metres(Figure centimetres, int decimals) {
  return Number(Times(centimetres, kMetresPerCentimetre), decimals);
}

// -180° is the same as 180°.
ReportCell Degrees(double angle) {
  ReportCell cell = Number(angle, 2);
  // The text is compared, not the angle, so that -179.999 is caught after it has been rounded to
  // -180.00.
  if (cell.text == "-180.00") cell.text.erase(0, 1);
  return cell;
}

ReportCell Shift(Figure percent, bool red) {
  ReportCell cell = Number(percent, 2);
  // The printed text decides about the plus: 12.5 gives +12.50, but 0.004 stays 0.00. An unknown
  // percent compares as not above zero.
  if (percent > 0 && cell.text != "0.00" && cell.text != kUnknown) cell.text.insert(0, "+");
  cell.red = red;
  return cell;
}

double Quantity(const ReportProjector& projector) {
  return static_cast<double>(projector.machines.size());
}

double TotalQuantity(const ReportScene& scene) {
  double total = 0;
  for (const ReportProjector& projector : scene.projectors) total += Quantity(projector);
  return total;
}

// The sum of a figure over all machines, scaled; a lower bound if some do not state it.
ReportCell Total(const ReportScene& scene, Figure ReportProjector::* figure, double factor,
                 int decimals) {
  Figure sum;
  bool complete = true;
  for (const ReportProjector& projector : scene.projectors) {
    const Figure part = Times(projector.*figure, Quantity(projector));
    // The sum stays unknown until a projector states its figure. Three machines of 500 W beside a
    // projector of unknown power give "at least 1500"; if no projector states it, the cell is a
    // dash.
    if (part) sum = sum.value_or(0) + *part;
    complete = complete && part.has_value();
  }
  ReportCell cell = Number(Times(sum, factor), decimals);
  if (sum && !complete) cell.text.insert(0, "at least ");
  return cell;
}

Cells InventoryCells(const ReportProjector& projector, const ReportMachine&) {
  const auto& pixels = projector.resolution;
  return {
      Text(projector.model), Text(projector.lens),
      Text(pixels ? std::to_string(pixels->width) + " × " + std::to_string(pixels->height) : ""),
      Number(projector.rated_lumens, 0), Number(Quantity(projector), 0)};
}

Cells InventoryTotals(const ReportScene& scene) {
  return {{}, {}, {}, {}, Number(TotalQuantity(scene), 0)};
}

Cells PlacementCells(const ReportProjector& projector, const ReportMachine& machine) {
  const auto place = [&](double Vector3D::* axis) {
    return Metres(machine.position ? Figure((*machine.position).*axis) : std::nullopt, 3);
  };
  return {place(&Vector3D::x),
          place(&Vector3D::y),
          place(&Vector3D::z),
          Degrees(projector.angles.heading),
          Degrees(projector.angles.pitch),
          Degrees(projector.angles.bank)};
}

Cells SurfaceCells(const ReportProjector& projector, const ReportMachine&) {
  Cells cells(6, {kUnknown});
  if (const auto& beam = projector.beam) {
    // Both centimetre factors go to the width: a picture of 400 by 225 cm gives 225 * 0.04 = 9 m².
    // Without a height the area, and with it the light, is unknown.
    const Figure area =
        Times(beam->height, beam->width * kMetresPerCentimetre * kMetresPerCentimetre);
    const bool has_lux = area && beam->lumens > 0;
    const auto& pixels = projector.resolution;
    cells = {Metres(beam->distance, 2),
             Metres(beam->width, 2),
             Metres(beam->height, 2),
             Number(beam->throw_ratio, 3),
             Number(pixels ? Figure(10 * beam->width / pixels->width) : std::nullopt, 2),
             Number(has_lux ? Figure(LuxOnArea(*beam->lumens, *area)) : std::nullopt, 0)};
  }
  // Last, so that it replaces the light figure whether or not there is a beam. It relies on the
  // light being the final column.
  if (!projector.lit) cells.back() = {"off"};
  return cells;
}

Cells PowerCells(const ReportProjector& projector, const ReportMachine&) {
  const double quantity = Quantity(projector);
  const Figure watts = Times(projector.power_w, quantity);
  // Apart from the power of one machine, the figures cover the projector's whole stack: two
  // machines of 1100 W draw 2200 W, and 2200 / 220 = 10.0 A.
  return {Number(quantity, 0), Number(projector.power_w, 0), Number(watts, 0),
          Number(Times(watts, 1 / kMainsVolts), 1),
          Number(Times(projector.weight_kg, quantity), 1)};
}

Cells PowerTotals(const ReportScene& scene) {
  return {Number(TotalQuantity(scene), 0),
          {},
          Total(scene, &ReportProjector::power_w, 1, 0),
          Total(scene, &ReportProjector::power_w, 1 / kMainsVolts, 1),
          Total(scene, &ReportProjector::weight_kg, 1, 1)};
}

Cells ShiftCells(const ReportProjector& projector, const ReportMachine& machine) {
  return {Shift(machine.shift_h, machine.residual_h), Shift(machine.shift_v, machine.residual_v),
          projector.shift_checked ? Number(machine.miss_distance, 1) : Text("not checked")};
}

// One for each fixed offset, with the projectors that have it.
Cells OffCentreNotes(const ReportScene& scene) {
  Cells notes;
  for (std::size_t i = 0; i < scene.projectors.size(); ++i) {
    const std::string h = Shift(scene.projectors[i].lens_offset_h, false).text;
    const std::string v = Shift(scene.projectors[i].lens_offset_v, false).text;
    // The offsets are compared as they print, so one of 0.004 % counts as none, and offsets that
    // print alike share a note.
    if (h == "0.00" && v == "0.00") continue;
    const std::string start =
        "Off-centre lens, which adds a fixed H " + h + " %, V " + v + " % to the shift set: No. ";
    // A note is recognised by its beginning: if projectors 1 and 3 share an offset, 3 is appended
    // and the note ends in "No. 1, 3." once the full stop is added.
    const auto same = std::ranges::find_if(
        notes, [&](const ReportCell& note) { return note.text.starts_with(start); });
    if (same == notes.end()) {
      notes.push_back({start + ProjectorNumberText(i)});
    } else {
      same->text += ", " + ProjectorNumberText(i);
    }
  }
  for (ReportCell& note : notes) note.text += ".";
  return notes;
}

// The columns and cells are those after the number and the name that begin every row.
struct TableRecipe {
  const char* title = nullptr;
  std::vector<ReportColumn> columns;
  // Called with the first machine for a projector's own row, and with each machine in turn for
  // machine rows.
  Cells (*cells)(const ReportProjector&, const ReportMachine&) = nullptr;
  Cells (*totals)(const ReportScene&) = nullptr;
  bool lists_machines = false;
  const char* note = nullptr;
  Cells (*scene_notes)(const ReportScene&) = nullptr;
};

const TableRecipe& RecipeOf(TableSource source) {
  // The order must be that of TableSource, whose value is the index; the assertion below checks
  // the number of recipes, not their order.
  static const TableRecipe recipes[] = {
      {.title = "Database: projector inventory",
       .columns = {{"Brand and model", false},
                   {"Lens", false},
                   {"Resolution\n(px)"},
                   {"Rated\n(lm)"},
                   {"Qty"}},
       .cells = InventoryCells,
       .totals = InventoryTotals},
      {.title = "Scene: projector placement",
       .columns =
           {{"X\n(m)"}, {"Y\n(m)"}, {"Z\n(m)"}, {"Heading\n(°)"}, {"Pitch\n(°)"}, {"Bank\n(°)"}},
       .cells = PlacementCells,
       .lists_machines = true,
       .note = "Position of the lens in scene coordinates, Y up. Heading 0 faces +Z; a positive "
               "heading turns left, towards -X. A positive pitch tilts up. A positive bank rolls "
               "clockwise, seen from behind. The angles are the beam's: with a bent lens, the body "
               "points elsewhere."},
      {.title = "Scene: projection surfaces",
       .columns = {{"Throw\n(m)"},
                   {"Width\n(m)"},
                   {"Height\n(m)"},
                   {"Throw\nratio"},
                   {"Pixel\n(mm)"},
                   {"Light\n(lux)"}},
       .cells = SurfaceCells},
      {.title = "Database: power budget",
       .columns =
           {{"Qty"}, {"Each\n(W)"}, {"Power\n(W)"}, {"Current\n(A at 220 V)"}, {"Weight\n(kg)"}},
       .cells = PowerCells,
       .totals = PowerTotals,
       .note = "Weights exclude lenses and frames."},
      {.title = "Scene: lens shift",
       .columns = {{"Shift H\n(%)"}, {"Shift V\n(%)"}, {"Miss\n(cm)"}},
       .cells = ShiftCells,
       .lists_machines = true,
       .note = "100 % moves the picture by half its width (H) or height (V). Positive is towards "
               "its right and top, seen from behind. Both directions turn with the bank.",
       .scene_notes = OffCentreNotes},
  };
  static_assert(std::size(recipes) == kTableSourceCount);
  const auto index = static_cast<std::size_t>(source);
  // A source out of range gets the first recipe. That includes a negative one, which the cast
  // turns into a huge index.
  return recipes[index < std::size(recipes) ? index : 0];
}

std::string Counted(std::int64_t count, const char* noun) {
  return std::to_string(count) + " " + noun + (count == 1 ? "" : "s");
}

std::string RigText(const ReportProjector& projector) {
  // Needs a projector with a rig. A 2 by 3 rig reads "6 machines: 2 rows × 3 columns, pitch V 30.0
  // cm, H 40.0 cm"; a pitch is named just for a direction with more than one machine.
  const ReportRig& rig = *projector.rig;
  std::string text = Counted(std::ssize(projector.machines), "machine") + ": " +
                     Counted(rig.rows, "row") + " × " + Counted(rig.columns, "column") + ", pitch";
  if (rig.rows > 1) text += " V " + Number(rig.vertical_pitch, 1).text + " cm";
  if (rig.rows > 1 && rig.columns > 1) text += ",";
  if (rig.columns > 1) text += " H " + Number(rig.horizontal_pitch, 1).text + " cm";
  return text;
}

// `figures` has a cell for each further column, or one text that spans them.
void AddRow(ReportTable& table, ReportRowKind kind, const std::string& number, std::string name,
            Cells figures) {
  // The 2 are the number and the name. A lone figure is what the layout takes for a spanning text,
  // since the row is then shorter than the columns.
  assert(figures.size() + 2 == table.columns.size() || figures.size() == 1);
  Cells& cells = table.rows.emplace_back(kind).cells;
  cells.reserve(figures.size() + 2);
  cells.push_back({number});
  cells.push_back({std::move(name)});
  std::ranges::move(figures, std::back_inserter(cells));
}

void AddProjectorRows(ReportTable& table, const TableRecipe& recipe, const std::string& number,
                      const ReportProjector& projector, bool expand_stacks) {
  const bool heads_machines = recipe.lists_machines && projector.rig;
  // In tables that list machines, a rig's row carries RigText instead of figures. Otherwise the
  // first machine is passed on, so machines must not be empty.
  AddRow(table, ReportRowKind::kPlain, number, projector.name,
         heads_machines ? Cells{{RigText(projector)}}
                        : recipe.cells(projector, projector.machines.front()));
  if (projector.rig && !projector.rig->fits) {
    // Done before machine rows follow, while back() is still the projector's own row. Machine rows
    // turn red through their own figures.
    for (ReportCell& cell : table.rows.back().cells) cell.red = true;
  }
  if (!heads_machines || !expand_stacks) return;
  for (const ReportMachine& machine : projector.machines) {
    // Counted from 1: row 0 and column 2 give "1,3".
    AddRow(table, ReportRowKind::kMachine, number,
           std::to_string(machine.row + 1) + "," + std::to_string(machine.column + 1),
           recipe.cells(projector, machine));
  }
}

// Past the number and the name.
bool HasUnknownFigure(std::span<const ReportRow> rows) {
  return std::ranges::any_of(rows, [](const ReportRow& row) {
    return std::ranges::any_of(row.cells | std::views::drop(2), [](const ReportCell& cell) {
      // A search instead of a comparison, because RigText can hold a dash for a pitch in the
      // middle of its text.
      return cell.text.find(kUnknown) != std::string::npos;
    });
  });
}

// Returns the numbers of the projectors whose missing model leaves gaps, as "1, 4".
std::string AddRows(ReportTable& table, const TableRecipe& recipe, const ReportScene& scene,
                    bool expand_stacks) {
  std::string without_model;
  for (std::size_t i = 0; i < scene.projectors.size(); ++i) {
    const ReportProjector& projector = scene.projectors[i];
    const std::string number = ProjectorNumberText(i);
    // An index, since adding rows may move the vector's storage. The rows from here on are this
    // projector's own and its machines', so a gap elsewhere does not count against it.
    const std::size_t first = table.rows.size();
    AddProjectorRows(table, recipe, number, projector, expand_stacks);
    if (projector.model.empty() && HasUnknownFigure(std::span(table.rows).subspan(first))) {
      without_model += (without_model.empty() ? "" : ", ") + number;
    }
  }
  if (recipe.totals != nullptr) {
    AddRow(table, ReportRowKind::kTotal, "", "Total", recipe.totals(scene));
  }
  return without_model;
}

// Returns whether a cell is red afterwards.
bool ApplyShiftFlag(ReportTable& table, bool flag_shift_range) {
  bool any_red = false;
  for (ReportRow& row : table.rows) {
    for (ReportCell& cell : row.cells) {
      // No early return: with the flag off, the loop has to clear each red cell, and the note on
      // red is then left out.
      cell.red = cell.red && flag_shift_range;
      any_red = any_red || cell.red;
    }
  }
  return any_red;
}

}  // namespace

std::string RbFixed(double value, int decimals) {
  std::string text = FixedNumberText(value, std::clamp(decimals, 0, 6));
  // A tiny negative value would print as -0.00; with nothing but zeros behind the sign, the minus
  // is dropped, while -0.01 keeps it.
  if (text.front() == '-' && text.find_first_not_of("-0.") == std::string::npos) text.erase(0, 1);
  return text;
}

const char* TableSourceName(TableSource source) {
  return RecipeOf(source).title;
}

ReportTable FillReportTable(TableSource source, const ReportScene& scene,
                            const TableOptions& options) {
  const TableRecipe& recipe = RecipeOf(source);
  ReportTable table = {.title = recipe.title, .columns = {{"No."}, {"Name", false}}};
  table.columns.insert(table.columns.end(), recipe.columns.begin(), recipe.columns.end());
  if (scene.projectors.empty()) {
    table.notes = {{kNoProjectorsText}};
    return table;
  }

  const std::string without_model = AddRows(table, recipe, scene, options.expand_stacks);
  // After AddRows, because it looks through the finished rows, and before the other notes, so that
  // the explanation of red comes first.
  if (ApplyShiftFlag(table, options.flag_shift_range)) {
    table.notes.push_back(
        {"In red: beyond the lens's shift range; the picture misses its place.", true});
  }
  if (!without_model.empty()) {
    table.notes.push_back(
        {"Model not in the catalogue, so its figures are unknown: No. " + without_model + "."});
  }
  if (recipe.note != nullptr) table.notes.push_back({recipe.note});
  if (recipe.scene_notes != nullptr) {
    std::ranges::move(recipe.scene_notes(scene), std::back_inserter(table.notes));
  }
  // The names are explained just when AddProjectorRows has added machine rows: both depend on
  // lists_machines, a rig and expand_stacks.
  if (options.expand_stacks && TableHasMachineRows(source, scene)) {
    table.notes.push_back(
        {"A rig's machines are named row,column. Row 1 is at the bottom; column 1 is on the right, "
         "seen from behind at bank 0."});
  }
  return table;
}

bool TableHasMachineRows(TableSource source, const ReportScene& scene) {
  return RecipeOf(source).lists_machines &&
         std::ranges::any_of(scene.projectors, [](const ReportProjector& projector) {
           return projector.rig.has_value();
         });
}

}  // namespace kavel

/*
 * Builds the comparison of several models, with one header per model and one row per column.
 * Models missing from the database are dropped first, and the remaining list fixes the order of
 * headers and cells, so the same index means the same model throughout. Numeric rows also mark
 * their best cells, and a chart row for the throw ranges comes last. Rows without differences are
 * removed at the end, if requested.
 */
#include "engine/search/compare_table.h"

#include <algorithm>
#include <functional>

#include "engine/catalogue/queries.h"
#include "engine/search/columns.h"

namespace kavel {
namespace {

using Models = std::vector<const ProjectorRow*>;

// Only positive values compete, and nobody wins if all are equal.
std::optional<double> BestValue(std::vector<double> values, Better better) {
  // No differing neighbours means that all values are equal, which includes a single model. This
  // runs before unknown values are removed, so a lone known value still wins: {-1, 5000} gives
  // 5000.
  if (std::ranges::adjacent_find(values, std::not_equal_to()) == values.end()) return std::nullopt;
  // Otherwise an unknown -1 would win wherever smaller is better. For {0, 300, 500} the best is
  // then 300.
  std::erase_if(values, [](double value) { return value <= 0; });
  if (values.empty()) return std::nullopt;
  return better == Better::kLarger ? std::ranges::max(values) : std::ranges::min(values);
}

CompareRow MakeTextCompareRow(const ProjectorDatabase& database, const Models& models,
                              const SearchColumn& column) {
  CompareRow row{.label = std::string(column.label)};
  for (const ProjectorRow* model : models) row.cells.push_back({column.text(database, *model)});
  return row;
}

CompareRow MakeNumericCompareRow(const ProjectorDatabase& database, const Models& models,
                                 const SearchColumn& column) {
  std::vector<double> values;
  for (const ProjectorRow* model : models) values.push_back(column.number(database, *model));
  const std::optional<double> best = BestValue(values, column.better);

  // Has one cell per model in the same order as the values, so both share the index below.
  CompareRow row = MakeTextCompareRow(database, models, column);
  for (std::size_t i = 0; i < values.size(); ++i) {
    if (row.cells[i].text.empty()) continue;
    row.cells[i].unit = column.unit;
    // The best value is a copy of one of these, so exact equality is enough, and tied models are
    // all marked. Without a best value the comparison is false for each cell.
    row.cells[i].is_best = values[i] == best;
  }
  return row;
}

CompareRow MakeThrowCoverageRow(const ProjectorDatabase& database, const Models& models) {
  CompareRow row{.label = "Throw coverage", .is_chart = true};
  std::optional<RatioSpan> all;
  for (const ProjectorRow* model : models) {
    // Added before the range is checked, so a model without known ratios keeps an empty cell and
    // the later ones stay under their headers.
    CompareCell& cell = row.cells.emplace_back();
    const RatioSpan range = ThrowRangeOfProjector(database, model->IdProjector);
    if (range.high <= 0) continue;
    cell.text = FormatRatioRange(range, kChartRangeSeparator);
    cell.bar = range;
    all = all ? Covering(*all, range) : range;
  }
  if (all) {
    // One axis spans the ranges of all models, so their bars share a scale.
    row.axis = AxisFor(*all);
    row.axis_text = FormatRatioRange(*all, kChartRangeSeparator);
  }
  return row;
}

// Compares the texts only, so values that round to the same text count as alike. A single cell has
// no neighbour to differ from, so with one model each row is alike.
bool AllCellsAlike(const CompareRow& row) {
  return std::ranges::adjacent_find(row.cells, std::not_equal_to(), &CompareCell::text) ==
         row.cells.end();
}

}  // namespace

bool CompareSet::Contains(std::int32_t projector) const {
  return std::ranges::find(projectors, projector) != projectors.end();
}

CompareTable BuildCompareTable(const ProjectorDatabase& database, const CompareSet& set,
                               std::int32_t current_projector) {
  CompareTable table;
  Models models;
  for (const std::int32_t id : set.projectors) {
    const ProjectorRow* model = database.FindProjector(id);
    if (model == nullptr) continue;
    models.push_back(model);
    table.headers.push_back({id, ProjectorDisplayName(*model), BrandLabelOf(database, *model),
                             id == current_projector});
  }
  if (models.empty()) return table;

  for (const SearchColumn& column : SearchColumns()) {
    // The throw range is left out here because the chart row below shows it.
    if (!column.IsOptional() || column.id == ResultColumn::kThrowRange) continue;
    table.rows.push_back(column.IsNumeric() ? MakeNumericCompareRow(database, models, column)
                                            : MakeTextCompareRow(database, models, column));
  }
  table.rows.push_back(MakeThrowCoverageRow(database, models));
  // Runs after the chart row is added, so that row is dropped too when its texts agree.
  if (set.differences_only) std::erase_if(table.rows, AllCellsAlike);
  return table;
}

}  // namespace kavel

/*
 * Turns a flat list of matching models into the rows of a grouped and sorted list, and edits the
 * controls that shape it. BuildResultTree measures the columns, then BuildTreeRows splits the
 * models by one column per level, adding a group's row before descending into its members. At the
 * innermost level AddModelRows sorts the models and appends them. The rows are therefore already
 * in display order. Group keys link a tree to the collapsed groups in TreeControls, and a tree is
 * a snapshot that must be built again after the controls change.
 */
#include "engine/search/result_tree.h"

#include <algorithm>
#include <unordered_map>

#include "engine/search/folded_text.h"

namespace kavel {
namespace {

constexpr std::int32_t kIndentPerLevel = 14;
// Keeps the labels in a key apart: without it, "A" above "BC" and "AB" above "C" would share a key
// and collapse together.
constexpr char kKeySeparator = '\x1F';

struct ResultGroup {
  std::string_view label;
  double key = 0;  // groups are ordered by it, then by label
  SearchResults members;
};

// Bands come in their own order, numbers from the largest down, and unknown values last.
ResultGroup GroupLabelAndKey(const IndexedModel& model, const SearchColumn& column) {
  const IndexedCell& cell = model.Cell(column.id);
  if (cell.text.empty()) return {"(N.C)", 1e18};
  if (column.IsBand()) return {cell.text, cell.sort_value};
  // Negated because keys sort ascending: 12000 gets -12000 and precedes 8000 with -8000. A
  // negative sort value counts as 0, so it follows the positive ones but still precedes the group
  // without a label.
  return {cell.text, -std::max(cell.sort_value, 0.0)};
}

// Models with the same label share a group, whose key comes from the first of them. Members keep
// the order of the input.
std::vector<ResultGroup> SplitIntoGroups(const SearchResults& models, const SearchColumn& column) {
  std::vector<ResultGroup> groups;
  // Holds positions and not pointers, since `groups` may reallocate as it grows.
  std::unordered_map<std::string_view, std::size_t> by_label;
  for (const IndexedModel* model : models) {
    const ResultGroup group = GroupLabelAndKey(*model, column);
    const auto [entry, is_new] = by_label.try_emplace(group.label, groups.size());
    if (is_new) groups.push_back(group);
    groups[entry->second].members.push_back(model);
  }
  std::ranges::stable_sort(groups, [](const ResultGroup& a, const ResultGroup& b) {
    return a.key != b.key ? a.key < b.key : CompareFolded(a.label, b.label) < 0;
  });
  return groups;
}

// Unknown numbers come last and ties are in name order, whatever the direction.
bool ModelRowLess(const IndexedModel& a, const IndexedModel& b, const SearchColumn& column,
                  bool ascending) {
  const IndexedCell& x = a.Cell(column.id);
  const IndexedCell& y = b.Cell(column.id);
  int order = 0;
  if (!column.IsNumeric()) {
    order = CompareFolded(x.text, y.text);
  } else if ((x.sort_value < 0) != (y.sort_value < 0)) {
    // Exactly one of the two is unknown. Returning here, before `ascending` is looked at, keeps it
    // last in both directions.
    return y.sort_value < 0;
  } else if (x.sort_value >= 0) {
    order = (x.sort_value > y.sort_value) - (x.sort_value < y.sort_value);
  }
  // Ranks differ between models of one index, so no two rows tie and an unstable sort still gives
  // a repeatable order.
  if (order == 0) return a.name_rank < b.name_rank;
  // Ascending wants a negative order and descending a positive one; zero has been dealt with
  // above.
  return ascending == (order < 0);
}

void KeepLonger(std::string_view& longest, std::string_view text) {
  if (text.size() > longest.size()) longest = text;
}

// Takes the models by value, because sorting must not disturb the caller's list.
void AddModelRows(ResultTree& tree, const TreeControls& controls, SearchResults models) {
  const SearchColumn& column = SearchColumnById(controls.sort_column);
  std::ranges::sort(models, [&](const IndexedModel* a, const IndexedModel* b) {
    return ModelRowLess(*a, *b, column, controls.ascending);
  });
  for (const IndexedModel* model : models) {
    tree.rows.push_back({.model = model});
    KeepLonger(tree.widest_name, model->Name());
  }
}

// Recurses once per group level. Without any levels it goes straight to the model rows, which
// gives a flat list.
void BuildTreeRows(ResultTree& tree, const TreeControls& controls, const SearchResults& models,
                   std::int32_t level, const std::string& parent_key) {
  if (level == std::ssize(controls.group_levels)) return AddModelRows(tree, controls, models);
  const SearchColumn& column = SearchColumnById(controls.group_levels[level]);
  for (const ResultGroup& group : SplitIntoGroups(models, column)) {
    // The path from the outermost group: "Acme" and then "4K" below it give separator, Acme,
    // separator, 4K.
    const std::string key = (parent_key + kKeySeparator).append(group.label);
    const bool collapsed = controls.collapsed_groups.contains(key);
    // key_index is the size of group_keys before the key is appended, so the row has to be added
    // first.
    tree.rows.push_back({.label = group.label,
                         .level = level,
                         .key_index = static_cast<std::int32_t>(tree.group_keys.size()),
                         .member_count = static_cast<std::int32_t>(group.members.size()),
                         .collapsed = collapsed});
    tree.group_keys.push_back(key);
    // A collapsed group keeps its row and its full member count, but nothing below it gets a row
    // or a key, or counts towards widest_name.
    if (!collapsed) BuildTreeRows(tree, controls, group.members, level + 1, key);
  }
}

std::vector<ColumnInfo> BuildColumnInfos(const SearchResults& results,
                                         const TreeControls& controls) {
  std::vector<ColumnInfo> infos;
  for (const VisibleColumn& visible : controls.columns) {
    infos.push_back({.column = &SearchColumnById(visible.id), .width = visible.width});
  }
  // Looks at the results and not at the rows, so collapsing a group does not change the widest
  // cell.
  for (const IndexedModel* model : results) {
    for (ColumnInfo& info : infos) KeepLonger(info.widest, model->Cell(info.column->id).text);
  }
  return infos;
}

void SortByName(TreeControls& controls) {
  controls.sort_column = ResultColumn::kModel;
  controls.ascending = true;
}

}  // namespace

void TreeControls::SortBy(ResultColumn column) {
  const SearchColumn& chosen = SearchColumnById(column);
  // Compares with the previous sort column, so it must run before that is overwritten.
  ascending = chosen.id == sort_column ? !ascending : !chosen.IsNumeric();
  sort_column = chosen.id;
}

std::vector<ResultColumn> TreeControls::LevelChoices() const {
  std::vector<ResultColumn> choices;
  // Skips the first search column, which is never offered as a level.
  for (const SearchColumn& column : SearchColumns().subspan(1)) {
    if (std::ranges::count(group_levels, column.id) == 0) choices.push_back(column.id);
  }
  return choices;
}

void TreeControls::AddLevel(ResultColumn column) {
  group_levels.push_back(column);
  // Keys are paths of labels through the old levels, so they would not fit the new arrangement.
  collapsed_groups.clear();
}

bool TreeControls::RemoveLevel(std::size_t level) {
  if (level >= group_levels.size()) return false;
  group_levels.erase(group_levels.begin() + static_cast<std::ptrdiff_t>(level));
  collapsed_groups.clear();
  return true;
}

void TreeControls::ToggleGroup(const std::string& key) {
  if (collapsed_groups.erase(key) == 0) collapsed_groups.insert(key);
}

bool TreeControls::IsVisible(ResultColumn column) const {
  return std::ranges::count(columns, column, &VisibleColumn::id) != 0;
}

void TreeControls::ToggleColumn(ResultColumn column) {
  // Nothing erased means the column was hidden, so it is added at the end with automatic width.
  if (std::erase_if(columns, [column](const auto& visible) { return visible.id == column; }) == 0) {
    columns.push_back({column});
  } else if (column == sort_column) {
    SortByName(*this);
  }
}

// Rebuilds the list from scratch, so chosen widths and the order of the columns are lost.
void TreeControls::ShowAllColumns(bool show) {
  columns.clear();
  for (const SearchColumn& column : SearchColumns()) {
    if (show && column.IsOptional()) columns.push_back({column.id});
  }
  if (!IsVisible(sort_column)) SortByName(*this);
}

std::int32_t ResultTree::FirstModel() const {
  // Models inside collapsed groups have no row, so the first row that is not a group is the first
  // visible model.
  const auto first = std::ranges::find_if_not(rows, &TreeRow::IsGroup);
  return first != rows.end() ? first->model->row->IdProjector : 0;
}

ResultTree BuildResultTree(const SearchResults& results, const TreeControls& controls) {
  ResultTree tree;
  tree.columns = BuildColumnInfos(results, controls);
  // Two levels indent the models by 28 pixels.
  tree.model_indent = kIndentPerLevel * static_cast<std::int32_t>(controls.group_levels.size());
  BuildTreeRows(tree, controls, results, 0, {});
  return tree;
}

}  // namespace kavel

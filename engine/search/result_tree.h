// The search results as the list shows them: grouped by up to three columns, sorted by one.
// Thread-safe.
#pragma once

#include <cstddef>
#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/search/search_index.h"

namespace kavel {

inline constexpr std::size_t kMaxGroupLevels = 3;

struct VisibleColumn {
  ResultColumn id = ResultColumn::kModel;
  std::int32_t width = 0;  // pixels; 0 is automatic

  friend bool operator==(const VisibleColumn&, const VisibleColumn&) = default;
};

// The user's arrangement of the list. It outlasts searches.
struct TreeControls {
  // Sorting by the current column reverses the order. Otherwise numbers start descending and texts
  // ascending.
  void SortBy(ResultColumn column);

  // The columns that can still become a level.
  std::vector<ResultColumn> LevelChoices() const;
  // Both expand all groups. Removing returns false if there is no such level.
  void AddLevel(ResultColumn column);
  bool RemoveLevel(std::size_t level);
  void ToggleGroup(const std::string& key);

  bool IsVisible(ResultColumn column) const;
  // If the sort column is hidden afterwards, both sort by model name instead.
  void ToggleColumn(ResultColumn column);
  void ShowAllColumns(bool show);

  std::vector<ResultColumn> group_levels = {ResultColumn::kBrand, ResultColumn::kResolution};
  std::set<std::string> collapsed_groups;  // their keys
  std::vector<VisibleColumn> columns = {{ResultColumn::kLumens}, {ResultColumn::kResolution}};
  ResultColumn sort_column = ResultColumn::kLumens;
  bool ascending = false;
};

// The views in these records point into the index of the results.
struct TreeRow {
  bool IsGroup() const { return model == nullptr; }

  const IndexedModel* model = nullptr;

  // Of a group row.
  std::string_view label;
  std::int32_t level = 0;  // 0 is outermost
  std::int32_t key_index = 0;
  std::int32_t member_count = 0;  // at every depth below it
  bool collapsed = false;
};

struct ColumnInfo {
  const SearchColumn* column = nullptr;
  std::string_view widest;  // the longest cell of all results, in bytes
  std::int32_t width = 0;   // pixels; 0 is automatic
};

struct ResultTree {
  // The id of the first model that is not inside a collapsed group, or 0.
  std::int32_t FirstModel() const;

  std::vector<TreeRow> rows;
  // A key is made of the labels of the group and its parents, so it is the same in the next tree.
  std::vector<std::string> group_keys;
  std::vector<ColumnInfo> columns;
  std::string_view widest_name;   // among the rows
  std::int32_t model_indent = 0;  // pixels
};

ResultTree BuildResultTree(const SearchResults& results, const TreeControls& controls);

}  // namespace kavel

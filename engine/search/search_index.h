// A catalogue prepared for searching: its texts in lower case and its cells with their sort keys,
// all computed once. Immutable and thread-safe.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/search/columns.h"
#include "engine/search/query.h"

namespace kavel {

// The texts are in lower case.
struct IndexedLens {
  const LensRow* row = nullptr;
  std::string names;
  std::string type;
};

struct FittingLens {
  const IndexedLens* lens = nullptr;
  const RelationRow* relation = nullptr;
};

struct IndexedCell {
  std::string text;  // with its unit
  double sort_value = 0;
};

struct IndexedModel {
  const IndexedCell& Cell(ResultColumn column) const {
    return cells[static_cast<std::size_t>(column)];
  }
  const std::string& Name() const { return Cell(ResultColumn::kModel).text; }

  const ProjectorRow* row = nullptr;
  // Where free words are looked for: the names of the model, its brand, series, lenses and
  // accessories. In lower case, as are the field texts.
  std::string names;
  std::int32_t name_rank = 0;  // its position among all models when sorted by name
  std::vector<FittingLens> lenses;
  std::vector<std::string> field_texts;  // as SearchFields; empty for fields that are not texts
  std::array<IndexedCell, kResultColumnCount> cells;
};

// They point into an index, which must outlive them.
using SearchResults = std::vector<const IndexedModel*>;

class SearchIndex {
 public:
  // Keeps the catalogue alive. Null stands for an empty one.
  explicit SearchIndex(std::shared_ptr<const ProjectorDatabase> database);
  SearchIndex(const SearchIndex&) = delete;
  SearchIndex& operator=(const SearchIndex&) = delete;

  const ProjectorDatabase& Database() const { return *database_; }
  // Both are in catalogue order.
  const std::vector<IndexedModel>& Models() const { return models_; }
  SearchResults Filter(const SearchQuery& query) const;

 private:
  IndexedModel IndexModel(const ProjectorRow& row) const;
  void RankNames();

  std::shared_ptr<const ProjectorDatabase> database_;
  std::vector<IndexedLens> lenses_;  // in the order of the catalogue's
  std::vector<IndexedModel> models_;
};

// The names in which free words are looked for, in lower case.
std::string SearchableNames(const LensRow& lens);
std::string SearchableNames(const AccessoryRow& accessory);

}  // namespace kavel

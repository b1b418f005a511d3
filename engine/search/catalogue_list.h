// The list of the catalogue browser: every model as one line, narrowed by words. It holds copies,
// so it outlives its catalogue. One thread at a time.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/search/pick.h"

namespace kavel {

struct CatalogueEntry {
  ProjectorPick pick;  // with the default lens
  std::string label;
  std::string search_text;  // in lower case; also has the reference, 3D model name and series
};

class CatalogueList {
 public:
  // Sorted by label, with the first row selected. Empty for null.
  explicit CatalogueList(const ProjectorDatabase* database = nullptr);

  // Keeps the entries that contain every word and selects the first. An unchanged text does
  // nothing. Returns whether it had changed.
  bool Search(std::string_view text);

  std::size_t RowCount() const { return rows_.size(); }
  const CatalogueEntry& Row(std::size_t row) const { return entries_[rows_[row]]; }

  std::optional<std::size_t> Selected() const { return selected_; }
  // A row that does not exist clears the selection.
  void Select(std::optional<std::size_t> row);
  // Stops at the ends. Without a selection it enters from the end that it moves away from.
  void MoveSelection(bool down);

  std::string StatusText() const;

 private:
  void ApplyFilter();

  std::vector<CatalogueEntry> entries_;
  std::string search_;
  std::vector<std::size_t> rows_;  // indices of the entries that are shown
  std::optional<std::size_t> selected_;
};

}  // namespace kavel

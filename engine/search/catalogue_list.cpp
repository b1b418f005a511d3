/*
 * Copies each model into a text line at construction, sorts the lines once and from then on works
 * without the database. A search splits its text into words and rebuilds the indices of the
 * visible entries. The selection is a position among those indices, not among the entries, so each
 * rebuild resets it to the first row.
 */
#include "engine/search/catalogue_list.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/catalogue/queries.h"
#include "engine/search/folded_text.h"
#include "engine/search/model_facts.h"
#include "engine/search/query_numbers.h"

namespace kavel {
namespace {

std::vector<CatalogueEntry> LoadCatalogueEntries(const ProjectorDatabase& database) {
  std::vector<CatalogueEntry> entries;
  for (const ProjectorRow& model : database.Projectors()) {
    const std::string brand = BrandLabelOf(database, model);
    const std::string label = (brand.empty() ? "" : brand + " ") + ProjectorDisplayName(model);
    entries.push_back(
        {{model.IdBrand, model.IdProjector, DefaultLensForProjector(database, model.IdProjector)},
         label,
         LowerCase(label + " " + model.Ref + " " + model.Model3DName + " " +
                   SeriesLabelOf(database, model))});
  }
  // Stable, so models with the same label keep their database order.
  std::ranges::stable_sort(entries, {}, &CatalogueEntry::label);
  return entries;
}

// The distinct words in lower case. Quotes have no meaning here.
std::vector<std::string> TokeniseSearch(std::string_view text) {
  std::vector<std::string> words;
  while (!(text = TrimBlanks(text)).empty()) {
    // Without a further blank, the search position is npos and substr takes the rest as the last
    // word. The size of the lowered word drives the advance below, so LowerCase must keep the byte
    // length.
    words.push_back(LowerCase(text.substr(0, text.find_first_of(kQueryBlanks))));
    text.remove_prefix(words.back().size());
  }
  std::ranges::sort(words);
  words.erase(std::ranges::unique(words).begin(), words.end());
  return words;
}

}  // namespace

CatalogueList::CatalogueList(const ProjectorDatabase* database) {
  if (database != nullptr) entries_ = LoadCatalogueEntries(*database);
  ApplyFilter();
}

bool CatalogueList::Search(std::string_view text) {
  if (text == search_) return false;
  search_ = text;
  ApplyFilter();
  return true;
}

void CatalogueList::ApplyFilter() {
  const std::vector<std::string> words = TokeniseSearch(search_);
  rows_.clear();
  for (std::size_t i = 0; i < entries_.size(); ++i) {
    if (MatchesAllWords(entries_[i].search_text, words)) rows_.push_back(i);
  }
  Select(0);
}

void CatalogueList::Select(std::optional<std::size_t> row) {
  // An empty optional compares less than any number, so it passes the test and clears the
  // selection. Select(0) on an empty list fails it, with the same result.
  selected_ = row < rows_.size() ? row : std::nullopt;
}

void CatalogueList::MoveSelection(bool down) {
  if (rows_.empty()) return;
  const std::size_t last = rows_.size() - 1;
  if (!selected_) {
    selected_ = down ? 0 : last;
  } else if (*selected_ != (down ? last : 0)) {
    selected_ = down ? *selected_ + 1 : *selected_ - 1;
  }
}

std::string CatalogueList::StatusText() const {
  if (entries_.empty()) return "No projector database. Run Force Database Update.";
  const std::string all = std::to_string(entries_.size()) + " projectors";
  // A search of blanks alone counts as none: "120 projectors" rather than "120 of 120 projectors".
  return TrimBlanks(search_).empty() ? all : std::to_string(rows_.size()) + " of " + all;
}

}  // namespace kavel

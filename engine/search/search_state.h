// The whole state of the search window as plain values, and the operations that keep its parts
// consistent. The window only draws it. One thread at a time.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/search/compare_table.h"
#include "engine/search/filter_controls.h"
#include "engine/search/model_details.h"
#include "engine/search/result_tree.h"

namespace kavel {

enum class SearchTab : std::int32_t { kResults = 0, kCompare = 1 };

struct SearchState {
  const ProjectorDatabase& Database() const { return index->Database(); }

  // The catalogue.
  std::shared_ptr<const SearchIndex> index = std::make_shared<SearchIndex>(nullptr);
  FilterChoices choices;

  // What the user has arranged. It outlasts searches and catalogues.
  TreeControls tree_controls;
  CompareSet compared;
  SearchTab tab = SearchTab::kResults;

  // The outcome of the last search.
  SearchQuery query;
  FilterControls filter_controls;
  SearchResults results;
  ResultTree tree;
  ModelDetails current;
  CompareTable comparison;
};

// Changes to another catalogue, or to an empty one for null, and searches it.
void OpenCatalogue(SearchState& state, std::shared_ptr<const ProjectorDatabase> database,
                   std::string_view query = {});

// The current model stays if it is among the results; otherwise the first visible one takes over.
void RunSearch(SearchState& state, std::string_view query);
// Call it after changing the tree controls.
void RebuildResultTree(SearchState& state);

// Another model starts with its default lens; the current one keeps its lens.
void SelectProjector(SearchState& state, std::int32_t projector);
void SelectLens(SearchState& state, std::int32_t lens);

void SetCompareMembership(SearchState& state, std::int32_t projector, bool member);
void ToggleDifferencesOnly(SearchState& state);

// Back to the state of a first opening on the same catalogue.
void ResetSearch(SearchState& state);

}  // namespace kavel

/*
 * Runs a search and keeps what depends on it in step. RunSearch is the main path: it parses the
 * query, updates the filter controls, filters the index, builds the tree and then chooses the
 * model to show. ShowDetails sets that model and rebuilds the comparison. Smaller operations redo
 * just the parts they affect.
 */
#include "engine/search/search_state.h"

#include <algorithm>
#include <utility>

namespace kavel {
namespace {

void RebuildComparison(SearchState& state) {
  state.comparison = BuildCompareTable(state.Database(), state.compared, state.current.projector);
}

// The comparison marks the model that is shown.
void ShowDetails(SearchState& state, std::int32_t projector, std::int32_t lens) {
  // Uses the free words of the stored query, so that must be up to date.
  state.current = BuildModelDetails(state.Database(), projector, lens, state.query.free_words);
  RebuildComparison(state);
}

}  // namespace

void OpenCatalogue(SearchState& state, std::shared_ptr<const ProjectorDatabase> database,
                   std::string_view query) {
  // The same catalogue keeps its index. Null never equals the address of the current one, so it
  // leads to a new, empty index.
  if (database.get() != &state.Database()) {
    state.index = std::make_shared<SearchIndex>(std::move(database));
  }
  // Needed before the search, which reads the choices to set the filter controls.
  state.choices = ListFilterChoices(state.Database());
  RunSearch(state, query);
}

void RunSearch(SearchState& state, std::string_view query) {
  const std::vector<QueryTerm> terms = TokenizeQuery(query);
  state.query = ParseQuery(terms);
  state.filter_controls = SyncFilterControls(terms, state.choices);
  state.results = state.index->Filter(state.query);
  RebuildResultTree(state);

  const std::int32_t current = state.current.projector;
  const auto is_current = [current](const auto* model) {
    return model->row->IdProjector == current;
  };
  if (current > 0 && std::ranges::any_of(state.results, is_current)) {
    // Built again even for the same model, since the free words or the catalogue may have changed.
    ShowDetails(state, current, state.current.lens);
  } else {
    // If all groups are collapsed this is 0, although there are results.
    ShowDetails(state, state.tree.FirstModel(), 0);
  }
}

void RebuildResultTree(SearchState& state) {
  state.tree = BuildResultTree(state.results, state.tree_controls);
}

void SelectProjector(SearchState& state, std::int32_t projector) {
  if (projector != state.current.projector) ShowDetails(state, projector, 0);
}

void SelectLens(SearchState& state, std::int32_t lens) {
  ShowDetails(state, state.current.projector, lens);
}

void SetCompareMembership(SearchState& state, std::int32_t projector, bool member) {
  if (!member) {
    std::erase(state.compared.projectors, projector);
  } else if (state.compared.Contains(projector)) {
    // Keeps the list free of duplicates and skips a needless rebuild.
    return;
  } else {
    state.compared.projectors.push_back(projector);
  }
  RebuildComparison(state);
}

void ToggleDifferencesOnly(SearchState& state) {
  state.compared.differences_only = !state.compared.differences_only;
  RebuildComparison(state);
}

void ResetSearch(SearchState& state) {
  // Members not named here return to their defaults, including the compared models. The new value
  // is complete before it is assigned, so reading from `state` is fine.
  state = {.index = state.index, .choices = state.choices};
  RunSearch(state, {});
}

}  // namespace kavel

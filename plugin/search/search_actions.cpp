// What the search window does for each action that its areas report.
#include <algorithm>
#include <optional>

#include "plugin/base/main_jobs.h"
#include "plugin/search/search.h"
#include "plugin/search/search_dialog.h"
#include "plugin/search/search_menus.h"

namespace kavel {
namespace {

constexpr int kMinLensListWidth = 160;

// The object is created after the click has been handled, in the document that is active then.
// Returns whether the job was posted.
bool PostAddProjectorFromSearch(const ProjectorDatabase& database, const ModelDetails& current) {
  // The job gets its own copies of the pick and the name, because the search state may have
  // changed by the time it runs. It also asks for the active document again; if there is none by
  // then, AddProjectorFromCatalog gets null and does nothing.
  const std::optional<ProjectorPick> pick = PickWithLens(database, current.projector, current.lens);
  if (!pick || host::GetActiveDocument() == nullptr) return false;
  return PostMainThreadJob([chosen = *pick, name = NameOfPick(&database, *pick)] {
    AddProjectorFromCatalog(host::GetActiveDocument(), chosen, name);
  });
}

bool IsIndexOf(std::int32_t index, const auto& list) {
  // The size is taken as a signed number, so a negative index is compared as such and refused. For
  // three entries 0 to 2 pass, and an empty list refuses everything.
  return index >= 0 && index < std::ssize(list);
}

}  // namespace

// Right clicks are settled before the table is searched: in the results they open the column menu,
// elsewhere they do nothing. Other actions are looked up by their number, and one without an entry
// is ignored. What value and value2 mean depends on the action, so each handler checks or converts
// them itself.
void SearchDialog::HandleSearchAction(std::int32_t gadget, const AreaAction& action) {
  struct Handler {
    SearchAction action;
    void (SearchDialog::*run)(const AreaAction&);
  };
  static constexpr Handler kHandlers[] = {
      {SearchAction::kRemoveTerm, &SearchDialog::RemoveTerm},
      {SearchAction::kSwitchTab, &SearchDialog::SwitchTab},
      {SearchAction::kSelectModel, &SearchDialog::ChooseModel},
      {SearchAction::kTogglePin, &SearchDialog::TogglePin},
      {SearchAction::kUnpin, &SearchDialog::Unpin},
      {SearchAction::kSelectLens, &SearchDialog::ChooseLens},
      {SearchAction::kSort, &SearchDialog::Sort},
      {SearchAction::kRemoveLevel, &SearchDialog::RemoveLevel},
      {SearchAction::kAddLevel, &SearchDialog::AddLevel},
      {SearchAction::kToggleGroup, &SearchDialog::ToggleGroup},
      {SearchAction::kToggleDifferences, &SearchDialog::ToggleDifferences},
      {SearchAction::kSetColumnWidth, &SearchDialog::SetColumnWidth},
      {SearchAction::kApplySplit, &SearchDialog::ApplyPaneSplit},
      {SearchAction::kPreviewSplit, &SearchDialog::PreviewPaneSplit},
      {SearchAction::kClose, &SearchDialog::CloseWindow},
      {SearchAction::kAddToScene, &SearchDialog::AddToScene},
      {SearchAction::kFieldsMenu, &SearchDialog::InsertFieldKey},
      {SearchAction::kReset, &SearchDialog::Reset},
  };
  if (action.right_button) {
    if (gadget == SEARCH_RESULTS) ChooseColumns();
    return;
  }
  const Handler* handler =
      std::ranges::find(kHandlers, SearchAction{action.action}, &Handler::action);
  if (handler != std::end(kHandlers)) (this->*handler->run)(action);
}

void SearchDialog::RemoveTerm(const AreaAction& action) {
  const std::vector<QueryTerm> terms = TokenizeQuery(QueryText());
  // The index is checked against the query as it reads now, not as it was when the term was drawn.
  if (IsIndexOf(action.value, terms)) SearchFor(QueryWithoutTerm(terms, action.value));
}

void SearchDialog::InsertFieldKey(const AreaAction&) {
  const SearchField* field = ShowFieldsMenu();
  if (field == nullptr) return;
  const host::String query = QueryWithFieldKey(QueryText(), field->key);
  SetString(SEARCH_QUERY, query);
  Activate(SEARCH_QUERY);
  SetCaret(SEARCH_QUERY, static_cast<int>(query.Length()));
}

void SearchDialog::SwitchTab(const AreaAction& action) {
  ShowTab(SearchTab{action.value});
}

void SearchDialog::ChooseModel(const AreaAction& action) {
  if (action.value <= 0) return;
  SelectProjector(state_, action.value);
  // AddToScene ignores its action and reads state_.current, so the selection has to be made first.
  if (action.double_click) AddToScene(action);
}

void SearchDialog::ChooseLens(const AreaAction& action) {
  if (action.value <= 0) return;
  SelectLens(state_, action.value);
  if (action.double_click) AddToScene(action);
}

void SearchDialog::AddToScene(const AreaAction&) {
  // The window stays open if nothing was posted, for example because there is no active document
  // or no pick for the current projector and lens.
  if (PostAddProjectorFromSearch(state_.Database(), state_.current)) Close();
}

void SearchDialog::TogglePin(const AreaAction& action) {
  SetCompareMembership(state_, action.value, !state_.compared.Contains(action.value));
}

void SearchDialog::Unpin(const AreaAction& action) {
  // Sets the membership instead of flipping it, so a repeated action cannot pin the model again.
  SetCompareMembership(state_, action.value, false);
}

void SearchDialog::ToggleDifferences(const AreaAction&) {
  ToggleDifferencesOnly(state_);
}

void SearchDialog::Rearrange(Scroll scroll) {
  // The list draws from the tree, so a change to the tree controls shows only after this rebuild.
  // Callers reset the scroll position when sorting or grouping changes, and keep it when a group
  // is toggled or one column gets a new width.
  RebuildResultTree(state_);
  ShowRows(scroll);
}

void SearchDialog::Sort(const AreaAction& action) {
  state_.tree_controls.SortBy(ResultColumn{action.value});
  Rearrange(Scroll::kReset);
}

void SearchDialog::AddLevel(const AreaAction&) {
  if (ShowGroupLevelMenu(state_.tree_controls)) Rearrange(Scroll::kReset);
}

void SearchDialog::RemoveLevel(const AreaAction& action) {
  if (state_.tree_controls.RemoveLevel(action.value)) Rearrange(Scroll::kReset);
}

void SearchDialog::ToggleGroup(const AreaAction& action) {
  if (!IsIndexOf(action.value, state_.tree.group_keys)) return;
  // The key has to be read before Rearrange, which rebuilds the tree that group_keys belongs to.
  state_.tree_controls.ToggleGroup(state_.tree.group_keys[action.value]);
  Rearrange(Scroll::kKeep);
}

void SearchDialog::SetColumnWidth(const AreaAction& action) {
  std::vector<VisibleColumn>& columns = state_.tree_controls.columns;
  if (!IsIndexOf(action.value, columns)) return;
  // A width of 0 makes the column automatic again.
  columns[action.value].width = action.value2;
  Rearrange(Scroll::kKeep);
}

void SearchDialog::ChooseColumns() {
  const ColumnChange change = ShowColumnMenu(state_.tree_controls);
  if (change == ColumnChange::kNone) return;
  Rearrange(change == ColumnChange::kAll ? Scroll::kReset : Scroll::kKeep);
}

// A line marks where the edge would land, in whichever pane that is.
void SearchDialog::PreviewPaneSplit(const AreaAction& action) {
  const bool left = CardEdge{action.value} == CardEdge::kLeft;
  const int growth = action.value2 - card_.GetWidth();
  const auto only_if = [](bool shown, int x) { return shown ? std::optional(x) : std::nullopt; };
  results_.SetGuide(only_if(left && growth > 0, results_.GetWidth() - growth));
  card_.SetGuide(only_if(growth <= 0, left ? -growth : action.value2));
  lenses_.SetGuide(only_if(!left && growth > 0, growth));
}

// The right edge trades width with the lens list, the left one with the results.
void SearchDialog::ApplyPaneSplit(const AreaAction& action) {
  results_.SetGuide({});
  card_.SetGuide({});
  lenses_.SetGuide({});
  // Both present widths are needed for the sum below, so they are read before any preferred width
  // is set.
  int lens_width = lenses_.GetWidth();
  if (CardEdge{action.value} == CardEdge::kRight) {
    // The lens list gives up what the card gains: with a card of 300 and a list of 400, a new card
    // width of 340 leaves 360. The minimum wins when the card asks for more than the list can
    // give.
    lens_width = std::max(kMinLensListWidth, lens_width + card_.GetWidth() - action.value2);
  }
  // This is done for the left edge too. It fixes the lens list at its present width, so the
  // results take up the change.
  lenses_.SetPreferredWidth(lens_width);
  card_.SetPreferredWidth(std::max(kMinCardWidth, action.value2));
  LayoutChanged(SEARCH_RESULTS_PAGE);
}

void SearchDialog::CloseWindow(const AreaAction&) {
  Close();
}

void SearchDialog::Reset(const AreaAction&) {
  ResetSearch(state_);
  SetString(SEARCH_QUERY, "");
  // An empty width makes the pane automatic again, which undoes an earlier drag of the card's
  // edges.
  card_.SetPreferredWidth({});
  lenses_.SetPreferredWidth({});
  ShowSearch();
  ShowTab(SearchTab::kResults);
}

}  // namespace kavel

// The Projector Search window. It keeps the catalogue that was current when it opened, or else the
// first one that arrives, and the user's arrangement and pinned models between openings. Main
// thread.
#pragma once

#include <cstdint>
#include <string>

#include "host/dialogs/dialog.h"
#include "plugin/search/bars.h"
#include "plugin/search/button_bar.h"
#include "plugin/search/compare_area.h"
#include "plugin/search/lens_list.h"
#include "plugin/search/model_card.h"
#include "plugin/search/results_list.h"

namespace kavel {

class SearchDialog final : public host::GeDialog {
 public:
  bool CreateLayout() override;
  bool InitValues() override;
  bool CoreMessage(std::int32_t id, const host::BaseContainer& message) override;
  bool Command(std::int32_t id, const host::BaseContainer& message) override;

 private:
  enum class Scroll { kKeep, kReset };

  // The layout: search_layout.cpp.
  void AddFilterRow();
  void AddQueryRows();
  void AddResultsPage();
  void AddComparePage();

  // From the state to the gadgets: search_dialog.cpp.
  void FillBrandPopup();
  void SetLumensControls(std::int32_t minimum, std::int32_t maximum);
  // What follows every search: the count, the filter controls and the list.
  void ShowSearch();
  void ShowRows(Scroll scroll);
  void ShowTab(SearchTab tab);
  // Ends the handling of every command.
  void RedrawAreas();

  // From the gadgets to the state: search_dialog.cpp.
  std::string QueryText() const { return GetString(SEARCH_QUERY).value_or("").Utf8(); }
  void SearchFor(const std::string& query);
  // Returns false unless `id` is the brand menu or one of the lumens controls.
  bool ApplyBrandAndLumensFilters(std::int32_t id);

  // The areas' actions: search_actions.cpp.
  void HandleSearchAction(std::int32_t gadget, const AreaAction& action);
  void RemoveTerm(const AreaAction& action);
  void InsertFieldKey(const AreaAction& action);
  void SwitchTab(const AreaAction& action);
  void ChooseModel(const AreaAction& action);
  void ChooseLens(const AreaAction& action);
  void AddToScene(const AreaAction& action);
  void TogglePin(const AreaAction& action);
  void Unpin(const AreaAction& action);
  void ToggleDifferences(const AreaAction& action);
  void Sort(const AreaAction& action);
  void AddLevel(const AreaAction& action);
  void RemoveLevel(const AreaAction& action);
  void ToggleGroup(const AreaAction& action);
  void SetColumnWidth(const AreaAction& action);
  void PreviewPaneSplit(const AreaAction& action);
  void ApplyPaneSplit(const AreaAction& action);
  void CloseWindow(const AreaAction& action);
  void Reset(const AreaAction& action);
  void ChooseColumns();
  void Rearrange(Scroll scroll);

  SearchState state_;
  bool loaded_ = false;  // without a catalogue only "Close" works
  bool shows_lens_loss_ = false;
  std::int32_t card_projector_ = 0;  // the model that the card and the lens list are scrolled for

  SearchHeaderArea header_{state_};
  ButtonBarArea query_buttons_{
      state_, {{"Fields", SearchAction::kFieldsMenu}, {"Reset", SearchAction::kReset}}};
  FilterChipsArea chips_{state_};
  ResultTabsArea tabs_{state_};
  GroupByBarArea group_bar_{state_};
  ResultsListArea results_{state_};
  SpecTitleArea card_title_{state_};
  ModelCardArea card_{state_};
  LensListArea lenses_{state_};
  CompareBarArea compare_bar_{state_};
  CompareTableArea compare_table_{state_};
  DividerArea divider_{state_};
  ButtonBarArea bottom_bar_{
      state_,
      {{"Close", SearchAction::kClose},
       {.label = "Add to Scene", .action = SearchAction::kAddToScene, .primary = true}}};
};

}  // namespace kavel

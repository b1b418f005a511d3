/*
 * Carries values between the search state and the window's gadgets. A command from a gadget
 * becomes a query or an action, RunSearch updates the state, ShowSearch copies the outcome into
 * the count, the filter controls and the list, and RedrawAreas repaints at the end. Brand and
 * lumens have no separate path: their controls rewrite the query text, which is then searched like
 * typed text. While loaded_ is false, only the bottom bar's commands are handled here.
 */
#include "plugin/search/search_dialog.h"

#include <initializer_list>
#include <memory>
#include <utility>

#include "plugin/base/catalogue_access.h"
#include "plugin/base/preferences.h"

namespace kavel {
namespace {

constexpr double kLumensStep = 500;

constexpr SearchGadget kInputs[] = {SEARCH_QUERY,      SEARCH_BRAND,
                                    SEARCH_LUMENS_MIN, SEARCH_LUMENS_MIN_SLIDER,
                                    SEARCH_LUMENS_MAX, SEARCH_LUMENS_MAX_SLIDER};

}  // namespace

// Can run twice in one window, since CoreMessage calls it again when the first catalogue arrives,
// so each step has to replace what an earlier run left. OpenCatalogue comes before FillBrandPopup
// and ShowSearch because both read the state that belongs to the catalogue.
bool SearchDialog::InitValues() {
  shows_lens_loss_ = PrefsLensLoss();
  const std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
  loaded_ = database != nullptr;
  OpenCatalogue(state_, database, QueryText());

  header_.SetVersion(loaded_ ? InstalledDatabaseVersion(GetProjectorDatabasePath()) : "");
  // The empty text also clears the message of an earlier run without a catalogue.
  bottom_bar_.SetStatus(
      loaded_ ? "" : "Projector database not found or unreadable. Check the plugin installation.");
  query_buttons_.EnableButton(SearchAction::kFieldsMenu, loaded_);
  query_buttons_.EnableButton(SearchAction::kReset, loaded_);
  for (const SearchGadget input : kInputs) Enable(input, loaded_);

  FillBrandPopup();
  ShowSearch();
  ShowTab(SearchTab::kResults);
  RedrawAreas();
  return true;
}

bool SearchDialog::CoreMessage(std::int32_t id, const host::BaseContainer& message) {
  // The first catalogue may arrive while the window is open.
  if (id == host::EVMSG_CHANGE && !loaded_ && GetProjectorDatabase() != nullptr) InitValues();
  // If InitValues has just run above, the flag already matches and this is skipped. Otherwise the
  // two bools differ, so flipping the flag makes it equal to the preference.
  if (id == host::EVMSG_CHANGE && PrefsLensLoss() != shows_lens_loss_) {
    shows_lens_loss_ = !shows_lens_loss_;
    lenses_.Redraw();
    LayoutChanged(SEARCH_RESULTS_PAGE);
  }
  return GeDialog::CoreMessage(id, message);
}

bool SearchDialog::Command(std::int32_t id, const host::BaseContainer& message) {
  if (!loaded_ && id != SEARCH_BOTTOM_BAR) return GeDialog::Command(id, message);
  if (id == SEARCH_QUERY) {
    RunSearch(state_, QueryText());
    ShowSearch();
  } else if (id >= SEARCH_HEADER && id <= SEARCH_QUERY_BUTTONS) {
    // An area's actions arrive here only if its id lies between SEARCH_HEADER and
    // SEARCH_QUERY_BUTTONS, so a new area needs an id inside that range.
    HandleSearchAction(id, ReadAreaAction(message, kSearchActionKeys));
  } else if (!ApplyBrandAndLumensFilters(id)) {
    return GeDialog::Command(id, message);
  }
  RedrawAreas();
  return true;
}

// Writes the query into its field as well as running it, because QueryText reads the field and the
// next filter change builds on that text.
void SearchDialog::SearchFor(const std::string& query) {
  SetString(SEARCH_QUERY, query);
  RunSearch(state_, query);
  ShowSearch();
}

// Changes one value in a copy of the controls and turns the copy into a new query. With a range of
// 0 to 8000, moving the minimum slider to 3000 passes 3000 and 8000 to QueryWithLumens.
bool SearchDialog::ApplyBrandAndLumensFilters(std::int32_t id) {
  FilterControls controls = state_.filter_controls;
  const std::int32_t value = GetInt32(id).value_or(0);
  if (id == SEARCH_BRAND) {
    controls.brand_entry = value;
    SearchFor(QueryWithBrand(QueryText(), controls, state_.choices));
    return true;
  }
  if (id == SEARCH_LUMENS_MIN || id == SEARCH_LUMENS_MIN_SLIDER) {
    controls.lumens_min = value;
  } else if (id == SEARCH_LUMENS_MAX || id == SEARCH_LUMENS_MAX_SLIDER) {
    controls.lumens_max = value;
  } else {
    return false;
  }
  // Showing the new query also moves the field or slider that belongs to this one.
  SearchFor(QueryWithLumens(QueryText(), controls, state_.choices));
  return true;
}

// Entry 0 means no brand filter, so brands[0] gets entry 1, brands[1] entry 2 and so on.
// FilterControls::brand_entry uses the same numbers.
void SearchDialog::FillBrandPopup() {
  FreeChildren(SEARCH_BRAND);
  std::int32_t entry = 0;
  AddChild(SEARCH_BRAND, entry, "All brands");
  for (const std::string& brand : state_.choices.brands) AddChild(SEARCH_BRAND, ++entry, brand);
}

void SearchDialog::SetLumensControls(std::int32_t minimum, std::int32_t maximum) {
  const host::NumberRange range = {0, static_cast<double>(state_.choices.lumens_cap), kLumensStep};
  SetInt32(SEARCH_LUMENS_MIN, minimum, range);
  SetInt32(SEARCH_LUMENS_MIN_SLIDER, minimum, range);
  SetInt32(SEARCH_LUMENS_MAX, maximum, range);
  SetInt32(SEARCH_LUMENS_MAX_SLIDER, maximum, range);
}

// The count text is built before loaded_ is tested, so state_.index must be set even when there is
// no catalogue.
void SearchDialog::ShowSearch() {
  const std::string count = std::to_string(state_.results.size()) + " of " +
                            std::to_string(state_.index->Models().size());
  SetString(SEARCH_COUNT, loaded_ ? count : "");
  const FilterControls& controls = state_.filter_controls;
  SetInt32(SEARCH_BRAND, controls.brand_entry);
  SetLumensControls(controls.lumens_min, controls.lumens_max);
  ShowRows(Scroll::kReset);
}

void SearchDialog::ShowRows(Scroll scroll) {
  results_.RowsChanged();
  if (scroll == Scroll::kReset) results_.ScrollTo({});
}

// Hiding a page alone does not rearrange the window, so the group around both pages is laid out
// again.
void SearchDialog::ShowTab(SearchTab tab) {
  state_.tab = tab;
  HideElement(SEARCH_RESULTS_PAGE, tab != SearchTab::kResults);
  HideElement(SEARCH_COMPARE_PAGE, tab != SearchTab::kCompare);
  LayoutChanged(SEARCH_TAB_PAGES);
}

void SearchDialog::RedrawAreas() {
  const std::int32_t current = state_.current.projector;
  // Stores the current model and compares it with the one before. Going from model 12 to 15
  // scrolls both areas back to the top; a command that leaves 12 chosen keeps their positions.
  if (std::exchange(card_projector_, current) != current) {
    card_.ScrollTo({});
    lenses_.ScrollTo({});
  }
  bottom_bar_.EnableButton(SearchAction::kAddToScene, current > 0);
  for (SearchArea* area : std::initializer_list<SearchArea*>{
           &header_, &query_buttons_, &chips_, &tabs_, &group_bar_, &results_, &card_, &lenses_,
           &compare_bar_, &compare_table_, &bottom_bar_}) {
    area->Redraw();
  }
}

}  // namespace kavel

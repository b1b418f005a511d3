// The gadgets of the search window and where they stand.
#include "plugin/search/search_dialog.h"

namespace kavel {
namespace {

using host::BFH_LEFT;
using host::BFH_SCALEFIT;
using host::BFV_SCALEFIT;

constexpr std::int32_t kScaleBoth = BFH_SCALEFIT | BFV_SCALEFIT;
constexpr int kSideMargin = 14;
// Shared by the first column of the brand, search and chips rows, so that what follows the
// captions starts at the same x.
constexpr int kCaptionWidth = 70;

// A group whose areas touch, so that they can draw one frame together.
host::GroupOptions Seamless(int columns = 1) {
  return {.columns = columns, .spacing = {0, 0}};
}

// A row above the tabs, `top` pixels below the one before.
host::GroupOptions ControlRow(int columns, int top) {
  // The bottom border is 0, so the distance between two rows is set by the lower row's `top`
  // alone.
  return {.columns = columns, .border = {kSideMargin, top, kSideMargin, 0}, .spacing = {10, 0}};
}

}  // namespace

// Gadgets appear from top to bottom in the order of these calls, and each GroupBegin needs its own
// GroupEnd. The header and the divider stand outside the groups with side margins, so they span
// the full width, while the rest is set in by kSideMargin.
bool SearchDialog::CreateLayout() {
  SetTitle("Projector Search  [v7 - search and compare]");
  AddUserArea(SEARCH_HEADER, BFH_SCALEFIT, header_);
  AddFilterRow();
  AddQueryRows();

  GroupBegin(0, kScaleBoth, {.border = {kSideMargin, 9, kSideMargin, 0}, .spacing = {0, 0}});
  AddUserArea(SEARCH_TABS, BFH_SCALEFIT, tabs_);
  // Both pages are built once inside this group. It has an id because ShowTab hides one page and
  // then lays out the group again.
  GroupBegin(SEARCH_TAB_PAGES, kScaleBoth, Seamless());
  AddResultsPage();
  AddComparePage();
  GroupEnd();
  GroupEnd();

  GroupBegin(0, BFH_SCALEFIT, {.border = {.top = 10}});
  AddUserArea(SEARCH_DIVIDER, BFH_SCALEFIT, divider_);
  GroupEnd();

  GroupBegin(0, BFH_SCALEFIT, {.border = {kSideMargin, 8, kSideMargin, 10}});
  AddUserArea(SEARCH_BOTTOM_BAR, BFH_SCALEFIT, bottom_bar_);
  return GroupEnd();
}

void SearchDialog::AddFilterRow() {
  constexpr int kNumberWidth = 65;
  constexpr int kSliderWidth = 180;
  // The nine columns match the nine gadgets below: three captions, the menu, two fields, two
  // sliders and the count. Adding a gadget means raising the number, or the last one moves to a
  // second line.
  GroupBegin(0, BFH_SCALEFIT, ControlRow(9, 8));
  AddStaticText(0, BFH_LEFT, "BRAND", kCaptionWidth);
  AddComboBox(SEARCH_BRAND, BFH_LEFT, 240, /*type_ahead=*/true);
  AddStaticText(0, BFH_LEFT, "LUMENS MIN");
  AddEditNumber(SEARCH_LUMENS_MIN, BFH_LEFT, kNumberWidth);
  // Only the two sliders scale in this row, so they share the spare width.
  AddSlider(SEARCH_LUMENS_MIN_SLIDER, BFH_SCALEFIT, kSliderWidth);
  AddStaticText(0, BFH_LEFT, "MAX");
  AddEditNumber(SEARCH_LUMENS_MAX, BFH_LEFT, kNumberWidth);
  AddSlider(SEARCH_LUMENS_MAX_SLIDER, BFH_SCALEFIT, kSliderWidth);
  AddStaticText(SEARCH_COUNT, host::BFH_RIGHT, "", 160);
  GroupEnd();
}

void SearchDialog::AddQueryRows() {
  GroupBegin(0, BFH_SCALEFIT, ControlRow(3, 7));
  AddStaticText(0, BFH_LEFT, "SEARCH", kCaptionWidth);
  AddEditText(SEARCH_QUERY, BFH_SCALEFIT);
  AddUserArea(SEARCH_QUERY_BUTTONS, BFH_LEFT, query_buttons_);
  GroupEnd();

  GroupBegin(0, BFH_SCALEFIT, ControlRow(2, 7));
  AddStaticText(0, BFH_LEFT, "", kCaptionWidth);  // aligns the chips with the query
  AddUserArea(SEARCH_CHIPS, BFH_SCALEFIT, chips_);
  GroupEnd();
}

void SearchDialog::AddResultsPage() {
  GroupBegin(SEARCH_RESULTS_PAGE, kScaleBoth, Seamless());
  AddUserArea(SEARCH_GROUP_BAR, BFH_SCALEFIT, group_bar_);
  // Two columns: the list on the left, and one group on the right that stacks the title above the
  // card and the lenses.
  GroupBegin(0, kScaleBoth, Seamless(2));
  AddUserArea(SEARCH_RESULTS, kScaleBoth, results_);

  // The list takes all spare width; this side has only what the card and the lenses ask for.
  GroupBegin(0, BFV_SCALEFIT, Seamless());
  AddUserArea(SEARCH_CARD_TITLE, BFH_SCALEFIT, card_title_);
  GroupBegin(0, kScaleBoth, Seamless(2));
  AddUserArea(SEARCH_CARD, BFV_SCALEFIT, card_);
  // The card keeps its own width; the lens list scales and fills whatever is left beneath the
  // title.
  AddUserArea(SEARCH_LENSES, kScaleBoth, lenses_);
  GroupEnd();
  GroupEnd();

  GroupEnd();
  GroupEnd();
}

void SearchDialog::AddComparePage() {
  // Built like the results page, with a bar above an area that takes the remaining height, so
  // switching tabs exchanges like for like.
  GroupBegin(SEARCH_COMPARE_PAGE, kScaleBoth, Seamless());
  AddUserArea(SEARCH_COMPARE_BAR, BFH_SCALEFIT, compare_bar_);
  AddUserArea(SEARCH_COMPARE_TABLE, kScaleBoth, compare_table_);
  GroupEnd();
}

}  // namespace kavel

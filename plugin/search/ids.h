// The ids of the two commands, of their gadgets, and of the actions that the search's areas report.
#pragma once

#include <cstdint>

namespace kavel {

// Also the ids of their windows.
inline constexpr std::int32_t kCatalogCommand = 1068745;
inline constexpr std::int32_t kSearchCommand = 1069548;

enum CatalogGadget : std::int32_t {
  CATALOG_WORDS = 1000,
  CATALOG_LIST = 1001,
  CATALOG_STATUS = 1002,
};

enum SearchGadget : std::int32_t {
  SEARCH_QUERY = 1000,
  SEARCH_BRAND = 1003,
  SEARCH_LUMENS_MIN = 1004,
  SEARCH_LUMENS_MAX = 1005,
  SEARCH_COUNT = 1006,
  SEARCH_LUMENS_MIN_SLIDER = 1007,
  SEARCH_LUMENS_MAX_SLIDER = 1008,
  // The drawn areas, up to SEARCH_QUERY_BUTTONS. Their commands carry a SearchAction.
  SEARCH_HEADER = 1010,
  SEARCH_CHIPS = 1011,
  SEARCH_TABS = 1012,
  SEARCH_GROUP_BAR = 1013,
  SEARCH_RESULTS = 1015,
  SEARCH_CARD_TITLE = 1016,
  SEARCH_CARD = 1017,
  SEARCH_LENSES = 1018,
  SEARCH_COMPARE_BAR = 1019,
  SEARCH_COMPARE_TABLE = 1020,
  SEARCH_BOTTOM_BAR = 1021,
  SEARCH_DIVIDER = 1022,
  SEARCH_QUERY_BUTTONS = 1023,
  // Groups.
  SEARCH_TAB_PAGES = 1030,
  SEARCH_RESULTS_PAGE = 1031,
  SEARCH_COMPARE_PAGE = 1032,
};

// The comments name the action's values.
enum class SearchAction : std::int32_t {
  kRemoveTerm = 1,   // term index
  kSwitchTab = 2,    // SearchTab
  kSelectModel = 3,  // projector id; a double click adds it
  kTogglePin = 4,    // projector id
  kUnpin = 5,        // projector id
  kSelectLens = 6,   // lens id; a double click adds the model with it
  kSort = 7,         // ResultColumn
  kRemoveLevel = 8,  // level index
  kAddLevel = 9,
  kToggleGroup = 10,  // index of the group's key
  kToggleDifferences = 11,
  kListBackground = 12,  // only for the column menu
  kSetColumnWidth = 13,  // index of the visible column, width
  kApplySplit = 14,      // CardEdge, the card's new width
  kPreviewSplit = 15,    // the same
  kClose = 16,
  kAddToScene = 17,
  kFieldsMenu = 18,
  kReset = 19,
};

enum class CardEdge : std::int32_t { kLeft = 0, kRight = 1 };

}  // namespace kavel

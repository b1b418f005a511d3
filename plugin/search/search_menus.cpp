/*
 * Builds each popup menu from a table, waits for the choice and turns the returned id back into a
 * table row. Ids are a first id plus a table position, and ChosenRow reverses that sum, treating
 * an id outside the table as no choice. The fields menu only reports the field, while the level
 * and column menus apply the choice to the TreeControls and tell the caller whether there was one.
 */
#include "plugin/search/search_menus.h"

#include <string>

#include "host/dialogs/popup_menu.h"
#include "host/system/prompts.h"

namespace kavel {
namespace {

// An entry's id is its menu's first id plus its position in the table of fields or columns.
constexpr std::int32_t kFirstFieldEntry = 900100;
constexpr std::int32_t kFirstLevelEntry = 900200;
constexpr std::int32_t kFirstColumnEntry = 900600;
// Leaves positions 0 to 26 for optional columns, since 900627 - 900600 = 27.
constexpr std::int32_t kAddAllEntry = 900627;
constexpr std::int32_t kRemoveAllEntry = 900628;
// The optional columns are those before the bands.
static_assert(kFirstColumnEntry + static_cast<std::int32_t>(ResultColumn::kBrightnessBand) <=
              kAddAllEntry);

struct FieldSubmenu {
  std::int32_t id;
  const char* title;
  SearchFieldKind kind;
};

// These ids lie below kFirstFieldEntry, so ChosenRow can't mistake a submenu for a field.
constexpr FieldSubmenu kFieldSubmenus[] = {
    {900001, "Projector - Text", SearchFieldKind::kText},
    {900002, "Projector - Numbers", SearchFieldKind::kNumber},
    {900003, "Projector - Options", SearchFieldKind::kYesNo},
    {900004, "Lenses", SearchFieldKind::kLens},
};

// The entry's id holds the field's position in the whole table, not in this submenu, because
// ShowFieldsMenu looks it up in the whole table.
void AddFieldSubmenu(host::Menu& menu, const FieldSubmenu& submenu) {
  menu.push_back({submenu.id, submenu.title});
  for (const SearchField& field : SearchFields()) {
    if (field.kind != submenu.kind) continue;
    menu.back().children.push_back(
        {kFirstFieldEntry + static_cast<std::int32_t>(IndexOfField(field)),
         std::string(field.key).append(":   ").append(field.label)});
  }
}

// The row of `table` that the entry `id` stands for, or null.
template <class Row>
const Row* ChosenRow(std::span<const Row> table, std::int32_t first_entry, std::int32_t id) {
  // With first entry 900100 and 40 rows, 900105 gives row 5 and 900140 gives null. The pointer
  // leads into the table itself, so the table must outlive its use.
  const bool inside = id >= first_entry && id - first_entry < std::ssize(table);
  return inside ? &table[id - first_entry] : nullptr;
}

}  // namespace

const SearchField* ShowFieldsMenu() {
  host::Menu menu;
  for (const FieldSubmenu& submenu : kFieldSubmenus) AddFieldSubmenu(menu, submenu);
  return ChosenRow(SearchFields(), kFirstFieldEntry, host::ShowPopupMenu(menu));
}

bool ShowGroupLevelMenu(TreeControls& controls) {
  // Tested before the menu is built. The caller gets the same false for a full tree as for a
  // dismissed menu.
  if (controls.group_levels.size() >= kMaxGroupLevels) {
    host::MessageDialog("Three levels is as deep as the tree goes. Drop one to add another.");
    return false;
  }
  host::Menu menu;
  for (const ResultColumn id : controls.LevelChoices()) {
    // The column's enum value serves as its table position here, so SearchColumns() must stay in
    // the order of ResultColumn. Columns left out by LevelChoices only leave gaps in the ids.
    menu.push_back({kFirstLevelEntry + static_cast<std::int32_t>(id), SearchColumnById(id).label});
  }
  const SearchColumn* chosen =
      ChosenRow(SearchColumns(), kFirstLevelEntry, host::ShowPopupMenu(menu));
  if (chosen != nullptr) controls.AddLevel(chosen->id);
  return chosen != nullptr;
}

ColumnChange ShowColumnMenu(TreeControls& controls) {
  host::Menu menu = {{kAddAllEntry, "Add all"}, {kRemoveAllEntry, "Remove all"}};
  for (const SearchColumn& column : SearchColumns()) {
    if (!column.IsOptional()) continue;
    std::string text = controls.IsVisible(column.id) ? "\u2022 " : "";
    menu.push_back(
        {kFirstColumnEntry + static_cast<std::int32_t>(column.id), text.append(column.label)});
  }
  const std::int32_t id = host::ShowPopupMenu(menu);
  // Must come before ChosenRow: the table goes on with the bands after the optional columns, so a
  // row's position could reach 27 or 28 and match these ids.
  if (id == kAddAllEntry || id == kRemoveAllEntry) {
    controls.ShowAllColumns(id == kAddAllEntry);
    return ColumnChange::kAll;
  }
  const SearchColumn* chosen = ChosenRow(SearchColumns(), kFirstColumnEntry, id);
  if (chosen == nullptr) return ColumnChange::kNone;
  controls.ToggleColumn(chosen->id);
  return ColumnChange::kOne;
}

}  // namespace kavel

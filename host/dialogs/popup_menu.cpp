/*
 * Stands in for the user of popup menus. AnswerMenu and DismissMenu queue answers, and each menu
 * that opens is logged, takes the answer at the front and searches its items with it. Nothing
 * waits for an answer, so it has to be queued before the menu opens.
 */
#include "host/dialogs/popup_menu.h"

#include <deque>
#include <functional>

#include "host/dialogs/menu_answers.h"
#include "host/system/answers.h"

namespace host {
namespace {

// Recognises the wanted item; `path` has its submenus' texts in front of its own. Null dismisses.
using Answer = std::function<bool(const MenuItem& item, const std::string& path)>;

struct Menus {
  std::deque<Answer> answers;
  std::vector<Menu> shown;
};

Menus& TheMenus() {
  static Menus menus;
  return menus;
}

// Walks the items in menu order, each submenu right after its own entry, and returns the first
// match. An item with children is never a match itself.
const MenuItem* FindItem(const Menu& menu, const std::string& above, const Answer& is_wanted) {
  for (const MenuItem& item : menu) {
    const std::string path = above + item.text.Utf8();
    // Keeps an answer of 0 from picking a separator; an item with id 0 and a text can still be
    // chosen.
    const bool is_separator = item.id == 0 && item.text.IsEmpty();
    if (item.children.empty() && !is_separator && is_wanted(item, path)) return &item;
    if (const MenuItem* below = FindItem(item.children, path + "/", is_wanted)) return below;
  }
  return nullptr;
}

}  // namespace

std::optional<std::int32_t> ChooseFromMenu(const Menu& menu) {
  Menus& menus = TheMenus();
  menus.shown.push_back(menu);
  if (!menus.answers.empty()) {
    const Answer answer = std::move(menus.answers.front());
    // The answer is used up even if no item matches it.
    menus.answers.pop_front();
    // An empty function comes from DismissMenu and, unlike a failed search, is not reported.
    if (answer == nullptr) return {};
    if (const MenuItem* item = FindItem(menu, "", answer)) return item->id;
  }
  ReportUnanswered(menu.empty() ? "Menu" : "Menu: " + menu.front().text + ", ...");
  return {};
}

std::int32_t ShowPopupMenu(const Menu& menu) {
  return ChooseFromMenu(menu).value_or(0);
}

void AnswerMenu(std::int32_t id) {
  TheMenus().answers.emplace_back(
      [id](const MenuItem& item, const std::string&) { return item.id == id; });
}

void AnswerMenu(const std::string& text) {
  TheMenus().answers.emplace_back([text](const MenuItem& item, const std::string& path) {
    // A bare text matches at any depth, so the path is needed where an earlier item has the same
    // text.
    return path == text || item.text.Utf8() == text;
  });
}

void DismissMenu() {
  TheMenus().answers.emplace_back();
}

const std::vector<Menu>& ShownMenus() {
  return TheMenus().shown;
}

void ResetMenus() {
  TheMenus() = {};
}

}  // namespace host

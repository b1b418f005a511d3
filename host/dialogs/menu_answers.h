// The user's side of popup menus in a headless run: choices made in advance, and a log. Main
// thread.
#pragma once

#include <string>

#include "host/dialogs/popup_menu.h"

namespace host {

// Each call queues the answer to one menu. A menu that finds no answer, or has no such item, is
// dismissed and counts as an unanswered prompt.
void AnswerMenu(std::int32_t id);
// Submenus are searched too; "Group/Stage" names the item "Stage" of the submenu "Group".
void AnswerMenu(const std::string& text);
void DismissMenu();

// In the order of their opening, since the session started.
const std::vector<Menu>& ShownMenus();

// Drops the answers and the log.
void ResetMenus();

}  // namespace host

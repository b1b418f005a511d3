// What the editor's buttons, checkboxes and menus do to the report. A command whose section or
// block is gone does nothing. Main thread.
#pragma once

#include <string>

#include "plugin/report/editor/editor.h"

namespace kavel {

// The id of a popup menu's first entry; the others count on from it.
inline constexpr std::int32_t kFirstMenuEntry = 900000;

void RunEditorCommand(ReportEditor& editor, const EditorCommand& command);
// Blocks until the user has chosen. Picking the current entry changes nothing.
void ShowEditorPopupMenu(ReportEditor& editor, const EditorCommand& command);

inline std::string FramesPerRowText(int count) {
  return std::to_string(count) + " per row";
}

}  // namespace kavel

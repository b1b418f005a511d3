// The real editor on an offscreen canvas, driven through the entry points that the dialog uses.
// Main thread.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "plugin/report/workspace.h"

namespace kavel {

// Only records what the editor asks for.
struct TestEditorListener final : ReportEditorListener {
  void Changed(std::int32_t stale_block) override { changes.push_back(stale_block); }
  void RunAction(DialogAction action, std::int32_t) override { last_action = action; }
  bool Confirm(const char*) override { return true; }
  void FocusEditor() override {}
  std::int32_t ShowPopupMenu(const host::Menu& menu) override {
    last_menu = menu;
    return popup_reply;
  }

  std::vector<std::int32_t> changes;
  std::optional<DialogAction> last_action;
  host::Menu last_menu;
  std::int32_t popup_reply = 0;
};

struct TestEditor {
  static constexpr int kWidth = 1332;
  static constexpr int kHeight = 1212;

  TestEditor(const ReportFonts& fonts, Report report, ReportScene scene);

  // Paints the last layout.
  void Paint();
  // Lays the report out, then paints.
  void RepaintTestEditor();
  // Scrolls the Edit view down step by step if the region is not in sight.
  std::optional<Point2> FindTestRegion(std::string_view name, int index = 0);
  // Returns whether the region was found.
  bool Click(std::string_view name, int index = 0);
  bool Key(std::int32_t key, std::int32_t qualifiers = 0);
  // One key for each byte.
  void Type(std::string_view text);

  TestEditorListener listener;
  ReportWorkspace workspace;
  ReportCanvas canvas;
};

}  // namespace kavel

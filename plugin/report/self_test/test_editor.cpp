/*
 * Drives the report editor for the self-test without a window. The constructor moves a report and
 * a scene into a workspace and lays them out; clicks and keys then go to the editor's own
 * handlers, and regions are looked up by name in what was last painted. A lookup or a click
 * repaints by itself, but Key and Type do not.
 */
#include "plugin/report/self_test/test_editor.h"

#include <utility>

namespace kavel {

TestEditor::TestEditor(const ReportFonts& fonts, Report report, ReportScene scene)
    : workspace(fonts, &listener), canvas(fonts) {
  workspace.report = std::move(report);
  workspace.scene = std::move(scene);
  workspace.LayOut();
}

void TestEditor::Paint() {
  if (!canvas.Begin(kWidth, kHeight)) return;
  DrawReportEditor(workspace.editor, canvas, kWidth, kHeight, 1);
  canvas.End();
}

void TestEditor::RepaintTestEditor() {
  workspace.LayOut();
  Paint();
}

std::optional<Point2> TestEditor::FindTestRegion(std::string_view name, int index) {
  constexpr int kScrollStep = 400;
  constexpr int kLastOffset = 3600;
  ReportEditor& editor = workspace.editor;
  RepaintTestEditor();
  std::optional<Point2> point = FindRegionPointByName(editor, name, index);
  // The first look keeps the current scroll. Only if that misses does the search start at the top,
  // with offsets 0, 400 and so on to 3600. The view stays where the search ended.
  for (int offset = 0; !point && offset <= kLastOffset; offset += kScrollStep) {
    editor.edit_scroll.offset = offset;
    editor.pages_scroll.offset = 0;
    Paint();
    point = FindRegionPointByName(editor, name, index);
  }
  return point;
}

bool TestEditor::Click(std::string_view name, int index) {
  const std::optional<Point2> point = FindTestRegion(name, index);
  if (!point) return false;
  HandleReportEditorClick(workspace.editor, false, *point);
  EndEditorDrag(workspace.editor);
  RepaintTestEditor();
  return true;
}

bool TestEditor::Key(std::int32_t key, std::int32_t qualifiers) {
  return HandleReportEditorKey(workspace.editor, key, qualifiers, {});
}

void TestEditor::Type(std::string_view text) {
  for (const char& character : text) {
    HandleReportEditorKey(workspace.editor, character, 0, {&character, 1});
  }
}

}  // namespace kavel

// The surface on which the user composes a report: a record of its state, and functions that paint
// it and feed it input. Every paint records the clickable regions anew, and input is tested against
// those of the last paint. Edits change the report in place. Main thread.
//
// The functions here take and return pixels. The record and the rest of this folder use layout
// units, of which the sheet is 560 wide; `scale` is the number of pixels per unit.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "engine/report/page_layout.h"
#include "host/dialogs/popup_menu.h"
#include "plugin/report/canvas.h"
#include "plugin/report/editor/palette.h"
#include "plugin/report/editor/regions.h"
#include "plugin/report/render_store.h"

namespace kavel {

enum class DialogAction { kDemo = 0, kReload = 1, kRenderAll = 2, kExport = 3, kRenderBlock = 4 };

inline constexpr std::int32_t kGeneralChange = -1;

class ReportEditorListener {
 public:
  virtual ~ReportEditorListener() = default;

  // `stale_block` is the block whose pictures no longer fit it, or kGeneralChange.
  virtual void Changed(std::int32_t stale_block) = 0;
  // `block` counts only for kRenderBlock.
  virtual void RunAction(DialogAction action, std::int32_t block) = 0;
  // Returns whether the user agrees.
  virtual bool Confirm(const char* question) = 0;
  // A text edit has begun.
  virtual void FocusEditor() = 0;
  // Returns the chosen id, or 0 when the menu was dismissed.
  virtual std::int32_t ShowPopupMenu(const host::Menu& menu) = 0;
};

enum class EditorMode { kEdit = 0, kPages = 1 };

inline constexpr double kTopBarHeight = 44;

struct ViewScroll {
  double offset = 0;
  double content_height = 0;  // as of the last paint
};

// The field being edited. Its text exists only in the report.
struct TextEdit {
  EditorFieldRef target;
  std::string backup;  // the text when editing began
  int caret = 0;       // byte offsets; the selection lies between the two
  int anchor = 0;
  // Whether the caret stands at the end of a line, where the next one starts at the same offset.
  bool at_line_end = false;
  ReportBox box;        // of the field, as last drawn
  ReportBox caret_box;  // as last drawn
  double scroll_x = 0;  // of a one-line field
  bool caret_visible = true;
  bool follows_caret = false;  // until the user scrolls or clicks
};

struct SelectionDrag {};
struct ScrollbarDrag {
  EditorMode view = EditorMode::kEdit;
  double grab = 0;  // the pointer's distance from the top of the thumb
};

struct PageCache {
  std::vector<std::unique_ptr<host::BaseBitmap>> images;  // null where not painted yet
  std::unique_ptr<ReportCanvas> canvas;
  bool stale = false;  // the editor's canvas may hold layers of freed images
};

struct ReportEditor {
  // None of these is owned, and each may be null.
  Report* report = nullptr;
  const ReportScene* scene = nullptr;
  const ReportRender* render_store = nullptr;
  ReportEditorListener* listener = nullptr;
  const std::vector<ReportPage>* pages = nullptr;
  const EditorLayout* layout = nullptr;

  EditorPalette palette;
  EditorMode mode = EditorMode::kEdit;
  std::int32_t selected_block = 0;
  ViewScroll edit_scroll;
  ViewScroll pages_scroll;
  std::optional<TextEdit> text_edit;
  std::optional<Point2> pointer;
  std::optional<EditorCommand> hovered;
  std::variant<std::monostate, SelectionDrag, ScrollbarDrag> drag;
  PageCache page_cache;

  // As of the last paint.
  const ReportFonts* fonts = nullptr;
  double scale = 1;
  double view_height = 0;
  std::vector<EditorHitRegion> regions;

  ViewScroll& ScrollOf(EditorMode view) {
    return view == EditorMode::kPages ? pages_scroll : edit_scroll;
  }
  void NotifyChanged(std::int32_t stale_block = kGeneralChange) const {
    if (listener != nullptr) listener->Changed(stale_block);
  }
};

// Ends a text edit; the view, the selection and the scroll offsets stay.
void AttachReportEditor(ReportEditor& editor, Report* report, const ReportScene* scene,
                        const ReportRender* render_store, ReportEditorListener* listener);
// Call this after the pages or their pictures have changed.
void DropPageImages(ReportEditor& editor);

// Paints between the canvas's Begin and End.
void DrawReportEditor(ReportEditor& editor, ReportCanvas& canvas, double width, double height,
                      double scale);

// These return whether the editor has to be painted again.
// `pixel` is nullopt outside the editor.
bool UpdateEditorHover(ReportEditor& editor, std::optional<Point2> pixel);
// Positive notches scroll towards the top.
bool ScrollReportEditor(ReportEditor& editor, double notches);
// A selection goes on growing as long as this is called with a point beyond the view.
bool DragReportEditor(ReportEditor& editor, Point2 pixel);
bool HandleReportEditorKey(ReportEditor& editor, std::int32_t key, std::int32_t qualifiers,
                           std::string_view typed);
bool ToggleCaretBlink(ReportEditor& editor);

// Returns whether a drag begins. It goes on through DragReportEditor until EndEditorDrag.
// `extend` moves only the caret's end of the selection.
bool HandleReportEditorClick(ReportEditor& editor, bool double_click, Point2 pixel,
                             bool extend = false);
void EndEditorDrag(ReportEditor& editor);

// Keeps the text.
void EndTextEdit(ReportEditor& editor);

// See FindRegionPoint.
std::optional<Point2> FindRegionPointByName(const ReportEditor& editor, std::string_view name,
                                            int index);

}  // namespace kavel

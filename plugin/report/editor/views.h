// The large parts of the editor. Each needs a report and a scene. Main thread.
#pragma once

#include "plugin/report/editor/paint.h"

namespace kavel {

// The least distance between the sheet or a page and the edges of the view.
inline constexpr double kViewBorder = 24;
inline constexpr double kInspectorWidth = 200;

// The whole report as one sheet, with the tools that change it.
void DrawEditView(EditorPaint& paint, const ReportBox& view);
// The options of a block. Returns the height.
double DrawBlockInspector(EditorPaint& paint, const ReportSection& section,
                          const ReportBlock& block, Point2 at);
// The pages as they will be exported.
void DrawPagesView(EditorPaint& paint, const ReportBox& view);
void DrawEditorTopBar(EditorPaint& paint, double width);

// Names the document and the catalogue's version.
std::string DocumentLine(const ReportScene& scene);

// The inspector's render button, and the note under it.
struct RenderStatus {
  const char* button = "";
  bool can_render = false;
  std::string note;
};
// `store` may be null.
RenderStatus RenderStatusOf(const ReportBlock& block, const ReportScene& scene,
                            const ReportRender* store);

}  // namespace kavel

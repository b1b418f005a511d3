/*
 * Collects what scene hooks, objects and the active tool draw into a view, and can paint it into a
 * bitmap. Every redraw goes through the Redraw class, which empties the view's record and attaches
 * an optional painter while the plug-ins run. PaintView fills the canvas with the scene or a
 * render first, so that the drawings meet its depths.
 */
#include "host/viewport/redraw.h"

#include "host/plugins/guard.h"
#include "host/plugins/scene_hook_data.h"
#include "host/plugins/tools.h"
#include "host/scene/document.h"
#include "host/viewport/call_painter.h"
#include "host/viewport/scene_painter.h"

namespace host {
namespace {

constexpr int kLargestPicture = 4096;

void DrawHooks(BaseDraw& view) {
  BaseDocument& document = view.GetDocument();
  for (BaseSceneHook* hook = document.GetFirstSceneHook(); hook; hook = hook->GetNext()) {
    SceneHookData* plugin = SceneHookDataOf(*hook);
    if (plugin == nullptr) continue;
    CallModule("SceneHookData::Draw",
               [&] { return plugin->Draw(*hook, document, view, {&document}, kDrawNormalPass); });
  }
}

void DrawTool(BaseDraw& view) {
  BaseDocument& document = view.GetDocument();
  Tool* tool = FindTool(document.GetActiveTool());
  if (tool == nullptr) return;
  CallModule("DescriptionToolData::Draw",
             [&] { tool->data->Draw(document, tool->settings, view, {&document}, 0); });
}

// Walks the objects once per pass, so that handles are drawn after the last object.
void DrawObjects(BaseDraw& view, DrawPass pass) {
  BaseDocument& document = view.GetDocument();
  for (BaseObject* object = document.GetFirstObject(); object != nullptr;
       object = NextInWalk(object)) {
    ObjectData* plugin = ObjectDataOf(*object);
    if (plugin == nullptr) continue;
    const BaseDrawHelp help = {&document, view.IsHighlighted(*object)};
    CallModule("ObjectData::Draw", [&] { return plugin->Draw(*object, pass, view, help); });
  }
}

void PaintRender(const BaseBitmap& render, ViewCanvas& canvas) {
  // Truncation gives the samples within one pixel the same colour: x = 10.25 and 10.75 both read
  // column 10.
  canvas.FillSamples([&](double x, double y) {
    return ViewCanvas::Seen{canvas.GetNearest(),
                            render.GetPixel(static_cast<int>(x), static_cast<int>(y))};
  });
}

}  // namespace

class Redraw {
 public:
  Redraw(BaseDraw& view, CallPainter* painter) : view_(view) {
    view.calls_.clear();
    view.painter_ = painter;
  }
  // The painter is a local of PaintView, so the view must not keep the pointer after the redraw.
  ~Redraw() { view_.painter_ = nullptr; }
  Redraw(const Redraw&) = delete;
  Redraw& operator=(const Redraw&) = delete;

  void Run() {
    DrawHooks(view_);
    DrawObjects(view_, DrawPass::kObject);
    DrawObjects(view_, DrawPass::kHandles);
    DrawTool(view_);
  }

 private:
  BaseDraw& view_;
};

void RedrawView(BaseDraw& view) {
  Redraw(view, nullptr).Run();
}

void RedrawAllViews(BaseDocument& document) {
  for (std::int32_t i = 0; i < document.GetBaseDrawCount(); ++i) {
    RedrawView(*document.GetBaseDraw(i));
  }
}

std::unique_ptr<BaseBitmap> PaintView(BaseDraw& view, const BaseBitmap* render) {
  const std::optional<ViewFrame> frame = view.GetFrame();
  // The upper limit is on the edges, not the size: a frame from 4000 to 4200 is 200 wide and still
  // refused.
  if (!frame.has_value() || frame->Width() < 1 || frame->Height() < 1 ||
      std::max(frame->right, frame->bottom) > kLargestPicture) {
    return nullptr;
  }
  ViewCanvas canvas(view.GetProjection(), *frame, view.GetNearestDepth());
  if (render != nullptr) {
    PaintRender(*render, canvas);
  } else {
    PaintScene(view, canvas);
  }
  CallPainter painter(canvas, view.GetDocument().IsLinearWorkflow());
  Redraw(view, &painter).Run();
  return canvas.Picture();
}

bool DrawViews(std::int32_t flags) {
  BaseDocument* document = GetActiveDocument();
  if (document == nullptr) return false;
  // The passes run first so that the plug-ins draw the evaluated document.
  document->ExecutePasses();
  // Both bits of 0x402 must be set: 0x502 passes, while 0x400 alone redraws every view.
  if ((flags & kDrawActiveView) != kDrawActiveView) {
    RedrawAllViews(*document);
  } else if (BaseDraw* view = document->GetActiveBaseDraw()) {
    RedrawView(*view);
  }
  return true;
}

}  // namespace host

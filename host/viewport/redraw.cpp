#include "host/viewport/redraw.h"

#include "host/plugins/guard.h"
#include "host/plugins/object_data.h"
#include "host/scene/document.h"
#include "host/viewport/call_painter.h"
#include "host/viewport/scene_painter.h"

namespace host {
namespace {

// The near clipping distance in centimetres; a camera may set a larger one.
constexpr double kNearest = 0.1;
constexpr int kLargestPicture = 4096;

double NearestOf(const BaseObject& camera) {
  if (!camera.Data().GetBool(CAMERA_NEAR_CLIPPING)) return kNearest;
  return std::max(kNearest, camera.Data().GetFloat(CAMERA_NEAR_DISTANCE));
}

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

}  // namespace

class Redraw {
 public:
  Redraw(BaseDraw& view, CallPainter* painter) : view_(view) {
    view.calls_.clear();
    view.painter_ = painter;
  }
  ~Redraw() { view_.painter_ = nullptr; }
  Redraw(const Redraw&) = delete;
  Redraw& operator=(const Redraw&) = delete;

  void Run() {
    DrawObjects(view_, DrawPass::kObject);
    DrawObjects(view_, DrawPass::kHandles);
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

std::unique_ptr<BaseBitmap> PaintView(BaseDraw& view) {
  const std::optional<ViewFrame> frame = view.GetFrame();
  if (!frame.has_value() || frame->Width() < 1 || frame->Height() < 1 ||
      std::max(frame->right, frame->bottom) > kLargestPicture) {
    return nullptr;
  }
  ViewCanvas canvas(view.GetProjection(), *frame, NearestOf(view.GetUsedCamera()));
  PaintScene(view.GetDocument(), canvas);
  CallPainter painter(canvas);
  Redraw(view, &painter).Run();
  return canvas.Picture();
}

bool DrawViews(std::int32_t flags) {
  BaseDocument* document = GetActiveDocument();
  if (document == nullptr) return false;
  document->ExecutePasses();
  if ((flags & kDrawActiveView) != kDrawActiveView) {
    RedrawAllViews(*document);
  } else if (BaseDraw* view = document->GetActiveBaseDraw()) {
    RedrawView(*view);
  }
  return true;
}

}  // namespace host

// The editor's Pages view: cached images of the pages as they will be exported.
#include <algorithm>
#include <cmath>
#include <utility>

#include "plugin/report/editor/views.h"
#include "plugin/report/editor/widgets.h"

namespace kavel {
namespace {

// In layout units like the page itself, so the gap shrinks and grows with the editor's scale.
constexpr double kPageGap = 16;
// Image pixels per canvas pixel along each side, so a cached page holds four times the pixels it
// covers on the canvas.
constexpr double kOversampling = 2;

// Returns null if the image cannot be allocated.
const host::BaseBitmap* PageImage(EditorPaint& paint, std::size_t index) {
  ReportEditor& editor = paint.Editor();
  const double scale = editor.scale * kOversampling;
  const int width = static_cast<int>(std::lround(kPageWidth * scale));
  const int height = static_cast<int>(std::lround(kPageHeight * scale));
  std::unique_ptr<host::BaseBitmap>& image = editor.page_cache.images[index];
  // The size follows from the scale, so a mismatch means that the editor was zoomed since the
  // image was made.
  if (image != nullptr && (image->GetWidth() != width || image->GetHeight() != height)) {
    image.reset();
    paint.Canvas().ClearLayers();
  }
  ReportCanvas& canvas = *editor.page_cache.canvas;
  if (image == nullptr && canvas.Begin(width, height)) {
    // The scale so far is pixels per layout unit. Dividing by the points in a unit gives pixels
    // per point, the measure that the draw list needs.
    canvas.PaintDrawList((*editor.pages)[index].items, ImagesOf(editor.render_store),
                         {.scale = scale / kPointsPerUnit});
    canvas.End();
    canvas.ClearLayers();
    // One canvas serves all pages, so each page keeps a copy that the next Begin cannot overwrite.
    image = canvas.Bitmap()->GetClone();
  }
  return image.get();
}

void DrawPage(EditorPaint& paint, std::size_t index, const ReportBox& box) {
  const ReportEditor& editor = paint.Editor();
  if (const host::BaseBitmap* image = PageImage(paint, index)) {
    paint.Canvas().DrawBitmap(*image, box.Scaled(editor.scale));
  } else {
    // This clip ends with the branch, so the outline below is not cut by it.
    const EditorPaint::Clip clip(paint, box);
    paint.Fill({1, 1, 1}, box);
    paint.Items((*editor.pages)[index].items, {box.x, box.y});
  }
  paint.Outline(paint.Colours().rule, box);
}

}  // namespace

void DrawPagesView(EditorPaint& paint, const ReportBox& view) {
  ReportEditor& editor = paint.Editor();
  if (view.w * editor.scale <= 1) return;
  const EditorPaint::Clip clip(paint, view);
  paint.Fill(paint.Colours().well, view);

  const std::size_t count = editor.pages != nullptr ? editor.pages->size() : 0;
  PageCache& cache = editor.page_cache;
  if (std::exchange(cache.stale, false)) paint.Canvas().ClearLayers();
  if (cache.canvas == nullptr) cache.canvas = std::make_unique<ReportCanvas>(paint.Fonts());
  if (cache.images.size() < count) cache.images.resize(count);

  ViewScroll& scroll = editor.pages_scroll;
  // Centres the page, but keeps the border on the left when the view is too narrow; the page then
  // runs off to the right.
  ReportBox page = {view.x + std::max((view.w - kPageWidth) / 2, kViewBorder),
                    view.y + kViewBorder - scroll.offset, kPageWidth, kPageHeight};
  double bottom = page.y;
  for (std::size_t index = 0; index < count; ++index) {
    // Skipped pages get no image, so an image is first made when its page scrolls into sight.
    if (paint.IsVisible(page)) DrawPage(paint, index, page);
    bottom = page.Bottom();
    page.y = bottom + kPageGap;
  }
  // Adding the offset back cancels the scrolling in `bottom`. Without pages, the height is twice
  // the border at any offset.
  scroll.content_height = bottom + kViewBorder + scroll.offset - view.y;
  DrawEditorScrollbar(paint, EditorRegionKind::kPagesScrollbar, view, scroll);
}

}  // namespace kavel

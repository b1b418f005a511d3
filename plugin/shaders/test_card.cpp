/*
 * Turns the container of a shader into a built card and renders built cards into host bitmaps.
 * BuildTestCard reads the settings and image names and passes them to one builder that the whole
 * process shares; RenderCardToBitmap then spreads the rows over the host's worker threads.
 * TestPatternImageStamps collects the image names in the same way as the build, but only stamps
 * the files and decodes nothing.
 */
#include "plugin/shaders/test_card.h"

#include <algorithm>
#include <atomic>
#include <cassert>
#include <memory>

#include "engine/card/card_builder.h"
#include "host/loop/parallel.h"
#include "host/scene/document.h"
#include "plugin/base/bitmap_pixels.h"
#include "plugin/base/label_font.h"
#include "plugin/shaders/card_container.h"
#include "plugin/shaders/shaders.h"

namespace kavel {
namespace {

// Workers take this many rows at a time, and poll the host's thread once for each such chunk.
constexpr std::int32_t kRowsPerChunk = 16;

PixelBuffer LoadCardImage(const std::filesystem::path& file) {
  const std::unique_ptr<host::BaseBitmap> bitmap = host::BaseBitmap::Load(file);
  // An image that cannot be loaded becomes an empty buffer, not an error.
  if (bitmap == nullptr) return {};
  return {bitmap->GetWidth(), bitmap->GetHeight(), 4, BitmapRgbaBytes(*bitmap)};
}

CardImageFiles ImageFilesOf(const host::BaseContainer& data, const host::BaseDocument* document) {
  CardImageFiles files;
  for (std::size_t i = 0; i < kCardEntries; ++i) files.names[i] = Get(data, CARD_IMAGES[i].file);
  // Without a document the folder stays empty.
  if (document != nullptr) files.document_folder = document->GetFile().parent_path();
  return files;
}

// Returns false when `thread` asked to stop.
bool RenderAllRows(const BuiltTestCard& card, const CardRenderRequest& request,
                   host::BaseThread* thread, host::BaseBitmap& bitmap) {
  std::atomic<bool> cancelled = false;
  const auto render_row = [&](std::int64_t index) {
    const auto row = static_cast<std::int32_t>(index);
    // Only the first row of each chunk asks the host: with 40 rows these are rows 0, 16 and 32.
    // The other rows just look at the flag, and after a stop the remaining ones return without
    // drawing.
    if (!cancelled && row % kRowsPerChunk == 0 && host::AsksToStop(thread)) cancelled = true;
    if (cancelled) return;
    RenderCardRows(card, request, row, row + 1, {bitmap.Row(row), request.RowBytes()});
  };
  // When the parallel loop reports failure, the calling thread draws all rows itself. After a stop
  // these calls return at once.
  if (!host::ParallelFor(0, request.height, render_row, kRowsPerChunk)) {
    for (std::int32_t row = 0; row < request.height; ++row) render_row(row);
  }
  return !cancelled;
}

}  // namespace

BuiltTestCard BuildTestCard(const host::BaseContainer& data, const host::BaseDocument* document,
                            bool linear_images) {
  // The static is initialised by the first call, and threads that arrive meanwhile wait for it, so
  // the label font is loaded once.
  static CardBuilder builder(LoadLabelFont(), LoadCardImage);
  return builder.Build(LoadTestCardSettings(data), ImageFilesOf(data, document), linear_images);
}

CardImageStamps TestPatternImageStamps(const host::BaseShader& shader) {
  const CardImageFiles files = ImageFilesOf(shader.Data(), shader.GetDocument());
  CardImageStamps stamps;
  for (std::size_t i = 0; i < kCardEntries; ++i) {
    stamps[i] = StampOfFile(ResolveCardImageFile(files.names[i], files.document_folder));
  }
  return stamps;
}

bool RenderCardToBitmap(const BuiltTestCard& card, host::BaseBitmap& bitmap,
                        const CardRenderRequest& request, host::BaseThread* thread) {
  // The rows are written straight into the bitmap's memory with the request's sizes, so a mismatch
  // would write past its rows.
  assert(request.width == bitmap.GetWidth() && request.height == bitmap.GetHeight());
  assert(request.channels == 3);
  if (thread == nullptr) return RenderAllRows(card, request, nullptr, bitmap);
  // A render that can be stopped must not leave half a card behind.
  const auto scratch = host::BaseBitmap::Alloc(request.width, request.height);
  if (scratch == nullptr || !RenderAllRows(card, request, thread, *scratch)) return false;
  for (std::int32_t row = 0; row < request.height; ++row) {
    std::copy_n(scratch->Row(row), request.RowBytes(), bitmap.Row(row));
  }
  return true;
}

}  // namespace kavel

// Renders a document: ray-traced surfaces, lights, shadows and projected pictures, then the video
// posts. Synchronous, on any thread; nothing else may use the document meanwhile. The result does
// not depend on the number of workers.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "host/pictures/bitmap.h"
#include "host/plugins/video_post_data.h"
#include "host/scene/document.h"

namespace host {

struct RenderOptions {
  std::int32_t flags = 3;        // only recorded
  BaseThread* thread = nullptr;  // polled before every row, on the calling thread
  // Pixels outside it are left as they are.
  std::optional<PixelRegion> region = std::nullopt;
};

// Evaluates the document for a render, which replaces its caches, and renders it through the camera
// of its render view. `settings` stand in for the document's own; the video posts are the
// document's. Fails when their size is not the bitmap's or there is no view. After a stop the
// bitmap holds the rows that were done.
[[nodiscard]] RenderResult RenderDocument(BaseDocument& document, const BaseContainer& settings,
                                          BaseBitmap& bitmap, const RenderOptions& options = {});

// The user's render command: renders a clone with the active settings, so that the document keeps
// its caches. Null when the render fails or is stopped.
std::unique_ptr<BaseBitmap> RenderPicture(const BaseDocument& document,
                                          const RenderOptions& options = {});

// What a render was given, for tests.
struct RenderRecord {
  struct Lamp {
    Matrix frame;
    BaseContainer parameters;
  };

  BaseContainer settings;
  std::int32_t flags = 0;
  Matrix camera;
  std::vector<Lamp> lights;  // the light objects visible in the render
};
// Of the last render that got as far as evaluating its document.
RenderRecord GetLastRender();

}  // namespace host

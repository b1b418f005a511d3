// Renders one picture of a document for the report. It works on a clone, and blocks the main thread
// until the render ends.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/report/report.h"
#include "host/pictures/bitmap.h"
#include "host/scene/document.h"

namespace kavel {

// What the projectors show in the picture. They are named by their camera ids; those that are not
// named stay as they are.
struct ProjectorStates {
  std::vector<std::string> test_pattern_ids;
  std::vector<std::string> lit_ids;  // white light in place of the test pattern
  std::string solo_id;               // if not empty, all others are switched off
};

struct ViewRequest {
  std::string camera_id;
  int width = 0;
  int height = 0;
  RenderLook look = RenderLook::kViewport;
  double time_limit_seconds = 0;  // 0 for none
  std::optional<std::int32_t> engine_override;
  ProjectorStates projectors;
};

// Has either a bitmap or an error.
struct RenderedView {
  std::unique_ptr<host::BaseBitmap> bitmap;
  std::string error;
  bool cancelled = false;  // by the user, not by the time limit
};

[[nodiscard]] RenderedView RenderView(const host::BaseDocument* document,
                                      const ViewRequest& request);

}  // namespace kavel

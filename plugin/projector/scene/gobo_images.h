// Renders a projector's test card into images on the texture RAM disk, and keeps them for later
// builds. Any thread; rendering happens outside the lock.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/card/gobo.h"
#include "host/scene/document.h"
#include "plugin/projector/parameters/records.h"

namespace kavel {

struct GoboRequest {
  const host::BaseObject& projector;
  const host::BaseShader& card;  // a Test Pattern shader
  GoboMode mode = GoboMode::kViewport;
  std::int32_t unit = 0;        // tells the images of one projector apart
  std::int32_t card_width = 0;  // pixels
  GoboSquare square;
  double aspect = 1;
};

// Returns the image's texture path, or nullopt when it cannot be rendered or written.
//
// The views have one image per projector and unit. A change replaces it with a small preview and
// asks for a rebuild, which renders the full size once the changes pause. Final renders share the
// 128 images that were used last.
std::optional<host::String> GoboImage(const GoboRequest& request);

}  // namespace kavel

// Renders a projector's test card into image files on the texture RAM disk. Any thread.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/card/gobo.h"
#include "host/scene/document.h"
#include "plugin/projector/parameters/records.h"
#include "plugin/shaders/shaders.h"

namespace kavel {

// Everything that an image depends on.
struct GoboSubject {
  CardWindow window;
  std::int32_t edge = 0;  // at full size
  host::BaseContainer card;
  CardImageStamps card_images = {};

  friend bool operator==(const GoboSubject&, const GoboSubject&) = default;
};

// Owns its file: hold it for as long as a light refers to that.
class GoboImage {
 public:
  GoboImage(GoboSubject subject, std::int32_t edge, host::String name, host::String path);
  ~GoboImage();
  GoboImage(const GoboImage&) = delete;
  GoboImage& operator=(const GoboImage&) = delete;

  const host::String& Path() const { return path_; }
  // Whether the file still exists and shows this subject, at full size or as a preview.
  bool Shows(const GoboSubject& subject) const;
  bool IsPreview() const { return edge_ < subject_.edge; }

 private:
  GoboSubject subject_;
  std::int32_t edge_;
  host::String name_;  // on the RAM disk
  host::String path_;
};
using SharedGobo = std::shared_ptr<const GoboImage>;

struct GoboRequest {
  const host::BaseObject& projector;
  const host::BaseShader& card;  // a Test Pattern shader
  GoboMode mode = GoboMode::kViewport;
  std::int32_t unit = 0;        // only names the file
  std::int32_t card_width = 0;  // pixels
  GoboSquare square;
  double aspect = 1;
};

// Returns null when the image cannot be rendered or written. `shown` is the unit's image of the
// last build, or null.
//
// In the views, a change replaces it with a small preview and asks for a rebuild, which renders the
// full size once the changes pause. Final renders share their images, and the 128 that were used
// last are kept for the next one.
SharedGobo MakeGoboImage(const GoboRequest& request, const SharedGobo& shown);

}  // namespace kavel

// Finds the lens for the picture that was asked for. Lenses differ in length, so a new one moves
// either its own front along the beam or the body. Any thread. Centimetres.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/settings/projector_settings.h"
#include "host/values/container.h"

namespace kavel {

// What stays in its place when another lens is mounted.
enum class Kept {
  kBody,  // on its stand, where the user put it
  kLens,  // the light leaves from the same point, which becomes the body's new stand
};

struct FoundLens {
  std::int32_t id = 0;
  bool gives_picture = false;  // otherwise it comes nearest
  double width = 0;            // of its picture
  double forward = 0;          // how far the light then leaves ahead of where it does now
  double off_stand = 0;        // how far the body then stands ahead of its stand
};

// Prefers the lens that the user mounted. With Kept::kBody, the body leaves its stand only for a
// picture that no lens gives from there, but one that has its front where the first one had it.
// A fixed lens may miss the picture by up to 2 %. `record` is the projector's loaded record, or
// null. `only` limits the search to one lens, as a lock does to the mounted one. Nullopt for
// a custom projector, and where no lens can be mounted.
std::optional<FoundLens> FindLens(const host::BaseContainer& data, const ProjectorSettings* record,
                                  Kept kept, std::int32_t only = 0);

}  // namespace kavel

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
  kStand,  // the body stands where the user put it, if a lens gives the picture from there
  kBody,   // it stays in any case
  kLens,   // the light leaves from the same point
};

struct FoundLens {
  std::int32_t id = 0;
  double width = 0;      // of its picture, which comes nearest if none gives the one asked for
  double forward = 0;    // how far the light then leaves ahead of where it does now
  double off_stand = 0;  // how far the body then stands ahead of its stand
};

// Prefers the mounted lens, on the stand the one that was mounted there first. With Kept::kStand,
// the body leaves its stand for a picture that a lens gives, or comes much nearer to, only from
// where that one has its front. A fixed lens may miss the picture by up to 2 %. `record` is the
// projector's loaded record, or null. `only` limits the search to one lens, as a lock does to the
// mounted one. Nullopt for a custom projector, and where no lens can be mounted.
std::optional<FoundLens> FindLens(const host::BaseContainer& data, const ProjectorSettings* record,
                                  Kept kept, std::int32_t only = 0);

}  // namespace kavel

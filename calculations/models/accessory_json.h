// What a model offers and mounts as frame and accessories, as JSON. Main thread.
#pragma once

#include <cstdint>
#include <span>

#include "calculations/scratch/database.h"

namespace kavel {

// The entries of the frame menu, or of the accessory menu, that come from the catalogue.
Json ListAccessoryChoices(const ProjectorDatabase& database, std::int32_t projector,
                          std::int32_t lens, bool frames);

// What is mounted and what clashes. A projector takes one accessory by hand, so each of `hand_ids`
// is tried alone.
Json ResolveAccessories(const ScratchDatabase& scratch, std::int32_t frame_choice,
                        std::span<const std::int32_t> hand_ids);

// Whether the model is left without a lens cap.
bool AccessoryConflictBlocks(const ScratchDatabase& scratch);

}  // namespace kavel

// Keeps what is derived from each projector current: its automatic name, its slide with the test
// card, and whether a solo mutes it. Runs on the evaluating thread; changes of materials wait for
// an evaluation on the main thread, which the scene hook asks for.
#pragma once

#include <cstdint>
#include <unordered_map>

#include "host/scene/document.h"

namespace kavel {

// What each slide was last synced with, by HashObjectIdentity.
using SeenSlides = std::unordered_map<std::uint64_t, std::uint64_t>;

void ProjectorUpkeep(SeenSlides& seen, host::BaseDocument& document);

}  // namespace kavel

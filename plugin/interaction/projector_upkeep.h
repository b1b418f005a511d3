// Keeps what is derived from each projector current: its automatic name, its slide, the name on its
// test card, and whether a solo mutes it. Runs on the evaluating thread; changes of materials wait
// for the main thread.
#pragma once

#include <cstdint>
#include <unordered_map>

#include "host/scene/document.h"

namespace kavel {

// Both by HashObjectIdentity.
struct SeenProjectors {
  std::unordered_map<std::uint64_t, std::uint32_t> data_counts;  // at the last sync of the slide
  std::unordered_map<std::uint64_t, host::String> names;
};

void ProjectorUpkeep(SeenProjectors& seen, host::BaseDocument& document);

}  // namespace kavel

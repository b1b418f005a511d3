// The lenses offered for a projector: their order in the panel and in the search, and filtering by
// throw ratio. The lists point into the catalogue, which must outlive them. Thread-safe.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/catalogue/projector_database.h"
#include "engine/optics/lens_windows.h"

namespace kavel {

// Both sort by rank, then by throw ratio. kMenu puts unknown ratios last and breaks ties by name;
// kSearch keeps ties in their original order.
enum class LensOrder { kMenu, kSearch };

// Null pointers and lenses that do not fit the projector sort as rank 0 with no throw ratio.
void SortLensesForMenu(const ProjectorDatabase& database, std::int32_t id_projector,
                       std::vector<const LensRow*>& lenses, LensOrder order);

// Returns the projector's lenses, skipping relations whose lens is missing from the catalogue.
std::vector<const LensRow*> ListProjectorLenses(const ProjectorDatabase& database,
                                                std::int32_t id_projector, LensOrder order);

// Filters `sorted_lens_ids` to the active lens and those whose window covers the throw ratio or is
// unknown. Returns all of them if the lens is locked or there is no throw ratio.
std::vector<std::int32_t> LensesOfferedInMenu(const std::vector<std::int32_t>& sorted_lens_ids,
                                              const std::vector<LensThrowWindow>& windows,
                                              std::int32_t active_lens_id, bool lens_locked,
                                              double tr);

}  // namespace kavel

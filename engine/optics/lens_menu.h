// The lenses that a projector is offered: their order in the panel and in the search, and those
// that reach a throw ratio. Reads the catalogue, which must stay loaded while the lists are used;
// safe on any thread.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/catalogue/projector_database.h"
#include "engine/optics/lens_windows.h"

namespace kavel {

// Both go by rank, then by throw ratio. The menu has lenses of unknown ratio last and equal ones by
// name; the search leaves equal ones as they were.
enum class LensOrder { kMenu, kSearch };

// Lenses that do not fit the projector, and null pointers, count as rank 0 without a throw ratio.
void SortLensesForMenu(const ProjectorDatabase& database, std::int32_t id_projector,
                       std::vector<const LensRow*>& lenses, LensOrder order);

// The projector's lenses; a relation whose lens the catalogue lacks is left out.
std::vector<const LensRow*> ListProjectorLenses(const ProjectorDatabase& database,
                                                std::int32_t id_projector, LensOrder order);

// Those of `sorted_lens_ids` whose window covers the throw ratio or is not known, and the active
// lens. All of them for a locked lens, or without a throw ratio.
std::vector<std::int32_t> LensesOfferedInMenu(const std::vector<std::int32_t>& sorted_lens_ids,
                                              const std::vector<LensThrowWindow>& windows,
                                              std::int32_t active_lens_id, bool lens_locked,
                                              double tr);

}  // namespace kavel

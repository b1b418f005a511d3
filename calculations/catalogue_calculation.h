// Calculations that work on a catalogue, and what the sweeps over the installed one share. Any
// thread.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "engine/catalogue/projector_database.h"

namespace kavel {

struct CatalogueCalculation {
  std::string_view name;
  Json (*answer)(const Json& input, const ProjectorDatabase& database);
};

// Runs the calculation with exactly that name. If the table has none, throws with `refusal`
// followed by the name.
Json Calculate(std::span<const CatalogueCalculation> calculations, const std::string& refusal,
               const std::string& name, const Json& input, const ProjectorDatabase& database);

// Never null: throws std::runtime_error with `refusal` if no catalogue is installed.
std::shared_ptr<const ProjectorDatabase> RequireSharedCatalogue(const std::string& refusal);

// An id that no real catalogue uses.
inline constexpr std::int32_t kUnknownId = 999999;
// The ids that a sweep tries before the real ones: none, a negative and an unknown one.
std::vector<std::int32_t> StrayIds();
// The stray ids, then every brand's.
std::vector<std::int32_t> BrandProbes(const ProjectorDatabase& database);

}  // namespace kavel

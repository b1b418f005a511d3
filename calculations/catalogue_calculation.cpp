/*
 * Looks up catalogue calculations by name and supplies the catalogue and the ids that sweeps start
 * from. Unknown names and a missing catalogue both end in a std::runtime_error with the caller's
 * own text.
 */
#include "calculations/catalogue_calculation.h"

#include <algorithm>
#include <stdexcept>

#include "plugin/base/catalogue_access.h"

namespace kavel {

Json Calculate(std::span<const CatalogueCalculation> calculations, const std::string& refusal,
               const std::string& name, const Json& input, const ProjectorDatabase& database) {
  // If a name stood in the table twice, the first row would answer.
  const auto found = std::ranges::find(calculations, name, &CatalogueCalculation::name);
  if (found == calculations.end()) throw std::runtime_error(refusal + name);
  return found->answer(input, database);
}

std::shared_ptr<const ProjectorDatabase> RequireSharedCatalogue(const std::string& refusal) {
  std::shared_ptr<const ProjectorDatabase> database = GetProjectorDatabase();
  if (database == nullptr) throw std::runtime_error(refusal);
  return database;
}

std::vector<std::int32_t> StrayIds() {
  return {0, -1, kUnknownId};
}

std::vector<std::int32_t> BrandProbes(const ProjectorDatabase& database) {
  // Starting with ids that match no brand makes a sweep cover the not-found case as well.
  std::vector<std::int32_t> brands = StrayIds();
  for (const LookupRow& brand : database.Brands()) brands.push_back(brand.Id);
  return brands;
}

}  // namespace kavel

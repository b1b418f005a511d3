// The brand menu and the lumens range above the query, which mirror two of its fields. Thread-safe.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/search/query.h"

namespace kavel {

// What the controls offer for a catalogue.
struct FilterChoices {
  std::vector<std::string> brands;  // those with a label, sorted without regard to case
  std::int32_t lumens_cap = 0;      // the brightest model, rounded up to a multiple of 5000
};
FilterChoices ListFilterChoices(const ProjectorDatabase& database);

struct FilterControls {
  std::int32_t brand_entry = 0;  // 0 for all brands, otherwise one more than the brand's index
  std::int32_t lumens_min = 0;
  std::int32_t lumens_max = 0;

  friend bool operator==(const FilterControls&, const FilterControls&) = default;
};

// The positions that show a query. Later terms override earlier ones; a brand must be named in
// full.
FilterControls SyncFilterControls(std::span<const QueryTerm> terms, const FilterChoices& choices);

// The query after one control has changed. Terms of other fields are kept.
std::string QueryWithBrand(std::string_view query, const FilterControls& controls,
                           const FilterChoices& choices);
// A maximum below the minimum is raised to it.
std::string QueryWithLumens(std::string_view query, const FilterControls& controls,
                            const FilterChoices& choices);

}  // namespace kavel

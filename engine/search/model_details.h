// What the search shows about the current model: its card and its lenses. Free words of the query
// that name some of its lenses or accessories narrow those lists. Thread-safe.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/ratio_span.h"

namespace kavel {

struct LensListEntry {
  std::int32_t id = 0;
  std::string name;
  std::string type;
  std::string throw_text;
  std::string aperture_text;
  bool is_default = false;
  RatioSpan ratios;
  double loss_wide = -1;  // percent; negative if unknown
  double loss_tele = -1;
};

struct SpecRow {
  std::string label;
  std::string value;  // empty if unknown
  std::string unit;

  friend bool operator==(const SpecRow&, const SpecRow&) = default;
};

struct ModelDetails {
  std::int32_t projector = 0;  // 0 if there is no current model
  std::int32_t lens = 0;
  std::vector<SpecRow> card;  // ends with the accessories that go with the lens
  std::vector<LensListEntry> lenses;
  RatioSpan axis = {0, 1};  // the common scale of the lenses' throw ratios
  std::string axis_text = "-";
};

// The current lens is `lens` if that is listed, else the model's default lens if that is, else the
// first. Returns empty details if the catalogue lacks the model.
ModelDetails BuildModelDetails(const ProjectorDatabase& database, std::int32_t projector,
                               std::int32_t lens, std::span<const std::string> free_words);

}  // namespace kavel

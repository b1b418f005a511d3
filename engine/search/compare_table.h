// Models side by side: a column for each model and a row for each property. Thread-safe.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/ratio_span.h"

namespace kavel {

struct CompareSet {
  bool Contains(std::int32_t projector) const;

  std::vector<std::int32_t> projectors;  // in the order of pinning, each once
  bool differences_only = false;
};

struct CompareHeader {
  std::int32_t projector = 0;
  std::string name;
  std::string brand;
  bool is_current = false;
};

struct CompareCell {
  std::string text;  // empty if unknown
  std::string unit;
  bool is_best = false;
  std::optional<RatioSpan> bar;  // in the chart row; `text` is then its caption
};

struct CompareRow {
  std::string label;
  std::vector<CompareCell> cells;  // one for each header
  bool is_chart = false;
  RatioSpan axis = {0, 1};  // the common scale of the bars
  std::string axis_text;
};

struct CompareTable {
  std::vector<CompareHeader> headers;
  std::vector<CompareRow> rows;
};

// Leaves out the models that the catalogue lacks.
CompareTable BuildCompareTable(const ProjectorDatabase& database, const CompareSet& set,
                               std::int32_t current_projector);

}  // namespace kavel

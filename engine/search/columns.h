// Everything that the search shows about a model in its list, group rows and comparison is a column
// of one table. Thread-safe.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/catalogue/ratio_span.h"
#include "engine/search/model_facts.h"

namespace kavel {

// The values are positions in the table; menu ids are derived from them.
enum class ResultColumn : std::int32_t {
  kModel,
  kBrand,
  kSeries,
  kLumens,
  kLumensAnsi,
  kLumensEco,
  kResolution,
  kChip,
  kChipSize,
  kSource,
  kContrast,
  kWeight,
  kPower,
  kPowerEco,
  kPowerOnStrike,
  kRefresh,
  kMaxStack,
  kLensMount,
  kChassis,
  kImageRatio,
  kQuadPixelDrive,
  kDimensions,
  kMaxInclination,
  kLenses,
  kThrowRange,
  kBrightnessBand,
  kPowerBand,
};
inline constexpr std::size_t kResultColumnCount = 27;

// Which end of a column wins a comparison. Columns without a ranking are text columns.
enum class Better { kNeither, kLarger, kSmaller };

struct SearchColumn {
  ResultColumn id = ResultColumn::kModel;
  std::string_view label;
  ModelText text = nullptr;      // without the unit
  ModelNumber number = nullptr;  // of numeric columns, and the rank of a band
  Better better = Better::kNeither;
  std::string_view unit;

  bool IsNumeric() const { return better != Better::kNeither; }
  // Bands are only for grouping and sorting.
  bool IsBand() const { return id >= ResultColumn::kBrightnessBand; }
  // Whether the user can show and hide it in the list.
  bool IsOptional() const { return id != ResultColumn::kModel && !IsBand(); }
};

std::span<const SearchColumn> SearchColumns();
// Returns the Model column for an id outside the table.
const SearchColumn& SearchColumnById(ResultColumn id);

// Without and with the unit. Empty if the value is unknown.
std::string CellValueText(const ProjectorDatabase& database, const ProjectorRow& model,
                          ResultColumn column);
std::string CellText(const ProjectorDatabase& database, const ProjectorRow& model,
                     ResultColumn column);
// Negative if the value is unknown or the column has none.
double ColumnSortValue(const ProjectorDatabase& database, const ProjectorRow& model,
                       ResultColumn column);

// The commercial throw ratios of all the model's lenses; {0, 0} if none is known.
RatioSpan ThrowRangeOfProjector(const ProjectorDatabase& database, std::int32_t projector);
// The scale of a chart of these ratios: a single one is widened.
RatioSpan AxisFor(const RatioSpan& ratios);
// The smallest span that holds both.
RatioSpan Covering(const RatioSpan& a, const RatioSpan& b);

// With three decimals. Lists separate the two by a hyphen, charts by a dash.
inline constexpr std::string_view kListRangeSeparator = " - ";
inline constexpr std::string_view kChartRangeSeparator = " \u2013 ";
std::string FormatRatioRange(const RatioSpan& ratios, std::string_view separator);

// Empty unless the size is positive.
std::string InchesText(double size);

}  // namespace kavel

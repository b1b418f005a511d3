/*
 * Defines the table of columns in which each entry pairs a function for the text of a model with,
 * where it can be ranked or sorted, one for its number. The small functions at the top feed that
 * table, and templates build the entries that differ only in the stored member or the bands.
 * Lookups by id index the table directly, so its order must match the enum. The throw ratio
 * functions at the end serve both the list column and the charts.
 */
#include "engine/search/columns.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <optional>

#include "engine/base/number_text.h"
#include "engine/catalogue/queries.h"
#include "engine/display/numbers.h"
#include "engine/display/spec_sheet.h"
#include "engine/search/query_numbers.h"

namespace kavel {
namespace {

using Database = ProjectorDatabase;
using Row = ProjectorRow;

// Negative, so the "> 0" tests of the text functions turn it into an empty text.
constexpr double kUnknown = -1;
constexpr char kTimes[] = " \u00D7 ";

std::string Whole(double number) {
  return FixedNumberText(number, 0);
}

std::string ModelName(const Database&, const Row& model) {
  return ProjectorDisplayName(model);
}

std::string SeriesWithBrand(const Database& database, const Row& model) {
  return WithBrandLabel(database, model, SeriesLabelOf(database, model));
}

// The number function is a template argument, so each instance is an ordinary function whose
// address fits the table's text field. Zero is left blank like an unknown value.
template <ModelNumber Number>
std::string Grouped(const Database& database, const Row& model) {
  const double number = Number(database, model);
  return number > 0 ? FormatGrouped(number) : "";
}

template <ModelNumber Number>
std::string Plain(const Database& database, const Row& model) {
  const double number = Number(database, model);
  return number > 0 ? Whole(number) : "";
}

double PixelCount(const Database&, const Row& model) {
  if (model.MatrixH <= 0 || model.MatrixV <= 0) return kUnknown;
  // The cast comes first so that the product is computed as a double and cannot overflow an
  // integer. A matrix of 1920 by 1200 gives 2304000, which ranks resolutions by their total
  // pixels.
  return static_cast<double>(model.MatrixH) * model.MatrixV;
}

std::string Resolution(const Database& database, const Row& model) {
  if (PixelCount(database, model) < 0) return {};
  return std::to_string(model.MatrixH) + kTimes + std::to_string(model.MatrixV);
}

std::string ChipSize(const Database&, const Row& model) {
  return InchesText(model.ChipSizeD);
}

std::string Contrast(const Database&, const Row& model) {
  // Zero counts as a known ratio here, unlike in Grouped; only a negative one is left blank.
  return model.ContrastRatio >= 0 ? FormatGrouped(model.ContrastRatio) + ":1" : "";
}

std::string Weight(const Database&, const Row& model) {
  return SpecRealText(model.Weight, 1, "");
}

double StackLimit(const Database&, const Row& model) {
  return model.StackMaxWNF > 0 ? model.StackMaxWNF : kUnknown;
}

std::string AspectRatio(const Database&, const Row& model) {
  // Only the vertical part is tested, since it alone decides whether the ratio counts as known.
  return model.ImageRatioV > 0 ? Whole(model.ImageRatioH) + " : " + Whole(model.ImageRatioV) : "";
}

std::string QuadPixelDrive(const Database&, const Row& model) {
  return model.HasQuadPixelDrive ? "Yes" : "No";
}

std::string Dimensions(const Database&, const Row& model) {
  // Blank only if all three sizes are missing; one known size is enough to show the whole text.
  // The factor of 100 matches the column's unit, cm: a stored 0.5 is shown as 50.
  if (model.Width <= 0 && model.Height <= 0 && model.Depth <= 0) return {};
  return Whole(model.Width * 100) + kTimes + Whole(model.Height * 100) + kTimes +
         Whole(model.Depth * 100);
}

std::string Inclination(const Database&, const Row& model) {
  // Zero is a known angle. If just one direction is unknown, it is spelled out: 30 and -1 give "V
  // 30° / H N.C".
  if (model.VInclination < 0 && model.HInclination < 0) return {};
  const auto angle = [](double degrees) {
    return degrees >= 0 ? Whole(degrees) + "\u00B0" : "N.C";
  };
  return std::string("V ") + angle(model.VInclination) + " / H " + angle(model.HInclination);
}

double LensCount(const Database& database, const Row& model) {
  const std::size_t count = database.LensesOfProjector(model.IdProjector).size();
  // A model without lenses counts as unknown, so its cell is blank instead of 0.
  return count > 0 ? static_cast<double>(count) : kUnknown;
}

std::string ThrowRange(const Database& database, const Row& model) {
  const RatioSpan ratios = ThrowRangeOfProjector(database, model.IdProjector);
  return ratios.high > 0 ? FormatRatioRange(ratios, kListRangeSeparator) : "";
}

// One step of a scale. A value belongs to the first band whose lower bound it reaches, and the
// rank is the number by which the bands are sorted.
struct Band {
  double from;
  const char* label;
  double rank;
};

// From the highest band down. The last one takes every value that is not positive.
constexpr double kAboveZero = std::numeric_limits<double>::denorm_min();
// Bounds are inclusive: 10000 falls in "10000 - 20000 lm" and 9999 in the band below. The smallest
// positive double as a bound keeps zero out of "Under 5000 lm". Rank 99 puts the unknown band
// after the others in ascending order.
constexpr Band kBrightnessBands[] = {{20000, "20000 lm and up", 3},
                                     {10000, "10000 - 20000 lm", 2},
                                     {5000, "5000 - 10000 lm", 1},
                                     {kAboveZero, "Under 5000 lm", 0},
                                     {0, "Brightness N.C", 99}};
constexpr Band kPowerBands[] = {{1200, "1200 W and up", 4},
                                {600, "600 - 1200 W", 3},
                                {300, "300 - 600 W", 2},
                                {kAboveZero, "Under 300 W", 1},
                                {0, "Power N.C", 99}};

const Band& BandOf(std::span<const Band> bands, double value) {
  // The search leaves out the last band, so a miss yields that band instead of the end iterator. A
  // value of -1 reaches no bound and still gets a valid result.
  return *std::find_if(bands.begin(), bands.end() - 1,
                       [value](const Band& band) { return value >= band.from; });
}

// Member and bands are template arguments because the lambdas must capture nothing to convert to
// the table's function pointers. The column keeps Better::kNeither, so it does not count as
// numeric although it has a number to sort by.
template <auto Member, const auto& Bands>
constexpr SearchColumn Banded(ResultColumn id, std::string_view label) {
  return {id, label,
          [](const Database&, const Row& model) -> std::string {
            return BandOf(Bands, model.*Member).label;
          },
          [](const Database&, const Row& model) { return BandOf(Bands, model.*Member).rank; }};
}

// A stored figure, written in groups of three digits.
template <auto Member>
constexpr SearchColumn Figure(ResultColumn id, std::string_view label, Better better,
                              std::string_view unit) {
  // Text and sort value come from the same StoredNumber instance, so a cell cannot show another
  // figure than the one it is ranked by.
  return {id, label, Grouped<StoredNumber<Member>>, StoredNumber<Member>, better, unit};
}

using enum ResultColumn;
using enum Better;

// The rows must stand in the order of the enum, because SearchColumnById uses the id as an index.
// A new column needs its enumerator, its row here and a higher kResultColumnCount.
constexpr SearchColumn kColumns[kResultColumnCount] = {
    {kModel, "Model", ModelName},
    {kBrand, "Brand", BrandLabelOf},
    {kSeries, "Series", SeriesWithBrand},
    Figure<&Row::LumensNormalISO>(kLumens, "Lumens", kLarger, "ISO"),
    Figure<&Row::LumensNormalANSI>(kLumensAnsi, "Lumens ANSI", kLarger, "ANSI"),
    Figure<&Row::LumensEcoISO>(kLumensEco, "Lumens eco", kLarger, "ISO"),
    {kResolution, "Resolution", Resolution, PixelCount, kLarger},
    {kChip, "Chip", ChipLabelOf},
    {kChipSize, "Chip size", ChipSize, StoredNumber<&Row::ChipSizeD>, kLarger},
    {kSource, "Source", LampLabelOf},
    {kContrast, "Contrast", Contrast, StoredNumber<&Row::ContrastRatio>, kLarger},
    {kWeight, "Weight", Weight, StoredNumber<&Row::Weight>, kSmaller, "kg"},
    Figure<&Row::PowerNormal220>(kPower, "Power", kSmaller, "W"),
    Figure<&Row::PowerEco220>(kPowerEco, "Power eco", kSmaller, "W"),
    Figure<&Row::PowerStrike220>(kPowerOnStrike, "Power on strike", kSmaller, "W"),
    {kRefresh, "Refresh", Plain<StoredNumber<&Row::RefreshRate>>, StoredNumber<&Row::RefreshRate>,
     kLarger, "Hz"},
    {kMaxStack, "Max stack", Plain<StackLimit>, StackLimit, kLarger},
    {kLensMount, "Lens mount", MountLabelOf},
    {kChassis, "Chassis", ChassisLabelOf},
    {kImageRatio, "Image ratio", AspectRatio},
    {kQuadPixelDrive, "Quad Pixel Drive", QuadPixelDrive},
    {.id = kDimensions, .label = "Dimensions", .text = Dimensions, .unit = "cm"},
    {kMaxInclination, "Max inclination", Inclination},
    {kLenses, "Lenses", Plain<LensCount>, LensCount, kLarger},
    {kThrowRange, "Throw range", ThrowRange},
    Banded<&Row::LumensNormalISO, kBrightnessBands>(kBrightnessBand, "Brightness band"),
    Banded<&Row::PowerNormal220, kPowerBands>(kPowerBand, "Power band"),
};
// Looks for a neighbouring pair whose ids do not rise. As many strictly rising ids as there are
// enumerators means that each id equals its index. A forgotten row would be filled with the
// default id, kModel, and stop the build.
static_assert(std::ranges::adjacent_find(kColumns, std::greater_equal(), &SearchColumn::id) ==
              std::end(kColumns));

}  // namespace

std::span<const SearchColumn> SearchColumns() {
  return kColumns;
}

const SearchColumn& SearchColumnById(ResultColumn id) {
  const auto index = static_cast<std::size_t>(id);
  // A negative id becomes a huge unsigned number, so this one comparison catches both ends.
  return kColumns[index < kResultColumnCount ? index : 0];
}

std::string CellValueText(const Database& database, const Row& model, ResultColumn column) {
  const SearchColumn& entry = SearchColumnById(column);
  // The ids differ only when the lookup fell back to the Model column. Without this test, an
  // invalid id would show the model's name.
  return entry.id == column ? entry.text(database, model) : "";
}

std::string CellText(const Database& database, const Row& model, ResultColumn column) {
  std::string text = CellValueText(database, model, column);
  const std::string_view unit = SearchColumnById(column).unit;
  // An unknown value stays empty instead of becoming a bare unit; a refresh rate of 60 becomes "60
  // Hz".
  if (!text.empty() && !unit.empty()) text.append(" ").append(unit);
  return text;
}

double ColumnSortValue(const Database& database, const Row& model, ResultColumn column) {
  const ModelNumber number = SearchColumnById(column).number;
  // Text columns have no number function, so all their models get the same sort value.
  return number != nullptr ? number(database, model) : kUnknown;
}

RatioSpan ThrowRangeOfProjector(const Database& database, std::int32_t projector) {
  // Starts without a value rather than as {0, 0}, which would pull the low end of every merged
  // range down to 0.
  std::optional<RatioSpan> range;
  for (const LensRow* lens : database.LensesOfProjector(projector)) {
    const RelationRow* relation = database.FindRelation(projector, lens->IdLens);
    if (relation == nullptr || relation->CommercialRatioMax <= 0) continue;
    const double tele = relation->CommercialRatioMax;
    // A lens without a minimum counts as a single ratio: 0 and 1.5 give {1.5, 1.5}, and merging
    // with {2, 3} gives {1.5, 3}.
    const double wide = relation->CommercialRatioMin > 0 ? relation->CommercialRatioMin : tele;
    // Sorts the two, so the range is valid whichever of them is stored as the larger.
    const RatioSpan lens_range = {std::min(wide, tele), std::max(wide, tele)};
    range = range ? Covering(*range, lens_range) : lens_range;
  }
  return range.value_or(RatioSpan());
}

RatioSpan AxisFor(const RatioSpan& ratios) {
  if (ratios.low < ratios.high) return ratios;
  // Gives the axis a length above zero, at least 0.05. A single ratio of 2 yields {2, 2.2}; for
  // 0.3, a tenth would be only 0.03, so the axis is {0.3, 0.35}.
  return {ratios.low, ratios.low + std::max(0.05, 0.1 * ratios.low)};
}

RatioSpan Covering(const RatioSpan& a, const RatioSpan& b) {
  return {std::min(a.low, b.low), std::max(a.high, b.high)};
}

std::string FormatRatioRange(const RatioSpan& ratios, std::string_view separator) {
  return FormatNumber(kThreeDecimals, ratios.low)
      .append(separator)
      .append(FormatNumber(kThreeDecimals, ratios.high));
}

std::string InchesText(double size) {
  return size > 0 ? FixedNumberText(size, 2) + '"' : "";
}

}  // namespace kavel

// Case files compare the results element by element, so the grids' values and order are fixed.
#include "calculations/display/display_sweep.h"

#include <cmath>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "calculations/catalogue_calculation.h"
#include "calculations/display/projector_labels.h"
#include "calculations/manager/manager_level.h"
#include "calculations/optics/gadget_level.h"
#include "calculations/pictures/bitmap_json.h"
#include "engine/display/colours.h"
#include "engine/display/numbers.h"
#include "plugin/illuminance/luma_settings.h"

namespace kavel {
namespace {

// Around the values at which the text changes its precision.
constexpr double kIlluminances[] = {-5,     0,       0.04,  0.05,  0.06,   12.34,
                                    99.94,  99.95,   99.96, 100,   1234.5, 9999.4,
                                    9999.5, 9999.96, 10000, 12345, 1000000};

// From `first` to `first * factor` in equal ratios, both ends included.
std::vector<double> GeometricSeries(double first, double factor, int steps) {
  // Gives `steps` + 1 values, since both ends count. `steps` must be at least 1: with 0 the only
  // exponent would be 0 / 0, which is not a number.
  std::vector<double> series;
  for (int i = 0; i <= steps; ++i) {
    // The cast keeps the division from being done in integers, where every exponent before the
    // last would be 0. Each value is computed from `first`, so rounding errors do not build up
    // along the series.
    series.push_back(first * std::pow(factor, static_cast<double>(i) / steps));
  }
  return series;
}

Json ThrowRatios() {
  // 401 values from 0.05 to 250, then 14 chosen ones. The chosen values stay at the end and are
  // not sorted in, because sorting would move the results that are compared by position.
  std::vector<double> ratios = GeometricSeries(0.05, 5000, 400);
  ratios.insert(ratios.end(),
                {0, -1, 0.3, 0.5, 0.995, 0.9995, 1, 9.995, 9.9999, 10, 99.95, 99.99, 100, 15});
  return ratios;
}

Json Spans() {
  // 24 bounds from 0.2 to 30 give 576 pairs, and the 9 special ones make 585. The nested loops
  // also produce equal bounds and pairs whose low end lies above the high one, so the calculations
  // on spans must accept both.
  const std::vector<double> bounds = GeometricSeries(0.2, 150, 23);
  std::vector<std::pair<double, double>> spans;
  for (const double low : bounds) {
    for (const double high : bounds) spans.emplace_back(low, high);
  }
  constexpr std::pair<double, double> kSpecial[] = {
      {0, 2}, {2, 0}, {0, 0}, {1.43, 2.1}, {0.8, 1}, {1, 1}, {0.5, 8}, {1.2, 3.6}, {1.2, 3.6000001},
  };
  spans.insert(spans.end(), std::begin(kSpecial), std::end(kSpecial));
  return spans;
}

// [ratio_h, ratio_v, matrix_h, matrix_v]
Json ImageRatios() {
  // Rows with a ratio of 0 by 0 leave just the matrix to go by, and rows with an empty matrix just
  // the ratio. The fractional ratios matter for the card's text, which the generator's grid cuts
  // to whole numbers: 0.49 becomes 0.
  return {{16, 10, 1920, 1200}, {0, 0, 1920, 1200},    {0, 0, 1920, 1080}, {0, 0, 4096, 2160},
          {0, 0, 1400, 1050},   {17, 9, 4096, 2160},   {16.4, 9.6, 0, 0},  {2.5, 1.5, 0, 0},
          {-3, 2, 1024, 768},   {4, 0, 1280, 800},     {0, 0, 0, 0},       {0, 0, 0, 1080},
          {0, 0, 3840, 0},      {0.49, 0.49, 640, 400}};
}

// [current name, remembered name, fresh head, fresh lens]
Json Renames() {
  constexpr const char* kNames[] = {
      "",
      "Panasonic PT-RQ50K",
      "Panasonic PT-RQ50K – ET-D3QS400",
      "Panasonic PT-RQ50K – ET-D3QS400.1",
      "Panasonic PT-RQ50K - ET-D3QS400",
      "ET-D3QS400 Panasonic PT-RQ50K – ET-D3QS400",
      "cour PT-RQ50K",
      "Panasonic PT-RQ50K – ET-D3QS401",
      "X - Y – Z",
      "A",
  };
  constexpr std::pair<const char*, const char*> kFreshNames[] = {
      {"", ""},
      {"", "ET-D3QS500"},
      {"Panasonic PT-RQ50K", ""},
      {"Panasonic PT-RQ50K", "ET-D3QS400"},
      {"Panasonic PT-RQ50K", "ET-D3QS500"},
      {"Panasonic PT-RQ35K", "ET-D3QS400"},
      {"Panasonic PT-RQ35K", ""},
      {"Panasonic PT-RQ35K", "ET-D3QS500"},
  };
  // 10 current names times 10 remembered ones times 8 fresh pairs make 800 rows. The fresh pair
  // changes fastest and the current name slowest. Two of the names differ only in their dash, a
  // hyphen in one and an en dash in the other.
  Json renames = Json::array();
  for (const char* current : kNames) {
    for (const char* remembered : kNames) {
      for (const auto& [head, lens] : kFreshNames) {
        renames.push_back({current, remembered, head, lens});
      }
    }
  }
  return renames;
}

// In steps of a hundredth, and two steps past each end.
Json GradientSamples() {
  Json samples = Json::array();
  // 105 samples, with `t` from -0.02 to 1.02; the one for `i` is at index `i` + 2. A single sample
  // that cannot be rendered throws and ends the whole sweep.
  for (int i = -2; i <= 102; ++i) samples.push_back(SampleDefaultLumaGradient(i * 0.01));
  return samples;
}

Json IlluminanceTexts() {
  // Text `i` belongs to illuminance `i`, which the sweep also returns under "lux".
  Json texts = Json::array();
  for (const double lux : kIlluminances) texts.push_back(FormatLux(lux));
  return texts;
}

Json LumaRanges() {
  // 5 peaks, 3 low ends, 3 high ends and 2 flags make 90 entries. They include limits that are
  // equal or reversed, such as 200 and 100, and peaks of zero and below.
  Json ranges = Json::array();
  for (const double peak : {-1.0, 0.0, 0.5, 850.0, 5000.0}) {
    for (const double low : {0.0, 100.0, 200.0}) {
      for (const double high : {0.0, 100.0, 1000.0}) {
        for (const bool automatic : {false, true}) {
          // "in" lists the flag last, whereas LumaRangeToJson takes it first.
          ranges.push_back({{"in", {peak, low, high, automatic}},
                            {"out", LumaRangeToJson(automatic, peak, low, high)}});
        }
      }
    }
  }
  return ranges;
}

// Every combination of solo flags on up to four projectors.
Json SoloPatterns() {
  Json patterns = Json::array();
  for (int count = 0; count <= 4; ++count) {
    // A count of 0 still has one mask, which yields the empty list. The counts 0 to 4 together
    // give 1 + 2 + 4 + 8 + 16 = 31 patterns.
    for (int mask = 0; mask < 1 << count; ++mask) {
      Json solo = Json::array();
      // Bit `i` of the mask is the flag of projector `i`: mask 5 with three projectors gives true,
      // false, true.
      for (int i = 0; i < count; ++i) solo.push_back((mask >> i & 1) != 0);
      patterns.push_back({{"solo", solo}, {"muted", ReconcileSoloOnNulls(solo)}});
    }
  }
  return patterns;
}

Json GroupNames() {
  const std::vector<std::string> taken_lists[] = {
      {},
      {"Group"},
      {"Stage", "Stage.1"},
      {"Stage", "Stage.2"},
      {"Stage.1"},
      {"Façade", "Group", "Group.1"},
  };
  // 6 lists times 5 wanted names make 30 entries. They cover an empty wish, a wish that already
  // ends in a number, and a list where "Stage.2" is taken but "Stage.1" is free.
  Json names = Json::array();
  for (const std::vector<std::string>& taken : taken_lists) {
    for (const char* wanted : {"", "Group", "Stage", "Stage.1", "Façade"}) {
      names.push_back({{"taken", taken},
                       {"wanted", wanted},
                       {"name", UniqueGroupNameInScratchDocument(taken, wanted)}});
    }
  }
  return names;
}

}  // namespace

Json SampleDefaultLumaGradient(double t) {
  const std::optional<GradientSample> sample = LumaDefaultGradient(t);
  // An empty sample must be caught here, before the lines below read its two colours.
  if (!sample) throw std::runtime_error("the default Luma gradient could not be rendered");
  return {{"rgb", ColourToJson(sample->rgb)}, {"rgb_lut", ColourToJson(sample->rgb_lut)}};
}

Json LumaRangeToJson(bool auto_range, double peak_lux, double min_lux, double max_lux) {
  const LumaDisplayLimits range = LumaDisplayRange(auto_range, peak_lux, min_lux, max_lux);
  return {range.lo, range.hi};
}

Json DisplayDbScan() {
  // Comes first so that a missing catalogue throws before any grid is built. The variable must
  // stay in scope until the result is complete, because the generator gets a bare pointer from it.
  const auto database = RequireSharedCatalogue("no shared database");
  // The generator and the attribute manager's gadgets receive the same object, so both work from
  // the same rows in the same order. The generator's grid reads all four keys with `at`, so
  // renaming or dropping one here makes it throw.
  const Json grids = {{"trs", ThrowRatios()},
                      {"spans", Spans()},
                      {"ratios", ImageRatios()},
                      {"renames", Renames()}};
  return {{"db", GeneratorHookL8("DbScanPg", Json::object(), database.get())},
          {"pg", GeneratorHookL8("GridPg", grids)},
          {"am", AmGadgetsL8("Grid", grids)},
          {"gradient", GradientSamples()},
          {"lux", kIlluminances},
          {"lux_text", IlluminanceTexts()},
          {"ranges", LumaRanges()},
          {"solo", SoloPatterns()},
          {"groups", GroupNames()}};
}

}  // namespace kavel

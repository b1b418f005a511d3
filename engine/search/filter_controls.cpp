/*
 * Translates between the query text and the positions of the brand and lumens controls, in both
 * directions. The choices listed from the catalogue give a brand entry and the upper lumens limit
 * their meaning, so reading a query and writing it back need the same choices. The query text
 * holds the state: a changed control rewrites its own field through SetQueryField.
 */
#include "engine/search/filter_controls.h"

#include <algorithm>
#include <cmath>

#include "engine/search/folded_text.h"

namespace kavel {
namespace {

constexpr double kCapStep = 5000;
constexpr double kLargestCap = 2e9;  // fits an int32

std::int32_t LumensCap(const ProjectorDatabase& database) {
  // Starting from one step gives an empty catalogue a cap of 5000. A brightest model of 12300
  // gives ceil(2.46) * 5000 = 15000.
  double brightest = kCapStep;
  for (const ProjectorRow& model : database.Projectors()) {
    brightest = std::max(brightest, model.LumensNormalISO);
  }
  return static_cast<std::int32_t>(
      std::min(std::ceil(brightest / kCapStep) * kCapStep, kLargestCap));
}

std::int32_t BrandEntry(const std::vector<std::string>& brands, std::string_view name) {
  const auto found = std::ranges::find_if(
      brands, [name](const std::string& brand) { return CompareFolded(brand, name) == 0; });
  return found == brands.end() ? 0 : static_cast<std::int32_t>(found - brands.begin()) + 1;
}

void ShowLumensTest(const NumberTest& test, std::int32_t cap, FilterControls& controls) {
  const auto position = [cap](double lumens) {
    return static_cast<std::int32_t>(std::clamp<double>(lumens, 0, cap));
  };
  // An exact value is no range, so both ends stay where they were.
  if (test.op == CompareOp::kEqual) return;
  // A one-sided test moves only its own end. A test between 3000 and 8000 sets the minimum here
  // and the maximum below.
  const bool is_maximum = test.op == CompareOp::kAtMost || test.op == CompareOp::kBelow;
  (is_maximum ? controls.lumens_max : controls.lumens_min) = position(test.value);
  if (test.op == CompareOp::kBetween) controls.lumens_max = position(test.upper);
}

}  // namespace

FilterChoices ListFilterChoices(const ProjectorDatabase& database) {
  FilterChoices choices{.lumens_cap = LumensCap(database)};
  for (const LookupRow& brand : database.Brands()) {
    if (!brand.Label.empty()) choices.brands.push_back(brand.Label);
  }
  std::ranges::stable_sort(choices.brands,
                           [](const auto& a, const auto& b) { return CompareFolded(a, b) < 0; });
  return choices;
}

FilterControls SyncFilterControls(std::span<const QueryTerm> terms, const FilterChoices& choices) {
  FilterControls controls{.lumens_max = choices.lumens_cap};
  for (const QueryTerm& term : terms) {
    // Comparing keys directly is enough because neither of these two fields has an alias in the
    // field table.
    if (term.key == kBrandKey) {
      controls.brand_entry = BrandEntry(choices.brands, term.value);
    } else if (term.key == kLumensKey) {
      // The fallback is the one that ParseCondition uses for number fields, so the controls and
      // the search read a term alike.
      const CompareOp op = CompareOpFromText(term.op, CompareOp::kAtLeast);
      if (const auto test = ParseNumberTest(term.value, op)) {
        ShowLumensTest(*test, choices.lumens_cap, controls);
      }
    }
  }
  return controls;
}

std::string QueryWithBrand(std::string_view query, const FilterControls& controls,
                           const FilterChoices& choices) {
  const std::int32_t entry = controls.brand_entry;
  const bool chosen = entry > 0 && entry <= std::ssize(choices.brands);
  // Entry 3 picks index 2. For entry 0 or one past the list the value is empty, which only removes
  // the brand from the query.
  return SetQueryField(query, kBrandKey, chosen ? choices.brands[entry - 1] : std::string());
}

std::string QueryWithLumens(std::string_view query, const FilterControls& controls,
                            const FilterChoices& choices) {
  const std::int32_t low = controls.lumens_min;
  const std::int32_t high = std::max(controls.lumens_max, low);
  // The full range means no limit and drops the term. With a cap of 15000, 0 to 15000 leaves
  // nothing, while 2000 to 15000 writes "2000-15000".
  const bool limited = low > 0 || high < choices.lumens_cap;
  return SetQueryField(query, kLumensKey,
                       limited ? std::to_string(low) + "-" + std::to_string(high) : "");
}

}  // namespace kavel

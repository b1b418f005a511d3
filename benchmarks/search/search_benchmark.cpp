/*
 * Times filtering, regrouping and scrolling of search results over a generated catalogue of 5,000
 * models. Each benchmark has a partner registered under the same name plus "/yardstick", and its
 * "allowed" counter is the limit for the ratio of the two. The filter and grouping benchmarks read
 * one opened search state, which is built on first use and not changed afterwards. The list window
 * works on its own copy, because it cuts the results and clears the grouping.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <memory>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/build_folders.h"
#include "host/driver/session.h"
#include "host/driver/window_driver.h"
#include "plugin/search/results_list.h"

namespace kavel {
namespace {

constexpr int kModels = 5000;
constexpr int kBrands = 25;
constexpr int kLensesPerBrand = 24;
// Has to stay below kLensesPerBrand: the difference is the divisor when a model's first lens is
// drawn, and a model's lenses must fit into its brand's block.
constexpr int kLensesPerModel = 12;

// The fixed seed and the plain remainder, instead of a library distribution, give the same
// catalogue on each run, so timings stay comparable.
std::shared_ptr<const ProjectorDatabase> MakeCatalogue() {
  std::mt19937 random(7);
  const auto below = [&random](int limit) { return static_cast<int>(random() % limit); };
  CatalogueTables tables;
  for (int id = 1; id <= kBrands; ++id) {
    tables.Brands.push_back({id, "Maker " + std::to_string(id)});
  }
  // Lenses are numbered in blocks of 24 per brand: the first brand has 1 to 24, the second 25 to
  // 48. The references run from ZL-1001 to ZL-1600.
  for (int id = 1; id <= kBrands * kLensesPerBrand; ++id) {
    const std::string ref = "ZL-" + std::to_string(1000 + id);
    tables.Lenses.push_back({id, ref, ref + " 1.25-1.8:1", "lens_" + ref});
  }
  for (int id = 1; id <= kModels; ++id) {
    const int brand = below(kBrands);
    // Sizes 2 to 6 give matrices from 1280 x 800 to 3840 x 2400.
    const int size = 2 + below(5);
    const std::string name = "Stage " + std::to_string(10000 + below(90000));
    tables.Projectors.push_back({.IdProjector = id,
                                 .IdBrand = brand + 1,
                                 .Label = name,
                                 .Ref = "PX-" + std::to_string(id),
                                 .MatrixH = 640 * size,
                                 .MatrixV = 400 * size,
                                 .Model3DName = "body_" + name,
                                 .LumensNormalISO = 500.0 * (4 + below(90))});
    // Picks a run of twelve lenses inside the brand's block. For brand index 2 the block is 49 to
    // 72; the first lens is 49 to 60, so the last is at most 71.
    const int first_lens = 1 + brand * kLensesPerBrand + below(kLensesPerBrand - kLensesPerModel);
    // Consecutive ranges meet end to end: 0.5 to 0.9, 0.9 to 1.3, and so on up to 4.9 to 5.3.
    for (int i = 0; i < kLensesPerModel; ++i) {
      tables.Relations.push_back({id, first_lens + i, 0.5 + 0.4 * i, 0.9 + 0.4 * i});
    }
  }
  const std::shared_ptr<ProjectorDatabase> database = MakeSharedProjectorDatabase({});
  database->TakeTables(std::move(tables));
  return database;
}

// Callers fetch the state before their timed loops, so opening the catalogue is not measured.
const SearchState& WholeCatalogue() {
  static const SearchState state = [] {
    SearchState opened;
    OpenCatalogue(opened, MakeCatalogue());
    return opened;
  }();
  return state;
}

// The reference of lens 12, in lower case. Models of the first brand start at lens 1 to 12 and
// take twelve in a row, so each of them has this lens.
constexpr std::string_view kWord = "zl-1012";

// The query is parsed once, outside the loop, so that only the filter is timed.
void FilterByWord(benchmark::State& state) {
  const SearchIndex& index = *WholeCatalogue().index;
  const SearchQuery query = ParseQuery(TokenizeQuery(kWord));
  for (auto _ : state) benchmark::DoNotOptimize(index.Filter(query));
  state.counters["allowed"] = 2;
}
BENCHMARK(FilterByWord)->Name("search/filter_by_one_word");

void FindSubstring(benchmark::State& state) {
  std::vector<std::string> texts;
  for (const IndexedModel& model : WholeCatalogue().index->Models()) texts.push_back(model.names);
  for (auto _ : state) {
    for (const std::string& text : texts) benchmark::DoNotOptimize(text.find(kWord));
  }
}
BENCHMARK(FindSubstring)->Name("search/filter_by_one_word/yardstick");

void Regroup(benchmark::State& state) {
  const SearchState& search = WholeCatalogue();
  for (auto _ : state) {
    benchmark::DoNotOptimize(BuildResultTree(search.results, search.tree_controls));
  }
  state.counters["allowed"] = 10;
}
BENCHMARK(Regroup)->Name("search/group_and_sort");

void SortStrings(benchmark::State& state) {
  std::vector<std::string> names;
  for (const IndexedModel& model : WholeCatalogue().index->Models()) names.push_back(model.Name());
  for (auto _ : state) {
    // Each round sorts a fresh copy, since a second sort of the same vector would find it already
    // in order. The copy is part of the measured time.
    std::vector<std::string> sorted = names;
    std::ranges::sort(sorted);
    benchmark::DoNotOptimize(sorted.data());
  }
}
BENCHMARK(SortStrings)->Name("search/group_and_sort/yardstick");

// A window with the list of the first `count` results, scrolled to their middle.
class ListWindow final : public host::GeDialog {
 public:
  explicit ListWindow(std::size_t count) {
    search_.results.resize(count);
    search_.tree_controls.group_levels.clear();  // so that any count shows the same kind of rows
    RebuildResultTree(search_);
    // Stub entry points stand in for the plugin's own, so its start-up does not run; the session
    // still gets its module folder.
    const auto yes = [](auto...) { return true; };
    session_.LinkModule({yes, [] {}, yes}, BuildFolder() / "plugins/kavel");
    Open({.size = {660, 550}});
    host::RunUntilIdle();
    list_.ScrollTo({0, static_cast<int>(count) * 16});
  }

  bool CreateLayout() override {
    return AddUserArea(SEARCH_RESULTS, host::BFH_SCALEFIT | host::BFV_SCALEFIT, list_);
  }

  void TimeWheelSteps(benchmark::State& state) {
    host::WindowDriver window(*this);
    // The notch alternates between -120 and 120, so that the list swings around its middle and
    // does not run into an end however many rounds there are.
    int notch = 120;
    for (auto _ : state) {
      window.Wheel(SEARCH_RESULTS, notch = -notch);
      host::RunTurn();
    }
  }

 private:
  host::Session session_;
  // Must be declared before the list, whose initializer uses it.
  SearchState search_ = WholeCatalogue();
  ResultsListArea list_{search_};
};

void WheelInLongList(benchmark::State& state) {
  ListWindow(kModels).TimeWheelSteps(state);
  // Fifty times the rows may cost at most a fifth more per wheel step.
  state.counters["allowed"] = 1.2;
}
BENCHMARK(WheelInLongList)->Name("search/wheel_step");

void WheelInShortList(benchmark::State& state) {
  ListWindow(100).TimeWheelSteps(state);
}
BENCHMARK(WheelInShortList)->Name("search/wheel_step/yardstick");

}  // namespace
}  // namespace kavel

// Prints a line for each measured operation and its yardstick from the same run: both times, their
// ratio and the allowed ratio. The exit code is 1 if a ratio exceeds its limit.
//
// An operation "X" has its yardstick in "X/yardstick" and its limit in the counter "allowed". A
// measurement that is not a time (bytes, say) reports both values in the counters "measured" and
// "yardstick" instead.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>
#include <map>
#include <string>

namespace {

// Why the run failed, or null. Since version 1.8, the library has other names for it.
template <class Run>
const std::string* ErrorOf(const Run& run) {
  if constexpr (requires { run.skip_message; }) {
    return run.skipped ? &run.skip_message : nullptr;
  } else {
    return run.error_occurred ? &run.error_message : nullptr;
  }
}

class RatioReporter : public benchmark::BenchmarkReporter {
 public:
  bool ReportContext(const Context&) override { return true; }

  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs) {
      if (run.run_type != Run::RT_Iteration) continue;
      if (const std::string* error = ErrorOf(run)) {
        std::printf("%s: %s\n", run.benchmark_name().c_str(), error->c_str());
        failed_ = true;
        continue;
      }
      const double nanoseconds =
          run.GetAdjustedRealTime() * 1e9 / benchmark::GetTimeUnitMultiplier(run.time_unit);
      Result& result = results_[run.run_name.function_name];
      // Keep the fastest repetition, which had the least noise.
      result.time = result.time == 0 ? nanoseconds : std::min(result.time, nanoseconds);
      for (const auto& [name, counter] : run.counters) result.counters[name] = counter.value;
    }
  }

  // Returns false if a benchmark failed or exceeded its limit.
  bool Print() const {
    bool within = !failed_;
    std::printf("%-36s %14s %14s %8s %8s\n", "", "measured", "yardstick", "ratio", "allowed");
    for (const auto& [name, result] : results_) {
      const auto allowed = result.counters.find("allowed");
      if (allowed == result.counters.end()) continue;
      const auto [measured, yardstick, unit] = Pair(name, result);
      const double ratio = yardstick > 0 ? measured / yardstick : 0;
      const bool good = yardstick > 0 && ratio <= allowed->second;
      within = within && good;
      std::printf("%-36s %11.4g %s %11.4g %s %8.3g %8.3g%s\n", name.c_str(), measured, unit,
                  yardstick, unit, ratio, allowed->second,
                  good            ? ""
                  : yardstick > 0 ? "  over"
                                  : "  has no yardstick");
    }
    return within;
  }

 private:
  struct Result {
    double time = 0;
    std::map<std::string, double> counters;
  };
  struct Compared {
    double measured;
    double yardstick;
    const char* unit;
  };

  Compared Pair(const std::string& name, const Result& result) const {
    const auto measured = result.counters.find("measured");
    if (measured != result.counters.end()) {
      return {measured->second, result.counters.at("yardstick"), "  "};
    }
    const auto yardstick = results_.find(name + "/yardstick");
    return {result.time, yardstick == results_.end() ? 0 : yardstick->second.time, "ns"};
  }

  std::map<std::string, Result> results_;
  bool failed_ = false;
};

}  // namespace

int main(int argc, char** argv) {
  benchmark::Initialize(&argc, argv);
  RatioReporter reporter;
  benchmark::RunSpecifiedBenchmarks(&reporter);
  return reporter.Print() ? 0 : 1;
}

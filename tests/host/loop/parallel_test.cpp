/*
 * Checks that a parallel loop calls its body once per index, in order with one worker, and not at
 * all when a fault stops it.
 */
#include "host/loop/parallel.h"

#include <gtest/gtest.h>

#include <atomic>
#include <numeric>
#include <vector>

#include "host/system/faults.h"

namespace host {
namespace {

TEST(ParallelFor, CallsEveryIndexOnceAlsoWhenNested) {
  for (const int workers : {0, 1, 3}) {
    SetWorkerCount(workers);
    // Atomic, since several workers may count at once; ten outer times a hundred inner calls cover
    // all 1000 indices.
    std::vector<std::atomic<int>> calls(1000);
    EXPECT_TRUE(ParallelFor(0, 10, [&](std::int64_t outer) {
      ParallelFor(100 * outer, 100 * outer + 100, [&](std::int64_t i) { ++calls[i]; });
    }));
    for (const auto& count : calls) EXPECT_EQ(count, 1) << workers << " workers";
  }
  // The setting outlasts the test, so it is put back.
  SetWorkerCount(0);
}

TEST(ParallelFor, OneWorkerKeepsTheOrder) {
  SetWorkerCount(1);
  std::vector<std::int64_t> order;
  EXPECT_TRUE(ParallelFor(5, 500, [&](std::int64_t i) { order.push_back(i); }));
  SetWorkerCount(0);
  // The end is exclusive: 500 - 5 = 495 calls.
  std::vector<std::int64_t> expected(495);
  std::iota(expected.begin(), expected.end(), 5);
  EXPECT_EQ(order, expected);
}

TEST(ParallelFor, CallsNothingWhenItCannotRun) {
  MakeFail(Fault::kParallelLoop);
  bool called = false;
  EXPECT_FALSE(ParallelFor(0, 3, [&](std::int64_t) { called = true; }));
  EXPECT_FALSE(called);
  MakeNothingFail();
}

}  // namespace
}  // namespace host

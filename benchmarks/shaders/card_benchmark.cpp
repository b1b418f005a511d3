// Rendering the default test card, compared with sampling each of its pixels, and building it
// again, compared with building it for the first time.
#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "engine/card/card_builder.h"
#include "engine/card/card_sampler.h"
#include "host/loop/parallel.h"
#include "plugin/base/label_font.h"
#include "plugin/shaders/card_container.h"
#include "plugin/shaders/test_card.h"

namespace {
// Atomic because operator new can be called from several threads at once.
std::atomic<long> allocations = 0;
}  // namespace

// Replaces the global allocation function for the whole program. The default array form calls this
// one, so arrays are counted too. The matching deletes are replaced as well, since memory from
// malloc has to go back through free.
void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
  std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
  operator delete(memory);
}

namespace kavel {
namespace {

constexpr CardRenderRequest kRequest = {.width = 1920, .height = 1080, .encodeSrgb = true};

host::BaseContainer DefaultContainer() {
  host::BaseContainer data;
  StoreTestCardSettings({}, data);
  return data;
}

BuiltTestCard DefaultCard() {
  return BuildTestCard(DefaultContainer(), nullptr, true);
}

// The card and the bitmap are made before the loop, so only rendering is timed. The worker count
// is not restored afterwards; each caller therefore passes the one it needs.
void RenderOn(benchmark::State& state, int workers) {
  const BuiltTestCard card = DefaultCard();
  const auto bitmap = host::BaseBitmap::Alloc(kRequest.width, kRequest.height);
  host::SetWorkerCount(workers);
  for (auto _ : state) {
    if (!RenderCardToBitmap(card, *bitmap, kRequest, nullptr)) state.SkipWithError("no picture");
  }
}

void Render(benchmark::State& state, int workers, double allowed) {
  RenderOn(state, workers);
  state.counters["allowed"] = allowed;
}

// Samples at pixel centres, hence the added 0.5, in a plain loop on the calling thread. This is
// the least work a render of the same size has to do.
void SampleEachPixel(benchmark::State& state) {
  const BuiltTestCard card = DefaultCard();
  for (auto _ : state) {
    for (int y = 0; y < kRequest.height; ++y) {
      for (int x = 0; x < kRequest.width; ++x) {
        benchmark::DoNotOptimize(SampleCardPoint(card, card.layout, {x + 0.5, y + 0.5, 1}));
      }
    }
  }
}

// Fewer allocations than rows means that there are none per pixel.
void AllocationsPerRow(benchmark::State& state) {
  // The result is dropped on purpose. RenderOn builds the card again inside the counted span, and
  // this earlier build keeps first-time allocations out of the count.
  DefaultCard();
  const long before = allocations;
  RenderOn(state, 1);
  state.counters["measured"] = static_cast<double>(allocations - before);
  state.counters["yardstick"] = kRequest.height;
  state.counters["allowed"] = 1;
}

void BuildAgain(benchmark::State& state) {
  const host::BaseContainer data = DefaultContainer();
  // Makes sure that a first build has happened, so that the loop times only repeated ones.
  DefaultCard();
  for (auto _ : state) benchmark::DoNotOptimize(BuildTestCard(data, nullptr, true));
  state.counters["allowed"] = 0.05;
}

// Each round has a new CardBuilder, which cannot reuse what an earlier one held. The font is
// loaded before the loop and is not timed.
void BuildFirst(benchmark::State& state) {
  const std::string font = LoadLabelFont();
  for (auto _ : state) benchmark::DoNotOptimize(CardBuilder(font, {}).Build({}, {}, true));
}

BENCHMARK_CAPTURE(Render, one, 1, 1.1)->Name("card/render");
BENCHMARK(SampleEachPixel)->Name("card/render/yardstick");
// Wall-clock time is needed here, as the CPU time of the calling thread would leave out the other
// workers. The limit of 0.25 asks for at least a fourfold gain from eight workers.
BENCHMARK_CAPTURE(Render, eight, 8, 0.25)->Name("card/render_8_workers")->UseRealTime();
BENCHMARK_CAPTURE(RenderOn, one, 1)->Name("card/render_8_workers/yardstick");
// The allocation count covers the whole run, so a single iteration keeps it to one picture.
BENCHMARK(AllocationsPerRow)->Name("card/allocations_per_row")->Iterations(1);
BENCHMARK(BuildAgain)->Name("card/build_again");
BENCHMARK(BuildFirst)->Name("card/build_again/yardstick");

}  // namespace
}  // namespace kavel

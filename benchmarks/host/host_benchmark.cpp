#include <benchmark/benchmark.h>

#include <unordered_map>

#include "host/scene/document.h"

namespace host {
namespace {

void ScratchDocument(benchmark::State& state) {
  for (auto _ : state) {
    const Owned<BaseDocument> document = BaseDocument::Alloc();
    document->InsertObject(BaseObject::Alloc(Onull));
    document->ExecutePasses();
  }
  // Usually 4.8 to 5.3. What exceeds the yardstick is spread thinly over the class registry, the
  // leak counters, the container and the evaluation.
  state.counters["allowed"] = 6;
}
BENCHMARK(ScratchDocument)->Name("host/scratch_document");

// The minimal allocations for such a document: the document, the object and their link identities.
void ScratchDocumentYardstick(benchmark::State& state) {
  for (auto _ : state) {
    for (const std::size_t size :
         {sizeof(BaseDocument), sizeof(BaseObject), sizeof(NodeIdentity)}) {
      benchmark::DoNotOptimize(std::make_unique<char[]>(size));
    }
  }
}
BENCHMARK(ScratchDocumentYardstick)->Name("host/scratch_document/yardstick");

// As many parameters as a projector has, with similar ids.
constexpr std::int32_t kParameters = 200;
std::int32_t IdOf(std::int32_t i) {
  return i / 20 * 1000 + i % 20;
}

template <class Read>
void LookUp(benchmark::State& state, const Read& read) {
  std::vector<std::int32_t> ids;
  for (std::int32_t i = 0; i < kParameters; ++i) ids.push_back(IdOf(i * 67 % kParameters));
  for (auto _ : state) {
    double sum = 0;
    for (const std::int32_t id : ids) sum += read(id);
    benchmark::DoNotOptimize(sum);
  }
  state.SetItemsProcessed(state.iterations() * kParameters);
}

void ContainerLookup(benchmark::State& state) {
  BaseContainer data;
  for (std::int32_t i = 0; i < kParameters; ++i) data.SetData(IdOf(i), 0.5 * i);
  LookUp(state, [&](std::int32_t id) { return data.GetFloat(id); });
  state.counters["allowed"] = 3;
}
BENCHMARK(ContainerLookup)->Name("host/container_lookup");

void ContainerLookupYardstick(benchmark::State& state) {
  std::unordered_map<std::int32_t, double> data;
  for (std::int32_t i = 0; i < kParameters; ++i) data[IdOf(i)] = 0.5 * i;
  LookUp(state, [&](std::int32_t id) { return data.find(id)->second; });
}
BENCHMARK(ContainerLookupYardstick)->Name("host/container_lookup/yardstick");

}  // namespace
}  // namespace host

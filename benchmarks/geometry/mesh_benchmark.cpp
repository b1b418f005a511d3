// Building a projector's body with its lens, compared with copying the finished arrays.
#include <benchmark/benchmark.h>

#include "engine/geometry/body_mesh.h"
#include "engine/geometry/lens_mesh.h"

namespace kavel {
namespace {

// Builds a body of fixed size and a default lens from scratch in each round, while the yardstick
// builds them once and then copies their vertices, coordinates, faces and materials.
void BodyWithLens(benchmark::State& state) {
  for (auto _ : state) {
    benchmark::DoNotOptimize(BuildBodyMesh(0.8, 0.4, 1.1));
    benchmark::DoNotOptimize(BuildLensGeometry({}));
  }
  state.counters["allowed"] = 20;
}

void BodyWithLensYardstick(benchmark::State& state) {
  const ModelMesh body = BuildBodyMesh(0.8, 0.4, 1.1);
  const ModelMesh lens = BuildLensGeometry({}).mesh;
  // Copies by value, so each array is allocated and filled anew; passing on its address keeps the
  // compiler from dropping the copy.
  const auto copy = [](const auto& array) {
    auto copied = array;
    benchmark::DoNotOptimize(copied.data());
  };
  for (auto _ : state) {
    for (const ModelMesh* mesh : {&body, &lens}) {
      copy(mesh->vertices);
      copy(mesh->uvs);
      copy(mesh->faces);
      copy(mesh->faceMaterials);
    }
  }
}

BENCHMARK(BodyWithLens)->Name("geometry/body_with_lens");
BENCHMARK(BodyWithLensYardstick)->Name("geometry/body_with_lens/yardstick");

}  // namespace
}  // namespace kavel

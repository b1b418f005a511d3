// Loading a large catalogue, its memory use, and row look-ups.
#include <benchmark/benchmark.h>
#include <malloc.h>
#include <sqlite3.h>

#include <charconv>
#include <cmath>
#include <cstring>
#include <stdexcept>
#include <string>
#include <unordered_map>

#include "engine/base/number_text.h"
#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/storage/catalogue_file.h"
#include "engine/catalogue/storage/schema.h"
#include "engine/catalogue/storage/sqlite_statement.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

// Measures a generated catalogue of 5000 projectors, 2000 lenses and 60,000 relations against
// plainer work on the same data. LargeCatalogue writes the file once and the benchmarks share it.
// Load and Memory open a ProjectorDatabase of their own, StepThroughRows reads the rows through
// bare statements, and the look-up benchmarks use the instance held by Loaded. The look-ups rely
// on ids that run from 1 without gaps and on the way AddRelations pairs projectors with lenses, so
// a change to the generators must be carried into them.
constexpr int kProjectors = 5000;
constexpr int kLenses = 2000;
constexpr int kRelationsOfEach = 12;
constexpr int kPolygonPoints = 60;

void Run(sqlite3* database, const std::string& sql) {
  if (sqlite3_exec(database, sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) {
    throw std::runtime_error(sqlite3_errmsg(database));
  }
}

// Writes the corners of a regular polygon as a JSON array of x and y pairs. The seed sets the
// radius in 100 steps from 0.6 to 0.699, so seed 250 gives 0.65 and neighbouring relations get
// different texts.
std::string Polygon(int seed) {
  std::string text = "[";
  for (int i = 0; i < kPolygonPoints; ++i) {
    const double angle = i * 2 * M_PI / kPolygonPoints;
    const double radius = 0.6 + 0.001 * (seed % 100);
    text += (i == 0 ? "{\"x\":" : ",{\"x\":") + ShortNumberText(radius * std::cos(angle)) +
            ",\"y\":" + ShortNumberText(radius * std::sin(angle)) + "}";
  }
  return text + "]";
}

// Multiplying by 7919, which shares no factor with 100,000, gives distinct references in scattered
// order: rows 1, 2 and 13 become PJ-7919, PJ-15838 and PJ-2947. Sorting by Ref therefore has real
// work to do.
void AddProjectors(sqlite3* database) {
  for (int i = 1; i <= kProjectors; ++i) {
    const std::string id = std::to_string(i);
    Run(database,
        "INSERT INTO Projectors (IdProjector, IdBrand, Label, Ref, MatrixH, MatrixV, Width, Height,"
        "Depth, Model3DName, IdChipTechnology, IdLampType, LumensNormalISO, Weight) VALUES (" +
            id + ", " + std::to_string(i % 50 + 1) + ", 'Large venue projector " + id + "', 'PJ-" +
            std::to_string(i * 7919 % 100000) + "', 1920, 1200, 0.58, 0.21, 0.71, 'body_" + id +
            "', 1, 1, 12000, 28.5)");
  }
}

void AddLenses(sqlite3* database) {
  for (int i = 1; i <= kLenses; ++i) {
    const std::string id = std::to_string(i);
    Run(database, "INSERT INTO Lenses (IdLens, Ref, Label, Model3DName, IdBrand, Weight) VALUES (" +
                      id + ", 'ET-" + id + "', 'Zoom lens " + id + "', 'lens_" + id + "', 1, 3.2)");
  }
}

void AddRelations(sqlite3* database) {
  SqliteStatement insert(
      database,
      "INSERT INTO Relations VALUES (?, ?, 0.8, 1.2, '(L-0,0475)/(0,6842*L+0,0113)',"
      "'(L-0,0512)/(0,9641*L+0,0113)', NULL, NULL, ?, 0, 0, 0, 1, 5, 7)");
  for (int i = 0; i < kProjectors * kRelationsOfEach; ++i) {
    const std::string polygon = Polygon(i);
    insert.Reset();
    insert.Bind(1, std::int64_t{i / kRelationsOfEach + 1});
    // Twelve consecutive lenses, starting 31 further on for the next projector and wrapping after
    // 2000. For i = 25 this is projector 3 with lens (2 * 31 + 1) % 2000 + 1 = 64. No pair occurs
    // twice.
    insert.Bind(2, std::int64_t{(i / kRelationsOfEach * 31 + i % kRelationsOfEach) % kLenses + 1});
    insert.Bind(3, polygon);
    insert.Step();
    // Step reports whether there is a row, and an insert yields none, so the result code has to
    // tell success from failure.
    if (insert.Code() != SQLITE_DONE) throw std::runtime_error(sqlite3_errmsg(database));
  }
}

// Created on first use and removed at exit.
const std::filesystem::path& LargeCatalogue() {
  // Constructed before the path and before the database in Loaded, hence destroyed after both: the
  // folder outlives its readers.
  static const ScratchFolder folder;
  static const std::filesystem::path path = [] {
    const std::filesystem::path file = folder.Path() / "projectors.db";
    if (std::string error; !CreateEmptyCatalogue(file, &error)) throw std::runtime_error(error);
    sqlite3* database = nullptr;
    sqlite3_open(file.c_str(), &database);
    Run(database, "PRAGMA synchronous = OFF; BEGIN");
    AddProjectors(database);
    AddLenses(database);
    AddRelations(database);
    Run(database, "COMMIT");
    sqlite3_close(database);
    return file;
  }();
  return path;
}

void Load(benchmark::State& state) {
  const std::filesystem::path& path = LargeCatalogue();
  for (auto _ : state) {
    ProjectorDatabase database(path);
    if (!database.Open()) state.SkipWithError(database.Error().c_str());
    benchmark::DoNotOptimize(database.Relations().data());
  }
  state.counters["allowed"] = 2;
}
BENCHMARK(Load)->Name("catalogue/loading")->Unit(benchmark::kMillisecond);

// Tries to read a number at the current position and moves on one character where that fails. In
// {"x":0.6 the first five characters fail, then 0.6 is read whole. The text must not be null.
double SumOfNumbers(const char* text) {
  const char* const end = text + std::strlen(text);
  double sum = 0;
  while (text != end) {
    double value = 0;
    const auto read = std::from_chars(text, end, value);
    sum += value;
    text = read.ec == std::errc() ? read.ptr : text + 1;
  }
  return sum;
}

void StepThroughRows(benchmark::State& state) {
  const std::filesystem::path& path = LargeCatalogue();
  for (auto _ : state) {
    const DatabaseHandle database = OpenDatabaseHandle(path);
    double sum = 0;
    for (const char* sql : {"SELECT * FROM Projectors ORDER BY Ref",
                            "SELECT * FROM Lenses ORDER BY COALESCE(Ref, Label)"}) {
      SqliteStatement statement(database.get(), sql);
      while (statement.Step()) sum += 1;
    }
    SqliteStatement relations(database.get(),
                              "SELECT * FROM Relations ORDER BY IdProjector, IdLens");
    while (relations.Step()) {
      // Column 8, counted from 0, holds the polygon that AddRelations binds as its third
      // parameter, so it is not null here.
      sum += SumOfNumbers(reinterpret_cast<const char*>(sqlite3_column_text(relations.get(), 8)));
    }
    benchmark::DoNotOptimize(sum);
  }
}
BENCHMARK(StepThroughRows)->Name("catalogue/loading/yardstick")->Unit(benchmark::kMillisecond);

// Adds up the least the records could occupy. Padding, string headers, spare capacity and indexes
// are left out, so the heap figure it is set beside in Memory should be larger.
std::size_t BytesHeld(const ProjectorDatabase& database) {
  // The size of the records' fixed fields; strings and lists are counted by their contents.
  constexpr std::size_t kProjectorNumbers = 21 * sizeof(double) + 11 * sizeof(std::int32_t) + 1;
  constexpr std::size_t kLensNumbers = 4 * sizeof(double) + 4 * sizeof(std::int32_t);
  // 48 + 12 + 1 = 61 bytes, or 3,660,000 for the 60,000 relations before their texts and points.
  constexpr std::size_t kRelationNumbers = 6 * sizeof(double) + 3 * sizeof(std::int32_t) + 1;
  std::size_t bytes = 0;
  for (const ProjectorRow& row : database.Projectors()) {
    bytes += kProjectorNumbers + row.Label.size() + row.Ref.size() + row.Model3DName.size() +
             row.IdChipTechnology.size() + row.IdLampType.size();
  }
  for (const LensRow& row : database.Lenses()) {
    bytes += kLensNumbers + row.Ref.size() + row.Label.size() + row.Model3DName.size();
  }
  for (const RelationRow& row : database.Relations()) {
    bytes += kRelationNumbers + row.FormulaRatioLWSW.size() + row.FormulaRatioLTSW.size() +
             row.FormulaRatioLWL.size() + row.FormulaRatioLTL.size() +
             row.ImageCirclePolygon.size() + row.ImageCirclePoints.size() * sizeof(Point2);
  }
  return bytes;
}

std::size_t BytesInUse() {
  const struct mallinfo2 heap = mallinfo2();
  // glibc counts large blocks that it maps separately in hblkhd and not in uordblks, so both are
  // needed.
  return heap.uordblks + heap.hblkhd;
}

void Memory(benchmark::State& state) {
  const std::filesystem::path& path = LargeCatalogue();
  for (auto _ : state) {
    const std::size_t before = BytesInUse();
    ProjectorDatabase database(path);
    if (!database.Open()) state.SkipWithError(database.Error().c_str());
    // Read while the database is still alive; once it is destroyed, the difference would no longer
    // show its records.
    state.counters["measured"] = static_cast<double>(BytesInUse() - before);
    state.counters["yardstick"] = static_cast<double>(BytesHeld(database));
  }
  state.counters["allowed"] = 2;
}
BENCHMARK(Memory)->Name("catalogue/memory_bytes")->Iterations(1);

const ProjectorDatabase& Loaded() {
  static ProjectorDatabase database(LargeCatalogue());
  if (!database.Loaded()) database.Open();
  return database;
}

// Looks the ids up in a scattered order, to defeat prefetching.
template <class Find>
void FindAll(benchmark::State& state, const Find& find) {
  std::int32_t id = 1;
  for (auto _ : state) {
    // Stays within 1 to kProjectors, which lets the yardsticks dereference what they find without
    // a check. The sequence begins 49, 1825, 2537.
    id = (id * 37 + 11) % kProjectors + 1;
    benchmark::DoNotOptimize(find(id));
  }
}

void FindProjector(benchmark::State& state) {
  const ProjectorDatabase& database = Loaded();
  FindAll(state, [&](std::int32_t id) { return database.FindProjector(id); });
  state.counters["allowed"] = 2;
}
BENCHMARK(FindProjector)->Name("catalogue/find_projector");

void HashLookUp(benchmark::State& state) {
  std::unordered_map<std::int32_t, const ProjectorRow*> rows;
  for (const ProjectorRow& row : Loaded().Projectors()) rows[row.IdProjector] = &row;
  FindAll(state, [&](std::int32_t id) { return rows.find(id)->second; });
}
BENCHMARK(HashLookUp)->Name("catalogue/find_projector/yardstick");

// Asks for the first lens that AddRelations gives the projector, such as lens 63 for projector 3,
// so the pair exists.
void FindRelation(benchmark::State& state) {
  const ProjectorDatabase& database = Loaded();
  FindAll(state,
          [&](std::int32_t id) { return database.FindRelation(id, (id - 1) * 31 % kLenses + 1); });
  state.counters["allowed"] = 2;
}
BENCHMARK(FindRelation)->Name("catalogue/find_relation");

void PairLookUp(benchmark::State& state) {
  // Packs both ids into one key, the projector in the upper half. The parameters have 64 bits
  // because a 32-bit id cannot be shifted by 32.
  const auto key = [](std::int64_t projector, std::int64_t lens) { return projector << 32 | lens; };
  std::unordered_map<std::int64_t, const RelationRow*> rows;
  for (const RelationRow& row : Loaded().Relations()) rows[key(row.IdProjector, row.IdLens)] = &row;
  FindAll(state,
          [&](std::int32_t id) { return rows.find(key(id, (id - 1) * 31 % kLenses + 1))->second; });
}
BENCHMARK(PairLookUp)->Name("catalogue/find_relation/yardstick");

}  // namespace
}  // namespace kavel

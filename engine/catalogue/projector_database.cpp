/*
 * Keeps a projector catalogue in memory and answers lookups by id, by projector and lens pair, and
 * by model name. Open reads the tables from the file and TakeTables accepts them ready-made; both
 * clear the old state first and build the indexes afterwards, and lookups find nothing until one
 * of them has succeeded. Indexes hold row positions, not rows, so the tables must not change once
 * indexed. The pointers that lookups return lead into those tables and become invalid at the next
 * Open or TakeTables.
 */
#include "engine/catalogue/projector_database.h"

#include <algorithm>

#include "engine/base/build_folders.h"
#include "engine/catalogue/derived_values.h"
#include "engine/catalogue/model_cache.h"
#include "engine/catalogue/storage/catalogue_file.h"
#include "engine/catalogue/storage/catalogue_loader.h"
#include "engine/catalogue/storage/pinned_file.h"

namespace kavel {
namespace {

// Packs the projector into the high 32 bits and the lens into the low 32: (2, 3) gives 8589934595,
// while (3, 2) gives a different key, so argument order matters. The casts to uint32 prevent sign
// extension; without one, a lens of -1 would set all the projector's bits as well.
std::uint64_t PairKey(std::int32_t projector, std::int32_t lens) {
  return static_cast<std::uint64_t>(static_cast<std::uint32_t>(projector)) << 32 |
         static_cast<std::uint32_t>(lens);
}

// Maps each key to one row position. If a key occurs twice, the later row replaces the earlier
// one.
template <class Index, class Row, class KeyOf>
void IndexUnique(Index& index, const std::vector<Row>& table, KeyOf key_of) {
  index.reserve(table.size());
  for (std::uint32_t p = 0; p < table.size(); ++p) index[key_of(table[p])] = p;
}

// Collects all positions for a key, in table order. It appends, so filling an index that is not
// empty would list rows twice.
template <class Index, class Row, class KeyOf>
void IndexList(Index& index, const std::vector<Row>& table, KeyOf key_of) {
  for (std::uint32_t p = 0; p < table.size(); ++p) index[key_of(table[p])].push_back(p);
}

// Uses find, not operator[], so that an unknown key gives null and adds no entry.
template <class Index, class Row, class Key>
const Row* FindRow(const Index& index, const std::vector<Row>& table, const Key& key) {
  const auto found = index.find(key);
  return found == index.end() ? nullptr : &table[found->second];
}

// The vector belongs to the caller, but its pointers lead into `table`. An unknown key gives an
// empty vector.
template <class Index, class Row, class Key>
std::vector<const Row*> RowsOf(const Index& index, const std::vector<Row>& table, const Key& key) {
  std::vector<const Row*> rows;
  const auto found = index.find(key);
  if (found == index.end()) return rows;
  rows.reserve(found->second.size());
  for (const std::uint32_t p : found->second) rows.push_back(&table[p]);
  return rows;
}

}  // namespace

ProjectorDatabase::ProjectorDatabase(std::filesystem::path path)
    : path_(std::move(path)),
      models_(std::make_shared<ModelCache>()),
      derived_(std::make_unique<DerivedValues>()) {}

// Defined here, where PinnedFile and DerivedValues are complete types, because a unique_ptr needs
// the full type to destroy its object.
ProjectorDatabase::~ProjectorDatabase() = default;

// Does not read the file; the caller still has to call Open.
std::shared_ptr<ProjectorDatabase> MakeSharedProjectorDatabase(const std::filesystem::path& path) {
  return std::make_shared<ProjectorDatabase>(path);
}

std::filesystem::path ProjectorDatabase::DefaultPath() {
  return BuildFolder() / "data" / "db" / "projectors.db";
}

// The old contents are gone even if loading fails. LoadCatalogue needs `file_` to be set, and
// BuildIndexes needs the tables. `loaded_` is set last, so it is true only when tables and indexes
// are both in place.
bool ProjectorDatabase::Open() {
  Clear();
  file_ = std::make_unique<PinnedFile>(path_);
  if (!LoadCatalogue()) return false;
  BuildIndexes();
  ReadProjectorsManifest(ManifestPathFor(path_), manifest_);
  loaded_ = true;
  return true;
}

bool ProjectorDatabase::LoadCatalogue() {
  if (const DatabaseHandle handle = file_->Connect(&error_)) {
    try {
      schema_ = BeginCatalogueRead(handle.get());
      // Checked before the tables are read, so a catalogue with another major version is never
      // interpreted. `schema_` keeps the version that was found, and the early return preserves
      // kOtherSchema from the file check below.
      if (schema_.major != kReadableSchema) {
        state_ = kOtherSchema;
        error_ = "unsupported catalogue schema " + FormatSchemaVersion(schema_);
        return false;
      }
      tables_ = ReadCatalogueTables(handle.get());
      return true;
    } catch (const CatalogueReadError& failure) {
      // The version may already be stored when reading the tables fails, so it is reset. `tables_`
      // is still empty, as it is assigned only after a complete read.
      schema_ = {};
      error_ = failure.what();
    }
  }
  // Reached when connecting fails or a read error was caught. With an error_code, exists returns
  // false instead of throwing if the path cannot be examined.
  std::error_code unknown;
  const bool exists = std::filesystem::exists(path_, unknown);
  state_ = exists && !HasSQLiteHeader(path_) ? kUnreadable : kMissing;
  return false;
}

// Sets the state to kLoaded in advance, so each failing path in LoadCatalogue has to set its own.
// The model cache is left alone, which keeps mesh pointers from GetModel3D valid.
void ProjectorDatabase::Clear() {
  state_ = kLoaded;
  error_.clear();
  schema_ = {};
  loaded_ = false;
  manifest_ = {};
  tables_ = {};
  indexes_ = {};
  derived_ = std::make_unique<DerivedValues>();
}

// Leaves `file_` as it is and reads no manifest. Taking the tables by value keeps them intact
// while Clear empties the members.
void ProjectorDatabase::TakeTables(CatalogueTables tables) {
  Clear();
  tables_ = std::move(tables);
  BuildIndexes();
  loaded_ = true;
}

// Must start from empty indexes, which both callers ensure by calling Clear first. Every table has
// to be in its final place by now, since only positions are recorded.
void ProjectorDatabase::BuildIndexes() {
  const auto id = [](const LookupRow& row) { return row.Id; };
  const auto pair = [](const auto& row) { return PairKey(row.IdProjector, row.IdLens); };
  const auto projector = [](const auto& row) { return row.IdProjector; };
  const auto accessory = [](const auto& row) { return row.IdAccessory; };
  const CatalogueTables& t = tables_;
  Indexes& i = indexes_;
  IndexUnique(i.BrandById, t.Brands, id);
  IndexUnique(i.SerieById, t.Series, [](const SerieRow& row) { return row.IdSerie; });
  IndexUnique(i.ChassisColorById, t.ChassisColor, id);
  IndexUnique(i.LensMountingById, t.LensMounting, id);
  IndexUnique(i.ChipTechnologyById, t.ChipTechnology, id);
  IndexUnique(i.LampTypeById, t.LampType, id);
  IndexUnique(i.LensTypeById, t.LensType, id);
  IndexUnique(i.AccessoryTypeById, t.AccessoryType, id);
  IndexUnique(i.FrameTypeById, t.FrameType, id);
  IndexUnique(i.ProjectorById, t.Projectors, projector);
  IndexUnique(i.LensById, t.Lenses, [](const LensRow& row) { return row.IdLens; });
  // Relations are indexed by pair and also listed by projector and by lens. If a pair occurs
  // twice, FindRelation returns the later row, while the lists keep both.
  IndexUnique(i.RelationByPair, t.Relations, pair);
  IndexList(i.ProjectorsByBrand, t.Projectors, [](const auto& row) { return row.IdBrand; });
  IndexList(i.RelationsByProjector, t.Relations, projector);
  IndexList(i.RelationsByLens, t.Relations, [](const auto& row) { return row.IdLens; });
  IndexUnique(i.AccessoryById, t.Accessories, accessory);
  IndexList(i.RelationAccessoriesByPair, t.RelationAccessories, pair);
  IndexList(i.ProjectorAccessoriesByProjector, t.ProjectorAccessories, projector);
  IndexUnique(i.AccessoryFrameByAccessory, t.AccessoryFrame, accessory);
  IndexList(i.ConflictsByPair, t.RelationAccessoryConflict, pair);
  IndexUnique(i.PbrMaterialById, t.PbrMaterial, [](const auto& row) { return row.IdPbrMaterial; });
  IndexList(i.Model3DMaterialsByName, t.Model3DMaterial,
            [](const auto& row) { return row.Model3DName; });
}

const LookupRow* ProjectorDatabase::FindBrand(std::int32_t id) const {
  return FindRow(indexes_.BrandById, tables_.Brands, id);
}
const SerieRow* ProjectorDatabase::FindSerie(std::int32_t id) const {
  return FindRow(indexes_.SerieById, tables_.Series, id);
}
const LookupRow* ProjectorDatabase::FindChassisColor(std::int32_t id) const {
  return FindRow(indexes_.ChassisColorById, tables_.ChassisColor, id);
}
const LookupRow* ProjectorDatabase::FindLensMounting(std::int32_t id) const {
  return FindRow(indexes_.LensMountingById, tables_.LensMounting, id);
}
const LookupRow* ProjectorDatabase::FindChipTechnology(std::int32_t id) const {
  return FindRow(indexes_.ChipTechnologyById, tables_.ChipTechnology, id);
}
const LookupRow* ProjectorDatabase::FindLampType(std::int32_t id) const {
  return FindRow(indexes_.LampTypeById, tables_.LampType, id);
}
const LookupRow* ProjectorDatabase::FindLensType(std::int32_t id) const {
  return FindRow(indexes_.LensTypeById, tables_.LensType, id);
}
const LookupRow* ProjectorDatabase::FindFrameType(std::int32_t id) const {
  return FindRow(indexes_.FrameTypeById, tables_.FrameType, id);
}
const LookupRow* ProjectorDatabase::FindAccessoryType(std::int32_t id) const {
  return FindRow(indexes_.AccessoryTypeById, tables_.AccessoryType, id);
}
const ProjectorRow* ProjectorDatabase::FindProjector(std::int32_t id) const {
  return FindRow(indexes_.ProjectorById, tables_.Projectors, id);
}
const LensRow* ProjectorDatabase::FindLens(std::int32_t id) const {
  return FindRow(indexes_.LensById, tables_.Lenses, id);
}
const RelationRow* ProjectorDatabase::FindRelation(std::int32_t projector,
                                                   std::int32_t lens) const {
  return FindRow(indexes_.RelationByPair, tables_.Relations, PairKey(projector, lens));
}
const AccessoryRow* ProjectorDatabase::FindAccessory(std::int32_t id) const {
  return FindRow(indexes_.AccessoryById, tables_.Accessories, id);
}
const PbrMaterialRow* ProjectorDatabase::FindPbrMaterial(std::int32_t id) const {
  return FindRow(indexes_.PbrMaterialById, tables_.PbrMaterial, id);
}
const AccessoryFrameRow* ProjectorDatabase::AccessoryFrameOf(std::int32_t accessory) const {
  return FindRow(indexes_.AccessoryFrameByAccessory, tables_.AccessoryFrame, accessory);
}

std::vector<const ProjectorRow*> ProjectorDatabase::ProjectorsOfBrand(std::int32_t brand) const {
  return RowsOf(indexes_.ProjectorsByBrand, tables_.Projectors, brand);
}
std::vector<const RelationRow*> ProjectorDatabase::RelationsOfProjector(
    std::int32_t projector) const {
  return RowsOf(indexes_.RelationsByProjector, tables_.Relations, projector);
}
std::vector<const RelationAccessoryRow*> ProjectorDatabase::RelationAccessoriesOf(
    std::int32_t projector, std::int32_t lens) const {
  return RowsOf(indexes_.RelationAccessoriesByPair, tables_.RelationAccessories,
                PairKey(projector, lens));
}
std::vector<const ProjectorAccessoryRow*> ProjectorDatabase::ProjectorAccessoriesOf(
    std::int32_t projector) const {
  return RowsOf(indexes_.ProjectorAccessoriesByProjector, tables_.ProjectorAccessories, projector);
}
std::vector<const RelationAccessoryConflictRow*> ProjectorDatabase::ConflictsOf(
    std::int32_t projector, std::int32_t lens) const {
  return RowsOf(indexes_.ConflictsByPair, tables_.RelationAccessoryConflict,
                PairKey(projector, lens));
}
// The model name must match exactly, including case.
std::vector<const Model3DMaterialRow*> ProjectorDatabase::Model3DMaterialsOf(
    const std::string& model) const {
  return RowsOf(indexes_.Model3DMaterialsByName, tables_.Model3DMaterial, model);
}

// Lower PriorityLensesRange values come first. The sort is stable, so equal values keep table
// order: priorities 2, 1, 2 give the second relation, then the first, then the third. Relations
// whose lens has no row are left out, so the result can be shorter than the list of relations.
std::vector<const LensRow*> ProjectorDatabase::LensesOfProjector(std::int32_t projector) const {
  std::vector<const RelationRow*> relations = RelationsOfProjector(projector);
  std::stable_sort(relations.begin(), relations.end(), [](const auto* a, const auto* b) {
    return a->PriorityLensesRange < b->PriorityLensesRange;
  });
  std::vector<const LensRow*> lenses;
  lenses.reserve(relations.size());
  for (const RelationRow* relation : relations) {
    if (const LensRow* lens = FindLens(relation->IdLens)) lenses.push_back(lens);
  }
  return lenses;
}

// Walks the index directly, which avoids building a vector just to find one row. If several
// relations are marked as default, the first in table order wins; null means that the projector
// has no relations or none is marked.
const RelationRow* ProjectorDatabase::DefaultRelationOf(std::int32_t projector) const {
  const auto found = indexes_.RelationsByProjector.find(projector);
  if (found == indexes_.RelationsByProjector.end()) return nullptr;
  for (const std::uint32_t p : found->second) {
    if (tables_.Relations[p].IsDefault) return &tables_.Relations[p];
  }
  return nullptr;
}

// The first matching row decides if an accessory is listed more than once for the pair.
// kNoConflict also covers a pair that has no conflict rows at all.
ConflictKind ProjectorDatabase::ConflictTypeOf(std::int32_t projector, std::int32_t lens,
                                               std::int32_t accessory) const {
  for (const RelationAccessoryConflictRow* conflict : ConflictsOf(projector, lens)) {
    if (conflict->IdAccessory == accessory) return ConflictKind{conflict->ConflictType};
  }
  return kNoConflict;
}

}  // namespace kavel

// The projector catalogue in memory: filled once, then only read, from any thread. Rows are found
// by one hash look-up and handed out as pointers that stay good while the object lives.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/catalogue/manifest.h"
#include "engine/catalogue/records.h"
#include "engine/geometry/model_mesh.h"

namespace kavel {

class DerivedValues;
class ModelCache;
struct TextureBlob;

// The tables in the order in which their rows were read.
struct CatalogueTables {
  std::vector<LookupRow> Brands;
  std::vector<SerieRow> Series;
  std::vector<LookupRow> ChassisColor;
  std::vector<LookupRow> LensMounting;
  std::vector<LookupRow> ChipTechnology;
  std::vector<LookupRow> LampType;
  std::vector<LookupRow> LensType;
  std::vector<LookupRow> AccessoryType;
  std::vector<LookupRow> FrameType;
  std::vector<ProjectorRow> Projectors;
  std::vector<LensRow> Lenses;
  std::vector<RelationRow> Relations;
  std::vector<AccessoryRow> Accessories;
  std::vector<RelationAccessoryRow> RelationAccessories;
  std::vector<ProjectorAccessoryRow> ProjectorAccessories;
  std::vector<AccessoryFrameRow> AccessoryFrame;
  std::vector<RelationAccessoryConflictRow> RelationAccessoryConflict;
  std::vector<PbrMaterialRow> PbrMaterial;
  std::vector<Model3DMaterialRow> Model3DMaterial;
};

class ProjectorDatabase {
 public:
  // What the last Open came to.
  enum StateCode : std::int32_t {
    kLoaded = 0,
    kMissing = 1,      // or a plain SQLite file that cannot be read
    kOtherSchema = 2,  // of another major version
    kUnreadable = 3,   // neither a plain SQLite file nor one that could be deciphered
  };

  // An empty catalogue for the file at `path`; opens nothing.
  explicit ProjectorDatabase(std::filesystem::path path);
  ~ProjectorDatabase();
  ProjectorDatabase(const ProjectorDatabase&) = delete;
  ProjectorDatabase& operator=(const ProjectorDatabase&) = delete;

  // The sample catalogue that the build makes. It need not be there.
  static std::filesystem::path DefaultPath();

  // Each of these three fills the catalogue anew and must be done before it is shared.
  // Reads the catalogue file and the manifest beside it, which may be missing. False when the file
  // cannot be read; State and Error tell why.
  bool Open();
  // Reads a JSON document. False with "not a JSON object" in `error` when it is none.
  bool LoadFromJson(std::string_view text, std::string* error = nullptr);
  // Takes rows made elsewhere.
  void TakeTables(CatalogueTables tables);

  // Empties tables, manifest and state. The path and the cached 3D models stay.
  void Clear();

  const std::filesystem::path& Path() const { return path_; }
  const DatabaseManifest& Manifest() const { return manifest_; }
  bool Loaded() const { return loaded_; }
  StateCode State() const { return state_; }
  // Why the last Open failed, in a few words; empty when it did not.
  const std::string& Error() const { return error_; }
  kavel::SchemaVersion SchemaVersion() const { return schema_; }

  const std::vector<LookupRow>& Brands() const { return tables_.Brands; }
  const std::vector<ProjectorRow>& Projectors() const { return tables_.Projectors; }
  const std::vector<LensRow>& Lenses() const { return tables_.Lenses; }
  const std::vector<RelationRow>& Relations() const { return tables_.Relations; }
  const std::vector<AccessoryRow>& Accessories() const { return tables_.Accessories; }
  const std::vector<PbrMaterialRow>& PbrMaterials() const { return tables_.PbrMaterial; }
  const std::vector<Model3DMaterialRow>& Model3DMaterials() const {
    return tables_.Model3DMaterial;
  }

  // The row with that id, the later one where two share it; null when there is none.
  const LookupRow* FindBrand(std::int32_t id) const;
  const SerieRow* FindSerie(std::int32_t id) const;
  const LookupRow* FindChassisColor(std::int32_t id) const;
  const LookupRow* FindLensMounting(std::int32_t id) const;
  const LookupRow* FindChipTechnology(std::int32_t id) const;
  const LookupRow* FindLampType(std::int32_t id) const;
  const LookupRow* FindLensType(std::int32_t id) const;
  const LookupRow* FindFrameType(std::int32_t id) const;
  const LookupRow* FindAccessoryType(std::int32_t id) const;
  const ProjectorRow* FindProjector(std::int32_t id) const;
  const LensRow* FindLens(std::int32_t id) const;
  const RelationRow* FindRelation(std::int32_t projector, std::int32_t lens) const;
  const AccessoryRow* FindAccessory(std::int32_t id) const;
  const PbrMaterialRow* FindPbrMaterial(std::int32_t id) const;
  // Null when the accessory is no frame.
  const AccessoryFrameRow* AccessoryFrameOf(std::int32_t accessory) const;

  // The matching rows in table order; empty when there are none.
  std::vector<const ProjectorRow*> ProjectorsOfBrand(std::int32_t brand) const;
  std::vector<const RelationRow*> RelationsOfProjector(std::int32_t projector) const;
  std::vector<const RelationAccessoryRow*> RelationAccessoriesOf(std::int32_t projector,
                                                                 std::int32_t lens) const;
  std::vector<const ProjectorAccessoryRow*> ProjectorAccessoriesOf(std::int32_t projector) const;
  std::vector<const RelationAccessoryConflictRow*> ConflictsOf(std::int32_t projector,
                                                               std::int32_t lens) const;
  std::vector<const Model3DMaterialRow*> Model3DMaterialsOf(const std::string& model) const;

  // The projector's lenses by their rank, equal ranks in table order.
  std::vector<const LensRow*> LensesOfProjector(std::int32_t projector) const;
  // The first relation that is marked as default, or null.
  const RelationRow* DefaultRelationOf(std::int32_t projector) const;
  // The ConflictType of an accessory and a lens.
  ConflictKind ConflictTypeOf(std::int32_t projector, std::int32_t lens,
                              std::int32_t accessory) const;

  // The 3D model of that name from the file, read once and kept; null when it cannot be loaded.
  const ModelMesh* GetModel3D(const std::string& name) const;
  // The same read anew, past the cache.
  std::unique_ptr<ModelMesh> LoadModel3D(const std::string& name) const;
  // False with `out` untouched when the file has no such texture.
  bool ReadTexture(std::int32_t texture, TextureBlob& out) const;

  // Keeps what others work out of these rows and models.
  DerivedValues& Derived() const { return *derived_; }

 private:
  // Row positions by key.
  using ById = std::unordered_map<std::int32_t, std::uint32_t>;
  using ByPair = std::unordered_map<std::uint64_t, std::uint32_t>;
  template <class Key>
  using ListBy = std::unordered_map<Key, std::vector<std::uint32_t>>;

  struct Indexes {
    ById BrandById, SerieById, ChassisColorById, LensMountingById, ChipTechnologyById, LampTypeById,
        LensTypeById, AccessoryTypeById, FrameTypeById, ProjectorById, LensById;
    ByPair RelationByPair;
    ListBy<std::int32_t> ProjectorsByBrand, RelationsByProjector, RelationsByLens;
    ById AccessoryById;
    ListBy<std::uint64_t> RelationAccessoriesByPair;
    ListBy<std::int32_t> ProjectorAccessoriesByProjector;
    ById AccessoryFrameByAccessory;
    ListBy<std::uint64_t> ConflictsByPair;
    ById PbrMaterialById;
    ListBy<std::string> Model3DMaterialsByName;
  };

  bool LoadCatalogue();
  void BuildIndexes();

  std::filesystem::path path_;
  DatabaseManifest manifest_;
  bool loaded_ = false;
  StateCode state_ = kLoaded;
  std::string error_;
  kavel::SchemaVersion schema_;
  CatalogueTables tables_;
  Indexes indexes_;
  std::shared_ptr<ModelCache> models_;
  std::unique_ptr<DerivedValues> derived_;
};

std::shared_ptr<ProjectorDatabase> MakeSharedProjectorDatabase(const std::filesystem::path& path);

}  // namespace kavel

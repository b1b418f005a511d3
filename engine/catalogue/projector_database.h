// The in-memory projector catalogue: loaded once, then read-only and thread-safe. Rows are found
// with one hash lookup and returned as pointers that stay valid for the object's lifetime.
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
class PinnedFile;
struct ModelCache;
struct TextureBlob;

// The tables, with rows in the order in which they were read.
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
  // The result of the last Open.
  enum StateCode : std::int32_t {
    kLoaded = 0,
    kMissing = 1,      // also an unreadable plain SQLite file
    kOtherSchema = 2,  // unsupported major version
    kUnreadable = 3,   // neither plain SQLite nor decryptable
  };

  // Creates an empty catalogue for `path` without opening the file.
  explicit ProjectorDatabase(std::filesystem::path path);
  ~ProjectorDatabase();
  ProjectorDatabase(const ProjectorDatabase&) = delete;
  ProjectorDatabase& operator=(const ProjectorDatabase&) = delete;

  // Returns the path of the sample catalogue produced by the build. The file may not exist.
  static std::filesystem::path DefaultPath();

  // The next three functions replace the contents, so call them before sharing the catalogue.
  //
  // Loads the catalogue file and its optional manifest. Returns false if the file cannot be read;
  // State and Error give the reason.
  bool Open();
  // Loads a JSON document. Returns false with "not a JSON object" in `error` for anything else.
  [[nodiscard]] bool LoadFromJson(std::string_view text, std::string* error = nullptr);
  // Adopts the given tables.
  void TakeTables(CatalogueTables tables);

  // Resets tables, manifest and state. Keeps the path and the cached 3D models.
  void Clear();

  const std::filesystem::path& Path() const { return path_; }
  const DatabaseManifest& Manifest() const { return manifest_; }
  bool Loaded() const { return loaded_; }
  StateCode State() const { return state_; }
  // A short reason why the last Open failed; empty if it succeeded.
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

  // Return the row with that id, or null. If ids are duplicated, the last row wins.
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
  // Returns null if the accessory is not a frame.
  const AccessoryFrameRow* AccessoryFrameOf(std::int32_t accessory) const;

  // Return the matching rows in table order.
  std::vector<const ProjectorRow*> ProjectorsOfBrand(std::int32_t brand) const;
  std::vector<const RelationRow*> RelationsOfProjector(std::int32_t projector) const;
  std::vector<const RelationAccessoryRow*> RelationAccessoriesOf(std::int32_t projector,
                                                                 std::int32_t lens) const;
  std::vector<const ProjectorAccessoryRow*> ProjectorAccessoriesOf(std::int32_t projector) const;
  std::vector<const RelationAccessoryConflictRow*> ConflictsOf(std::int32_t projector,
                                                               std::int32_t lens) const;
  std::vector<const Model3DMaterialRow*> Model3DMaterialsOf(const std::string& model) const;

  // Returns the projector's lenses sorted by rank, with ties in table order.
  std::vector<const LensRow*> LensesOfProjector(std::int32_t projector) const;
  // Returns the first relation marked as default, or null.
  const RelationRow* DefaultRelationOf(std::int32_t projector) const;
  ConflictKind ConflictTypeOf(std::int32_t projector, std::int32_t lens,
                              std::int32_t accessory) const;

  // Returns the named 3D model, loading and caching it on first use; null if it cannot be loaded.
  const ModelMesh* GetModel3D(const std::string& name) const;
  // Like GetModel3D, but bypasses the cache.
  std::unique_ptr<ModelMesh> LoadModel3D(const std::string& name) const;
  // Returns false, leaving `out` unchanged, if the file has no such texture.
  [[nodiscard]] bool ReadTexture(std::int32_t texture, TextureBlob& out) const;

  // The cache of values computed from this catalogue's rows and models.
  DerivedValues& Derived() const { return *derived_; }

 private:
  // Row indices by key.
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
  std::unique_ptr<PinnedFile> file_;  // the file that the rows were read from
  std::shared_ptr<ModelCache> models_;
  std::unique_ptr<DerivedValues> derived_;
};

std::shared_ptr<ProjectorDatabase> MakeSharedProjectorDatabase(const std::filesystem::path& path);

}  // namespace kavel

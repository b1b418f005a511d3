// Loads a catalogue's 3D models and textures from its file on demand.
#include "engine/catalogue/model_cache.h"
#include "engine/catalogue/model_document.h"
#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/storage/pinned_file.h"
#include "engine/catalogue/storage/sqlite_statement.h"
#include "engine/catalogue/textures.h"

namespace kavel {
namespace {

struct ModelText {
  bool answered = false;  // the query ran; an empty text then means that the model does not exist
  std::string text;
};

// A catalogue that was never opened has no pinned file and reads whatever is at its path.
DatabaseHandle Connect(PinnedFile* file, const std::filesystem::path& path) {
  return file != nullptr ? file->Connect() : OpenDatabaseHandle(path);
}

ModelText ReadModelText(const DatabaseHandle& database, const std::string& name) {
  if (!database) return {};
  SqliteStatement query(database.get(),
                        "SELECT ModelFile FROM Model3D WHERE Model3DName=? "
                        "AND FileFormat IN ('json','procedural') LIMIT 1");
  // Older schemas have no model table.
  if (!query) return {query.Code() == SQLITE_ERROR, {}};
  query.Bind(1, name);
  if (query.Step()) return {true, query.Text(0)};
  return {query.Code() == SQLITE_DONE, {}};
}

}  // namespace

const ModelMesh* ProjectorDatabase::GetModel3D(const std::string& name) const {
  if (name.empty()) return nullptr;
  {
    const std::lock_guard lock(models_->mutex);
    const auto found = models_->models.find(name);
    if (found != models_->models.end()) return found->second.get();
  }
  const ModelText model = ReadModelText(Connect(file_.get(), path_), name);
  // Do not cache the failure: the file may be readable next time.
  if (!model.answered) return nullptr;
  std::unique_ptr<const ModelMesh> mesh = ParseModelDocument(model.text);
  // If another thread cached the model first, its mesh may be in use, so discard ours.
  const std::lock_guard lock(models_->mutex);
  return models_->models.try_emplace(name, std::move(mesh)).first->second.get();
}

std::unique_ptr<ModelMesh> ProjectorDatabase::LoadModel3D(const std::string& name) const {
  return ParseModelDocument(ReadModelText(Connect(file_.get(), path_), name).text);
}

bool ProjectorDatabase::ReadTexture(std::int32_t texture, TextureBlob& out) const {
  if (texture <= 0) return false;
  const DatabaseHandle database = Connect(file_.get(), path_);
  if (!database) return false;
  SqliteStatement query(database.get(),
                        "SELECT FileName, MimeType, FileData FROM Texture WHERE IdTexture = ?");
  query.Bind(1, std::int64_t{texture});
  if (!query.Step() || sqlite3_column_type(query.get(), 2) != SQLITE_BLOB) return false;
  const std::string_view bytes = query.Blob(2);
  if (bytes.empty()) return false;
  out = {query.Text(0), query.Text(1), {bytes.begin(), bytes.end()}};
  return true;
}

}  // namespace kavel

// A catalogue's cache of loaded 3D models, keyed by name and guarded by its own mutex.
#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>

#include "engine/geometry/model_mesh.h"

namespace kavel {

struct ModelCache {
  std::mutex mutex;
  // Null for a model that is missing or unusable. Entries are never replaced or removed.
  std::unordered_map<std::string, std::unique_ptr<const ModelMesh>> models;
};

}  // namespace kavel

// The 3D models that a catalogue has read so far, by name. Its own lock guards it.
#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>

#include "engine/geometry/model_mesh.h"

namespace kavel {

class ModelCache {
 public:
  std::mutex mutex;
  std::unordered_map<std::string, std::unique_ptr<const ModelMesh>> models;
};

}  // namespace kavel

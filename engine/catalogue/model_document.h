// The documents that hold a catalogue's 3D models: a mesh of several parts with named reference
// points, or a procedural preset. Their content is not trusted. Safe on any thread.
#pragma once

#include <cstddef>
#include <memory>
#include <string>

#include "engine/geometry/model_mesh.h"

namespace kavel {

// Larger models are cut off there.
struct ModelLimits {
  std::size_t vertices = 2'000'000;
  std::size_t faces = 4'000'000;
};

// Null when the text is no JSON, is a preset that is not valid, or holds neither a vertex nor a
// reference point. Unusable parts of a document are left out.
std::unique_ptr<ModelMesh> ParseModelDocument(const std::string& text,
                                              const ModelLimits& limits = {});

}  // namespace kavel

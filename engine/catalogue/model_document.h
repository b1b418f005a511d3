// Parses a catalogue's 3D model documents: a multi-part mesh with named reference points, or a
// procedural preset. The content is untrusted. Thread-safe.
#pragma once

#include <cstddef>
#include <memory>
#include <string>

#include "engine/geometry/model_mesh.h"

namespace kavel {

// Larger models are truncated to these limits.
struct ModelLimits {
  std::size_t vertices = 2'000'000;
  std::size_t faces = 4'000'000;
};

// Returns null if the text is not JSON, is an invalid preset, or has neither a vertex nor a
// reference point. Unusable parts of a document are skipped.
std::unique_ptr<ModelMesh> ParseModelDocument(const std::string& text,
                                              const ModelLimits& limits = {});

}  // namespace kavel

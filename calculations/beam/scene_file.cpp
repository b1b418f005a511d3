#include "calculations/beam/scene_file.h"

#include <stdexcept>

namespace kavel {

host::Owned<host::BaseDocument> LoadEvaluatedScene(const std::string& path) {
  constexpr int kEvaluations = 4;
  host::Owned<host::BaseDocument> document = host::LoadDocument(path);
  if (document == nullptr) throw std::runtime_error("cannot load " + path);
  for (int i = 0; i < kEvaluations; ++i) document->ExecutePasses();
  return document;
}

}  // namespace kavel

// Finds the materials of a document and of the sample catalogue by their names.
#pragma once

#include <algorithm>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "host/scene/document.h"
#include "plugin/base/catalogue_access.h"

namespace kavel {

using Texts = std::vector<std::string>;

// Sorted.
inline Texts MaterialsNamed(const host::BaseDocument& document, std::string_view prefix = {}) {
  Texts names;
  for (auto* material = document.GetFirstMaterial(); material; material = material->GetNext()) {
    const std::string& name = material->GetName().Utf8();
    // The default prefix is empty and matches every name. Sorting afterwards makes the result
    // independent of the order of materials in the document.
    if (name.starts_with(prefix)) names.push_back(name);
  }
  std::ranges::sort(names);
  return names;
}

// Returns the first row with exactly this label. A wrong label throws, so a test stops there
// instead of going on with a meaningless identifier.
inline std::int32_t CatalogueMaterialId(std::string_view label) {
  for (const PbrMaterialRow& row : GetProjectorDatabase()->PbrMaterials()) {
    if (row.Label == label) return row.IdPbrMaterial;
  }
  throw std::invalid_argument("The sample catalogue has no " + std::string(label));
}

}  // namespace kavel

// Temporary catalogues for calculations: the sample catalogue plus a projector defined by the case.
// The files are kept in a private folder, which is removed at exit. Main thread.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

#include "engine/base/json.h"
#include "engine/catalogue/projector_database.h"

namespace kavel {

struct ScratchDatabase {
  std::shared_ptr<ProjectorDatabase> database;
  std::int32_t projector_id = 0;
  std::int32_t lens_id = 0;  // 0 without a lens
};

// The steps of making one. Each throws std::runtime_error naming what failed.
void CheckScratchStep(bool ok, const std::string& what, const std::string& detail = "");
std::filesystem::path CopySampleCatalogue(const std::string& file_stem);
std::shared_ptr<ProjectorDatabase> LoadScratchCatalogue(const std::filesystem::path& path);

// Reads "brand_label", "projector_label", "projector_ref", "has_lens", "lens_label" and "lens_ref";
// any may be missing. Throws std::runtime_error naming the step that failed.
ScratchDatabase MakeScratchDatabase(const Json& fixture);

}  // namespace kavel

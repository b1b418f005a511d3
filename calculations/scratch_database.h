// Temporary catalogues for calculations: the sample catalogue plus a projector defined by the case.
// The files are kept in a private folder, which is removed at exit. Main thread.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/json.h"
#include "engine/catalogue/projector_database.h"

namespace kavel {

struct ScratchDatabase {
  std::shared_ptr<ProjectorDatabase> database;
  std::int32_t projector_id = 0;
  std::int32_t lens_id = 0;  // 0 without a lens
};

// Reads "brand_label", "projector_label", "projector_ref", "has_lens", "lens_label" and "lens_ref";
// any may be missing. Throws std::runtime_error naming the step that failed.
ScratchDatabase MakeScratchDatabase(const Json& fixture);

}  // namespace kavel

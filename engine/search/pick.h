// A catalogue model and lens that the user has chosen to put into the scene. Thread-safe.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/catalogue/projector_database.h"

namespace kavel {

struct LensPick {
  std::int32_t id = 0;     // 0 or less for none
  double throw_ratio = 0;  // the lower end of its commercial range; 0 or less for none

  friend bool operator==(const LensPick&, const LensPick&) = default;
};

struct ProjectorPick {
  std::int32_t brand = 0;
  std::int32_t projector = 0;
  LensPick lens;

  friend bool operator==(const ProjectorPick&, const ProjectorPick&) = default;
};

// If no lens of the model has a row, the throw ratio is still that of its default relation.
LensPick DefaultLensForProjector(const ProjectorDatabase& database, std::int32_t projector);

// Drops a lens that does not fit. Returns nullopt if the catalogue lacks the model.
std::optional<ProjectorPick> PickWithLens(const ProjectorDatabase& database, std::int32_t projector,
                                          std::int32_t lens);

// The automatic name of the new object; "Projector" if `database` is null.
std::string NameOfPick(const ProjectorDatabase* database, const ProjectorPick& pick);

}  // namespace kavel

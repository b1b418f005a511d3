// Catalogue queries for a single projector: choice lists, its default lens, the effect of a lens
// change on the throw ratio, its accessories and its lenses' 3D models. Ids of 0 or less match
// nothing. Thread-safe.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/catalogue/projector_database.h"

namespace kavel {

// Returns the projector's label, else its reference, else "Projector".
std::string ProjectorDisplayName(const ProjectorRow& projector);
// Returns the first known of the two normal-power lumen ratings, or 0.
double NormalLumens(const ProjectorRow& projector);

// Returns a brand's projectors (all projectors if `brand` is 0 or less), sorted by display name.
std::vector<LookupRow> ProjectorCycle(const ProjectorDatabase& database, std::int32_t brand);
// Returns the brands sorted by label.
std::vector<LookupRow> Brands(const ProjectorDatabase& database);

// Returns the lens marked as default, else the first by rank; 0 if the projector has no lenses.
std::int32_t DefaultLensIdOf(const ProjectorDatabase& database, std::int32_t projector);

struct LensThrowClamp {
  bool ProjectorFound = false;
  bool RelationFound = false;
  std::int32_t IdLens = 0;  // the requested lens or its replacement
  double ThrowRatio = 0;
  // The choices that a lens change invalidates.
  bool ResetFrameChoice = true;
  bool ResetAccessoryChoice = true;
  bool ResetQuadPixel = true;
};

// Clamps `throw_ratio` to the lens's range; 0 or less yields the lower end.
LensThrowClamp ClampThrowRatioToLens(const ProjectorDatabase& database, std::int32_t projector,
                                     std::int32_t lens, double throw_ratio);

struct AccessoryConflict {
  std::int32_t IdAccessory = 0;
  bool ViaRelation = false;  // belongs to the lens rather than the projector
  ConflictKind ConflictType = kNoConflict;
};

// Returns one entry per row: first the projector's accessories, then those of its lens.
std::vector<AccessoryConflict> AccessoryConflictsOf(const ProjectorDatabase& database,
                                                    std::int32_t projector, std::int32_t lens);

// Rows owned by the catalogue. Either both are set or both are null.
struct OfferedFrame {
  const AccessoryRow* accessory = nullptr;
  const AccessoryFrameRow* frame = nullptr;
};

// The rows are also null if the frame exists but the projector does not offer it.
OfferedFrame FrameOf(const ProjectorDatabase& database, std::int32_t projector,
                     std::int32_t accessory);

// Returns the distinct 3D model names of the projector's lenses by rank, omitting lens `except`.
std::vector<std::string> LensModelNamesOf(const ProjectorDatabase& database, std::int32_t projector,
                                          std::int32_t except);

// Loads those models into the catalogue's cache and returns how many are available. Calls `stop`
// before each model and ends early if it returns true.
unsigned PreloadLensModels(const ProjectorDatabase& database, std::int32_t projector,
                           std::int32_t except, const std::function<bool()>& stop);

}  // namespace kavel

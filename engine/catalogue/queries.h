// Questions about one projector of the catalogue: choice lists, its default lens, what a change of
// lens does to the throw ratio, its accessories and the 3D models of its lenses.
// An id of 0 or less names nothing. Safe on any thread.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/catalogue/projector_database.h"

namespace kavel {

// The projector as lists show it: its label, else its reference, else "Projector".
std::string ProjectorDisplayName(const ProjectorRow& projector);
// Its light at normal power by the first measure that is known; 0 when neither is.
double NormalLumens(const ProjectorRow& projector);

// The projectors of a brand, or all for a brand of 0 or less, by display name.
std::vector<LookupRow> ProjectorCycle(const ProjectorDatabase& database, std::int32_t brand);
// The brands by label.
std::vector<LookupRow> Brands(const ProjectorDatabase& database);

// The lens marked as default, else the first by rank; 0 when the projector has none.
std::int32_t DefaultLensIdOf(const ProjectorDatabase& database, std::int32_t projector);

struct LensThrowClamp {
  bool ProjectorFound = false;
  bool RelationFound = false;
  std::int32_t IdLens = 0;  // the lens asked for, or the one that serves instead
  double ThrowRatio = 0;
  // The choices that a new lens makes void.
  bool ResetFrameChoice = true;
  bool ResetAccessoryChoice = true;
  bool ResetQuadPixel = true;
};

// Brings `throw_ratio` into the range of the lens; 0 or less gives the range's lower end.
LensThrowClamp ClampThrowRatioToLens(const ProjectorDatabase& database, std::int32_t projector,
                                     std::int32_t lens, double throw_ratio);

struct AccessoryConflict {
  std::int32_t IdAccessory = 0;
  bool ViaRelation = false;  // comes with the lens, not with the projector
  ConflictKind ConflictType = kNoConflict;
};

// One entry for each row: first the projector's accessories, then those of the lens on it.
std::vector<AccessoryConflict> AccessoryConflictsOf(const ProjectorDatabase& database,
                                                    std::int32_t projector, std::int32_t lens);

// Rows of the catalogue, which owns them. Both are set or both are null.
struct OfferedFrame {
  const AccessoryRow* accessory = nullptr;
  const AccessoryFrameRow* frame = nullptr;
};

// Null rows also when the frame exists but the projector does not offer it.
OfferedFrame FrameOf(const ProjectorDatabase& database, std::int32_t projector,
                     std::int32_t accessory);

// The distinct 3D models of the projector's lenses by rank, without that of the lens `except`.
std::vector<std::string> LensModelNamesOf(const ProjectorDatabase& database, std::int32_t projector,
                                          std::int32_t except);

// Reads those models into the catalogue's cache and counts the ones that are there. Asks `stop`
// before each and ends when it answers true.
unsigned PreloadLensModels(const ProjectorDatabase& database, std::int32_t projector,
                           std::int32_t except, const std::function<bool()>& stop);

}  // namespace kavel

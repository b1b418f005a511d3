// A projector's accessories, including stacking frames, and the menus that list them along with any
// conflict with the lens. Thread-safe.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/catalogue/projector_database.h"

namespace kavel {

struct AccessoryEntry {
  std::int32_t IdAccessory = 0;
  std::string Label;
  std::string Ref;
  std::string TypeLabel;
  bool IsFrame = false;
  std::string FrameTypeLabel;
  ConflictKind ConflictType = kNoConflict;  // with the requested lens
};

// An entry of the frame menu or of the accessory menu.
struct AccessoryChoice {
  std::int32_t IdAccessory = 0;
  std::int32_t Value = 0;  // the menu parameter's value for this entry
  bool IsFrame = false;
  std::string Label;
  std::string KindLabel;
  std::string Name;  // display text
  ConflictKind ConflictType = kNoConflict;
  bool Collides = false;
};

// Lens caps are mounted automatically and never offered. Their type label is "cap", compared
// case-insensitively.
bool IsCapTypeLabel(std::string_view label);
bool IsAutomaticAccessoryType(const ProjectorDatabase& database, const AccessoryRow& accessory);

// Returns the accessories in catalogue order. With a lens id of 0 or less there are no conflicts.
std::vector<AccessoryEntry> ListModelAccessories(const ProjectorDatabase& database,
                                                 std::int32_t projector, std::int32_t lens);

// Builds the frame menu, or the menu of the other accessories, sorted by name.
std::vector<AccessoryChoice> WordAccessoryConflicts(const std::vector<AccessoryEntry>& entries,
                                                    bool frames);
std::vector<AccessoryChoice> DescribeAccessoryConflicts(const ProjectorDatabase& database,
                                                        std::int32_t projector, std::int32_t lens,
                                                        bool frames);

// The projector and lens ids seen by the previous check.
struct LensWatch {
  std::int32_t IdProjector = -1;
  std::int32_t IdLens = -1;
};

// Returns true if the same projector's lens has changed since the last call while accessories were
// selected. They may no longer fit, so the caller should remove them.
bool WatchLensForClashingAccessories(LensWatch& watch, std::int32_t projector, std::int32_t lens,
                                     bool any_clashing);

}  // namespace kavel

// The accessories that a projector offers, stacking frames among them, and the menus that list
// them with their conflict against the lens. Safe on any thread.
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
  ConflictKind ConflictType = kNoConflict;  // with the lens asked about
};

// An entry of the frame menu or of the accessory menu.
struct AccessoryChoice {
  std::int32_t IdAccessory = 0;
  std::int32_t Value = 0;  // what the menu's parameter holds for it
  bool IsFrame = false;
  std::string Label;
  std::string KindLabel;
  std::string Name;  // as the menu shows it
  ConflictKind ConflictType = kNoConflict;
  bool Collides = false;
};

// Lens caps are mounted by themselves and never offered. Their type is called "cap", in any mix
// of capitals and small letters.
bool IsCapTypeLabel(std::string_view label);
bool IsAutomaticAccessoryType(const ProjectorDatabase& database, const AccessoryRow& accessory);

// In the catalogue's order. A lens id of 0 or less conflicts with nothing.
std::vector<AccessoryEntry> ListModelAccessories(const ProjectorDatabase& database,
                                                 std::int32_t projector, std::int32_t lens);

// The menu of the frames, or of the other accessories, by name.
std::vector<AccessoryChoice> WordAccessoryConflicts(const std::vector<AccessoryEntry>& entries,
                                                    bool frames);
std::vector<AccessoryChoice> DescribeAccessoryConflicts(const ProjectorDatabase& database,
                                                        std::int32_t projector, std::int32_t lens,
                                                        bool frames);

// The projector and lens that a projector object had when it was last looked at.
struct LensWatch {
  std::int32_t IdProjector = -1;
  std::int32_t IdLens = -1;
};

// True when the lens of the same projector has changed since the last call while accessories were
// selected: they may not fit any longer and are to be removed.
bool WatchLensForClashingAccessories(LensWatch& watch, std::int32_t projector, std::int32_t lens,
                                     bool any_clashing);

}  // namespace kavel

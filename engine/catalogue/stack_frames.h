// The accessories that a projector carries: its stacking frame, the lens caps that are mounted by
// themselves, those added by hand, and which of them collide with the lens. Measures frames on
// their 3D models, in metres. Safe on any thread.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/catalogue/accessories.h"
#include "engine/catalogue/projector_database.h"

namespace kavel {

// A frame of the catalogue; as it stands here when there is none.
struct FrameChoice {
  bool Found = false;
  std::int32_t IdAccessory = 0;
  std::string Label;
  ConflictKind ConflictType = kNoConflict;
  std::int32_t IdFrameType = 0;
  std::int32_t StackMaxTableMount = -1;
  std::int32_t StackMaxCeilingMount = -1;
  double StackHeight = -1;
  double Weight = -1;
  std::int32_t IdPbrMaterial = 0;
  std::string Model3DName;
  bool HasBounds = false;
  std::array<double, 3> Size = {};
  bool HasFaces = false;
};

struct MountedAccessory {
  std::int32_t IdAccessory = 0;
  std::string Label;
  ConflictKind ConflictType = kNoConflict;
  std::int32_t IdPbrMaterial = 0;
  std::string Model3DName;
  bool HasMesh = false;
};

struct ClashingAccessory {
  std::int32_t IdAccessory = 0;
  bool IsFrame = false;
  std::string Label;
};

struct StackSetup {
  std::int32_t Choice = 0;  // the frame menu's value
  bool IsCustomFrame = false;
  FrameChoice Frame;
  std::vector<MountedAccessory> Caps;
  std::vector<MountedAccessory> HandAccessories;
  std::vector<ClashingAccessory> Clashing;
};

// The frame menu's value of an object that may come from an older scene, where a flag of its own
// stood for the custom frame.
std::int32_t ResolveStackFrameChoice(std::int32_t stored, bool legacy_custom_frame);

// What is mounted, going by the list alone. Ids that the projector does not offer are dropped.
StackSetup ChooseStackFrame(const std::vector<AccessoryEntry>& entries, std::int32_t choice,
                            const std::vector<std::int32_t>& hand_added);

// These two add what the catalogue's rows and 3D models tell. A frame without its rows becomes
// the empty one; an accessory without its row stays as it is.
void FillFrameDetails(const ProjectorDatabase& database, FrameChoice& frame);
void FillAccessoryDetails(const ProjectorDatabase& database, MountedAccessory& accessory);

// All of the above for a projector with a lens.
StackSetup ResolveStackSetup(const ProjectorDatabase& database, std::int32_t projector,
                             std::int32_t lens, std::int32_t choice,
                             const std::vector<std::int32_t>& hand_added);
// The frame alone, by its accessory id.
FrameChoice ResolveFrameChoice(const ProjectorDatabase& database, std::int32_t projector,
                               std::int32_t lens, std::int32_t accessory);

}  // namespace kavel

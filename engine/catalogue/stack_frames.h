// The accessories mounted on a projector: its stacking frame, automatic lens caps and manually
// added accessories, and which of them collide with the lens. Frame sizes are measured from their
// 3D models, in metres. Thread-safe.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/catalogue/accessories.h"
#include "engine/catalogue/projector_database.h"

namespace kavel {

// A catalogue frame. The default value means no frame.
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

// Returns the frame menu's value, converting the separate custom-frame flag of older scenes.
std::int32_t ResolveStackFrameChoice(std::int32_t stored, bool legacy_custom_frame);

// Determines what is mounted from `entries` alone. Ids that the projector does not offer are
// dropped.
StackSetup ChooseStackFrame(const std::vector<AccessoryEntry>& entries, std::int32_t choice,
                            const std::vector<std::int32_t>& hand_added);

// These two add details from the catalogue's rows and 3D models. A frame with missing rows is reset
// to no frame; an accessory with a missing row is left unchanged.
void FillFrameDetails(const ProjectorDatabase& database, FrameChoice& frame);
void FillAccessoryDetails(const ProjectorDatabase& database, MountedAccessory& accessory);

// Lists, chooses and fills in the accessories of a projector with a lens.
StackSetup ResolveStackSetup(const ProjectorDatabase& database, std::int32_t projector,
                             std::int32_t lens, std::int32_t choice,
                             const std::vector<std::int32_t>& hand_added);
// Resolves only the frame, given its accessory id.
FrameChoice ResolveFrameChoice(const ProjectorDatabase& database, std::int32_t projector,
                               std::int32_t lens, std::int32_t accessory);

}  // namespace kavel

/*
 * Decides which frame, lens caps and hand-added accessories a projector carries, in two stages.
 * ChooseStackFrame works on the list of entries alone: it picks the frame from the menu choice,
 * takes the caps, mounts the hand-added ids and then lists what collides. The Fill functions
 * afterwards look up the chosen ids in the database for materials, models and, for a frame, its
 * stacking limits and measured size. ResolveStackSetup runs both stages, and ResolveFrameChoice
 * does the same for a frame alone.
 */
#include "engine/catalogue/stack_frames.h"

#include <algorithm>
#include <cmath>

#include "engine/catalogue/derived_values.h"
#include "engine/catalogue/labels.h"
#include "engine/catalogue/materials.h"
#include "engine/placement/choice_ids.h"

namespace kavel {
namespace {

// Returns the entry with that id if `wanted` accepts it, else null.
template <class Wanted>
const AccessoryEntry* FindEntry(const std::vector<AccessoryEntry>& entries, std::int32_t id,
                                Wanted wanted) {
  // Id and kind are tested together, so an entry with the right id but the wrong kind does not end
  // the search. The result points into `entries` and is valid only while that vector is unchanged.
  const auto found = std::find_if(entries.begin(), entries.end(), [&](const AccessoryEntry& entry) {
    return entry.IdAccessory == id && wanted(entry);
  });
  return found == entries.end() ? nullptr : &*found;
}

bool IsCap(const AccessoryEntry& entry) {
  return !entry.IsFrame && IsCapTypeLabel(entry.TypeLabel);
}

// Together with IsFrame and IsCap this splits the entries into three kinds without overlap, so an
// entry for a cap or a frame cannot be mounted by hand.
bool IsAddedByHand(const AccessoryEntry& entry) {
  return !entry.IsFrame && !IsCap(entry);
}

MountedAccessory Mount(const AccessoryEntry& entry) {
  MountedAccessory mounted;
  mounted.IdAccessory = entry.IdAccessory;
  mounted.Label = LabelOr(entry.Label, entry.Ref);
  mounted.ConflictType = entry.ConflictType;
  return mounted;
}

FrameChoice ChooseFrame(const std::vector<AccessoryEntry>& entries, std::int32_t choice) {
  FrameChoice frame;
  const std::int32_t id = DatabaseIdFromChoiceId(choice);
  // A choice that converts to zero or less names no catalogue frame and gives the default result.
  if (id <= 0) return frame;
  const AccessoryEntry* entry =
      FindEntry(entries, id, [](const AccessoryEntry& e) { return e.IsFrame; });
  if (entry == nullptr) return frame;
  frame.Found = true;
  frame.IdAccessory = id;
  frame.Label = LabelOr(entry->Label, entry->Ref);
  frame.ConflictType = entry->ConflictType;
  return frame;
}

std::vector<MountedAccessory> MountByHand(const std::vector<AccessoryEntry>& entries,
                                          const std::vector<std::int32_t>& ids) {
  std::vector<MountedAccessory> mounted;
  // Keeps the order of `ids` and drops repeats: {7, 7, 3} mounts 7 and then 3 if the projector
  // offers both.
  for (const std::int32_t id : ids) {
    const bool again = std::any_of(mounted.begin(), mounted.end(),
                                   [&](const auto& m) { return m.IdAccessory == id; });
    if (id <= 0 || again) continue;
    if (const AccessoryEntry* entry = FindEntry(entries, id, IsAddedByHand)) {
      mounted.push_back(Mount(*entry));
    }
  }
  return mounted;
}

// Puts the frame first, then the hand-added accessories in their order. Caps are not scanned
// because ChooseStackFrame leaves out the colliding ones.
std::vector<ClashingAccessory> ListClashing(const StackSetup& setup) {
  std::vector<ClashingAccessory> clashing;
  if (setup.Frame.Found && setup.Frame.ConflictType == kCollides) {
    clashing.push_back({setup.Frame.IdAccessory, true, setup.Frame.Label});
  }
  for (const MountedAccessory& mounted : setup.HandAccessories) {
    if (mounted.ConflictType != kCollides) continue;
    clashing.push_back({mounted.IdAccessory, false, mounted.Label});
  }
  return clashing;
}

// Returns the model if it is a mesh with visible geometry, else null.
const ModelMesh* FindSolidModel(const ProjectorDatabase& database, const std::string& name) {
  const ModelMesh* mesh = database.GetModel3D(name);
  return mesh != nullptr && !mesh->isProcedural && !mesh->vertices.empty() ? mesh : nullptr;
}

// Cached per model.
ModelExtents ExtentsOf(const ProjectorDatabase& database, const ModelMesh& mesh) {
  // The key is the mesh's address, not its name, so a cached result belongs to that one object.
  DerivedValues& derived = database.Derived();
  if (const auto known = derived.Find<ModelExtents>(&mesh)) return *known;
  return *derived.Keep(&mesh, std::make_shared<const ModelExtents>(ComputeModelExtents(mesh)));
}

}  // namespace

std::int32_t ResolveStackFrameChoice(std::int32_t stored, bool legacy_custom_frame) {
  return stored == kNoFrameChoice && legacy_custom_frame ? kCustomFrameChoice : stored;
}

StackSetup ChooseStackFrame(const std::vector<AccessoryEntry>& entries, std::int32_t choice,
                            const std::vector<std::int32_t>& hand_added) {
  StackSetup setup;
  setup.Choice = choice;
  setup.IsCustomFrame = choice == kCustomFrameChoice;
  setup.Frame = ChooseFrame(entries, choice);
  for (const AccessoryEntry& entry : entries) {
    if (IsCap(entry) && entry.ConflictType != kCollides) setup.Caps.push_back(Mount(entry));
  }
  setup.HandAccessories = MountByHand(entries, hand_added);
  // Must come last, since it reads the frame and the hand-added accessories set above.
  setup.Clashing = ListClashing(setup);
  return setup;
}

void FillFrameDetails(const ProjectorDatabase& database, FrameChoice& frame) {
  const AccessoryRow* accessory = database.FindAccessory(frame.IdAccessory);
  const AccessoryFrameRow* row = database.AccessoryFrameOf(frame.IdAccessory);
  if (accessory == nullptr || row == nullptr) {
    frame = {};
    return;
  }
  frame.IdFrameType = row->IdFrameType;
  frame.StackMaxTableMount = row->StackMaxTableMount;
  frame.StackMaxCeilingMount = row->StackMaxCeilingMount;
  frame.StackHeight = row->StackHeight;
  frame.Weight = accessory->Weight;
  frame.IdPbrMaterial = ResolveAccessoryMaterial(database, *accessory).IdPbrMaterial;
  frame.Model3DName = accessory->Model3DName;
  const ModelMesh* mesh = FindSolidModel(database, frame.Model3DName);
  if (mesh == nullptr) return;
  const ModelExtents extents = ExtentsOf(database, *mesh);
  // Size is written even if the extents are not valid, so check HasBounds before using it. An axis
  // from -0.25 to 0.35 gives 0.6.
  frame.HasBounds = extents.valid;
  for (int axis = 0; axis < 3; ++axis) {
    frame.Size[axis] = std::fabs(extents.max[axis] - extents.min[axis]);
  }
  // Separate from HasBounds, because a mesh can have vertices to measure and no faces.
  frame.HasFaces = !mesh->faces.empty();
}

void FillAccessoryDetails(const ProjectorDatabase& database, MountedAccessory& accessory) {
  const AccessoryRow* row = database.FindAccessory(accessory.IdAccessory);
  if (row == nullptr) return;
  accessory.IdPbrMaterial = ResolveAccessoryMaterial(database, *row).IdPbrMaterial;
  accessory.Model3DName = row->Model3DName;
  accessory.HasMesh = FindSolidModel(database, row->Model3DName) != nullptr;
}

StackSetup ResolveStackSetup(const ProjectorDatabase& database, std::int32_t projector,
                             std::int32_t lens, std::int32_t choice,
                             const std::vector<std::int32_t>& hand_added) {
  StackSetup setup =
      ChooseStackFrame(ListModelAccessories(database, projector, lens), choice, hand_added);
  if (setup.Frame.Found) FillFrameDetails(database, setup.Frame);
  for (MountedAccessory& cap : setup.Caps) FillAccessoryDetails(database, cap);
  for (MountedAccessory& added : setup.HandAccessories) FillAccessoryDetails(database, added);
  return setup;
}

FrameChoice ResolveFrameChoice(const ProjectorDatabase& database, std::int32_t projector,
                               std::int32_t lens, std::int32_t accessory) {
  if (accessory <= 0) return {};
  // Turns the accessory id into a menu choice, which ChooseFrame turns back, so both callers share
  // one set of checks. Found can still become false in FillFrameDetails.
  FrameChoice frame = ChooseFrame(ListModelAccessories(database, projector, lens),
                                  ChoiceIdFromDatabaseId(accessory));
  if (frame.Found) FillFrameDetails(database, frame);
  return frame;
}

}  // namespace kavel

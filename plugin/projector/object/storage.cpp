/*
 * Moves a projector's held aim to and from documents, and its records into copies. The file holds
 * mode, target, lens anchor and body offset without any labels, so writer and reader must keep the
 * same order, and a change to it needs a new disk level. Reading fills a local value and hands it
 * over only when it is complete.
 */
#include "plugin/projector/object/storage.h"

#include <optional>

#include "plugin/projector/upkeep/upkeep.h"
#include "plugin/shaders/shaders.h"

namespace kavel {
namespace {

// A missing point is written as a zero vector with a false flag, so the fields after it keep their
// place.
bool WritePoint(host::HyperFile& file, const std::optional<host::Vector>& point) {
  return file.WriteVector(point.value_or(host::Vector())) && file.WriteBool(point.has_value());
}

bool ReadPoint(host::HyperFile& file, std::optional<host::Vector>& point) {
  host::Vector value;
  bool present = false;
  if (!file.ReadVector(value) || !file.ReadBool(present)) return false;
  // A missing point leaves the target as it was, so callers pass an empty one.
  if (present) point = value;
  return true;
}

}  // namespace

bool WriteAimHold(const AimHold& hold, host::HyperFile& file) {
  return file.WriteInt32(static_cast<std::int32_t>(hold.mode)) && WritePoint(file, hold.target) &&
         WritePoint(file, hold.lens_anchor) && file.WriteVector(hold.body_offset);
}

void ReadAimHold(AimHold& hold, MoveTracker& moves, host::HyperFile& file, std::int32_t level) {
  AimHold read;
  std::int32_t mode = 0;
  if (level < kProjectorDiskLevel || !file.ReadInt32(mode) || !ReadPoint(file, read.target) ||
      !ReadPoint(file, read.lens_anchor) || !file.ReadVector(read.body_offset)) {
    return;
  }
  read.mode = static_cast<HoldMode>(mode);
  hold = read;
  moves.restored_position.reset();
  // Tells the first build that the aim came from the file and need not be taken from the
  // container.
  moves.hold_state_restored = true;
}

void CopyProjectorRecords(const host::BaseObject& original, const ProjectorRecords& source,
                          ProjectorRecords& copy) {
  copy.hold = source.hold;

  // An undo may bring back the aim from before the parent moved.
  copy.moves.parent = source.moves.parent;
  copy.moves.parent_move = source.moves.parent_move;
  copy.moves.ignore_next_move = source.moves.ignore_next_move;
  copy.moves.hold_state_restored = source.moves.hold_state_restored;
  copy.moves.restored_position = source.moves.restored_position;
  copy.moves.last_world_position.reset();
  copy.moves.last_world_rotation.reset();

  copy.upkeep.lens_watch = {};  // accessories that an undo brings back stay

  // A copy of a copy has no slide yet.
  host::BaseShader* card = SlideCardShader(original);
  // Passing on the source's own card copy keeps the settings alive along a chain of copies.
  copy.copied_card =
      card == nullptr ? source.copied_card : CardCopy{card->Data(), GivenCardSettings(*card)};
}

}  // namespace kavel

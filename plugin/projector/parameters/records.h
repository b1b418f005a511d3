// What a projector keeps beside its parameters, split by subject. The host serialises access to one
// object, so only what is marked needs care on other threads. Lengths are centimetres.
#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/beam/aim.h"
#include "engine/catalogue/accessories.h"
#include "engine/placement/shift_region.h"
#include "engine/settings/projector_settings.h"
#include "host/plugins/object_data.h"

namespace kavel {

// The catalogue record of the chosen model. ProjectorRecordForObject keeps it current.
struct RecordCache {
  // What the record was read for.
  struct Key {
    std::int32_t model = 0;
    std::int32_t lens = 0;
    std::int32_t frame_choice = 0;
    std::int32_t accessory_choice = 0;
    host::Vector colour;

    friend bool operator==(const Key&, const Key&) = default;
  };

  std::optional<Key> key;  // nullopt: the next request reads the catalogue
  // Where it was read from. A replaced or touched file is opened as another instance.
  std::weak_ptr<const ProjectorDatabase> database;
  // The record read last; never null.
  std::shared_ptr<const ProjectorSettings> settings = SharedNone<ProjectorSettings>();
  // Where the lens can put the picture; also kept for a custom projector.
  ShiftRegion shift_region = {.width = 0, .aspect = MatrixAspect(1920, 1080)};
  // The extra shifts of a stack's corner machines, as of the last RefreshStackTileOffsets.
  std::vector<Point2> tile_offsets;

  // Null for a custom projector, without a catalogue, and after Invalidate.
  const ProjectorSettings* Current() const { return key ? settings.get() : nullptr; }
  void Invalidate() { key.reset(); }
};

// The handle that was grabbed last. It decides where the object's origin stands and what follows
// when the object moves. The values are stored in documents and are the host's handle indices.
enum class HoldMode : std::int32_t {
  kNone = 0,        // the origin is at the lens; also the handle of the body
  kBodyCentre = 1,  // the origin is in the middle of the body
  kTarget = 2,      // the origin is at the target and the lens is anchored
  kWidthDrag = 3,
  kShiftDrag = 4,
  kBankDrag = 5,
  kAxisCentre = 6,  // the origin is half-way to the target and the lens is anchored
  kRatioDrag = 7,
  kGaugeDrag = 8,
  kGaugeResize = 9,
};

// The projector's target, and its lens relative to the object's origin. The only record that is
// saved with the document.
struct AimHold {
  HoldMode mode = HoldMode::kNone;
  std::optional<host::Vector> target;       // world
  std::optional<host::Vector> lens_anchor;  // world; holds the lens while the origin is elsewhere
  host::Vector body_offset;                 // of the origin from the lens, in the object's axes
};

struct ParentPlace {
  std::uint64_t guid = 0;  // 0 without a parent
  host::Matrix world;
};

// A place of the parent, and how a steep picture lay there.
struct ParentStop {
  host::Matrix parent;
  AimState aim;
};

// A projector before its parent began to move. What becomes of its lens and shift then depends only
// on where the parent stands, not on its way there.
struct ParentMove {
  host::BaseContainer before;
  std::optional<host::BaseContainer> after;  // as the build after the parent's last move left it
  std::vector<ParentStop> stops;             // since then, where the beam was not level
};

// Distinguishes the user's moves of the object from those of its parent and from the projector's
// own.
struct MoveTracker {
  std::optional<ParentPlace> parent;  // at the last evaluation; the aim's world points go with it
  std::optional<ParentMove> parent_move;
  std::optional<host::Vector> last_world_position;
  std::optional<host::Matrix> last_world_rotation;  // without scale
  // From the aim data of a document without saved records; the next execution moves the object
  // there.
  std::optional<host::Vector> restored_position;
  bool hold_state_restored = false;
  bool protection_tag_reset = false;
  bool ignore_next_move = false;
  bool target_follows_move = false;
  bool place_was_typed = false;  // since the last build
};

// Whether a build needs an image for the light of a renderer that cannot project a shader.
enum class GoboMode : std::int32_t { kNone = 0, kViewport = 1, kFinalRender = 2 };

class GoboImage;
// By machine. They keep the files that the lights refer to.
using GoboImages = std::map<std::int32_t, std::shared_ptr<const GoboImage>>;

struct LastBuild {
  // {-right, up, -forward} of the beam in the object's axes, with and without the bank. They are
  // orthonormal in the world, not under a scaled parent's axes.
  host::Matrix beam_frame;
  host::Matrix unbanked_beam_frame;
  std::optional<host::Matrix> world;                // of the object when it was built
  std::weak_ptr<const ProjectorDatabase> database;  // that its record came from
  GoboMode render_state = GoboMode::kNone;
  std::uint32_t slide_shader_dirty = 0;
  GoboImages gobos;
  std::uint64_t synced_state = 0;  // as SyncBuiltObjects left the objects
};

// Work on the document that is done between builds. Main thread, except `slide_doc_synced`.
struct Upkeep {
  std::atomic<bool> slide_doc_synced = false;  // the projector's materials exist
  std::uint64_t slide_doc_hash = 0;
  std::uint64_t shared_materials = 0;                   // identifies those of the last sync
  std::optional<std::uint32_t> casing_edit_time;        // the host's milliseconds
  std::optional<std::uint32_t> casing_sync_armed_time;  // while a sync waits
  LensWatch lens_watch;
};

// The settings of a test card, and those that its projector last gave it.
struct CardCopy {
  host::BaseContainer settings;
  host::BaseContainer given;
};

struct ProjectorRecords {
  RecordCache cache;
  AimHold hold;
  MoveTracker moves;
  LastBuild built;
  Upkeep upkeep;
  std::optional<CardCopy> copied_card;  // of the original, whose slide may be in another document
};

// The base of the projector's class, so that jobs and the public functions can get from an object
// to its records. Everything else takes the records that it needs as arguments.
class ProjectorData : public host::ObjectData {
 public:
  ProjectorRecords& Records() { return records_; }
  const ProjectorRecords& Records() const { return records_; }

 private:
  ProjectorRecords records_;
};

// Null unless the object is a projector with its instance and its container.
ProjectorRecords* RecordsOf(const host::BaseObject* object);

}  // namespace kavel

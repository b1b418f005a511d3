/*
 * Brings an object's marked texture tags in line with a list of cameras. SyncMapTextureTags first
 * reviews the tags already there, which drops or refreshes them and fills `tagged_`, and then
 * inserts clones for the cameras that are still untagged and need one. Everything is looked up by
 * the camera's index in `cameras_`. That is a span, so the caller's array must outlive the pass.
 */
#include "plugin/interaction/map_tags.h"

#include <cmath>

#include "plugin/interaction/map_cameras.h"

namespace kavel {
namespace {

constexpr Param<host::BaseLink> TAG_MATERIAL{.id = host::TEXTURETAG_MATERIAL};
constexpr Param<host::BaseLink> TAG_CAMERA{.id = host::TEXTURETAG_CAMERA};
constexpr Param<double> TAG_CAMERA_ASPECT{.id = host::TEXTURETAG_CAMERA_ASPECT};

constexpr std::int32_t kFrontSide = 1;

bool IsMapTag(const host::BaseTag& tag) {
  return tag.GetType() == host::Ttexture && HasMappingMark(tag);
}

// Deletes the object's map tags for which `keep` is false, and returns whether there were any.
template <class Keep>
bool FilterMapTags(host::BaseObject& object, const Keep& keep) {
  bool removed = false;
  host::BaseTag* next = nullptr;
  for (host::BaseTag* tag = object.GetFirstTag(); tag != nullptr; tag = next) {
    // Read before the tag can be removed, since a removed tag no longer leads to the rest of the
    // list.
    next = tag->GetNext();
    if (!IsMapTag(*tag) || keep(*tag)) continue;
    object.RemoveTag(tag);
    removed = true;
  }
  return removed;
}

host::Owned<host::BaseTag> MakePrototype(const MapCameraRecord& record) {
  host::Owned<host::BaseTag> tag = host::BaseTag::Alloc(host::Ttexture);
  if (tag == nullptr) return nullptr;
  Set(*tag, TAG_MATERIAL, host::BaseLink(record.material));
  tag->SetParameter(host::TEXTURETAG_PROJECTION, host::PROJECTION_CAMERA);
  Set(*tag, TAG_CAMERA, host::BaseLink(record.camera));
  tag->SetParameter(host::TEXTURETAG_ADD_MATERIAL, 1);
  tag->SetParameter(host::TEXTURETAG_TILE, 0);
  tag->SetParameter(host::TEXTURETAG_SIDE, kFrontSide);
  tag->SetParameter(host::TEXTURETAG_PIXEL_ASPECT, 1.0);
  Set(*tag, TAG_CAMERA_ASPECT, record.aspect);
  MarkAsMapping(*tag);
  // Without its mark it would pass for the user's, and be made again and again.
  return HasMappingMark(*tag) ? std::move(tag) : nullptr;
}

bool SetFloatParameterIfChanged(host::BaseList2D& node, const Param<double>& param, double value) {
  if (std::abs(Get(node, param) - value) < 1e-9) return false;
  Set(node, param, value);
  return true;
}

bool RefreshTag(host::BaseTag& tag, const MapCameraRecord& record) {
  // Comes before the early return below, so a new aspect is written even if the material stays.
  const bool reshaped = SetFloatParameterIfChanged(tag, TAG_CAMERA_ASPECT, record.aspect);
  const host::BaseLink material(record.material);
  // A record without a material leaves the tag's present link alone.
  if (record.material == nullptr || Get(tag, TAG_MATERIAL) == material) return reshaped;
  Set(tag, TAG_MATERIAL, material);
  return true;
}

}  // namespace

MapTagPass::MapTagPass(std::span<const MappedCamera> cameras)
    : cameras_(cameras), prototypes_(cameras.size()) {
  for (std::size_t i = 0; i < cameras.size(); ++i) indices_[cameras[i].record.camera] = i;
}

MapTagPass::Outcome MapTagPass::SyncMapTextureTags(host::BaseObject& object) {
  Outcome outcome = {.changed = ReviewTags(object)};
  // Taken after the review, which may have removed the former last tag. Each added tag becomes the
  // next anchor, so new tags stand in camera order.
  host::BaseTag* last = object.GetLastTag();
  for (std::size_t i = 0; i < cameras_.size(); ++i) {
    const auto& [record, hits] = cameras_[i];
    if (tagged_[i] || record.material == nullptr || !hits->NeedsTag(&object)) continue;
    if (host::BaseTag* added = object.InsertTag(MakeTag(i), last)) {
      last = added;
      outcome.changed = true;
    } else {
      // The loop goes on, so one failure does not cost the other cameras their tags.
      outcome.complete = false;
    }
  }
  return outcome;
}

// Keeps and refreshes the first tag of each camera that may have one here, and notes it in
// `tagged_`. Returns whether it changed anything.
bool MapTagPass::ReviewTags(host::BaseObject& object) {
  // The pass is reused for many objects, so the notes of the previous one must go.
  tagged_.assign(cameras_.size(), false);
  bool refreshed = false;
  const bool removed = FilterMapTags(object, [&](host::BaseTag& tag) {
    const std::optional<std::size_t> i = CameraIndexOf(tag);
    // With two tags for camera 0, the first sets `tagged_[0]` and stays, and the second fails here
    // and is deleted. A tag whose camera is not in the list goes too.
    if (!i || tagged_[*i] || !cameras_[*i].hits->MayKeepTag(&object)) return false;
    tagged_[*i] = true;
    refreshed |= RefreshTag(tag, cameras_[*i].record);
    return true;
  });
  return removed || refreshed;
}

std::optional<std::size_t> MapTagPass::CameraIndexOf(const host::BaseTag& tag) const {
  const host::BaseList2D* camera = Get(tag, TAG_CAMERA).GetLink(tag.GetDocument(), host::Obase);
  const auto found = indices_.find(camera);
  return found == indices_.end() ? std::nullopt : std::optional(found->second);
}

host::Owned<host::BaseTag> MapTagPass::MakeTag(std::size_t camera) {
  host::Owned<host::BaseTag>& prototype = prototypes_[camera];
  // Made at first need. After a failure the slot stays null, so the next object that needs this
  // camera tries again.
  if (prototype == nullptr) prototype = MakePrototype(cameras_[camera].record);
  return prototype == nullptr ? nullptr : prototype->GetClone();
}

bool RemoveMapTags(host::BaseObject& object) {
  return FilterMapTags(object, [](const host::BaseTag&) { return false; });
}

}  // namespace kavel

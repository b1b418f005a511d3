/*
 * Decides whether a projector's generated objects are out of date, and builds them again if so. A
 * build first settles the parameters, from moves through optics to the aim at a target, and only
 * then makes the root, hangs the hierarchy below it and adds cameras and lights for the emitters.
 * LastBuild carries what one build leaves for the next: the render mode, the state of the test
 * card, the catalogue and the gobo images. A separate step then sets the node bits of the finished
 * cache, guarded by a hash of its own.
 */
#include "plugin/projector/scene/scene_build.h"

#include <utility>

#include "engine/base/change_hash.h"
#include "engine/beam/projection_light.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/held_catalogue.h"
#include "plugin/base/main_jobs.h"
#include "plugin/base/node_bits.h"
#include "plugin/base/preferences.h"
#include "plugin/materials/materials.h"
#include "plugin/projector/optics/model_rules.h"
#include "plugin/projector/optics/optics_update.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/projection_box.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/move_tracking.h"
#include "plugin/projector/placement/parent_moves.h"
#include "plugin/projector/placement/protection_tag.h"
#include "plugin/projector/placement/root_placement.h"
#include "plugin/projector/placement/throw_distance.h"
#include "plugin/projector/rules/lens_choice.h"
#include "plugin/projector/rules/naming.h"
#include "plugin/projector/scene/cameras.h"
#include "plugin/projector/scene/gate_box.h"
#include "plugin/projector/scene/gate_clearance.h"
#include "plugin/projector/scene/gobo_images.h"
#include "plugin/projector/scene/hierarchy.h"
#include "plugin/projector/scene/machine.h"
#include "plugin/projector/scene/projection_light.h"

namespace kavel {
namespace {

bool IsForRender(const host::HierarchyHelp* help) {
  return help != nullptr && (help->build_flags & host::kBuildForRender) != 0;
}

// Gives kNone for a projector outside a document and for renderers other than Redshift, so that
// the gobo code stays idle there.
GoboMode GoboModeOf(const host::BaseObject& projector, const host::HierarchyHelp* help) {
  const host::BaseDocument* document = projector.GetDocument();
  const host::RenderData* settings =
      document != nullptr ? document->GetActiveRenderData() : nullptr;
  if (settings == nullptr ||
      settings->Data().GetInt32(host::RDATA_RENDERENGINE) != host::RENDERENGINE_REDSHIFT) {
    return GoboMode::kNone;
  }
  return IsForRender(help) ? GoboMode::kFinalRender : GoboMode::kViewport;
}

// The test card that the projector's gobos show; null when it needs none.
const host::BaseShader* GoboCard(const host::BaseObject& projector, GoboMode mode) {
  // Without a card its dirty count is taken as 0, so edits to the slide cause no rebuild through
  // it under other renderers.
  if (mode == GoboMode::kNone) return nullptr;
  return SlideTestPatternShader(
      LinkedMaterial(projector, PROJECTOR_SLIDE_MATERIAL, projector.GetDocument()));
}

// Drawing or a window has read the record from a newer catalogue than the last build did. An update
// asks for a rebuild itself, but not a file that is replaced by hand, nor if its job is refused.
bool CatalogueChanged(const LastBuild& built, const RecordCache& cache) {
  // Compares owners instead of addresses: the two differ if either sorts before the other, and two
  // empty pointers count as equal.
  return built.database.owner_before(cache.database) || cache.database.owner_before(built.database);
}

// Also records the renderer and the state of the card that it compared.
bool NeedsBuild(const Placement& placement, const host::HierarchyHelp* help) {
  const auto& [object, data, hold, moves, built] = placement;
  const GoboMode mode = GoboModeOf(object, help);
  const host::BaseShader* card = GoboCard(object, mode);
  const std::uint32_t card_dirty = card != nullptr ? card->GetDirty(host::DIRTYFLAGS_DATA) : 0;
  // Both exchanges run before the return below, whose || stops at the first true operand. Inside
  // it, one of two changes that come together could stay unrecorded and cause a second build.
  const bool other_mode = std::exchange(built.render_state, mode) != mode;
  const bool other_card = std::exchange(built.slide_shader_dirty, card_dirty) != card_dirty;
  return other_mode || other_card || help == nullptr || help->CheckCache(object) ||
         object.IsDirty(host::DIRTYFLAGS_DATA) || MovedSinceBuild(built, object);
}

// Settles a move of the parent before the projector's own. The first remounts the lens with
// Kept::kLens; a move of the projector itself keeps the body if the lens is the anchor, and
// otherwise counts as a new stand.
void FollowMoves(const Placement& placement, RecordCache& cache, bool moved_by_parent) {
  if (moved_by_parent) {
    SyncSceneDistance(placement);
    MountBestLens(placement, cache, Kept::kLens);
  }
  RestoreHoldState(placement);
  if (TrackMove(placement)) {
    if (placement.hold.lens_anchor) {
      MountBestLens(placement, cache, Kept::kBody);  // the origin is at the target
    } else {
      MountBestLensOnNewStand(placement, cache);
    }
  }
  // The exchange returns the old flag, so the tag is updated once and then left alone while the
  // flag stays set.
  if (!std::exchange(placement.moves.protection_tag_reset, true)) {
    UpdateProtectionTag(placement.object);
  }
  TrackRotation(placement);
}

void UpdateOptics(const Placement& placement, RecordCache& cache) {
  SyncSceneDistance(placement);
  // In target mode the record is not applied to the parameters here, but the optics and the lens
  // below are updated in every mode.
  if (placement.hold.mode != HoldMode::kTarget) {
    ApplyProjectorRecord(placement.data, ProjectorRecordForObject(cache, placement.data));
  }
  UpdateOpticsAndLens(placement, cache, Kept::kLens);
}

// The scene hook names projectors and their slides before they are built, too early for this lens.
void AnnounceNewLens(host::BaseObject& object) {
  AutoRenameProjector(object, Renaming::kOnlyWhenRemembered);
  RequestActiveViewRedraw();
}

// What all lights of one build have in common.
struct Lighting {
  // A reference, like `built` below, so a Lighting must not outlive the build that made it.
  const host::BaseObject& projector;
  BeamFrame beam;  // in the root's coordinates
  double clearance = 0;
  double lens_overhang = 0;
  double brightness = 1;
  // Its gobo map is emptied when `last_gobos` is filled, and AddGoboLight fills it again unit by
  // unit.
  LastBuild& built;
  GoboImages last_gobos;  // those that this build does not take over lose their files
};

// The gobo's light replaces the standard light and the gate in renders.
void AddGoboLight(const Emitter& emitter, const Lighting& lighting) {
  const GoboMode mode = lighting.built.render_state;
  const host::BaseShader* card = GoboCard(lighting.projector, mode);
  if (card == nullptr) return;
  const GoboWindowFit window = UntiltedGoboWindow(emitter.picture);
  const std::int32_t width = Get(lighting.projector.Data(), COMPUTED_MATRIX_WIDTH);
  // An emitter without a unit goes under 0 in the gobo map.
  const std::int32_t unit = emitter.unit ? emitter.unit->Number() : 0;
  // The image that the same unit had in the last build is offered to MakeGoboImage, which may take
  // it over.
  const auto last = lighting.last_gobos.find(unit);
  const SharedGobo image =
      MakeGoboImage({.projector = lighting.projector,
                     .card = *card,
                     .mode = mode,
                     .unit = unit,
                     .card_width = width > 0 ? width : MatrixSize().width,
                     .square = {window.u0, window.v0, window.side},
                     .aspect = emitter.picture.aspect},
                    last != lighting.last_gobos.end() ? last->second : nullptr);
  if (image == nullptr) return;
  host::Owned<host::BaseObject> gobo = MakeGoboLight(
      *emitter.light, lighting.beam, window.cone_tangent, lighting.brightness, image->Path());
  if (gobo == nullptr) return;
  // Holding the image here keeps its file for the light that names its path, until a later build
  // replaces the map.
  lighting.built.gobos[unit] = image;
  emitter.parent.InsertFirst(std::move(gobo));
  // Switched off only now that the gobo's light exists. On each earlier return the standard light
  // and the gate box stay in the render, so the projector does not go dark.
  emitter.light->SetRenderMode(host::MODE_OFF);
  if (emitter.box != nullptr) emitter.box->SetRenderMode(host::MODE_OFF);
}

// The standard light is fitted even if a gobo's light has replaced it, because just its render
// mode was switched off and it still shows in the views.
void SyncProjectionLight(const Emitter& emitter, const Lighting& lighting) {
  if (emitter.light != nullptr) {
    AddGoboLight(emitter, lighting);
    FitProjectionLight(*emitter.light, lighting.beam, emitter.picture, lighting.brightness);
  }
  if (emitter.box != nullptr) {
    FitGateBox(*emitter.box, lighting.beam, emitter.picture, lighting.clearance);
  }
}

void AddCamerasAndFitLights(host::BaseObject& root, const std::vector<Emitter>& emitters,
                            const Lighting& lighting) {
  const host::BaseObject& projector = lighting.projector;
  // The cache passed here cannot be the new root, which the host receives only when the build
  // returns.
  root.InsertFirst(BuildProjectorCamera(projector.GetCache(), lighting.beam,
                                        PictureOf(projector.Data()), lighting.clearance,
                                        lighting.lens_overhang));
  const bool mapped = ProjectionBoxSuppressed(&projector);
  for (const Emitter& emitter : emitters) {
    SyncProjectionLight(emitter, lighting);
    // Emitters without a unit get no mapping camera of their own.
    if (mapped && emitter.unit) {
      emitter.parent.InsertFirst(
          BuildStackMapCamera(lighting.beam, emitter.picture, emitter.unit->Number()));
    }
  }
}

// Everything that SyncBuiltObjects depends on. A change of the world matrix leads to a build.
std::uint64_t BuiltObjectsHash(const host::BaseObject& object, bool mapping) {
  // The mapping preference is part of the hash, so that switching it leads to a new pass even
  // though no object has changed. A missing cache counts as 0.
  constexpr std::int32_t kAnyChange = host::HDIRTYFLAGS_OBJECT | host::HDIRTYFLAGS_OBJECT_MATRIX |
                                      host::HDIRTYFLAGS_OBJECT_HIERARCHY;
  const host::BaseObject* root = object.GetCache();
  return ChangeHash()
      .Mix(mapping)
      .Mix(object.GetDirty(host::DIRTYFLAGS_CACHE))
      .Mix(object.GetHDirty(kAnyChange))
      .Mix(root != nullptr ? root->GetHDirty(kAnyChange) : 0)
      .Value();
}

}  // namespace

host::VirtualObjects BuildProjectorScene(const Placement& placement, RecordCache& cache,
                                         const host::HierarchyHelp* help) {
  // The members are references: although `placement` is const, the steps below change the
  // projector's parameters and its record of the last build.
  const auto& [object, data, hold, moves, built] = placement;
  // Read before the moves and the optics, either of which may mount another lens. The comparison
  // further down tells whether one did.
  const std::int32_t lens = Get(data, PROJECTOR_LENS);
  const bool moved_by_parent = TrackParent(placement);
  // NeedsBuild stands first because it also records the renderer and the card; behind a true
  // CatalogueChanged it would be skipped.
  if (!NeedsBuild(placement, help) && !CatalogueChanged(built, cache)) {
    return host::VirtualObjects::Keep();
  }

  // Has to be a named local, so that it lives until the function returns; records of the catalogue
  // are read down to the lights.
  const HeldCatalogue catalogue;
  const bool flattened = IsFlattened(object.GetMg());  // it has no place until that is undone
  if (!flattened) FollowMoves(placement, cache, moved_by_parent);
  UpdateOptics(placement, cache);
  // Taken after UpdateOptics, whose lookups may move the cache to another catalogue. Noted
  // earlier, it could differ from the cache at once and cause a needless build.
  built.database = cache.database;
  if (!flattened) AimAtTarget(placement);

  host::Owned<host::BaseObject> root = MakeRootNull(IsCustom(data));
  if (root == nullptr) {
    // This path never reaches PlaceBuiltRoot, so the world matrix is recorded here.
    built.world = object.GetMg();
    return {};
  }
  // Computed after AimAtTarget, which may still change the parameters. The root's placement and
  // the beam both use this one value and so agree.
  const host::Vector direction = ProjectionDirection(data, LoadedRecord(cache.Current()));
  PlaceBuiltRoot(placement, *root, direction);
  if (Get(data, PROJECTOR_LENS) != lens) AnnounceNewLens(object);
  const ProjectorSettings* model = LoadedRecord(cache.Current());
  const BeamFrame beam = BodyBeamFrame(ToDreulDir(direction));
  // The exchange hands the last build's gobos to Lighting and leaves the map empty. The temporary
  // lives to the end of this statement, and images that were not stored again are released with
  // it. Final renders take the brightness from PROJECTOR_FRAME_LIGHT, views from the slide's
  // strength.
  AddCamerasAndFitLights(
      *root, BuildProjectorHierarchy(*root, object, model, beam),
      {.projector = object,
       .beam = beam,
       .clearance = GateClearance(data),
       .lens_overhang = LensOverhang(data, model),
       .brightness = IsForRender(help) ? Get(data, PROJECTOR_FRAME_LIGHT) : SlideStrength(data),
       .built = built,
       .last_gobos = std::exchange(built.gobos, {})});
  // Filled once: the first build after a parent's move stores the parameters as it leaves them,
  // and later builds do not overwrite them.
  if (moves.parent_move && !moves.parent_move->after) moves.parent_move->after = data;
  return root;
}

void SyncBuiltObjects(host::BaseObject& object, LastBuild& built) {
  const bool mapping = PrefsCameraMapping();
  if (built.synced_state == BuiltObjectsHash(object, mapping)) return;
  if (host::BaseObject* root = object.GetCache()) {
    if (host::BaseObject* camera = FindProjectorCamera(root)) {
      camera->ChangeNBit(NBIT_EDITOR_HIDE, true);
    }
    HideProjectionLights(root);
    // The camera and the lights are hidden in each pass, while the root's symbol shows as long as
    // the projector is active.
    root->ChangeNBit(NBIT_EDITOR_HIDE, !IsProjectorActive(&object));
  }
  if (mapping) SyncProjectorCameraMapping(object);
  // Hashed again instead of reusing the value from above, because changing bits and moving cameras
  // can raise the very counts that are hashed. With the old value the next call could repeat all
  // the work.
  built.synced_state = BuiltObjectsHash(object, mapping);
}

// The clearance is updated on every call, even when SyncBuiltObjects finds nothing to do.
void SyncBuiltScene(host::BaseObject& object, LastBuild& built, host::BaseDocument& document) {
  SyncBuiltObjects(object, built);
  UpdateShadowGateClearance(object, document);
}

}  // namespace kavel

/*
 * Carries a change to a projector's parameters through to everything that depends on it.
 * FollowUpEdit resolves the edited id, records lens, shift and picture in an Edit, and walks
 * kFollowUps once from top to bottom, running the steps whose condition accepts the edit. The
 * upper rows adjust inputs, the middle ones solve the optics from those inputs, and the lower ones
 * bring name and looks in line with the result, so moving a row changes what it sees.
 * FollowUpReconfiguration has no single id to go by, so it compares the container with its earlier
 * parameters and calls much the same helpers in a fixed order.
 */
#include "plugin/projector/object/edit_follow_ups.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/number_text.h"
#include "engine/catalogue/queries.h"
#include "engine/placement/choice_ids.h"
#include "host/loop/events.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/held_catalogue.h"
#include "plugin/base/main_jobs.h"
#include "plugin/materials/materials.h"
#include "plugin/projector/object/display_switches.h"
#include "plugin/projector/optics/model_rules.h"
#include "plugin/projector/optics/optics_edits.h"
#include "plugin/projector/optics/optics_update.h"
#include "plugin/projector/optics/record_cache.h"
#include "plugin/projector/optics/stack_rules.h"
#include "plugin/projector/parameters/choices.h"
#include "plugin/projector/parameters/custom_fields.h"
#include "plugin/projector/parameters/description_ids.h"
#include "plugin/projector/parameters/gadget_types.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/placement/aim_data.h"
#include "plugin/projector/placement/hold_modes.h"
#include "plugin/projector/placement/throw_distance.h"
#include "plugin/projector/rules/edits.h"
#include "plugin/projector/rules/lens_choice.h"
#include "plugin/projector/rules/moved_pictures.h"
#include "plugin/projector/rules/naming.h"
#include "plugin/projector/rules/stacking.h"
#include "plugin/projector/upkeep/upkeep.h"

namespace kavel {
namespace {

// The inputs of the calculation modes, by mode index.
constexpr std::int32_t kModeInputs[] = {PROJECTOR_WIDTH.id, PROJECTOR_DISTANCE.id,
                                        PROJECTOR_PIXEL_SIZE.id, PROJECTOR_LUX.id};

// The state that the follow-ups share during one edit. It derives from Placement so that it can be
// passed straight to functions that take one. The cache and upkeep are references, so an Edit must
// not outlive the call that made it. The three "before" members are filled before the first
// follow-up runs, but after the host has stored the new value.
struct Edit : Placement {
  RecordCache& cache;
  Upkeep& upkeep;
  std::int32_t id;
  std::int32_t lens_before;
  Point2 shift_before;
  PicturePlace picture_before;

  // Looked up again at each use rather than kept in a member, because an earlier step may have
  // changed the parameters that the record belongs to.
  const ProjectorSettings* Record() const { return ProjectorRecordForObject(cache, data); }
  // True only if a follow-up has replaced the lens. When the user picks a lens, the new id is
  // already stored as lens_before, so that edit alone does not count here and conditions must list
  // PROJECTOR_LENS as well.
  bool ChangedLens() const { return Get(data, PROJECTOR_LENS) != lens_before; }
};

void SwitchTargetMode(const Edit& edit) {
  SetFreeFromTarget(edit, Get(edit.data, PROJECTOR_FREE_FROM_TARGET));
  edit.object.Message(host::MSG_UPDATE);
  host::EventAdd();
}

// A typed position ends a width drag, while other hold modes go on. The aim data is stored last,
// after the moves and the hold have been brought up to date.
void NoteTypedPosition(const Edit& edit) {
  edit.object.SetDirty(host::DIRTYFLAGS_DATA);
  edit.moves.place_was_typed = true;
  if (edit.hold.mode == HoldMode::kWidthDrag) edit.hold.mode = HoldMode::kNone;
  StoreAimData(edit);
}

void ForgetMaterials(const Edit& edit) {
  edit.upkeep.slide_doc_synced = false;
}

// The description is marked dirty only if the refit reports a change, which spares the host a
// rebuild of the panel.
void RefitFrame(const Edit& edit) {
  if (RefitCustomFrame(edit.data)) edit.object.SetDirty(host::DIRTYFLAGS_DESCRIPTION);
}

void NoteCasing(const Edit& edit) {
  if (IsCustom(edit.data)) NoteCasingEdit(edit.object, edit.upkeep);
}

// The lens may not be wider than the shorter side of the face: a body of 40 by 15 with a lens of
// 20 gets a lens of 15. A smaller lens is left alone. With a side of zero the limit is
// kOpticsFloor, so the diameter is not forced to zero.
void LimitLensDiameter(const Edit& edit) {
  const double face =
      std::fmin(Get(edit.data, CUSTOM_BODY_WIDTH), Get(edit.data, CUSTOM_BODY_HEIGHT));
  const double largest = std::fmax(face, kOpticsFloor);
  if (Get(edit.data, CUSTOM_LENS_DIAMETER) > largest) Set(edit.data, CUSTOM_LENS_DIAMETER, largest);
}

void FitChosenFrame(const Edit& edit) {
  if (Get(edit.data, PROJECTOR_FRAME_CHOICE) == kCustomFrameChoice) {
    FitCustomFrameToBody(edit.data, edit.Record());
  }
}

void ClampCustomRange(const Edit& edit) {
  ClampCustomThrowRangeParams(edit.data);
}

// Mounts the lens of the new model that comes nearest to the picture. A locked lens stays if the
// model has it.
void ResetChoicesForOtherModel(const Placement& placement, RecordCache& cache, bool clear_choices) {
  host::BaseContainer& data = placement.data;
  // Ratio, lens and lock are read before the reset, which may overwrite them.
  const double ratio = Get(data, PROJECTOR_THROW_RATIO);
  const std::int32_t lens = Get(data, PROJECTOR_LENS);
  const bool locked = Get(data, PROJECTOR_LENS_LOCKED);
  // On false nothing below may run: no lens is mounted, and ratio and lock stay as they are
  // stored.
  if (!ResetChoicesAfterModelChange(data, clear_choices)) return;
  Set(data, PROJECTOR_THROW_RATIO, ratio);
  // The lock holds during the mounting only if the reset left the same lens. If lens 7 was locked
  // and is still 7, it stays locked; if the reset put another id there, the lock is lifted so that
  // a better lens can be mounted. The user's own setting returns two lines below.
  Set(data, PROJECTOR_LENS_LOCKED, locked && Get(data, PROJECTOR_LENS) == lens);
  MountBestLensOnNewStand(placement, cache);
  Set(data, PROJECTOR_LENS_LOCKED, locked);
}

// The frame grows after the reset, so that it is measured against the record of the new model with
// its new choices.
void ResetChoices(const Edit& edit) {
  ResetChoicesForOtherModel(edit, edit.cache, /*clear_choices=*/true);
  GrowCustomFrameToModel(edit.data, edit.Record());
}

void ResyncToLens(const Edit& edit) {
  TakeStand(edit.data);  // the lens stays in its place, so the body has another one
  const ProjectorSettings* record = LoadedRecord(edit.Record());
  // A lens id below 1 stands for "(auto)". Only a loaded record without a relation needs an
  // explicit lens here; with no record the choice is left as it is.
  if (Get(edit.data, PROJECTOR_LENS) < 1 && record != nullptr && !record->HasRelation) {
    // Without a default lens, "(auto)" is any.
    Set(edit.data, PROJECTOR_LENS,
        DefaultLensIdOf(*GetProjectorDatabase(), Get(edit.data, PROJECTOR_MODEL)));
    MountBestLensOnNewStand(edit, edit.cache);
  }
  // Asks for the record again, since the lens may have been replaced just above.
  ResyncAfterLensChange(edit, edit.Record());
}

// For the figure that was edited. A typed distance is that of the lens.
void MountLensForFigure(const Edit& edit) {
  // The last update has another mode after a mode tab, which asks for no other picture.
  const CalcBlockData* last = Get(edit.data, PROJECTOR_CALC_BLOCK);
  if (last != nullptr && last->mode != Get(edit.data, PROJECTOR_CALC_MODE)) return;
  if (edit.id == PROJECTOR_DISTANCE.id) return MountBestLensOnNewStand(edit, edit.cache);
  MountBestLens(edit, edit.cache, Kept::kStand);
}

// Without a target, one is placed straight ahead at the nominal distance and stored, and the lens
// is left alone. With a target that the projector follows, the distance is taken from it. A
// projector that has a target but is free from it needs nothing.
void SwitchPlacementMode(const Edit& edit) {
  if (!edit.hold.target) {
    edit.hold.target = PointAhead(edit.hold, edit.object, NominalDistance(edit.data));
    StoreAimData(edit);
  } else if (!Get(edit.data, PROJECTOR_FREE_FROM_TARGET)) {
    // The distance has to be set first, as the lens is chosen to suit it and the resync then works
    // from that lens. The edited id is the placement mode here, so MountLensForFigure keeps the
    // stand.
    RetargetDistance(edit);
    MountLensForFigure(edit);
    ResyncToLens(edit);
  }
}

// Gives the overload that takes data and record the signature that the table needs. The call
// inside goes to that overload and is no recursion.
void RescalePixelSize(const Edit& edit) {
  RescalePixelSize(edit.data, edit.Record());
}

void RefuseStack(const Edit& edit) {
  EnforceStackReach(edit.object, edit.id, edit.Record());
}

// The wish is read before the update, which may lower the stored gap, and is compared with what is
// left afterwards.
void UpdateOpticsAndGap(const Edit& edit) {
  const double asked = Get(edit.data, STACK_GAP);
  UpdateOpticsAfterEdit(edit, edit.cache);
  const double gap = Get(edit.data, STACK_GAP);
  // Only a gap that the user typed is worth a message: a gap of 300 cut to 250 is reported, but
  // not when the cut follows from an edit of the width. The negated comparison also returns if
  // either value is not a number.
  if (edit.id != STACK_GAP.id || !(asked - gap > kParamTolerance)) return;
  edit.object.SetDirty(host::DIRTYFLAGS_DESCRIPTION);
  ShowMessageWhenMouseUp(
      "Horizontal gap limited to " + FixedNumberText(gap / kHostUnitsPerMetre, 3) +
      " m: with a wider gap the lens shift cannot bring the outer projectors onto the image.\n\n"
      "The projectors stay parallel, so lens shift is all that converges them. "
      "Use a wider image or a lens with more shift.");
}

// Locking or unlocking leaves the machine where it stands. After a change of kind or model the
// lens is held instead, so the body may end up elsewhere and its stand is taken over after the
// update.
void ReplaceUnfitLens(const Edit& edit) {
  if (edit.id == PROJECTOR_LENS_LOCKED.id) {
    UpdateOpticsAndLens(edit, edit.cache, Kept::kStand);
  } else {  // for another machine, whose lens stays in its place
    UpdateOpticsAndLens(edit, edit.cache, Kept::kLens);
    TakeStand(edit.data);
  }
}

// A lens that the user chose stays. What it gives in place of the picture is then asked for.
void KeepChosenLens(const Edit& edit) {
  // With "(auto)" there is no chosen lens to keep. The id is that of the lens, so ReplaceUnfitLens
  // takes its second branch, which holds the lens in place.
  if (Get(edit.data, PROJECTOR_LENS) < 1) return ReplaceUnfitLens(edit);
  if (BuildOpticsSummary(edit.object, edit.Record(), /*dragging=*/false) == LensFit::kSettled)
    return;
  // Reached when the lens does not give the requested picture. The summary is built for what the
  // lens does give before the request is dropped, so that the old wish does not come back with a
  // later solve.
  BuildOpticsSummaryForMountedLens(edit.object, edit.Record());
  DropUnmetRequest(edit.data);
}

void StoreCoverage(const Edit& edit) {
  StoreSolvedLensCoverage(edit.data, edit.Record());
}

void Rename(const Edit& edit) {
  AutoRenameProjector(edit.object, Renaming::kAlways);
}

void UpdateSlide(const Edit& edit) {
  UpdateSlideMaterial(edit.object, edit.cache);
}

void RecountOverlays(const Edit& edit) {
  edit.object.SetDirty(host::DIRTYFLAGS_DESCRIPTION);
  host::EventAdd();
}

// Without a tint the host's colour is switched off but its value is not touched.
void ShowBodyColour(const Edit& edit) {
  const host::Vector colour = Get(edit.data, PROJECTOR_BODY_COLOUR);
  const bool tinted = IsTinted(colour);
  edit.object.SetParameter(host::ID_BASEOBJECT_USECOLOR_SWITCH, tinted);
  if (tinted) edit.object.SetParameter(host::ID_BASEOBJECT_COLOR_VALUE, colour);
  edit.object.SetDirty(host::DIRTYFLAGS_DATA);
}

void SyncSlideState(const Edit& edit) {
  SyncSlideMaterialState(&edit.object);
}

void ShowFormulaRange(const Edit& edit) {
  if (IsCustom(edit.data)) return;
  edit.object.SetDirty(host::DIRTYFLAGS_DATA | host::DIRTYFLAGS_DESCRIPTION);
  host::EventAdd();
}

void Announce(const Edit&) {
  host::EventAdd();
}

// The ids are template arguments, so each list makes a plain function whose address fits
// FollowUp::applies and needs no captured state.
template <std::int32_t... ids>
bool After(const Edit& edit) {
  return ((edit.id == ids) || ...);
}
// The lens is compared when the table reaches the row, so a replacement by any earlier row counts.
// This is why such rows must stand below those that mount lenses.
template <std::int32_t... ids>
bool AfterNewLensOr(const Edit& edit) {
  return edit.ChangedLens() || After<ids...>(edit);
}
bool AfterOverlaySwitch(const Edit& edit) {
  return IsOverlaySwitch(edit.id);
}
// Typed figures do, and a rig of another size where the illuminance is given.
bool AsksForPicture(const Edit& edit) {
  if (After<STACK_ENABLED.id, STACK_ROWS.id, STACK_COLUMNS.id>(edit)) {
    return CalcModeIndexOf(edit.data) == kModeLux;
  }
  // The throw ratio counts in each mode. Of the other four only the input of the current mode gets
  // this far, because FollowUpEdit returns early for the rest.
  return After<PROJECTOR_THROW_RATIO.id, PROJECTOR_WIDTH.id, PROJECTOR_DISTANCE.id,
               PROJECTOR_PIXEL_SIZE.id, PROJECTOR_LUX.id>(edit);
}
bool Always(const Edit&) {
  return true;
}

// One row of the table: what to do, and for which edits. Plain function pointers keep the table
// constexpr.
struct FollowUp {
  void (*run)(const Edit&);
  bool (*applies)(const Edit&);
};

// In the order in which they run.
constexpr FollowUp kFollowUps[] = {
    // What the edit means for other inputs.
    {SwitchTargetMode, After<PROJECTOR_FREE_FROM_TARGET.id>},
    {NoteTypedPosition, After<host::ID_BASEOBJECT_REL_POSITION, GROUP_PROJECTOR>},
    {RefitFrame, After<CUSTOM_BODY_WIDTH.id, CUSTOM_BODY_HEIGHT.id, CUSTOM_BODY_DEPTH.id>},
    {NoteCasing, After<PROJECTOR_KIND.id, PROJECTOR_BODY_COLOUR.id, CUSTOM_BODY_WIDTH.id,
                       CUSTOM_BODY_HEIGHT.id, CUSTOM_BODY_DEPTH.id, CUSTOM_LENS_DIAMETER.id,
                       CUSTOM_LENS_OFFSET_X.id, CUSTOM_LENS_OFFSET_Y.id>},
    {LimitLensDiameter,
     After<CUSTOM_BODY_WIDTH.id, CUSTOM_BODY_HEIGHT.id, CUSTOM_LENS_DIAMETER.id>},
    {FitChosenFrame, After<PROJECTOR_FRAME_CHOICE.id>},
    {ClampCustomRange, After<CUSTOM_THROW_RATIO_MIN.id, CUSTOM_THROW_RATIO_MAX.id>},
    {ResetChoices, After<PROJECTOR_MODEL.id>},
    {ResyncToLens, After<PROJECTOR_LENS.id>},
    {SwitchPlacementMode, After<PROJECTOR_PLACEMENT_MODE.id>},
    {RescalePixelSize, After<PROJECTOR_QUAD_PIXEL.id>},
    {RefuseStack, After<STACK_ENABLED.id, STACK_ROWS.id, STACK_COLUMNS.id>},
    {MountLensForFigure, AsksForPicture},

    // The optics.
    {UpdateOpticsAndGap, Always},
    {ReplaceUnfitLens, After<PROJECTOR_KIND.id, PROJECTOR_MODEL.id, PROJECTOR_LENS_LOCKED.id>},
    {KeepChosenLens, After<PROJECTOR_LENS.id>},
    {StoreCoverage, After<PROJECTOR_WIDTH.id, PROJECTOR_THROW_RATIO.id, PROJECTOR_FORMULA_RANGE.id,
                          PROJECTOR_LENS_LOCKED.id, PROJECTOR_LENS.id>},

    // Name and looks.
    {Rename, AfterNewLensOr<PROJECTOR_MODEL.id, PROJECTOR_LENS.id>},
    {ShowBodyColour, After<PROJECTOR_BODY_COLOUR.id>},
    {UpdateSlide, AfterNewLensOr<PROJECTOR_KIND.id, CUSTOM_MATRIX_WIDTH.id, CUSTOM_MATRIX_HEIGHT.id,
                                 PROJECTOR_MODEL.id, PROJECTOR_LENS.id, PROJECTOR_QUAD_PIXEL.id,
                                 PROJECTOR_BODY_COLOUR.id, PROJECTOR_SLIDE_IMAGE.id>},
    {ForgetMaterials, After<PROJECTOR_KIND.id, PROJECTOR_BODY_COLOUR.id>},
    {SyncSlideState, After<PROJECTOR_SLIDE_STRENGTH.id>},
    {RecountOverlays, AfterOverlaySwitch},
    {ShowFormulaRange, After<PROJECTOR_FORMULA_RANGE.id>},
    {Announce,
     After<PROJECTOR_BODY_COLOUR.id, PROJECTOR_SLIDE_IMAGE.id, PROJECTOR_SLIDE_STRENGTH.id>},
};

// A model id that is still stored in a custom projector does not count.
bool HasModel(const host::BaseContainer& data) {
  return !IsCustom(data) && Get(data, PROJECTOR_MODEL) >= 1;
}

// Switching between custom and catalogue counts even if the stored model id is the same on both
// sides.
bool IsOtherMachine(const host::BaseContainer& data, const host::BaseContainer& before) {
  return Get(before, PROJECTOR_MODEL) != Get(data, PROJECTOR_MODEL) ||
         IsCustom(before) != IsCustom(data);
}

// Several models may have been given the same frame and accessory. A projector whose model lacks
// them keeps its own, also while the catalogue lacks the model. Another model may lack both.
void KeepOfferedChoices(host::BaseContainer& data, const host::BaseContainer& before) {
  // Kept in a local so that the catalogue stays alive while the lambda uses the raw pointer.
  const auto database = GetProjectorDatabase();
  for (const Param<std::int32_t>& menu : {PROJECTOR_FRAME_CHOICE, PROJECTOR_ACCESSORY_CHOICE}) {
    // Reads the data anew at each call, so the second check below tests the value that the first
    // may have restored.
    const auto is_offered = [&] {
      return ModelOffers(data, database.get(), menu.id, Get(data, menu));
    };
    // If choice 5 is not offered and the projector had 3, it gets 3 back. Should the machine be
    // another one that does not offer 3 either, the menu falls back to kNoFrameChoice.
    if (!is_offered()) Set(data, menu, Get(before, menu));
    if (IsOtherMachine(data, before) && !is_offered()) Set(data, menu, kNoFrameChoice);
  }
}

// Leaves the sides that were typed together with the choice.
void FitNewFrame(host::BaseContainer& data, const host::BaseContainer& before,
                 const ProjectorSettings* record) {
  // A copy, because the fit overwrites the sides that are compared below.
  const host::BaseContainer given = data;
  FitCustomFrameToBody(data, record);
  for (const Param<double>& side : {CUSTOM_FRAME_WIDTH, CUSTOM_FRAME_HEIGHT, CUSTOM_FRAME_DEPTH}) {
    // A side that differs from before was typed: 60 changed to 80 stays 80 whatever the fit gives,
    // while an untouched 60 takes the fitted value. Exact comparison is enough, as an untouched
    // value is the same number.
    if (Get(given, side) != Get(before, side)) Set(data, side, Get(given, side));
  }
}

}  // namespace

void FollowUpEdit(const Placement& placement, RecordCache& cache, Upkeep& upkeep, std::int32_t id) {
  // Has a name so that it lives until the function returns and spans all follow-ups.
  const HeldCatalogue catalogue;
  // The model lacks what was chosen, or has it already. Solving again could change the plan.
  if (IsCatalogueMenu(id) && WasRecordReadFor(cache, placement.data)) return;

  // A gadget stands for the value that it edits.
  const std::int32_t mode_input = kModeInputs[CalcModeIndexOf(placement.data)];
  // Translated before the early return and the table, which know only the real parameters. With
  // mode index 1, an edit of the block counts as one of the distance.
  if (id == PROJECTOR_CALC_BLOCK.id) id = mode_input;
  if (id == PROJECTOR_TR_SCALE.id) id = PROJECTOR_THROW_RATIO.id;

  // The result is not used. The call is made for the cache, and also happens when the next check
  // ends the function.
  ProjectorRecordForObject(cache, placement.data);
  // The inputs of the other modes are results in this one, and the next solve overwrites them.
  if (id != mode_input && std::ranges::count(kModeInputs, id) > 0) return;

  // The edit may have another number of machines, but the origin is still that of the last build.
  const bool was_rig = Get(placement.data, STACK_APPLIED_ORIGIN) != host::Vector();
  const Edit edit = {placement,
                     cache,
                     upkeep,
                     id,
                     Get(placement.data, PROJECTOR_LENS),
                     ShiftOfOneMachine(placement.data),
                     PlaceOfPicture(placement.data)};
  for (const FollowUp& follow_up : kFollowUps) {
    // Each condition is tested just before its step, not for all rows in advance, so it sees what
    // the steps above have changed.
    if (follow_up.applies(edit)) follow_up.run(edit);
  }
  if (id == PROJECTOR_MODEL.id) {
    TellPictureOfOtherModel(placement.object, edit.picture_before);
  } else {
    TellMovedPicture(placement.object, edit.shift_before, was_rig);
  }
}

void FollowUpReconfiguration(const Placement& placement, RecordCache& cache,
                             const host::BaseContainer* before) {
  host::BaseObject& object = placement.object;
  host::BaseContainer& data = placement.data;
  // Shift and picture are taken before anything below alters the container, for the comparison at
  // the end.
  const Point2 shift = ShiftOfOneMachine(data);
  const PicturePlace picture = PlaceOfPicture(data);
  // Any parameter may have changed, so a record read for the old container must not be used again.
  cache.Invalidate();
  if (before != nullptr) KeepOfferedChoices(data, *before);
  if (IsCustom(data)) SyncCustomBodySize(data);  // the frame came with this body
  if (before != nullptr && !IsCustom(data)) {
    const bool other_model = Get(*before, PROJECTOR_MODEL) != Get(data, PROJECTOR_MODEL);
    // With an earlier model there is a picture to match, so the throw ratio is carried over and a
    // lens is sought for it. A projector that was custom or had no model just gets its choices
    // reset.
    if (other_model && HasModel(*before)) {
      ResetChoicesForOtherModel(placement, cache, /*clear_choices=*/false);
    } else if (other_model) {
      ResetChoicesAfterModelChange(data, /*clear_choices=*/false);
    }
    const ProjectorSettings* record = ProjectorRecordForObject(cache, data);
    // A custom frame that is newly chosen is fitted to the body. One that was there already only
    // grows where another machine needs it, which leaves its dimensions to the user otherwise.
    if (EffectiveFrameChoice(data) == kCustomFrameChoice &&
        Get(*before, PROJECTOR_FRAME_CHOICE) != kCustomFrameChoice) {
      FitNewFrame(data, *before, record);
    } else if (other_model || IsCustom(*before)) {
      GrowCustomFrameToModel(data, record);
    }
  }
  UpdateOpticsAfterEdit(placement, cache);
  UpdateOpticsAndLens(placement, cache, Kept::kLens);
  // The update above held the lens in place, so another machine has its body elsewhere and needs a
  // new stand, as in ReplaceUnfitLens.
  if (before != nullptr && IsOtherMachine(data, *before)) TakeStand(data);
  StoreSolvedLensCoverage(data, cache.Current());
  AutoRenameProjector(object, Renaming::kAlways);
  if (before != nullptr && HasModel(*before) && IsOtherMachine(data, *before)) {
    TellPictureOfOtherModel(object, picture);
  } else {
    TellMovedPicture(object, shift);
  }
  UpdateSlideMaterial(object, cache);
  object.SetDirty(host::DIRTYFLAGS_DATA | host::DIRTYFLAGS_CACHE | host::DIRTYFLAGS_DESCRIPTION);
  object.Message(host::MSG_UPDATE);
  host::EventAdd();
}

}  // namespace kavel

/*
 * Decides which description entries a projector hides, from its parameters and its catalogue
 * record alone. VisibilityRules turns that state into one flat list of entries with a shown flag,
 * and HiddenProjectorEntries collects those that are not shown. Three custom groups have no rule
 * of their own: they are hidden when none of the entries assigned to them is shown. Nothing is
 * stored between calls, so the list has to be asked for again after a change.
 */
#include "plugin/projector/object/hidden_entries.h"

#include <algorithm>

#include "engine/placement/choice_ids.h"
#include "plugin/projector/parameters/field_mask.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

// A group of 0 means that the entry does not help to keep one of the custom groups visible.
struct Visibility {
  std::int32_t id;
  bool shown;
  std::int32_t group = 0;  // as in MaskedEntry
};

// Whether frame or catalogue say how high one machine of a stack is, so that nobody has to type it.
bool StackHeightIsKnown(const host::BaseContainer& data, const ProjectorSettings* record) {
  const std::int32_t frame = EffectiveFrameChoice(data);
  // A custom frame height below 1 counts as not filled in, and the catalogue is tried next. This
  // line applies to custom projectors too, so it stands before the check that turns them away.
  if (frame == kCustomFrameChoice && Get(data, CUSTOM_FRAME_HEIGHT) >= 1) return true;
  // Must come before the record is used, as it also covers a null record.
  if (IsCustom(data) || LoadedRecord(record) == nullptr) return false;
  return record->StackHeightWNF > 0 ||
         (ChoiceSelectsDatabaseId(frame, record->FrameIdAccessory) && record->FrameStackHeight > 0);
}

std::vector<Visibility> VisibilityRules(const host::BaseContainer& data,
                                        const ProjectorSettings* record) {
  const bool custom = IsCustom(data);
  const bool model = !custom && Get(data, PROJECTOR_MODEL) >= 1;
  // While neither a custom projector nor a model is chosen, there is nothing to calculate, so
  // optics, results and display stay hidden.
  const bool chosen = custom || model;
  const bool locked = Get(data, PROJECTOR_LENS_LOCKED);
  const bool quad = model && LoadedRecord(record) != nullptr && record->HasQuadPixelDrive;
  const bool custom_frame = EffectiveFrameChoice(data) == kCustomFrameChoice;
  const LensShape lens_type{Get(data, CUSTOM_LENS_TYPE)};
  // The bent lens entries need a custom projector, a lens type that is not straight and their own
  // switch. The third length also needs the 180 degree type.
  const bool bent = custom && lens_type != kLensStraight;

  std::vector<Visibility> rules = {
      {PROJECTOR_LENS.id, model},
      {GROUP_LENS_CHOICE, model},
      {PROJECTOR_LENS_LOCKED.id, model},
      {GROUP_MODEL_SUMMARY, model},
      {PROJECTOR_LENS_COUNT.id, model && !locked},
      {NOTE_LENS_LOCKED, model && locked},
      {PROJECTOR_FORMULA_RANGE.id, model && locked},
      {GROUP_SPEC, model && Get(data, SHOW_SPEC_SHEET)},
      {GROUP_QUAD_PIXEL, quad},
      {NOTE_QUAD_PIXEL, quad},
      {PROJECTOR_QUAD_PIXEL.id, quad},

      {GROUP_OPTICS, chosen},
      {GROUP_THROW_RATIO, chosen},
      {GROUP_RESULT, chosen},
      {GROUP_DISPLAY, chosen},
      {PROJECTOR_BANK.id, chosen && !Get(data, PROJECTOR_FREE_FROM_TARGET)},

      {STACK_TYPED_PITCH.id, !StackHeightIsKnown(data, record)},
      {GROUP_CUSTOM_FRAME, custom_frame},
      {CUSTOM_FRAME_WIDTH.id, custom_frame},
      {CUSTOM_FRAME_HEIGHT.id, custom_frame},
      {CUSTOM_FRAME_DEPTH.id, custom_frame},
      {CUSTOM_FRAME_TUBE_DIAMETER.id, custom_frame},

      {NOTE_CUSTOM, custom},
      {GROUP_PRESETS, custom},
      {NOTE_PRESETS, custom},
      {BUTTON_SAVE_PRESET, custom},
      {BUTTON_LOAD_PRESET, custom},
      {CUSTOM_LENS_L2.id, bent && Get(data, SHOW_LENS_L2), GROUP_CUSTOM_LENS},
      {CUSTOM_LENS_L3.id, bent && lens_type == kLensBent180 && Get(data, SHOW_LENS_L3),
       GROUP_CUSTOM_LENS},
      {CUSTOM_LENS_ROTATION.id, bent && Get(data, SHOW_LENS_ROTATION), GROUP_CUSTOM_LENS},
      {CUSTOM_CENTER_LENS_X.id, custom && Get(data, SHOW_CENTER_LENS_X), GROUP_CUSTOM_LENS},
      {CUSTOM_CENTER_LENS_Y.id, custom && Get(data, SHOW_CENTER_LENS_Y), GROUP_CUSTOM_LENS},
  };
  const std::int32_t mask = ShownFieldsMask(data);
  for (const MaskedEntry& entry : kMaskedEntries) {
    if (entry.group == GROUP_CUSTOM_FRAME) continue;  // see above
    // The display group follows its mask bit for catalogue models as well. The other masked
    // entries describe a custom projector and stay hidden without one, whatever the mask says.
    const bool applies = custom || entry.id == GROUP_DISPLAY;
    rules.push_back({entry.id, applies && (mask & entry.bit) != 0, entry.group});
  }
  for (std::int32_t line = 0; line < kStackUnitLines; ++line) {
    // A line of the stack description takes up room only while it has text.
    rules.push_back({StackUnitLine(line).id, !Get(data, StackUnitLine(line)).IsEmpty()});
  }
  return rules;
}

}  // namespace

std::vector<std::int32_t> HiddenProjectorEntries(const host::BaseContainer& data,
                                                 const ProjectorSettings* record) {
  const std::vector<Visibility> rules = VisibilityRules(data, record);
  std::vector<std::int32_t> hidden;
  for (const Visibility& rule : rules) {
    if (!rule.shown) hidden.push_back(rule.id);
  }
  for (const std::int32_t group : {GROUP_CUSTOM_BODY, GROUP_CUSTOM_IMAGE, GROUP_CUSTOM_LENS}) {
    const auto shows = [group](const Visibility& rule) {
      return rule.group == group && rule.shown;
    };
    // With a straight lens, the centre switches off and no lens field in the mask, no entry of
    // GROUP_CUSTOM_LENS is shown, so its heading goes too. One shown entry is enough to keep it.
    if (std::ranges::none_of(rules, shows)) hidden.push_back(group);
  }
  return hidden;
}

}  // namespace kavel

/*
 * Lists what the catalogue offers for a projector, and turns that list into a menu of frames or
 * one of the other accessories. Conflicts with the lens are looked up while listing and put into
 * words afterwards, so WordAccessoryConflicts needs no database. Caps remain in the list and are
 * dropped only from the menu. Separately, a watch held by the caller tells when a change of lens
 * puts the selected accessories in doubt.
 */
#include "engine/catalogue/accessories.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/catalogue/labels.h"
#include "engine/placement/choice_ids.h"

namespace kavel {
namespace {

// A frame reads "Label (Kind)" and any other accessory "Kind - Label", so sorting by name brings
// accessories of one kind together.
std::string MenuName(const AccessoryChoice& choice) {
  std::string name = choice.Label;
  if (!choice.KindLabel.empty()) {
    name = choice.IsFrame ? choice.Label + " (" + choice.KindLabel + ")"
                          : choice.KindLabel + " - " + choice.Label;
  }
  if (choice.ConflictType == kCollides) name += " -- collides with the lens";
  if (choice.ConflictType == kShadowed) name += " -- shadowed by the lens";
  return name;
}

}  // namespace

bool IsCapTypeLabel(std::string_view label) {
  return LowerCase(label) == "cap";
}

bool IsAutomaticAccessoryType(const ProjectorDatabase& database, const AccessoryRow& accessory) {
  return IsCapTypeLabel(LabelOf(database.FindAccessoryType(accessory.IdAccessoryType)));
}

std::vector<AccessoryEntry> ListModelAccessories(const ProjectorDatabase& database,
                                                 std::int32_t projector, std::int32_t lens) {
  std::vector<AccessoryEntry> entries;
  if (projector <= 0) return entries;
  for (const ProjectorAccessoryRow* offered : database.ProjectorAccessoriesOf(projector)) {
    const AccessoryRow* row = database.FindAccessory(offered->IdAccessory);
    // An offer that refers to an unknown accessory is skipped.
    if (row == nullptr) continue;
    AccessoryEntry entry;
    entry.IdAccessory = row->IdAccessory;
    entry.Label = row->Label;
    entry.Ref = row->Ref;
    entry.TypeLabel = LabelOf(database.FindAccessoryType(row->IdAccessoryType));
    if (const AccessoryFrameRow* frame = database.AccessoryFrameOf(row->IdAccessory)) {
      entry.IsFrame = true;
      entry.FrameTypeLabel = LabelOf(database.FindFrameType(frame->IdFrameType));
    }
    if (lens > 0) entry.ConflictType = database.ConflictTypeOf(projector, lens, row->IdAccessory);
    entries.push_back(std::move(entry));
  }
  return entries;
}

std::vector<AccessoryChoice> WordAccessoryConflicts(const std::vector<AccessoryEntry>& entries,
                                                    bool frames) {
  std::vector<AccessoryChoice> choices;
  for (const AccessoryEntry& entry : entries) {
    // The cap test applies only to the accessory menu; a frame is never left out for its type
    // label.
    if (entry.IsFrame != frames || (!frames && IsCapTypeLabel(entry.TypeLabel))) continue;
    AccessoryChoice choice;
    choice.IdAccessory = entry.IdAccessory;
    choice.Value = ChoiceIdFromDatabaseId(entry.IdAccessory);
    choice.IsFrame = frames;
    choice.Label = LabelOr(entry.Label, entry.Ref, frames ? "Frame" : "Accessory");
    choice.KindLabel = frames ? entry.FrameTypeLabel : entry.TypeLabel;
    choice.ConflictType = entry.ConflictType;
    choice.Collides = entry.ConflictType == kCollides;
    // MenuName reads the label, the kind and the conflict, so they must be set before this.
    choice.Name = MenuName(choice);
    choices.push_back(std::move(choice));
  }
  // Entries with equal names keep their catalogue order. The comparison is by bytes, so upper case
  // comes before lower case.
  std::stable_sort(
      choices.begin(), choices.end(),
      [](const AccessoryChoice& a, const AccessoryChoice& b) { return a.Name < b.Name; });
  return choices;
}

std::vector<AccessoryChoice> DescribeAccessoryConflicts(const ProjectorDatabase& database,
                                                        std::int32_t projector, std::int32_t lens,
                                                        bool frames) {
  return WordAccessoryConflicts(ListModelAccessories(database, projector, lens), frames);
}

// With accessories selected and a fresh watch, projector 5 with lens 2 returns false, as the
// projector is new. Lens 3 on the same projector then returns true, and projector 6 after that
// returns false again. A previous lens id of 0 counts as seen, so going from 0 to 3 is a change as
// well.
bool WatchLensForClashingAccessories(LensWatch& watch, std::int32_t projector, std::int32_t lens,
                                     bool any_clashing) {
  if (projector == watch.IdProjector && lens == watch.IdLens) return false;
  const bool lens_changed = projector == watch.IdProjector && watch.IdLens >= 0;
  // Updated even when the answer is false, so that each change is judged once, by the selection at
  // that moment.
  watch = {projector, lens};
  return lens_changed && any_clashing;
}

}  // namespace kavel

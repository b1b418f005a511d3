/*
 * Measures how far a picture has moved between two states and gathers the moves that belong
 * together into one message. Shifts are in picture widths, so they are multiplied by a width
 * before they meet a threshold. The two Tell functions in the header choose the threshold and the
 * cause, and Tell keeps the pictures in a static list until the number of the message box changes.
 * TellPictureOfOtherModel needs a place that PlaceOfPicture took before the model was changed.
 */
#include "plugin/projector/rules/moved_pictures.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/number_text.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/main_jobs.h"
#include "plugin/projector/optics/stack_rules.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/rig_settings.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

// Causes are told apart by their address, not their text. The message about several pictures looks
// for the constants below one by one, so a new cause must join that loop for its advice to appear.
struct Cause {
  const char* reason;
  const char* advice;
};

constexpr char kMoveProjector[] = "Move the projector, or change the lens shift if it has room.";
constexpr Cause kOtherModel = {"the new machine shows it in another place", kMoveProjector};
constexpr Cause kOneMachineLeft = {"the machine that is left shows it in another place",
                                   kMoveProjector};
constexpr Cause kRigOutOfReach = {
    "the lens shift cannot bring every projector onto it where it was",
    "Use a wider image, a lens with more shift, or fewer machines."};

struct MovedPicture {
  std::uint64_t projector = 0;  // its GUID
  std::string name;             // after its number, which the report's tables print as well
  std::string distance;
  const Cause* cause = nullptr;
};

// Another model gives the same pixel size or illuminance with another width.
bool FigureSetsWidth(const host::BaseContainer& data) {
  const CalcModeIndex mode = CalcModeIndexOf(data);
  return mode == kModePixel || mode == kModeLux;
}

std::string NumberedName(const host::BaseObject& projector) {
  const std::vector<host::BaseObject*> all = CollectSceneProjectors(projector.GetDocument());
  // Counted from 1, so the third projector of the scene gets the prefix "3. ".
  const auto place = std::ranges::find(all, &projector) - all.begin();
  return std::to_string(place + 1) + ". " + projector.GetName().Utf8();
}

bool SeveralAreSelected(const host::BaseDocument& document) {
  const std::vector<host::BaseObject*> selected = document.GetActiveObjects();
  return std::ranges::count_if(selected, IsProjector) > 1;
}

std::string MessageAbout(const MovedPicture& picture) {
  const auto& [reason, advice] = *picture.cause;
  return "Image moved by " + picture.distance + ": " + reason + ".\n\n" + advice;
}

std::string MessageAbout(const std::vector<MovedPicture>& pictures) {
  constexpr std::size_t kNamed = 10;
  std::string text = "Images moved:";
  for (const MovedPicture& picture : pictures | std::views::take(kNamed)) {
    text += "\nby " + picture.distance + ": " + picture.name;
  }
  // Of 13 pictures, ten are listed and this line says "and 3 more".
  if (pictures.size() > kNamed) {
    text += "\nand " + std::to_string(pictures.size() - kNamed) + " more";
  }
  // Goes through the causes and not the pictures: one that occurs several times gives its advice
  // once, also for pictures that are not named above.
  for (const Cause* cause : {&kOtherModel, &kOneMachineLeft, &kRigOutOfReach}) {
    if (std::ranges::count(pictures, cause, &MovedPicture::cause) == 0) continue;
    text += std::string("\n\n") + cause->advice;
  }
  return text;
}

// Projectors that are changed together share one box.
void Tell(const host::BaseObject& projector, double moved, const Cause& cause) {
  static std::vector<MovedPicture> told;
  static int box = 0;
  if (projector.GetDocument() == nullptr) return;  // the user does not see it
  const int next_box = MessageBoxNumber();
  // The exchange stores the new number and yields the old one. If they differ, the collected
  // pictures belong to an earlier box and the list starts afresh.
  if (std::exchange(box, next_box) != next_box) told.clear();
  // A projector that moves again during the same box keeps only its latest distance and cause.
  std::erase_if(told, [&](const auto& other) { return other.projector == projector.GetGUID(); });
  told.push_back({.projector = projector.GetGUID(),
                  .name = NumberedName(projector),
                  .distance = FixedNumberText(moved / kHostUnitsPerMetre, 3) + " m",
                  .cause = &cause});
  // A single picture needs its name too when several projectors are selected, since the user could
  // not tell which of them moved.
  const bool names_them = told.size() > 1 || SeveralAreSelected(*projector.GetDocument());
  ShowMessageWhenMouseUp(names_them ? MessageAbout(told) : MessageAbout(told.front()));
}

}  // namespace

void TellMovedPicture(const host::BaseObject& projector, Point2 shift, bool was_rig) {
  if (!Get(projector.Data(), STACK_ENABLED)) return;
  const bool is_rig = ReadRigSettings(projector.Data(), nullptr).IsStacked();
  if (!is_rig && !was_rig) return;
  const Point2 now = ShiftOfOneMachine(projector.Data());
  // The present width serves for both shifts, so a new width alone is no move. A shift from 0.10
  // to 0.13 at a width of 200 gives 6.
  const double moved =
      std::hypot(now.x - shift.x, now.y - shift.y) * FlooredWidth(projector.Data());
  if (moved >= 0.1) Tell(projector, moved, is_rig ? kRigOutOfReach : kOneMachineLeft);
}

PicturePlace PlaceOfPicture(const host::BaseContainer& data) {
  // The centre offset is added to the shift, so an amount that passes from one to the other leaves
  // the place unchanged.
  const Point2 shift = ShiftOfOneMachine(data);
  return {.shift = {shift.x + Get(data, COMPUTED_CENTER_LENS_X),
                    shift.y + Get(data, COMPUTED_CENTER_LENS_Y)},
          .width = FlooredWidth(data)};
}

void TellPictureOfOtherModel(const host::BaseObject& projector, const PicturePlace& before) {
  const PicturePlace now = PlaceOfPicture(projector.Data());
  // Scales the old shift by the given width. An upward shift of 0.5 at widths of 200 before and
  // 240 now gives 120 - 100 = 20. With the new width for both it gives 0, which is how the test
  // below leaves out a change of width alone.
  const auto moved_from = [&](double width_before) {
    return std::hypot(now.shift.x * now.width - before.shift.x * width_before,
                      now.shift.y * now.width - before.shift.y * width_before);
  };
  constexpr double kNoticed = 1;
  if (FigureSetsWidth(projector.Data()) && moved_from(now.width) < kNoticed) return;
  const double moved = moved_from(before.width);
  if (moved >= kNoticed) Tell(projector, moved, kOtherModel);
}

}  // namespace kavel

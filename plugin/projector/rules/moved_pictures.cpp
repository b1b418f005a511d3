#include "plugin/projector/rules/moved_pictures.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "engine/base/number_text.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/main_jobs.h"
#include "plugin/projector/optics/stack_rules.h"
#include "plugin/projector/parameters/manager_state.h"
#include "plugin/projector/parameters/values.h"

namespace kavel {
namespace {

struct MovedPicture {
  std::uint64_t projector = 0;  // its GUID
  std::string name;             // after its number, which the report's tables print as well
  std::string distance;
  bool of_rig = false;
};

std::string NumberedName(const host::BaseObject& projector) {
  const std::vector<host::BaseObject*> all = CollectSceneProjectors(projector.GetDocument());
  const auto place = std::ranges::find(all, &projector) - all.begin();
  return std::to_string(place + 1) + ". " + projector.GetName().Utf8();
}

bool SeveralAreSelected(const host::BaseDocument& document) {
  const std::vector<host::BaseObject*> selected = document.GetActiveObjects();
  return std::ranges::count_if(selected, IsProjector) > 1;
}

std::string MessageAbout(const MovedPicture& picture) {
  const std::string start = "Image moved by " + picture.distance + ": the lens shift ";
  if (picture.of_rig) {
    return start +
           "cannot bring every projector onto it where it was.\n\n"
           "Use a wider image, a lens with more shift, or fewer machines.";
  }
  return start +
         "does not bring it back to where it was.\n\n"
         "Move the projector, or use a lens with more shift.";
}

std::string MessageAbout(const std::vector<MovedPicture>& pictures) {
  std::string text = "Images moved: the lens shift does not bring them back to where they were.\n";
  for (const MovedPicture& picture : pictures)
    text += "\nby " + picture.distance + ": " + picture.name;
  return text + "\n\nMove the projectors, or use lenses with more shift.";
}

void Tell(const host::BaseObject& projector, double moved) {
  static std::vector<MovedPicture> told;           // by the message that is still waiting
  if (projector.GetDocument() == nullptr) return;  // the user does not see it
  if (!IsMessageWaiting()) told.clear();
  std::erase_if(told, [&](const auto& other) { return other.projector == projector.GetGUID(); });
  told.push_back({.projector = projector.GetGUID(),
                  .name = NumberedName(projector),
                  .distance = FixedNumberText(moved / kHostUnitsPerMetre, 3) + " m",
                  .of_rig = Get(projector.Data(), STACK_ENABLED)});
  const bool names_them = told.size() > 1 || SeveralAreSelected(*projector.GetDocument());
  ShowMessageWhenMouseUp(names_them ? MessageAbout(told) : MessageAbout(told.front()));
}

}  // namespace

void TellMovedPicture(const host::BaseObject& projector, Point2 shift) {
  if (!Get(projector.Data(), STACK_ENABLED)) return;
  const Point2 now = ShiftOfOneMachine(projector.Data());
  const double moved =
      std::hypot(now.x - shift.x, now.y - shift.y) * FlooredWidth(projector.Data());
  if (moved >= 0.1) Tell(projector, moved);
}

Point2 MiddleOfPicture(const host::BaseContainer& data) {
  const Point2 shift = ShiftOfOneMachine(data);
  const double width = FlooredWidth(data);
  return {(shift.x + Get(data, COMPUTED_CENTER_LENS_X)) * width,
          (shift.y + Get(data, COMPUTED_CENTER_LENS_Y)) * width};
}

void TellPictureOfOtherModel(const host::BaseObject& projector, Point2 middle) {
  const Point2 now = MiddleOfPicture(projector.Data());
  const double moved = std::hypot(now.x - middle.x, now.y - middle.y);
  if (moved >= 1) Tell(projector, moved);
}

}  // namespace kavel

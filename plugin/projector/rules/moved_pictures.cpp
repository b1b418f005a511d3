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
  std::string way;
  bool of_rig = false;
};

std::string NumberedName(const host::BaseObject& projector) {
  const std::vector<host::BaseObject*> all = CollectSceneProjectors(projector.GetDocument());
  const auto place = std::ranges::find(all, &projector) - all.begin();
  return std::to_string(place + 1) + ". " + projector.GetName().Utf8();
}

std::string MessageAbout(const std::vector<MovedPicture>& pictures) {
  const bool of_rig = std::ranges::any_of(pictures, &MovedPicture::of_rig);
  const std::string advice =
      std::string("\n\nUse a wider image") +
      (of_rig ? ", a lens with more shift, or fewer machines." : " or a lens with more shift.");
  if (pictures.size() == 1) {
    return "Image moved by " + pictures.front().way +
           (of_rig ? ": the lens shift cannot bring every projector onto it where it was."
                   : ": the lens shift does not bring it back to where it was.") +
           advice;
  }
  std::string text = "Images moved: the lens shift does not bring them back to where they were.\n";
  for (const MovedPicture& picture : pictures) text += "\n" + picture.name + ": " + picture.way;
  return text + advice;
}

void Tell(const host::BaseObject& projector, Point2 way) {
  static std::vector<MovedPicture> told;  // by the message that is still waiting
  const double moved = std::hypot(way.x, way.y);
  if (!(moved >= 0.1)) return;
  if (!IsMessageWaiting()) told.clear();
  std::erase_if(told, [&](const auto& other) { return other.projector == projector.GetGUID(); });
  told.push_back({.projector = projector.GetGUID(),
                  .name = NumberedName(projector),
                  .way = FixedNumberText(moved / kHostUnitsPerMetre, 3) + " m",
                  .of_rig = Get(projector.Data(), STACK_ENABLED)});
  ShowMessageWhenMouseUp(MessageAbout(told));
}

}  // namespace

void TellMovedPicture(const host::BaseObject& projector, Point2 shift) {
  if (!Get(projector.Data(), STACK_ENABLED)) return;
  const Point2 now = ShiftOfOneMachine(projector.Data());
  const double width = FlooredWidth(projector.Data());
  Tell(projector, {(now.x - shift.x) * width, (now.y - shift.y) * width});
}

Point2 MiddleOfPicture(const host::BaseContainer& data) {
  const Point2 shift = ShiftOfOneMachine(data);
  const double width = FlooredWidth(data);
  return {(shift.x + Get(data, COMPUTED_CENTER_LENS_X)) * width,
          (shift.y + Get(data, COMPUTED_CENTER_LENS_Y)) * width};
}

void TellPictureOfOtherModel(const host::BaseObject& projector, Point2 middle) {
  const Point2 now = MiddleOfPicture(projector.Data());
  Tell(projector, {now.x - middle.x, now.y - middle.y});
}

}  // namespace kavel

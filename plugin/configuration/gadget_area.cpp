/*
 * Polls the pointer while its button is held and calls `moved` for each change of column, sleeping
 * briefly after a poll that brings none.
 */
#include "plugin/configuration/gadget_area.h"

#include "host/loop/events.h"

namespace kavel {

std::optional<int> FollowPointerColumn(host::GeUserArea& area, int start,
                                       const std::function<void(int)>& moved) {
  std::optional<int> last;
  for (auto pointer = area.ReadPointer(); pointer && pointer->held; pointer = area.ReadPointer()) {
    if (pointer->at.x == last.value_or(start)) {
      host::GeSleep(1);
    } else {
      last = pointer->at.x;
      moved(*last);
    }
  }
  return last;
}

}  // namespace kavel

/*
 * Sums up the flags of several projectors for display and derives the value that a click writes to
 * them. Counting works on states already read, while the two target functions ask the objects
 * themselves.
 */
#include "plugin/manager/tallies.h"

#include <algorithm>

namespace kavel {

LitCount CountManager(std::span<const ProjectorManagerState> states) {
  LitCount count = {.total = static_cast<int>(states.size())};
  for (const ProjectorManagerState& state : states) {
    count.live += LitFromFlags(state.active, state.lamp, state.muted) ? 1 : 0;
  }
  return count;
}

bool ManagerCutAllTarget(std::span<host::BaseObject* const> projectors) {
  return std::ranges::none_of(projectors, IsProjectorLit);
}

bool SwitchToggleTarget(std::span<host::BaseObject* const> projectors, const Param<bool>& flag) {
  // A projector without data does not count as off. With no projectors the result is false.
  return std::ranges::any_of(projectors, [&](const host::BaseObject* projector) {
    const host::BaseContainer* data = projector->GetDataInstance();
    return data != nullptr && !Get(*data, flag);
  });
}

TriState GroupTriState(int on, int count) {
  // Tested first, because 0 of 0 would pass the comparison below as kAll.
  if (on <= 0) return TriState::kNone;
  return on == count ? TriState::kAll : TriState::kMixed;
}

GroupSwitches GroupTriStates(std::span<const ProjectorManagerState> members) {
  int active = 0;
  int lamps = 0;
  for (const ProjectorManagerState& member : members) {
    active += member.active ? 1 : 0;
    // Two members with the lamp on, one of them inactive, count as 1 of 2, so the lamp is kMixed.
    lamps += member.active && member.lamp ? 1 : 0;
  }
  const int count = static_cast<int>(members.size());
  return {GroupTriState(active, count), GroupTriState(lamps, count)};
}

}  // namespace kavel

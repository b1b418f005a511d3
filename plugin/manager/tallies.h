// What the switches of several projectors add up to, and what a click on all of them writes. Any
// thread that may read the scene.
#pragma once

#include <span>

#include "plugin/projector/projector.h"

namespace kavel {

struct LitCount {
  int live = 0;
  int total = 0;

  bool NoneLit() const { return live == 0; }
  friend bool operator==(const LitCount&, const LitCount&) = default;
};
LitCount CountManager(std::span<const ProjectorManagerState> states);

// True, which switches everything back on, only when nothing is lit.
bool ManagerCutAllTarget(std::span<host::BaseObject* const> projectors);
// True, which switches all of them on, when any of them is off.
bool SwitchToggleTarget(std::span<host::BaseObject* const> projectors, const Param<bool>& flag);

enum class TriState { kNone, kMixed, kAll };
// An empty group has kNone.
TriState GroupTriState(int on, int count);

struct GroupSwitches {
  TriState active = TriState::kNone;
  TriState lamp = TriState::kNone;  // the lamp of an inactive projector counts as off

  friend bool operator==(const GroupSwitches&, const GroupSwitches&) = default;
};
GroupSwitches GroupTriStates(std::span<const ProjectorManagerState> members);

}  // namespace kavel

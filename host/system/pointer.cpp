/*
 * Holds one pointer state and an optional script of drag steps, which AdvancePointer plays one at
 * a time. Host drags call it directly, while GetInputState advances it as a side effect of
 * polling. When the steps run out, the button is released and the script dropped, so a loop that
 * polls the button ends.
 */
#include "host/system/pointer.h"

#include <optional>

#include "host/loop/events.h"
#include "host/system/faults.h"

namespace host {
namespace {

struct Script {
  std::vector<PointerStep> steps;
  DragEnd end = DragEnd::kRelease;
  std::size_t next = 0;
  bool captured = false;
};

PointerState pointer;
std::optional<Script> script;

}  // namespace

void SetPointer(const PointerState& state) {
  pointer = state;
}

const PointerState& GetPointer() {
  return pointer;
}

void QueuePointerSteps(std::vector<PointerStep> steps, DragEnd end) {
  script = Script{std::move(steps), end};
}

PointerProgress AdvancePointer() {
  if (!script || script->next == script->steps.size()) {
    // Read before ReleasePointer, which drops the script and its end.
    const bool escaped = script && script->end == DragEnd::kEscape;
    ReleasePointer();
    return escaped ? PointerProgress::kEscaped : PointerProgress::kReleased;
  }
  const PointerStep& step = script->steps[script->next++];
  GeSleep(step.milliseconds);
  pointer.x += step.dx;
  pointer.y += step.dy;
  pointer.qualifier = step.qualifier;
  return PointerProgress::kMoved;
}

void CapturePointer() {
  // Marks only a script that is already queued; queueing another one clears the mark.
  if (script) script->captured = true;
}

void ReleasePointer() {
  pointer.button = 0;
  script.reset();
}

bool GetInputState(std::int32_t device, std::int32_t channel, BaseContainer& state) {
  if (FailsNow(Fault::kInputState, device)) return false;
  const auto held = [channel] { return pointer.button != 0 && pointer.button == channel; };
  if (device == BFM_INPUT_MOUSE) {
    // Advances before the state is filled in. With two steps queued, two polls report the button
    // as held and the third as released.
    if (script && !script->captured && held()) AdvancePointer();
    state.SetData(BFM_INPUT_VALUE, std::int32_t{held()});
    state.SetData(BFM_INPUT_X, pointer.x);
    state.SetData(BFM_INPUT_Y, pointer.y);
  }
  state.SetData(BFM_INPUT_DEVICE, device);
  state.SetData(BFM_INPUT_CHANNEL, channel);
  state.SetData(BFM_INPUT_QUALIFIER, pointer.qualifier);
  return true;
}

}  // namespace host

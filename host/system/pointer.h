// The user's hands in a headless run: where the pointer is, what is held, and how a drag goes on
// while a module's blocking loop keeps the driver from running. Main thread.
#pragma once

#include <cstdint>
#include <vector>

#include "host/system/input.h"

namespace host {

struct PointerState {
  double x = 0, y = 0;         // screen pixels
  std::int32_t button = 0;     // the mouse channel that is held; 0 for none
  std::int32_t qualifier = 0;  // QSHIFT, QCTRL
};

// The state stays until it is set again or a queued step changes it.
void SetPointer(const PointerState& state);
const PointerState& GetPointer();

struct PointerStep {
  double dx = 0, dy = 0;
  std::int32_t qualifier = 0;
  int milliseconds = 0;  // that pass before the step
};

enum class DragEnd { kRelease, kEscape };

// Scripts the rest of a drag, replacing an earlier script. While a button is held, each step of a
// host drag and each GetInputState of that button takes one step; the one after the last releases
// the button.
void QueuePointerSteps(std::vector<PointerStep> steps, DragEnd end = DragEnd::kRelease);

enum class PointerProgress { kMoved, kReleased, kEscaped };
// Takes the next step, for the host's own drags. Without a script it releases the button.
PointerProgress AdvancePointer();

// Reserves the script's steps for a host drag: until the button is released, GetInputState only
// reports the pointer.
void CapturePointer();

// Releases the button and drops what is left of the script.
void ReleasePointer();

}  // namespace host

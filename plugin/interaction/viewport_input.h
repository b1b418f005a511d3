// Decides which presses in a view belong to the plug-in, and which cursor announces them. Main
// thread.
#pragma once

#include <optional>

#include "plugin/illuminance/illuminance.h"
#include "plugin/interaction/drags.h"

namespace kavel {

// One for each document.
class ViewportInput {
 public:
  explicit ViewportInput(const LumaMapOverlay& luma_map) : luma_map_(luma_map) {}

  // A press belongs to the topmost thing that the plug-in has drawn there. Where there is none,
  // Shift or Ctrl moves the selected projector, with the Move tool. Returns whether the press was
  // used.
  bool MouseInput(host::BaseDraw& view, host::EditorWindow& window,
                  const host::BaseContainer& message);

  // Nullopt leaves the cursor to the host.
  std::optional<host::ViewCursor> CursorAt(const host::BaseDraw& view, Point2 pointer) const;

 private:
  void PressShiftHandle(const DragStart& press, host::BaseObject& projector, bool double_click);

  // A click on a lens-shift handle that changed nothing. A quick second one resets the shift.
  struct Click {
    host::BaseLink projector;
    double milliseconds = 0;
  };
  std::optional<Click> last_click_;
  const LumaMapOverlay& luma_map_;
};

}  // namespace kavel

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

  // Tries the overlays (Ctrl), the lens-shift insets (no Ctrl), then moving the selected projector
  // (Shift or Ctrl with the Move tool). Returns whether the press was used.
  bool MouseInput(host::BaseDraw& view, host::EditorWindow& window,
                  const host::BaseContainer& message);

  // Nullopt leaves the cursor to the host.
  std::optional<host::ViewCursor> CursorAt(const host::BaseDraw& view, Point2 pointer) const;

 private:
  bool PressShiftHandle(const DragStart& press, bool double_click);

  // A click on a lens-shift handle that changed nothing. A quick second one resets the shift.
  struct Click {
    host::BaseLink projector;
    double milliseconds = 0;
  };
  std::optional<Click> last_click_;
  const LumaMapOverlay& luma_map_;
};

}  // namespace kavel

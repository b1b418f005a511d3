// The modal drags in a view. Each runs from the press until the button is released or Escape is
// pressed, redraws the active view after every step and ends with a change event. Each returns
// false, with nothing changed, if it cannot start. Positions are view pixels. Main thread.
#pragma once

#include "host/scene/document.h"
#include "host/viewport/editor_window.h"
#include "plugin/base/overlay_box.h"

namespace kavel {

struct DragStart {
  host::BaseDraw& view;
  host::EditorWindow& window;
  Point2 pointer;
};

// Spaces out the rebuilds of a drag once they get slow. Milliseconds.
class CommitThrottle {
 public:
  bool Allows(double now) const;
  void NoteCommit(double start, double end);

 private:
  double start_ = 0;
  double duration_ = 0;
};

enum class ShiftDragResult {
  kDeclined,   // the projector has no lens-shift inset
  kUnchanged,  // a click, or cancelled
  kCommitted,
};
// Moves the projector's picture in its lens-shift inset, as one undo step.
[[nodiscard]] ShiftDragResult LensShiftDrag(const DragStart& start, host::BaseObject& projector);

// Moves the projector, as one undo step. With `ctrl` a drag leaves a copy behind, and a click
// deselects the projector.
[[nodiscard]] bool GeneratorHandleDrag(const DragStart& start, host::BaseObject& projector,
                                       bool ctrl);

// An overlay whose placement is kept in the preferences.
struct PlacedOverlay {
  OverlayPlacement (*read)();
  void (*store)(const OverlayPlacement&);
  LegendLayout (*layout)(const host::BaseDraw&, const OverlayPlacement&);
};
// Moves the overlay or, from its grip, resizes it about its top left corner. Not undoable.
[[nodiscard]] bool OverlayDrag(const DragStart& start, const PlacedOverlay& overlay,
                               OverlayHit hit);

}  // namespace kavel

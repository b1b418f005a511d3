// The host's side of a user area: its pixels, its timer and the calls into it.
#pragma once

#include "host/dialogs/gadget.h"
#include "host/dialogs/repeating_timer.h"
#include "host/dialogs/user_area.h"

namespace host {

struct DrawnText {
  String text;
  Rect box;  // the part inside the clip, in the area's coordinates
};

class AreaGadget final : public Gadget {
 public:
  // Takes the area away from any other gadget. Returns false if its Init or InitValues fails.
  bool Attach(GeUserArea& area);
  void Release();
  void Remove() override;

  void Invalidate() { stale_ = true; }
  // Calls DrawMsg if it was asked for and would show. Returns whether it did.
  bool DrawIfStale();
  int DrawCount() const { return draw_count_; }
  Surface& Canvas() { return canvas_; }
  void NoteText(const String& text, const Rect& box);
  // Of the last DrawMsg, in its order.
  const std::vector<DrawnText>& Texts() const { return texts_; }

  void SetTimer(int milliseconds);
  void SendCoreMessage(std::int32_t id);
  // 0 when the area names no cursor.
  std::int32_t CursorAt(PixelPoint screen);

  void Paint(Surface& surface, const Look& look) override;
  bool Input(const InputMessage& input) override;
  bool TakesFocus() const override { return true; }

 private:
  Size ContentSize() override;
  void ArrangeContent() override;

  GeUserArea* area_ = nullptr;
  Surface canvas_;
  std::vector<DrawnText> texts_;
  bool stale_ = true;
  int draw_count_ = 0;
  RepeatingTimer timer_;
};

}  // namespace host

// An open dialog on the screen: its frame, its layout, the focus, and the way from the user's input
// to the gadgets.
#pragma once

#include "host/dialogs/panel.h"

namespace host {

class Window : public std::enable_shared_from_this<Window> {
 public:
  // Marks a call into the module. It holds the timers back, and keeps the window and `gadget`, with
  // the groups and custom GUIs around it, alive.
  class Busy {
   public:
    Busy(Window& window, Gadget* gadget);
    ~Busy() { --window_->calls_; }
    Busy(const Busy&) = delete;
    Busy& operator=(const Busy&) = delete;

   private:
    std::shared_ptr<Window> window_;
    Gadget::List gadgets_;
  };

  // Null if the dialog fails to lay itself out or to initialise.
  static std::shared_ptr<Window> Open(GeDialog& dialog, const DialogOpening& opening);
  Window(const DialogOpening& opening, PixelPoint origin);

  void Close();
  // As the user closes it: after AskClose.
  void RequestClose();
  bool IsOpen() const { return panel_->Dialog() != nullptr; }
  bool IsBusy() const { return calls_ > 0; }
  bool IsModal() const { return opening_.type == DialogType::kModalResizeable; }
  Panel& GetPanel() const { return *panel_; }
  const DialogOpening& Opening() const { return opening_; }
  const String& Title() const { return title_; }
  void SetTitle(const String& title) { title_ = title; }

  // The screen position of the picture's top left corner.
  PixelPoint Origin() const { return origin_; }
  // These are in pixels of the picture.
  const Rect& Client() const { return client_; }
  Rect Frame() const;
  Rect CloseBox() const;
  // The client area never gets smaller than its content needs.
  void Resize(Size size);

  void InvalidateLayout() { layout_stale_ = true; }
  // Also asks for a redraw of the user areas in `gadget`.
  void InvalidateAreas(Gadget& gadget);
  void UpdateLayout();
  // Lays out and draws what was asked for. Returns whether an area was drawn.
  bool Refresh();
  Surface Picture();

  // Null when nothing has the focus, or what had it is no longer usable.
  std::shared_ptr<Gadget> Focus() const;
  void SetFocus(Gadget* gadget);
  // The innermost gadget at a screen position; null outside the client area.
  std::shared_ptr<Gadget> GadgetAt(PixelPoint screen) const;
  // Returns whether anybody handled it.
  bool Input(const InputMessage& input);
  void SendOk();
  void SendCoreMessage(std::int32_t id);

 private:
  bool MouseInput(const InputMessage& input);
  bool KeyInput(const InputMessage& input);
  bool Deliver(Gadget& gadget, const InputMessage& input);
  void FocusNext(bool backwards);

  DialogOpening opening_;
  PixelPoint origin_;
  String title_;
  std::shared_ptr<Panel> panel_;
  std::weak_ptr<Gadget> focus_;
  Size wanted_size_;
  Rect client_;
  bool layout_stale_ = true;
  bool refreshing_ = false;
  int calls_ = 0;
  LiveCount live_{"Window"};
};

}  // namespace host

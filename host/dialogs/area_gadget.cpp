/*
 * Hosts a user area, which draws into a canvas of its own that Paint merely copies. ArrangeContent
 * makes a canvas of the new size and marks it stale, and DrawIfStale then has the area fill it.
 * Area and gadget point at each other from Attach until Release, and calls into the area's own
 * methods go through CallModule.
 */
#include "host/dialogs/area_gadget.h"

#include "host/dialogs/window.h"
#include "host/plugins/guard.h"

namespace host {

bool AreaGadget::Attach(GeUserArea& area) {
  // An area belongs to one gadget at a time, so the former one lets go first. Both pointers are
  // set before Init runs.
  if (area.gadget_ != nullptr) area.gadget_->Release();
  area_ = &area;
  area.gadget_ = this;
  return CallModule("a user area's Init", [&area] { return area.Init() && area.InitValues(); });
}

void AreaGadget::Release() {
  if (area_ != nullptr) area_->gadget_ = nullptr;
  area_ = nullptr;
  // The timer's callback uses area_ without a check, so it must not run after this.
  timer_.Stop();
}

void AreaGadget::Remove() {
  Release();
  Gadget::Remove();
}

Size AreaGadget::ContentSize() {
  if (area_ == nullptr) return {};
  return CallModule("a user area's GetMinSize", [this] { return area_->GetMinSize(); });
}

void AreaGadget::ArrangeContent() {
  const Size size = Place().GetSize();
  // A mere move keeps the picture.
  if (size == canvas_.Bounds().GetSize()) return;
  canvas_ = Surface(size, Look::Current().background);
  texts_.clear();
  stale_ = true;
  if (area_ != nullptr) CallModule("a user area's Sized", [&] { area_->Sized(size); });
}

bool AreaGadget::DrawIfStale() {
  if (!stale_ || area_ == nullptr || !IsShown() || Place().IsEmpty()) return false;
  // Cleared before drawing, so that a mark set during DrawMsg leads to another draw. A hidden or
  // empty gadget keeps its mark until it can draw.
  stale_ = false;
  ++draw_count_;
  texts_.clear();
  canvas_.SetClip(canvas_.Bounds());
  CallModule("a user area's DrawMsg", [this] { area_->DrawMsg(); });
  return true;
}

void AreaGadget::NoteText(const String& text, const Rect& box) {
  if (!box.IsEmpty()) texts_.push_back({text, box});
}

void AreaGadget::SetTimer(int milliseconds) {
  timer_.Start(milliseconds, [this] {
    Window& window = GetPanel()->GetWindow();
    // A tick that finds the window busy is dropped. Otherwise the window counts as busy until
    // Timer returns.
    if (window.IsBusy()) return;
    const Window::Busy busy(window, this);
    CallModule("a user area's Timer", [this] { area_->Timer(); });
  });
}

void AreaGadget::SendCoreMessage(std::int32_t id) {
  if (area_ == nullptr) return;
  CallModule("a user area's CoreMessage", [&] { area_->CoreMessage(id, BaseContainer(id)); });
}

std::int32_t AreaGadget::CursorAt(PixelPoint screen) {
  if (area_ == nullptr) return 0;
  BaseContainer request(BFM_GETCURSORINFO);
  request.SetData(CURSORINFO_X, screen.x);
  request.SetData(CURSORINFO_Y, screen.y);
  BaseContainer result;
  const bool answered =
      CallModule("a user area's Message", [&] { return area_->Message(request, result); });
  // An answer counts if the area returned true and also gave the result this id.
  return answered && result.GetId() == BFM_GETCURSORINFO ? result.GetInt32(RESULT_CURSOR) : 0;
}

void AreaGadget::Paint(Surface& surface, const Look&) {
  surface.Copy(canvas_, {Place().x, Place().y});
}

bool AreaGadget::Input(const InputMessage& input) {
  return area_ != nullptr && CallModule("a user area's InputEvent",
                                        [&] { return area_->InputEvent(input.ToContainer()); });
}

}  // namespace host

#include "host/dialogs/window.h"

#include <utility>

#include "host/dialogs/area_gadget.h"
#include "host/dialogs/custom_gui_gadget.h"
#include "host/dialogs/desktop.h"

namespace host {
namespace {

// Between the client area and the window's edge.
constexpr int kMargin = 6;

int TitleBarHeight() {
  return ControlHeight() + 8;
}

template <class Kind, class Visit>
void ForEach(Gadget& top, const Visit& visit) {
  for (const std::shared_ptr<Gadget>& gadget : top.Subtree()) {
    if (auto* of_kind = dynamic_cast<Kind*>(gadget.get())) visit(*of_kind);
  }
}

bool CanTakeFocus(const Gadget& gadget) {
  return gadget.TakesFocus() && gadget.IsShown() && gadget.IsEnabled();
}

void PaintFrame(const Window& window, Surface& surface, const Look& look) {
  const Rect inside = window.Frame().Inset(1, 1);
  const Rect bar = {inside.x, inside.y, inside.width, TitleBarHeight() - 1};
  surface.Fill(inside, look.background);
  surface.Fill(bar, look.title_bar);
  const Rect close = window.CloseBox();
  const int indent = kMargin + kTextInset;
  PaintLabel(surface, window.Title(), {indent, bar.y, close.x - indent, bar.height}, look.text);
  const FinePoint cross = {double(close.Centre().x), double(close.Centre().y)};
  for (const double slope : {-3.5, 3.5}) {
    surface.Stroke({cross.x - 3.5, cross.y - slope}, {cross.x + 3.5, cross.y + slope}, 1.2,
                   look.faint_text);
  }
}

}  // namespace

Window::Busy::Busy(Window& window, Gadget* gadget) : window_(window.shared_from_this()) {
  ++window.calls_;
  for (; gadget != nullptr; gadget = gadget->Parent()) {
    gadgets_.push_back(gadget->shared_from_this());
  }
}

Window::Window(const DialogOpening& opening, PixelPoint origin)
    : opening_(opening), origin_(origin), wanted_size_(opening.size) {}

std::shared_ptr<Window> Window::Open(GeDialog& dialog, const DialogOpening& opening) {
  auto window = std::make_shared<Window>(opening, FreeScreenPosition());
  window->panel_ = Panel::Create(dialog, *window, nullptr);
  AddWindow(window);
  if (window->panel_->CreateLayout()) {
    window->UpdateLayout();
    if (window->panel_->InitValues()) return window;
  }
  window->Close();
  return nullptr;
}

void Window::Close() {
  const std::shared_ptr<Window> alive = shared_from_this();
  RemoveWindow(*this);
  panel_->Close();
}

void Window::RequestClose() {
  if (panel_->AskClose()) Close();
}

Rect Window::Frame() const {
  return {0, 0, client_.Right() + kMargin, client_.Bottom() + kMargin};
}

Rect Window::CloseBox() const {
  return {Frame().width - TitleBarHeight(), 0, TitleBarHeight(), TitleBarHeight()};
}

void Window::Resize(Size size) {
  wanted_size_ = size;
  InvalidateLayout();
}

void Window::InvalidateAreas(Gadget& gadget) {
  InvalidateLayout();
  ForEach<AreaGadget>(gadget, [](AreaGadget& area) { area.Invalidate(); });
}

void Window::UpdateLayout() {
  if (!std::exchange(layout_stale_, false) || !IsOpen()) return;
  Group& root = panel_->Root();
  root.Measure();
  const Size size = Max(wanted_size_, root.MinSize());
  client_ = {kMargin, TitleBarHeight() + kMargin, size.width, size.height};
  root.Arrange(client_, client_);
}

bool Window::Refresh() {
  // An area may poll the pointer while it draws, which asks for a refresh again.
  if (std::exchange(refreshing_, true)) return false;
  const Busy busy(*this, nullptr);
  UpdateLayout();
  bool drawn = false;
  ForEach<AreaGadget>(panel_->Root(), [&drawn](AreaGadget& area) { drawn |= area.DrawIfStale(); });
  refreshing_ = false;
  return drawn;
}

Surface Window::Picture() {
  Refresh();
  const Look look = Look::Current();
  const Look disabled = look.Disabled();
  Surface surface(Frame().GetSize(), Mix(look.title_bar, look.faint_text, 0.35));
  PaintFrame(*this, surface, look);
  ForEach<Gadget>(panel_->Root(), [&](Gadget& gadget) {
    if (!gadget.IsShown()) return;
    surface.SetClip(gadget.Visible());
    gadget.Paint(surface, gadget.IsEnabled() ? look : disabled);
  });
  return surface;
}

std::shared_ptr<Gadget> Window::Focus() const {
  std::shared_ptr<Gadget> focus = focus_.lock();
  return focus != nullptr && CanTakeFocus(*focus) ? focus : nullptr;
}

void Window::SetFocus(Gadget* gadget) {
  const std::shared_ptr<Gadget> before = Focus();
  if (before.get() == gadget) return;
  const Busy busy(*this, gadget);
  focus_ = gadget == nullptr ? std::weak_ptr<Gadget>() : gadget->weak_from_this();
  if (gadget != nullptr) gadget->FocusChanged(true);
  if (before != nullptr) before->FocusChanged(false);
}

void Window::FocusNext(bool backwards) {
  Gadget::List order = panel_->Root().Subtree();
  std::erase_if(order, [](const auto& gadget) { return !CanTakeFocus(*gadget); });
  if (order.empty()) return;
  if (backwards) std::ranges::reverse(order);
  auto next = std::ranges::find(order, Focus());
  if (next == order.end() || ++next == order.end()) next = order.begin();
  SetFocus(next->get());
}

std::shared_ptr<Gadget> Window::GadgetAt(PixelPoint screen) const {
  const PixelPoint at = {screen.x - origin_.x, screen.y - origin_.y};
  std::shared_ptr<Gadget> innermost;
  for (const std::shared_ptr<Gadget>& gadget : panel_->Root().Subtree()) {
    if (gadget->IsShown() && gadget->Visible().Contains(at)) innermost = gadget;
  }
  return innermost;
}

bool Window::Input(const InputMessage& input) {
  if (!IsOpen()) return false;
  const Busy busy(*this, nullptr);
  Refresh();
  return input.IsKey() ? KeyInput(input) : MouseInput(input);
}

bool Window::Deliver(Gadget& gadget, const InputMessage& input) {
  const Busy busy(*this, &gadget);
  return gadget.IsShown() && gadget.IsEnabled() && gadget.Input(input);
}

bool Window::MouseInput(const InputMessage& input) {
  const bool is_press = input.IsMouse(BFM_INPUT_MOUSELEFT);
  if (is_press && CloseBox().Moved(origin_.x, origin_.y).Contains(input.screen)) {
    SetFocus(nullptr);
    RequestClose();
    return true;
  }
  std::shared_ptr<Gadget> gadget = GadgetAt(input.screen);
  if (is_press) SetFocus(gadget != nullptr && CanTakeFocus(*gadget) ? gadget.get() : nullptr);
  // What a gadget leaves goes to the groups around it: a scroll group takes the wheel.
  while (gadget != nullptr && !Deliver(*gadget, input)) {
    gadget = gadget->Parent() == nullptr ? nullptr : gadget->Parent()->shared_from_this();
  }
  return gadget != nullptr;
}

bool Window::KeyInput(const InputMessage& input) {
  if (panel_->SendMessage(input.ToContainer()) || !IsOpen()) return true;
  if (const std::shared_ptr<Gadget> focus = Focus(); focus && Deliver(*focus, input)) return true;
  if (input.IsKey(KEY_ESC)) {
    RequestClose();
  } else if (input.IsKey(KEY_TAB)) {
    FocusNext(input.Shift());
  } else if (input.IsKey(KEY_ENTER) && IsModal()) {
    SendOk();
  } else {
    return false;
  }
  return true;
}

void Window::SendOk() {
  BaseContainer ok(BFM_ACTION);
  ok.SetData(BFM_ACTION_ID, IDC_OK);
  panel_->SendMessage(ok);
}

void Window::SendCoreMessage(std::int32_t id) {
  const Busy busy(*this, nullptr);
  panel_->SendCoreMessage(id);
  ForEach<CustomGuiGadget>(panel_->Root(), [id](CustomGuiGadget& gui) { gui.SendCoreMessage(id); });
  ForEach<AreaGadget>(panel_->Root(), [id](AreaGadget& area) { area.SendCoreMessage(id); });
}

}  // namespace host

/*
 * Operates an open dialog the way a user does, addressing gadgets by id, and reads back what it
 * shows. Nearly everything goes through Open, which throws if the dialog is closed and otherwise
 * brings layout and drawing up to date, so that answers and positions reflect earlier changes. For
 * a press, Aim brings the gadget into sight and gives a screen position, the pointer steps are
 * queued, and PressAt sends the input. The window is held weakly, since an input may close it.
 */
#include "host/driver/window_driver.h"

#include <stdexcept>

#include "host/dialogs/area_gadget.h"
#include "host/dialogs/desktop.h"
#include "host/dialogs/fields.h"
#include "host/dialogs/tree_gadget.h"
#include "host/dialogs/window.h"

namespace host {
namespace {

// Throws with a text such as "gadget 7 is hidden". Callers rely on it not returning and use their
// pointers right after it.
[[noreturn]] void Refuse(std::int32_t id, const std::string& problem) {
  throw std::runtime_error("gadget " + std::to_string(id) + " " + problem);
}

// The pointer is borrowed, so callers turn it into a reference or a weak link at once.
Window* FindWindow(std::int32_t plugin_id) {
  for (const std::shared_ptr<Window>& window : OpenWindows()) {
    if (window->Opening().plugin_id == plugin_id) return window.get();
  }
  return nullptr;
}

// Turns a missing window into an exception, so that constructors and accessors need no null checks
// of their own.
Window& Existing(Window* window) {
  if (window == nullptr) throw std::runtime_error("the dialog is not open");
  return *window;
}

TreeGadget& AsTree(Gadget& gadget) {
  auto* tree = dynamic_cast<TreeGadget*>(&gadget);
  if (tree == nullptr) Refuse(gadget.Id(), "is not a tree view");
  return *tree;
}

// Places are given relative to the client area: a gadget at x 30 in a client area that starts at x
// 10 is reported at 20. A gadget counts as a group by its type or because it has children.
GadgetState StateOf(const Gadget& gadget, const Rect& client) {
  return {.id = gadget.Id(),
          .place = gadget.Place().Moved(-client.x, -client.y),
          .visible = gadget.IsShown(),
          .enabled = gadget.IsEnabled(),
          .focused = gadget.HasFocus(),
          .mixed = gadget.IsMixed(),
          .is_group = !gadget.Children().empty() || dynamic_cast<const Group*>(&gadget) != nullptr,
          .text = gadget.Text().Utf8(),
          .value = gadget.Value(),
          .choices = gadget.Choices()};
}

// In the coordinates of `top`.
std::vector<DrawnText> TextsIn(Gadget& top) {
  std::vector<DrawnText> texts;
  for (const std::shared_ptr<Gadget>& gadget : top.Subtree()) {
    const auto* area = dynamic_cast<const AreaGadget*>(gadget.get());
    if (area == nullptr || !area->IsShown()) continue;
    // The area's corner goes through screen coordinates into those of `top`. If the area starts 40
    // pixels to the right of `top`, a text at 5 within it is reported at 45.
    const PixelPoint corner = top.ToLocal(area->ToScreen({}));
    for (const auto& [text, box] : area->Texts()) {
      texts.push_back({text, box.Moved(corner.x, corner.y)});
    }
  }
  return texts;
}

// From the outside in: a page has to be laid out before it can be scrolled.
void RevealIn(Gadget* outer, const Gadget& gadget) {
  if (outer == nullptr) return;
  // The recursion reaches the root first. For root > page > field, the root reveals the field and
  // is laid out before the page has its turn.
  RevealIn(outer->Parent(), gadget);
  // Still hidden although its own parents have had their turn, so there is nothing to scroll here.
  if (!outer->IsShown()) return;
  outer->Reveal(gadget);
  gadget.GetPanel()->GetWindow().UpdateLayout();
}

// The default press has button 0, for a pointer that moves with no button down.
void MovePointerTo(PixelPoint screen, const Press& press = {.button = 0}) {
  SetPointer({double(screen.x), double(screen.y), press.button, press.qualifier});
}

}  // namespace

// A closed dialog is passed on as null and ends in the exception of Existing, without its panel
// being asked for.
WindowDriver::WindowDriver(const GeDialog& dialog)
    : WindowDriver(Existing(dialog.IsOpen() ? &Panel::Of(dialog)->GetWindow() : nullptr)) {}

WindowDriver::WindowDriver(std::int32_t plugin_id)
    : WindowDriver(Existing(FindWindow(plugin_id))) {}

WindowDriver::WindowDriver(Window& window) : window_(window.weak_from_this()) {}

// Refreshes even though it is const. The returned pointer keeps the window alive for the caller's
// expression, also if the dialog closes meanwhile.
std::shared_ptr<Window> WindowDriver::Open() const {
  std::shared_ptr<Window> window = window_.lock();
  Existing(IsOpen() ? window.get() : nullptr).Refresh();
  return window;
}

// Shares ownership, so the gadget outlives a change of layout that removes it from the panel.
std::shared_ptr<Gadget> WindowDriver::Require(std::int32_t id) const {
  Gadget* gadget = Open()->GetPanel().Find(id);
  if (gadget == nullptr) Refuse(id, "does not exist");
  return gadget->shared_from_this();
}

void WindowDriver::Reveal(std::int32_t id) {
  const std::shared_ptr<Gadget> gadget = Require(id);
  RevealIn(gadget->Parent(), *gadget);
  // Scrolling and switching pages did not help, so the gadget or a group around it is hidden in
  // itself.
  if (!gadget->IsShown()) Refuse(id, "is hidden");
}

PixelPoint WindowDriver::Aim(std::int32_t id, std::optional<PixelPoint> at) {
  Reveal(id);
  // Looked up again after revealing, because that can change the layout and with it the gadget's
  // place.
  const std::shared_ptr<Gadget> gadget = Require(id);
  // Without a given point it aims at the middle, in whole pixels: a width of 101 gives 50.
  return gadget->ToScreen(
      at.value_or(PixelPoint{gadget->Place().width / 2, gadget->Place().height / 2}));
}

// The steps of a drag have to be queued before this call, because the receiver uses them up while
// Input runs.
bool WindowDriver::PressAt(PixelPoint screen, const Press& press, bool double_click) {
  MovePointerTo(screen, press);
  const bool handled = Open()->Input({.device = BFM_INPUT_MOUSE,
                                      .channel = press.button,
                                      .qualifier = press.qualifier,
                                      .screen = screen,
                                      .double_click = double_click});
  // The button and the keys go up where the drag, if any, has left the pointer.
  ReleasePointer();
  SetPointer({GetPointer().x, GetPointer().y});
  return handled;
}

bool WindowDriver::Click(std::int32_t id, std::optional<PixelPoint> at, const Press& press) {
  const PixelPoint screen = Aim(id, at);
  // An empty queue makes this a plain click.
  QueuePointerSteps({});
  return PressAt(screen, press);
}

bool WindowDriver::RightClick(std::int32_t id, std::optional<PixelPoint> at) {
  return Click(id, at, {.button = BFM_INPUT_MOUSERIGHT});
}

bool WindowDriver::DoubleClick(std::int32_t id, std::optional<PixelPoint> at) {
  // Fixed before the first click, so that the second press lands on the same spot of the screen
  // even if the first one shifts the layout.
  const PixelPoint screen = Aim(id, at);
  Click(id, at);
  // The first click may have closed the dialog. That counts as handled, and there is nothing left
  // to press again.
  if (!IsOpen()) return true;
  QueuePointerSteps({});
  return PressAt(screen, {}, true);
}

bool WindowDriver::Drag(std::int32_t id, const std::vector<PixelPoint>& path, const Press& press,
                        DragEnd end) {
  // An empty path makes at() throw.
  const PixelPoint screen = Aim(id, path.at(0));
  std::vector<PointerStep> steps;
  for (std::size_t i = 1; i < path.size(); ++i) {
    // Steps are differences, so the path needs no conversion to the screen. The path (10,10),
    // (15,12), (15,20) presses at the first point and queues (5,2) and (0,8).
    steps.push_back(
        {double(path[i].x - path[i - 1].x), double(path[i].y - path[i - 1].y), press.qualifier});
  }
  QueuePointerSteps(std::move(steps), end);
  return PressAt(screen, press);
}

bool WindowDriver::Wheel(std::int32_t id, int value, double fine) {
  // The wheel turns over the middle of the gadget, and the pointer stays there afterwards.
  const PixelPoint screen = Aim(id, {});
  MovePointerTo(screen);
  return Open()->Input({.device = BFM_INPUT_MOUSE,
                        .channel = BFM_INPUT_MOUSEWHEEL,
                        .screen = screen,
                        .wheel = value,
                        .fine_wheel = fine});
}

std::int32_t WindowDriver::Hover(std::int32_t id, PixelPoint at) {
  const PixelPoint screen = Aim(id, at);
  MovePointerTo(screen);
  // Asks the innermost gadget at the point, which may be one inside `id`. If that is no user area,
  // the result is 0.
  const auto area = std::dynamic_pointer_cast<AreaGadget>(Open()->GadgetAt(screen));
  return area == nullptr ? 0 : area->CursorAt(screen);
}

void WindowDriver::Leave() {
  // Only the pointer changes; the window gets no input.
  MovePointerTo({});
}

bool WindowDriver::Key(std::int32_t key, std::int32_t qualifier, const String& typed) {
  return Open()->Input(
      {.device = BFM_INPUT_KEYBOARD, .channel = key, .qualifier = qualifier, .text = typed});
}

void WindowDriver::Type(const String& text) {
  std::string_view rest = text.Utf8();
  // Cuts the UTF-8 text into characters by the length of each: é (U+00E9) takes 2 bytes and €
  // (U+20AC) takes 3. An ASCII character is its own key code, so "a" is sent as key 97 with the
  // text "a", and é as key 0 with its text.
  ForEachCharacter(text, [&](char32_t character) {
    const std::size_t bytes =
        1 + (character >= 0x80) + (character >= 0x800) + (character >= 0x10000);
    // Other characters have no key of their own.
    Key(bytes == 1 ? static_cast<std::int32_t>(character) : 0, 0, rest.substr(0, bytes));
    rest.remove_prefix(bytes);
  });
}

void WindowDriver::ClearFocus() {
  Open()->SetFocus(nullptr);
}

void WindowDriver::Enter(std::int32_t id, const String& text) {
  const std::shared_ptr<Gadget> field = Require(id);
  if (dynamic_cast<Field*>(field.get()) == nullptr) Refuse(id, "is not a field");
  // Aims at the start of the first line, also in a field taller than one control. If nobody takes
  // the click, nothing is typed, since the keys would go elsewhere.
  if (!Click(id, PixelPoint{kTextInset, ControlHeight() / 2})) return;
  // Selects the old text, so that the first typed character replaces it. An empty text types
  // nothing, which is why Backspace has to remove the old one.
  Key('A', QCTRL);
  if (text.IsEmpty()) Key(KEY_BACKSPACE);
  Type(text);
  // Such a field is left at the end, as by a user who moves on; other fields keep the focus.
  if (dynamic_cast<CommittingField*>(field.get()) != nullptr) ClearFocus();
}

void WindowDriver::Choose(std::int32_t id, const std::string& text) {
  // The answer has to be ready before the click, because the menu asks for it while the click is
  // handled. A disabled gadget opens no menu, and its answer would be left over for a later one.
  if (State(id).enabled) AnswerMenu(text);
  Click(id);
}

void WindowDriver::ClickRow(std::int32_t tree_id, std::size_t row, const Press& press) {
  TreeGadget& tree = AsTree(*Require(tree_id));
  // Rows count from 0 among the tree's current lines, so with three lines row 3 is refused.
  if (row >= tree.Lines().size()) Refuse(tree_id, "has no row " + std::to_string(row));
  // Scrolled first, because the rectangle of a line depends on the scroll position.
  tree.ScrollTo(row);
  Click(tree_id, tree.LineRect(row).Centre(), press);
}

bool WindowDriver::ClickText(std::int32_t id, const std::string& text, const Press& press) {
  // The box is in the gadget's own coordinates, which is what Click expects.
  const std::optional<Rect> box = FindText(id, text);
  if (!box) Refuse(id, "does not show \"" + text + "\"");
  return Click(id, box->Centre(), press);
}

void WindowDriver::PressOk() {
  // A field still being edited loses the focus first, so that it can finish before the dialog
  // hears of OK. If that closes the dialog, the next line throws.
  ClearFocus();
  Open()->SendOk();
}

void WindowDriver::ClickCloseBox() {
  const std::shared_ptr<Window> window = Open();
  // The close box is no gadget, so Aim cannot find it. Its place is in picture pixels and the
  // window's origin is added: a centre of (190,10) with an origin of (100,50) is pressed at
  // (290,60).
  PressAt(window->CloseBox().Moved(window->Origin().x, window->Origin().y).Centre(), {});
}

void WindowDriver::Resize(Size client) {
  Open()->Resize(client);
}

void WindowDriver::Reinitialise() {
  Open()->GetPanel().InitValues();
}

bool WindowDriver::IsOpen() const {
  const std::shared_ptr<Window> window = window_.lock();
  // Both tests are needed: somebody may keep the window object alive after the dialog has closed.
  return window != nullptr && window->IsOpen();
}

std::string WindowDriver::Title() const {
  return Open()->Title().Utf8();
}

DialogOpening WindowDriver::Opening() const {
  return Open()->Opening();
}

Size WindowDriver::ClientSize() const {
  return Open()->Client().GetSize();
}

bool WindowDriver::Has(std::int32_t id) const {
  // An unknown id gives false here, where Require would throw. A closed dialog still throws.
  return Open()->GetPanel().Find(id) != nullptr;
}

GadgetState WindowDriver::State(std::int32_t id) const {
  return StateOf(*Require(id), Open()->Client());
}

std::vector<GadgetState> WindowDriver::States() const {
  const std::shared_ptr<Window> window = Open();
  std::vector<GadgetState> states;
  for (const std::shared_ptr<Gadget>& gadget : window->GetPanel().Root().Subtree()) {
    states.push_back(StateOf(*gadget, window->Client()));
  }
  return states;
}

std::vector<TreeRowState> WindowDriver::TreeRows(std::int32_t id) const {
  std::vector<TreeRowState> rows;
  for (const TreeGadget::Line& line : AsTree(*Require(id)).Lines()) {
    rows.push_back({line.name.Utf8(), line.depth, line.selected});
  }
  return rows;
}

std::vector<std::string> WindowDriver::DrawnTexts(std::int32_t id) const {
  std::vector<std::string> texts;
  for (const DrawnText& drawn : TextsIn(*Require(id))) texts.push_back(drawn.text.Utf8());
  return texts;
}

int WindowDriver::DrawCount(std::int32_t area_id) const {
  // Throws std::bad_cast if the gadget is not a user area.
  return dynamic_cast<const AreaGadget&>(*Require(area_id)).DrawCount();
}

std::optional<Rect> WindowDriver::FindText(std::int32_t id, const std::string& text) const {
  for (const DrawnText& drawn : TextsIn(*Require(id))) {
    // The whole text has to match, and the first match in the order of the subtree wins.
    if (drawn.text.Utf8() == text) return drawn.box;
  }
  return {};
}

Rgb8 WindowDriver::Pixel(std::int32_t id, PixelPoint at) const {
  const std::shared_ptr<Gadget> gadget = Require(id);
  // A user area is read from its own canvas, where `at` applies directly. Other gadgets are read
  // from the window's picture, so their place is added: (2,3) in a gadget at (20,30) reads
  // (22,33).
  if (auto* area = dynamic_cast<AreaGadget*>(gadget.get())) return area->Canvas().Pixel(at);
  return Open()->Picture().Pixel({gadget->Place().x + at.x, gadget->Place().y + at.y});
}

std::unique_ptr<BaseBitmap> WindowDriver::Picture() const {
  const Surface picture = Open()->Picture();
  return picture.ToBitmap(picture.Bounds());
}

std::unique_ptr<BaseBitmap> WindowDriver::Picture(std::int32_t id) const {
  // Covers just the visible part, so a gadget that is partly scrolled away gives a smaller
  // picture.
  const Rect part = Require(id)->Visible();
  return Open()->Picture().ToBitmap(part);
}

bool WindowDriver::SavePicture(const Filename& png) const {
  const std::unique_ptr<BaseBitmap> picture = Picture();
  return picture != nullptr && picture->Save(png, ImageFormat::kPng);
}

bool IsWindowOpen(std::int32_t plugin_id) {
  return FindWindow(plugin_id) != nullptr;
}

void WhenModalOpens(std::function<void(WindowDriver&)> script) {
  // The queued function owns the script, because it runs after this call has returned. The driver
  // lives only while the script runs, so the script must not keep a reference to it.
  QueueModalScript([script = std::move(script)](Window& window) {
    WindowDriver driver(window);
    script(driver);
  });
}

}  // namespace host

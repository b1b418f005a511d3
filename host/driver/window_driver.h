// What a user does in a window and sees of it. Every action goes through the window's own dispatch,
// by pixel and key, and none runs the main loop. Gadgets are named by id and positions count from
// the gadget's top left corner; the mouse reveals its gadget first. Naming a gadget that does
// not exist, or aiming at one that is hidden, throws std::runtime_error. Main thread.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "host/dialogs/dialog.h"
#include "host/dialogs/menu_answers.h"
#include "host/dialogs/theme.h"
#include "host/system/pointer.h"

namespace host {

class Window;

struct Press {
  std::int32_t button = BFM_INPUT_MOUSELEFT;
  std::int32_t qualifier = 0;
};

struct GadgetState {
  std::int32_t id = 0;
  Rect place;  // from the top left corner of the client area
  bool visible = false;
  bool enabled = false;
  bool focused = false;
  bool mixed = false;
  bool is_group = false;
  std::string text;  // as the user reads it
  GeData value;
  Menu choices;  // of a combo box, or the tabs of a tab group
};

struct TreeRowState {
  std::string name;
  int depth = 0;
  bool selected = false;

  friend bool operator==(const TreeRowState&, const TreeRowState&) = default;
};

class WindowDriver {
 public:
  // Both throw if no such window is open.
  explicit WindowDriver(const GeDialog& dialog);
  explicit WindowDriver(std::int32_t plugin_id);
  explicit WindowDriver(Window& window);

  // Turns to the gadget's tab and scrolls it into view.
  void Reveal(std::int32_t id);

  // The mouse. Each returns whether the input was handled. Without `at` it aims at the centre.
  bool Click(std::int32_t id, std::optional<PixelPoint> at = {}, const Press& press = {});
  bool RightClick(std::int32_t id, std::optional<PixelPoint> at = {});
  bool DoubleClick(std::int32_t id, std::optional<PixelPoint> at = {});
  // Presses at the first point, moves through the others and releases.
  bool Drag(std::int32_t id, const std::vector<PixelPoint>& path, const Press& press = {},
            DragEnd end = DragEnd::kRelease);
  // `value` counts 120 per notch; positive is away from the user.
  bool Wheel(std::int32_t id, int value, double fine = 0);
  // Returns the cursor that a user area asks for there, 0 for the usual one.
  std::int32_t Hover(std::int32_t id, PixelPoint at);
  // Moves the pointer out of every window.
  void Leave();

  // The keyboard, for the gadget that has the focus.
  bool Key(std::int32_t key, std::int32_t qualifier = 0, const String& typed = {});
  void Type(const String& text);
  void ClearFocus();

  // Replaces the text of a field by typing, and leaves it if only that sends its command.
  void Enter(std::int32_t id, const String& text);
  // Opens a combo box and picks the child with that text.
  void Choose(std::int32_t id, const std::string& text);
  void ClickRow(std::int32_t tree_id, std::size_t row, const Press& press = {});
  // Clicks where a user area last drew `text`.
  bool ClickText(std::int32_t id, const std::string& text, const Press& press = {});
  void PressOk();
  void ClickCloseBox();
  void Resize(Size client);
  // Calls InitValues again, as the host does when it reloads its layout.
  void Reinitialise();

  bool IsOpen() const;
  std::string Title() const;
  DialogOpening Opening() const;
  Size ClientSize() const;
  bool Has(std::int32_t id) const;
  GadgetState State(std::int32_t id) const;
  // Every gadget, also those without an id and inside custom GUIs, parents first.
  std::vector<GadgetState> States() const;
  std::vector<TreeRowState> TreeRows(std::int32_t id) const;
  // What the user areas in a gadget drew last, in their order.
  std::vector<std::string> DrawnTexts(std::int32_t id) const;
  // How often a user area has been drawn since its window opened.
  int DrawCount(std::int32_t area_id) const;
  // Where the first such text was drawn.
  std::optional<Rect> FindText(std::int32_t id, const std::string& text) const;

  Rgb8 Pixel(std::int32_t id, PixelPoint at) const;
  // The window with its frame, or one gadget. Null when the bitmap cannot be allocated.
  std::unique_ptr<BaseBitmap> Picture() const;
  std::unique_ptr<BaseBitmap> Picture(std::int32_t id) const;
  [[nodiscard]] bool SavePicture(const Filename& png) const;

 private:
  // The window, laid out and drawn. Throws once it has closed.
  std::shared_ptr<Window> Open() const;
  std::shared_ptr<Gadget> Require(std::int32_t id) const;
  PixelPoint Aim(std::int32_t id, std::optional<PixelPoint> at);
  bool PressAt(PixelPoint screen, const Press& press, bool double_click = false);

  std::weak_ptr<Window> window_;
};

bool IsWindowOpen(std::int32_t plugin_id);

// Queues what the user does in the next modal dialog. The script must close it.
void WhenModalOpens(std::function<void(WindowDriver&)> script);

}  // namespace host

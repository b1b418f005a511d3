// A gadget that a module draws and operates itself. The module owns the object and attaches it anew
// at each opening of its dialog. While it is attached to nothing it has no size and draws nothing,
// but can measure text. Positions are pixels from its top left corner. Main thread.
#pragma once

#include <cstdint>
#include <optional>

#include "host/dialogs/messages.h"
#include "host/dialogs/rect.h"
#include "host/dialogs/theme.h"
#include "host/values/vector.h"

namespace host {

class AreaGadget;
class GeDialog;

// The NEGATIVE of the pointer's movement since the last step.
struct MouseDragStep {
  double dx = 0;
  double dy = 0;
  std::int32_t qualifier = 0;
};

struct AreaPointer {
  PixelPoint at;
  bool held = false;  // the left button
  std::int32_t qualifier = 0;
};

class GeUserArea {
 public:
  GeUserArea() = default;
  virtual ~GeUserArea();
  GeUserArea(const GeUserArea&) = delete;
  GeUserArea& operator=(const GeUserArea&) = delete;

  // Both are called when it is attached.
  virtual bool Init() { return true; }
  virtual bool InitValues() { return true; }
  virtual Size GetMinSize() { return {}; }
  virtual void Sized(Size /*size*/) {}
  // Draws the whole area, off screen. Not called while the area is hidden or has no size.
  virtual void DrawMsg() {}
  // See InputMessage. Keys arrive while the area has the focus. Returns whether it was handled.
  virtual bool InputEvent(const BaseContainer& /*message*/) { return false; }
  virtual bool CoreMessage(std::int32_t /*id*/, const BaseContainer& /*message*/) { return true; }
  virtual void Timer() {}
  // Receives BFM_GETCURSORINFO.
  virtual bool Message(const BaseContainer& /*message*/, BaseContainer& /*result*/) {
    return false;
  }

  int GetWidth() const { return Bounds().width; }
  int GetHeight() const { return Bounds().height; }
  Rect Bounds() const;
  // The part that no scroll group cuts off. Empty before the first layout.
  Rect GetVisibleRect() const;
  // Null and nullopt while it is not attached.
  GeDialog* GetDialog() const;
  std::optional<std::int32_t> GetId() const;
  PixelPoint Global2Local(PixelPoint screen) const;

  // Asks for a DrawMsg; several requests merge into one.
  void Redraw();
  // GetMinSize has changed.
  void LayoutChanged();
  bool HasFocus() const;
  void TakeFocus();
  // Runs while the area is attached; 0 stops it.
  void SetTimer(int milliseconds);
  // Returns after the dialog has handled it. The dialog may have closed or destroyed the area.
  bool SendParentMessage(const BaseContainer& message);

  // A drag inside InputEvent: call MouseDrag until it returns nullopt, then MouseDragEnd, which
  // returns false if Escape cancelled the drag. Requested redraws are served between the steps.
  std::optional<MouseDragStep> MouseDrag();
  bool MouseDragEnd();
  // For polling, in a timer or inside InputEvent; serves redraws likewise. Nullopt when the input
  // state cannot be read.
  std::optional<AreaPointer> ReadPointer();

  // Drawing, inside DrawMsg. Colours are RGB from 0 to 1; boxes and lines include both ends.
  void SetClippingRegion(const Rect& clip);
  void ClearClippingRegion() { SetClippingRegion(Bounds()); }
  void DrawSetPen(const Vector& colour);
  void DrawRectangle(const PixelBox& box);
  void DrawLine(PixelPoint from, PixelPoint to);
  void DrawCircleFill(PixelPoint centre, double radius);
  void DrawCircleLine(PixelPoint centre, double radius);
  // Scaled, and blended by its alpha over the pen's colour.
  void DrawBitmap(const BaseBitmap& bitmap, const Rect& target, const Rect& source);

  // The font stays set between calls; measuring also works outside DrawMsg.
  void DrawSetFont(FontId font) { font_ = font; }
  FontId DrawGetFont() const { return font_; }
  // Without a background the text is drawn over what is there.
  void DrawSetTextCol(const Vector& text, const std::optional<Vector>& background);
  // Returns the text's width.
  int DrawText(const String& text, PixelPoint top_left);
  int DrawGetTextWidth(const String& text) const;
  int DrawGetFontHeight() const { return GetTheme().font_height; }

 private:
  friend class AreaGadget;

  AreaGadget* gadget_ = nullptr;
  FontId font_ = FONT_STANDARD;
  Rgb8 pen_;
  Rgb8 text_colour_;
  std::optional<Rgb8> text_background_;
  bool drag_escaped_ = false;
};

}  // namespace host

// The messages that dialogs and user areas exchange with the host. Each is a container whose id
// says what it is.
#pragma once

#include <cstdint>

#include "host/pictures/clip_map.h"
#include "host/system/input.h"

namespace host {

// The core message that follows every change event.
inline constexpr std::int32_t EVMSG_CHANGE = 604;

// The gadget id of the host's OK command.
inline constexpr std::int32_t IDC_OK = 1;

// Sent to a parent dialog, whose Command receives it with all other entries unchanged.
inline constexpr std::int32_t BFM_ACTION = FourCC("bACT");
inline constexpr std::int32_t BFM_ACTION_ID = FourCC("meid");  // the sender's gadget id
inline constexpr std::int32_t BFM_ACTION_VALUE = FourCC("meva");
inline constexpr std::int32_t BFM_ACTION_INDRAG = FourCC("medr");  // more values will follow
// Set in the command of an edit text in which Down or Up was pressed.
inline constexpr std::int32_t BFM_ACTION_KEY_DOWN = FourCC("keyd");
inline constexpr std::int32_t BFM_ACTION_KEY_UP = FourCC("keyu");

// Sent to a parent dialog: the sender needs another size.
inline constexpr std::int32_t BFM_LAYOUT_CHANGED = FourCC("fLAY");

// Asks a user area for the cursor at a screen position. The answer has the same id.
inline constexpr std::int32_t BFM_GETCURSORINFO = FourCC("cinf");
inline constexpr std::int32_t CURSORINFO_X = 3;
inline constexpr std::int32_t CURSORINFO_Y = 4;
inline constexpr std::int32_t MOUSE_ARROW_H = 16;  // horizontal resize

// A key, a press of a mouse button or a turn of the wheel.
inline constexpr std::int32_t BFM_INPUT = FourCC("bIPN");
inline constexpr std::int32_t BFM_INPUT_FINE_WHEEL = FourCC("ivsc");
inline constexpr std::int32_t BFM_INPUT_TEXT = FourCC("ipst");

// Letters and digits have their character code.
enum KeyCode : std::int32_t {
  KEY_BACKSPACE = 0xF108,
  KEY_TAB = 0xF109,
  KEY_ENTER = 0xF10D,
  KEY_ESC = 0xF11B,
  KEY_DELETE = 0xF17F,
  KEY_UP = 0xF180,
  KEY_DOWN = 0xF181,
  KEY_LEFT = 0xF182,
  KEY_RIGHT = 0xF183,
  KEY_HOME = 0xF186,
  KEY_END = 0xF187,
};

// The entries of a BFM_INPUT container.
struct InputMessage {
  // Any other container gives a message without a device.
  static InputMessage From(const BaseContainer& message);
  BaseContainer ToContainer() const;

  bool IsKey() const { return device == BFM_INPUT_KEYBOARD; }
  bool IsKey(std::int32_t key) const { return IsKey() && channel == key; }
  bool IsMouse(std::int32_t button) const { return device == BFM_INPUT_MOUSE && channel == button; }
  bool Shift() const { return (qualifier & QSHIFT) != 0; }
  bool Ctrl() const { return (qualifier & QCTRL) != 0; }

  std::int32_t device = 0;
  std::int32_t channel = 0;  // the button, the wheel or the key code
  std::int32_t qualifier = 0;
  PixelPoint screen;
  bool double_click = false;  // set on the second press
  std::int32_t wheel = 0;     // 120 per notch; positive is away from the user
  double fine_wheel = 0;      // in notches; 0 when absent
  String text;                // typed by the key
};

}  // namespace host

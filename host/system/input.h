// The keys of input messages, and the current state of the mouse and the keyboard. Main thread. In
// a headless run the state is set through host/system/pointer.h.
#pragma once

#include <cstdint>

#include "host/values/container.h"

namespace host {

// A four-character id, with the first character in the highest byte.
consteval std::int32_t FourCC(const char (&code)[5]) {
  return code[0] << 24 | code[1] << 16 | code[2] << 8 | code[3];
}

// Entries of an input container.
inline constexpr std::int32_t BFM_INPUT_DEVICE = FourCC("ipdv");
inline constexpr std::int32_t BFM_INPUT_CHANNEL = FourCC("ipca");    // a button or a key code
inline constexpr std::int32_t BFM_INPUT_VALUE = FourCC("ipva");      // non-zero: held; wheel amount
inline constexpr std::int32_t BFM_INPUT_QUALIFIER = FourCC("ipqa");  // QSHIFT, QCTRL
inline constexpr std::int32_t BFM_INPUT_X = FourCC("ipvx");
inline constexpr std::int32_t BFM_INPUT_Y = FourCC("ipvy");
inline constexpr std::int32_t BFM_INPUT_DOUBLECLICK = FourCC("ipdb");

// Devices.
inline constexpr std::int32_t BFM_INPUT_MOUSE = FourCC("mous");
inline constexpr std::int32_t BFM_INPUT_KEYBOARD = FourCC("keyb");

// Channels of the mouse.
inline constexpr std::int32_t BFM_INPUT_MOUSELEFT = 1;
inline constexpr std::int32_t BFM_INPUT_MOUSERIGHT = 2;
inline constexpr std::int32_t BFM_INPUT_MOUSEWHEEL = 100;

// The entry of a cursor request's result that names the cursor.
inline constexpr std::int32_t RESULT_CURSOR = 1;

// Qualifier bits.
inline constexpr std::int32_t QSHIFT = 1;
inline constexpr std::int32_t QCTRL = 2;  // Ctrl, or the command key

// Fills `state` with the qualifier and, for the mouse, with the pointer in screen pixels and
// whether the button `channel` is held. Returns false if the state cannot be read.
[[nodiscard]] bool GetInputState(std::int32_t device, std::int32_t channel, BaseContainer& state);

}  // namespace host

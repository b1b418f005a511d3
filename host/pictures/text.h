// The host's one text font, 11 pixels high, as views, clip maps and dialogs show it. Every
// character is whole pixels wide, so that the width of a text's beginning is the place where it
// ends. Main thread.
#pragma once

#include <cstdint>
#include <vector>

#include "host/values/string.h"

namespace host {

inline constexpr int kTextHeight = 13;

int TextWidth(const String& text);

// How far a text covers each pixel, 0 to 255, in rows from the top.
struct TextMask {
  int width = 0;
  int height = 0;
  std::vector<std::uint8_t> coverage;
};
// `scale` times as large.
TextMask DrawTextMask(const String& text, int scale = 1);

}  // namespace host

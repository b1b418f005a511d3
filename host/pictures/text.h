// The host's only font, 11 pixels high, used by views, clip maps and dialogs. Character advances
// are whole pixels, so the width of a prefix is the position at which it ends. Main thread.
#pragma once

#include <cstdint>
#include <vector>

#include "host/values/string.h"

namespace host {

inline constexpr int kTextHeight = 13;

int TextWidth(const String& text);

// Text coverage per pixel, 0 to 255, top row first.
struct TextMask {
  int width = 0;
  int height = 0;
  std::vector<std::uint8_t> coverage;
};
// `scale` magnifies the text.
TextMask DrawTextMask(const String& text, int scale = 1);

}  // namespace host

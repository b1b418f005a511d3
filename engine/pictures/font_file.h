// Opening a font for stb_truetype, which trusts what it reads.
#pragma once

#include <cstdint>
#include <span>

struct stbtt_fontinfo;

namespace kavel {

// False when the bytes are no TrueType or OpenType font, or not all of one. `info` points into
// them afterwards.
bool OpenFont(std::span<const std::uint8_t> bytes, stbtt_fontinfo& info);

}  // namespace kavel

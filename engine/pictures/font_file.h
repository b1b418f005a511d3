// Validates and opens a font for stb_truetype, which does not check its input.
#pragma once

#include <cstdint>
#include <span>

struct stbtt_fontinfo;

namespace kavel {

// Returns false unless the bytes are a complete TrueType or OpenType font. `info` points into
// `bytes`, which must outlive it.
[[nodiscard]] bool OpenFont(std::span<const std::uint8_t> bytes, stbtt_fontinfo& info);

}  // namespace kavel

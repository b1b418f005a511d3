// Bytes as hexadecimal text and back. Thread-safe.
#pragma once

#include <string>
#include <string_view>

namespace kavel {

// Two lower-case digits per byte.
std::string HexOfBytes(std::string_view bytes);

// Accepts either case. Returns an empty string unless the whole text is pairs of digits.
std::string BytesOfHex(std::string_view text);

}  // namespace kavel

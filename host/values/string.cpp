/*
 * Input bytes are checked once, on construction, and then kept immutable behind a shared pointer.
 * The other methods rely on that validity and read null as empty text through Utf8.
 */
#include "host/values/string.h"

#include <algorithm>
#include <functional>

namespace host {
namespace {

constexpr std::string_view kReplacement = "\uFFFD";

// Outlives every static String.
const std::string kNoText;

// Returns the byte length of the first character of `text`, or 0 if it is not valid UTF-8.
std::size_t CharacterSize(std::string_view text) {
  const auto byte = [text](std::size_t i) { return static_cast<unsigned char>(text[i]); };
  const unsigned first = byte(0);
  if (first < 0x80) return 1;
  // 0x80 to 0xBF are continuation bytes, and 0xC0 and 0xC1 could start only overlong forms.
  if (first < 0xC2 || first > 0xF4) return 0;
  const std::size_t size = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
  if (text.size() < size) return 0;
  for (std::size_t i = 1; i < size; ++i) {
    if ((byte(i) & 0xC0) != 0x80) return 0;
  }
  // Some limits show only in the second byte: E0 80 80 is overlong, ED A0 80 a surrogate, and F4
  // 90 80 80 lies past U+10FFFF.
  const unsigned second = byte(1);
  const bool too_long = (first == 0xE0 && second < 0xA0) || (first == 0xF0 && second < 0x90);
  const bool surrogate = first == 0xED && second > 0x9F;
  const bool past_the_last = first == 0xF4 && second > 0x8F;
  return too_long || surrogate || past_the_last ? 0 : size;
}

bool IsAscii(char byte) {
  return static_cast<unsigned char>(byte) < 0x80;
}

std::string ValidText(std::string_view bytes) {
  if (std::ranges::all_of(bytes, IsAscii)) return std::string(bytes);
  std::string valid;
  valid.reserve(bytes.size());
  while (!bytes.empty()) {
    const std::size_t size = CharacterSize(bytes);
    valid += size == 0 ? kReplacement : bytes.substr(0, size);
    // Skipping one byte after an error resumes at the next possible character: E2 82 41 becomes
    // two replacements and "A".
    bytes.remove_prefix(std::max<std::size_t>(size, 1));
  }
  return valid;
}

bool IsContinuation(char byte) {
  return (static_cast<unsigned char>(byte) & 0xC0) == 0x80;
}

}  // namespace

String::String(std::string_view utf8) {
  // A default string_view stays null, whereas "" becomes an assigned empty string.
  if (utf8.data() == nullptr) return;
  text_ = std::make_shared<const std::string>(ValidText(utf8));
}

const std::string& String::Utf8() const {
  return text_ == nullptr ? kNoText : *text_;
}

std::size_t String::Length() const {
  const std::string& text = Utf8();
  return text.size() - std::count_if(text.begin(), text.end(), IsContinuation);
}

bool String::Contains(const String& part) const {
  return Utf8().find(part.Utf8()) != std::string::npos;
}

std::uint64_t String::Hash() const {
  return std::hash<std::string>()(Utf8());
}

String operator+(const String& a, const String& b) {
  // Returning an operand shares its text. Two nulls pass both tests and give an assigned empty
  // string.
  if (b.IsEmpty() && !a.IsNull()) return a;
  if (a.IsEmpty() && !b.IsNull()) return b;
  return String(a.Utf8() + b.Utf8());
}

}  // namespace host

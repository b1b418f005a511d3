/*
 * Formats with std::to_chars, which ignores the locale, and parses with strtod_l in a C locale or
 * with std::from_chars. ReadNumber is a stricter ReadNumberPrefix, and CLocaleScope puts a whole
 * thread into that same C locale.
 */
#include "engine/base/number_text.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstdlib>

#include "engine/base/text.h"

namespace kavel {
namespace {

locale_t CLocale() {
  // Created once, on first use, and kept until the program ends, since any thread may be using it.
  static const locale_t locale = newlocale(LC_ALL_MASK, "C", nullptr);
  return locale;
}

}  // namespace

std::string FixedNumberText(double value, int digits) {
  std::array<char, 512> buffer;  // the largest double has 309 digits before the point
  const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), value,
                                 std::chars_format::fixed, digits);
  return {buffer.data(), end.ptr};
}

std::string ShortNumberText(double value) {
  std::array<char, 64> buffer;
  const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), value);
  return {buffer.data(), end.ptr};
}

NumberPrefix ReadNumberPrefix(std::string_view text) {
  // strtod_l needs a terminating null, which a string_view need not have.
  const std::string terminated(text);
  char* end = nullptr;
  const double value = strtod_l(terminated.c_str(), &end, CLocale());
  return {value, static_cast<std::size_t>(end - terminated.c_str())};
}

std::optional<double> ReadNumber(std::string_view text) {
  const NumberPrefix number = ReadNumberPrefix(text);
  // The test for 0 rejects empty text, where both lengths are equal.
  if (number.length == 0 || number.length != text.size()) return std::nullopt;
  return number.value;
}

std::optional<std::int32_t> TakeWholeNumber(std::string_view& text) {
  text.remove_prefix(std::min(text.find_first_not_of(kWhiteSpace), text.size()));
  // from_chars takes a minus but no plus. The plus of "+-5" stays, so that it fails instead of
  // giving -5.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  std::int32_t value = 0;
  const auto [end, status] = std::from_chars(text.data(), text.data() + text.size(), value);
  // Digits that overflow are consumed too. White space and a plus are gone even if no number
  // follows.
  text.remove_prefix(static_cast<std::size_t>(end - text.data()));
  if (status != std::errc()) return std::nullopt;
  return value;
}

CLocaleScope::CLocaleScope() : before_(uselocale(CLocale())) {}

CLocaleScope::~CLocaleScope() {
  // uselocale acts on the calling thread, so the scope must end on the thread where it began;
  // nested scopes unwind in reverse order.
  uselocale(before_);
}

}  // namespace kavel

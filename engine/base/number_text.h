// Locale-independent conversion between numbers and strings. Thread-safe.
#pragma once

#include <locale.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace kavel {

// Formats with exactly `digits` decimals, like printf's "%.*f" in the C locale.
std::string FixedNumberText(double value, int digits);

// Returns the shortest string that parses back to the same double.
std::string ShortNumberText(double value);

// A number parsed from the start of a string, as by strtod in the C locale: leading white space, a
// sign, hexadecimal, infinity and NaN are accepted.
struct NumberPrefix {
  double value = 0;
  std::size_t length = 0;  // characters consumed; 0 if no number was found
};
NumberPrefix ReadNumberPrefix(std::string_view text);

// Parses the whole string as a number. Returns nullopt if any characters are left over.
std::optional<double> ReadNumber(std::string_view text);

// Consumes an integer (white space, sign, digits) from the start of `text`. Returns nullopt if
// there is none or it overflows an int32.
std::optional<std::int32_t> TakeWholeNumber(std::string_view& text);

// Switches the current thread to the C locale for its lifetime, for locale-dependent libraries.
class CLocaleScope {
 public:
  CLocaleScope();
  ~CLocaleScope();
  CLocaleScope(const CLocaleScope&) = delete;
  CLocaleScope& operator=(const CLocaleScope&) = delete;

 private:
  locale_t before_;
};

}  // namespace kavel

// Numbers as text and text as numbers, the same in every locale. Safe on any thread.
#pragma once

#include <locale.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace kavel {

// Exactly `digits` digits after a decimal point, as printf's "%.*f" in the C locale.
std::string FixedNumberText(double value, int digits);

// The shortest text that reads back to the same double.
std::string ShortNumberText(double value);

// A number at the start of a text, as the C library's strtod reads it in the C locale: leading
// white space, a sign, hexadecimal, infinity and not-a-number forms included.
struct NumberPrefix {
  double value = 0;
  std::size_t length = 0;  // characters read; 0 when there is no number
};
NumberPrefix ReadNumberPrefix(std::string_view text);

// The number that the whole text states; nothing when anything is left over.
std::optional<double> ReadNumber(std::string_view text);

// Takes a whole number from the start of `text`, as the C library reads one: white space, a sign,
// digits. Nothing when there is none or an int32 cannot hold it.
std::optional<std::int32_t> TakeWholeNumber(std::string_view& text);

// While it lives, what else runs on this thread keeps to the C locale, too: for libraries that
// follow the locale.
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

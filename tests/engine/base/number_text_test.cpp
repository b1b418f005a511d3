/*
 * Checks that numbers are written and read with a decimal point while the C locale uses a comma.
 */
#include "engine/base/number_text.h"

#include <gtest/gtest.h>

#include "tests/support/decimal_comma.h"

namespace kavel {
namespace {

TEST(NumberText, IsTheSameWithADecimalComma) {
  ExpectWithDecimalComma([] {
    EXPECT_EQ(std::strtod("0.5", nullptr), 0) << "the C library follows the locale";
    EXPECT_EQ(FixedNumberText(1234.5, 2), "1234.50");
    EXPECT_EQ(ShortNumberText(-0.1), "-0.1");
    EXPECT_EQ(ReadNumber("2.5e-1"), 0.25);
    EXPECT_EQ(ReadNumber("2,5"), std::nullopt);
    // Until the lambda ends, the C library itself reads a point again.
    const CLocaleScope c_locale;
    EXPECT_EQ(std::strtod("0.5", nullptr), 0.5);
  });
}

}  // namespace
}  // namespace kavel

/*
 * Checks the JSON form of vectors and matrices, both ways, and the messages for text that does not
 * fit it.
 */
#include "calculations/vector_json.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

TEST(HostValues, HaveOneJsonForm) {
  EXPECT_EQ(VectorToJson({1, 2, 3}).dump(), "[1.0,2.0,3.0]");
  const std::string identity =
      R"({"off":[0.0,0.0,0.0],"v1":[1.0,0.0,0.0],"v2":[0.0,1.0,0.0],"v3":[0.0,0.0,1.0]})";
  EXPECT_EQ(MatrixToJson({}).dump(), identity);
  Json moved = Json::parse(identity);
  moved["off"] = {1, 2.5, -3};
  moved["more"] = "ignored";
  EXPECT_EQ(ParseMatrixJson(moved).off, host::Vector(1, 2.5, -3));
}

TEST(HostValues, NameTheFirstBadPart) {
  const auto error_of = [](const char* text) -> std::string {
    const Json value = Json::parse(text);
    try {
      // A one-element array goes to the matrix parser, as does a value that is not an array, so
      // "[1]" can test its message. Both branches are cast to void because the conditional
      // operator needs a common type.
      value.is_array() && value.size() != 1 ? void(ParseVectorJson(value))
                                            : void(ParseMatrixJson(value));
    } catch (const std::exception& error) {
      return error.what();
    }
    return "none";
  };
  EXPECT_EQ(error_of("[1, 2]"), "[x, y, z] expected, got [1,2]");
  EXPECT_EQ(error_of(R"([1, 2, "a"])"), "number expected, got \"a\"");
  EXPECT_EQ(error_of("[1]"), "{off, v1, v2, v3} expected, got [1]");
  EXPECT_EQ(error_of(R"({"off": [0, 0, 0], "v1": true})"), "[x, y, z] expected, got true");
  // This text comes from the JSON library, so just its essential part is compared.
  EXPECT_NE(error_of(R"({"off": [0, 0, 0]})").find("key 'v1' not found"), std::string::npos);
}

}  // namespace
}  // namespace kavel

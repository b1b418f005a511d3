#include "engine/base/change_hash.h"

#include <gtest/gtest.h>

namespace kavel {
namespace {

// As when an object is turned by half a circle.
TEST(ChangeHash, NoticesTwoChangesOfSign) {
  EXPECT_NE(ChangeHash().Mix(1.0).Mix(0.5).Mix(1.0).Value(),
            ChangeHash().Mix(-1.0).Mix(0.5).Mix(-1.0).Value());
}

}  // namespace
}  // namespace kavel

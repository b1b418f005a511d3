/*
 * Makes the registration of one custom data type fail and checks that RegisterAmGadgets returns
 * false, that BCINFOSHEET is registered all the same, and that BCTRSCALE is not.
 */
#include <gtest/gtest.h>

#include "host/system/faults.h"
#include "plugin/configuration/configuration.h"
#include "plugin/projector/projector.h"
#include "tests/support/window_fixture.h"

namespace kavel {
namespace {

using GadgetRegistration = host::WindowTest;

TEST_F(GadgetRegistration, StopsAtTheFirstRefusal) {
  host::MakeFail(host::Fault::kRegistration, PROJECTOR_CALC_BLOCK.type.id);
  EXPECT_FALSE(RegisterAmGadgets());
  EXPECT_EQ(host::FindCustomDataType("BCINFOSHEET"), PROJECTOR_INFO_SHEET.type.id);
  EXPECT_EQ(host::FindCustomDataType("BCTRSCALE"), 0);
}

}  // namespace
}  // namespace kavel

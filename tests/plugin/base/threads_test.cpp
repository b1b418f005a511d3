#include "plugin/base/threads.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <stdexcept>
#include <thread>

#include "host/driver/session.h"
#include "host/system/console.h"

namespace kavel {
namespace {

TEST(ModuleThreads, AreStoppedAndWaitedFor) {
  host::Session session;
  AllowModuleThreads();
  std::atomic<int> ended = 0;
  for (int i = 0; i < 3; ++i) {
    EXPECT_TRUE(StartModuleThread([&](std::stop_token stop) {
      while (!stop.stop_requested()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
      ++ended;
    }));
  }
  EXPECT_TRUE(StartModuleThread([](std::stop_token) { throw std::runtime_error("disk full"); }));
  EndModuleThreads();
  EXPECT_EQ(ended, 3);
  ASSERT_EQ(host::ConsoleLines().size(), 1u);
  EXPECT_EQ(host::ConsoleLines()[0].text, "[Projector] background work failed: disk full");
  EXPECT_FALSE(StartModuleThread([](std::stop_token) {}));
}

}  // namespace
}  // namespace kavel

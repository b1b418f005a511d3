#include "plugin/base/main_jobs.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "host/driver/session.h"
#include "host/loop/loop.h"
#include "host/system/console.h"
#include "host/system/faults.h"

namespace kavel {
namespace {

TEST(MainJobs, AreCoalescedUntilOneStartsOrIsRefused) {
  host::Session session;
  PostOnce once;
  int runs = 0;
  const Job count = [&] { ++runs; };

  host::MakeFail(host::Fault::kJob);
  EXPECT_FALSE(once.Post(count));
  EXPECT_FALSE(once.IsPending());

  EXPECT_TRUE(once.Post([&] { once.Post(count); }));
  EXPECT_TRUE(once.Post(count));
  host::RunUntilIdle();
  EXPECT_EQ(runs, 1);
  EXPECT_FALSE(once.IsPending());
}

TEST(MainJobs, ReportAnExceptionInsteadOfPassingItToTheHost) {
  host::Session session;
  EXPECT_TRUE(PostMainThreadJob([] { throw std::runtime_error("disk full"); }));
  host::RunUntilIdle();
  ASSERT_EQ(host::ConsoleLines().size(), 1u);
  EXPECT_EQ(host::ConsoleLines()[0].text, "[Projector] job failed: disk full");
}

}  // namespace
}  // namespace kavel

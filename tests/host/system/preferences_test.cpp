/*
 * Checks how plugin data and the host's own settings get from one Session to the next through a
 * preferences file. A session loads the file when it starts and saves when it ends, so the tests
 * open sessions one after another on the same path. Faults and damaged files then show what
 * remains when saving or loading fails.
 */
#include "host/system/preferences.h"

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "host/system/console.h"
#include "host/system/faults.h"
#include "host/system/system.h"
#include "tests/support/scratch_folder.h"

namespace host {
namespace {

constexpr std::int32_t kId = 1000123;

BaseContainer Settings(const char* text) {
  BaseContainer data;
  data.SetData(1, 0.1);
  data.SetData(2, text);
  return data;
}

// The session ends with the function, and that is what writes the file.
void KeepInNewSession(const Filename& file, const char* text) {
  Session session({.preferences = file});
  SetWorldPluginData(kId, Settings(text));
}

TEST(Preferences, TheHostsOwnStartAtEightLightsAndAreSavedToo) {
  const kavel::ScratchFolder folder;
  const Filename file = folder.Path() / "preferences";
  {
    Session session({.preferences = file});
    GetWorldContainerInstance()->SetData(WORLD_VIEW_LIGHTS, 32);
  }
  Session session({.preferences = file});
  EXPECT_EQ(GetWorldContainerInstance()->GetInt32(WORLD_VIEW_LIGHTS), 32);
  // Never set in the first session, so it still has its starting value after the reload.
  EXPECT_EQ(GetWorldContainerInstance()->GetInt32(WORLD_VIEW_SHADOW_LIGHTS), 8);
}

TEST(Preferences, SurviveARestart) {
  const kavel::ScratchFolder folder;
  const Filename file = folder.Path() / "preferences";
  {
    Session session({.preferences = file});
    EXPECT_EQ(GetWorldPluginData(kId), nullptr);
    EXPECT_TRUE(SetWorldPluginData(kId, Settings("°")));
    BaseContainer* live = GetWorldPluginData(kId);
    EXPECT_TRUE(SetWorldPluginData(kId, Settings("°")));
    // No set call follows, so the session must save the live container and not a copy taken at the
    // last set.
    live->SetData(3, true);  // the pointer stays valid after the second set
  }
  Session session({.preferences = file});
  BaseContainer expected = Settings("°");
  expected.SetData(3, true);
  ASSERT_NE(GetWorldPluginData(kId), nullptr);
  EXPECT_EQ(*GetWorldPluginData(kId), expected);
}

TEST(Preferences, AreSavedWholeOrNotAtAll) {
  const kavel::ScratchFolder folder;
  const Filename file = folder.Path() / "preferences";
  KeepInNewSession(file, "first");
  {
    Session session({.preferences = file});
    SetWorldPluginData(kId, Settings("second"));
    // Set before End because End does the writing. Calling End by hand also leaves the session
    // object in scope while the console is read.
    MakeFail(Fault::kFileWrite);
    session.End();
    ASSERT_EQ(ConsoleLines().size(), 1u);
    EXPECT_EQ(ConsoleLines()[0].text,
              "The preferences of this run are lost: " + file.string() + " cannot be written.");
  }
  Session session({.preferences = file});
  // The failed write has left the earlier file as it was.
  EXPECT_EQ(*GetWorldPluginData(kId), Settings("first"));
}

TEST(Preferences, ADamagedFileIsIgnoredAndKept) {
  const kavel::ScratchFolder folder;
  const Filename file = folder.Path() / "preferences";
  KeepInNewSession(file, "text");
  const std::string whole = kavel::ReadWholeFile(file);
  // One file is cut short by three bytes, the other was never in the format. Both count as
  // damaged.
  for (const std::string& damaged : {whole.substr(0, whole.size() - 3), std::string("not mine")}) {
    folder.Write("preferences", damaged);
    Session session({.preferences = file});
    EXPECT_EQ(GetWorldPluginData(kId), nullptr);
    EXPECT_EQ(ConsoleLines().size(), 1u);
    session.End();
    // The contents move to a file of their own, so saving at the end of this session cannot
    // destroy them.
    EXPECT_EQ(kavel::ReadWholeFile(folder.Path() / "preferences.damaged"), damaged);
  }
}

TEST(Preferences, TheHostMayRefuseToKeepThem) {
  Session session;
  // The fault is tied to this id. A refused set must leave no entry behind.
  MakeFail(Fault::kWorldData, kId);
  EXPECT_FALSE(SetWorldPluginData(kId, Settings("text")));
  EXPECT_EQ(GetWorldPluginData(kId), nullptr);
}

}  // namespace
}  // namespace host

/*
 * Links a small module to a session and checks which of its functions the host calls, with which
 * messages and in what order. The three functions append to one global string, so a whole run can
 * be compared as a line of text. Further tests refuse the start at each possible stage, drive the
 * module's entry point without a session, and load libraries that are not modules.
 */
#include "host/plugins/module.h"

#include <gtest/gtest.h>

#include "engine/base/build_folders.h"
#include "host/driver/session.h"
#include "host/loop/events.h"
#include "host/plugins/description.h"
#include "host/plugins/registration.h"
#include "host/scene/document.h"
#include "host/system/live.h"
#include "host/system/system.h"
#include "tests/support/scratch_folder.h"

namespace host {
namespace {

constexpr std::int32_t kLamp = 1000123;

// The host's calls to the module, in order.
std::string calls;
// What the module answers to its start; a test sets it to false to refuse.
bool starts = true;

// Registers its class before it answers, so a refused start leaves a class behind that the host
// has to remove.
bool Start() {
  calls += "start ";
  RegisterObjectPlugin(
      {.id = kLamp, .name = "Lamp", .allocate = [] { return std::make_unique<ObjectData>(); }});
  return starts;
}
void End() {
  calls += "end ";
}
bool Answer(std::int32_t id, void* data) {
  calls += std::to_string(id) + " ";
  if (id == kMessageInitSystem) return GeResource::Init();
  // The same message may come without data, as one test sends it, so the pointer is checked before
  // the arguments are read.
  if (id == kMessageCommandLine && data != nullptr) {
    const auto* line = static_cast<const CommandLine*>(data);
    for (int i = 0; i < line->argc; ++i) calls += std::string(line->argv[i]) + " ";
  }
  // Host services are still available during the end-of-activity message.
  if (id == kMessageEndActivity) calls += MainQueueTakesJobs() ? "open " : "closed ";
  // Of the messages without a branch of their own that returns, 7 alone counts as answered.
  return id == 7;
}
constexpr ModuleFunctions kModule = {Start, End, Answer};

class ModuleTest : public testing::Test {
 protected:
  ModuleTest() {
    // Both variables are global and would otherwise carry over from one test to the next.
    calls.clear();
    starts = true;
    std::filesystem::create_directory(folder_.Path() / "res");
  }
  kavel::ScratchFolder folder_;
};

TEST_F(ModuleTest, GetsItsMessagesInOrderAndLeavesNothing) {
  Session session({.arguments = {"host", "-plan"}});
  EXPECT_EQ(session.LinkModule(kModule, folder_.Path()), "");
  EXPECT_EQ(GeGetPluginPath(), folder_.Path());
  session.SendCommandLine();
  session.SendAllStarted();
  EXPECT_FALSE(session.SendMessage(kMessageCommandLine, nullptr));
  EXPECT_TRUE(session.SendMessage(7));

  // A document with an object of the module's class and a waiting job are left for End to clear
  // away; its result lists what remains alive and must be empty.
  BaseDocument* document = InsertDocument(BaseDocument::Alloc());
  document->InsertObject(BaseObject::Alloc(kLamp));
  PostMainJob([] { calls += "late "; });
  EXPECT_FALSE(LiveObjects().empty());
  EXPECT_EQ(session.End(), (std::map<std::string, int>{}));
  // In order: the first message, the start, the command line with its two arguments, all started,
  // the command line without data, 7, the end of activity and the end. The word "late" is missing
  // because the posted job is dropped.
  EXPECT_EQ(calls, "1 start 1002 host -plan 450000215 1002 7 1001 open end ");
  EXPECT_TRUE(GeGetPluginPath().empty());
  EXPECT_EQ(BaseObject::Alloc(kLamp), nullptr);
}

TEST_F(ModuleTest, DoesNotRunWhenHostResourcesOrModuleRefuse) {
  {
    Session session({.api_version = kOldestApiVersion - 1});
    EXPECT_EQ(session.LinkModule(kModule, folder_.Path()),
              "The module needs a newer version of the application.");
    EXPECT_FALSE(session.SendMessage(7));
  }
  // The version is checked before the module is called at all.
  EXPECT_EQ(calls, "");

  std::filesystem::remove(folder_.Path() / "res");
  {
    Session session;
    EXPECT_TRUE(session.LinkModule(kModule, folder_.Path())
                    .starts_with("The module's resources are missing"));
  }
  // The first message failed, so the start was skipped, but the end is called all the same.
  EXPECT_EQ(calls, "1 end ");

  calls.clear();
  std::filesystem::create_directory(folder_.Path() / "res");
  starts = false;
  Session session;
  EXPECT_EQ(session.LinkModule(kModule, folder_.Path()), "The module refused to start.");
  EXPECT_EQ(calls, "1 start end ");
  EXPECT_EQ(BaseObject::Alloc(kLamp), nullptr);
}

TEST_F(ModuleTest, EntryPointHandlesEveryAction) {
  ModuleEntry entry(kModule);
  // The entry point reports a host that is too old by -3 and a message or an action that nobody
  // handles by -1.
  SetApiVersion(kOldestApiVersion - 1);
  EXPECT_EQ(entry.Dispatch(kActionInitSystem, nullptr, nullptr), -3);
  SetApiVersion(kOldestApiVersion);
  EXPECT_EQ(entry.Dispatch(kActionInitSystem, nullptr, nullptr), 1);
  SetApiVersion(kOldestApiVersion - 1);  // checked only on the first start
  EXPECT_EQ(entry.Dispatch(kActionInitSystem, nullptr, nullptr), 1);
  SetApiVersion(kOldestApiVersion);
  EXPECT_EQ(entry.Dispatch(kActionQuery, nullptr, nullptr), 5);
  EXPECT_EQ(entry.Dispatch(5, nullptr, nullptr), -1);
  // The number of the message travels as the pointer's own value; nothing is read through it.
  EXPECT_EQ(entry.Dispatch(kActionMessage, reinterpret_cast<void*>(7), nullptr), 1);
  EXPECT_EQ(entry.Dispatch(kActionMessage, reinterpret_cast<void*>(8), nullptr), -1);
  // Two starts were accepted, so this end is only counted, and the module's End waits for the
  // second one.
  EXPECT_EQ(entry.Dispatch(kActionEnd, nullptr, nullptr), 1);
  EXPECT_EQ(calls, "7 8 ");
  EXPECT_EQ(entry.Dispatch(kActionEnd, nullptr, nullptr), 1);  // matches the first start
  EXPECT_EQ(calls, "7 8 end ");
}

TEST_F(ModuleTest, ReportsWhyALibraryIsNotAModule) {
  Session session;
  const Filename here = std::filesystem::current_path();
  const Filename text = folder_.Write("text.so", "text");
  // The system's loader looks for a name without a slash in its library folders, not here. From
  // inside the folder, the bare name must still reach the file and give the same message as the
  // full path.
  std::filesystem::current_path(folder_.Path());
  for (const Filename& name : {text, text.filename()}) {
    EXPECT_EQ(session.LoadModule(name), "The module cannot be loaded: file too short.");
  }
  // The current folder belongs to the whole process, and the scratch folder should not stay in
  // use.
  std::filesystem::current_path(here);
  // A real library that loads but lacks the entry function, so the failure comes one step later
  // than for the text file.
  EXPECT_EQ(session.LoadModule(kavel::BuildFolder() / "libkavelhost.so"),
            "The library is not a module: it has no function c4d_main.");
  EXPECT_TRUE(GeGetPluginPath().empty());
}

}  // namespace
}  // namespace host

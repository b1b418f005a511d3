/*
 * Runs the module in three ways: through functions linked into this test, as the shared library,
 * and inside the host program as a child process. Within this process a host::Session plays the
 * application: linking or loading gives an empty string or the reason for a failure, and End gives
 * a map that is empty when nothing is left over. The registrations are also run one at a time, to
 * tie each id to its class. The child processes are judged by their exit status and by what they
 * print.
 */
#include "host/plugins/module.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>
#include <filesystem>
#include <sstream>

#include "engine/base/build_folders.h"
#include "engine/catalogue/database_service.h"
#include "host/driver/session.h"
#include "host/plugins/commands.h"
#include "host/plugins/description.h"
#include "host/plugins/registry.h"
#include "host/plugins/tools.h"
#include "host/system/console.h"
#include "host/system/variables.h"
#include "module/registrations.h"
#include "plugin/base/part_objects.h"
#include "plugin/base/root_path.h"
#include "plugin/base/threads.h"
#include "plugin/shaders/shaders.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

// The same entry points that the application would call, linked into the test, so these tests need
// no shared library.
constexpr host::ModuleFunctions kModule = {PluginStart, PluginEnd, PluginMessage};
const std::filesystem::path kFolder = BuildFolder() / "plugins/kavel";

TEST(Module, StartsHandlesMessagesAndEnds) {
  host::Session session;
  ASSERT_EQ(session.LinkModule(kModule, kFolder), "");
  EXPECT_EQ(host::ConsoleLines()[0].text, "Plugin path: " + kFolder.string());
  EXPECT_EQ(GetPluginRootPath(), kFolder);
  EXPECT_NE(DatabaseService::Instance().Database(), nullptr);
  EXPECT_EQ(DatabaseService::Instance().DatabasePath(),
            kFolder / "modules/common_dreul/data/db/projectors.db.enc");

  EXPECT_TRUE(session.SendMessage(0));
  // An id that the module does not handle has to be reported as such, not swallowed.
  for (const std::int32_t id : {1000, 1002, 1003, 450000215}) EXPECT_FALSE(session.SendMessage(id));

  bool stopped = false;
  // The thread runs until it is asked to stop. It writes to a local variable without a lock, so
  // reading that after End is sound only because End waits for the thread.
  EXPECT_TRUE(StartModuleThread([&stopped](std::stop_token stop) {
    while (!stop.stop_requested()) std::this_thread::yield();
    stopped = true;
  }));
  EXPECT_EQ(session.End(), (std::map<std::string, int>{}));
  EXPECT_TRUE(stopped);
}

TEST(Module, BringsReadableDescriptions) {
  host::Session session;
  ASSERT_EQ(session.LinkModule(kModule, kFolder), "");
  // The warnings are checked first, since a description that cannot be read would show there
  // before the lookups below fail.
  for (const host::ConsoleLine& line : host::ConsoleLines())
    EXPECT_FALSE(line.warning) << line.text;
  host::Description frame;
  ASSERT_TRUE(frame.LoadDescription("frame"));
  EXPECT_EQ(frame.GetParameter(FRAME_BAR.id)->GetString(host::DESC_NAME), "Bar Thickness");
  host::Description lens;
  ASSERT_TRUE(lens.LoadDescription("lens_generator"));
  EXPECT_EQ(lens.GetParameter(LENS_TYPE.id)->GetContainer(host::DESC_CYCLE).Size(), 3u);
}

TEST(Module, GivesItsShadersIcons) {
  host::Session session;
  ASSERT_EQ(session.LinkModule(kModule, kFolder), "");
  EXPECT_NE(host::FindIcon(kTestPatternShader), nullptr);
  EXPECT_NE(host::FindIcon(kProjectorTextureShader), nullptr);
}

TEST(Module, DoesNotStartWithoutItsResources) {
  host::Session session;
  // This folder exists but holds no resources, and the start has to fail with a message that says
  // so.
  EXPECT_TRUE(session.LinkModule(kModule, BuildFolder() / "tests")
                  .starts_with("The module's resources are missing"));
}

// The registrations below capture nothing, so what they record has to live outside the test.
std::string registered;

TEST(Registrations, StopAtTheFirstThatFails) {
  const Registration registrations[] = {
      [] { return registered += "a", true; },
      [] { return registered += "b", false; },
      [] { return registered += "c", true; },
  };
  EXPECT_FALSE(RegisterAll(registrations));
  // The failing step has run, but the one after it has not.
  EXPECT_EQ(registered, "ab");
  // A list whose steps all succeed gives true, here the first step alone.
  EXPECT_TRUE(RegisterAll(std::span(registrations).first(1)));
}

// Name, flags and description of the class with the id, of whatever kind; empty if there is none.
std::string DescribeClass(std::int32_t id) {
  using enum host::NodeKind;
  // The flags are written in hexadecimal, as in the table below. Commands and tools have no
  // description, so their lines end with a bar.
  const auto line = [](const host::String& name, std::int32_t flags, const host::String& resource) {
    std::ostringstream text;
    text << name.Utf8() << '|' << std::hex << flags << '|' << resource.Utf8();
    return text.str();
  };
  // The kinds are tried in this order, then commands, then tools, and the first match is
  // described.
  for (const host::NodeKind kind : {kObject, kShader, kVideoPost, kSceneHook, kPreferencesPage}) {
    if (const host::NodeClass* node = host::FindNodeClass(kind, id)) {
      return line(node->name, node->info, node->description);
    }
  }
  if (const host::Command* command = host::FindCommand(id)) {
    return line(command->name, command->flags, {});
  }
  if (const host::Tool* tool = host::FindTool(id)) return line(tool->name, tool->flags, {});
  return {};
}

// Saved documents, layouts and shortcuts hold these ids, so they are spelled out here.
bool RegisterOneByOne() {
  // The order is that of the registrations: row i belongs to step i + 1, because the first step
  // registers no class of its own. A new registration needs its row at the same place.
  const std::pair<std::int32_t, const char*> classes[] = {
      {1067157, "Custom Projector|8004|projector"},
      {1070099, "Kavel Engine|0|projectorprefs"},
      {1069639, "Projector Interaction|0|"},
      {1069640, "Lux Meter|0|"},
      {1067570, "OpenBox|20000004|oopenbox"},
      {1068748, "Lens Generator|20000004|lens_generator"},
      {1067521, "Frame|20000004|frame"},
      {1069767, "Sonde|20000004|osonde"},
      {1070176, "Projector Builder|4|oprojectorbuilder"},
      {1068745, "Projector Catalog|0|"},
      {1069548, "Projector Search|0|"},
      {1069365, "Force Database Update|0|"},
      {1069549, "Projector Configuration|20000000|"},
      {1069758, "Test Pattern|0|Xtestpattern"},
      {1069828, "Projector DB Texture|0|Xprojectortexture"},
      {1069770, "Luma Map|0|vplumamap"},
      {1070098, "Set Up Viewport And Render|0|"},
      {1069967, "Projector Manager|0|"},
      {1070268, "Installation Report|0|"}};
  const std::span<const Registration> steps = Registrations();
  // 19 rows make 20 steps. The first one runs inside this condition, and a false result makes the
  // link fail, which the test reports.
  if (steps.size() != 1 + std::size(classes) || !steps.front()()) return false;  // the gadgets
  for (std::size_t i = 0; i < std::size(classes); ++i) {
    // Each class is looked up right after its own step, so a registration in the wrong place is
    // noticed even if all ids exist in the end.
    EXPECT_TRUE(steps[i + 1]());
    EXPECT_EQ(DescribeClass(classes[i].first), classes[i].second);
  }
  return true;
}

TEST(Registrations, GiveEveryClassItsIdInOrder) {
  host::Session session;
  // RegisterOneByOne takes the place of PluginStart, so that it runs at the moment when the module
  // may register.
  EXPECT_EQ(session.LinkModule({RegisterOneByOne, PluginEnd, PluginMessage}, kFolder), "");
}

// Loads and unloads the real library repeatedly, as the application does; nothing may leak.
TEST(ModuleLibrary, LoadsAndUnloads) {
  // The second round starts from a library that has been unloaded, so nothing of the first may
  // remain. The variable must follow the command line in both rounds: false with another argument,
  // true with its own name.
  for (const bool beta : {false, true}) {
    host::Session session({.arguments = {"host", beta ? "-g_kavel_beta_database" : "-other"}});
    ASSERT_EQ(session.LoadModule(kFolder / "kavel.so"), "");
    EXPECT_EQ(host::ConfigurationVariables().back().name, "g_kavel_beta_database");
    EXPECT_EQ(host::ConfigurationVariables().back().value, beta);
    EXPECT_EQ(host::LoadedIdentity()->Id(), "net.kavel.engine");
    EXPECT_EQ(host::LoadedIdentity()->Frameworks().size(), 10u);
    session.SendCommandLine();
    session.SendAllStarted();
    host::RunUntilIdle();
    EXPECT_EQ(session.End(), (std::map<std::string, int>{}));
    // RTLD_NOLOAD loads nothing and gives a handle only if the library is still in memory, so a
    // null pointer shows that it is gone.
    EXPECT_EQ(dlopen((kFolder / "kavel.so").c_str(), RTLD_NOW | RTLD_NOLOAD), nullptr);
  }
}

struct Output {
  std::string text;
  // Stays -1 if the program did not exit by itself, for example when a signal ended it.
  int status = -1;
};

Output RunProgram(const std::string& program, const std::string& argument = "") {
  Output output;
  // The program's path is quoted against spaces. The argument is not, so the shell splits it and
  // one string can carry several arguments. Errors go into the same text as the normal output.
  FILE* pipe = popen(("'" + program + "' " + argument + " 2>&1").c_str(), "r");
  char buffer[4096];
  // Everything is read before pclose, since a program that fills the pipe would otherwise wait for
  // a reader.
  while (const std::size_t size = std::fread(buffer, 1, sizeof buffer, pipe)) {
    output.text.append(buffer, size);
  }
  const int status = pclose(pipe);
  if (WIFEXITED(status)) output.status = WEXITSTATUS(status);
  return output;
}

TEST(HostProgram, RunsTheModuleBesideIt) {
  const Output output = RunProgram(BuildFolder() / "kavel-host", "-anything");
  EXPECT_EQ(output.status, 0) << output.text;
  // The whole output is compared, so any further line, such as a warning, fails the test. An
  // argument that names no task adds nothing.
  EXPECT_EQ(output.text,
            "Plugin path: " + kFolder.string() +
                "\n"
                "KavelEngine: Test Pattern shader build 2026-09-17 (issue #68 numbered card)\n"
                "[Projector] update check skipped: no update server is configured\n");
}

TEST(HostProgram, FailsWithATaskOfItsCommandLine) {
  const std::string no_folder = "The report's self-test needs a folder: -bc_report_test FOLDER.\n";
  // An option that follows another is not taken for its folder, so the second case gives the same
  // message as the first.
  const std::pair<const char*, std::string> cases[] = {
      {"-bc_report_test", no_folder},
      {"-bc_report_test -bc_report_window", no_folder},
      {"-bc_report_window", no_folder},
      {"-bc_calc_parity L1 missing /dev/null/result", "The replay of missing failed.\n"},
  };
  for (const auto& [arguments, message] : cases) {
    const Output output = RunProgram(BuildFolder() / "kavel-host", arguments);
    EXPECT_EQ(output.status, 1) << arguments;
    // Only the end is compared, because the module prints its starting lines first.
    EXPECT_TRUE(output.text.ends_with(message)) << output.text;
  }
}

TEST(HostProgram, SaysWhyNoModuleRuns) {
  const ScratchFolder folder;
  const std::filesystem::path program = folder.Path() / "host";
  // The program looks for modules beside itself, so a copy in an empty folder finds none.
  std::filesystem::copy_file(BuildFolder() / "kavel-host", program);
  const std::string plugins = (folder.Path() / "plugins").string();
  Output output = RunProgram(program);
  EXPECT_EQ(output.status, 1);
  EXPECT_EQ(output.text,
            "There is no module in " + plugins + ". Put one there, in a folder of its own.\n");

  std::filesystem::create_directories(folder.Path() / "plugins/kavel");
  // Now there is a library but no "res" beside it, so the search succeeds and the start fails.
  std::filesystem::copy_file(kFolder / "kavel.so", plugins + "/kavel/kavel.so");
  output = RunProgram(program);
  EXPECT_EQ(output.status, 1);
  EXPECT_EQ(output.text, plugins +
                             "/kavel/kavel.so: The module's resources are missing: the folder "
                             "\"res\" must be beside it.\n");
}

}  // namespace
}  // namespace kavel

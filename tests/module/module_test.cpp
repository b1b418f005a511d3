#include "host/plugins/module.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>
#include <filesystem>

#include "engine/base/build_folders.h"
#include "engine/catalogue/database_service.h"
#include "host/driver/session.h"
#include "host/plugins/description.h"
#include "host/system/console.h"
#include "host/system/variables.h"
#include "module/registrations.h"
#include "plugin/base/root_path.h"
#include "plugin/base/threads.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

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
  for (const std::int32_t id : {1000, 1002, 1003, 450000215}) EXPECT_FALSE(session.SendMessage(id));

  bool stopped = false;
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
  for (const host::ConsoleLine& line : host::ConsoleLines())
    EXPECT_FALSE(line.warning) << line.text;
  host::Description frame;
  ASSERT_TRUE(frame.LoadDescription("frame"));
  EXPECT_EQ(frame.GetParameter(2003)->GetString(host::DESC_NAME), "Bar Thickness");
  host::Description lens;
  ASSERT_TRUE(lens.LoadDescription("lens_generator"));
  EXPECT_EQ(lens.GetParameter(1000)->GetContainer(host::DESC_CYCLE).Size(), 3u);
}

TEST(Module, DoesNotStartWithoutItsResources) {
  host::Session session;
  EXPECT_TRUE(session.LinkModule(kModule, BuildFolder() / "tests")
                  .starts_with("The module's resources are missing"));
}

std::string registered;

TEST(Registrations, StopAtTheFirstThatFails) {
  const Registration registrations[] = {
      [] { return registered += "a", true; },
      [] { return registered += "b", false; },
      [] { return registered += "c", true; },
  };
  EXPECT_FALSE(RegisterAll(registrations));
  EXPECT_EQ(registered, "ab");
  EXPECT_TRUE(RegisterAll(std::span(registrations).first(1)));
}

// Loads and unloads the real library repeatedly, as the application does; nothing may leak.
TEST(ModuleLibrary, LoadsAndUnloads) {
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
    EXPECT_EQ(dlopen((kFolder / "kavel.so").c_str(), RTLD_NOW | RTLD_NOLOAD), nullptr);
  }
}

struct Output {
  std::string text;
  int status = -1;
};

Output RunProgram(const std::string& program, const std::string& argument = "") {
  Output output;
  FILE* pipe = popen(("'" + program + "' " + argument + " 2>&1").c_str(), "r");
  char buffer[4096];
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
  EXPECT_EQ(output.text,
            "Plugin path: " + kFolder.string() +
                "\n"
                "KavelEngine: Test Pattern shader build 2026-09-17 (issue #68 numbered card)\n"
                "[Projector] update check skipped: no update server is configured\n");
}

TEST(HostProgram, SaysWhyNoModuleRuns) {
  const ScratchFolder folder;
  const std::filesystem::path program = folder.Path() / "host";
  std::filesystem::copy_file(BuildFolder() / "kavel-host", program);
  const std::string plugins = (folder.Path() / "plugins").string();
  Output output = RunProgram(program);
  EXPECT_EQ(output.status, 1);
  EXPECT_EQ(output.text,
            "There is no module in " + plugins + ". Put one there, in a folder of its own.\n");

  std::filesystem::create_directories(folder.Path() / "plugins/kavel");
  std::filesystem::copy_file(kFolder / "kavel.so", plugins + "/kavel/kavel.so");
  output = RunProgram(program);
  EXPECT_EQ(output.status, 1);
  EXPECT_EQ(output.text, plugins +
                             "/kavel/kavel.so: The module's resources are missing: the folder "
                             "\"res\" must lie beside it.\n");
}

}  // namespace
}  // namespace kavel

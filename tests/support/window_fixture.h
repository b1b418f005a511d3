// A session with the host's font and no module classes, and a dialog that is made of lambdas.
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <vector>

#include "engine/base/build_folders.h"
#include "host/driver/session.h"
#include "host/driver/window_driver.h"

namespace host {

class ScriptedDialog : public GeDialog {
 public:
  // The lambda is kept and runs only when CreateLayout is called, so anything it captures by
  // reference must still be alive then.
  explicit ScriptedDialog(std::function<void(GeDialog&)> layout) : layout_(std::move(layout)) {}

  WindowDriver Show(Size size = {}) {
    // A failed Open marks the test as failed but does not stop it, so a driver is returned either
    // way.
    EXPECT_TRUE(Open({.size = size}));
    return WindowDriver(*this);
  }

  bool CreateLayout() override {
    layout_(*this);
    return true;
  }
  bool Command(std::int32_t id, const BaseContainer& message) override {
    // The id and message are recorded first, so on_command already sees this command in them; an
    // empty on_command is skipped.
    commands.push_back(id);
    last_message = message;
    if (on_command) on_command(id);
    return true;
  }

  std::vector<std::int32_t> commands;
  BaseContainer last_message;
  std::function<void(std::int32_t)> on_command;

 private:
  std::function<void(GeDialog&)> layout_;
};

inline constexpr std::int32_t kScaleBoth = BFH_SCALEFIT | BFV_SCALEFIT;

class WindowTest : public testing::Test {
 protected:
  WindowTest() {
    const ModuleFunctions empty = {[] { return true; }, [] {},
                                   [](std::int32_t, void*) { return true; }};
    EXPECT_EQ(session_.LinkModule(empty, kavel::BuildFolder() / "plugins" / "kavel"), "");
  }
  // Runs after the test body's locals and a derived fixture's members are destroyed, and fails the
  // test if End returns a non-empty map.
  ~WindowTest() override { EXPECT_EQ(session_.End(), (std::map<std::string, int>{})); }

  Session session_;
};

}  // namespace host

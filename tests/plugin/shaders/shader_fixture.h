// A running module for tests of its shaders. Fails the test if a host object leaks.
#pragma once

#include <gtest/gtest.h>

#include "engine/base/build_folders.h"
#include "host/driver/session.h"
#include "host/plugins/shader_data.h"
#include "plugin/shaders/shaders.h"

namespace kavel {

class ShaderTest : public ::testing::Test {
 protected:
  // LinkModule returns an error text, empty on success. It must run before Alloc, because the
  // module brings the shader type with it.
  explicit ShaderTest(std::int32_t type) {
    EXPECT_EQ(session_.LinkModule({PluginStart, PluginEnd, PluginMessage},
                                  BuildFolder() / "plugins/kavel"),
              "");
    shader_ = host::BaseShader::Alloc(type);
  }
  ~ShaderTest() override {
    // The test's own shader has to go first, or End would count it as a leak. It is already null
    // if a test has moved it into a material.
    shader_.reset();
    EXPECT_EQ(session_.End(), (std::map<std::string, int>{}));
  }

  host::BaseContainer& Data() { return *shader_->GetDataInstance(); }
  host::ShaderData& Instance() { return *host::ShaderDataOf(*shader_); }

  void InitRender() { EXPECT_EQ(Instance().InitRender(*shader_, {}), host::InitRenderResult::kOk); }
  host::Vector Output(const host::ChannelData& sample) {
    return Instance().Output(*shader_, sample);
  }

  // Declared before the shader, so that it is destroyed after it.
  host::Session session_;
  host::Owned<host::BaseShader> shader_;
};

}  // namespace kavel

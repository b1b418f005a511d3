/*
 * Registers object and shader classes and checks which registrations the host refuses, what it
 * reports about them on the console, and that a class keeps its own icon.
 */
#include "host/plugins/registration.h"

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "host/plugins/registry.h"
#include "host/scene/object.h"
#include "host/system/console.h"
#include "host/system/faults.h"

namespace host {
namespace {

constexpr std::int32_t kLamp = 1000123;

std::unique_ptr<ObjectData> MakeLamp() {
  return std::make_unique<ObjectData>();
}

TEST(Registration, RefusesMissingAllocatorsAndDuplicateIds) {
  Session session;
  // Fails the first registration alone; the valid one further down has the same id and succeeds.
  MakeFail(Fault::kRegistration, kLamp);
  EXPECT_FALSE(RegisterObjectPlugin({.id = kLamp, .name = "Lamp", .allocate = MakeLamp}));
  EXPECT_FALSE(RegisterObjectPlugin({.id = kLamp, .name = "Lamp"}));
  // The host's own cube already has this id.
  EXPECT_FALSE(RegisterObjectPlugin({.id = Ocube, .name = "Lamp", .allocate = MakeLamp}));
  EXPECT_EQ(BaseObject::Alloc(kLamp), nullptr);
  EXPECT_TRUE(RegisterObjectPlugin({.id = kLamp, .name = "Lamp", .allocate = MakeLamp}));
  EXPECT_FALSE(RegisterObjectPlugin({.id = kLamp, .name = "Lantern", .allocate = MakeLamp}));
  EXPECT_EQ(BaseObject::Alloc(kLamp)->GetName(), "Lamp");
  // A shader may use the same id.
  EXPECT_TRUE(RegisterShaderPlugin(
      {.id = kLamp, .name = "Lamp", .allocate = [] { return std::make_unique<ShaderData>(); }}));

  // One line for each refusal: the fault, the missing allocator, the cube's id and the second use
  // of 1000123. The shader adds none, because ids are kept apart by kind of node.
  ASSERT_EQ(ConsoleLines().size(), 4u);
  EXPECT_EQ(ConsoleLines()[3].text,
            "The class \"Lantern\" cannot be registered with the id 1000123.");
}

TEST(Registration, KeepsItsOwnCopyOfTheIcon) {
  Session session;
  {
    // The bitmap is destroyed at the end of this block, so a class that kept just the pointer
    // would be read after its icon is gone.
    const auto icon = BaseBitmap::Alloc(2, 2);
    icon->SetPixel(1, 1, {10, 20, 30});
    RegisterObjectPlugin({.id = kLamp, .allocate = MakeLamp, .icon = icon.get()});
  }
  EXPECT_EQ(FindNodeClass(NodeKind::kObject, kLamp)->icon->GetPixel(1, 1), (Rgb8{10, 20, 30}));
}

}  // namespace
}  // namespace host

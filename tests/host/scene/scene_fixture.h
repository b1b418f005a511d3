// A small module for scene tests: a shelf generator that builds one board per level and,
// optionally, a smaller shelf inside. The fixture checks every test for leaked host objects.
#pragma once

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "host/plugins/registration.h"
#include "host/scene/document.h"
#include "host/system/faults.h"
#include "tests/support/scratch_folder.h"

namespace host {

inline constexpr std::int32_t kShelf = 1900001;
inline constexpr std::int32_t kPaint = 1900002;  // a shader

enum ShelfParameters : std::int32_t { SHELF_LEVELS = 1000, SHELF_HAS_INNER = 1001 };

class Shelf : public ObjectData {
 public:
  bool Init(BaseList2D& node) override;
  bool Read(BaseList2D& node, HyperFile& file, std::int32_t level) override;
  bool Write(const BaseList2D& node, HyperFile& file) const override;
  bool CopyTo(NodeData& destination, const BaseList2D& source,
              BaseList2D& destination_node) const override;
  bool Message(BaseList2D& node, std::int32_t type, void* data) override;
  VirtualObjects GetVirtualObjects(BaseObject& object, const HierarchyHelp* help) override;

  Vector anchor;  // kept outside the container
  std::int32_t read_level = -1;
  std::vector<std::int32_t> messages;
};

inline Shelf& ShelfOf(const BaseObject* object) {
  return static_cast<Shelf&>(*object->GetNodeData());
}

class SceneTest : public ::testing::Test {
 protected:
  SceneTest();
  ~SceneTest() override;

  // Appends to `parent`, or to the document.
  BaseObject* Add(std::int32_t type, const char* name, BaseObject* parent = nullptr);
  // The document's serialised bytes, which are equal for equal scenes.
  std::string Saved(BaseDocument& document);

  kavel::ScratchFolder folder_;
  Session session_;
  Owned<BaseDocument> document_ = BaseDocument::Alloc();
};

}  // namespace host

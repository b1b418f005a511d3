/*
 * Implements the shelf generator and the setup and teardown that scene tests share. The
 * constructor registers the shelf and paint plugins, which has to happen before a test allocates
 * either type. Tests then fill the document through Add, and the destructor turns whatever the
 * session still counts into a test failure.
 */
#include "tests/host/scene/scene_fixture.h"

namespace host {

bool Shelf::Init(BaseList2D& node) {
  node.GetDataInstance()->SetData(SHELF_LEVELS, 2);
  node.GetDataInstance()->SetData(SHELF_HAS_INNER, false);
  return true;
}

bool Shelf::Read(BaseList2D&, HyperFile& file, std::int32_t level) {
  // Stays at -1 until a file is read, so a test can tell whether Read ran and with which level.
  read_level = level;
  return file.ReadVector(anchor);
}

bool Shelf::Write(const BaseList2D&, HyperFile& file) const {
  return file.WriteVector(anchor);
}

bool Shelf::CopyTo(NodeData& destination, const BaseList2D&, BaseList2D&) const {
  static_cast<Shelf&>(destination).anchor = anchor;
  return true;
}

bool Shelf::Message(BaseList2D&, std::int32_t type, void*) {
  messages.push_back(type);
  return true;
}

VirtualObjects Shelf::GetVirtualObjects(BaseObject& object, const HierarchyHelp*) {
  const std::int32_t levels = object.Data().GetInt32(SHELF_LEVELS);
  // Outside 1 to 100 the result is empty, which leaves the shelf without a cache.
  if (levels <= 0 || levels > 100) return {};
  Owned<BaseObject> root = BaseObject::Alloc(Onull);
  for (std::int32_t level = 0; level < levels; ++level) {
    BaseObject* board = root->InsertLast(BaseObject::Alloc(Ocube));
    board->SetRelPos({0, 30.0 * level, 0});
  }
  // The new shelf gets its values from Init, two levels and no inner shelf, so the recursion stops
  // after one step.
  if (object.Data().GetBool(SHELF_HAS_INNER)) root->InsertLast(BaseObject::Alloc(kShelf));
  return root;
}

SceneTest::SceneTest() {
  RegisterObjectPlugin({.id = kShelf,
                        .name = "Shelf",
                        .flags = OBJECT_GENERATOR | PLUGINFLAG_HIDE,
                        .allocate = [] { return std::make_unique<Shelf>(); },
                        .disk_level = 3});
  RegisterShaderPlugin({.id = kPaint,
                        .name = "Paint",
                        .allocate = [] { return std::make_unique<ShaderData>(); },
                        .disk_level = 2});
}

SceneTest::~SceneTest() {
  // The document has to go before End counts, or its own objects would be reported as leaks.
  document_.reset();
  EXPECT_EQ(session_.End(), (std::map<std::string, int>{}));
}

BaseObject* SceneTest::Add(std::int32_t type, const char* name, BaseObject* parent) {
  Owned<BaseObject> object = BaseObject::Alloc(type);
  object->SetName(name);
  if (parent != nullptr) return parent->InsertLast(std::move(object));
  BaseObject* last = document_->GetFirstObject();
  while (last != nullptr && last->GetNext() != nullptr) last = last->GetNext();
  return document_->InsertObject(std::move(object), nullptr, last);
}

std::string SceneTest::Saved(BaseDocument& document) {
  const Filename file = folder_.Path() / "saved";
  EXPECT_TRUE(SaveDocument(document, file));
  return kavel::ReadWholeFile(file);
}

}  // namespace host

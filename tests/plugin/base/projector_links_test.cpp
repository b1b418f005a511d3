#include "plugin/base/projector_links.h"

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "host/plugins/registration.h"
#include "host/scene/document.h"
#include "plugin/base/projector_link_hook.h"

namespace kavel {
namespace {

// Builds a camera two levels down, behind one whose name only starts the same.
class CameraBuilder final : public host::ObjectData {
  host::VirtualObjects GetVirtualObjects(host::BaseObject&, const host::HierarchyHelp*) override {
    host::Owned<host::BaseObject> root = host::BaseObject::Alloc(host::Onull);
    root->InsertLast(host::BaseObject::Alloc(host::Ocamera))->SetName("ProjectorCamera 2");
    host::BaseObject* unit = root->InsertLast(host::BaseObject::Alloc(host::Onull));
    unit->InsertLast(host::BaseObject::Alloc(host::Ocamera))->SetName("ProjectorCamera");
    return root;
  }
};

class ProjectorLinksTest : public ::testing::Test {
 protected:
  ProjectorLinksTest() {
    host::RegisterObjectPlugin({.id = kProjectorObject,
                                .flags = host::OBJECT_GENERATOR,
                                .allocate = [] { return std::make_unique<CameraBuilder>(); }});
  }

  host::BaseObject* Add(std::int32_t type) {
    return document_->InsertObject(host::BaseObject::Alloc(type));
  }

  host::Session session_;
  host::Owned<host::BaseDocument> document_ = host::BaseDocument::Alloc();
  ProjectorLinkTable table_;
};

TEST_F(ProjectorLinksTest, IdentitySurvivesCloningTheDocumentButNotTheObject) {
  const host::BaseObject* projector = Add(kProjectorObject);
  const std::uint64_t identity = HashObjectIdentity(projector);
  EXPECT_EQ(HashObjectIdentity(document_->GetClone()->GetFirstObject()), identity);
  EXPECT_NE(HashObjectIdentity(projector->GetClone().get()), identity);
  EXPECT_EQ(HashObjectIdentity(nullptr), 0u);
}

TEST_F(ProjectorLinksTest, KeepsOneEntryPerProjectorEvenAfterItIsDeleted) {
  host::BaseObject* kept = Add(kProjectorObject);
  host::BaseObject* deleted = Add(kProjectorObject);
  for (const host::BaseObject* projector : {kept, deleted, kept}) table_.Insert(projector);
  table_.Insert(nullptr);
  deleted->Remove();
  EXPECT_EQ(table_.Count(), 2u);
  EXPECT_EQ(table_.LiveProjectors(document_.get()), std::vector{kept});
}

TEST_F(ProjectorLinksTest, EachDocumentKeepsItsTableInItsHook) {
  RememberObjectLink(*Add(kProjectorObject));
  EXPECT_EQ(GetProjectorLinkTable(document_.get()), nullptr) << "made before the hook's class";
  EXPECT_EQ(GetProjectorLinkTable(nullptr), nullptr);

  ASSERT_TRUE(host::RegisterSceneHookPlugin(
      {.id = kInteractionHook, .allocate = [] { return std::make_unique<ProjectorLinkHook>(); }}));
  const auto other = host::BaseDocument::Alloc();
  document_ = host::BaseDocument::Alloc();
  RememberObjectLink(*Add(kProjectorObject));
  RememberObjectLink(*host::BaseObject::Alloc(kProjectorObject));
  EXPECT_EQ(GetProjectorLinkTable(document_.get())->Count(), 1u);
  EXPECT_EQ(GetProjectorLinkTable(other.get())->Count(), 0u);
}

TEST_F(ProjectorLinksTest, FindsTheRegisteredOwnerOfACamera) {
  host::BaseObject* first = Add(kProjectorObject);
  host::BaseObject* second = Add(kProjectorObject);
  document_->ExecutePasses();
  host::BaseObject* camera = second->GetCache()->GetDownLast()->GetDown();
  table_.Insert(first);
  EXPECT_EQ(table_.FindOwnerOfCamera(camera, document_.get()), nullptr);
  EXPECT_EQ(table_.FindOwnerOfCamera(second, document_.get()), second);
  table_.Insert(second);
  EXPECT_EQ(table_.FindOwnerOfCamera(camera, document_.get()), second);
  EXPECT_EQ(table_.FindOwnerOfCamera(Add(host::Ocamera), document_.get()), nullptr);
  EXPECT_EQ(table_.FindOwnerOfCamera(nullptr, document_.get()), nullptr);
}

}  // namespace
}  // namespace kavel

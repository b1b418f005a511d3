/*
 * Runs chains of user edits on a document and takes them back one undo step at a time. A test
 * plugin logs the messages it receives in one shared string, which the fixture hands out and
 * empties, and object trees are compared as short text. The fixture ends its session by expecting
 * that nothing was counted as a problem.
 */
#include "host/driver/edits.h"

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "host/plugins/registration.h"
#include "host/system/faults.h"

namespace host {
namespace {

constexpr std::int32_t kLamp = 1900020;

// A generator that keeps one camera for its lifetime and logs the messages that it receives.
class Lamp : public ObjectData {
 public:
  bool Message(BaseList2D& node, std::int32_t type, void* data) override {
    told += node.GetName().Utf8() + " " + std::to_string(type);
    // Only for these two types is data read as a DescId; the cast would be wrong for other
    // messages.
    if (type == MSG_EDITED || type == MSG_BUTTON) {
      told += " of " + std::to_string(static_cast<const DescId*>(data)->id);
    }
    if (type == MSG_DOCUMENT_INFO) {
      const auto& info = *static_cast<const DocumentInfo*>(data);
      EXPECT_EQ(info.type, DOCUMENT_INFO_ARRIVED);
      EXPECT_EQ(info.document, node.GetDocument());
      EXPECT_EQ(info.object, &node);
    }
    told += "; ";
    return true;
  }

  VirtualObjects GetVirtualObjects(BaseObject& object, const HierarchyHelp*) override {
    BaseObject* old = object.GetCache();
    Owned<BaseObject> root = BaseObject::Alloc(Onull);
    // The first build allocates a camera; later ones move it from the old cache root to the new
    // one. Links to the camera therefore survive a rebuild. Each root returned here has this
    // child, so GetDown on an old cache finds it.
    root->InsertLast(old == nullptr ? BaseObject::Alloc(Ocamera) : old->GetDown()->Remove());
    return root;
  }

  // Shared by all instances, because copies made by duplicating and pasting must log to the same
  // place.
  static inline std::string told;
};

class EditsTest : public testing::Test {
 protected:
  EditsTest() {
    RegisterObjectPlugin({.id = kLamp, .name = "Lamp", .flags = OBJECT_GENERATOR, .allocate = [] {
                            return std::make_unique<Lamp>();
                          }});
    SetActiveDocument(document_);
    Lamp::told.clear();
  }
  ~EditsTest() override { EXPECT_EQ(session_.End(), (std::map<std::string, int>{})); }

  // Lists the objects in order; "(...)" encloses children and "*" marks the selected ones.
  static std::string Tree(const BaseObject* first) {
    std::string text;
    for (const BaseObject* each = first; each != nullptr; each = each->GetNext()) {
      text += each->GetName().Utf8() + (each->GetBit(BIT_ACTIVE) ? "*" : "");
      if (each->GetDown() != nullptr) text.append("(").append(Tree(each->GetDown())).append(")");
      if (each->GetNext() != nullptr) text += " ";
    }
    return text;
  }
  std::string Tree() const { return Tree(document_->GetFirstObject()); }
  // Empties the log as it reads it, so each expectation covers only the messages since the last
  // call.
  static std::string Told() { return std::exchange(Lamp::told, ""); }

  Session session_;
  BaseDocument* document_ = InsertDocument(BaseDocument::Alloc());
};

TEST_F(EditsTest, AppliesAndUndoesASequenceOfEdits) {
  BaseObject* tower = CreateObject(*document_, Onull);
  tower->SetName("Tower");
  BaseObject* lamp = CreateObject(*document_, kLamp);
  EXPECT_EQ(Told(), "Lamp 22; ");
  // Moves the lamp directly, without an undo step; undoing its creation later still removes it
  // from inside the tower.
  tower->InsertFirst(lamp->Remove());
  RunUntilIdle();
  const BaseLink camera(lamp->GetCache()->GetDown());

  EXPECT_TRUE(EditParameter(*document_, *lamp, ID_BASELIST_NAME, "Left"));
  EXPECT_EQ(Told(), "Left 19 of 900; ");
  RunUntilIdle();
  EXPECT_EQ(lamp->GetEvaluationLog().builds, 2);
  EXPECT_EQ(camera.GetLink(document_), lamp->GetCache()->GetDown()) << "a view keeps its camera";
  PressButton(*lamp, 4021);
  EXPECT_EQ(Told(), "Left 18 of 4021; ");

  EXPECT_EQ(Tree(), "Tower(Left*)");
  DuplicateSelection(*document_);
  EXPECT_EQ(Told(), "Left 1001078; ");
  EXPECT_EQ(Tree(), "Tower(Left Left*)");

  document_->SetActiveObject(tower, SelectionMode::kAdd);
  // The tower and one lamp inside it are both selected, yet the lamp is copied only as part of the
  // tower.
  const CopiedObjects copied = CopySelection(*document_);
  DeleteSelection(*document_);
  EXPECT_EQ(Tree(), "");
  Paste(*document_, copied);
  Paste(*document_, copied);
  // Two pastes of a tower with two lamps give four messages.
  EXPECT_EQ(Told(), "Left 1001078; Left 1001078; Left 1001078; Left 1001078; ");
  EXPECT_EQ(Tree(), "Tower*(Left Left) Tower(Left Left)");
  RunUntilIdle();

  // Seven steps can be undone: two pastes, the deletion, the duplication, the renaming and two
  // creations. Adding the tower to the selection was no step, so it stays marked in states from
  // before that.
  const char* const on_the_way_back[] = {"Tower*(Left Left)",
                                         "",
                                         "Tower*(Left Left*)",
                                         "Tower*(Left*)",
                                         "Tower*(Lamp*)",
                                         "Tower*",
                                         ""};
  for (const char* expected : on_the_way_back) {
    EXPECT_TRUE(document_->DoUndo());
    RunUntilIdle();
    EXPECT_EQ(Tree(), expected);
  }
  // Undoing the creation of the lamp also ended its camera, and the link reports that instead of
  // dangling.
  EXPECT_EQ(camera.Target(), nullptr);
  EXPECT_FALSE(document_->DoUndo());
}

TEST_F(EditsTest, LeavesOutWhatCannotBeMade) {
  EXPECT_EQ(CreateObject(*document_, 4711), nullptr);
  EXPECT_EQ(document_->GetUndoSteps(), 0u);
  CreateObject(*document_, kLamp);
  // Three failures cover the three attempts to clone: this copy, the duplication and the copy
  // handed to Paste. None may leave a partial object behind.
  MakeFail(Fault::kClone, kLamp, 3);
  EXPECT_TRUE(CopySelection(*document_).empty());
  DuplicateSelection(*document_);
  Paste(*document_, CopySelection(*document_));
  EXPECT_EQ(Tree(), "Lamp*");
}

}  // namespace
}  // namespace host

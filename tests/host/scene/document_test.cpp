/*
 * Exercises a document as the owner of a tree of objects, together with their placement,
 * parameters, selection and change counters. Nodes move between a document and a caller through
 * owners: Remove hands one out and an insert takes it back, while plain pointers go on naming the
 * same node. Other tests plan faults with MakeFail and check that calls return null or false. The
 * last two cover the list of open documents, which is shared by the whole program, and the freeing
 * of a very deep tree.
 */
#include "host/scene/document.h"

#include <numbers>

#include "tests/host/scene/scene_fixture.h"

namespace host {
namespace {

using DocumentTest = SceneTest;

// The walk is depth first: a parent comes before its children, and these come before its next
// sibling. One flat list therefore shows the order of the tree, but not its levels.
std::vector<std::string> Names(const BaseDocument& document) {
  std::vector<std::string> names;
  for (BaseObject* each = document.GetFirstObject(); each != nullptr; each = NextInWalk(each)) {
    names.push_back(each->GetName().Utf8());
  }
  return names;
}

TEST_F(DocumentTest, MovesObjectsAboutAsTheSameNodes) {
  BaseObject* a = Add(Onull, "a");
  BaseObject* b = Add(Onull, "b", a);
  BaseObject* c = Add(Onull, "c", a);
  BaseObject* d = Add(Onull, "d");
  EXPECT_EQ(Names(*document_), (std::vector<std::string>{"a", "b", "c", "d"}));

  const BaseLink link(b);
  // The owner has to be kept, since b would dangle without it.
  Owned<BaseObject> taken = b->Remove();
  EXPECT_EQ(taken.get(), b);
  EXPECT_EQ(b->GetDocument(), nullptr);
  EXPECT_EQ(b->Remove(), nullptr) << "it belongs to the caller already";
  // A link finds its target only while that is in the given document. It works again after the
  // insert below because the node is still the same one.
  EXPECT_EQ(link.GetLink(document_.get()), nullptr);
  // The arguments after the object are the parent and the node to follow. Without a parent it goes
  // to the top level, without a predecessor to the front. The tree is now a with child c, then d,
  // then b.
  document_->InsertObject(std::move(taken), nullptr, d);
  EXPECT_EQ(link.GetLink(document_.get()), b);
  document_->InsertObject(c->Remove());
  d->InsertFirst(a->Remove());
  EXPECT_EQ(Names(*document_), (std::vector<std::string>{"c", "d", "a", "b"}));
  EXPECT_EQ(a->GetUp(), d);
  EXPECT_EQ(a->GetDown(), nullptr);

  // The last argument asks for a unique name, and as b is taken the clone becomes b.1.
  document_->InsertObject(b->GetClone(), d, a, true);
  EXPECT_EQ(Names(*document_), (std::vector<std::string>{"c", "d", "a", "b.1", "b"}));
}

TEST_F(DocumentTest, PlacesObjectsInTheWorld) {
  BaseObject* parent = Add(Onull, "parent");
  BaseObject* child = Add(Onull, "child", parent);
  parent->SetRelPos({100, 0, 0});
  parent->SetRelRot({std::numbers::pi / 2, 0, 0});
  // The position is given in world space. Seen from the parent it is (0, 0, 50) away, and the
  // quarter turn of the parent makes that 50 along the local x axis.
  child->SetAbsPos({100, 0, 50});
  EXPECT_NEAR(child->GetMl().off.x, 50, 1e-9);
  EXPECT_NEAR(child->GetMg().off.z, 50, 1e-9);

  // The first axis is flipped and twice as long, so a placement reduced to position and rotation
  // could not give it back.
  const Matrix mirrored = {{1, 2, 3}, {-2, 0, 0}, {0, 1, 0}, {0, 0, 1}};
  child->SetMg(mirrored);
  EXPECT_NEAR(child->GetMg().v1.x, -2, 1e-9);
  EXPECT_NEAR(child->GetMg().off.y, 2, 1e-9);
}

TEST_F(DocumentTest, KeepsOneColourBehindBothPairsOfParameters) {
  BaseObject* object = Add(Onull, "lamp");
  object->SetParameter(ID_BASEOBJECT_USECOLOR_SWITCH, true);
  object->SetParameter(ID_BASEOBJECT_COLOR, Vector(1, 0, 0));
  GeData value;
  EXPECT_TRUE(object->GetParameter(ID_BASEOBJECT_USECOLOR, value));
  // Setting the switch of one pair shows up as a mode in the other, and the colour set through one
  // id is read through the other.
  EXPECT_EQ(value.GetInt32(), kColourAlways);
  EXPECT_TRUE(object->GetParameter(ID_BASEOBJECT_COLOR_VALUE, value));
  EXPECT_EQ(value.GetVector(), Vector(1, 0, 0));
  EXPECT_FALSE(object->GetParameter(4711, value));

  object->SetParameter({11001, 1000}, Filename("slide.png"));
  EXPECT_TRUE(object->GetParameter({11001, 1000}, value));
  EXPECT_EQ(value.GetFilename(), "slide.png");
  // Setting a sub-id of a value without components changes nothing.
  BaseObject* cube = Add(Ocube, "cube");
  EXPECT_FALSE(cube->SetParameter({CUBE_SIZE, 1000}, 5.0));
  EXPECT_FALSE(cube->SetParameter({ID_BASEOBJECT_REL_POSITION, 1000}, 5.0));
  EXPECT_EQ(cube->Data().GetVector(CUBE_SIZE), Vector(200));
  // The refused write must not leave an entry behind in the container either.
  EXPECT_FALSE(cube->Data().Has(ID_BASEOBJECT_REL_POSITION));
}

TEST_F(DocumentTest, SelectsOneSeveralOrNone) {
  BaseObject* a = Add(Onull, "a");
  BaseObject* b = Add(Onull, "b", a);
  document_->SetActiveObject(b);
  EXPECT_EQ(document_->GetActiveObject(), b);
  document_->SetActiveObject(a, SelectionMode::kAdd);
  // With two objects selected there is no single active one, so the answer is null and not the
  // latest choice.
  EXPECT_EQ(document_->GetActiveObject(), nullptr);
  // The list follows the walk through the tree, not the order of selection: b was selected first
  // but comes second.
  EXPECT_EQ(document_->GetActiveObjects(), (std::vector{a, b}));
  // Clearing the bit on the node is enough, so the selection has no separate record that needs
  // updating.
  b->DelBit(BIT_ACTIVE);
  EXPECT_EQ(document_->GetActiveObject(), a);
  document_->SetActiveObject(nullptr);
  EXPECT_TRUE(document_->GetActiveObjects().empty());
}

// What each event adds to the change counters of an object, its parent and the document.
TEST_F(DocumentTest, CountsChangesWhereTheyBelong) {
  BaseObject* parent = Add(Onull, "parent");
  BaseObject* object = Add(Onull, "object", parent);
  BaseMaterial* material = document_->InsertMaterial(BaseMaterial::Alloc(Mmaterial));
  BaseTag* tag = object->MakeTag(Tphong);

  struct Case {
    const char* event;
    std::function<void()> act;
    std::int32_t own;           // of the object
    std::int32_t hierarchical;  // of its parent and the document
  };
  // A changed tag counts for the parent and the document, but not among the object's own counters.
  // Writing through GetDataInstance or setting a bit counts nowhere, so code that does so has to
  // report the change itself.
  const Case cases[] = {
      {"parameter", [&] { object->SetParameter(1000, 1.0); }, DIRTYFLAGS_DATA, HDIRTYFLAGS_OBJECT},
      {"name", [&] { object->SetName("new"); }, DIRTYFLAGS_DATA, HDIRTYFLAGS_OBJECT},
      {"update", [&] { object->Message(MSG_UPDATE); }, DIRTYFLAGS_DATA, HDIRTYFLAGS_OBJECT},
      {"placement", [&] { object->SetMg(object->GetMg()); }, DIRTYFLAGS_MATRIX,
       HDIRTYFLAGS_OBJECT_MATRIX},
      {"cache", [&] { object->SetDirty(DIRTYFLAGS_CACHE); }, DIRTYFLAGS_CACHE, 0},
      {"tag added", [&] { object->MakeTag(Tphong); }, DIRTYFLAGS_DATA, HDIRTYFLAGS_OBJECT},
      {"tag changed", [&] { tag->SetParameter(PHONGTAG_ANGLE, 1.0); }, 0, HDIRTYFLAGS_OBJECT},
      {"child", [&] { Add(Onull, "child", object); }, 0, HDIRTYFLAGS_OBJECT_HIERARCHY},
      {"container", [&] { object->GetDataInstance()->SetData(1000, 2.0); }, 0, 0},
      {"bit", [&] { object->ChangeNBit(78, true); }, 0, 0},
  };
  constexpr std::int32_t kOwn[] = {DIRTYFLAGS_MATRIX, DIRTYFLAGS_DATA, DIRTYFLAGS_CACHE};
  constexpr std::int32_t kHierarchical[] = {HDIRTYFLAGS_OBJECT, HDIRTYFLAGS_OBJECT_MATRIX,
                                            HDIRTYFLAGS_OBJECT_HIERARCHY, HDIRTYFLAGS_MATERIAL};
  // Gives eleven numbers: 0 to 2 for the object, 3 to 6 for its parent and 7 to 10 for the
  // document. The loop below relies on these positions.
  const auto counts = [&] {
    std::vector<std::uint32_t> all;
    for (std::int32_t flag : kOwn) all.push_back(object->GetDirty(flag));
    for (std::int32_t flag : kHierarchical) all.push_back(parent->GetHDirty(flag));
    for (std::int32_t flag : kHierarchical) all.push_back(document_->GetHDirty(flag));
    return all;
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.event);
    // Read anew for each case, because the cases act on the same nodes and their counts add up.
    std::vector<std::uint32_t> expected = counts();
    each.act();
    // Adds 1 where the flag matches, and a 0 in the table matches none. For "placement" the
    // numbers at 0, 4 and 8 grow by one and the other eight stay.
    for (int i = 0; i < 3; ++i) expected[i] += each.own == kOwn[i];
    for (int i = 0; i < 4; ++i) expected[3 + i] += each.hierarchical == kHierarchical[i];
    for (int i = 0; i < 4; ++i) expected[7 + i] += each.hierarchical == kHierarchical[i];
    EXPECT_EQ(counts(), expected);
  }

  const std::uint32_t objects = document_->GetHDirty(HDIRTYFLAGS_OBJECT);
  const std::uint32_t materials = document_->GetHDirty(HDIRTYFLAGS_MATERIAL);
  material->InsertShader(BaseShader::Alloc(kPaint))->SetParameter(1000, 1);
  // Inserting the shader counts once and setting its parameter counts once more.
  EXPECT_EQ(document_->GetHDirty(HDIRTYFLAGS_MATERIAL), materials + 2);
  EXPECT_EQ(document_->GetHDirty(HDIRTYFLAGS_OBJECT), objects);
}

TEST_F(DocumentTest, RefusesWhatATestMakesFail) {
  EXPECT_EQ(BaseObject::Alloc(4711), nullptr);
  EXPECT_EQ(BaseTag::Alloc(4711), nullptr);
  EXPECT_EQ(PolygonObject::Alloc(-1, 0), nullptr);
  // The id is taken already, and a second registration is turned down.
  EXPECT_FALSE(RegisterObjectPlugin(
      {.id = kShelf, .name = "Other", .allocate = [] { return std::make_unique<Shelf>(); }}));
  // Covers a built-in type and a registered one. The cast gives both elements the same type, which
  // the list needs.
  for (std::int32_t type : {std::int32_t(Ocamera), kShelf}) {
    // A planned fault strikes once unless kAlways is given, so the second Alloc succeeds.
    MakeFail(Fault::kAllocation, type);
    EXPECT_EQ(BaseObject::Alloc(type), nullptr);
    EXPECT_NE(BaseObject::Alloc(type), nullptr);
  }
  BaseObject* shelf = Add(kShelf, "shelf");
  MakeFail(Fault::kClone, kShelf);
  EXPECT_EQ(shelf->GetClone(), nullptr);
  // 0 stands for the document itself, here and in the allocation below.
  MakeFail(Fault::kClone, 0);
  EXPECT_EQ(document_->GetClone(), nullptr);
  MakeFail(Fault::kAllocation, kShelf);
  EXPECT_EQ(document_->GetClone(), nullptr) << "no part may be missing";
  MakeFail(Fault::kAllocation, 0);
  EXPECT_EQ(BaseDocument::Alloc(), nullptr);

  // Stays in force until MakeNothingFail. The inserts receive an empty owner and have to return
  // null, so a caller can pass on the result of Alloc unchecked.
  MakeFail(Fault::kAllocation, kAnyType, kAlways);
  EXPECT_EQ(shelf->InsertLast(BaseObject::Alloc(Onull)), nullptr);
  EXPECT_EQ(shelf->InsertAfter(BaseObject::Alloc(Onull)), nullptr);
  EXPECT_EQ(document_->InsertObject(BaseObject::Alloc(Onull)), nullptr);
  EXPECT_EQ(document_->InsertMaterial(BaseMaterial::Alloc(Mmaterial)), nullptr);
  EXPECT_EQ(shelf->MakeTag(Tphong), nullptr);
  MakeNothingFail();

  MakeFail(Fault::kContainer, kShelf);
  EXPECT_EQ(shelf->GetDataInstance(), nullptr);
  EXPECT_NE(shelf->GetDataInstance(), nullptr);
  GeData value;
  MakeFail(Fault::kParameter, SHELF_LEVELS);
  EXPECT_FALSE(shelf->GetParameter(SHELF_LEVELS, value));
  MakeFail(Fault::kArrays, kAnyType, kAlways);
  // The object itself is still made; only its arrays are missing. Code that reads points has to
  // check the pointer.
  EXPECT_EQ(PolygonObject::Alloc(3, 1)->GetPointR(), nullptr);
  Add(Ocube, "cube");
  document_->ExecutePasses();
  // The cube cannot get arrays for its generated shape, so the passes leave it without a cache and
  // still finish.
  EXPECT_EQ(shelf->GetNext()->GetCache(), nullptr);
}

TEST_F(DocumentTest, ListsOpenDocuments) {
  BaseDocument* first = InsertDocument(BaseDocument::Alloc());
  // Inserting a document does not make it active.
  EXPECT_EQ(GetActiveDocument(), nullptr);
  BaseDocument* second = InsertDocument(BaseDocument::Alloc());
  BaseDocument* third = InsertDocument(BaseDocument::Alloc());
  SetActiveDocument(first);
  SetActiveDocument(document_.get());
  EXPECT_EQ(GetActiveDocument(), first) << "a scratch document is never active";
  CloseDocument(second);
  EXPECT_FALSE(IsOpenDocument(second));
  // Closing a document that is not active leaves the active one alone. Closing the active one
  // passes the role to a document that is still open, or to none.
  EXPECT_EQ(GetActiveDocument(), first);
  CloseDocument(first);
  EXPECT_EQ(GetActiveDocument(), third);
  CloseDocument(third);
  EXPECT_EQ(GetActiveDocument(), nullptr);
}

// Passes if it ends without a crash. The tree is freed when the variable goes out of scope, and
// freeing it by recursion would need stack space for 100000 nested levels.
TEST_F(DocumentTest, FreesADeepTree) {
  Owned<BaseObject> tree = BaseObject::Alloc(Onull);
  for (int depth = 0; depth < 100000; ++depth) {
    Owned<BaseObject> above = BaseObject::Alloc(Onull);
    // Each round puts the whole tree under a new root, so it grows from the top and no round has
    // to walk down it.
    above->InsertLast(std::move(tree));
    tree = std::move(above);
  }
}

}  // namespace
}  // namespace host

// Scenes that are saved, loaded, cloned, changed and undone.
#include "host/scene/node_keeper.h"
#include "tests/host/scene/scene_fixture.h"

namespace host {
namespace {

constexpr std::int32_t kSlide = 9010;
constexpr std::int32_t kSettings = 1068537;

// A shelf with a child shelf, an object with a material, and links in all directions.
class CopiesTest : public SceneTest {
 protected:
  // Builds the scene in an order that lets links be set as soon as their targets exist. The link
  // from the material back to the shelf comes last and closes a cycle, so whichever of the two is
  // rebuilt first in a copy refers to a node that is not there yet.
  CopiesTest() {
    material_ = document_->InsertMaterial(BaseMaterial::Alloc(Mmaterial));
    material_->SetName("Wood");
    material_->SetChannelState(CHANNEL_TRANSPARENCY, true);
    BaseShader* paint = material_->InsertShader(BaseShader::Alloc(kPaint));
    material_->InsertShader(BaseShader::Alloc(Xbitmap), paint)
        ->SetParameter(1000, Filename("/pictures/grain.png"));
    // A link from the material to its own shader. In a copy it has to lead to the copied shader.
    material_->SetParameter(8003, BaseLink(paint));
    document_->InsertMaterial(BaseMaterial::Alloc(Mmaterial), material_);

    shelf_ = Add(kShelf, "Shelf");
    shelf_->SetParameter(kSlide, BaseLink(material_));
    shelf_->SetMl({{1, 2, 3}, {-1, 0, 0}, {0, 0.1, 0}, {0, 0, 1}});
    shelf_->SetEditorMode(MODE_OFF);
    shelf_->SetDeformMode(false);
    // Bit 78 does not fit into a single 64-bit word, so a copy that carried only the first 64 bits
    // would lose it.
    shelf_->ChangeNBit(78, true);
    // The anchor is a field of the shelf's class and not a parameter, so it reaches a copy only
    // through what the class itself copies, writes and reads.
    ShelfOf(shelf_).anchor = {4, 5, 6};
    BaseContainer settings(7);
    // This link sits one container deeper and points to the node that holds it, so links have to
    // be followed into nested containers too.
    settings.SetData(1, BaseLink(shelf_));
    // An entry without a value still counts as present; ExpectScene asks for it with Has.
    settings.SetData(2, GeData());
    shelf_->SetParameter(kSettings, settings);
    material_->SetParameter(kShelf, BaseLink(shelf_));

    picture_ = static_cast<PolygonObject*>(shelf_->InsertLast(PolygonObject::Alloc(4, 1)));
    // With the other points at the origin, the box measures 10 by 20 by 0. Half of that is the
    // radius (5, 10, 0) that ExpectScene expects.
    picture_->GetPointW()[2] = {10, 20, 0};
    picture_->GetPolygonW()[0] = {0, 1, 2, 3};
    picture_->Message(MSG_UPDATE);
    auto uvw = UVWTag::Alloc(1);
    uvw->Coordinates()[0].c = {1, 1, 0};
    // Each tag is inserted after the one before it, which gives the order UVW, selection, texture.
    // ExpectScene walks the tags in that order and casts them without looking at their types.
    BaseTag* last = picture_->InsertTag(std::move(uvw));
    auto front = SelectionTag::Alloc();
    front->SetName("Front");
    front->Select(70);
    last = picture_->InsertTag(std::move(front), last);
    auto texture = TextureTag::Alloc();
    texture->SetMaterial(material_);
    picture_->InsertTag(std::move(texture), last);
    Add(Ocube, "Cube", picture_);
  }

  // Checks that `document` holds the scene above and that its links point into it.
  void ExpectScene(const BaseDocument& document) {
    BaseObject* shelf = document.GetFirstObject();
    // A failed ASSERT leaves only this function, and the calling test goes on after it.
    ASSERT_NE(shelf, nullptr);
    BaseMaterial* wood = document.SearchMaterial("Wood");
    ASSERT_NE(wood, nullptr);
    EXPECT_EQ(document.GetMaterialCount(), 2);
    EXPECT_EQ(wood, document.GetFirstMaterial());
    EXPECT_TRUE(wood->GetChannelState(CHANNEL_TRANSPARENCY));
    // Links are resolved in the document under test and compared with its own nodes, so a link
    // that still led to the original scene would fail here.
    EXPECT_EQ(wood->Data().GetLink(kShelf, &document), shelf);
    BaseShader* paint = wood->GetFirstShader();
    EXPECT_EQ(wood->Data().GetLink(8003, &document, kPaint), paint);
    EXPECT_EQ(paint->GetNext()->Data().GetFilename(1000), "/pictures/grain.png");

    EXPECT_EQ(shelf->GetType(), kShelf);
    // The copy of a whole document keeps the ids of its nodes, unlike the copy of a single node.
    EXPECT_EQ(shelf->GetGUID(), shelf_->GetGUID());
    EXPECT_EQ(shelf->Data().GetLink(kSlide, &document, Mbase), wood);
    EXPECT_EQ(shelf->GetMl(), shelf_->GetMl());
    EXPECT_EQ(shelf->GetEditorMode(), MODE_OFF);
    EXPECT_FALSE(shelf->GetDeformMode());
    EXPECT_TRUE(shelf->GetNBit(78));
    EXPECT_EQ(ShelfOf(shelf).anchor, Vector(4, 5, 6));
    const BaseContainer settings = shelf->Data().GetContainer(kSettings);
    EXPECT_EQ(settings.GetId(), 7);
    EXPECT_EQ(settings.GetLink(1, &document), shelf);
    EXPECT_TRUE(settings.Has(2));
    // The cache is derived data and does not travel with a copy, even if the original had run its
    // passes.
    EXPECT_EQ(shelf->GetCache(), nullptr);

    auto* picture = static_cast<PolygonObject*>(shelf->GetDown());
    ASSERT_EQ(picture->GetPointCount(), 4);
    EXPECT_EQ(picture->GetPointR()[2], Vector(10, 20, 0));
    EXPECT_EQ(picture->GetPolygonR()[0], (CPolygon{0, 1, 2, 3}));
    EXPECT_EQ(picture->GetRad(), Vector(5, 10, 0));
    BaseTag* tag = picture->GetFirstTag();
    EXPECT_EQ(static_cast<UVWTag*>(tag)->Coordinates()[0].c, Vector(1, 1, 0));
    tag = tag->GetNext();
    EXPECT_TRUE(static_cast<SelectionTag*>(tag)->IsSelected(70));
    EXPECT_EQ(static_cast<SelectionTag*>(tag)->GetCount(), 1);
    tag = tag->GetNext();
    EXPECT_EQ(static_cast<TextureTag*>(tag)->GetMaterial(), wood);
    EXPECT_EQ(tag->GetNext(), nullptr);
    EXPECT_EQ(picture->GetDown()->GetType(), Ocube);
  }

  // Plain pointers into document_, which owns the nodes. They dangle once the document is reset or
  // the node is removed and its owner dropped.
  BaseMaterial* material_;
  BaseObject* shelf_;
  PolygonObject* picture_;
};

TEST_F(CopiesTest, LoadsWhatWasSaved) {
  // Runs first so that the scene is saved after its passes; ExpectScene then finds no cache on the
  // loaded shelf.
  document_->ExecutePasses();
  const std::string saved = Saved(*document_);
  const Owned<BaseDocument> loaded = LoadDocument(document_->GetFile());
  ASSERT_NE(loaded, nullptr);
  ExpectScene(*loaded);
  const Shelf& shelf = ShelfOf(loaded->GetFirstObject());
  EXPECT_EQ(shelf.read_level, 3);
  EXPECT_EQ(shelf.messages.back(), MSG_DOCUMENT_INFO);
  // Saving the loaded scene gives the same bytes again, so nothing is lost, added or reordered on
  // the way.
  EXPECT_EQ(Saved(*loaded), saved);
}

TEST_F(CopiesTest, ClonesADocumentThatLivesByItself) {
  const std::string saved = Saved(*document_);
  Owned<BaseDocument> clone = document_->GetClone();
  ASSERT_NE(clone, nullptr);
  ExpectScene(*clone);
  EXPECT_EQ(Saved(*clone), saved);

  // -1 has all bits set and so asks for all kinds of change at once.
  const std::uint32_t changes = document_->GetHDirty(-1);
  clone->GetFirstObject()->SetParameter(SHELF_LEVELS, 9);
  // The returned owner is dropped at once, which frees the material. The passes then run on a
  // clone whose shelf and texture tag link to a node that is gone.
  clone->GetFirstMaterial()->Remove();
  clone->ExecutePasses();
  // The clone is freed before the original is compared, so the check also covers what its
  // destruction might touch.
  clone.reset();
  EXPECT_EQ(document_->GetHDirty(-1), changes);
  EXPECT_EQ(Saved(*document_), saved);
}

TEST_F(CopiesTest, CopiesANodeWithNewIdsAndOldLinks) {
  const Owned<BaseObject> shelf = shelf_->GetClone();
  EXPECT_NE(shelf->GetGUID(), shelf_->GetGUID());
  EXPECT_EQ(shelf->GetDocument(), nullptr);
  // The material is not part of the copied tree, so the link keeps its old target and resolves in
  // the old document.
  EXPECT_EQ(shelf->Data().GetLink(kSlide, document_.get()), material_);
  EXPECT_EQ(shelf->GetDown()->GetDown()->GetType(), Ocube);

  BaseMaterial* wood = document_->InsertMaterial(material_->GetClone());
  // Links inside the copied tree move to the copy: this one leads to the new shader. The link to
  // the shelf leads out of the tree and stays as it was.
  EXPECT_EQ(wood->Data().GetLink(8003, document_.get()), wood->GetFirstShader());
  EXPECT_EQ(wood->Data().GetLink(kShelf, document_.get()), shelf_);
}

TEST_F(CopiesTest, KeepsWhatAMissingClassStored) {
  const std::string saved = Saved(*document_);
  const Filename file = document_->GetFile();
  // The document goes before the registrations, so no node outlives the class it was made from.
  // From here on shelf_, material_ and picture_ must not be used.
  document_.reset();
  ForgetRegistrations();
  Owned<BaseDocument> without = LoadDocument(file);
  ASSERT_NE(without, nullptr);
  EXPECT_EQ(without->GetFirstObject()->GetNodeData(), nullptr);
  // The class is unknown, yet its stored data has to pass through loading, cloning and saving
  // without a changed byte.
  EXPECT_EQ(Saved(*without->GetClone()), saved);
}

TEST_F(CopiesTest, LoadsNoDamagedFile) {
  const std::string saved = Saved(*document_);
  const auto load = [&](const std::string& bytes) {
    return LoadDocument(folder_.Write("damaged", bytes));
  };
  // Tries every seventh length, starting with the empty file.
  for (std::size_t size = 0; size < saved.size(); size += 7) {
    EXPECT_EQ(load(saved.substr(0, size)), nullptr) << size;
  }
  EXPECT_EQ(load(saved + "x"), nullptr);
  // Some damage goes unnoticed; none may crash or exhaust memory.
  for (std::size_t place = 0; place + 4 < saved.size(); place += 5) {
    std::string damaged = saved;
    damaged.replace(place, 4, "\xFF\xFF\xFF\x7F");
    // Four bytes replaced four, so the length of the file gives nothing away. If the file still
    // loads, the passes run as well, since a bad value may matter only when it is used.
    if (Owned<BaseDocument> document = load(damaged)) document->ExecutePasses();
  }
}

TEST_F(CopiesTest, LeavesTheOldFileWhenAValueIsRefused) {
  const std::string saved = Saved(*document_);
  const Filename file = document_->GetFile();
  // The new name makes the scene differ from the file, so a save that got through would show in
  // the comparison below.
  shelf_->SetName("new");
  MakeFail(Fault::kHyperFileValue, 0);
  EXPECT_FALSE(SaveDocument(*document_, file));
  MakeFail(Fault::kFileWrite);
  EXPECT_FALSE(SaveDocument(*document_, file));
  EXPECT_EQ(kavel::ReadWholeFile(file), saved);

  // The node survives if its class cannot read its data.
  MakeFail(Fault::kHyperFileValue, 0);
  const Owned<BaseDocument> loaded = LoadDocument(file);
  ASSERT_NE(loaded, nullptr);
  EXPECT_EQ(ShelfOf(loaded->GetFirstObject()).anchor, Vector());
}

TEST_F(CopiesTest, SavesThroughALinkButNotToAProtectedFile) {
  const Filename file = folder_.Write("file", "");
  const Filename link = folder_.Path() / "link";
  // The target is relative and resolves in the folder of the link.
  std::filesystem::create_symlink("file", link);
  EXPECT_TRUE(SaveDocument(*document_, link));
  EXPECT_TRUE(std::filesystem::is_symlink(link));
  const std::string saved = kavel::ReadWholeFile(file);
  EXPECT_NE(saved, "");

  // On POSIX, renaming over a file needs rights to its folder only, so the refusal has to rest on
  // the mode of the file itself.
  std::filesystem::permissions(file, std::filesystem::perms::owner_read);
  shelf_->SetName("new");
  EXPECT_FALSE(SaveDocument(*document_, link));
  EXPECT_EQ(kavel::ReadWholeFile(file), saved);
}

TEST_F(CopiesTest, UndoesChangesStepByStep) {
  const std::string before = Saved(*document_);
  document_->StartUndo();
  // A change is recorded before it is made, because the record has to hold the old state. A new
  // object is recorded after it has been inserted.
  document_->AddUndo(UndoKind::kChange, shelf_);
  shelf_->SetParameter(SHELF_LEVELS, 9);
  // The shelf had no such parameter, so the undo has to take the entry away and not just reset it.
  shelf_->SetParameter(4711, 1.5);
  shelf_->SetName("new");
  shelf_->SetRelPos({});
  ShelfOf(shelf_).anchor = {};
  // A group opened inside another one joins it. Together with the empty group below, that makes
  // two steps and not three.
  document_->StartUndo();
  document_->AddUndo(UndoKind::kChangeSmall, material_);
  material_->SetChannelState(CHANNEL_TRANSPARENCY, false);
  document_->EndUndo();
  BaseObject* made = Add(kShelf, "made");
  document_->AddUndo(UndoKind::kNewObject, made);
  EXPECT_FALSE(document_->DoUndo()) << "the group is open";
  document_->EndUndo();
  document_->StartUndo();
  document_->EndUndo();
  const std::string after = Saved(*document_);
  document_->ExecutePasses();

  EXPECT_EQ(document_->GetUndoSteps(), 2u);
  EXPECT_TRUE(document_->DoUndo());
  EXPECT_EQ(Saved(*document_), after) << "an empty group is a step";
  EXPECT_TRUE(document_->DoUndo());
  EXPECT_EQ(Saved(*document_), before);
  // The passes ran on the changed values, so the undo has to mark the shelf as changed for the
  // next passes to see it.
  EXPECT_TRUE(shelf_->IsDirty(DIRTYFLAGS_DATA));
  EXPECT_FALSE(document_->DoUndo());
}

TEST_F(CopiesTest, LeavesTagsAndSelectionToTheirOwnRecords) {
  document_->AddUndo(UndoKind::kSelection, shelf_);
  document_->SetActiveObject(shelf_);
  // Outside a group each record is a step of its own. This one covers neither the tags nor the
  // selection bit of the object, so the first undo leaves the tag removed and the bit set; the
  // second undoes the selection of the shelf.
  document_->AddUndo(UndoKind::kChange, picture_);
  picture_->RemoveTag(picture_->GetTag(Ttexture));
  picture_->SetBit(BIT_ACTIVE);
  picture_->GetPointW()[0] = {1, 1, 1};
  document_->DoUndo();
  EXPECT_EQ(picture_->GetTag(Ttexture), nullptr);
  EXPECT_TRUE(picture_->GetBit(BIT_ACTIVE));
  EXPECT_EQ(picture_->GetPointR()[0], Vector(1, 1, 1));
  document_->DoUndo();
  EXPECT_FALSE(shelf_->GetBit(BIT_ACTIVE));
}

TEST_F(CopiesTest, BringsDeletedObjectsBackAsTheSameNodes) {
  const std::string before = Saved(*document_);
  const BaseLink link(picture_);
  document_->StartUndo();
  // DeleteObject records its own undo. The child goes before its parent, and undoing in reverse
  // order brings the parent back before the child that needs it.
  document_->DeleteObject(picture_);
  document_->DeleteObject(shelf_);
  document_->EndUndo();
  EXPECT_EQ(document_->GetFirstObject(), nullptr);
  EXPECT_EQ(link.GetLink(document_.get()), nullptr);
  document_->DoUndo();
  // The link finds the very same address again, so the undo kept the node itself and not a copy.
  EXPECT_EQ(link.GetLink(document_.get()), picture_);
  EXPECT_EQ(Saved(*document_), before);

  document_->AddUndo(UndoKind::kChange, picture_);
  // Frees the object, since nobody takes the returned owner. picture_ is invalid from here on.
  picture_->Remove();
  EXPECT_TRUE(document_->DoUndo()) << "a record whose node is gone is passed over";
  MakeFail(Fault::kAllocation, kShelf);
  // Recording a change allocates a node of the shelf's type. If that fails, AddUndo reports it and
  // the caller knows that the change could not be undone.
  EXPECT_FALSE(document_->AddUndo(UndoKind::kChange, shelf_));
}

}  // namespace
}  // namespace host

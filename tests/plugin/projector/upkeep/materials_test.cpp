// A projector's slide, casing and catalogue materials in a document that is being edited.
#include "plugin/materials/materials.h"

#include "engine/catalogue/database_service.h"
#include "engine/placement/choice_ids.h"
#include "host/system/faults.h"
#include "plugin/base/preference_store.h"
#include "plugin/base/scene_walk.h"
#include "plugin/materials/parameters.h"
#include "plugin/projector/object/card_parameters.h"
#include "plugin/projector/parameters/casing_key.h"
#include "plugin/shaders/shaders.h"
#include "plugin/shaders/test_card.h"
#include "tests/support/materials.h"
#include "tests/support/reopening.h"
#include "tests/support/small_catalogue.h"

namespace kavel {
namespace {

// The ban on changes off the main thread is a setting of the host, not of the document, so the
// destructor has to lift it again for the tests that follow. It is what gives the tests that
// evaluate on a worker their strictness.
class ProjectorMaterials : public ProjectorScene {
 protected:
  ProjectorMaterials() { host::ForbidChangesOffMain(true); }
  ~ProjectorMaterials() override { host::ForbidChangesOffMain(false); }

  host::BaseMaterial* SlideOf(const host::BaseObject& projector) const {
    return OwnMaterial(projector, PROJECTOR_SLIDE_MATERIAL, document_);
  }
  // The material that covers a generated object; empty if none does.
  static std::string WornBy(const host::BaseObject& projector, const char* part) {
    // Walks the generated objects and returns the first match that has a material. A part that
    // exists without a material gives the same result as a part that was not generated, so an
    // expected name proves both.
    for (const host::BaseObject& object : SceneWalk(projector.GetCache())) {
      const auto* tag = static_cast<const host::TextureTag*>(object.GetTag(host::Ttexture));
      const host::BaseMaterial* material = tag == nullptr ? nullptr : tag->GetMaterial();
      if (object.GetName() == part && material != nullptr) return material->GetName().Utf8();
    }
    return "";
  }
  // Fails if a purge and an evaluation change a material, build anything or leave work behind.
  void ExpectRest(const host::BaseObject& projector) {
    // This first purge and Settle let outstanding work finish before the baseline is taken. The
    // second purge and evaluation then start from rest, so a change in the counters can come only
    // from work that repeats itself.
    PurgeOrphanedPluginMaterials(document_);
    Settle();
    const std::uint32_t changes = document_->GetHDirty(host::HDIRTYFLAGS_MATERIAL);
    const int builds = projector.GetEvaluationLog().builds;
    EXPECT_TRUE(PurgeOrphanedPluginMaterials(document_));
    document_->ExecutePasses();
    host::RunTurn();  // the check of the camera mapping that follows every evaluation
    EXPECT_EQ(host::RunUntilIdle(), 0);
    EXPECT_EQ(host::GetLoopState().timers, 0u);
    EXPECT_EQ(document_->GetHDirty(host::HDIRTYFLAGS_MATERIAL), changes);
    EXPECT_EQ(projector.GetEvaluationLog().builds, builds);
  }
  Texts Casings() const { return MaterialsNamed(*document_, "Custom Casing"); }
};

TEST_F(ProjectorMaterials, TenCasingEditsAddOneMaterialAfterTheLast) {
  host::EvaluateOnWorker(true);
  host::BaseObject& projector = AddCustom();
  const std::string first = "Custom Casing 80.0x40.0x110.0 lens 16.0 at 0.0,0.0";
  const std::string last = "Custom Casing 90.0x40.0x110.0 lens 16.0 at 0.0,0.0";
  EXPECT_EQ(WornBy(projector, "Body (Custom)"), first);

  // Each edit comes 100 ms after the one before, and the loop ends 100 ms after the last. With the
  // 390 ms below, 490 ms have passed since the last edit and the old material is still the only
  // one. Another 40 ms make 530, and the new one is there. The delay therefore counts from the
  // last edit, and widths 81 to 89 never get a material.
  for (int step = 1; step <= 10; ++step) {
    host::EditParameter(*document_, projector, CUSTOM_BODY_WIDTH.id, 80.0 + step);
    host::RunFor(100);
  }
  host::RunFor(390);
  EXPECT_EQ(Casings(), Texts{first});
  EXPECT_EQ(WornBy(projector, "Body (Custom)"), "");
  host::RunFor(40);
  EXPECT_EQ(Casings(), Texts{last});
  EXPECT_EQ(WornBy(projector, "Body (Custom)"), last);

  ExpectRest(projector);
}

TEST_F(ProjectorMaterials, ACasingSyncThatWasLostIsTriedAgain) {
  host::BaseObject& projector = AddCustom();
  host::EditParameter(*document_, projector, CUSTOM_LENS_OFFSET_X.id, 20.0);
  document_->SetActiveObject(&projector);
  // The deletion comes before the delayed casing sync has run, so the sync finds no projector to
  // work on. The undo brings back the projector with its new offset, and the stored key must still
  // catch up to 20.
  host::DeleteSelection(*document_);
  host::RunFor(2000);
  EXPECT_EQ(Casings(), Texts{});

  ASSERT_TRUE(document_->DoUndo());
  Settle();
  EXPECT_EQ(ReadStoredCasingKey(projector.Data())->lens_x, 20);
}

TEST(CasingKeys, KeepTheLensOnTheFaceAndIgnoreAnUnusableStoredOne) {
  host::BaseContainer data;
  Set(data, CUSTOM_LENS_OFFSET_X, 50);
  // The offset of 50 lies beyond the edge of the face, which is 80 wide and so ends at 40. The
  // lens shrinks from 16 to 10 and moves in to 35, where 35 plus half of 10 just reaches the edge.
  EXPECT_EQ(CasingMaterialName(ReadCasingKey(data)),
            "Custom Casing 80.0x40.0x110.0 lens 10.0 at 35.0,0.0");
  // A key with no width is treated as if none were stored, so the reader returns nothing instead
  // of a casing without a size.
  StoreCasingKey(data, {.width = 0});
  EXPECT_FALSE(ReadStoredCasingKey(data));
}

TEST_F(ProjectorMaterials, TintedModelsAreDressedOnAWorkerAndComeToRest) {
  host::EvaluateOnWorker(true);
  host::BaseObject* both[] = {&AddModel("O11"), &AddModel("O11")};
  // Takes the first choice the catalogue lists for the model, a frame or another accessory
  // depending on the flag. The list must not be empty, since entry 0 is read unchecked.
  const auto offered = [](bool frames) {
    return DescribeAccessoryConflicts(*GetProjectorDatabase(), ModelId("O11"), 0, frames)[0].Value;
  };
  for (host::BaseObject* projector : both) {
    // All six edits are made before the single Settle below, so both projectors have their changes
    // pending together and must agree on the materials they share.
    host::EditParameter(*document_, *projector, PROJECTOR_FRAME_CHOICE.id, offered(true));
    host::EditParameter(*document_, *projector, PROJECTOR_ACCESSORY_CHOICE.id, offered(false));
    host::EditParameter(*document_, *projector, PROJECTOR_BODY_COLOUR.id, host::Vector(1, 0, 0));
  }
  Settle();
  for (const host::BaseObject* projector : both) {
    // The colour is part of the material's name, FF0000 for the red vector (1, 0, 0). The casing
    // and the rubber take the tint, while the steel of the chassis keeps its plain name.
    EXPECT_EQ(WornBy(*projector, "Body"), "Casing Black #FF0000");
    EXPECT_EQ(WornBy(*projector, "Chassis"), "Tube steel");
    EXPECT_EQ(WornBy(*projector, "Rain hood O4"), "Black rubber #FF0000");
  }
  ExpectRest(*both[0]);
  // Both projectors ask for the same tinted casing, and one entry here means that they share it.
  // The untinted casing is gone as well, since it would also match.
  EXPECT_EQ(MaterialsNamed(*document_, "Casing"), Texts{"Casing Black #FF0000"});

  document_->DeleteObject(both[1]);
  EXPECT_TRUE(PurgeOrphanedPluginMaterials(document_));
  EXPECT_EQ(MaterialsNamed(*document_, "LensOn_").size(), 1u);
}

TEST_F(ProjectorMaterials, ADeletedSharedMaterialIsReplacedOnEveryProjector) {
  const host::BaseObject* models[] = {&AddModel("O11"), &AddModel("O11"), &AddModel("O11")};
  const host::BaseObject* customs[] = {&AddCustom(), &AddCustom()};
  const auto wear = [](const auto& projectors, const char* part, const std::string& material) {
    return std::ranges::all_of(projectors,
                               [&](const auto* each) { return WornBy(*each, part) == material; });
  };
  const std::string casing = "Custom Casing 80.0x40.0x110.0 lens 16.0 at 0.0,0.0";
  // Removes each shared material once with evaluation on the main thread and once on a worker. The
  // replacement has to reach all three models or both custom projectors, not just the first one to
  // be evaluated.
  for (const bool on_worker : {false, true}) {
    host::EvaluateOnWorker(on_worker);
    for (const std::string& name : {std::string("Casing Black"), casing}) {
      document_->SearchMaterial(name)->Remove();
      Settle();
      EXPECT_TRUE(wear(models, "Body", "Casing Black")) << name;
      EXPECT_TRUE(wear(customs, "Body (Custom)", casing)) << name;
    }
  }
  ExpectRest(*models[0]);
}

TEST_F(ProjectorMaterials, NothingSharedIsPurgedWithoutACatalogue) {
  document_->DeleteObject(&AddModel("O11"));
  // With no path to a catalogue, the purge still reports success but keeps the casing, although
  // the projector that wore it has been deleted.
  DatabaseService::Instance().SetCandidatePaths({});
  EXPECT_TRUE(PurgeOrphanedPluginMaterials(document_));
  EXPECT_EQ(MaterialsNamed(*document_, "Casing"), Texts{"Casing Black"});
  ExpectRest(AddCustom());
}

TEST_F(ProjectorMaterials, AreMadeOnceTheHostCanAllocateThemAgain) {
  // Material allocation fails until the fault is lifted, yet the projector itself is still
  // created. An edit that has nothing to do with materials, here the lumens, is then enough to
  // make both the slide and the casing.
  host::MakeFail(host::Fault::kAllocation, host::Mmaterial, host::kAlways);
  host::BaseObject& projector = AddCustom();
  EXPECT_EQ(document_->GetMaterialCount(), 0);
  host::MakeNothingFail();
  Edit(projector, CUSTOM_LUMENS, 6000);
  EXPECT_NE(SlideOf(projector), nullptr);
  EXPECT_NE(WornBy(projector, "Body (Custom)"), "");
}

TEST_F(ProjectorMaterials, TheCardDescribesTheProjector) {
  host::BaseObject& projector = AddModel("O12W", "FO-135");
  const host::BaseShader& card = *SlideCardShader(projector);
  const auto size = [&] {
    return std::array{Get(card, CARD_WIDTH), Get(card, CARD_HEIGHT), Get(card, CARD_DETAIL_SCALE)};
  };
  Edit(projector, PROJECTOR_QUAD_PIXEL, false);
  // Quad pixel doubles both sides, from 1920 x 1200 to 3840 x 2400, and the detail scale goes from
  // 1 to 2 with it. The ratio width stays 16, because 3840 to 2400 is still 16 to 10.
  EXPECT_EQ(size(), (std::array{1920, 1200, 1}));
  Edit(projector, PROJECTOR_QUAD_PIXEL, true);
  EXPECT_EQ(size(), (std::array{3840, 2400, 2}));
  EXPECT_EQ(Get(card, CARD_RATIO_WIDTH), 16);
  EXPECT_EQ(Get(card, CARD_SECONDARY.text), "");  // the automatic name has the model

  // Once the title is a chosen name it no longer carries the model, so the model moves to the
  // secondary line.
  projector.SetName("Left");
  SyncSlideTestPattern(&projector);
  EXPECT_EQ(SlideOf(projector)->GetName(), "Diapositive_Left");
  EXPECT_EQ(Get(card, CARD_TITLE.text), "Left");
  EXPECT_TRUE(Get(card, CARD_SECONDARY.text).Contains("O12W"));
  EXPECT_FALSE(Get(card, CARD_FOOTER.text).IsEmpty());

  EditPreferences([](host::BaseContainer& data) { data.SetData(PREFS_SLIDE_TITLE_SIZE, 0.25); });
  RefreshAllSlideMaterials(document_);
  EXPECT_EQ(Get(card, CARD_TITLE_SCALE), 0.25);
}

TEST_F(ProjectorMaterials, TheCardOfANamedProjectorCanBeRead) {
  host::BaseObject& projector = AddModel("O12W", "FO-135");
  for (const char* name : {"P1", "Left", "Balcony 3"}) {
    projector.SetName(name);
    Settle();
    const BuiltTestCard card = BuildTestCard(SlideCardShader(projector)->Data(), document_, true);
    // Adds the raster's position on the card to the rows that hold ink, so the spans compare
    // visible letters and not the empty margins around them. The order in the card's list is
    // model, title, lens.
    const auto span = [&](std::size_t text) {
      const CardTextRaster& raster = *card.texts[text].raster;
      return std::pair(raster.masks.y + raster.ink.y0, raster.masks.y + raster.ink.y1);
    };
    const auto model = span(0), title = span(1), lens = span(2);
    EXPECT_LT(model.second, title.first) << name;
    EXPECT_LT(title.second, lens.first) << name;
  }
  const host::BaseContainer& card = SlideCardShader(projector)->Data();
  // With equal colours the grid would be drawn but could not be seen.
  EXPECT_NE(Get(card, CARD_GRID_COLOUR), Get(card, CARD_BACKGROUND_COLOUR));
}

using ProjectorsOfASmallCatalogue = SmallCatalogue;

TEST_F(ProjectorsOfASmallCatalogue, ShowTheResolutionOfTheNewCatalogue) {
  const host::BaseShader& card = *SlideCardShader(AddModel("Ten"));
  EXPECT_EQ(Get(card, CARD_WIDTH), 2000);
  UpdateCatalogue("UPDATE Projectors SET MatrixH = 3000");
  Settle();
  EXPECT_EQ(Get(card, CARD_WIDTH), 3000);
}

TEST_F(ProjectorsOfASmallCatalogue, KeepTypedTextsOnTheirCardsWhileTheOthersFollowTheCatalogue) {
  // Makes three projectors with the same model, lens and name, each with a different text typed on
  // its card. A fourth, with the long lens, has no typed text and shows what the automatic ones
  // do.
  const auto typed_on = [&](const Param<host::String>& text) {
    host::BaseObject& projector = AddModel("Ten", "Wide");
    projector.SetName("Left");
    Settle();
    host::EditParameter(*document_, *SlideCardShader(projector), text.id, "Typed");
  };
  typed_on(CARD_TITLE.text);
  typed_on(CARD_SECONDARY.text);
  typed_on(CARD_FOOTER.text);
  AddModel("Ten", "Long").SetName("Left");
  Settle();
  const auto reopen = [this] {
    document_ = Reopened(document_);
    Settle();
  };
  // The paths are saved before the catalogue is closed and restored after two reopenings. The card
  // texts thus pass through two documents with no catalogue to compare them with, and must still
  // be known as typed or automatic afterwards.
  const auto reopen_twice_without_catalogue = [&] {
    const auto paths = DatabaseService::Instance().CandidatePaths();
    CloseCatalogue();
    reopen();
    reopen();
    DatabaseService::Instance().SetCandidatePaths(paths);
    Settle();
  };
  // After each new catalogue. The last two find labels that only the card has shown.
  const std::pair<std::string, std::function<void()>> kDays[] = {
      {"2", reopen_twice_without_catalogue}, {"3", Settle}, {"4", reopen}, {"5", reopen}};
  for (const auto& [number, work] : kDays) {
    // In the SQL, || joins the number and the lens id. For "2" the model becomes T2, lens 1
    // becomes L21 and lens 2 becomes L22, so the first card reads Typed|T2|L21.
    UpdateCatalogue("UPDATE Projectors SET Label = 'T" + number +
                    "' WHERE IdProjector = 1; UPDATE Lenses SET Label = 'L" + number +
                    "' || IdLens");
    work();
    // A multiset makes the comparison independent of the order in which projectors are collected
    // and still counts equal cards, which matters for the three equal footers below.
    std::multiset<std::string> cards;
    for (const host::BaseObject* projector : CollectSceneProjectors(document_)) {
      const host::BaseShader& card = *SlideCardShader(*projector);
      cards.insert((Get(card, CARD_TITLE.text) + "|" + Get(card, CARD_SECONDARY.text) + "|" +
                    Get(card, CARD_FOOTER.text))
                       .Utf8());
    }
    const std::string model = "T" + number;
    const std::string lens = "L" + number;
    EXPECT_EQ(cards, (std::multiset<std::string>{
                         "Typed|" + model + "|" + lens + "1", "Left|Typed|" + lens + "1",
                         "Left|" + model + "|Typed", "Left|" + model + "|" + lens + "2"}));
  }
  std::multiset<std::string> footers;
  // The new lens reaches three footers as L52, from catalogue 5 and lens 2. The typed footer
  // stays.
  for (host::BaseObject* projector : CollectSceneProjectors(document_)) {
    Edit(*projector, PROJECTOR_LENS, kLongLens);
    footers.insert(Get(*SlideCardShader(*projector), CARD_FOOTER.text).Utf8());
  }
  EXPECT_EQ(footers, (std::multiset<std::string>{"L52", "L52", "L52", "Typed"}));
}

TEST_F(ProjectorMaterials, AShortNameThatWasTypedOnACardStaysInItsDocument) {
  host::BaseObject& projector = AddModel("T55");
  // The typed title is the same text that picked the model, so it could easily be mistaken for an
  // automatic one.
  host::EditParameter(*document_, *SlideCardShader(projector), CARD_TITLE.text.id, "T55");
  document_ = Reopened(document_);
  Settle();
  const host::BaseObject& loaded = *CollectSceneProjectors(document_).at(0);
  EXPECT_EQ(Get(*SlideCardShader(loaded), CARD_TITLE.text), "T55");
}

TEST_F(ProjectorMaterials, ACopyHasItsOwnSlideWithTheSameCard) {
  host::BaseObject& original = AddCustom();
  // The value 77 marks this card, so that the copy's card can be told from one made afresh.
  Set(*SlideCardShader(original), CARD_GRID_STEP, 77);
  document_->SetActiveObject(&original);
  host::DuplicateSelection(*document_);
  host::BaseObject& copy = *document_->GetActiveObject();
  // Sets the flag on the copy alone. If both projectors shared one material, the original's
  // luminance would go off too.
  SetProjectorFlag(&copy, PROJECTOR_KEEPS_LIGHT, true);
  SyncSlideMaterialState(&copy);
  Settle();

  EXPECT_EQ(MaterialsNamed(*document_, "Diapositive_").size(), 2u);
  EXPECT_EQ(Get(*SlideCardShader(copy), CARD_GRID_STEP), 77);
  EXPECT_EQ(SlideTestPatternShader(SlideOf(copy)), SlideCardShader(copy));
  EXPECT_TRUE(SlideOf(original)->GetChannelState(host::CHANNEL_LUMINANCE));
  EXPECT_FALSE(SlideOf(copy)->GetChannelState(host::CHANNEL_LUMINANCE));
}

TEST_F(ProjectorMaterials, ACopyBringsItsCardIntoAnotherDocument) {
  host::BaseObject& original = AddModel("O12W", "FO-135");
  const auto edit_card = [&](std::int32_t id, const host::GeData& value) {
    host::EditParameter(*document_, original, CardParameterId(id), value);
  };
  // These two edits go through the projector's own parameters, while the secondary text below is
  // typed on the shader itself. Both kinds have to survive the copy.
  edit_card(CARD_TEXTS[0].text.id, "CREW: MIA");
  edit_card(CARD_GRID_STEP.id, 50);
  host::EditParameter(*document_, *SlideCardShader(original), CARD_SECONDARY.text.id, "Stage");
  document_->SetActiveObject(&original);
  host::CopiedObjects copied = host::CopySelection(*document_);

  // The source document is closed before the paste, so nothing can be fetched from it. The second
  // round pastes a copy of the pasted projector, which shows that the card also survives being
  // handed on.
  for (int i = 0; i < 2; ++i) {
    host::CloseDocument(document_);
    document_ = host::InsertDocument(host::BaseDocument::Alloc());
    host::SetActiveDocument(document_);
    host::Paste(*document_, copied);
    Settle();
    host::BaseObject& pasted = *document_->GetActiveObject();
    EXPECT_EQ(Get(pasted, Param<host::String>{CardParameterId(CARD_TEXTS[0].text.id)}),
              "CREW: MIA");
    EXPECT_EQ(Get(pasted, Param<std::int32_t>{CardParameterId(CARD_GRID_STEP.id)}), 50);
    EXPECT_EQ(MaterialsNamed(*document_, "Diapositive_").size(), 1u);

    // A new lens updates the automatic footer, while the typed secondary text stays.
    Edit(pasted, PROJECTOR_LENS, LensId("FO-065"));
    const host::BaseShader& card = *SlideCardShader(pasted);
    EXPECT_EQ(Get(card, CARD_SECONDARY.text), "Stage");
    EXPECT_TRUE(Get(card, CARD_FOOTER.text).Contains("FO-065"));
    copied = host::CopySelection(*document_);
  }
}

TEST_F(ProjectorMaterials, SlidesOfDeletedProjectorsLeaveWithTheirUndo) {
  const auto slides = [this] { return MaterialsNamed(*document_, "Diapositive_").size(); };
  host::BaseObject& wall = *document_->InsertObject(host::BaseObject::Alloc(host::Ocube));
  AddCustom();
  host::BaseObject& tagged = AddCustom();
  host::BaseObject& edited = AddCustom();
  // The wall now wears the slide of a projector that is about to be deleted, so that slide must
  // outlive its projector.
  CreateUvwTextureTag(wall, SlideOf(tagged));
  Set(*SlideCardShader(edited), CARD_GRID_STEP, 77);
  for (host::BaseObject* deleted : {&tagged, &edited}) {
    document_->SetActiveObject(deleted);
    host::DeleteSelection(*document_);
    Settle();
  }
  // All three slides remain: one has its projector, one is on the wall, and the third is needed if
  // the deletion is undone.
  EXPECT_EQ(slides(), 3u);
  ASSERT_TRUE(document_->DoUndo());
  Settle();
  EXPECT_EQ(Get(*SlideCardShader(edited), CARD_GRID_STEP), 77);

  document_->SetActiveObject(&edited);
  host::DeleteSelection(*document_);
  // Nobody's: a template for the next projector.
  host::Owned<host::BaseMaterial> free = host::BaseMaterial::Alloc(host::Mmaterial);
  free->SetName("Diapositive_Matrice_Standard");
  document_->InsertMaterial(std::move(free));
  // Four slides exist at this point with the template. Reopening drops the undo history, and with
  // it the reason to keep the slide of the edited projector, which leaves three.
  document_ = Reopened(document_);
  Settle();
  EXPECT_EQ(slides(), 3u) << "the projector's, the wall's and the template";
  EXPECT_EQ(CollectSceneProjectors(document_).size(), 1u);
}

TEST_F(ProjectorMaterials, EditingTheCardOfACopyBeforeItsFirstEvaluationLeavesTheOriginalAlone) {
  host::BaseObject& original = AddCustom();
  Set(*SlideCardShader(original), CARD_GRID_STEP, 77);
  host::BaseObject& copy = *document_->InsertObject(original.GetClone());
  // No evaluation has run since the clone was inserted, so this write itself has to give the copy
  // a card of its own. Otherwise 33 would land on the original's card.
  copy.SetParameter(CardParameterId(CARD_GRID_STEP.id), 33);
  EXPECT_EQ(Get(*SlideCardShader(copy), CARD_GRID_STEP), 33);
  EXPECT_EQ(Get(*SlideCardShader(original), CARD_GRID_STEP), 77);
}

}  // namespace
}  // namespace kavel

// The hook's jobs, its upkeep of projectors and materials, and the render size.
#include "host/loop/stop_threads.h"
#include "plugin/shaders/shaders.h"
#include "tests/plugin/interaction/mapped_scene.h"
#include "tests/support/reopening.h"

namespace kavel {
namespace {

using Hook = MappedScene;

TEST_F(Hook, JobOfAClosedDocumentLeavesItsSuccessorAlone) {
  AddProjector();
  // The copy is taken with the map camera already in it, and before the pass that queues the job.
  host::Owned<host::BaseDocument> successor = document_->GetClone();
  document_->ExecutePasses();
  ASSERT_EQ(host::GetLoopState().jobs, 1);
  host::CloseDocument(document_);
  document_ = host::InsertDocument(std::move(successor));
  document_->ExecutePasses();  // not yet active
  host::SetActiveDocument(document_);
  EXPECT_EQ(host::GetLoopState().jobs, 1);

  // Takes the map camera out of the successor. The waiting job belongs to the closed document, so
  // the turn that runs it must not make a new camera here. Settle then lets the successor do so
  // for itself.
  document_->GetFirstObject()->GetDown()->Remove();
  host::RunTurn();
  EXPECT_EQ(CountMarked(), 0);
  Settle();
  EXPECT_EQ(CountMarked(), 1);
}

TEST_F(Hook, DocumentLeftWhileItsJobWaitsCatchesUpOnReturn) {
  AddProjector();
  host::BaseObject& wall = AddBox({3000, 0, 600});
  wall.SetRelPos({0, 0, 600});
  // The wall has just moved into the beam. Two passes in a row must share one job and not queue a
  // second.
  document_->ExecutePasses();
  document_->ExecutePasses();
  EXPECT_EQ(host::GetLoopState().jobs, 1);
  // The job is still waiting when another document becomes active, so it must leave the wall
  // without a tag. Coming back has to start the work again, since nothing in the scene changes
  // after that.
  host::SetActiveDocument(host::InsertDocument(host::BaseDocument::Alloc()));
  Settle();
  EXPECT_EQ(ProjectorsOn(wall).size(), 0);
  host::SetActiveDocument(document_);
  Settle();
  EXPECT_EQ(ProjectorsOn(wall).size(), 1);
}

TEST_F(Hook, WorkerCallsOnTheMainThreadOnlyAfterAChange) {
  host::BaseObject& projector = AddProjector();
  host::EvaluateOnWorker(true);
  // Calls from the worker to the main thread show up as stops of all threads, so this count stands
  // in for them. Settling an unchanged scene must add none.
  const int stops = host::CountStopAllThreads();
  Settle();
  EXPECT_EQ(host::CountStopAllThreads(), stops);
  Select(&projector);
  EXPECT_GT(host::CountStopAllThreads(), stops);
  EXPECT_TRUE(Get(projector.Data(), PROJECTOR_KEEPS_LIGHT));
}

TEST_F(Hook, CardShowsEveryNewName) {
  host::BaseObject& projector = AddProjector();
  for (const bool on_worker : {false, true}) {
    host::EvaluateOnWorker(on_worker);
    // The names alternate, so the first name of the second round is a change as well and not a
    // repeat of the last one.
    for (const char* name : {"Left", "Right"}) {
      projector.SetName(name);
      Settle();
      EXPECT_EQ(Get(*SlideCardShader(projector), CARD_TITLE.text), name);
    }
  }
}

TEST_F(Hook, CardFollowsWhateverChangedItsProjector) {
  for (const bool on_worker : {false, true}) {
    host::EvaluateOnWorker(on_worker);
    host::BaseObject& projector = AddModel("H20", "NG-22");
    projector.SetName("Left");
    Type(projector, CalcMode::kWidth, 300);
    host::BaseShader& card = *SlideCardShader(projector);
    // Written on the card itself. It has to survive the new lens, the new model and both undos
    // below, while the other fields follow the projector.
    Set(card, CARD_TITLE.text, "Set on the card");

    // At 20 m the lens NG-22 no longer gives the typed width of 300, so another lens is chosen
    // with no edit of the lens itself. The footer has to follow that too.
    projector.SetRelPos({0, 0, -2000});
    Settle();
    EXPECT_EQ(Get(projector, PROJECTOR_LENS), LensId("NG-42"));
    EXPECT_EQ(Get(card, CARD_FOOTER.text), AutoNameOfContainer(projector.Data()).lens);

    Edit(projector, PROJECTOR_BODY_COLOUR, {1, 0, 0});
    Edit(projector, PROJECTOR_MODEL, ModelId("F52"));
    EXPECT_EQ(Get(card, CARD_WIDTH), 4096);
    // One undo for the model and one for the colour, which brings the card back to 1920 pixels and
    // a white background.
    document_->DoUndo();
    document_->DoUndo();
    Settle();
    EXPECT_EQ(Get(card, CARD_WIDTH), 1920);
    EXPECT_EQ(Get(card, CARD_BACKGROUND_COLOUR), host::Vector(1));
    EXPECT_EQ(Get(card, CARD_TITLE.text), "Set on the card");
  }
}

TEST_F(Hook, ALoadedCardKeepsItsTypedTextsAndFollowsItsLens) {
  const host::BaseObject& typed = AddModel("H20", "NG-42");
  const host::BaseObject& stale = AddModel("H20", "NG-42");
  // Goes through the host's edit, as typing does, and so counts as the user's text. The stale
  // footer below is stored directly and has to give way to the mounted lens.
  host::EditParameter(*document_, *SlideCardShader(typed), CARD_FOOTER.text.id, "Left wing");
  // Read now, because the object goes away with the old document.
  const std::string mounted = AutoNameOfContainer(stale.Data()).lens;
  // As older versions left it.
  Set(*SlideCardShader(stale), CARD_FOOTER.text,
      GetProjectorDatabase()->FindLens(LensId("NG-22"))->Label);
  document_ = Reopened(document_);
  Settle();
  // The cards are compared as a set of texts, as the references from before reopening cannot be
  // used to tell the two apart.
  std::multiset<std::string> footers;
  for (const host::BaseObject& object : SceneWalk(*document_)) {
    if (host::BaseShader* card = SlideCardShader(object)) {
      footers.insert(Get(*card, CARD_FOOTER.text).Utf8());
    }
  }
  EXPECT_EQ(footers, (std::multiset<std::string>{"Left wing", mounted}));
}

TEST_F(Hook, ATypedNameOutlivesTheFirstModel) {
  // Goes through kind, model and lens in the order a user would. The default name gives way to the
  // model's, also with the number that a duplicate gets, but a typed name stays.
  const auto name_after = [&](const host::String& name) {
    host::BaseObject& projector = AddProjector();
    projector.SetName(name);
    Edit(projector, PROJECTOR_KIND, ProjectorKind::kDatabase);
    Edit(projector, PROJECTOR_MODEL, ModelId("H20"));
    Edit(projector, PROJECTOR_LENS, LensId("NG-42"));
    return projector.GetName();
  };
  EXPECT_EQ(name_after("Left"), "Left");
  EXPECT_TRUE(name_after("Custom Projector").Contains("H20 – NG-42"));
  EXPECT_TRUE(name_after("Custom Projector.2").Contains("H20 – NG-42"));
}

TEST_F(Hook, NameFollowsAStoredModel) {
  host::BaseObject& projector = AddModel("H20");
  // Writes straight into the container and not through an edit, so the name has to be brought up
  // to date by the next pass.
  Set(*projector.GetDataInstance(), PROJECTOR_MODEL, ModelId("U9"));
  Settle();
  EXPECT_NE(projector.GetName().Utf8().find("U9"), std::string::npos);
}

TEST_F(Hook, SoloTakesTheOtherCardsOffTheWall) {
  const host::BaseObject& wall = AddBox({0, 0, 600});
  host::BaseObject& solo = AddProjector();
  AddProjector();
  SetProjectorFlag(&solo, MANAGER_SOLO, true);
  Settle();
  EXPECT_EQ(ProjectorsOn(wall), Objects{&solo});
  // With the solo projector gone, nothing holds the other one back and its picture must return.
  solo.Remove();
  Settle();
  EXPECT_EQ(ProjectorsOn(wall).size(), 1);
}

TEST_F(Hook, MaterialsFollowTheGlowAndGoOnceNothingUsesThem) {
  host::BaseObject& projector = AddProjector();
  Prefer(PREFS_BODY_GLOW, 0.77);
  host::BaseMaterial* casing = document_->GetFirstMaterial();
  // Finds the casing by the glow that was just set, which shows at once that the preference
  // reached the material.
  while (casing != nullptr &&
         casing->Data().GetFloat(host::MATERIAL_LUMINANCE_MIX_STRENGTH) != 0.77) {
    casing = casing->GetNext();
  }
  ASSERT_NE(casing, nullptr);

  const host::BaseLink link(casing);
  host::BaseObject& box = AddBox({});
  host::BaseTag* tag = box.MakeTag(host::Ttexture);
  // From here on the box uses the material too, so it must outlive the projector and go only when
  // this link is cleared.
  tag->SetParameter(host::TEXTURETAG_MATERIAL, link);
  projector.Remove();
  Settle();
  EXPECT_NE(link.GetLink(document_), nullptr);
  tag->GetDataInstance()->Remove(host::TEXTURETAG_MATERIAL);  // counts as no change
  Settle();
  EXPECT_EQ(link.GetLink(document_), nullptr);
}

class RenderSize : public MappedScene {
 protected:
  RenderSize() {
    // Differs from the 1 that ExpectSize wants, so settings that were not put back cannot pass for
    // the user's own.
    Settings().SetParameter(host::RDATA_PIXEL_ASPECT, 1.5);
    users_ = Settings().Data();
  }

  host::RenderData& Settings() const { return *document_->GetActiveRenderData(); }
  void LookThrough(const host::BaseObject* camera) {
    View().SetSceneCamera(camera);
    Settle();
  }
  void ExpectSize(std::int32_t width, std::int32_t height) const {
    const host::BaseContainer& data = Settings().Data();
    EXPECT_EQ(data.GetInt32(host::RDATA_XRES), width);
    EXPECT_EQ(data.GetInt32(host::RDATA_YRES), height);
    // The factor 1.0 keeps the division out of integers, where 400 / 300 would be 1.
    EXPECT_EQ(data.GetFloat(host::RDATA_FILM_ASPECT), 1.0 * width / height);
    EXPECT_EQ(data.GetFloat(host::RDATA_PIXEL_ASPECT), 1);
    // The default of -1 makes a missing entry fail, as 0 is the value expected.
    EXPECT_EQ(data.GetInt32(host::RDATA_SIZE_PRESET, -1), 0);
  }

  // A copy of the settings before a projector changed them. Tests compare the whole container with
  // it, so an entry left behind fails as well as a wrong value.
  host::BaseContainer users_;
};

TEST_F(RenderSize, FollowsTheProjectorAndComesBackAfterSavingAndLoading) {
  host::BaseObject& first = AddProjector(400, 300);
  const host::BaseObject& second = AddProjector(640, 400);
  // Looks through the camera in the projector's cache; further down the projector itself serves as
  // the camera. Both must lead to its resolution.
  LookThrough(FindProjectorCamera(first.GetCache()));
  ExpectSize(400, 300);
  Edit(first, CUSTOM_MATRIX_WIDTH, 500);
  ExpectSize(500, 300);
  LookThrough(&second);
  ExpectSize(640, 400);
  ExpectRest();

  document_ = Reopened(document_);
  Settle();
  ExpectSize(640, 400);
  // The user's values have to come back in a document that was saved while the projector's size
  // was in force, so they must have been saved with it.
  LookThrough(nullptr);
  EXPECT_EQ(Settings().Data(), users_);
}

TEST_F(RenderSize, ComesBackInSettingsThatAreNoLongerActive) {
  LookThrough(&AddProjector(400, 300));
  const host::RenderData& old = Settings();
  // Two things have to happen: the old settings get their values back although they are no longer
  // active, and the new ones take the projector's size.
  document_->SetActiveRenderData(document_->InsertRenderData(host::RenderData::Alloc()));
  Settle();
  EXPECT_EQ(old.Data(), users_);
  ExpectSize(400, 300);
}

TEST_F(RenderSize, ComesBackWhenTheProjectorIsDeletedOrAnUndoRevivesItsSize) {
  host::BaseObject& projector = AddProjector(400, 300);
  LookThrough(&projector);
  // Records the settings while they hold the projector's size. The projector is removed without an
  // undo step, so the undo brings back 400 x 300 with no projector to justify it, and the user's
  // values must be restored once more.
  document_->AddUndo(host::UndoKind::kChangeSmall, &Settings());
  projector.Remove();
  Settle();
  EXPECT_EQ(Settings().Data(), users_);
  document_->DoUndo();
  Settle();
  EXPECT_EQ(Settings().Data(), users_);
}

TEST_F(RenderSize, IsLeftAloneForAProjectorWithoutAResolution) {
  host::BaseObject& projector = AddProjector();
  Set(*projector.GetDataInstance(), COMPUTED_MATRIX_WIDTH, 0);
  View().SetSceneCamera(&projector);
  // Leaves out the caches, so that building the projector does not replace the zero stored above.
  document_->ExecutePasses({.caches = false});
  EXPECT_EQ(Settings().Data(), users_);
}

}  // namespace
}  // namespace kavel

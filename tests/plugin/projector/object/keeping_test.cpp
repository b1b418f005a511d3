// A projector keeps its plan in files, in copies, and while the catalogue lacks its model.
#include "engine/catalogue/database_service.h"
#include "engine/update/delta.h"
#include "host/system/faults.h"
#include "plugin/report/scene_capture.h"
#include "tests/plugin/projector/object/beam_scene.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

using Keeping = BeamScene;

// The projector's cached record belongs to one catalogue. After a reset the next pass has to build
// the projector again, although none of its parameters changed.
TEST_F(Keeping, IsBuiltAgainOnceItsRecordComesFromAnotherCatalogue) {
  host::BaseObject& projector = AddModel("H20", "NG-14");
  const int builds = projector.GetEvaluationLog().builds;
  DatabaseService::Instance().Reset();
  // The record is looked up through the projector's own cache before any pass runs. The pass must
  // still notice that the last build used a record from before the reset.
  ProjectorRecordForObject(RecordsOf(&projector)->cache, projector.Data());
  // Two passes tell a single rebuild from an endless one: the first raises the count by one, and
  // the second must leave it there.
  for (int i = 0; i < 2; ++i) {
    document_->ExecutePasses();
    EXPECT_EQ(projector.GetEvaluationLog().builds, builds + 1);
  }
}

// A free projector may still carry an anchor for its lens. After loading, the beam has to start at
// the machine's own matrix, not at the anchor.
TEST_F(Keeping, ADocumentThatAnchorsAFreeLensLoadsWithTheBeamAtTheMachine) {
  host::BaseObject& projector = AddModel("H20", "NG-14", TurnedParent());
  Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
  AimHold& hold = RecordsOf(&projector)->hold;
  // The hold is written straight into the record, so that a free projector gets kTarget together
  // with an anchor. The right side is evaluated before the assignment, so the target keeps its
  // value.
  hold = {.mode = HoldMode::kTarget,
          .target = hold.target,
          .lens_anchor = Cone(projector).world.off,
          .body_offset = {0, 0, 500}};
  // The move parts the machine from the anchor noted above. Without it a beam loaded at the anchor
  // could pass for one loaded at the machine.
  MoveBy(projector, {0, 0, 600});

  const ScratchFolder folder;
  ASSERT_TRUE(host::SaveDocument(*document_, folder.Path() / "scene"));
  const auto loaded = host::LoadDocument(folder.Path() / "scene");
  loaded->ExecutePasses();
  const host::BaseObject& opened = *CollectSceneProjectors(loaded.get()).at(0);
  ExpectNear(opened.GetCache()->GetMg().off, projector.GetCache()->GetMg().off);
  ExpectNear(Cone(opened).world.off, opened.GetCache()->GetMg().off);
}

TEST_F(Keeping, TheBeamSurvivesSavingAndCopyingInEveryHold) {
  host::BaseObject& projector = Skewed(AddModel("H20", "NG-14", TurnedParent()));
  // Measured once for all rounds, so switching the hold must not move the beam either, and small
  // errors cannot add up unnoticed from one round to the next.
  const ProjectorCone before = Cone(projector);
  const ScratchFolder folder;
  for (const HoldMode mode : {HoldMode::kTarget, HoldMode::kAxisCentre, HoldMode::kNone}) {
    SCOPED_TRACE(static_cast<int>(mode));
    Hold(projector, mode);
    ASSERT_TRUE(host::SaveDocument(*document_, folder.Path() / "scene"));
    // The braced list keeps both documents alive until the loop ends. Each gets a pass of its own
    // before its cone is read.
    for (const auto& copy : {host::LoadDocument(folder.Path() / "scene"), document_->GetClone()}) {
      copy->ExecutePasses();
      ExpectSameBeam(Cone(*CollectSceneProjectors(copy.get()).at(0)), before);
    }

    // The duplicate is expected right after the projector in the object list. By the time of
    // DeleteSelection the selection has to be that copy, since the projector itself is used again
    // in the next round.
    document_->SetActiveObject(&projector);
    host::DuplicateSelection(*document_);
    Settle();
    ExpectSameBeam(Cone(*projector.GetNext()), before);
    host::DeleteSelection(*document_);
  }
}

// The host pastes an object with the place that it had below its parent.
TEST_F(Keeping, ACopyOutOfItsParentTakesItsTargetAlong) {
  // This document serves all the rounds, and pasted objects stay in it. That is why the pasted
  // object is later found as the active one and not by its position in the scene.
  const host::Owned<host::BaseDocument> other = host::BaseDocument::Alloc();
  for (const HoldMode mode : {HoldMode::kNone, HoldMode::kTarget, HoldMode::kAxisCentre}) {
    for (const auto& [alone, cut] : {std::pair{true, false}, {true, true}, {false, false}}) {
      SCOPED_TRACE(std::to_string(static_cast<int>(mode)) + (alone ? " alone" : " with its tower") +
                   (cut ? ", cut" : ", copied"));
      host::BaseObject* tower = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
      // The tower is both moved and turned, so a place below it differs from the same numbers in
      // the world, and a mix-up of the two shows.
      tower->SetRelPos({2000, 0, 3000});
      tower->SetRelRot({0.7, 0, 0});
      host::BaseObject& projector = AddModel("C21", {}, tower);
      projector.SetRelPos({0, 600, 0});
      Settle();
      Type(projector, CalcMode::kDistance, 2500);
      Hold(projector, mode);
      const ProjectorCone before = Cone(projector);
      const host::Vector target = Target(projector);
      // An object pasted without its tower keeps its local place, so all of its aim shifts by the
      // inverse of the tower's matrix: a point at 0, 600, 0 below the tower comes to 0, 600, 0 in
      // the world. With the tower along nothing shifts, hence the identity.
      const host::Matrix way = alone ? Inverse(tower->GetMg()) : host::Matrix();

      document_->SetActiveObject(alone ? &projector : tower);
      const host::CopiedObjects copied = host::CopySelection(*document_);
      // The cone, the target and the matrix to compare with are values taken before this point, so
      // nothing below reads the deleted objects.
      if (cut) host::DeleteSelection(*document_);
      for (host::BaseDocument* document : {document_, other.get()}) {
        host::Paste(*document, copied);
        // Settle is not told about the other document, so the pass for the document just pasted
        // into is run explicitly.
        Settle();
        document->ExecutePasses();
        const host::BaseObject* pasted = document->GetActiveObject();
        if (!alone) pasted = pasted->GetDown();
        ExpectNear(Target(*pasted), way * target);
        for (int i = 0; i < 4; ++i) {
          ExpectNear(Corners(Cone(*pasted))[i], way * Corners(before)[i]);
        }
      }
    }
  }
}

// Only the data container reaches the new object, not its matrix. The target and the lens's place
// can therefore come from nowhere but the container.
TEST_F(Keeping, AContainerAloneCarriesTheAim) {
  host::BaseObject& original = AddCustom();
  MoveBy(original, {200, 100, 0});
  Hold(original, HoldMode::kNone);

  host::BaseObject& bare = *document_->InsertObject(host::BaseObject::Alloc(kProjectorObject));
  *bare.GetDataInstance() = original.Data();
  // The checks come after a second round, so an aim that holds for one build and then slips fails
  // too.
  Settle();
  Settle();
  ExpectNear(Target(bare), Target(original));
  ExpectNear(Cone(bare).world.off, {200, 100, 0});
}

TEST_F(Keeping, AnAimThatCannotBeWrittenFailsTheSave) {
  AddCustom();
  const ScratchFolder folder;
  // The fault is armed after the projector has been added, so that it strikes during the save. The
  // failed write has to reach the caller, or a file without its aim would count as saved.
  host::MakeFail(host::Fault::kHyperFileValue, 3);
  EXPECT_FALSE(host::SaveDocument(*document_, folder.Path() / "scene"));
}

// The tests plan with the full catalogue, take the model or its lens away by switching the
// candidate paths, build again, and then switch back to see that the plan is still the same.
class WithoutItsModel : public BeamScene {
 protected:
  struct Plan {
    CalcMode mode;
    double value;
    bool stacked = false;
    bool free = false;
  };

  // The order matters: the stack and the shift are set before the plan's own value is typed, so
  // the value is solved with them in place. The freedom from the target comes last, so the
  // projector is aimed first and then let go.
  host::BaseObject& AddPlanned(const Plan& plan) {
    host::BaseObject& projector = AddModel("H20", "NG-42");
    Type(projector, CalcMode::kDistance, 4000);
    Edit(projector, PROJECTOR_THROW_RATIO, 5.0);
    Edit(projector, STACK_COLUMNS, 2);
    Edit(projector, STACK_ENABLED, plan.stacked);
    Edit(projector, STACK_GAP, 30.0);
    Edit(projector, PROJECTOR_SHIFT_V, 0.5);
    Type(projector, plan.mode, plan.value);
    Edit(projector, PROJECTOR_FREE_FROM_TARGET, plan.free);
    return projector;
  }

  // Loads the scene with its one projector, and builds that several times.
  host::Owned<host::BaseDocument> Open() const {
    host::Owned<host::BaseDocument> document = host::LoadDocument(scene_);
    // An unchanged projector is not built again, so each round marks it dirty. A plan that drifts
    // a little with every build shows after three.
    for (int i = 0; i < 3; ++i) {
      ProjectorIn(*document).SetDirty(host::DIRTYFLAGS_DATA);
      document->ExecutePasses();
    }
    return document;
  }

  // It takes the first projector found, so a document should hold just one. The tests remove
  // theirs at the end of each round for that reason.
  static host::BaseObject& ProjectorIn(host::BaseDocument& document) {
    return *CollectSceneProjectors(&document).at(0);
  }

  static void ClickModeTab(host::BaseDocument& document, CalcMode mode) {
    host::BaseObject& projector = ProjectorIn(document);
    // The block is copied and only its mode replaced, so the figures go back as they were, as with
    // a click that types nothing.
    CalcBlockData block = *Get(projector.Data(), PROJECTOR_CALC_BLOCK);
    block.mode = mode;
    host::EditParameter(document, projector, PROJECTOR_CALC_BLOCK.id,
                        host::MakeCustomData(PROJECTOR_CALC_BLOCK.type, block));
    document.ExecutePasses();
  }

  const ScratchFolder folder_;
  // Built from folder_, which therefore has to be declared before it.
  const std::filesystem::path scene_ = folder_.Path() / "scene";
  // Read when the fixture is constructed, before a test replaces the paths, so that the full
  // catalogue can be put back later.
  const std::vector<std::filesystem::path> catalogue_ =
      DatabaseService::Instance().CandidatePaths();
};

TEST_F(WithoutItsModel, APlanSurvivesBeingOpenedAndSaved) {
  for (const Plan& plan :
       {Plan{.mode = CalcMode::kDistance, .value = 4000},
        {.mode = CalcMode::kDistance, .value = 4000, .stacked = true, .free = true},
        {.mode = CalcMode::kWidth, .value = 850, .stacked = true},
        {.mode = CalcMode::kWidth, .value = 300},
        {.mode = CalcMode::kPixel, .value = 4.3, .stacked = true},
        {.mode = CalcMode::kPixel, .value = 4.3, .free = true},
        {.mode = CalcMode::kLux, .value = 700, .stacked = true},
        {.mode = CalcMode::kLux, .value = 700, .free = true}}) {
    SCOPED_TRACE(std::to_string(static_cast<int>(plan.mode)) + (plan.free ? " free" : " aimed"));
    host::BaseObject& projector = AddPlanned(plan);
    const host::BaseContainer& data = projector.Data();
    const ProjectorCone before = Cone(projector);
    ASSERT_TRUE(host::SaveDocument(*document_, scene_));

    DatabaseService::Instance().SetCandidatePaths({});
    const auto without = Open();
    // The plan's own mode comes last, so the document is saved under the tab it was opened with,
    // after visits to tabs whose figures depend on the model.
    for (const CalcMode tab : {CalcMode::kPixel, CalcMode::kLux, plan.mode}) {
      ClickModeTab(*without, tab);
    }
    const ProjectorCone kept = Cone(ProjectorIn(*without));
    ExpectNear(kept.world.off, before.world.off);
    EXPECT_NEAR(kept.sw, before.sw, kClose);
    EXPECT_NEAR(kept.d_scr, before.d_scr, kClose);
    // Saved before the manager's edit, so the width of 700 stays out of the file that is opened
    // next.
    ASSERT_TRUE(host::SaveDocument(*without, scene_));
    ASSERT_TRUE(ApplyManagerEdit(&ProjectorIn(*without), 700));
    EXPECT_NEAR(Cone(ProjectorIn(*without)).sw, 700, kClose);

    DatabaseService::Instance().SetCandidatePaths(catalogue_);
    // This file was written while the model was missing, so the plan has now passed through a load
    // and a save without it. Only here is the whole beam compared, with its lumens.
    const auto with = Open();
    const host::BaseObject& back = ProjectorIn(*with);
    ExpectSameBeam(Cone(back), before);
    EXPECT_NEAR(Cone(back).lumens, before.lumens, kClose);
    for (const Param<double>& param :
         {STACK_GAP, PROJECTOR_PIXEL_SIZE, PROJECTOR_LUX, CUSTOM_THROW_RATIO_MAX}) {
      EXPECT_NEAR(Get(back.Data(), param), Get(data, param), kClose) << param.id;
    }
    EXPECT_EQ(Get(back.Data(), PROJECTOR_LENS), Get(data, PROJECTOR_LENS));
    projector.Remove();
  }
}

TEST_F(WithoutItsModel, TheFiguresFollowThePicture) {
  for (const CalcMode tab : {CalcMode::kWidth, CalcMode::kPixel, CalcMode::kLux}) {
    SCOPED_TRACE(static_cast<int>(tab));
    host::BaseObject& projector =
        AddPlanned({.mode = CalcMode::kDistance, .value = 4000, .stacked = true});
    DatabaseService::Instance().SetCandidatePaths({});
    Type(projector, CalcMode::kWidth, 700);
    ClickModeTab(*document_, tab);
    // A copy, because the same projector is built again below and its container then changes.
    const host::BaseContainer without = projector.Data();

    DatabaseService::Instance().SetCandidatePaths(catalogue_);
    projector.SetDirty(host::DIRTYFLAGS_DATA);
    Settle();
    const host::BaseContainer& with = projector.Data();
    // Under the pixel and lux tabs the width is solved from another figure. It comes out at 700
    // only if that figure followed the width while the model was missing.
    EXPECT_NEAR(Get(with, PROJECTOR_WIDTH), 700, kClose);
    for (const Param<double>& figure :
         {PROJECTOR_IMAGE_HEIGHT, PROJECTOR_PIXEL_SIZE, PROJECTOR_LUX}) {
      EXPECT_NEAR(Get(without, figure), Get(with, figure), kClose) << figure.id;
    }
    EXPECT_NEAR(Get(without, PROJECTOR_CALC_BLOCK)->sh_cm, Get(with, PROJECTOR_IMAGE_HEIGHT),
                kClose);
    projector.Remove();
  }
}

// The update that docs/updates.md shows as an example.
TEST_F(WithoutItsModel, APlanSurvivesAnUpdateThatTakesItsLensOrModelOff) {
  const std::filesystem::path updated = folder_.Path() / "updated.db";
  const std::string model = std::to_string(ModelId("H20"));
  for (const bool only_lens : {true, false}) {
    for (const Plan& plan : {Plan{.mode = CalcMode::kWidth, .value = 700},
                             {.mode = CalcMode::kLux, .value = 700, .stacked = true},
                             {.mode = CalcMode::kDistance, .value = 4000, .free = true}}) {
      SCOPED_TRACE(std::to_string(static_cast<int>(plan.mode)) + (only_lens ? " lens" : " model"));
      host::BaseObject& projector = AddPlanned(plan);
      // The stacked plan doubles as the one with a locked lens, so both states of the lock are
      // covered.
      Edit(projector, PROJECTOR_LENS_LOCKED, plan.stacked);
      // Read after the plan was solved, so that the update removes the very lens that is mounted.
      const std::string lens = std::to_string(Get(projector.Data(), PROJECTOR_LENS));
      const ProjectorCone before = Cone(projector);
      const host::BaseContainer data = projector.Data();

      // Each round starts from a fresh copy of the full catalogue, so deletions do not add up and
      // the original file is not written to.
      std::filesystem::copy_file(catalogue_.front(), updated,
                                 std::filesystem::copy_options::overwrite_existing);
      // The two branches complete one JSON text: delete_relation with the ids of model and lens,
      // or delete_projector with the model's id alone. The closing brackets are shared.
      ApplyDelta(
          R"({"changes": [{"op": "delete_)" +
              (only_lens ? R"(relation", "row": {"id_projo": )" + model + R"(, "id_lens": )" + lens
                         : R"(projector", "row": {"id_projector": )" + model) +
              "}}]}",
          updated);
      DatabaseService::Instance().SetCandidatePaths({updated});
      for (int builds = 0; builds < 3; ++builds) {
        projector.SetDirty(host::DIRTYFLAGS_DATA);
        Settle();
      }
      const ProjectorCone kept = Cone(projector);
      // The point compared is the one on the beam's axis at the picture's distance. The picture
      // has to stay, while the lens's own place is compared only once the catalogue is back.
      ExpectNear(kept.world * host::Vector(0, 0, -kept.d_scr),
                 before.world * host::Vector(0, 0, -before.d_scr));
      EXPECT_NEAR(kept.sw, before.sw, kClose);
      EXPECT_NEAR(kept.h, before.h, kClose);
      EXPECT_NEAR(kept.v, before.v, kClose);
      // The data keeps the lens's id so that the plan can return, although the status is Unknown
      // and the report leaves the lens's name empty.
      EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), Get(data, PROJECTOR_LENS));
      EXPECT_NEAR(Get(projector.Data(), PROJECTOR_LUX), Get(data, PROJECTOR_LUX), kClose);
      EXPECT_EQ(Get(projector.Data(), SUMMARY_STATUS), "Unknown");
      EXPECT_EQ(CaptureReportScene(*document_).projectors.back().lens, "");
      // Only here is the model still known, so another lens can be mounted. One undo has to bring
      // back the plan with the lens that the catalogue no longer lists for it.
      if (only_lens) {
        Edit(projector, PROJECTOR_LENS, LensId("NG-14"));
        EXPECT_LT(Cone(projector).tr, 2.31);
        EXPECT_EQ(Get(projector.Data(), SUMMARY_STATUS), "Feasible");
        ASSERT_TRUE(document_->DoUndo());
        Settle();
        ExpectSameBeam(Cone(projector), before);
      }

      DatabaseService::Instance().SetCandidatePaths(catalogue_);
      projector.SetDirty(host::DIRTYFLAGS_DATA);
      Settle();
      ExpectSameBeam(Cone(projector), before);
      EXPECT_EQ(Get(projector.Data(), SUMMARY_STATUS), "Feasible");
      projector.Remove();
    }
  }
}

}  // namespace
}  // namespace kavel

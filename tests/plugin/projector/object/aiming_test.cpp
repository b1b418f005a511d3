// Where a projector's beam goes as the user moves, holds, types, saves and copies it.
#include <numbers>

#include "engine/catalogue/database_service.h"
#include "host/system/faults.h"
#include "plugin/base/preference_store.h"
#include "plugin/base/undo_step.h"
#include "plugin/projector/placement/hold_modes.h"
#include "tests/support/projector_scene.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

constexpr double kClose = 1e-6;

void ExpectNear(const host::Vector& a, const host::Vector& b, double tolerance = kClose) {
  EXPECT_LE(Length(a - b), tolerance)
      << a.x << " " << a.y << " " << a.z << " is not " << b.x << " " << b.y << " " << b.z;
}

class Aiming : public ProjectorScene {
 protected:
  host::BaseObject* TurnedParent() {
    host::BaseObject* parent = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
    parent->SetRelPos({120, 300, -80});
    parent->SetRelRot({0.7, -0.3, 0.2});
    return parent;
  }

  // Shifted and banked, so that no symmetry hides a fault.
  host::BaseObject& Skewed(host::BaseObject& projector) {
    Edit(projector, PROJECTOR_SHIFT_H, 0.1);
    Edit(projector, PROJECTOR_SHIFT_V, 0.3);
    Edit(projector, PROJECTOR_BANK, 0.4);
    return projector;
  }

  void Hold(host::BaseObject& projector, HoldMode mode) {
    SetAxisHoldMode(PlacementOf(projector, *RecordsOf(&projector)), mode);
    projector.SetDirty(host::DIRTYFLAGS_DATA);
    Settle();
  }

  void MoveBy(host::BaseObject& projector, const host::Vector& move) {
    projector.SetAbsPos(projector.GetMg().off + move);
    Settle();
  }

  static host::Vector Target(const host::BaseObject& projector) {
    return ScreenCentreOfGenerator(&projector).value();
  }

  static void ExpectSameBeam(const ProjectorCone& a, const ProjectorCone& b) {
    ExpectNear(a.world.off, b.world.off);
    for (int i = 0; i < 4; ++i) ExpectNear(Corners(a)[i], Corners(b)[i]);
  }

  static void ExpectAxisMeetsTarget(const host::BaseObject& projector) {
    const ProjectorCone cone = Cone(projector);
    ExpectNear(cone.world.off - cone.world.v3 * cone.d_scr, Target(projector));
  }

  // The figures that the user reads agree with each other and with the scene.
  static void ExpectConsistentFigures(const host::BaseObject& projector) {
    const host::BaseContainer& data = projector.Data();
    const double distance = Cone(projector).d_scr;
    EXPECT_NEAR(Get(data, PROJECTOR_WIDTH) * Get(data, PROJECTOR_THROW_RATIO), distance, kClose);
    EXPECT_NEAR(Get(data, PROJECTOR_DISTANCE), distance, kClose);
    EXPECT_NEAR(Get(data, PROJECTOR_CALC_BLOCK)->l_cm, distance, kClose);
    EXPECT_NEAR(Get(data, PROJECTOR_CALC_BLOCK)->sw_cm, Get(data, PROJECTOR_WIDTH), kClose);
  }
};

TEST_F(Aiming, ANewProjectorThrowsAlongZ) {
  const host::BaseObject& projector = AddCustom();
  const ProjectorCone cone = Cone(projector);
  ExpectNear(cone.world.off, {});
  ExpectNear(Corners(cone)[0], {-312.5, 312.5 * 1080 / 1920, 500});
  EXPECT_EQ(cone.lumens, 5000);
  EXPECT_NEAR(cone.aperture, 16, kClose);
  ExpectConsistentFigures(projector);
}

TEST_F(Aiming, ATypedDistanceMovesTheLensAlongTheAxis) {
  for (host::BaseObject* projector :
       {&AddCustom(TurnedParent()), &AddModel("H20", "NG-14", TurnedParent())}) {
    HoldAxisMode6(&Skewed(*projector));
    Settle();
    const ProjectorCone before = Cone(*projector);
    const host::Vector target = Target(*projector);

    Type(*projector, CalcMode::kDistance, 1234);
    ExpectNear(Target(*projector), target);
    ExpectNear(Cone(*projector).world.off, target + before.world.v3 * 1234);
    ExpectConsistentFigures(*projector);

    ASSERT_TRUE(document_->DoUndo());
    Settle();
    ExpectSameBeam(Cone(*projector), before);
  }
}

TEST_F(Aiming, WhatFollowsAMoveDependsOnTheHold) {
  struct Case {
    HoldMode mode;
    bool lens_moves;
    bool target_moves;
  };
  const host::Vector move = {90, -40, 150};
  for (const Case& c : {Case{HoldMode::kNone, true, false}, Case{HoldMode::kTarget, false, true},
                        Case{HoldMode::kAxisCentre, true, true}}) {
    SCOPED_TRACE(static_cast<int>(c.mode));
    host::BaseObject& projector = AddModel("H20", "NG-14", TurnedParent());
    Hold(projector, c.mode);
    const host::Vector lens = Cone(projector).world.off;
    const host::Vector target = Target(projector);

    MoveBy(projector, move);
    ExpectNear(Cone(projector).world.off, lens + move * c.lens_moves);
    ExpectNear(Target(projector), target + move * c.target_moves);
    ExpectAxisMeetsTarget(projector);
    ExpectConsistentFigures(projector);
    EXPECT_NEAR(Cone(projector).world.v1.y, 0, kClose) << "the picture stays level";
  }
}

TEST_F(Aiming, GoesAlongWithItsParentAndBack) {
  struct Case {
    HoldMode mode;
    host::Vector move;
    host::Vector turn;
    bool target_moves = true;
  };
  const host::Vector lift = {0, 200, 0};
  const host::Vector quarter = {std::numbers::pi / 2, 0.2, 0};
  for (const Case& c :
       {Case{HoldMode::kNone, lift, {}, false}, Case{HoldMode::kTarget, lift, {}},
        Case{HoldMode::kAxisCentre, lift, {}}, Case{HoldMode::kNone, {}, quarter},
        Case{HoldMode::kTarget, {}, quarter}, Case{HoldMode::kAxisCentre, lift, quarter}}) {
    SCOPED_TRACE(static_cast<int>(c.mode));
    host::BaseObject* parent = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
    host::BaseObject& projector = AddModel("C21", {}, parent);
    projector.SetRelPos({500, 0, 0});
    Settle();
    Type(projector, CalcMode::kDistance, 1500);
    Hold(projector, c.mode);
    const ProjectorCone before = Cone(projector);
    const host::Vector target = Target(projector);
    const host::Matrix old_place = parent->GetMg();
    const auto expect_carried = [&] {
      const host::Matrix way = parent->GetMg() * Inverse(old_place);
      ExpectNear(Cone(projector).world.off, way * before.world.off);
      ExpectNear(Target(projector), c.target_moves ? way * target : target);
      ExpectAxisMeetsTarget(projector);
      ExpectConsistentFigures(projector);
    };

    for (const bool edited_since : {false, true}) {
      UndoStep(*document_).Change(*parent);
      parent->SetRelPos(c.move);
      parent->SetRelRot(c.turn);
      Settle();
      expect_carried();
      if (edited_since) {
        Edit(projector, PROJECTOR_SHIFT_V, 0.1);
        ASSERT_TRUE(document_->DoUndo());
      }
      ASSERT_TRUE(document_->DoUndo());
      Settle();
      expect_carried();
      ExpectSameBeam(Cone(projector), before);
    }
  }
}

TEST_F(Aiming, StaysWhereItIsWhenOnlyItsParentChanges) {
  host::BaseObject& projector = AddModel("H20", "NG-14", TurnedParent());
  Hold(projector, HoldMode::kTarget);
  const ProjectorCone before = Cone(projector);
  const host::Matrix world = projector.GetMg();
  const auto expect_still = [&] {
    projector.SetMg(world);
    Settle();
    ExpectSameBeam(Cone(projector), before);
  };
  projector.GetUp()->SetRelPos({50, 0, 0});
  projector.GetUp()->SetRelRot({1, 0, 0});
  expect_still();
  host::BaseObject* other = TurnedParent();
  document_->InsertObject(projector.Remove(), other);
  expect_still();

  other->SetRelPos(other->GetMg().off + host::Vector(0, 100, 0));
  Settle();
  ExpectNear(Cone(projector).world.off, before.world.off + host::Vector(0, 100, 0));
}

TEST_F(Aiming, TurningTheObjectTakesTheTargetAlong) {
  host::BaseObject& projector = AddCustom();
  projector.SetRelRot({std::numbers::pi / 2, 0, 0});
  Settle();
  ExpectNear(Target(projector), projector.GetMg().v3 * 500);
  EXPECT_NEAR(std::abs(Target(projector).x), 500, kClose);
}

TEST_F(Aiming, EachModeKeepsTheValueThatWasTyped) {
  host::BaseObject& projector = AddModel("H20", "NG-14");
  Type(projector, CalcMode::kDistance, 2000);

  Type(projector, CalcMode::kWidth, 700);
  EXPECT_NEAR(Cone(projector).sw, 700, kClose);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-22"));
  ExpectConsistentFigures(projector);

  Type(projector, CalcMode::kPixel, 5);
  EXPECT_NEAR(Cone(projector).sw, 1920 * 0.5, kClose);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-14"));
  ExpectConsistentFigures(projector);

  Type(projector, CalcMode::kLux, 2000);
  const ProjectorCone cone = Cone(projector);
  EXPECT_NEAR(IlluminanceAtPoint(cone, Target(projector)).value().lux, 2000, 2);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-42"));
  ExpectAxisMeetsTarget(projector);
  ExpectConsistentFigures(projector);
}

TEST_F(Aiming, TheLensFollowsEveryChangeOfTheSolvedWidth) {
  const auto at_20_metres = [&]() -> host::BaseObject& {
    host::BaseObject& projector = AddModel("H20", "NG-14");
    Type(projector, CalcMode::kDistance, 2000);
    Type(projector, CalcMode::kWidth, 1200);
    EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-14"));
    return projector;
  };
  const auto expect_lens = [&](const host::BaseObject& projector, const char* lens) {
    Settle();
    EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId(lens)) << lens;
    EXPECT_TRUE(projector.GetName().Contains(lens)) << projector.GetName().Utf8();
    ExpectConsistentFigures(projector);
  };

  host::BaseObject& managed = at_20_metres();
  ASSERT_TRUE(ApplyManagerEdit(&managed, 700));
  expect_lens(managed, "NG-22");

  host::BaseObject& unlocked = at_20_metres();
  Edit(unlocked, PROJECTOR_LENS_LOCKED, true);
  Type(unlocked, CalcMode::kWidth, 700);
  Edit(unlocked, PROJECTOR_LENS_LOCKED, false);
  expect_lens(unlocked, "NG-22");

  // Two machines give the same illuminance on a wider picture.
  host::BaseObject& stacked = at_20_metres();
  Type(stacked, CalcMode::kLux, 500);
  expect_lens(stacked, "NG-22");
  Edit(stacked, STACK_ENABLED, true);
  expect_lens(stacked, "NG-14");

  // No lens gives 1 m at 20 m; at 3 m one does.
  host::BaseObject& moved = at_20_metres();
  Type(moved, CalcMode::kWidth, 100);
  MoveBy(moved, Target(moved) - host::Vector(0, 0, 300) - moved.GetMg().off);
  expect_lens(moved, "NG-22");
}

TEST_F(Aiming, ANewModelAndTheAutomaticLensGiveTheRatioShown) {
  host::BaseObject& projector = AddModel("H20", "NG-14");
  Type(projector, CalcMode::kDistance, 2000);
  Type(projector, CalcMode::kWidth, 700);
  const ProjectorCone before = Cone(projector);
  const auto expect_lens = [&](const char* lens) {
    EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId(lens));
    EXPECT_TRUE(projector.GetName().Contains(lens)) << projector.GetName().Utf8();
    ExpectNear(Cone(projector).world.off, before.world.off);
    EXPECT_NEAR(Cone(projector).sw, 700, kClose);
  };
  Edit(projector, PROJECTOR_LENS, 0);
  expect_lens("NG-22");

  Edit(projector, PROJECTOR_MODEL, ModelId("O17"));
  expect_lens("FO-190");

  // As the configuration panel does.
  host::BaseContainer unchanged = projector.Data();
  Set(*projector.GetDataInstance(), PROJECTOR_MODEL, ModelId("H20"));
  projector.Message(MSG_PROJECTOR_RECONFIGURED, &unchanged);
  Settle();
  expect_lens("NG-22");
}

// For a picture of 50 cm the NG-22 reaches to 198 cm, and the NG-42, which is 9 cm longer, starts
// at 205.5 cm.
TEST_F(Aiming, ANewLensDoesNotSlideBackIntoTheRangeOfTheOldOne) {
  for (const HoldMode mode : {HoldMode::kTarget, HoldMode::kNone}) {
    SCOPED_TRACE(static_cast<int>(mode));
    host::BaseObject& projector = AddModel("H20", "NG-22");
    Type(projector, CalcMode::kDistance, mode == HoldMode::kTarget ? 191 : 206);
    Type(projector, CalcMode::kWidth, 50);
    if (mode == HoldMode::kTarget) {
      Hold(projector, mode);
      projector.SetAbsPos(projector.GetMg().off + host::Vector(0, 0, 15));
      document_->ExecutePasses();
    }
    EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-42"));
    EXPECT_TRUE(projector.GetName().Contains("NG-42")) << projector.GetName().Utf8();
    EXPECT_NEAR(Cone(projector).tr, 4.12, kClose);
    ExpectConsistentFigures(projector);
  }
}

// With the 12 % that the NG-14 loses, this illuminance needs a ratio of the NG-22. Without that
// loss it needs one of the NG-14.
TEST_F(Aiming, AnIlluminanceBetweenTwoLensesStopsAtTheEndOfOne) {
  StoreTypedPreference(PREFS_LENS_LOSS, true);
  host::BaseObject& projector = AddModel("H20", "NG-14");
  Type(projector, CalcMode::kDistance, 2000);
  const double metres = 20 / 2.185;
  Type(projector, CalcMode::kLux, 20000 / (metres * metres * Cone(projector).aspect));
  const std::int32_t lens = Get(projector.Data(), PROJECTOR_LENS);
  for (int builds = 0; builds < 2; ++builds) {
    EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), lens);
    EXPECT_NEAR(Cone(projector).tr, lens == LensId("NG-14") ? 2.295 : 2.195, 1e-3);
    ExpectConsistentFigures(projector);
    projector.SetDirty(host::DIRTYFLAGS_DATA);
    document_->ExecutePasses();
  }
}

TEST_F(Aiming, ARoundingErrorAtTheEndOfItsRangeKeepsTheLens) {
  host::BaseObject& projector = AddModel("H20", "NG-22");
  Type(projector, CalcMode::kDistance, 2000);
  // The NG-14 gives this width too.
  Type(projector, CalcMode::kWidth, (2000 + 4.5) / 2.2 + 1e-9);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-22"));
}

TEST_F(Aiming, ALockedLensAtTheEndOfItsRangeIsFeasible) {
  host::BaseObject& projector = AddModel("H20", "NG-14");
  Edit(projector, PROJECTOR_LENS_LOCKED, true);
  Type(projector, CalcMode::kDistance, 300);
  Type(projector, CalcMode::kWidth, 3000);
  EXPECT_NEAR(Cone(projector).sw, (300 + 4.5) / 1.42, 0.1);
  EXPECT_EQ(Get(projector.Data(), SUMMARY_STATUS), "Feasible");

  Type(projector, CalcMode::kDistance, 60);
  Type(projector, CalcMode::kWidth, 10);
  EXPECT_GT(Cone(projector).sw, 20);
  EXPECT_EQ(Get(projector.Data(), SUMMARY_STATUS), "Feasible");
}

TEST_F(Aiming, IsBuiltAgainOnceItsRecordComesFromAnotherCatalogue) {
  host::BaseObject& projector = AddModel("H20", "NG-14");
  const int builds = projector.GetEvaluationLog().builds;
  DatabaseService::Instance().Reset();
  ProjectorRecordForObject(RecordsOf(&projector)->cache, projector.Data());
  for (int i = 0; i < 2; ++i) {
    document_->ExecutePasses();
    EXPECT_EQ(projector.GetEvaluationLog().builds, builds + 1);
  }
}

TEST_F(Aiming, AProjectorThatGetsItsFirstModelWhileLockedIsFeasible) {
  host::BaseObject& projector = AddCustom();
  Edit(projector, PROJECTOR_LENS_LOCKED, true);
  host::BaseContainer before = projector.Data();
  Set(*projector.GetDataInstance(), PROJECTOR_KIND, ProjectorKind::kDatabase);
  Set(*projector.GetDataInstance(), PROJECTOR_MODEL, ModelId("H20"));
  projector.Message(MSG_PROJECTOR_RECONFIGURED, &before);
  Settle();
  EXPECT_EQ(Get(projector.Data(), SUMMARY_STATUS), "Feasible");
}

TEST_F(Aiming, AnAnchoredLensSlidesAlongTheAxisWhenAnotherIsMounted) {
  host::BaseObject& projector = AddModel("H20", "NG-14", TurnedParent());
  Hold(projector, HoldMode::kTarget);
  const ProjectorCone before = Cone(projector);
  Edit(projector, PROJECTOR_THROW_RATIO, 3.0);
  ExpectNear(Cone(projector).world.off, before.world.off - before.world.v3 * (22 - 18), 1e-3);
  ExpectConsistentFigures(projector);
}

TEST_F(Aiming, ARatioBeyondTheLensMountsAnotherAndKeepsTheBodyOnItsStand) {
  host::BaseObject& projector = AddModel("H20", "NG-14", TurnedParent());
  projector.SetName("Left " + projector.GetName());
  const host::Vector base = RecordsOf(&projector)->built.placed_base_point.value();
  const host::Vector lens = Cone(projector).world.off;

  Edit(projector, PROJECTOR_THROW_RATIO, 5.0);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-42"));
  EXPECT_TRUE(projector.GetName().Utf8().starts_with("Left Norvessa"));
  EXPECT_TRUE(projector.GetName().Contains("NG-42")) << projector.GetName().Utf8();
  ExpectNear(RecordsOf(&projector)->built.placed_base_point.value(), base, 1e-3);
  EXPECT_NEAR(Length(Cone(projector).world.off - lens), 31 - 18, 1e-3) << "the longer barrel";
  ExpectAxisMeetsTarget(projector);
  ExpectConsistentFigures(projector);

  Edit(projector, PROJECTOR_LENS_LOCKED, true);
  Edit(projector, PROJECTOR_THROW_RATIO, 1.0);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-42"));
  EXPECT_GT(Cone(projector).tr, 4);
}

TEST_F(Aiming, SwitchingHowItIsHeldNeverMovesTheBeam) {
  for (host::BaseObject* projector :
       {&AddCustom(TurnedParent()), &AddModel("H20", "NG-14", TurnedParent())}) {
    MoveBy(Skewed(*projector), {30, 200, -100});
    const ProjectorCone before = Cone(*projector);
    for (const bool free : {true, false}) {
      Edit(*projector, PROJECTOR_FREE_FROM_TARGET, free);
      ExpectSameBeam(Cone(*projector), before);
    }
    for (const HoldMode mode : {HoldMode::kTarget, HoldMode::kAxisCentre, HoldMode::kNone,
                                HoldMode::kBodyCentre, HoldMode::kTarget, HoldMode::kBankDrag}) {
      SCOPED_TRACE(static_cast<int>(mode));
      Hold(*projector, mode);
      ExpectSameBeam(Cone(*projector), before);
    }
  }
}

TEST_F(Aiming, FreeingKeepsThePictureThatALockedLensGaveForARequestBeyondIt) {
  for (const auto& [mode, request] :
       {std::pair{CalcMode::kWidth, 400.0}, {CalcMode::kPixel, 2.0}, {CalcMode::kLux, 2000.0}}) {
    SCOPED_TRACE(static_cast<int>(mode));
    host::BaseObject& projector = AddModel("H20", "NG-14");
    Type(projector, CalcMode::kDistance, 2000);
    Edit(projector, PROJECTOR_LENS_LOCKED, true);
    Type(projector, mode, request);
    const ProjectorCone before = Cone(projector);
    ASSERT_GT(before.sw, 1.5 * Get(projector.Data(), PROJECTOR_CALC_BLOCK)->sw_in_cm);

    for (const bool free : {true, false}) {
      Edit(projector, PROJECTOR_FREE_FROM_TARGET, free);
      // The end of a lens's range depends on the width, and is found to a fraction of a millimetre.
      for (int i = 0; i < 4; ++i) ExpectNear(Corners(Cone(projector))[i], Corners(before)[i], 0.05);
      ExpectConsistentFigures(projector);
    }
  }
}

TEST_F(Aiming, AScaledParentChangesNeitherPictureNorIlluminance) {
  host::BaseObject* parent = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  parent->SetMl({{}, {2, 0, 0}, {0, 2, 0}, {0, 0, 2}});
  host::BaseObject& scaled = AddCustom(parent);
  const ProjectorCone plain = Cone(AddCustom());
  for (const bool free : {false, true}) {
    Edit(scaled, PROJECTOR_FREE_FROM_TARGET, free);
    ExpectSameBeam(Cone(scaled), plain);
    EXPECT_NEAR(IlluminanceAtPoint(Cone(scaled), Target(scaled)).value().lux,
                IlluminanceAtPoint(plain, {0, 0, 500}).value().lux, kClose);
  }
}

// The world matrix of a turned child is then singular only up to rounding.
TEST_F(Aiming, AFlattenedParentLeavesNoBeam) {
  host::BaseObject* parent = TurnedParent();
  host::BaseObject& projector = AddCustom(parent);
  Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
  host::Matrix flat = parent->GetMl();
  flat.v2 = {};
  parent->SetMl(flat);
  for (int step = 1; step <= 10; ++step) {
    projector.SetRelRot({0.3 * step, 0.2 * step, 0.7});
    Settle();
    EXPECT_FALSE(ReadGeneratorLightSource(&projector)) << step;
  }
}

TEST_F(Aiming, AMirroredOrStretchedParentLeavesTheMachineRigid) {
  for (const host::Vector& scale : {host::Vector(-1, 1, 1), host::Vector(3, -1, 0.5)}) {
    host::BaseObject* parent = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
    parent->SetMl({{}, {scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}});
    host::BaseObject& projector = AddCustom(parent);
    Edit(projector, PROJECTOR_BANK, 0.5);
    const ProjectorCone aimed = Cone(projector);
    ExpectNear(aimed.world.v1 * -1.0, {std::cos(0.5), -std::sin(0.5), 0});
    ExpectNear(projector.GetCache()->GetMg().v1, aimed.world.v1);
    Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
    ExpectSameBeam(Cone(projector), aimed);
  }
}

TEST_F(Aiming, StackingAUShapedLensShiftsEachMachineOntoThePicture) {
  host::BaseObject& projector = AddCustom();
  Edit(projector, CUSTOM_LENS_TYPE, kLensBent180);
  const ProjectorCone single = Cone(projector);
  Edit(projector, STACK_ENABLED, true);
  Edit(projector, STACK_COLUMNS, 2);
  ExpectNear(Corners(Cone(projector))[0], Corners(single)[0]);
  const std::vector<StackUnitSnapshot> units = SnapshotProjectorForReport(&projector)->units;
  ASSERT_EQ(units.size(), 4u);
  ExpectNear(units[0].position, {40, 0, 0});
  ExpectNear(units[1].position, {-40, 0, 0});
  EXPECT_GT(units[1].shift_h, 0);
}

TEST_F(Aiming, AFreeProjectorLeavesItsOldTargetBehind) {
  host::BaseObject& projector = AddModel("H20", "NG-14", TurnedParent());
  Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
  MoveBy(projector, {300, 0, 100});
  Type(projector, CalcMode::kDistance, 1800);
  ASSERT_TRUE(ApplyManagerEdit(&projector, 1100));
  Settle();
  const ProjectorCone free = Cone(projector);
  EXPECT_NEAR(free.d_scr, 1800, kClose);
  ExpectAxisMeetsTarget(projector);

  Edit(projector, PROJECTOR_FREE_FROM_TARGET, false);
  ExpectSameBeam(Cone(projector), free);
  ExpectConsistentFigures(projector);
}

TEST_F(Aiming, ADocumentThatAnchorsAFreeLensLoadsWithTheBeamAtTheMachine) {
  host::BaseObject& projector = AddModel("H20", "NG-14", TurnedParent());
  Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
  AimHold& hold = RecordsOf(&projector)->hold;
  hold = {.mode = HoldMode::kTarget,
          .target = hold.target,
          .lens_anchor = Cone(projector).world.off,
          .body_offset = {0, 0, 500}};
  MoveBy(projector, {0, 0, 600});

  const ScratchFolder folder;
  ASSERT_TRUE(host::SaveDocument(*document_, folder.Path() / "scene"));
  const auto loaded = host::LoadDocument(folder.Path() / "scene");
  loaded->ExecutePasses();
  const host::BaseObject& opened = *CollectSceneProjectors(loaded.get()).at(0);
  ExpectNear(opened.GetCache()->GetMg().off, projector.GetCache()->GetMg().off);
  ExpectNear(Cone(opened).world.off, opened.GetCache()->GetMg().off);
}

TEST_F(Aiming, TheBeamSurvivesSavingAndCopyingInEveryHold) {
  host::BaseObject& projector = Skewed(AddModel("H20", "NG-14", TurnedParent()));
  const ProjectorCone before = Cone(projector);
  const ScratchFolder folder;
  for (const HoldMode mode : {HoldMode::kTarget, HoldMode::kAxisCentre, HoldMode::kNone}) {
    SCOPED_TRACE(static_cast<int>(mode));
    Hold(projector, mode);
    ASSERT_TRUE(host::SaveDocument(*document_, folder.Path() / "scene"));
    for (const auto& copy : {host::LoadDocument(folder.Path() / "scene"), document_->GetClone()}) {
      copy->ExecutePasses();
      ExpectSameBeam(Cone(*CollectSceneProjectors(copy.get()).at(0)), before);
    }

    document_->SetActiveObject(&projector);
    host::DuplicateSelection(*document_);
    Settle();
    ExpectSameBeam(Cone(*projector.GetNext()), before);
    host::DeleteSelection(*document_);
  }
}

TEST_F(Aiming, APlanSurvivesBeingOpenedAndSavedWithoutItsModel) {
  const ScratchFolder folder;
  const std::filesystem::path scene = folder.Path() / "scene";
  const std::vector<std::filesystem::path> catalogue = DatabaseService::Instance().CandidatePaths();
  const auto open = [&] {
    host::Owned<host::BaseDocument> document = host::LoadDocument(scene);
    for (int i = 0; i < 3; ++i) {
      CollectSceneProjectors(document.get()).at(0)->SetDirty(host::DIRTYFLAGS_DATA);
      document->ExecutePasses();
    }
    return document;
  };
  for (const auto& [mode, value, stacked, free] :
       {std::tuple{CalcMode::kDistance, 4000.0, false, false},
        {CalcMode::kDistance, 4000.0, true, true},
        {CalcMode::kWidth, 850.0, true, false},
        {CalcMode::kWidth, 300.0, false, false},
        {CalcMode::kPixel, 4.3, true, false},
        {CalcMode::kPixel, 4.3, false, true},
        {CalcMode::kLux, 700.0, true, false},
        {CalcMode::kLux, 700.0, false, true}}) {
    SCOPED_TRACE(std::to_string(static_cast<int>(mode)) + (free ? " free" : " aimed"));
    host::BaseObject& projector = AddModel("H20", "NG-42");
    Type(projector, CalcMode::kDistance, 4000);
    Edit(projector, PROJECTOR_THROW_RATIO, 5.0);
    Edit(projector, STACK_COLUMNS, 2);
    Edit(projector, STACK_ENABLED, stacked);
    Edit(projector, STACK_GAP, 30.0);
    Edit(projector, PROJECTOR_SHIFT_V, 0.5);
    Type(projector, mode, value);
    Edit(projector, PROJECTOR_FREE_FROM_TARGET, free);
    const host::BaseContainer& plan = projector.Data();
    const ProjectorCone before = Cone(projector);
    ASSERT_TRUE(host::SaveDocument(*document_, scene));

    DatabaseService::Instance().SetCandidatePaths({});
    const auto without = open();
    host::BaseObject& projector_without = *CollectSceneProjectors(without.get()).at(0);
    for (const CalcMode tab : {CalcMode::kPixel, CalcMode::kLux, mode}) {
      CalcBlockData block = *Get(projector_without.Data(), PROJECTOR_CALC_BLOCK);
      block.mode = tab;
      host::EditParameter(*without, projector_without, PROJECTOR_CALC_BLOCK.id,
                          host::MakeCustomData(PROJECTOR_CALC_BLOCK.type, block));
      without->ExecutePasses();
    }
    const ProjectorCone kept = Cone(projector_without);
    ExpectNear(kept.world.off, before.world.off);
    EXPECT_NEAR(kept.sw, before.sw, kClose);
    EXPECT_NEAR(kept.d_scr, before.d_scr, kClose);
    ASSERT_TRUE(host::SaveDocument(*without, scene));
    ASSERT_TRUE(ApplyManagerEdit(&projector_without, 700));
    EXPECT_NEAR(Cone(projector_without).sw, 700, kClose);

    DatabaseService::Instance().SetCandidatePaths(catalogue);
    const auto with = open();
    const host::BaseObject& back = *CollectSceneProjectors(with.get()).at(0);
    ExpectSameBeam(Cone(back), before);
    EXPECT_NEAR(Cone(back).lumens, before.lumens, kClose);
    for (const Param<double>& param :
         {STACK_GAP, PROJECTOR_PIXEL_SIZE, PROJECTOR_LUX, CUSTOM_THROW_RATIO_MAX}) {
      EXPECT_NEAR(Get(back.Data(), param), Get(plan, param), kClose) << param.id;
    }
    EXPECT_EQ(Get(back.Data(), PROJECTOR_LENS), Get(plan, PROJECTOR_LENS));
    projector.Remove();
  }
}

TEST_F(Aiming, TheReportGetsTheAnglesOfTheBeamInEveryHold) {
  constexpr double kDegree = std::numbers::pi / 180;
  host::BaseObject& projector = AddCustom();
  projector.SetRelRot({190 * kDegree, 20 * kDegree, 0});
  Settle();
  Edit(projector, PROJECTOR_BANK, 90 * kDegree);
  const auto angles = [&] {
    const SnapshotAngles read = SnapshotProjectorForReport(&projector).value().units.at(0).angles;
    return host::Vector(read.heading, read.pitch, read.bank);
  };
  const host::Vector aimed = angles();
  ExpectNear({aimed.x, aimed.y, std::abs(aimed.z)}, {-170, 20, 90});
  for (const HoldMode mode : {HoldMode::kTarget, HoldMode::kAxisCentre}) {
    Hold(projector, mode);
    ExpectNear(angles(), aimed);
  }
  // A free projector is turned like any object.
  Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
  const SnapshotAngles own = SnapshotAnglesOf(projector.GetMg());
  ExpectNear({own.heading, own.pitch, own.bank}, aimed);
  ExpectNear(angles(), aimed);
}

TEST_F(Aiming, AContainerAloneCarriesTheAim) {
  host::BaseObject& original = AddCustom();
  MoveBy(original, {200, 100, 0});
  Hold(original, HoldMode::kNone);

  host::BaseObject& bare = *document_->InsertObject(host::BaseObject::Alloc(kProjectorObject));
  *bare.GetDataInstance() = original.Data();
  Settle();
  Settle();
  ExpectNear(Target(bare), Target(original));
  ExpectNear(Cone(bare).world.off, {200, 100, 0});
}

TEST_F(Aiming, AnAimThatCannotBeWrittenFailsTheSave) {
  AddCustom();
  const ScratchFolder folder;
  host::MakeFail(host::Fault::kHyperFileValue, 3);
  EXPECT_FALSE(host::SaveDocument(*document_, folder.Path() / "scene"));
}

TEST_F(Aiming, ASecondRowLeavesPictureAndBottomMachineInPlace) {
  host::BaseObject& projector = AddModel("H20", "NG-14", TurnedParent());
  Type(projector, CalcMode::kDistance, 1500);
  const ProjectorCone single = Cone(projector);

  Edit(projector, STACK_ENABLED, true);
  const ProjectorCone stacked = Cone(projector);
  for (int i = 0; i < 4; ++i) ExpectNear(Corners(stacked)[i], Corners(single)[i]);
  EXPECT_DOUBLE_EQ(stacked.lumens, 2 * single.lumens);

  const ProjectorSnapshot rig = SnapshotProjectorForReport(&projector).value();
  ASSERT_EQ(rig.units.size(), 2);
  ExpectNear(rig.units[0].position, single.world.off);
  ExpectNear(rig.units[1].position, single.world.off + single.world.v2 * rig.vertical_pitch);
  EXPECT_EQ(rig.units[0].shift_v, 0);
  EXPECT_NEAR(rig.units[1].shift_v, -100 * rig.vertical_pitch / (single.sw * single.aspect / 2),
              0.01);
  EXPECT_TRUE(rig.multi && rig.fits && rig.region_has_area);
  EXPECT_TRUE(host::ShownTexts(host::PromptKind::kMessage).empty());
}

TEST_F(Aiming, ACustomFrameGrowsUntilItHoldsTheNewModel) {
  for (const bool in_panel : {false, true}) {
    host::BaseObject& projector = AddModel("A50");
    Edit(projector, PROJECTOR_FRAME_CHOICE, 1);
    Edit(projector, CUSTOM_FRAME_WIDTH, 400);
    Edit(projector, STACK_ENABLED, true);
    const auto pitch = [&] { return SnapshotProjectorForReport(&projector)->vertical_pitch; };
    const double old_pitch = pitch();
    const auto body = [&] { return RecordsOf(&projector)->cache.Current()->BodySize; };
    ASSERT_LT(old_pitch, 30);

    host::BaseContainer before = projector.Data();
    if (in_panel) {
      Set(*projector.GetDataInstance(), PROJECTOR_MODEL, ModelId("Grand G30"));
      projector.Message(MSG_PROJECTOR_RECONFIGURED, &before);
      Settle();
    } else {
      Edit(projector, PROJECTOR_MODEL, ModelId("Grand G30"));
    }
    EXPECT_NEAR(pitch(), 1.2 * body().y, kClose);
    EXPECT_EQ(Get(projector.Data(), CUSTOM_FRAME_WIDTH), 400) << "it holds the body";

    Edit(projector, PROJECTOR_MODEL, ModelId("A50"));
    EXPECT_GT(pitch(), old_pitch);
  }
}

TEST_F(Aiming, AStackBeyondTheLensShiftIsTakenBackWithOneMessage) {
  host::BaseObject& projector = AddCustom();
  Edit(projector, STACK_ENABLED, true);
  // The picture is 351.6 cm high and can be shifted down by half of that: five machines of 40 cm.
  Edit(projector, STACK_ROWS, 30);
  EXPECT_EQ(Get(projector.Data(), STACK_ROWS), 5);
  std::vector<std::string> messages = host::ShownTexts(host::PromptKind::kMessage);
  ASSERT_EQ(messages.size(), 1);
  EXPECT_TRUE(messages[0].starts_with("Cannot add a projector to the stack: its lens shift"));

  Edit(projector, STACK_ENABLED, false);
  Edit(projector, CUSTOM_BODY_HEIGHT, 400.0);
  Edit(projector, STACK_ENABLED, true);
  EXPECT_FALSE(Get(projector.Data(), STACK_ENABLED));
  messages = host::ShownTexts(host::PromptKind::kMessage);
  ASSERT_EQ(messages.size(), 2);
  EXPECT_TRUE(messages[1].starts_with("This projector cannot be stacked as asked: "));
}

TEST_F(Aiming, AGapBeyondTheLensShiftIsNarrowedWithAMessage) {
  host::BaseObject& projector = AddCustom();
  Edit(projector, STACK_ROWS, 1);
  Edit(projector, STACK_COLUMNS, 2);
  Edit(projector, STACK_ENABLED, true);
  Edit(projector, STACK_GAP, 10.0);
  EXPECT_TRUE(host::ShownTexts(host::PromptKind::kMessage).empty());

  // A quarter of 625 cm to either side, less the 80 cm of a body.
  Edit(projector, STACK_GAP, 900.0);
  EXPECT_NEAR(Get(projector.Data(), STACK_GAP), 232.5, 0.11);
  const std::vector<std::string> messages = host::ShownTexts(host::PromptKind::kMessage);
  ASSERT_EQ(messages.size(), 1);
  EXPECT_TRUE(messages[0].starts_with("Horizontal gap limited to 2.32")) << messages[0];
}

TEST_F(Aiming, OnlyALitAndEnabledProjectorWithABeamLightsTheScene) {
  host::BaseObject& projector = AddCustom();
  EXPECT_TRUE(GatherActiveProjectorSource(&projector));
  projector.SetDeformMode(false);
  EXPECT_FALSE(GatherActiveProjectorSource(&projector));
  EXPECT_TRUE(GatherLitProjectorSource(&projector));

  SetProjectorFlag(&AddCustom(), MANAGER_SOLO, true);
  EXPECT_TRUE(ApplySoloMutingInDocument(document_));
  EXPECT_FALSE(ApplySoloMutingInDocument(document_));
  EXPECT_FALSE(GatherLitProjectorSource(&projector));
  EXPECT_TRUE(ReadGeneratorLightSource(&projector));

  projector.SetMl({{}, {}, {0, 1, 0}, {0, 0, 1}});
  EXPECT_FALSE(ReadGeneratorLightSource(&projector)) << "scaled to zero";
  EXPECT_FALSE(ReadGeneratorLightSource(TurnedParent()));
}

}  // namespace
}  // namespace kavel

// Where a projector's beam goes as the user moves, turns and holds it.
#include <functional>
#include <numbers>

#include "plugin/base/undo_step.h"
#include "tests/plugin/projector/object/beam_scene.h"

namespace kavel {
namespace {

using Aiming = BeamScene;

TEST_F(Aiming, ANewProjectorThrowsAlongZ) {
  const host::BaseObject& projector = AddCustom();
  const ProjectorCone cone = Cone(projector);
  ExpectNear(cone.world.off, {});
  // At a distance of 500 the picture reaches 312.5 to each side, and its half height follows from
  // the 1920 by 1080 matrix: 312.5 * 1080 / 1920 = 175.78125.
  ExpectNear(Corners(cone)[0], {-312.5, 312.5 * 1080 / 1920, 500});
  EXPECT_EQ(cone.lumens, 5000);
  EXPECT_NEAR(cone.aperture, 16, kClose);
  ExpectConsistentFigures(projector);
}

TEST_F(Aiming, ATypedDistanceMovesTheLensAlongTheAxis) {
  // Both projectors are created before the loop starts, so they stand in the document together,
  // each below a turned parent of its own.
  for (host::BaseObject* projector :
       {&AddCustom(TurnedParent()), &AddModel("H20", "NG-14", TurnedParent())}) {
    HoldAxis(&Skewed(*projector), HoldMode::kAxisCentre);
    Settle();
    const ProjectorCone before = Cone(*projector);
    const host::Vector target = Target(*projector);

    Type(*projector, CalcMode::kDistance, 1234);
    ExpectNear(Target(*projector), target);
    // The cone's v3 points against the beam, from the target back to the lens. The new place of
    // the lens is therefore the unmoved target plus 1234 along v3.
    ExpectNear(Cone(*projector).world.off, target + before.world.v3 * 1234);
    ExpectConsistentFigures(*projector);

    ASSERT_TRUE(document_->DoUndo());
    Settle();
    ExpectSameBeam(Cone(*projector), before);
  }
}

// Moving the object moves what the hold names. Without a hold, the lens goes and the target stays;
// with the target held, it is the other way round; with the centre of the axis held, both go
// along.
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
    // The flag acts as a factor of 1 or 0, so an end that must stay is compared with its old
    // place.
    ExpectNear(Cone(projector).world.off, lens + move * c.lens_moves);
    ExpectNear(Target(projector), target + move * c.target_moves);
    ExpectAxisMeetsTarget(projector);
    ExpectConsistentFigures(projector);
    EXPECT_NEAR(Cone(projector).world.v1.y, 0, kClose) << "the picture stays level";
  }
}

TEST_F(Aiming, GoesAlongWithItsParentAndBack) {
  // The target stays behind in one case alone, where nothing is held and the parent is merely
  // lifted. A turn or a scale takes it along in every hold tried here.
  struct Case {
    HoldMode mode;
    host::Vector move;
    host::Vector turn;
    bool target_moves = true;
    host::Vector scale = {1, 1, 1};
  };
  const host::Vector lift = {0, 200, 0};
  const host::Vector quarter = {std::numbers::pi / 2, 0.2, 0};
  for (const Case& c :
       {Case{HoldMode::kNone, lift, {}, false}, Case{HoldMode::kTarget, lift, {}},
        Case{HoldMode::kAxisCentre, lift, {}}, Case{HoldMode::kNone, {}, quarter},
        Case{HoldMode::kTarget, {}, quarter}, Case{HoldMode::kAxisCentre, lift, quarter},
        Case{HoldMode::kNone, lift, {}, true, {-1, 1, 1}},
        Case{HoldMode::kAxisCentre, {}, quarter, true, {-1, 1, 1}},
        Case{HoldMode::kAxisCentre, lift, {}, true, {2.54, 2.54, 2.54}},
        Case{HoldMode::kNone, {}, {}, true, {1, 1, 1.1}},
        Case{HoldMode::kTarget, {}, {0.5, 0, 0}, true, {1.1, -1, 0.8}}}) {
    SCOPED_TRACE(std::to_string(static_cast<int>(c.mode)) + " " + std::to_string(c.scale.x));
    host::BaseObject* parent = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
    host::BaseObject& projector = AddModel("C21", {}, parent);
    projector.SetRelPos({500, 0, 0});
    Settle();
    Type(projector, CalcMode::kDistance, 1500);
    Hold(projector, c.mode);
    const ProjectorCone before = Cone(projector);
    const host::Vector target = Target(projector);
    // Taken before the parent moves, as the starting point for the check below.
    const host::Matrix old_place = parent->GetMg();
    const auto expect_carried = [&] {
      // Leads from the parent's old place to its present one. After the undo it is the identity,
      // so the same check then demands that lens and target are back where they were.
      const host::Matrix way = parent->GetMg() * Inverse(old_place);
      ExpectNear(Cone(projector).world.off, way * before.world.off);
      ExpectNear(Target(projector), c.target_moves ? way * target : target);
      ExpectAxisMeetsTarget(projector);
      ExpectConsistentFigures(projector);
      EXPECT_GT(Cone(projector).world.v2.y, 0) << "upright";
      EXPECT_EQ(Cone(projector).h, before.h);
    };

    // In the second round, an edit of the projector is made and undone between the move and its
    // undo. That must not lose what is needed to bring the beam back.
    for (const bool edited_since : {false, true}) {
      // The temporary step ends with this statement. It has recorded the parent as it was, so the
      // one undo takes back the position, the turn and the scale that follow.
      UndoStep(*document_).Change(*parent);
      parent->SetRelPos(c.move);
      parent->SetRelRot(c.turn);
      const host::Matrix place = parent->GetMl();
      // The scale is put onto the axes after the turn has been set, so it acts along the parent's
      // own turned axes.
      parent->SetMl({place.off, place.v1 * c.scale.x, place.v2 * c.scale.y, place.v3 * c.scale.z});
      Settle();
      expect_carried();
      if (edited_since) {
        Edit(projector, PROJECTOR_SHIFT_V, 0.1);
        // Takes back just the shift. The move of the parent is the next step in the list.
        ASSERT_TRUE(document_->DoUndo());
      }
      ASSERT_TRUE(document_->DoUndo());
      Settle();
      expect_carried();
      ExpectSameBeam(Cone(projector), before);
    }
  }
}

// No lens gives the width, so another one comes nearest as long as the parent is scaled.
TEST_F(Aiming, ComesBackWhenTheScaleOfItsParentIsUndone) {
  for (const host::Vector& scale : {host::Vector(2), host::Vector(0.5, 1, 3)}) {
    for (const HoldMode mode : {HoldMode::kNone, HoldMode::kTarget, HoldMode::kAxisCentre}) {
      SCOPED_TRACE(std::to_string(scale.x) + " in mode " + std::to_string(static_cast<int>(mode)));
      host::BaseObject* parent = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
      parent->SetRelPos({300, 0, 0});
      host::BaseObject& projector = AddModel("K36", {}, parent);
      projector.SetAbsPos({});
      Settle();
      Type(projector, CalcMode::kDistance, 900);
      Type(projector, CalcMode::kWidth, 900);
      Hold(projector, mode);
      const ProjectorCone before = Cone(projector);
      const std::int32_t lens = Get(projector.Data(), PROJECTOR_LENS);
      const host::String name = projector.GetName();

      UndoStep(*document_).Change(*parent);
      // The position repeats the 300 set above, so the axes are the one thing that changes.
      parent->SetMl({{300, 0, 0}, {scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}});
      Settle();
      ExpectAxisMeetsTarget(projector);
      // Another lens has to be mounted while the parent is scaled. Otherwise the return after the
      // undo would prove nothing about the lens.
      EXPECT_NE(Get(projector.Data(), PROJECTOR_LENS), lens);
      ASSERT_TRUE(document_->DoUndo());
      Settle();
      ExpectSameBeam(Cone(projector), before);
      EXPECT_EQ(projector.GetName(), name);
    }
  }
}

// Nearer to the floor another lens is mounted, which shifts less.
TEST_F(Aiming, HasItsLensAndShiftAgainWhenItsTrussReturns) {
  // The size multiplies the places and the picture width alike, so the same situation is tried in
  // a scene eight times as large.
  for (const double size : {1, 8}) {
    host::BaseObject* truss = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
    host::BaseObject& projector = AddModel("C21", {}, truss);
    MoveBy(projector, host::Vector(100, 640, 400) * size);
    Type(projector, CalcMode::kWidth, 500 * size);
    Edit(projector, PROJECTOR_SHIFT_V, -0.8);
    const ProjectorCone before = Cone(projector);
    // What a user may do between the move and its undo: nothing, select the projector, or set its
    // hold again.
    const std::array clicks = {std::function([&] {}),
                               std::function([&] { document_->SetActiveObject(&projector); }),
                               std::function([&] { Hold(projector, HoldMode::kNone); })};
    for (const auto& click : clicks) {
      // One of the clicks selects the projector, so the truss has to be selected again in each
      // round.
      document_->SetActiveObject(truss);
      UndoStep(*document_).Change(*truss);
      truss->SetRelPos(host::Vector(0, -300, 0) * size);
      Settle();
      // Makes sure that the lowered truss did change the beam, since the comparison after the undo
      // would otherwise hold trivially.
      ASSERT_GT(Cone(projector).v, before.v);
      click();
      Settle();
      ASSERT_TRUE(document_->DoUndo());
      Settle();
      ExpectSameBeam(Cone(projector), before);
    }
  }
}

// A steep picture keeps its roll while its truss passes over the target, and has it again when the
// truss is back, whatever its way.
TEST_F(Aiming, TheRollOfASteepPictureDependsOnWhereItsParentStands) {
  host::BaseObject* truss = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  host::BaseObject& projector = AddCustom(truss);
  Hold(projector, HoldMode::kTarget);
  // With the target held, this moves the target and leaves the lens at the origin. The target then
  // lies 340 below and about 224 to the side, so the beam points down by about 57 degrees.
  projector.SetAbsPos({100, -340, 200});
  Settle();
  Hold(projector, HoldMode::kNone);
  const std::array before = Corners(Cone(projector));
  // Returns how well the picture's sideways axis after the move agrees with the one before. 1
  // means no roll, and more than 0.9 means less than about 26 degrees.
  const auto move_truss = [&](const host::Vector& place) {
    const host::Vector right = Normalized(Cone(projector).world.v1);
    truss->SetRelPos(place);
    Settle();
    return Dot(Normalized(Cone(projector).world.v1), right);
  };
  // The second stop, {100, 0, 200}, puts the lens straight above the target, where a level picture
  // has no meaning. The later stops lie on the far side.
  for (const double x : {50.0, 100.0, 150.0, 200.0}) EXPECT_GT(move_truss({x, 0, 2 * x}), 0.9) << x;
  // The roll on this detour is not checked. It is there so that the truss comes home by another
  // way than it left.
  move_truss({-100, 0, 150});
  move_truss({300, 50, -200});
  move_truss({});
  for (int i = 0; i < 4; ++i) ExpectNear(Corners(Cone(projector))[i], before[i]);
}

// A projector below a null object, aiming at the origin.
class BelowATruss : public BeamScene {
 protected:
  // With the target held, the first move puts the target at the origin while the lens stays. With
  // the hold released, the second move takes the lens to the given place and leaves the target
  // there. In the other order, the target would not end at the origin.
  void PlaceLens(const host::Vector& place) {
    Hold(*projector_, HoldMode::kTarget);
    projector_->SetAbsPos({});
    Settle();
    Hold(*projector_, HoldMode::kNone);
    projector_->SetAbsPos(place);
    Settle();
  }

  static void MoveTo(host::BaseObject& truss, const host::Vector& place) {
    truss.SetAbsPos(place);
    Settle();
  }

  static host::Vector Right(const host::BaseObject& projector) {
    // The cone's v1 points to the left of the beam, hence the minus sign.
    return Normalized(-Cone(projector).world.v1);
  }

  host::BaseObject* truss_ = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  // Uses truss_, so it has to be declared after it.
  host::BaseObject* projector_ = &AddCustom(truss_);
};

TEST_F(BelowATruss, ALevelPictureStaysUprightOnTheOtherSideOfItsTarget) {
  PlaceLens({-600, 400, 0});
  // The lens starts at x = -600, so 1200 takes it to the mirrored place at 600. The second way
  // stops 10 short of the point above the target and 20 beyond it, and the third goes to 700 and
  // returns. The truss is not put back in between, so each way starts where the last one ended.
  for (const std::vector<double>& way :
       {std::vector{1200.0}, {590.0, 620.0, 1200.0}, {700.0, 0.0}}) {
    for (const double x : way) MoveTo(*truss_, {x, 0, 0});
    EXPECT_GT(Cone(*projector_).world.v2.y, 0.5) << way.back();
  }
  // The lens is now at x = 320 and 400 above the target, so the beam points down by about 51
  // degrees, against 34 at the start.
  MoveTo(*truss_, {920, 0, 0});
  EXPECT_GT(Cone(*projector_).world.v2.y, 0.5) << "hardly steeper";
}

TEST_F(BelowATruss, ASteepPictureRollsOnFromWhereItWasAndBackAsItCame) {
  PlaceLens({-66, 581, -117});
  const std::vector<host::Vector> way = {{0, 0, 1},      {-158, 0, 122}, {-289, 0, 273},
                                         {-296, 0, 302}, {100, 0, 340},  {130, 0, 330}};
  std::vector<host::Vector> right;
  for (const host::Vector& place : way) {
    MoveTo(*truss_, place);
    right.push_back(Right(*projector_));
  }
  // The roll is compared across the two short steps alone, from stop 2 to 3 and from 4 to 5, about
  // 30 units each. The long steps may turn the picture.
  EXPECT_GT(Dot(right[3], right[2]), 0.9);
  EXPECT_GT(Dot(right[5], right[4]), 0.9);

  document_->SetActiveObject(truss_);
  // The copy is made after the whole way has been travelled, so it has to take over what the
  // original needs to find its rolls again.
  host::DuplicateSelection(*document_);
  Settle();
  host::BaseObject& copied_truss = *truss_->GetNext();
  const host::BaseObject& copy = *copied_truss.GetDown();
  // The stops come in another order than before. The roll must therefore depend on where the truss
  // stands and not on the stop it came from.
  for (const std::size_t stop : {4, 0, 3, 2, 5, 1}) {
    MoveTo(*truss_, way[stop]);
    MoveTo(copied_truss, way[stop]);
    ExpectNear(Right(*projector_), right[stop]);
    ExpectNear(Right(copy), right[stop]);
  }
  // At a place that neither has visited, the original and the copy must still agree.
  for (host::BaseObject* truss : {truss_, &copied_truss}) MoveTo(*truss, {-200, 0, 300});
  ExpectNear(Right(copy), Right(*projector_));
}

// What a turned room did to the picture has no meaning below another parent.
TEST_F(BelowATruss, ASteepPictureStaysWhenItGetsAnotherParent) {
  PlaceLens({-66, 581, -117});
  truss_->SetRelRot({std::numbers::pi / 2, 0, 0});
  Settle();
  const host::Matrix world = projector_->GetMg();
  host::BaseObject* other = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  // SetMg gives back the old world matrix below the new parent, so the parent changes but the
  // projector stays where it is in the world.
  other->InsertLast(projector_->Remove())->SetMg(world);
  Settle();
  const host::Vector right = Right(*projector_);
  // A nudge of 10 is too small to justify a roll. One that shows here would come from the turn of
  // the former parent.
  MoveTo(*other, {10, 0, 0});
  EXPECT_GT(Dot(Right(*projector_), right), 0.9);
}

TEST_F(BelowATruss, ASteepPictureComesBackWhateverLooksAndSwitchesWereChangedMeanwhile) {
  // The functions capture the fixture and read projector_ when they are called, so each acts on
  // the projector of its own round.
  const std::array changes = {
      std::function([&] { Edit(*projector_, PROJECTOR_BODY_COLOUR, {1, 0, 0}); }),
      std::function([&] { Edit(*projector_, PROJECTOR_SLIDE_STRENGTH, 0.5); }),
      std::function([&] { Edit(*projector_, DISPLAY_BEAM, false); }),
      std::function([&] { SetProjectorFlag(projector_, MANAGER_LOCKED, true); }),
      std::function([&] { SetProjectorFlag(projector_, MANAGER_LAMP, false); })};
  for (std::size_t i = 0; i < changes.size(); ++i) {
    // Each change gets a new truss and projector, so no round starts with what an earlier one left
    // behind.
    truss_ = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
    projector_ = &AddCustom(truss_);
    PlaceLens({-36, 580, 267});
    const host::Vector right = Right(*projector_);
    MoveTo(*truss_, {27, 0, 270});
    changes[i]();
    Settle();
    MoveTo(*truss_, {});
    // The bound of 0.999 allows less than 3 degrees, so the picture has to come back and not
    // merely stay roughly upright.
    EXPECT_GT(Dot(Right(*projector_), right), 0.999) << "change " << i;
  }
}

TEST_F(Aiming, ATypedPlaceWhereTheBeamIsLevelLeavesThePictureUpright) {
  host::BaseObject& projector = AddCustom();
  // What the typed place moves depends on the hold: the target with kTarget, the lens with kNone.
  const auto type_place = [&](HoldMode mode, const host::Vector& place) {
    Hold(projector, mode);
    EXPECT_TRUE(
        host::EditParameter(*document_, projector, host::ID_BASEOBJECT_REL_POSITION, place));
    Settle();
    return Normalized(Cone(projector).world.v2);
  };
  type_place(HoldMode::kNone, {0, 400, -800});
  type_place(HoldMode::kTarget, {0, 250, 790});
  // The lens stands 150 above the target and just 10 past it in z, so the beam points almost
  // straight down. At 780 it is 10 short of it instead, and crossing that point must not flip the
  // picture.
  const host::Vector steep = type_place(HoldMode::kNone, {0, 400, 800});
  EXPECT_GT(Dot(type_place(HoldMode::kNone, {0, 400, 780}), steep), 0.9) << "a nudge turns nothing";
  // The target is now 1570 away and 150 lower, so the beam is almost level and the picture has to
  // be upright again, whatever roll the steep places left.
  EXPECT_GT(type_place(HoldMode::kTarget, {0, 250, -790}).y, 0.9);
}

TEST_F(Aiming, ATargetOnTheLensLeavesTheBeamAsItWas) {
  host::BaseObject& projector = AddCustom();
  const ProjectorCone before = Cone(projector);
  Hold(projector, HoldMode::kTarget);
  // Puts the target onto the lens, where the two no longer define a direction. The beam has to
  // keep its last axis, also when the hold is released.
  projector.SetAbsPos({});
  Settle();
  ExpectNear(Cone(projector).world.v3, before.world.v3);
  Hold(projector, HoldMode::kNone);
  ExpectNear(Cone(projector).world.v3, before.world.v3);
}

TEST_F(Aiming, StaysWhereItIsWhenOnlyItsParentChanges) {
  host::BaseObject& projector = AddModel("H20", "NG-14", TurnedParent());
  Hold(projector, HoldMode::kTarget);
  const ProjectorCone before = Cone(projector);
  const host::Matrix world = projector.GetMg();
  const auto expect_still = [&] {
    // Nothing is evaluated between the change of the parent and this line. The projector thus sees
    // a new parent but an unchanged world matrix, which must not count as being carried along.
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

  // After the change of parent, the new one has to carry the beam as the old one did.
  other->SetRelPos(other->GetMg().off + host::Vector(0, 100, 0));
  Settle();
  ExpectNear(Cone(projector).world.off, before.world.off + host::Vector(0, 100, 0));
}

TEST_F(Aiming, TurningTheObjectTakesTheTargetAlong) {
  host::BaseObject& projector = AddCustom();
  projector.SetRelRot({std::numbers::pi / 2, 0, 0});
  Settle();
  // The object's own v3 points along the beam, unlike that of the cone. After a quarter turn, the
  // target lies 500 along it, which is the x axis of the world.
  ExpectNear(Target(projector), projector.GetMg().v3 * 500);
  EXPECT_NEAR(std::abs(Target(projector).x), 500, kClose);
}

TEST_F(Aiming, SwitchingHowItIsHeldNeverMovesTheBeam) {
  for (host::BaseObject* projector :
       {&AddCustom(TurnedParent()), &AddModel("H20", "NG-14", TurnedParent())}) {
    MoveBy(Skewed(*projector), {30, 200, -100});
    // Read once and compared after each switch, so small drifts that add up over the sequence
    // would show as well.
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

TEST_F(Aiming, AScaledParentChangesNeitherPictureNorIlluminance) {
  host::BaseObject* parent = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  parent->SetMl({{}, {2, 0, 0}, {0, 2, 0}, {0, 0, 2}});
  host::BaseObject& scaled = AddCustom(parent);
  const ProjectorCone plain = Cone(AddCustom());
  for (const bool free : {false, true}) {
    Edit(scaled, PROJECTOR_FREE_FROM_TARGET, free);
    ExpectSameBeam(Cone(scaled), plain);
    // The scaled projector is measured at its own target and the plain one at {0, 0, 500}. A
    // distance doubled by the parent would change the value.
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
    // Different turns round differently, so a comparison with exactly zero would let some of them
    // through. Each has to end without a light source.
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
    // The axis has length 1 although the parent stretches or mirrors it, and a bank of 0.5 gives
    // about {0.878, -0.479, 0}.
    ExpectNear(aimed.world.v1 * -1.0, {std::cos(0.5), -std::sin(0.5), 0});
    // The generated machine has to take the same unstretched axis as the beam.
    ExpectNear(projector.GetCache()->GetMg().v1, aimed.world.v1);
    Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
    ExpectSameBeam(Cone(projector), aimed);
  }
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
  // The switch has to set a target on the present beam. Returning to the one from before the
  // projector was freed would swing the beam away.
  ExpectSameBeam(Cone(projector), free);
  ExpectConsistentFigures(projector);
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
  // Angles are reported within half a turn, so a heading of 190 becomes 190 - 360 = -170. The sign
  // of the bank is left open.
  ExpectNear({aimed.x, aimed.y, std::abs(aimed.z)}, {-170, 20, 90});
  for (const HoldMode mode : {HoldMode::kTarget, HoldMode::kAxisCentre}) {
    Hold(projector, mode);
    ExpectNear(angles(), aimed);
  }
  // A free projector is turned like any object.
  Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
  // Once free, the object's own matrix has to hold the same angles, including the bank that was a
  // separate parameter until then.
  const SnapshotAngles own = SnapshotAnglesOf(projector.GetMg());
  ExpectNear({own.heading, own.pitch, own.bank}, aimed);
  ExpectNear(angles(), aimed);
}

TEST_F(Aiming, OnlyALitAndEnabledProjectorWithABeamLightsTheScene) {
  host::BaseObject& projector = AddCustom();
  EXPECT_TRUE(GatherActiveProjectorSource(&projector));
  projector.SetDeformMode(false);
  EXPECT_FALSE(GatherActiveProjectorSource(&projector));
  // Switching the generator off stops it from being an active source, but it still counts as lit.
  EXPECT_TRUE(GatherLitProjectorSource(&projector));

  SetProjectorFlag(&AddCustom(), MANAGER_SOLO, true);
  EXPECT_TRUE(ApplySoloMutingInDocument(document_));
  // The first call mutes the other projector and reports a change. The second finds nothing left
  // to do.
  EXPECT_FALSE(ApplySoloMutingInDocument(document_));
  EXPECT_FALSE(GatherLitProjectorSource(&projector));
  // Muting affects whether the projector is lit, not whether it has a beam that can be read.
  EXPECT_TRUE(ReadGeneratorLightSource(&projector));

  // The second vector is v1, so the object loses its width while the other two axes stay.
  projector.SetMl({{}, {}, {0, 1, 0}, {0, 0, 1}});
  EXPECT_FALSE(ReadGeneratorLightSource(&projector)) << "scaled to zero";
  EXPECT_FALSE(ReadGeneratorLightSource(TurnedParent()));
}

}  // namespace
}  // namespace kavel

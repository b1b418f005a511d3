// The lens that is mounted, and the picture that it gives, for what the user types.
#include <map>

#include "plugin/base/preference_store.h"
#include "tests/plugin/projector/object/beam_scene.h"

namespace kavel {
namespace {

class Lenses : public BeamScene {
 protected:
  // Where the user put the machine: its place, unless a picture took it from there.
  static host::Vector Stand(const host::BaseObject& projector) {
    // The picture lies on the negative side of v3, so adding v3 goes back from it: a body taken 60
    // cm towards the picture has its stand 60 cm behind it.
    return BodyPlace(projector).value() +
           Cone(projector).world.v3 * Get(projector.Data(), PROJECTOR_OFF_STAND);
  }
};

TEST_F(Lenses, EachModeKeepsTheValueThatWasTyped) {
  host::BaseObject& projector = AddModel("H20", "NG-14");
  Type(projector, CalcMode::kDistance, 2000);

  // 2000 / 700 is about 2.9, which is beyond the NG-14, so the NG-22 has to take over.
  Type(projector, CalcMode::kWidth, 700);
  EXPECT_NEAR(Cone(projector).sw, 700, kClose);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-22"));
  ExpectConsistentFigures(projector);

  Type(projector, CalcMode::kPixel, 5);
  // 5 mm for a pixel is 0.5 cm, so 1920 columns give 960 cm. 2000 / 960 is about 2.1, which brings
  // the NG-14 back.
  EXPECT_NEAR(Cone(projector).sw, 1920 * 0.5, kClose);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-14"));
  ExpectConsistentFigures(projector);

  Type(projector, CalcMode::kLux, 2000);
  const ProjectorCone cone = Cone(projector);
  // The illuminance is measured at the target through the cone, not read back from the typed
  // figure, so the picture itself has to give it.
  EXPECT_NEAR(IlluminanceAtPoint(cone, Target(projector)).value().lux, 2000, 2);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-42"));
  ExpectAxisMeetsTarget(projector);
  ExpectConsistentFigures(projector);
}

// The ends of the QM-800's range grow with the distance, so that the QM-500 takes over.
TEST_F(Lenses, ATypedDistanceIsThatOfTheNewLens) {
  host::BaseObject& projector = AddModel("C21", "QM-800");
  Type(projector, CalcMode::kDistance, 500);
  Edit(projector, PROJECTOR_THROW_RATIO, 7.91);
  Type(projector, CalcMode::kDistance, 3000);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("QM-500"));
  // The distance has to hold for the lens that ends up mounted, not for the one that was on when
  // it was typed.
  EXPECT_NEAR(Cone(projector).d_scr, 3000, kClose);
  ExpectConsistentFigures(projector);
}

TEST_F(Lenses, ARatioThatNoLensGivesBecomesTheNearestThatOneDoes) {
  struct Case {
    const char* model;
    const char* lens;
    double typed;
    const char* nearest;
    double ratio;
  };
  // The first two ratios lie outside everything the model's lenses give and stop at the outermost
  // end. The K50 has a gap from 3.35 to 4.0: 3.5 is 0.15 from the lower edge and 0.5 from the
  // upper, while 3.9 is nearer to 4.0. Each case starts with a lens other than the one expected.
  for (const Case& c : {Case{"G30Q", "UR-45", 0.426, "UR-07", 0.79},
                        {"G30Q", "UR-45", 30, "UR-72", 11.31},
                        {"K50", "QL-400", 3.5, "QL-210", 3.35},
                        {"K50", "QL-210", 3.9, "QL-400", 4.0}}) {
    SCOPED_TRACE(c.typed);
    host::BaseObject& projector = AddModel(c.model, c.lens);
    Type(projector, CalcMode::kDistance, 2000);
    Edit(projector, PROJECTOR_THROW_RATIO, c.typed);
    EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId(c.nearest));
    EXPECT_NEAR(Cone(projector).tr, c.ratio, 0.01 * c.ratio);
    EXPECT_EQ(Get(projector.Data(), SUMMARY_STATUS), "Feasible");
  }
}

TEST_F(Lenses, AnotherModelKeepsTheThrowRatio) {
  host::BaseObject& projector = AddModel("T55");
  Type(projector, CalcMode::kDistance, 1200);
  Edit(projector, PROJECTOR_THROW_RATIO, 2.1);
  const ProjectorCone before = Cone(projector);
  // Every model is compared with the first picture and not with the one before it, so small losses
  // cannot add up unseen, and the round ends with the model it began with.
  for (const char* model : {"T90", "H20", "K50", "T55"}) {
    SCOPED_TRACE(model);
    // The message hands over the container as it was before the change, so the copy has to be
    // taken before the model is set.
    host::BaseContainer unchanged = projector.Data();
    Set(*projector.GetDataInstance(), PROJECTOR_MODEL, ModelId(model));
    projector.Message(MSG_PROJECTOR_RECONFIGURED, &unchanged);
    Settle();
    EXPECT_NEAR(Cone(projector).sw, before.sw, 0.05);
    ExpectNear(Cone(projector).world.off, before.world.off);
    EXPECT_EQ(Get(projector.Data(), SUMMARY_STATUS), "Feasible");
  }
}

// A wide picture may need a lens that gives it only from another place.
TEST_F(Lenses, GiveATypedFigureAndStayOnTheirSideOfTheTarget) {
  struct Typed {
    CalcMode mode;
    double value;
  };
  struct Case {
    const char* model;
    const char* lens;
    double distance;
    std::vector<Typed> typed;
    HoldMode hold = HoldMode::kNone;
  };
  // The repeated 150 shows whether the way back from the wide picture ends where it started.
  const std::vector<Typed> there_and_back = {
      {CalcMode::kWidth, 150}, {CalcMode::kWidth, 590}, {CalcMode::kWidth, 150}};
  for (const Case& c : {Case{"C21", "", 200, {{CalcMode::kWidth, 542}}},
                        {"C21", "QM-038", 220, there_and_back},
                        {"C21", "QM-038", 220, there_and_back, HoldMode::kTarget},
                        {"C21", "QM-038", 220, there_and_back, HoldMode::kAxisCentre},
                        {"T60H", "", 227, {{CalcMode::kWidth, 454}}},
                        {"C25Q", "", 1200, {{CalcMode::kWidth, 2900}}, HoldMode::kTarget},
                        {"C21", "", 200, {{CalcMode::kPixel, 2.82}}},
                        {"C21", "", 200, {{CalcMode::kLux, 1145}}},
                        {"C21", "QM-190", 300, {{CalcMode::kLux, 5376}, {CalcMode::kPixel, 4.19}}},
                        {"W42", "QM-110", 150, {{CalcMode::kWidth, 410}}}}) {
    SCOPED_TRACE(std::string(c.model) + " " + std::to_string(static_cast<int>(c.hold)));
    host::BaseObject& projector = AddModel(c.model, c.lens);
    Type(projector, CalcMode::kDistance, c.distance);
    Hold(projector, c.hold);
    for (const Typed& typed : c.typed) {
      SCOPED_TRACE(typed.value);
      const ProjectorCone before = Cone(projector);
      const host::Vector target = Target(projector);
      const host::Vector stand = Stand(projector);
      Type(projector, typed.mode, typed.value);

      const CalcBlockData& block = *Get(projector.Data(), PROJECTOR_CALC_BLOCK);
      // ModeIndex picks the figure for the typed mode, so this order of width, distance, pixel
      // size and illuminance has to match its numbering.
      const std::array figures = {block.sw_cm, block.l_cm, block.pixel_mm, block.lux};
      // The tolerance is a thousandth of the value, since the figures range from a pixel size of
      // 2.82 to an illuminance of 5376.
      EXPECT_NEAR(figures[ModeIndex(typed.mode)], typed.value, 1e-3 * typed.value);
      EXPECT_EQ(Get(projector.Data(), SUMMARY_STATUS), "Feasible");
      ExpectNear(Target(projector), target);
      // A bent lens still lifts its body to the axis.
      EXPECT_NEAR(Dot(Stand(projector) - stand, before.world.v3), 0, 1e-3);
      // A beam may turn by about 8 degrees at the most, the angle whose cosine is 0.99. A machine
      // that had jumped to the far side of its target would give a value near -1.
      EXPECT_GT(Dot(Cone(projector).world.v3, before.world.v3), 0.99);
      ExpectAxisMeetsTarget(projector);
      ExpectConsistentFigures(projector);
    }
  }
}

TEST_F(Lenses, AFigureGivesTheSameWhateverWasTypedBefore) {
  struct Case {
    const char* model;
    double distance;
    std::vector<double> widths;
  };
  for (const Case& c : {Case{"K36", 600, {350, 900}},
                        {"K42", 500, {700, 175}},
                        {"C21", 220, {150, 590, 2000}},
                        {"H20", 206, {50, 300, 30}}}) {
    SCOPED_TRACE(c.model);
    host::BaseObject& projector = AddModel(c.model);
    Type(projector, CalcMode::kDistance, c.distance);
    const host::Vector stand = Stand(projector);
    // The first result for each width is kept, and later rounds are compared with it. The widths
    // come from the same literals each time, so they are exact keys.
    std::map<double, std::pair<host::Vector, double>> given;  // the body's place and the width
    for (int round = 0; round < 3; ++round) {
      for (const double width : c.widths) {
        Type(projector, CalcMode::kWidth, width);
        const host::Vector body = BodyPlace(projector).value();
        // try_emplace leaves an existing entry alone, so from the second round on this yields the
        // place and width of the first.
        const auto& [place, shown] =
            given.try_emplace(width, body, Cone(projector).sw).first->second;
        ExpectNear(body, place);
        EXPECT_NEAR(Cone(projector).sw, shown, kClose);
        // More than 2 % off means that no lens gives the width: for 300 cm that is a picture more
        // than 6 cm wider or narrower. The body then has no reason to leave its stand.
        if (std::abs(shown - width) > 0.02 * width) {
          EXPECT_NEAR(body.z, stand.z, kClose) << width << " cm: no lens gives it";
        }
      }
    }
  }
}

// The QM-038 gives a picture of 8.05 m with its front where the others have theirs, and
// 11.29 m from the stand. The next lens gives 4.43 m.
TEST_F(Lenses, ABentLensComesNearToAWidthThatNoneGives) {
  host::BaseObject& projector = AddModel("C21");
  Type(projector, CalcMode::kDistance, 300);
  // 600 lies 157 from 443 and 205 from 805, so the narrower picture wins. 780 comes twice, the
  // second time after 2000, since the answer must not depend on the width typed before it.
  for (const auto& [typed, given] : {std::pair{800.0, 800.0},
                                     {780.0, 805.0},
                                     {830.0, 805.0},
                                     {600.0, 443.0},
                                     {2000.0, 1129.0},
                                     {780.0, 805.0}}) {
    Type(projector, CalcMode::kWidth, typed);
    EXPECT_NEAR(Cone(projector).sw, given, 1) << typed;
  }
}

TEST_F(Lenses, ASwitchChangesNeitherLensNorPicture) {
  host::BaseObject& projector = AddModel("T55");
  Type(projector, CalcMode::kPixel, 4);  // 7.68 m, which no lens gives from 5 m
  // The moves add up, so the machine stands 0, 60, 180 and then -20 cm from where it began, while
  // the trace names only the last step.
  for (const double closer : {0.0, 60.0, 120.0, -200.0}) {
    MoveBy(projector, {0, 0, closer});
    for (const Param<bool>& choice : {PROJECTOR_LENS_LOCKED, STACK_ENABLED, PROJECTOR_QUAD_PIXEL}) {
      // The lens and the width are read after the move, which may change them, and before the
      // switch, which may not.
      const std::int32_t lens = Get(projector.Data(), PROJECTOR_LENS);
      const double width = Cone(projector).sw;
      for (const bool on : {true, false}) {
        SCOPED_TRACE(std::to_string(choice.id) + " at " + std::to_string(closer));
        Edit(projector, choice, on);
        EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), lens);
        EXPECT_NEAR(Cone(projector).sw, width, 1e-3 * width);
      }
    }
  }
}

// Each of the five machines below starts from the NG-14 at 2000 cm, and then its solved width
// changes in a different way. The choice of lens has to follow even when no width was typed.
TEST_F(Lenses, TheLensFollowsEveryChangeOfTheSolvedWidth) {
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
    // The projector's name carries the lens too, so it has to be renewed together with the
    // parameter.
    EXPECT_TRUE(projector.GetName().Contains(lens)) << projector.GetName().Utf8();
    ExpectConsistentFigures(projector);
  };

  host::BaseObject& managed = at_20_metres();
  ASSERT_TRUE(ApplyManagerEdit(&managed, 700));
  expect_lens(managed, "NG-22");

  host::BaseObject& unlocked = at_20_metres();
  Edit(unlocked, PROJECTOR_LENS_LOCKED, true);
  // The locked lens cannot give 700 at this distance. The request has to outlast the lock, so that
  // unlocking alone mounts the lens for it.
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
  // The difference between the wanted and the present place: the machine comes to 300 cm before
  // its target, where 300 / 100 asks for a ratio of about 3, which the NG-22 gives.
  MoveBy(moved, Target(moved) - host::Vector(0, 0, 300) - moved.GetMg().off);
  expect_lens(moved, "NG-22");
}

TEST_F(Lenses, ANewModelAndTheAutomaticLensGiveTheRatioShown) {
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
  // A lens of 0 leaves the choice to the projector. The NG-22 has to return because of the 700
  // still asked for, not the NG-14 that it was added with.
  Edit(projector, PROJECTOR_LENS, 0);
  expect_lens("NG-22");

  Edit(projector, PROJECTOR_MODEL, ModelId("O17"));
  expect_lens("FO-190");

  // As the configuration panel does.
  host::BaseContainer unchanged = projector.Data();
  // Here the model is written into the container without an edit of the parameter, so the message
  // alone has to bring about the new choice of lens.
  Set(*projector.GetDataInstance(), PROJECTOR_MODEL, ModelId("H20"));
  projector.Message(MSG_PROJECTOR_RECONFIGURED, &unchanged);
  Settle();
  expect_lens("NG-22");
}

// No lens gives the width, so the nearest one is found anew wherever the lens or the target goes.
TEST_F(Lenses, AnUnmetWidthIsJudgedAnewAfterAMoveAndLeavesTheBodyToTheUser) {
  for (const HoldMode moved : {HoldMode::kTarget, HoldMode::kNone}) {
    SCOPED_TRACE(static_cast<int>(moved));
    host::BaseObject& projector = AddModel("K36");
    Type(projector, CalcMode::kDistance, 600);
    Type(projector, CalcMode::kWidth, 600);
    Hold(projector, moved);
    const ProjectorCone before = Cone(projector);
    const host::Vector stand = Stand(projector), origin = projector.GetMg().off;
    ASSERT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("QL-115"));

    // Under kTarget the lens is held and moving the object moves its target, so the target has to
    // come back by 250. Otherwise the machine goes forward by 250. Both shorten the distance from
    // 600 to 350.
    const host::Vector nearer =
        moved == HoldMode::kTarget ? host::Vector(0, 0, -250) : host::Vector(0, 0, 250);
    for (const host::Vector& aside : {host::Vector(), host::Vector(250, 60, 0)}) {
      projector.SetAbsPos(origin + nearer + aside);
      Settle();
      EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("QL-073"));
      // Only a target that moves straight along the axis leaves the stand where it is. One that
      // also goes aside turns the machine.
      if (moved == HoldMode::kTarget && aside.x == 0) ExpectNear(Stand(projector), stand);

      // Back at the start, everything has to be as before the move, the lens included, so the
      // choice may not depend on the way there.
      projector.SetAbsPos(origin);
      Settle();
      EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("QL-115"));
      EXPECT_NEAR(Cone(projector).sw, before.sw, kClose);
      ExpectNear(Stand(projector), stand);
    }
  }
}

// The light of the QM-038 leaves more than a metre behind that of the lens on the stand.
TEST_F(Lenses, NoTargetTurnsAMachineAboutAPointAheadOfItsLens) {
  host::BaseObject& projector = AddModel("C21");
  Type(projector, CalcMode::kDistance, 80);
  Type(projector, CalcMode::kWidth, 550);
  ASSERT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("QM-038"));
  Hold(projector, HoldMode::kTarget);
  const host::Vector lens = Cone(projector).world.off;
  // Under this hold the move shifts the target sideways. The machine turns towards it, and the
  // point where the light leaves has to stay fixed.
  MoveBy(projector, {30, 0, 0});
  ExpectNear(Cone(projector).world.off, lens);

  // Other lenses do not make it walk while the target goes to and fro.
  const host::Vector stand = Stand(projector);
  // The moves of -200 and 200 cancel out over each pair, so the target ends where it was, and a
  // stand that has shifted can only come from the changes of lens.
  for (const double width : {55.0, 550.0, 55.0, 550.0}) {
    Type(projector, CalcMode::kWidth, width);
    MoveBy(projector, {width == 55 ? -200.0 : 200.0, 0, 0});
  }
  ExpectNear(Stand(projector), stand);
}

// The first width takes the body off its stand.
TEST_F(Lenses, AFreeMachineStaysWhereItIsAndFindsItsStandAgainUnlessItWasMoved) {
  for (const HoldMode hold : {HoldMode::kNone, HoldMode::kTarget}) {
    // The three cases leave the free machine alone, move it aside, or turn it on the spot. Only
    // the first may find its old stand again.
    for (const auto& [move, turn] : {std::pair{0.0, 0.0}, {300.0, 0.0}, {0.0, 1.0}}) {
      SCOPED_TRACE(std::to_string(move) + " " + std::to_string(turn));
      host::BaseObject& projector = AddModel("A60");
      Type(projector, CalcMode::kDistance, 900);
      const host::Vector stand = BodyPlace(projector).value();
      Hold(projector, hold);
      Type(projector, CalcMode::kWidth, 2500);
      // Makes sure that the width really took the body forward, since otherwise its return to the
      // stand would prove nothing.
      ASSERT_GT(BodyPlace(projector)->z, stand.z + 50);
      Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
      const host::Vector taken = BodyPlace(projector).value();
      // While the projector is free, another width may change the picture but must not send the
      // body back.
      Type(projector, CalcMode::kWidth, 500);
      EXPECT_NEAR(BodyPlace(projector)->z, taken.z, kClose);

      projector.SetAbsPos(projector.GetMg().off + host::Vector(move, 0, 0));
      projector.SetRelRot({turn, 0, 0});
      Settle();
      Edit(projector, PROJECTOR_FREE_FROM_TARGET, false);
      const host::Vector put = BodyPlace(projector).value();
      // 510 differs from the 500 typed before, so the width is solved anew now that the target
      // counts again. A machine that was moved or turned has its present place as its stand.
      Type(projector, CalcMode::kWidth, 510);
      ExpectNear(BodyPlace(projector).value(), move == 0 && turn == 0 ? stand : put);
    }
  }
}

// For a picture of 50 cm the NG-22 reaches to 198 cm, and the NG-42, which is 9 cm longer, starts
// at 205.5 cm.
TEST_F(Lenses, ANewLensDoesNotSlideBackIntoTheRangeOfTheOldOne) {
  for (const HoldMode mode : {HoldMode::kTarget, HoldMode::kNone}) {
    SCOPED_TRACE(static_cast<int>(mode));
    host::BaseObject& projector = AddModel("H20", "NG-22");
    // Both ways end 206 cm from the target with the NG-42: typed as such under kNone, and as 191 +
    // 24 = 215 less the 9 cm of longer barrel under kTarget. Taking the 9 cm off once more would
    // give 197, which is back within the reach of the NG-22.
    Type(projector, CalcMode::kDistance, mode == HoldMode::kTarget ? 191 : 206);
    Type(projector, CalcMode::kWidth, 50);
    if (mode == HoldMode::kTarget) {
      Hold(projector, mode);
      projector.SetAbsPos(projector.GetMg().off + host::Vector(0, 0, 24));
      // One call has to settle both the lens and the name, with no further build to put them
      // right.
      document_->ExecutePasses();
    }
    EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-42"));
    EXPECT_TRUE(projector.GetName().Contains("NG-42")) << projector.GetName().Utf8();
    // 206 / 50 is 4.12.
    EXPECT_NEAR(Cone(projector).tr, 4.12, kClose);
    ExpectConsistentFigures(projector);
  }
}

// With the 12 % that the NG-14 loses, this illuminance needs a ratio of the NG-22. Without that
// loss it needs one of the NG-14. The NG-22 comes nearer.
TEST_F(Lenses, AnIlluminanceBetweenTwoLensesStopsAtTheNearerEnd) {
  StoreTypedPreference(PREFS_LENS_LOSS, true);
  host::BaseObject& projector = AddModel("H20", "NG-14");
  Type(projector, CalcMode::kDistance, 2000);
  const double metres = 20 / 2.185;
  // 20 m at a ratio of 2.185 give a width of 9.15 m. The aspect is height over width here, so the
  // divisor is the picture's area, and the loss is left out of the typed illuminance on purpose of
  // the case: it lies between the two lenses.
  Type(projector, CalcMode::kLux, 20000 / (metres * metres * Cone(projector).aspect));
  // The second round builds again without any change, and the choice must not swing back to the
  // NG-14.
  for (int builds = 0; builds < 2; ++builds) {
    EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-22"));
    EXPECT_NEAR(Cone(projector).tr, 2.195, 1e-3);
    ExpectConsistentFigures(projector);
    projector.SetDirty(host::DIRTYFLAGS_DATA);
    document_->ExecutePasses();
  }
}

// 2004.5 / 2.2 is about 911.14 cm, the widest picture of the NG-22 from here. The added 1e-9 puts
// the request a trace beyond it, which must not count as a reason to change the lens.
TEST_F(Lenses, ARoundingErrorAtTheEndOfItsRangeKeepsTheLens) {
  host::BaseObject& projector = AddModel("H20", "NG-22");
  Type(projector, CalcMode::kDistance, 2000);
  // The NG-14 gives this width too.
  Type(projector, CalcMode::kWidth, (2000 + 4.5) / 2.2 + 1e-9);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-22"));
}

TEST_F(Lenses, ALockedLensAtTheEndOfItsRangeIsFeasible) {
  host::BaseObject& projector = AddModel("H20", "NG-14");
  Edit(projector, PROJECTOR_LENS_LOCKED, true);
  Type(projector, CalcMode::kDistance, 300);
  Type(projector, CalcMode::kWidth, 3000);
  // The request for 3000 stops at the widest picture of the locked lens, 304.5 / 1.42 or about 214
  // cm. The status judges the picture that is given, not the one asked for.
  EXPECT_NEAR(Cone(projector).sw, (300 + 4.5) / 1.42, 0.1);
  EXPECT_EQ(Get(projector.Data(), SUMMARY_STATUS), "Feasible");

  Type(projector, CalcMode::kDistance, 60);
  Type(projector, CalcMode::kWidth, 10);
  EXPECT_GT(Cone(projector).sw, 20);
  EXPECT_EQ(Get(projector.Data(), SUMMARY_STATUS), "Feasible");
}

TEST_F(Lenses, AProjectorThatGetsItsFirstModelWhileLockedIsFeasible) {
  host::BaseObject& projector = AddCustom();
  // The lock is on before there is a model, so there is no lens of the H20 yet that it could hold
  // on to.
  Edit(projector, PROJECTOR_LENS_LOCKED, true);
  host::BaseContainer before = projector.Data();
  Set(*projector.GetDataInstance(), PROJECTOR_KIND, ProjectorKind::kDatabase);
  Set(*projector.GetDataInstance(), PROJECTOR_MODEL, ModelId("H20"));
  projector.Message(MSG_PROJECTOR_RECONFIGURED, &before);
  Settle();
  EXPECT_EQ(Get(projector.Data(), SUMMARY_STATUS), "Feasible");
}

TEST_F(Lenses, AnAnchoredLensSlidesAlongTheAxisWhenAnotherIsMounted) {
  host::BaseObject& projector = AddModel("H20", "NG-14", TurnedParent());
  Hold(projector, HoldMode::kTarget);
  const ProjectorCone before = Cone(projector);
  Edit(projector, PROJECTOR_THROW_RATIO, 3.0);
  // The NG-22 is 22 cm long and the NG-14 18 cm, so the front of the lens goes 4 cm towards the
  // picture, which is against v3.
  ExpectNear(Cone(projector).world.off, before.world.off - before.world.v3 * (22 - 18), 1e-3);
  ExpectConsistentFigures(projector);
}

TEST_F(Lenses, ARatioBeyondTheLensMountsAnotherAndKeepsTheBodyOnItsStand) {
  host::BaseObject& projector = AddModel("H20", "NG-14", TurnedParent());
  // The user's own words before the generated name have to survive when the part that names the
  // lens is replaced.
  projector.SetName("Left " + projector.GetName());
  const host::Vector base = BodyPlace(projector).value();
  const host::Vector lens = Cone(projector).world.off;

  Edit(projector, PROJECTOR_THROW_RATIO, 5.0);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-42"));
  EXPECT_TRUE(projector.GetName().Utf8().starts_with("Left Norvessa"));
  EXPECT_TRUE(projector.GetName().Contains("NG-42")) << projector.GetName().Utf8();
  ExpectNear(BodyPlace(projector).value(), base, 1e-3);
  EXPECT_NEAR(Length(Cone(projector).world.off - lens), 31 - 18, 1e-3) << "the longer barrel";
  ExpectAxisMeetsTarget(projector);
  ExpectConsistentFigures(projector);

  Edit(projector, PROJECTOR_LENS_LOCKED, true);
  // A ratio of 1.0 would need another lens. The lock keeps the NG-42, whose range starts above 4,
  // so the ratio stops there.
  Edit(projector, PROJECTOR_THROW_RATIO, 1.0);
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-42"));
  EXPECT_GT(Cone(projector).tr, 4);
}

TEST_F(Lenses, FreeingKeepsThePictureThatALockedLensGaveForARequestBeyondIt) {
  for (const auto& [mode, request] :
       {std::pair{CalcMode::kWidth, 400.0}, {CalcMode::kPixel, 2.0}, {CalcMode::kLux, 2000.0}}) {
    SCOPED_TRACE(static_cast<int>(mode));
    host::BaseObject& projector = AddModel("H20", "NG-14");
    Type(projector, CalcMode::kDistance, 2000);
    Edit(projector, PROJECTOR_LENS_LOCKED, true);
    Type(projector, mode, request);
    const ProjectorCone before = Cone(projector);
    // Makes sure that the request lies well beyond the lens. For 400 cm at 2000 cm the ratio would
    // be 5, while the NG-14 ends near 2.2 and gives about 910 cm, more than 1.5 times 400.
    ASSERT_GT(before.sw, 1.5 * Get(projector.Data(), PROJECTOR_CALC_BLOCK)->sw_in_cm);

    // Neither freeing the projector nor aiming it again may solve the unmet request anew, so the
    // corners are compared with the same picture both times.
    for (const bool free : {true, false}) {
      Edit(projector, PROJECTOR_FREE_FROM_TARGET, free);
      // The end of a lens's range depends on the width, and is found to a fraction of a millimetre.
      for (int i = 0; i < 4; ++i) ExpectNear(Corners(Cone(projector))[i], Corners(before)[i], 0.05);
      ExpectConsistentFigures(projector);
    }
  }
}

}  // namespace
}  // namespace kavel

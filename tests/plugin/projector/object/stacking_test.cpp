// Several machines that light one picture, and what their lenses and their frame allow.
#include "plugin/projector/optics/stack_rules.h"
#include "tests/plugin/projector/object/beam_scene.h"
#include "tests/support/reopening.h"

namespace kavel {
namespace {

// Adds two helpers to the beam scene: a rig that is already stacked, and one entry for both ways
// of changing a model, so that a test can loop over the two. The texts from ShownTexts pile up
// over a whole test, so later checks count from the messages already shown.
class Stacking : public BeamScene {
 protected:
  // Four machines, which cannot all reach a picture that is much narrower.
  host::BaseObject& AddPile() {
    // Distance and width are typed while there is one machine, and the rows are set before the
    // switch, so that switching on asks for all four machines at once.
    host::BaseObject& rig = AddModel("K50");
    Type(rig, CalcMode::kDistance, 1500);
    Type(rig, CalcMode::kWidth, 1000);
    Edit(rig, STACK_ROWS, 4);
    Edit(rig, STACK_ENABLED, true);
    return rig;
  }

  // In the attribute manager or in the configuration panel.
  void ChangeModel(host::BaseObject& projector, std::string_view model, bool in_panel) {
    if (!in_panel) return Edit(projector, PROJECTOR_MODEL, ModelId(model));
    // The panel path writes straight into the live container, so the old values must be copied
    // before the write. The message carries the address of that copy, which lives until this
    // function returns.
    host::BaseContainer before = projector.Data();
    Set(*projector.GetDataInstance(), PROJECTOR_MODEL, ModelId(model));
    projector.Message(MSG_PROJECTOR_RECONFIGURED, &before);
    Settle();
  }
};

TEST_F(Stacking, StackingAUShapedLensShiftsEachMachineOntoThePicture) {
  host::BaseObject& projector = AddCustom();
  Edit(projector, CUSTOM_LENS_TYPE, kLensBent180);
  const ProjectorCone single = Cone(projector);
  Edit(projector, STACK_ENABLED, true);
  Edit(projector, STACK_COLUMNS, 2);
  ExpectNear(Corners(Cone(projector))[0], Corners(single)[0]);
  const std::vector<StackUnitSnapshot> units = SnapshotProjectorForReport(&projector)->units;
  ASSERT_EQ(units.size(), 4u);
  // The rows keep their default of two, so two columns make four units. Units 0 and 1 are the
  // bottom row: bodies 80 cm wide that touch have their centres 40 cm to either side of the
  // projector's origin.
  ExpectNear(units[0].position, {40, 0, 0});
  ExpectNear(units[1].position, {-40, 0, 0});
  EXPECT_GT(units[1].shift_h, 0);
}

TEST_F(Stacking, ASecondRowLeavesPictureAndBottomMachineInPlace) {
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
  // The second machine is expected along the projector's own v2 axis and not along world Y,
  // because the projector hangs under a parent with a placement of its own.
  ExpectNear(rig.units[1].position, single.world.off + single.world.v2 * rig.vertical_pitch);
  EXPECT_EQ(rig.units[0].shift_v, 0);
  // Shift is a percentage of half the picture height, and negative because the upper machine must
  // aim down. With a picture 400 cm wide, an aspect of 0.5 and a pitch of 50 cm, half the height
  // is 100 cm and the shift is -50.
  EXPECT_NEAR(rig.units[1].shift_v, -100 * rig.vertical_pitch / (single.sw * single.aspect / 2),
              0.01);
  EXPECT_TRUE(rig.multi && rig.fits && rig.region_has_area);
  EXPECT_TRUE(host::ShownTexts(host::PromptKind::kMessage).empty());
}

TEST_F(Stacking, ACustomFrameGrowsUntilItHoldsTheNewModel) {
  for (const bool in_panel : {false, true}) {
    host::BaseObject& projector = AddModel("A50");
    Edit(projector, PROJECTOR_FRAME_CHOICE, 1);
    Edit(projector, CUSTOM_FRAME_WIDTH, 400);
    Edit(projector, STACK_ENABLED, true);
    // Takes a new snapshot at each call, so the same lambda gives the pitch before and after a
    // model change.
    const auto pitch = [&] { return SnapshotProjectorForReport(&projector)->vertical_pitch; };
    const double old_pitch = pitch();
    const auto body = [&] { return RecordsOf(&projector)->cache.Current()->BodySize; };
    ASSERT_LT(old_pitch, 30);

    ChangeModel(projector, "Grand G30", in_panel);
    // The frame's pitch must follow the new body with a fifth of its height to spare, while the
    // typed width of 400 cm is left alone.
    EXPECT_NEAR(pitch(), 1.2 * body().y, kClose);
    EXPECT_EQ(Get(projector.Data(), CUSTOM_FRAME_WIDTH), 400) << "it holds the body";

    Edit(projector, PROJECTOR_MODEL, ModelId("A50"));
    // Going back to the smaller model does not shrink the frame again: growth is written into the
    // custom frame and stays there.
    EXPECT_GT(pitch(), old_pitch);
  }
}

TEST_F(Stacking, AStackBeyondTheLensShiftIsTakenBackWithOneMessage) {
  host::BaseObject& projector = AddCustom();
  Edit(projector, STACK_ENABLED, true);
  // The picture is 351.6 cm high and can be shifted down by half of that: five machines of 40 cm.
  Edit(projector, STACK_ROWS, 30);
  // The highest of n machines has to shift by (n - 1) * 40 cm. Five need 160 cm, which is within
  // 175.8 cm, and six would need 200 cm, so 30 rows are cut to 5.
  EXPECT_EQ(Get(projector.Data(), STACK_ROWS), 5);
  std::vector<std::string> messages = host::ShownTexts(host::PromptKind::kMessage);
  ASSERT_EQ(messages.size(), 1);
  EXPECT_TRUE(messages[0].starts_with("Cannot add a projector to the stack: its lens shift"));

  Edit(projector, STACK_ENABLED, false);
  // With bodies 400 cm high even a second row is beyond the 175.8 cm of shift. No smaller pile is
  // left to offer, so the switch itself is taken back. Stacking is off during the change, so that
  // the refusal comes from switching on.
  Edit(projector, CUSTOM_BODY_HEIGHT, 400.0);
  Edit(projector, STACK_ENABLED, true);
  EXPECT_FALSE(Get(projector.Data(), STACK_ENABLED));
  messages = host::ShownTexts(host::PromptKind::kMessage);
  ASSERT_EQ(messages.size(), 2);
  EXPECT_TRUE(messages[1].starts_with("This projector cannot be stacked as asked: "));
}

TEST_F(Stacking, AGapBeyondTheLensShiftIsNarrowedWithAMessage) {
  host::BaseObject& projector = AddCustom();
  Edit(projector, STACK_ROWS, 1);
  Edit(projector, STACK_COLUMNS, 2);
  Edit(projector, STACK_ENABLED, true);
  // A small gap is accepted silently, which shows that the message further down comes from the
  // limit and not from editing the gap.
  Edit(projector, STACK_GAP, 10.0);
  EXPECT_TRUE(host::ShownTexts(host::PromptKind::kMessage).empty());

  // A quarter of 625 cm to either side, less the 80 cm of a body.
  Edit(projector, STACK_GAP, 900.0);
  // Each machine may stand 625 / 4 = 156.25 cm from the middle, so the centres are at most 312.5
  // cm apart, and 312.5 - 80 = 232.5 cm remain between the bodies. The field is in centimetres,
  // the message in metres.
  EXPECT_NEAR(Get(projector.Data(), STACK_GAP), 232.5, 0.11);
  const std::vector<std::string> messages = host::ShownTexts(host::PromptKind::kMessage);
  ASSERT_EQ(messages.size(), 1);
  EXPECT_TRUE(messages[0].starts_with("Horizontal gap limited to 2.32")) << messages[0];
}

TEST_F(Stacking, AMessageSaysHowFarTheLensShiftMovesAPicture) {
  host::BaseObject& projector = AddPile();
  const ProjectorCone before = Cone(projector);
  EXPECT_TRUE(host::ShownTexts(host::PromptKind::kMessage).empty());

  Type(projector, CalcMode::kWidth, 450);
  // Half the picture height is taken off the corner's height on both sides, which leaves the
  // movement of the centre. Otherwise the shrinking from 1000 to 450 cm would count as movement
  // too.
  const double moved = Corners(Cone(projector))[0].y - Cone(projector).sw * before.aspect / 2 -
                       (Corners(before)[0].y - before.sw * before.aspect / 2);
  const std::vector<std::string> messages = host::ShownTexts(host::PromptKind::kMessage);
  ASSERT_EQ(messages.size(), 1);
  EXPECT_TRUE(messages[0].starts_with("Image moved by 0.")) << messages[0] << moved;
  // "Image moved by " is 15 characters long, so the number starts at index 15. It is in metres,
  // while the scene is in centimetres.
  EXPECT_NEAR(std::stod(messages[0].substr(15)), moved / 100, 0.001);

  // One machine is no rig, whatever the switch says.
  Edit(projector, STACK_ROWS, 1);
  // The switch is still on here, yet neither the drop to one row nor the typed shift may add to
  // the single message shown before.
  Edit(projector, PROJECTOR_SHIFT_V, 5);
  EXPECT_EQ(host::ShownTexts(host::PromptKind::kMessage).size(), 1);
}

TEST_F(Stacking, AMessageTellsOfAPictureThatMovesWhenOneMachineIsLeft) {
  host::BaseObject& projector = AddModel("O12W");
  Edit(projector, STACK_ENABLED, true);
  ChangeModel(projector, "P38", /*in_panel=*/false);  // its lens shift is fixed
  // The model change may have shown messages of its own, so the count and the corner are taken
  // after it, and the check concerns the edit of the rows alone.
  const std::size_t told = host::ShownTexts(host::PromptKind::kMessage).size();
  const host::Vector before = Corners(Cone(projector))[0];
  Edit(projector, STACK_ROWS, 1);
  const std::vector<std::string> messages = host::ShownTexts(host::PromptKind::kMessage);
  ASSERT_EQ(messages.size(), told + 1);
  EXPECT_TRUE(messages.back().starts_with("Image moved by 0.0")) << messages.back();
  EXPECT_NEAR(std::stod(messages.back().substr(15)),
              Length(Corners(Cone(projector))[0] - before) / 100, 0.001);
  // With one machine left, advice to use fewer of them would be of no use.
  EXPECT_EQ(messages.back().find("fewer machines"), std::string::npos) << messages.back();
}

TEST_F(Stacking, AMessageSaysHowFarAnotherModelMovesAPicture) {
  for (const auto& [in_panel, stacked] :
       {std::pair{false, false}, {true, false}, {false, true}, {true, true}}) {
    host::BaseObject& projector = AddModel("H20");
    Type(projector, CalcMode::kDistance, 1500);
    Type(projector, CalcMode::kWidth, 600);
    // The five rows count only in the passes that switch stacking on. In the others the value lies
    // idle in the container.
    Edit(projector, STACK_ROWS, 5);
    Edit(projector, STACK_ENABLED, stacked);
    // A single machine gets a lens shift by hand, since no pile asks for one. A centred picture
    // would stay centred with the other model and leave nothing to tell.
    if (!stacked) Edit(projector, PROJECTOR_SHIFT_V, 1);
    const std::size_t told = host::ShownTexts(host::PromptKind::kMessage).size();
    // The middle between two opposite corners does not depend on the picture's size, so a change
    // of width alone gives no distance.
    const auto centre = [&] {
      return (Corners(Cone(projector))[0] + Corners(Cone(projector))[2]) * 0.5;
    };
    const host::Vector before = centre();
    ChangeModel(projector, "K30", in_panel);
    const std::vector<std::string> messages = host::ShownTexts(host::PromptKind::kMessage);
    ASSERT_EQ(messages.size(), told + 1);
    ASSERT_TRUE(messages.back().starts_with("Image moved by 0.")) << messages.back();
    EXPECT_NEAR(std::stod(messages.back().substr(15)), Length(centre() - before) / 100, 0.001);
  }
}

TEST_F(Stacking, ProjectorsThatGetAnotherModelTogetherShareOneMessage) {
  std::vector<host::BaseObject*> projectors;
  std::vector<host::Vector> before;
  const auto centre = [](const host::BaseObject& projector) {
    return (Corners(Cone(projector))[0] + Corners(Cone(projector))[2]) * 0.5;
  };
  for (const double shift : {0.0, -0.34, 0.32}) {
    host::BaseObject& projector = AddModel("K30");
    Type(projector, CalcMode::kDistance, 4200);
    Edit(projector, PROJECTOR_SHIFT_H, shift);
    // Inserting at the front turns the order of the loop round: the list ends up as 0.32, -0.34,
    // 0, with the unshifted projector last.
    projectors.insert(projectors.begin(), &projector);  // in document order
    before.insert(before.begin(), centre(projector));
  }
  // All three models change before the one call of Settle, so the moves are gathered into a single
  // message. Settling inside the loop would give the projectors a chance to report one by one.
  for (host::BaseObject* projector : projectors) {
    host::BaseContainer data = projector->Data();
    Set(*projector->GetDataInstance(), PROJECTOR_MODEL, ModelId("M18"));
    projector->Message(MSG_PROJECTOR_RECONFIGURED, &data);
  }
  Settle();
  const std::vector<std::string> messages = host::ShownTexts(host::PromptKind::kMessage);
  ASSERT_EQ(messages.size(), 1);
  for (const int i : {0, 1, 2}) {
    const std::size_t name =
        messages[0].find(std::to_string(i + 1) + ". " + projectors[i]->GetName().Utf8());
    const double moved = Length(centre(*projectors[i]) - before[i]) / 100;
    // A projector must be named exactly when its picture moved by more than 0.01 m, so this
    // catches both a missing name and a needless one.
    ASSERT_EQ(name != std::string::npos, moved > 0.01) << messages[0];
    if (moved < 0.01) continue;
    // The distance stands before the names it applies to, so the search goes back from the name to
    // the nearest line that starts with "by ". The 4 skips the line break and "by ".
    const std::size_t way = messages[0].rfind("\nby ", name) + 4;
    EXPECT_NEAR(std::stod(messages[0].substr(way)), moved, 0.001);
  }
}

TEST_F(Stacking, AnotherModelThatOnlyChangesTheWidthIsNoCauseForAMessage) {
  host::BaseObject& projector = AddModel("C21");
  Type(projector, CalcMode::kDistance, 900);
  Edit(projector, PROJECTOR_SHIFT_V, -0.6);
  // In this mode the width follows from the light output, so another model changes it although
  // nobody typed a width.
  Type(projector, CalcMode::kLux, 300);
  const double width = Cone(projector).sw;
  for (const bool in_panel : {false, true}) {
    ChangeModel(projector, in_panel ? "C16" : "H20", in_panel);
    // Both passes compare with the width of the first model, as width is not read again. The
    // difference of more than 50 cm proves that the pictures did change while no message came.
    EXPECT_GT(std::abs(Cone(projector).sw - width), 50);
  }
  EXPECT_TRUE(host::ShownTexts(host::PromptKind::kMessage).empty());
}

TEST_F(Stacking, AMessageTellsOfAPictureThatMovesBecauseAnotherModelCannotKeepItsWidth) {
  for (const bool in_panel : {false, true}) {
    host::BaseObject& projector = AddModel("M12");
    Type(projector, CalcMode::kDistance, 1400);
    // The lens shift is what makes this case matter: without it the centre of a narrower picture
    // would stay where it was.
    Edit(projector, PROJECTOR_SHIFT_V, 0.5);
    const double width = Cone(projector).sw;
    ChangeModel(projector, "B21Q", in_panel);
    EXPECT_LT(Cone(projector).sw, width - 100);
    // The count runs over both passes, so one message for each model change gives 1 and then 2.
    EXPECT_EQ(host::ShownTexts(host::PromptKind::kMessage).size(), in_panel ? 2 : 1);
  }
}

TEST_F(Stacking, AMessageNamesNoPictureThatMovedBefore) {
  // Leaves one reported move behind, which the next message must not repeat.
  ChangeModel(AddModel("A50"), "S42", /*in_panel=*/true);
  ASSERT_EQ(host::ShownTexts(host::PromptKind::kMessage).size(), 1);

  // The refused columns are another message of the same edit.
  host::BaseObject& rig = AddModel("C21");
  Type(rig, CalcMode::kDistance, 600);
  Type(rig, CalcMode::kWidth, 400);
  Edit(rig, STACK_ENABLED, true);
  Edit(rig, PROJECTOR_SHIFT_V, 0.6);
  // Types the illuminance that the rig already shows. This changes the mode but asks for the same
  // picture, so that the columns in the next edit are judged by their light.
  Type(rig, CalcMode::kLux, Get(rig.Data(), PROJECTOR_CALC_BLOCK)->lux);
  Edit(rig, STACK_COLUMNS, 4);
  const std::vector<std::string> messages = host::ShownTexts(host::PromptKind::kMessage);
  // One message belongs to the first projector and one to the whole edit of the columns, so a
  // refusal and a move do not open two dialogs.
  ASSERT_EQ(messages.size(), 2);
  EXPECT_TRUE(messages[1].starts_with("Image moved by 0.")) << messages[1];
}

TEST_F(Stacking, AMessageAboutManyPicturesNamesTenAndAdvisesOnAll) {
  host::BaseObject& rig = AddPile();
  for (int i = 0; i < 11; ++i) AddModel("A50");
  for (host::BaseObject* projector : CollectSceneProjectors(document_)) {
    if (projector == &rig) continue;
    // EditParameter is called directly, with one Settle after the last change, so that all twelve
    // projectors fall into the same message.
    host::EditParameter(*document_, *projector, PROJECTOR_MODEL.id, ModelId("S42"));
  }
  CalcBlockData block = *Get(rig.Data(), PROJECTOR_CALC_BLOCK);
  // AddPile typed the width last, so the block is already in the width mode and changing this one
  // field is enough to ask for 450 cm.
  block.sw_in_cm = 450;
  host::EditParameter(*document_, rig, PROJECTOR_CALC_BLOCK.id,
                      host::MakeCustomData(PROJECTOR_CALC_BLOCK.type, block));
  Settle();
  const std::vector<std::string> messages = host::ShownTexts(host::PromptKind::kMessage);
  ASSERT_EQ(messages.size(), 1);
  // Eleven single projectors and the rig make twelve moved pictures: ten are named and two are
  // counted. New projectors go to the front of the document, so the rig comes last, among the two
  // without a name, and its advice about fewer machines must appear all the same.
  for (const auto& [text, is_there] : {std::pair{"10. ", true},
                                       {"11. ", false},
                                       {"and 2 more", true},
                                       {"change the lens shift", true},
                                       {"fewer machines", true}}) {
    EXPECT_EQ(messages[0].find(text) != std::string::npos, is_there) << text << messages[0];
  }
}

TEST_F(Stacking, AProjectorOutsideItsDocumentGetsAnotherModelWithoutAMessage) {
  host::BaseObject& projector = AddModel("K30");
  Edit(projector, PROJECTOR_SHIFT_H, -0.34);
  // The owner has to live until the end of the test, because projector still refers to the object
  // that it holds.
  const host::Owned<host::BaseObject> removed = projector.Remove();
  host::BaseContainer before = projector.Data();
  Set(*projector.GetDataInstance(), PROJECTOR_MODEL, ModelId("M18"));
  projector.Message(MSG_PROJECTOR_RECONFIGURED, &before);
  Settle();
  // The shift is held to the new model's range even outside a document, so the silence does not
  // come from skipped work.
  EXPECT_LT(std::abs(StoredShift(projector.Data()).x), 0.17);
  EXPECT_TRUE(host::ShownTexts(host::PromptKind::kMessage).empty());
}

// One machine in the place of the lowest shows where the picture belongs.
TEST_F(Stacking, ARigsPictureStaysWhereThatOfOneMachineWouldBe) {
  struct Case {
    std::int32_t rows;
    double width;  // from 20 m
    // The vertical lens shift, typed before stacking.
    double shift;
    CalcMode mode;
    // Typed in the given mode after both projectors stand: centimetres for width and distance,
    // millimetres for a pixel.
    double value;
    bool reopened = false;
  };
  for (const Case& c : {Case{2, 1300, 0, CalcMode::kWidth, 2700},
                        {4, 1000, 0, CalcMode::kDistance, 4000},
                        {2, 1300, 0.2, CalcMode::kDistance, 2700, true},
                        {2, 1300, 0, CalcMode::kPixel, 2.2}}) {
    SCOPED_TRACE(std::to_string(c.rows) + " rows, then " + std::to_string(c.value));
    // The first pass builds the single machine and the second the rig, from the same inputs. Only
    // the switch differs.
    for (int i = 0; i < 2; ++i) {
      host::BaseObject& projector = AddModel("K50");
      Type(projector, CalcMode::kDistance, 2000);
      Type(projector, CalcMode::kWidth, c.width);
      Edit(projector, PROJECTOR_SHIFT_V, c.shift);
      Edit(projector, STACK_ROWS, c.rows);
      Edit(projector, STACK_ENABLED, i == 1);
    }
    if (c.reopened) document_ = Reopened(document_);
    Settle();
    // Reopening replaces the document, so no reference from the loop above may be used here. The
    // two are collected again and told apart by their switch, not by their order.
    std::vector<host::BaseObject*> both = CollectSceneProjectors(document_);
    ASSERT_EQ(both.size(), 2);
    if (Get(both[0]->Data(), STACK_ENABLED)) std::swap(both[0], both[1]);
    host::BaseObject& single = *both[0];
    host::BaseObject& rig = *both[1];
    const auto expect_same_picture = [&] {
      for (int i = 0; i < 4; ++i) ExpectNear(Corners(Cone(rig))[i], Corners(Cone(single))[i], 0.01);
    };
    expect_same_picture();
    const ProjectorCone before = Cone(rig);

    Type(single, c.mode, c.value);
    Type(rig, c.mode, c.value);
    expect_same_picture();
    // Takes back the last edit, which is the rig's. The single machine keeps the new value.
    document_->DoUndo();
    Settle();
    ExpectSameBeam(Cone(rig), before);
    // The value is typed again so that both projectors hold the same input before the rig is
    // unstacked and compared.
    Type(rig, c.mode, c.value);
    Edit(rig, STACK_ENABLED, false);
    ExpectSameBeam(Cone(rig), Cone(single));
    // The next case collects all projectors of the document and expects exactly two.
    for (host::BaseObject* projector : both) document_->DeleteObject(projector);
  }
}

TEST_F(Stacking, UnstackingBringsBackThePictureThatTheIlluminanceGave) {
  host::BaseObject& projector = AddModel("K50");
  Type(projector, CalcMode::kDistance, 2000);
  Type(projector, CalcMode::kLux, 1500);
  const ProjectorCone before = Cone(projector);
  // A second round shows that nothing drifts. The width follows from the illuminance, so each
  // switch changes the light and with it the picture, and an error left by one round would show in
  // the next.
  for (int times = 0; times < 2; ++times) {
    for (const bool stacked : {true, false}) Edit(projector, STACK_ENABLED, stacked);
    ExpectSameBeam(Cone(projector), before);
  }
}

// Three rows of these machines reach the picture only with a smaller gap, four do not reach it.
TEST_F(Stacking, TheGapGivesWayBeforeThePicture) {
  host::BaseObject& projector = AddModel("K50");
  Type(projector, CalcMode::kDistance, 1500);
  Type(projector, CalcMode::kWidth, 600);
  Edit(projector, STACK_ROWS, 2);
  Edit(projector, STACK_COLUMNS, 3);
  Edit(projector, STACK_ENABLED, true);
  Edit(projector, STACK_GAP, 30.0);
  const ProjectorCone before = Cone(projector);
  // Makes sure that two rows reach the picture with the full gap, so that a smaller one later is
  // the work of the added rows.
  ASSERT_NEAR(Get(projector.Data(), STACK_GAP), 30, kClose);

  Edit(projector, STACK_ROWS, 4);
  // Four rows are asked for and three granted. The gap gives way first, then the number of rows,
  // and the picture not at all.
  EXPECT_EQ(Get(projector.Data(), STACK_ROWS), 3);
  EXPECT_LT(Get(projector.Data(), STACK_GAP), 30);
  for (int i = 0; i < 4; ++i) ExpectNear(Corners(Cone(projector))[i], Corners(before)[i], 0.01);
}

// More machines give the illuminance on a wider picture, which they reach more easily.
TEST_F(Stacking, AStackIsJudgedByThePictureThatItsIlluminanceGives) {
  host::BaseObject& projector = AddModel("C21");
  Type(projector, CalcMode::kDistance, 1500);
  Type(projector, CalcMode::kLux, 6000);
  Edit(projector, STACK_ROWS, 1);
  Edit(projector, STACK_ENABLED, true);
  const double shift = ShiftOfOneMachine(projector.Data()).y;
  // At a fixed illuminance, n machines light n times the area, so seven give a picture up to about
  // 2.65 times as wide, as far as the lens allows. Judging them by the picture of one machine
  // would refuse too early.
  Edit(projector, STACK_ROWS, 7);
  EXPECT_EQ(Get(projector.Data(), STACK_ROWS), 7);
  EXPECT_TRUE(host::ShownTexts(host::PromptKind::kMessage).empty());

  Edit(projector, STACK_ROWS, 20);
  EXPECT_EQ(Get(projector.Data(), STACK_ROWS), 8);
  // Cutting 20 rows to 8 must not leave its mark on the shift that a single machine would have.
  EXPECT_NEAR(ShiftOfOneMachine(projector.Data()).y, shift, kClose);
  EXPECT_EQ(host::ShownTexts(host::PromptKind::kMessage).size(), 1);
}

// The lens of before gives too narrow a picture for the gap.
TEST_F(Stacking, OnlyTheLensThatGivesATypedWidthLimitsTheGap) {
  host::BaseObject& projector = AddModel("Tri T12");
  Type(projector, CalcMode::kDistance, 1500);
  Type(projector, CalcMode::kWidth, 900);
  Edit(projector, STACK_COLUMNS, 3);
  Edit(projector, STACK_ENABLED, true);
  Edit(projector, STACK_GAP, 60);
  Type(projector, CalcMode::kWidth, 270);
  const std::int32_t lens = Get(projector.Data(), PROJECTOR_LENS);
  Type(projector, CalcMode::kWidth, 500);
  // The test proves something only if the second width brings in another lens, so this is asserted
  // first.
  ASSERT_NE(Get(projector.Data(), PROJECTOR_LENS), lens);
  const double gap = Get(projector.Data(), STACK_GAP);
  // Typing the old gap again must give the value already there. If the earlier lens had still set
  // the limit, the gap would now grow.
  Edit(projector, STACK_GAP, 60);
  EXPECT_NEAR(Get(projector.Data(), STACK_GAP), gap, kClose) << "the widest possible";
}

}  // namespace
}  // namespace kavel

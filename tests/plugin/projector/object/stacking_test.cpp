// Several machines that light one picture, and what their lenses and their frame allow.
#include "tests/plugin/projector/object/beam_scene.h"

namespace kavel {
namespace {

using Stacking = BeamScene;

TEST_F(Stacking, StackingAUShapedLensShiftsEachMachineOntoThePicture) {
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
  ExpectNear(rig.units[1].position, single.world.off + single.world.v2 * rig.vertical_pitch);
  EXPECT_EQ(rig.units[0].shift_v, 0);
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

TEST_F(Stacking, AStackBeyondTheLensShiftIsTakenBackWithOneMessage) {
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

TEST_F(Stacking, AGapBeyondTheLensShiftIsNarrowedWithAMessage) {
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

}  // namespace
}  // namespace kavel

// Hangs random projectors from the printed tables alone, and compares the result with the scene.
// KAVEL_SEED hangs others.
#include <random>

#include "engine/placement/choice_ids.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/preference_store.h"
#include "plugin/illuminance/lux_measure.h"
#include "plugin/report/scene_capture.h"
#include "plugin/report/view_render.h"
#include "tests/support/marked_card.h"
#include "tests/support/printout.h"
#include "tests/support/projector_scene.h"
#include "tests/support/seeds.h"

namespace kavel {
namespace {

using host::Vector;

// Every choice is drawn from one generator seeded with the test's parameter, so a seed repeats its
// projector exactly. A draw that is added, removed or moved changes everything drawn after it, for
// all seeds.
class Hanging : public ProjectorScene, public ::testing::WithParamInterface<std::uint32_t> {
 protected:
  // The generator gives 32 bits, so the quotient lies in [0, 1) and high itself is not reached. A
  // draw of 2^31 gives the middle, such as 0 for -180 to 180.
  double Between(double low, double high) { return low + (high - low) * (random_() / 0x1p32); }
  // From 0 to count - 1; count must not be 0.
  int Below(std::size_t count) { return static_cast<int>(random_() % count); }
  bool OneIn(std::size_t count) { return Below(count) == 0; }
  // The braces fix the order of the three draws, which plain function arguments would not.
  Vector Around(double reach) {
    return {Between(-reach, reach), Between(-reach, reach), Between(-reach, reach)};
  }

  // Turned; most are also scaled evenly, mirrored, or scaled unevenly.
  host::Matrix RandomParent() {
    // All five are worked out before one is picked, so each call uses up the same number of draws.
    // The last has 0.5 to 1.9 on each axis, so no axis collapses or flips by chance.
    const Vector scales[] = {
        Vector(1), Vector(Between(0.5, 2)), {-1, 1, 1}, {1, -1, 1}, Vector(1.2) + Around(0.7)};
    const Vector scale = scales[Below(std::size(scales))];
    const host::Matrix turn = host::HPBToMatrix(Around(3));
    // Each axis is scaled along itself, so even a mirrored or uneven parent keeps its axes at
    // right angles.
    return {Around(900), turn.v1 * scale.x, turn.v2 * scale.y, turn.v3 * scale.z};
  }

  host::BaseObject& RandomCustom(host::BaseObject* parent) {
    host::BaseObject& custom = AddCustom(parent);
    Edit(custom, CUSTOM_MATRIX_WIDTH, 200 + Below(100));
    Edit(custom, CUSTOM_MATRIX_HEIGHT, 170 + Below(100));
    Edit(custom, CUSTOM_LENS_TYPE, Below(3));
    if (OneIn(2)) Edit(custom, CUSTOM_LENS_ROTATION, Between(-180, 180));
    if (OneIn(2)) Edit(custom, CUSTOM_CENTER_LENS_X, Between(-0.3, 0.3));
    if (OneIn(2)) Edit(custom, CUSTOM_CENTER_LENS_Y, Between(-0.5, 0.5));
    return custom;
  }

  host::BaseObject& RandomModel(host::BaseObject* parent) {
    const auto database = GetProjectorDatabase();
    // Drawn from the relations rather than from projectors and lenses separately, so that the lens
    // belongs to the projector.
    const RelationRow& pair = database->Relations()[Below(database->Relations().size())];
    host::BaseObject& model = AddModel(database->FindProjector(pair.IdProjector)->Label,
                                       database->FindLens(pair.IdLens)->Ref, parent);
    Edit(model, PROJECTOR_LENS_LOCKED, true);
    Edit(model, PROJECTOR_LENS, pair.IdLens);
    Edit(model, PROJECTOR_QUAD_PIXEL, OneIn(2));
    for (const ProjectorAccessoryRow* offer : database->ProjectorAccessoriesOf(pair.IdProjector)) {
      // Accessories without a frame are passed over, and each other one is taken by a coin toss.
      // All write the same parameter, so the last one taken stays; if none is, the choice is left
      // as it was.
      if (database->AccessoryFrameOf(offer->IdAccessory) == nullptr || OneIn(2)) continue;
      Edit(model, PROJECTOR_FRAME_CHOICE, ChoiceIdFromDatabaseId(offer->IdAccessory));
    }
    return model;
  }

  host::BaseObject& RandomProjector() {
    // The null carries the random matrix, so the projector itself has to cope with a parent that
    // is turned, mirrored or scaled.
    host::BaseObject* parent = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
    parent->SetMl(RandomParent());
    host::BaseObject& projector = OneIn(2) ? RandomCustom(parent) : RandomModel(parent);
    Type(projector, CalcMode::kDistance, Between(800, 3000));
    if (OneIn(2)) Type(projector, CalcMode::kWidth, Between(500, 1500));
    // Replaces a frame that the model may have been given above.
    if (OneIn(4)) Edit(projector, PROJECTOR_FRAME_CHOICE, kCustomFrameChoice);
    if (OneIn(2)) {
      Edit(projector, STACK_ENABLED, true);
      // One to three rows and columns, so a stack holds one to nine machines.
      Edit(projector, STACK_ROWS, 1 + Below(3));
      Edit(projector, STACK_COLUMNS, 1 + Below(3));
      Edit(projector, STACK_GAP, Between(0, 30));
    }
    Edit(projector, PROJECTOR_SHIFT_H, Between(-0.6, 0.6));
    Edit(projector, PROJECTOR_SHIFT_V, Between(-1, 1));
    Edit(projector, PROJECTOR_BANK, Between(-3, 3));
    if (OneIn(3)) Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
    if (OneIn(2)) projector.SetRelRot(Around(3));
    // Moves the parent once more after the projector has been set up below it.
    if (OneIn(3)) parent->SetMl(RandomParent());
    Settle();
    // So near that a stack may run out of shift.
    if (OneIn(4)) Type(projector, CalcMode::kDistance, Between(200, 500));
    return projector;
  }

  // A wall in the picture's plane and a camera that faces it, in whose square image the picture is
  // two thirds wide.
  host::BaseObject& AddWallAndCamera(const Hung& machine, const ProjectorCone& cone) {
    // Corners 0 and 2 lie opposite each other, so half-way between them is the middle of the
    // picture.
    const Vector middle = Lerp(Corners(cone)[0], Corners(cone)[2], 0.5);
    const auto add = [&](std::int32_t type, double depth) -> host::BaseObject& {
      host::BaseObject& object = *document_->InsertObject(host::BaseObject::Alloc(type));
      object.SetMl({middle + machine.forward * depth, machine.right, machine.up, machine.forward});
      return object;
    };
    // The box is 2 deep and its centre lies 1 behind the picture, so its front face falls exactly
    // into the picture's plane. At three times the picture's width it more than fills the camera's
    // image.
    add(host::Ocube, 1).SetParameter(host::CUBE_SIZE, Vector(3 * cone.sw, 3 * cone.sw, 2));
    host::BaseObject& camera = add(host::Ocamera, -20);
    // At its distance of 20 the camera then sees a width of 1.5 * sw, of which the picture takes
    // sw.
    camera.SetParameter(host::CAMERA_FOCUS, 36 * 20 / (1.5 * cone.sw));
    return camera;
  }

  // The camera's image has these pixels, and the picture is 48 pixels wide in its middle.
  void ExpectCardIn(const std::string& camera, int width, int height, double aspect) {
    // Takes -1 or 1 for each direction, with y growing downwards. In an image 72 wide the picture
    // runs from 36 - 24 = 12 to 60; in one 48 wide it fills the whole width.
    const auto corner = [&](double right, double down) {
      return Vector(width / 2.0 + 24 * right, height / 2.0 + 24 * aspect * down, 0);
    };
    ExpectMarkedCardOn(*RenderView(document_, {camera, width, height}).bitmap,
                       {corner(-1, -1), corner(1, -1), corner(1, 1), corner(-1, 1)}, 2);
  }

  std::mt19937 random_{GetParam()};
};

TEST_P(Hanging, GivesThePictureAndTheLightOfTheScene) {
  host::BaseObject& projector = RandomProjector();
  const Printout printout(CaptureReportScene(*document_));
  // Rebuilt from the printed figures, not from the scene, so a wrong or too coarsely rounded
  // figure shows up as a picture in the wrong place.
  const std::vector<Hung> machines = printout.Machines();
  const ProjectorCone cone = Cone(projector);
  const Quad planned = Corners(cone);
  for (const Hung& machine : machines) ExpectPictureAt(planned, machine);
  // The throw ratio. Rounding to three decimals can be off by 0.0005, which the tolerance just
  // covers; 0.51 below does the same for whole lux.
  EXPECT_NEAR(printout.Figure(TableSource::kSurfaces, 0, 3), cone.d_scr / cone.sw, 6e-4);
  EXPECT_EQ(printout.Figure(TableSource::kInventory, 1, 4), machines.size());

  const double lux = printout.Figure(TableSource::kSurfaces, 0, 5);
  const Vector middle = Lerp(planned[0], planned[2], 0.5);
  LuxMeasure meter;
  // The printed lux is checked twice, by the meter and by adding up the beams at the same point.
  meter.MeasureAt(document_, middle, false);
  EXPECT_NEAR(meter.Reading().total_lux, lux, 0.51);
  EXPECT_NEAR(LumaLuxAtPoint(CollectLitProjectorSources(document_).beam_set, ToDreulPoint(middle)),
              lux, 0.51);

  // If a machine misses the planned picture, the pictures do not lie on top of each other, and
  // there is no single card to look for.
  if (std::ranges::any_of(machines, [](const Hung& machine) { return machine.miss > 0; })) return;
  // With a bent lens, the machine may stand in its own beam.
  const bool bent = Dot(projector.GetCache()->GetMg().v3, cone.world.v3) < 0.99;
  if (bent && Get(projector.Data(), PROJECTOR_FRAME_CHOICE) != kNoFrameChoice) return;
  const host::BaseObject& camera = AddWallAndCamera(machines.front(), cone);
  MarkCard(*SlideCardShader(projector));
  // The pictures of a stack add up on the wall, so each of n machines gets 1/n and the sum is as
  // bright as a single card.
  Edit(projector, PROJECTOR_SLIDE_STRENGTH, 1.0 / machines.size());
  for (const bool mapped : {true, false}) {
    SCOPED_TRACE(mapped ? "camera mapping" : "lights");
    EditPreferences([&](host::BaseContainer& data) { data.SetData(PREFS_CAMERA_MAPPING, mapped); });
    // The preference is not part of the projector's own data, so the projector has to be marked
    // for it to be built again in the other mode.
    projector.SetDirty(host::DIRTYFLAGS_DATA);
    Settle();
    // The camera sees 1.5 times the picture's width, and 72 pixels are 1.5 times the 48 that the
    // check expects.
    ExpectCardIn(SceneCameraId(camera), 72, 72, cone.aspect);
    // Seen from the projector the picture fills the image, so the height follows from the aspect:
    // 0.625 gives 30 rows. This view is left out for a bent lens.
    if (!bent)
      ExpectCardIn(ProjectorCameraId(projector), 48, static_cast<int>(48 * cone.aspect),
                   cone.aspect);
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, Hanging, ::testing::ValuesIn(SeedsToPlay(12)));

}  // namespace
}  // namespace kavel

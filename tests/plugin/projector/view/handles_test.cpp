// Picking and dragging a projector's handles, by pixel, through the host.
#include <functional>
#include <limits>
#include <numbers>
#include <span>

#include "engine/catalogue/database_service.h"
#include "engine/placement/rig_fit.h"
#include "engine/placement/stack_fit.h"
#include "host/system/faults.h"
#include "host/system/pointer.h"
#include "plugin/base/lens_loss_override.h"
#include "plugin/base/preference_store.h"
#include "plugin/base/root_path.h"
#include "tests/plugin/projector/view/view_scene.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

constexpr double kPi = std::numbers::pi;

// Fixture for drags in a view. Its helpers read the result back from the scene as world points,
// pixels or drawn shapes, so that the tests compare what the user would see and not only stored
// parameters.
class Handles : public ViewScene {
 protected:
  static double Value(const host::BaseObject& projector, const Param<double>& param) {
    return Get(projector.Data(), param);
  }

  static void ExpectAimed(const host::BaseObject& projector) {
    // Ties together the beam, the target, the throw ratio and the camera in the cache, which a
    // drag could otherwise leave out of step with one another.
    const ProjectorCone cone = Cone(projector);
    // The beam runs along the cone's negative z axis, so the point at the throw distance on it has
    // to be the target.
    EXPECT_AT(cone.world * host::Vector(0, 0, -cone.d_scr), Target(projector), 1e-6);
    // Width times throw ratio is the distance: 400 wide at a ratio of 1.25 is 500 away.
    EXPECT_NEAR(cone.sw * cone.tr, cone.d_scr, 1e-3);
    const host::Matrix camera = FindProjectorCamera(projector.GetCache())->GetMg();
    EXPECT_AT(camera.off, cone.world.off, 1e-6);
    // The camera looks along its positive z axis, so that axis is opposite to the one of the cone.
    EXPECT_AT(camera.v3, -cone.world.v3, 1e-6);
  }

  void ExpectMovedOnScreen(const host::Vector& from, const host::Vector& to, Point2 way) const {
    // Compares the ways in pixels only, so a change of depth along the line of sight does not show
    // here.
    EXPECT_NEAR(PixelOf(to).x - PixelOf(from).x, way.x, 1e-6);
    EXPECT_NEAR(PixelOf(to).y - PixelOf(from).y, way.y, 1e-6);
  }

  // A pixel on the casing, clear of the lens's own handle.
  Point2 OnBody(const host::BaseObject& projector) const {
    // The beam leaves along negative z, so a positive z lies behind the lens.
    return PixelOf(Cone(projector).world * host::Vector(0, 0, 45));
  }

  static const TrGaugeSlot& Bar(host::BaseObject& projector, std::string_view lens) {
    // The lens has to have a bar on the gauge, as the result of the search is used without a
    // check.
    return *std::ranges::find(State(projector).gauge.slots, LensId(lens), &TrGaugeSlot::lens_id);
  }

  bool DrawsOnlyFiniteNumbers() const {
    double sum = 0;
    // A finite number times 0 is 0, but infinity or NaN times 0 is NaN, and once the sum is NaN it
    // stays so. A single bad coordinate therefore makes the comparison at the end false.
    const auto add = [&](const host::Vector& v) { sum += (v.x + v.y + v.z) * 0; };
    for (const auto& line : Drawn<host::drawn::Line>()) add(line.from + line.to);
    for (const auto& line : SceneLines()) add(line.from + line.to);
    for (const auto& handle : Drawn<host::drawn::Handle>()) add(handle.point);
    for (const auto& polygon : Drawn<host::drawn::Polygon>())
      std::ranges::for_each(polygon.points, add);
    for (const auto& texture : Drawn<host::drawn::Texture>()) {
      for (const host::TextureCorner& corner : texture.corners) add(corner.point + corner.normal);
    }
    return sum == 0;
  }
};

TEST_F(Handles, EveryIconIsHitWhereItIsDrawn) {
  host::BaseObject& projector = Select(AddModel("H20", "NG-14", AddTurnedParent()));
  // An icon can be drawn at more than one place. The count catches one that is missing, which the
  // loop alone would pass over.
  const auto expect_hits = [&](std::size_t icons) {
    Settle();
    std::size_t found = 0;
    for (const InsetTool& tool : kInsetTools) {
      for (const Point2 place : IconPlaces(tool.icon)) {
        EXPECT_EQ(HandleAt(projector, place), tool.handle) << place.x << ", " << place.y;
        ++found;
      }
    }
    EXPECT_EQ(found, icons);
  };
  expect_hits(9);
  EXPECT_EQ(HandleAt(projector, PixelOf(Lens(projector))), kBodyHandle);
  EXPECT_EQ(HandleAt(projector, OnBody(projector)), kBodyHandle);
  EXPECT_EQ(HandleAt(projector, Cell(projector).inset->offset), Handle::kShiftDrag);
  EXPECT_EQ(HandleAt(projector, {300, 50}), std::nullopt);
  EXPECT_EQ(RecordsOf(&projector)->hold.mode, HoldMode::kNone) << "hovering grabs nothing";

  // Remembered while the handles are shown, as there is no icon to look up once they are hidden.
  const Point2 target = Icon(HudIcon::kLensShift);
  Edit(projector, DISPLAY_HANDLES, false);
  EXPECT_EQ(HandleAt(projector, target), std::nullopt);
  Edit(projector, DISPLAY_HANDLES, true);

  LookFrom({9000, 2000, -9000}, Target(projector));  // they would cover each other
  // A frame that does not begin at 0, so that a mix-up between pixels of the view and pixels of
  // the frame would show.
  View().SetFrame(host::ViewFrame{40, 30, 840, 630});
  Settle();
  for (const HudIcon icon : {HudIcon::kScreenWidth, HudIcon::kBanking, HudIcon::kAxisCentre}) {
    const Point2 first = Icon(HudIcon::kLensShift);
    EXPECT_GE(std::hypot(Icon(icon).x - first.x, Icon(icon).y - first.y), 41.9);
  }
  expect_hits(9);

  View().SetSceneCamera(&projector);
  expect_hits(8);
  // The middle of the frame: (40 + 840) / 2 = 440 and (30 + 630) / 2 = 330. Through the projector,
  // its target lies straight ahead.
  EXPECT_EQ(Icon(HudIcon::kLensShift), (Point2{440, 330}));
  EXPECT_EQ(Icon(HudIcon::kScreenWidth), (Point2{440, 220}));
  EXPECT_EQ(HandleAt(projector, {300, 200}), std::nullopt) << "the body is behind the camera";
}

TEST_F(Handles, DraggingTheTargetKeepsTheLensAndEscapeRestoresBoth) {
  host::BaseObject& projector = Select(AddCustom(AddTurnedParent()));
  const host::Vector lens = Lens(projector);
  const host::Vector target = Target(projector);
  const auto corners = Corners(Cone(projector));

  // The escaped drag comes first and has to restore the scene, so that the same drag can be
  // repeated from the same start.
  DragBy(Icon(HudIcon::kLensShift), {120, -70}, 0, host::DragEnd::kEscape);
  EXPECT_AT(Target(projector), target, 1e-6);
  EXPECT_AT(Corners(Cone(projector))[0], corners[0], 1e-6);

  DragBy(Icon(HudIcon::kLensShift), {120, -70});
  EXPECT_AT(Lens(projector), lens, 1e-6);
  ExpectMovedOnScreen(target, Target(projector), {120, -70});
  ExpectAimed(projector);

  // The exact opposite way. All corners have to come back, which also shows that neither size nor
  // roll has drifted.
  DragBy(Icon(HudIcon::kLensShift), {-120, 70});
  for (int i = 0; i < 4; ++i) EXPECT_AT(Corners(Cone(projector))[i], corners[i], 1e-6);
}

TEST_F(Handles, ThroughTheProjectorTheTargetFollowsThePointerWithoutRunningAway) {
  host::BaseObject& projector = Select(AddCustom());
  View().SetSceneCamera(&projector);
  Settle();
  const host::Vector target = Target(projector);
  const double width = Cone(projector).sw;
  DragBy(Icon(HudIcon::kLensShift), {250, -100});  // of 1000 pixels
  // The picture fills the 1000 pixels of the view, so 250 pixels are a quarter of its width.
  // Pixels count downwards, so -100 raises the target by a tenth of the width.
  EXPECT_AT(Target(projector), target + host::Vector(0.25, 0.1, 0) * width, 1e-6);
  ExpectAimed(projector);
}

TEST_F(Handles, ThroughTheProjectorItsLensIsMovedByTheToolbar) {
  host::BaseObject& projector = Select(AddCustom());
  View().SetSceneCamera(&projector);
  Settle();
  const host::Vector lens = Lens(projector), target = Target(projector);
  // The last place of an icon is the one in the toolbar. In the scene, the lens cannot be grabbed
  // while the view looks through it.
  DragBy(IconPlaces(HudIcon::kProjector).back(), {100, 0});  // of 1000 pixels
  EXPECT_AT(Lens(projector), lens + host::Vector(0.1, 0, 0) * Cone(projector).sw, 1);
  EXPECT_AT(Target(projector), target, 1e-6);
}

TEST_F(Handles, AFreeProjectorTurnsToItsDraggedTarget) {
  for (const bool has_longer_lens : {false, true}) {
    host::BaseObject& projector = Select(has_longer_lens ? AddModel("K30") : AddCustom());
    if (has_longer_lens) {
      // The two widths are typed one after the other, and the second, much narrower one asks for a
      // longer lens than the first.
      for (const double width : {660, 170}) Type(projector, CalcMode::kWidth, width);
    }
    Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
    projector.SetRelRot({0.3, 0, 0});
    Settle();
    const host::Vector lens = Lens(projector);
    // The point where the beam ends now. The free projector was turned away from its old target,
    // so this point has to follow the pointer.
    const host::Vector ahead = Cone(projector).world * host::Vector(0, 0, -Cone(projector).d_scr);
    DragBy(Icon(HudIcon::kLensShift), {60, 40});
    EXPECT_AT(Lens(projector), lens, 1e-6);
    ExpectMovedOnScreen(ahead, Target(projector), {60, 40});
    ExpectAimed(projector);
    // Removed, so that the next round has no second projector in the view that could be hit
    // instead.
    document_->DeleteObject(&projector);
  }
}

TEST_F(Handles, AFreePictureKeepsItsRollWhileItsTargetIsDragged) {
  host::BaseObject& projector = Select(AddCustom());
  Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
  for (const double roll : {0.0, 0.4}) {
    projector.SetRelRot({0, 0, roll});
    Settle();
    const host::Matrix before = projector.GetMg();
    // The three ways add up to nothing: 0 + 200 - 200 and 150 + 0 - 150. After the last one the
    // projector has to face as it did before.
    for (const Point2& way : {Point2{0, 150}, {200, 0}, {-200, -150}}) {
      DragBy(Icon(HudIcon::kLensShift), way);
      // The third angle is the bank. It is checked after every drag, since a roll that crept in
      // could cancel out by the end.
      EXPECT_NEAR(host::MatrixToHPB(projector.GetMg()).z, roll, 1e-6);
    }
    EXPECT_AT(projector.GetMg().v3, before.v3, 1e-6);
  }
}

TEST_F(Handles, AFreePictureOnTheFloorDoesNotSpinWhileItsTargetPassesBelowTheLens) {
  host::BaseObject& projector = Select(AddCustom());
  Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
  // Points almost straight down, 0.25 radians off, where heading and roll are hard to tell apart.
  projector.SetRelRot({0, -kPi / 2 + 0.25, 0});
  View().SetProjectionType(1);
  // A camera 900 above, looking down, with x to the right and z upwards on the screen.
  View().GetEditorCamera().SetMg({{0, 900, 0}, {1, 0, 0}, {0, 0, 1}, {0, -1, 0}});
  Settle();
  const host::Matrix before = projector.GetMg();
  const Point2 lens = PixelOf(before.off);
  const Point2 target = Icon(HudIcon::kLensShift);
  // Three times the way from the target to the lens: the target passes below the lens and ends
  // twice as far away on the other side.
  DragBy(target, {0, 3 * (lens.y - target.y)});
  // The sign of z has changed, so the beam now leans the other way. The x axis must not have
  // turned with it, or the picture would have spun by half a turn.
  EXPECT_LT(projector.GetMg().v3.z * before.v3.z, -0.1);
  EXPECT_AT(projector.GetMg().v1, before.v1, 1e-6);
}

TEST_F(Handles, AFreeProjectorIsDrawnAndMovedWithoutItsOldTarget) {
  host::BaseObject& projector = Select(AddCustom());
  Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
  Type(projector, CalcMode::kDistance, 350);
  // The beam has to keep its distance, be drawn from the projector's own origin to its picture,
  // and carry the target's icon at its end.
  const auto expect_beam = [&] {
    EXPECT_NEAR(Cone(projector).d_scr, 350, 1e-6);
    EXPECT_TRUE(HasLine(projector.GetMg().off, Corners(Cone(projector))[0]));
    EXPECT_NEAR(Icon(HudIcon::kLensShift).x, PixelOf(Target(projector)).x, 1e-6);
  };
  expect_beam();
  for (const HudIcon tool : {HudIcon::kProjector, HudIcon::kAxisCentre}) {
    const host::Vector lens = Lens(projector);
    DragBy(IconPlaces(tool).back(), {30, -20});
    ExpectMovedOnScreen(lens, Lens(projector), {30, -20});
    // Brings the projector back to a place near the middle of the view, so that the next tool
    // starts from there and the beam is checked after a plain move as well.
    projector.SetAbsPos({0, 40, 0});
    Settle();
    expect_beam();
  }
  DragBy(IconPlaces(HudIcon::kBanking).back(), {150, 0});
  EXPECT_EQ(Value(projector, PROJECTOR_BANK), 0) << "it has no dial";
}

TEST_F(Handles, ADragThatChangesTheLensKeepsTheAimAndRenames) {
  for (const bool by_target : {true, false}) {
    host::BaseObject& projector = Select(AddModel("H20", "NG-14"));
    Type(projector, CalcMode::kWidth, 300);
    // A view from the side, in which the throw runs across the screen.
    LookFrom({1500, 0, 250}, {0, 0, 250});
    Settle();
    const host::String name = projector.GetName();
    // Moving the target one way or the body the other changes the throw alike. The width is held
    // at 300, so the ratio has to change and with it the lens.
    by_target ? DragBy(Icon(HudIcon::kLensShift), {260, 0}) : DragBy(OnBody(projector), {-260, 0});
    EXPECT_NE(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-14"));
    EXPECT_NE(projector.GetName(), name);
    EXPECT_NEAR(Cone(projector).sw, 300, 1e-6);
    ExpectAimed(projector);
  }
}

TEST_F(Handles, TheBodyMovesAloneOrWithItsTarget) {
  host::BaseObject& projector = Select(AddCustom(AddTurnedParent()));
  host::Vector lens = Lens(projector);
  const host::Vector target = Target(projector);
  DragBy(OnBody(projector), {-40, -60});
  ExpectMovedOnScreen(lens, Lens(projector), {-40, -60});
  EXPECT_AT(Target(projector), target, 1e-6);
  ExpectAimed(projector);

  const host::Vector aim = target - Lens(projector);
  lens = Lens(projector);
  // Calls the drag directly instead of sending pointer events, so the message that ends it has to
  // be sent by hand as well. With Shift, the press on the lens takes the target along.
  ASSERT_TRUE(BeginGeneratorHandleDrag(&projector, false, View(), PixelOf(lens)));
  MoveGeneratorHandle(&projector, View(), host::QSHIFT, {PixelOf(lens).x + 30, PixelOf(lens).y});
  projector.Message(host::MSG_DRAG_ENDED);
  Settle();
  ExpectMovedOnScreen(lens, Lens(projector), {30, 0});
  EXPECT_AT(Target(projector) - Lens(projector), aim, 1e-6);

  // Half-way along the beam is where the centre handle sits. Dragging it moves both ends, so the
  // aim stays the same vector.
  const host::Vector centre = Lens(projector) + aim * 0.5;
  DragBy(Icon(HudIcon::kAxisCentre), {50, 20});
  ExpectMovedOnScreen(centre, Lens(projector) + aim * 0.5, {50, 20});
  EXPECT_AT(Target(projector) - Lens(projector), aim, 1e-6);
}

TEST_F(Handles, AShiftThatIsHeldWhenAZoomBeginsTakesTheTargetAlongUntilADrag) {
  const host::Vector move = {40, 30, -20};
  for (const bool free : {false, true}) {
    for (const bool dragged : {false, true}) {
      host::BaseObject& projector = Select(AddCustom());
      Edit(projector, PROJECTOR_FREE_FROM_TARGET, free);
      // Shift is down only while the message arrives and is released at once, so the projector has
      // to remember what it saw then.
      host::SetPointer({.qualifier = host::QSHIFT});
      projector.Message(host::MSG_ZOOM_STARTED);
      host::SetPointer({});
      // A drag has a key state of its own and puts an end to the one remembered from the zoom.
      if (dragged) DragBy(PixelOf(Lens(projector)), {-40, -60});
      Edit(projector, PROJECTOR_FREE_FROM_TARGET, false);
      const host::Vector target = Target(projector);
      host::EditParameter(*document_, projector, host::ID_BASEOBJECT_REL_POSITION,
                          projector.GetMl().off + move);
      Settle();
      // The bool counts as 1 or 0: without a drag the target makes the whole move, after a drag it
      // stays.
      EXPECT_AT(Target(projector), target + move * !dragged, 1e-6) << free << dragged;
    }
  }
}

TEST_F(Handles, TheLensStaysUnderThePointerWhenAnotherIsMounted) {
  host::BaseObject& projector = AddModel("C21");
  // The distance is typed before the width, and the two end at 400 / 450, a ratio of about 0.89.
  // The assertion below makes sure that this has mounted the expected lens.
  Type(projector, CalcMode::kDistance, 400);
  Type(projector, CalcMode::kWidth, 450);
  Select(projector);
  const host::Vector lens = Lens(projector);
  const host::Vector target = Target(projector);
  ASSERT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("QM-085"));
  DragBy(Icon(HudIcon::kProjector), {-360, 200});
  EXPECT_NE(Get(projector.Data(), PROJECTOR_LENS), LensId("QM-085"));
  // Another lens can sit elsewhere on the casing, so it is the new lens, not the origin of the
  // object, that has to end up under the pointer.
  ExpectMovedOnScreen(lens, Lens(projector), {-360, 200});
  EXPECT_AT(Target(projector), target, 1e-6);
  ExpectAimed(projector);
}

// The last figure takes a lens that is mounted, while the one that the stand had gives it, too.
TEST_F(Handles, EqualProjectorsThatWereMovedWithTheirPictureGetEqualLenses) {
  // Three ways to move the lens and the picture together: by the centre handle, by the body with
  // Shift, and by coordinates while the projector is free.
  const std::vector<std::function<void(host::BaseObject&)>> moves = {
      [&](auto&) { DragBy(IconPlaces(HudIcon::kAxisCentre).back(), {60, 10}); },
      [&](auto&) { DragBy(IconPlaces(HudIcon::kProjector).back(), {60, 10}, host::QSHIFT); },
      [&](host::BaseObject& projector) {
        Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
        projector.SetAbsPos({400, 0, 0});
        Settle();
        Edit(projector, PROJECTOR_FREE_FROM_TARGET, false);
      }};
  struct Case {
    double distance, first_width, width;
    // How many of the moves above apply, counted from the first. The second case uses 2 and so
    // leaves out the move by coordinates.
    std::size_t moves;
  };
  // The second one is taken off its stand by the first figure. Once free, it stays there.
  for (const Case& c : {Case{2400, 1200, 1250, 3}, {300, 800, 200, 2}}) {
    for (const auto& move : std::span(moves).first(c.moves)) {
      std::array<host::BaseObject*, 2> both;
      // Both get the same history up to here, and only the second one is moved. Any difference at
      // the end therefore comes from the move.
      for (host::BaseObject*& projector : both) {
        projector = &AddModel("C26");
        Type(*projector, CalcMode::kDistance, c.distance);
        Type(*projector, CalcMode::kWidth, c.first_width);
      }
      const host::Vector lens = Lens(Select(*both[1]));
      move(*both[1]);
      // If the projector had not moved, the comparison below would hold without showing anything.
      ASSERT_GT(Length(Lens(*both[1]) - lens), 1);
      for (host::BaseObject* projector : both) Type(*projector, CalcMode::kWidth, c.width);
      EXPECT_EQ(Get(both[1]->Data(), PROJECTOR_LENS), Get(both[0]->Data(), PROJECTOR_LENS));
      EXPECT_NEAR(Cone(*both[1]).d_scr, Cone(*both[0]).d_scr, 1e-6);
      for (host::BaseObject* projector : both) document_->DeleteObject(projector);
    }
  }
}

// The origin stands at the lens, half-way or at the target, and moves what is there.
TEST_F(Handles, AClickOnAPictureHandleLeavesWhatMovesWithTheOrigin) {
  const host::Vector move = {40, 30, -20};
  for (const HudIcon placing : {HudIcon::kProjector, HudIcon::kLensShift, HudIcon::kAxisCentre}) {
    for (const HudIcon picture : {HudIcon::kScreenWidth, HudIcon::kBanking}) {
      SCOPED_TRACE(std::to_string(static_cast<int>(placing)) + ", then " +
                   std::to_string(static_cast<int>(picture)));
      host::BaseObject& projector = Select(AddCustom(AddTurnedParent()));
      // A drag of no length is a click. It puts the origin at the place of this handle.
      DragBy(IconPlaces(placing).back(), {});
      // The second click is on a handle that shapes the picture and must leave the origin where
      // the first one put it.
      DragBy(IconPlaces(picture).back(), {});
      const host::Vector lens = Lens(projector);
      const host::Vector target = Target(projector);
      const host::Vector origin = projector.GetMg().off;

      projector.SetAbsPos(origin + move);
      Settle();
      // The bool switches the move on or off. With the origin at the target the lens stays, with
      // the origin at the lens the target stays, and half-way along both conditions hold, so both
      // ends move.
      EXPECT_AT(Lens(projector), lens + move * (Length(origin - target) > 1), 1e-6);
      EXPECT_AT(Target(projector), target + move * (Length(origin - lens) > 1), 1e-6);
      ExpectAimed(projector);
    }
  }
}

TEST_F(Handles, AnOriginInMidBeamStaysThereWhenAnotherLensIsMounted) {
  for (const bool picture_clicked : {false, true}) {
    host::BaseObject& projector = Select(AddModel("H10"));
    Type(projector, CalcMode::kDistance, 1860);
    // The ratio is 1860 / 739, about 2.5. Typing 352 below raises it to about 5.3, which the first
    // lens has to be unable to give.
    Type(projector, CalcMode::kWidth, 739);
    const std::int32_t lens = Get(projector.Data(), PROJECTOR_LENS);
    DragBy(IconPlaces(HudIcon::kAxisCentre).back(), {});
    if (picture_clicked) DragBy(IconPlaces(HudIcon::kScreenWidth).back(), {});
    const host::Vector origin = projector.GetMg().off;
    Type(projector, CalcMode::kWidth, 352);
    ASSERT_NE(Get(projector.Data(), PROJECTOR_LENS), lens);
    // A wide tolerance, since the other lens may shift the origin a little. It must not jump to an
    // end of a beam that is 1860 long.
    EXPECT_AT(projector.GetMg().off, origin, 20) << picture_clicked;
    document_->DeleteObject(&projector);
  }
}

TEST_F(Handles, APressOnAnAxisMovesAlongItAndLeavesOneCopy) {
  host::BaseObject& projector = Select(AddCustom());
  const Point2 origin = PixelOf({});
  // The axis can be picked 140 pixels above the origin but no longer at 160, so its end lies
  // between the two.
  EXPECT_EQ(PickGeneratorAt(*document_, View(), int(origin.x), int(origin.y) - 140), &projector);
  EXPECT_EQ(PickGeneratorAt(*document_, View(), int(origin.x), int(origin.y) - 160), nullptr);

  const Point2 press = PixelOf({0, 60, 0});
  ASSERT_TRUE(BeginGeneratorHandleDrag(&projector, true, View(), press));
  // A move to the place of the press is no move, so it must not make a copy yet.
  MoveGeneratorHandle(&projector, View(), 0, press);
  EXPECT_EQ(projector.GetNext(), nullptr) << "nothing has moved yet";
  for (const double way : {20, 50}) {
    // The 30 pixels sideways are there to be ignored, since only the part along the axis counts.
    // Two steps show that a copy is made once and not with each move.
    MoveGeneratorHandle(&projector, View(), 0, {press.x + 30, press.y - way});
  }
  projector.Message(host::MSG_DRAG_ENDED);
  Settle();
  EXPECT_GT(Lens(projector).y, 30);
  EXPECT_AT(Lens(projector), host::Vector(0, Lens(projector).y, 0), 1e-9);

  ASSERT_EQ(CollectSceneProjectors(document_).size(), 2u);
  const host::BaseObject& copy = *projector.GetNext();
  // The copy stays where the drag began, and the projector that was grabbed moves on. The copy is
  // not selected and has a slide shader of its own, so editing one does not alter the other.
  EXPECT_AT(Lens(copy), host::Vector(), 1e-9);
  EXPECT_FALSE(copy.GetBit(host::BIT_ACTIVE));
  EXPECT_NE(SlideCardShader(copy), SlideCardShader(projector));
  // One undo takes back the move and the copy together.
  document_->DoUndo();
  EXPECT_EQ(CollectSceneProjectors(document_).size(), 1u);
}

TEST_F(Handles, TheWidthChangesAtTheSameDistanceWithinTheLensRange) {
  host::BaseObject& projector = Select(AddCustom());
  ASSERT_NEAR(Cone(projector).d_scr, 500, 1e-9);
  const struct {
    double way;
    std::int32_t qualifier;
    double width;
  } steps[] = {{-81, 0, 498}, {-12, host::QSHIFT, 483.1}, {900, 0, 625}, {-900, 0, 500 / 1.5}};
  for (const auto& step : steps) {
    // The 15 pixels downwards must not count, as the handle follows only the sideways part.
    DragBy(Icon(HudIcon::kScreenWidth), {step.way, 15}, step.qualifier);
    EXPECT_NEAR(Cone(projector).sw, step.width, 1e-6);
    EXPECT_NEAR(Cone(projector).d_scr, 500, 1e-6);
    ExpectAimed(projector);
  }
}

TEST_F(Handles, TheWidthFollowsThePointerWhileTheCatalogueLacksTheModel) {
  host::BaseObject& projector = Select(AddModel("P100B", "TS-23"));
  const double width = Value(projector, PROJECTOR_WIDTH);
  const auto catalogue = DatabaseService::Instance().CandidatePaths();
  // Without any path there is no catalogue to read, so the range of the lens is unknown during the
  // drag. The service is shared by the whole process, so the paths are put back at the end.
  DatabaseService::Instance().SetCandidatePaths({});
  DragBy(Icon(HudIcon::kScreenWidth), {40, 0});
  // 40 pixels at 0.25 % each make 10 %.
  EXPECT_NEAR(Value(projector, PROJECTOR_WIDTH), 1.1 * width, 1);
  DatabaseService::Instance().SetCandidatePaths(catalogue);
}

// Small pictures are out of reach for the outer machines of a stack.
TEST_F(Handles, ADragTellsWhereItLeavesAStacksPictureAndOneThatReturnsRestoresIt) {
  struct Gesture {
    HudIcon icon;
    CalcMode mode;
    Point2 away;
  };
  for (const Gesture& gesture : {Gesture{HudIcon::kScreenWidth, CalcMode::kWidth, {-220, 0}},
                                 {HudIcon::kProjector, CalcMode::kDistance, {275, 0}}}) {
    host::BaseObject& projector = AddModel("K50");
    Type(projector, CalcMode::kDistance, 1500);
    Type(projector, CalcMode::kWidth, 1000);
    // Repeats a figure that already holds, so that the calculation ends in the mode that belongs
    // to the gesture: its own width or its own distance is the one kept.
    Type(projector, gesture.mode, gesture.mode == CalcMode::kWidth ? 1000 : 1500);
    Edit(projector, STACK_ROWS, 4);
    Edit(projector, STACK_COLUMNS, 2);
    Edit(projector, STACK_ENABLED, true);
    Edit(projector, STACK_GAP, 40);
    LookFrom({3000, 0, 750}, {0, 0, 750});
    Select(projector);
    const ProjectorCone before = Cone(projector);
    // Returns how many messages have been shown so far. The host keeps adding to that list, also
    // across the two rounds, so the checks compare with a count taken before.
    const auto drag = [&](std::vector<host::PointerStep> steps, host::DragEnd end) {
      const Point2 icon = IconPlaces(gesture.icon).back();
      host::PressInView(View(), {std::floor(icon.x), std::floor(icon.y), 0, std::move(steps), end});
      Settle();
      return host::ShownTexts(host::PromptKind::kMessage).size();
    };
    const host::PointerStep away = {gesture.away.x, gesture.away.y, 0};
    const host::PointerStep back = {-gesture.away.x, -gesture.away.y, 0};
    const std::size_t told = host::ShownTexts(host::PromptKind::kMessage).size();
    // Away and back in a single drag. The picture leaves the reachable region on the way, but only
    // the end counts, so no message may appear and the gap has to be 40 again.
    EXPECT_EQ(drag({away, back}, host::DragEnd::kRelease), told);
    for (int i = 0; i < 4; ++i) EXPECT_AT(Corners(Cone(projector))[i], Corners(before)[i], 0.01);
    EXPECT_NEAR(Value(projector, STACK_GAP), 40, 1e-6);

    EXPECT_EQ(drag({away}, host::DragEnd::kEscape), told);
    // Now the drag ends out of reach, and exactly one message may appear, however many steps were
    // made on the way.
    ASSERT_EQ(drag({away}, host::DragEnd::kRelease), told + 1);
    EXPECT_TRUE(host::ShownTexts(host::PromptKind::kMessage).back().starts_with("Image moved by"));
    document_->DeleteObject(&projector);
  }
}

// The press mounts a lens whose picture is too narrow for the gap.
TEST_F(Handles, AGapComesBackInTheSameDragAfterAPressOnAnotherLens) {
  host::BaseObject& projector = Select(AddModel("Tri T12"));
  Type(projector, CalcMode::kDistance, 1500);
  Type(projector, CalcMode::kWidth, 900);
  Edit(projector, STACK_ROWS, 1);
  Edit(projector, STACK_COLUMNS, 3);
  Edit(projector, STACK_ENABLED, true);
  Edit(projector, STACK_GAP, 60);
  // A copy, because the press changes the gauge, and the second drag still needs the marker's
  // place from before.
  const TrGaugeCache gauge = State(projector).gauge;
  const Point2 bar = gauge.slots.back().box.Centre();
  // The press alone mounts the lens of the last bar, and the gap of 60 falls below 30.
  DragBy(bar, {0, 0});
  EXPECT_LT(Value(projector, STACK_GAP), 30);
  document_->DoUndo();
  Settle();
  // Presses the same bar but drags the marker back to where it stood. The gap has to return to 60,
  // so the drag must remember the gap from before the press and not the reduced one.
  DragBy(bar, {0, gauge.tr_pos - bar.y});
  EXPECT_NEAR(Value(projector, STACK_GAP), 60, 1e-6);
}

TEST_F(Handles, APressOnTheMountedLensKeepsThePicture) {
  host::BaseObject& projector = Select(AddModel("T55"));
  struct Picture {
    const char* lens;
    double width;
  };
  // At the end of a zoom's range, up to rounding, and 1 % beside a fixed ratio.
  for (const Picture& picture : {Picture{"BT-125", 270}, {"BT-050", 962}}) {
    Edit(projector, PROJECTOR_LENS, LensId(picture.lens));
    Type(projector, CalcMode::kDistance, 486);
    Type(projector, CalcMode::kWidth, picture.width);
    // The lens is once chosen by hand and once left to the automatic choice, and the press has to
    // keep the picture in both cases.
    for (const std::int32_t choice : {LensId(picture.lens), kAutomaticLens}) {
      Edit(projector, PROJECTOR_LENS, choice);
      const ProjectorCone before = Cone(projector);
      // Pressing a bar away from the present ratio would normally set a new one. On the bar of the
      // mounted lens, a press without movement must change nothing.
      DragBy(Bar(projector, picture.lens).box.Centre(), {0, 0});
      EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId(picture.lens));
      EXPECT_NEAR(Cone(projector).sw, before.sw, 1e-6);
      EXPECT_AT(Lens(projector), before.world.off, 1e-6);
    }
  }
}

TEST_F(Handles, AWidthDragThatTheIlluminanceOverrulesLeavesTheLensInPlace) {
  host::BaseObject& projector = Select(AddModel("H20", "NG-14"));
  // Types the value that is already there. This changes only the mode, so that from now on the
  // illuminance is what the solver keeps.
  Type(projector, CalcMode::kLux, Value(projector, PROJECTOR_LUX));
  const host::Vector lens = Lens(projector);
  DragBy(Icon(HudIcon::kScreenWidth), {-200, 0});
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-14"));
  EXPECT_AT(Lens(projector), lens, 1e-6);
}

TEST_F(Handles, AModeTabAfterADragOfTheTargetKeepsThePicture) {
  const ScopedLensLossPref losses(true);
  host::BaseObject& projector = Select(AddModel("B18"));
  const auto click_tab = [&](CalcMode mode) {
    // Sends back the block as it is with another mode, so no figure in it is changed by the tab
    // itself.
    CalcBlockData block = *Get(projector.Data(), PROJECTOR_CALC_BLOCK);
    block.mode = mode;
    host::EditParameter(*document_, projector, PROJECTOR_CALC_BLOCK.id,
                        host::MakeCustomData(PROJECTOR_CALC_BLOCK.type, block));
    Settle();
  };
  DragBy(PixelOf(Target(projector)), {1, 0});  // now the target is held
  click_tab(CalcMode::kLux);
  const double before = Cone(projector).sw;
  DragBy(PixelOf(Target(projector)), {200, 0});
  const double width = Cone(projector).sw;
  // Under a fixed illuminance the drag has to alter the width. If it did not, the comparison after
  // the next tab could not tell the new picture from the old.
  ASSERT_GT(std::abs(width - before), 0.1);
  click_tab(CalcMode::kWidth);
  EXPECT_NEAR(Cone(projector).sw, width, 0.01);
}

TEST_F(Handles, TheBankTurnsSnapsWrapsAndResetsOnADoubleClick) {
  host::BaseObject& projector = Select(AddCustom());
  const auto bank_after = [&](double way, std::int32_t qualifier) {
    DragBy(Icon(HudIcon::kBanking), {way, 0}, qualifier);
    return Value(projector, PROJECTOR_BANK);
  };
  // 150 pixels are 90 degrees, or 0.6 for each. The next 60 would lead to 126, which Shift snaps
  // to 135. Another 150 reach 225, which wraps round to -135.
  EXPECT_NEAR(bank_after(150, 0), kPi / 2, 1e-9);
  EXPECT_NEAR(bank_after(60, host::QSHIFT), 3 * kPi / 4, 1e-9);
  EXPECT_NEAR(bank_after(150, 0), -3 * kPi / 4, 1e-9);

  // Two presses 400 apart are two clicks, 399 apart a double click. The longer pause has to come
  // first, because the double click resets the bank to 0 and nothing would be left to tell them
  // apart.
  for (const int pause : {400, 399}) {
    Settle();
    const Point2 icon = Icon(HudIcon::kBanking);
    host::PressInView(View(), {icon.x, icon.y});
    host::RunFor(pause);
    host::PressInView(View(), {icon.x, icon.y});
    EXPECT_EQ(Value(projector, PROJECTOR_BANK) == 0, pause == 399);
  }
}

TEST_F(Handles, TheShiftFollowsThePointerAndAStackStaysInsideItsRegion) {
  host::BaseObject& projector = Select(AddModel("H20", "NG-14"));
  const ShiftInset inset = *Cell(projector).inset;
  EXPECT_EQ(PartAt(inset.offset).handle, Handle::kShiftDrag);
  // In the inset 76 pixels are a shift of 1, so 38 are 0.5. Pixels count downwards, so 19 less in
  // y give 0.25 upwards.
  EXPECT_EQ(ViewPixelToSlide(&projector, View(), inset.offset.x + 38, inset.offset.y - 19),
            (Point2{0.5, 0.25}));
  host::ObjectData& plugin = *host::ObjectDataOf(projector);
  // Calls the plugin directly, as a drag through the view would start on a whole pixel, while the
  // figures below need exact fractions.
  const auto drag = [&](Point2 way) {
    const Point2 from = inset.PictureAt(*ReadLensShift(&projector)).Centre();
    const std::int32_t id = plugin.DetectHandle(projector, View(), from.x, from.y, host::QCLICK);
    plugin.MoveHandle(projector, nullptr, {from.x + way.x, from.y + way.y, 0}, id, 0, View());
    projector.Message(host::MSG_DRAG_ENDED);
    Settle();
  };
  // 7.6 / 76 = 0.1 to the right and 15.2 / 76 = 0.2 upwards.
  drag({7.6, -15.2});
  EXPECT_NEAR(Value(projector, PROJECTOR_SHIFT_H), 0.1, 1e-9);
  EXPECT_NEAR(Value(projector, PROJECTOR_SHIFT_V), 0.2, 1e-9);

  ResetLensShift(&projector);
  Edit(projector, STACK_ENABLED, true);
  Edit(projector, STACK_COLUMNS, 2);
  const RecordCache& cache = RecordsOf(&projector)->cache;
  // All three lead far outside the inset, so the shift has to stop at the edge of the region.
  for (const Point2 way : {Point2{900, 0}, {-700, 800}, {0, -900}}) {
    drag(way);
    const Point2 shift = *ReadLensShift(&projector);
    // The shift has to point the way of the drag, with y turned round. After 900 pixels to the
    // right, a shift of 0.1 already gives 90.
    EXPECT_GT(shift.x * way.x - shift.y * way.y, 50);
    const auto units =
        SolveStackUnitShifts(ReadRigSettings(projector.Data(), cache.Current()).Grid(),
                             cache.shift_region, true, Cone(projector).sw, shift);
    // Two columns and two rows. The count also keeps the loop below from passing on an empty list.
    ASSERT_EQ(units.size(), 4u);
    for (const StackUnitShift& unit : units) {
      // The shift of the stack as a whole may look possible while a machine at its edge needs
      // more. Each machine's own shift has to lie within the region.
      EXPECT_TRUE(FootprintFitsRegion(cache.shift_region,
                                      PictureFootprint(cache.shift_region, {}, 1e-9),
                                      {unit.shift_h, unit.shift_v}, EdgeRule::kInclusive));
    }
  }
}

TEST_F(Handles, OnlyACommittedShiftRebuilds) {
  host::BaseObject& projector = Select(AddCustom());
  BeginLensShiftDrag(&projector);
  // While the drag goes on the value can be read at once, but the object is not marked as changed,
  // so nothing is rebuilt for each step.
  ApplyLensShiftDrag(&projector, false, {0.1, 0});
  EXPECT_EQ(ReadLensShift(&projector), (Point2{0.1, 0}));
  EXPECT_FALSE(projector.IsDirty(host::DIRTYFLAGS_DATA));
  // NaN is not taken over: the last good shift stays, and the commit still marks the object for a
  // rebuild.
  ApplyLensShiftDrag(&projector, true, {std::nan(""), 0});
  EXPECT_EQ(ReadLensShift(&projector), (Point2{0.1, 0}));
  EXPECT_TRUE(projector.IsDirty(host::DIRTYFLAGS_DATA));
  projector.Message(host::MSG_DRAG_ENDED);
  EXPECT_FALSE(State(projector).shift_drag_start);
}

TEST_F(Handles, WithTwoViewsTheGaugeMountsACoveringLens) {
  host::BaseObject& projector = Select(AddModel("H20", "NG-14"));
  Type(projector, CalcMode::kWidth, 300);
  host::BaseDraw& first = View();
  document_->Views().Add()->SetFrame(first.GetFrame());
  // The added view must not become the active one, since the gauge answers only in the active
  // view.
  document_->Views().SetActive(&first);
  Settle();
  // A reference on purpose, so that the checks below read the gauge as it is after each drag. The
  // bar is a copy, so it keeps its place from before the first one.
  const TrGaugeCache& gauge = State(projector).gauge;
  const TrGaugeSlot bar = gauge.slots.back();
  // The mounted lens has to cover the ratio, and the marker has to stand at that ratio on the
  // axis. Either could be right without the other.
  const auto expect_consistent = [&] {
    const double ratio = Value(projector, PROJECTOR_THROW_RATIO);
    EXPECT_TRUE(LensWindowCovers(
        *FindLensWindow(gauge.windows, Get(projector.Data(), PROJECTOR_LENS)), ratio));
    EXPECT_NEAR(gauge.tr_pos, TrGaugeAxisPosition(gauge, ratio), 1e-6);
    ExpectAimed(projector);
  };

  DragBy(bar.box.Centre(), {0, 0});
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), bar.lens_id);
  EXPECT_NEAR(gauge.tr_pos, bar.box.Centre().y, 15);
  expect_consistent();

  const double way = Bar(projector, "NG-14").box.Centre().y - gauge.tr_pos;
  // Beside the bars, a press grabs the marker without choosing a lens. The drag is relative, so it
  // starts at any height and goes just as far as the marker has to.
  DragBy({gauge.panel.x0 + 5, 300}, {0, way});  // beside the bars
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-14"));
  EXPECT_NEAR(gauge.tr_pos, Bar(projector, "NG-14").box.Centre().y, 15);
  EXPECT_NE(projector.GetName().Utf8().find("NG-14"), std::string::npos);
  expect_consistent();

  const Point2 inside = gauge.panel.Centre();
  // The same pixel in the second view, which has the same frame but is not active.
  EXPECT_EQ(host::ObjectDataOf(projector)->DetectHandle(projector, *document_->GetBaseDraw(1),
                                                        inside.x, inside.y, 0),
            host::kNoHandle);
  Type(projector, CalcMode::kLux, 300);
  // With the illuminance given, the ratio cannot be dragged, but Control still moves the gauge
  // itself.
  EXPECT_EQ(HandleAt(projector, inside), std::nullopt);
  EXPECT_EQ(HandleAt(projector, inside, host::QCTRL), Handle::kGaugeDrag);
  // The gauge goes away only with both of these off, and then Control has nothing to grab either.
  Edit(projector, DISPLAY_BEAM, false);
  Edit(projector, DISPLAY_THROW_RANGE, false);
  EXPECT_EQ(HandleAt(projector, inside, host::QCTRL), std::nullopt);
}

TEST_F(Handles, TheGaugeCanLieDown) {
  // With the gauge lying down, ratios run along x. The checks are those of the upright gauge with
  // the two axes exchanged.
  EditPreferences([](host::BaseContainer& data) { data.SetData(PREFS_GAUGE_HORIZONTAL, true); });
  host::BaseObject& projector = Select(AddModel("H20", "NG-14"));
  const TrGaugeCache& gauge = State(projector).gauge;
  const TrGaugeSlot bar = gauge.slots.back();
  DragBy(bar.box.Centre(), {0, 0});
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), bar.lens_id);
  EXPECT_NEAR(gauge.tr_pos, bar.box.Centre().x, 15);

  const double way = Bar(projector, "NG-14").box.Centre().x - gauge.tr_pos;
  DragBy({gauge.tr_pos, gauge.panel.y0 + 5}, {way, 0});  // beside the bars
  EXPECT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-14"));
  EXPECT_NEAR(gauge.tr_pos, Bar(projector, "NG-14").box.Centre().x, 15);
}

TEST_F(Handles, ControlMovesAndResizesTheGauge) {
  host::BaseObject& projector = Select(AddModel("H20", "NG-14"));
  const TrGaugeCache& gauge = State(projector).gauge;
  const double ratio = Value(projector, PROJECTOR_THROW_RATIO);
  // The sideways pull is shared among the bars. Three pixels for each make the result independent
  // of how many lenses the model has.
  DragBy(gauge.grip.Centre(), {3.0 * gauge.slots.size(), -320}, host::QCTRL);
  EXPECT_NEAR(PrefsGaugeLength(), 0.5, 1e-9);
  EXPECT_EQ(PrefsGaugeThickness(), 7);

  const ScreenBox before = gauge.panel;
  DragBy(before.Centre(), {-100, 50}, host::QCTRL);
  EXPECT_NEAR(gauge.panel.x0, before.x0 - 100, 1e-6);
  EXPECT_NEAR(gauge.panel.y0, before.y0 + 50, 1e-6);
  // Far beyond the view, so the position has to stop at its lower left corner, 0 and 1 as
  // fractions.
  DragBy(gauge.panel.Centre(), {-5000, 5000}, host::QCTRL);
  EXPECT_EQ(PrefsGaugePosition(), std::pair(0.0, 1.0));
  // With Control held, the gauge is arranged and the projector must not be altered.
  EXPECT_EQ(Value(projector, PROJECTOR_THROW_RATIO), ratio);
}

TEST_F(Handles, TheDockIsHitOnItsPanelsAndItsGrip) {
  // Asked before any projector exists, so there is no dock to hit.
  EXPECT_EQ(PartAt({70, 700}).projector, nullptr);
  const Point2 corner = Cell(Select(AddCustom())).HudPanelCorner();
  // Offsets from the panel's corner: 3 pixels inside it is the grip, 14 to the left of it only the
  // dock, and 40 to the right of it nothing.
  const auto part = [&](double dx, double dy) {
    return PartAt({corner.x + dx, corner.y + dy}).part;
  };
  EXPECT_EQ(part(-3, -3), ProjectorPart::kDockGrip);
  EXPECT_EQ(part(-14, -3), ProjectorPart::kDock);
  EXPECT_EQ(PartAt({corner.x + 40, corner.y - 3}).projector, nullptr);
  const LegendLayout box = HudBlockRectFor(View(), {.x = 1, .y = 0, .scale = 2});
  // An x of 1 puts the block at the right of a view 1000 wide, and its right edge ends 12 pixels
  // short of that.
  EXPECT_NEAR(box.position.x + box.width, 988, 1e-9);
  EXPECT_NEAR(box.width, 258.4, 1e-9);
  EXPECT_EQ(box.position.y, 40);
}

TEST_F(Handles, SetHandleSlidesTheTargetAlongTheAxis) {
  host::BaseObject& projector = AddCustom();
  const auto set = [&](Handle handle, const host::Vector& position) {
    host::ObjectDataOf(projector)->SetHandle(projector, static_cast<std::int32_t>(handle), position,
                                             {});
    Settle();
  };
  set(Handle::kTarget, {50, 0, -10});
  // A place behind the lens is refused, so the target stays at 500. The 50 sideways would not
  // count either, as only the part along the axis is used.
  EXPECT_AT(Target(projector), host::Vector(0, 0, 500), 1e-9);
  set(Handle::kTarget, {50, 0, 640});
  EXPECT_AT(Target(projector), host::Vector(0, 0, 640), 1e-9);
  // The ratio is kept at 0.8, so a distance of 640 gives a width of 800.
  EXPECT_NEAR(Cone(projector).sw, 800, 1e-9);
  set(Handle::kWidthDrag, {30, 0, 0});
  set(Handle::kWidthDrag, {-70, 0, 0});
  // The first call only fixes where the handle was taken. From 30 to -70 it goes 100 inwards, and
  // both sides of the picture follow, so 800 - 2 * 100 = 600.
  EXPECT_NEAR(Cone(projector).sw, 600, 1e-9);
}

TEST_F(Handles, BadViewsAndValuesLeaveEverythingFinite) {
  host::BaseObject* parent = AddTurnedParent();
  using Spoil = std::function<void(host::BaseObject&)>;
  const auto set = [](Param<double> param, double value) -> Spoil {
    // Writes into the container directly, past the editing that could correct or refuse such a
    // value. Both captures are copies, because the function runs after this call has returned.
    return [=](host::BaseObject& projector) { Set(*projector.GetDataInstance(), param, value); };
  };
  // The parent with an all-zero matrix has to stay last, since the loop does not restore the
  // parent and later cases would inherit it. The frame, the camera and the projector are renewed
  // in each round.
  const Spoil cases[] = {
      [&](auto&) { View().SetFrame(host::ViewFrame{0, 0, 3, 2}); },
      [&](auto&) { View().SetFrame(host::ViewFrame{}); },
      [&](auto&) { View().SetFrame(std::nullopt); },
      [&](auto&) { LookFrom({0, 0, 2000}, {0, 0, 3000}); },
      [&](auto& projector) { LookFrom(Lens(projector), Target(projector)); },
      [&](auto& projector) { LookFrom(Target(projector), Lens(projector)); },
      set(PROJECTOR_SHIFT_H, std::nan("")),
      set(PROJECTOR_BANK, std::nan("")),
      set(PROJECTOR_WIDTH, std::numeric_limits<double>::infinity()),
      set(PROJECTOR_THROW_RATIO, 1e300),
      [&](auto&) { parent->SetMl({{}, {}, {}, {}}); },
  };
  for (const Spoil& spoil : cases) {
    // The index of the case, so that a failure tells which one it was.
    SCOPED_TRACE(&spoil - cases);
    View().SetFrame(host::ViewFrame{0, 0, 1000, 800});
    LookFrom({650, 380, -520}, {0, 0, 260});
    host::BaseObject& projector = Select(AddModel("H20", "NG-14", parent));
    Edit(projector, DISPLAY_SCREEN, true);
    spoil(projector);
    host::RedrawView(View());
    EXPECT_TRUE(DrawsOnlyFiniteNumbers());
    // The places are looked up before the first drag, in the spoiled view, so a tool that moves
    // during one drag does not change where the next one starts.
    for (const Point2 tool :
         {IconPlaces(HudIcon::kProjector).back(), IconPlaces(HudIcon::kLensShift).back(),
          IconPlaces(HudIcon::kAxisCentre).back(), IconPlaces(HudIcon::kScreenWidth).back(),
          IconPlaces(HudIcon::kBanking).back()}) {
      DragBy(tool, {40, -30});
      EXPECT_TRUE(DrawsOnlyFiniteNumbers());
    }
    // A single infinite or undefined term spoils the whole sum, so one check covers them all.
    EXPECT_TRUE(std::isfinite(Length(Target(projector)) + Length(projector.GetMl().off) +
                              Value(projector, PROJECTOR_WIDTH) +
                              Value(projector, PROJECTOR_BANK)));
    document_->DeleteObject(&projector);
  }
}

TEST_F(Handles, NoIconIsDrawnForAHandleBehindTheCamera) {
  Select(AddCustom());
  // Looks towards the origin from z 300. The target at z 500 is behind the camera, while the
  // middle of the beam at 250 is in front, so only the latter has an icon in the scene besides the
  // one in the toolbar.
  LookFrom({0, 0, 300}, {0, 0, 0});
  Settle();
  EXPECT_EQ(IconPlaces(HudIcon::kLensShift).size(), 1u) << "in the toolbar";
  EXPECT_EQ(IconPlaces(HudIcon::kAxisCentre).size(), 2u);
}

TEST_F(Handles, AMissingIconIsLeftOut) {
  const ScratchFolder root;
  // The folder exists but is empty, so the icon itself is what cannot be found.
  std::filesystem::create_directories(root.Path() / "res/icons");
  const std::filesystem::path installed = GetPluginRootPath();
  SetPluginRootPath(root.Path());
  EXPECT_EQ(DescriptionIcon(HudIcon::kBanking), nullptr);
  // Put back before anything is drawn. The icon that failed to load stays left out all the same,
  // while the others load as usual.
  SetPluginRootPath(installed);
  Select(AddCustom());
  EXPECT_TRUE(IconPlaces(HudIcon::kBanking).empty());
  EXPECT_EQ(IconPlaces(HudIcon::kScreenWidth).size(), 2u);
}

TEST_F(Handles, AProjectorMayBeDeletedInTheMiddleOfADrag) {
  host::BaseObject& projector = Select(AddModel("H20", "NG-14"));
  // Queued beforehand, because DragBy returns only when the drag is over. The host runs the job
  // while the drag waits for input, so the next step meets a projector that has left the document.
  host::PostMainJob([&] { projector.Remove(); });
  DragBy(State(projector).gauge.panel.Centre(), {0, -80});
  EXPECT_TRUE(CollectSceneProjectors(document_).empty());
  // Nothing of the removed projector may remain on the screen.
  EXPECT_TRUE(Drawn<host::drawn::Line>().empty());
}

}  // namespace
}  // namespace kavel

// Presses, drags and cursors in a view, through the host's own dispatch.
#include <numbers>

#include "host/plugins/registration.h"
#include "plugin/base/projector_link_hook.h"
#include "plugin/illuminance/illuminance.h"
#include "tests/plugin/projector/view/view_scene.h"

namespace kavel {
namespace {

// Makes every redraw take a while, and notes how often the projector had been built by then.
class SlowObject final : public host::ObjectData {
 public:
  static constexpr std::int32_t kType = 1900301;

  host::DrawResult Draw(host::BaseObject& object, host::DrawPass pass, host::BaseDraw&,
                        const host::BaseDrawHelp&) override {
    if (pass != host::DrawPass::kObject) return {};
    // Reads the next sibling, so this object has to stand directly before the projector.
    const int now = object.GetNext()->GetEvaluationLog().builds;
    // Stores the new count and compares the old one with it in one step, so a build is charged to
    // the first redraw after it and to no other.
    const bool rebuilt = std::exchange(builds, now) != now;
    steps += rebuilt ? 'B' : '-';
    if (rebuilt) host::GeSleep(milliseconds);
    return {};
  }

  // How long a redraw takes after a build; redraws without one are not slowed down.
  int milliseconds = 0;
  int builds = 0;
  // One letter for each redraw in the object pass: B if the projector was built since the last
  // one, a dash if not.
  std::string steps;
};

class Input : public ViewScene {
 protected:
  // Adds and selects the projector before each test, as the handles exist for a projector in use.
  Input() : projector_(Select(AddCustom())) {}

  Point2 Shift() const { return *ReadLensShift(&projector_); }
  // In the middle of the picture in the lens-shift inset.
  Point2 ShiftHandle() const { return Cell(projector_).inset->PictureAt(Shift()).Centre(); }
  LegendLayout Hud() const { return HudBlockRectFor(View(), PrefsHudPlacement()); }
  // A point of the panel near its upper left corner, away from the grip at the lower right.
  Point2 HudBox() const {
    const ScreenBox panel = Cell(projector_).Backdrop();
    return {panel.x0 + 4, panel.y0 + 4};
  }
  Point2 HudGrip() const {
    const Point2 corner = Cell(projector_).HudPanelCorner();
    return {corner.x - 3, corner.y - 3};
  }
  void Click(Point2 at, std::int32_t qualifier = 0) {
    // Running until idle lets the click take effect. Tests that depend on the time between clicks
    // add their own wait with RunFor.
    host::PressInView(View(), {at.x, at.y, qualifier});
    host::RunUntilIdle();
  }
  // Offers a click to the hook alone, since the host would act on one that the hook declines.
  bool HookUses(Point2 at, std::int32_t qualifier,
                std::int32_t button = host::BFM_INPUT_MOUSELEFT) {
    host::BaseContainer message;
    message.SetData(host::BFM_INPUT_CHANNEL, button);
    message.SetData(host::BFM_INPUT_QUALIFIER, qualifier);
    message.SetData(host::BFM_INPUT_X, at.x);
    message.SetData(host::BFM_INPUT_Y, at.y);
    // Calls the hook's own handler, whose answer tells whether it took the click.
    host::BaseSceneHook& hook = *document_->FindSceneHook(kInteractionHook);
    host::EditorWindow window;
    return host::SceneHookDataOf(hook)->MouseInput(hook, *document_, View(), window, message);
  }

  host::BaseObject& projector_;
};

TEST_F(Input, ShiftFollowsThePointerAndReturnEscapeOrOneUndoRestoreIt) {
  Edit(projector_, PROJECTOR_SHIFT_V, 0.2);
  const Point2 before = Shift();
  const Point2 at = ShiftHandle();
  const std::size_t steps = document_->GetUndoSteps();

  // Escape has to restore the shift, leave no undo step behind and clear the stored start of the
  // drag.
  DragBy(at, {8, 6}, 0, host::DragEnd::kEscape);
  EXPECT_EQ(Shift(), before);
  EXPECT_EQ(document_->GetUndoSteps(), steps);
  EXPECT_FALSE(State(projector_).shift_drag_start);

  // The moves add up to nothing, as 8 - 3 - 5 = 0 and 6 + 4 - 10 = 0, so the shift must end where
  // it began with no error piled up on the way.
  host::PressInView(View(), {at.x, at.y, 0, {{8, 6}, {-3, 4}, {-5, -10}}});
  Settle();
  EXPECT_NEAR(Shift().x, before.x, 1e-12);
  EXPECT_NEAR(Shift().y, before.y, 1e-12);

  // Both points are worked out before the drag, because the picture they are measured on moves
  // with the shift.
  const Point2 from = *ViewPixelToSlide(&projector_, View(), at.x, at.y);
  const Point2 to = *ViewPixelToSlide(&projector_, View(), at.x + 8, at.y + 6);
  DragBy(at, {8, 6});
  EXPECT_NEAR(Cone(projector_).h, before.x + to.x - from.x, 1e-4);  // stored rounded
  EXPECT_NEAR(Cone(projector_).v, before.y + to.y - from.y, 1e-4);
  EXPECT_FALSE(State(projector_).shift_drag_start);
  // The whole drag has to be a single undo step, however many moves it had.
  document_->DoUndo();
  Settle();
  EXPECT_NEAR(Cone(projector_).h, before.x, 1e-12);
  EXPECT_NEAR(Cone(projector_).v, before.y, 1e-12);
}

TEST_F(Input, SlowRebuildsAreSpacedOutAndTheLastShiftIsBuilt) {
  ASSERT_TRUE(host::RegisterObjectPlugin(
      {.id = SlowObject::kType, .allocate = [] { return std::make_unique<SlowObject>(); }}));
  // Inserted after the projector was made and so placed in front of it, where Draw finds the
  // projector as its next sibling.
  auto& slow = *static_cast<SlowObject*>(
      document_->InsertObject(host::BaseObject::Alloc(SlowObject::kType))->GetNodeData());
  // The drag makes eight moves, 250 ms apart. Redraws of 100 ms leave time to build at each move;
  // at 250 ms, two moves pass without a build after each one that has it.
  const struct {
    int milliseconds;
    const char* steps;
  } cases[] = {{100, "BBBBBBBB"}, {250, "B--B--B-"}};
  for (const auto& [milliseconds, steps] : cases) {
    // Finishes the build that the last case left over, so that it does not appear among the new
    // steps.
    Settle();
    slow.milliseconds = milliseconds;
    slow.steps.clear();
    const Point2 at = ShiftHandle();
    host::PressInView(View(), {at.x, at.y, 0, {8, {.dx = 1, .milliseconds = 250}}});
    EXPECT_EQ(slow.steps, steps);
    // The press ends with the data still marked as changed, so the last shift is built afterwards
    // even if its own move was skipped.
    EXPECT_TRUE(projector_.IsDirty(host::DIRTYFLAGS_DATA));
  }
}

TEST_F(Input, AQuickSecondClickOrADoubleClickResetsTheShift) {
  Edit(projector_, PROJECTOR_SHIFT_V, 0.2);
  const Point2 before = Shift();
  const Point2 at = ShiftHandle();
  const std::size_t steps = document_->GetUndoSteps();
  Click(at);
  // 400 ms is just too long for a second click. The late click counts as a first one in turn, so
  // the click 399 ms after it resets the shift.
  host::RunFor(400);
  Click(at);
  EXPECT_EQ(Shift(), before);
  host::RunFor(399);
  Click(at);
  EXPECT_EQ(Shift(), Point2());
  // The clicks that did nothing add no undo step, and the reset adds one.
  EXPECT_EQ(document_->GetUndoSteps(), steps + 1);

  document_->DoUndo();
  Settle();
  host::PressInView(View(), {at.x, at.y, 0, {{1, 0}}});
  // The handle has moved with the drag, so its place is read again.
  Click(ShiftHandle());
  EXPECT_NE(Shift(), Point2()) << "a drag is not a first click";

  Settle();
  host::PressInView(View(), {.x = ShiftHandle().x, .y = ShiftHandle().y, .double_click = true});
  EXPECT_EQ(Shift(), Point2());
}

TEST_F(Input, ShiftDragOnTheBodyMovesTheTargetAlong) {
  // The way from the lens to the target. It must stay the same during the drag, which shows that
  // both moved by the same amount.
  const host::Vector aim = Target(projector_) - Lens(projector_);
  const std::size_t steps = document_->GetUndoSteps();
  DragBy(PixelOf({}), {40, -20}, host::QSHIFT, host::DragEnd::kEscape);
  EXPECT_AT(Lens(projector_), host::Vector(), 1e-6);
  EXPECT_EQ(document_->GetUndoSteps(), steps);

  DragBy(PixelOf({}), {40, -20}, host::QSHIFT);
  EXPECT_GT(Length(Lens(projector_)), 10);
  EXPECT_AT(Target(projector_) - Lens(projector_), aim, 1e-6);
  document_->DoUndo();
  Settle();
  EXPECT_AT(Lens(projector_), host::Vector(), 1e-6);
  EXPECT_AT(Target(projector_), aim, 1e-6);
}

TEST_F(Input, ADragInATopViewKeepsTheHeight) {
  // Tilts the projector by 2 degrees. A move square to its up axis would then change the height,
  // by about 30 * tan(2°) = 1.05 over the 30 cm dragged below, far more than the tolerance.
  projector_.SetRelRot({0, 2 * std::numbers::pi / 180, 0});
  Settle();
  DragBy(PixelOf({}), {20, 0}, host::QSHIFT);
  View().SetProjectionType(1);
  // The camera looks straight down from a height of 900 with world z pointing up the screen, so a
  // drag down the screen lowers z.
  View().GetEditorCamera().SetMg({{0, 900, 0}, {1, 0, 0}, {0, 0, 1}, {0, -1, 0}});
  Settle();
  const host::Vector before = Lens(projector_);
  // The projector's up axis leans over its body.
  DragBy(PixelOf(before - host::Vector(0, 0, 50)), {0, 30}, host::QSHIFT);
  // One pixel is about 1 cm in this view, so 30 pixels down become 30 cm.
  EXPECT_AT(Lens(projector_), before - host::Vector(0, 0, 30), 1);
  EXPECT_NEAR(Lens(projector_).y, before.y, 1e-6);
}

TEST_F(Input, CtrlDragLeavesACopyAndCtrlClickDeselectsWithTheMoveToolOnly) {
  const auto count = [&] { return CollectSceneProjectors(document_).size(); };
  // An escaped drag must take its copy away again and leave the original selected.
  DragBy(PixelOf({}), {40, -20}, host::QCTRL, host::DragEnd::kEscape);
  EXPECT_EQ(count(), 1);
  EXPECT_TRUE(projector_.GetBit(host::BIT_ACTIVE));

  Click(PixelOf({}), host::QCTRL);
  EXPECT_FALSE(projector_.GetBit(host::BIT_ACTIVE));
  // Selects the projector again, which the drag below needs.
  document_->DoUndo();
  Settle();
  DragBy(PixelOf({}), {40, -20}, host::QCTRL);
  EXPECT_EQ(count(), 2);
  // The original stays selected and goes with the pointer; the copy is what stays behind.
  EXPECT_TRUE(projector_.GetBit(host::BIT_ACTIVE));

  // Asks the hook directly. With another tool, or without Ctrl, it must leave the press to the
  // host.
  document_->SetActiveTool(0);
  EXPECT_FALSE(HookUses(PixelOf(Lens(projector_)), host::QCTRL));
  document_->SetActiveTool(host::kMoveTool);
  EXPECT_FALSE(HookUses(PixelOf(Lens(projector_)), 0));
  EXPECT_TRUE(HookUses(PixelOf(Lens(projector_)), host::QCTRL));
}

TEST_F(Input, CtrlDragMovesTheHudWithinTheView) {
  const LegendLayout before = Hud();
  DragBy(HudBox(), {100, -60}, host::QCTRL, host::DragEnd::kEscape);
  EXPECT_EQ(Hud().position, before.position);
  DragBy(HudBox(), {100, -60}, host::QCTRL);
  EXPECT_NEAR(Hud().position.x, before.position.x + 100, 1);
  EXPECT_NEAR(Hud().position.y, before.position.y - 60, 1);
  // Far beyond the upper right corner, so the place is held at its limits: x = 1 is the right
  // edge, y = 0 the top, and the scale stays 1.
  DragBy(HudBox(), {9000, -9000}, host::QCTRL);
  EXPECT_EQ(PrefsHudPlacement(), (OverlayPlacement{1, 0, 1}));
}

TEST_F(Input, CtrlDragOnTheGripResizesTheHudAboutItsCorner) {
  StoreHudPlacement({0.2, 0.2, 1});
  Settle();
  const LegendLayout before = Hud();
  // Dragging the grip by the panel's own width and height doubles both, so the scale goes from 1
  // to 2.
  DragBy(HudGrip(), {before.width, before.height}, host::QCTRL);
  EXPECT_EQ(PrefsHudPlacement().scale, 2);
  // The scale stops at 0.25 however far the grip is dragged. The upper left corner must not have
  // moved through either drag, apart from rounding.
  DragBy(HudGrip(), {-9000, 0}, host::QCTRL);
  EXPECT_EQ(PrefsHudPlacement().scale, 0.25);
  EXPECT_NEAR(Hud().position.x, before.position.x, 1.5);
  EXPECT_NEAR(Hud().position.y, before.position.y, 1.5);
}

TEST_F(Input, CursorAnnouncesWhatAPressWouldDo) {
  // The HUD answers only with Ctrl held, while the shift handle needs no key. The last point lies
  // on neither.
  const struct {
    Point2 at;
    std::int32_t qualifier;
    host::ViewCursor cursor;
  } cases[] = {{HudGrip(), host::QCTRL, host::CURSOR_TWO_WAY_ARROW},
               {HudBox(), host::QCTRL, host::CURSOR_MOVE},
               {HudGrip(), 0, host::CURSOR_NORMAL},
               {ShiftHandle(), 0, host::CURSOR_MOVE},
               {{600, 5}, host::QCTRL, host::CURSOR_NORMAL}};
  for (const auto& [at, qualifier, cursor] : cases) {
    EXPECT_EQ(host::HoverInView(View(), at.x, at.y, qualifier), cursor) << at.x << ' ' << at.y;
  }
}

TEST_F(Input, TheHudCoversTheLegend) {
  constexpr OverlayPlacement kPlace = {0.2, 0.1, 1};
  StoreHudPlacement(kPlace);
  StoreLegendPlacement(kPlace);
  // The legend is drawn only when there is a light map to explain, hence the box, the video post
  // and the view's option.
  document_->InsertObject(host::BaseObject::Alloc(host::Ocube))->SetRelPos({0, 0, 600});
  document_->GetActiveRenderData()->InsertVideoPost(host::BaseVideoPost::Alloc(kLumaMapVideoPost));
  View().SetParameter(host::VIEW_LIGHT_MAP, 1);
  Settle();
  const auto cursor = [&](Point2 at, std::int32_t qualifier) {
    return host::HoverInView(View(), at.x, at.y, qualifier);
  };
  const auto legend_middle = [&] {
    const LegendLayout box = LumaLegendLayout(View(), PrefsLegendPlacement());
    return Point2{box.position.x + box.width / 2, box.position.y + box.height / 2};
  };

  // Both panels lie at the same place, so the press on the legend's middle must reach the HUD and
  // leave the legend alone. With the HUD out of the way, the same press moves the legend.
  DragBy(legend_middle(), {-9000, 0}, host::QCTRL);
  EXPECT_EQ(PrefsHudPlacement().x, 0);
  EXPECT_EQ(PrefsLegendPlacement(), kPlace);
  DragBy(legend_middle(), {9000, 0}, host::QCTRL);
  EXPECT_EQ(PrefsHudPlacement().x, 0);
  EXPECT_EQ(PrefsLegendPlacement().x, 1);

  // Read again, because the legend has just moved to the right edge.
  const LegendLayout box = LumaLegendLayout(View(), PrefsLegendPlacement());
  const Point2 grip = {box.position.x + box.width - 3, box.position.y + box.height - 3};
  EXPECT_EQ(cursor(legend_middle(), host::QCTRL), host::CURSOR_MOVE);
  EXPECT_EQ(cursor(grip, host::QCTRL), host::CURSOR_TWO_WAY_ARROW);
  EXPECT_EQ(cursor(grip, 0), host::CURSOR_NORMAL);

  // Without the light map the legend is gone, so its old place must not react any more.
  View().SetParameter(host::VIEW_LIGHT_MAP, 0);
  Settle();
  EXPECT_EQ(cursor(grip, host::QCTRL), host::CURSOR_NORMAL);
}

TEST_F(Input, TheRightButtonIsLeftToTheHost) {
  EXPECT_FALSE(HookUses(ShiftHandle(), 0, host::BFM_INPUT_MOUSERIGHT));
  // The same press with the left button is taken, which shows that the button made the difference
  // and not the place.
  EXPECT_TRUE(HookUses(ShiftHandle(), 0));
}

}  // namespace
}  // namespace kavel

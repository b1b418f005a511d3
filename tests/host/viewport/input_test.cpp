// Scene hooks, tools, handles and the Move tool, driven by the pointer. In the view a centimetre at
// z = 0 is a pixel wide, and the origin shows at (50, 50).
#include "host/driver/view_input.h"
#include "host/loop/events.h"
#include "host/plugins/scene_hook_data.h"
#include "host/plugins/tools.h"
#include "tests/host/viewport/view_fixture.h"
#include "tests/support/scratch_folder.h"

namespace host {
namespace {

constexpr std::int32_t kHook = 1900301;
constexpr std::int32_t kTool = 1900302;
constexpr std::int32_t kKnob = 1900303;
constexpr std::int32_t KNOB_POSITION = 1000;
constexpr std::int32_t TOOL_TAKES_PRESSES = 1000;

// Shared log: the callbacks below append to it, and tests compare the whole string to check both
// what ran and in which order. The fixture clears it for each test, and std::exchange empties it
// between presses.
std::string calls;

// Takes presses with Ctrl, and records their drag.
class Hook : public SceneHookData {
  bool AddToExecution(BaseSceneHook& hook, PriorityList& list) override {
    list.push_back({&hook, 3000});
    return true;
  }
  void Execute(BaseSceneHook&, BaseDocument&, std::int32_t) override { ++executions; }
  bool Draw(BaseSceneHook&, BaseDocument&, BaseDraw& view, const BaseDrawHelp&,
            std::int32_t flags) override {
    view.DrawHUDText(flags, 0, "hook");
    return true;
  }
  bool GetCursorInfo(BaseSceneHook&, BaseDocument&, BaseDraw&, double x, double,
                     BaseContainer& result) override {
    // The cursor is set even when the answer is false. Hovering at x = 61 still expects
    // CURSOR_NORMAL, so a declined result has to be dropped.
    result.SetData(RESULT_CURSOR, CURSOR_MOVE);
    return x < 10;
  }
  bool MouseInput(BaseSceneHook&, BaseDocument&, BaseDraw&, EditorWindow& window,
                  const BaseContainer& message) override {
    if ((message.GetInt32(BFM_INPUT_QUALIFIER) & QCTRL) == 0) return false;
    // Posted before the drag but logged after it: the expected text ends in "cancelled job", so
    // MouseDrag must not run main jobs between steps.
    PostMainJob([] { calls += "job "; });
    window.MouseDragStart(message.GetFloat(BFM_INPUT_X), message.GetFloat(BFM_INPUT_Y));
    // Ends when MouseDrag has no further step. A step of 0 still counts, and the timer shows the
    // waits: 20, 20 again for a step without a wait, then 20 + 400 = 420.
    while (const auto step = window.MouseDrag()) {
      calls +=
          std::to_string(static_cast<int>(step->dx)) + "@" + std::to_string(GeGetTimer()) + " ";
    }
    calls += window.MouseDragEnd() ? "released " : "cancelled ";
    return true;
  }

 public:
  int executions = 0;
};

class Meter : public DescriptionToolData {
  std::int32_t GetToolPluginId() const override { return kTool; }
  String GetResourceSymbol() const override { return "meter"; }
  void InitDefaultSettings(BaseContainer& settings) override {
    settings.SetData(TOOL_TAKES_PRESSES, true);
  }
  bool MouseInput(BaseDocument&, BaseContainer& settings, BaseDraw&, EditorWindow&,
                  const BaseContainer&) override {
    calls += "tool ";
    return settings.GetBool(TOOL_TAKES_PRESSES);
  }
  void Draw(BaseDocument&, BaseContainer&, BaseDraw& view, const BaseDrawHelp&,
            std::int32_t flags) override {
    view.DrawHUDText(flags, 0, "tool");
  }
  bool GetCursorInfo(BaseDocument* document, BaseContainer&, BaseDraw* view, double, double,
                     BaseContainer& result) override {
    // A null document and view tell the tool that the pointer has left the view.
    calls += document == nullptr && view == nullptr ? "left " : "over ";
    result.SetData(RESULT_CURSOR, CURSOR_CROSSHAIR);
    return true;
  }
};

// Has one handle, which slides along X.
class Knob : public ObjectData {
  std::int32_t GetHandleCount(const BaseObject&) const override { return 1; }
  HandleInfo GetHandle(BaseObject& object, std::int32_t) override {
    // Before the first drag nothing is stored and the handle sits at the origin, pixel (50, 50),
    // where the tests press.
    return {.position = object.Data().GetVector(KNOB_POSITION),
            .direction = {1, 0, 0},
            .type = HandleConstraint::kLinear};
  }
  void SetHandle(BaseObject& object, std::int32_t, const Vector& position,
                 const HandleInfo&) override {
    object.SetParameter(KNOB_POSITION, position);
    // Polling the button must not take steps away from the drag.
    PostMainJob([] {
      BaseContainer state;
      const bool read = GetInputState(BFM_INPUT_MOUSE, BFM_INPUT_MOUSELEFT, state);
      calls += read && state.GetBool(BFM_INPUT_VALUE) ? "held " : "up ";
    });
  }
  bool Message(BaseList2D&, std::int32_t type, void*) override {
    if (type == MSG_DRAG_ENDED) calls += "ended ";
    return true;
  }
};

class InputTest : public ViewTest {
 protected:
  InputTest() {
    calls.clear();
    RegisterSceneHookPlugin({.id = kHook, .allocate = [] { return std::make_unique<Hook>(); }});
    RegisterObjectPlugin({.id = kKnob, .allocate = [] { return std::make_unique<Knob>(); }});
    EXPECT_TRUE(RegisterToolPlugin({.id = kTool, .tool = std::make_unique<Meter>()}));
    document_ = InsertDocument(BaseDocument::Alloc());
    SetActiveDocument(document_);
    view_ = document_->GetActiveBaseDraw();
    view_->SetFrame(ViewFrame{0, 0, 100, 100});
    // With the camera 100 in front of z = 0, things at z = 100 appear at half size: one pixel is 2
    // cm there.
    view_->GetEditorCamera().SetMl({{0, 0, -100}});
  }

  BaseObject* AddTile(const Vector& position) {
    BaseObject* tile = Add(BaseObject::Alloc(Ocube));
    tile->SetParameter(CUBE_SIZE, Vector(10, 10, 0));
    tile->SetRelPos(position);
    document_->ExecutePasses();
    return tile;
  }
  BaseObject* AddKnob() {
    BaseObject* knob = Add(BaseObject::Alloc(kKnob));
    // The handle takes presses only while the knob is active; one test clears BIT_ACTIVE to let
    // the press reach the tile at the same place.
    document_->SetActiveObject(knob);
    return knob;
  }
};

void ExpectAt(const Vector& found, const Vector& expected) {
  EXPECT_LT(Length(found - expected), 1e-9) << found.x << ", " << found.y << ", " << found.z;
}

TEST_F(InputTest, HooksExecuteAndDrawFirstAndTheToolLast) {
  AddSketch([](BaseObject&, DrawPass pass, BaseDraw& view, const BaseDrawHelp&) {
    if (pass == DrawPass::kHandles) view.DrawHUDText(0, 0, "handles");
  });
  EXPECT_FALSE(ActivateTool(*document_, kHook));
  ASSERT_TRUE(ActivateTool(*document_, kTool));
  DrawViews(kDrawActiveView);
  // The first number is x, for which the Draw methods of hook and tool pass their flags: 1 for the
  // hook, 0 for the tool.
  EXPECT_EQ(view_->GetCalls(),
            (std::vector<DrawCall>{drawn::Text{1, 0, "hook"}, drawn::Text{0, 0, "handles"},
                                   drawn::Text{0, 0, "tool"}}));
  EXPECT_EQ(static_cast<Hook*>(document_->FindSceneHook(kHook)->GetNodeData())->executions, 1);
}

TEST_F(InputTest, AHooksContainerIsSavedAndCloned) {
  const BaseObject* tile = AddTile({});
  document_->FindSceneHook(kHook)->SetParameter(1, BaseLink(tile));
  const kavel::ScratchFolder folder;
  ASSERT_TRUE(SaveDocument(*document_, folder.Path() / "scene"));
  for (const Owned<BaseDocument>& copy :
       {document_->GetClone(), LoadDocument(folder.Path() / "scene")}) {
    const BaseSceneHook* hook = copy->FindSceneHook(kHook);
    // Neither way of copying may leave a second hook behind, and the link must lead to the copy's
    // own tile rather than the original.
    EXPECT_EQ(hook->GetNext(), nullptr);
    EXPECT_EQ(hook->Data().GetLink(1, hook->GetDocument()), copy->GetFirstObject());
  }
}

TEST_F(InputTest, APressGoesToHookToolHandleAndSelectionInThatOrder) {
  BaseObject* tile = AddTile({});
  BaseObject* knob = AddKnob();
  ASSERT_TRUE(ActivateTool(*document_, kTool));
  PressInView(*view_, {50, 50, QCTRL, {{3, 0, 0, 20}, {0, 0}, {-5, 0, 0, 400}}, DragEnd::kEscape});
  RunUntilIdle();
  EXPECT_EQ(std::exchange(calls, ""), "3@20 0@20 -5@420 cancelled job ");
  PressInView(*view_, {50, 50});
  EXPECT_EQ(std::exchange(calls, ""), "tool ");
  // Once hook and tool both decline, the knob's handle gets the press. There are no steps, so
  // SetHandle logs nothing and just "ended" follows.
  FindTool(kTool)->settings.SetData(TOOL_TAKES_PRESSES, false);
  PressInView(*view_, {50, 50});
  EXPECT_EQ(std::exchange(calls, ""), "tool ended ");
  knob->DelBit(BIT_ACTIVE);
  PressInView(*view_, {.x = 50, .y = 50, .button = BFM_INPUT_MOUSERIGHT});
  EXPECT_EQ(document_->GetActiveObject(), nullptr);
  PressInView(*view_, {.x = 50, .y = 50, .steps = {{10, 0}}});
  EXPECT_EQ(document_->GetActiveObject(), tile);
  EXPECT_EQ(tile->GetMl().off, Vector()) << "only the Move tool moves";
}

TEST_F(InputTest, HoverAsksForCursorsAndHighlightsHandles) {
  const BaseObject* knob = AddKnob();
  // 11 pixels from the handle is too far to highlight it; 9, tried below, is near enough.
  EXPECT_EQ(HoverInView(*view_, 61, 50), CURSOR_NORMAL);
  EXPECT_FALSE(view_->IsHighlighted(*knob));
  ASSERT_TRUE(ActivateTool(*document_, kTool));
  EXPECT_EQ(HoverInView(*view_, 5, 50), CURSOR_MOVE);
  EXPECT_EQ(HoverInView(*view_, 59, 50), CURSOR_CROSSHAIR);
  EXPECT_TRUE(view_->IsHighlighted(*knob));
  LeaveView(*view_);
  EXPECT_FALSE(view_->IsHighlighted(*knob));
  // "over" comes twice: the tool was asked at x = 5 as well, though the hook's cursor won there.
  EXPECT_EQ(calls, "over over left ");
}

TEST_F(InputTest, AHandleDragIsOneUndoStepThatEscapeTakesBack) {
  BaseObject* knob = AddKnob();
  PressInView(*view_, {.x = 50, .y = 50, .steps = {{10, 0}, {10, 0}}, .end = DragEnd::kEscape});
  EXPECT_EQ(calls, "held held ended ");
  // Escape removes the value again instead of leaving a zero vector stored, and no undo step
  // remains.
  EXPECT_FALSE(knob->Data().Has(KNOB_POSITION));
  EXPECT_EQ(document_->GetUndoSteps(), 0u);
  // Steps add up: 10 + 15 = 25 along X, and one undo takes back both.
  PressInView(*view_, {.x = 50, .y = 50, .steps = {{10, 7}, {15, -7}}});
  ExpectAt(knob->Data().GetVector(KNOB_POSITION), {25, 0, 0});
  ASSERT_TRUE(document_->DoUndo());
  EXPECT_FALSE(knob->Data().Has(KNOB_POSITION));
}

TEST_F(InputTest, ADragSurvivesAJobThatFreesItsObjectOrClosesItsDocument) {
  const ViewPress drag = {.x = 50, .y = 50, .steps = {{10, 0}, {10, 0}}};
  // Removing the knob frees it, as nothing keeps what Remove returns. The job runs after the first
  // step, so the second finds no object: one "held" per drag, and no "ended".
  PostMainJob([knob = AddKnob()] { knob->Remove(); });
  PressInView(*view_, drag);
  EXPECT_TRUE(document_->DoUndo()) << "the group is closed";
  AddKnob();
  PostMainJob([this] { CloseDocument(document_); });
  PressInView(*view_, drag);
  EXPECT_EQ(calls, "held held ");
}

TEST_F(InputTest, TheMoveToolSelectsAndDragsInTheViewPlane) {
  BaseObject* far = AddTile({0, 0, 100});
  BaseObject* other = AddTile({30, 0, 0});
  BaseObject* child = far->InsertLast(BaseObject::Alloc(Onull));
  PressInView(*view_, {.x = 50, .y = 50, .steps = {{0, 0}}});
  EXPECT_EQ(document_->GetActiveObject(), far);
  EXPECT_EQ(document_->GetUndoSteps(), 0u);

  // The child is selected along with its parent. It must move once, through far, so its local
  // offset stays 0.
  for (BaseObject* object : {other, child}) document_->SetActiveObject(object, SelectionMode::kAdd);
  // Pixels are converted at the depth of the pressed object: at z = 100, 5 right and 10 down mean
  // 10 and -20 cm, and other moves by the same amount although it is nearer.
  PressInView(*view_, {.x = 50, .y = 50, .steps = {{5, 0}, {0, 10}}});
  ExpectAt(far->GetMg().off, {10, -20, 100});
  ExpectAt(child->GetMl().off, {});
  ExpectAt(other->GetMg().off, {40, -20, 0});
  ASSERT_TRUE(document_->DoUndo());
  ExpectAt(other->GetMg().off, {30, 0, 0});
  PressInView(*view_, {5, 5});
  EXPECT_TRUE(document_->GetActiveObjects().empty());
}

TEST_F(InputTest, HandlesFollowThePointerWithinTheirConstraint) {
  using enum HandleConstraint;
  // The pointer at (80, 10) meets z = 0 at (30, 40), which is (15, 20) in the doubled space. The
  // linear handle takes x = 15; the radial one shortens the length 25 to its radius 10, giving (6,
  // 8). The free handle keeps its depth: z = 50 is 100 in the world, where the pointer is at (60,
  // 80), or (30, 40) locally.
  const std::pair<HandleInfo, Vector> cases[] = {
      {{.position = {0, 0, 50}, .type = kFree}, {30, 40, 50}},
      {{.position = {0, 20, 0}, .direction = {3, 0, 0}, .type = kLinear}, {15, 20, 0}},
      {{.direction = {0, 0, 1}, .radius = 10, .type = kRadial}, {6, 8, 0}},
      {{.position = {1, 2, 3}, .direction = {0.3, 0.4, 1}, .type = kLinear}, {1, 2, 3}},
      {{.position = {1, 2, 3}, .direction = {4, -3, 0}, .type = kRadial}, {1, 2, 3}},
  };
  const Matrix doubled = {{}, {2, 0, 0}, {0, 2, 0}, {0, 0, 2}};
  // In the last two cases the pointer's ray, along (0.3, 0.4, 1), runs parallel to the line and to
  // the circle's plane (4 * 0.3 - 3 * 0.4 = 0). No single meeting point exists, so the handle
  // stays where it was.
  for (const auto& [handle, expected] : cases) {
    ExpectAt(handle.CalculateNewPosition(*view_, doubled, {80, 10, 0}), expected);
  }
}

}  // namespace
}  // namespace host

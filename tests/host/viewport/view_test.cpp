// A view's camera, projection, saved state and draw order.
#include "host/viewport/view.h"

#include "host/loop/events.h"
#include "host/loop/loop.h"
#include "tests/host/viewport/view_fixture.h"
#include "tests/support/scratch_folder.h"

namespace host {
namespace {

void ExpectNear(const Vector& a, const Vector& b) {
  EXPECT_LT(Length(a - b), 1e-9) << a.x << ", " << a.y << ", " << a.z;
}

TEST(Projection, PutsPointsWhereTheLensSaysAndBack) {
  struct Case {
    CameraLens lens;
    bool parallel;
    Vector point;
    Vector place;
  };
  const ViewFrame frame = {100, 50, 1100, 850};
  // The frame is 1000 by 800 pixels with its centre at 600, 450, and screen y grows downwards.
  // With the default lens the point 100, 50, 400 lies 100 / 400 * 1000 = 250 pixels to the right
  // and 125 up, at 850, 325. A focus of 72 doubles both distances. The offsets shift the picture
  // by fractions of the frame: 0.25 moves it 250 pixels left, and -0.5 moves it 400 down. In
  // parallel projection a unit is a pixel at either depth, even behind the camera.
  const Case cases[] = {
      {{}, false, {0, 0, 400}, {600, 450, 400}},
      {{}, false, {100, 50, 400}, {850, 325, 400}},
      {{.focus = 72}, false, {100, 50, 400}, {1100, 200, 400}},
      {{.focus = 18, .aperture = 18, .offset_x = 0.25, .offset_y = -0.5},
       false,
       {100, 50, 400},
       {600, 725, 400}},
      {{}, true, {100, 50, 400}, {700, 400, 400}},
      {{}, true, {100, 50, -7}, {700, 400, -7}},
  };
  // A rotated and scaled camera.
  const Matrix camera = {{10, 20, 30}, {0, 0, -2}, {0, 2, 0}, {2, 0, 0}};
  for (const Case& c : cases) {
    const Projection projection(camera, c.lens, frame, c.parallel);
    // The camera's axes have length 2. Halving the point cancels that, so the checks expect camera
    // distances in world units, without the camera's scale.
    const Vector world = camera * (c.point * 0.5);
    ExpectNear(projection.WorldToCamera(world), c.point);
    ExpectNear(projection.WorldToScreen(world), c.place);
    ExpectNear(projection.ScreenToWorld(c.place), world);
  }
  const Projection projection(camera, {}, frame, false);
  // At depth 500 the 1000 pixels of width cover 500 units, which gives 0.5 units for a pixel. At
  // depth 0 a screen place maps to the camera's own position, and that position projects to the
  // centre of the frame.
  EXPECT_DOUBLE_EQ(projection.PixelSize(500), 0.5);
  ExpectNear(projection.ScreenToWorld({900, 70, 0}), camera.off);
  ExpectNear(projection.WorldToScreen(camera.off), {600, 450, 0});
}

TEST_F(ViewTest, LooksThroughTheCameraThatItsObjectNames) {
  EXPECT_EQ(view_->GetSceneCamera(document_), nullptr);
  EXPECT_EQ(&view_->GetUsedCamera(), &view_->GetEditorCamera());

  BaseObject* camera = Add(BaseObject::Alloc(Ocamera));
  camera->SetRelPos({0, 0, 50});
  view_->SetSceneCamera(camera);
  EXPECT_EQ(view_->GetSceneCamera(document_), camera);
  EXPECT_EQ(view_->GetCameraMatrix().off, Vector(0, 0, 50));

  BaseObject* sketch = AddSketch(nullptr);
  view_->SetSceneCamera(sketch);
  EXPECT_EQ(&view_->GetUsedCamera(), &view_->GetEditorCamera()) << "it names none";
  static_cast<Sketch*>(sketch->GetNodeData())->camera = camera;
  EXPECT_EQ(view_->GetSceneCamera(document_), sketch);
  EXPECT_EQ(&view_->GetUsedCamera(), camera);

  view_->SetSceneCamera(camera);
  camera->Remove();
  EXPECT_EQ(view_->GetSceneCamera(document_), nullptr);
  EXPECT_EQ(&view_->GetUsedCamera(), &view_->GetEditorCamera());
}

TEST_F(ViewTest, ShowsTheWholeRenderThroughACamera) {
  document_->GetActiveRenderData()->SetParameter(RDATA_XRES, 1440);  // of 720 lines
  view_->SetSceneCamera(Add(BaseObject::Alloc(Ocamera)));
  // The render is twice as wide as high, and this point is its top right corner. In 1000 by 800
  // the render fills the width and is 500 high, so its top is at 150. In 1000 by 250 the height
  // limits it to a width of 500, from x 250 to 750.
  const Vector top_right = {200, 100, 400};
  view_->SetFrame(ViewFrame{0, 0, 1000, 800});
  ExpectNear(view_->WorldToScreen(top_right), {1000, 150, 400});
  view_->SetFrame(ViewFrame{0, 0, 1000, 250});
  ExpectNear(view_->WorldToScreen(top_right), {750, 0, 400});
}

TEST_F(ViewTest, FindsPointsNearThePointer) {
  view_->SetFrame(ViewFrame{0, 0, 1000, 800});
  // The origin is drawn at 500, 400. The first pointer is 6 and 8 pixels away, a distance of
  // exactly 10, which still counts; the second, 8 and 8 away, is about 11.3.
  EXPECT_TRUE(view_->IsPointInRange({0, 0, 0}, 10, 506, 408));
  EXPECT_FALSE(view_->IsPointInRange({0, 0, 0}, 10, 508, 408));
  EXPECT_FALSE(view_->IsPointInRange({0, 0, -200}, 10, 500, 400)) << "behind the camera";
}

TEST_F(ViewTest, KeepsItsSettingsWithTheDocument) {
  GeData value;
  EXPECT_TRUE(view_->GetParameter(VIEW_SHADOW_MAP_SIZE, value));
  EXPECT_EQ(value.GetInt32(), 1024);
  EXPECT_FALSE(view_->GetParameter(4711, value));
  MakeFail(Fault::kParameter, VIEW_SHADOWS);
  EXPECT_FALSE(view_->GetParameter(VIEW_SHADOWS, value));
  MakeFail(Fault::kViewFrame);
  EXPECT_FALSE(view_->GetSafeFrame());

  view_->SetParameter(VIEW_SHADOWS, 3);
  view_->SetProjectionType(2);
  BaseObject* camera = Add(BaseObject::Alloc(Ocamera));
  view_->SetSceneCamera(camera);
  document_->Views().Add();
  document_->Views().SetActive(view_);

  const auto expect_kept = [](const BaseDocument& document) {
    ASSERT_EQ(document.GetBaseDrawCount(), 2);
    const BaseDraw& view = *document.GetBaseDraw(0);
    EXPECT_EQ(document.GetActiveBaseDraw(), &view);
    GeData kept;
    EXPECT_TRUE(view.GetParameter(VIEW_SHADOWS, kept));
    EXPECT_EQ(kept.GetInt32(), 3);
    EXPECT_EQ(view.GetProjectionType(), 2);
    // The link has to lead to the copy's own camera, which is its first object, and not back to
    // the original's.
    EXPECT_EQ(view.GetSceneCamera(&document), document.GetFirstObject());
    EXPECT_EQ(view.GetEditorCamera().GetMl().off, Vector(0, 0, -100));
  };
  expect_kept(*document_->GetClone());
  const kavel::ScratchFolder folder;
  ASSERT_TRUE(SaveDocument(*document_, folder.Path() / "scene"));
  expect_kept(*LoadDocument(folder.Path() / "scene"));

  while (BaseDraw* view = document_->GetActiveBaseDraw()) document_->Views().Remove(view);
  EXPECT_EQ(document_->GetBaseDrawCount(), 0);
  EXPECT_EQ(document_->GetClone()->GetActiveBaseDraw(), nullptr);
  // Having no view to draw is a success; having no document is a failure, as the next test shows.
  EXPECT_TRUE(DrawViews(kDrawActiveView));
}

TEST_F(ViewTest, LetsEveryObjectDrawItselfAndThenItsHandles) {
  std::string order;
  const auto drawing = [&order](BaseObject& object, DrawPass pass, BaseDraw& view,
                                const BaseDrawHelp& help) {
    // The object pass adds the plain name and the handle pass adds an apostrophe, so the string
    // shows that handles begin after the last object.
    order += object.GetName().Utf8() + (pass == DrawPass::kObject ? " " : "' ");
    if (help.highlighted) order += "! ";
    if (pass == DrawPass::kObject) view.DrawHUDText(1, 2, object.GetName());
  };
  for (const char* name : {"a", "b", "c"}) AddSketch(drawing)->SetName(name);
  view_->SetHighlighted(document_->GetFirstObject());
  EXPECT_TRUE(DrawViews(kDrawActiveView));
  EXPECT_EQ(order, "a ! b c a' ! b' c' ");
  const std::vector<DrawCall> texts = {drawn::Text{1, 2, "a"}, drawn::Text{1, 2, "b"},
                                       drawn::Text{1, 2, "c"}};
  EXPECT_EQ(view_->GetCalls(), texts) << "those of the last redraw alone";

  // A change triggers one redraw of each view.
  document_->Views().Add();
  order.clear();
  EventAdd();
  RunUntilIdle();
  EXPECT_EQ(order, "a ! b c a' ! b' c' a b c a' b' c' ");
  CloseDocument(document_);
  EXPECT_FALSE(DrawViews(kDrawActiveView));
}

TEST_F(ViewTest, DrawsWhatWasJustEvaluated) {
  BaseObject* cube = Add(BaseObject::Alloc(Ocube));
  const BaseObject* seen = nullptr;
  // The loop has not run since the cube was added, so its cache exists here only if the redraw
  // evaluates the scene before it draws.
  AddSketch(
      [&](BaseObject&, DrawPass, BaseDraw&, const BaseDrawHelp&) { seen = cube->GetCache(); });
  EXPECT_TRUE(DrawViews(kDrawActiveViewStill));
  EXPECT_NE(seen, nullptr);
}

}  // namespace
}  // namespace host

// What the user does to a scene after its views were rendered: some of it they show, some not.
#include "engine/placement/choice_ids.h"
#include "host/scene/light.h"
#include "plugin/base/undo_step.h"
#include "plugin/manager/manager.h"
#include "tests/plugin/report/report_dialog.h"

namespace kavel {
namespace {

// RenderAllViews comes first and keeps the pictures in rendered_. After each change, one of the
// two Expect functions judges the views by the question that the export asks and by the pictures
// that a reopened window shows.
class ReportPlan : public ReportDialog {
 protected:
  host::BaseObject& Add(std::int32_t type, const host::Vector& at = {}) {
    host::BaseObject& object = *document_->InsertObject(host::BaseObject::Alloc(type));
    object.SetRelPos(at);
    return object;
  }

  void RenderAllViews() {
    OpenWithAllViews();
    Click("render_all");
    // The renders go on after the click, so time has to pass before the pictures are read. The
    // check below fails if one is still missing.
    host::RunFor(2000);
    rendered_ = Pictures();
    ASSERT_EQ(std::ranges::count(rendered_, ""), 0);
  }

  std::string ExportedText() {
    Export();
    // Earlier exports have left their questions in the list, so the last one counts.
    return host::ShownTexts(host::PromptKind::kQuestion).back();
  }
  void Reopen() {
    window_->ClickCloseBox();
    // Lets the closing finish before the window is opened again.
    Settle();
    Open();
  }

  // Beside the open report, and when its window opens again.
  void ExpectViewsCount(const std::string& after) {
    const std::string exported = ExportedText();
    // With current views the export only tells the number of pages and offers to open the file;
    // stale views bring a question that names the reload.
    EXPECT_TRUE(exported.ends_with(" pages).\n\nOpen it now?")) << after << ": " << exported;
    Reopen();
    // Compared inside EXPECT_TRUE because EXPECT_EQ would print the raw pixels on failure.
    EXPECT_TRUE(Pictures() == rendered_) << after;
  }
  void ExpectViewsAreStale(const std::string& after) {
    EXPECT_NE(ExportedText().find("\"Reload from scene\""), std::string::npos) << after;
    Reopen();
    // All pictures must be gone, not just some of them.
    EXPECT_EQ(std::ranges::count(Pictures(), ""), std::ssize(rendered_)) << after;
  }

  // As in the object list, where it keeps its place in the world.
  void PutBelow(host::BaseObject& object, host::BaseObject* parent, host::BaseObject* after) {
    // Read before the object is taken out, as its global matrix depends on its parent. Setting it
    // again after the insertion gives the object a new local matrix for the same place.
    const host::Matrix world = object.GetMg();
    document_->InsertObject(object.Remove(), parent, after)->SetMg(world);
    host::EventAdd();
  }

  Texts rendered_;
};

TEST_F(ReportPlan, TidyingAndSelectingKeepTheViews) {
  AddWall();
  host::BaseObject& part = *document_->GetFirstObject();
  host::BaseObject& wall = *part.GetNext();
  // An odd place and turn: recalculating a matrix for a child of this null can leave tiny rounding
  // differences, and these must not count as a change.
  host::BaseObject& group = Add(host::Onull, {33.3, -44.4, 55.5});
  group.SetRelRot({0.7, 0.2, -0.1});

  // More than there are real lights, and one whose place ends half-way between two printed figures.
  host::BaseObject& truss = Add(host::Onull, {-250, 400, 125});
  truss.SetRelRot({0.3, 0, 0});
  Edit(AddModel("H20", "NG-14", &truss), STACK_ENABLED, true);
  host::BaseObject& between = AddCustom();
  between.SetRelPos({800.85, 50.75, 1.05});
  AddModel("C26");
  Edit(AddModel("K30"), DISPLAY_SLIDE, false);
  const std::vector<host::BaseObject*> projectors = CollectSceneProjectors(document_);
  for (std::size_t i = 0; i < projectors.size(); ++i) {
    // The names must differ, because the manager's list below is clicked by name.
    projectors[i]->SetName("P" + std::to_string(i));
  }
  Settle();
  RenderAllViews();

  PutBelow(wall, &group, nullptr);
  ExpectViewsCount("a wall below a null");
  PutBelow(part, nullptr, &truss);
  ExpectViewsCount("a part of it moved in the list");

  host::CallCommand(kProjectorManagerCommand);
  for (host::BaseObject* projector : projectors) {
    const std::string name = projector->GetName().Utf8();
    host::WindowDriver(kProjectorManagerCommand).ClickText(kManagerList, name);
    host::RunTurn();
    ASSERT_EQ(document_->GetActiveObject(), projector);
    ExpectViewsCount(name + " selected");
    // Looks at the projector from the side, so that its handles can be hit in the view.
    LookFrom(Lens(*projector) + host::Vector(700, 500, -600), Target(*projector));
    for (const HudIcon icon : {HudIcon::kAxisCentre, HudIcon::kLensShift, HudIcon::kProjector}) {
      Settle();
      const Point2 at = IconPlaces(icon).back();
      // A press on a handle that moves nothing must leave the views valid. The place is rounded
      // down to a whole pixel.
      host::PressInView(View(), {std::floor(at.x), std::floor(at.y)});
      ExpectViewsCount(name + ", handle " + std::to_string(static_cast<int>(icon)) + " clicked");
    }
  }

  // Each one goes behind the last child, which is looked up anew every time, so the projectors
  // keep their order among themselves.
  for (host::BaseObject* projector : projectors) PutBelow(*projector, &group, group.GetDownLast());
  ExpectViewsCount("all projectors below a null");
}

TEST_F(ReportPlan, ViewsCountAgainOnceWhatTheyShowIsUndone) {
  AddWall();
  host::BaseObject& part = *document_->GetFirstObject();
  host::BaseObject& wall = *part.GetNext();
  host::BaseObject& lamp = Add(host::Olight, {0, 300, 0});
  // For a distant light the direction counts and not the place, so turning it changes what the
  // views show.
  lamp.SetParameter(host::LIGHT_TYPE, host::LIGHT_TYPE_DISTANT);
  host::BaseObject& projector = AddCustom();
  host::BaseObject& banner = Add(host::Ocube, {-300, 0, 300});
  host::BaseObject& other_banner = Add(host::Ocube, {300, 0, 300});
  host::BaseObject& floor = Add(host::Ofloor);
  Settle();
  RenderAllViews();

  const struct {
    const char* name;
    std::function<void()> make;
  } changes[] = {
      {"a projector is hidden in renders", [&] { projector.SetRenderMode(host::MODE_OFF); }},
      {"a lamp is hidden in renders", [&] { lamp.SetRenderMode(host::MODE_OFF); }},
      {"a lamp is disabled", [&] { lamp.SetDeformMode(false); }},
      {"a lamp is dark", [&] { lamp.SetParameter(host::LIGHT_BRIGHTNESS, 0.0); }},
      {"a lamp is turned", [&] { lamp.SetRelRot({0, -0.5, 0}); }},
      {"a custom body is wider", [&] { projector.SetParameter(CUSTOM_BODY_WIDTH.id, 95.0); }},
      {"a projector has another frame",
       [&] { projector.SetParameter(PROJECTOR_FRAME_CHOICE.id, kCustomFrameChoice); }},
      {"a wall is thicker",
       [&] { wall.SetParameter(host::CUBE_SIZE, host::Vector(700, 1000, 30)); }},
      {"equal banners change places",
       [&] {
         // Two equal boxes trade places, so the scene looks the same as before. The views still
         // have to count as stale.
         const host::Matrix place = banner.GetMl();
         banner.SetMl(other_banner.GetMl());
         other_banner.SetMl(place);
       }},
      {"the floor is lower", [&] { floor.SetRelPos({0, -200, 0}); }},
  };
  // Each change is made, found stale and undone, so every case starts from the scene that was
  // rendered, and the same pictures must count again.
  for (const auto& [name, make] : changes) {
    {
      UndoStep step(*document_);
      // All six objects are recorded before the change is made, because undo brings back the state
      // they had when they were recorded. The step ends with its block, before the scene is told
      // of the change.
      for (host::BaseObject* object : {&wall, &lamp, &projector, &banner, &other_banner, &floor}) {
        step.Change(*object);
      }
      make();
    }
    host::EventAdd();
    ExpectViewsAreStale(name);
    ASSERT_TRUE(document_->DoUndo());
    // The window was last opened on the changed scene and shows no pictures, so it is opened again
    // on the restored scene before its export is checked.
    Reopen();
    ExpectViewsCount(std::string("undone: ") + name);
  }
}

TEST_F(ReportPlan, ADoorCutIntoAWallMakesTheViewsStale) {
  // Two quads side by side that share the edge between points 1 and 4.
  auto mesh = host::PolygonObject::Alloc(6, 2);
  const host::Vector corners[] = {{-300, 0, 0},  {0, 0, 0},   {300, 0, 0},
                                  {300, 300, 0}, {0, 300, 0}, {-300, 300, 0}};
  std::ranges::copy(corners, mesh->GetPointW());
  const host::CPolygon halves[] = {{0, 1, 4, 5}, {1, 2, 3, 4}};
  std::ranges::copy(halves, mesh->GetPolygonW());
  mesh->SetRelPos({0, -100, 400});
  mesh->Message(host::MSG_UPDATE);
  auto& wall = static_cast<host::PolygonObject&>(*document_->InsertObject(std::move(mesh)));
  AddCustom();
  RenderAllViews();
  const auto cut = [&](const host::CPolygon& half) {
    // Only the second quad is replaced. The number of points and quads and the place of every
    // point stay the same, so the change can be seen in the quad's indices alone.
    wall.GetPolygonW()[1] = half;
    wall.Message(host::MSG_UPDATE);
    host::EventAdd();
  };
  // An empty quad has all its corners at point 0 and covers no area, which leaves a hole in the
  // right half.
  cut({});
  ExpectViewsAreStale("a door");
  cut(halves[1]);
  Reopen();
  ExpectViewsCount("walled up");
}

}  // namespace
}  // namespace kavel

// Capturing a document and rendering its views.
#include <gtest/gtest.h>

#include <numbers>
#include <thread>

#include "engine/catalogue/database_service.h"
#include "engine/report/tables.h"
#include "host/plugins/registration.h"
#include "host/render/render.h"
#include "host/scene/light.h"
#include "host/system/faults.h"
#include "plugin/base/luma_map_switch.h"
#include "plugin/report/editor/views.h"
#include "plugin/report/scene_capture.h"
#include "plugin/report/top_view.h"
#include "plugin/search/search.h"
#include "tests/support/projector_scene.h"
#include "tests/support/report_samples.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

constexpr char kCameraGone[] = "The camera of this frame is no longer in the scene.";

using Texts = std::vector<std::string>;

// Without the names.
Texts RowsOf(TableSource source, const ReportScene& scene) {
  // Cell 1 holds the name and is skipped. The others are joined by single spaces; a row without
  // cells makes at(0) throw.
  Texts rows;
  for (const ReportRow& row : FillReportTable(source, scene).rows) {
    std::string& text = rows.emplace_back(row.cells.at(0).text);
    for (std::size_t i = 2; i < row.cells.size(); ++i) text += " " + row.cells[i].text;
  }
  return rows;
}

class ReportCapture : public ProjectorScene {
 protected:
  // Captures anew on each call, so an expectation sees the edits made just before it. A newly
  // added projector goes to the front of the document and is the one returned; at(0) throws if
  // there is none.
  ReportProjector Captured() const { return CaptureReportScene(*document_).projectors.at(0); }

  host::BaseObject& Add(std::int32_t type, const host::Vector& position = {}) {
    host::BaseObject& object = *document_->InsertObject(host::BaseObject::Alloc(type));
    object.SetRelPos(position);
    return object;
  }
};

TEST_F(ReportCapture, ListsCamerasInMenuOrderAndKeepsUnlitProjectors) {
  Add(host::Ocamera).SetName("Audience");
  host::BaseObject& projector = AddCustom();
  projector.SetName("Dark");
  SetProjectorFlag(&projector, MANAGER_LAMP, false);
  // This camera carries the mark and is missing from the four labels below, although it is in the
  // document like the camera Audience.
  host::BaseObject* mapping = projector.InsertLast(host::BaseObject::Alloc(host::Ocamera));
  Set(*mapping->GetDataInstance(), MAPPING_CAMERA_MARK, 1);

  std::vector<std::string> labels;
  for (const CameraChoice& camera : CaptureReportScene(*document_).cameras) {
    labels.push_back(camera.label);
  }
  EXPECT_EQ(labels, (std::vector<std::string>{"Top view", "Current view", "Dark", "Audience"}));
  EXPECT_FALSE(Captured().lit);
  EXPECT_TRUE(Captured().beam);
  SetProjectorFlag(&projector, MANAGER_LAMP, true);
  projector.SetEditorMode(host::MODE_OFF);
  EXPECT_TRUE(Captured().lit);
  projector.SetRenderMode(host::MODE_OFF);
  EXPECT_FALSE(Captured().lit) << "hidden";
}

TEST_F(ReportCapture, TakesTheEquipmentFromTheCatalogue) {
  host::BaseObject& projector = AddModel("H20", "NG-14");
  const ProjectorRow& row = *GetProjectorDatabase()->FindProjector(ModelId("H20"));
  EXPECT_TRUE(Captured().model.ends_with(" " + row.Label)) << Captured().model;
  EXPECT_EQ(Captured().lens, GetProjectorDatabase()->FindLens(LensId("NG-14"))->Label);
  EXPECT_EQ(Captured().rated_lumens, row.LumensNormalISO);
  EXPECT_EQ(Captured().power_w, row.PowerNormal220);
  EXPECT_EQ(Captured().weight_kg, row.Weight);
  EXPECT_NE(CaptureReportScene(*document_).database_version, "");

  // An id that the catalogue lacks empties the lens label too, although the lens id is unchanged.
  Set(*projector.GetDataInstance(), PROJECTOR_MODEL, 999999);
  EXPECT_EQ(Captured().model + Captured().lens, "");
  EXPECT_FALSE(Captured().rated_lumens || Captured().resolution);

  AddModel("ZY-U14");
  EXPECT_FALSE(Captured().power_w || Captured().weight_kg);
}

// Distance, width and throw ratio survive without the catalogue: 5.00 / 1.420 = 3.52. What needs
// the model becomes a dash, such as the height, the vertical shift, the pitch of a stack and with
// it the places of its machines.
TEST_F(ReportCapture, WhatDependsOnAMissingModelIsUnknown) {
  Edit(AddModel("H20", "NG-14"), STACK_ENABLED, true);
  host::BaseObject& single = AddModel("H20", "NG-14");
  Edit(single, PROJECTOR_SHIFT_H, 0.1);
  Edit(single, PROJECTOR_SHIFT_V, 0.1);
  const ScratchFolder folder;
  ASSERT_TRUE(host::SaveDocument(*document_, folder.Path() / "scene.c4d"));

  // An empty list leaves the service without a database. This has to come after the save and
  // before the load, or the projectors would be read with their catalogue data.
  DatabaseService::Instance().SetCandidatePaths({});
  document_ = host::InsertDocument(host::LoadDocument(folder.Path() / "scene.c4d"));
  host::SetActiveDocument(document_);
  Settle();
  const ReportScene scene = CaptureReportScene(*document_);
  EXPECT_EQ(
      RowsOf(TableSource::kPlacement, scene),
      (Texts{"1 0.000 0.000 0.000 0.00 0.00 0.00", "2 2 machines: 2 rows × 1 column, pitch V — cm",
             "2 — — — 0.00 0.00 0.00", "2 — — — 0.00 0.00 0.00"}));
  EXPECT_EQ(RowsOf(TableSource::kSurfaces, scene),
            (Texts{"1 5.00 3.52 — 1.420 — —", "2 5.00 3.52 — 1.420 — —"}));
  EXPECT_EQ(RowsOf(TableSource::kLensShift, scene),
            (Texts{"1 +10.00 — not checked", "2 2 machines: 2 rows × 1 column, pitch V — cm",
                   "2 — — not checked", "2 — — not checked"}));
}

// Once free, the projector no longer takes its distance from a target, so lifting it by 900 cm
// leaves the throw at 500 cm and, at a ratio of 500 / 625 = 0.8, the picture at 625 cm.
TEST_F(ReportCapture, AFreeProjectorKeepsItsThrowWhenItIsMoved) {
  host::BaseObject& projector = AddCustom();
  Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
  projector.SetRelPos({0, 900, 0});
  Settle();
  EXPECT_NEAR(Captured().beam->distance, 500, 1e-6);
  EXPECT_NEAR(Captured().beam->width, 625, 1e-6);
}

// The tables' notes tell the crew which way each figure counts.
TEST_F(ReportCapture, DirectionsAreThoseThatTheNotesState) {
  host::BaseObject& projector = AddCustom();
  Edit(projector, PROJECTOR_SHIFT_H, 0.2);
  Edit(projector, PROJECTOR_SHIFT_V, 0.2);
  const ProjectorCone level = Cone(projector);
  // Corners 0 and 2 are diagonal, so half their sum is the middle of the picture, here seen from
  // the lens. A shift is a percentage of half the picture: 0.2 is 20 %, which moves the middle of
  // a 625 x 390.6 cm picture by 62.5 cm to +x and 39.1 cm to +y.
  const host::Vector centre = (Corners(level)[0] + Corners(level)[2]) * 0.5 - level.world.off;
  EXPECT_NEAR(centre.x, *Captured().machines[0].shift_h / 100 * level.sw / 2, 0.01);
  EXPECT_NEAR(centre.y, *Captured().machines[0].shift_v / 100 * level.sw * level.aspect / 2, 0.01);
  // Without this, the two comparisons above would also pass if the picture had not moved and the
  // captured shifts were zero.
  EXPECT_GT(std::min({centre.x, centre.y, centre.z}), 1);

  Edit(projector, STACK_ENABLED, true);
  Edit(projector, STACK_COLUMNS, 2);
  const std::vector<ReportMachine> machines = Captured().machines;
  // Two columns, and the two rows that a stack starts with. Machines are listed row by row,
  // columns towards -x and rows upwards, so machine 1 is beside machine 0 and machine 2 above it.
  ASSERT_EQ(machines.size(), 4u);
  EXPECT_GT(machines[0].position->x, machines[1].position->x);
  EXPECT_LT(machines[0].position->y, machines[2].position->y);

  Edit(projector, PROJECTOR_BANK, 0.3);
  // A positive bank leans the up vector towards +x. The second check, 0.3 rad = 17.19 degrees,
  // rules out that both sides are zero.
  const host::Vector up = Cone(projector).world.v2;
  EXPECT_NEAR(Captured().angles.bank, std::atan2(up.x, up.y) * 180 / std::numbers::pi, 1e-6);
  EXPECT_NEAR(std::abs(Captured().angles.bank), 17.19, 0.01);

  // The parent is turned, not the projector, so the angles have to be those in the world. The cone
  // looks along its -z axis: at heading 30 and pitch 10 degrees x is -sin 30 * cos 10 = -0.49 and
  // y is sin 10 = 0.17. Heading thus counts towards -x and pitch upwards.
  host::BaseObject& parent = Add(host::Onull);
  parent.SetRelRot({std::numbers::pi / 6, std::numbers::pi / 18, 0});
  const host::Vector forward = Cone(AddCustom(&parent)).world.v3 * -1.0;
  EXPECT_LT(forward.x, -0.4);
  EXPECT_GT(forward.y, 0.1);
  EXPECT_NEAR(Captured().angles.heading, 30, 1e-6);
  EXPECT_NEAR(Captured().angles.pitch, 10, 1e-6);
}

// 20,000 lm and 1920 x 1200 pixels at the throw ratio 1.42 make a picture of 352.1 x 220.1 cm from
// 5 m. The lenses are 60 cm apart, so each makes up 30 cm or 17.04 % sideways; the upper ones make
// up 27 cm or 24.54 % as well.
TEST_F(ReportCapture, AShiftedStackFromTheSearchHasTheHandWorkedFigures) {
  AddProjectorFromCatalog(
      document_, PickWithLens(*GetProjectorDatabase(), ModelId("H20"), LensId("NG-14")).value(),
      "");
  Settle();
  host::BaseObject& projector = *document_->GetFirstObject();
  projector.SetRelPos({300, 200, 250});  // its origin is half-way to the target
  Settle();
  Edit(projector, PROJECTOR_SHIFT_H, -0.1);
  Edit(projector, PROJECTOR_SHIFT_V, 0.3);
  Edit(projector, STACK_ENABLED, true);
  Edit(projector, STACK_COLUMNS, 2);
  // In the placement and shift tables row 0 is the heading of the rig and rows 1 to 4 are its
  // machines, from the lower first column to the upper second one.
  const auto row = [&](TableSource source, std::size_t index) {
    return RowsOf(source, CaptureReportScene(*document_)).at(index);
  };
  // A pixel is 352.1 cm / 1920 = 1.83 mm wide. Four machines of 20,000 lm on 3.521 x 2.201 m, or
  // 7.749 square metres, give 10,324 lx.
  EXPECT_EQ(row(TableSource::kSurfaces, 0), "1 5.00 3.52 2.20 1.420 1.83 10324");
  EXPECT_EQ(row(TableSource::kPlacement, 1), "1 3.300 2.000 0.000 0.00 0.00 0.00");
  EXPECT_EQ(row(TableSource::kPlacement, 4), "1 2.700 2.270 0.000 0.00 0.00 0.00");

  // The rig rolls about the middle of its lenses, and the shifts roll with it.
  Edit(projector, PROJECTOR_BANK, std::numbers::pi / 2);
  // The middle of the lenses is (300, 213.5), between rows at 200 and 227. Machine 1 lies at (+30,
  // -13.5) from it; the quarter turn makes that (-13.5, -30), hence 2.865 and 1.835 m.
  EXPECT_EQ(row(TableSource::kPlacement, 1), "1 2.865 1.835 0.000 0.00 0.00 90.00");
  // Shifts are measured along the rolled picture, so the bank does not enter into them. Machine 1
  // has -10 - 17.04 = -27.04 and, being in the lower row, the plain 30; machine 4 has -10 + 17.04
  // = 7.04 and 30 - 24.54 = 5.46.
  EXPECT_EQ(row(TableSource::kLensShift, 1), "1 -27.04 +30.00 0.0");
  EXPECT_EQ(row(TableSource::kLensShift, 4), "1 +7.04 +5.46 0.0");
}

class ReportViews : public ReportCapture {
 protected:
  RenderedView Render(std::string camera, ProjectorStates states = {}) {
    return RenderView(document_, {.camera_id = std::move(camera),
                                  .width = 32,
                                  .height = 32,
                                  .projectors = std::move(states)});
  }

  // At night: a scene without any light gets the host's own.
  void AddWall() {
    // At a brightness of 0.001 the light leaves the picture to the projectors. The wall is 20 cm
    // thick around z = 510, so its near face is at z = 500.
    host::BaseObject& moon = Add(host::Olight);
    moon.SetParameter(host::LIGHT_TYPE, host::LIGHT_TYPE_DISTANT);
    moon.SetParameter(host::LIGHT_BRIGHTNESS, 0.001);
    Add(host::Ocube, {0, 0, 510}).SetParameter(host::CUBE_SIZE, host::Vector(3000, 3000, 20));
  }

  // The mean green value, cut to a whole number. The view must be a 32 x 32 picture from a render
  // that succeeded, as a failed one has a null bitmap.
  static int Brightness(const RenderedView& view) {
    int sum = 0;
    for (int i = 0; i < 32 * 32; ++i) sum += view.bitmap->GetPixel(i % 32, i / 32).g;
    return sum / (32 * 32);
  }
};

TEST_F(ReportViews, TheTopViewFramesProjectorsElseGeometryElseADefaultBox) {
  ASSERT_EQ(Render("top").error, "");
  // An empty scene gets a box of 1000 cm a side. With a focal length of 100 mm and an aperture of
  // 36 mm the camera covers 0.36 of its distance: 3000 cm above the box's top at y = 500 that is
  // 1080 cm, which leaves 40 cm on each side.
  EXPECT_EQ(
      LastTopViewDiagnostic(),
      "bounds (-500, -500, -500) to (500, 500, 500), centre (0, 0, 0), camera at (0, 3500, 0) "
      "(3000 cm back), focal read back 100.0 mm, aperture 36.0 mm, looking along (0, -100, 0)");
  EXPECT_NEAR(host::GetLastRender().camera.off.y, 3500, 1e-6);
  // The top view brings one light of its own. The document is still empty afterwards, so the light
  // and the camera exist just in the copy that is rendered.
  EXPECT_EQ(host::GetLastRender().lights.size(), 1u);
  EXPECT_EQ(document_->GetFirstObject(), nullptr);

  Add(host::Olight, {9000, 0, 0});
  Add(host::Ocube, {100, 0, 0}).SetParameter(host::CUBE_SIZE, host::Vector(200, 100, 600));
  ASSERT_EQ(Render("top").error, "");
  EXPECT_TRUE(LastTopViewDiagnostic().starts_with("bounds (0, -50, -300) to (200, 50, 300)"));

  // With a projector in the scene the cube no longer counts: its y extent of -50 to 50 is gone
  // from the box. The depth of 2600 cm is the throw of 2000 with 300 more at either end.
  Type(AddCustom(), CalcMode::kDistance, 2000);
  ASSERT_EQ(Render("top").error, "");
  EXPECT_TRUE(LastTopViewDiagnostic().starts_with("bounds (-200, 0, -1800) to (200, 0, 800)"))
      << LastTopViewDiagnostic();
}

TEST_F(ReportViews, TheTopViewFramesANewProjectorAndWhatItLights) {
  AddProjectorFromCatalog(
      document_, PickWithLens(*GetProjectorDatabase(), ModelId("H20"), LensId("NG-14")).value(),
      "");
  Settle();
  // The throw from z = 0 to 500 with 200 cm around it. Freeing the projector from its target must
  // not drop the lit end from the box.
  constexpr char kRoom[] = "bounds (-200, 0, -200) to (200, 0, 700)";
  ASSERT_EQ(Render("top").error, "");
  EXPECT_TRUE(LastTopViewDiagnostic().starts_with(kRoom)) << LastTopViewDiagnostic();
  Edit(*document_->GetFirstObject(), PROJECTOR_FREE_FROM_TARGET, true);
  ASSERT_EQ(Render("top").error, "");
  EXPECT_TRUE(LastTopViewDiagnostic().starts_with(kRoom)) << LastTopViewDiagnostic();
}

TEST_F(ReportViews, TheLumaMapLeavesTheTopViewItsUnlitSurfaces) {
  AddWall();
  AddCustom();
  host::BaseVideoPost& map = *document_->GetActiveRenderData()->InsertVideoPost(
      host::BaseVideoPost::Alloc(kLumaMapVideoPost));
  const int plain = Brightness(Render("top"));
  // The option is set on the document's own effect. The top view must ignore it and still leave it
  // switched on there.
  Set(map, LUMA_SHOW_UNLIT, true);
  EXPECT_EQ(Brightness(Render("top")), plain);
  EXPECT_TRUE(Get(map, LUMA_SHOW_UNLIT));
}

TEST_F(ReportViews, LookThroughTheNamedCameraWithTheAskedSettings) {
  host::BaseObject& parent = Add(host::Onull, {10, 20, 30});
  host::BaseObject* camera = parent.InsertLast(host::BaseObject::Alloc(host::Ocamera));
  host::BaseContainer& own = *document_->GetActiveRenderData()->GetDataInstance();
  // The two looks ask for different values, so this setting of the document cannot satisfy both
  // rounds of the loop by chance.
  own.SetData(host::RDATA_ANTIALIASING, std::int32_t{host::ANTIALIASING_BEST});
  ViewRequest request = {SceneCameraId(*camera), 20, 16};
  for (const RenderLook look : {RenderLook::kViewport, RenderLook::kRealistic}) {
    request.look = look;
    ASSERT_EQ(RenderView(document_, request).error, "");
    const host::RenderRecord record = host::GetLastRender();
    EXPECT_EQ(record.camera.off, host::Vector(10, 20, 30));
    EXPECT_EQ(record.settings.GetInt32(host::RDATA_ANTIALIASING), static_cast<int>(look) + 1);
    EXPECT_EQ(record.settings.GetFloat(host::RDATA_FILM_ASPECT), 1.25);
    EXPECT_TRUE(record.lights.empty());
  }
  EXPECT_EQ(Render("view").error, "");
}

TEST_F(ReportViews, ProjectorsShowWhatTheFrameAsksInTheCloneOnly) {
  AddWall();
  host::BaseObject& viewed = AddCustom();
  host::BaseObject& other = AddCustom();
  for (host::BaseObject* projector : {&viewed, &other}) {
    Edit(*projector, PROJECTOR_SLIDE_STRENGTH, 0.3);  // so that two pictures do not saturate
  }
  const std::string id = ProjectorCameraId(viewed);
  const std::string other_id = ProjectorCameraId(other);

  const int pattern = Brightness(Render(id, {.test_pattern_ids = {id}, .solo_id = id}));
  EXPECT_GT(pattern, 10);
  EXPECT_GT(Brightness(Render(id, {.lit_ids = {id}, .solo_id = id})), pattern);
  EXPECT_GT(Brightness(Render(id, {.test_pattern_ids = {id, other_id}})), pattern + 10);
  // Both lists name both projectors, yet the result equals the first picture: solo outranks the
  // lists, and the test pattern outranks the plain light.
  EXPECT_EQ(Brightness(Render(id, {{id, other_id}, {id, other_id}, id})), pattern);
  EXPECT_EQ(ProjectorManagerState::Read(&viewed), ProjectorManagerState::Read(&other));
  EXPECT_TRUE(IsProjectorLit(&other) && Get(other.Data(), MANAGER_SLIDE));
}

TEST_F(ReportViews, AWiderFrameShowsTheWholePictureOfAProjector) {
  AddWall();
  host::BaseObject& projector = AddCustom();
  Edit(projector, PROJECTOR_SHIFT_H, 0.2);
  // The current view now looks through the projector, so both ids below must give the same
  // framing.
  document_->GetActiveBaseDraw()->SetSceneCamera(&projector);
  const std::string id = ProjectorCameraId(projector);
  // The picture is 16 : 10, so it leaves a quarter of the frame on either side.
  for (const std::string& camera : {id, std::string(kViewCameraId)}) {
    const RenderedView view = RenderView(
        document_,
        {.camera_id = camera, .width = 64, .height = 20, .projectors = {.lit_ids = {id}}});
    ASSERT_EQ(view.error, "");
    // A 16 : 10 picture as high as the frame is 20 * 1.6 = 32 pixels wide, from column 16 to 47.
    // Columns 12 and 51 are outside it, 18 and 45 inside. The sideways shift must not move it from
    // the middle.
    for (const int y : {1, 18}) {
      for (const int x : {12, 51}) EXPECT_LT(view.bitmap->GetPixel(x, y).g, 30) << x << ", " << y;
      for (const int x : {18, 45}) EXPECT_GT(view.bitmap->GetPixel(x, y).g, 60) << x << ", " << y;
    }
  }
}

TEST_F(ReportViews, AHigherFrameShowsAShiftedPictureInItsMiddle) {
  AddWall();
  host::BaseObject& projector = AddCustom();
  Edit(projector, PROJECTOR_SHIFT_V, 0.2);
  const std::string id = ProjectorCameraId(projector);
  // The picture is 16 : 10, so it leaves a quarter of the frame above and below.
  const RenderedView view = RenderView(
      document_, {.camera_id = id, .width = 32, .height = 40, .projectors = {.lit_ids = {id}}});
  ASSERT_EQ(view.error, "");
  // At full width the picture is 32 / 1.6 = 20 rows high, from row 10 to 29, so rows 7 and 32 are
  // outside it and 12 and 27 inside.
  for (const int y : {7, 32}) EXPECT_LT(view.bitmap->GetPixel(16, y).g, 30) << y;
  for (const int y : {12, 27}) EXPECT_GT(view.bitmap->GetPixel(16, y).g, 60) << y;
}

TEST_F(ReportViews, ARigIsAsBrightAsOneMachine) {
  AddWall();
  host::BaseObject& projector = AddCustom();
  Edit(projector, PROJECTOR_BODY_COLOUR, {0.2, 0.2, 0.2});
  const std::string id = ProjectorCameraId(projector);
  const ProjectorStates states[] = {{.test_pattern_ids = {id}}, {.lit_ids = {id}}};
  std::vector<int> single;
  for (const ProjectorStates& shown : states) single.push_back(Brightness(Render(id, shown)));
  Edit(projector, STACK_ENABLED, true);
  Edit(projector, STACK_ROWS, 3);
  Edit(projector, STACK_COLUMNS, 3);
  // Nine machines would add up their light on one picture. Whether the strength is 1 or already
  // divided by nine, the frame has to stay within 4 levels of a single machine.
  for (const double strength : {1.0, 1.0 / 9}) {  // at first, and dimmed by hand
    Edit(projector, PROJECTOR_SLIDE_STRENGTH, strength);
    for (int i = 0; i < 2; ++i) EXPECT_NEAR(Brightness(Render(id, states[i])), single[i], 4);
  }
}

TEST_F(ReportViews, ViewportFramesAreLitWhateverEngineTheDocumentHas) {
  AddWall();
  host::BaseObject& projector = AddCustom();
  document_->SetActiveObject(&projector);  // or its picture would be mapped onto the wall
  Settle();
  const std::string id = ProjectorCameraId(projector);
  const int brightness = Brightness(Render(id, {.test_pattern_ids = {id}}));
  // Makes sure that the equality at the end does not compare two black frames.
  EXPECT_GT(brightness, 10);
  document_->GetActiveRenderData()->GetDataInstance()->SetData(
      host::RDATA_RENDERENGINE, std::int32_t{host::RENDERENGINE_REDSHIFT});
  Settle();
  EXPECT_EQ(Brightness(Render(id, {.test_pattern_ids = {id}})), brightness);
}

TEST_F(ReportViews, OnlyTheCurrentViewIsAsParallelAsTheViewIs) {
  AddWall();
  const std::string id = ProjectorCameraId(AddCustom());
  const std::string cameras[] = {"top", id, SceneCameraId(Add(host::Ocamera, {0, 300, -900}))};
  // Copies the raw picture, 3 bytes for each of the 32 x 32 pixels from row 0 onwards. This relies
  // on the rows lying one after another without padding.
  const auto pixels = [&](const std::string& camera) {
    const RenderedView view = Render(camera, {.test_pattern_ids = {id}});
    return std::string(reinterpret_cast<const char*>(view.bitmap->Row(0)), 3 * 32 * 32);
  };
  Texts expected;
  for (const std::string& camera : cameras) expected.push_back(pixels(camera));
  const std::string perspective = pixels("view");
  // Makes the editor view parallel. Frames through a camera must not change by a byte; the current
  // view must, which also proves that the switch took effect.
  document_->GetActiveBaseDraw()->SetProjectionType(1);
  for (std::size_t i = 0; i < expected.size(); ++i) {
    EXPECT_TRUE(pixels(cameras[i]) == expected[i]) << cameras[i];
  }
  EXPECT_FALSE(pixels("view") == perspective);
}

TEST_F(ReportViews, AShortThrowWithoutA3DModelLooksPastItsPlainLens) {
  AddWall();
  const std::string id = ProjectorCameraId(AddModel("Board B35"));
  EXPECT_GT(Brightness(Render(id, {.lit_ids = {id}})), 60);
}

TEST_F(ReportViews, EveryFailureHasItsMessage) {
  EXPECT_EQ(RenderView(nullptr, {"top", 16, 16}).error, "Nothing to render.");
  EXPECT_EQ(RenderView(document_, {"top", 16, 0}).error, "Nothing to render.");
  // A render from a thread other than the main one is refused like an empty request. The join
  // comes at once because the lambda uses the test's fixture.
  std::thread([&] { EXPECT_EQ(Render("top").error, "Nothing to render."); }).join();
  // An unknown word, a prefix without an id and well-formed ids without an object end in the same
  // message.
  for (const char* id : {"viewport", "cam", "cam:0000000000000000", "proj:0000000000000001"}) {
    EXPECT_EQ(Render(id).error, kCameraGone) << id;
  }
  // There is no Settle() between adding and rendering, so the projector has not been built yet.
  EXPECT_EQ(Render(ProjectorCameraId(Add(kProjectorObject))).error,
            "This projector has no camera yet: select it once so it is built.");

  const struct {
    host::Fault fault;
    std::int32_t type;
    const char* camera;
    const char* error;
  } faults[] = {
      {host::Fault::kAllocation, host::Ocamera, "top", "Out of memory."},
      {host::Fault::kClone, host::Ocamera, "view", "Out of memory."},
      {host::Fault::kClone, 0, "top", "Out of memory."},
      {host::Fault::kBitmap, host::kAnyType, "top", "Out of memory."},
      {host::Fault::kRenderBreak, 3, "top", "Render cancelled."},
      {host::Fault::kRender, 5, "top", "The render failed (code 5)."},
  };
  for (const auto& [fault, type, camera, error] : faults) {
    host::MakeFail(fault, type);
    const RenderedView view = Render(camera);
    EXPECT_EQ(view.error, error);
    EXPECT_EQ(view.bitmap, nullptr);
  }
}

struct SlowObject : host::ObjectData {
  // Holds up the evaluation of the scene for 3 s, longer than the limit of 2 s set below.
  void CheckDirty(host::BaseObject&, host::BaseDocument&) override { host::GeSleep(3000); }
};

TEST_F(ReportViews, ARenderStopsAtItsTimeLimit) {
  constexpr std::int32_t kSlowObject = 1000001;
  ASSERT_TRUE(host::RegisterObjectPlugin(
      {.id = kSlowObject, .flags = host::OBJECT_GENERATOR, .allocate = [] {
         return std::make_unique<SlowObject>();
       }}));
  Add(kSlowObject);
  ViewRequest request = {.camera_id = "top", .width = 16, .height = 16, .time_limit_seconds = 2};
  EXPECT_EQ(RenderView(document_, request).error,
            "The render took longer than 2 s and was stopped.");
  // Zero means no limit, so the same slow scene now finishes.
  request.time_limit_seconds = 0;
  EXPECT_EQ(RenderView(document_, request).error, "");
}

TEST_F(ReportViews, TheQueueRendersOneFrameACallAndKeepsOldPictures) {
  host::BaseObject& camera = Add(host::Ocamera);
  const ReportScene scene = CaptureReportScene(*document_);
  Report report = ReportOf({BlockKind::kRenderFrames, BlockKind::kRenderFrames});
  // The pop_back() below removes the other block without moving this one, so the reference stays
  // valid.
  ReportBlock& block = report.sections[0].blocks[0];
  block.shape = FrameShape::kPanoramic;
  block.frame_layout = 1;
  block.cameras = {"top", SceneCameraId(camera)};
  ReportRender store;
  std::string error;
  const auto next = [&] { return store.RenderNext(document_, report, scene, error); };

  // Queued first, then removed from the report: its frames must be dropped without using up a
  // call, since the first call below already renders the remaining block.
  store.QueueBlock(report.sections[0].blocks[1], scene);
  report.sections[0].blocks.pop_back();
  store.QueueBlock(block, scene);
  store.QueueBlock(block, scene);
  EXPECT_EQ(RenderStatusOf(block, scene, &store).note,
            "Rendering 2 frames in Cinema 4D (Viewport preset)…");
  EXPECT_TRUE(next());
  EXPECT_EQ(store.FrameState({block.id, 0}), FrameRenderState::kRendered);
  EXPECT_EQ(store.FrameState({block.id, 1}), FrameRenderState::kQueued);
  EXPECT_EQ(store.BlockRenderTime(block.id), "");
  EXPECT_EQ(RenderStatusOf(block, scene, &store).note,
            "Rendering 1 frame in Cinema 4D (Viewport preset)…");
  EXPECT_TRUE(next());
  EXPECT_FALSE(next());
  EXPECT_STREQ(RenderStatusOf(block, scene, &store).button, "Re-render");

  const host::BaseBitmap* old = store.FrameImage({block.id, 1});
  block.cameras = {"gone", "gone"};
  store.QueueBlock(block, scene);
  // True says that a frame was taken from the queue, not that it succeeded. Both fail here; the
  // reason is left in error and the earlier picture stays.
  EXPECT_TRUE(next() && next());
  EXPECT_EQ(error, kCameraGone);
  EXPECT_EQ(store.FrameImage({block.id, 1}), old);

  // Once its pictures are forgotten the block has none to fall back on, so after two failures the
  // button offers a first render again, although the time of the attempt is recorded.
  store.ForgetBlock(block.id);
  store.QueueBlock(block, scene);
  EXPECT_TRUE(next() && next());
  EXPECT_EQ(store.BlockRenderTime(block.id).size(), 5u);
  EXPECT_STREQ(RenderStatusOf(block, scene, &store).button, "Create render");
}

TEST(ReportRequests, FollowTheFrameAndItsOptions) {
  const ReportScene scene = SampleScene({SampleProjector("A"), SampleProjector("B")});
  const std::vector both = {scene.projectors[0].id, scene.projectors[1].id};
  ReportBlock block = {.kind = BlockKind::kAllViews};
  // A frame gets 2.5 pixels per unit: 1000 x 400 would be 2500 x 1000 and is scaled down to a
  // width of 2400, keeping its shape.
  ViewRequest request = RequestForFrame(block, scene, 1, {0, 0, 1000, 400});
  EXPECT_EQ(std::pair(request.width, request.height), std::pair(2400, 960));
  EXPECT_EQ(request.time_limit_seconds, 120);
  EXPECT_EQ(request.projectors.test_pattern_ids, both);

  block.look = RenderLook::kRealistic;
  block.test_pattern_on_all = false;
  block.only_viewed_projector = true;
  // 100.3 * 2.5 = 250.75 becomes 251, while 2 * 2.5 = 5 is raised to the minimum of 16. Frame 1
  // belongs to the second projector, now lit plainly and alone, and the realistic look has no time
  // limit.
  request = RequestForFrame(block, scene, 1, {0, 0, 100.3, 2});
  EXPECT_EQ(std::pair(request.width, request.height), std::pair(251, 16));
  EXPECT_EQ(request.time_limit_seconds, 0);
  EXPECT_EQ(request.projectors.lit_ids, std::vector{both[1]});
  EXPECT_EQ(request.projectors.solo_id, both[1]);
}

}  // namespace
}  // namespace kavel

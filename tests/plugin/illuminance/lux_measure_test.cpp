/*
 * Tests the lux readings taken by LuxMeasure, the lit area, the meter tool and the Sonde object
 * against values worked out by hand from the scene's 8000 lumens on 8 square metres. The first
 * tests ask LuxMeasure directly which projectors count, what casts a shadow and what a pixel of
 * the view shows. The later ones drive the tool and Sondes through pointer events, then read the
 * texts the view has drawn. Since those are recorded calls, a change has to be settled or redrawn
 * before its effect can be read.
 */
#include <limits>

#include "calculations/beam/scene_lit_area.h"
#include "host/driver/view_input.h"
#include "host/plugins/tools.h"
#include "host/viewport/view_list.h"
#include "plugin/base/part_objects.h"
#include "plugin/base/scene_objects.h"
#include "tests/plugin/illuminance/lit_scene.h"

namespace kavel {
namespace {

using Texts = std::vector<std::string>;

class Meter : public LitScene {
 protected:
  // In square metres, so the picture of 400 x 200 cm gives 8. The LuxMeasure is new at each call
  // and carries nothing over from an earlier scene.
  double Area() {
    LuxMeasure measure;
    return ComputeLitArea(measure, document_).litArea;
  }

  // Takes a point of the scene and not a pixel; the tool then reads whatever surface the view
  // shows there, which may be another one or none.
  void Hover(const host::Vector& point) {
    const host::Vector place = View().WorldToScreen(point);
    host::HoverInView(View(), place.x, place.y);
  }

  void Press(const host::Vector& point, std::int32_t button = host::BFM_INPUT_MOUSELEFT) {
    const host::Vector place = View().WorldToScreen(point);
    host::PressInView(View(), {.x = place.x, .y = place.y, .button = button});
    Settle();
  }

  // Leaves the new Sonde active, which lets its reading be drawn without SONDE_ALWAYS_SHOW.
  host::BaseObject& AddSonde(const host::Vector& point) {
    host::BaseObject& sonde = *host::CreateObject(*document_, kSondeObject);
    sonde.SetRelPos(point);
    Settle();
    return sonde;
  }
};

TEST_F(Meter, LuxTimesLitAreaIsTheFluxAtAnyShift) {
  for (const double shift : {0.0, 0.4, -0.8}) {
    Edit(projector_, PROJECTOR_SHIFT_V, shift);
    const ProjectorCone cone = Cone(projector_);
    // Makes sure that the edit has reached the cone, or the loop would test the same picture three
    // times.
    EXPECT_EQ(cone.v == 0, shift == 0);
    // Corners 0 and 2 are opposite, so their mean is the middle of the picture wherever the shift
    // has moved it.
    const host::Vector centre = (Corners(cone)[0] + Corners(cone)[2]) * 0.5;
    EXPECT_NEAR(LuxAt(centre), 1000, 1e-6);
    EXPECT_NEAR(Area(), 8, 1e-6);
  }
}

TEST_F(Meter, APlateCastsAShadowOfTwiceItsSizeFromHalfway) {
  AddPlate(At(0, 0, 400), 100, 50);
  EXPECT_EQ(LuxAt(At(99, 49, 800)), 0);
  EXPECT_NEAR(LuxAt(At(101, 49, 800)), 1000, 1e-6);
  EXPECT_NEAR(LuxAt(At(99, 51, 800)), 1000, 1e-6);
  // The shadow takes 2 x 1 m = 2 from the wall, and the plate itself, 1 x 0.5 m, is lit and gives
  // 0.5 back. The result is 6.5, with 3 percent allowed.
  EXPECT_NEAR(Area(), 8 - 2 + 0.5, 0.03 * 6.5);
}

TEST_F(Meter, TwoProjectorsAddTheirLuxButNotTheirArea) {
  host::BaseObject& second = AddProjector();
  // Twice the lumens on the same picture give 2000 lux, so the total is 3000. Both light the same
  // 8 square metres, which count once.
  Edit(second, CUSTOM_LUMENS, 16000);
  second.SetName("Second");
  Settle();
  LuxMeasure measure;
  measure.MeasureAt(document_, At(0, 0, 800), true);
  ASSERT_EQ(measure.Reading().contributions.size(), 2u);
  EXPECT_NEAR(measure.Reading().total_lux, 3000, 1e-6);
  EXPECT_EQ(measure.Reading().contributions[0].name, "Second");
  EXPECT_NEAR(Area(), 8, 1e-6);

  // Either switch takes a projector out of the sum: the deform mode for the second, the lamp for
  // the first.
  second.SetDeformMode(false);
  EXPECT_NEAR(LuxAt(At(0, 0, 800)), 1000, 1e-6);
  SetProjectorFlag(&projector_, MANAGER_LAMP, false);
  EXPECT_EQ(LuxAt(At(0, 0, 800)), 0);
  EXPECT_EQ(Area(), 0);
}

TEST_F(Meter, AProjectorCountsWhileViewsOrRendersShowIt) {
  host::BaseObject& variant = *document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  host::BaseObject& second = AddProjector();
  variant.InsertLast(second.Remove());
  // Half the lumens of the first projector, so it adds 500 lux.
  Edit(second, CUSTOM_LUMENS, 4000);
  AddLumaMap();
  AddSonde(At(0, 0, 800));
  // The scale of the luma map ends at the brightest spot, and the Sonde reads it.
  const Texts both = {"1500 lux",
                      "0.0 lux",
                      "Luma Map",
                      "Total: 1500.0 lux (2 projectors)",
                      "1000.0 lux | 8.00 m | 20.00 mm/px",
                      "500.0 lux | 8.00 m | 20.00 mm/px"};
  // The picture is 4000 mm wide and 200 pixels across, which gives 20 mm per pixel.
  const Texts first = {"1000 lux", "0.0 lux", "Luma Map", "1000.0 lux | 8.00 m | 20.00 mm/px"};
  const auto read = [this] {
    Settle();
    return DrawnTexts();
  };
  EXPECT_EQ(read(), both);
  // The modes are set on the parent, so the projector inherits them. Hidden in views alone it
  // still counts; it drops out once renders hide it too.
  variant.SetEditorMode(host::MODE_OFF);
  EXPECT_EQ(read(), both);
  variant.SetRenderMode(host::MODE_OFF);
  EXPECT_EQ(read(), first);
  projector_.SetEditorMode(host::MODE_OFF);
  projector_.SetRenderMode(host::MODE_OFF);
  EXPECT_EQ(read().back(), "No projector lights this point");
  EXPECT_EQ(Area(), 0);
  // The projector's own mode overrides the one of its parent, which is still off.
  second.SetRenderMode(host::MODE_ON);
  EXPECT_NEAR(Area(), 8, 1e-6);
}

TEST_F(Meter, OnlyVisibleForeignSurfacesCastShadows) {
  const host::Vector centre = At(0, 0, 800);
  host::BaseObject& parent = *document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  host::PolygonObject& plate = AddPlate(At(0, 0, 400), 100, 50);
  parent.InsertLast(plate.Remove());
  parent.SetEditorMode(host::MODE_OFF);
  EXPECT_GT(LuxAt(centre), 0);
  // Set on the plate itself, this wins over the hidden parent, and the shadow returns.
  plate.SetEditorMode(host::MODE_ON);
  EXPECT_EQ(LuxAt(centre), 0);

  plate.SetBit(host::BIT_CONTROLOBJECT);
  EXPECT_GT(LuxAt(centre), 0);
  plate.DelBit(host::BIT_CONTROLOBJECT);

  // Taken before the move, because the plate's position would otherwise be read relative to its
  // new parent and leave the beam's middle.
  const host::Matrix place = plate.GetMg();
  projector_.InsertLast(plate.Remove())->SetMg(place);
  EXPECT_GT(LuxAt(centre), 0) << "a part of the projector";
  // The plate has just polygon 0, so a selection from 1 on holds none of it. The tag alone makes
  // this part of the projector cast a shadow; selecting polygon 0 then exempts it again.
  host::SelectionTag* slide = AddSelectionFrom(plate, 1, kSlideSelection);
  ASSERT_NE(slide, nullptr);
  EXPECT_EQ(LuxAt(centre), 0) << "the wall of a gate box";
  slide->Select(0);
  EXPECT_GT(LuxAt(centre), 0) << "a slide";
}

TEST_F(Meter, BrokenGeometryCastsNoShadow) {
  // Unscaled, it would stand in the beam.
  host::PolygonObject& flattened = AddPlate({}, 100, 50);
  for (int i = 0; i < 4; ++i) flattened.GetPointW()[i] += At(0, 0, 400);
  flattened.Message(host::MSG_UPDATE);
  flattened.SetMl({{}, {}, {}, {}});
  // A plate of one quad has points 0 to 3, so index 7 points past them. Whole, this plate and the
  // next would each shade the middle of the wall.
  AddPlate(At(0, 0, 400), 100, 50).GetPolygonW()[0].a = 7;
  AddPlate(At(0, 0, 400), 100, 50).GetPointW()[0].x = std::numeric_limits<double>::quiet_NaN();
  EXPECT_NEAR(LuxAt(At(0, 0, 800)), 1000, 1e-6);
  EXPECT_NEAR(Area(), 8, 1e-6);
}

TEST_F(Meter, FollowsARebuiltGeneratorAndSurvivesAFailedCollider) {
  host::BaseObject& cube = *document_->InsertObject(host::BaseObject::Alloc(host::Ocube));
  cube.SetRelPos(At(0, 0, 400));
  LuxMeasure measure;
  // The line to x = 50 passes the cube at about x = 25. A cube of 10 reaches to 5 and misses it,
  // one of 100 reaches to 50 and blocks it. The same LuxMeasure is asked each time, so it has to
  // notice that the cube was rebuilt, both larger and smaller.
  for (const double size : {10.0, 100.0, 10.0}) {
    cube.SetParameter(host::CUBE_SIZE, host::Vector(size));
    Settle();
    EXPECT_EQ(measure.IsSegmentOccluded(document_, lens_, At(50, 0, 800), &projector_),
              size == 100);
  }
  // The cube stands in the middle of the beam. While no collider can be made it casts no shadow,
  // and the failure must not outlast the fault.
  host::MakeFail(host::Fault::kCollider, host::kAnyType, host::kAlways);
  EXPECT_GT(LuxAt(At(0, 0, 800)), 0);
  host::MakeNothingFail();
  EXPECT_EQ(LuxAt(At(0, 0, 800)), 0);
}

TEST_F(Meter, PicksWhatTheViewShows) {
  LuxMeasure measure;
  const auto picked_depth = [&] {
    // The middle of the 320 x 240 view, where the camera looks straight ahead from 150 cm above
    // the lens and 100 cm in front of it.
    return measure.PickSurfacePoint(View(), {160, 120}).value().point.z - lens_.z;
  };
  AddPlate(At(0, 150, 50), 10, 10);
  AddPlate(At(0, 150, 110), 10, 10);
  EXPECT_NEAR(picked_depth(), 110, 1e-6);
  View().GetEditorCamera().SetParameter(host::CAMERA_NEAR_CLIPPING, true);
  // Cuts off everything nearer than z = 120, so the plate at 110 no longer counts and the wall is
  // hit.
  View().GetEditorCamera().SetParameter(host::CAMERA_NEAR_DISTANCE, 20.0);
  EXPECT_NEAR(picked_depth(), 800, 1e-6);
  // A parallel view also shows what lies behind the camera's position, so the plate at 50 comes
  // first, in spite of the near clipping.
  View().SetProjectionType(1);
  EXPECT_NEAR(picked_depth(), 50, 1e-6);
}

TEST_F(Meter, TheToolReadsUnderThePointer) {
  ASSERT_TRUE(host::ActivateTool(*document_, kLuxMeterTool));
  Settle();
  // This ray meets the wall 150 cm up, above the picture's upper edge at 100.
  EXPECT_EQ(host::HoverInView(View(), 160, 120), host::CURSOR_CROSSHAIR);
  EXPECT_EQ(DrawnTexts(), Texts{"No projector lights this point"});
  Hover(At(0, 0, 800));
  EXPECT_EQ(DrawnTexts(), Texts{"1000.0 lux | 8.00 m | 20.00 mm/px"});

  Set(host::FindTool(kLuxMeterTool)->settings, LUXMETER_SHOW_DISTANCE, false);
  host::RedrawView(View());
  EXPECT_EQ(DrawnTexts(), Texts{"1000.0 lux | 20.00 mm/px"});
  // The wall ends at 300, so there is no surface under the pointer and nothing is drawn, not even
  // the notice.
  Hover(At(0, 400, 800));
  EXPECT_EQ(DrawnTexts(), Texts{});
}

TEST_F(Meter, TheToolReadsInAViewThatIsNotActive) {
  // Must be taken before the new view becomes active, since View() returns the active one. Hover
  // and DrawnTexts use View() too, so this test does without them.
  host::BaseDraw& hovered = View();
  document_->Views().SetActive(document_->Views().Add());
  ASSERT_TRUE(host::ActivateTool(*document_, kLuxMeterTool));
  Settle();
  const host::Vector place = hovered.WorldToScreen(At(0, 0, 800));
  host::HoverInView(hovered, place.x, place.y);
  EXPECT_TRUE(std::ranges::any_of(hovered.GetCalls(), [](const host::DrawCall& call) {
    return std::holds_alternative<host::drawn::Text>(call);
  }));
}

TEST_F(Meter, AClickDropsOneSondeThatOneUndoRemoves) {
  ASSERT_TRUE(host::ActivateTool(*document_, kLuxMeterTool));
  const std::size_t steps = document_->GetUndoSteps();
  // Neither a click beside the wall nor the right button may leave an undo step behind.
  Press(At(0, 400, 800));
  Press(At(0, 0, 800), host::BFM_INPUT_MOUSERIGHT);
  EXPECT_EQ(document_->GetUndoSteps(), steps);

  Press(At(60, 0, 800));
  const host::BaseObject* sonde = document_->GetActiveObject();
  ASSERT_NE(sonde, nullptr);
  EXPECT_EQ(sonde->GetType(), kSondeObject);
  EXPECT_LT(Length(sonde->GetMg().off - At(60, 0, 800)), 1e-6);
  // The distance runs from the lens to the point, sqrt(800² + 60²) = 802.2 cm. The lux stay at
  // 1000 off the axis.
  EXPECT_EQ(DrawnTexts(), Texts{"1000.0 lux | 8.02 m | 20.00 mm/px"});
  EXPECT_EQ(document_->GetUndoSteps(), steps + 1);
  ASSERT_TRUE(document_->DoUndo());
  EXPECT_EQ(document_->GetFirstObject(), &wall_);
}

TEST_F(Meter, SondesAtOnePlaceReadTheSame) {
  ASSERT_TRUE(host::ActivateTool(*document_, kLuxMeterTool));
  Press(At(0, 0, 800));
  host::BaseObject* first = document_->GetActiveObject();
  // The second click must reach the wall through the first Sonde's model, and neither model may
  // shade the other.
  Press(At(0, 0, 800));
  host::BaseObject* second = document_->GetActiveObject();
  ASSERT_NE(first, second);
  for (host::BaseObject* sonde : {first, second}) {
    document_->SetActiveObject(sonde);
    Settle();
    EXPECT_EQ(DrawnTexts(), Texts{"1000.0 lux | 8.00 m | 20.00 mm/px"});
  }
}

TEST_F(Meter, AReadingShowsOnlyWhereTheViewShowsItsPoint) {
  ASSERT_TRUE(host::ActivateTool(*document_, kLuxMeterTool));
  host::BaseObject& camera = View().GetEditorCamera();
  const auto is_drawn = [this] {
    host::RedrawView(View());
    // A reading's lines and its text have to appear and vanish together.
    EXPECT_EQ(Drawn<host::drawn::Line>().empty(), DrawnTexts().empty());
    return !DrawnTexts().empty();
  };
  for (const bool by_sonde : {false, true}) {
    camera.SetRelPos(At(0, 150, 100));
    if (by_sonde) AddSonde(At(0, 0, 800));
    // For the Sonde the pointer is moved above the wall, so the tool has no reading and whatever
    // is drawn belongs to the Sonde.
    Hover(At(0, by_sonde ? 500 : 0, 800));
    EXPECT_TRUE(is_drawn());
    // Now 100 cm beyond the point and still looking forward, so a perspective view has the point
    // behind it, while a parallel one still shows it.
    camera.SetRelPos(At(0, 150, 900));
    EXPECT_FALSE(is_drawn());
    View().SetProjectionType(1);
    EXPECT_TRUE(is_drawn());
    View().SetProjectionType(0);
  }
}

TEST_F(Meter, AReadingIsDroppedWhenItsSceneChanges) {
  ASSERT_TRUE(host::ActivateTool(*document_, kLuxMeterTool));
  Settle();
  // The reading outlives the pointer's leaving, so the tests below can tell that it was the change
  // of the scene that removed it.
  const auto read_and_leave = [this] {
    Hover(At(0, 0, 800));
    host::LeaveView(View());
    Settle();
    return DrawnTexts().size();
  };
  EXPECT_EQ(read_and_leave(), 1u);
  Type(projector_, CalcMode::kDistance, 700);
  EXPECT_EQ(DrawnTexts(), Texts{});
  EXPECT_EQ(read_and_leave(), 1u);
  wall_.SetRelPos(At(0, 0, 900));
  Settle();
  EXPECT_EQ(DrawnTexts(), Texts{});
  Hover(At(0, 0, 900));
  document_->SetActiveObject(&projector_);
  host::DeleteSelection(*document_);
  Settle();
  EXPECT_EQ(DrawnTexts(), Texts{});

  // With the projector deleted, the one text is the notice that no projector lights the point.
  EXPECT_EQ(read_and_leave(), 1u);
  host::BaseDocument* other = host::InsertDocument(host::BaseDocument::Alloc());
  host::SetActiveDocument(other);
  ASSERT_TRUE(host::ActivateTool(*other, kLuxMeterTool));
  Settle();
  // A reading belongs to the document it was taken in and must not appear in the view of another.
  EXPECT_TRUE(other->GetActiveBaseDraw()->GetCalls().empty());
  host::CloseDocument(other);
}

TEST_F(Meter, ASondeFollowsItsSwitches) {
  host::BaseObject& sonde = AddSonde(At(0, 0, 800));
  EXPECT_EQ(sonde.GetCache()->GetType(), host::Opolygon);
  Edit(sonde, SONDE_SHOW_PIXEL_SIZE, false);
  EXPECT_EQ(DrawnTexts(), Texts{"1000.0 lux | 8.00 m"});

  document_->SetActiveObject(nullptr);
  // Shades the Sonde, so that the reading below depends on SONDE_OCCLUSION.
  AddPlate(At(0, 0, 400), 100, 50);
  Edit(sonde, SONDE_SHOW_MODEL, false);
  EXPECT_EQ(sonde.GetCache()->GetType(), host::Onull);
  // No longer active and not set to show always, the Sonde draws no text.
  EXPECT_EQ(DrawnTexts(), Texts{});
  Edit(sonde, SONDE_ALWAYS_SHOW, true);
  EXPECT_EQ(DrawnTexts(), Texts{"No projector lights this point"});
  Edit(sonde, SONDE_OCCLUSION, false);
  EXPECT_EQ(DrawnTexts(), Texts{"1000.0 lux | 8.00 m"});
}

TEST_F(Meter, AnOlderSondeGetsTheSwitchesItLacks) {
  host::BaseObject& sonde = AddSonde(At(0, 0, 800));
  // Stands for a Sonde saved before the switch existed. On arrival the lacking switch is filled in
  // as on, while the one already stored as off is kept.
  Remove(*sonde.GetDataInstance(), SONDE_SHOW_LUX);
  Set(sonde, SONDE_SHOW_DISTANCE, false);
  host::DocumentInfo info = {.type = host::DOCUMENT_INFO_ARRIVED, .document = document_};
  sonde.Message(host::MSG_DOCUMENT_INFO, &info);
  EXPECT_TRUE(GetOr(sonde.Data(), SONDE_SHOW_LUX, false));
  EXPECT_FALSE(Get(sonde.Data(), SONDE_SHOW_DISTANCE));
}

}  // namespace
}  // namespace kavel

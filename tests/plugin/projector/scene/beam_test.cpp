// A projector's cone, its cameras, its light and its gate all show the same picture.
#include <cmath>

#include "host/render/render.h"
#include "host/viewport/view.h"
#include "plugin/base/part_objects.h"
#include "tests/plugin/projector/scene/built_scene.h"

namespace kavel {
namespace {

// The helpers compare each built part with the projector's cone in world space, so they hold under
// any parent and can be used on single projectors and on the units of a stack.
class Beam : public BuiltScene {
 protected:
  // All three angles and offsets differ from zero, so a part that mixes up local and world
  // matrices lands visibly off.
  host::BaseObject* AddTurnedParent() {
    host::BaseObject* parent = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
    parent->SetRelPos({100, 250, -40});
    parent->SetRelRot({0.7, -0.3, 0.2});
    return parent;
  }

  // The camera sees the corners of the picture in the corners of its film.
  static void ExpectFrames(const host::BaseObject& camera, const ProjectorCone& cone) {
    const host::BaseContainer& lens = camera.Data();
    // Focus over aperture turns the slope of a ray into widths of the film. With a ratio of 2, a
    // corner at x / z = 0.25 lands at 0.5, the film's edge.
    const double ratio = lens.GetFloat(host::CAMERA_FOCUS) / lens.GetFloat(host::CAMERA_APERTURE);
    // The order is that of Corners(): top left, top right, bottom right, bottom left.
    const Point2 film[] = {{-0.5, 0.5}, {0.5, 0.5}, {0.5, -0.5}, {-0.5, -0.5}};
    for (int i = 0; i < 4; ++i) {
      const host::Vector seen = Inverse(camera.GetMg()) * Corners(cone)[i];
      EXPECT_GT(seen.z, 0);
      EXPECT_NEAR(seen.x / seen.z * ratio - lens.GetFloat(host::CAMERA_FILM_OFFSET_X), film[i].x,
                  1e-6);
      // Dividing by the aspect turns film widths into film heights. The vertical film offset is
      // added where the horizontal one is subtracted, because the two count in opposite senses.
      EXPECT_NEAR(seen.y / seen.z * ratio / cone.aspect + lens.GetFloat(host::CAMERA_FILM_OFFSET_Y),
                  film[i].y, 1e-6);
    }
  }

  // The light's cone contains the picture, with a margin of 2 %.
  static void ExpectJustCovers(const host::BaseObject& light, const ProjectorCone& cone) {
    Point2 widest;
    for (const host::Vector& corner : Corners(cone)) {
      const host::Vector seen = Inverse(light.GetMg()) * corner;
      EXPECT_GT(seen.z, 0);
      widest = {std::fmax(widest.x, std::abs(seen.x / seen.z)),
                std::fmax(widest.y, std::abs(seen.y / seen.z))};
    }
    // The tangent of half the angle is the light's half-width at distance 1, so it compares
    // directly with the widest slope of a corner. The light's aspect scales it to the half-height.
    const double across = std::tan(light.Data().GetFloat(host::LIGHT_OUTER_ANGLE) / 2);
    EXPECT_NEAR(across, widest.x * 1.02, 1e-6);
    EXPECT_NEAR(across * light.Data().GetFloat(host::LIGHT_ASPECT), widest.y * 1.02, 1e-6);
  }

  // The slide's corners, which come last in the gate's mesh, lie on the rays to the picture's.
  static void ExpectSlideInBeam(const host::BaseObject& gate, const ProjectorCone& cone) {
    const auto& mesh = static_cast<const host::PolygonObject&>(*gate.GetCache());
    const host::Vector lamp = gate.GetMg().off;
    for (int i = 0; i < 4; ++i) {
      // The last point of the mesh belongs to corner 0, the one before it to corner 1, and so on
      // backwards.
      const host::Vector slide = mesh.GetMg() * mesh.GetPointR()[mesh.GetPointCount() - 1 - i];
      // Only directions are compared, because the slide sits close to the lamp and the picture far
      // away on the same ray.
      EXPECT_LT(Length(Normalized(slide - lamp) - Normalized(Corners(cone)[i] - lamp)), 1e-6) << i;
    }
  }

  // The mark and the number are what the sync has to go by: 0 stands for an unstacked projector,
  // 97 for the first unit of a stack's second row.
  host::BaseObject& AddMappingCamera(host::BaseObject& projector, std::int32_t number) {
    host::BaseObject& camera = *projector.InsertLast(host::BaseObject::Alloc(host::Ocamera));
    Set(camera, MAPPING_CAMERA_MARK, 1);
    Set(camera, CAMERA_UNIT_NUMBER, number);
    return camera;
  }
};

TEST_F(Beam, CameraLightAndGateAgreeWithTheConeUnderATurnedParent) {
  UseLights();
  host::BaseObject& bent = AddCustom(AddTurnedParent());
  Edit(bent, CUSTOM_LENS_TYPE, kLensBent90);
  Edit(bent, CUSTOM_LENS_ROTATION, 30);
  host::BaseObject& off_centre = AddCustom(AddTurnedParent());
  Edit(off_centre, CUSTOM_CENTER_LENS_Y, 0.1);

  for (host::BaseObject* projector :
       {&bent, &off_centre, &AddModel("H20", "NG-10", AddTurnedParent()),
        &AddModel("U12", "ZU-07", AddTurnedParent())}) {
    SCOPED_TRACE(projector->GetName().Utf8());
    // The lens is locked before the throw ratio is typed, as an unlocked projector can change its
    // lens to suit its figures.
    Edit(*projector, PROJECTOR_LENS_LOCKED, true);
    Edit(*projector, PROJECTOR_THROW_RATIO, 1.2);
    Edit(*projector, PROJECTOR_SHIFT_H, 0.1);
    Edit(*projector, PROJECTOR_SHIFT_V, -0.2);
    Edit(*projector, PROJECTOR_BANK, 0.4);
    const ProjectorCone cone = Cone(*projector);
    // If both shifts were limited to zero, the checks below would pass without testing an off-axis
    // beam.
    EXPECT_TRUE(cone.h != 0 || cone.v != 0);
    ExpectFrames(*Part(*projector, "ProjectorCamera"), cone);
    ExpectJustCovers(*Part(*projector, "ProjectionLight"), cone);
    // The gate is reached by its place after the camera, since its name differs between custom and
    // catalogue projectors.
    ExpectSlideInBeam(*projector->GetCache()->GetDown()->GetNext(), cone);
  }
}

TEST_F(Beam, TheLightFollowsAnAnchoredLensThatSlidAlongItsAxis) {
  UseLights();
  host::BaseObject& projector = AddModel("H20", "NG-14");
  Type(projector, CalcMode::kDistance, 2000);
  Type(projector, CalcMode::kWidth, 1200);
  HoldAxis(&projector, HoldMode::kTarget);
  projector.SetAbsPos(Cone(projector).world.off + host::Vector(0, 0, 3600));
  // A single pass has to do: the parts must already match the lens that was exchanged and moved in
  // it.
  document_->ExecutePasses();

  ASSERT_EQ(Get(projector.Data(), PROJECTOR_LENS), LensId("NG-22"));
  ExpectFrames(*Part(projector, "ProjectorCamera"), Cone(projector));
  ExpectJustCovers(*Part(projector, "ProjectionLight"), Cone(projector));
}

TEST_F(Beam, EveryUnitOfAStackFramesTheCommonPicture) {
  host::BaseObject& projector = AddModel("H20", "NG-14", AddTurnedParent());
  Edit(projector, PROJECTOR_BANK, 0.4);
  Edit(projector, STACK_ENABLED, true);
  Edit(projector, STACK_COLUMNS, 2);

  std::vector<std::int32_t> numbers;
  for (const auto& [number, camera] : CollectProjectorCameras(projector.GetCache())) {
    numbers.push_back(number);
    ExpectFrames(*camera, Cone(projector));
  }
  // Each row adds 64 and each column 1 to the first number, 33, so row 1 and column 1 give 98.
  EXPECT_EQ(numbers, (std::vector{33, 34, 97, 98}));

  // Two rows of two are four machines, just within the limit for keeping lights. The numbered
  // cameras then give way to gates and lights.
  KeepLightsOf(projector);
  EXPECT_TRUE(CollectNumberedCameras(projector.GetCache()).empty());
  const host::BaseObject* gate = Part(projector, "Stack Unit 1.1")->GetDown();
  ExpectSlideInBeam(*gate, Cone(projector));
  ExpectJustCovers(*gate->GetNext(), Cone(projector));
}

TEST_F(Beam, LightsExactlyItsPictureOnAWall) {
  UseLights();
  host::BaseObject& projector = AddCustom();
  Edit(projector, PROJECTOR_SHIFT_H, 0.3);
  Edit(projector, PROJECTOR_SHIFT_V, 0.5);
  const ProjectorCone cone = Cone(projector);
  // AddWall() puts the front face at the given distance, so the picture falls on the surface
  // itself.
  AddWall(cone.world.off.z + cone.d_scr);
  Settle();

  host::BaseObject& camera = *document_->InsertObject(host::BaseObject::Alloc(host::Ocamera));
  camera.SetRelPos({0, 0, 100});
  camera.SetParameter(host::CAMERA_FOCUS, 10.0);
  host::BaseDraw& view = *document_->GetRenderBaseDraw();
  view.SetSceneCamera(&camera);
  host::RenderData& settings = *document_->GetActiveRenderData();
  settings.SetParameter(host::RDATA_XRES, 160);
  settings.SetParameter(host::RDATA_YRES, 120);
  const std::unique_ptr<host::BaseBitmap> picture = host::RenderPicture(*document_);
  ASSERT_NE(picture, nullptr);

  // The frame has the size of the rendered picture, so projected corners and pixels share one set
  // of coordinates.
  const host::Projection projection = view.GetProjection({0, 0, 160, 120});
  const host::Vector from = projection.WorldToScreen(Corners(cone)[0]);
  const host::Vector to = projection.WorldToScreen(Corners(cone)[2]);
  int wrong = 0;
  for (int y = 0; y < 120; ++y) {
    for (int x = 0; x < 160; ++x) {
      // This is the distance in pixels to the nearest edge, positive inside the picture and
      // negative outside. A pixel 3 to the right of the left edge and far from the others gives 3.
      const double inside =
          std::fmin(std::fmin(x - from.x, to.x - x), std::fmin(y - from.y, to.y - y));
      const bool lit = picture->GetPixel(x, y) != host::Rgb8{};
      // Pixels within 1.5 of an edge are not judged, since they may be covered in part.
      if (std::abs(inside) > 1.5 && lit != (inside > 0)) ++wrong;
    }
  }
  EXPECT_EQ(wrong, 0);
}

TEST_F(Beam, ADisabledProjectorHasItsCameraAndNoLight) {
  UseLights();
  host::BaseObject& projector = AddCustom();
  ASSERT_NE(Part(projector, "ProjectionLight"), nullptr);
  projector.SetDeformMode(false);
  Settle();
  EXPECT_EQ(Part(projector, "ProjectionLight"), nullptr);
  EXPECT_NE(Part(projector, "ProjectorCamera"), nullptr);
}

TEST_F(Beam, TheSlideStrengthDimsTheLightInViewsOnly) {
  UseLights();
  host::BaseObject& projector = AddCustom();
  Edit(projector, PROJECTOR_SLIDE_STRENGTH, 0.25);
  EXPECT_EQ(Part(projector, "ProjectionLight")->Data().GetFloat(host::LIGHT_BRIGHTNESS), 0.25);
  // Without the dirty flag the parts built for the view could be kept, and the render flag would
  // have no effect.
  projector.SetDirty(host::DIRTYFLAGS_DATA);
  document_->ExecutePasses({.build_flags = host::kBuildForRender});
  EXPECT_EQ(Part(projector, "ProjectionLight")->Data().GetFloat(host::LIGHT_BRIGHTNESS), 1);
}

TEST_F(Beam, MappingCamerasFollowTheCameraOfTheirNumber) {
  host::BaseObject& projector = AddCustom(AddTurnedParent());
  Edit(projector, PROJECTOR_SHIFT_V, 0.2);
  host::BaseObject& single = AddMappingCamera(projector, 0);
  host::BaseObject& upper = AddMappingCamera(projector, 97);
  SyncProjectorCameraMapping(projector);
  ExpectFrames(single, Cone(projector));
  // An unstacked projector has no unit 97, so this camera is left where it was created.
  EXPECT_EQ(upper.GetMl(), host::Matrix());

  const auto changes = [&] {
    return single.GetDirty(host::DIRTYFLAGS_MATRIX | host::DIRTYFLAGS_DATA);
  };
  // A second sync with nothing changed must not touch the camera, or each sync would mark the
  // scene as changed again.
  const std::uint32_t before = changes();
  SyncProjectorCameraMapping(projector);
  EXPECT_EQ(changes(), before);

  single.Remove();
  upper.Remove();
  Edit(projector, STACK_ENABLED, true);
  host::BaseObject& unit = AddMappingCamera(projector, 97);
  SyncProjectorCameraMapping(projector);
  ExpectFrames(unit, Cone(projector));
  EXPECT_LT(Length(unit.GetMg().off - Part(projector, "Stack Unit 1.0")->GetMg().off), 1e-9);
}

TEST_F(Beam, TheGateMovesOutAtOnceAndBackOnlyWhenClearlyTooFar) {
  UseLights();
  host::BaseObject& projector = AddCustom();
  EXPECT_FALSE(Has(projector.Data(), COMPUTED_GATE_CLEARANCE));

  host::BaseObject& wall = AddWall(0);
  // Each call builds on the clearance left by the one before, so the order of the checks below
  // matters.
  const auto clearance_at = [&](double metres) {
    wall.SetRelPos({0, 0, metres * 100});
    host::RunFor(201);
    Settle();
    return Get(projector.Data(), COMPUTED_GATE_CLEARANCE);
  };
  // 0.055 cm for each metre, rounded up to a step of 15 % from 2 cm.
  EXPECT_DOUBLE_EQ(clearance_at(5), 2);
  // 100 m need 5.5 cm. Seven steps give 5.32 and eight give 6.12, so the eighth is taken.
  EXPECT_NEAR(clearance_at(100), 2 * std::pow(1.15, 8), 1e-9);
  // 80 m need 4.4 cm, for which six steps would do, but two steps too many are tolerated. 70 m
  // need 3.85 cm, or five steps, and that gap of three moves the gate back.
  EXPECT_NEAR(clearance_at(80), 2 * std::pow(1.15, 8), 1e-9);
  EXPECT_NEAR(clearance_at(70), 2 * std::pow(1.15, 5), 1e-9);
  // The rule would ask for 275 cm here, but the clearance stops at 25. The camera's near plane
  // lies 0.01 beyond it.
  EXPECT_DOUBLE_EQ(clearance_at(5000), 25);
  EXPECT_NEAR(Part(projector, "ProjectorCamera")->Data().GetFloat(host::CAMERA_NEAR_DISTANCE),
              25.01, 1e-9);

  // A wall behind the projector or hidden in the editor is not measured, so the last clearance
  // stays.
  EXPECT_DOUBLE_EQ(clearance_at(-50), 25) << "behind the projector";
  wall.SetEditorMode(host::MODE_OFF);
  EXPECT_DOUBLE_EQ(clearance_at(5), 25) << "hidden";
}

}  // namespace
}  // namespace kavel

#include "plugin/base/scene_objects.h"

#include <gtest/gtest.h>

#include "host/driver/session.h"
#include "host/plugins/registration.h"
#include "host/scene/document.h"
#include "host/system/faults.h"
#include "plugin/base/part_objects.h"
#include "plugin/objects/objects.h"

namespace kavel {
namespace {

const CasingParametersCm kCasing = {
    {.Width = 80, .Height = 40, .Depth = 110, .LensOffsetX = 12.34, .LensOffsetY = -3.21},
    {.Type = kLensBent90, .Diameter = 14.7, .L1 = 16.1, .L2 = 22.3, .L3 = 18.9, .RotationDeg = 30}};

TEST(SceneObjects, MakesPolygonObjectsWithTheirTextureCoordinates) {
  MeshArrays arrays = {.Points = {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}},
                       .Polygons = {{0, 3, 2, 1}, {0, 2, 9, 9}},
                       .Uvw = {{0.1, 1, 0}, {0.2, 2, 0}, {0.3, 3, 0}, {0.4, 4, 0}}};
  const host::Owned<host::PolygonObject> object = MakePolygonObjectFromArrays(arrays);
  ASSERT_NE(object, nullptr);
  EXPECT_EQ(object->GetPointR()[2], host::Vector(1, 1, 0));
  EXPECT_EQ(object->GetPolygonR()[0], (host::CPolygon{0, 3, 2, 1}));
  EXPECT_EQ(object->GetRad(), host::Vector(0.5, 0.5, 0)) << "it is up to date";
  const auto* coordinates = static_cast<const host::UVWTag*>(object->GetTag(host::Tuvw));
  ASSERT_NE(coordinates, nullptr);
  const host::UVWStruct beyond = {{0.1, 1, 0}, {0.3, 3, 0}, {}, {}};
  EXPECT_EQ(coordinates->Coordinates()[1], beyond);

  arrays.Uvw.pop_back();
  EXPECT_EQ(MakePolygonObjectFromArrays(arrays)->GetFirstTag(), nullptr);
  arrays.Polygons.clear();
  EXPECT_EQ(MakePolygonObjectFromArrays(arrays), nullptr);
  EXPECT_EQ(MakePolygonObjectFromMesh({}, 100), nullptr);
}

TEST(SceneObjects, MakesBodiesBehindTheirLensFace) {
  const host::Vector size = {80, 40, 110};
  const host::Vector base = {1, 2, 3};
  for (const auto make : {MakeBodyCube, MakeProceduralBodyObject}) {
    const host::Owned<host::BaseObject> body = make(size, base);
    ASSERT_NE(body, nullptr);
    const host::Vector middle = body->GetMg() * body->GetMp();
    EXPECT_LT(host::Length(middle - host::Vector(1, 2, 58)), 1e-9);
    EXPECT_LT(host::Length(body->GetRad() - size * 0.5), 1e-9);
  }
  EXPECT_EQ(MakeProceduralBodyObject({80, 0, 110}, base), nullptr);
  host::MakeFail(host::Fault::kAllocation, host::Ocube);
  EXPECT_EQ(MakeBodyCube(size, base), nullptr);
}

// The glass of every lens lies at the reported exit point and faces the exit direction.
TEST(SceneObjects, PutsLensesWhereTheirLightLeaves) {
  host::Session session;
  ASSERT_TRUE(RegisterLensGenerator());
  for (const LensShape type : {kLensStraight, kLensBent90, kLensBent180}) {
    for (const double rotation : {0.0, 30.0, -90.0}) {
      CasingParametersCm casing = kCasing;
      casing.Lens.Type = type;
      casing.Lens.RotationDeg = rotation;
      const LensExitFrame exit = ScaledLensExitCm(casing);
      const host::Owned<host::BaseDocument> document = host::BaseDocument::Alloc();
      host::BaseObject* lens =
          document->InsertObject(MakeLensGeneratorObject(casing, exit, {0, 0, 7}));
      ASSERT_NE(lens, nullptr);
      EXPECT_EQ(lens->GetName(), "Lens");
      document->ExecutePasses();
      const auto* mesh = static_cast<const host::PolygonObject*>(lens->GetCache());
      ASSERT_NE(mesh, nullptr);
      const auto* glass =
          static_cast<const host::SelectionTag*>(mesh->GetTag(host::Tpolygonselection));

      host::Vector middle;
      host::Vector normal;
      for (std::int32_t i = 0; i < mesh->GetPolygonCount(); ++i) {
        if (!glass->IsSelected(i)) continue;
        const host::CPolygon& p = mesh->GetPolygonR()[i];
        const auto at = [&](std::int32_t point) {
          return mesh->GetMg() * mesh->GetPointR()[point];
        };
        middle += (at(p.a) + at(p.b) + at(p.c)) * (1.0 / 3 / glass->GetCount());
        normal += host::Cross(at(p.c) - at(p.a), at(p.d) - at(p.b));
      }
      const host::Vector place(exit.LensExit.x, exit.LensExit.y, exit.LensExit.z + 7);
      const host::Vector direction(exit.ExitDir.x, exit.ExitDir.y, exit.ExitDir.z);
      EXPECT_LT(host::Length(middle - place), casing.Lens.Diameter / 5) << type << " " << rotation;
      EXPECT_GT(host::Dot(host::Normalized(normal), direction), 0.999) << type << " " << rotation;
    }
  }
  host::MakeFail(host::Fault::kAllocation, kLensObject);
  EXPECT_EQ(MakeLensGeneratorObject(kCasing, {}, {}), nullptr);
}

}  // namespace
}  // namespace kavel

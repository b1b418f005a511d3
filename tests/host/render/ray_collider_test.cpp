/*
 * Builds ray colliders from polygon objects and compares their hits with distances worked out by
 * hand. One test sends rays through a cube and expects exact numbers, one tells the two triangles
 * of bent quads apart, and one finds out when Init builds its data again. Init has to succeed
 * before a collider is asked for hits, and it remembers the object it was given.
 */
#include "host/render/ray_collider.h"

#include "tests/host/render/render_fixture.h"

namespace host {
namespace {

class ColliderTest : public RenderTest {
 protected:
  // 200 cm wide, around the origin. Polygon 0 faces -Z and polygon 1 faces +Z.
  PolygonObject& Cube() {
    // The cube itself is a generator; its polygons exist only in its cache, which the passes fill.
    BaseObject* cube = root_->InsertLast(BaseObject::Alloc(Ocube));
    document_->ExecutePasses();
    return static_cast<PolygonObject&>(*cube->GetCache());
  }
};

TEST_F(ColliderTest, FindsEachPolygonOnceAndExactly) {
  const auto collider = GeRayCollider::Alloc();
  ASSERT_TRUE(collider->Init(Cube()));
  struct Case {
    const char* what;
    Vector origin;
    double length;
    std::vector<std::pair<int, double>> hits;
  };
  // The faces lie at z = -100 and z = 100, so a ray from -300 hits at 200 and 400. The first ray
  // crosses the diagonals where the two triangles of a quad meet and must still count each quad
  // once. The start far away has distances that a double holds exactly, and the length limit is
  // inclusive: 200 reaches the face, a billionth less does not.
  const Case cases[] = {
      {"through both diagonals", {0, 0, -300}, 1e20, {{0, 200}, {1, 400}}},
      {"from afar", {99.99, 0, -1e9 - 0.125}, 1e20, {{0, 1e9 - 99.875}, {1, 1e9 + 100.125}}},
      {"beside, from afar", {100.01, 0, -1e9}, 1e20, {}},
      {"from inside", {10, 20, 30}, 1e20, {{1, 70}}},
      {"from just behind a face", {10, 20, -100 + 0x1p-30}, 1e20, {{1, 200 - 0x1p-30}}},
      {"just too short", {10, 20, -300}, 200 - 1e-9, {}},
      {"just long enough", {10, 20, -300}, 200, {{0, 200}}},
      {"from behind", {0, 0, 5000}, 1e20, {}},
      {"from nowhere", Vector(std::nan("")), 1e20, {}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    const Ray ray = {c.origin, {0, 0, 1}};
    std::vector<std::pair<int, double>> found;
    for (const RayHit& hit : collider->FindAll(ray, c.length)) {
      found.emplace_back(hit.polygon, hit.distance);
    }
    // Compared without tolerance, so both the order by distance and the last bit matter.
    EXPECT_EQ(found, c.hits);
    const std::optional<RayHit> nearest = collider->FindNearest(ray, c.length);
    ASSERT_EQ(nearest.has_value(), !c.hits.empty());
    if (nearest) {
      EXPECT_EQ(std::pair(nearest->polygon, nearest->distance), c.hits[0]);
      EXPECT_EQ(std::abs(nearest->position.z), 100);
    }
  }
}

TEST_F(ColliderTest, TellsTheHalvesOfABentQuadFromLoneTriangles) {
  // Each polygon covers a square 20 cm further along X, whose last corner is raised by 10 cm.
  const CPolygon shapes[] = {{0, 1, 2, 3}, {0, 1, 2, 2}, {0, 0, 2, 3}, {0, 1, 2, 3}};
  // The first three corners make a flat triangle at z = 0. The first, third and fourth make one
  // that rises as y - x, so at (3, 7) its height is 4. The point (5, 5) lies on the edge they
  // share.
  const Vector corners[] = {{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 10, 10}};
  const Owned<PolygonObject> mesh = PolygonObject::Alloc(16, 4);
  for (int i = 0; i < 4; ++i) {
    for (int k = 0; k < 4; ++k) mesh->GetPointW()[4 * i + k] = corners[k] + Vector(20 * i, 0, 0);
    const auto [a, b, c, d] = shapes[i];
    // Every polygon has four points of its own, so its indices start at 4 * i.
    mesh->GetPolygonW()[i] = {4 * i + a, 4 * i + b, 4 * i + c, 4 * i + d};
  }
  const auto collider = GeRayCollider::Alloc();
  ASSERT_TRUE(collider->Init(*mesh));
  for (int i = 0; i < 4; ++i) {
    SCOPED_TRACE(i);
    const auto height_at = [&](double x, double y) {
      const auto hit = collider->FindNearest({{20 * i + x, y, -100}, {0, 0, 1}}, 1e20);
      // No surface lies below 0, so -1 can stand for a miss or for a hit on a neighbour.
      return hit && hit->polygon == i ? hit->position.z : -1;
    };
    // Shape 2 repeats its first corner and lacks the flat half; shape 1 repeats its third and
    // lacks the rising half.
    EXPECT_NEAR(height_at(7, 3), i == 2 ? -1 : 0, 1e-9);
    EXPECT_NEAR(height_at(3, 7), i == 1 ? -1 : 4, 1e-9);
    EXPECT_NEAR(height_at(5, 5), 0, 1e-9);
  }
}

TEST_F(ColliderTest, RebuildsOnlyForAChangedObjectOrWhenForced) {
  PolygonObject& cube = Cube();
  const auto collider = GeRayCollider::Alloc();
  const auto distance_after = [&](const PolygonObject& object, bool force) {
    EXPECT_TRUE(collider->Init(object, force));
    return collider->FindNearest({{0, 0, -1000}, {0, 0, 1}}, 1e20)->distance;
  };
  // Moves the points without telling the object, so nothing marks it as changed.
  const auto push_back = [&cube] {
    for (int i = 0; i < 8; ++i) cube.GetPointW()[i].z += 10;
  };
  EXPECT_EQ(distance_after(cube, false), 900);
  push_back();
  // Still the old distance: without a message or force the collider keeps the data from its last
  // build.
  EXPECT_EQ(distance_after(cube, false), 900);
  EXPECT_EQ(distance_after(cube, true), 910);
  push_back();
  // The message marks the change; two moves of 10 cm put the face at z = -80, 920 cm from the
  // start of the ray.
  cube.Message(MSG_UPDATE);
  EXPECT_EQ(distance_after(cube, false), 920);
  EXPECT_EQ(distance_after(Cube(), false), 900);

  // Points without polygons cannot be hit, so Init fails, and it must also drop the previous mesh,
  // or the next line would find the cube.
  EXPECT_FALSE(collider->Init(*PolygonObject::Alloc(3, 0)));
  EXPECT_FALSE(collider->FindNearest({{0, 0, -1000}, {0, 0, 1}}, 1e20));
}

}  // namespace
}  // namespace host

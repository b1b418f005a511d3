/*
 * Builds the polygon objects, primitives, groups and tags that make up a projector. Meshes end up
 * in MakePolygonObjectFromArrays, which copies points, faces and optional texture coordinates into
 * a new object. The body and lens makers are placed from the same `base`, so that the parts meet
 * there. A failed allocation ends a maker at once with null.
 */
#include "plugin/base/scene_objects.h"

#include <algorithm>
#include <numbers>
#include <span>

#include "engine/geometry/body_mesh.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/host_values.h"
#include "plugin/base/part_objects.h"

namespace kavel {
namespace {

// Looks up the coordinates of the four corners by point index. An index outside the array gives a
// zero vector.
host::UVWStruct CoordinatesOf(const std::array<std::int32_t, 4>& polygon,
                              std::span<const Vector3D> uvw) {
  const auto at = [uvw](std::int32_t point) {
    const bool exists = point >= 0 && static_cast<std::size_t>(point) < uvw.size();
    return exists ? ToHostVector(uvw[point]) : host::Vector();
  };
  return {at(polygon[0]), at(polygon[1]), at(polygon[2]), at(polygon[3])};
}

}  // namespace

host::Owned<host::PolygonObject> MakePolygonObjectFromArrays(const MeshArrays& arrays) {
  if (arrays.Points.empty() || arrays.Polygons.empty()) return nullptr;
  host::Owned<host::PolygonObject> object =
      host::PolygonObject::Alloc(static_cast<std::int32_t>(arrays.Points.size()),
                                 static_cast<std::int32_t>(arrays.Polygons.size()));
  if (object == nullptr) return nullptr;
  host::Vector* points = object->GetPointW();
  host::CPolygon* polygons = object->GetPolygonW();
  // `object` still owns the half-made object, so returning here frees it.
  if (points == nullptr || polygons == nullptr) return nullptr;
  for (const Vector3D& point : arrays.Points) *points++ = ToHostVector(point);
  for (const auto& [a, b, c, d] : arrays.Polygons) *polygons++ = {a, b, c, d};

  // The coordinates are indexed like the points, so they are used only if there is one for each
  // point. A failed tag allocation still leaves a usable object, just without the tag.
  if (arrays.Uvw.size() == arrays.Points.size()) {
    host::Owned<host::UVWTag> tag = host::UVWTag::Alloc(object->GetPolygonCount());
    if (tag != nullptr) {
      const std::span<const Vector3D> uvw = arrays.Uvw;
      // The tag has one entry of four corners per face, so the value of a point that several faces
      // share is repeated in each of them.
      std::ranges::transform(arrays.Polygons, tag->Coordinates().begin(),
                             [uvw](const auto& polygon) { return CoordinatesOf(polygon, uvw); });
      object->InsertTag(std::move(tag));
    }
  }
  // The points were written straight into the array, so the object has to be told to refresh what
  // it derives from them, such as its bounding box.
  object->Message(host::MSG_UPDATE);
  return object;
}

host::Owned<host::PolygonObject> MakePolygonObjectFromMesh(const ModelMesh& mesh, double scale) {
  return MakePolygonObjectFromArrays(MeshToHostArrays(mesh, scale));
}

host::Owned<host::BaseObject> MakeGroupNull(const host::String& name,
                                            const host::Vector& position) {
  constexpr Param<std::int32_t> NULL_DISPLAY{.id = 1000};
  constexpr std::int32_t kDisplayNothing = 14;
  host::Owned<host::BaseObject> group = host::BaseObject::Alloc(host::Onull);
  if (group == nullptr) return nullptr;
  group->SetName(name);
  group->SetRelPos(position);
  Set(*group, NULL_DISPLAY, kDisplayNothing);
  return group;
}

host::Owned<host::BaseObject> MakeBodyCube(const host::Vector& size, const host::Vector& base) {
  host::Owned<host::BaseObject> cube = host::BaseObject::Alloc(host::Ocube);
  if (cube == nullptr) return nullptr;
  cube->SetParameter(host::CUBE_SIZE, size);
  // A cube's origin is its middle. Half the depth moves its face onto `base`: a size.z of 30
  // shifts it by 15.
  cube->SetRelPos(base + host::Vector(0, 0, size.z / 2));
  return cube;
}

host::Owned<host::BaseObject> MakeProceduralBodyObject(const host::Vector& size,
                                                       const host::Vector& base) {
  // The mesh is built in metres, and its points are scaled back to host units on conversion.
  const host::Vector metres = size * kMetresPerHostUnit;
  host::Owned<host::BaseObject> body =
      MakePolygonObjectFromMesh(BuildBodyMesh(metres.x, metres.y, metres.z), kHostUnitsPerMetre);
  if (body != nullptr) body->SetRelPos(base);
  return body;
}

host::Owned<host::BaseObject> MakeLensGeneratorObject(const CasingParametersCm& casing,
                                                      const LensExitFrame& exit,
                                                      const host::Vector& base) {
  host::Owned<host::BaseObject> lens = host::BaseObject::Alloc(kLensObject);
  if (lens == nullptr) return nullptr;
  lens->SetName("Lens");
  Set(*lens, LENS_TYPE, casing.Lens.Type);
  Set(*lens, LENS_DIAMETER, casing.Lens.Diameter);
  // L1 is the effective length from `exit`; the other sizes come unchanged from the casing.
  Set(*lens, LENS_L1, exit.L1Eff);
  Set(*lens, LENS_L2, casing.Lens.L2);
  Set(*lens, LENS_L3, casing.Lens.L3);
  lens->SetRelPos(base + host::Vector(exit.Cx, exit.Cy, 0));
  // Half a turn in pitch points the lens's z axis the other way. That also reverses the sense of a
  // roll about it, hence the minus sign.
  lens->SetRelRot({0, std::numbers::pi, -exit.RollRad});
  return lens;
}

host::BaseTag* AddPhongTag(host::BaseObject& object, double degrees) {
  host::BaseTag* tag = object.MakeTag(host::Tphong);
  if (tag == nullptr) return nullptr;
  tag->SetParameter(host::PHONGTAG_LIMIT, true);
  // The parameter is in radians: 40 degrees is stored as about 0.698.
  tag->SetParameter(host::PHONGTAG_ANGLE, degrees * std::numbers::pi / 180);
  return tag;
}

host::SelectionTag* AddSelectionFrom(host::PolygonObject& object, std::int32_t first,
                                     const char* name, host::BaseTag* after) {
  host::Owned<host::SelectionTag> tag = host::SelectionTag::Alloc();
  if (tag == nullptr) return nullptr;
  tag->SetName(name);
  // If `first` is at or past the face count, the selection stays empty but the tag is still
  // inserted.
  for (std::int32_t i = first; i < object.GetPolygonCount(); ++i) tag->Select(i);
  return static_cast<host::SelectionTag*>(object.InsertTag(std::move(tag), after));
}

}  // namespace kavel

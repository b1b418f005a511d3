/*
 * Reports host meshes as JSON in model space, which is in metres and has z reversed. MeshProbeJson
 * converts the points once, then counts them and lists the vertices, faces and UVs that a probe
 * asks for by index. The remaining functions answer single questions about selection tags and the
 * smoothing angle, with negative numbers for the cases that have no answer.
 */
#include "calculations/models/mesh_probe.h"

#include <algorithm>
#include <numbers>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "calculations/vector_json.h"
#include "plugin/base/frame_conversions.h"
#include "plugin/base/part_objects.h"

namespace kavel {
namespace {

using Faces = std::span<const host::CPolygon>;

host::Vector ToModelPoint(const host::Vector& point) {
  // For example, (100, 50, 20) becomes (1, 0.5, -0.2).
  return host::Vector(point.x, point.y, -point.z) * kMetresPerHostUnit;
}

const host::SelectionTag* FindPolygonSelectionTag(const host::BaseObject& object,
                                                  const host::String& name) {
  for (const host::BaseTag* tag = object.GetFirstTag(); tag != nullptr; tag = tag->GetNext()) {
    // The type is tested before the cast, which is valid for selection tags only. If several tags
    // share the name, the first one wins.
    if (tag->GetType() == host::Tpolygonselection && tag->GetName() == name) {
      return static_cast<const host::SelectionTag*>(tag);
    }
  }
  return nullptr;
}

// [index, entry] for each of the indices.
template <class Entries, class Write>
Json ListEntries(const Json& indices, const Entries& entries, const std::string& kind,
                 const Write& write) {
  Json list = Json::array();
  for (const Json& element : indices) {
    const std::int32_t index = JsonInteger(element);
    // One bad index fails the whole list. Order and repeats in the request are kept in the result.
    if (index < 0 || index >= std::ssize(entries)) {
      throw std::runtime_error("probe " + kind + " out of range");
    }
    list.push_back(Json::array({index, write(entries[index])}));
  }
  return list;
}

Json BoundsToJson(const std::vector<host::Vector>& points) {
  // Needs at least one point, which the caller makes sure of.
  host::Vector min = points.front();
  host::Vector max = min;
  for (const host::Vector& point : points) {
    min = Min(min, point);
    max = Max(max, point);
  }
  return Json::array({VectorToJson(min), VectorToJson(max)});
}

Json FaceToJson(const host::CPolygon& face) {
  // Reversing z mirrors the mesh, so the corners are listed in the opposite direction to keep the
  // faces turned the same way. The quad 0, 1, 2, 3 becomes 0, 3, 2, 1. A triangle repeats its
  // third corner, so 0, 1, 2, 2 becomes 0, 2, 1, -1.
  return face.c == face.d ? Json{face.a, face.c, face.b, -1} : Json{face.a, face.d, face.c, face.b};
}

// A point that several faces share gets the coordinates of the last one.
std::vector<host::Vector> UvsByPoint(const host::UVWTag& tag, Faces faces, std::size_t points) {
  std::vector<host::Vector> uvs(points);
  const auto store = [&](std::int32_t point, const host::Vector& uv) {
    if (point >= 0 && point < std::ssize(uvs)) uvs[point] = uv;
  };
  for (std::size_t i = 0; i < std::min(faces.size(), tag.Coordinates().size()); ++i) {
    const host::UVWStruct& corners = tag.Coordinates()[i];
    store(faces[i].a, corners.a);
    store(faces[i].b, corners.b);
    store(faces[i].c, corners.c);
    // In a triangle c and d are the same point, so the coordinates stored for d replace those of
    // c.
    store(faces[i].d, corners.d);
  }
  return uvs;
}

}  // namespace

Json ModelPointToJson(const host::Vector& point) {
  return VectorToJson(ToModelPoint(point));
}

Json ModelDirectionToJson(const host::Vector& direction) {
  // Directions are flipped but not scaled, so a unit vector keeps its length.
  return VectorToJson({direction.x, direction.y, -direction.z});
}

const host::PolygonObject* AsMesh(const host::BaseObject* object) {
  if (object == nullptr || object->GetType() != host::Opolygon) return nullptr;
  return static_cast<const host::PolygonObject*>(object);
}

Json MeshProbeJson(const host::PolygonObject& mesh, const Json& probe,
                   const host::Matrix& placement) {
  const Faces faces(mesh.GetPolygonR(), mesh.GetPolygonR() ? mesh.GetPolygonCount() : 0);
  std::vector<host::Vector> points;
  for (const host::Vector& point :
       std::span(mesh.GetPointR(), mesh.GetPointR() ? mesh.GetPointCount() : 0)) {
    // The placement works in host units and host axes, so it has to be applied before the
    // conversion.
    points.push_back(ToModelPoint(placement * point));
  }

  Json form = {{"vertex_count", points.size()}, {"face_count", faces.size()}};
  if (!points.empty()) form["bounds"] = BoundsToJson(points);
  if (probe.contains("vertices")) {
    form["vertices"] = ListEntries(probe.at("vertices"), points, "vertex", VectorToJson);
  }
  if (probe.contains("faces")) {
    form["faces"] = ListEntries(probe.at("faces"), faces, "face", FaceToJson);
  }

  const auto* tag = static_cast<const host::UVWTag*>(mesh.GetTag(host::Tuvw));
  // UVs are listed per point and not per face corner, so their count is that of the points.
  if (tag != nullptr) form["uv_count"] = points.size();
  if (probe.contains("uvs")) {
    // Without a UV tag the list is empty, and the requested indices are not checked.
    form["uvs"] = tag == nullptr
                      ? Json::array()
                      : ListEntries(probe.at("uvs"), UvsByPoint(*tag, faces, points.size()), "uv",
                                    [](const host::Vector& uv) { return Json{uv.x, uv.y}; });
  }
  return form;
}

std::int32_t GlassFirstFace(const host::PolygonObject& mesh) {
  const host::SelectionTag* glass = FindPolygonSelectionTag(mesh, kGlassSelection);
  std::int32_t first = -1;
  for (std::int32_t face = 0; glass != nullptr && face < mesh.GetPolygonCount(); ++face) {
    // The glass must run unbroken to the last face. Of 6 faces, a selection of 4 and 5 gives 4,
    // while 2 and 3 gives -2 as soon as face 4 is reached. No tag or an empty selection gives -1.
    if (first >= 0 && !glass->IsSelected(face)) return -2;
    if (first < 0 && glass->IsSelected(face)) first = face;
  }
  return first;
}

std::int32_t LastSelectedFace(const host::PolygonObject& mesh, const host::String& selection) {
  const host::SelectionTag* tag = FindPolygonSelectionTag(mesh, selection);
  if (tag == nullptr) return -1;
  // Searches backwards and stops at -1 if nothing is selected, the same answer as for a missing
  // tag.
  std::int32_t face = mesh.GetPolygonCount() - 1;
  while (face >= 0 && !tag->IsSelected(face)) --face;
  return face;
}

double SmoothAngleDegrees(const host::BaseObject& object) {
  const host::BaseTag* phong = object.GetTag(host::Tphong);
  if (phong == nullptr) return -1;
  // The tag holds radians, so pi / 6 is reported as 30.
  return phong->Data().GetFloat(host::PHONGTAG_ANGLE) * 180 / std::numbers::pi;
}

}  // namespace kavel

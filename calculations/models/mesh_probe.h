// Describes the meshes that the host built, in the frame of the 3D models: metres, with z negated
// and therefore with the opposite winding. Main thread.
#pragma once

#include <cstdint>

#include "engine/base/json.h"
#include "host/scene/polygon_object.h"

namespace kavel {

Json ModelPointToJson(const host::Vector& point);
Json ModelDirectionToJson(const host::Vector& direction);

// Null unless `object` is a polygon object.
const host::PolygonObject* AsMesh(const host::BaseObject* object);

// Counts and bounds, and the entries that the lists "vertices", "faces" and "uvs" of `probe` ask
// for. Throws std::runtime_error for an index out of range.
Json MeshProbeJson(const host::PolygonObject& mesh, const Json& probe,
                   const host::Matrix& placement = {});

// -1 without glass; -2 unless the glass faces are the last ones.
std::int32_t GlassFirstFace(const host::PolygonObject& mesh);
// -1 when the selection is missing or empty.
std::int32_t LastSelectedFace(const host::PolygonObject& mesh, const host::String& selection);
// -1 without a Phong tag.
double SmoothAngleDegrees(const host::BaseObject& object);

}  // namespace kavel

// The parts of a projector as objects of the host's. What is made stands in no document and
// belongs to the caller; null says that the host could not make it. Any thread.
#pragma once

#include "engine/geometry/mesh_arrays.h"
#include "engine/settings/casing_sizes.h"
#include "host/scene/polygon_object.h"

namespace kavel {

// The mesh with a texture tag's coordinates when it has some. Null for a mesh without faces.
host::Owned<host::PolygonObject> MakePolygonObjectFromArrays(const MeshArrays& arrays);
host::Owned<host::PolygonObject> MakePolygonObjectFromMesh(const ModelMesh& mesh, double scale);

// The body, in centimetres. `base` is the middle of its lens face.
host::Owned<host::BaseObject> MakeBodyCube(const host::Vector& size, const host::Vector& base);
host::Owned<host::BaseObject> MakeProceduralBodyObject(const host::Vector& size,
                                                       const host::Vector& base);
// A Lens Generator on that body, turned and as long as `exit` says.
host::Owned<host::BaseObject> MakeLensGeneratorObject(const CasingParametersCm& casing,
                                                      const LensExitFrame& exit,
                                                      const host::Vector& base);

// A Phong tag that smooths edges up to that angle. Null when it cannot be made.
host::BaseTag* AddPhongTag(host::BaseObject& object, double degrees);
// The faces from `first` to the last as a selection, behind the tag `after` or first.
host::SelectionTag* AddSelectionFrom(host::PolygonObject& object, std::int32_t first,
                                     const char* name, host::BaseTag* after = nullptr);

}  // namespace kavel

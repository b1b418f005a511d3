// Creates the host objects for a projector's parts. New objects are in no document and belong to
// the caller; null means that allocation failed. Any thread.
#pragma once

#include "engine/geometry/mesh_arrays.h"
#include "engine/settings/casing_sizes.h"
#include "host/scene/polygon_object.h"

namespace kavel {

// Adds a UVW tag if the mesh has texture coordinates. Returns null for a mesh without faces.
host::Owned<host::PolygonObject> MakePolygonObjectFromArrays(const MeshArrays& arrays);
host::Owned<host::PolygonObject> MakePolygonObjectFromMesh(const ModelMesh& mesh, double scale);

// A null that has no symbol in the views.
host::Owned<host::BaseObject> MakeGroupNull(const host::String& name, const host::Vector& position);

// The body, in centimetres. `base` is the centre of its lens face.
host::Owned<host::BaseObject> MakeBodyCube(const host::Vector& size, const host::Vector& base);
host::Owned<host::BaseObject> MakeProceduralBodyObject(const host::Vector& size,
                                                       const host::Vector& base);
// A Lens Generator on that body, with the orientation and length given by `exit`.
host::Owned<host::BaseObject> MakeLensGeneratorObject(const CasingParametersCm& casing,
                                                      const LensExitFrame& exit,
                                                      const host::Vector& base);

// Adds a Phong tag that smooths edges up to that angle. Returns null on failure.
host::BaseTag* AddPhongTag(host::BaseObject& object, double degrees);
// Adds a selection of the faces from `first` to the last one. The tag is inserted after `after`, or
// first if that is null.
host::SelectionTag* AddSelectionFrom(host::PolygonObject& object, std::int32_t first,
                                     const char* name, host::BaseTag* after = nullptr);

}  // namespace kavel

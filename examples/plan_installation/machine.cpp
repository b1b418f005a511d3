#include "machine.h"

#include <stdexcept>

#include "plugin/base/scene_objects.h"

namespace kavel {
namespace {

void Add(host::BaseDocument& document, host::Owned<host::BaseObject> part,
         const host::Vector& position, const host::Vector& colour) {
  if (!part) throw std::runtime_error("The host could not make a part of the projector.");
  part->SetRelPos(position);
  part->SetParameter(host::ID_BASEOBJECT_USECOLOR, host::kColourAlways);
  part->SetParameter(host::ID_BASEOBJECT_COLOR, colour);
  document.InsertObject(std::move(part));
}

}  // namespace

void AddMachine(host::BaseDocument& document, const ProjectorSettings& settings,
                const host::Vector& lens) {
  const host::Vector shift(settings.MeshShift.x, settings.MeshShift.y, settings.MeshShift.z);
  const host::Vector base = settings.HasMeshShift ? lens + shift : lens;
  const host::Vector size(settings.BodySize.x, settings.BodySize.y, settings.BodySize.z);
  Add(document,
      settings.HasBodyMesh ? MakePolygonObjectFromArrays(*settings.BodyMesh)
                           : MakeProceduralBodyObject(size, {}),
      base, host::Vector(0.85));
  if (settings.HasLensMesh) {
    Add(document, MakePolygonObjectFromArrays(*settings.LensMesh), base, host::Vector(0.17));
  }
}

}  // namespace kavel

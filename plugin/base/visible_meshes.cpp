/*
 * Walks the object tree and calls `visit` for each polygon mesh that is shown. Walk goes through
 * siblings and children and hands the world matrix, projector and visibility down to them. Show
 * replaces an object by its cache, if it has one, and calls Walk on that, until actual polygons
 * are reached. SourceOf goes the other way, from a mesh in a cache to its object in the document.
 */
#include "plugin/base/visible_meshes.h"

#include "plugin/base/part_objects.h"
#include "plugin/base/projector_links.h"

namespace kavel {
namespace {

// Built anew for each object from its parent's, so siblings do not affect each other.
struct Inherited {
  host::Matrix world;
  const host::BaseObject* projector = nullptr;
  bool hidden = false;
};

struct MeshWalk {
  void Walk(const host::BaseObject* first, const Inherited& parent) const {
    for (const host::BaseObject* object = first; object != nullptr; object = object->GetNext()) {
      if (object->GetType() == kSondeObject && !choice.with_sondes) continue;
      const bool is_projector = object->GetType() == kProjectorObject;
      if (is_projector && choice.skip_projectors) continue;
      const host::ObjectMode mode =
          choice.in_renders ? object->GetRenderMode() : object->GetEditorMode();
      // An object without a setting of its own takes its parent's visibility. One that is switched
      // on is shown even below a hidden parent.
      const Inherited own = {
          .world = parent.world * object->GetMl(),
          .projector = is_projector ? object : parent.projector,
          .hidden = mode == host::MODE_UNDEF ? parent.hidden : mode == host::MODE_OFF};
      if (!own.hidden) Show(*object, own);
      // Children are walked below a hidden object too, because they can be switched on themselves.
      Walk(object->GetDown(), own);
    }
  }

  void Show(const host::BaseObject& object, const Inherited& own) const {
    // The deformed shape goes before the plain cache, which is the state without deformation. The
    // walk continues with `own` as the parent, so the cache inherits this object's matrix,
    // projector and visibility.
    if (const host::BaseObject* deformed = object.GetDeformCache()) return Walk(deformed, own);
    if (const host::BaseObject* cache = object.GetCache()) return Walk(cache, own);
    if (object.GetBit(host::BIT_CONTROLOBJECT) || !object.IsInstanceOf(host::Opolygon)) return;
    const auto& mesh = static_cast<const host::PolygonObject&>(object);
    const host::Vector* points = mesh.GetPointR();
    const host::CPolygon* polygons = mesh.GetPolygonR();
    if (points == nullptr || polygons == nullptr || mesh.GetPolygonCount() == 0) return;
    visit({.object = &mesh,
           .world = own.world,
           .projector = own.projector,
           .points = {points, points + mesh.GetPointCount()},
           .polygons = {polygons, polygons + mesh.GetPolygonCount()}});
  }

  // Both are references, so a MeshWalk must not outlive the call that creates it.
  const MeshChoice& choice;
  const std::function<void(const VisibleMesh&)>& visit;
};

}  // namespace

void ForEachVisibleMesh(const host::BaseDocument* document, const MeshChoice& choice,
                        const std::function<void(const VisibleMesh&)>& visit) {
  if (document != nullptr) MeshWalk{choice, visit}.Walk(document->GetFirstObject(), {});
}

const host::BaseObject& SourceOf(const host::BaseObject& mesh) {
  const host::BaseObject* source = &mesh;
  for (const host::BaseObject* each = &mesh; each != nullptr; each = each->GetUpOrGenerator()) {
    // The two differ only where the climb leaves a cache for its generator. Each such step
    // overwrites the result: for a generator inside another's cache, first the inner one is
    // stored, then the outer one.
    if (each->GetUp() != each->GetUpOrGenerator()) source = each->GetUpOrGenerator();
  }
  return *source;
}

const host::SelectionTag* FindSlideSelection(const host::BaseObject& object) {
  for (const host::BaseTag* tag = object.GetFirstTag(); tag != nullptr; tag = tag->GetNext()) {
    // The name alone is not enough, as the cast below relies on the type.
    if (tag->GetType() == host::Tpolygonselection && tag->GetName().Utf8() == kSlideSelection) {
      return static_cast<const host::SelectionTag*>(tag);
    }
  }
  return nullptr;
}

}  // namespace kavel

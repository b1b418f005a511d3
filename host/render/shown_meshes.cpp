/*
 * Walks the object tree and its generator caches with an explicit stack, handing visibility,
 * display colour and texture tags down, and gathers the polygon objects and lights that end up
 * visible. SoupOf then merges the gathered meshes into one set of triangles, and FindCoverage
 * tells which polygons of a mesh a layer applies to. The gathered meshes refer to the objects' own
 * arrays.
 */
#include "host/render/shown_meshes.h"

namespace host {
namespace {

// The state that an object's children and its cache inherit.
struct Inheritance {
  bool visible = true;
  bool own_colour = false;
  Vector colour = Vector(0.8);
  std::vector<const TextureTag*> layers;
};

Inheritance AtObject(const BaseObject& object, Inheritance at, Audience audience) {
  const ObjectMode mode =
      audience == Audience::kEditor ? object.GetEditorMode() : object.GetRenderMode();
  // An undefined mode keeps the inherited visibility, while MODE_ON shows an object again under a
  // hidden parent.
  if (mode != MODE_UNDEF) at.visible = mode == MODE_ON;
  // The object closest to the mesh wins; on the same object, its display colour wins over its
  // materials.
  for (const BaseTag* tag = object.GetFirstTag(); tag != nullptr; tag = tag->GetNext()) {
    if (tag->GetType() != Ttexture) continue;
    at.layers.push_back(static_cast<const TextureTag*>(tag));
    // A closer ordinary layer displaces a display colour from above; a camera-mapped one leaves it
    // in force.
    if (!IsCameraMapped(*at.layers.back())) at.own_colour = false;
  }
  GeData value;
  object.GetParameter(ID_BASEOBJECT_USECOLOR, value);
  if (value.GetInt32() == kColourAlways) {
    object.GetParameter(ID_BASEOBJECT_COLOR, value);
    at.own_colour = true;
    at.colour = value.GetVector();
  }
  return at;
}

void AddMesh(const PolygonObject& object, const Inheritance& from_above,
             std::vector<ShownMesh>& meshes) {
  const Vector* points = object.GetPointR();
  const CPolygon* polygons = object.GetPolygonR();
  if (points == nullptr || polygons == nullptr) return;
  meshes.push_back({.object = &object,
                    .points = {points, static_cast<std::size_t>(object.GetPointCount())},
                    .polygons = {polygons, static_cast<std::size_t>(object.GetPolygonCount())},
                    .matrix = object.GetMg(),
                    .own_colour = from_above.own_colour,
                    .colour = from_above.colour,
                    .layers = from_above.layers});
}

}  // namespace

ShownScene CollectShownScene(const BaseDocument& document, Audience audience) {
  struct Step {
    const BaseObject* object;
    Inheritance from_above;
  };
  ShownScene scene;
  std::vector<Step> ahead = {{document.GetFirstObject(), {}}};
  while (!ahead.empty()) {
    const Step step = std::move(ahead.back());
    ahead.pop_back();
    const BaseObject* object = step.object;
    if (object == nullptr) continue;
    // The stack is last in, first out: pushing the sibling first means that the cache and then the
    // children are handled before it. It gets `from_above`, since this object's own tags and modes
    // do not apply to it.
    ahead.push_back({object->GetNext(), step.from_above});
    if (object->GetBit(BIT_CONTROLOBJECT)) continue;  // its generator shows it

    const Inheritance here = AtObject(*object, step.from_above, audience);
    // Children are queued before the visibility test because a child can turn itself on again.
    ahead.push_back({object->GetDown(), here});
    if (!here.visible) continue;  // also hides its cache, whatever that contains
    // The deformed shape replaces the plain cache, and the object's own polygons count only when
    // it has neither.
    const BaseObject* deformed = object->GetDeformCache();
    const BaseObject* cache = deformed != nullptr ? deformed : object->GetCache();
    if (cache != nullptr) {
      ahead.push_back({cache, here});
    } else if (object->GetType() == Opolygon) {
      AddMesh(static_cast<const PolygonObject&>(*object), here, scene.meshes);
    } else if (object->GetType() == Olight || object->GetType() == Oredshiftlight) {
      scene.lights.push_back(object);
    }
  }
  return scene;
}

TriangleSoup SoupOf(const ShownScene& scene) {
  std::size_t points = 0;
  std::size_t polygons = 0;
  for (const ShownMesh& mesh : scene.meshes) {
    points += mesh.points.size();
    polygons += mesh.polygons.size();
  }
  TriangleSoup soup;
  soup.Reserve(points, polygons);
  // Meshes are added in list order without skipping, which keeps a triangle's mesh number equal to
  // its index.
  for (const ShownMesh& mesh : scene.meshes) soup.AddMesh(mesh.points, mesh.polygons, mesh.matrix);
  return soup;
}

// An empty restriction covers all polygons, and an unmatched name covers none. The selection is
// looked up on the mesh's own object, which can lie in a cache; the first tag of that name wins.
Coverage FindCoverage(const ShownMesh& mesh, const TextureTag& layer) {
  const String name = layer.Data().GetString(TEXTURETAG_RESTRICTION);
  if (name.IsEmpty()) return {};
  for (const BaseTag* tag = mesh.object->GetFirstTag(); tag != nullptr; tag = tag->GetNext()) {
    if (tag->GetType() == Tpolygonselection && tag->GetName() == name) {
      return {.selection = static_cast<const SelectionTag*>(tag)};
    }
  }
  return {.any = false};
}

bool IsCameraMapped(const TextureTag& layer) {
  return layer.Data().GetInt32(TEXTURETAG_PROJECTION) == PROJECTION_CAMERA;
}

}  // namespace host

/*
 * Walks a document's object tree with an explicit stack to list the polygon objects to draw, then
 * works out which material layer ends up on top of each polygon. Each step on the stack carries
 * the state from above; AtObject turns it into the state for the object's children and cache, and
 * AddMesh copies that into the result. FindTopLayers later reads the tags of such a result, so the
 * scene must not have changed in between.
 */
#include "host/viewport/shown_meshes.h"

namespace host {
namespace {

// The state that an object's children and its cache inherit.
struct Inheritance {
  bool visible = true;
  bool own_colour = false;
  Vector colour = Vector(0.8);
  std::vector<const TextureTag*> layers;
};

// `at` is a copy, so changes reach the object's children and cache but not its siblings. An
// undefined mode keeps the inherited visibility.
Inheritance AtObject(const BaseObject& object, Inheritance at, Audience audience) {
  const ObjectMode mode =
      audience == Audience::kEditor ? object.GetEditorMode() : object.GetRenderMode();
  if (mode != MODE_UNDEF) at.visible = mode == MODE_ON;
  // The object closest to the mesh wins; on the same object, its display colour wins over its
  // materials.
  for (const BaseTag* tag = object.GetFirstTag(); tag != nullptr; tag = tag->GetNext()) {
    if (tag->GetType() != Ttexture) continue;
    at.layers.push_back(static_cast<const TextureTag*>(tag));
    // A material here cancels a display colour from further up: below a parent with its own
    // colour, a child with a texture tag ends with own_colour false, unless the check after the
    // loop sets it again.
    at.own_colour = false;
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

// Returns the selection that restricts the layer, or null. Sets `covers` to false if the mesh has
// no selection of that name.
const SelectionTag* Restriction(const ShownMesh& mesh, const TextureTag& layer, bool& covers) {
  const String name = layer.Data().GetString(TEXTURETAG_RESTRICTION);
  covers = true;
  // Null alone is ambiguous: with `covers` true the layer goes on every polygon, with `covers`
  // false on none.
  if (name.IsEmpty()) return nullptr;
  for (const BaseTag* tag = mesh.object->GetFirstTag(); tag != nullptr; tag = tag->GetNext()) {
    if (tag->GetType() == Tpolygonselection && tag->GetName() == name) {
      return static_cast<const SelectionTag*>(tag);
    }
  }
  covers = false;
  return nullptr;
}

}  // namespace

std::vector<ShownMesh> CollectShownMeshes(const BaseDocument& document, Audience audience) {
  struct Step {
    const BaseObject* object;
    Inheritance from_above;
  };
  std::vector<ShownMesh> meshes;
  std::vector<Step> ahead = {{document.GetFirstObject(), {}}};
  while (!ahead.empty()) {
    const Step step = std::move(ahead.back());
    ahead.pop_back();
    const BaseObject* object = step.object;
    if (object == nullptr) continue;
    // The last step pushed is handled first, so an object's cache comes before its children, and
    // both before its next sibling. This push precedes the checks below so that skipping an object
    // does not cut off the siblings after it.
    ahead.push_back({object->GetNext(), step.from_above});
    if (object->GetBit(BIT_CONTROLOBJECT)) continue;  // its generator shows it

    const Inheritance here = AtObject(*object, step.from_above, audience);
    // Pushed even for a hidden object, because a child whose own mode is on is shown again.
    ahead.push_back({object->GetDown(), here});
    if (!here.visible) continue;  // also hides its cache, whatever that contains
    const BaseObject* deformed = object->GetDeformCache();
    const BaseObject* cache = deformed != nullptr ? deformed : object->GetCache();
    if (cache != nullptr) {
      ahead.push_back({cache, here});
    } else if (object->GetType() == Opolygon) {
      AddMesh(static_cast<const PolygonObject&>(*object), here, meshes);
    }
  }
  return meshes;
}

std::vector<int> FindTopLayers(const ShownMesh& mesh) {
  std::vector<int> top(mesh.polygons.size(), -1);
  for (std::size_t layer = 0; layer < mesh.layers.size(); ++layer) {
    bool covers = false;
    const SelectionTag* selection = Restriction(mesh, *mesh.layers[layer], covers);
    const std::int32_t projection = mesh.layers[layer]->Data().GetInt32(TEXTURETAG_PROJECTION);
    if (!covers || projection == PROJECTION_CAMERA) continue;
    // Later layers overwrite earlier ones: with three polygons, an unrestricted layer 0 and a
    // layer 1 that selects only polygon 2, the result is {0, 0, 1}.
    for (std::size_t i = 0; i < top.size(); ++i) {
      if (selection == nullptr || selection->IsSelected(static_cast<std::int32_t>(i))) {
        top[i] = static_cast<int>(layer);
      }
    }
  }
  return top;
}

}  // namespace host

// Work on all of a document's materials: following the preferences, and the purge.
#include <unordered_set>
#include <vector>

#include "host/loop/events.h"
#include "plugin/base/preferences.h"
#include "plugin/base/scene_walk.h"
#include "plugin/materials/material_edits.h"

namespace kavel {
namespace {

using MaterialSet = std::unordered_set<const host::BaseMaterial*>;

// Gathers the materials of the listed objects and, by recursion, of the objects generated in their
// caches, because a generator's tags may exist only there. A tag without a material adds null,
// which does no harm: the set is only asked about real materials.
void CollectTaggedMaterials(host::BaseObject* first, MaterialSet& tagged) {
  for (const host::BaseObject& object : SceneWalk(first)) {
    for (const host::BaseTag* tag = object.GetFirstTag(); tag != nullptr; tag = tag->GetNext()) {
      if (tag->GetType() != host::Ttexture) continue;
      tagged.insert(static_cast<const host::TextureTag*>(tag)->GetMaterial());
    }
    CollectTaggedMaterials(object.GetDeformCache(), tagged);
    CollectTaggedMaterials(object.GetCache(), tagged);
  }
}

// Decides by the mark: shared materials are judged by name, owned ones by whether their owner link
// still resolves. With names {"A"}, a part named "B" is an orphan; with null for the names,
// neither "A" nor "B" is.
bool IsOrphan(const host::BaseMaterial& material, const MaterialNames* used) {
  switch (Get(material.Data(), MATERIAL_MARK)) {
    case MaterialMark::kBody:
    case MaterialMark::kPart:
      return used != nullptr && !used->contains(material.GetName().Utf8());
    case MaterialMark::kOwned:
      return OwnerOf(material, material.GetDocument()) == nullptr;
    default:
      return false;
  }
}

// Only slides have an owner and no mark.
bool IsAbandonedSlide(const host::BaseMaterial& material) {
  // The test for a stored owner must stay: a user's material has no mark either, and its missing
  // owner would also read as null.
  return Has(material.Data(), MATERIAL_OWNER) &&
         Get(material.Data(), MATERIAL_MARK) == MaterialMark::kNone &&
         OwnerOf(material, material.GetDocument()) == nullptr;
}

// Leaves those that a texture tag uses, and returns whether there was none.
template <class Condition>
bool RemoveUnusedMaterials(host::BaseDocument& document, const Condition& is_orphan) {
  // Orphans are collected before any is removed, since removal during the walk would break the
  // chain that GetNext follows.
  std::vector<host::BaseMaterial*> orphans;
  for (auto* material = document.GetFirstMaterial(); material; material = material->GetNext()) {
    if (is_orphan(*material)) orphans.push_back(material);
  }
  // Saves the walk over the whole scene and its caches when there is nothing to delete.
  if (orphans.empty()) return true;

  MaterialSet tagged;
  CollectTaggedMaterials(document.GetFirstObject(), tagged);
  bool complete = true;
  for (host::BaseMaterial* orphan : orphans) {
    if (tagged.contains(orphan)) {
      // One orphan in use makes the result false, but the loop goes on and removes the others.
      complete = false;
    } else {
      orphan->Remove();
    }
  }
  return complete;
}

}  // namespace

void ApplyPrefsToPluginMaterials(host::BaseDocument* document) {
  if (document == nullptr || !host::GeIsMainThread()) return;
  for (auto* material = document->GetFirstMaterial(); material; material = material->GetNext()) {
    const MaterialMark mark = Get(material->Data(), MATERIAL_MARK);
    NodeEdit edit(*material);
    // Bodies and casings get the three glow values, other parts only a brightness. Slides, lit
    // lenses and the user's materials match neither mark, so their edit stays unchanged and no
    // message is sent.
    if (mark == MaterialMark::kBody) SetBodyGlow(edit);
    if (mark == MaterialMark::kPart) edit.Set(GLOW_BRIGHTNESS, PrefsPartGlow());
    if (edit.Changed()) material->Message(host::MSG_UPDATE);
  }
}

bool PurgePluginMaterials(host::BaseDocument* document, const MaterialNames* used) {
  if (document == nullptr || !host::GeIsMainThread()) return false;
  return RemoveUnusedMaterials(
      *document, [used](const host::BaseMaterial& material) { return IsOrphan(material, used); });
}

void PurgeAbandonedSlides(host::BaseDocument& document) {
  // The result is dropped: a slide that a tag still uses simply stays.
  RemoveUnusedMaterials(document, IsAbandonedSlide);
}

}  // namespace kavel

/*
 * Copies nodes in two stages. Each node is first copied on its own and entered in a CopiedNodes
 * map, while the tree, tag, shader and post order is rebuilt around the copies. Links can be moved
 * from originals to copies only when the map is complete, because a node may link to one that is
 * copied later. A document's clone runs both stages over everything it holds; any node that fails
 * makes the whole copy fail.
 */
#include "host/scene/copies.h"

#include "host/scene/document.h"
#include "host/scene/node_keeper.h"
#include "host/system/faults.h"
#include "host/viewport/view_list.h"

namespace host {
namespace {

template <class Node>
Owned<Node> CopyNode(const Node& node, CopiedNodes& copies) {
  Owned<Node> copy = NodeKeeper::Copy(node);
  // Failed copies stay out of the map, since RedirectAll and KeepGuids dereference every entry.
  if (copy != nullptr) copies.Add(node, *copy);
  return copy;
}

Owned<BaseObject> CopyWithTags(const BaseObject& object, CopiedNodes& copies) {
  Owned<BaseObject> copy = CopyNode(object, copies);
  BaseTag* last = nullptr;
  for (BaseTag* tag = object.GetFirstTag(); copy && tag != nullptr; tag = tag->GetNext()) {
    Owned<BaseTag> tag_copy = CopyNode(*tag, copies);
    if (tag_copy == nullptr) return nullptr;
    // Passing the previous copy as predecessor keeps the tags in their original order.
    last = copy->InsertTag(std::move(tag_copy), last);
  }
  return copy;
}

Owned<RenderData> CopyWithPosts(const RenderData& settings, CopiedNodes& copies) {
  Owned<RenderData> copy = CopyNode(settings, copies);
  BaseVideoPost* last = nullptr;
  for (BaseVideoPost* post = settings.GetFirstVideoPost(); copy && post; post = post->GetNext()) {
    last = copy->InsertVideoPost(CopyNode(*post, copies), last);
    if (last == nullptr) return nullptr;
  }
  return copy;
}

}  // namespace

void CopiedNodes::Redirect(BaseContainer& data) const {
  data.RedirectLinks([this](const BaseLink& link) {
    const auto found = copies_.find(link.Target());
    // A link to something outside the copied set is kept as it is.
    return found == copies_.end() ? link : BaseLink(found->second);
  });
}

void CopiedNodes::RedirectAll() const {
  for (const auto& [original, copy] : copies_) Redirect(NodeKeeper::Data(*copy));
}

void CopiedNodes::KeepGuids() const {
  for (const auto& [original, copy] : copies_) NodeKeeper::SetGuid(*copy, original->GetGUID());
}

// Walks the tree without recursion, so its depth costs no stack. After a null result `copies`
// still points at nodes that went with the partial copy, and must not be used any more.
Owned<BaseObject> CopyTree(const BaseObject& root, CopiedNodes& copies) {
  Owned<BaseObject> top = CopyWithTags(root, copies);
  BaseObject* above = top.get();  // the copy of the parent of `object`
  const BaseObject* object = above == nullptr ? nullptr : root.GetDown();
  while (object != nullptr) {
    Owned<BaseObject> copy = CopyWithTags(*object, copies);
    if (copy == nullptr) return nullptr;
    BaseObject* placed = above->InsertLast(std::move(copy));
    if (object->GetDown() != nullptr) {
      above = placed;
      object = object->GetDown();
      continue;
    }
    // Climbs until an ancestor has a next sibling, with `above` climbing in step. If A with the
    // child A1 is followed by B, the walk goes from A1 up to A, `above` returns to the copy of A's
    // parent, and B is placed there. Stopping at the root keeps the root's own siblings out;
    // `above` may then be null, but the loop ends before using it.
    while (object != &root && object->GetNext() == nullptr) {
      object = object->GetUp();
      above = above->GetUp();
    }
    object = object == &root ? nullptr : object->GetNext();
  }
  return top;
}

Owned<BaseMaterial> CopyMaterial(const BaseMaterial& material, CopiedNodes& copies) {
  Owned<BaseMaterial> copy = CopyNode(material, copies);
  if (copy == nullptr) return nullptr;
  BaseShader* last = nullptr;
  for (const BaseShader* each = material.GetFirstShader(); each != nullptr;
       each = each->GetNext()) {
    Owned<BaseShader> shader = CopyNode(*each, copies);
    if (shader == nullptr) return nullptr;
    last = copy->InsertShader(std::move(shader), last);
  }
  return copy;
}

Owned<BaseTag> BaseTag::GetClone() const {
  return FailsNow(Fault::kClone, GetType()) ? nullptr : NodeKeeper::Copy(*this);
}

Owned<BaseShader> BaseShader::GetClone() const {
  return FailsNow(Fault::kClone, GetType()) ? nullptr : NodeKeeper::Copy(*this);
}

Owned<BaseObject> BaseObject::GetClone() const {
  CopiedNodes copies;
  return FailsNow(Fault::kClone, GetType()) ? nullptr : CopyTree(*this, copies);
}

Owned<BaseMaterial> BaseMaterial::GetClone() const {
  if (FailsNow(Fault::kClone, GetType())) return nullptr;
  CopiedNodes copies;
  Owned<BaseMaterial> copy = CopyMaterial(*this, copies);
  // A link from the material to one of its own shaders now leads to the copied shader.
  if (copy != nullptr) copies.RedirectAll();
  return copy;
}

Owned<BaseDocument> BaseDocument::GetClone() const {
  Owned<BaseDocument> clone = FailsNow(Fault::kClone, 0) ? nullptr : Alloc();
  if (clone == nullptr) return nullptr;
  CopiedNodes copies;
  for (const BaseMaterial* each = GetFirstMaterial(); each != nullptr; each = each->GetNext()) {
    Owned<BaseMaterial> copy = CopyMaterial(*each, copies);
    if (copy == nullptr) return nullptr;
    clone->InsertMaterial(std::move(copy), clone->materials_.Last());
  }
  for (const BaseObject* each = GetFirstObject(); each != nullptr; each = each->GetNext()) {
    Owned<BaseObject> copy = CopyTree(*each, copies);
    if (copy == nullptr) return nullptr;
    clone->InsertObject(std::move(copy), nullptr, clone->objects_.Last());
  }
  // Leaves an empty list in place. Otherwise the first call of Settings() would create default
  // settings, which would stay in the clone beside the copies.
  clone->ClearRenderData();
  for (const RenderData* each = GetFirstRenderData(); each != nullptr; each = each->GetNext()) {
    const RenderData* copy =
        clone->InsertRenderData(CopyWithPosts(*each, copies), clone->Settings().list.Last());
    if (copy == nullptr) return nullptr;
    if (each == GetActiveRenderData()) clone->SetActiveRenderData(copy);
  }
  for (const BaseSceneHook* each = GetFirstSceneHook(); each != nullptr; each = each->GetNext()) {
    Owned<BaseSceneHook> copy = CopyNode(*each, copies);
    if (copy == nullptr) return nullptr;
    // Alloc has already given the clone a hook of each registered type; the copy takes the place
    // of the one with its type.
    clone->PlaceSceneHook(std::move(copy));
  }
  if (views_ != nullptr && !clone->Views().CopyFrom(*views_)) return nullptr;
  // Views and the document's own data are not in the map, so RedirectAll does not reach them and
  // they are redirected separately.
  for (std::int32_t i = 0; views_ != nullptr && i < clone->GetBaseDrawCount(); ++i) {
    copies.Redirect(clone->GetBaseDraw(i)->Data());
  }
  clone->data_ = data_;
  copies.Redirect(clone->data_);
  copies.RedirectAll();
  // Only a document's clone does this; the other clones do not take over the GUIDs.
  copies.KeepGuids();
  clone->file_ = file_;
  clone->changed_ = changed_;
  return clone;
}

}  // namespace host

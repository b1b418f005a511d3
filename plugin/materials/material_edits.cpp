/*
 * Finds, links and publishes materials and their shaders for the code that makes, repairs or
 * removes them. Ownership is a pair of links: LinkOwner writes both, LinkedMaterial follows the
 * owner's side, and OwnMaterial also checks the material's side. Shaders and materials arrive as
 * owned pointers and are given to their material or document, which hands back a plain pointer for
 * further use.
 */
#include "plugin/materials/material_edits.h"

#include <utility>

#include "plugin/base/node_bits.h"
#include "plugin/base/preferences.h"

namespace kavel {

host::BaseShader* ShaderInSlot(const host::BaseMaterial& material, const ShaderSlot& slot) {
  // The cast gives null for an empty slot and also for a link to something that is no shader.
  return dynamic_cast<host::BaseShader*>(material.Data().GetLink(slot.id, material.GetDocument()));
}

host::BaseShader* FirstShaderOfType(const host::BaseMaterial& material, std::int32_t type) {
  // Looks along the material's top row of shaders only; a shader nested below another is not
  // found.
  host::BaseShader* shader = material.GetFirstShader();
  while (shader != nullptr && shader->GetType() != type) shader = shader->GetNext();
  return shader;
}

bool AttachShader(host::BaseMaterial& material, const ShaderSlot& slot,
                  host::Owned<host::BaseShader> shader) {
  // The material takes the shader before the slot links to it, so the slot never names a shader
  // outside the material. On null the slot keeps its old link.
  const host::BaseShader* attached = material.InsertShader(std::move(shader));
  if (attached != nullptr) Set(material, slot, host::BaseLink(attached));
  return attached != nullptr;
}

void SetBodyGlow(NodeEdit& edit) {
  edit.Set(GLOW_BRIGHTNESS, 0);
  edit.Set(GLOW_MIX_MODE, host::MIXMODE_ADD);
  edit.Set(GLOW_MIX_STRENGTH, PrefsBodyGlow());
}

void AnnounceChange(host::BaseMaterial& material) {
  material.Message(host::MSG_UPDATE);
  material.Update(/*preview=*/true, /*data=*/true);
}

host::BaseMaterial* PublishMaterial(host::BaseDocument& document,
                                    host::Owned<host::BaseMaterial> material) {
  material->Message(host::MSG_UPDATE);
  // Both calls need the material while it is still held here; the insertion below moves it away.
  material->ChangeNBit(NBIT_UNLISTED, true);
  return document.InsertMaterial(std::move(material));
}

host::BaseList2D* OwnerOf(const host::BaseMaterial& material, const host::BaseDocument* document) {
  return material.Data().GetLink(MATERIAL_OWNER.id, document);
}

void LinkOwner(host::BaseObject& owner, const MaterialLink& link, host::BaseMaterial& material) {
  if (host::BaseContainer* data = material.GetDataInstance()) {
    Set(*data, MATERIAL_OWNER, host::BaseLink(&owner));
  }
  if (host::BaseContainer* data = owner.GetDataInstance()) {
    Set(*data, link, host::BaseLink(&material));
  }
}

host::BaseMaterial* LinkedMaterial(const host::BaseObject& owner, const MaterialLink& link,
                                   const host::BaseDocument* document) {
  if (document == nullptr) return nullptr;
  // The Mbase filter is what allows the static_cast: a link to another kind of node must not reach
  // it.
  return static_cast<host::BaseMaterial*>(owner.Data().GetLink(link.id, document, host::Mbase));
}

host::BaseMaterial* OwnMaterial(const host::BaseObject& owner, const MaterialLink& link,
                                const host::BaseDocument* document) {
  host::BaseMaterial* material = LinkedMaterial(owner, link, document);
  // A duplicated owner still links to the original's material, whose back link names the original,
  // so the duplicate gets null here.
  return material != nullptr && OwnerOf(*material, document) == &owner ? material : nullptr;
}

}  // namespace kavel

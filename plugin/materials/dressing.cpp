// Puts materials and colours on objects.
#include "plugin/materials/materials.h"

namespace kavel {

host::TextureTag* CreateUvwTextureTag(host::BaseObject& object, const host::BaseMaterial* material,
                                      const host::String& selection, host::BaseTag* previous) {
  auto* tag = static_cast<host::TextureTag*>(object.MakeTag(host::Ttexture, previous));
  // The parameters below need a tag, so a failed creation ends here with the object unchanged.
  if (tag == nullptr) return nullptr;
  tag->SetMaterial(material);
  tag->SetParameter(host::TEXTURETAG_PROJECTION, std::int32_t{host::PROJECTION_UVW});
  // Without a selection the restriction is not written at all, and the tag covers the whole
  // object.
  if (!selection.IsEmpty()) tag->SetParameter(host::TEXTURETAG_RESTRICTION, selection);
  return tag;
}

void SetDisplayColour(host::BaseObject& object, const host::Vector& colour) {
  // The colour is displayed only if the object's mode asks for it, so both parameters are written.
  object.SetParameter(host::ID_BASEOBJECT_USECOLOR, host::kColourAlways);
  object.SetParameter(host::ID_BASEOBJECT_COLOR, colour);
}

}  // namespace kavel

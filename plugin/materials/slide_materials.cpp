// Finds or makes an object's slide, and decides which shader feeds which of its channels.
#include <utility>

#include "host/loop/events.h"
#include "plugin/base/preferences.h"
#include "plugin/materials/material_edits.h"
#include "plugin/shaders/shaders.h"

namespace kavel {
namespace {

// Sizes of the slide's texture in the views, as powers of two.
constexpr std::int32_t kNewSlideExponent = 12;
// 11 stands for 2048 pixels, half the 4096 of kNewSlideExponent. A slide is made with the larger
// size; ApplySlideMaterialMode writes this one whenever the slide glows.
constexpr std::int32_t kLitSlideExponent = 11;

// A slide feeds its shader through one of two slots, depending on the mode. SlotFor(!lit)
// therefore names the slot that has to be vacated after a switch.
const ShaderSlot& SlotFor(bool lit) {
  return lit ? GLOW_SHADER : FILTER_SHADER;
}

// Returns whether a switch changed.
bool SetSlideChannels(host::BaseMaterial& slide, bool lit) {
  // Transparency and luminance exclude each other: lit turns luminance on and transparency off,
  // and unlit does the reverse. Colour and reflection stay off in both modes.
  const std::pair<host::MaterialChannel, bool> wanted[] = {{host::CHANNEL_COLOR, false},
                                                           {host::CHANNEL_REFLECTION, false},
                                                           {host::CHANNEL_TRANSPARENCY, !lit},
                                                           {host::CHANNEL_LUMINANCE, lit}};
  bool changed = false;
  for (const auto& [channel, on] : wanted) {
    // Channels that are already right are skipped, so the result reports real changes only and
    // SyncSlideShader does not announce a change that never happened.
    if (slide.GetChannelState(channel) == on) continue;
    slide.SetChannelState(channel, on);
    changed = true;
  }
  return changed;
}

// The caller owns the result, which is in no document yet; EnsureSlideMaterial publishes it and
// links it to the owner. Returns nullptr if the host cannot allocate the material.
host::Owned<host::BaseMaterial> MakeSlide(const host::BaseObject& owner) {
  host::Owned<host::BaseMaterial> slide = host::BaseMaterial::Alloc(host::Mmaterial);
  if (slide == nullptr) return nullptr;
  const bool lit = PrefsCameraMapping();
  slide->SetName(SlideMaterialName(owner));
  SetSlideChannels(*slide, lit);
  Set(*slide, MATERIAL_TEXTURE_EXPONENT, kNewSlideExponent);
  Set(*slide, MATERIAL_SLIDE_SETTING, 1);
  // The filter values are written even for a glowing slide, because ApplySlideMaterialMode sets
  // only the glow values and a later switch to filtering relies on these.
  Set(*slide, FILTER_COLOUR, kNoTint);
  Set(*slide, FILTER_BRIGHTNESS, 1);
  Set(*slide, FILTER_MIX_MODE, host::MIXMODE_MULTIPLY);
  AttachShader(*slide, SlotFor(lit), MakeSlideCard());
  return slide;
}

// Takes the first material in document order that has one of the two template names and no owner
// yet. A template that already serves an object is passed over.
host::BaseMaterial* FindFreeTemplate(const host::BaseDocument& document) {
  for (auto* material = document.GetFirstMaterial(); material; material = material->GetNext()) {
    const host::String& name = material->GetName();
    const bool is_template =
        name.Utf8() == "Diapositive_Matrice_Standard" || name.Utf8() == "Diapositive_Matrice_RS";
    if (is_template && OwnerOf(*material, &document) == nullptr) return material;
  }
  return nullptr;
}

// Switches between glowing and filtering; the shader moves along. Returns whether it wrote.
bool ApplySlideMaterialMode(host::BaseMaterial& slide, bool lit, double strength) {
  if (slide.GetType() != host::Mmaterial) return false;
  NodeEdit edit(slide);
  // Example for a switch to lit: the shader sits in FILTER_SHADER and GLOW_SHADER is empty, so the
  // link is copied to GLOW_SHADER and FILTER_SHADER is cleared. If both slots are filled, the
  // target slot keeps its own shader and only the stray link goes.
  if (const host::BaseShader* stray = ShaderInSlot(slide, SlotFor(!lit))) {
    if (ShaderInSlot(slide, SlotFor(lit)) == nullptr) edit.Set(SlotFor(lit), host::BaseLink(stray));
    edit.Set(SlotFor(!lit), {});
  }
  if (lit) {
    edit.Set(MATERIAL_TEXTURE_EXPONENT, kLitSlideExponent);
    edit.Set(GLOW_MIX_MODE, host::MIXMODE_MULTIPLY);
    edit.Set(GLOW_COLOUR, kNoTint);
    edit.Set(GLOW_MIX_STRENGTH, 1);
    edit.Set(GLOW_BRIGHTNESS, strength);
  }
  // SetSlideChannels has to stand on the left. On the right it would be skipped whenever the edit
  // had changed something, and the channels would stay in the old mode.
  return SetSlideChannels(slide, lit) || edit.Changed();
}

// Reuses the material's first shader of this type, so repeated syncs do not pile up shaders. The
// name is given to a new shader only.
host::BaseShader* EnsureShader(host::BaseMaterial& slide, std::int32_t type, const char* name) {
  if (host::BaseShader* found = FirstShaderOfType(slide, type)) return found;
  host::Owned<host::BaseShader> made = host::BaseShader::Alloc(type);
  if (made != nullptr) made->SetName(name);
  return slide.InsertShader(std::move(made));
}

// A flat colour wins over an image, and an image over the test card. Only the first two cases can
// create a shader; without any test card the result is nullptr and ShowLook leaves the slide
// alone.
host::BaseShader* ShaderForLook(host::BaseMaterial& slide, const SlideLook& look) {
  if (look.flat) return EnsureShader(slide, host::Xcolor, "Slide colour");
  if (!look.image.empty()) return EnsureShader(slide, host::Xbitmap, "Slide image");
  // Of several test cards, the one that the user has linked stays.
  host::BaseShader* linked = ShaderInSlot(slide, SlotFor(look.lit));
  const bool is_card = linked != nullptr && linked->GetType() == kTestPatternShader;
  return is_card ? linked : FirstTestPatternShader(&slide);
}

// Returns whether it wrote.
bool ShowLook(host::BaseMaterial& slide, const SlideLook& look) {
  host::BaseShader* shader = ShaderForLook(slide, look);
  if (shader == nullptr) return false;
  NodeEdit content(*shader);
  if (look.flat) {
    content.Set(FLAT_SHADER_COLOUR, look.colour);
    content.Set(FLAT_SHADER_BRIGHTNESS, 1);
  } else if (!look.image.empty()) {
    content.Set(IMAGE_SHADER_FILE, look.image);
  }
  // The link is compared before it is written, and it is written outside the NodeEdit, so
  // content.Changed() does not cover it. Either kind of change counts as a write.
  const bool relink = ShaderInSlot(slide, SlotFor(look.lit)) != shader;
  if (relink) Set(slide, SlotFor(look.lit), host::BaseLink(shader));
  if (!relink && !content.Changed()) return false;
  shader->Message(host::MSG_UPDATE);
  return true;
}

}  // namespace

host::String SlideMaterialName(const host::BaseObject& owner) {
  return "Diapositive_" + owner.GetName();
}

// Finds the slide in this order: the linked material if this object owns it, a linked material
// without an owner, a free template, and last a copy or a new slide. A linked slide that belongs
// to another object is cloned, so that the two objects do not edit the same material.
host::BaseMaterial* EnsureSlideMaterial(host::BaseObject& owner, const MaterialLink& link,
                                        host::BaseDocument* document) {
  if (document == nullptr || owner.GetDataInstance() == nullptr) return nullptr;
  host::BaseMaterial* slide = LinkedMaterial(owner, link, document);
  const host::BaseList2D* holder = slide == nullptr ? nullptr : OwnerOf(*slide, document);
  if (holder == &owner) return slide;
  if (slide == nullptr) slide = FindFreeTemplate(*document);

  const bool adoptable = slide != nullptr && holder == nullptr;
  // Off the main thread nothing is created or linked. The caller gets a material that could be
  // adopted, or nullptr, and the link is made by a later call on the main thread.
  if (!host::GeIsMainThread()) return adoptable ? slide : nullptr;
  if (!adoptable) {
    host::Owned<host::BaseMaterial> made = slide != nullptr ? slide->GetClone() : MakeSlide(owner);
    if (made == nullptr) return nullptr;
    slide = PublishMaterial(*document, std::move(made));
  }
  LinkOwner(owner, link, *slide);
  return slide;
}

host::BaseShader* FirstTestPatternShader(const host::BaseMaterial* slide) {
  return slide == nullptr ? nullptr : FirstShaderOfType(*slide, kTestPatternShader);
}

// Looks only at the shader linked in the filter slot, whereas FirstTestPatternShader searches the
// material by type, whatever is linked.
host::BaseShader* SlideTestPatternShader(const host::BaseMaterial* slide) {
  host::BaseShader* shader = slide == nullptr ? nullptr : ShaderInSlot(*slide, FILTER_SHADER);
  return shader != nullptr && shader->GetType() == kTestPatternShader ? shader : nullptr;
}

void SyncSlideShader(host::BaseMaterial& slide, const SlideLook& look) {
  if (!host::GeIsMainThread()) return;
  // The mode goes first because it may move the shader into the slot that ShowLook then reads.
  // ShowLook stands on the left of the || below so that it runs even when the mode has changed.
  const bool mode_changed = ApplySlideMaterialMode(slide, look.lit, look.strength);
  if (ShowLook(slide, look) || mode_changed) AnnounceChange(slide);
}

}  // namespace kavel

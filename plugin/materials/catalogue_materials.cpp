// The materials made from the catalogue's PbrMaterial rows, and the lit lens that copies one.
#include <algorithm>
#include <bit>
#include <optional>
#include <string_view>
#include <utility>

#include "engine/catalogue/textures.h"
#include "engine/pictures/hex_colour.h"
#include "host/loop/events.h"
#include "host/pictures/bitmap.h"
#include "plugin/base/catalogue_access.h"
#include "plugin/base/host_colours.h"
#include "plugin/base/preferences.h"
#include "plugin/materials/material_edits.h"
#include "plugin/shaders/shaders.h"

namespace kavel {
namespace {

// A tint is white when no channel is below this.
constexpr double kWhiteFrom = 0.999;

// Sizes of the texture in the views, as powers of two.
constexpr std::int32_t kSmallestExponent = 6;
// Previews stay between 64 and 8192 pixels, exponents 6 and 13.
constexpr std::int32_t kLargestExponent = 13;
// 1024 pixels, used when there is no texture or it cannot be read or decoded.
constexpr std::int32_t kUnknownImageExponent = 10;

// A material of the catalogue, with the use and the tint that it is made for.
struct Recipe {
  // Both references point into data that the caller holds, so a recipe must not outlive the call
  // that made it.
  const ProjectorDatabase& database;
  const PbrMaterialRow& row;
  MaterialUse use;
  host::Vector tint;

  bool IsBody() const { return use == MaterialUse::kBody; }
  bool HasTexture() const { return row.AlbedoTextureId > 0; }
  MaterialMark Mark() const { return IsBody() ? MaterialMark::kBody : MaterialMark::kPart; }
};

std::int32_t TexturePreviewSizeCode(const ProjectorDatabase& database, std::int32_t texture) {
  TextureBlob blob;
  if (texture <= 0 || !database.ReadTexture(texture, blob)) return kUnknownImageExponent;
  const auto image = host::BaseBitmap::LoadFromMemory(
      {reinterpret_cast<const char*>(blob.FileData.data()), blob.FileData.size()});
  if (image == nullptr) return kUnknownImageExponent;
  const auto edge = static_cast<unsigned>(std::max(image->GetWidth(), image->GetHeight()));
  // Rounds the longer edge up to a power of two. An edge of 1024 gives bit_width(1023) = 10, and
  // 1025 gives 11. Subtracting one keeps exact powers from going a step too high. An edge of 20
  // gives 5, which is raised to 6.
  return std::clamp(static_cast<std::int32_t>(std::bit_width(edge - 1)), kSmallestExponent,
                    kLargestExponent);
}

void FitPreviewToTexture(host::BaseMaterial& material, const Recipe& recipe) {
  Set(material, MATERIAL_TEXTURE_EXPONENT,
      TexturePreviewSizeCode(recipe.database, recipe.row.AlbedoTextureId));
}

// Null for a row without a texture.
host::Owned<host::BaseShader> MakeDatabaseTextureShader(const Recipe& recipe) {
  if (!recipe.HasTexture()) return nullptr;
  host::Owned<host::BaseShader> shader = host::BaseShader::Alloc(kProjectorTextureShader);
  if (shader == nullptr) return nullptr;
  Set(*shader, DBTEXTURE_ID, recipe.row.AlbedoTextureId);
  Set(*shader, DBTEXTURE_TINT, recipe.tint);
  // A colour that cannot be parsed leaves the shader's own default in place.
  if (const std::optional<Rgb> albedo = ParseHexColour(recipe.row.AlbedoColor)) {
    Set(*shader, DBTEXTURE_COLOUR, ToHostColour(*albedo));
  }
  return shader;
}

// Fills a channel with the row's texture, or else with its colour. Returns whether it is textured.
bool PaintChannel(host::BaseMaterial& material, const Recipe& recipe, const ShaderSlot& slot,
                  const Param<host::Vector>& colour) {
  // A missing texture and a failed allocation both arrive as a null shader and lead to the plain
  // colour below.
  if (AttachShader(material, slot, MakeDatabaseTextureShader(recipe))) return true;
  if (const std::optional<Rgb> albedo = ParseHexColour(recipe.row.AlbedoColor)) {
    // With no shader to apply the tint, it has to be multiplied into the colour itself. If the
    // colour cannot be parsed either, the channel keeps its default.
    Set(material, colour, host::Scaled(ToHostColour(*albedo), recipe.tint));
  }
  return false;
}

// Colour and luminance are painted from the same recipe, so the material shows the same picture
// lit and glowing. The result is not in the document yet; the caller publishes it.
host::Owned<host::BaseMaterial> MakeMaterial(const Recipe& recipe, const host::String& name) {
  host::Owned<host::BaseMaterial> material = host::BaseMaterial::Alloc(host::Mmaterial);
  if (material == nullptr) return nullptr;
  material->SetName(name);
  Set(*material, MATERIAL_MARK, recipe.Mark());
  if (recipe.IsBody()) {
    Set(*material, MATERIAL_BODY_SETTING, 1);
    FitPreviewToTexture(*material, recipe);
  }

  material->SetChannelState(host::CHANNEL_COLOR, true);
  PaintChannel(*material, recipe, COLOUR_CHANNEL_SHADER, COLOUR_CHANNEL_COLOUR);

  material->SetChannelState(host::CHANNEL_LUMINANCE, true);
  const bool textured = PaintChannel(*material, recipe, GLOW_SHADER, GLOW_COLOUR);
  NodeEdit glow(*material);
  // Parts glow by the user's preference, textured or not. A body gets the body glow only with a
  // texture; without one its brightness is left at the default.
  if (!recipe.IsBody()) {
    glow.Set(GLOW_BRIGHTNESS, PrefsPartGlow());
  } else if (textured) {
    SetBodyGlow(glow);
  }
  return material;
}

// A name alone proves nothing: the user may have a material with the same name as a catalogue
// label.
bool IsOurs(const host::BaseMaterial& material) {
  // Either sign is enough: the mark, or a shader of the plugin's own type, which also identifies
  // materials made before the mark existed.
  return Get(material.Data(), MATERIAL_MARK) != MaterialMark::kNone ||
         FirstShaderOfType(material, kProjectorTextureShader) != nullptr;
}

// Older documents hold materials without the mark, or with the texture as another kind of shader.
void Repair(host::BaseMaterial& material, const Recipe& recipe) {
  // Fetched before the new shader is attached, because afterwards the slot no longer leads to the
  // old one.
  host::BaseShader* linked = ShaderInSlot(material, COLOUR_CHANNEL_SHADER);
  const bool current = linked != nullptr && linked->GetType() == kProjectorTextureShader;
  // The old shader is removed only once the new one is in place, so a failed allocation or a row
  // without a texture leaves the material's look as it was.
  if (!current &&
      AttachShader(material, COLOUR_CHANNEL_SHADER, MakeDatabaseTextureShader(recipe))) {
    FitPreviewToTexture(material, recipe);
    material.RemoveShader(linked);
    material.Message(host::MSG_UPDATE);
  }
  // The mark is added even if the shader needed no change. An existing mark stays, whatever use
  // the recipe names.
  if (Get(material.Data(), MATERIAL_MARK) == MaterialMark::kNone) {
    Set(material, MATERIAL_MARK, recipe.Mark());
  }
}

// Clones the shared catalogue material, so that recolouring one projector's lens does not change
// the others that use it. Returns null if the shared material is missing or cannot be cloned.
host::BaseMaterial* MakeLensOnMaterial(host::BaseObject& owner, const MaterialLink& link,
                                       host::BaseDocument& document, std::int32_t id) {
  const host::BaseMaterial* shared = EnsureDatabaseMaterial(&document, id);
  host::Owned<host::BaseMaterial> copy = shared == nullptr ? nullptr : shared->GetClone();
  if (copy == nullptr) return nullptr;
  // The clone brings along the mark of the shared material, which has to be replaced to show that
  // this copy belongs to one object.
  Set(*copy, MATERIAL_MARK, MaterialMark::kOwned);
  // Both texture links are cleared so that the plain colours written by UpdateLensOnMaterial
  // determine the look.
  Set(*copy, COLOUR_CHANNEL_SHADER, {});
  Set(*copy, GLOW_SHADER, {});
  // The link is made while the copy is still held here; the next line hands it over to the
  // document.
  LinkOwner(owner, link, *copy);
  return PublishMaterial(document, std::move(copy));
}

}  // namespace

// One channel below the limit is enough. The small margin lets a white with rounding noise, such
// as 0.9995, still count as untinted.
bool IsTinted(const host::Vector& colour) {
  return colour.x < kWhiteFrom || colour.y < kWhiteFrom || colour.z < kWhiteFrom;
}

// White adds nothing, so an untinted material is found under the bare label. Tints that give the
// same hex text share a name and therefore a material.
host::String MaterialNameWithColour(const std::string& label, const host::Vector& tint) {
  return IsTinted(tint) ? label + " " + HexColourText(ToRgb(tint)) : label;
}

host::BaseMaterial* EnsureDatabaseMaterial(host::BaseDocument* document, std::int32_t id,
                                           MaterialUse use, const host::Vector& tint) {
  if (document == nullptr || id < 1) return nullptr;
  const auto database = GetProjectorDatabase();
  const PbrMaterialRow* row = database == nullptr ? nullptr : database->FindPbrMaterial(id);
  // The label is the search key, so a row without one cannot have a material.
  if (row == nullptr || row->Label.empty()) return nullptr;

  const host::String name = MaterialNameWithColour(row->Label, tint);
  host::BaseMaterial* found = document->SearchMaterial(name);
  // Off the main thread an existing material is returned as it is, without repair, and a missing
  // one gives null.
  if (!host::GeIsMainThread()) return found;

  const Recipe recipe = {*database, *row, use, tint};
  if (found != nullptr) {
    // A user's material that happens to have this name is returned untouched, and no second one is
    // made beside it.
    if (IsOurs(*found)) Repair(*found, recipe);
    return found;
  }
  host::Owned<host::BaseMaterial> made = MakeMaterial(recipe, name);
  return made == nullptr ? nullptr : PublishMaterial(*document, std::move(made));
}

// Creates the owner's lens material on first use and afterwards only updates it. The id matters
// just for that first call, as an existing material is not cloned again.
void UpdateLensOnMaterial(host::BaseObject& owner, const MaterialLink& link,
                          host::BaseDocument* document, std::int32_t id,
                          const host::Vector& colour) {
  if (document == nullptr || !host::GeIsMainThread()) return;
  host::BaseMaterial* material = OwnMaterial(owner, link, document);
  if (material == nullptr) material = MakeLensOnMaterial(owner, link, *document, id);
  if (material == nullptr) return;

  // Collects the three writes, so that the update message goes out only if one of them changed a
  // value. Repeated calls with the same colour send none.
  NodeEdit edit(*material);
  edit.Set(COLOUR_CHANNEL_COLOUR, colour);
  edit.Set(GLOW_COLOUR, colour);
  edit.Set(GLOW_BRIGHTNESS, 1);
  const host::String name = "LensOn_" + owner.GetName();
  // The name follows the owner when it is renamed, and is written only if it differs. A new name
  // alone sends no update message.
  if (material->GetName() != name) material->SetName(name);
  if (edit.Changed()) material->Message(host::MSG_UPDATE);
}

}  // namespace kavel

// The document materials that the plug-in makes: catalogue colours, casings, and the slide and the
// lit lens that belong to one object. Everything is described by plain values.
//
// The Ensure functions find a material on any thread, but make or repair one on the main thread
// only; elsewhere a missing material is null. Functions that only change materials do nothing off
// the main thread.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <unordered_set>

#include "engine/settings/casing_sizes.h"
#include "host/scene/document.h"
#include "plugin/base/param.h"

namespace kavel {

inline constexpr host::Vector kNoTint = {1, 1, 1};

// False for white and for what rounds to it.
bool IsTinted(const host::Vector& colour);
// The label, followed by " #RRGGBB" unless the tint is white.
host::String MaterialNameWithColour(const std::string& label, const host::Vector& tint);

// Catalogue colours. Objects with the same catalogue material and tint share one material.

// Bodies and the other parts glow by separate preferences.
enum class MaterialUse { kPart, kBody };

// `id` is a PbrMaterial row. Null without a document, a catalogue or a labelled row. A material of
// the user's that has the same name is returned unchanged.
host::BaseMaterial* EnsureDatabaseMaterial(host::BaseDocument* document, std::int32_t id,
                                           MaterialUse use = MaterialUse::kPart,
                                           const host::Vector& tint = kNoTint);

// Casings. Procedural bodies with the same decal share one material.

// Everything that a casing's decal depends on. Centimetres.
struct CasingKey {
  double width = 80;
  double height = 40;
  double depth = 110;
  double lens_x = 0;  // the lens's centre on the front face
  double lens_y = 0;
  double lens_diameter = 10;
  bool branded = true;  // the name plate shows the product's name
  host::Vector colour = kNoTint;
};

// Sizes are rounded to a millimetre, so nearly equal keys have one name.
host::String CasingMaterialName(const CasingKey& casing);
host::BaseMaterial* EnsureCasingMaterial(host::BaseDocument* document, const CasingKey& casing);

// These four are for a white, unbranded casing.
host::String CustomCasingMaterialName(const CasingParametersCm& casing, const LensExitFrame& exit);
host::BaseMaterial* EnsureCasingMaterialFor(host::BaseDocument* document,
                                            const CasingParametersCm& casing,
                                            const LensExitFrame& exit);
// Paints the object plain white when the material is not available.
void ApplyCasingMaterial(host::BaseObject* object, host::BaseDocument* document,
                         const CasingParametersCm& casing, const LensExitFrame& exit);
[[nodiscard]] bool SaveCasingTexturePng(const host::Filename& file,
                                        const CasingParametersCm& casing,
                                        const LensExitFrame& exit);

// Assigning materials and colours to objects. Any thread that may change the object.

// Restricts the tag to a polygon selection unless `selection` is empty. The tag is inserted after
// `previous`, or first if that is null. Returns null on failure.
host::TextureTag* CreateUvwTextureTag(host::BaseObject& object, const host::BaseMaterial* material,
                                      const host::String& selection = {},
                                      host::BaseTag* previous = nullptr);
void SetDisplayColour(host::BaseObject& object, const host::Vector& colour);

// Materials of one object. The owner links to its material in the parameter `link`, and the
// material links back. A copy of the owner has the first link but not the second.

using MaterialLink = Param<host::BaseLink>;

host::BaseMaterial* LinkedMaterial(const host::BaseObject& owner, const MaterialLink& link,
                                   const host::BaseDocument* document);
// The linked material if it links back to `owner`, else null.
host::BaseMaterial* OwnMaterial(const host::BaseObject& owner, const MaterialLink& link,
                                const host::BaseDocument* document);

// Keeps the owner's lit lens, a copy of the catalogue material `id`, in its colour and its name.
void UpdateLensOnMaterial(host::BaseObject& owner, const MaterialLink& link,
                          host::BaseDocument* document, std::int32_t id,
                          const host::Vector& colour);

// Slides.

host::String SlideMaterialName(const host::BaseObject& owner);
// Returns the owner's slide. A slide of another owner is cloned; without any, a template material
// that nobody owns is adopted, or a new one is made with a test card.
host::BaseMaterial* EnsureSlideMaterial(host::BaseObject& owner, const MaterialLink& link,
                                        host::BaseDocument* document);

// The parameters of a new slide's test card; empty if none could be made. Any thread.
const host::BaseContainer& SlideCardDefaults();
// The slide's test card, shown or not. Null for null. Any thread.
host::BaseShader* FirstTestPatternShader(const host::BaseMaterial* slide);
// The test card only while it filters a light, as opposed to glowing or being replaced by an image
// or a colour. Null for null. Any thread.
host::BaseShader* SlideTestPatternShader(const host::BaseMaterial* slide);

// What a slide shows, and how.
struct SlideLook {
  bool lit = false;     // glows; otherwise it filters a light
  double strength = 1;  // of the glow
  bool flat = false;    // shows `colour` instead of a picture
  host::Vector colour;
  host::Filename image;  // empty: the test card
};
// Does not touch a slide that already has this look.
void SyncSlideShader(host::BaseMaterial& slide, const SlideLook& look);

// Empty for a custom projector.
struct CardLabels {
  std::string model;  // left out if the projector's name contains it
  std::string lens;
};
// What a test card says about its projector.
struct SlideCard {
  host::String name;
  std::optional<CardLabels> labels;  // unknown while the catalogue lacks the model
  std::int32_t matrix_width = 1920;
  std::int32_t matrix_height = 1080;
  std::int32_t pixel_factor = 1;  // card pixels per matrix pixel, along each side
  std::int32_t ratio_width = 0;   // the published image ratio; 0 if there is none
  std::int32_t ratio_height = 0;
  host::Vector colour = kNoTint;
};
// Writes what has changed of these and of the slide preferences since the last call into the
// slide's test card, after migrating the settings of older documents. What the user has changed on
// the card itself stays: a typed label even when the projector gets another model or lens.
void UpdateSlideCard(host::BaseMaterial& slide, const SlideCard& card);
// For a card that was loaded, before its first update: a file does not tell which texts the user
// typed. Those stay that are no label of the catalogue, nor one that it has renamed since.
void KeepTypedTexts(host::BaseMaterial& slide, const SlideCard& card,
                    const std::function<bool(const std::string&)>& was_label);

// The material list as a whole.

// Writes the two glow preferences into the catalogue colours and the casings.
void ApplyPrefsToPluginMaterials(host::BaseDocument* document);

using MaterialNames = std::unordered_set<std::string>;

// Deletes the lit lenses whose owner is gone, and the catalogue colours and casings whose name is
// not in `used`; with null for `used` those all stay. Slides and the user's materials always stay.
// Returns false if it could not run, or had to leave a material that a texture tag still uses.
bool PurgePluginMaterials(host::BaseDocument* document, const MaterialNames* used);

// Deletes the slides whose projector is gone, unless a texture tag uses them. Only for a document
// that was just loaded: later, an undo may bring the projector back. Main thread.
void PurgeAbandonedSlides(host::BaseDocument& document);

}  // namespace kavel

/*
 * Checks how the plugin finds, makes, repairs, recolours and removes its materials in a document,
 * together with the names and hex colours they build on. The fixture adds owners and materials and
 * wraps the calls under test. Several tests take Changes(), the document's dirty count for
 * materials, before and after a call: an equal count shows that the call wrote nothing. The cases
 * that need most care are user materials with a catalogue name, cloned owners, and calls from a
 * worker thread.
 */
#include "plugin/materials/materials.h"

#include <thread>

#include "engine/pictures/hex_colour.h"
#include "host/system/faults.h"
#include "plugin/base/preference_store.h"
#include "plugin/materials/material_edits.h"
#include "plugin/shaders/shaders.h"
#include "tests/support/materials.h"
#include "tests/support/projector_scene.h"

namespace kavel {
namespace {

constexpr MaterialLink kLink{.id = 1};

class Materials : public ProjectorScene {
 protected:
  host::BaseObject& AddOwner(const char* name) {
    host::BaseObject& owner = *document_->InsertObject(host::BaseObject::Alloc(host::Onull));
    owner.SetName(name);
    return owner;
  }
  host::BaseMaterial& AddUserMaterial(const char* name) {
    host::BaseMaterial& added =
        *document_->InsertMaterial(host::BaseMaterial::Alloc(host::Mmaterial));
    added.SetName(name);
    return added;
  }
  // Dereferences the result, so it serves labels that give a material; where null is expected, the
  // tests call EnsureDatabaseMaterial themselves.
  host::BaseMaterial& Ensure(const char* label, MaterialUse use = MaterialUse::kPart,
                             const host::Vector& tint = kNoTint) {
    return *EnsureDatabaseMaterial(document_, CatalogueMaterialId(label), use, tint);
  }
  // Each call adds another owner called A, so each asks for a slide of its own.
  host::BaseMaterial& NewSlide() { return *EnsureSlideMaterial(AddOwner("A"), kLink, document_); }
  std::uint32_t Changes() const { return document_->GetHDirty(host::HDIRTYFLAGS_MATERIAL); }
  static void Prefer(std::int32_t id, const host::GeData& value) {
    EditPreferences([&](host::BaseContainer& data) { data.SetData(id, value); });
  }
};

TEST(MaterialNames, CarryTheTintAndTheCasing) {
  // Channels are clamped and rounded to bytes: 0.999 gives 255 and 7 is cut to 1, so the tint is
  // white and adds nothing. Below, 0.5 gives 80, -0.2 gives 00 and 1.4 gives FF.
  EXPECT_EQ(MaterialNameWithColour("Steel", {0.999, 1, 7}), "Steel");
  EXPECT_EQ(MaterialNameWithColour("Steel", {0.5, -0.2, 1.4}), "Steel #8000FF");
  EXPECT_EQ(CasingMaterialName({.branded = false}),
            "Custom Casing 80.0x40.0x110.0 lens 10.0 at 0.0,0.0 unbranded");
  // One decimal is kept, so 80.04 gives the same text as 80.
  EXPECT_EQ(CasingMaterialName({.width = 80.04, .lens_x = -3, .lens_y = 2, .colour = {1, 0.5, 1}}),
            "Custom Casing 80.0x40.0x110.0 lens 10.0 at -3.0,2.0 #FF80FF");
  // In full, 1e300 with one decimal would take 303 characters by itself, so the length shows that
  // the name is bounded.
  EXPECT_EQ(CasingMaterialName({.width = 1e300}).Length(), 111u);
}

TEST(HexColours, HaveSixOrEightCharacters) {
  // The # is optional and not counted. Two more characters may follow the six digits, and they are
  // not read: zz is accepted.
  for (const char* text : {"#FF8000", "ff8000", "#FF8000zz"}) {
    EXPECT_EQ(ParseHexColour(text), (Rgb{1, 128 / 255.0, 0})) << text;
  }
  // Too few characters, seven of them, a second # and a digit that is not hexadecimal are each
  // refused.
  for (const char* text : {"", "#FF80", "FF80000", "##FF8000", "GG8000"}) {
    EXPECT_EQ(ParseHexColour(text), std::nullopt) << text;
  }
}

TEST_F(Materials, APlainRowGivesItsTintedColourAndATexturedOneItsShaders) {
  const host::BaseMaterial& steel = Ensure("Tube steel", MaterialUse::kPart, {1, 0, 0.5});
  EXPECT_EQ(steel.GetName(), "Tube steel #FF0080");
  // The tint multiplies the row's colour channel by channel: the blue 0xA8 / 255 times 0.5 is 0xA8
  // / 510.
  EXPECT_EQ(Get(steel, COLOUR_CHANNEL_COLOUR), host::Vector(0x9E / 255.0, 0, 0xA8 / 510.0));
  EXPECT_EQ(Get(steel, GLOW_BRIGHTNESS), 0.1);
  EXPECT_EQ(steel.GetFirstShader(), nullptr);
  // The same label and tint find the material made above instead of adding a second.
  EXPECT_EQ(&Ensure("Tube steel", MaterialUse::kPart, {1, 0, 0.5}), &steel);

  const host::BaseMaterial& body = Ensure("Casing Black", MaterialUse::kBody, {0, 1, 0});
  // The texture feeds the colour and the glow, so the shader in either slot has to carry the tint.
  for (const ShaderSlot& slot : {COLOUR_CHANNEL_SHADER, GLOW_SHADER}) {
    ASSERT_NE(ShaderInSlot(body, slot), nullptr);
    EXPECT_EQ(Get(*ShaderInSlot(body, slot), DBTEXTURE_TINT), host::Vector(0, 1, 0));
  }
  EXPECT_EQ(Get(body, GLOW_MIX_STRENGTH), 0.3);
  EXPECT_EQ(EnsureDatabaseMaterial(document_, 9999), nullptr);
}

TEST_F(Materials, OnlyOurOwnAreRepaired) {
  // A user's material that has a catalogue name is found by that name and handed out as it is,
  // foreign shader included.
  host::BaseMaterial& users = AddUserMaterial("Casing White");
  AttachShader(users, COLOUR_CHANNEL_SHADER, host::BaseShader::Alloc(host::Xcolor));
  const std::uint32_t before = Changes();
  EXPECT_EQ(&Ensure("Casing White", MaterialUse::kBody), &users);
  EXPECT_EQ(Changes(), before);

  // The mark makes the material one of ours: the same call now puts the texture shader in the slot
  // and removes the other one.
  Set(users, MATERIAL_MARK, MaterialMark::kBody);
  Ensure("Casing White", MaterialUse::kBody);
  EXPECT_EQ(ShaderInSlot(users, COLOUR_CHANNEL_SHADER)->GetType(), kProjectorTextureShader);
  EXPECT_EQ(FirstShaderOfType(users, host::Xcolor), nullptr);
}

TEST_F(Materials, AWorkerFindsButNeverMakesThem) {
  const host::BaseMaterial* steel = &Ensure("Tube steel");
  host::BaseObject& owner = AddOwner("A");
  const std::uint32_t before = Changes();
  // The temporary thread is joined at once, so the checks after it see all that the worker did.
  std::jthread([&] {
    EXPECT_EQ(EnsureDatabaseMaterial(document_, CatalogueMaterialId("Tube steel")), steel);
    // This one is not in the document yet and would have to be made, which a worker does not do.
    EXPECT_EQ(EnsureDatabaseMaterial(document_, CatalogueMaterialId("LensOn")), nullptr);
    EXPECT_EQ(EnsureSlideMaterial(owner, kLink, document_), nullptr);
    EXPECT_FALSE(PurgePluginMaterials(document_, nullptr));
    ApplyCasingMaterial(&owner, document_, {}, {});
  }).join();
  EXPECT_EQ(Changes(), before);
  EXPECT_EQ(owner.GetFirstTag(), nullptr);
  EXPECT_EQ(Get(owner, Param<host::Vector>{host::ID_BASEOBJECT_COLOR}), kNoTint);
}

TEST_F(Materials, ALitLensFollowsItsOwnerAndIsNotShared) {
  const std::int32_t id = CatalogueMaterialId("LensOn");
  host::BaseObject& a = AddOwner("A");
  UpdateLensOnMaterial(a, kLink, document_, id, {1, 0, 0});
  const std::uint32_t before = Changes();
  // A tint that differs by 5e-7 counts as the same, so noise in a colour does not mark the
  // materials as changed.
  UpdateLensOnMaterial(a, kLink, document_, id, {1, 5e-7, 0});
  EXPECT_EQ(Changes(), before);

  // The clone is updated before a. It has to get a material of its own instead of recolouring the
  // one made for a.
  host::BaseObject& copy = *document_->InsertObject(a.GetClone());
  copy.SetName("B");
  a.SetName("C");
  UpdateLensOnMaterial(copy, kLink, document_, id, {0, 0, 1});
  UpdateLensOnMaterial(a, kLink, document_, id, {1, 0, 0});
  // No LensOn_A is left: the renamed owner's material goes by the new name.
  EXPECT_EQ(MaterialsNamed(*document_), (Texts{"LensOn", "LensOn_B", "LensOn_C"}));
  EXPECT_EQ(Get(*OwnMaterial(a, kLink, document_), GLOW_COLOUR), host::Vector(1, 0, 0));
  EXPECT_EQ(Get(*OwnMaterial(copy, kLink, document_), GLOW_COLOUR), host::Vector(0, 0, 1));
}

TEST_F(Materials, ATemplateSlideIsAdoptedOnce) {
  const host::BaseMaterial& prepared = AddUserMaterial("Diapositive_Matrice_RS");
  // The first owner takes over the material with the template's name. The next slide is named
  // after its owner.
  EXPECT_EQ(&NewSlide(), &prepared);
  EXPECT_EQ(NewSlide().GetName(), "Diapositive_A");

  // With the material's allocation failing, the call returns null, so a caller has to check the
  // result.
  host::MakeFail(host::Fault::kAllocation, host::Mmaterial);
  EXPECT_EQ(EnsureSlideMaterial(AddOwner("B"), kLink, document_), nullptr);
}

TEST_F(Materials, ASlideChangesItsShaderAndItsChannel) {
  host::BaseMaterial& slide = NewSlide();
  const host::BaseShader* card = FirstTestPatternShader(&slide);
  const auto show = [&](const SlideLook& look) {
    SyncSlideShader(slide, look);
    const std::uint32_t before = Changes();
    // A second run with the same look has to write nothing, or each update would mark the
    // materials as changed.
    SyncSlideShader(slide, look);
    EXPECT_EQ(Changes(), before);
    EXPECT_EQ(slide.GetChannelState(host::CHANNEL_LUMINANCE), look.lit);
    EXPECT_EQ(slide.GetChannelState(host::CHANNEL_TRANSPARENCY), !look.lit);
    // The slot of the channel that is off must be empty; the shader sits in one of the two at a
    // time.
    EXPECT_EQ(ShaderInSlot(slide, look.lit ? FILTER_SHADER : GLOW_SHADER), nullptr);
    return ShaderInSlot(slide, look.lit ? GLOW_SHADER : FILTER_SHADER);
  };
  SlideLook look;
  look.lit = true;
  look.strength = 0;
  EXPECT_EQ(show(look), card);
  // The fallback of 1 tells a stored 0 from a missing value.
  EXPECT_EQ(GetOr(slide.Data(), GLOW_BRIGHTNESS, 1), 0);
  EXPECT_EQ(SlideTestPatternShader(&slide), nullptr);

  look.lit = false;
  // The card itself moves from the glow to the filter slot, so its settings come along.
  EXPECT_EQ(show(look), card);
  EXPECT_EQ(SlideTestPatternShader(&slide), card);

  look.image = "facade.png";
  EXPECT_EQ(Get(*show(look), IMAGE_SHADER_FILE), "facade.png");
  EXPECT_EQ(SlideTestPatternShader(&slide), nullptr);

  // The flat colour wins over the image, which is still set.
  look.flat = true;
  // NaN is unequal to itself, so a plain comparison in the second run of show would see a change
  // each time.
  look.colour = {std::nan(""), 0.25, 0};
  EXPECT_EQ(Get(*show(look), FLAT_SHADER_COLOUR).y, 0.25);
  // The default look brings back the same card, which was kept while the image and the colour were
  // shown.
  EXPECT_EQ(show({}), card);
}

TEST_F(Materials, AnOlderCardIsMigratedOnce) {
  // An x of 0.08 moves to 0.5. A size of 0.12 becomes 0.7 if it comes with that x; otherwise a
  // size grows by 1.12, as 0.2 to 0.224, and stops at 1.
  const struct {
    double x, size;
    double new_x, new_size;
  } kCases[] = {
      {0.08, 0.2, 0.5, 0.224}, {0.08, 0.12, 0.5, 0.7}, {0.3, 0.12, 0.3, 0.1344}, {0.3, 5, 0.3, 1}};
  for (const auto& test : kCases) {
    host::BaseMaterial& slide = NewSlide();
    host::BaseShader& card = *FirstTestPatternShader(&slide);
    Set(card, CARD_SETTINGS_VERSION, 1);
    Set(card, CARD_TITLE.x, test.x);
    Set(card, CARD_TITLE.y, 0.04);
    Set(card, CARD_LEGACY_TITLE_SIZE, test.size);
    Set(card, CARD_FOOTER.x, 0.96);
    Set(card, CARD_FOOTER.y, 0.06);
    Set(card, CARD_FOOTER.size, 0.05);
    SlideCard square;
    square.matrix_width = square.matrix_height;
    UpdateSlideCard(slide, square);
    // The second call has to leave the card alone: scaling again would turn 0.224 into 0.251.
    UpdateSlideCard(slide, square);
    EXPECT_EQ(Get(card, CARD_TITLE.x), test.new_x);
    EXPECT_NEAR(Get(card, CARD_TITLE.size), test.new_size, 1e-12);
    EXPECT_EQ(Get(card, CARD_FOOTER.y), 0.96);
  }
}

TEST_F(Materials, FollowTheGlowPreferences) {
  const host::BaseMaterial& part = Ensure("Tube steel");
  const host::BaseMaterial& casing = *EnsureCasingMaterial(document_, {});
  const host::BaseMaterial& users = AddUserMaterial("Wall");
  const std::uint32_t before = Changes();
  // The preferences have not changed since the materials were made, so nothing is written.
  ApplyPrefsToPluginMaterials(document_);
  EXPECT_EQ(Changes(), before);

  // The body glow becomes the mix strength of a casing, and the part glow the brightness of a
  // part.
  Prefer(PREFS_BODY_GLOW, 0.6);
  Prefer(PREFS_PART_GLOW, 0.4);
  ApplyPrefsToPluginMaterials(document_);
  EXPECT_EQ(Get(casing, GLOW_MIX_STRENGTH), 0.6);
  EXPECT_EQ(Get(part, GLOW_BRIGHTNESS), 0.4);
  // The user's material must not even gain an entry.
  EXPECT_FALSE(Has(users.Data(), GLOW_BRIGHTNESS));
}

TEST_F(Materials, ThePurgeTakesOnlyOursThatNothingUses) {
  AddUserMaterial("Wall");
  NewSlide();
  Ensure("Tube steel");
  Ensure("LensBody");
  host::BaseObject& gone = AddOwner("Gone");
  UpdateLensOnMaterial(gone, kLink, document_, CatalogueMaterialId("LensOn"), kNoTint);
  // Without its owner the lens material made for Gone has no user and is purged; the list by Lens
  // below no longer has it.
  document_->DeleteObject(&gone);
  // The tag sits on an object in a deform cache and not in the scene tree, and its material still
  // counts as used. The tag is made before the move, which leaves generated empty.
  host::Owned<host::BaseObject> generated = host::BaseObject::Alloc(host::Onull);
  CreateUvwTextureTag(*generated, &Ensure("Black rubber"));
  AddOwner("Deformed").SetDeformCache(std::move(generated));

  // Without a list of names LensBody and LensOn are kept. With a list that names LensBody, LensOn
  // goes and the call still returns false, so the result does not tell whether something was
  // removed.
  EXPECT_TRUE(PurgePluginMaterials(document_, nullptr));
  EXPECT_EQ(MaterialsNamed(*document_, "Lens"), (Texts{"LensBody", "LensOn"}));
  const MaterialNames used = {"LensBody"};
  EXPECT_FALSE(PurgePluginMaterials(document_, &used));
  EXPECT_EQ(MaterialsNamed(*document_),
            (Texts{"Black rubber", "Diapositive_A", "LensBody", "Wall"}));
}

}  // namespace
}  // namespace kavel

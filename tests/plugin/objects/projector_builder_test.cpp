/*
 * Drives a projector builder object through its fields and buttons and checks the lens and body it
 * generates, the fields its panel shows, and the presets and textures it writes. The fixture
 * points the save folder at a scratch folder. Press pushes a button and returns the message box it
 * led to, while Saved reads a preset back from disk, so the tests judge the written file and not
 * the object. Answers to questions and injected faults have to be set before the press that meets
 * them.
 */
#include <cmath>
#include <filesystem>
#include <numbers>

#include "engine/presets/procedural_preset.h"
#include "host/attributes/attribute_manager.h"
#include "host/driver/window_driver.h"
#include "host/pictures/bitmap.h"
#include "host/system/faults.h"
#include "host/system/files.h"
#include "plugin/objects/builder_parameters.h"
#include "tests/support/materials.h"
#include "tests/support/projector_scene.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

class Builder : public ProjectorScene {
 protected:
  // The reference is bound to an object inside document_, which the base class has to have ready
  // before this initialiser runs.
  Builder() : builder_(*host::CreateObject(*document_, kProjectorBuilderObject)) {
    Set(builder_, BUILDER_SAVE_FOLDER, folder_.Path());
  }

  // Returns the message box that the button led to, if any.
  std::string Press(std::int32_t button) {
    // Earlier prompts are cleared, so the text returned belongs to this press. Questions are not
    // returned, since just the prompts of kind kMessage are read.
    host::ClearShownPrompts();
    host::PressButton(builder_, button);
    const Texts shown = host::ShownTexts(host::PromptKind::kMessage);
    return shown.empty() ? "" : shown.front();
  }
  std::string PathOf(const char* name) const { return folder_.Path() / name; }
  ProceduralPreset Saved(const char* name) const {
    ProceduralPreset preset;
    // A failed read is recorded as a test failure, but the helper still returns the preset as far
    // as it was filled.
    EXPECT_TRUE(ReadProceduralPreset(ReadWholeFile(PathOf(name)), preset));
    return preset;
  }

  ScratchFolder folder_;
  host::BaseObject& builder_;
};

TEST_F(Builder, PutsTheLensExitAtItsOriginAndDressesTheBodyOnAWorker) {
  host::EvaluateOnWorker(true);
  Edit(builder_, BUILDER_LENS_OFFSET_X, 50);
  const host::BaseObject* lens = builder_.GetCache()->GetDown();
  const host::BaseObject* body = lens->GetNext();
  EXPECT_EQ(lens->GetName(), "Custom Lens");
  EXPECT_NEAR(host::Length(lens->GetMl().off - host::Vector(0, 0, 15)), 0, 1e-9);
  // The offset of 50 puts the lens 32 to the side of the body's centre. As the lens exit keeps the
  // origin, it is the body that moves, to -32.
  EXPECT_NEAR(host::Length(body->GetMl().off - host::Vector(-32, 0, 15)), 0, 1e-9);
  const auto* tag = static_cast<const host::TextureTag*>(body->GetTag(host::Ttexture));
  ASSERT_NE(tag, nullptr);
  const Texts worn = {"Custom Casing 80.0x40.0x110.0 lens 16.0 at 32.0,0.0 unbranded"};
  EXPECT_EQ(tag->GetMaterial()->GetName(), worn.front());

  // Purging must spare the material that the body wears and must not cause another build, so the
  // count is taken before the purge and compared once the scene has settled.
  const int builds = builder_.GetEvaluationLog().builds;
  EXPECT_TRUE(PurgeOrphanedPluginMaterials(document_));
  Settle();
  EXPECT_EQ(MaterialsNamed(*document_), worn);
  EXPECT_EQ(builder_.GetEvaluationLog().builds, builds);

  // Even with a failed polygon allocation and a body width of NaN together, the last part is still
  // there, as a cube.
  host::MakeFail(host::Fault::kAllocation, host::Opolygon);
  Edit(builder_, BUILDER_BODY_WIDTH, std::nan(""));
  EXPECT_EQ(builder_.GetCache()->GetDownLast()->GetType(), host::Ocube);
}

TEST_F(Builder, ShowsOnlyTheLengthsOfItsLensShape) {
  host::AttributeManager manager;
  ASSERT_TRUE(manager.ShowNode(builder_));
  host::WindowDriver form(manager);
  const auto shown = [&](const char* shape) {
    form.Choose(BUILDER_LENS_TYPE.id, shape);
    Settle();
    std::vector<std::int32_t> ids = {BUILDER_LENS_L2.id, BUILDER_LENS_L3.id,
                                     BUILDER_LENS_ROTATION.id};
    // Ids missing from the form are dropped and the rest keep their order, so the result can be
    // compared with a plain list.
    std::erase_if(ids, [&](std::int32_t id) { return !form.Has(id); });
    return ids;
  };
  EXPECT_EQ(shown("Bent 180°"),
            (std::vector{BUILDER_LENS_L2.id, BUILDER_LENS_L3.id, BUILDER_LENS_ROTATION.id}));
  EXPECT_EQ(shown("Bent 90°"), (std::vector{BUILDER_LENS_L2.id, BUILDER_LENS_ROTATION.id}));
  EXPECT_TRUE(shown("Straight").empty());
}

TEST_F(Builder, SavesTheBodyWithItsTextureAndTheLensAlone) {
  // The slash in the name becomes an underscore, which keeps the file inside the save folder. The
  // dot in 1.2 does not count as the start of an extension, so .json and .png are appended to the
  // whole name.
  Set(builder_, BUILDER_PROJECTOR_NAME, "../v1.2");
  Set(builder_, BUILDER_LENS_OFFSET_X, 50);
  EXPECT_EQ(Press(BUILDER_SAVE_PROJECTOR), "");
  EXPECT_EQ(Get(builder_, BUILDER_PROJECTOR_STATUS),
            "Saved " + PathOf(".._v1.2.json") + " and " + PathOf(".._v1.2.png"));
  // The object's 32 is stored as 0.32, a hundredth of it.
  EXPECT_NEAR(Saved(".._v1.2.json").offsetX, 0.32, 1e-12);
  EXPECT_NE(host::BaseBitmap::Load(PathOf(".._v1.2.png")), nullptr);

  Set(builder_, BUILDER_LENS_TYPE, kLensBent90);
  Set(builder_, BUILDER_LENS_ROTATION, -std::numbers::pi / 2);
  EXPECT_EQ(Press(BUILDER_SAVE_LENS), "");
  EXPECT_EQ(Get(builder_, BUILDER_LENS_STATUS), "Saved " + PathOf("Custom Lens.json"));
  // The rotation of -π/2 is saved as 270 degrees, which is -90 + 360.
  EXPECT_EQ(Saved("Custom Lens.json").lens,
            (ProceduralLensGeometry{kLensBent90, 0.16, 0.15, 0.2, 0.15, 270}));
  EXPECT_FALSE(std::filesystem::exists(PathOf("Custom Lens.png")));
}

TEST_F(Builder, AsksBeforeItReplacesAnotherKindOfFile) {
  // With this name, both buttons write to Custom Lens.json.
  Set(builder_, BUILDER_PROJECTOR_NAME, "Custom Lens");
  Press(BUILDER_SAVE_LENS);
  Press(BUILDER_SAVE_LENS);
  // Press clears the prompts first, so this speaks for the second press, which replaced a lens
  // preset with a lens preset.
  EXPECT_TRUE(host::ShownPrompts().empty());

  host::AnswerQuestion(false);
  Press(BUILDER_SAVE_PROJECTOR);
  EXPECT_EQ(Saved("Custom Lens.json").kind, ProceduralPreset::kLens);
  host::AnswerQuestion(true);
  Press(BUILDER_SAVE_PROJECTOR);
  EXPECT_EQ(Saved("Custom Lens.json").kind, ProceduralPreset::kProjector);

  // Here just the picture is in the way, as no Facade.json exists. A refusal must leave its bytes
  // as they are.
  ASSERT_TRUE(host::WriteFile(PathOf("Facade.png"), "a photograph"));
  Set(builder_, BUILDER_PROJECTOR_NAME, "Facade");
  host::AnswerQuestion(false);
  Press(BUILDER_SAVE_PROJECTOR);
  EXPECT_EQ(host::ReadFile(PathOf("Facade.png")), "a photograph");
}

TEST_F(Builder, SaysWhyItDidNotSave) {
  const auto starts = [&](std::int32_t button, const std::string& text) {
    EXPECT_EQ(Press(button).substr(0, text.size()), text);
  };
  host::MakeFail(host::Fault::kFileWrite);
  starts(BUILDER_SAVE_LENS, "The lens preset was not saved: the file could not be written.\n\n" +
                                PathOf("Custom Lens.json") + "\n\nCheck that");
  // A folder with the picture's name blocks the texture, while the preset beside it can still be
  // written.
  std::filesystem::create_directory(PathOf("Custom Projector.png"));
  starts(BUILDER_SAVE_PROJECTOR, "The projector preset was saved, but its texture could not");
  Set(builder_, BUILDER_PROJECTOR_NAME, " . ");
  starts(BUILDER_SAVE_PROJECTOR,
         "The projector preset was not saved: \"Projector Name\" is empty.");
  // This path exists, because the press above wrote the preset, but it is a file and not a folder.
  Set(builder_, BUILDER_SAVE_FOLDER, PathOf("Custom Projector.json"));
  starts(BUILDER_SAVE_LENS, "The lens preset was not saved: the save folder does not exist.");
  Set(builder_, BUILDER_SAVE_FOLDER, "");
  starts(BUILDER_SAVE_LENS, "The lens preset was not saved: no save folder is set.");
  // The half-finished save above must not leave a status that speaks of success either.
  EXPECT_TRUE(Get(builder_, BUILDER_PROJECTOR_STATUS).IsEmpty());
  EXPECT_TRUE(Get(builder_, BUILDER_LENS_STATUS).IsEmpty());
}

}  // namespace
}  // namespace kavel

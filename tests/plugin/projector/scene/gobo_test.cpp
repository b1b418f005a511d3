// The image-carrying light for the Redshift engine, and the images behind it.
#include <filesystem>

#include "host/render/render.h"
#include "host/system/faults.h"
#include "host/system/files.h"
#include "host/system/startup_folder.h"
#include "plugin/projector/scene/gobo_images.h"
#include "plugin/shaders/shaders.h"
#include "tests/plugin/projector/scene/built_scene.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

constexpr char kGoboLight[] = "ProjectionLight Redshift";

// Starts each test with a custom projector that builds real lights. The matrix of 320 x 240 makes
// the diagonal a round 1.25 widths, and tests switch the engine to make the image-carrying light
// appear.
class Gobo : public BuiltScene {
 protected:
  Gobo() {
    UseLights();
    projector_ = &AddCustom();
    // A gobo of 256 pixels, the smallest, would have no preview.
    Edit(*projector_, CUSTOM_MATRIX_WIDTH, 320);
    // The full image is 320 * 1.25 * 1.02 = 408 pixels wide, clearly more than the 256 of a
    // preview.
    Edit(*projector_, CUSTOM_MATRIX_HEIGHT, 240);
  }

  void RenderWith(host::RenderEngine engine) {
    document_->GetActiveRenderData()->SetParameter(host::RDATA_RENDERENGINE, engine);
    Evaluate();
  }
  // Runs what is due now without letting the pause after a change elapse, so that previews can
  // still be seen.
  static void Evaluate() {
    host::EventAdd();
    host::RunUntilIdle();
  }
  // Writes to the shader directly, so the projector has to notice by itself that its card has
  // changed.
  void ChangeCard(std::int32_t grid_step) {
    Set(*SlideCardShader(*projector_), CARD_GRID_STEP, grid_step);
    Evaluate();
  }

  static host::Filename TextureOf(const host::BaseContainer& light) {
    return light.GetContainer(host::REDSHIFT_LIGHT_TEXTURE).GetFilename(host::TEXTURE_PATH_FILE);
  }
  // The light must exist, as its data is read without a check. Tests that expect no light ask
  // Part() instead.
  host::Filename Image() const { return TextureOf(Part(*projector_, kGoboLight)->Data()); }
  int Edge() const { return host::BaseBitmap::Load(Image())->GetWidth(); }
  static bool Exists(const host::Filename& image) { return host::ReadFile(image).has_value(); }

  // The picture's diagonal is 1.25 widths, and the cone 2 % wider.
  static constexpr int kFullEdge = 408;
  host::BaseObject* projector_ = nullptr;
};

TEST_F(Gobo, ReplacesLightAndGateOnlyInThatEnginesRenders) {
  EXPECT_EQ(Part(*projector_, kGoboLight), nullptr);
  RenderWith(host::RENDERENGINE_REDSHIFT);
  const host::BaseObject* gobo = Part(*projector_, kGoboLight);
  ASSERT_NE(gobo, nullptr);
  EXPECT_NEAR(Edge(), kFullEdge, 1);
  // Half the diagonal is 1.25 / 2 widths, and dividing by the throw ratio gives its slope. The
  // factor 1.02 is the margin of the cone.
  EXPECT_NEAR(std::tan(gobo->Data().GetFloat(host::REDSHIFT_LIGHT_CONE_ANGLE) / 2),
              1.02 * 1.25 / 2 / Cone(*projector_).tr, 1e-9);
  EXPECT_EQ(
      host::InExcludeData(gobo->Data().GetData(host::REDSHIFT_LIGHT_EXCLUSION_LIST)).GetObject(0),
      Part(*projector_, "Body (Custom)"));
  // The standard light serves the view and this one the render. Both showing in the same place
  // would light the picture twice.
  EXPECT_EQ(gobo->GetEditorMode(), host::MODE_OFF);
  EXPECT_EQ(Part(*projector_, "ProjectionLight")->GetRenderMode(), host::MODE_OFF);
  EXPECT_EQ(Part(*projector_, "Custom_OpenBox")->GetRenderMode(), host::MODE_OFF);

  EXPECT_EQ(Image().extension(), ".tif");
  // A build for the final render uses another file format than the view, so the two never share a
  // file.
  document_->ExecutePasses({.build_flags = host::kBuildForRender});
  EXPECT_EQ(Image().extension(), ".png");

  RenderWith(host::RENDERENGINE_STANDARD);
  EXPECT_EQ(Part(*projector_, kGoboLight), nullptr);
}

TEST_F(Gobo, ShowsPreviewsUntilTheChangesPause) {
  RenderWith(host::RENDERENGINE_REDSHIFT);
  const host::Filename first = Image();
  // Turning the projector about its axis does not alter the slide, so the same file stays in use.
  Edit(*projector_, PROJECTOR_BANK, 0.2);
  EXPECT_EQ(Image(), first);

  ChangeCard(50);
  EXPECT_EQ(Edge(), 256);
  EXPECT_FALSE(Exists(first));
  host::RunFor(300);
  // A second change after 300 starts the pause anew. The preview is therefore still shown 450
  // later, though 750 have passed since the first change.
  ChangeCard(60);
  const host::Filename preview = Image();
  host::RunFor(450);
  // A rebuild without a changed card must neither replace the preview nor restart the pause. The
  // full image comes within the next 100, that is 550 after the last change.
  projector_->SetDirty(host::DIRTYFLAGS_DATA);
  Evaluate();
  EXPECT_EQ(Image(), preview);

  const int builds = Builds(*projector_);
  host::RunFor(100);
  EXPECT_NEAR(Edge(), kFullEdge, 1);
  // The full image costs exactly one build, and no timer keeps running afterwards.
  EXPECT_EQ(Builds(*projector_), builds + 1);
  EXPECT_EQ(host::GetLoopState().timers, 0u);
}

TEST_F(Gobo, FollowsAnEditedLogo) {
  const ScratchFolder folder;
  const host::Filename logo = folder.Path() / "logo.png";
  const auto save_logo = [&](int edge) {
    EXPECT_TRUE(host::BaseBitmap::Alloc(edge, edge)->Save(logo, host::ImageFormat::kPng));
  };
  save_logo(8);
  Set(*SlideCardShader(*projector_), CARD_IMAGES[1].file, logo);
  RenderWith(host::RENDERENGINE_REDSHIFT);
  // Reads the file from the light that the renderer received, not from the scene, because the
  // render may work with parts of its own.
  const auto rendered = [&] {
    EXPECT_NE(host::RenderPicture(*document_), nullptr);
    return TextureOf(host::GetLastRender().lights.at(0).parameters);
  };
  const host::Filename in_view = Image();
  const host::Filename in_render = rendered();
  // An unchanged logo must give the same file, or each frame of an animation would make a new
  // image.
  EXPECT_EQ(rendered(), in_render);

  save_logo(9);
  EXPECT_NE(rendered(), in_render);
  // The bank alone would keep the image, as the preview test shows. It merely causes a build, in
  // which the edited logo is noticed.
  Edit(*projector_, PROJECTOR_BANK, 0.2);
  EXPECT_NE(Image(), in_view);
}

TEST_F(Gobo, LeavesTheRamDiskWithItsLight) {
  // Lists the file of each gobo light that is built at present, one for each machine of a stack.
  const auto images = [this] {
    std::vector<host::Filename> found;
    for (const host::BaseObject& object : SceneWalk(projector_->GetCache())) {
      if (object.GetName() == kGoboLight) found.push_back(TextureOf(object.Data()));
    }
    return found;
  };
  // Each edit takes the light of at least one machine away.
  const std::function<void()> edits[] = {[this] { Edit(*projector_, STACK_ROWS, 1); },
                                         [this] { Edit(*projector_, STACK_ENABLED, false); },
                                         [this] { Edit(*projector_, DISPLAY_SLIDE, false); },
                                         [this] { RenderWith(host::RENDERENGINE_STANDARD); },
                                         [this] {
                                           projector_->SetDeformMode(false);
                                           Evaluate();
                                         },
                                         [this] {
                                           SetProjectorFlag(projector_, MANAGER_LAMP, false);
                                           Evaluate();
                                         }};
  // Each round first undoes what earlier edits switched off and returns to two machines with an
  // image each.
  for (const auto& edit : edits) {
    Edit(*projector_, DISPLAY_SLIDE, true);
    projector_->SetDeformMode(true);
    SetProjectorFlag(projector_, MANAGER_LAMP, true);
    Edit(*projector_, STACK_ENABLED, true);
    Edit(*projector_, STACK_ROWS, 2);
    RenderWith(host::RENDERENGINE_REDSHIFT);
    const std::vector<host::Filename> before = images();
    EXPECT_EQ(before.size(), 2u);
    edit();
    const std::vector<host::Filename> after = images();
    EXPECT_LT(after.size(), 2u);
    for (const host::Filename& image : before) {
      // An image may remain only while a light still names it. The number printed on failure is
      // the index of the edit.
      EXPECT_EQ(Exists(image), std::ranges::count(after, image) > 0) << &edit - edits;
    }
  }
}

TEST_F(Gobo, LeavesTheRamDiskWithItsDocument) {
  RenderWith(host::RENDERENGINE_REDSHIFT);
  // The path is taken before closing, because afterwards there is no light left to read it from.
  const host::Filename image = Image();
  ASSERT_TRUE(Exists(image));
  host::CloseDocument(document_);
  EXPECT_FALSE(Exists(image));
}

TEST_F(Gobo, LeavesTheStandardLightWhenItCannotBeMade) {
  for (const auto& [fault, type] : {std::pair{host::Fault::kImageSave, host::kAnyType},
                                    {host::Fault::kBitmap, host::kAnyType},
                                    {host::Fault::kAllocation, host::Oredshiftlight}}) {
    // Going back to the standard engine removes the light of the round before, so the next one has
    // to be made under the fault.
    RenderWith(host::RENDERENGINE_STANDARD);
    host::MakeFail(fault, type, host::kAlways);
    RenderWith(host::RENDERENGINE_REDSHIFT);
    // The fault ends before the checks, which then look at what was built while it lasted.
    host::MakeNothingFail();
    EXPECT_EQ(Part(*projector_, kGoboLight), nullptr);
    // The standard light must not be switched off for renders unless its replacement exists, or
    // the picture would be dark.
    EXPECT_EQ(Part(*projector_, "ProjectionLight")->GetRenderMode(), host::MODE_ON);
  }
}

TEST_F(Gobo, TheFirstImageDeletesThoseThatOlderVersionsLeftOnDisk) {
  const ScratchFolder startup;
  std::filesystem::create_directories(startup.Path() / "kavel_gobo/gobo_empty");
  const host::Filename old = startup.Write("kavel_gobo/gobo_render_7.png", "x");
  // These must survive: a file whose name merely contains the pattern, one outside the folder, and
  // a folder whose name fits.
  const host::Filename kept[] = {startup.Write("kavel_gobo/my_gobo_1.png", "x"),
                                 startup.Write("gobo_beside.png", "x"),
                                 startup.Path() / "kavel_gobo/gobo_empty"};
  host::SetStartupWriteFolder(startup.Path());

  RenderWith(host::RENDERENGINE_REDSHIFT);
  EXPECT_FALSE(std::filesystem::exists(old));
  for (const host::Filename& path : kept) EXPECT_TRUE(std::filesystem::exists(path)) << path;

  // The clean-up belongs to the first image alone, so a fitting file that appears later is left in
  // place.
  const host::Filename later = startup.Write("kavel_gobo/gobo_render_8.png", "x");
  ChangeCard(50);
  EXPECT_TRUE(std::filesystem::exists(later));
}

TEST_F(Gobo, RendersKeepThe128ImagesThatWereUsedLastAndAllThatTheyNeed) {
  // Windows beside the card are quick to render.
  const auto image = [&](int index) {
    // Each index moves the window along the card, which makes a different image. Asking for the
    // same index again finds the existing one.
    return MakeGoboImage({.projector = *projector_,
                          .card = *SlideCardShader(*projector_),
                          .mode = GoboMode::kFinalRender,
                          .card_width = 8,
                          .square = {.u0 = 2.0 + index}},
                         nullptr);
  };
  const auto file = [&](int index) -> host::Filename { return image(index)->Path().Utf8(); };
  const host::Filename reused = file(0);
  const host::Filename oldest = file(1);
  // Holding this pointer stands for a render that still needs its image.
  SharedGobo needed = image(2);
  const host::Filename held = file(2);
  // Together with 0, 1 and 2 this makes 128 images, the most that are kept without a user.
  for (int index = 3; index < 128; ++index) image(index);
  // Asking again makes image 0 the last one used, so image 1 is now the first to go.
  EXPECT_EQ(file(0), reused);
  EXPECT_TRUE(Exists(oldest));

  image(128);
  EXPECT_FALSE(Exists(oldest));
  // This pushes out image 2, but its file stays until the pointer above is released.
  image(129);
  EXPECT_TRUE(Exists(held));
  needed.reset();
  EXPECT_FALSE(Exists(held));
  EXPECT_TRUE(Exists(reused));
}

}  // namespace
}  // namespace kavel

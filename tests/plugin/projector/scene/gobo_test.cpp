// The image-carrying light for the Redshift engine, and the images behind it.
#include <filesystem>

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

class Gobo : public BuiltScene {
 protected:
  Gobo() {
    UseLights();
    projector_ = &AddCustom();
    // A gobo of 256 pixels, the smallest, would have no preview.
    Edit(*projector_, CUSTOM_MATRIX_WIDTH, 320);
    Edit(*projector_, CUSTOM_MATRIX_HEIGHT, 240);
  }

  void RenderWith(host::RenderEngine engine) {
    document_->GetActiveRenderData()->SetParameter(host::RDATA_RENDERENGINE, engine);
    Evaluate();
  }
  static void Evaluate() {
    host::EventAdd();
    host::RunUntilIdle();
  }
  void ChangeCard(std::int32_t grid_step) {
    Set(*SlideCardShader(*projector_), CARD_GRID_STEP, grid_step);
    Evaluate();
  }

  host::Filename Image() const {
    host::GeData file;
    Part(*projector_, kGoboLight)
        ->GetParameter({host::REDSHIFT_LIGHT_TEXTURE, host::TEXTURE_PATH_FILE}, file);
    return file.GetFilename();
  }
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
  EXPECT_NEAR(std::tan(gobo->Data().GetFloat(host::REDSHIFT_LIGHT_CONE_ANGLE) / 2),
              1.02 * 1.25 / 2 / Cone(*projector_).tr, 1e-9);
  EXPECT_EQ(
      host::InExcludeData(gobo->Data().GetData(host::REDSHIFT_LIGHT_EXCLUSION_LIST)).GetObject(0),
      Part(*projector_, "Body (Custom)"));
  EXPECT_EQ(gobo->GetEditorMode(), host::MODE_OFF);
  EXPECT_EQ(Part(*projector_, "ProjectionLight")->GetRenderMode(), host::MODE_OFF);
  EXPECT_EQ(Part(*projector_, "Custom_OpenBox")->GetRenderMode(), host::MODE_OFF);

  EXPECT_EQ(Image().extension(), ".tif");
  document_->ExecutePasses({.build_flags = host::kBuildForRender});
  EXPECT_EQ(Image().extension(), ".png");

  RenderWith(host::RENDERENGINE_STANDARD);
  EXPECT_EQ(Part(*projector_, kGoboLight), nullptr);
}

TEST_F(Gobo, ShowsPreviewsUntilTheChangesPause) {
  RenderWith(host::RENDERENGINE_REDSHIFT);
  const host::Filename first = Image();
  Edit(*projector_, PROJECTOR_BANK, 0.2);
  EXPECT_EQ(Image(), first);

  ChangeCard(50);
  EXPECT_EQ(Edge(), 256);
  EXPECT_FALSE(Exists(first));
  host::RunFor(300);
  ChangeCard(60);
  const host::Filename preview = Image();
  host::RunFor(450);
  projector_->SetDirty(host::DIRTYFLAGS_DATA);
  Evaluate();
  EXPECT_EQ(Image(), preview);

  const int builds = Builds(*projector_);
  host::RunFor(100);
  EXPECT_NEAR(Edge(), kFullEdge, 1);
  EXPECT_EQ(Builds(*projector_), builds + 1);
  EXPECT_EQ(host::GetLoopState().timers, 0u);
}

TEST_F(Gobo, LeavesTheStandardLightWhenItCannotBeMade) {
  for (const auto& [fault, type] : {std::pair{host::Fault::kImageSave, host::kAnyType},
                                    {host::Fault::kBitmap, host::kAnyType},
                                    {host::Fault::kAllocation, host::Oredshiftlight}}) {
    RenderWith(host::RENDERENGINE_STANDARD);
    host::MakeFail(fault, type, host::kAlways);
    RenderWith(host::RENDERENGINE_REDSHIFT);
    host::MakeNothingFail();
    EXPECT_EQ(Part(*projector_, kGoboLight), nullptr);
    EXPECT_EQ(Part(*projector_, "ProjectionLight")->GetRenderMode(), host::MODE_ON);
  }
}

TEST_F(Gobo, TheFirstImageDeletesThoseThatOlderVersionsLeftOnDisk) {
  const ScratchFolder startup;
  std::filesystem::create_directories(startup.Path() / "kavel_gobo/gobo_empty");
  const host::Filename old = startup.Write("kavel_gobo/gobo_render_7.png", "x");
  const host::Filename kept[] = {startup.Write("kavel_gobo/my_gobo_1.png", "x"),
                                 startup.Write("gobo_beside.png", "x"),
                                 startup.Path() / "kavel_gobo/gobo_empty"};
  host::SetStartupWriteFolder(startup.Path());

  RenderWith(host::RENDERENGINE_REDSHIFT);
  EXPECT_FALSE(std::filesystem::exists(old));
  for (const host::Filename& path : kept) EXPECT_TRUE(std::filesystem::exists(path)) << path;

  const host::Filename later = startup.Write("kavel_gobo/gobo_render_8.png", "x");
  ChangeCard(50);
  EXPECT_TRUE(std::filesystem::exists(later));
}

TEST_F(Gobo, RendersKeepThe128ImagesThatWereUsedLast) {
  // Windows beside the card are quick to render.
  const auto image = [&](int index) -> host::Filename {
    return GoboImage({.projector = *projector_,
                      .card = *SlideCardShader(*projector_),
                      .mode = GoboMode::kFinalRender,
                      .card_width = 8,
                      .square = {.u0 = 2.0 + index}})
        ->Utf8();
  };
  const host::Filename reused = image(0);
  const host::Filename oldest = image(1);
  for (int index = 2; index < 128; ++index) image(index);
  EXPECT_EQ(image(0), reused);
  EXPECT_TRUE(Exists(oldest));

  image(128);
  EXPECT_FALSE(Exists(oldest));
  EXPECT_TRUE(Exists(reused));
}

}  // namespace
}  // namespace kavel

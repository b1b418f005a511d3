/*
 * Checks the test card shader as a render, a view and the plugin's own functions use it.
 * InitRender takes a snapshot of the settings, Output samples it and FreeRender ends it, while
 * RenderTestPattern, TestPatternGLImage and SampleTestPatternAt work straight from the shader's
 * present container. The tests compare computed line coverage, whole bitmaps and refusals, partly
 * with several threads or with a fault set in the host. A fault stays pending until a call meets
 * it, or for good with kAlways.
 */
#include <atomic>
#include <set>
#include <thread>

#include "host/loop/parallel.h"
#include "host/plugins/description.h"
#include "host/scene/document.h"
#include "host/system/faults.h"
#include "plugin/base/bitmap_pixels.h"
#include "plugin/shaders/card_container.h"
#include "tests/plugin/shaders/shader_fixture.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

using Bytes = std::vector<std::uint8_t>;

class TestPatternTest : public ShaderTest {
 protected:
  TestPatternTest() : ShaderTest(kTestPatternShader) {}

  // A black 1920 x 1080 card with nothing but white grid lines, one of them at x = 460.5.
  void ShowOnlyTheGrid() {
    for (const Param<bool>& shown : {CARD_SHOW_CIRCLES, CARD_SHOW_DIAGONALS, CARD_TITLE.enabled}) {
      Set(Data(), shown, false);
    }
    Set(Data(), CARD_BACKGROUND_COLOUR, {0, 0, 0});
  }
  // A point on the vertical line at x = 460.5, away from the horizontal ones.
  static host::Vector OnGridLine() { return {460.5 / 1920, 290.0 / 1080, 0}; }

  Bytes Render() {
    const auto bitmap = host::BaseBitmap::Alloc(160, 90);
    EXPECT_TRUE(RenderTestPattern(shader_.get(), bitmap.get(), {}));
    return BitmapRgbBytes(*bitmap);
  }
};

TEST_F(TestPatternTest, StartsWithTheDefaultsAndFallsBackToThemWithThreeExceptions) {
  TestCardSettings expected;
  EXPECT_EQ(ReadTestCardSettings(shader_.get()), expected);
  // An empty container has no stored values, and these three settings then differ from those of a
  // new shader.
  expected.greyscale = true;
  expected.titleBlock.text = "";
  for (CardImageEntry& image : expected.imageEntries) image.x = image.y = 0;
  EXPECT_EQ(LoadTestCardSettings(host::BaseContainer()), expected);
}

TEST_F(TestPatternTest, DescribesExactlyTheParametersThatItStores) {
  host::Description description;
  ASSERT_TRUE(description.LoadDescription(kTestPatternShader));
  std::set<std::int32_t> described, stored;
  for (const host::DescriptionEntry& entry : description.Entries()) {
    // Groups only arrange the dialog and store no value.
    if (entry.type != host::ParameterType::kGroup) described.insert(entry.id.id);
  }
  for (const auto& entry : Data().Entries()) stored.insert(entry.id);
  EXPECT_EQ(described, stored);
  EXPECT_EQ(stored.size(), 60u + 3 + 2 * 3 * 6);
}

// The centre of a line of width w has the coverage w / 2 / footprint + 0.5.
TEST_F(TestPatternTest, FiltersByTheDerivativesWithinLimits) {
  ShowOnlyTheGrid();
  Set(Data(), CARD_LINE_WIDTH, 0.5);
  InitRender();
  const host::VolumeData volume;
  const auto rendered = [&](const host::Vector& uv, double du, double dv) {
    return Output({.p = uv, .d = {du, dv, 0}, .vd = &volume}).x;
  };
  // The step of 0.001 is 1.92 card pixels across and 1.08 down, and the footprint is the 1.92:
  // 0.25 / 1.92 + 0.5 is about 0.63.
  EXPECT_NEAR(rendered(OnGridLine(), 0.001, 0.001), 0.25 / 1.92 + 0.5, 1e-9);
  // The next two steps come to 0.0192 and 192 card pixels and are held to the limits of 0.75 and
  // 8.
  EXPECT_NEAR(rendered(OnGridLine(), 0.00001, 0), 0.25 / 0.75 + 0.5, 1e-9);
  EXPECT_NEAR(rendered(OnGridLine(), 0.1, 0), 0.25 / 8 + 0.5, 1e-9);
  // Moving by whole tiles must not change the result, as the card repeats.
  EXPECT_NEAR(rendered(OnGridLine() + host::Vector(1, -2, 0), 0.1, 0), 0.25 / 8 + 0.5, 1e-9);
  // Without volume data the footprint is 2.5 and the line counts as 1 wide instead of 0.5, which
  // gives 0.7.
  EXPECT_NEAR(Output({.p = OnGridLine(), .d = {}}).x, 0.5 / 2.5 + 0.5, 1e-9) << "in a view";
}

TEST_F(TestPatternTest, EstimatesTheFootprintWhenThereAreNoDerivatives) {
  ShowOnlyTheGrid();
  InitRender();
  // A slide with one centimetre per card pixel, seen head-on.
  const std::vector<host::Vector> points = {{0, 0, 0}, {1920, 0, 0}, {1920, 1080, 0}, {0, 1080, 0}};
  const std::vector<host::CPolygon> polygons = {{0, 1, 2, 3}, {0, 1, 2, 4}};
  const auto coverage = [&](std::int32_t polygon, std::optional<double> pixel_size, double du) {
    // The hit is the same point as OnGridLine: the slide's y runs upwards and v downwards, and
    // 1080 - 790 = 290.
    const host::VolumeData volume = {.ray_start = host::Vector(460.5, 790, -50),
                                     .hit = {460.5, 790, 0},
                                     .polygon = polygon,
                                     .points = points,
                                     .polygons = polygons,
                                     .pixel_size = pixel_size};
    return Output({.p = OnGridLine(), .d = {du, 0, 0}, .vd = &volume}).x;
  };
  EXPECT_NEAR(coverage(0, 4, 0), 0.5 / 4 + 0.5, 1e-9);
  // Even tiny derivatives take precedence over the estimate. They end at the least footprint,
  // where 0.5 / 0.75 + 0.5 exceeds 1 and is cut to 1.
  EXPECT_EQ(coverage(0, 4, 1e-9), 1);
  EXPECT_EQ(coverage(0, std::nullopt, 0), 1);
  // Before the list, a polygon whose fourth corner is not among the points, and past the end of
  // the list.
  for (const std::int32_t bad_polygon : {-1, 1, 2}) EXPECT_EQ(coverage(bad_polygon, 4, 0), 1);
}

TEST_F(TestPatternTest, KeepsItsTextsOnlyDuringARender) {
  Set(Data(), CARD_TITLE.text, "█");
  const host::ChannelData inside = {.p = {0.51, 0.46, 0}, .d = {}};
  InitRender();
  // The block darkens the background of 0.25 to 35 percent of it. After FreeRender the card can
  // still be sampled, but its text is gone.
  EXPECT_NEAR(Output(inside).x, 0.25 * 0.35, 1e-9);
  Instance().FreeRender(*shader_);
  EXPECT_EQ(Output(inside).x, 0.25);
}

TEST_F(TestPatternTest, SizesItsViewTextureByTheMaterial) {
  EXPECT_EQ(TestPatternGLImageSize(shader_.get(), 0, false), (CardSize{4096, 2304}));
  const auto material = host::BaseMaterial::Alloc(host::Mmaterial);
  // The material now owns the shader and shader_ is null, so the test goes on with the returned
  // pointer.
  const host::BaseShader* shader = material->InsertShader(std::move(shader_));
  const std::pair<std::int32_t, CardSize> cases[] = {
      {9, {512, 288}}, {1, {1920, 1080}}, {5, {4096, 2304}}, {15, {4096, 2304}}};
  // The sizes keep the card's shape of 1920 x 1080: a width of 512 gives 512 * 1080 / 1920 = 288.
  for (const auto& [code, size] : cases) {
    material->GetDataInstance()->SetData(host::MATERIAL_PREVIEW_SIZE, code);
    EXPECT_EQ(TestPatternGLImageSize(shader, 12, false), size) << code;
  }
}

TEST_F(TestPatternTest, RendersTheSameBytesOnAnyNumberOfWorkers) {
  host::SetWorkerCount(1);
  const Bytes alone = Render();
  host::SetWorkerCount(8);
  EXPECT_EQ(Render(), alone);
  // If the parallel loop cannot run, the picture must still be finished, with the same bytes.
  host::MakeFail(host::Fault::kParallelLoop);
  EXPECT_EQ(Render(), alone);
  host::SetWorkerCount(0);
}

TEST_F(TestPatternTest, LeavesTheBitmapUntouchedWhenItIsStopped) {
  struct StopsLater : host::BaseThread {
    // Lets two questions pass and stops from the third on, so the work has already begun. The
    // counter is atomic because several workers may ask at once.
    bool TestBreak() override { return ++asked >= 3; }
    std::atomic<int> asked = 0;
  } thread;
  const auto bitmap = host::BaseBitmap::Alloc(8, 64);
  EXPECT_FALSE(Instance().InitGLImage(*shader_, nullptr, &thread, *bitmap, true));
  // A new bitmap is black and the card's background is not, so a single written row would show up
  // here.
  EXPECT_EQ(BitmapRgbBytes(*bitmap), Bytes(8 * 64 * 3));
}

TEST_F(TestPatternTest, RefusesOtherShadersAndMissingContainers) {
  const auto other = host::BaseShader::Alloc(kProjectorTextureShader);
  const auto bitmap = host::BaseBitmap::Alloc(4, 4);
  // Reading the settings needs just a container, of whatever shader; the functions below also
  // insist on the right type.
  EXPECT_TRUE(ReadTestCardSettings(other.get()));
  EXPECT_FALSE(RenderTestPattern(shader_.get(), nullptr, {}));
  host::MakeFail(host::Fault::kContainer, kTestPatternShader, host::kAlways);
  // Three different reasons to refuse: the wrong type, no container and no shader. The cast gives
  // the list one common element type.
  for (host::BaseShader* shader : {other.get(), shader_.get(), (host::BaseShader*)nullptr}) {
    EXPECT_FALSE(RenderTestPattern(shader, bitmap.get(), {}));
    EXPECT_FALSE(TestPatternGLImage(shader, bitmap.get(), true));
    EXPECT_FALSE(TestPatternGLImageSize(shader, 9, false));
    EXPECT_FALSE(ReadTestCardLayout(shader));
    EXPECT_FALSE(SampleTestPatternAt(shader, {}, false));
  }
  EXPECT_EQ(BitmapRgbBytes(*bitmap), Bytes(4 * 4 * 3));
  EXPECT_FALSE(ReadTestCardSettings(shader_.get()));
  EXPECT_EQ(Instance().InitRender(*shader_, {}), host::InitRenderResult::kFailed);
  EXPECT_EQ(host::BaseShader::Alloc(kTestPatternShader), nullptr);
}

TEST_F(TestPatternTest, FindsImagesBesideItsDocumentAndSkipsDamagedOnes) {
  const ScratchFolder folder;
  const auto logo = host::BaseBitmap::Alloc(1, 1);
  logo->SetPixel(0, 0, {255, 0, 0});
  ASSERT_TRUE(logo->Save(folder.Path() / "logo.png", host::ImageFormat::kPng));
  // Only the first half of the eight-byte PNG signature, so the file is found but cannot be
  // decoded.
  folder.Write("damaged.png", "\x89PNG");
  Set(Data(), CARD_IMAGES[0].file, "logo.png");
  Set(Data(), CARD_IMAGES[1].file, "damaged.png");
  ShowOnlyTheGrid();
  // The centres of the two 230.4-pixel squares.
  const CardPoint points[] = {{67.584 + 115.2, 50.976 + 115.2}, {1622.016 + 115.2, 166.176}};
  // The shader is in no document yet, so a bare file name leads nowhere and both squares stay
  // black.
  EXPECT_EQ(SampleTestPatternAt(shader_.get(), points, false), std::vector<Rgb>(2));

  const auto document = host::BaseDocument::Alloc();
  // Saving gives the document its folder, beside which "logo.png" can then be found.
  ASSERT_TRUE(host::SaveDocument(*document, folder.Path() / "scene"));
  const host::BaseShader* shader =
      document->InsertMaterial(host::BaseMaterial::Alloc(host::Mmaterial))
          ->InsertShader(std::move(shader_));
  const std::vector<Rgb> colours = SampleTestPatternAt(shader, points, false).value();
  EXPECT_NEAR(colours[0].r, 1, 1e-9);
  EXPECT_EQ(colours[1], Rgb());
}

TEST_F(TestPatternTest, EditsAndGobosDoNotDisturbARunningRender) {
  InitRender();
  const host::ChannelData in_title = {.p = {0.06, 0.5, 0}, .d = {}};
  const host::Vector before = Output(in_title);
  // At the end of the test the thread's destructor asks it to stop and joins it. A failed ASSERT
  // returns from the lambda and so ends the loop.
  const std::jthread render([&](std::stop_token stop) {
    while (!stop.stop_requested()) ASSERT_EQ(Output(in_title), before);
  });
  for (int width = 100; width < 110; ++width) {
    Set(Data(), CARD_WIDTH, width);
    Set(Data(), CARD_INVERT, true);
    Render();
    EXPECT_TRUE(TestPatternGLImage(shader_.get(), host::BaseBitmap::Alloc(8, 8).get(), false));
  }
}

TEST_F(TestPatternTest, SurvivesAbsurdSizes) {
  constexpr std::int32_t kHuge = 2'000'000'000;
  // Twice kHuge no longer fits into 32 bits, so sizes must not be added or multiplied as they are.
  // Each render must still differ from an all-black picture.
  for (const CardSize size : {CardSize{0, 0}, {-5, kHuge}, {kHuge, 100}, {kHuge, kHuge}}) {
    Set(Data(), CARD_WIDTH, size.width);
    Set(Data(), CARD_HEIGHT, size.height);
    EXPECT_NE(Render(), Bytes(160 * 90 * 3));
  }
  // The container still holds the last case, whose view texture is cut to 16384 on both sides.
  EXPECT_EQ(TestPatternGLImageSize(shader_.get(), 14, true), (CardSize{16384, 16384}));
}

}  // namespace
}  // namespace kavel

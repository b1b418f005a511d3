// The test card on a slide in front of a spot, rendered by the host.
#include <atomic>
#include <thread>

#include "plugin/base/bitmap_pixels.h"
#include "plugin/shaders/shaders.h"
#include "tests/host/render/render_fixture.h"

namespace kavel {
namespace {

// One card pixel lands on one pixel of the picture.
class ProjectedCardTest : public host::RenderTest {
 protected:
  // The shader type must be registered before the card can be allocated. The card has as many
  // pixels across as the picture and is half as high.
  ProjectedCardTest() {
    EXPECT_TRUE(RegisterTestPatternShader());
    AddProjector();
    host::BaseMaterial* slide = document_->GetFirstMaterial();
    card_ = slide->InsertShader(host::BaseShader::Alloc(kTestPatternShader));
    slide->SetParameter(host::MATERIAL_TRANSPARENCY_SHADER, host::BaseLink(card_));
    Set(*card_, CARD_WIDTH, kPicture.Width());
    Set(*card_, CARD_HEIGHT, kPicture.Width() / 2);
    Set(*card_, CARD_ARROW_HEIGHT, 4);
  }

  // Owned by the slide's material, which took it over in InsertShader.
  host::BaseShader* card_;
};

TEST_F(ProjectedCardTest, LandsUprightAndUnmirrored) {
  Set(*card_, CARD_BACKGROUND_COLOUR, {0, 0, 1});
  // Without soft style and outline the block is one solid green, so a blue value of 0 identifies
  // it against the blue background.
  Set(*card_, CARD_SOFT_TEXT_STYLE, false);
  Set(*card_, CARD_TEXT_OUTLINE_WIDTH, 0);
  Set(*card_, CARD_TEXT_FILL_COLOUR, {0, 1, 0});
  Set(*card_, CARD_TITLE.text, "█");
  Set(*card_, CARD_TITLE.size, 0.4);
  Set(*card_, CARD_TITLE.x, 0.2);
  Set(*card_, CARD_TITLE.y, 0.1);
  const host::BaseBitmap& picture = Rendered();
  EXPECT_EQ(RectangleOf(picture, host::IsLit), kPicture);
  const auto is_title = [&](int x, int y) {
    return picture.GetPixel(kPicture.left + x, kPicture.top + y).b == 0;
  };
  EXPECT_TRUE(is_title(23, 14));
  // The mirror images of the first point in a picture of 100 x 50: 99 - 23 = 76 across and 49 - 14
  // = 35 down. A flipped card would put the title there.
  EXPECT_FALSE(is_title(76, 14));
  EXPECT_FALSE(is_title(23, 35));
}

TEST_F(ProjectedCardTest, RendersTheSameOnEightWorkersWhileTheOriginalIsEdited) {
  host::SetWorkerCount(1);
  const std::vector<std::uint8_t> expected = BitmapRgbBytes(Rendered());
  host::SetWorkerCount(8);
  // Cloned before the first edit, so the clone must still give the expected bytes while the loop
  // below changes the original's title and renders it.
  const host::Owned<host::BaseDocument> clone = document_->GetClone();
  std::atomic<bool> done = false;
  std::jthread render([&] {
    EXPECT_EQ(RenderDocument(*clone, settings_, *picture_), host::RenderResult::kOk);
    done = true;
  });
  const auto gobo = host::BaseBitmap::Alloc(32, 32);
  for (int edit = 0; !done; ++edit) {
    Set(*card_, CARD_TITLE.text, host::String::FromInt(edit));
    EXPECT_TRUE(RenderTestPattern(card_, gobo.get(), {}));
  }
  // The picture may be read only after the thread has finished writing it.
  render.join();
  EXPECT_EQ(BitmapRgbBytes(*picture_), expected);
}

}  // namespace
}  // namespace kavel

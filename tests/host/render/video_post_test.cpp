// Video posts in a render, and render settings in copies and files.
#include "host/pictures/gradient.h"
#include "tests/host/render/render_fixture.h"
#include "tests/support/scratch_folder.h"

namespace host {
namespace {

constexpr std::int32_t kPost = 1900202;
constexpr std::int32_t POST_GRADIENT = 2001;

class Post : public VideoPostData {
 public:
  std::int32_t GetRenderInfo(const BaseVideoPost&) const override { return info; }
  bool RenderEngineCheck(const BaseVideoPost&, std::int32_t engine) const override {
    return engine != RENDERENGINE_PREVIEW;
  }
  // Logs the stage number after + for an opening call or - for a closing one, and adds ! once the
  // render carries an error. The work runs only at the closing call of kRender, and its result is
  // then the post's result.
  RenderResult Execute(BaseVideoPost&, const VideoPostStruct& call) override {
    calls += (call.open ? "+" : "-") + std::to_string(static_cast<int>(call.call));
    if (call.error != RenderResult::kOk) calls += "!";
    return call.call == VideoPostCall::kRender && !call.open && work ? work(call)
                                                                     : RenderResult::kOk;
  }

  std::int32_t info = kKeepFragments;
  std::function<RenderResult(const VideoPostStruct&)> work;
  std::string calls;
};

class VideoPostTest : public RenderTest {
 protected:
  VideoPostTest() {
    RegisterVideoPostPlugin({.id = kPost, .allocate = [] { return std::make_unique<Post>(); }});
  }
  // The cast holds because kPost allocates a Post. The document keeps the node, so the reference
  // is good only as long as the node stays there.
  Post& AddPost() {
    BaseVideoPost* node =
        document_->GetActiveRenderData()->InsertVideoPost(BaseVideoPost::Alloc(kPost));
    return static_cast<Post&>(*node->GetNodeData());
  }
};

TEST_F(VideoPostTest, RunsWhenEnabledAndItsFailureIsTheRenders) {
  // The post added last runs first. Its failure at the closing call of kRender therefore reaches
  // the other post as an error already set, from -4! onwards.
  Post& second = AddPost();
  Post& first = AddPost();
  first.work = [](const VideoPostStruct&) { return RenderResult::kOutOfMemory; };
  EXPECT_EQ(Render(), RenderResult::kOutOfMemory);
  EXPECT_EQ(second.calls, "+1+2+3+4-4!-3!-2!-1!");
  first.GetNode()->SetBit(BIT_VPDISABLED);
  EXPECT_EQ(Render(), RenderResult::kOk);
  first.GetNode()->DelBit(BIT_VPDISABLED);
  // RenderEngineCheck turns the preview engine down, so the work that would fail does not run.
  settings_.SetData(RDATA_RENDERENGINE, RENDERENGINE_PREVIEW);
  EXPECT_EQ(Render(), RenderResult::kOk);
}

TEST_F(VideoPostTest, HearsOfAStopAndTheFinishedRowsStay) {
  const Post& post = AddPost();
  MakeFail(Fault::kRenderBreak, 10);
  EXPECT_EQ(Render(), RenderResult::kUserBreak);
  EXPECT_EQ(post.calls, "+1+2+3+4-4!-3!-2!-1!");
  // Ten rows are finished before the stop, 0 to 9. The region's bounds include its last column and
  // row.
  EXPECT_EQ(RectangleOf(*picture_, IsLit), (PixelRegion{0, 0, 199, 9}));
}

TEST_F(VideoPostTest, PaintsLinearValuesOverThePicture) {
  document_->Data().SetData(DOCUMENT_COLOR_MANAGEMENT, 1);
  AddPost().work = [](const VideoPostStruct& call) {
    EXPECT_TRUE(call.linear_workflow);
    std::vector<float> line = call.rgba->AllocLine(2);
    // Two pixels from column 199 would reach column 200, past the edge of the picture.
    EXPECT_FALSE(call.rgba->GetLine(199, 50, line));
    EXPECT_TRUE(call.rgba->GetLine(100, 50, line));
    // The index skips one whole pixel, so this scales the red of column 101. Linear 0.2 encodes to
    // 1.055 * 0.2^(1 / 2.4) - 0.055 = 0.4845, and 255 times that rounds to 124.
    line[call.rgba->GetChannels()] *= 0.2f;
    EXPECT_TRUE(call.rgba->SetLine(100, 50, line));
    return RenderResult::kOk;
  };
  EXPECT_EQ(Rendered().GetPixel(100, 50), (Rgb8{255, 255, 255}));
  EXPECT_EQ(picture_->GetPixel(101, 50), (Rgb8{124, 255, 255}));
}

TEST_F(VideoPostTest, GetsAFragmentForEverySampleThatHits) {
  wall_->SetRelPos({-1495, 0, 1000});  // ends in the middle of column 100
  FragmentRow row;
  Post& post = AddPost();
  post.work = [&row](const VideoPostStruct& call) {
    EXPECT_EQ(call.volume->GetRegion(), (PixelRegion{90, 0, 199, 60}));
    // Kept outside the call so that the test can check it after the render. It covers columns 99
    // to 101 of row 49.
    row = call.volume->GetFragments(99, 49, 3);
    return RenderResult::kOk;
  };
  // The region sticks out of the picture on two sides and is cut to rows from 0 and columns up to
  // 199.
  const RenderOptions part = {.region = PixelRegion{90, -5, 300, 60}};
  ASSERT_EQ(Render(part), RenderResult::kOk);
  ASSERT_EQ(row.At(0).size(), 1u);
  EXPECT_EQ(row.At(0)[0].weight, 256);
  EXPECT_LT(Length(row.At(0)[0].position - Vector(-5, 5, 1000)), 1e-9);

  settings_.SetData(RDATA_ANTIALIASING, ANTIALIASING_BEST);
  ASSERT_EQ(Render(part), RenderResult::kOk);
  // The entries are running ends: column 99 has four fragments, column 100 has 6 - 4 = 2 because
  // the wall covers its left half, and column 101 has none. Each of the four samples weighs 256 /
  // 4 = 64, and two hits out of four give the grey of 127.
  EXPECT_EQ(row.ends, (std::vector<std::size_t>{4, 6, 6}));
  EXPECT_EQ(row.At(1)[0].weight, 64);
  EXPECT_EQ(picture_->GetPixel(100, 49), (Rgb8{127, 127, 127}));

  // Without kKeepFragments the row comes back empty, although the wall still covers column 99.
  post.info = 0;
  ASSERT_EQ(Render(part), RenderResult::kOk);
  EXPECT_TRUE(row.At(0).empty());
}

TEST_F(VideoPostTest, SettingsPostsAndGradientsSurviveClonesAndFiles) {
  RenderData* first = document_->GetActiveRenderData();
  RenderData* second = document_->InsertRenderData(RenderData::Alloc(), first);
  second->SetParameter(RDATA_XRES, 640);
  // Has to come before AddPost, which inserts into the active render data.
  document_->SetActiveRenderData(second);
  const std::unique_ptr<Gradient> gradient = Gradient::Alloc();
  gradient->mode = GradientMode::kAlpha;
  gradient->knots = {{{1, 0, 0}, 0.5, 0.25, 0.3, 2}, {.position = 1}};
  BaseList2D& post = *AddPost().GetNode();
  post.SetParameter(POST_GRADIENT, gradient->ToData());
  post.SetBit(BIT_VPDISABLED);

  const kavel::ScratchFolder folder;
  ASSERT_TRUE(SaveDocument(*document_, folder.Path() / "scene"));
  // The clone and the loaded file go through the same checks. The list keeps both documents alive
  // until the loop ends.
  for (const Owned<BaseDocument>& copy :
       {document_->GetClone(), LoadDocument(folder.Path() / "scene")}) {
    const RenderData* active = copy->GetActiveRenderData();
    ASSERT_EQ(active, copy->GetFirstRenderData()->GetNext());
    EXPECT_EQ(active->GetNext(), nullptr);
    EXPECT_EQ(active->Data().GetInt32(RDATA_XRES), 640);
    const BaseVideoPost* copied = active->GetFirstVideoPost();
    // The post has to belong to the copy, not to the document it was copied from.
    EXPECT_EQ(copied->GetDocument(), copy.get());
    EXPECT_TRUE(copied->GetBit(BIT_VPDISABLED));
    const auto read = Gradient::FromData(copied->Data().GetData(POST_GRADIENT));
    EXPECT_EQ(read->mode, GradientMode::kAlpha);
    EXPECT_EQ(read->knots, gradient->knots);
  }
  EXPECT_EQ(Gradient::FromData(1.0), nullptr);
}

}  // namespace
}  // namespace host

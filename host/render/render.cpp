/*
 * Renders a document's picture row by row into a bitmap. RenderDocument checks its input,
 * evaluates the document, records what it was given and hands over to RenderView, which builds the
 * scene, tracer and frame. Frame samples the pixels, spreading each row over tasks, while
 * RenderRows goes from row to row on the calling thread. Rows are encoded straight into the
 * bitmap, or go through a float buffer first when there are video posts to work on them. The
 * record of the last render is shared by all threads and guarded by a mutex.
 */
#include "host/render/render.h"

#include <algorithm>
#include <functional>
#include <mutex>
#include <new>

#include "host/loop/parallel.h"
#include "host/plugins/object_data.h"
#include "host/render/tracer.h"
#include "host/render/video_posts.h"
#include "host/system/faults.h"
#include "host/viewport/view.h"

namespace host {
namespace {

constexpr int kRgba = 4;
// The pixels of a row that a worker takes at a time.
constexpr int kPixelsPerTask = 32;

// Where a pixel is sampled, from its top left corner.
struct SamplePlace {
  double x;
  double y;
};
constexpr SamplePlace kCentre[] = {{0.5, 0.5}};
// The centres of the four quarters of a pixel, so the samples stay evenly spaced across
// neighbouring pixels too.
constexpr SamplePlace kTwoByTwo[] = {{0.25, 0.25}, {0.75, 0.25}, {0.25, 0.75}, {0.75, 0.75}};

std::mutex last_render_mutex;
RenderRecord last_render;

void Record(const BaseDraw& view, const BaseContainer& settings, std::int32_t flags) {
  RenderRecord record = {settings, flags, view.GetCameraMatrix(), {}};
  for (const BaseObject* light : CollectShownScene(view.GetDocument(), Audience::kRender).lights) {
    record.lights.push_back({light->GetMg(), light->Data()});
  }
  // The record is put together before the lock is taken, so the mutex is held only for the move.
  std::lock_guard lock(last_render_mutex);
  last_render = std::move(record);
}

// The samples of one picture. Fragments are traced again on request, which takes far less memory
// than keeping them.
class Frame final : public RenderVolume {
 public:
  Frame(const Tracer& tracer, const PixelRegion& region, std::int32_t anti_aliasing,
        bool has_fragments)
      : tracer_(tracer), region_(region), has_fragments_(has_fragments) {
    if (anti_aliasing >= ANTIALIASING_BEST) places_ = kTwoByTwo;
  }

  PixelRegion GetRegion() const override { return region_; }

  FragmentRow GetFragments(int x, int y, int count) const override {
    FragmentRow row;
    if (!has_fragments_ || y < region_.top || y > region_.bottom) return row;
    const auto weight = static_cast<std::int16_t>(kFullCoverage / places_.size());
    for (int column = x; column - x < count && column <= region_.right; ++column) {
      // Columns left of the region get no samples but still an entry in `ends`, which keeps entry
      // i belonging to pixel x + i. With x 8 and a region from 10, the first two entries are 0.
      // Columns right of the region get no entry.
      for (const SamplePlace& place : column < region_.left ? places_.first(0) : places_) {
        const std::optional<Sighting> seen = tracer_.Look(column + place.x, y + place.y);
        if (seen) row.fragments.push_back({seen->Position(), weight});
      }
      row.ends.push_back(row.fragments.size());
    }
    return row;
  }

  // `line` has room for the width of the region.
  void RenderRow(int y, std::span<float> line) const {
    // Rounds up so that the last pixels get a task: 100 pixels make 4 tasks, the last with 4
    // pixels. Tasks write separate parts of `line` and so need no lock.
    ForEachIndex((region_.Width() + kPixelsPerTask - 1) / kPixelsPerTask, [&](int task) {
      const int first = region_.left + task * kPixelsPerTask;
      const int last = std::min(first + kPixelsPerTask - 1, region_.right);
      for (int x = first; x <= last; ++x) RenderPixel(x, y, &line[kRgba * (x - region_.left)]);
    });
  }

 private:
  void RenderPixel(int x, int y, float* rgba) const {
    const double share = 1.0 / static_cast<double>(places_.size());
    Vector colour;
    double alpha = 0;
    for (const SamplePlace& place : places_) {
      const std::optional<Sighting> seen = tracer_.Look(x + place.x, y + place.y);
      // A miss adds neither colour nor alpha, so the colour is already multiplied by coverage:
      // with one hit out of four samples both carry a quarter.
      if (!seen) continue;
      colour += tracer_.Shade(*seen) * share;
      alpha += share;
    }
    for (int i = 0; i < 3; ++i) rgba[i] = static_cast<float>(colour[i]);
    rgba[3] = static_cast<float>(alpha);
  }

  const Tracer& tracer_;
  PixelRegion region_;
  bool has_fragments_;
  std::span<const SamplePlace> places_ = kCentre;
};

// Clips the wanted region to the bitmap, bounds inclusive: columns 600 to 700 of a bitmap 640 wide
// become 600 to 639. A region wholly outside comes out with right < left or bottom < top, which
// must be ruled out before a Frame renders it.
PixelRegion RegionOf(const BaseBitmap& bitmap, const RenderOptions& options) {
  const PixelRegion whole = {0, 0, bitmap.GetWidth() - 1, bitmap.GetHeight() - 1};
  const PixelRegion wanted = options.region.value_or(whole);
  return {std::max(wanted.left, 0), std::max(wanted.top, 0), std::min(wanted.right, whole.right),
          std::min(wanted.bottom, whole.bottom)};
}

// Passes each finished row to `store`. Returns false when it was stopped.
bool RenderRows(const Frame& frame, BaseThread* thread,
                const std::function<void(int y, std::span<const float> line)>& store) {
  const PixelRegion region = frame.GetRegion();
  // One buffer serves every row, so `store` must copy what it wants to keep.
  std::vector<float> line(kRgba * region.Width());
  for (int y = region.top; y <= region.bottom; ++y) {
    if (AsksToStop(thread) || FailsNow(Fault::kRenderBreak, y)) return false;
    frame.RenderRow(y, line);
    store(y, line);
  }
  return true;
}

// Encodes the rows of a region into the bitmap.
struct Output {
  BaseBitmap& bitmap;
  int left;
  const ColourCoding& coding;

  void operator()(int y, std::span<const float> line) const {
    int x = left;
    for (std::size_t i = 0; i < line.size(); i += kRgba) {
      bitmap.SetPixel(x++, y, coding.Encode(Vector(line[i], line[i + 1], line[i + 2])));
    }
  }
};

// Keeps the whole picture in floats until the video posts are done with it.
RenderResult RenderWithPosts(BaseDocument& document, const Frame& frame, const VideoPosts& posts,
                             BaseThread* thread, const Output& output) {
  const PixelRegion region = frame.GetRegion();
  // As large as the whole bitmap, so rows keep their bitmap coordinates even when only a region is
  // rendered.
  VPBuffer buffer(output.bitmap.GetWidth(), output.bitmap.GetHeight(), kRgba);
  VideoPostStruct call = {.thread = thread,
                          .document = &document,
                          .rgba = &buffer,
                          .volume = &frame,
                          .linear_workflow = document.IsLinearWorkflow()};
  int rows_done = 0;
  const auto store = [&](int y, std::span<const float> line) {
    if (buffer.SetLine(region.left, y, line)) ++rows_done;
  };
  posts.Open(call);
  // An error from Open skips the tracing but not Close.
  if (call.error == RenderResult::kOk && !RenderRows(frame, thread, store)) {
    call.error = RenderResult::kUserBreak;
  }
  posts.Close(call);

  std::vector<float> line(kRgba * region.Width());
  // Rows were stored from the top, so a stop after 3 rows of a region starting at 10 outputs rows
  // 10 to 12 and leaves the rest of the bitmap alone.
  for (int y = region.top; y < region.top + rows_done; ++y) {
    if (buffer.GetLine(region.left, y, line)) output(y, line);
  }
  // A video post that is stopped half-way reports no error itself.
  const bool stopped = call.error == RenderResult::kOk && AsksToStop(thread);
  return stopped ? RenderResult::kUserBreak : call.error;
}

RenderResult RenderView(const BaseDraw& view, const BaseContainer& settings, BaseBitmap& bitmap,
                        const RenderOptions& options) {
  BaseDocument& document = view.GetDocument();
  const std::int32_t engine = settings.GetInt32(RDATA_RENDERENGINE);
  // Declared before the scene, which keeps a reference to it; likewise the tracer comes before the
  // frame that refers to it.
  RenderTextures textures(document);
  const auto scene = RenderScene::Build(document, Audience::kRender, engine, textures);
  if (scene == nullptr) return RenderResult::kOutOfMemory;

  // Spans the whole bitmap and not the region, so a partial render shows the same pixels as a full
  // one.
  const Projection projection = view.GetProjection({0, 0, bitmap.GetWidth(), bitmap.GetHeight()});
  const Tracer tracer(*scene, projection, NearClippingOf(view.GetUsedCamera()), Audience::kRender);
  const VideoPosts posts(document, engine);
  const Frame frame(tracer, RegionOf(bitmap, options), settings.GetInt32(RDATA_ANTIALIASING),
                    posts.WantFragments());
  const Output output = {bitmap, frame.GetRegion().left,
                         ColourCoding::Get(document.IsLinearWorkflow())};
  if (!posts.IsEmpty()) return RenderWithPosts(document, frame, posts, options.thread, output);
  return RenderRows(frame, options.thread, output) ? RenderResult::kOk : RenderResult::kUserBreak;
}

}  // namespace

RenderResult RenderDocument(BaseDocument& document, const BaseContainer& settings,
                            BaseBitmap& bitmap, const RenderOptions& options) {
  if (const std::optional<std::int32_t> code = FailingType(Fault::kRender)) {
    return *code == kAnyType ? RenderResult::kFailed : static_cast<RenderResult>(*code);
  }
  const BaseDraw* view = document.GetRenderBaseDraw();
  const PixelRegion region = RegionOf(bitmap, options);
  // Checked before the document is evaluated, so a refused call leaves its caches and the last
  // record alone. A size missing from the settings counts as a match.
  if (view == nullptr || region.left > region.right || region.top > region.bottom ||
      settings.GetInt32(RDATA_XRES, bitmap.GetWidth()) != bitmap.GetWidth() ||
      settings.GetInt32(RDATA_YRES, bitmap.GetHeight()) != bitmap.GetHeight()) {
    return RenderResult::kFailed;
  }
  try {
    // Comes first, as the record and the scene both read the evaluated objects.
    document.ExecutePasses({.build_flags = kBuildForRender});
    Record(*view, settings, options.flags);
    return RenderView(*view, settings, bitmap, options);
  } catch (const std::bad_alloc&) {
    return RenderResult::kOutOfMemory;
  }
}

std::unique_ptr<BaseBitmap> RenderPicture(const BaseDocument& document,
                                          const RenderOptions& options) {
  const Owned<BaseDocument> clone = document.GetClone();
  if (clone == nullptr || clone->GetActiveRenderData() == nullptr) return nullptr;
  const BaseContainer settings = clone->GetActiveRenderData()->Data();
  auto bitmap = BaseBitmap::Alloc(settings.GetInt32(RDATA_XRES), settings.GetInt32(RDATA_YRES));
  if (bitmap == nullptr) return nullptr;
  const RenderResult result = RenderDocument(*clone, settings, *bitmap, options);
  // Rows finished before a stop are discarded with the bitmap.
  return result == RenderResult::kOk ? std::move(bitmap) : nullptr;
}

RenderRecord GetLastRender() {
  std::lock_guard lock(last_render_mutex);
  return last_render;
}

}  // namespace host

#include "host/render/render.h"

#include <algorithm>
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
constexpr SamplePlace kTwoByTwo[] = {{0.25, 0.25}, {0.75, 0.25}, {0.25, 0.75}, {0.75, 0.75}};

std::mutex last_render_mutex;
RenderRecord last_render;

void Record(const BaseDraw& view, const BaseContainer& settings, std::int32_t flags) {
  RenderRecord record = {settings, flags, view.GetCameraMatrix(), {}};
  for (const BaseObject* light : CollectShownScene(view.GetDocument(), Audience::kRender).lights) {
    record.lights.push_back({light->GetMg(), light->Data()});
  }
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
      for (const SamplePlace& place : column < region_.left ? places_.first(0) : places_) {
        const std::optional<Sighting> seen = tracer_.Look(column + place.x, y + place.y);
        if (seen) row.fragments.push_back({seen->Position(), weight});
      }
      row.ends.push_back(row.fragments.size());
    }
    return row;
  }

  void RenderRow(int y, VPBuffer& buffer) const {
    ForEachIndex((region_.Width() + kPixelsPerTask - 1) / kPixelsPerTask, [&](int task) {
      const int first = region_.left + task * kPixelsPerTask;
      const int last = std::min(first + kPixelsPerTask - 1, region_.right);
      for (int x = first; x <= last; ++x) RenderPixel(x, y, buffer.Pixel(x, y));
    });
  }

 private:
  void RenderPixel(int x, int y, float* rgba) const {
    const double share = 1.0 / static_cast<double>(places_.size());
    Vector colour;
    double alpha = 0;
    for (const SamplePlace& place : places_) {
      const std::optional<Sighting> seen = tracer_.Look(x + place.x, y + place.y);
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

PixelRegion RegionOf(const BaseBitmap& bitmap, const RenderOptions& options) {
  const PixelRegion whole = {0, 0, bitmap.GetWidth() - 1, bitmap.GetHeight() - 1};
  const PixelRegion wanted = options.region.value_or(whole);
  return {std::max(wanted.left, 0), std::max(wanted.top, 0), std::min(wanted.right, whole.right),
          std::min(wanted.bottom, whole.bottom)};
}

// Returns the part of the frame that was rendered before `call.error` was set.
PixelRegion RenderRows(const Frame& frame, VideoPostStruct& call) {
  PixelRegion done = frame.GetRegion();
  done.bottom = done.top - 1;
  while (done.bottom < frame.GetRegion().bottom && call.error == RenderResult::kOk) {
    if (AsksToStop(call.thread) || FailsNow(Fault::kRenderBreak, done.bottom + 1)) {
      call.error = RenderResult::kUserBreak;
    } else {
      frame.RenderRow(++done.bottom, *call.rgba);
    }
  }
  return done;
}

void Encode(VPBuffer& buffer, const PixelRegion& region, bool linear_workflow, BaseBitmap& bitmap) {
  const ColourCoding& coding = ColourCoding::Get(linear_workflow);
  for (int y = region.top; y <= region.bottom; ++y) {
    for (int x = region.left; x <= region.right; ++x) {
      const float* rgba = buffer.Pixel(x, y);
      bitmap.SetPixel(x, y, coding.Encode(Vector(rgba[0], rgba[1], rgba[2])));
    }
  }
}

RenderResult RenderView(const BaseDraw& view, const BaseContainer& settings, BaseBitmap& bitmap,
                        const RenderOptions& options) {
  BaseDocument& document = view.GetDocument();
  const std::int32_t engine = settings.GetInt32(RDATA_RENDERENGINE);
  RenderTextures textures(document);
  const auto scene = RenderScene::Build(document, Audience::kRender, engine, textures);
  if (scene == nullptr) return RenderResult::kOutOfMemory;

  const Projection projection = view.GetProjection({0, 0, bitmap.GetWidth(), bitmap.GetHeight()});
  const Tracer tracer(*scene, projection, NearClippingOf(view.GetUsedCamera()), Audience::kRender);
  const VideoPosts posts(document, engine);
  const Frame frame(tracer, RegionOf(bitmap, options), settings.GetInt32(RDATA_ANTIALIASING),
                    posts.WantFragments());
  VPBuffer buffer(bitmap.GetWidth(), bitmap.GetHeight(), kRgba);
  VideoPostStruct call = {.thread = options.thread,
                          .document = &document,
                          .rgba = &buffer,
                          .volume = &frame,
                          .linear_workflow = document.IsLinearWorkflow()};
  posts.Open(call);
  const PixelRegion done = RenderRows(frame, call);
  posts.Close(call);
  Encode(buffer, done, call.linear_workflow, bitmap);
  // A video post that is stopped half-way reports no error itself.
  const bool stopped = call.error == RenderResult::kOk && AsksToStop(options.thread);
  return stopped ? RenderResult::kUserBreak : call.error;
}

}  // namespace

RenderResult RenderDocument(BaseDocument& document, const BaseContainer& settings,
                            BaseBitmap& bitmap, const RenderOptions& options) {
  if (const std::optional<std::int32_t> code = FailingType(Fault::kRender)) {
    return *code == kAnyType ? RenderResult::kFailed : static_cast<RenderResult>(*code);
  }
  const BaseDraw* view = document.GetRenderBaseDraw();
  const PixelRegion region = RegionOf(bitmap, options);
  if (view == nullptr || region.left > region.right || region.top > region.bottom ||
      settings.GetInt32(RDATA_XRES, bitmap.GetWidth()) != bitmap.GetWidth() ||
      settings.GetInt32(RDATA_YRES, bitmap.GetHeight()) != bitmap.GetHeight()) {
    return RenderResult::kFailed;
  }
  try {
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
  return result == RenderResult::kOk ? std::move(bitmap) : nullptr;
}

RenderRecord GetLastRender() {
  std::lock_guard lock(last_render_mutex);
  return last_render;
}

}  // namespace host

/*
 * Keeps a queue of frames to render and the pictures made of them, each marked with the plan it
 * shows. QueueBlock adds all frames of a block, and each call of RenderNext renders at most one,
 * so the caller repeats it while it returns true. A new plan deletes no pictures: they just stop
 * being shown, and blocks whose rendering was under way are queued again. Pictures of an earlier
 * plan show again if that plan returns before they are replaced.
 */
#include "plugin/report/render_store.h"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <utility>

#include "engine/report/frames.h"
#include "plugin/report/canvas.h"

namespace kavel {
namespace {

constexpr double kPixelsPerPoint = 2.5;
constexpr double kLongestSide = 2400;
constexpr double kShortestSide = 16;
constexpr double kViewportTimeLimit = 120;  // seconds

std::string ClockText() {
  const std::time_t now = std::time(nullptr);
  std::tm local = {};
  localtime_r(&now, &local);
  // Holds the five characters of a time such as 09:05 and the closing zero.
  char text[8];
  return {text, std::strftime(text, sizeof text, "%H:%M", &local)};
}

// Only a view through a projector names any projectors; for another camera all lists stay empty.
ProjectorStates StatesForFrame(const ReportBlock& block, const ReportScene& scene, int frame) {
  const std::string camera = block.FrameCamera(scene, frame);
  ProjectorStates states;
  if (!IsProjectorCameraId(camera)) return states;
  // Picks the one list to fill, so projectors either all show the test pattern or are all lit.
  std::vector<std::string>& shining =
      block.FrameShowsTestPattern(scene, frame) ? states.test_pattern_ids : states.lit_ids;
  if (block.FrameProjectorAlone(scene, frame)) {
    states.solo_id = camera;
    shining = {camera};
  } else {
    for (const ReportProjector& projector : scene.projectors) shining.push_back(projector.id);
  }
  return states;
}

}  // namespace

ViewRequest RequestForFrame(const ReportBlock& block, const ReportScene& scene, int frame,
                            const ReportBox& rect) {
  const double width = std::round(kPixelsPerPoint * rect.w);
  const double height = std::round(kPixelsPerPoint * rect.h);
  // Both sides shrink by the same factor. A box of 1200 by 300 points gives 3000 by 750 pixels,
  // and 0.8 makes that 2400 by 600. A side below 16 is then raised to 16, which changes the
  // proportions of very narrow boxes.
  const double reduction = std::min(1.0, kLongestSide / std::max(width, height));
  const auto pixels = [&](double side) {
    return static_cast<int>(std::max(std::round(side * reduction), kShortestSide));
  };
  return {.camera_id = block.FrameCamera(scene, frame),
          .width = pixels(width),
          .height = pixels(height),
          .look = block.look,
          .time_limit_seconds = block.look == RenderLook::kViewport ? kViewportTimeLimit : 0,
          .projectors = StatesForFrame(block, scene, frame)};
}

void ReportRender::Dequeue(std::int32_t block) {
  std::erase_if(queue_, [&](const FrameKey& key) { return key.block == block; });
  std::erase(rendering_, block);
}

void ReportRender::QueueBlock(const ReportBlock& block, const ReportScene& scene) {
  // Keeps a block that is queued twice from having its frames rendered twice. It moves to the end
  // of the queue.
  Dequeue(block.id);
  rendering_.push_back(block.id);
  for (int frame = 0; frame < block.FrameCount(scene); ++frame) queue_.push_back({block.id, frame});
}

bool ReportRender::RenderNext(const host::BaseDocument* document, const Report& report,
                              const ReportScene& scene, std::string& error) {
  error.clear();
  FollowScene(report, scene);
  // Blocks that are finished stay in the list as long as others wait, so that a change of plan can
  // queue them again. Only an empty queue ends the run.
  if (queue_.empty()) rendering_.clear();
  while (!queue_.empty()) {
    const FrameKey key = queue_.front();
    queue_.pop_front();
    const ReportBlock* block = FindReportBlock(report, key.block);
    // The report may have changed since the frame was queued. Frames of a deleted block, or beyond
    // the block's present count, are skipped.
    if (block == nullptr) continue;
    const std::vector<ReportBox> rects = BlockFrameRects(*block, scene);
    if (key.frame >= std::ssize(rects)) continue;

    RenderedView view =
        RenderView(document, RequestForFrame(*block, scene, key.frame, rects[key.frame]));
    // Without a bitmap the earlier picture stays. FollowScene has set the plan above, so the mark
    // fits the scene just rendered.
    if (view.bitmap != nullptr) images_[key] = {plan_, std::move(view.bitmap)};
    error = std::move(view.error);
    if (view.cancelled) DropQueue();
    // The frame has already left the queue, so a count of 0 means it was the block's last. After a
    // cancellation this holds too, and the block gets the present time.
    if (QueuedFrameCount(key.block) == 0) render_times_[key.block] = ClockText();
    return true;
  }
  return false;
}

void ReportRender::DropQueue() {
  // The block may have its first pictures, but no time yet.
  for (const FrameKey& key : std::exchange(queue_, {})) {
    // Keeps an existing time and adds one only where there is none.
    render_times_.try_emplace(key.block, ClockText());
  }
}

// Returns whether the plan changed. With an empty queue nothing is rendered anew by itself.
bool ReportRender::FollowScene(const Report& report, const ReportScene& scene) {
  if (std::exchange(plan_, scene.plan) == scene.plan) return false;
  if (std::exchange(queue_, {}).empty()) return true;
  // The list is taken out first because QueueBlock changes it during the loop. If block 3 is
  // finished and block 5 half done, all frames of both are queued again.
  for (const std::int32_t id : std::exchange(rendering_, {})) {
    if (const ReportBlock* block = FindReportBlock(report, id)) QueueBlock(*block, scene);
  }
  return true;
}

void ReportRender::ForgetBlock(std::int32_t block) {
  Dequeue(block);
  std::erase_if(images_, [&](const auto& image) { return image.first.block == block; });
  render_times_.erase(block);
}

int ReportRender::QueuedFrameCount(std::int32_t block) const {
  return static_cast<int>(std::ranges::count(queue_, block, &FrameKey::block));
}

FrameRenderState ReportRender::FrameState(const FrameKey& frame) const {
  // Tested first, so a frame that waits to be rendered again counts as queued although it still
  // has a picture.
  if (std::ranges::count(queue_, frame) > 0) return FrameRenderState::kQueued;
  return FrameImage(frame) != nullptr ? FrameRenderState::kRendered : FrameRenderState::kMissing;
}

const host::BaseBitmap* ReportRender::FrameImage(const FrameKey& frame) const {
  const auto found = images_.find(frame);
  const bool shows = found != images_.end() && found->second.plan == plan_;
  return shows ? found->second.bitmap.get() : nullptr;
}

bool ReportRender::HasImages(std::int32_t block) const {
  return std::ranges::any_of(images_, [&](const auto& image) {
    return image.first.block == block && image.second.plan == plan_;
  });
}

std::string ReportRender::BlockRenderTime(std::int32_t block) const {
  const auto found = render_times_.find(block);
  return found == render_times_.end() ? std::string() : found->second;
}

// The returned function keeps the pointer, so the store must outlive it. Without a store it finds
// no picture for any frame.
FrameImages ImagesOf(const ReportRender* store) {
  return [store](const FrameKey& frame) {
    const host::BaseBitmap* bitmap = store == nullptr ? nullptr : store->FrameImage(frame);
    return bitmap == nullptr ? std::nullopt : std::optional(PixelsOf(*bitmap));
  };
}

}  // namespace kavel

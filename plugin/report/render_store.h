// The rendered frames of one report, and the queue of those still to render. Main thread.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>

#include "engine/report/painter.h"
#include "plugin/report/view_render.h"

namespace kavel {

enum class FrameRenderState { kMissing = 0, kQueued = 1, kRendered = 2 };

class ReportRender {
 public:
  // Puts all frames of the block at the end of the queue. Their old pictures stay until replaced.
  void QueueBlock(const ReportBlock& block, const ReportScene& scene);
  // Renders the first queued frame that the report still has; returns false if there is none.
  // `error` is empty unless that render fails, which leaves the frame's old picture in place. When
  // the user cancels it, the queue is dropped.
  bool RenderNext(const host::BaseDocument* document, const Report& report,
                  const ReportScene& scene, std::string& error);

  void DropQueue();
  // After the scene was captured again, for the same report: the frames of an "All VPs view" follow
  // their projectors, and pictures that no longer have their frame's shape are forgotten.
  void FollowScene(const Report& report, const ReportScene& before, const ReportScene& now);

  void ForgetBlock(std::int32_t block);
  void Clear() { *this = {}; }

  bool HasQueuedFrames() const { return !queue_.empty(); }
  int QueuedFrameCount(std::int32_t block) const;
  FrameRenderState FrameState(const FrameKey& frame) const;
  // Null for a frame that has no picture.
  const host::BaseBitmap* FrameImage(const FrameKey& frame) const;
  bool HasImages(std::int32_t block) const;
  // The local time, as "14:05", at which the block's last frame left the queue; empty for never.
  std::string BlockRenderTime(std::int32_t block) const;

 private:
  void Dequeue(std::int32_t block);

  std::map<FrameKey, std::unique_ptr<host::BaseBitmap>> images_;
  std::deque<FrameKey> queue_;
  std::map<std::int32_t, std::string> render_times_;
};

// The pictures of a store, for the painter. A null store has none.
FrameImages ImagesOf(const ReportRender* store);

// How to render a frame whose rectangle on the page is `rect`, in points.
ViewRequest RequestForFrame(const ReportBlock& block, const ReportScene& scene, int frame,
                            const ReportBox& rect);

}  // namespace kavel

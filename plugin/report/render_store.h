// The rendered frames of one report, and the queue of those still to render. A picture shows only
// beside the plan that it was rendered from. Main thread.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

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
  // the user cancels it, the queue is dropped. `scene` must be the document's present one.
  bool RenderNext(const host::BaseDocument* document, const Report& report,
                  const ReportScene& scene, std::string& error);

  void DropQueue();
  // Call this when the report has another scene. If its plan is another one, a rendering that is
  // under way starts again, and the result is true.
  bool FollowScene(const Report& report, const ReportScene& scene);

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
  struct Picture {
    std::uint64_t plan = 0;
    std::unique_ptr<host::BaseBitmap> bitmap;
  };

  void Dequeue(std::int32_t block);

  std::uint64_t plan_ = 0;
  std::map<FrameKey, Picture> images_;  // also of other plans, which an undo may bring back
  std::deque<FrameKey> queue_;
  std::vector<std::int32_t> rendering_;  // the blocks queued since the queue was last empty
  std::map<std::int32_t, std::string> render_times_;
};

// The pictures of a store, for the painter. A null store has none.
FrameImages ImagesOf(const ReportRender* store);

// How to render a frame whose rectangle on the page is `rect`, in points.
ViewRequest RequestForFrame(const ReportBlock& block, const ReportScene& scene, int frame,
                            const ReportBox& rect);

}  // namespace kavel

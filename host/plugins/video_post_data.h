// The plug-in's side of a video post: work on a finished picture. Called on the render's thread.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "host/loop/thread.h"
#include "host/plugins/node_data.h"
#include "host/scene/render_data.h"

namespace host {

// Any other value is a failure too.
enum class RenderResult : std::int32_t { kOk = 0, kOutOfMemory = 1, kFailed = 2, kUserBreak = 6 };

// A rectangle of pixels, all four edges included.
struct PixelRegion {
  int left = 0;
  int top = 0;
  int right = 0;
  int bottom = 0;

  int Width() const { return right - left + 1; }
  friend bool operator==(const PixelRegion&, const PixelRegion&) = default;
};

// A render's picture in floats, linear under the linear workflow.
class VPBuffer {
 public:
  VPBuffer(int width, int height, int channels);

  // Red, green, blue and alpha in a render.
  int GetChannels() const { return channels_; }

  // Room for `count` pixels; empty when allocation fails.
  std::vector<float> AllocLine(int count) const;
  // Copy whole pixels from (x, y) to the right. Return false, copying nothing, when the line does
  // not fit into the picture.
  [[nodiscard]] bool GetLine(int x, int y, std::span<float> line) const;
  [[nodiscard]] bool SetLine(int x, int y, std::span<const float> line);

 private:
  bool Fits(int x, int y, std::size_t values) const;
  std::size_t IndexOf(int x, int y) const { return (std::size_t(y) * width_ + x) * channels_; }

  int width_;
  int height_;
  int channels_;
  std::vector<float> values_;
};

// The weight of a fragment that covers its whole pixel.
inline constexpr std::int16_t kFullCoverage = 256;

// A piece of a surface that a pixel shows.
struct Fragment {
  Vector position;  // in the world
  std::int16_t weight = 0;
};

// The fragments of consecutive pixels of one row.
struct FragmentRow {
  // Empty for a pixel that shows the background, and outside the row.
  std::span<const Fragment> At(int index) const;

  std::vector<Fragment> fragments;
  std::vector<std::size_t> ends;  // for each pixel, one past its last fragment
};

// What the renderer knows of the picture besides its colours.
class RenderVolume {
 public:
  virtual ~RenderVolume() = default;

  // The part of the picture that was rendered.
  virtual PixelRegion GetRegion() const = 0;
  // Empty unless a video post asked for kKeepFragments.
  virtual FragmentRow GetFragments(int x, int y, int count) const = 0;
};

// Opened in this order before the picture is rendered, and closed in reverse after it.
enum class VideoPostCall : std::int32_t { kSequence = 1, kFrame = 2, kSubframe = 3, kRender = 4 };

struct VideoPostStruct {
  VideoPostCall call = VideoPostCall::kRender;
  bool open = false;
  RenderResult error = RenderResult::kOk;  // anything else: the render is being stopped
  BaseThread* thread = nullptr;
  BaseDocument* document = nullptr;
  VPBuffer* rgba = nullptr;
  const RenderVolume* volume = nullptr;
  bool linear_workflow = false;
};

inline constexpr std::int32_t kKeepFragments = 1;

class VideoPostData : public NodeData {
 public:
  // 0 or kKeepFragments.
  virtual std::int32_t GetRenderInfo(const BaseVideoPost& /*node*/) const { return 0; }
  // Any result but kOk becomes the result of the render.
  virtual RenderResult Execute(BaseVideoPost& /*node*/, const VideoPostStruct& /*call*/) {
    return RenderResult::kOk;
  }
  // False leaves the post out of renders with that engine.
  virtual bool RenderEngineCheck(const BaseVideoPost& /*node*/, std::int32_t /*engine*/) const {
    return true;
  }
};

// Null while the post's class is not loaded.
inline VideoPostData* VideoPostDataOf(const BaseVideoPost& post) {
  return static_cast<VideoPostData*>(post.GetNodeData());
}

}  // namespace host

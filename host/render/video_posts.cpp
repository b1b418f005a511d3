/*
 * Chooses the effects for one render at construction, then walks that fixed list for every
 * question or call. Open and Close both work through Execute, which hands the same call structure
 * to each post in turn, so what one post leaves in it reaches the next. The list holds bare
 * pointers into the document's settings, which must outlive it.
 */
#include "host/render/video_posts.h"

#include <algorithm>
#include <ranges>

#include "host/plugins/guard.h"
#include "host/scene/document.h"

namespace host {
namespace {

constexpr VideoPostCall kCalls[] = {VideoPostCall::kSequence, VideoPostCall::kFrame,
                                    VideoPostCall::kSubframe, VideoPostCall::kRender};

bool TakesPart(const BaseVideoPost& post, std::int32_t engine) {
  const VideoPostData* plugin = VideoPostDataOf(post);
  // This null test lets the later calls use VideoPostDataOf without checking it again.
  return plugin != nullptr && !post.GetBit(BIT_VPDISABLED) &&
         CallModule("VideoPostData::RenderEngineCheck",
                    [&] { return plugin->RenderEngineCheck(post, engine); });
}

}  // namespace

VideoPosts::VideoPosts(const BaseDocument& document, std::int32_t engine) {
  const RenderData* settings = document.GetActiveRenderData();
  if (settings == nullptr) return;
  for (BaseVideoPost* post = settings->GetFirstVideoPost(); post; post = post->GetNext()) {
    if (TakesPart(*post, engine)) posts_.push_back(post);
  }
}

bool VideoPosts::WantFragments() const {
  return std::ranges::any_of(posts_, [](const BaseVideoPost* post) {
    const std::int32_t info = CallModule("VideoPostData::GetRenderInfo", [&] {
      return VideoPostDataOf(*post)->GetRenderInfo(*post);
    });
    return (info & kKeepFragments) != 0;
  });
}

void VideoPosts::Open(VideoPostStruct& call) const {
  call.open = true;
  for (const VideoPostCall type : kCalls) Execute(call, type);
}

// Reversed so that the calls nest: the render, opened last, is closed first, and the sequence
// last.
void VideoPosts::Close(VideoPostStruct& call) const {
  call.open = false;
  for (const VideoPostCall type : kCalls | std::views::reverse) Execute(call, type);
}

void VideoPosts::Execute(VideoPostStruct& call, VideoPostCall type) const {
  call.call = type;
  for (BaseVideoPost* post : posts_) {
    const RenderResult result = CallModule(
        "VideoPostData::Execute", [&] { return VideoPostDataOf(*post)->Execute(*post, call); });
    // An error from Open therefore survives a Close with the same structure.
    if (call.error == RenderResult::kOk) call.error = result;
  }
}

}  // namespace host

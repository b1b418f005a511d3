// The video posts that take part in one render. The render's thread.
#pragma once

#include <vector>

#include "host/plugins/video_post_data.h"

namespace host {

class VideoPosts {
 public:
  // The posts of the document's active settings that are enabled and accept the engine.
  VideoPosts(const BaseDocument& document, std::int32_t engine);

  bool IsEmpty() const { return posts_.empty(); }
  bool WantFragments() const;

  // Both record the first failure in `call.error`. Every post gets every call regardless, so that
  // it can close what it opened.
  void Open(VideoPostStruct& call) const;
  void Close(VideoPostStruct& call) const;

 private:
  void Execute(VideoPostStruct& call, VideoPostCall type) const;

  std::vector<BaseVideoPost*> posts_;
};

}  // namespace host

// A document's render settings, and the video posts that work on its finished pictures.
#pragma once

#include "host/scene/node.h"
#include "host/system/live.h"

namespace host {

// The type of every render settings node.
inline constexpr std::int32_t Rsettings = 5900;

enum RenderDataParameters : std::int32_t {
  RDATA_RENDERENGINE = 5300,  // a RenderEngine
  RDATA_ANTIALIASING = 5002,  // an AntiAliasing
  RDATA_XRES = 5008,          // pixels
  RDATA_YRES = 5009,
  // Stored for modules; the renderer does not read them.
  RDATA_FILM_ASPECT = 6006,
  RDATA_PIXEL_ASPECT = 6008,
  RDATA_SIZE_PRESET = 6002,
  RDATA_FRAME_RANGE = 5016,
  RDATA_SAVE_ANYTHING = 6014,
  RDATA_SAVE_IMAGE = 5076,
  RDATA_SAVE_ALPHA = 5036,
  RDATA_SAVE_LAYERS = 5202,
};

enum RenderEngine : std::int32_t {
  RENDERENGINE_STANDARD = 0,
  RENDERENGINE_REDSHIFT = 1036219,
  RENDERENGINE_PREVIEW = 300001061,
};

enum AntiAliasing : std::int32_t { ANTIALIASING_GEOMETRY = 1, ANTIALIASING_BEST = 2 };

// Switched off by BIT_VPDISABLED.
class BaseVideoPost : public BaseList2D, public ListMember<BaseVideoPost> {
 public:
  // Null when the type is unknown or refused.
  static Owned<BaseVideoPost> Alloc(std::int32_t type);
  ~BaseVideoPost() override { LeaveLinks(); }

 private:
  friend class NodeKeeper;
  friend class RenderData;
  BaseVideoPost(std::int32_t type, std::unique_ptr<NodeData> plugin);
  Owned<BaseList2D> MakeAlike() const override;

  LiveCount live_{"BaseVideoPost"};
};

class RenderData : public BaseList2D, public ListMember<RenderData> {
 public:
  // Null when allocation fails.
  static Owned<RenderData> Alloc(std::int32_t type = Rsettings);
  ~RenderData() override { LeaveLinks(); }

  // Takes the settings out of their document, which has no active ones if these were. Null when
  // they are in no document.
  Owned<RenderData> Remove();

  BaseVideoPost* GetFirstVideoPost() const { return posts_.First(); }
  // First in the list, or right after `pred`.
  BaseVideoPost* InsertVideoPost(Owned<BaseVideoPost> post, BaseVideoPost* pred = nullptr);

 private:
  friend class NodeKeeper;
  friend class BaseDocument;
  RenderData(std::int32_t type, std::unique_ptr<NodeData> plugin);
  Owned<BaseList2D> MakeAlike() const override;
  void EnterDocument(BaseDocument* document);

  NodeList<BaseVideoPost> posts_;
  LiveCount live_{"RenderData"};
};

}  // namespace host

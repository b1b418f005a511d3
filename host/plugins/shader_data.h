// The plug-in's side of a shader: a colour for every texture coordinate.
#pragma once

#include <optional>
#include <span>

#include "host/loop/thread.h"
#include "host/pictures/bitmap.h"
#include "host/plugins/node_data.h"
#include "host/scene/material.h"
#include "host/scene/polygon_object.h"

namespace host {

struct InitRenderStruct {
  BaseDocument* document = nullptr;
  bool linear_workflow = false;
};

enum class InitRenderResult : std::int32_t { kOk = 0, kFailed = -102 };

// Where a render sample lies, in world space.
struct VolumeData {
  std::optional<Vector> ray_start;
  Vector hit;
  const BaseObject* object = nullptr;
  std::int32_t polygon = -1;  // index into `polygons`; readers check it
  std::span<const Vector> points;
  std::span<const CPolygon> polygons;
  std::optional<double> pixel_size;  // of one output pixel at the hit, in cm
};

struct ChannelData {
  Vector p;                        // UVW; v grows downwards
  Vector n = Vector(0, 0, 1);      // unit normal
  Vector d;                        // extent of the sample in u and v
  const VolumeData* vd = nullptr;  // null in views and previews
};

struct ImageSize {
  int width = 0;
  int height = 0;

  friend bool operator==(const ImageSize&, const ImageSize&) = default;
};

class ShaderData : public NodeData {
 public:
  // Called before a render, on its thread. A shader that fails renders black.
  virtual InitRenderResult InitRender(BaseShader& shader, const InitRenderStruct& init);
  // Called after every InitRender, also after one that failed.
  virtual void FreeRender(BaseShader& shader);
  // Linear under the linear workflow. Called by many threads at once.
  virtual Vector Output(const BaseShader& shader, const ChannelData& sample) const;
  virtual std::int32_t GetRenderInfo(const BaseShader& shader) const;

  // Fills the texture that views show; sRGB-encoded when `linear_workflow` is set. The default
  // samples Output between InitRender and FreeRender. Main thread.
  virtual bool InitGLImage(BaseShader& shader, BaseDocument* document, BaseThread* thread,
                           BaseBitmap& bitmap, bool linear_workflow);
  // The size of that texture, or nullopt for none. The default is a square of 2^exponent pixels.
  virtual std::optional<ImageSize> GetGLImageSize(const BaseShader& shader, BaseDocument* document,
                                                  std::int32_t exponent, bool no_scale) const;
};

// Null for the host's own types.
inline ShaderData* ShaderDataOf(const BaseShader& shader) {
  return static_cast<ShaderData*>(shader.GetNodeData());
}

}  // namespace host

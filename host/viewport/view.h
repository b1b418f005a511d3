// Views of a document: a camera, what is shown through it, and the calls by which classes draw into
// it. Main thread, but for the questions about cameras and parameters.
#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "host/scene/object.h"
#include "host/viewport/draw_calls.h"
#include "host/viewport/projection.h"

namespace host {

class CallPainter;

enum ViewParameters : std::int32_t {
  VIEW_FINE_TRANSPARENCY = 1070,
  VIEW_HIGH_QUALITY = 1071,
  VIEW_LIGHT_MAP = 1072,  // a map of the light on the surfaces, by whoever draws one
  VIEW_SHADOWS = 6221,
  VIEW_SHADOW_MAP_SIZE = 6222,
  VIEW_SUPERSAMPLING = 8010,
};

// The colours that users choose for what classes draw.
enum ViewColour : std::int32_t { VIEWCOLOR_HANDLE = 12, VIEWCOLOR_HIGHLIGHT = 47 };
Vector GetViewColor(std::int32_t colour);

class BaseDraw {
 public:
  // Null when it cannot be made.
  static Owned<BaseDraw> Alloc(BaseDocument& document);
  ~BaseDraw();
  BaseDraw(const BaseDraw&) = delete;
  BaseDraw& operator=(const BaseDraw&) = delete;

  BaseDocument& GetDocument() const { return document_; }

  // Nothing while the view has no place on the screen.
  std::optional<ViewFrame> GetFrame() const;
  // The part that a render would show.
  std::optional<ViewFrame> GetSafeFrame() const { return GetFrame(); }
  void SetFrame(const std::optional<ViewFrame>& frame) { frame_ = frame; }

  // Whole numbers, saved with the document and outside undo. False when it cannot be read.
  bool GetParameter(const DescId& id, GeData& value) const;
  bool SetParameter(const DescId& id, const GeData& value);
  // Where they are kept, with the scene camera and the type of projection.
  BaseContainer& Data() { return data_; }
  // Everything that is kept of a view. Links lead where those of `source` lead.
  void CopyState(const BaseDraw& source);

  // The object that the view looks through; null for the editor camera. An object that is no camera
  // names the real one when it is asked: see MSG_REAL_CAMERA.
  BaseObject* GetSceneCamera(const BaseDocument* document) const;
  void SetSceneCamera(const BaseObject* camera);
  BaseObject& GetEditorCamera() const { return *editor_camera_; }
  // The camera that the picture comes from.
  BaseObject& GetUsedCamera() const;
  Matrix GetCameraMatrix() const { return GetUsedCamera().GetMg(); }

  // 0 is perspective, anything else parallel.
  std::int32_t GetProjectionType() const;
  void SetProjectionType(std::int32_t type);

  // Of the moment. Take it once where many points are converted.
  Projection GetProjection() const;
  Vector WorldToScreen(const Vector& point) const { return GetProjection().WorldToScreen(point); }
  Vector ScreenToWorld(const Vector& place) const { return GetProjection().ScreenToWorld(place); }
  Vector WorldToCamera(const Vector& point) const { return GetProjection().WorldToCamera(point); }
  double PixelSize(double depth) const { return GetProjection().PixelSize(depth); }
  // Whether the point is seen within `range` pixels of (x, y).
  bool IsPointInRange(const Vector& point, double range, double x, double y) const;

  // What classes draw. Modes and colours hold until they are changed, across objects too; a redraw
  // begins with the defaults: world space, white, opaque, depth test on.

  // Points that follow lie in the space of `matrix`. With a `z_offset` they win over what is
  // equally deep.
  void SetMatrix_Matrix(const BaseObject* object, const Matrix& matrix, std::int32_t z_offset = 0);
  // Points that follow are pixels, and drawn over the scene.
  void SetMatrix_Screen();
  void SetPen(const Vector& colour);
  // 0 is opaque, -1 to -255 more and more transparent.
  void SetTransparency(std::int32_t transparency);
  // -1 unlit, 0 as the scene. What classes draw is never lit, so this is only recorded.
  void SetLightList(std::int32_t mode);
  void SetDepth(bool test);
  // Below 0 lines win over what is equally deep.
  void LineZOffset(std::int32_t offset);

  void DrawLine(const Vector& from, const Vector& to, std::int32_t flags = 0);
  // In pixels, whatever the space.
  void DrawLine2D(const Vector& from, const Vector& to);
  // Three or four points with a colour each, which blend between them.
  void DrawPolygon(std::span<const Vector> points, std::span<const Vector> colours);
  // The bitmap times the colours of four corners; two equal ones make a triangle. Texels outside
  // the given coordinates do not show.
  void DrawTexture(const BaseBitmap& bitmap, std::span<const TextureCorner> corners,
                   std::int32_t alpha_mode, std::int32_t flags = 0);
  void DrawHandle(const Vector& point, std::int32_t type = 3, std::int32_t flags = 0);
  // With its top left corner at (x, y).
  void DrawHUDText(std::int32_t x, std::int32_t y, const String& text);

  // Every call of the last redraw, in order.
  const std::vector<DrawCall>& GetCalls() const { return calls_; }

  // The object whose handle the pointer touches or drags.
  void SetHighlighted(const BaseObject* object) { highlighted_.SetLink(object); }
  bool IsHighlighted(const BaseObject& object) const { return highlighted_.Target() == &object; }

 private:
  friend class Redraw;
  BaseDraw(BaseDocument& document, Owned<BaseObject> editor_camera);

  void Do(DrawCall call);

  BaseDocument& document_;
  std::optional<ViewFrame> frame_;
  BaseContainer data_;
  Owned<BaseObject> editor_camera_;
  BaseLink highlighted_;
  std::vector<DrawCall> calls_;
  CallPainter* painter_ = nullptr;  // while a picture is made
};

}  // namespace host

// A view of a document: its camera, its display settings, and the drawing functions that plug-in
// classes call. Main thread, except for reading cameras and parameters.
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
struct ShaderImages;

enum ViewParameters : std::int32_t {
  VIEW_FINE_TRANSPARENCY = 1070,
  VIEW_HIGH_QUALITY = 1071,
  VIEW_LIGHT_MAP = 1072,  // shows an illuminance map, if a plug-in draws one
  VIEW_SHADOWS = 6221,
  VIEW_SHADOW_MAP_SIZE = 6222,
  VIEW_SUPERSAMPLING = 8010,
};

// User-configurable colours for plug-in drawing.
enum ViewColour : std::int32_t { VIEWCOLOR_HANDLE = 12, VIEWCOLOR_HIGHLIGHT = 47 };
Vector GetViewColor(std::int32_t colour);

class BaseDraw {
 public:
  // Returns null if allocation fails.
  static Owned<BaseDraw> Alloc(BaseDocument& document);
  ~BaseDraw();
  BaseDraw(const BaseDraw&) = delete;
  BaseDraw& operator=(const BaseDraw&) = delete;

  BaseDocument& GetDocument() const { return document_; }

  // Returns nullopt while the view is not on screen.
  std::optional<ViewFrame> GetFrame() const;
  // Where plug-ins place their panels. Here that is the whole frame.
  std::optional<ViewFrame> GetSafeFrame() const { return GetFrame(); }
  void SetFrame(const std::optional<ViewFrame>& frame) { frame_ = frame; }

  // Integer parameters, saved with the document and not covered by undo. Returns false if the
  // parameter cannot be read.
  bool GetParameter(const DescId& id, GeData& value) const;
  bool SetParameter(const DescId& id, const GeData& value);
  // The container that holds the parameters, the scene camera and the projection type.
  BaseContainer& Data() { return data_; }
  // Copies the view's persistent state. Links keep the targets that they have in `source`.
  void CopyState(const BaseDraw& source);

  // The object that the view looks through; null for the editor camera. An object that is not a
  // camera can supply one through MSG_REAL_CAMERA.
  BaseObject* GetSceneCamera(const BaseDocument* document) const;
  void SetSceneCamera(const BaseObject* camera);
  BaseObject& GetEditorCamera() const { return *editor_camera_; }
  // The camera that is actually used for the image.
  BaseObject& GetUsedCamera() const;
  // The view shows nothing below this depth, in cm.
  double GetNearestDepth() const;
  Matrix GetCameraMatrix() const { return GetUsedCamera().GetMg(); }

  // 0 is perspective, anything else parallel.
  std::int32_t GetProjectionType() const;
  void SetProjectionType(std::int32_t type);

  // A snapshot of the current projection. Fetch it once when converting many points.
  Projection GetProjection() const;
  // That of a render that fills the frame.
  Projection GetProjection(const ViewFrame& frame) const;
  Vector WorldToScreen(const Vector& point) const { return GetProjection().WorldToScreen(point); }
  Vector ScreenToWorld(const Vector& place) const { return GetProjection().ScreenToWorld(place); }
  Vector WorldToCamera(const Vector& point) const { return GetProjection().WorldToCamera(point); }
  double PixelSize(double depth) const { return GetProjection().PixelSize(depth); }
  // Whether the point projects to within `range` pixels of (x, y).
  bool IsPointInRange(const Vector& point, double range, double x, double y) const;

  // Drawing functions. Modes and colours persist until they are changed, even across objects. A
  // redraw begins with the defaults: world space, white, opaque, depth test on.

  // Subsequent points are in the space of `matrix`. A `z_offset` draws them in front of geometry at
  // the same depth.
  void SetMatrix_Matrix(const BaseObject* object, const Matrix& matrix, std::int32_t z_offset = 0);
  // Subsequent points are in pixels and are drawn over the scene.
  void SetMatrix_Screen();
  void SetPen(const Vector& colour);
  // 0 is opaque; -1 to -255 are increasingly transparent.
  void SetTransparency(std::int32_t transparency);
  // -1 is unlit, 0 uses the scene's lights. Only recorded: plug-in drawing is never lit.
  void SetLightList(std::int32_t mode);
  void SetDepth(bool test);
  // A negative offset draws lines in front of geometry at the same depth.
  void LineZOffset(std::int32_t offset);

  void DrawLine(const Vector& from, const Vector& to, std::int32_t flags = 0);
  // In pixels, regardless of the current space.
  void DrawLine2D(const Vector& from, const Vector& to);
  // Three or four points with one colour each; the colours are interpolated.
  void DrawPolygon(std::span<const Vector> points, std::span<const Vector> colours);
  // Draws the bitmap multiplied by the colours of four corners; two equal corners make a triangle.
  // Texels outside the given coordinates are not sampled.
  void DrawTexture(const BaseBitmap& bitmap, std::span<const TextureCorner> corners,
                   AlphaMode alpha_mode, std::int32_t flags = 0);
  void DrawHandle(const Vector& point, std::int32_t type = 3, std::int32_t flags = 0);
  // (x, y) is the text's top left corner.
  void DrawHUDText(std::int32_t x, std::int32_t y, const String& text);

  // Every call of the last redraw, in order.
  const std::vector<DrawCall>& GetCalls() const { return calls_; }

  // Sets the object whose handle is hovered or dragged.
  void SetHighlighted(const BaseObject* object) { highlighted_.SetLink(object); }
  const BaseList2D* GetHighlighted() const { return highlighted_.Target(); }
  bool IsHighlighted(const BaseObject& object) const { return highlighted_.Target() == &object; }

  // For the host's painter.
  ShaderImages& GetShaderImages();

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
  std::unique_ptr<ShaderImages> shader_images_;  // created on first use
  CallPainter* painter_ = nullptr;               // set only while an image is being painted
};

}  // namespace host

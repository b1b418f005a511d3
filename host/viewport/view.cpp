/*
 * Keeps one view's frame, settings and cameras, derives projections from them, and records what is
 * drawn. Settings, the scene camera link and the projection type share one container, so copying
 * that container carries them all. Each projection starts from GetUsedCamera, which falls back to
 * the view's own editor camera. Each drawing function packs its arguments into a record and hands
 * it to Do, which appends it to the call list and, while a painter is set, paints it at once.
 */
#include "host/viewport/view.h"

#include <algorithm>
#include <cmath>

#include "host/render/texture_source.h"
#include "host/scene/document.h"
#include "host/scene/node_keeper.h"
#include "host/scene/render_data.h"
#include "host/system/faults.h"
#include "host/viewport/call_painter.h"

namespace host {
namespace {

// The frame used for a document that is not on screen.
constexpr ViewFrame kScratchFrame = {0, 0, 640, 480};
const Matrix kEditorCamera = {{0, 300, -1000}};

// Container ids of the view's state other than its parameters.
enum ViewData : std::int32_t { VIEW_SCENE_CAMERA = 1, VIEW_PROJECTION_TYPE = 2 };

struct Default {
  std::int32_t id;
  std::int32_t value;
};
// Written into each new view's container, so GetParameter finds these ids before anyone has set
// them.
constexpr Default kDefaults[] = {
    {VIEW_FINE_TRANSPARENCY, 0}, {VIEW_HIGH_QUALITY, 0},       {VIEW_LIGHT_MAP, 0},
    {VIEW_SHADOWS, 0},           {VIEW_SHADOW_MAP_SIZE, 1024}, {VIEW_SUPERSAMPLING, 1},
};

// The largest frame of the aspect in the middle of another.
ViewFrame Fitted(const ViewFrame& frame, double aspect) {
  // Returns the margin on one side, or 0 if the wanted length fills the side. At least one pixel
  // counts as used, so that an extreme aspect does not leave an empty frame.
  const auto margin = [](int side, double used) {
    return used < side ? (side - std::max(static_cast<int>(std::round(used)), 1)) / 2 : 0;
  };
  // At most one of the two margins is above zero. For aspect 1 in {0, 0, 640, 480}, the wanted
  // width of 480 gives (640 - 480) / 2 = 80 across, the wanted height of 640 gives 0 down, and the
  // result is {80, 0, 560, 480}.
  const int across = margin(frame.Width(), aspect * frame.Height());
  const int down = margin(frame.Height(), frame.Width() / aspect);
  return {frame.left + across, frame.top + down, frame.right - across, frame.bottom - down};
}

}  // namespace

Vector GetViewColor(std::int32_t colour) {
  switch (colour) {
    case VIEWCOLOR_HANDLE:
      return {1, 0.75, 0};
    case VIEWCOLOR_HIGHLIGHT:
      return Vector(1);
    default:
      return Vector(0.5);
  }
}

Owned<BaseDraw> BaseDraw::Alloc(BaseDocument& document) {
  Owned<BaseObject> camera = BaseObject::Alloc(Ocamera);
  // Checked before the view is built, because the other methods dereference the editor camera
  // without a test.
  if (camera == nullptr) return nullptr;
  camera->SetMl(kEditorCamera);
  return Owned<BaseDraw>(new BaseDraw(document, std::move(camera)));
}

BaseDraw::BaseDraw(BaseDocument& document, Owned<BaseObject> editor_camera)
    : document_(document), frame_(kScratchFrame), editor_camera_(std::move(editor_camera)) {
  for (const Default& each : kDefaults) data_.SetData(each.id, each.value);
}

// Defined here because the header only declares ShaderImages, and unique_ptr needs the complete
// type to delete it.
BaseDraw::~BaseDraw() = default;

std::optional<ViewFrame> BaseDraw::GetFrame() const {
  return FailsNow(Fault::kViewFrame) ? std::nullopt : frame_;
}

bool BaseDraw::GetParameter(const DescId& id, GeData& value) const {
  const GeData* stored = data_.Find(id.id);
  // On failure `value` is left as it was. FailsNow comes last, so it is asked only about
  // parameters that could otherwise be read.
  if (stored == nullptr || id.sub != 0 || FailsNow(Fault::kParameter, id.id)) return false;
  value = *stored;
  return true;
}

bool BaseDraw::SetParameter(const DescId& id, const GeData& value) {
  if (id.sub != 0) return false;
  // Whatever type comes in is stored as a 32-bit integer.
  data_.SetData(id.id, value.GetInt32());
  return true;
}

void BaseDraw::CopyState(const BaseDraw& source) {
  frame_ = source.frame_;
  data_ = source.data_;
  // Copies into the existing camera object instead of replacing it, so references from
  // GetEditorCamera stay valid. The recorded calls, the highlight and the shader images are not
  // copied.
  NodeKeeper::CopyState(*source.editor_camera_, *editor_camera_);
}

BaseObject* BaseDraw::GetSceneCamera(const BaseDocument* document) const {
  return static_cast<BaseObject*>(data_.GetLink(VIEW_SCENE_CAMERA, document, Obase));
}

void BaseDraw::SetSceneCamera(const BaseObject* camera) {
  data_.SetData(VIEW_SCENE_CAMERA, BaseLink(camera));
}

BaseObject& BaseDraw::GetUsedCamera() const {
  BaseObject* camera = GetSceneCamera(&document_);
  // An object of another type is asked for a camera. If it supplies none, or something that is not
  // an Ocamera, the last line falls back to the editor camera, so the result is a camera in each
  // case.
  if (camera != nullptr && camera->GetType() != Ocamera) {
    RealCamera real;
    camera->Message(MSG_REAL_CAMERA, &real);
    camera = real.camera;
  }
  return camera != nullptr && camera->GetType() == Ocamera ? *camera : *editor_camera_;
}

double BaseDraw::GetNearestDepth() const {
  constexpr double kNearest = 0.1;
  // The lower bound keeps the depth above zero, so that it can be divided by: a clipping distance
  // of 0 gives 0.1, one of 5 stays 5.
  return std::max(kNearest, NearClippingOf(GetUsedCamera()));
}

std::int32_t BaseDraw::GetProjectionType() const {
  return data_.GetInt32(VIEW_PROJECTION_TYPE);
}

void BaseDraw::SetProjectionType(std::int32_t type) {
  data_.SetData(VIEW_PROJECTION_TYPE, type);
}

Projection BaseDraw::GetProjection() const {
  const ViewFrame frame = frame_.value_or(kScratchFrame);
  // Compares the camera in use, not the link, so a linked object that supplies no camera also gets
  // the whole frame.
  if (&GetUsedCamera() == editor_camera_.get()) return GetProjection(frame);
  // A camera shows what a render shows, and what is beside it.
  const RenderData* render = document_.GetActiveRenderData();
  const double width = render == nullptr ? 0 : render->Data().GetInt32(RDATA_XRES);
  const double height = render == nullptr ? 0 : render->Data().GetInt32(RDATA_YRES);
  // Both sizes are doubles, so the division keeps its fraction: 1920 by 1080 in a 640 by 480 frame
  // gives {0, 60, 640, 420}. Without render data, or with a size that is not positive, the whole
  // frame is used.
  return GetProjection(width > 0 && height > 0 ? Fitted(frame, width / height) : frame);
}

Projection BaseDraw::GetProjection(const ViewFrame& frame) const {
  const BaseObject& camera = GetUsedCamera();
  return {camera.GetMg(), LensOf(camera), frame, GetProjectionType() != 0};
}

bool BaseDraw::IsPointInRange(const Vector& point, double range, double x, double y) const {
  const Vector place = WorldToScreen(point);
  // A point behind the camera can land on the same pixel as one in front, so z is tested as well.
  // The range includes its limit.
  return place.z > 0 && std::hypot(place.x - x, place.y - y) <= range;
}

ShaderImages& BaseDraw::GetShaderImages() {
  if (shader_images_ == nullptr) shader_images_ = std::make_unique<ShaderImages>();
  return *shader_images_;
}

void BaseDraw::Do(DrawCall call) {
  calls_.push_back(std::move(call));
  // Paints the stored record, since `call` has been moved from.
  if (painter_ != nullptr) painter_->Paint(calls_.back());
}

void BaseDraw::SetMatrix_Matrix(const BaseObject* object, const Matrix& matrix,
                                std::int32_t z_offset) {
  Do(drawn::WorldSpace{object, matrix, z_offset});
}
void BaseDraw::SetMatrix_Screen() {
  Do(drawn::ScreenSpace());
}
void BaseDraw::SetPen(const Vector& colour) {
  Do(drawn::Pen{colour});
}
void BaseDraw::SetTransparency(std::int32_t transparency) {
  Do(drawn::Transparency{transparency});
}
void BaseDraw::SetLightList(std::int32_t mode) {
  Do(drawn::LightList{mode});
}
void BaseDraw::SetDepth(bool test) {
  Do(drawn::DepthTest{test});
}
void BaseDraw::LineZOffset(std::int32_t offset) {
  Do(drawn::LineOffset{offset});
}

void BaseDraw::DrawLine(const Vector& from, const Vector& to, std::int32_t flags) {
  Do(drawn::Line{from, to, flags});
}
void BaseDraw::DrawLine2D(const Vector& from, const Vector& to) {
  Do(drawn::ScreenLine{from, to});
}

void BaseDraw::DrawPolygon(std::span<const Vector> points, std::span<const Vector> colours) {
  // The record has room for four points, so other counts are dropped without a record, as is a
  // colour count that does not match.
  if (points.size() < 3 || points.size() > 4 || colours.size() != points.size()) return;
  drawn::Polygon polygon;
  std::ranges::copy(points, polygon.points.begin());
  std::ranges::copy(colours, polygon.colours.begin());
  polygon.quad = points.size() == 4;
  Do(polygon);
}

void BaseDraw::DrawTexture(const BaseBitmap& bitmap, std::span<const TextureCorner> corners,
                           AlphaMode alpha_mode, std::int32_t flags) {
  if (corners.size() != 4) return;
  // The record gets the bitmap's address, not its pixels, so the bitmap must still exist when the
  // record is painted.
  Do(drawn::Texture{&bitmap, {corners.begin(), corners.end()}, alpha_mode, flags});
}

void BaseDraw::DrawHandle(const Vector& point, std::int32_t type, std::int32_t flags) {
  Do(drawn::Handle{point, type, flags});
}
void BaseDraw::DrawHUDText(std::int32_t x, std::int32_t y, const String& text) {
  Do(drawn::Text{x, y, text});
}

}  // namespace host

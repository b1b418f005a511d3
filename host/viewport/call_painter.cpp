/*
 * Replays draw calls in order against a small drawing state. Calls for space, pen, opacity and
 * depth just change that state, and later shapes read it, so reordering calls changes the picture.
 * World-space points pass through the current matrix and the projection's camera transform before
 * reaching the canvas, while screen-space points go to it as they are.
 */
#include "host/viewport/call_painter.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "host/viewport/canvas_texture.h"

namespace host {
namespace {

// Depth bias towards the camera, as a fraction of the depth.
constexpr double kLineLift = 3e-4;  // lines lie on the surfaces that they outline
// Larger than kLineLift, so that a lifted surface also comes in front of ordinary outlines.
constexpr double kLift = 1e-3;

constexpr double kHandleSize = 7;

}  // namespace

void CallPainter::Paint(const DrawCall& call) {
  std::visit([this](const auto& each) { Apply(each); }, call);
}

void CallPainter::Apply(const drawn::WorldSpace& call) {
  // This is the one way back from screen space, and it replaces the matrix and the lift together.
  on_screen_ = false;
  matrix_ = call.matrix;
  in_front_ = call.z_offset > 0;
}

void CallPainter::Apply(const drawn::Transparency& call) {
  // The sign is ignored: 51 and -51 both give 0.8, and magnitudes from 255 up give 0.
  opacity_ = 1 - std::clamp(std::abs(double(call.value)), 0.0, 255.0) / 255;
}

Vector CallPainter::ToCamera(const Vector& point) const {
  return canvas_.GetProjection().WorldToCamera(matrix_ * point);
}

double CallPainter::Lift() const {
  return in_front_ ? kLift : 0;
}

void CallPainter::Fill(std::span<PaintedCorner> corners, CanvasTexture* texture) {
  const PaintedLook look = {texture, opacity_, depth_test_, Lift(),
                            linear_workflow_ && texture == nullptr};
  if (on_screen_) {
    canvas_.FillScreenPolygon(corners, look);
    return;
  }
  // The corners are converted in place, so the caller's array no longer holds its original points
  // afterwards.
  for (PaintedCorner& corner : corners) corner.point = ToCamera(corner.point);
  canvas_.FillPolygon(corners, look);
}

void CallPainter::Apply(const drawn::Line& call) {
  if (on_screen_) {
    canvas_.DrawScreenLine(call.from, call.to, pen_, opacity_);
    return;
  }
  // The lifts add up: a line with a negative offset under a positive z_offset gets 0.0003 + 0.001
  // + 0.001 = 0.0023.
  const double lift = kLineLift + Lift() + (lines_in_front_ ? kLift : 0);
  canvas_.DrawLine(ToCamera(call.from), ToCamera(call.to), pen_,
                   {nullptr, opacity_, depth_test_, lift});
}

void CallPainter::Apply(const drawn::ScreenLine& call) {
  canvas_.DrawScreenLine(call.from, call.to, pen_, opacity_);
}

void CallPainter::Apply(const drawn::Polygon& call) {
  std::array<PaintedCorner, 4> corners;
  for (int i = 0; i < 4; ++i) corners[i] = {call.points[i], call.colours[i]};
  Fill(std::span(corners).first(call.quad ? 4 : 3), nullptr);
}

void CallPainter::Apply(const drawn::Texture& call) {
  std::array<PaintedCorner, 4> corners;
  // The bounds start inverted, so corners within 0 to 1 shrink them to the part in use: u from
  // 0.25 to 0.5 gives exactly that range.
  double u1 = 1;
  double v1 = 1;
  double u2 = 0;
  double v2 = 0;
  for (int i = 0; i < 4; ++i) {
    const TextureCorner& corner = call.corners[i];
    corners[i] = {corner.point, corner.colour, corner.u, corner.v};
    u1 = std::min(u1, corner.u);
    v1 = std::min(v1, corner.v);
    u2 = std::max(u2, corner.u);
    v2 = std::max(v2, corner.v);
  }
  CanvasTexture texture(*call.bitmap, call.alpha_mode != ALPHA_IGNORED);
  texture.UseOnly(u1, v1, u2, v2);
  // The texture is local, so the canvas must be done with it when Fill returns.
  Fill(corners, &texture);
}

void CallPainter::Apply(const drawn::Handle& call) {
  Vector place = call.point;
  if (!on_screen_) {
    place = canvas_.GetProjection().CameraToScreen(ToCamera(call.point));
    if (place.z <= 0) return;
  }
  // Handles ignore depth, so that they can always be grabbed. Centring one on a pixel keeps its
  // edges sharp.
  place = {std::floor(place.x) + 0.5, std::floor(place.y) + 0.5, 0};
  constexpr double kHalf = kHandleSize / 2;
  std::array<PaintedCorner, 4> corners;
  const Vector offsets[] = {
      {-kHalf, -kHalf, 0}, {kHalf, -kHalf, 0}, {kHalf, kHalf, 0}, {-kHalf, kHalf, 0}};
  for (int i = 0; i < 4; ++i) corners[i] = {place + offsets[i], pen_};
  canvas_.FillScreenPolygon(corners, {nullptr, opacity_});
}

void CallPainter::Apply(const drawn::Text& call) {
  canvas_.DrawScreenText(call.x, call.y, call.text, pen_, opacity_);
}

}  // namespace host

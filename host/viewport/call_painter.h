// Paints the draw calls of plug-in classes into a view's image. Main thread.
#pragma once

#include "host/viewport/draw_calls.h"
#include "host/viewport/view_canvas.h"

namespace host {

// Paints the calls of one redraw, starting from the default drawing state.
class CallPainter {
 public:
  // Under the linear workflow the colours of world-space polygons are linear, like the scene's.
  // Pens, bitmaps and everything in screen space are shown as given.
  CallPainter(ViewCanvas& canvas, bool linear_workflow)
      : canvas_(canvas), linear_workflow_(linear_workflow) {}

  // Any bitmap that the call refers to must still be alive.
  void Paint(const DrawCall& call);

 private:
  void Apply(const drawn::WorldSpace& call);
  void Apply(const drawn::ScreenSpace&) { on_screen_ = true; }
  void Apply(const drawn::Pen& call) { pen_ = call.colour; }
  void Apply(const drawn::Transparency& call);
  void Apply(const drawn::LightList&) {}
  void Apply(const drawn::DepthTest& call) { depth_test_ = call.on; }
  void Apply(const drawn::LineOffset& call) { lines_in_front_ = call.value < 0; }
  void Apply(const drawn::Line& call);
  void Apply(const drawn::ScreenLine& call);
  void Apply(const drawn::Polygon& call);
  void Apply(const drawn::Texture& call);
  void Apply(const drawn::Handle& call);
  void Apply(const drawn::Text& call);

  // The corners are given in the current space.
  void Fill(std::span<PaintedCorner> corners, CanvasTexture* texture);
  Vector ToCamera(const Vector& point) const;
  double Lift() const;

  ViewCanvas& canvas_;
  bool linear_workflow_;
  bool on_screen_ = false;
  Matrix matrix_;
  bool in_front_ = false;
  Vector pen_ = Vector(1);
  double opacity_ = 1;
  bool depth_test_ = true;
  bool lines_in_front_ = false;
};

}  // namespace host

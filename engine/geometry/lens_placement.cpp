/*
 * Limits the sizes of a body and its lens, then works out where the lens sits and where its light
 * leaves. ClampBodyAndLens and FitLensToBody change their arguments, while ComputeLensExit only
 * reads them and fills a frame. Fitting and placing share the same offset limits, so an offset
 * that was fitted to a valid body is not moved again.
 */
#include "engine/geometry/lens_placement.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace kavel {
namespace {

constexpr double kLeastSize = 0.01;
constexpr double kLeastReach = 0.001;

// Infinity also becomes the minimum, not a large size.
double AtLeast(double least, double x) {
  return std::isfinite(x) && x > least ? x : least;
}

// Returns the maximum offset of the lens's centre from the middle of a side of the face.
double RoomBeside(double side, double diameter) {
  // A lens as wide as the side has no room and stays centred. A side of 0.8 and a diameter of 0.1
  // leave 0.35 each way.
  return std::max(0.0, (side - diameter) / 2);
}

double ClampOffset(double offset, double room) {
  return std::isnan(offset) ? 0 : std::max(-room, std::min(offset, room));
}

}  // namespace

ProceduralBody BodyOfPreset(const ProceduralPreset& preset) {
  return {preset.width, preset.height, preset.depth, preset.offsetX, preset.offsetY};
}

void ClampBodyAndLens(ProceduralBody& body, ProceduralLensGeometry& lens) {
  body.width = AtLeast(kLeastSize, body.width);
  body.height = AtLeast(kLeastSize, body.height);
  body.depth = AtLeast(kLeastSize, body.depth);
  // An out-of-range type is clamped to the nearest valid one.
  const LensShape type = lens.type;
  lens.type = std::clamp(type, kLensStraight, kLensBent180);
  // The body must be clamped first, since its shorter side limits the diameter.
  lens.diameter = std::min(AtLeast(kLeastSize, lens.diameter), std::min(body.width, body.height));
  // A 90-degree lens may have an L1 of zero because ComputeLensExit adds half the diameter to it.
  lens.l1 = AtLeast(type == kLensBent90 ? 0 : kLeastReach, lens.l1);
  lens.l2 = AtLeast(type >= kLensBent180 ? lens.diameter + kLeastReach : kLeastReach, lens.l2);
  lens.l3 = AtLeast(kLeastReach, lens.l3);
  lens.rotationDeg = FullTurn(lens.rotationDeg);
}

void FitLensToBody(ProceduralBody& body, ProceduralLensGeometry& lens) {
  // The fallbacks are used only for the limits; the body's own width and height stay unchanged.
  const double width = body.width > 0 ? body.width : 0.8;
  const double height = body.height > 0 ? body.height : 0.4;
  const double diameter = lens.diameter > 0 ? lens.diameter : 0.1;
  lens.diameter = AtLeast(kLeastSize, std::min(diameter, std::min(width, height)));
  body.offsetX = ClampOffset(body.offsetX, RoomBeside(width, lens.diameter));
  body.offsetY = ClampOffset(body.offsetY, RoomBeside(height, lens.diameter));
  // The returning leg must also clear the vertical offset. A diameter of 0.1 and an offset of
  // -0.05 require more than 0.15, so a shorter L2 becomes 0.151.
  const double least_l2 = lens.diameter + std::fabs(body.offsetY);
  if (lens.type == kLensBent180 && !(lens.l2 > least_l2)) lens.l2 = least_l2 + kLeastReach;
  if (lens.type == kLensBent90) lens.l1 = AtLeast(1e-5, lens.l1);
}

LensFrame ComputeLensExit(const ProceduralBody& body, const ProceduralLensGeometry& lens) {
  const double diameter = lens.diameter;
  const double turn = lens.rotationDeg > 0 ? std::min(lens.rotationDeg, 360.0) : 0;
  // Without rotation the bend points up, along +y; a rotation of 90 degrees turns it to -x.
  const double roll = -turn * std::numbers::pi / 180 - std::numbers::pi / 2;
  const double c = std::cos(roll), s = std::sin(roll);
  LensFrame frame;
  frame.cx = ClampOffset(body.offsetX, RoomBeside(body.width, diameter));
  frame.cy = ClampOffset(body.offsetY, RoomBeside(body.height, diameter));
  frame.roll_rad = roll;
  frame.l1_eff = lens.type == kLensBent90 ? diameter / 2 + lens.l1 : lens.l1;
  // The lens's sideways reach, and where it ends along the axis.
  double reach = 0;
  double end = frame.l1_eff;
  frame.proj_dir = {0, 0, 1};
  if (lens.type == kLensBent90) {
    reach = diameter + lens.l2;
    frame.proj_dir = {c, -s, 0};
  } else if (lens.type == kLensBent180) {
    reach = lens.l2;
    // Negative when L3 exceeds L1: the light then exits behind the face.
    end = lens.l1 - lens.l3;
    frame.proj_dir = {0, 0, -1};
  }
  frame.lens_exit = {frame.cx + reach * c, frame.cy - reach * s, end};
  frame.lens_origin = {frame.cx, frame.cy, 0};
  frame.lens_axis_x = {c, -s, 0};
  frame.lens_axis_y = {-s, -c, 0};
  // The lens mesh has its z negated and extends along -z, so this axis turns it back out of the
  // face.
  frame.lens_axis_z = {0, 0, -1};
  return frame;
}

}  // namespace kavel

/*
 * Draws a projector's aim line, screen, beam and range frames as lines, with translucent fills
 * under the screen and the beam. Everything is in beam space, where the beam starts at the origin,
 * so world points are first multiplied by the inverse of the beam's frame. The fills depend on
 * `glows` and on a bitmap being available, while the lines are drawn without either. Each entry
 * point sets its own pen before its lines and does not rely on what another left behind.
 */
#include "plugin/projector/view/beam_drawing.h"

#include <algorithm>
#include <functional>
#include <vector>

#include "engine/display/tr_scale.h"
#include "plugin/base/host_colours.h"
#include "plugin/base/preferences.h"
#include "plugin/projector/parameters/colours.h"
#include "plugin/projector/parameters/values.h"
#include "plugin/projector/view/primitives.h"

namespace kavel {
namespace {

constexpr host::Vector kWhite = {1, 1, 1};
// The range frames are this grey with a share of the beam's colour.
constexpr host::Vector kRangeFrameGrey = {0.196, 0.196, 0.21};
constexpr double kRangeFrameTint = 0.3;
constexpr double kDashToWidth = 0.2;
constexpr std::int32_t kFadeTextureFlags = 0x200000;

// The throw range of the mounted lens decides the colour; without a mounted lens it is the beam's
// own.
host::Vector FrustumColour(const host::BaseObject& object, const LensRange& range) {
  return ToHostColour(range.mounted ? ThrowRangeColour(range.mounted->tr_min, range.mounted->tr_max)
                                    : BeamColour(object));
}

std::vector<Frustum> FrustaOf(const BeamDrawing& drawing) {
  const host::BaseContainer& data = drawing.object.Data();
  std::vector<Frustum> frusta;
  if (Get(data, STACK_SHOW_OUTLINE)) frusta = StackFrusta(data, drawing.record, drawing.beam);
  // One unit without a finite position does not cost the others their outline: of three, two
  // remain.
  std::erase_if(
      frusta, [](const Frustum& unit) { return !IsFinite(unit.apex) || !IsFinite(unit.corners); });
  // Reached when the outlines are switched off or no unit was left. The list is therefore never
  // empty, and the beam is drawn as one frustum from the origin to the picture.
  if (frusta.empty()) frusta.push_back({{}, drawing.beam.Picture()});
  return frusta;
}

struct BeamSide {
  host::Vector apex;
  host::Vector from;
  host::Vector to;
  double distance = 0;  // from the eye
};

// Translucent surfaces blend correctly only from the farthest to the nearest.
std::vector<BeamSide> SidesFarToNear(const std::vector<Frustum>& frusta, const host::Vector& eye) {
  std::vector<BeamSide> sides;
  for (const auto& [apex, corners] : frusta) {
    for (std::size_t i = 0; i < corners.size(); ++i) {
      // The modulo closes the ring: with four corners, the last side runs from corner 3 back to
      // corner 0.
      const host::Vector& to = corners[(i + 1) % corners.size()];
      // Measured from the eye to the centroid of the triangle, the mean of its three points.
      sides.push_back({apex, corners[i], to, Length((apex + corners[i] + to) * (1.0 / 3) - eye)});
    }
  }
  // Distances of 3, 9 and 5 are drawn as 9, 5, 3. Sides at equal distance keep the order in which
  // they were added.
  std::ranges::stable_sort(sides, std::greater(), &BeamSide::distance);
  return sides;
}

void DrawBeamFade(const BeamDrawing& drawing, const std::vector<Frustum>& frusta) {
  host::BaseDraw& view = drawing.view;
  const host::BaseBitmap* ramp =
      BeamFadeRamp(&view.GetDocument(), SlideStrength(drawing.object.Data()));
  if (ramp == nullptr) return;
  const host::Vector colour = ToHostColour(BeamColour(drawing.object));
  // The camera's position is a world point, but the sides are in beam space. Without the
  // conversion the distances, and with them the drawing order, would be wrong.
  const host::Vector eye = Inverse(drawing.beam.frame) * view.GetCameraMatrix().off;
  const Unlit unlit(view);
  for (const BeamSide& side : SidesFarToNear(frusta, eye)) {
    const host::Vector normal = Normalized(Cross(side.from - side.apex, side.to - side.apex));
    // The apex is given twice, which folds the four-cornered texture into a triangle. The last
    // coordinate runs from 0 at the apex to 1 at the picture, so the ramp follows the beam's
    // length.
    const host::TextureCorner corners[] = {{side.apex, colour, normal, 0.5, 0},
                                           {side.apex, colour, normal, 0.5, 0},
                                           {side.to, colour, normal, 1, 1},
                                           {side.from, colour, normal, 0, 1}};
    view.DrawTexture(*ramp, corners, host::ALPHA_BLENDED, kFadeTextureFlags);
  }
}

}  // namespace

void DrawAimLine(const BeamDrawing& drawing, const host::Vector& world_target) {
  const host::Vector target = Inverse(drawing.beam.frame) * world_target;
  if (!IsFinite(target)) return;
  drawing.view.SetPen(kWhite);
  drawing.view.DrawLine({}, target);
}

void DrawScreen(const BeamDrawing& drawing) {
  const HostCorners screen = drawing.beam.Screen();
  if (const host::BaseBitmap* tile = drawing.glows ? ScreenFillTile() : nullptr) {
    const Unlit unlit(drawing.view);
    DrawTexturedQuad(drawing.view, *tile, screen,
                     {.tint = ToHostColour(ScreenColour(drawing.object))});
  }
  // The outline comes after the fill, which would otherwise blend over it.
  drawing.view.SetPen(kWhite);
  DrawClosedLine(drawing.view, screen);
}

void DrawBeam(const BeamDrawing& drawing, const LensRange& range) {
  const std::vector<Frustum> frusta = FrustaOf(drawing);
  if (drawing.glows && PrefsBeamFade()) DrawBeamFade(drawing, frusta);
  drawing.view.SetPen(FrustumColour(drawing.object, range));
  for (const Frustum& frustum : frusta) {
    for (const host::Vector& corner : frustum.corners) drawing.view.DrawLine(frustum.apex, corner);
  }
}

void DrawRangeFrames(const BeamDrawing& drawing, const LensRange& range) {
  const bool hold_distance = CalcModeIndexOf(drawing.object.Data()) == kModeDistance;
  // A pure red beam gives 0.3 + 0.196 = 0.496 red, 0.196 green and 0.21 blue, so the frames stay
  // darker than the beam.
  drawing.view.SetPen(FrustumColour(drawing.object, range) * kRangeFrameTint + kRangeFrameGrey);
  for (const HostCorners& frame : RangeFrames(drawing.beam, range.ratios, hold_distance)) {
    if (!IsFinite(frame)) continue;
    // The first edge sets the dash for the whole frame: 400 long gives 80. An edge of 3 would give
    // 0.6 and is raised to 1, so the dash length cannot shrink to zero with a tiny frame.
    const double dash = std::max(kDashToWidth * Length(frame[1] - frame[0]), 1.0);
    for (std::size_t i = 0; i < frame.size(); ++i) {
      DrawDashedLine(drawing.view, frame[i], frame[(i + 1) % frame.size()], dash);
    }
  }
}

}  // namespace kavel

// A scene seen obliquely from behind its projectors, and what the last redraw left in its view.
#pragma once

#include <vector>

#include "host/driver/view_input.h"
#include "host/viewport/redraw.h"
#include "host/viewport/view_list.h"
#include "plugin/projector/view/dock.h"
#include "plugin/projector/view/handles.h"
#include "tests/support/projector_scene.h"

namespace kavel {

// The tolerance bounds the distance between the points, not each axis: with 0.1, a point that is
// off by 0.08 in both x and y fails, as it lies 0.113 away.
#define EXPECT_AT(point, expected, tolerance) \
  EXPECT_NEAR(Length((point) - (expected)), 0, tolerance)

// Select and DragBy settle before they return, LookFrom does not. The helpers that read draw calls
// see only what has been drawn by then.
class ViewScene : public ProjectorScene {
 protected:
  ViewScene() { LookFrom({650, 380, -520}, {0, 0, 260}); }

  host::BaseDraw& View() const { return *document_->GetActiveBaseDraw(); }

  // The eye and the point looked at have to differ, because their difference gives the direction.
  void LookFrom(const host::Vector& eye, const host::Vector& at) const {
    host::Matrix camera = FrameFromDirection(at - eye, {0, 1, 0}, 0);
    camera.off = eye;
    View().GetEditorCamera().SetMg(camera);
  }

  host::BaseObject& Select(host::BaseObject& object) {
    document_->SetActiveObject(&object);
    Settle();
    return object;
  }

  // Turned about three axes and moved, so that code which mixes up local and world coordinates
  // gives wrong places for a projector below it.
  host::BaseObject* AddTurnedParent() {
    host::BaseObject* parent = document_->InsertObject(host::BaseObject::Alloc(host::Onull));
    parent->SetRelRot({0.3, -0.15, 0.2});
    parent->SetRelPos({-40, 30, 10});
    return parent;
  }

  // The object has to be a projector, since the result is not checked. The reference lets a test
  // change the state in place.
  static ViewState& State(host::BaseObject& projector) {
    return ViewedProjectorOf(&projector)->state;
  }
  static host::Vector Lens(const host::BaseObject& projector) { return Cone(projector).world.off; }
  static host::Vector Target(const host::BaseObject& projector) {
    return *ScreenCentreOfGenerator(&projector);
  }

  // Fractions of a pixel stay in the result. HandleAt cuts them off and DragBy rounds the start
  // down.
  Point2 PixelOf(const host::Vector& point) const {
    const host::Vector place = View().WorldToScreen(point);
    return {place.x, place.y};
  }

  // Laid out afresh from the present data, cache and seat, so it can differ from what the last
  // redraw showed.
  DockCell Cell(host::BaseObject& projector) const {
    return LayOutDockCell(projector.Data(), RecordsOf(&projector)->cache, View(),
                          State(projector).seat);
  }

  std::optional<Handle> HandleAt(host::BaseObject& projector, Point2 at,
                                 std::int32_t qualifier = 0) const {
    const std::int32_t id = host::ObjectDataOf(projector)->DetectHandle(
        projector, View(), static_cast<std::int32_t>(at.x), static_cast<std::int32_t>(at.y),
        qualifier);
    return id == host::kNoHandle ? std::nullopt : std::optional(Handle{id});
  }

  // What projectors have drawn there.
  TouchedPart PartAt(Point2 at) const {
    return FindTouchedPart(View(), at, false).value_or(TouchedPart());
  }

  // In two steps.
  void DragBy(Point2 from, Point2 way, std::int32_t qualifier = 0,
              host::DragEnd end = host::DragEnd::kRelease) {
    // The steps are relative: a way of {40, 10} becomes two moves of {20, 5}, each with the same
    // qualifier.
    const host::PointerStep half = {way.x / 2, way.y / 2, qualifier};
    host::PressInView(View(),
                      {std::floor(from.x), std::floor(from.y), qualifier, {half, half}, end});
    Settle();
  }

  // Copies the calls of one kind in the order of drawing, which IconPlaces depends on.
  template <class Call>
  std::vector<Call> Drawn() const {
    std::vector<Call> calls;
    for (const host::DrawCall& call : View().GetCalls()) {
      if (const Call* wanted = std::get_if<Call>(&call)) calls.push_back(*wanted);
    }
    return calls;
  }

  // The centres of the icon in the order of drawing: in the scene first, then in the toolbar.
  std::vector<Point2> IconPlaces(HudIcon icon) const {
    std::vector<Point2> places;
    for (const auto& texture : Drawn<host::drawn::Texture>()) {
      if (texture.bitmap != DescriptionIcon(icon)) continue;
      const host::Vector centre = Lerp(texture.corners[0].point, texture.corners[2].point, 0.5);
      places.push_back({centre.x, centre.y});
    }
    return places;
  }
  // Takes the first place and throws if the icon was not drawn.
  Point2 Icon(HudIcon icon) const { return IconPlaces(icon).at(0); }

  // The lines that are not drawn in screen space, in the world.
  std::vector<host::drawn::Line> SceneLines() const {
    std::vector<host::drawn::Line> lines;
    const host::Matrix* space = nullptr;
    for (const host::DrawCall& call : View().GetCalls()) {
      // A matrix holds for all lines that follow, until another replaces it or screen space ends
      // it. Lines before the first matrix are left out too.
      if (const auto* world = std::get_if<host::drawn::WorldSpace>(&call)) space = &world->matrix;
      if (std::holds_alternative<host::drawn::ScreenSpace>(call)) space = nullptr;
      const auto* line = std::get_if<host::drawn::Line>(&call);
      if (line == nullptr || space == nullptr) continue;
      lines.push_back({*space * line->from, *space * line->to});
    }
    return lines;
  }
  bool HasLine(const host::Vector& from, const host::Vector& to) const {
    // The direction counts: a line drawn from the second point to the first does not match.
    return std::ranges::any_of(SceneLines(), [&](const host::drawn::Line& line) {
      return Length(line.from - from) < 1e-6 && Length(line.to - to) < 1e-6;
    });
  }
};

}  // namespace kavel

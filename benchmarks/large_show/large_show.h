// A large show: rows of projectors on one finely meshed facade, with the luma map on.
#pragma once

#include <cmath>
#include <vector>

#include "../illuminance/wall.h"
#include "../projector/installation.h"
#include "host/driver/view_input.h"
#include "plugin/illuminance/illuminance.h"

namespace kavel {

class LargeShow {
 public:
  // The facade has room for 200 pictures, which overlap their neighbours.
  LargeShow(int projectors, int triangles) : installation_(projectors, InRows) {
    dragged_ = &installation_.First();
    AddFacade(triangles);
    Document().GetActiveRenderData()->InsertVideoPost(
        host::BaseVideoPost::Alloc(kLumaMapVideoPost));
    View().SetParameter(host::VIEW_LIGHT_MAP, 1);
    View().GetEditorCamera().SetMl({Target() + host::Vector(300, 200, -1500)});
    Document().SetActiveObject(dragged_);
    host::EventAdd();
    host::RunFor(1000);
  }

  host::BaseDocument& Document() { return installation_.Document(); }
  host::BaseDraw& View() { return *Document().GetActiveBaseDraw(); }
  // Where the selected projector aims.
  host::Vector Target() const { return ScreenCentreOfGenerator(dragged_).value(); }

  // Presses on that target and moves the pointer sideways by each of the distances, in pixels.
  void DragTarget(const std::vector<double>& steps) {
    const host::Vector at = View().WorldToScreen(Target());
    host::ViewPress press = {.x = at.x, .y = at.y};
    for (const double dx : steps) press.steps.push_back({.dx = dx});
    host::PressInView(View(), press);
  }

 private:
  static constexpr int kColumns = 20;
  static constexpr int kRows = 10;
  static constexpr double kColumnPitch = 320;  // cm
  static constexpr double kRowPitch = 190;

  static host::Vector InRows(int index) {
    return {kColumnPitch * (index % kColumns), kRowPitch * (index / kColumns), 0};
  }

  // With a relief, so that it shades itself.
  void AddFacade(int triangles) {
    const double width = kColumnPitch * (kColumns + 1);
    const double height = kRowPitch * (kRows + 1);
    const auto rows = static_cast<int>(std::sqrt(triangles / 2 * height / width));
    auto facade = MakeWall(triangles / 2 / rows, rows, width, height);
    for (host::Vector& point : std::span(facade->GetPointW(), facade->GetPointCount())) {
      point.z = std::fmod(std::abs(point.x), 400) < 60 ? -30 : 0;
    }
    facade->Message(host::MSG_UPDATE);
    facade->SetRelPos(InRows(kColumns * kRows - 1) * 0.5 + host::Vector(0, 0, Target().z));
    Document().InsertObject(std::move(facade));
  }

  Installation installation_;
  host::BaseObject* dragged_ = nullptr;
};

}  // namespace kavel

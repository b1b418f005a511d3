// A projector of 8000 lumens throws a picture of 400 x 200 cm on a wall 800 cm in front of its
// lens, which gives 1000 lux. The view looks at the wall from behind the projector and above it.
#pragma once

#include <algorithm>
#include <string>
#include <variant>
#include <vector>

#include "host/loop/parallel.h"
#include "host/system/faults.h"
#include "host/viewport/redraw.h"
#include "plugin/illuminance/illuminance.h"
#include "tests/support/projector_scene.h"

namespace kavel {

class LitScene : public ProjectorScene {
 protected:
  LitScene() {
    View().SetFrame(host::ViewFrame{0, 0, 320, 240});
    View().GetEditorCamera().SetMl({At(0, 150, 100)});
  }
  ~LitScene() override { host::SetWorkerCount(0); }

  host::BaseObject& AddProjector() {
    host::BaseObject& projector = AddCustom();
    Edit(projector, CUSTOM_MATRIX_WIDTH, 200);
    Edit(projector, CUSTOM_MATRIX_HEIGHT, 100);
    Edit(projector, CUSTOM_LUMENS, 8000);
    Edit(projector, CUSTOM_THROW_RATIO_MAX, 2);
    Edit(projector, CUSTOM_THROW_RATIO_MIN, 2);
    Type(projector, CalcMode::kDistance, 800);
    EXPECT_NEAR(Cone(projector).d_scr, 800, 1e-6);
    return projector;
  }

  // Relative to the lens.
  host::Vector At(double x, double y, double z) const { return lens_ + host::Vector(x, y, z); }

  // A grid of quads that faces the projector.
  host::PolygonObject& AddPlate(const host::Vector& middle, double width, double height,
                                int quads_per_side = 1) {
    const int side = quads_per_side + 1;
    auto plate = host::PolygonObject::Alloc(side * side, quads_per_side * quads_per_side);
    host::CPolygon* polygon = plate->GetPolygonW();
    for (int i = 0; i < side * side; ++i) {
      const int column = i % side, row = i / side;
      plate->GetPointW()[i] = {width * column / quads_per_side - width / 2,
                               height / 2 - height * row / quads_per_side, 0};
      if (column > 0 && row > 0) *polygon++ = {i - side - 1, i - side, i, i - 1};
    }
    plate->Message(host::MSG_UPDATE);
    plate->SetRelPos(middle);
    return static_cast<host::PolygonObject&>(*document_->InsertObject(std::move(plate)));
  }

  // Switches the map on for the view and for renders.
  host::BaseVideoPost& AddLumaMap() {
    View().SetParameter(host::VIEW_LIGHT_MAP, 1);
    return *document_->GetActiveRenderData()->InsertVideoPost(
        host::BaseVideoPost::Alloc(kLumaMapVideoPost));
  }

  host::BaseDraw& View() const { return *document_->GetActiveBaseDraw(); }

  template <class Call>
  std::vector<Call> Drawn() const {
    std::vector<Call> calls;
    for (const host::DrawCall& call : View().GetCalls()) {
      if (const Call* each = std::get_if<Call>(&call)) calls.push_back(*each);
    }
    return calls;
  }

  std::vector<std::string> DrawnTexts() const {
    std::vector<std::string> texts;
    for (const auto& call : Drawn<host::drawn::Text>()) texts.push_back(call.text.Utf8());
    return texts;
  }

  double LuxAt(const host::Vector& point) {
    LuxMeasure measure;
    measure.MeasureAt(document_, point, true);
    return measure.Reading().total_lux;
  }

  host::BaseObject& projector_ = AddProjector();
  const host::Vector lens_ = Cone(projector_).world.off;
  host::PolygonObject& wall_ = AddPlate(At(0, 0, 800), 1000, 600, 4);
};

}  // namespace kavel

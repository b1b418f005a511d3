/*
 * Renders a walled scene with five projectors after a solo click on one of them, then reads three
 * pixels of the picture. The fixture gives the viewport and the render settings the same frame, so
 * a world point projected through the view lands on its own pixel in the render. Objects go in
 * first, then the click and a Settle, and the render comes last.
 */
#include "host/render/render.h"
#include "tests/plugin/manager/manager_window.h"

namespace kavel {
namespace {

class SoloRender : public ManagerWindow {
 protected:
  SoloRender() {
    View().SetFrame(kFrame);
    View().GetEditorCamera().SetMl({{0, 0, -1500}});
    document_->GetActiveRenderData()->SetParameter(host::RDATA_XRES, kFrame.right);
    document_->GetActiveRenderData()->SetParameter(host::RDATA_YRES, kFrame.bottom);
  }

  host::BaseDraw& View() const { return *document_->GetActiveBaseDraw(); }

  void AddBox(const host::Vector& middle, const host::Vector& size) {
    host::BaseObject& box = *document_->InsertObject(host::BaseObject::Alloc(host::Ocube));
    box.SetParameter(host::CUBE_SIZE, size);
    box.SetRelPos(middle);
  }

  // New projectors are selected, and so are the last to get a real light.
  void AddSelected(const std::string& name, double x) {
    host::BaseObject& projector = AddCustom();
    Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
    projector.SetName(name);
    projector.SetRelPos({x, 0, 0});
    document_->SetActiveObject(&projector);
    Settle();
  }

  static constexpr host::ViewFrame kFrame = {0, 0, 300, 120};
};

TEST_F(SoloRender, LightsADarkRoomOnlyInTheBeamAndWithShadows) {
  AddBox({0, 0, 1005}, {3000, 1000, 10});
  AddBox({-700, 0, 500}, {40, 1000, 40});  // a pillar, whose shadow falls around x = -800
  // The projectors stand at x = -600, -300, 0, 300 and 600. From P0 at -600 the ray through the
  // pillar at (-700, 500) meets the front of the wall, z = 1005 - 5 = 1000, at x = -800.
  for (int i = 0; i < 5; ++i) AddSelected("P" + std::to_string(i), 300 * i - 600);
  Click("P0", "SO");
  Settle();

  const auto picture = host::RenderPicture(*document_);
  const auto brightness = [&](double x) -> int {
    const host::Vector place = View().GetProjection(kFrame).WorldToScreen({x, 100, 1000});
    return picture->GetPixel(static_cast<int>(place.x), static_cast<int>(place.y)).g;
  };
  EXPECT_GT(brightness(-300), 100);
  // Exactly 0 also rules out stray light from the four projectors that are not soloed.
  EXPECT_EQ(brightness(-800), 0) << "behind the pillar";
  EXPECT_EQ(brightness(1000), 0) << "beside the beam";
}

}  // namespace
}  // namespace kavel

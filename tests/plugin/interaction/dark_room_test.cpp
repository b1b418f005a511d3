#include "host/render/render.h"
#include "plugin/base/preference_store.h"
#include "tests/plugin/manager/manager_window.h"

namespace kavel {
namespace {

// A wall and a pillar before it, with no light but the projectors'.
class DarkRoom : public ManagerWindow {
 protected:
  DarkRoom() {
    View().SetFrame(kFrame);
    View().GetEditorCamera().SetMl({{0, 0, -1500}});
    document_->GetActiveRenderData()->SetParameter(host::RDATA_XRES, kFrame.right);
    document_->GetActiveRenderData()->SetParameter(host::RDATA_YRES, kFrame.bottom);
    AddBox({0, 0, 1005}, {3000, 1000, 10});
    AddBox({-750, 0, 500}, {40, 1000, 40});
  }

  host::BaseDraw& View() const { return *document_->GetActiveBaseDraw(); }

  void AddBox(const host::Vector& middle, const host::Vector& size) {
    host::BaseObject& box = *document_->InsertObject(host::BaseObject::Alloc(host::Ocube));
    box.SetParameter(host::CUBE_SIZE, size);
    box.SetRelPos(middle);
  }

  // New projectors are selected, and so are the last to get a real light.
  void AddSelected(const std::string& name, double x, host::BaseObject* parent = nullptr) {
    host::BaseObject& projector = AddCustom(parent);
    Edit(projector, PROJECTOR_FREE_FROM_TARGET, true);
    projector.SetName(name);
    projector.SetRelPos({x, 0, 0});
    document_->SetActiveObject(&projector);
    Settle();
  }

  // P0 stands on the left, before the pillar. The others can hang from a truss.
  void AddFive(host::BaseObject* truss = nullptr) {
    AddSelected("P0", -600);
    for (int i = 1; i < 5; ++i) AddSelected("P" + std::to_string(i), 150 * i, truss);
  }

  // The real light of P0 makes the only shadow, and the host adds no light of its own.
  void ExpectLightAndShadowOfP0() const {
    const auto picture = host::RenderPicture(*document_);
    const auto brightness = [&](double x) -> int {
      const host::Vector place = View().GetProjection(kFrame).WorldToScreen({x, 100, 1000});
      return picture->GetPixel(static_cast<int>(place.x), static_cast<int>(place.y)).g;
    };
    EXPECT_GT(brightness(-300), 100);
    EXPECT_EQ(brightness(-875), 0) << "behind the pillar";
    EXPECT_EQ(brightness(1300), 0) << "beside all beams";
  }

  static constexpr host::ViewFrame kFrame = {0, 0, 300, 120};
};

TEST_F(DarkRoom, IsLitByTheOnlyProjectorOnSolo) {
  AddFive();
  Click("P0", "SO");
  Settle();
  ExpectLightAndShadowOfP0();
}

TEST_F(DarkRoom, IsLitByTheProjectorThatRendersShow) {
  host::BaseObject& truss = *document_->InsertObject(host::BaseObject::Alloc(host::Onull));
  AddFive(&truss);
  truss.SetRenderMode(host::MODE_OFF);
  Settle();
  ExpectLightAndShadowOfP0();
}

TEST_F(DarkRoom, IsLitByAProjectorThatWasOnlySelectedWithoutMapping) {
  const auto map_pictures = [](bool on) {
    EditPreferences([=](host::BaseContainer& data) { data.SetData(PREFS_CAMERA_MAPPING, on); });
    Settle();
  };
  map_pictures(false);
  AddFive();
  map_pictures(true);
  Click("P0", "SO");
  Settle();
  ExpectLightAndShadowOfP0();
}

}  // namespace
}  // namespace kavel

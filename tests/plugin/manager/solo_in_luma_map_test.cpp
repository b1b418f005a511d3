/*
 * Checks that a solo set in the manager reaches the luma map, in the view as well as in a render.
 * The fixture sets up one projector, a map and matching picture sizes, and Shades() settles the
 * scene and samples one point of the wall in both pictures. The test first samples one beam and
 * then two, and compares the later states with these samples: solo on, solo off, and the soloed
 * projector deleted.
 */
#include <array>

#include "host/driver/window_driver.h"
#include "host/plugins/command_data.h"
#include "host/render/render.h"
#include "plugin/manager/manager.h"
#include "tests/plugin/illuminance/lit_scene.h"

namespace kavel {
namespace {

class ManagerSolo : public LitScene {
 protected:
  ManagerSolo() {
    // The view and the render get the same size, so one pixel position fits both pictures. The
    // frame starts at 0, so right and bottom are its width and height.
    View().SetFrame(kFrame);
    document_->GetActiveRenderData()->SetParameter(host::RDATA_XRES, kFrame.right);
    document_->GetActiveRenderData()->SetParameter(host::RDATA_YRES, kFrame.bottom);
    host::BaseVideoPost& map = AddLumaMap();
    // With a fixed range a colour stands for the same illuminance with one beam and with two; an
    // automatic one could shift between the samples.
    Set(map, LUMA_AUTO_RANGE, false);
    Set(map, LUMA_MAX_LUX, 4000);
    StoreLegendPlacement({0, 0, 0.5});
    Prepare(projector_, "Left");
  }

  // Throws plain light, so that no test card is drawn.
  static host::BaseObject& Prepare(host::BaseObject& projector, const char* name) {
    projector.SetName(name);
    Set(projector, DISPLAY_SLIDE, false);
    return projector;
  }

  // The map's colour on the wall, in the view and in a render.
  std::array<host::Rgb8, 2> Shades() {
    Settle();
    const host::Vector place = View().GetProjection(kFrame).WorldToScreen(At(150, 0, 800));
    const int x = static_cast<int>(place.x);
    const int y = static_cast<int>(place.y);
    return {host::PaintView(View())->GetPixel(x, y),
            host::RenderPicture(*document_)->GetPixel(x, y)};
  }

  static constexpr host::ViewFrame kFrame = {0, 0, 96, 80};
};

TEST_F(ManagerSolo, LeavesOneBeamInTheLumaMapUntilItEndsOrItsProjectorIsDeleted) {
  const auto one_beam = Shades();
  host::BaseObject& right = Prepare(AddProjector(), "Right");
  const auto two_beams = Shades();
  // If the second beam made no difference here, the comparisons below would hold whatever solo
  // did.
  ASSERT_NE(one_beam[0], two_beams[0]);
  ASSERT_NE(one_beam[1], two_beams[1]);
  // Added after the samples and with its lamp off, so it shows up if ending the solo switches on
  // more than was lit before.
  SetProjectorFlag(&Prepare(AddProjector(), "Spare"), MANAGER_LAMP, false);

  ASSERT_TRUE(host::CallCommand(kProjectorManagerCommand));
  host::WindowDriver window(kProjectorManagerCommand);
  const host::PixelPoint solo = {window.FindText(kManagerList, "SO").value().Centre().x,
                                 window.FindText(kManagerList, "Right").value().Centre().y};
  window.Click(kManagerList, solo);
  EXPECT_EQ(Shades(), one_beam);
  window.Click(kManagerList, solo);
  EXPECT_EQ(Shades(), two_beams) << "the spare stays off";

  window.Click(kManagerList, solo);
  // The solo is in effect when its projector goes, so it is the deletion that has to bring Left
  // back.
  Settle();
  document_->DeleteObject(&right);
  EXPECT_EQ(Shades(), one_beam) << "the left one is back";
}

}  // namespace
}  // namespace kavel

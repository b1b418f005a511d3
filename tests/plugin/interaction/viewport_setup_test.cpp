/*
 * Runs the viewport setup command on small scenes and compares its console report, its tick in the
 * menu and the settings it leaves behind. Settings live in three places: the view, the render data
 * of the document and the world container. The tests lower or remove them there, run the command
 * and look again.
 */
#include "host/plugins/commands.h"
#include "host/system/faults.h"
#include "host/system/system.h"
#include "host/viewport/view_list.h"
#include "plugin/interaction/interaction.h"
#include "tests/plugin/interaction/mapped_scene.h"

namespace kavel {
namespace {

class ViewportSetup : public MappedScene {
 protected:
  // The report, without the explanation at its end.
  static std::string Run() {
    // The report is taken from the first console line, so the output of earlier runs has to go.
    host::ClearConsole();
    EXPECT_TRUE(host::CallCommand(kViewportSetupCommand));
    const std::vector<host::ConsoleLine> lines = host::ConsoleLines();
    // Without the explanation, find returns npos and substr keeps the whole line.
    return lines.empty() ? "" : lines[0].text.substr(0, lines[0].text.find(". Merged shadows"));
  }
  static bool IsTicked() {
    return host::GetCommandState(kViewportSetupCommand) == (host::CMD_ENABLED | host::CMD_VALUE);
  }
  static host::BaseContainer& World() { return *host::GetWorldContainerInstance(); }
};

TEST_F(ViewportSetup, RaisesWhatIsTooLowAndSaysSo) {
  AddCustom();
  // A deleted projector must not be counted, so the report below says 1.
  document_->DeleteObject(&AddCustom());
  World().SetData(host::WORLD_VIEW_SHADOW_LIGHTS, 8);
  World().SetData(host::WORLD_VIEW_LIGHTS, 40);
  EXPECT_FALSE(IsTicked());
  EXPECT_EQ(Run(),
            "[Projector] viewport set up for 1 projector(s): shadows -> Colored Layered, high "
            "quality -> on, shadow map 1024 -> 2048, supersampling 1 -> 2x2, shadow-casting lights "
            "8 -> 30 (saved), viewport lights already 40, render anti-aliasing -> Best");
  EXPECT_TRUE(IsTicked());

  // 4096 and 3 lie above the 2048 and 2 that the command asks for, and it must not lower them.
  View().SetParameter(host::VIEW_SHADOW_MAP_SIZE, 4096);
  View().SetParameter(host::VIEW_SUPERSAMPLING, 3);
  Run();
  EXPECT_EQ(Run(),
            "[Projector] viewport set up for 1 projector(s): shadows already Colored Layered, high "
            "quality already on, shadow map already 4096, supersampling already 3x, shadow-casting "
            "lights already 30, viewport lights already 40, render anti-aliasing already Best");

  // The two runs before this one changed nothing and left no undo step, so one undo reaches back
  // to the first run and takes back the anti-aliasing. The viewport lights stay at 40.
  document_->DoUndo();
  EXPECT_FALSE(IsTicked());
  EXPECT_TRUE(Run().ends_with("viewport lights already 40, render anti-aliasing -> Best"));
}

TEST_F(ViewportSetup, IsTickedOnlyWhileEverySettingHolds) {
  for (const host::ViewParameters id : {host::VIEW_SHADOWS, host::VIEW_HIGH_QUALITY,
                                        host::VIEW_SHADOW_MAP_SIZE, host::VIEW_SUPERSAMPLING}) {
    // Repairs what the previous round lowered, so that one setting at a time is wrong.
    Run();
    View().SetParameter(id, View().Data().GetInt32(id) - 1);
    EXPECT_FALSE(IsTicked()) << id;
  }
  for (const auto id : {host::WORLD_VIEW_LIGHTS, host::WORLD_VIEW_SHADOW_LIGHTS}) {
    Run();
    // One below the floor of 30 that the command sets for a small scene.
    World().SetData(id, 29);
    EXPECT_FALSE(IsTicked()) << id;
  }
}

TEST_F(ViewportSetup, CeilingsCoverEveryProjector) {
  // 31 is one more than that floor, so here the number of projectors decides.
  for (int i = 0; i < 31; ++i) document_->InsertObject(host::BaseObject::Alloc(kProjectorObject));
  document_->ExecutePasses({.caches = false});
  Run();
  EXPECT_EQ(World().GetInt32(host::WORLD_VIEW_LIGHTS), 31);
  EXPECT_EQ(World().GetInt32(host::WORLD_VIEW_SHADOW_LIGHTS), 31);
}

TEST_F(ViewportSetup, SkipsWhatIsMissing) {
  document_->GetActiveRenderData()->Remove();
  // With no render data and no world preferences the view can still be set up, which gives a
  // report but no undo step.
  host::MakeFail(host::Fault::kWorldPreferences, host::kAnyType, host::kAlways);
  EXPECT_NE(Run(), "");
  EXPECT_EQ(document_->GetUndoSteps(), 0);
  document_->Views().Remove(&View());
  // Without a view there is nothing to report, yet the command still succeeds, as Run checks, and
  // stays enabled without a tick.
  EXPECT_EQ(Run(), "");
  EXPECT_EQ(host::GetCommandState(kViewportSetupCommand), host::CMD_ENABLED);
}

}  // namespace
}  // namespace kavel

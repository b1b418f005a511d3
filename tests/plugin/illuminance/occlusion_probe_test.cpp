/*
 * Saves a scene with a plate in the beam, a projector whose lamp is off and a lit one named Front,
 * then has the OcclusionScene generator read the file and checks the JSON it returns. The path is
 * all that is handed over, so the results rest on what the saved document holds.
 */
#include "calculations/levels.h"
#include "tests/plugin/illuminance/lit_scene.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

TEST_F(LitScene, TheOcclusionProbeReadsASavedScene) {
  // It shadows the samples on the axis beyond 400 cm and no others.
  AddPlate(At(0, 0, 400), 20, 20);
  wall_.Remove();
  host::BaseObject& dark = AddCustom();
  dark.SetRelPos({5000, 0, 0});
  SetProjectorFlag(&dark, MANAGER_LAMP, false);
  projector_.SetName("Front");
  const ScratchFolder folder;
  const std::string path = folder.Path() / "scene";
  ASSERT_TRUE(host::SaveDocument(*document_, path));

  const Json projectors = GeneratorHookL18("OcclusionScene", {{"path", path}}).at("projectors");
  ASSERT_EQ(projectors.size(), 2u);
  EXPECT_TRUE(projectors[0].at("cone").is_null());
  const Json& lit = projectors[1];
  EXPECT_NEAR(lit.at("lens_exit").at(2).get<double>(), lens_.z, 1e-9);
  // Depth varies slowest and row fastest, over 9 * 7 * 5 = 315 samples. Column 3 and row 2 are the
  // middle ones, so sample(6, 3, 2) = (42 + 3) * 5 + 2 = 227 lies on the axis.
  const auto sample = [](int depth, int column, int row) { return (depth * 7 + column) * 5 + row; };
  const Json& occluded = lit.at("occluded_as_emitter");
  ASSERT_EQ(occluded.size(), 315u);
  EXPECT_EQ(occluded[sample(6, 3, 2)], false);
  EXPECT_EQ(occluded[sample(7, 3, 2)], true);
  EXPECT_EQ(occluded[sample(7, 2, 2)], false);
  // Backwards, the ray runs through the projector's own body.
  EXPECT_EQ(occluded[sample(0, 3, 2)], false);
  EXPECT_EQ(lit.at("occluded_no_emitter").at(sample(0, 3, 2)), true);

  const Json& meter = lit.at("meter");
  ASSERT_EQ(meter.size(), 14u);
  EXPECT_NEAR(meter[7 + 2].at("total").get<double>(), 1000, 1e-6);
  EXPECT_EQ(meter[7 + 2].at("rows").at(0).at(0), "Front");
  EXPECT_EQ(meter[7 + 3].at("rows"), Json::array());
}

}  // namespace
}  // namespace kavel

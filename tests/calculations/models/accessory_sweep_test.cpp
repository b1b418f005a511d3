/*
 * Checks which frame and accessory combinations the L7 "DbScan" builds for a model, and how it
 * condenses meshes into sums. The first test writes a tiny catalogue and points the shared
 * DatabaseService at it, so the plan and sums can be worked out by hand. The second sweeps the
 * sample catalogue twice and expects equal results.
 */
#include "calculations/levels.h"
#include "engine/catalogue/database_service.h"
#include "engine/catalogue/storage/schema.h"
#include "engine/placement/choice_ids.h"
#include "tests/engine/catalogue/scratch_catalogue.h"
#include "tests/support/projector_scene.h"

namespace kavel {
namespace {

using AccessorySweep = ProjectorScene;
using Plan = std::vector<std::pair<int, int>>;  // frame and accessory choices

// A choice that matches no accessory in the scratch catalogue.
constexpr int kProbe = 988654;

Json Sweep() {
  return ParityLevelL7("DbScan", Json());
}

// Reads the builds of the first lens entry in sweep order, so comparing plans checks the order
// too.
Plan PlanOf(const Json& model) {
  Plan plan;
  for (const Json& build : model["lenses"][0]["builds"]) {
    plan.emplace_back(build["frame_choice"], build["hand_choice"]);
  }
  return plan;
}

TEST_F(AccessorySweep, FollowsItsPlanAndSummarisesMeshes) {
  const ScratchCatalogue file;
  ASSERT_TRUE(CreateEmptyCatalogue(file.Path()));
  file.Run(R"(
      INSERT INTO Projectors (IdProjector, IdBrand, Label, Ref)
          VALUES (1, 1, 'bare', 'B'), (2, 1, 'equipped', 'E'), (3, 1, 'with cap', 'W');
      INSERT INTO Lenses (IdLens, IdBrand, Label, Ref) VALUES (9, 1, 'zoom', 'Z');
      INSERT INTO Relations (IdProjector, IdLens, IsDefault) VALUES (1, 9, 1);
      INSERT INTO AccessoryType (IdAccessoryType, Label) VALUES (1, 'Cap');
      INSERT INTO Accessories (IdAccessory, Label, IdAccessoryType, Model3DName)
          VALUES (5, 'frame', NULL, NULL), (6, 'arm', NULL, NULL), (7, 'cap', 1, 'ring');
      INSERT INTO AccessoryFrame (IdAccessory, IdFrameType) VALUES (5, 1);
      INSERT INTO ProjectorAccessories (IdProjector, IdAccessory) VALUES (2, 5), (2, 6), (3, 7);
      INSERT INTO Model3D (Model3DName, FileFormat, ModelFile) VALUES ('ring', 'json',
          '{"meshes": [{"vertices": [[1, 2, 3], [4, 5, 6], [0, 0, 1]], "faces": [[0, 1, 2]]}]}'))");
  DatabaseService::Instance().SetCandidatePaths({file.Path()});

  const Json scan = Sweep();
  // The bare model is swept without a lens and with its zoom, 5 builds each time. The other two
  // have no lens, and 9 builds.
  ASSERT_EQ(scan["combos"], 2 * 5 + 9 + 9);
  EXPECT_EQ(PlanOf(scan["models"][0]), (Plan{{0, 0}, {0, 0}, {1, 0}, {kProbe, 0}, {0, kProbe}}));
  // Accessory ids become choices by adding 1000, so 5 is 1005. The frame is also tried in the
  // accessory's place. A model with a single accessory, like the third, uses it for both
  // arguments.
  const auto with = [](int frame, int hand) {
    return Plan{{0, 0},    {0, 0},     {1, 0},      {frame, 0},   {kProbe, 0},
                {0, hand}, {0, frame}, {0, kProbe}, {frame, hand}};
  };
  EXPECT_EQ(PlanOf(scan["models"][1]), with(1005, 1006));
  EXPECT_EQ(PlanOf(scan["models"][2]), with(1007, 1007));

  // With no lens chosen the build falls back to the model's default lens, while the stack keeps 0.
  const Json& without_lens = scan["models"][0]["lenses"][0]["builds"][0];
  EXPECT_EQ(without_lens["build"]["lens"], 9);
  EXPECT_EQ(without_lens["stack"]["lens"], 0);

  // The first two builds have the same choices, 0 and 0, but the second is made with the custom
  // frame and has no lens zones.
  const Json& builds = scan["models"][2]["lenses"][0]["builds"];
  EXPECT_TRUE(builds[0]["build"].contains("lens_zones"));
  EXPECT_FALSE(builds[1]["build"].contains("lens_zones"));
  EXPECT_EQ(builds[1]["build"]["stack_frame_choice"], kCustomFrameChoice);
  // In the host's centimetres with z mirrored, and the triangle as (0, 2, 1, 1).
  const Json& cap = builds[0]["build"]["caps"][0];
  // Points are weighted by position, 1, 2 and 3, so swapped points would change the sum: 100 * (0
  // + 6 - 3) = 300.
  EXPECT_EQ(cap["psum"], 100 * ((1 + 2 - 3) + 2 * (4 + 5 - 6) + 3 * -1));
  // The corners after the first have weights 3, 5 and 7, which gives 18. The first is index 0 and
  // adds nothing.
  EXPECT_EQ(cap["fsum"], 3 * 2 + 5 * 1 + 7 * 1);
  EXPECT_EQ(builds[0]["stack"]["caps"][0]["has_mesh"], true);
  EXPECT_EQ(builds[0]["stack"]["caps"][0]["np"], 0);

  // Takes the scratch file out of the shared service. Without a candidate there is no catalogue to
  // sweep, which must throw and not give an empty scan.
  DatabaseService::Instance().SetCandidatePaths({});
  EXPECT_THROW(Sweep(), std::runtime_error);
}

TEST_F(AccessorySweep, GivesTheSameForTheSampleCatalogueTwice) {
  const Json scan = Sweep();
  EXPECT_EQ(scan["models"].size(), GetProjectorDatabase()->Projectors().size());
  EXPECT_TRUE(scan == Sweep());
}

}  // namespace
}  // namespace kavel

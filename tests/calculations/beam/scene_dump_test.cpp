/*
 * Saves a small scene to a scratch file, has the L4 "Scene" generator read it back, and checks the
 * JSON that comes out. The tests build the scene in the fixture's document and go through Dump,
 * which settles it first, or DumpAsItIs, which saves it with changes still pending. Expected
 * values come from the geometry of one beam that meets a wall 5 m away.
 */
#include "calculations/levels.h"
#include "calculations/vector_json.h"
#include "tests/support/projector_scene.h"
#include "tests/support/scratch_folder.h"

namespace kavel {
namespace {

class SceneDump : public ProjectorScene {
 protected:
  void AddCube(const host::Vector& centre, const host::Vector& size,
               host::BaseObject* parent = nullptr) {
    host::BaseObject* cube = document_->InsertObject(host::BaseObject::Alloc(host::Ocube), parent);
    cube->GetDataInstance()->SetData(host::CUBE_SIZE, size);
    cube->SetRelPos(centre);
  }

  Json Dump() {
    Settle();
    return DumpAsItIs();
  }

  // Saves the document as it stands, so the dump has to evaluate the scene by itself. Later calls
  // in a test write over the same file.
  Json DumpAsItIs() {
    const std::filesystem::path file = folder_.Path() / "scene";
    EXPECT_TRUE(host::SaveDocument(*document_, file));
    const Json dump = GeneratorHookL4("Scene", {{"path", file.string()}});
    EXPECT_EQ(dump["path"], file.string());
    // The generator works on the saved copy and must leave the active document as it was.
    EXPECT_EQ(host::GetActiveDocument(), document_);
    return dump;
  }

  ScratchFolder folder_;
};

// 5000 lumens on 6.25 m x 3.515625 m, 5 m away, with a small shade on the axis.
TEST_F(SceneDump, MeasuresTheBeamOfAProjector) {
  AddCustom().SetName("Front");
  AddCube({0, 0, 250}, {10, 10, 10});
  // Lengths are in centimetres: the cube is 10 deep around z = 505, so its front face lies at 500.
  AddCube({0, 0, 505}, {2000, 2000, 10});
  const Json dump = Dump();
  constexpr double kArea = 6.25 * 3.515625;
  // The shade's front at z = 245 throws a shadow about 10 * 500 / 245 = 20 cm wide, or 0.04 m2,
  // which the tolerance absorbs.
  EXPECT_NEAR(dump["lit_area"]["area"], kArea, 0.3);

  const Json& projector = dump["projectors"].at(0);
  EXPECT_EQ(projector["name"], "Front");
  // The handle sits on the top edge of the picture, half of 351.5625 cm above the axis.
  EXPECT_NEAR(
      Length(ParseVectorJson(projector["handle"]["position"]) - host::Vector(0, 175.78125, 500)), 0,
      1e-9);
  EXPECT_EQ(ParseVectorJson(projector["handle"]["direction"]), host::Vector(1, 0, 0));
  EXPECT_EQ(projector["draw"]["d_scr"], projector["cone"]["d_scr"]);

  const Json& probes = projector["probes"];
  ASSERT_EQ(probes.size(), 140u);
  // The 140 probes are 4 layers of 7 by 5. The lit ones make up 5 by 3 in a layer, which leaves
  // the outer ring dark.
  EXPECT_EQ(
      std::ranges::count(probes, true, [](const Json& probe) { return probe[0].get<bool>(); }),
      4 * 5 * 3);
  EXPECT_EQ(probes[0], Json({false, 0, 0, 0}));
  // Third layer, middle of the 7 by 5 grid. The shade on the axis does not darken this probe.
  const Json& centre = probes[2 * 35 + 3 * 5 + 2];
  EXPECT_NEAR(centre[1], 5000 / kArea, 1e-6);
  EXPECT_NEAR(centre[2], 500, 1e-6);
  EXPECT_NEAR(centre[3], 5000 / kArea, 1e-6);

  const Json& meter = projector["meter"];
  ASSERT_EQ(meter.size(), 6u);
  EXPECT_EQ(meter[1]["rows"].size(), 1u);
  EXPECT_NEAR(meter[2]["rows"][0][3], 6250.0 / 1920, 1e-6);
  EXPECT_EQ(meter[3], (Json{{"occlusion", true}, {"total", 0}, {"rows", Json::array()}}));
}

TEST_F(SceneDump, CountsNoLightOnWhatIsBelowAProjector) {
  host::BaseObject& projector = AddCustom();
  AddCube({0, 0, 505}, {2000, 2000, 10});
  const double area = Dump()["lit_area"]["area"];
  // As a child of the projector the cube must neither count as lit nor cast a shadow. Its shadow
  // would be about 0.67 m2, far above the tolerance.
  AddCube({0, 0, 250}, {40, 40, 10}, &projector);
  EXPECT_NEAR(Dump()["lit_area"]["area"], area, 1e-9);
}

TEST_F(SceneDump, LeavesOutNestedProjectorsAndTheBeamOfAnUnlitOne) {
  // A projector under another object is not listed, even when it is the sole one in the scene.
  AddCustom(document_->InsertObject(host::BaseObject::Alloc(host::Onull)));
  EXPECT_EQ(Dump()["projectors"], Json::array());
  SetProjectorFlag(&AddCustom(), MANAGER_LAMP, false);
  const Json projector = Dump()["projectors"].at(0);
  EXPECT_TRUE(projector.at("cone").is_null());
  EXPECT_TRUE(projector.contains("draw"));
  EXPECT_FALSE(projector.contains("probes") || projector.contains("meter"));
}

// The scene hook mutes the others at the next evaluation, and only in the active document.
TEST_F(SceneDump, ShowsTheSceneAsItIsOnceOpened) {
  AddCustom().SetName("Other");
  host::BaseObject& solo = AddCustom();
  solo.SetName("Solo");
  Settle();
  // Set after Settle and dumped without another one, so the file still holds "Other" unmuted and
  // the dump itself has to apply the solo.
  Set(*solo.GetDataInstance(), MANAGER_SOLO, true);
  // Closing a document activates the last one opened, which is not the one that was active.
  host::BaseDocument* later = host::InsertDocument(host::BaseDocument::Alloc());

  const Json projectors = DumpAsItIs()["projectors"];
  ASSERT_EQ(projectors.size(), 2u);
  for (const Json& projector : projectors) {
    EXPECT_EQ(projector["cone"].is_null(), projector["name"] == "Other") << projector["name"];
  }
  host::CloseDocument(later);
}

}  // namespace
}  // namespace kavel

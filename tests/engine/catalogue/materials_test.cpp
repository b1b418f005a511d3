/*
 * Checks which material each part of a lens or projector model gets. A mesh assigns its faces to
 * numbered slots; slots with known names are painted, and the remaining faces fall to one material
 * for the whole model. The tests go from the slots of a lens, through the single material used
 * when no slot can be painted, to a plan that first settles which lens is served, and end with the
 * face groups built from a resolution. The fixture stores the models once, and the tests supply
 * their own tables.
 */
#include "engine/catalogue/materials.h"

#include <gtest/gtest.h>

#include "engine/presets/procedural_preset.h"
#include "tests/engine/catalogue/scratch_catalogue.h"

namespace kavel {
namespace {

PbrMaterialRow Material(std::int32_t id, const char* label) {
  PbrMaterialRow row;
  row.IdPbrMaterial = id;
  row.Label = label;
  return row;
}

// Six triangles in the given slots.
std::string SixFaces(const std::string& slot_names, const std::string& slots) {
  // An empty slot text leaves the key out altogether, which stands for a mesh whose slots have
  // names but no faces assigned.
  return R"({"materials": [)" + slot_names + R"(], "meshes": [{"vertices": [[0], [1], [2]],
      "faces": [[0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2]])" +
         (slots.empty() ? "" : R"(, "face_materials": )" + slots) + "}]}";
}

// Index 2 is skipped, and index 4 repeats a name without any face using it.
const std::string kNames = R"({"index": 0, "name": "LensOn"}, {"index": 1, "name": "LensOff"},
                              {"index": 3, "name": "Screws"}, {"index": 4, "name": "LensOn"})";

class Materials : public testing::Test {
 protected:
  Materials() {
    // Two faces go to slot 0, three to slot 1 and one to slot 3. The strays below use only the
    // ignored slot 3, the unnamed 2, and 99 and -1, which lie outside the list.
    file_.AddModel("slots", SixFaces(kNames, "[0, 0, 1, 1, 1, 3]"));
    file_.AddModel("strays", SixFaces(kNames, "[3, 3, 2, 99, -1, 3]"));
    file_.AddModel("nameless", SixFaces("", "[0, 0, 1, 1, 1, 3]"));
    file_.AddModel("slotless", SixFaces(kNames, ""));
    file_.AddModel("preset", WriteProceduralPreset({.kind = ProceduralPreset::kLens}),
                   "procedural");
  }

  // Each call builds a fresh database from the given materials, so cases can't influence each
  // other; only the model file is shared.
  MaterialResolution ResolveLens(const std::string& model, std::vector<PbrMaterialRow> materials,
                                 bool projecting = false, std::int32_t own = 0) {
    CatalogueTables tables;
    tables.PbrMaterial = std::move(materials);
    ProjectorDatabase database(file_.Path());
    database.TakeTables(std::move(tables));
    LensRow lens;
    lens.Model3DName = model;
    lens.IdPbrMaterial = own;
    return ResolveLensMaterial(database, lens, projecting);
  }

  ModelFile file_;
};

TEST_F(Materials, LensSlotsFollowTheLamp) {
  const std::vector<PbrMaterialRow> all = {Material(1, "LensBody"), Material(2, "LensOff"),
                                           Material(3, "LensOn")};
  // Slot 0 is the glass and follows the lamp, while slot 1 gets the body material in either state.
  // With the lamp on but no LensOn material, the glass falls back to LensOff and is reported as at
  // rest. Labels are matched by exact case, so lensoff is not found.
  const struct {
    std::vector<PbrMaterialRow> materials;
    bool projecting;
    std::int32_t glass, glass_status, body, body_status;
  } cases[] = {
      {all, false, 2, kSlotAtRest, 1, kSlotAtRest},
      {all, true, 3, kSlotLampOn, 1, kSlotAtRest},
      {{Material(2, "LensOff")}, true, 2, kSlotAtRest, 0, kSlotMaterialMissing},
      {{Material(2, "lensoff")}, true, 0, kSlotMaterialMissing, 0, kSlotMaterialMissing},
  };
  for (const auto& c : cases) {
    const MaterialResolution lens = ResolveLens("slots", c.materials, c.projecting);
    EXPECT_EQ(lens.SlotStatus, kSlotsPainted);
    EXPECT_EQ(lens.MaterialStatus, kLensMaterialBySlot);
    // The one face in the slot named Screws is the only one not painted.
    EXPECT_EQ(lens.UnassignedFaces, 1);
    ASSERT_EQ(lens.Slots.size(), 4u);
    EXPECT_EQ(lens.Slots[0].FaceCount, 2);
    EXPECT_EQ(lens.Slots[0].ChosenMaterialId, c.glass);
    EXPECT_EQ(lens.Slots[0].Status, c.glass_status);
    EXPECT_EQ(lens.Slots[1].FaceCount, 3);
    EXPECT_EQ(lens.Slots[1].ChosenMaterialId, c.body);
    EXPECT_EQ(lens.Slots[1].Status, c.body_status);
    EXPECT_EQ(lens.Slots[2].Status, kSlotIgnored);
    EXPECT_EQ(lens.Slots[3].Status, kSlotUnused);
  }
}

TEST_F(Materials, LensWithoutPaintedSlotsGetsOneMaterial) {
  const std::vector<PbrMaterialRow> body = {Material(1, "LensBody")};
  // The first row with that name is used, even if its id is invalid.
  const std::vector<PbrMaterialRow> own = {Material(0, "LensBody"), Material(1, "LensBody"),
                                           Material(7, "Glass"), Material(8, "")};
  // With the longer list the first LensBody has id 0, so the lens's own material decides: 7 is
  // labelled and taken, 8 has an empty label and gives 0, and 9 has no row and gives 0. With the
  // short list LensBody is used whatever the reason the slots failed.
  const struct {
    const char* model;
    std::vector<PbrMaterialRow> materials;
    std::int32_t own, slot_status, material, material_status;
  } cases[] = {
      {"", body, 0, kSlotsNone, 1, kLensMaterialBody},
      {"absent", own, 7, kSlotsModelMissing, 7, kLensMaterialOwn},
      {"preset", own, 8, kSlotsProcedural, 0, kLensMaterialUnlabelled},
      {"nameless", own, 9, kSlotsNone, 0, kLensMaterialNone},
      {"slotless", body, 0, kSlotsWithoutFaces, 1, kLensMaterialBody},
      {"strays", body, 0, kSlotsUnpainted, 1, kLensMaterialBody},
  };
  for (const auto& c : cases) {
    const MaterialResolution lens = ResolveLens(c.model, c.materials, true, c.own);
    EXPECT_EQ(lens.SlotStatus, c.slot_status) << c.model;
    EXPECT_EQ(lens.IdPbrMaterial, c.material) << c.model;
    EXPECT_EQ(lens.MaterialStatus, c.material_status) << c.model;
    // Nothing is painted by slot in these cases, so the single material has to cover all the
    // faces.
    EXPECT_EQ(lens.UnassignedFaces, lens.FaceCount) << c.model;
  }
}

TEST_F(Materials, PlanSettlesTheLensAndTheBody) {
  CatalogueTables tables;
  tables.PbrMaterial = {Material(1, "Paint"), Material(2, "")};
  tables.Projectors = {{.IdProjector = 1, .Model3DName = "slots", .IdPbrMaterial = 1},
                       {.IdProjector = 2, .IdPbrMaterial = 2},
                       {.IdProjector = 3, .IdPbrMaterial = 9}};
  tables.Lenses = {{.IdLens = 10}, {.IdLens = 11}};
  // Projector 1 has two lenses, of which 11 becomes the default below. Projector 2 has one without
  // a default, and projector 3 refers to a lens that has no row.
  tables.Relations = {{.IdProjector = 1, .IdLens = 10},
                      {.IdProjector = 1, .IdLens = 11},
                      {.IdProjector = 2, .IdLens = 10},
                      {.IdProjector = 3, .IdLens = 99}};
  tables.Relations[1].IsDefault = true;
  ProjectorDatabase database(file_.Path());
  database.TakeTables(std::move(tables));

  // An unknown lens 99 is replaced when the projector has a default, as for projector 1, but is
  // kept and marked as not found for projector 3. Lens 11 exists without a relation to projector 2
  // and is served all the same. Asking projector 2 for no lens yields none, because its only
  // relation isn't a default. An unknown projector leaves the whole plan at zero.
  const struct {
    std::int32_t projector, asked, served, status;
    bool found;
    std::int32_t body_status;
  } cases[] = {
      {1, 10, 10, kLensRelated, true, kMaterialOwn},
      {1, 0, 11, kLensByDefault, true, kMaterialOwn},
      {1, 99, 11, kLensReplaced, true, kMaterialOwn},
      {2, 11, 11, kLensUnrelated, true, kMaterialUnlabelled},
      {2, 0, 0, kLensNone, false, kMaterialUnlabelled},
      {3, 99, 99, kLensUnknown, false, kMaterialUnknown},
      {4, 10, 0, 0, false, 0},
  };
  for (const auto& c : cases) {
    const ModelMaterialPlan plan = ResolveModelMaterials(database, c.projector, c.asked, true);
    EXPECT_EQ(plan.IdLens, c.served) << c.projector << " " << c.asked;
    EXPECT_EQ(plan.LensStatus, c.status) << c.projector << " " << c.asked;
    EXPECT_EQ(plan.LensFound, c.found) << c.projector << " " << c.asked;
    EXPECT_EQ(plan.Body.MaterialStatus, c.body_status) << c.projector << " " << c.asked;
    EXPECT_EQ(plan.ProjectorFound, c.projector < 4);
  }
  // The body uses the model with lens slots here, yet its six faces all stay with the one body
  // material.
  EXPECT_EQ(ResolveModelMaterials(database, 1, 0, true).Body.UnassignedFaces, 6);
}

TEST_F(Materials, GroupsHoldTheFacesOfPaintedSlots) {
  CatalogueTables tables;
  tables.PbrMaterial = {Material(1, "LensBody"), Material(2, "LensOff"), Material(3, "LensOn")};
  ProjectorDatabase database(file_.Path());
  database.TakeTables(std::move(tables));
  LensRow lens;
  lens.Model3DName = "slots";
  const MaterialResolution resolution = ResolveLensMaterial(database, lens, false);
  // A copy is needed because the face list is shortened at the end.
  ModelMesh mesh = *database.GetModel3D("slots");
  const std::vector<FaceGroup> groups = GroupFacesBySlot(resolution, mesh);
  // Face 5 belongs to the ignored slot and appears in no group.
  ASSERT_EQ(groups.size(), 2u);
  EXPECT_EQ(groups[0].FaceIndices, (std::vector<std::int32_t>{0, 1}));
  EXPECT_EQ(groups[1].FaceIndices, (std::vector<std::int32_t>{2, 3, 4}));
  // The resolution was made with the lamp off, but a group knows both materials, so switching the
  // lamp needs no new resolution.
  EXPECT_EQ(PickSlotMaterialId(groups[0], true), 3);
  EXPECT_EQ(PickSlotMaterialId(groups[0], false), 2);
  EXPECT_EQ(PickSlotMaterialId(groups[1], true), 1);
  EXPECT_EQ(FindLensMaterialIds(database, true), std::pair(1, 3));
  EXPECT_EQ(FindLensMaterialIds(database, false), std::pair(1, 2));
  // With five slot entries for six faces the mesh no longer matches, and no groups are returned
  // rather than partial ones.
  mesh.faceMaterials.pop_back();
  EXPECT_TRUE(GroupFacesBySlot(resolution, mesh).empty());
}

}  // namespace
}  // namespace kavel

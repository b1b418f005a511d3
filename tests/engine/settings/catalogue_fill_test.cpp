/*
 * Checks how a choice of model, lens, frame, accessory and colour becomes complete projector
 * settings. The fixture keeps the rows in memory and the meshes in a model file on disk, and a
 * database joins the two by model name. Fill returns shared, read-only settings; ReadModelParts
 * works on a copy and replaces its frame, accessories and clashes. Refill puts a new database in
 * place when a test needs other rows.
 */
#include "engine/settings/catalogue_fill.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <memory>
#include <thread>

#include "engine/placement/choice_ids.h"
#include "tests/engine/catalogue/scratch_catalogue.h"

namespace kavel {
namespace {

// A single face whose bounding box has that size.
std::string ModelText(const std::string& width, const std::string& height,
                      const std::string& depth) {
  // The third corner is the only one that has the full width, height and depth, so a single point
  // is enough to check scale and axes.
  return R"({"materials": [{"index": 0, "name": "LensOn"}], "meshes": [{"vertices": [[0, 0, 0], [)" +
         width + ", 0, 0], [" + width + ", " + height + ", " + depth + "], [0, " + height + ", " +
         depth + R"(]], "faces": [[0, 1, 2, 3]], "face_materials": [0]}]})";
}

// Each projector made here uses the same model name, so different projectors can be expected to
// share one mesh. The matrix gives an aspect of 1200 / 1920 = 0.625.
ProjectorRow Projector(std::int32_t id) {
  ProjectorRow row;
  row.IdProjector = id;
  row.MatrixH = 1920;
  row.MatrixV = 1200;
  row.Model3DName = "body";
  return row;
}

LensRow Lens(std::int32_t id) {
  LensRow row;
  row.IdLens = id;
  row.Model3DName = "lens";
  return row;
}

// The ratios follow from the lens id: lens 1 covers 1 to 2 and lens 2 covers 2 to 3. The ratios in
// the settings thus tell which relation was used.
RelationRow Relation(std::int32_t projector, std::int32_t lens) {
  RelationRow row;
  row.IdProjector = projector;
  row.IdLens = lens;
  row.CommercialRatioMin = lens;
  row.CommercialRatioMax = lens + 1;
  row.FormulaRatioLWSW = "L/SW";
  row.ImageCirclePoints = {{-1, -1}, {1, -1}, {0, 1}};
  return row;
}

AccessoryRow Accessory(std::int32_t id, const char* label, std::int32_t type, const char* model) {
  AccessoryRow row;
  row.IdAccessory = id;
  row.Label = label;
  row.IdAccessoryType = type;
  row.Model3DName = model;
  return row;
}

constexpr std::int32_t kFrame = 1, kBareFrame = 2, kCap = 3, kHood = 4, kShade = 5;

// Projectors 1 and 2 accept lenses 1 and 2, with 2 as the default; projector 3 has no lenses.
CatalogueTables Tables() {
  CatalogueTables tables;
  tables.Projectors = {Projector(1), Projector(2), Projector(3)};
  tables.Lenses = {Lens(1), Lens(2)};
  tables.Relations = {Relation(1, 1), Relation(1, 2), Relation(2, 1), Relation(2, 2)};
  // Positions 1 and 3 are the relations of lens 2, one for each projector.
  tables.Relations[1].IsDefault = tables.Relations[3].IsDefault = true;
  tables.PbrMaterial.resize(2);
  tables.PbrMaterial[0].IdPbrMaterial = 1;
  tables.PbrMaterial[0].Label = "LensOff";
  tables.AccessoryType = {{1, "Cap"}, {2, "Hood"}};
  // The lens cap and the hood name the same model, so their meshes can be compared for sharing.
  // The bare frame and the shade have no model.
  tables.Accessories = {Accessory(kFrame, "Frame", 0, "frame"),
                        Accessory(kBareFrame, "Bare", 0, ""), Accessory(kCap, "Lens cap", 1, "cap"),
                        Accessory(kHood, "Hood", 2, "cap"), Accessory(kShade, "Shade", 2, "")};
  tables.AccessoryFrame.resize(2);
  tables.AccessoryFrame[0] = {kFrame, 7, 3, 2, 0.5};
  tables.AccessoryFrame[1].IdAccessory = kBareFrame;
  for (const AccessoryRow& row : tables.Accessories) {
    tables.ProjectorAccessories.push_back({1, row.IdAccessory});
  }
  // Both clashes need projector 1 with lens 1. The bare frame and the shade have none, so changing
  // to them must empty the list.
  tables.RelationAccessoryConflict = {{1, 1, kFrame, kCollides}, {1, 1, kHood, kCollides}};
  return tables;
}

class CatalogueFill : public testing::Test {
 protected:
  CatalogueFill() {
    // These names have to agree with the Model3DName of the rows, which is the only link between
    // the rows and their meshes.
    file_.AddModel("body", ModelText("0.6", "0.2", "0.8"));
    file_.AddModel("lens", ModelText("0.1", "0.1", "0.3"));
    file_.AddModel("frame", ModelText("0.7", "0.5", "0.9"));
    file_.AddModel("cap", ModelText("0.1", "0.1", "0.01"));
    Refill(Tables());
  }

  void Refill(CatalogueTables tables) {
    database_ = MakeSharedProjectorDatabase(file_.Path());
    database_->TakeTables(std::move(tables));
  }
  std::shared_ptr<const ProjectorSettings> Fill(const ProjectorChoices& choices) const {
    return FillSettingsFromDatabase(database_.get(), choices);
  }

  // Members are destroyed in reverse order, so the database is released before the file it reads
  // from.
  ModelFile file_;
  std::shared_ptr<ProjectorDatabase> database_;
};

TEST_F(CatalogueFill, KnowsOnlyTheCataloguesModels) {
  for (const std::int32_t model : {0, -1, 99}) EXPECT_EQ(Fill({.model = model}), nullptr) << model;
  EXPECT_EQ(FillSettingsFromDatabase(nullptr, {.model = 1}), nullptr);
}

TEST_F(CatalogueFill, TakesTheLensThatFits) {
  // Projector 1 takes its default, lens 2, when asked for 0 or for the unknown 99. Projector 3 has
  // no relations: it keeps the id asked for, even -4, and gets the general range 0.8 to 1.5 and
  // the aspect 9 / 16 = 0.5625 instead of its own 0.625.
  const struct {
    std::int32_t model, asked, lens;
    bool fits;
    double least, most, aspect;
  } cases[] = {
      {1, 1, 1, true, 1, 2, 0.625},         {1, 0, 2, true, 2, 3, 0.625},
      {1, 99, 2, true, 2, 3, 0.625},        {3, 1, 1, false, 0.8, 1.5, 0.5625},
      {3, -4, -4, false, 0.8, 1.5, 0.5625},
  };
  for (const auto& c : cases) {
    // The second pass is served from the cache.
    for (int time = 0; time < 2; ++time) {
      SCOPED_TRACE(std::to_string(c.model) + " with " + std::to_string(c.asked));
      const auto settings = Fill({.model = c.model, .lens = c.asked});
      ASSERT_NE(settings, nullptr);
      EXPECT_TRUE(settings->FromDatabase);
      EXPECT_EQ(settings->HasRelation, c.fits);
      EXPECT_EQ(settings->IdProjector, c.model);
      EXPECT_EQ(settings->IdLens, c.lens);
      EXPECT_EQ(settings->ThrowRatioMin, c.least);
      EXPECT_EQ(settings->ThrowRatioMax, c.most);
      EXPECT_EQ(settings->FormulaRatioLWSW, c.fits ? "L/SW" : "");
      EXPECT_EQ(settings->ImageCirclePoints.size(), c.fits ? 3u : 0u);
      EXPECT_EQ(settings->Aspect, c.aspect);
      EXPECT_EQ(settings->HasLensMesh, c.lens > 0);
      // The groups are read through the pointer even without a lens mesh, so it must then point to
      // an empty list and not be null.
      EXPECT_EQ(settings->LensFaceGroups->size(), c.lens > 0 ? 1u : 0u);
    }
  }
}

TEST_F(CatalogueFill, BringsFiguresIntoRange) {
  // Ratios are rounded and held within the range of a 32-bit integer: 16.5 gives 17, -3 gives 0
  // and 1e12 gives 2147483647, while NaN gives 0. ANSI lumens count only when the ISO figure is
  // not positive, so 0 and 4800 give 4800 but 7000 and 9000 give 7000. Reversed throw limits are
  // swapped, and 0.005 or NaN becomes 0.01.
  const struct {
    std::int32_t matrix_h, matrix_v;
    double ratio_h, ratio_v, iso, ansi, commercial_min, commercial_max;
    ProjectorSettings expected;
  } cases[] = {
      {0,
       -5,
       16.5,
       -3,
       0,
       4800,
       2.0,
       1.2,
       {.MatrixH = 1,
        .MatrixV = 1,
        .ImageRatioH = 17,
        .ImageRatioV = 0,
        .Lumens = 4800,
        .ThrowRatioMin = 1.2,
        .ThrowRatioMax = 2.0,
        .Aspect = 1}},
      {1000,
       500,
       0.4,
       1e12,
       -1,
       -1,
       0.005,
       0.005,
       {.MatrixH = 1000,
        .MatrixV = 500,
        .ImageRatioH = 0,
        .ImageRatioV = 2147483647,
        .Lumens = 0,
        .ThrowRatioMin = 0.01,
        .ThrowRatioMax = 0.01,
        .Aspect = 0.5}},
      {4,
       3,
       NAN,
       9.4,
       7000,
       9000,
       NAN,
       NAN,
       {.MatrixH = 4,
        .MatrixV = 3,
        .ImageRatioH = 0,
        .ImageRatioV = 9,
        .Lumens = 7000,
        .ThrowRatioMin = 0.01,
        .ThrowRatioMax = 0.01,
        .Aspect = 0.75}},
  };
  for (const auto& c : cases) {
    // Each case starts from fresh tables, so no figure carries over. Only projector 1 and its
    // relation to lens 1 are changed, and exactly that pair is filled below.
    CatalogueTables tables = Tables();
    ProjectorRow& row = tables.Projectors[0];
    row.MatrixH = c.matrix_h;
    row.MatrixV = c.matrix_v;
    row.ImageRatioH = c.ratio_h;
    row.ImageRatioV = c.ratio_v;
    row.LumensNormalISO = c.iso;
    row.LumensNormalANSI = c.ansi;
    tables.Relations[0].CommercialRatioMin = c.commercial_min;
    tables.Relations[0].CommercialRatioMax = c.commercial_max;
    Refill(std::move(tables));
    const auto settings = Fill({.model = 1, .lens = 1});
    ASSERT_NE(settings, nullptr);
    EXPECT_EQ(settings->MatrixH, c.expected.MatrixH);
    EXPECT_EQ(settings->MatrixV, c.expected.MatrixV);
    EXPECT_EQ(settings->ImageRatioH, c.expected.ImageRatioH);
    EXPECT_EQ(settings->ImageRatioV, c.expected.ImageRatioV);
    EXPECT_EQ(settings->Lumens, c.expected.Lumens);
    EXPECT_EQ(settings->ThrowRatioMin, c.expected.ThrowRatioMin);
    EXPECT_EQ(settings->ThrowRatioMax, c.expected.ThrowRatioMax);
    EXPECT_EQ(settings->Aspect, c.expected.Aspect);
  }
}

TEST_F(CatalogueFill, SharesMeshesAmongAllThatShowThem) {
  std::shared_ptr<const ProjectorSettings> filled[8];
  std::vector<std::thread> threads;
  for (int i = 0; i < 8; ++i) {
    threads.emplace_back([&, i] {
      // The eight calls cover the four pairs of model and lens twice, with a different colour each
      // time: 0 and 4 share a pair but differ by 0.5 in blue. Each thread writes only its own
      // element, so the array needs no lock.
      filled[i] = Fill({.model = 1 + i % 2, .lens = 1 + i / 2 % 2, .colour = {0, 0, i / 8.0}});
    });
  }
  for (std::thread& thread : threads) thread.join();
  // The database goes first, so the comparisons below also show that the settings keep their
  // meshes alive without it.
  database_.reset();
  for (int i = 0; i < 8; ++i) {
    EXPECT_EQ(filled[i]->BodyMesh, filled[0]->BodyMesh);
    EXPECT_EQ(filled[i]->LensMesh, filled[0]->LensMesh);
    EXPECT_EQ(filled[i]->IdLens, 1 + i / 2 % 2);
    EXPECT_EQ(filled[i]->MaterialColour, (Rgb{0, 0, i / 8.0}));
  }
  // The file holds 0.6, 0.2 and 0.8; the points are in centimetres and the depth axis is reversed.
  EXPECT_EQ(filled[0]->BodyMesh->Points.at(2), (Vector3D{60, 20, -80}));
}

TEST_F(CatalogueFill, FindsModelsThatCouldNotBeReadAtFirst) {
  const std::filesystem::path away = file_.Folder() / "away.db";
  std::filesystem::rename(file_.Path(), away);
  // Without the file the settings are still filled, only without a mesh. That failure must not be
  // remembered, or the call after the file is back would find no mesh either.
  EXPECT_FALSE(Fill({.model = 1})->HasBodyMesh);
  std::filesystem::rename(away, file_.Path());
  EXPECT_TRUE(Fill({.model = 1})->HasBodyMesh);
}

TEST_F(CatalogueFill, MountsFrameAndAccessories) {
  // Frame and accessory are given as choice ids, which have to be converted from database ids;
  // model and lens are database ids as they are.
  ProjectorChoices choices = {.model = 1,
                              .lens = 1,
                              .frame = ChoiceIdFromDatabaseId(kFrame),
                              .accessory = ChoiceIdFromDatabaseId(kHood)};
  // A copy is needed because the filled settings are read-only and the later calls write into
  // them.
  ProjectorSettings settings = *Fill(choices);
  EXPECT_TRUE(settings.HasFrame && settings.FrameHasMesh);
  EXPECT_EQ(settings.FrameLabel, "Frame");
  EXPECT_EQ(settings.FrameIdFrameType, 7);
  EXPECT_EQ(settings.FrameStackMaxTableMount, 3);
  EXPECT_EQ(settings.FrameStackHeight, 0.5);
  EXPECT_EQ(settings.FrameSize, (Vector3D{70, 50, 90}));
  EXPECT_EQ(settings.FrameMesh->Points.size(), 4u);
  // The cap is mounted without being chosen, because its type is Cap; the hood is there only
  // because the choice names it.
  ASSERT_EQ(settings.Caps.size(), 1u);
  EXPECT_EQ(settings.Caps[0].Label, "Lens cap");
  EXPECT_TRUE(settings.HasHandAccessory);
  EXPECT_EQ(settings.HandAccessory.IdAccessory, kHood);
  EXPECT_EQ(settings.HandAccessory.Mesh, settings.Caps[0].Mesh);
  ASSERT_EQ(settings.Clashing.size(), 2u);
  EXPECT_TRUE(settings.Clashing[0].IsFrame);

  // No data of the old frame remains when the new one has no model.
  choices.frame = ChoiceIdFromDatabaseId(kBareFrame);
  choices.accessory = ChoiceIdFromDatabaseId(kShade);
  // The same settings are used again on purpose: size, mesh and clashes of the first frame are
  // still in them and have to be replaced.
  ReadModelParts(*database_, choices, settings, true);
  EXPECT_EQ(settings.FrameIdAccessory, kBareFrame);
  EXPECT_FALSE(settings.FrameHasMesh);
  EXPECT_EQ(settings.FrameSize, Vector3D());
  EXPECT_TRUE(settings.FrameMesh->Points.empty());
  EXPECT_EQ(settings.HandAccessory.Label, "Shade");
  EXPECT_TRUE(settings.HandAccessory.Mesh->Points.empty());
  EXPECT_TRUE(settings.Clashing.empty());

  // The choice of a custom frame leaves no catalogue frame, and the last argument leaves the
  // meshes unread. The cap still reports that it has a mesh, so that flag does not depend on the
  // points being loaded.
  ReadModelParts(*database_, {.model = 1, .lens = 1, .custom_frame = true}, settings, false);
  EXPECT_FALSE(settings.HasFrame || settings.HasHandAccessory);
  EXPECT_EQ(settings.HandAccessory.IdAccessory, 0);
  ASSERT_EQ(settings.Caps.size(), 1u);
  EXPECT_TRUE(settings.Caps[0].HasMesh);
  EXPECT_TRUE(settings.Caps[0].Mesh->Points.empty()) << "not asked for";
}

}  // namespace
}  // namespace kavel

// 3D models and textures read from a catalogue file.
#include <gtest/gtest.h>

#include <thread>

#include "engine/catalogue/model_document.h"
#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/textures.h"
#include "tests/engine/catalogue/scratch_catalogue.h"

namespace kavel {
namespace {

using Faces = std::vector<ModelMesh::Face>;
using Slots = std::vector<std::int32_t>;

// Covers three meshes: one with a transform, one with no vertices and one whose face indexes must
// shift past the first mesh's three vertices.
TEST(ModelDocument, JoinsItsPartsIntoOneMesh) {
  const auto mesh = ParseModelDocument(R"({
    "materials": [{"index": 3, "name": "Glass"}, {"index": 4096, "name": "x"},
                  {"index": -1, "name": "x"}, {"index": 0}, 7],
    "meshes": [
      {"transform": {"scale": {"x": -2}, "position": {"x": 1, "z": 3}},
       "vertices": [[1, 0, 0], ["2"], 5], "faces": [[0, 1, 2]]},
      {"faces": [[0, 0, 0]]},
      {"vertices": [[0, 0, 0], [1, 0, 0], [1, 1, 0]],
       "faces": [[0, 1, 9], [0, 1, 2]], "face_materials": [8, 4]}]})");
  ASSERT_NE(mesh, nullptr);
  // Index 3 stretches the list to four slots, with empty names in the gaps. Entries at 4096 and
  // -1, without an index or that are no object add no slot.
  EXPECT_EQ(mesh->materialSlotNames, (std::vector<std::string>{"", "", "", "Glass"}));
  ASSERT_EQ(mesh->vertices.size(), 6u);
  // Scale comes before position: x is 1 * -2 + 1 = -1.
  EXPECT_EQ(mesh->vertices[0], (ModelMesh::Point{-1, 0, 1}));
  EXPECT_EQ(mesh->vertices[1], (ModelMesh::Point{1, 0, 1}));
  EXPECT_EQ(mesh->vertices[2], (ModelMesh::Point{-3, 0, 1}));
  // The last mesh's [0, 1, 2] becomes 3, 4, 5. Its [0, 1, 9] is dropped because that mesh has no
  // corner 9.
  EXPECT_EQ(mesh->faces, (Faces{{0, 1, 2, -1}, {3, 4, 5, -1}}));
  // A dropped face takes its material 8 with it, so 4 stays with the face it was written for.
  // Faces without a material get -1.
  EXPECT_EQ(mesh->faceMaterials, (Slots{-1, 4}));
}

// A bad fourth corner only turns a quad into a triangle, marked by -1, while a bad corner among
// the first three drops the face. 4294967296 would wrap to 0 in 32 bits and must not pass as
// corner 0. [1.9] loses its fraction, and its absent corners read as 0.
TEST(ModelDocument, DropsFacesWhoseCornersDoNotExist) {
  const struct {
    const char* face;
    Faces read;
  } cases[] = {
      {"[0, 1, 2, 3]", {{0, 1, 2, 3}}},
      {"[0, 1, 2, 9]", {{0, 1, 2, -1}}},
      {"[0, 1, 2, null]", {{0, 1, 2, -1}}},
      {"[0, 1, 2, 1e300]", {{0, 1, 2, -1}}},
      {"[0, 1, 7]", {}},
      {"[0, -1, 2]", {}},
      {"[4294967296, 1, 2]", {}},
      {"[\"nan\", 1, 2]", {}},
      {"[1.9]", {{1, 0, 0, -1}}},
  };
  for (const auto& c : cases) {
    const auto mesh = ParseModelDocument(
        R"({"meshes": [{"vertices": [[0], [1], [2], [3]], "face_materials": [-1e99], "faces": [)" +
        std::string(c.face) + "]}]}");
    EXPECT_EQ(mesh->faces, c.read) << c.face;
    // The parentheses make one -1 per kept face; braces would list two values. The material -1e99
    // fits no slot number and also ends as -1.
    EXPECT_EQ(mesh->faceMaterials, Slots(c.read.size(), -1)) << c.face;
  }
}

TEST(ModelDocument, KeepsTextureCoordinatesOnlyForAllVertices) {
  const auto read = [](const char* uvs) {
    return ParseModelDocument(R"({"meshes": [{"vertices": [[0], [1]], "uvs": )" + std::string(uvs) +
                              "}]}")
        ->uvs;
  };
  // An entry that is no array reads as 0, 0, and the third entry is cut because there are only two
  // vertices.
  EXPECT_EQ(read("[[0.5, 1], 0, [9, 9]]"), (std::vector<ModelMesh::Uv>{{0.5, 1}, {0, 0}}));
  // One entry for two vertices is too few, so none is kept.
  EXPECT_TRUE(read("[[0.5, 1]]").empty());
}

// The first BoxOrigin wins, so y is 2 and not 3. Direction_Projection has no transform and gives
// the zero point, which the later Dir at x 1 does not replace.
TEST(ModelDocument, ReadsTheFirstReferencePointsOfEachKind) {
  const auto mesh = ParseModelDocument(R"({"nodes": [4, {"name": 1},
    {"name": "BoxOrigin", "transform": {"position": {"y": 2}, "rotation": {"y": 90}}},
    {"name": "BoxOrigin", "transform": {"position": {"y": 3}}},
    {"name": "Direction_Projection"}, {"name": "Dir", "transform": {"position": {"x": 1}}}]})");
  ASSERT_NE(mesh, nullptr);
  // Reference points alone make a model, even without a vertex.
  EXPECT_TRUE(mesh->vertices.empty() && mesh->hasBoxOrigin && mesh->hasProjectionDirection);
  EXPECT_EQ(mesh->boxOrigin, (ModelMesh::Point{0, 2, 0}));
  EXPECT_EQ(mesh->boxOriginRotationY, 90);
  EXPECT_EQ(mesh->projectionDirection, ModelMesh::Point{});
}

// Broken JSON, other JSON types, faces without vertices and nodes with unrelated names all give
// null.
TEST(ModelDocument, RefusesWhatHoldsNoModel) {
  for (const char* text : {"", "{", "[]", "7", "{}", R"({"meshes": [{"faces": [[0, 0, 0]]}]})",
                           R"({"nodes": [{"name": "Door"}]})",
                           R"({"format": "kavel.procedural3d", "kind": "ship"})"}) {
    EXPECT_EQ(ParseModelDocument(text), nullptr) << text;
  }
}

// Small limits stand in for a huge document. The first mesh uses two of the three vertices, so
// only one of the second mesh's fits and the third mesh adds nothing.
TEST(ModelDocument, CutsOffHugeModels) {
  const auto mesh = ParseModelDocument(R"({"meshes": [
      {"vertices": [[0], [1]], "faces": [[0, 1, 1], [0, 1, 2]]},
      {"vertices": [[2], [3]], "faces": [[0, 0, 0], [0, 0, 1], [0, 0, 0], [0, 0, 0]]},
      {"vertices": [[4]], "faces": [[0, 0, 0]]}]})",
                                       {.vertices = 3, .faces = 3});
  EXPECT_EQ(mesh->vertices.size(), 3u);
  EXPECT_EQ(mesh->faces, (Faces{{0, 1, 1, -1}, {0, 1, 2, -1}, {2, 2, 2, -1}}));
}

// A single vertex without faces is enough for a model. The text has no apostrophe, as AddModel
// requires.
const std::string kPoint = R"({"meshes": [{"vertices": [[0, 0, 0]]}]})";

TEST(ModelReader, ReadsEachModelOnce) {
  ModelFile file;
  file.AddModel("a", kPoint);
  file.AddModel("other", kPoint, "fbx");
  ProjectorDatabase database(file.Path());
  const ModelMesh* a = database.GetModel3D("a");
  ASSERT_NE(a, nullptr);
  // Names match by case.
  EXPECT_EQ(database.GetModel3D("A"), nullptr);
  EXPECT_EQ(database.GetModel3D(""), nullptr);
  EXPECT_EQ(database.GetModel3D("other"), nullptr);
  file.Run("UPDATE Model3D SET FileFormat = 'json'");
  EXPECT_EQ(database.GetModel3D("other"), nullptr);  // the miss is cached
  // LoadModel3D gets past the remembered miss, which also proves that the update reached the file.
  EXPECT_NE(database.LoadModel3D("other"), nullptr);
  file.Run("DELETE FROM Model3D");
  // The row is gone, yet the same pointer comes back, so the mesh was kept and not read again.
  EXPECT_EQ(database.GetModel3D("a"), a);
}

// An unreadable file says nothing about the model, so this null must not be remembered as a miss,
// unlike the one for a missing table in the next test.
TEST(ModelReader, AsksAgainAfterTheFileCouldNotBeRead) {
  ModelFile file;
  file.AddModel("a", kPoint);
  const std::filesystem::path away = file.Path().string() + ".away";
  std::filesystem::rename(file.Path(), away);
  ProjectorDatabase database(file.Path());
  EXPECT_EQ(database.GetModel3D("a"), nullptr);
  std::filesystem::rename(away, file.Path());
  EXPECT_NE(database.GetModel3D("a"), nullptr);
}

TEST(ModelReader, TakesAFileWithoutModelsForAnAnswer) {
  ModelFile file;
  file.Run("ALTER TABLE Model3D RENAME TO Later");
  ProjectorDatabase database(file.Path());
  EXPECT_EQ(database.GetModel3D("a"), nullptr);
  file.Run("ALTER TABLE Later RENAME TO Model3D");
  file.AddModel("a", kPoint);
  // The missing table counted as a definite miss for "a", so the row added later is not seen.
  EXPECT_EQ(database.GetModel3D("a"), nullptr);
}

TEST(ModelReader, GivesAllThreadsTheSameMesh) {
  ModelFile file;
  file.AddModel("a", kPoint);
  const ProjectorDatabase database(file.Path());
  std::array<const ModelMesh*, 8> found = {};
  std::vector<std::jthread> threads;
  for (const ModelMesh*& mesh : found) {
    // Each thread writes its own element of found, so the writes need no lock.
    threads.emplace_back([&] { mesh = database.GetModel3D("a"); });
  }
  // Destroying a jthread joins it, so every element is written before it is read below.
  threads.clear();
  // Without this check, eight nulls would pass as the same mesh.
  ASSERT_NE(found[0], nullptr);
  for (const ModelMesh* mesh : found) EXPECT_EQ(mesh, found[0]);
}

TEST(ModelReader, ReadsTexturesThatHoldBytes) {
  ModelFile file;
  file.Run(
      "INSERT INTO Texture VALUES (1, 'a.png', NULL, x'00FF10'), (2, 'b', 'c', NULL), "
      "(3, 'b', 'c', x''), (4, 'b', 'c', 'text')");
  const ProjectorDatabase database(file.Path());
  TextureBlob blob = {"kept", "kept", {7}};
  // These ids have no row, a NULL, an empty blob or text in place of a blob. Each is refused and
  // leaves the caller's file name as it was.
  for (const std::int32_t id : {-1, 0, 2, 3, 4, 5}) {
    EXPECT_FALSE(database.ReadTexture(id, blob)) << id;
    EXPECT_EQ(blob.FileName, "kept");
  }
  ASSERT_TRUE(database.ReadTexture(1, blob));
  EXPECT_EQ(blob.FileName, "a.png");
  // A NULL MIME type reads as empty text and does not refuse the texture.
  EXPECT_EQ(blob.MimeType, "");
  // The leading zero byte shows that the data is not cut like a C string.
  EXPECT_EQ(blob.FileData, (std::vector<std::uint8_t>{0, 0xFF, 0x10}));
}

}  // namespace
}  // namespace kavel

// The sample catalogue gives the same figures in every storage form and in every older schema.
#include <gtest/gtest.h>

#include <sstream>

#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/storage/database_writer.h"
#include "engine/optics/lens_windows.h"
#include "tests/engine/catalogue/packed.h"
#include "tests/engine/catalogue/scratch_catalogue.h"
#include "tests/support/cipher.h"

namespace kavel {
namespace {

// Each step reverts the schema by one version. None removes data that Figures reports.
constexpr const char* kSteps[] = {
    "SELECT 1",
    "ALTER TABLE Projectors DROP COLUMN IdSerie; DROP TABLE Series;"
    "ALTER TABLE Model3DMaterial DROP COLUMN IdPbrMaterialOn",
    "CREATE TABLE Old (IdAccessory INTEGER PRIMARY KEY, FrameType INTEGER NOT NULL,"
    " StackMax INTEGER NOT NULL, StackHeight REAL);"
    "INSERT INTO Old SELECT IdAccessory, 3 - IdFrameType,"
    " COALESCE(StackMaxTableMount, StackMaxCeilingMount), StackHeight FROM AccessoryFrame;"
    "DROP TABLE AccessoryFrame; ALTER TABLE Old RENAME TO AccessoryFrame",
    "ALTER TABLE Lenses ADD COLUMN LuminosityLossW REAL;"
    "ALTER TABLE Lenses ADD COLUMN LuminosityLossT REAL;"
    "UPDATE Lenses SET (LuminosityLossW, LuminosityLossT) = (SELECT LuminosityLossW,"
    " LuminosityLossT FROM Relations WHERE Relations.IdLens = Lenses.IdLens);"
    "ALTER TABLE Relations DROP COLUMN LuminosityLossW;"
    "ALTER TABLE Relations DROP COLUMN LuminosityLossT",
    "ALTER TABLE ChassisColor RENAME TO ProjectorColor;"
    "ALTER TABLE ProjectorColor RENAME COLUMN IdChassisColor TO IdProjectorColor;"
    "ALTER TABLE Projectors RENAME COLUMN IdChassisColor TO IdProjectorColor;"
    "ALTER TABLE Projectors RENAME COLUMN StackMaxWNF TO StackMax;"
    "ALTER TABLE Projectors RENAME COLUMN StackHeightWNF TO HauteurStackSF;"
    "ALTER TABLE Projectors DROP COLUMN IdLensMounting; DROP TABLE LensMounting",
};

// The figures that planning relies on, or the error if the file cannot be read.
std::string Figures(const std::filesystem::path& path) {
  // A file that cannot be opened yields its error text, which then differs from the expected
  // figures and shows up in the failure message.
  ProjectorDatabase catalogue(path);
  if (!catalogue.Open()) return catalogue.Error();
  std::ostringstream text;
  // The result is compared as one string, so the order of rows and relations counts as well as
  // their values.
  for (const ProjectorRow& row : catalogue.Projectors()) {
    text << row.Ref << " " << row.LumensNormalANSI << " " << row.StackMaxWNF << " "
         << row.StackHeightWNF << "\n";
    for (const RelationRow* relation : catalogue.RelationsOfProjector(row.IdProjector)) {
      // Every relation is evaluated with the same sw_m of 6, so a difference between two files can
      // only come from their data.
      const LensThrowWindow window = EvaluateLensThrowWindow(*relation, {.sw_m = 6});
      text << catalogue.FindLens(relation->IdLens)->Ref << " " << window.tr_min << " "
           << window.tr_max << " " << relation->LuminosityLossW << " " << relation->LuminosityLossT
           << " " << relation->ImageCirclePoints.size() << "\n";
    }
  }
  for (const AccessoryRow& row : catalogue.Accessories()) {
    const AccessoryFrameRow* frame = catalogue.AccessoryFrameOf(row.IdAccessory);
    text << row.Label;
    if (frame != nullptr) text << " " << frame->IdFrameType << " " << frame->StackHeight;
    text << "\n";
  }
  // Needs at least one row, since front() of an empty container is undefined.
  const std::string& model = catalogue.Model3DMaterials().front().Model3DName;
  text << model << (catalogue.GetModel3D(model) != nullptr ? " is there" : " is missing");
  return text.str();
}

TEST(StorageForms, HoldTheSameCatalogueInEveryLayout) {
  const TestDeployment deployment;
  deployment.SetKey();
  const std::string expected = Figures(ProjectorDatabase::DefaultPath());
  // If the default catalogue failed to open, the other files might fail with the same text and
  // compare equal. The lower bound on the length stops the test before that.
  ASSERT_GT(expected.size(), 10000u) << expected;
  const ScratchCatalogue file;
  file.Write("projectors.db", ReadWholeFile(ProjectorDatabase::DefaultPath()));
  // Checks one set of bytes as a plain file, enciphered, and packed before being enciphered. The
  // step's SQL serves as the label, so a failure names the schema.
  const auto expect_same_in_every_form = [&](const std::string& bytes, const char* layout) {
    EXPECT_EQ(Figures(file.Write("plain", bytes)), expected) << layout;
    EXPECT_EQ(Figures(file.Write("enciphered", Enciphered(bytes))), expected) << layout;
    EXPECT_EQ(Figures(file.Write("packed", Enciphered(Packed(bytes)))), expected) << layout;
  };
  // The steps run one after another on the same scratch database, so each relies on those before
  // it. The first, SELECT 1, changes nothing and covers the current schema.
  for (const char* step : kSteps) {
    file.Run(step);
    expect_same_in_every_form(file.Bytes(), step);

    // Migration works on a separate copy, because the next step needs the old schema. Opening the
    // writer is enough to migrate, and the temporary writer is gone before the file is read below.
    const auto migrated = file.Write("migrated", file.Bytes());
    ASSERT_TRUE(ProjectorDatabaseWriter(migrated).Open());
    // COUNT of a column skips nulls, so equality with COUNT(*) needs a value in every projector
    // row. After the last step the column is called IdProjectorColor, so the migration must also
    // have brought the name back.
    EXPECT_EQ(SqlRows(migrated, "SELECT COUNT(IdChassisColor) FROM Projectors"),
              SqlRows(ProjectorDatabase::DefaultPath(), "SELECT COUNT(*) FROM Projectors"));
    expect_same_in_every_form(ReadWholeFile(migrated), step);
  }
}

}  // namespace
}  // namespace kavel

/*
 * Builds a throwaway catalogue: copies the sample file into the scratch folder, adds the case's
 * brand, projector and optional lens, and loads the result. The copy is opened three times in
 * turn, to look up the brand, to write, and to hand out. A step that fails goes through
 * CheckScratchStep, which throws.
 */
#include "calculations/scratch/database.h"

#include <filesystem>
#include <stdexcept>
#include <string>
#include <system_error>

#include "calculations/scratch/folder.h"
#include "engine/catalogue/storage/database_writer.h"

namespace kavel {
namespace {

// Returns 0 for an empty label, and if the catalogue has no brand of that name.
std::int32_t FindBrandByLabel(const ProjectorDatabase& database, const std::string& label) {
  std::int32_t brand = 0;
  for (const LookupRow& row : database.Brands()) {
    // The loop runs on after a match, so the last of several equal labels wins.
    if (!label.empty() && row.Label == label) brand = row.Id;
  }
  return brand;
}

}  // namespace

void CheckScratchStep(bool ok, const std::string& what, const std::string& detail) {
  if (ok) return;
  throw std::runtime_error("scratch database: " + what + (detail.empty() ? "" : ": " + detail));
}

std::filesystem::path CopySampleCatalogue(const std::string& file_stem) {
  const auto copy = ParityScratchFolder() / (file_stem + ".db");
  const auto sample = ProjectorDatabase::DefaultPath();
  std::error_code error;
  // Without options copy_file refuses to overwrite, so `file_stem` must be new to the scratch
  // folder.
  std::filesystem::copy_file(sample, copy, error);
  CheckScratchStep(!error, "copy of " + sample.string(), error.message());
  return copy;
}

std::shared_ptr<ProjectorDatabase> LoadScratchCatalogue(const std::filesystem::path& path) {
  auto database = MakeSharedProjectorDatabase(path);
  CheckScratchStep(database->Open(), "load", std::to_string(database->State()));
  return database;
}

ScratchDatabase MakeScratchDatabase(const Json& fixture) {
  // Gives each copy its own file name: the first is kavel_parity_l8_1.db.
  static int count = 0;
  const auto path = CopySampleCatalogue("kavel_parity_l8_" + std::to_string(++count));
  const std::string brand_label = fixture.value("brand_label", "");
  // The temporary pointer to the catalogue is dropped at the end of this statement, before the
  // writer opens the same file.
  std::int32_t brand = FindBrandByLabel(*LoadScratchCatalogue(path), brand_label);

  ScratchDatabase scratch;
  std::string error;
  ProjectorDatabaseWriter writer(path);
  CheckScratchStep(writer.Open(&error), "open", error);
  // Inserts the brand if the sample lacks it. Without a label `brand` stays 0, and the rows below
  // carry 0.
  if (brand == 0 && !brand_label.empty()) {
    brand = writer.InsertBrand(brand_label, &error);
    CheckScratchStep(brand > 0, "brand", error);
  }
  ProjectorRow projector;
  projector.IdBrand = brand;
  projector.Label = fixture.value("projector_label", "");
  projector.Ref = fixture.value("projector_ref", "");
  scratch.projector_id = writer.InsertProjector(projector, &error);
  CheckScratchStep(scratch.projector_id > 0, "projector", error);
  if (fixture.value("has_lens", false)) {
    LensRow lens;
    lens.IdBrand = brand;
    lens.Label = fixture.value("lens_label", "");
    lens.Ref = fixture.value("lens_ref", "");
    scratch.lens_id = writer.InsertLens(lens, &error);
    CheckScratchStep(scratch.lens_id > 0, "lens", error);
  }
  // Close before loading, so that the catalogue handed out is read after the writer has finished.
  writer.Close();
  scratch.database = LoadScratchCatalogue(path);
  return scratch;
}

}  // namespace kavel

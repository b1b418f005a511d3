/*
 * Builds a throwaway catalogue for an accessory case and translates ids between the two.
 * BuildParityL7Fixture copies the sample catalogue, has FixtureWriter add a projector with its
 * default lens and then the links, closes the writer, loads the file and compares each accessory's
 * type with the case. The links need the ids of the brand, projector and lens, so those come
 * first. While writing, each accessory's pair of ids is entered in both maps of the fixture.
 */
#include "calculations/models/accessory_fixture.h"

#include <string>

#include "calculations/calculation.h"
#include "engine/catalogue/storage/database_writer.h"
#include "engine/placement/choice_ids.h"

namespace kavel {
namespace {

// Writes the fixture's rows; throws at the first one that the catalogue refuses.
class FixtureWriter {
 public:
  FixtureWriter(const std::filesystem::path& path, AccessoryFixture& fixture)
      : writer_(path), fixture_(fixture), scratch_(fixture.scratch) {
    Check(writer_.Open(&error_), "open");
  }

  void WriteProjectorAndLens() {
    brand_ = writer_.InsertBrand("ParityL7Brand", &error_);
    // Insertions return the new row's id, so one that is not positive counts as refused.
    Check(brand_ > 0, "brand");

    ProjectorRow projector;
    projector.IdBrand = brand_;
    projector.Label = "ParityL7Projector";
    projector.Ref = "PL7";
    scratch_.projector_id = writer_.InsertProjector(projector, &error_);
    Check(scratch_.projector_id > 0, "projector");

    LensRow lens;
    lens.IdBrand = brand_;
    lens.Label = "ParityL7Lens";
    lens.Ref = "PL7L";
    scratch_.lens_id = writer_.InsertLens(lens, &error_);
    Check(scratch_.lens_id > 0, "lens");

    RelationRow relation;
    relation.IdProjector = scratch_.projector_id;
    relation.IdLens = scratch_.lens_id;
    relation.IsDefault = true;
    Check(writer_.UpsertRelation(relation, &error_), "relation");
  }

  void WriteLink(const Json& link) {
    const std::int32_t case_id = JsonIntegerAt(link, "id_accessory");
    const std::string number = std::to_string(case_id);
    // Comes first because the frame, link and conflict rows refer to the accessory by this id.
    const std::int32_t id = WriteAccessory(link, number);
    fixture_.to_database.known[case_id] = id;
    fixture_.to_case.known[id] = case_id;

    if (link.value("is_frame", false)) {
      const std::string label = link.value("frame_type_label", "");
      const std::int32_t type = writer_.GetOrCreateLookupRow("FrameType", label, &error_);
      Check(type > 0, "frame type " + label);
      Check(writer_.UpsertAccessoryFrame({.IdAccessory = id, .IdFrameType = type}, &error_),
            "frame " + number);
    }
    Check(writer_.UpsertProjectorAccessory({scratch_.projector_id, id}, &error_), "link " + number);
    // Zero, a negative number or no "conflict" at all leaves the accessory without a conflict row.
    if (const std::int32_t conflict = JsonIntegerOr(link, "conflict", 0); conflict > 0) {
      Check(writer_.UpsertRelationAccessoryConflict(
                {scratch_.projector_id, scratch_.lens_id, id, conflict}, &error_),
            "conflict " + number);
    }
  }

  void Close() { writer_.Close(); }

 private:
  void Check(bool ok, const std::string& what) const { CheckScratchStep(ok, what, error_); }

  std::int32_t WriteAccessory(const Json& link, const std::string& number) {
    const std::string type_label = link.value("type_label", "");
    AccessoryRow accessory;
    accessory.Label = link.value("label", "");
    accessory.Ref = link.value("ref", "");
    accessory.IdBrand = brand_;
    if (!type_label.empty()) {
      accessory.IdAccessoryType =
          writer_.GetOrCreateLookupRow("AccessoryType", type_label, &error_);
      Check(accessory.IdAccessoryType >= 0, "accessory type " + type_label);
    }
    const std::int32_t id = writer_.InsertAccessory(accessory, &error_);
    Check(id > 0, "accessory " + number);
    return id;
  }

  ProjectorDatabaseWriter writer_;
  AccessoryFixture& fixture_;
  // Refers to fixture_.scratch, so ids stored here reach the fixture directly.
  ScratchDatabase& scratch_;
  std::int32_t brand_ = 0;
  std::string error_;
};

// The writer may reuse a type whose label is merely similar, which would falsify the case.
void CheckReadBack(const AccessoryFixture& fixture, const Json& link) {
  const ProjectorDatabase& database = *fixture.scratch.database;
  const AccessoryRow* accessory =
      database.FindAccessory(fixture.to_database.Accessory(JsonIntegerAt(link, "id_accessory")));
  CheckScratchStep(accessory != nullptr, "accessory read back");

  const std::string given = link.value("type_label", "");
  const LookupRow* type = database.FindAccessoryType(accessory->IdAccessoryType);
  // Having no type is right only if the case gave no label. A "Lens cap" stored under an existing
  // "Cap" ends here.
  CheckScratchStep(type != nullptr ? type->Label == given : given.empty(),
                   "type label \"" + given + "\" read back as \"" +
                       (type != nullptr ? type->Label : "<none>") + "\"");
}

}  // namespace

std::int32_t AccessoryIdMap::Accessory(std::int32_t id) const {
  if (const auto found = known.find(id); found != known.end()) return found->second;
  // Added in 64 bits, so the sum cannot overflow. With the offset 900000 an unknown 5 becomes
  // 900005, and the opposite map turns it back into 5; unknown ids of 0 or below stay as they are.
  const std::int64_t moved = std::int64_t{id} + offset;
  // An id that is too large to be moved wraps around to one that selects nothing.
  return id > 0 && moved > 0 ? static_cast<std::int32_t>(moved) : id;
}

std::int32_t AccessoryIdMap::Choice(std::int32_t choice) const {
  // Menu values that do not stand for a catalogue id give no positive id here and pass through
  // unchanged.
  const std::int32_t id = DatabaseIdFromChoiceId(choice);
  return id > 0 ? ChoiceIdFromDatabaseId(Accessory(id)) : choice;
}

AccessoryFixture BuildParityL7Fixture(const Json& links) {
  // Gives each fixture of this run a file name of its own.
  static int count = 0;
  const auto path = CopySampleCatalogue("kavel_parity_l7_" + std::to_string(++count));

  AccessoryFixture fixture;
  FixtureWriter writer(path, fixture);
  writer.WriteProjectorAndLens();
  for (const Json& link : links) writer.WriteLink(link);
  // Closed before loading, so that the rows are read from a finished file.
  writer.Close();

  fixture.scratch.database = LoadScratchCatalogue(path);
  for (const Json& link : links) CheckReadBack(fixture, link);
  return fixture;
}

}  // namespace kavel

// Loads a catalogue's main tables from a JSON document.
#include "engine/base/fail.h"
#include "engine/catalogue/json_rows.h"
#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/storage/pinned_file.h"

namespace kavel {
namespace {

// A missing table, or one that is not an array, gives no rows, and elements that are not objects
// are skipped. A partial document therefore still loads, with the other tables filled.
template <class Row>
std::vector<Row> ReadRows(const Json& document, std::string_view name,
                          const RowFields<Row>& fields) {
  std::vector<Row> rows;
  const Json* const array = FindMember(document, name);
  if (array == nullptr || !array->is_array()) return rows;
  for (const Json& element : *array) {
    if (element.is_object()) rows.push_back(ReadJsonRow(element, fields));
  }
  return rows;
}

std::vector<LookupRow> ReadLookup(const Json& document, std::string_view name,
                                  std::string_view id) {
  // Lookup tables differ only in the name of their id member, so the caller passes it, and `label`
  // is read the same way for all of them.
  return ReadRows<LookupRow>(document, name, {{id, &LookupRow::Id}, {"label", &LookupRow::Label}});
}

const RowFields<SerieRow>& SerieFields() {
  using Row = SerieRow;
  static const RowFields<Row> fields = {
      {"id_serie", &Row::IdSerie}, {"id_brand", &Row::IdBrand}, {"label", &Row::Label}};
  return fields;
}

}  // namespace

// The old contents, path and file are dropped before parsing, so a failed load does not bring the
// previous catalogue back.
bool ProjectorDatabase::LoadFromJson(std::string_view text, std::string* error) {
  Clear();
  path_.clear();
  file_.reset();
  // The last argument turns off exceptions. A syntax error then yields a discarded value, which is
  // not an object and fails the check below, as does a valid document such as `[1]`.
  const Json document = Json::parse(text, nullptr, false);
  if (!document.is_object()) {
    state_ = kMissing;
    return Fail(error, "not a JSON object");
  }
  // The tables are filled locally and handed over in one step once they are complete.
  CatalogueTables tables;
  tables.Brands = ReadLookup(document, "brands", "id_brand");
  tables.Series = ReadRows(document, "series", SerieFields());
  tables.ChassisColor = ReadLookup(document, "chassis_colors", "id_chassis_color");
  tables.LensMounting = ReadLookup(document, "lens_mountings", "id_lens_mounting");
  tables.ChipTechnology = ReadLookup(document, "chip_technologies", "id_chip_technology");
  tables.LampType = ReadLookup(document, "lamp_types", "id_lamp_type");
  tables.LensType = ReadLookup(document, "lens_types", "id_lens_type");
  tables.Projectors = ReadRows(document, "projectors", JsonFieldsOf<ProjectorRow>());
  tables.Lenses = ReadRows(document, "lenses", JsonFieldsOf<LensRow>());
  tables.Relations = ReadRows(document, "relations", JsonFieldsOf<RelationRow>());
  // Documents do not carry image circles.
  for (RelationRow& relation : tables.Relations) relation.ImageCirclePolygon.clear();
  TakeTables(std::move(tables));
  return true;
}

}  // namespace kavel

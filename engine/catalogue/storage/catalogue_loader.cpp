/*
 * Loads the tables of a catalogue database into vectors of row structs, for files of several
 * schema generations. Readers describe a table by one or more column layouts, fullest or newest
 * first, and ReadRows uses the first one that SQLite accepts; the layout's index tells a reader
 * whether old values need converting. BeginCatalogueRead opens a transaction and checks the file,
 * so it belongs before ReadCatalogueTables on the same connection. Lenses are read before
 * relations, because the light losses of older files pass from one to the other through a map.
 * Failures other than a missing table or column are thrown as CatalogueReadError.
 */
#include "engine/catalogue/storage/catalogue_loader.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "engine/catalogue/storage/catalogue_file.h"
#include "engine/catalogue/storage/polygon_reader.h"
#include "engine/catalogue/storage/row_values.h"
#include "engine/catalogue/storage/sqlite_statement.h"

namespace kavel {
namespace {

// Appends `more` to a copy, so the operands can be reused for other layouts. The order of the
// fields becomes the order of the selected columns.
template <class Row>
RowFields<Row> operator+(RowFields<Row> fields, const RowFields<Row>& more) {
  fields.insert(fields.end(), more.begin(), more.end());
  return fields;
}

template <class Row>
RowFields<Row> AllColumns() {
  return ColumnsOf<Row>().FieldsBy(&TableColumn<Row>::name);
}

// For files from before these columns.
template <class Row>
RowFields<Row> Without(std::initializer_list<std::string_view> names, RowFields<Row> fields) {
  std::erase_if(fields, [&](const RowField<Row>& field) {
    return std::ranges::find(names, field.name) != names.end();
  });
  return fields;
}

// NULL leaves a field at its default.
void ReadColumn(const SqliteStatement& row, int column, std::int32_t& field) {
  if (!row.IsNull(column)) field = row.Int(column);
}
void ReadColumn(const SqliteStatement& row, int column, double& field) {
  if (!row.IsNull(column)) field = row.Real(column);
}
// Any nonzero integer counts as true. Unlike the numeric overloads, this one and the text one
// assign without a NULL test.
void ReadColumn(const SqliteStatement& row, int column, bool& field) {
  field = row.Int(column) != 0;
}
void ReadColumn(const SqliteStatement& row, int column, std::string& field) {
  field = row.Text(column);
}

template <class Row>
Row ReadRow(const SqliteStatement& statement, const RowFields<Row>& fields) {
  Row row;
  // Fields are matched to columns by position, so `fields` must be the same list that the SELECT
  // was built from. The visit resolves the type of the member pointer, which picks the ReadColumn
  // overload.
  for (int column = 0; column < static_cast<int>(fields.size()); ++column) {
    std::visit([&](auto field) { ReadColumn(statement, column, row.*field); },
               fields[column].field);
  }
  return row;
}

// Reads the columns of the first layout that the file supports, and passes each row to `take` along
// with that layout's index. `source` gives the table and its ordering.
template <class Row, class Take>
void ReadRows(sqlite3* database, const std::string& source,
              const std::vector<RowFields<Row>>& layouts, Take take) {
  // A file without IdSerie, for example, fails to compile the first projector layout and is read
  // with the second. Fuller layouts must come first: a reduced one also works on a new file and
  // would silently drop columns. If no layout fits, `take` is never called, so a missing table
  // reads as an empty one.
  for (std::size_t layout = 0; layout < layouts.size(); ++layout) {
    std::string columns;
    for (const RowField<Row>& field : layouts[layout]) {
      // The names must stay unquoted. SQLite can take an unknown double-quoted name for a string
      // literal, so a missing column would yield text instead of the error that leads to the next
      // layout.
      columns += (columns.empty() ? "" : ", ") + std::string(field.name);
    }
    SqliteStatement statement(database, "SELECT " + columns + " FROM " + source);
    while (statement.Step()) take(ReadRow(statement, layouts[layout]), layout);
    // An empty table also ends here, so having no rows does not lead to an older layout.
    if (statement.Code() == SQLITE_DONE) return;
    // Only a missing table or column indicates an older schema.
    if (statement || statement.Code() != SQLITE_ERROR) {
      // A statement that compiled but failed while stepping may already have passed rows to
      // `take`; trying another layout would deliver them twice.
      throw CatalogueReadError(sqlite3_errmsg(database));
    }
  }
}

template <class Row>
std::vector<Row> ReadTable(sqlite3* database, const std::string& source,
                           const std::vector<RowFields<Row>>& layouts) {
  std::vector<Row> table;
  ReadRows(database, source, layouts,
           [&](Row row, std::size_t) { table.push_back(std::move(row)); });
  table.shrink_to_fit();
  return table;
}

// Only the name of the id column differs between these tables. With a single layout, a file that
// lacks the table or a column gives an empty list.
std::vector<LookupRow> ReadLookup(sqlite3* database, const std::string& source,
                                  std::string_view id) {
  return ReadTable<LookupRow>(database, source,
                              {{{id, &LookupRow::Id}, {"Label", &LookupRow::Label}}});
}

std::vector<ProjectorRow> ReadProjectors(sqlite3* database) {
  const RowFields<ProjectorRow> all = AllColumns<ProjectorRow>();
  // Each layout builds on the previous one, so a file without IdChassisColor is read without
  // IdSerie as well.
  const auto before_series = Without({"IdSerie"}, all);
  const auto before_colours = Without({"IdChassisColor"}, before_series);
  const auto before_mounting = Without({"IdLensMounting"}, before_colours);
  // The oldest names for the stacking limit and height, read into the same fields as their
  // successors.
  const RowFields<ProjectorRow> old_stack = {{"StackMax", &ProjectorRow::StackMaxWNF},
                                             {"HauteurStackSF", &ProjectorRow::StackHeightWNF}};
  return ReadTable<ProjectorRow>(
      database, "Projectors ORDER BY Ref",
      {all, before_series, before_colours, before_mounting,
       Without({"StackMaxWNF", "StackHeightWNF"}, before_mounting) + old_stack});
}

// Older files store the light loss per lens; it now belongs to the projector-lens relation.
struct LensLoss {
  // A negative value means that no loss is given; zero is a real loss.
  double wide = -1;
  double tele = -1;
};
using LensLosses = std::unordered_map<std::int32_t, LensLoss>;

// Gives the old wide and tele columns somewhere to land while reading. The single LuminosityLoss
// is already a member of LensRow.
struct LensWithLoss : LensRow {
  double LuminosityLossW = -1;
  double LuminosityLossT = -1;
};

std::vector<LensRow> ReadLenses(sqlite3* database, LensLosses& losses) {
  using Row = LensWithLoss;
  RowFields<Row> typed;
  // A pointer to a LensRow member converts to a pointer to the same member of the derived row, so
  // the column list need not be repeated.
  for (const RowField<LensRow>& column : AllColumns<LensRow>()) {
    std::visit([&](auto field) { typed.push_back({column.name, field}); }, column.field);
  }
  const RowFields<Row> base = Without({"IdLensType", "MinFValue", "MaxFValue"}, typed);
  const RowFields<Row> two_losses = {{"LuminosityLossW", &Row::LuminosityLossW},
                                     {"LuminosityLossT", &Row::LuminosityLossT}};
  const RowFields<Row> one_loss = {{"LuminosityLoss", &Row::LuminosityLoss}};

  std::vector<LensRow> lenses;
  const auto take = [&](Row row, std::size_t) {
    // Separate wide and tele values win over the single one. A wide loss of 0.1 without a tele
    // loss is stored as {0.1, -1}, while a single loss of 0.2 becomes {0.2, 0.2}. A lens with no
    // loss gets no entry in the map.
    if (row.LuminosityLossW >= 0 || row.LuminosityLossT >= 0) {
      losses[row.IdLens] = {row.LuminosityLossW, row.LuminosityLossT};
    } else if (row.LuminosityLoss > 0) {
      losses[row.IdLens] = {row.LuminosityLoss, row.LuminosityLoss};
    }
    // Keeps only the LensRow part; the two extra losses have been saved in `losses` by now.
    lenses.push_back(std::move(row));
  };
  ReadRows<Row>(database, "Lenses ORDER BY COALESCE(Ref, Label)",
                {typed + two_losses + one_loss, typed + two_losses, typed + one_loss, typed, base},
                take);
  lenses.shrink_to_fit();
  return lenses;
}

std::vector<RelationRow> ReadRelations(sqlite3* database, const LensLosses& losses) {
  using Row = RelationRow;
  const RowFields<Row> all = AllColumns<RelationRow>();
  const RowFields<Row> ranked = Without({"LuminosityLossW", "LuminosityLossT"}, all);
  const RowFields<Row> base = Without({"PriorityLensesRange"}, ranked);

  std::vector<RelationRow> relations;
  PolygonReader polygons(database);
  const auto take = [&](Row row, std::size_t layout) {
    // Negative priorities are raised to 0.
    row.PriorityLensesRange = std::max(row.PriorityLensesRange, 0);
    const auto loss = losses.find(row.IdLens);
    // Only the first layout has losses of its own.
    if (layout > 0 && loss != losses.end()) {
      // The loss of a lens is copied to each relation that uses it, whichever projector it belongs
      // to.
      row.LuminosityLossW = loss->second.wide;
      row.LuminosityLossT = loss->second.tele;
    }
    row.ImageCirclePoints = polygons.Read(row.ImageCirclePolygon);
    relations.push_back(std::move(row));
  };
  // `all` has to stay first, because the test on `layout` above takes index 0 to mean that the
  // relation has its own losses.
  ReadRows<Row>(database, "Relations ORDER BY IdProjector, IdLens", {all, ranked, base}, take);
  relations.shrink_to_fit();
  return relations;
}

std::vector<AccessoryFrameRow> ReadAccessoryFrames(sqlite3* database) {
  using Row = AccessoryFrameRow;
  // The layouts fill the same fields from differently named columns. Passing StackMax twice
  // selects it twice, so one old limit serves for both table and ceiling mounting.
  const auto fields = [](std::string_view type, std::string_view table, std::string_view ceiling) {
    return RowFields<Row>{{"IdAccessory", &Row::IdAccessory},
                          {type, &Row::IdFrameType},
                          {table, &Row::StackMaxTableMount},
                          {ceiling, &Row::StackMaxCeilingMount},
                          {"StackHeight", &Row::StackHeight}};
  };
  // Index of the FrameType layout in the list given to ReadRows below. Change the two together, or
  // ids that are already in the new form would be converted. In the conversion 2 becomes 1 and any
  // other value becomes 2.
  constexpr std::size_t kOldFrameTypes = 2;
  std::vector<Row> frames;
  const auto take = [&](Row row, std::size_t layout) {
    // The old column held 2 for a full frame, which now has the id 1.
    if (layout == kOldFrameTypes) row.IdFrameType = row.IdFrameType == 2 ? 1 : 2;
    frames.push_back(row);
  };
  ReadRows<Row>(
      database, "AccessoryFrame ORDER BY IdAccessory",
      {fields("IdFrameType", "StackMaxTableMount", "StackMaxCeilingMount"),
       fields("IdFrameType", "StackMax", "StackMax"), fields("FrameType", "StackMax", "StackMax")},
      take);
  return frames;
}

std::vector<PbrMaterialRow> ReadPbrMaterials(sqlite3* database) {
  using Row = PbrMaterialRow;
  return ReadTable<Row>(database, "PbrMaterial ORDER BY IdPbrMaterial",
                        {{{"IdPbrMaterial", &Row::IdPbrMaterial},
                          {"Label", &Row::Label},
                          {"AlbedoTextureId", &Row::AlbedoTextureId},
                          {"AlbedoColor", &Row::AlbedoColor},
                          {"NormalTextureId", &Row::NormalTextureId},
                          {"RoughnessTextureId", &Row::RoughnessTextureId},
                          {"RoughnessValue", &Row::RoughnessValue},
                          {"MetalnessTextureId", &Row::MetalnessTextureId},
                          {"MetalnessValue", &Row::MetalnessValue},
                          {"OcclusionTextureId", &Row::OcclusionTextureId},
                          {"EmissiveTextureId", &Row::EmissiveTextureId},
                          {"EmissiveColor", &Row::EmissiveColor},
                          {"EmissiveIntensity", &Row::EmissiveIntensity}}});
}

std::vector<Model3DMaterialRow> ReadModel3DMaterials(sqlite3* database) {
  using Row = Model3DMaterialRow;
  const RowFields<Row> base = {{"Model3DName", &Row::Model3DName},
                               {"SlotIndex", &Row::SlotIndex},
                               {"SlotName", &Row::SlotName},
                               {"IdPbrMaterial", &Row::IdPbrMaterial}};
  // Files without this column use the second layout, which leaves IdPbrMaterialOn at its default.
  const RowFields<Row> lit = {{"IdPbrMaterialOn", &Row::IdPbrMaterialOn}};
  return ReadTable<Row>(database, "Model3DMaterial ORDER BY Model3DName, SlotIndex",
                        {base + lit, base});
}

}  // namespace

SchemaVersion BeginCatalogueRead(sqlite3* database) {
  // The transaction stays open on return, so the tables read next come from the same snapshot even
  // if another process writes meanwhile.
  SqliteStatement begin(database, "BEGIN");
  SqliteStatement version(database, "PRAGMA user_version;");
  // Step reports whether there is a row. BEGIN has none, so its success shows as false with
  // SQLITE_DONE, whereas the version query must return one.
  if (begin.Step() || begin.Code() != SQLITE_DONE || !version.Step()) {
    throw CatalogueReadError(sqlite3_errmsg(database));
  }
  // If SQLite does not support the file format, every table would otherwise appear to be missing.
  if (!SqliteStatement(database, "SELECT 1 FROM sqlite_schema")) {
    throw CatalogueReadError(sqlite3_errmsg(database));
  }
  if (const std::string error = CheckFileLength(database); !error.empty()) {
    throw CatalogueReadError(error);
  }
  // Refuse computed columns: a few bytes of schema can expand to gigabytes.
  // Rows are not filtered by type: SQLite accepts several spellings, and an index has no columns.
  SqliteStatement computed(database,
                           "SELECT 1 FROM sqlite_schema t, pragma_table_xinfo(t.name) c"
                           " WHERE t.rootpage > 0 AND c.hidden > 1");
  if (computed.Step()) throw CatalogueReadError("a table of the catalogue has computed columns");
  // Finding no row is a pass only if the scan reached its end; an error on the way must not count
  // as having no computed columns.
  if (computed.Code() != SQLITE_DONE) throw CatalogueReadError(sqlite3_errmsg(database));
  return SchemaOfUserVersion(version.Int(0));
}

CatalogueTables ReadCatalogueTables(sqlite3* database) {
  CatalogueTables tables;
  tables.Brands = ReadLookup(database, "Brands ORDER BY Label", "IdBrand");
  tables.ChassisColor = ReadLookup(database, "ChassisColor ORDER BY Label", "IdChassisColor");
  tables.LensMounting = ReadLookup(database, "LensMounting ORDER BY Label", "IdLensMounting");
  // Not a lookup table, since a series also refers to its brand.
  tables.Series = ReadTable<SerieRow>(database, "Series ORDER BY Label",
                                      {{{"IdSerie", &SerieRow::IdSerie},
                                        {"IdBrand", &SerieRow::IdBrand},
                                        {"Label", &SerieRow::Label}}});
  tables.ChipTechnology = ReadLookup(database, "ChipTechnology ORDER BY Label", "IdChipTechnology");
  tables.LampType = ReadLookup(database, "LampType ORDER BY Label", "IdLampType");
  tables.LensType = ReadLookup(database, "LensType ORDER BY Label", "IdLensType");
  tables.AccessoryType = ReadLookup(database, "AccessoryType ORDER BY Label", "IdAccessoryType");
  tables.Projectors = ReadProjectors(database);
  // Filled by ReadLenses and used by ReadRelations. In the reverse order the map would be empty,
  // and relations from older files would lose their light losses without any error.
  LensLosses losses;
  tables.Lenses = ReadLenses(database, losses);
  tables.Relations = ReadRelations(database, losses);
  tables.Accessories =
      ReadTable<AccessoryRow>(database, "Accessories ORDER BY Label", {AllColumns<AccessoryRow>()});
  tables.RelationAccessories = ReadTable<RelationAccessoryRow>(
      database, "RelationAccessories ORDER BY IdProjector, IdLens, IdAccessory",
      {{{"IdProjector", &RelationAccessoryRow::IdProjector},
        {"IdLens", &RelationAccessoryRow::IdLens},
        {"IdAccessory", &RelationAccessoryRow::IdAccessory}}});
  tables.ProjectorAccessories = ReadTable<ProjectorAccessoryRow>(
      database, "ProjectorAccessories ORDER BY IdProjector, IdAccessory",
      {{{"IdProjector", &ProjectorAccessoryRow::IdProjector},
        {"IdAccessory", &ProjectorAccessoryRow::IdAccessory}}});
  tables.FrameType = ReadLookup(database, "FrameType ORDER BY IdFrameType", "IdFrameType");
  tables.AccessoryFrame = ReadAccessoryFrames(database);
  tables.RelationAccessoryConflict = ReadTable<RelationAccessoryConflictRow>(
      database, "RelationAccessoryConflict ORDER BY IdProjector, IdLens, IdAccessory",
      {{{"IdProjector", &RelationAccessoryConflictRow::IdProjector},
        {"IdLens", &RelationAccessoryConflictRow::IdLens},
        {"IdAccessory", &RelationAccessoryConflictRow::IdAccessory},
        {"ConflictType", &RelationAccessoryConflictRow::ConflictType}}});
  tables.PbrMaterial = ReadPbrMaterials(database);
  tables.Model3DMaterial = ReadModel3DMaterials(database);
  return tables;
}

}  // namespace kavel

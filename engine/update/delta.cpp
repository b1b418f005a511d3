/*
 * Turns a JSON list of changes into calls of the catalogue's database writer. ApplyDelta parses
 * the text, opens one transaction and hands each entry to Apply, which finds the operation by name
 * in kOperations. The table's functions read the row through a Change, which checks the presence
 * and type of a field before using it, and then call the writer through Insert, Upsert or Modify.
 * Any refusal is an exception that leaves ApplyDelta before the commit, so the writer's destructor
 * undoes the changes made so far.
 */
#include "engine/update/delta.h"

#include <algorithm>
#include <string>
#include <type_traits>
#include <utility>
#include <variant>

#include "engine/catalogue/json_rows.h"
#include "engine/catalogue/storage/database_writer.h"
#include "engine/update/update_error.h"

namespace kavel {
namespace {

// Whether a field of this type can hold the value as it is.
template <class Value>
bool Fits(const Json& value) {
  // A text field also takes an integer such as 42, but not 4.2 or true.
  if (std::is_same_v<Value, std::string>) return value.is_string() || value.is_number_integer();
  // A numeric field also takes true and false. A number in quotes is refused.
  if (!value.is_number()) return value.is_boolean();
  const double number = value.get<double>();
  // An int32 field takes a number only if the conversion leaves it unchanged: 7.0 passes, 7.5 does
  // not. A field of type double takes any number.
  return !std::is_same_v<Value, std::int32_t> || WholeInt32(number) == number;
}

// One change being applied. Its operations throw UpdateError.
class Change {
 public:
  // The writer and the row are kept by reference and must outlive the change. The name is owned.
  Change(ProjectorDatabaseWriter& target, std::string operation, const Json& row)
      : writer_(target), operation_(std::move(operation)), row_(row) {}

  [[noreturn]] void Refuse(const std::string& reason) const {
    throw UpdateError("The change " + operation_ + " failed: " + reason + ".");
  }

  bool Has(std::string_view name) const { return FindMember(row_, name) != nullptr; }

  std::int32_t Key(std::string_view name) const {
    // This guarantees that the member exists, so the pointer below is not null. It lets a JSON
    // null through, which a key cannot be; hence the separate test.
    Require<std::int32_t>(name);
    const Json* const key = FindMember(row_, name);
    if (key->is_null()) Refuse("its " + std::string(name) + " is null");
    // The detour through double loses nothing, since a double holds every int32 exactly.
    return WholeInt32(JsonToDouble(key, 0));
  }

  std::string Label() const {
    Require<std::string>("label");
    return JsonToText(FindMember(row_, "label"), "");
  }

  template <class Row>
  Row Record(const RowFields<Row>& fields) const {
    // The list that drives the reading also drives the check. The visit deduces the field's type
    // from the member pointer and uses nothing else of it. The row must therefore carry each
    // listed field, including those that an update leaves as they are.
    for (const RowField<Row>& field : fields) {
      std::visit([&]<class Value>(Value Row::*) { Require<Value>(field.name); }, field.field);
    }
    return ReadJsonRow(row_, fields);
  }

  // Each of these three calls an operation of the writer and checks its effect.
  template <class Method, class... Arguments>
  void Insert(std::int32_t id, Method method, const Arguments&... arguments) {
    std::string error;
    // The writer answers with the row's id, or a negative number on failure.
    const std::int32_t assigned = (writer_.*method)(arguments..., &error);
    if (assigned < 0) Refuse(error);
    // If the row states 12 and the writer assigns 15, the file differs from the one that the delta
    // expects, and later changes that name row 12 would miss it. The row is already written by
    // now; the rollback removes it.
    if (assigned != id) {
      Refuse("the row got the id " + std::to_string(assigned) + ", not " + std::to_string(id));
    }
  }

  template <class Method, class... Arguments>
  void Upsert(Method method, const Arguments&... arguments) {
    std::string error;
    if (!(writer_.*method)(arguments..., &error)) Refuse(error);
  }

  template <class Method, class... Arguments>
  void Modify(Method method, const Arguments&... arguments) {
    // Despite its name this serves updates and deletes too: it makes the call and throws if the
    // writer reports an error. What Modify adds is the count, read before another operation can
    // alter it.
    Upsert(method, arguments...);
    if (writer_.ChangedRows() == 0) Refuse("there is no such row");
  }

 private:
  // A field that is left out or cannot be read as a Value would silently overwrite the stored one
  // with its default. Null stands for an unknown value.
  template <class Value>
  void Require(std::string_view name) const {
    // A missing member and a null one are different cases: the first is refused here, the second
    // passes the type test below.
    const Json* const value = FindMember(row_, name);
    if (value == nullptr) Refuse("its row has no " + std::string(name));
    if (!Fits<Value>(*value) && !value->is_null())
      Refuse("its " + std::string(name) + " has the wrong type");
  }

  ProjectorDatabaseWriter& writer_;
  std::string operation_;
  const Json& row_;
};

using Writer = ProjectorDatabaseWriter;

ProjectorRow Projector(const Change& change) {
  return change.Record(JsonFieldsOf<ProjectorRow>());
}

LensRow Lens(const Change& change) {
  return change.Record(JsonFieldsOf<LensRow>());
}

RelationRow Relation(const Change& change) {
  return change.Record(JsonFieldsOf<RelationRow>());
}

AccessoryRow Accessory(const Change& change) {
  return change.Record(JsonFieldsOf<AccessoryRow>());
}

AccessoryFrameRow Frame(const Change& change) {
  using Row = AccessoryFrameRow;
  // The row type is given explicitly because it cannot be deduced from a braced list.
  return change.Record<Row>({{"id_accessory", &Row::IdAccessory},
                             {"id_frame_type", &Row::IdFrameType},
                             {"stack_max_table_mount", &Row::StackMaxTableMount},
                             {"stack_max_ceiling_mount", &Row::StackMaxCeilingMount},
                             {"stack_height", &Row::StackHeight}});
}

// The name of the row's key tells which lookup table is meant.
void AddLookupRow(Change& change) {
  constexpr std::pair<std::string_view, const char*> kTables[] = {
      {"id_chip_technology", "ChipTechnology"},
      {"id_lamp_type", "LampType"},
      {"id_lens_type", "LensType"},
      {"id_accessory_type", "AccessoryType"},
      {"id_chassis_color", "ChassisColor"},
      {"id_lens_mounting", "LensMounting"},
      {"id_frame_type", "FrameType"}};
  for (const auto& [key, table] : kTables) {
    // The first key in table order that the row contains decides. Only its presence counts here; a
    // null or mistyped value is refused by Key.
    if (!change.Has(key)) continue;
    // Whether the writer finds the row or creates it, Insert demands that its id is the stated
    // one.
    change.Insert(change.Key(key), &Writer::GetOrCreateLookupRow, table, change.Label());
    return;
  }
  change.Refuse("its row has no key of a lookup table");
}

struct Operation {
  std::string_view name;
  // A plain function pointer suffices, since the lambdas in the table capture nothing. It also
  // lets the table be constexpr.
  void (*apply)(Change& change);
};

// The arguments of Insert, Upsert and Modify are evaluated before the writer is called, so a bad
// field is refused before its change touches the database. The order among the arguments is
// unspecified: with two bad fields, either may be the one named.
constexpr Operation kOperations[] = {
    {"insert_brand",
     [](Change& c) { c.Insert(c.Key("id_brand"), &Writer::InsertBrand, c.Label()); }},
    {"upsert_brand",
     [](Change& c) { c.Upsert(&Writer::UpsertBrand, c.Key("id_brand"), c.Label()); }},
    {"update_brand",
     [](Change& c) { c.Modify(&Writer::UpdateBrand, c.Key("id_brand"), c.Label()); }},
    {"delete_brand", [](Change& c) { c.Modify(&Writer::DeleteBrand, c.Key("id_brand")); }},

    {"insert_projector",
     [](Change& c) { c.Insert(c.Key("id_projector"), &Writer::InsertProjector, Projector(c)); }},
    {"update_projector",
     [](Change& c) { c.Modify(&Writer::UpdateProjector, c.Key("id_projector"), Projector(c)); }},
    {"delete_projector",
     [](Change& c) { c.Modify(&Writer::DeleteProjector, c.Key("id_projector")); }},

    {"insert_lens", [](Change& c) { c.Insert(c.Key("id_lens"), &Writer::InsertLens, Lens(c)); }},
    {"update_lens", [](Change& c) { c.Modify(&Writer::UpdateLens, c.Key("id_lens"), Lens(c)); }},
    {"delete_lens", [](Change& c) { c.Modify(&Writer::DeleteLens, c.Key("id_lens")); }},

    {"upsert_relation", [](Change& c) { c.Upsert(&Writer::UpsertRelation, Relation(c)); }},
    {"update_relation",
     [](Change& c) {
       // Relations call the projector's key id_projo, while the links to accessories below use
       // id_projector. The names must match the delta exactly, or the field counts as missing.
       c.Modify(&Writer::UpdateRelation, c.Key("id_projo"), c.Key("id_lens"), Relation(c));
     }},
    {"delete_relation",
     [](Change& c) { c.Modify(&Writer::DeleteRelation, c.Key("id_projo"), c.Key("id_lens")); }},

    {"insert_accessory",
     [](Change& c) { c.Insert(c.Key("id_accessory"), &Writer::InsertAccessory, Accessory(c)); }},
    {"upsert_accessory",
     [](Change& c) { c.Upsert(&Writer::UpsertAccessory, c.Key("id_accessory"), Accessory(c)); }},
    {"update_accessory",
     [](Change& c) { c.Modify(&Writer::UpdateAccessory, c.Key("id_accessory"), Accessory(c)); }},
    {"delete_accessory",
     [](Change& c) { c.Modify(&Writer::DeleteAccessory, c.Key("id_accessory")); }},

    {"upsert_relation_accessory",
     [](Change& c) {
       c.Upsert(
           &Writer::UpsertRelationAccessory,
           RelationAccessoryRow{c.Key("id_projector"), c.Key("id_lens"), c.Key("id_accessory")});
     }},
    {"delete_relation_accessory",
     [](Change& c) {
       c.Modify(&Writer::DeleteRelationAccessory, c.Key("id_projector"), c.Key("id_lens"),
                c.Key("id_accessory"));
     }},

    {"upsert_projector_accessory",
     [](Change& c) {
       c.Upsert(&Writer::UpsertProjectorAccessory,
                ProjectorAccessoryRow{c.Key("id_projector"), c.Key("id_accessory")});
     }},
    {"delete_projector_accessory",
     [](Change& c) {
       c.Modify(&Writer::DeleteProjectorAccessory, c.Key("id_projector"), c.Key("id_accessory"));
     }},

    {"upsert_accessory_frame",
     [](Change& c) { c.Upsert(&Writer::UpsertAccessoryFrame, Frame(c)); }},
    {"delete_accessory_frame",
     [](Change& c) { c.Modify(&Writer::DeleteAccessoryFrame, c.Key("id_accessory")); }},

    {"upsert_relation_accessory_conflict",
     [](Change& c) {
       // The kind of conflict is read with Key as well, so it may not be null. The delete below
       // does without it.
       c.Upsert(&Writer::UpsertRelationAccessoryConflict,
                RelationAccessoryConflictRow{c.Key("id_projector"), c.Key("id_lens"),
                                             c.Key("id_accessory"), c.Key("conflict_type")});
     }},
    {"delete_relation_accessory_conflict",
     [](Change& c) {
       c.Modify(&Writer::DeleteRelationAccessoryConflict, c.Key("id_projector"), c.Key("id_lens"),
                c.Key("id_accessory"));
     }},

    {"get_or_create_lookup_row", AddLookupRow},
};

void Apply(Writer& writer, const Json& entry) {
  const std::string name = JsonToText(FindMember(entry, "op"), "");
  const Json* const row = FindMember(entry, "row");
  if (row == nullptr) throw UpdateError("A change of the delta has no row.");
  // Built before the operation is looked up, so that an unknown name can be refused with the same
  // wording as other failures.
  Change change(writer, name, *row);
  const auto operation = std::ranges::find(kOperations, name, &Operation::name);
  if (operation == std::end(kOperations)) change.Refuse("there is no such operation");
  operation->apply(change);
}

}  // namespace

std::int32_t ApplyDelta(std::string_view delta, const std::filesystem::path& catalogue,
                        const std::stop_token& stop) {
  // With exceptions turned off, malformed text gives a discarded value instead of an exception of
  // the JSON library, which callers do not expect.
  const Json document = Json::parse(delta, nullptr, false);
  const Json* const changes = FindMember(document, "changes");
  if (changes == nullptr || !changes->is_array()) {
    throw UpdateError("The delta has no list of changes.");
  }
  std::string error;
  // Captures the text by reference, because the writer fills it in while the argument of check is
  // being evaluated.
  const auto check = [&error](bool done) {
    if (!done) throw UpdateError("The delta could not be applied: " + error + ".");
  };
  Writer writer(catalogue);  // rolls an open transaction back when it is destroyed
  // The transaction is begun only if the file could be opened, so the text belongs to the first
  // step that failed.
  check(writer.Open(&error) && writer.BeginTransaction(&error));
  for (const Json& entry : *changes) {
    // A stop takes effect between two changes and undoes the earlier ones. After the last change
    // it is no longer looked at, and the commit goes ahead.
    ThrowIfStopped(stop);
    Apply(writer, entry);
  }
  check(writer.Commit(&error));
  // An empty list is valid: it commits nothing and returns 0.
  return static_cast<std::int32_t>(changes->size());
}

}  // namespace kavel

/*
 * Turns a JSON description of a projector into the parameter container, database record and lens
 * rows that the optics work on. The context must be read first, since it creates the container;
 * the inputs are then written into that same container, and single values of a request may replace
 * them last. A loaded record gets its matrix and light output in the settings, while anything else
 * gets them as custom parameters. Lens rows can also be written back to JSON, which is how a
 * sample context is built from catalogue rows.
 */
#include "calculations/optics/optics_context.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>
#include <string>

#include "calculations/calculation.h"
#include "calculations/optics/lens_window_json.h"
#include "engine/settings/catalogue_fill.h"

namespace kavel {
namespace {

// The keys are the catalogue's column names.
template <class T>
struct RelationField {
  const char* key;
  // A pointer to a member lets one loop read or write this field in whichever row it is given.
  T RelationRow::* field;
};

// These three tables drive both ReadLensRelation and LensRelationToJson, so a column added here is
// read and written alike. "IsDefault" is handled apart because it is a flag in the row but a
// number in JSON.
constexpr RelationField<std::int32_t> kRelationIntegers[] = {
    {"IdProjector", &RelationRow::IdProjector},
    {"IdLens", &RelationRow::IdLens},
    {"PriorityLensesRange", &RelationRow::PriorityLensesRange},
};
constexpr RelationField<double> kRelationNumbers[] = {
    {"CommercialRatioMin", &RelationRow::CommercialRatioMin},
    {"CommercialRatioMax", &RelationRow::CommercialRatioMax},
    {"LuminosityLossW", &RelationRow::LuminosityLossW},
    {"LuminosityLossT", &RelationRow::LuminosityLossT},
};
constexpr RelationField<std::string> kRelationTexts[] = {
    {"FormulaRatioLWSW", &RelationRow::FormulaRatioLWSW},
    {"FormulaRatioLTSW", &RelationRow::FormulaRatioLTSW},
    {"FormulaRatioLWL", &RelationRow::FormulaRatioLWL},
    {"FormulaRatioLTL", &RelationRow::FormulaRatioLTL},
};

// Copies from the context as well as from the JSON, so the relations, the light output, the model
// and the quad-pixel parameter must be set before the call.
void ReadLoadedRecord(const Json& json, OpticsCalcContext& context) {
  ProjectorSettings& record = context.settings;
  record.FromDatabase = true;
  record.IdProjector = Get(context.parameters, PROJECTOR_MODEL);
  record.MatrixH = JsonIntegerAt(json, "matrix_h");
  record.MatrixV = JsonIntegerAt(json, "matrix_v");
  record.HasQuadPixelDrive = Get(context.parameters, PROJECTOR_QUAD_PIXEL);
  record.Lumens = context.lumens;
  // The lens that the record was built with may differ from the selected lens, which
  // ReadCalcContext stores in the parameters.
  record.IdLens = JsonIntegerAt(json, "built_lens_id");
  // Both ids have to match, and the first such row wins. Without a match the record simply gets no
  // lens figures.
  const auto relation = std::ranges::find_if(context.relations, [&](const RelationRow& row) {
    return row.IdProjector == record.IdProjector && row.IdLens == record.IdLens;
  });
  if (relation != context.relations.end()) CopyRelation(*relation, record);
}

}  // namespace

OpticsCalcContext ReadCalcContext(const Json& json) {
  OpticsCalcContext context;
  for (const Json& row : json.at("relations")) context.relations.push_back(ReadLensRelation(row));
  host::BaseContainer& data = context.parameters;
  Set(data, PROJECTOR_MODEL, JsonIntegerAt(json, "id_projector"));
  const bool db_mode = JsonFlagAt(json, "db_mode");
  // Record data counts only in database mode: with "db_mode" false, "has_db_data" has no effect
  // and the matrix is stored as custom values.
  const bool loaded = JsonFlagAt(json, "has_db_data") && db_mode;
  // Only 2 asks for doubled pixels; a missing scale reads as 1.
  const bool quad = JsonIntegerOr(json, "pixel_scale", 1) == 2;
  if (quad && !loaded) {
    throw std::runtime_error("C4D doubles the pixels of a loaded database record only");
  }
  context.lumens = JsonNumberAt(json, "lumens");
  // The kind follows the mode alone. A database projector whose record is not loaded is therefore
  // still of the database kind, though its matrix goes into the custom parameters below.
  Set(data, PROJECTOR_KIND, db_mode ? ProjectorKind::kDatabase : ProjectorKind::kCustom);
  Set(data, PROJECTOR_LENS, JsonIntegerAt(json, "selected_lens_id"));
  Set(data, PROJECTOR_LENS_LOCKED, JsonFlagAt(json, "lens_locked"));
  Set(data, PROJECTOR_FORMULA_RANGE, JsonFlagAt(json, "use_formula_range"));
  Set(data, CUSTOM_THROW_RATIO_MIN, JsonNumberAt(json, "custom_tr_min"));
  Set(data, CUSTOM_THROW_RATIO_MAX, JsonNumberAt(json, "custom_tr_max"));
  Set(data, PROJECTOR_QUAD_PIXEL, quad);
  Set(data, STACK_ENABLED, false);
  if (loaded) {
    ReadLoadedRecord(json, context);
  } else {
    Set(data, CUSTOM_MATRIX_WIDTH, JsonIntegerAt(json, "matrix_h"));
    Set(data, CUSTOM_MATRIX_HEIGHT, JsonIntegerAt(json, "matrix_v"));
    Set(data, CUSTOM_LUMENS, context.lumens);
  }
  return context;
}

void ReadCalcInputs(const Json& inputs, host::BaseContainer& parameters) {
  Set(parameters, PROJECTOR_CALC_MODE, ParseCalcMode(inputs.at("mode")));
  // Lengths arrive in metres and are stored in centimetres, so a width of 4 becomes 400. The pixel
  // size, the illuminance and the ratio are stored as given.
  Set(parameters, PROJECTOR_WIDTH, InputMetresAsCentimetres(inputs, "sw_m"));
  Set(parameters, COMPUTED_WIDTH_REQUEST, InputMetresAsCentimetres(inputs, "sw_request_m"));
  Set(parameters, PROJECTOR_DISTANCE, InputMetresAsCentimetres(inputs, "l_m"));
  Set(parameters, PROJECTOR_PIXEL_SIZE, JsonNumberAt(inputs, "pixel_mm"));
  Set(parameters, PROJECTOR_LUX, JsonNumberAt(inputs, "lux"));
  Set(parameters, PROJECTOR_THROW_RATIO, JsonNumberAt(inputs, "throw_ratio"));
  Set(parameters, COMPUTED_SCENE_DISTANCE, InputMetresAsCentimetres(inputs, "scene_dist_m"));
  Set(parameters, PROJECTOR_FREE_FROM_TARGET, false);
  // A missing or negative count becomes an empty text, which stays distinct from "0" for a known
  // count of zero.
  const std::int32_t count = JsonIntegerOr(inputs, "previous_lens_count", -1);
  Set(parameters, PROJECTOR_LENS_COUNT, count < 0 ? "" : std::to_string(count));
}

OpticsCalcContext ApplyCalcRequest(const Json& request) {
  OpticsCalcContext context = ReadCalcContext(request.at("context"));
  host::BaseContainer& data = context.parameters;
  // The order decides which value wins: "inputs" is written first, so a "mode" or "l_m" beside it
  // replaces the one inside. The contains() checks are needed because indexing a constant JSON
  // object requires the key to exist.
  if (request.contains("inputs")) ReadCalcInputs(request["inputs"], data);
  if (request.contains("mode")) Set(data, PROJECTOR_CALC_MODE, ParseCalcMode(request["mode"]));
  if (request.contains("l_m")) {
    Set(data, PROJECTOR_DISTANCE, InputMetresAsCentimetres(request, "l_m"));
  }
  return context;
}

bool LensLossOfRequest(const Json& request) {
  // Read apart from the context because OpticsCalcContext has no place for it; CalcOverrides takes
  // it as a separate argument.
  return JsonFlagAt(request.at("context"), "lens_loss_preference");
}

Json SampleContext(const std::vector<RelationRow>& relations, std::int32_t lens, double lumens) {
  // The projector id comes from the first row alone, so all the rows should belong to one
  // projector. The same lens is used as the selected and the built one.
  Json context = {{"id_projector", relations.front().IdProjector},
                  {"db_mode", true},
                  {"has_db_data", true},
                  {"lumens", lumens},
                  {"selected_lens_id", lens},
                  {"built_lens_id", lens},
                  {"lens_locked", false},
                  {"use_formula_range", false},
                  {"custom_tr_min", 0.0},
                  {"custom_tr_max", 0.0},
                  {"lens_loss_preference", false}};
  for (const RelationRow& row : relations) context["relations"].push_back(LensRelationToJson(row));
  return context;
}

ProjectorSettings ReadQuadPixelRecord(const Json& input) {
  return {.FromDatabase = true, .HasQuadPixelDrive = JsonFlagAt(input, "has_quad_pixel_drive")};
}

RelationRow ReadLensRelation(const Json& value) {
  RelationRow relation;
  // Leaves before the lookups below, since value() throws on anything that is not an object.
  if (!value.is_object()) return relation;
  const auto integer = [&](const char* key) {
    const Json member = value.value(key, Json());
    // Flags may come as true or false as well as 1 or 0. Booleans do not count as numbers, so
    // without this line true would read as 0.
    if (member.is_boolean()) return member.get<bool>() ? 1 : 0;
    // The size is checked before the conversion: 3000000000 does not fit into 32 bits and reads as
    // 0. NaN fails the comparison and also gives 0, as does null from a missing key.
    const bool fits = member.is_number() &&
                      std::abs(member.get<double>()) <= std::numeric_limits<std::int32_t>::max();
    return fits ? JsonInteger(member) : 0;
  };
  for (const auto& [key, field] : kRelationIntegers) relation.*field = integer(key);
  relation.IsDefault = integer("IsDefault") != 0;
  for (const auto& [key, field] : kRelationNumbers) {
    // Unlike the integers, which are set to 0, a missing or wrongly typed number leaves the field
    // as the row initialised it. The texts below follow the same rule.
    if (value.contains(key) && value[key].is_number()) relation.*field = value[key].get<double>();
  }
  for (const auto& [key, field] : kRelationTexts) {
    if (value.contains(key) && value[key].is_string()) value[key].get_to(relation.*field);
  }
  return relation;
}

Json LensRelationToJson(const RelationRow& relation) {
  // Written as 1 or 0, which ReadLensRelation turns back into the flag.
  Json json = {{"IsDefault", relation.IsDefault ? 1 : 0}};
  for (const auto& [key, field] : kRelationIntegers) json[key] = relation.*field;
  for (const auto& [key, field] : kRelationNumbers) json[key] = relation.*field;
  for (const auto& [key, field] : kRelationTexts) json[key] = relation.*field;
  return json;
}

}  // namespace kavel

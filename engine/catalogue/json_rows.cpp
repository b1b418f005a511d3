/*
 * Converts a JSON value to the type of a row field, with numeric fields passing their current
 * value as the fallback.
 */
#include "engine/catalogue/json_rows.h"

namespace kavel {

void ReadJsonField(const Json* value, std::int32_t& field) {
  // Fractions are cut off, so 2.9 becomes 2.
  field = WholeInt32(JsonToDouble(value, field));
}
void ReadJsonField(const Json* value, double& field) {
  field = JsonToDouble(value, field);
}
void ReadJsonField(const Json* value, bool& field) {
  field = JsonToDouble(value, 0) != 0;
}
void ReadJsonField(const Json* value, std::string& field) {
  field = JsonToText(value, "");
}

}  // namespace kavel

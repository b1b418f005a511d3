/*
 * Creates the nulls that hold a projector's generated parts and reads them back from a finished
 * build. A stack unit's null carries its row and column as parameters, so a unit is recognised by
 * its data and not by its name. CountMarkedNulls relies on these marks to count machines in the
 * projector's cache.
 */
#include "plugin/projector/scene/group_nulls.h"

#include <algorithm>

#include "plugin/base/scene_objects.h"
#include "plugin/projector/parameters/parameters.h"
#include "plugin/projector/parameters/rig_settings.h"

namespace kavel {
namespace {

constexpr Param<double> NULL_RADIUS{.id = 1001};
constexpr Param<std::int32_t> NULL_ORIENTATION{.id = 1003};
constexpr std::int32_t kOrientationXy = 1;

constexpr std::int32_t kFirstUnitNumber = 33;

}  // namespace

host::Owned<host::BaseObject> MakeRootNull(bool custom) {
  host::Owned<host::BaseObject> root = MakeGroupNull("BoxOrigin", {});
  if (root == nullptr) return nullptr;
  Set(*root, NULL_RADIUS, 10);
  if (!custom) Set(*root, NULL_ORIENTATION, kOrientationXy);
  return root;
}

std::int32_t StackUnitPlace::Number() const {
  // Rows do not overlap as long as the column stays below kMaxStackColumns. Row 0, column 0 gives
  // 33, so no unit with a non-negative place gets the 0 of a single machine.
  return kFirstUnitNumber + kMaxStackColumns * row + column;
}

std::string StackUnitPlace::Label() const {
  return std::to_string(row) + "." + std::to_string(column);
}

host::Owned<host::BaseObject> MakeStackUnitNull(StackUnitPlace place,
                                                const host::Vector& position) {
  host::Owned<host::BaseObject> unit = MakeGroupNull("Stack Unit " + place.Label(), position);
  if (unit == nullptr) return nullptr;
  Set(*unit, STACK_UNIT_ROW, place.row);
  Set(*unit, STACK_UNIT_COLUMN, place.column);
  return unit;
}

std::optional<StackUnitPlace> StackUnitIndex(const host::BaseObject& object) {
  const host::BaseContainer& data = object.Data();
  // The row alone marks a unit; the column is read without a check, so both must be set together.
  if (object.GetType() != host::Onull || !Has(data, STACK_UNIT_ROW)) return std::nullopt;
  return StackUnitPlace{Get(data, STACK_UNIT_ROW), Get(data, STACK_UNIT_COLUMN)};
}

std::int32_t CountMarkedNulls(const host::BaseObject* projector) {
  if (projector == nullptr || projector->GetCache() == nullptr) return 1;
  std::int32_t count = 0;
  for (const host::BaseObject* child = projector->GetCache()->GetDown(); child != nullptr;
       child = child->GetNext()) {
    if (StackUnitIndex(*child)) ++count;
  }
  // A single machine's build has no marked null and counts as 1.
  return std::max(count, 1);
}

}  // namespace kavel

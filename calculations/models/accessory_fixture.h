// A scratch catalogue with one projector, one lens and the accessories that a case describes. The
// case names them by ids of its own, so that it does not depend on those of any catalogue. Main
// thread.
#pragma once

#include <cstdint>
#include <map>

#include "calculations/scratch/database.h"

namespace kavel {

// Translates accessory ids in one direction. An id without an accessory is moved by `offset`, out
// of the way of the real ones and back again.
struct AccessoryIdMap {
  std::int32_t offset = 0;
  std::map<std::int32_t, std::int32_t> known = {};

  std::int32_t Accessory(std::int32_t id) const;
  // For a value of the frame or accessory menu.
  std::int32_t Choice(std::int32_t choice) const;
};

struct AccessoryFixture {
  static constexpr std::int32_t kUnknownIdOffset = 900000;

  ScratchDatabase scratch;
  AccessoryIdMap to_database = {kUnknownIdOffset};
  AccessoryIdMap to_case = {-kUnknownIdOffset};
};

// Each link has "id_accessory", and may have "label", "ref", "type_label", "is_frame",
// "frame_type_label" and "conflict". Throws if the catalogue does not take one as it is given.
AccessoryFixture BuildParityL7Fixture(const Json& links);

}  // namespace kavel

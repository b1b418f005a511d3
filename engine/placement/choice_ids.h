// Values of the frame and accessory menus: small fixed entries (0 none, 1 the custom frame), and
// catalogue items as their database id plus 1000.
#pragma once

#include <cstdint>

namespace kavel {

inline constexpr std::int32_t kNoFrameChoice = 0;
inline constexpr std::int32_t kCustomFrameChoice = 1;
inline constexpr std::int32_t kNoAccessoryChoice = 0;
inline constexpr std::int32_t kFirstDatabaseChoice = 1000;

// An id too large for a menu value wraps around to a value that selects nothing.
constexpr std::int32_t ChoiceIdFromDatabaseId(std::int32_t id) {
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(id) + kFirstDatabaseChoice);
}

// Returns 0 for a fixed entry.
constexpr std::int32_t DatabaseIdFromChoiceId(std::int32_t choice) {
  return choice > kFirstDatabaseChoice ? choice - kFirstDatabaseChoice : 0;
}

constexpr bool ChoiceSelectsDatabaseId(std::int32_t choice, std::int32_t id) {
  return id > 0 && DatabaseIdFromChoiceId(choice) == id;
}

}  // namespace kavel

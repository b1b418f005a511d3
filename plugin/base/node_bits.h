// The host's numbered node bits that the plug-in sets on what it makes.
#pragma once

#include <cstdint>

namespace kavel {

inline constexpr std::int32_t NBIT_UNLISTED = 63;     // not shown in the host's managers
inline constexpr std::int32_t NBIT_EDITOR_HIDE = 78;  // the host draws no symbol for it

}  // namespace kavel

// Applies a list of row changes to a plain catalogue file. docs/updates.md describes the format.
// Thread-safe for different files.
#pragma once

#include <cstdint>
#include <filesystem>
#include <stop_token>
#include <string_view>

namespace kavel {

// Applies every change in one transaction and returns their number. Throws UpdateError, with no row
// changed, when the delta is malformed or does not fit the file: a field has the wrong type, an
// insert gets another id than its row states, or an update or delete finds no row.
std::int32_t ApplyDelta(std::string_view delta, const std::filesystem::path& catalogue,
                        const std::stop_token& stop = {});

}  // namespace kavel

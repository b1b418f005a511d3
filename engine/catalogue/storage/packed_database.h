// The packed catalogue container: a short header followed by a zlib-compressed SQLite file.
// Thread-safe.
#pragma once

#include <stop_token>
#include <string>
#include <string_view>

namespace kavel {

// Returns true if the bytes start with the container's header.
bool IsPackedDatabase(std::string_view bytes);

// Unpacks the SQLite file into `output`. Returns false with the reason in `error`, leaving `output`
// unchanged, if the version is unsupported, the contents do not match the header, or a stop is
// requested.
[[nodiscard]] bool UnpackDatabaseContainer(std::string_view packed, std::string* output,
                                           std::string* error = nullptr,
                                           const std::stop_token& stop = {});

}  // namespace kavel

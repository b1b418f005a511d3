// The packed container of a catalogue: a short header and the zlib stream of an SQLite file.
// Safe on any thread.
#pragma once

#include <string>
#include <string_view>

namespace kavel {

// Whether the bytes start with the header of a packed container.
bool IsPackedDatabase(std::string_view bytes);

// Puts the unpacked SQLite file into `output`. False with the reason in `error`, when given, and
// the output untouched when the container is of another version or not what it announces.
bool UnpackDatabaseContainer(std::string_view packed, std::string* output,
                             std::string* error = nullptr);

}  // namespace kavel

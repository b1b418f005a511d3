// Where calculations put the files that they need for a case. Main thread.
#pragma once

#include <filesystem>

namespace kavel {

// A folder of this process alone, below the system's temporary folder. It is made on first use and
// removed with its files when the module is unloaded. Throws std::runtime_error if it cannot be
// made.
const std::filesystem::path& ParityScratchFolder();

}  // namespace kavel

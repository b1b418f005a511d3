// The folder in which the host lets modules keep files between runs. Any thread.
#pragma once

#include <filesystem>

namespace host {

// The folder of the session's preferences file; empty for a session that saves none.
const std::filesystem::path& GetStartupWriteFolder();
// For the session, before any module runs.
void SetStartupWriteFolder(std::filesystem::path folder);

}  // namespace host

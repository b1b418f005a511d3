// This test program replaces the system's file of certificate authorities. OpenSSL parses that file
// anew for every connection, which takes a quarter of a second under the sanitizers.
#pragma once

#include <filesystem>

namespace kavel {

// Applies to connections with a company bundle. While the path is empty, as at first, the system
// has no such file. Not while a sync is running.
void SetSystemAuthorities(std::filesystem::path file);

}  // namespace kavel

// The checks that a new catalogue file must pass before it is installed. Both throw UpdateError,
// also when they are stopped. Thread-safe.
#pragma once

#include <filesystem>
#include <stop_token>

#include "engine/update/release.h"

namespace kavel {

// Reads all tables of a plain catalogue file, which must contain a projector.
void LoadOnTrial(const std::filesystem::path& file, const std::stop_token& stop);

// Compares the deciphered form of the release's payload with the manifest, and loads it on trial.
// The file's own size and digest must have been verified.
void CheckDownload(const std::filesystem::path& file, const Release& release,
                   const std::stop_token& stop);

}  // namespace kavel

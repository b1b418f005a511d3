// The installed catalogue's encryption key, stored in the deployment file as the hex strings
// "catalogue_key" and "catalogue_iv". It is never logged. Thread-safe.
#pragma once

#include <optional>

#include "engine/base/decipher.h"

namespace kavel {

// Reads the key from the deployment file. Returns nullopt unless both values are present.
std::optional<CipherKey> ConfiguredCatalogueKey();

}  // namespace kavel

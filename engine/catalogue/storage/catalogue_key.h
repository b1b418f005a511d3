// The key of the installed catalogue. An administrator's deployment file holds it, as
// "catalogue_key" and "catalogue_iv" in hexadecimal; it is never logged. Safe on any thread.
#pragma once

#include <optional>

#include "engine/base/decipher.h"

namespace kavel {

// The key as the deployment file states it now; nothing unless both parts are there.
std::optional<CipherKey> ConfiguredCatalogueKey();

}  // namespace kavel

/*
 * Turns two hex settings from the deployment file into a cipher key, and yields nothing when
 * either decodes to no bytes, so callers never get half a key.
 */
#include "engine/catalogue/storage/catalogue_key.h"

#include "engine/base/deployment_file.h"
#include "engine/base/hex.h"
#include "engine/catalogue/json_values.h"

namespace kavel {

std::optional<CipherKey> ConfiguredCatalogueKey() {
  const Json settings = ReadDeploymentFile();
  CipherKey key = {BytesOfHex(JsonToText(FindMember(settings, "catalogue_key"), "")),
                   BytesOfHex(JsonToText(FindMember(settings, "catalogue_iv"), ""))};
  if (key.key.empty() || key.iv.empty()) return std::nullopt;
  return key;
}

}  // namespace kavel

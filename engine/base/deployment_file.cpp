/*
 * Finds and parses the deployment file, falling back to an empty object when it gives no usable
 * settings.
 */
#include "engine/base/deployment_file.h"

#include <cstdlib>

#include "engine/base/fail.h"
#include "engine/base/read_file.h"

namespace kavel {

std::filesystem::path DeploymentFilePath() {
  const char* chosen = std::getenv("KAVEL_CONFIG");
  // A variable that is set but empty counts as unset.
  if (chosen != nullptr && *chosen != '\0') return chosen;
  return "/Library/Application Support/Kavel/kavel.json";
}

Json ReadDeploymentFile(std::string* error) {
  const std::filesystem::path path = DeploymentFilePath();
  if (const std::optional<std::string> text = ReadFile(path)) {
    // With exceptions off, a syntax error gives a discarded value, which fails the object test
    // just as an array does.
    Json settings = Json::parse(*text, nullptr, false);
    if (settings.is_object()) return settings;
    Fail(error, "it is not a valid JSON object");
  } else if (std::error_code unknown; std::filesystem::exists(path, unknown)) {
    Fail(error, "it cannot be read");
  }
  return Json::object();
}

}  // namespace kavel

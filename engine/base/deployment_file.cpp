#include "engine/base/deployment_file.h"

#include <cstdlib>

#include "engine/base/read_file.h"

namespace kavel {

std::filesystem::path DeploymentFilePath() {
  const char* chosen = std::getenv("KAVEL_CONFIG");
  if (chosen != nullptr && *chosen != '\0') return chosen;
  return "/Library/Application Support/Kavel/kavel.json";
}

Json ReadDeploymentFile() {
  const Json settings = Json::parse(ReadFile(DeploymentFilePath()).value_or(""), nullptr, false);
  return settings.is_object() ? settings : Json::object();
}

}  // namespace kavel

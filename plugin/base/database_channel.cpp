/*
 * Registers the switch in a function-local static, so the host is asked once and later calls reuse
 * the answer.
 */
#include "plugin/base/database_channel.h"

#include "host/system/system.h"

namespace kavel {

bool UsesBetaDatabase() {
  static const bool beta = host::RegisterConfigurationVariable(
      "g_kavel_beta_database", false,
      "Route the projector database update check to the beta/test CDN instead of production.",
      "Kavel Engine");
  return beta;
}

}  // namespace kavel

/*
 * Holds the module's registration functions in one fixed table and runs them in table order.
 * Registrations gives a view of that table, and RegisterAll calls whatever span it receives, so a
 * caller can also pass a list of its own.
 */
#include "module/registrations.h"

#include <algorithm>
#include <vector>

#include "plugin/configuration/configuration.h"
#include "plugin/illuminance/illuminance.h"
#include "plugin/interaction/interaction.h"
#include "plugin/manager/manager.h"
#include "plugin/objects/objects.h"
#include "plugin/preferences/preferences.h"
#include "plugin/projector/projector.h"
#include "plugin/report/report.h"
#include "plugin/search/search.h"
#include "plugin/shaders/shaders.h"
#include "plugin/update/update.h"

namespace kavel {

std::span<const Registration> Registrations() {
  // Static, because the returned span only points at the elements and would dangle if the vector
  // were a local.
  static const std::vector<Registration> registrations = {
      // clang-format off
      RegisterAmGadgets,
      RegisterProjectorGenerator,
      RegisterPrefsPage,
      RegisterInteractionSceneHook,
      RegisterLuxMeterTool,
      RegisterOpenBox,
      RegisterLensGenerator,
      RegisterFrameObject,
      RegisterSondeObject,
      RegisterProjectorBuilder,
      RegisterCatalogCommand,
      RegisterSearchCommand,
      RegisterForceDatabaseUpdateCommand,
      RegisterProjectorConfigCommand,
      RegisterTestPatternShader,
      RegisterProjectorTextureShader,
      RegisterLumaMapVideoPost,
      RegisterViewportSetupCommand,
      RegisterProjectorManagerCommand,
      RegisterInstallationReportCommand,
      // clang-format on
  };
  return registrations;
}

bool RegisterAll(std::span<const Registration> registrations) {
  // The entries before a refused one stay registered, since nothing here undoes them. An empty
  // span gives true.
  return std::ranges::all_of(registrations,
                             [](Registration registration) { return registration(); });
}

}  // namespace kavel

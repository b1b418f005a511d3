#include "engine/update/diagnosis.h"

#include <exception>
#include <tuple>

#include "engine/update/address.h"
#include "engine/update/fetch.h"

namespace kavel {

ConnectionDiagnosis DiagnoseServerConnection() {
  ConnectionDiagnosis diagnosis;
  try {
    const NetworkSettings settings = ReadNetworkSettings();
    diagnosis.proxy = HideCredentials(settings.proxy);
    diagnosis.proxy_source = settings.proxy_source;
    diagnosis.certificate_bundle = settings.certificate_bundle;
    for (const std::string& note : settings.notes) {
      diagnosis.notes += (diagnosis.notes.empty() ? "" : "\n") + note;
    }
    // Only the status matters, so the body is not read.
    std::ignore = ServerConnection(settings).Get("/api/health", {}, [](std::string_view) {});
    diagnosis.message = "The connection to " + settings.server + " works.";
  } catch (const std::exception& error) {
    diagnosis.message = error.what();
  }
  return diagnosis;
}

}  // namespace kavel

/*
 * Makes one request to the server's health address and turns the outcome, good or bad, into a
 * record of texts. The settings are copied into the record before connecting, so a failed
 * connection still shows them.
 */
#include "engine/update/diagnosis.h"

#include <exception>
#include <tuple>

#include "engine/update/address.h"
#include "engine/update/fetch.h"

namespace kavel {

ConnectionDiagnosis DiagnoseServerConnection() {
  ConnectionDiagnosis diagnosis;
  // Declared outside the try block because the notes are read after a failure too.
  NetworkSettings settings;
  try {
    settings = ReadNetworkSettings();
    diagnosis.proxy = HideCredentials(settings.proxy);
    diagnosis.proxy_source = settings.proxy_source;
    diagnosis.certificate_bundle = settings.certificate_bundle;
    // Only the status matters, so the body is not read.
    std::ignore = ServerConnection(settings).Get("/api/health", {}, [](std::string_view) {});
    diagnosis.message = "The connection to " + settings.server + " works.";
  } catch (const std::exception& error) {
    diagnosis.message = error.what();
  }
  for (const std::string& note : settings.notes) {
    if (note == diagnosis.message) continue;
    diagnosis.notes += (diagnosis.notes.empty() ? "" : "\n") + note;
  }
  return diagnosis;
}

}  // namespace kavel

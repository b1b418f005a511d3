// Tests the connection to the update server and explains the result. Thread-safe.
#pragma once

#include <string>

namespace kavel {

// No field contains credentials.
struct ConnectionDiagnosis {
  std::string message;       // says that the connection works, or which step failed first
  std::string proxy;         // empty for a direct connection and for a proxy that cannot be used
  std::string proxy_source;  // "preferences", "deployment", "environment" or "none"
  std::string notes;         // one line for each setting that was ignored
  std::string certificate_bundle;
};

// Blocks for the time of one request. Failures are reported in the record, never thrown.
ConnectionDiagnosis DiagnoseServerConnection();

}  // namespace kavel

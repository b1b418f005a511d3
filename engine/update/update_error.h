// How an update ends. Inside this folder a failure travels as an exception; the operations of
// sync.h and diagnosis.h turn it into fields of their results.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <stop_token>
#include <string>

namespace kavel {

enum class UpdateState : std::int32_t {
  kOk = 0,
  kAlreadyRunning = 1,
  kNoLocation = 4,
  kRefused = 5,  // HTTP 401 or 403
  kNetworkFailure = 6,
  kHttpError = 7,  // any other status than 200
  kNewerFormat = 8,
  kFailed = 9,
};

// The message is a sentence for the user and never contains credentials.
struct UpdateError : std::runtime_error {
  explicit UpdateError(const std::string& message, UpdateState code = UpdateState::kFailed)
      : std::runtime_error(message), state(code) {}

  UpdateState state;
};

inline UpdateError AlreadyRunningError() {
  return UpdateError("A database download is already running.", UpdateState::kAlreadyRunning);
}

inline UpdateError NewerFormatError() {
  return UpdateError(
      "The server database uses a newer format than this version of the plugin supports.",
      UpdateState::kNewerFormat);
}

inline UpdateError UnusableDownloadError(const std::string& reason) {
  return UpdateError("The downloaded database cannot be used: " + reason + ".");
}

inline void ThrowIfStopped(const std::stop_token& stop) {
  if (stop.stop_requested()) throw UpdateError("The update was stopped.");
}

}  // namespace kavel

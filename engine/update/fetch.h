// HTTPS requests to the update server. A connection belongs to one thread; any thread may stop it.
#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <memory>
#include <stop_token>
#include <string>
#include <string_view>

#include "engine/update/network_settings.h"

namespace kavel {

inline constexpr std::chrono::seconds kRequestTime(30);
inline constexpr std::chrono::minutes kDownloadTime(10);

struct FetchLimits {
  std::uint64_t bytes = 0;
  std::chrono::seconds time = kRequestTime;
};

// Speaks TLS 1.2 or later, verifies the server's certificate and name, and follows no redirects.
// Requests reuse the network connection.
class ServerConnection {
 public:
  using Sink = std::function<void(std::string_view)>;

  // Sends nothing yet. Throws UpdateError when no server is configured, or when the proxy or the
  // certificate bundle cannot be used.
  explicit ServerConnection(const NetworkSettings& settings, std::stop_token stop = {});
  ~ServerConnection();

  // Passes the body at `path` (which starts with a slash) to `sink` piece by piece. Returns false
  // as soon as it exceeds the size limit, or its headers and trailers 64 KiB. Throws UpdateError
  // for a network failure, any status but 200 and a stop, and lets the sink's exceptions through.
  [[nodiscard]] bool Get(const std::string& path, FetchLimits limits, const Sink& sink);

  // The server's status for the last request; 0 when it gave none.
  std::int32_t HttpStatus() const;

 private:
  class Client;
  std::unique_ptr<Client> client_;
};

}  // namespace kavel

// One channel of the update server. Nothing that it returns is unverified: the manifest by its
// signature, every other file by the size and digest in the manifest. One thread at a time.
#pragma once

#include <cstdint>
#include <filesystem>
#include <stop_token>
#include <string>

#include "engine/update/fetch.h"
#include "engine/update/release.h"

namespace kavel {

// The address of the channel's folder on the configured server.
std::string DatabaseFeedUrl(UpdateChannel channel);

// Every operation throws UpdateError.
class Feed {
 public:
  // Sends nothing yet. Throws when the server or the publisher's key is not configured.
  Feed(const NetworkSettings& settings, UpdateChannel channel, std::stop_token stop);

  Release FetchRelease();
  std::string FetchToMemory(const FeedFile& file);
  // After a failure `target` may hold unverified bytes.
  void FetchToFile(const FeedFile& file, const std::filesystem::path& target);

  std::int32_t HttpStatus() const { return connection_.HttpStatus(); }

 private:
  void FetchVerified(const FeedFile& file, const ServerConnection::Sink& sink);
  bool Get(const std::string& name, FetchLimits limits, const ServerConnection::Sink& sink);

  ServerConnection connection_;
  std::string public_key_;
  UpdateChannel channel_;
};

}  // namespace kavel

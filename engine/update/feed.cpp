/*
 * Downloads the files of one update channel and verifies them. FetchRelease must come first, since
 * the manifest it checks and parses supplies the names, sizes and digests that the other two
 * fetches need. Those differ only in their sink and share FetchVerified.
 */
#include "engine/update/feed.h"

#include <utility>

#include "engine/update/crypto.h"
#include "engine/update/file_writer.h"
#include "engine/update/update_error.h"

namespace kavel {
namespace {

constexpr std::uint64_t kMaxManifestBytes = 16 * 1024;

std::string FeedPath(UpdateChannel channel) {
  return "/api/downloads/db/" + DatabaseChannelPath(channel);
}

ServerConnection::Sink AppendTo(std::string& text) {
  return [&text](std::string_view bytes) { text += bytes; };
}

}  // namespace

std::string DatabaseFeedUrl(UpdateChannel channel) {
  return ServerBaseUrl() + FeedPath(channel);
}

Feed::Feed(const NetworkSettings& settings, UpdateChannel channel, std::stop_token stop)
    : connection_(settings, std::move(stop)), public_key_(settings.public_key), channel_(channel) {
  if (public_key_.empty()) throw UpdateError(settings.WhyMissing("No update key is configured."));
}

Release Feed::FetchRelease() {
  std::string manifest;
  // False means that the answer exceeded the limit; network and HTTP failures throw.
  if (!Get("projectors.manifest", {kMaxManifestBytes}, AppendTo(manifest))) {
    throw UpdateError("The server's manifest is too long.");
  }
  std::string signature;
  if (!Get("projectors.manifest.sig", {kSignatureBytes}, AppendTo(signature)) ||
      !IsSignedBy(public_key_, manifest, signature)) {
    throw UpdateError("The server's manifest is not signed with the configured update key.");
  }
  // Parsed only after the signature has been checked over the exact bytes received.
  return ParseRelease(std::move(manifest), channel_);
}

std::string Feed::FetchToMemory(const FeedFile& file) {
  std::string bytes;
  FetchVerified(file, AppendTo(bytes));
  return bytes;
}

void Feed::FetchToFile(const FeedFile& file, const std::filesystem::path& target) {
  FileWriter writer(target);
  // The bytes reach the disk before they are verified, so the file may be used only if this call
  // returns.
  FetchVerified(file, [&writer](std::string_view bytes) { writer.Write(bytes); });
  writer.Close();
}

void Feed::FetchVerified(const FeedFile& file, const ServerConnection::Sink& sink) {
  RunningDigest digest;
  std::uint64_t received = 0;
  // Hashes and counts while passing on. The limit stops an answer that is too long; the count
  // finds one that is too short, such as 900 bytes of 1000.
  const bool whole = Get(file.name, {file.bytes, kDownloadTime}, [&](std::string_view bytes) {
    digest.Add(bytes);
    received += bytes.size();
    sink(bytes);
  });
  if (!whole || received != file.bytes) {
    throw UpdateError("The download does not have the size that the manifest states.");
  }
  if (digest.Finish() != file.hash) {
    throw UpdateError("The download does not have the checksum that the manifest states.");
  }
}

bool Feed::Get(const std::string& name, FetchLimits limits, const ServerConnection::Sink& sink) {
  return connection_.Get(FeedPath(channel_) + "/" + name, limits, sink);
}

}  // namespace kavel

/*
 * Turns the text of the server's manifest into a Release and puts versions in order. ParseRelease
 * works in stages: required keys, channel and version are checked for any schema, the payload and
 * the delta only when the schema is readable. An invalid payload throws, whereas an invalid delta
 * is dropped, since the full payload still serves.
 */
#include "engine/update/release.h"

#include <charconv>
#include <utility>
#include <vector>

#include "engine/base/hex.h"
#include "engine/base/text.h"
#include "engine/update/update_error.h"

namespace kavel {
namespace {

constexpr std::uint64_t kMebibyte = 1024 * 1024;
constexpr std::uint64_t kMaxDeltaBytes = 16 * kMebibyte;
constexpr std::uint64_t kMaxPayloadBytes = 512 * kMebibyte;
constexpr std::size_t kDigestBytes = 32;

std::optional<std::uint64_t> WholeNumber(std::string_view text) {
  std::uint64_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // Both tests are needed: "12a" parses without an error but stops before the end, while empty
  // text and numbers beyond 64 bits set the error.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

// The numbers of a version without trailing zeros; nullopt unless it is dotted numbers.
std::optional<std::vector<std::uint64_t>> VersionNumbers(std::string_view version) {
  std::vector<std::uint64_t> numbers;
  while (true) {
    const std::size_t dot = version.find('.');
    // Without a dot the count is npos, which takes the whole rest. An empty part, as in "1..2", is
    // no number and makes the version invalid.
    const std::optional<std::uint64_t> number = WholeNumber(version.substr(0, dot));
    if (!number) return std::nullopt;
    numbers.push_back(*number);
    if (dot == std::string_view::npos) break;
    version.remove_prefix(dot + 1);
  }
  while (!numbers.empty() && numbers.back() == 0) numbers.pop_back();
  // "1.10.0" gives 1 and 10; "0" gives an empty list, which is still a valid version.
  return numbers;
}

// The hash becomes part of a URL, so it must be nothing but a digest.
bool IsValid(const FeedFile& file, std::uint64_t max_bytes) {
  return BytesOfHex(file.hash).size() == kDigestBytes && file.bytes > 0 && file.bytes <= max_bytes;
}

std::optional<DeltaOffer> ParseDeltaOffer(std::string_view text) {
  const auto value = [text](std::string_view key) {
    return LowerCase(ManifestValue(text, key).value_or(""));
  };
  const std::string hash = value("delta_hash");
  // A missing or malformed size becomes 0, which IsValid rejects, so the offer is dropped.
  DeltaOffer offer = {value("delta_from"),
                      {hash + ".json", hash, WholeNumber(value("delta_bytes")).value_or(0)}};
  if (offer.from.empty() || !IsValid(offer.file, kMaxDeltaBytes)) return std::nullopt;
  return offer;
}

UpdateError InvalidManifest(const std::string& reason) {
  return UpdateError("The server's manifest " + reason + ".");
}

}  // namespace

std::string DatabaseChannelPath(UpdateChannel channel) {
  return channel == UpdateChannel::kBeta ? "test" : "prod";
}

Release ParseRelease(std::string text, UpdateChannel channel) {
  Release release = {.text = std::move(text)};
  const DatabaseManifest& manifest = release.manifest;
  if (!ParseProjectorsManifest(release.text, release.manifest)) {
    throw InvalidManifest("is missing required keys");
  }
  if (ManifestValue(release.text, "channel") != DatabaseChannelPath(channel)) {
    throw InvalidManifest("is not for the channel " + DatabaseChannelPath(channel));
  }
  if (!VersionNumbers(manifest.version)) throw InvalidManifest("has no valid version");
  // The payload stays empty and the delta unset here, so callers have to ask IsReadable before
  // using them.
  if (!release.IsReadable()) return release;

  release.payload = {manifest.payload_hash + ".bin", manifest.payload_hash, manifest.payload_bytes};
  if (!IsValid(release.payload, kMaxPayloadBytes)) {
    throw InvalidManifest("names no valid database of at most 512 MiB");
  }
  release.delta = ParseDeltaOffer(release.text);
  return release;
}

// A shorter list precedes its extensions, so 1 is older than 1.0.1. Two invalid texts compare as
// equal.
std::weak_ordering CompareVersions(std::string_view a, std::string_view b) {
  return VersionNumbers(a) <=> VersionNumbers(b);
}

}  // namespace kavel

// A published catalogue as the server's manifest describes it, and which of two versions is newer.
// Thread-safe.
#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/catalogue/manifest.h"

namespace kavel {

enum class UpdateChannel : std::int32_t { kProduction = 0, kBeta = 1 };

// The channel's folder on the server, and its name in a manifest: "test" for beta, else "prod".
std::string DatabaseChannelPath(UpdateChannel channel);

// A file of the feed. It is named after its digest.
struct FeedFile {
  std::string name;
  std::string hash;
  std::uint64_t bytes = 0;
};

struct DeltaOffer {
  std::string from;  // the payload hash of the release that it applies to
  FeedFile file;
};

struct Release {
  std::string text;  // the manifest exactly as it was signed
  DatabaseManifest manifest;
  FeedFile payload;
  std::optional<DeltaOffer> delta;

  // If not, only the version and the schema are meaningful.
  bool IsReadable() const { return manifest.schema.major <= kReadableSchema; }
};

// Parses a manifest whose signature was verified. Throws UpdateError when it is incomplete, belongs
// to another channel, or has an invalid version or payload. An invalid delta is left out.
Release ParseRelease(std::string text, UpdateChannel channel);

// Compares dotted numbers numerically, so 1.10 is newer than 1.9 and 1.0 is the same as 1. Any
// other text is older than every dotted number.
std::weak_ordering CompareVersions(std::string_view a, std::string_view b);

}  // namespace kavel

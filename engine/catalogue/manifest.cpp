/*
 * Parses a manifest's "key=value" text and checks a catalogue file against it. Reading a file and
 * parsing a text share one path, and each value is found by a separate search, so the order of the
 * lines does not matter. Verification reads the manifest anew, then compares the size and finally
 * the digest.
 */
#include "engine/catalogue/manifest.h"

#include <charconv>

#include "engine/base/fail.h"
#include "engine/base/read_file.h"
#include "engine/base/sha256.h"
#include "engine/base/text.h"

namespace kavel {
namespace {

// Parses a sign and digits like strtoull. Returns 0 if there are no digits or on overflow.
std::uint64_t UnsignedNumber(std::string_view text) {
  const bool negative = text.starts_with('-');
  if (negative || text.starts_with('+')) text.remove_prefix(1);
  std::uint64_t value = 0;
  // The sign is removed above because from_chars does not accept one for unsigned types. On
  // failure it leaves `value` at 0.
  std::from_chars(text.data(), text.data() + text.size(), value);
  // The negation wraps around, so "-1" gives 18446744073709551615.
  return negative ? 0 - value : value;
}

}  // namespace

std::optional<std::string> ManifestValue(std::string_view text, std::string_view key) {
  const std::string needle = std::string(key) + "=";
  const std::size_t found = text.find(needle);
  if (found == std::string_view::npos) return std::nullopt;
  text.remove_prefix(found + needle.size());
  // If no line break follows, find returns npos and the rest of the text is taken, so the last
  // line needs no terminator.
  return std::string(Trimmed(text.substr(0, text.find('\n')), kWhiteSpace));
}

bool ReadProjectorsManifest(const std::filesystem::path& path, DatabaseManifest& manifest,
                            std::string* error) {
  const std::optional<std::string> text = ReadFile(path);
  if (!text) return Fail(error, "unable to open manifest file");
  return ParseProjectorsManifest(*text, manifest, error);
}

bool ParseProjectorsManifest(std::string_view text, DatabaseManifest& manifest,
                             std::string* error) {
  const auto version = ManifestValue(text, "version");
  const auto sha256 = ManifestValue(text, "sha256");
  const auto size_bytes = ManifestValue(text, "size_bytes");
  const auto encrypted = ManifestValue(text, "encrypted");
  // This check comes before the first assignment, so a rejected text leaves `manifest` untouched.
  // A key with an empty value counts as present.
  if (!version || !sha256 || !size_bytes || !encrypted) {
    return Fail(error, "manifest is missing required keys");
  }
  manifest.version = *version;
  manifest.sha256 = LowerCase(*sha256);
  manifest.size_bytes = UnsignedNumber(*size_bytes);
  manifest.encrypted = *encrypted == "1" || LowerCase(*encrypted) == "true";
  manifest.schema = ParseSchemaVersion(ManifestValue(text, "schema").value_or(""));
  // Without this optional key the field keeps the value the caller passed in, whereas `schema` is
  // overwritten even if its key is missing.
  if (const auto hash = ManifestValue(text, "payload_hash")) {
    manifest.payload_hash = LowerCase(*hash);
  }
  if (const auto bytes = ManifestValue(text, "payload_bytes")) {
    manifest.payload_bytes = UnsignedNumber(*bytes);
  }
  return true;
}

std::string InstalledDatabaseVersion(const std::filesystem::path& database) {
  DatabaseManifest manifest;
  // The result can be ignored, since a failed read leaves the version empty.
  if (!database.empty()) ReadProjectorsManifest(ManifestPathFor(database), manifest);
  return manifest.version;
}

std::filesystem::path ManifestPathFor(const std::filesystem::path& database) {
  return database.parent_path() / "projectors.manifest";
}

bool VerifyDatabaseFile(const std::filesystem::path& manifest_path,
                        const std::filesystem::path& database, std::string* error,
                        const std::stop_token& stop) {
  DatabaseManifest manifest;
  if (!ReadProjectorsManifest(manifest_path, manifest, error)) return false;
  std::error_code unknown;
  const std::uintmax_t size = std::filesystem::file_size(database, unknown);
  if (unknown) return Fail(error, "unable to read database file size");
  // The size is compared first, so a file of the wrong length is refused without hashing it.
  if (size != manifest.size_bytes) return Fail(error, "database size mismatch");
  const std::string digest = Sha256FileHex(database, stop);
  // An empty digest is refused explicitly, because it would otherwise match a manifest whose
  // sha256 value is empty.
  if (digest.empty() || digest != manifest.sha256) return Fail(error, "database hash mismatch");
  return true;
}

}  // namespace kavel

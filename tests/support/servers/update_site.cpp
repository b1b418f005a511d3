/*
 * Sets up the publishing side of an update and the settings that lead to it. UpdateSite first
 * clears the network settings through its base class, then starts its server and enters the
 * address, authority and public key in the deployment file. Publish() puts a payload, a manifest
 * and its signature where the server finds them. The free functions make catalogue bytes to
 * publish and list the brands of a catalogue file.
 */
#include "tests/support/servers/update_site.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <cstdlib>
#include <fstream>
#include <memory>
#include <stdexcept>

#include "engine/base/hex.h"
#include "engine/catalogue/projector_database.h"
#include "engine/catalogue/storage/database_writer.h"
#include "engine/catalogue/storage/schema.h"
#include "engine/update/network_settings.h"

namespace kavel {
namespace {

constexpr const char* kVariables[] = {
    "https_proxy",     "HTTPS_PROXY",          "all_proxy",    "ALL_PROXY",
    "http_proxy",      "HTTP_PROXY",           "no_proxy",     "NO_PROXY",
    "KAVEL_CA_BUNDLE", "KAVEL_LICENSE_SERVER", "SSL_CERT_FILE"};

unsigned char* Raw(std::string& bytes) {
  return reinterpret_cast<unsigned char*>(bytes.data());
}

std::shared_ptr<EVP_PKEY> KeyPair(std::string private_key) {
  return {EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, Raw(private_key), 32),
          EVP_PKEY_free};
}

std::string Signature(const std::string& private_key, std::string message) {
  std::string signature(64, '\0');
  std::size_t size = signature.size();
  const std::shared_ptr<EVP_MD_CTX> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
  // Ed25519 hashes the message itself, so no digest is named and the whole message goes into one
  // EVP_DigestSign call.
  EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, KeyPair(private_key).get());
  EVP_DigestSign(context.get(), Raw(signature), &size, Raw(message), message.size());
  return signature;
}

}  // namespace

CleanNetworkSettings::CleanNetworkSettings() {
  for (const char* name : kVariables) {
    const char* value = std::getenv(name);
    // An unset variable is kept as nullopt, apart from an empty one, so that the destructor can
    // restore either state.
    variables_[name] = value != nullptr ? std::optional<std::string>(value) : std::nullopt;
    unsetenv(name);
  }
  SetNetworkUserSettings("", "");
}

CleanNetworkSettings::~CleanNetworkSettings() {
  SetNetworkUserSettings("", "");
  for (const auto& [name, value] : variables_) {
    if (value) {
      setenv(name.c_str(), value->c_str(), 1);
    } else {
      unsetenv(name.c_str());
    }
  }
}

void CleanNetworkSettings::Deploy(const std::string& key, const Json& value) {
  // The file is written anew from all members set so far, so text from WriteDeploymentFile() lasts
  // only until the next Deploy().
  members_[key] = value;
  deployment_.Write(members_.dump());
}

UpdateSite::UpdateSite() : private_key_(32, '\0') {
  RAND_bytes(Raw(private_key_), 32);
  std::string public_key(32, '\0');
  std::size_t size = public_key.size();
  EVP_PKEY_get_raw_public_key(KeyPair(private_key_).get(), Raw(public_key), &size);
  Deploy("server_url", server.Url());
  Deploy("ca_bundle", server.Authority().string());
  Deploy("update_public_key", HexOfBytes(public_key));
}

std::filesystem::path UpdateSite::FeedFolder(const std::string& folder) const {
  return server.Root() / "api/downloads/db" / folder;
}

std::string UpdateSite::Publish(const Publication& publication) const {
  const std::filesystem::path folder = FeedFolder(publication.folder);
  std::filesystem::create_directories(folder);
  const auto write = [&](const std::string& name, const std::string& bytes) {
    std::ofstream(folder / name, std::ios::binary) << bytes;
  };
  // The overrides are copied as they are, so they must end with a newline or they would run into
  // the version line.
  std::string manifest = publication.overrides;
  const auto line = [&](const std::string& key, const std::string& value) {
    manifest += key + "=" + value + "\n";
  };

  const std::string& plain = publication.catalogue;
  const std::string payload = publication.enciphered ? Enciphered(plain) : plain;
  // The payload's hash and size describe the file as served, sha256 and size_bytes the plain
  // catalogue. Without enciphering the two pairs are equal.
  const std::string hash = Sha256Of(payload);
  write(hash + ".bin", payload);
  line("version", publication.version);
  line("channel", publication.folder);
  line("sha256", Sha256Of(plain));
  line("size_bytes", std::to_string(plain.size()));
  line("encrypted", publication.enciphered ? "1" : "0");
  line("schema", "1.10");
  line("payload_hash", hash);
  line("payload_bytes", std::to_string(payload.size()));
  if (!publication.delta.empty()) {
    write(Sha256Of(publication.delta) + ".json", publication.delta);
    line("delta_from", publication.delta_from);
    line("delta_hash", Sha256Of(publication.delta));
    line("delta_bytes", std::to_string(publication.delta.size()));
  }
  // Replaces the manifest of an earlier publication in this folder, while payloads with other
  // hashes stay. The signature covers exactly these bytes, overrides included.
  write("projectors.manifest", manifest);
  write("projectors.manifest.sig", Signature(private_key_, manifest));
  return hash;
}

std::string Sha256Of(std::string_view bytes) {
  std::string digest(32, '\0');
  EVP_Digest(bytes.data(), bytes.size(), Raw(digest), nullptr, EVP_sha256(), nullptr);
  return HexOfBytes(digest);
}

std::string CatalogueWithBrand(const std::string& label, const std::string& sql) {
  const ScratchFolder folder;
  const std::filesystem::path file = folder.Path() / "catalogue";
  std::string error;
  ProjectorDatabaseWriter writer(file);
  // The chain stops at the first failure, so `error` holds that step's message. IdBrand 1 relies
  // on the first brand of an empty catalogue getting that number.
  if (!CreateEmptyCatalogue(file, &error) || !writer.Open(&error) ||
      writer.InsertBrand(label, &error) < 0 ||
      writer.InsertProjector({.IdBrand = 1, .Label = "Model"}, &error) < 0 ||
      !writer.Exec(sql, &error)) {
    throw std::runtime_error(error);
  }
  // The bytes are read after the writer has closed the file and before the scratch folder goes.
  writer.Close();
  return ReadWholeFile(file);
}

std::string BrandsIn(const std::filesystem::path& catalogue) {
  ProjectorDatabase database(catalogue);
  if (!database.Open()) return database.Error();
  std::string labels;
  for (const LookupRow& brand : database.Brands()) {
    // The comma goes before each label but the first: A and B give "A,B", and a catalogue without
    // brands gives an empty string.
    labels += (labels.empty() ? "" : ",") + brand.Label;
  }
  return labels;
}

}  // namespace kavel

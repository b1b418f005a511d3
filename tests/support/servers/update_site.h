// A publisher with a fresh signing key and a web server, and a machine that is set up to use them.
#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "tests/support/cipher.h"
#include "tests/support/servers/peers.h"

namespace kavel {

// While it lives, the network settings are its own: the machine's proxy and certificate variables
// are unset, the user's settings are empty and the deployment file is private.
class CleanNetworkSettings {
 public:
  CleanNetworkSettings();
  ~CleanNetworkSettings();

  // Sets a member of the deployment file; null unsets it.
  void Deploy(const std::string& key, const Json& value);
  void WriteDeploymentFile(std::string_view text) const { deployment_.Write(text); }

 private:
  std::map<std::string, std::optional<std::string>> variables_;
  TestDeployment deployment_;
  Json members_;
};

struct Publication {
  std::string version;
  std::string catalogue;  // the bytes of a plain file
  std::string folder = "prod";
  bool enciphered = false;  // with kTestKey
  std::string delta;
  std::string delta_from;
  // Put first into the signed manifest, where they take precedence over the true lines.
  std::string overrides;
};

// The deployment file names the server, its authority and the publisher's key.
class UpdateSite : public CleanNetworkSettings {
 public:
  UpdateSite();

  // Returns the payload's hash.
  std::string Publish(const Publication& publication) const;
  std::filesystem::path FeedFolder(const std::string& folder = "prod") const;

  WebServer server;

 private:
  std::string private_key_;
};

std::string Sha256Of(std::string_view bytes);

// The bytes of a catalogue file with one brand and one projector, after running `sql` on it.
std::string CatalogueWithBrand(const std::string& label, const std::string& sql = "");
// The labels of the brands in the catalogue file, joined by commas, or why it does not open.
std::string BrandsIn(const std::filesystem::path& catalogue);

}  // namespace kavel

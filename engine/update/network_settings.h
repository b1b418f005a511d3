// Which server the updates come from and how it is reached, gathered from the preferences, the
// deployment file and the environment. docs/updates.md lists the settings. Thread-safe.
#pragma once

#include <string>
#include <vector>

namespace kavel {

struct NetworkSettings {
  std::string server;      // https, without trailing slashes; empty when none is configured
  std::string public_key;  // the publisher's 32 raw Ed25519 bytes; empty when none is configured
  // As it was set, so it may contain a password: show it only through HideCredentials. Empty for a
  // direct connection.
  std::string proxy;
  std::string proxy_source = "none";  // or "preferences", "deployment", "environment"
  std::string proxy_error;         // why the proxy cannot be used, which rules out any connection
  std::string certificate_bundle;  // a PEM file trusted besides the system's; may be empty
  std::vector<std::string> notes;  // one sentence for each setting that was ignored
  std::string deployment_error;    // the note about a deployment file that cannot be read

  // That note, if there is one, or else `usual`.
  std::string WhyMissing(const std::string& usual) const {
    return deployment_error.empty() ? usual : deployment_error;
  }
};

// The user's part of the settings, used from the next request on. An empty string means not set.
void SetNetworkUserSettings(std::string proxy, std::string certificate_bundle);

// Reads every source anew.
NetworkSettings ReadNetworkSettings();

// The server of the current settings.
std::string ServerBaseUrl();

}  // namespace kavel

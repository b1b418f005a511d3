/*
 * Gathers the network settings by asking several sources in a fixed order of rank.
 * ReadNetworkSettings builds a fresh reader per call, which loads the deployment file, copies the
 * user's settings and lets one Choose method per setting fill the result. A value that is rejected
 * leaves a note rather than an exception. The user's settings are the only state here that
 * outlives a call, and a mutex guards them.
 */
#include "engine/update/network_settings.h"

#include <cstdlib>
#include <initializer_list>
#include <mutex>
#include <utility>

#include "engine/base/deployment_file.h"
#include "engine/base/hex.h"
#include "engine/base/text.h"
#include "engine/update/address.h"
#include "engine/update/crypto.h"

namespace kavel {
namespace {

struct UserSettings {
  std::string proxy;
  std::string certificate_bundle;
};

std::mutex user_mutex;
UserSettings user_settings;

// Returns a copy, so the lock is held only briefly and a change made meanwhile cannot mix an old
// proxy with a new bundle.
UserSettings CurrentUserSettings() {
  const std::lock_guard lock(user_mutex);
  return user_settings;
}

// One place where a setting may stand; `value` is empty when it does not.
struct Candidate {
  std::string source;
  std::string value;
  std::string error = {};  // one sentence, if what stands there cannot be used
};

Candidate FirstSet(std::initializer_list<Candidate> candidates) {
  for (const Candidate& candidate : candidates) {
    // An error counts as set: the search stops there instead of moving on to a source of lower
    // rank.
    if (!candidate.value.empty() || !candidate.error.empty()) return candidate;
  }
  return {};
}

std::string WithoutBlanks(std::string_view text) {
  return std::string(Trimmed(text, kWhiteSpace));
}

// The first of these environment variables that is set and not blank.
std::string Environment(std::initializer_list<const char*> names) {
  for (const char* name : names) {
    const char* value = std::getenv(name);
    // A blank variable counts as unset, so a blank no_proxy still lets NO_PROXY apply.
    if (value != nullptr && !WithoutBlanks(value).empty()) return WithoutBlanks(value);
  }
  return {};
}

class SettingsReader {
 public:
  NetworkSettings Read() && {
    std::string malformed;
    deployment_ = ReadDeploymentFile(&malformed);
    if (!malformed.empty()) {
      Ignore("The deployment file " + DeploymentFilePath().string(), malformed);
      settings_.deployment_error = settings_.notes.back();
    }
    const UserSettings user = CurrentUserSettings();
    // The server comes before the proxy, because ChooseProxy matches the NO_PROXY list against the
    // server chosen here.
    ChooseServer();
    ChoosePublicKey();
    ChooseProxy(user.proxy);
    ChooseCertificates(user.certificate_bundle);
    return std::move(settings_);
  }

 private:
  static std::string MemberName(const std::string& key) {
    return "\"" + key + "\" in the deployment file";
  }

  // Values are never quoted: they may contain a password.
  void Ignore(const std::string& setting, const std::string& reason) {
    settings_.notes.push_back(setting + " is ignored: " + reason + ".");
  }

  std::string Deployed(const std::string& key) {
    const auto member = deployment_.find(key);
    if (member == deployment_.end() || member->is_null()) return {};
    if (member->is_string()) return WithoutBlanks(member->get<std::string>());
    Ignore(MemberName(key), "it is not a string");
    return {};
  }

  // Passing over a proxy of the wrong type could lead to a direct connection.
  Candidate DeployedProxy() {
    const Json proxy = deployment_.value("proxy", Json());
    if (proxy.is_null() || proxy.is_string()) return {"deployment", Deployed("proxy")};
    settings_.notes.push_back(MemberName("proxy") + " cannot be used: it is not a string.");
    // The empty value with an error makes FirstSet stop here, so the environment is passed over
    // and the error ends up in proxy_error.
    return {"deployment", {}, settings_.notes.back()};
  }

  void ChooseServer() {
    const std::pair<std::string, std::string> candidates[] = {
        {"KAVEL_LICENSE_SERVER", Environment({"KAVEL_LICENSE_SERVER"})},
        {MemberName("server_url"), Deployed("server_url")}};
    // A rejected address does not end the search: it leaves a note and the next source gets its
    // turn. When neither fits, the server stays empty.
    for (const auto& [source, url] : candidates) {
      if (url.empty()) continue;
      const std::optional<Address> address = ParseAddress(url);
      if (SplitCredentials(url).url != url) {
        Ignore(source, "it contains a user name or password");
      } else if (!address || address->scheme != "https") {
        Ignore(source, "it is not an https address");
      } else {
        // Cuts all trailing slashes: for a text ending in "host//" the search finds the t, and the
        // result ends right after it.
        settings_.server = url.substr(0, url.find_last_not_of('/') + 1);
        return;
      }
    }
  }

  void ChoosePublicKey() {
    const std::string hex = Deployed("update_public_key");
    if (const std::string key = BytesOfHex(hex); key.size() == kPublicKeyBytes) {
      settings_.public_key = key;
    } else if (!hex.empty()) {
      Ignore(MemberName("update_public_key"), "it is not 64 hexadecimal digits");
    }
  }

  void ChooseProxy(const std::string& preferred) {
    // The list is built in full before FirstSet looks at it, so a deployed proxy of the wrong type
    // leaves its note even when the preferences win.
    const Candidate proxy =
        FirstSet({{"preferences", WithoutBlanks(preferred)},
                  DeployedProxy(),
                  {"environment", Environment({"https_proxy", "HTTPS_PROXY", "all_proxy",
                                               "ALL_PROXY", "http_proxy", "HTTP_PROXY"})}});
    if (proxy.source.empty()) return;
    const std::optional<Address> server = ParseAddress(settings_.server);
    // Comes before the error is passed on, so a proxy that cannot be used does not block a server
    // that needs none.
    if (server && BypassesProxy(*server, Environment({"no_proxy", "NO_PROXY"}))) {
      Ignore("The proxy from the " + proxy.source, "NO_PROXY exempts " + server->host);
      return;
    }
    settings_.proxy = proxy.value;
    settings_.proxy_source = proxy.source;
    settings_.proxy_error = proxy.error;
  }

  void ChooseCertificates(const std::string& preferred) {
    // The environment stands on both sides of the deployment file: KAVEL_CA_BUNDLE overrides it,
    // while SSL_CERT_FILE is the last resort.
    settings_.certificate_bundle = FirstSet({{.value = preferred},
                                             {.value = Environment({"KAVEL_CA_BUNDLE"})},
                                             {.value = Deployed("ca_bundle")},
                                             {.value = Environment({"SSL_CERT_FILE"})}})
                                       .value;
  }

  Json deployment_;
  NetworkSettings settings_;
};

}  // namespace

void SetNetworkUserSettings(std::string proxy, std::string certificate_bundle) {
  const std::lock_guard lock(user_mutex);
  user_settings = {std::move(proxy), std::move(certificate_bundle)};
}

NetworkSettings ReadNetworkSettings() {
  return SettingsReader().Read();
}

std::string ServerBaseUrl() {
  return ReadNetworkSettings().server;
}

}  // namespace kavel

// Addresses of servers and proxies. Thread-safe.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace kavel {

struct Address {
  std::string scheme;  // lower case
  std::string host;    // lower case; an IPv6 address without its brackets
  std::string port;    // the scheme's default when the text names none
};

// Returns nullopt unless `url` has a scheme and a valid host.
std::optional<Address> ParseAddress(const std::string& url);

struct SplitUrl {
  std::string url;          // without the credentials
  std::string credentials;  // "user:password"; empty when there are none
};

// Everything between the scheme, if there is one, and the last '@' counts as credentials, so a
// password may contain any character.
SplitUrl SplitCredentials(std::string_view url);

// `url` with *** in place of its credentials.
std::string HideCredentials(std::string_view url);

// Whether `server` is exempt from the proxy. The entries of `no_proxy` are separated by commas or
// blanks: "*", a domain (which includes its subdomains) with an optional port, an IP address, or a
// network such as "10.0.0.0/8".
bool BypassesProxy(const Address& server, std::string_view no_proxy);

}  // namespace kavel

/*
 * Parses server addresses with curl, splits credentials from a URL and decides whether a server is
 * reached without the proxy. BypassesProxy cuts the exception list into lower-case entries, and
 * MatchesEntry compares each as a network if the host is an IP address, or else as a domain. This
 * relies on a lower-case host without brackets, as ParseAddress returns it.
 */
#include "engine/update/address.h"

#include <arpa/inet.h>
#include <curl/curl.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <memory>

#include "engine/base/text.h"

namespace kavel {
namespace {

std::string PartOf(CURLU* url, CURLUPart part) {
  char* text = nullptr;
  // If the URL has no port, the flag makes curl return the default one of the scheme, such as 443
  // for https.
  if (curl_url_get(url, part, &text, CURLU_DEFAULT_PORT) != CURLUE_OK) return {};
  const std::unique_ptr<char, decltype(&curl_free)> owner(text, curl_free);
  return LowerCase(text);
}

// The length of a leading "scheme://", or 0.
std::size_t SchemeLength(std::string_view url) {
  const std::size_t end = LowerCase(url).find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789");
  return end != std::string::npos && url.substr(end).starts_with("://") ? end + 3 : 0;
}

// The 4 or 16 bytes of an IP address; empty for anything else.
std::string IpBytes(std::string_view host) {
  const std::string text(Trimmed(host, "[]"));
  std::array<char, 16> bytes;
  if (inet_pton(AF_INET, text.c_str(), bytes.data()) == 1) return {bytes.data(), 4};
  if (inet_pton(AF_INET6, text.c_str(), bytes.data()) == 1) return {bytes.data(), 16};
  return {};
}

bool IsInNetwork(const std::string& ip, std::string_view network) {
  const std::size_t slash = network.find('/');
  const std::string base = IpBytes(network.substr(0, slash));
  std::size_t bits = ip.size() * 8;
  if (slash != std::string_view::npos) {
    std::from_chars(network.data() + slash + 1, network.data() + network.size(), bits);
  }
  // An IPv4 address never matches an IPv6 network, nor an entry that is no address. The limit on
  // the bits keeps the loop inside both strings.
  if (base.size() != ip.size() || bits > ip.size() * 8) return false;
  for (std::size_t bit = 0; bit < bits; ++bit) {
    // Bits are compared from the highest down. With 12 bits, that is the whole first byte and the
    // upper half of the second.
    if (((ip[bit / 8] ^ base[bit / 8]) & (0x80 >> bit % 8)) != 0) return false;
  }
  return true;
}

bool MatchesEntry(const Address& server, std::string_view entry) {
  if (entry == "*") return true;
  const std::string port = ":" + server.port;
  const bool bare_ipv6 = !IpBytes(entry).empty();
  // The last group of a bare IPv6 address can look like a port, so nothing is cut from it. An
  // entry with a different port keeps it and fails to match.
  if (!bare_ipv6 && entry.ends_with(port)) entry.remove_suffix(port.size());
  if (const std::string ip = IpBytes(server.host); !ip.empty()) return IsInNetwork(ip, entry);
  const std::string domain(Trimmed(entry, "*."));
  // The added dots make the match start at a label: "b.c" matches "b.c" and "a.b.c", but not
  // "ab.c".
  return !domain.empty() && ("." + server.host).ends_with("." + domain);
}

}  // namespace

std::optional<Address> ParseAddress(const std::string& url) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parsed(curl_url(), curl_url_cleanup);
  if (!parsed || SchemeLength(url) == 0 ||
      curl_url_set(parsed.get(), CURLUPART_URL, url.c_str(), CURLU_NON_SUPPORT_SCHEME) !=
          CURLUE_OK) {
    return std::nullopt;
  }
  Address address = {.scheme = PartOf(parsed.get(), CURLUPART_SCHEME),
                     .host = std::string(Trimmed(PartOf(parsed.get(), CURLUPART_HOST), "[]")),
                     .port = PartOf(parsed.get(), CURLUPART_PORT)};
  if (address.host.empty()) return std::nullopt;
  return address;
}

SplitUrl SplitCredentials(std::string_view url) {
  const std::size_t at = url.rfind('@');
  if (at == std::string_view::npos) return {.url = std::string(url)};
  const std::size_t start = SchemeLength(url);
  return {.url = std::string(url.substr(0, start)).append(url.substr(at + 1)),
          .credentials = std::string(url.substr(start, at - start))};
}

std::string HideCredentials(std::string_view url) {
  SplitUrl split = SplitCredentials(url);
  if (!split.credentials.empty()) split.url.insert(SchemeLength(url), "***@");
  return split.url;
}

bool BypassesProxy(const Address& server, std::string_view no_proxy) {
  while (!no_proxy.empty()) {
    const std::size_t length = std::min(no_proxy.find_first_of(", \t"), no_proxy.size());
    if (MatchesEntry(server, LowerCase(no_proxy.substr(0, length)))) return true;
    // The last entry has no separator after it, so the step is limited to what is left. Adjacent
    // separators give an empty entry, which matches nothing.
    no_proxy.remove_prefix(std::min(length + 1, no_proxy.size()));
  }
  return false;
}

}  // namespace kavel

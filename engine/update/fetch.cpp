/*
 * Performs HTTPS requests with libcurl and translates its failures into messages that a user can
 * act on. The constructor of Client sets the policy, proxy and certificates once, and each Get
 * reuses the same handle. During a request libcurl calls the functions of Answer, which enforce
 * the size limits and pass the body to the sink, while Perform polls the stop token. Get then
 * weighs the possible causes of a failure in a fixed order, and NetworkFailure works out which
 * machine to name.
 */
#include "engine/update/fetch.h"

#include <curl/curl.h>
#include <dlfcn.h>

#include <algorithm>
#include <array>
#include <exception>
#include <filesystem>
#include <optional>
#include <utility>

#include "engine/base/read_file.h"
#include "engine/base/text.h"
#include "engine/update/address.h"
#include "engine/update/update_error.h"

namespace kavel {
namespace {

constexpr long kConnectSeconds = 10;
constexpr long kSilenceSeconds = 15;
constexpr int kStopPollMilliseconds = 100;
constexpr long kReceiveBufferBytes = 256 * 1024;
constexpr std::uint64_t kMaxHeaderBytes = 64 * 1024;
// Any other status counts as a failure, even 204 or 206.
constexpr long kHttpOk = 200;

UpdateError Unresolved(const std::string& name) {
  return UpdateError(
      "The name " + name + " could not be resolved. Check the address and your network.",
      UpdateState::kNetworkFailure);
}

UpdateError Unreachable(const std::string& peer) {
  return UpdateError(peer + " could not be reached. Check your network, firewall and proxy.",
                     UpdateState::kNetworkFailure);
}

UpdateError ProxyRefusal(long status) {
  return UpdateError("The proxy refused the connection (HTTP " + std::to_string(status) +
                         "). Check its user name and password.",
                     UpdateState::kNetworkFailure);
}

UpdateError Untrusted(const std::string& server, std::string_view reason) {
  return UpdateError(
      "No trusted connection to " + server +
          " could be made: " + std::string(Trimmed(reason, ". \n")) +
          ". Check the date of this computer. If your company inspects traffic, set its "
          "certificate in the preferences.",
      UpdateState::kNetworkFailure);
}

// Redirects end here too, since libcurl follows none unless told to: a 302 gives kHttpError.
UpdateError HttpFailure(long status) {
  return UpdateError(
      "The server answered HTTP " + std::to_string(status) + ". Ask your administrator.",
      status == 401 || status == 403 ? UpdateState::kRefused : UpdateState::kHttpError);
}

bool IsTlsFailure(CURLcode code) {
  return code == CURLE_PEER_FAILED_VERIFICATION || code == CURLE_SSL_CONNECT_ERROR ||
         code == CURLE_SSL_CACERT_BADFILE || code == CURLE_SSL_CIPHER;
}

bool IsProxyScheme(const std::string& scheme) {
  constexpr std::array kSchemes = {"http", "https", "socks4", "socks4a", "socks5", "socks5h"};
  return std::ranges::find(kSchemes, scheme) != kSchemes.end();
}

// A stopped request leaves its name lookup running on a thread of libcurl, so the library must
// stay loaded when this module is unloaded.
bool StartLibcurl() {
  Dl_info library;
  // dladdr finds the file that libcurl was loaded from. RTLD_NOLOAD loads nothing new, it merely
  // adds RTLD_NODELETE to the library already in memory. If this fails, the start goes on
  // regardless.
  if (dladdr(reinterpret_cast<void*>(&curl_global_init), &library) != 0) {
    dlopen(library.dli_fname, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
  }
  return curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
}

UpdateError SetupFailure() {
  return UpdateError("The network library could not be set up.");
}

// One answer, whose body is on its way to the sink. The functions are libcurl's callbacks, which
// abort the transfer by returning 0.
struct Answer {
  CURL* request;
  const ServerConnection::Sink& sink;
  std::uint64_t body_left;  // in bytes
  std::uint64_t headers_left = kMaxHeaderBytes;
  bool too_long = false;
  // What the sink threw, kept until libcurl has returned.
  std::exception_ptr failure;

  // Also gets the trailers, and the headers of a proxy. libcurl keeps them all in memory.
  static std::size_t ReceiveHeader(char*, std::size_t, std::size_t count, void* self) noexcept {
    Answer& answer = *static_cast<Answer*>(self);
    // The budget covers all header lines of a request together. With 5,000 bytes left, a line of
    // 5,001 aborts the transfer and one of 5,000 still passes.
    answer.too_long = count > answer.headers_left;
    if (answer.too_long) return 0;
    answer.headers_left -= count;
    return count;
  }

  static std::size_t ReceiveBody(char* bytes, std::size_t, std::size_t count, void* self) noexcept {
    Answer& answer = *static_cast<Answer*>(self);
    long status = 0;
    curl_easy_getinfo(answer.request, CURLINFO_RESPONSE_CODE, &status);
    answer.too_long = count > answer.body_left;
    // The body of an error page never reaches the sink. The abort makes libcurl report a write
    // error, but Get looks at the status first.
    if (status != kHttpOk || answer.too_long) return 0;
    answer.body_left -= count;
    try {
      answer.sink({bytes, count});
    } catch (...) {
      // An exception must not pass through libcurl's C code, and would end the program at this
      // noexcept function.
      answer.failure = std::current_exception();
      return 0;
    }
    return count;
  }
};

}  // namespace

class ServerConnection::Client {
 public:
  Client(const NetworkSettings& settings, std::stop_token stop)
      : server_(settings.server), stop_(std::move(stop)) {
    const std::optional<Address> address = ParseAddress(server_);
    if (!address) throw UpdateError(settings.WhyMissing("No update server is configured."));
    if (!settings.proxy_error.empty()) {
      throw UpdateError(settings.proxy_error, UpdateState::kNetworkFailure);
    }
    // Assumes a direct connection. SetProxy, which runs later, replaces it when there is a proxy.
    first_hop_ = {address->host, server_};

    // Runs once per process, even with several threads. A failure is remembered too, so later
    // connections fail as well.
    static const bool started = StartLibcurl();
    if (!started) throw SetupFailure();
    transfers_.reset(curl_multi_init());
    request_.reset(curl_easy_init());
    if (!transfers_ || !request_) throw SetupFailure();
    SetPolicy();
    SetProxy(settings.proxy);
    if (!settings.certificate_bundle.empty()) AddCertificates(settings.certificate_bundle);
  }

  bool Get(const std::string& path, FetchLimits limits, const Sink& sink) {
    // Lives on the stack, so the pointers to it are set anew for each request.
    Answer answer = {request_.get(), sink, limits.bytes};
    Set(CURLOPT_URL, (server_ + path).c_str());
    Set(CURLOPT_TIMEOUT, static_cast<long>(limits.time.count()));
    Set(CURLOPT_HEADERDATA, &answer);
    Set(CURLOPT_WRITEDATA, &answer);
    const CURLcode code = Perform();

    // The order matters. A stop, an exception of the sink and a limit all surface as an aborted
    // transfer, so the actual cause is looked for before libcurl's code is interpreted.
    ThrowIfStopped(stop_);
    if (answer.failure) std::rethrow_exception(answer.failure);
    const long status = HttpStatus();  // 0 when the answer was only a proxy's
    if (status != 0 && status != kHttpOk) throw HttpFailure(status);
    // A proxy's overlong headers leave the status at 0 and are reported as a network failure
    // below.
    if (status != 0 && answer.too_long) return false;
    if (code != CURLE_OK) throw NetworkFailure(code);
    return true;
  }

  long HttpStatus() const { return Info<long>(CURLINFO_RESPONSE_CODE); }

 private:
  // The machine that the socket connects to: the proxy if there is one, otherwise the server.
  struct Hop {
    // The bare name, for messages about a failed lookup. The other field is the whole address with
    // its credentials hidden.
    std::string host;
    std::string shown;
  };

  template <class Value>
  void Set(CURLoption option, Value value) {
    if (curl_easy_setopt(request_.get(), option, value) != CURLE_OK) throw SetupFailure();
  }

  template <class Value>
  Value Info(CURLINFO what) const {
    Value value = {};
    curl_easy_getinfo(request_.get(), what, &value);
    return value;
  }

  void SetPolicy() {
    Set(CURLOPT_PROTOCOLS_STR, "https");
    Set(CURLOPT_SSLVERSION, long{CURL_SSLVERSION_TLSv1_2});
    Set(CURLOPT_PROXY_SSLVERSION, long{CURL_SSLVERSION_TLSv1_2});
    Set(CURLOPT_CONNECTTIMEOUT, kConnectSeconds);
    // Together with the next line: less than one byte per second for 15 seconds ends the transfer,
    // however much of its total time is left.
    Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    Set(CURLOPT_LOW_SPEED_TIME, kSilenceSeconds);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L);  // a stop does not wait for a name lookup
    Set(CURLOPT_BUFFERSIZE, kReceiveBufferBytes);
    Set(CURLOPT_USERAGENT, "KavelEngine");
    Set(CURLOPT_ERRORBUFFER, reason_.data());
    Set(CURLOPT_HEADERFUNCTION, &Answer::ReceiveHeader);
    Set(CURLOPT_WRITEFUNCTION, &Answer::ReceiveBody);
  }

  void SetProxy(const std::string& proxy) {
    // Setting both, even to empty strings, keeps libcurl from consulting the environment itself.
    Set(CURLOPT_NOPROXY, "");
    Set(CURLOPT_PROXY, "");
    if (proxy.empty()) return;

    // libcurl quotes the address in its error texts, so the credentials are passed apart from it.
    auto [url, credentials] = SplitCredentials(proxy);
    if (url.find("://") == std::string::npos) url.insert(0, "http://");
    const std::optional<Address> address = ParseAddress(url);
    if (!address || !IsProxyScheme(address->scheme)) throw Unreachable(HideCredentials(proxy));
    first_hop_ = {address->host, HideCredentials(proxy)};
    Set(CURLOPT_PROXY, url.c_str());
    if (!credentials.empty()) Set(CURLOPT_PROXYUSERPWD, credentials.c_str());
  }

  void AddCertificates(const std::string& bundle) {
    // Receives the error of a path that cannot be examined, which then counts as no file instead
    // of throwing.
    std::error_code unknown;
    std::string trusted;
    if (std::filesystem::is_regular_file(bundle, unknown)) trusted = ReadFile(bundle).value_or("");
    // Also catches an unreadable file, whose text is empty. This looks for the marker only; the
    // certificates themselves are not parsed here.
    if (trusted.find("CERTIFICATE-----") == std::string::npos) {
      throw Untrusted(server_, bundle + " cannot be read as a PEM certificate file");
    }
    // The blob replaces the system's file, so it has to include it.
    if (const char* system = Info<char*>(CURLINFO_CAINFO)) {
      // The line break keeps the last line of the first file apart from the first line of the
      // second.
      trusted += "\n" + ReadFile(system).value_or("");
    }
    // Copied by libcurl, because the text is gone when this function returns.
    curl_blob blob = {trusted.data(), trusted.size(), CURL_BLOB_COPY};
    Set(CURLOPT_CAINFO_BLOB, &blob);
    Set(CURLOPT_PROXY_CAINFO_BLOB, &blob);
  }

  // Runs the request until it ends or a stop is requested.
  CURLcode Perform() {
    // Clears the text of the previous request, which libcurl may leave in place.
    reason_[0] = '\0';
    if (curl_multi_add_handle(transfers_.get(), request_.get()) != CURLM_OK) throw SetupFailure();
    int running = 0;
    while (!stop_.stop_requested() && curl_multi_perform(transfers_.get(), &running) == CURLM_OK &&
           running > 0) {
      // Returns as soon as there is traffic, and after 100 ms at the latest, so a stop is noticed
      // quickly on a silent connection.
      curl_multi_poll(transfers_.get(), nullptr, 0, kStopPollMilliseconds, nullptr);
    }
    int queued = 0;
    const CURLMsg* done = curl_multi_info_read(transfers_.get(), &queued);
    // There is no message when the loop ended before the transfer did, through a stop or a failure
    // of the multi interface.
    const CURLcode code = done != nullptr ? done->data.result : CURLE_ABORTED_BY_CALLBACK;
    // Needed on each path, as the next request adds the same handle again. Open connections stay
    // with transfers_ and can be reused.
    curl_multi_remove_handle(transfers_.get(), request_.get());
    return code;
  }

  // Names the first step of the connection that failed.
  UpdateError NetworkFailure(CURLcode code) const {
    const std::string_view reason = reason_[0] != '\0' ? reason_.data() : curl_easy_strerror(code);
    const bool timed_out = code == CURLE_OPERATION_TIMEDOUT;
    // The constructor has already parsed this address successfully, so the result is not empty.
    if (code == CURLE_COULDNT_RESOLVE_HOST) return Unresolved(ParseAddress(server_)->host);
    // A lookup that takes too long is reported as a timeout, and only the text tells it from other
    // timeouts.
    if (code == CURLE_COULDNT_RESOLVE_PROXY || (timed_out && reason.starts_with("Resolving"))) {
      return Unresolved(first_hop_.host);
    }
    // With a 5xx status the proxy accepted the request, but could not reach the server.
    const long tunnel = Info<long>(CURLINFO_HTTP_CONNECTCODE);
    // A 407 ends here, for example. A 502 goes on and, unless the code is CURLE_COULDNT_CONNECT,
    // leads to a message that names the server.
    if (tunnel >= 300 && tunnel < 500) return ProxyRefusal(tunnel);
    if (IsTlsFailure(code)) return Untrusted(server_, reason);
    // Either sign shows that the first machine answered: a proxy replied to the tunnel request, or
    // the connection was ready to send.
    const bool past_first_hop = tunnel != 0 || Info<curl_off_t>(CURLINFO_PRETRANSFER_TIME_T) > 0;
    return Unreachable(past_first_hop && code != CURLE_COULDNT_CONNECT ? server_
                                                                       : first_hop_.shown);
  }

  std::string server_;
  Hop first_hop_;
  std::stop_token stop_;
  std::array<char, CURL_ERROR_SIZE> reason_ = {};
  // Declared before request_ and therefore destroyed after it. The buffer reason_, which the
  // request points to, outlives both.
  std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> transfers_{nullptr, curl_multi_cleanup};
  std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> request_{nullptr, curl_easy_cleanup};
};

ServerConnection::ServerConnection(const NetworkSettings& settings, std::stop_token stop)
    : client_(std::make_unique<Client>(settings, std::move(stop))) {}

// Defined here because the unique_ptr needs the complete type of Client to delete it.
ServerConnection::~ServerConnection() = default;

bool ServerConnection::Get(const std::string& path, FetchLimits limits, const Sink& sink) {
  return client_->Get(path, limits, sink);
}

std::int32_t ServerConnection::HttpStatus() const {
  return static_cast<std::int32_t>(client_->HttpStatus());
}

}  // namespace kavel

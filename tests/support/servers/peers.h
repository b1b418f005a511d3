// A real web server and a real proxy on the loopback interface. They are ready when constructed,
// end with their object or with the thread that made them, and throw if they cannot start.
#pragma once

#include <sys/types.h>

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "tests/support/scratch_folder.h"

namespace kavel {

// A port that no other process is given. It refuses connections until a peer listens on it.
class ReservedPort {
 public:
  ReservedPort();
  ~ReservedPort();
  ReservedPort(const ReservedPort&) = delete;
  ReservedPort& operator=(const ReservedPort&) = delete;

  std::string Number() const { return std::to_string(number_); }
  std::string Address() const { return "127.0.0.1:" + Number(); }
  bool AcceptsConnections() const;

 private:
  int socket_;
  int number_ = 0;
};

class ChildProcess {
 public:
  // Runs `arguments` in `folder`, with its output in the file "output" there.
  ChildProcess(std::vector<std::string> arguments, const std::filesystem::path& folder);
  ~ChildProcess();  // kills it
  ChildProcess(const ChildProcess&) = delete;
  ChildProcess& operator=(const ChildProcess&) = delete;

  // Both throw with the program's output if it fails.
  void WaitForExit();
  void WaitUntilListening(const ReservedPort& port);

 private:
  [[noreturn]] void Fail();

  std::filesystem::path output_;
  pid_t id_;
};

// nginx, with a certificate for 127.0.0.1 from a throw-away authority. It serves Root() and answers
// /api/health. Below Url() + "/403", "/404", "/500" and "/302" it answers with that status (the
// redirect leads to the real file); below "/slow" a payload trickles for minutes, and below
// "/headers" and "/trailers" an answer has 128 KiB of them.
class WebServer {
 public:
  WebServer();

  std::string Url() const { return "https://" + port_.Address(); }
  // The same server under a name that its certificate does not have.
  std::string UrlWithWrongName() const { return "https://localhost:" + port_.Number(); }
  std::filesystem::path Root() const { return folder_.Path() / "root"; }
  std::filesystem::path Authority() const { return folder_.Path() / "authority.pem"; }

  // A line for each request since the last call, with its path and its authorization headers.
  std::string TakeLog();
  // Cuts every connection.
  void Kill() { process_.reset(); }

 private:
  ScratchFolder folder_;
  ReservedPort port_;
  std::optional<ChildProcess> process_;
  std::size_t log_taken_ = 0;
};

// tinyproxy, which admits only the user "crew" with kPassword.
class ProxyServer {
 public:
  static constexpr char kPassword[] = "opensesame";

  ProxyServer();

  std::string Address() const { return port_.Address(); }

 private:
  ScratchFolder folder_;
  ReservedPort port_;
  std::optional<ChildProcess> process_;
};

}  // namespace kavel

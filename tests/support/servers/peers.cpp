/*
 * Runs nginx and tinyproxy as child processes, each on a loopback port of its own. A server
 * reserves the port, writes its configuration into a scratch folder, starts the program there and
 * polls the port until a connection succeeds. The program's output goes to a file in that folder,
 * and its text becomes the exception if the program fails. The reserving socket stays bound as
 * long as the server object lives.
 */
#include "tests/support/servers/peers.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <stdexcept>
#include <thread>
#include <utility>

#include "engine/base/text.h"

namespace kavel {
namespace {

// One process, so that killing it leaves nothing behind and requests are logged in order.
constexpr char kNginxConfiguration[] = R"(
daemon off;
master_process off;
pid nginx.pid;
events {}
http {
  log_format seen '$request_uri $http_authorization $http_proxy_authorization';
  access_log access.log seen;
  client_body_temp_path temp;
  proxy_temp_path temp;
  fastcgi_temp_path temp;
  uwsgi_temp_path temp;
  scgi_temp_path temp;
  server {
    listen ADDRESS ssl;
    ssl_certificate server.pem;
    ssl_certificate_key server.key;
    root root;
    location = /api/health { return 200 ok; }
    location /403/ { return 403; }
    location /404/ { return 404; }
    location /500/ { return 500; }
    location ~ ^/302(/.*)$ { return 302 $1; }
    location ~ ^/slow(/.*\.bin)$ { alias root$1; limit_rate_after 64k; limit_rate 1k; }
    location ~ ^/slow(/.*)$ { alias root$1; }
    location ~ ^/headers(/.*)$ { alias root$1; HEADERS }
    location ~ ^/trailers(/.*)$ { alias root$1; TRAILERS }
  }
}
)";

// 128 lines of 1 KiB.
std::string Repeated(const std::string& directive) {
  std::string lines;
  for (int i = 0; i < 128; ++i) lines += directive + " Filler " + std::string(1024, 'x') + ";";
  return lines;
}

sockaddr_in Loopback(int port) {
  return {.sin_family = AF_INET,
          .sin_port = htons(static_cast<std::uint16_t>(port)),
          .sin_addr = {htonl(INADDR_LOOPBACK)}};
}

// Leaves a key and a certificate named after `name` in the folder. The certificate signs itself
// unless `more` names an authority.
void MakeCertificate(const std::filesystem::path& folder, const std::string& name,
                     const std::vector<std::string>& more = {}) {
  std::vector<std::string> command = {"openssl", "req",         "-x509", "-noenc",
                                      "-newkey", "ed25519",     "-subj", "/CN=" + name,
                                      "-keyout", name + ".key", "-out",  name + ".pem"};
  command.insert(command.end(), more.begin(), more.end());
  ChildProcess(command, folder).WaitForExit();
}

}  // namespace

// With SO_REUSEADDR on both sides, a peer can bind the port as long as this socket does not listen.
ReservedPort::ReservedPort() : socket_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  sockaddr_in address = Loopback(0);
  socklen_t size = sizeof address;
  const int on = 1;
  // The kernel picks the number while SO_REUSEADDR is still off, so it is one that no other socket
  // holds. Setting the option afterwards lets the peer bind the same port.
  if (bind(socket_, reinterpret_cast<sockaddr*>(&address), size) != 0 ||
      setsockopt(socket_, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on) != 0 ||
      getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
    throw std::runtime_error("no free port");
  }
  number_ = ntohs(address.sin_port);
}

ReservedPort::~ReservedPort() {
  close(socket_);
}

bool ReservedPort::AcceptsConnections() const {
  const int client = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const sockaddr_in address = Loopback(number_);
  const bool accepted =
      connect(client, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
  close(client);
  return accepted;
}

ChildProcess::ChildProcess(std::vector<std::string> arguments, const std::filesystem::path& folder)
    : output_(folder / "output") {
  // Built before the fork, because allocating memory in the child could deadlock if another thread
  // held the heap's lock.
  std::vector<char*> argv;
  for (std::string& argument : arguments) argv.push_back(argument.data());
  argv.push_back(nullptr);
  id_ = fork();
  if (id_ < 0) throw std::runtime_error("cannot start " + arguments[0]);
  if (id_ > 0) return;
  // The kernel kills the child when the thread that forked it ends, even if no destructor runs.
  // The setting survives exec.
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  const int output = open(output_.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
  dup2(output, STDOUT_FILENO);
  dup2(output, STDERR_FILENO);
  if (chdir(folder.c_str()) == 0) execvp(argv[0], argv.data());
  // Reached only when chdir or exec failed. By now stderr is the output file, so Fail() can show
  // the reason; _exit skips the exit handlers inherited from the test.
  perror(argv[0]);
  _exit(127);
}

ChildProcess::~ChildProcess() {
  // 0 marks a process that has been waited for. Its number may be in use again, and kill with 0
  // would signal the test's own process group.
  if (id_ == 0) return;
  kill(id_, SIGKILL);
  waitpid(id_, nullptr, 0);
}

void ChildProcess::WaitForExit() {
  int status = -1;
  waitpid(id_, &status, 0);
  id_ = 0;
  if (status != 0) Fail();
}

void ChildProcess::WaitUntilListening(const ReservedPort& port) {
  while (!port.AcceptsConnections()) {
    // WNOHANG gives 0 while the program still runs; its process number here means that it ended
    // before it listened.
    if (waitpid(id_, nullptr, WNOHANG) != 0) {
      id_ = 0;
      Fail();
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
}

void ChildProcess::Fail() {
  throw std::runtime_error("a helper program failed: " + ReadWholeFile(output_));
}

WebServer::WebServer() {
  const std::filesystem::path& folder = folder_.Path();
  std::filesystem::create_directory(Root());
  MakeCertificate(folder, "authority");
  MakeCertificate(folder, "server",
                  {"-CA", "authority.pem", "-CAkey", "authority.key", "-addext",
                   "subjectAltName=IP:127.0.0.1"});
  std::string configuration = ReplaceAll(kNginxConfiguration, "ADDRESS", port_.Address());
  configuration = ReplaceAll(configuration, "HEADERS", Repeated("add_header"));
  configuration = ReplaceAll(configuration, "TRAILERS", Repeated("add_trailer"));
  folder_.Write("nginx.conf", configuration);
  // -p makes the folder the base of the configuration's relative paths; -e sends errors to stderr,
  // and so into the output file.
  const std::vector<std::string> command = {"/usr/sbin/nginx", "-p", folder,  "-c",
                                            "nginx.conf",      "-e", "stderr"};
  process_.emplace(command, folder).WaitUntilListening(port_);
}

std::string WebServer::TakeLog() {
  // nginx logs a request after answering it. Once it has closed a later connection, it is done.
  const int client = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  const sockaddr_in address = Loopback(std::stoi(port_.Number()));
  if (connect(client, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) {
    // Ending the sending side makes nginx close the connection, which is what recv waits for.
    // After Kill() the connect fails and the log is read at once.
    shutdown(client, SHUT_WR);
    char byte = 0;
    recv(client, &byte, 1, 0);
  }
  close(client);
  const std::string log = ReadWholeFile(folder_.Path() / "access.log");
  // The old offset starts the result while the new one is stored: with 40 bytes taken before, a
  // log of 65 bytes gives its last 25.
  return log.substr(std::exchange(log_taken_, log.size()));
}

ProxyServer::ProxyServer() {
  folder_.Write("proxy.conf", "Listen 127.0.0.1\nPort " + port_.Number() +
                                  "\nTimeout 600\nBasicAuth crew " + kPassword + "\n");
  // -d keeps tinyproxy in the foreground. As a daemon it would leave the watched child, whose exit
  // would count as a failure.
  const std::vector<std::string> command = {"tinyproxy", "-d", "-c", "proxy.conf"};
  process_.emplace(command, folder_.Path()).WaitUntilListening(port_);
}

}  // namespace kavel

#include "tests/support/web_server.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <openssl/ssl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdlib>

#include "tests/support/certificate.h"
#include "tests/support/patience.h"

namespace {

std::string lower(std::string text) {
  std::transform(text.begin(), text.end(), text.begin(), [](unsigned char c) { return std::tolower(c); });
  return text;
}

// The bytes of a connection, with or without encryption.
struct Connection {
  int socket;
  SSL* ssl;

  int read(char* buffer, int size) const {
    return ssl ? SSL_read(ssl, buffer, size) : static_cast<int>(recv(socket, buffer, std::size_t(size), 0));
  }
  bool write(std::string_view bytes) const {
    while (!bytes.empty()) {
      const auto size = std::min<std::size_t>(bytes.size(), 1 << 20);
      const int written = ssl ? SSL_write(ssl, bytes.data(), static_cast<int>(size))
                              : static_cast<int>(send(socket, bytes.data(), size, MSG_NOSIGNAL));
      if (written <= 0) return false;
      bytes.remove_prefix(static_cast<std::size_t>(written));
    }
    return true;
  }
};

bool readRequest(const Connection& connection, WebRequestSeen& request) {
  std::string bytes;
  std::size_t end = std::string::npos, length = 0;
  std::vector<char> buffer(65536);
  while (end == std::string::npos || bytes.size() < end + 4 + length) {
    const int read = connection.read(buffer.data(), static_cast<int>(buffer.size()));
    if (read <= 0) return false;
    bytes.append(buffer.data(), static_cast<std::size_t>(read));
    if (end != std::string::npos || (end = bytes.find("\r\n\r\n")) == std::string::npos) continue;
    std::size_t at = bytes.find("\r\n");
    request.verb = bytes.substr(0, bytes.find(' '));
    request.path = bytes.substr(request.verb.size() + 1,
                                bytes.find(' ', request.verb.size() + 1) - request.verb.size() - 1);
    while (at < end) {
      const std::size_t next = bytes.find("\r\n", at + 2), colon = bytes.find(": ", at);
      request.headers.emplace(lower(bytes.substr(at + 2, colon - at - 2)),
                              bytes.substr(colon + 2, next - colon - 2));
      at = next;
    }
    length = std::strtoull(request.header("content-length").c_str(), nullptr, 10);
  }
  request.body = bytes.substr(end + 4);
  return true;
}

}  // namespace

std::string WebRequestSeen::header(const std::string& name) const {
  const auto found = headers.find(name);
  return found == headers.end() ? "" : found->second;
}

WebReply WebReply::status(const std::string& line, const std::string& headers, const std::string& body) {
  return {"HTTP/1.1 " + line + "\r\nContent-Length: " + std::to_string(body.size()) +
          "\r\nConnection: close\r\n" + headers + "\r\n" + body};
}

WebReply WebReply::ok(const std::string& body, const std::string& headers) {
  return status("200 OK", headers, body);
}

std::string WebServer::authority() { return testAuthority(); }

WebServer::WebServer(Answer answer, std::unique_ptr<ServerCertificate> certificate, Stage silentFrom)
    : answer_(std::move(answer)), silentFrom_(silentFrom), isSecure_(certificate != nullptr) {
  std::signal(SIGPIPE, SIG_IGN);  // of a client that has gone
  if (certificate) context_ = contextFor(*certificate);
  listener_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  sockaddr_in own{};
  own.sin_family = AF_INET;
  own.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof own;
  if (bind(listener_, reinterpret_cast<sockaddr*>(&own), size) || listen(listener_, 16)) std::abort();
  getsockname(listener_, reinterpret_cast<sockaddr*>(&own), &size);
  port_ = ntohs(own.sin_port);
  thread_ = std::thread([this] { run(); });
}

WebServer::~WebServer() {
  {
    const std::lock_guard lock(lock_);
    isEnding_ = true;
    shutdown(listener_, SHUT_RDWR);
    if (client_ >= 0) shutdown(client_, SHUT_RDWR);
  }
  thread_.join();
  close(listener_);
}

std::wstring WebServer::address(const std::wstring& path) const {
  return (isSecure_ ? L"https://127.0.0.1:" : L"http://127.0.0.1:") + std::to_wstring(port_) + path;
}

void WebServer::run() {
  for (;;) {
    const int client = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
    if (client < 0) return;
    const timeval longest{std::chrono::seconds(kPatience).count(), 0};
    setsockopt(client, SOL_SOCKET, SO_RCVTIMEO, &longest, sizeof longest);
    {
      const std::lock_guard lock(lock_);
      if (isEnding_) return static_cast<void>(close(client));
      client_ = client;
    }
    serve(client);
    const std::lock_guard lock(lock_);
    client_ = -1;
    close(client);
    reached_ = Never;
    changed_.notify_all();
  }
}

void WebServer::reach(Stage stage) {
  const std::lock_guard lock(lock_);
  reached_ = std::max<int>(reached_, stage);
  changed_.notify_all();
}

void WebServer::await(Stage stage) {
  std::unique_lock lock(lock_);
  if (!changed_.wait_for(lock, kPatience, [&] { return reached_ >= stage; }))
    ADD_FAILURE() << "no client has come so far";
}

std::vector<WebRequestSeen> WebServer::seen() {
  const std::lock_guard lock(lock_);
  return seen_;
}

void WebServer::waitForEnd(int client) const {
  char ignored[4096];
  ssize_t read;
  while ((read = recv(client, ignored, sizeof ignored, 0)) > 0) {
  }
  if (read < 0 && errno == EAGAIN) ADD_FAILURE() << "a client still waited when the silent server gave up";
}

void WebServer::serve(int client) {
  reach(Connected);
  if (silentFrom_ == Connected) return waitForEnd(client);
  const std::unique_ptr<SSL, void (*)(SSL*)> ssl(isSecure_ ? SSL_new(context_.get()) : nullptr, SSL_free);
  if (ssl) {
    SSL_set_fd(ssl.get(), client);
    if (SSL_accept(ssl.get()) != 1) return;
  }
  reach(Secured);
  if (silentFrom_ == Secured) return waitForEnd(client);
  const Connection connection{client, ssl.get()};
  WebRequestSeen request;
  if (!readRequest(connection, request)) return;
  {
    const std::lock_guard lock(lock_);
    seen_.push_back(request);
  }
  if (silentFrom_ == Requested) {
    reach(Requested);
    return waitForEnd(client);
  }
  const WebReply reply = answer_(request);
  for (std::size_t at = 0; at < reply.bytes.size(); at += reply.piece)
    if (!connection.write(std::string_view(reply.bytes).substr(at, reply.piece))) return;
  reach(Requested);
  if (reply.staysOpen) return waitForEnd(client);
  if (ssl) SSL_shutdown(ssl.get());
  shutdown(client, SHUT_WR);
  waitForEnd(client);
}

#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

struct ssl_ctx_st;

struct WebRequestSeen {
  std::string verb;
  std::string path;
  std::multimap<std::string, std::string> headers;  // names in lower case
  std::string body;

  // Empty when there is none.
  std::string header(const std::string& name) const;
};

// What a server sends, byte for byte.
struct WebReply {
  std::string bytes;
  std::size_t piece = 1 << 20;  // so much at a time
  bool staysOpen = false;       // until the client goes

  static WebReply ok(const std::string& body, const std::string& headers = "");
  static WebReply status(const std::string& line, const std::string& headers = "",
                         const std::string& body = "");
  // Only the first bytes, after which the server is gone, or says nothing more.
  WebReply cut(std::size_t length) const { return {bytes.substr(0, length), piece, staysOpen}; }
};

// A certificate of the tests' own authority, which is made with its keys when the tests start.
struct ServerCertificate {
  std::string name = "IP:127.0.0.1";
  int firstDay = -1;  // from now
  int lastDay = 1;
  bool isOfAuthority = true;
};

// A web server on the loopback address, on a thread of its own. A client that never goes by itself fails the
// test.
class WebServer {
 public:
  using Answer = std::function<WebReply(const WebRequestSeen&)>;
  // Where the server stops saying or reading anything.
  enum Stage { Connected, Secured, Requested, Never };

  // A secure one when it has a certificate.
  explicit WebServer(Answer answer, std::unique_ptr<ServerCertificate> certificate = nullptr,
                     Stage silentFrom = Never);
  ~WebServer();
  WebServer(const WebServer&) = delete;
  WebServer& operator=(const WebServer&) = delete;

  std::wstring address(const std::wstring& path = L"") const;
  // Returns when a client has come so far, or has given up. The test fails when none comes.
  void await(Stage stage);
  std::vector<WebRequestSeen> seen();

  // As PEM text.
  static std::string authority();

 private:
  void run();
  void serve(int client);
  void reach(Stage stage);
  void waitForEnd(int client) const;

  const Answer answer_;
  const Stage silentFrom_;
  const bool isSecure_;
  std::shared_ptr<ssl_ctx_st> context_;
  int listener_ = -1;
  int port_ = 0;
  std::mutex lock_;
  std::condition_variable changed_;
  std::vector<WebRequestSeen> seen_;
  int reached_ = -1;
  int client_ = -1;
  bool isEnding_ = false;
  std::thread thread_;
};

inline std::unique_ptr<ServerCertificate> trusted() { return std::make_unique<ServerCertificate>(); }

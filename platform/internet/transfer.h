#pragma once

#include <chrono>
#include <stop_token>
#include <string>
#include <string_view>
#include <vector>

struct TransferSetup {
  std::string server;  // with its port
  std::string agent;
  std::string verb;
  std::string url;
  bool mayTurnSecure = false;    // by a redirect
  bool mayTurnInsecure = false;  // the same
  std::vector<std::string> headers = {};
  std::chrono::milliseconds connectTimeout{};
  std::chrono::milliseconds silence{};  // of the server, before it is given up
  std::stop_token stop = {};
};

using CURL = void;
using CURLM = void;
struct curl_slist;

// A request on its way, which moves only within these calls. Every call may throw a CInternetException.
class Transfer {
 public:
  // The length is that of the body.
  Transfer(const TransferSetup& setup, std::size_t length);
  ~Transfer();
  Transfer(const Transfer&) = delete;
  Transfer& operator=(const Transfer&) = delete;

  // Returns when the bytes are on their way, or the server wants no more.
  void write(std::string_view bytes);
  // Returns when the reply has begun.
  void awaitReply();
  std::size_t read(char* buffer, std::size_t size);

  unsigned status() const;
  const std::string& headers() const { return headers_; }

 private:
  static std::size_t takeBody(char* bytes, std::size_t size, std::size_t count, void* transfer);
  static std::size_t takeHeader(char* bytes, std::size_t size, std::size_t count, void* transfer);
  static std::size_t giveBody(char* buffer, std::size_t size, std::size_t count, void* transfer);
  static int rewind(void* transfer, long offset, int origin);

  template <typename Option, typename Value>
  void set(Option option, Value value);
  void setCertificates();
  void setBody(std::size_t length);
  // Moves on until the condition holds or all is done.
  template <typename Condition>
  void runUntil(Condition isReached);
  void run();
  [[noreturn]] void fail(int code);
  bool leavesSecurity(std::string_view header) const;

  const TransferSetup& setup_;
  CURLM* multi_;
  CURL* easy_;
  curl_slist* list_ = nullptr;
  std::string sent_;  // kept whole, since a redirect may ask for it again
  std::size_t sentTo_ = 0;
  bool isPaused_ = false;
  std::string received_;
  std::size_t readTo_ = 0;
  std::string headers_;
  bool hasReply_ = false;
  bool isDone_ = false;
  bool refusesRedirect_ = false;
  long long progress_ = 0;
  std::chrono::steady_clock::time_point lastProgress_ = std::chrono::steady_clock::now();
};

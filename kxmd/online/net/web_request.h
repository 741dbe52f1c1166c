#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "afx/internet.h"

// A request with all that must be open for it. Each part is closed before the one that it stands in.
class WebRequest {
 public:
  WebRequest(LPCWSTR agent, const std::stop_token& stop) : session(agent, stop) {}

  CHttpFile& open(LPCWSTR server, INTERNET_PORT port, int verb, LPCWSTR object, DWORD flags) {
    connection_ = session.GetHttpConnection(server, port);
    file_ = connection_->OpenRequest(verb, object, flags);
    return *file_;
  }

  CInternetSession session;

 private:
  std::unique_ptr<CHttpConnection> connection_;
  std::unique_ptr<CHttpFile> file_;
};

inline void sendWithBody(CHttpFile& request, const std::string& body) {
  request.SendRequestEx(static_cast<DWORD>(body.size()));
  request.Write(body.data(), static_cast<UINT>(body.size()));
  request.EndRequest();
}

// What a server sends is never longer, unless somebody else has answered for it.
constexpr std::uint64_t kLongestReply = 8'000'000;

// The next bytes of a reply; 0 at its end.
inline UINT readReply(CHttpFile& request, void* buffer, UINT size, std::uint64_t& total) {
  const UINT read = request.Read(buffer, size);
  total += read;
  if (total > kLongestReply) throw CInternetException{ERROR_INTERNET_CONNECTION_ABORTED};
  return read;
}

// Whether the server has answered with what was asked for. The code becomes any other status, or 0 when there
// is none.
inline bool hasSucceeded(const CHttpFile& request, std::int32_t& statusCode) {
  constexpr std::int32_t kOk = 200;
  DWORD status = 0;
  const std::int32_t own = request.QueryInfoStatusCode(status) ? static_cast<std::int32_t>(status) : 0;
  if (own != kOk) statusCode = own;
  return own == kOk;
}

#pragma once

#include <memory>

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

// Answers the status of a reply, or 0 when there is none.
inline int statusOf(const CHttpFile& request) {
  DWORD status = 0;
  return request.QueryInfoStatusCode(status) ? static_cast<int>(status) : 0;
}

constexpr int kStatusOk = 200;

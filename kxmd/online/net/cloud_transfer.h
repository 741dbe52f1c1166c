#pragma once

#include <cstdint>
#include <stop_token>
#include <string>

class CHttpFile;
class WebRequest;

// The web client of the advertisement, also for servers that aren't secure. Each request is over when the
// call returns.
class CCloudTransfer {
 public:
  CCloudTransfer(std::uint32_t timeout, std::stop_token stop) : timeout_(timeout), stop_(std::move(stop)) {}
  virtual ~CCloudTransfer();

  // Sends a form; answers whether there was a reply.
  bool post(const std::wstring& url, const std::wstring& body, std::wstring& response);
  // Writes the reply into a file. Without a whole one there is none, or the one that was there before.
  bool download(const std::wstring& url, const std::wstring& filePath);
  std::int32_t statusCode() const { return statusCode_; }

  static void buildUserAgent(std::wstring& text);

 private:
  CHttpFile* open(WebRequest& request, const std::wstring& url, int verb) const;
  bool readResponse(CHttpFile& request, std::wstring& text);
  bool fetch(const std::wstring& url, const std::wstring& filePath);

  std::uint32_t timeout_;  // for connecting, in milliseconds
  std::int32_t statusCode_ = 200;
  std::stop_token stop_;
};

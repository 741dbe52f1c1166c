#pragma once

#include <cstdint>
#include <map>
#include <stop_token>
#include <string>

#include "afx/array.h"
#include "afx/file.h"
#include "afx/internet.h"

// Watches a transfer. It is not asked any more once it has cancelled.
class CNetProgressListener {
 public:
  virtual ~CNetProgressListener();
  // Both answer false to cancel.
  virtual bool onBegin(std::uint64_t totalBytes) = 0;
  virtual bool onProgress(std::uint64_t bytesDone) = 0;
  virtual void onFailed() = 0;
  virtual void onSucceeded() = 0;
};

// Requests to secure servers. Each is over when the call returns.
class CNetUtil {
 public:
  virtual ~CNetUtil();
  virtual void release() = 0;
  // Adds what the groups of the expression take of its first match; answers how many texts there are then.
  virtual int matchRegex(const std::wstring& text, const std::wstring& pattern, bool ignoreCase,
                         CStringArray& groups) = 0;
  virtual void urlEncode(std::wstring& text) = 0;
  virtual bool sendRequest(const std::wstring& url, const CStringArray& headers, int verb,
                           std::wstring& response, std::map<std::wstring, std::wstring>& responseHeaders,
                           const std::wstring& body) = 0;
  virtual bool uploadFile(const std::wstring& url, const CStringArray& headers, bool multipart, CFile& file,
                          CNetProgressListener* listener) = 0;
  virtual bool downloadToMemory(const std::wstring& url, const CStringArray& headers, CArray<BYTE>& data,
                                CNetProgressListener* listener) = 0;
  virtual bool downloadToFile(const std::wstring& url, const CStringArray& headers,
                              std::uint64_t expectedSize, CFile& file, CNetProgressListener* listener) = 0;
  virtual void setTimeout(std::uint32_t milliseconds) = 0;
  virtual std::int32_t getStatusCode() const = 0;
};

class WebRequest;

class CNetUtilImpl : public CNetUtil {
 public:
  // A running request fails at once when it is asked to stop.
  explicit CNetUtilImpl(std::stop_token stop = {}) : stop_(std::move(stop)) {}

  void release() override { delete this; }
  int matchRegex(const std::wstring& text, const std::wstring& pattern, bool ignoreCase,
                 CStringArray& groups) override;
  void urlEncode(std::wstring& text) override;
  bool sendRequest(const std::wstring& url, const CStringArray& headers, int verb, std::wstring& response,
                   std::map<std::wstring, std::wstring>& responseHeaders, const std::wstring& body) override;
  bool uploadFile(const std::wstring& url, const CStringArray& headers, bool multipart, CFile& file,
                  CNetProgressListener* listener) override;
  bool downloadToMemory(const std::wstring& url, const CStringArray& headers, CArray<BYTE>& data,
                        CNetProgressListener* listener) override;
  bool downloadToFile(const std::wstring& url, const CStringArray& headers, std::uint64_t expectedSize,
                      CFile& file, CNetProgressListener* listener) override;
  void setTimeout(std::uint32_t milliseconds) override { timeout_ = milliseconds; }
  std::int32_t getStatusCode() const override { return statusCode_; }

 private:
  struct Address {
    CString server;
    CString object;
    INTERNET_PORT port = 0;
  };

  // False for anything but a secure server.
  bool begin(const std::wstring& url, Address& address);
  CHttpFile& open(WebRequest& request, const Address& address, int verb, const CStringArray& headers) const;
  bool readResponseBody(CHttpFile& request, std::wstring& text);
  // Hands each block on. A listener that cancels ends it as if it were done.
  template <typename Take>
  bool download(const std::wstring& url, const CStringArray& headers, CNetProgressListener* listener,
                const std::uint64_t* expectedSize, Take take);
  bool upload(WebRequest& request, const Address& address, const CStringArray& headers, bool multipart,
              CFile& file, CNetProgressListener* listener);

  std::int32_t statusCode_ = kOk;
  std::uint32_t timeout_ = 0;
  std::stop_token stop_;

  static constexpr std::int32_t kOk = 200;
};

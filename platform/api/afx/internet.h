#pragma once

#include <memory>
#include <stop_token>

#include "afx/string.h"
#include "win/types.h"

using INTERNET_PORT = WORD;

constexpr DWORD AFX_INET_SERVICE_UNK = 0x1000;
constexpr DWORD AFX_INET_SERVICE_FTP = 1;
constexpr DWORD AFX_INET_SERVICE_HTTP = 3;
constexpr DWORD AFX_INET_SERVICE_HTTPS = 0x100B;
// Splits an address. The object is the path with the query; the port is the service's own where none is
// given.
BOOL AfxParseURL(LPCWSTR url, DWORD& service, CString& server, CString& object, INTERNET_PORT& port);

constexpr DWORD INTERNET_FLAG_RELOAD = 0x80000000;
constexpr DWORD INTERNET_FLAG_EXISTING_CONNECT = 0x20000000;
constexpr DWORD INTERNET_FLAG_NO_CACHE_WRITE = 0x04000000;
constexpr DWORD INTERNET_FLAG_SECURE = 0x00800000;
constexpr DWORD INTERNET_FLAG_KEEP_CONNECTION = 0x00400000;
constexpr DWORD INTERNET_FLAG_NO_COOKIES = 0x00080000;
constexpr DWORD INTERNET_FLAG_NO_AUTH = 0x00040000;
constexpr DWORD INTERNET_FLAG_IGNORE_REDIRECT_TO_HTTP = 0x00008000;
constexpr DWORD INTERNET_FLAG_IGNORE_REDIRECT_TO_HTTPS = 0x00004000;
constexpr DWORD INTERNET_FLAG_NO_UI = 0x00000200;

constexpr DWORD INTERNET_OPTION_CONNECT_TIMEOUT = 2;
constexpr DWORD INTERNET_OPTION_SEND_TIMEOUT = 5;
constexpr DWORD INTERNET_OPTION_RECEIVE_TIMEOUT = 6;
constexpr DWORD INTERNET_OPTION_DATA_SEND_TIMEOUT = 7;
constexpr DWORD INTERNET_OPTION_DATA_RECEIVE_TIMEOUT = 8;

constexpr DWORD ERROR_INTERNET_TIMEOUT = 12002;
constexpr DWORD ERROR_INTERNET_INVALID_URL = 12005;
constexpr DWORD ERROR_INTERNET_NAME_NOT_RESOLVED = 12007;
constexpr DWORD ERROR_INTERNET_OPERATION_CANCELLED = 12017;
constexpr DWORD ERROR_INTERNET_CANNOT_CONNECT = 12029;
constexpr DWORD ERROR_INTERNET_CONNECTION_ABORTED = 12030;
constexpr DWORD ERROR_INTERNET_REDIRECT_SCHEME_CHANGE = 12048;
constexpr DWORD ERROR_HTTP_INVALID_SERVER_RESPONSE = 12152;
constexpr DWORD ERROR_HTTP_REDIRECT_FAILED = 12156;
constexpr DWORD ERROR_INTERNET_SECURITY_CHANNEL_ERROR = 12157;
constexpr DWORD ERROR_INTERNET_SECURE_FAILURE = 12175;

// Thrown by every call that reaches the network.
struct CInternetException {
  DWORD m_dwError;
};

class CHttpConnection;
class Transfer;
struct TransferSetup;

// What several requests have in common. A request runs on the thread that reads and writes, piece by piece.
class CInternetSession {
 public:
  // An empty agent stands for the application's own name. A request ends with an exception when it is asked
  // to stop.
  explicit CInternetSession(LPCWSTR agent = nullptr, std::stop_token stop = {});
  ~CInternetSession();
  CInternetSession(const CInternetSession&) = delete;
  CInternetSession& operator=(const CInternetSession&) = delete;

  BOOL SetOption(DWORD option, DWORD milliseconds);
  std::unique_ptr<CHttpConnection> GetHttpConnection(LPCWSTR server, INTERNET_PORT port) const;

 private:
  std::unique_ptr<TransferSetup> setup_;
};

constexpr DWORD HTTP_ADDREQ_FLAG_ADD_IF_NEW = 0x10000000;
constexpr DWORD HTTP_QUERY_RAW_HEADERS_CRLF = 22;

// One request and its reply.
class CHttpFile {
 public:
  CHttpFile(LPCWSTR verb, LPCWSTR object, DWORD flags, const TransferSetup& setup);
  ~CHttpFile();
  CHttpFile(const CHttpFile&) = delete;
  CHttpFile& operator=(const CHttpFile&) = delete;

  // Header lines, with line ends between them. One that is there already stays.
  BOOL AddRequestHeaders(LPCWSTR headers, DWORD options = HTTP_ADDREQ_FLAG_ADD_IF_NEW);
  // Returns when the reply has begun.
  BOOL SendRequest();
  // The same for a request whose body is still to be written.
  BOOL SendRequestEx(DWORD totalLength);
  void Write(const void* bytes, UINT count);
  BOOL EndRequest();

  BOOL QueryInfoStatusCode(DWORD& status) const;
  // The header lines of the last reply.
  BOOL QueryInfo(DWORD what, CString& text) const;
  // Answers 0 at the end of the reply.
  UINT Read(void* buffer, UINT size);

 private:
  std::unique_ptr<TransferSetup> setup_;
  std::unique_ptr<Transfer> transfer_;
};

class CHttpConnection {
 public:
  static constexpr int HTTP_VERB_POST = 0, HTTP_VERB_GET = 1;

  explicit CHttpConnection(const TransferSetup& setup);
  ~CHttpConnection();
  CHttpConnection(const CHttpConnection&) = delete;
  CHttpConnection& operator=(const CHttpConnection&) = delete;

  std::unique_ptr<CHttpFile> OpenRequest(int verb, LPCWSTR object, DWORD flags) const;

 private:
  std::unique_ptr<TransferSetup> setup_;
};

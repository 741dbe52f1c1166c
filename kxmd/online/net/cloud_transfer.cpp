#include "online/net/cloud_transfer.h"

#include <cstring>

#include "afx/file.h"
#include "online/net/reply_text.h"
#include "online/net/web_request.h"
#include "strings/characters.h"
#include "win/files.h"
#include "win/program.h"

CCloudTransfer::~CCloudTransfer() = default;

void CCloudTransfer::buildUserAgent(std::wstring& text) {
  wchar_t program[MAX_PATH];
  GetModuleFileNameW(nullptr, program, MAX_PATH);
  const std::wstring_view path = program;
  const std::size_t separator = path.find_last_of(L"\\/");
  const std::wstring name =
      separator == path.npos ? std::wstring() : std::wstring(path.substr(separator + 1));
  text = text::format(L"Kestrix/1.0 (%s %s; Windows NT %d.%d)", name, L"1.0", 6, 1);
}

// Null when the address is none of a web server.
CHttpFile* CCloudTransfer::open(WebRequest& request, const std::wstring& url, int verb) const {
  DWORD service = 0;
  CString server, object;
  INTERNET_PORT port = 0;
  const bool isWeb = AfxParseURL(url.c_str(), service, server, object, port) &&
                     (service == AFX_INET_SERVICE_HTTPS || service == AFX_INET_SERVICE_HTTP);
  if (!isWeb) return nullptr;
  request.session.SetOption(INTERNET_OPTION_CONNECT_TIMEOUT, timeout_);
  const DWORD kind =
      service == AFX_INET_SERVICE_HTTPS ? INTERNET_FLAG_SECURE : INTERNET_FLAG_IGNORE_REDIRECT_TO_HTTPS;
  constexpr DWORD kAlways =
      INTERNET_FLAG_EXISTING_CONNECT | INTERNET_FLAG_RELOAD | INTERNET_FLAG_NO_CACHE_WRITE;
  return &request.open(server, port, verb, object, kAlways | kind);
}

bool CCloudTransfer::post(const std::wstring& url, const std::wstring& body, std::wstring& response) {
  std::wstring agent;
  buildUserAgent(agent);
  try {
    WebRequest request(agent.c_str(), stop_);
    CHttpFile* file = open(request, url, CHttpConnection::HTTP_VERB_POST);
    if (!file) return false;
    file->AddRequestHeaders(
        L"Accept: application/json, text/javascript, */*\r\n"
        L"Content-type: application/x-www-form-urlencoded\r\n");
    sendWithBody(*file, text::toUtf8(body));
    if (!readResponse(*file, response)) return false;
    unescapeUnicode(response);
    return true;
  } catch (const CInternetException& error) {
    statusCode_ = static_cast<std::int32_t>(error.m_dwError);
    return false;
  }
}

bool CCloudTransfer::readResponse(CHttpFile& request, std::wstring& text) {
  constexpr UINT kPiece = 10240;
  if (!hasSucceeded(request, statusCode_)) return false;
  std::string bytes;
  char piece[kPiece];
  std::uint64_t total = 0;
  // What follows a zero byte in a piece is no text.
  while (const UINT read = readReply(request, piece, kPiece, total))
    bytes.append(piece, strnlen(piece, read));
  text = text::fromUtf8(bytes);
  return true;
}

bool CCloudTransfer::download(const std::wstring& url, const std::wstring& filePath) {
  const std::wstring part = filePath + L".part";
  bool isWhole = false;
  try {
    isWhole = fetch(url, part);
  } catch (const CInternetException&) {
  } catch (const CFileException&) {
  }
  if (isWhole && !stop_.stop_requested() &&
      MoveFileExW(part.c_str(), filePath.c_str(), MOVEFILE_REPLACE_EXISTING))
    return true;
  DeleteFileW(part.c_str());
  return false;
}

bool CCloudTransfer::fetch(const std::wstring& url, const std::wstring& filePath) {
  constexpr std::string_view kError = "{\"code\":";
  std::wstring agent;
  buildUserAgent(agent);
  WebRequest request(agent.c_str(), stop_);
  CHttpFile* reply = open(request, url, CHttpConnection::HTTP_VERB_GET);
  CFile file;
  if (!reply || !file.Open(filePath.c_str(), CFile::modeCreate | CFile::modeWrite)) return false;
  reply->SendRequest();
  if (!hasSucceeded(*reply, statusCode_)) return false;
  std::string start;
  std::vector<char> block(65536);
  std::uint64_t total = 0;
  while (const UINT read = readReply(*reply, block.data(), static_cast<UINT>(block.size()), total)) {
    file.Write(block.data(), read);
    if (start.size() < kError.size()) start.append(block.data(), std::min<std::size_t>(read, kError.size()));
  }
  file.Close();
  return !start.starts_with(kError);
}

#include "afx/internet.h"

#include <curl/curl.h>

#include <algorithm>

#include "platform/internet/transfer.h"
#include "platform/machine/internet.h"
#include "platform/machine/machine.h"
#include "strings/characters.h"

namespace {

std::string nameOf(std::string_view header) { return std::string(header.substr(0, header.find(':'))); }

bool has(const std::vector<std::string>& headers, const std::string& name) {
  return std::any_of(headers.begin(), headers.end(), [&](const std::string& header) {
    return text::equalNoCase(text::fromUtf8(nameOf(header)), text::fromUtf8(name));
  });
}

using Address = std::unique_ptr<CURLU, void (*)(CURLU*)>;

std::string part(const Address& address, CURLUPart which, unsigned options = 0) {
  char* found = nullptr;
  if (curl_url_get(address.get(), which, &found, options) != CURLUE_OK) return {};
  const std::string text = found;
  curl_free(found);
  return text;
}

}  // namespace

BOOL AfxParseURL(LPCWSTR url, DWORD& service, CString& server, CString& object, INTERNET_PORT& port) {
  const Address address(curl_url(), curl_url_cleanup);
  const std::string text = text::toUtf8(url ? url : L"");
  if (curl_url_set(address.get(), CURLUPART_URL, text.c_str(), CURLU_NON_SUPPORT_SCHEME | CURLU_URLENCODE))
    return FALSE;
  const std::string scheme = part(address, CURLUPART_SCHEME), query = part(address, CURLUPART_QUERY);
  service = scheme == "https"  ? AFX_INET_SERVICE_HTTPS
            : scheme == "http" ? AFX_INET_SERVICE_HTTP
            : scheme == "ftp"  ? AFX_INET_SERVICE_FTP
                               : AFX_INET_SERVICE_UNK;
  server = std::wstring_view(text::fromUtf8(part(address, CURLUPART_HOST)));
  object =
      std::wstring_view(text::fromUtf8(part(address, CURLUPART_PATH) + (query.empty() ? "" : "?" + query)));
  port = static_cast<INTERNET_PORT>(std::atoi(part(address, CURLUPART_PORT, CURLU_DEFAULT_PORT).c_str()));
  return !server.IsEmpty();
}

CInternetSession::CInternetSession(LPCWSTR agent, std::stop_token stop)
    : setup_(std::make_unique<TransferSetup>()) {
  static const CURLcode ready [[maybe_unused]] = curl_global_init(CURL_GLOBAL_ALL);
  setup_->agent = agent && *agent ? text::toUtf8(agent) : "KSTX";
  setup_->connectTimeout = setup_->silence = Machine::current().internet.patience;
  setup_->stop = std::move(stop);
}
CInternetSession::~CInternetSession() = default;

BOOL CInternetSession::SetOption(DWORD option, DWORD milliseconds) {
  const std::chrono::milliseconds time(milliseconds);
  if (option == INTERNET_OPTION_CONNECT_TIMEOUT)
    setup_->connectTimeout = time;
  else
    setup_->silence = time;
  return TRUE;
}

std::unique_ptr<CHttpConnection> CInternetSession::GetHttpConnection(LPCWSTR server,
                                                                     INTERNET_PORT port) const {
  TransferSetup setup = *setup_;
  setup.server = text::toUtf8(server) + ":" + std::to_string(port);
  return std::make_unique<CHttpConnection>(setup);
}

CHttpConnection::CHttpConnection(const TransferSetup& setup)
    : setup_(std::make_unique<TransferSetup>(setup)) {}
CHttpConnection::~CHttpConnection() = default;

std::unique_ptr<CHttpFile> CHttpConnection::OpenRequest(int verb, LPCWSTR object, DWORD flags) const {
  return std::make_unique<CHttpFile>(verb == HTTP_VERB_POST ? L"POST" : L"GET", object, flags, *setup_);
}

CHttpFile::CHttpFile(LPCWSTR verb, LPCWSTR object, DWORD flags, const TransferSetup& setup)
    : setup_(std::make_unique<TransferSetup>(setup)) {
  setup_->verb = text::toUtf8(verb);
  const std::string path = text::toUtf8(object);
  setup_->url = (flags & INTERNET_FLAG_SECURE ? "https://" : "http://") + setup_->server +
                (path.starts_with('/') ? "" : "/") + path;
  setup_->mayTurnSecure = flags & INTERNET_FLAG_IGNORE_REDIRECT_TO_HTTPS;
  setup_->mayTurnInsecure = flags & INTERNET_FLAG_IGNORE_REDIRECT_TO_HTTP;
}
CHttpFile::~CHttpFile() = default;

BOOL CHttpFile::AddRequestHeaders(LPCWSTR headers, DWORD) {
  const std::string all = text::toUtf8(headers);
  for (std::string_view rest = all; !rest.empty();) {
    const std::size_t end = std::min(rest.find_first_of("\r\n"), rest.size());
    const std::string header(rest.substr(0, end));
    rest.remove_prefix(std::min(end + 1, rest.size()));
    if (!header.empty() && !has(setup_->headers, nameOf(header))) setup_->headers.push_back(header);
  }
  return TRUE;
}

BOOL CHttpFile::SendRequest() {
  if (!SendRequestEx(0)) return FALSE;
  transfer_->awaitReply();
  return TRUE;
}

BOOL CHttpFile::SendRequestEx(DWORD totalLength) {
  // What the library would add by itself.
  for (const char* own : {"Accept", "Content-Type", "Expect"})
    if (!has(setup_->headers, own)) setup_->headers.push_back(std::string(own) + ":");
  transfer_ = std::make_unique<Transfer>(*setup_, totalLength);
  return TRUE;
}

void CHttpFile::Write(const void* bytes, UINT count) {
  transfer_->write({static_cast<const char*>(bytes), count});
}

BOOL CHttpFile::EndRequest() {
  transfer_->awaitReply();
  return TRUE;
}

BOOL CHttpFile::QueryInfoStatusCode(DWORD& status) const {
  status = transfer_ ? transfer_->status() : 0;
  return status != 0;
}

BOOL CHttpFile::QueryInfo(DWORD what, CString& text) const {
  if (!transfer_ || what != HTTP_QUERY_RAW_HEADERS_CRLF) return FALSE;
  text = std::wstring_view(text::fromUtf8(transfer_->headers()));
  return !text.IsEmpty();
}

UINT CHttpFile::Read(void* buffer, UINT size) {
  return static_cast<UINT>(transfer_->read(static_cast<char*>(buffer), size));
}

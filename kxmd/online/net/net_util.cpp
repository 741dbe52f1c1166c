#include "online/net/net_util.h"

#include <algorithm>
#include <cctype>

#include "online/net/reply_text.h"
#include "online/net/web_request.h"
#include "strings/characters.h"
#include "strings/expression.h"

CNetProgressListener::~CNetProgressListener() = default;
CNetUtil::~CNetUtil() = default;

namespace {

constexpr DWORD kFlags = INTERNET_FLAG_RELOAD | INTERNET_FLAG_SECURE | INTERNET_FLAG_KEEP_CONNECTION |
                         INTERNET_FLAG_NO_COOKIES | INTERNET_FLAG_NO_AUTH | INTERNET_FLAG_NO_UI;

struct NoListener : CNetProgressListener {
  bool onBegin(std::uint64_t) override { return true; }
  bool onProgress(std::uint64_t) override { return true; }
  void onFailed() override {}
  void onSucceeded() override {}
};

// Servers that don't say so in their bytes mean the system's own code page.
bool decodeResponseBytes(const std::string& bytes, std::wstring& text) {
  std::wstring decoded = text::fromUtf8(bytes);
  if (text::toUtf8(decoded) != bytes) decoded = text::fromAnsi(bytes);
  if (decoded.empty()) return false;
  std::replace(decoded.begin(), decoded.end(), L'\0', L' ');
  text = std::move(decoded);
  return true;
}

bool parseResponseHeaders(const CHttpFile& request, std::map<std::wstring, std::wstring>& headers) {
  CString all;
  if (!request.QueryInfo(HTTP_QUERY_RAW_HEADERS_CRLF, all)) return false;
  std::wstring_view rest = static_cast<LPCWSTR>(all);
  while (!rest.empty()) {
    const std::size_t end = std::min(rest.find_first_of(L"\r\n"), rest.size());
    const std::wstring_view line = text::trim(rest.substr(0, end));
    rest.remove_prefix(std::min(end + 1, rest.size()));
    if (line.empty()) continue;
    const std::size_t colon = std::min(line.find(L':'), line.size());
    const std::wstring_view value = line.substr(std::min(colon + 1, line.size()));
    headers.try_emplace(std::wstring(text::trim(line.substr(0, colon))), text::trim(value));
  }
  return true;
}

}  // namespace

int CNetUtilImpl::matchRegex(const std::wstring& text, const std::wstring& pattern, bool ignoreCase,
                             CStringArray& groups) {
  text::ExpressionSearch search(pattern, ignoreCase ? text::Case::Ignore : text::Case::Match, text);
  if (!search.next(0)) return 0;
  for (const std::wstring& group : search.groups()) groups.Add(std::wstring_view(group));
  return groups.GetSize();
}

void CNetUtilImpl::urlEncode(std::wstring& text) {
  std::wstring encoded;
  for (const char byte : text::toUtf8(text)) {
    const auto c = static_cast<unsigned char>(byte);
    const bool isPlain = c < 0x80 && (std::isalnum(c) || c == '-' || c == '.' || c == '~');
    encoded += isPlain ? std::wstring(1, c) : c == ' ' ? L"+" : text::format(L"%%%02x", int{c});
  }
  text = std::move(encoded);
}

bool CNetUtilImpl::begin(const std::wstring& url, Address& address) {
  statusCode_ = kOk;
  DWORD service = 0;
  return AfxParseURL(url.c_str(), service, address.server, address.object, address.port) &&
         service == AFX_INET_SERVICE_HTTPS;
}

CHttpFile& CNetUtilImpl::open(WebRequest& request, const Address& address, int verb,
                              const CStringArray& headers) const {
  CHttpFile& file = request.open(address.server, address.port, verb, address.object, kFlags);
  for (const CString& header : headers) file.AddRequestHeaders(header);
  return file;
}

bool CNetUtilImpl::readResponseBody(CHttpFile& request, std::wstring& text) {
  constexpr UINT kPiece = 1024;
  if (!hasSucceeded(request, statusCode_)) return false;
  std::string bytes;
  char piece[kPiece];
  std::uint64_t total = 0;
  while (const UINT read = readReply(request, piece, kPiece, total)) bytes.append(piece, read);
  return decodeResponseBytes(bytes, text);
}

bool CNetUtilImpl::sendRequest(const std::wstring& url, const CStringArray& headers, int verb,
                               std::wstring& response, std::map<std::wstring, std::wstring>& responseHeaders,
                               const std::wstring& body) {
  Address address;
  if (!begin(url, address)) return false;
  bool result = false;
  try {
    WebRequest request(nullptr, stop_);
    if (timeout_) request.session.SetOption(INTERNET_OPTION_CONNECT_TIMEOUT, timeout_);
    CHttpFile& file = open(request, address, verb, headers);
    if (body.empty())
      file.SendRequest();
    else
      sendWithBody(file, text::toUtf8(body));
    if (!hasSucceeded(file, statusCode_)) return false;
    result = readResponseBody(file, response);
    if (result) unescapeUnicode(response);
    if (parseResponseHeaders(file, responseHeaders)) result = true;
  } catch (const CInternetException& error) {
    statusCode_ = static_cast<std::int32_t>(error.m_dwError);
  }
  return result;
}

template <typename Take>
bool CNetUtilImpl::download(const std::wstring& url, const CStringArray& headers,
                            CNetProgressListener* listener, const std::uint64_t* expectedSize, Take take) {
  NoListener nobody;
  CNetProgressListener& told = listener ? *listener : nobody;
  Address address;
  if (!begin(url, address)) return false;
  try {
    WebRequest request(nullptr, stop_);
    if (timeout_) request.session.SetOption(INTERNET_OPTION_CONNECT_TIMEOUT, timeout_);
    if (expectedSize && !told.onBegin(*expectedSize)) return true;
    CHttpFile& file = open(request, address, CHttpConnection::HTTP_VERB_GET, headers);
    file.SendRequest();
    if (!hasSucceeded(file, statusCode_)) {
      told.onFailed();
      return false;
    }
    std::vector<BYTE> block(65536);
    std::uint64_t total = 0, taken = 0;
    const auto readBlock = [&] {
      return readReply(file, block.data(), static_cast<UINT>(block.size()), total);
    };
    UINT read = readBlock();
    if (!told.onProgress(0)) return true;
    while (read > 0) {
      take(block.data(), read);
      taken += read;
      read = readBlock();
      if (!told.onProgress(taken)) return true;
    }
    told.onSucceeded();
    return true;
  } catch (const CInternetException& error) {
    statusCode_ = static_cast<std::int32_t>(error.m_dwError);
  } catch (const CFileException&) {
  }
  told.onFailed();
  return false;
}

bool CNetUtilImpl::downloadToMemory(const std::wstring& url, const CStringArray& headers, CArray<BYTE>& data,
                                    CNetProgressListener* listener) {
  return download(url, headers, listener, nullptr,
                  [&](const BYTE* bytes, UINT count) { data.Append(bytes, count); });
}

bool CNetUtilImpl::downloadToFile(const std::wstring& url, const CStringArray& headers,
                                  std::uint64_t expectedSize, CFile& file, CNetProgressListener* listener) {
  return download(url, headers, listener, &expectedSize,
                  [&](const BYTE* bytes, UINT count) { file.Write(bytes, count); });
}

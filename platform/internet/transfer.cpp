#include "platform/internet/transfer.h"

#include <curl/curl.h>

#include <cstring>

#include "afx/internet.h"
#include "platform/machine/internet.h"
#include "platform/machine/machine.h"

namespace {

constexpr struct {
  int code;
  DWORD error;
} kErrors[] = {
    {CURLE_URL_MALFORMAT, ERROR_INTERNET_INVALID_URL},
    {CURLE_COULDNT_RESOLVE_HOST, ERROR_INTERNET_NAME_NOT_RESOLVED},
    {CURLE_COULDNT_CONNECT, ERROR_INTERNET_CANNOT_CONNECT},
    {CURLE_OPERATION_TIMEDOUT, ERROR_INTERNET_TIMEOUT},
    {CURLE_SSL_CONNECT_ERROR, ERROR_INTERNET_SECURITY_CHANNEL_ERROR},
    {CURLE_PEER_FAILED_VERIFICATION, ERROR_INTERNET_SECURE_FAILURE},
    {CURLE_UNSUPPORTED_PROTOCOL, ERROR_INTERNET_REDIRECT_SCHEME_CHANGE},
    {CURLE_TOO_MANY_REDIRECTS, ERROR_HTTP_REDIRECT_FAILED},
    {CURLE_WEIRD_SERVER_REPLY, ERROR_HTTP_INVALID_SERVER_RESPONSE},
};

bool startsWith(std::string_view text, std::string_view start) {
  return text.size() >= start.size() && strncasecmp(text.data(), start.data(), start.size()) == 0;
}

}  // namespace

template <typename Option, typename Value>
void Transfer::set(Option option, Value value) {
  curl_easy_setopt(easy_, option, value);
}

Transfer::Transfer(const TransferSetup& setup, std::size_t length)
    : setup_(setup), multi_(curl_multi_init()), easy_(curl_easy_init()) {
  constexpr long kMostRedirects = 10;
  set(CURLOPT_URL, setup.url.c_str());
  set(CURLOPT_USERAGENT, setup.agent.c_str());
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_QUICK_EXIT, 1L);  // a running look-up of a name goes on without us
  set(CURLOPT_HTTP_VERSION, static_cast<long>(CURL_HTTP_VERSION_1_1));
  set(CURLOPT_SUPPRESS_CONNECT_HEADERS, 1L);
  set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(setup.connectTimeout.count()));
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, kMostRedirects);
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  const bool isSecure = startsWith(setup.url, "https:");
  set(CURLOPT_REDIR_PROTOCOLS_STR, isSecure ? (setup.mayTurnInsecure ? "http,https" : "https")
                                            : (setup.mayTurnSecure ? "http,https" : "http"));
  set(CURLOPT_WRITEFUNCTION, takeBody);
  set(CURLOPT_WRITEDATA, this);
  set(CURLOPT_HEADERFUNCTION, takeHeader);
  set(CURLOPT_HEADERDATA, this);
  setCertificates();
  if (setup.verb == "POST") setBody(length);
  for (const std::string& header : setup.headers) list_ = curl_slist_append(list_, header.c_str());
  set(CURLOPT_HTTPHEADER, list_);
  curl_multi_add_handle(multi_, easy_);
}

Transfer::~Transfer() {
  curl_multi_remove_handle(multi_, easy_);
  curl_easy_cleanup(easy_);
  curl_multi_cleanup(multi_);
  curl_slist_free_all(list_);
}

void Transfer::setCertificates() {
  const std::string& own = Machine::current().internet.authorities;
  curl_blob certificates{const_cast<char*>(own.data()), own.size(), CURL_BLOB_COPY};
  if (!own.empty()) set(CURLOPT_CAINFO_BLOB, &certificates);
}

void Transfer::setBody(std::size_t length) {
  set(CURLOPT_POST, 1L);
  set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(length));
  set(CURLOPT_READFUNCTION, giveBody);
  set(CURLOPT_READDATA, this);
  set(CURLOPT_SEEKFUNCTION, rewind);
  set(CURLOPT_SEEKDATA, this);
}

std::size_t Transfer::takeBody(char* bytes, std::size_t size, std::size_t count, void* transfer) {
  Transfer& self = *static_cast<Transfer*>(transfer);
  try {
    self.received_.append(bytes, size * count);
  } catch (const std::bad_alloc&) {  // which can't pass through the library
    return 0;
  }
  self.hasReply_ = true;
  return size * count;
}

// Only the last reply counts.
std::size_t Transfer::takeHeader(char* bytes, std::size_t size, std::size_t count, void* transfer) {
  Transfer& self = *static_cast<Transfer*>(transfer);
  const std::string_view header(bytes, size * count);
  if (startsWith(header, "HTTP/")) self.headers_.clear();
  self.headers_ += header;
  self.refusesRedirect_ = self.refusesRedirect_ || self.leavesSecurity(header);
  constexpr std::size_t kLongest = 300'000;  // of all headers
  return self.refusesRedirect_ || self.headers_.size() > kLongest ? 0 : header.size();
}

// Whether a secure server, also one that a redirect has led to, leads to an address that isn't.
bool Transfer::leavesSecurity(std::string_view header) const {
  constexpr std::string_view kName = "Location:";
  if (setup_.mayTurnInsecure || !startsWith(header, kName) || status() / 100 != 3) return false;
  header.remove_prefix(std::min(header.find_first_not_of(" \t", kName.size()), header.size()));
  const char* from = nullptr;
  curl_easy_getinfo(easy_, CURLINFO_EFFECTIVE_URL, &from);
  return from && startsWith(from, "https:") && startsWith(header, "http:");
}

std::size_t Transfer::giveBody(char* buffer, std::size_t size, std::size_t count, void* transfer) {
  Transfer& self = *static_cast<Transfer*>(transfer);
  const std::size_t given = self.sent_.copy(buffer, size * count, self.sentTo_);
  self.sentTo_ += given;
  self.isPaused_ = given == 0;
  return given ? given : CURL_READFUNC_PAUSE;
}

int Transfer::rewind(void* transfer, long offset, int origin) {
  Transfer& self = *static_cast<Transfer*>(transfer);
  if (origin != SEEK_SET || offset < 0 || offset > static_cast<long>(self.sent_.size()))
    return CURL_SEEKFUNC_FAIL;
  self.sentTo_ = static_cast<std::size_t>(offset);
  return CURL_SEEKFUNC_OK;
}

void Transfer::fail(int code) {
  isDone_ = true;
  if (refusesRedirect_) throw CInternetException{ERROR_INTERNET_REDIRECT_SCHEME_CHANGE};
  for (const auto& known : kErrors)
    if (known.code == code) throw CInternetException{known.error};
  throw CInternetException{ERROR_INTERNET_CONNECTION_ABORTED};
}

template <typename Condition>
void Transfer::runUntil(Condition isReached) {
  const std::stop_callback wakeUp(setup_.stop, [this] { curl_multi_wakeup(multi_); });
  constexpr int kMostMilliseconds = 100;
  while (!isDone_ && !isReached()) {
    run();
    if (!isDone_ && !isReached()) curl_multi_poll(multi_, nullptr, 0, kMostMilliseconds, nullptr);
  }
}

void Transfer::run() {
  if (setup_.stop.stop_requested()) throw CInternetException{ERROR_INTERNET_OPERATION_CANCELLED};
  int running = 0, left = 0;
  curl_multi_perform(multi_, &running);
  while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
    if (message->msg != CURLMSG_DONE) continue;
    if (message->data.result != CURLE_OK) fail(message->data.result);
    isDone_ = true;
  }
  curl_off_t up = 0, down = 0, connected = 0;
  long headers = 0;
  curl_easy_getinfo(easy_, CURLINFO_SIZE_UPLOAD_T, &up);
  curl_easy_getinfo(easy_, CURLINFO_SIZE_DOWNLOAD_T, &down);
  curl_easy_getinfo(easy_, CURLINFO_HEADER_SIZE, &headers);
  curl_easy_getinfo(easy_, CURLINFO_PRETRANSFER_TIME_T, &connected);
  const auto now = std::chrono::steady_clock::now();
  if (const long long progress = up + down + headers; !connected || progress != progress_) {
    progress_ = progress;
    lastProgress_ = now;
  }
  if (!isDone_ && now - lastProgress_ > setup_.silence) throw CInternetException{ERROR_INTERNET_TIMEOUT};
}

void Transfer::write(std::string_view bytes) {
  sent_ += bytes;
  if (std::exchange(isPaused_, false)) curl_easy_pause(easy_, CURLPAUSE_CONT);
  lastProgress_ = std::chrono::steady_clock::now();
  runUntil([this] { return sentTo_ == sent_.size() || hasReply_; });
}

void Transfer::awaitReply() {
  runUntil([this] { return hasReply_; });
  if (!headers_.ends_with("\r\n\r\n")) fail(CURLE_GOT_NOTHING);
}

std::size_t Transfer::read(char* buffer, std::size_t size) {
  lastProgress_ = std::chrono::steady_clock::now();
  runUntil([this] { return readTo_ < received_.size(); });
  const std::size_t given = received_.copy(buffer, size, readTo_);
  readTo_ += given;
  if (readTo_ == received_.size()) {
    received_.clear();
    readTo_ = 0;
  }
  return given;
}

unsigned Transfer::status() const {
  long status = 0;
  curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
  return static_cast<unsigned>(status);
}

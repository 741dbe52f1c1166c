#include "online/net/net_util.h"
#include "online/net/web_request.h"
#include "strings/characters.h"
#include "win/time.h"

namespace {

// What stands around a file that is sent as a part of a form.
struct Frame {
  std::string contentType = "Content-Type: application/octet-stream\r\n";
  std::string head;
  std::string end;
};

Frame formFrame() {
  SYSTEMTIME now;
  GetLocalTime(&now);
  const std::string boundary =
      text::toUtf8(text::format(L"----%.2X%.2X%.2X%.2X%.2X%.2X%.3X", now.wYear, now.wMonth, now.wDay,
                                now.wHour, now.wMinute, now.wSecond, now.wMilliseconds));
  return {"Content-Type: multipart/form-data; boundary=" + boundary + "\r\n",
          "--" + boundary +
              "\r\nContent-Disposition: form-data; name=\"file\"; filename=\"XXX\"\r\n"
              "Content-Type: multipart/form-data\r\n\r\n",
          "\r\n--" + boundary + "--\r\n"};
}

}  // namespace

bool CNetUtilImpl::uploadFile(const std::wstring& url, const CStringArray& headers, bool multipart,
                              CFile& file, CNetProgressListener* listener) {
  Address address;
  if (!begin(url, address)) return false;
  try {
    WebRequest request(nullptr, stop_);
    if (timeout_)
      for (const DWORD option :
           {INTERNET_OPTION_CONNECT_TIMEOUT, INTERNET_OPTION_SEND_TIMEOUT, INTERNET_OPTION_RECEIVE_TIMEOUT,
            INTERNET_OPTION_DATA_SEND_TIMEOUT, INTERNET_OPTION_DATA_RECEIVE_TIMEOUT})
        request.session.SetOption(option, timeout_);
    if (listener && !listener->onBegin(file.GetLength())) return false;
    return upload(request, address, headers, multipart, file, listener);
  } catch (const CInternetException& error) {
    statusCode_ = static_cast<std::int32_t>(error.m_dwError);
  } catch (const CFileException&) {
  }
  if (listener) listener->onFailed();
  return false;
}

bool CNetUtilImpl::upload(WebRequest& request, const Address& address, const CStringArray& headers,
                          bool multipart, CFile& file, CNetProgressListener* listener) {
  const Frame frame = multipart ? formFrame() : Frame();
  CHttpFile& sent = open(request, address, CHttpConnection::HTTP_VERB_POST, headers);
  sent.AddRequestHeaders(text::fromUtf8(frame.contentType).c_str());
  const auto write = [&](const std::string& text) {
    if (!text.empty()) sent.Write(text.data(), static_cast<UINT>(text.size()));
  };
  std::uint64_t done = 0;
  const auto goesOn = [&] { return !listener || listener->onProgress(done); };

  sent.SendRequestEx(static_cast<DWORD>(file.GetLength() + frame.head.size() + frame.end.size()));
  write(frame.head);
  if (!goesOn()) return false;
  std::vector<char> block(65536);
  while (const UINT read = file.Read(block.data(), static_cast<UINT>(block.size()))) {
    sent.Write(block.data(), read);
    done += read;
    if (!goesOn()) return false;
  }
  write(frame.end);
  if (multipart && !goesOn()) return false;
  sent.EndRequest();

  const bool isAccepted = hasSucceeded(sent, statusCode_);
  if (listener) isAccepted ? listener->onSucceeded() : listener->onFailed();
  return isAccepted;
}

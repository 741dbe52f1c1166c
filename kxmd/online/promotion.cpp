#include "online/promotion.h"

#include "afx/file.h"
#include "kxcore/paths.h"
#include "online/net/reply_text.h"
#include "online/signed_request.h"
#include "online/trace.h"
#include "strings/json.h"
#include "win/messages.h"
#include "win/threads.h"

namespace {

constexpr DWORD kDelay = 30000;

}  // namespace

std::wstring getRequestUrl(const PromotionRequest& request, const wchar_t* path) {
  return request.baseUrl + path;
}

bool getRsaKeys(const PromotionRequest& request, std::wstring& serverKey, const std::stop_token& stop) {
  std::wstring decryptKey, encryptKey;
  return traced(getRsaByUrl(getRequestUrl(request, L"/global/v5/common/getRsaKey"), serverKey, decryptKey,
                            encryptKey, stop));
}

bool parseQuestionSurveInfo(const std::wstring& reply, Promotion& promotion) {
  trace(L"%s \n", reply);
  const auto json = text::parseJson(reply);
  if (!json || json->elements.empty()) return traced(false);
  const text::Json& first = json->elements.front();
  const std::wstring *name = textMember(first, L"adName"), *page = textMember(first, L"targetUrl");
  const text::Json* icons = first.find(L"icons");
  const std::wstring* image =
      icons && !icons->elements.empty() ? textMember(icons->elements.front(), L"imgUrl") : nullptr;
  if (!name || !page || !image) return traced(false);
  const KxArray<KxString> parts = kxutSplitString(name->c_str(), L'#');
  if (parts.length() < 4) return traced(false);
  promotion.targetUrl = *page;
  promotion.imageUrl = *image;
  promotion.promotionId = parts[0].view();
  promotion.title = parts[1].view();
  promotion.text = parts[2].view();
  promotion.linkText = parts[3].view();
  // The host opens whatever the link is.
  return traced(isWebPage(promotion.targetUrl) &&
                !(promotion.title.empty() && promotion.text.empty() && promotion.linkText.empty()));
}

bool getQuestionSurvey(const PromotionRequest& request, Promotion& promotion, const std::stop_token& stop) {
  std::wstring serverKey, reply;
  HeaderPairs headers;
  if (!getRsaKeys(request, serverKey, stop)) return traced(false);
  const std::wstring url = getRequestUrl(request, L"/ad/v5/getPromotionLink?utoken=");
  if (request.body.empty() || !sendRequest(url, request.body, serverKey, reply, headers, stop))
    return traced(false);
  if (!parseQuestionSurveInfo(reply, promotion) || promotion.promotionId == request.notifyId)
    return traced(false);
  return traced(httpGet(promotion.imageUrl, {}, promotion.image, stop) && !promotion.image.empty());
}

bool buildLocalQuestionSurvey(Promotion& promotion) {
  constexpr const wchar_t* kSample =
      LR"([{"adName": "1111#今年发发发#xxxx#哈哈哈", "targetUrl": "https://www.kestrix.example/",
            "icons": [{"imgUrl": "./icon.png"}]}])";
  CFile file;
  if (!parseQuestionSurveInfo(kSample, promotion) || !file.Open(L"./icon.png", CFile::modeRead))
    return traced(false);
  promotion.image.resize(file.GetLength());
  promotion.image.resize(file.Read(promotion.image.data(), static_cast<UINT>(promotion.image.size())));
  return traced(!promotion.image.empty());
}

void runQuestionSurvey(GetPromotion get, const PromotionRequest& request,
                       const std::shared_ptr<PromotionDelivery>& delivery, HWND (*frame)(),
                       const std::stop_token& stop) {
  if (SleepUntilStopped(stop, kDelay)) return;
  bool isThere = false;
  try {
    isThere = get(request, delivery->promotion, stop);
  } catch (const std::exception&) {  // the main thread still has to hear that there is nothing
  }
  const HWND window = stop.stop_requested() ? nullptr : frame();
  if (!window) return;
  delivery->isDelivered = true;
  PostMessageW(window, kPromotionMessage, 0, isThere);
}

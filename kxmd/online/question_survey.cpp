#include "online/question_survey.h"

#include <cstring>
#include <utility>

#include "access/host_access.h"
#include "kxcore/main_frame.h"
#include "kxcore/main_window.h"
#include "kxcore/paths.h"
#include "kxcore/status_bar.h"
#include "kxcore/system.h"
#include "online/ini_text.h"
#include "online/survey_text.h"
#include "online/trace.h"
#include "online/user_values.h"
#include "win/picture_files.h"
#include "win/profile.h"
#include "win/universal_time.h"

namespace {

CKxQuestionSurvey* questionSurvey = nullptr;

constexpr const wchar_t* kSurveySection = L"FeedbackInfo";
constexpr const wchar_t* kServer = L"https://api.kestrix.example";

std::wstring readNotifyId() {
  std::string bytes;
  readReg(L"NotifyID", bytes);
  std::wstring id(bytes.size() / sizeof(wchar_t), L'\0');
  std::memcpy(id.data(), bytes.data(), id.size() * sizeof(wchar_t));
  return id.c_str();
}

}  // namespace

CKxQuestionSurvey::CKxQuestionSurvey() {
  kxutGetKstxAppDir(iniPath_);
  kxutPathAppend(iniPath_, L"kstx.ini");
}

void CKxQuestionSurvey::showQuestionSurvey() {
  const UINT showType = GetPrivateProfileIntW(kSurveySection, L"ShowType", 0, iniPath_);
  traceSwitch = showType != 0;
  trace(L"%s this:%llX \n", L"CKxQuestionSurvey::showQuestionSurvey", reinterpret_cast<std::uintptr_t>(this));
  if (showType <= 1) showQuestionSurveyDefault();
  if (showType == 2) showQuestionSurveyNoCheck();
  if (showType == 3) showQuestionSurveyLocalData();
}

CKxQuestionSurvey::~CKxQuestionSurvey() {
  CVrSystem::instance()->vrMessageFilters()->remove(preTranslateMsg);
  kxDocManagerPtr()->removeReactor(this);
  stop();
  trace(L"%s this:%llX \n", L"CKxQuestionSurvey::~CKxQuestionSurvey", reinterpret_cast<std::uintptr_t>(this));
  removeTrayItem();
  DestroyIcon(icon_);
  traceSwitch = false;
}

void CKxQuestionSurvey::showQuestionSurveyDefault() {
  if (checkOpenTime()) showQuestionSurveyNoCheck();
}

bool CKxQuestionSurvey::showQuestionSurveyNoCheck() { return traced(startWorker(getQuestionSurvey)); }

bool CKxQuestionSurvey::showQuestionSurveyLocalData() {
  return traced(startWorker([](const PromotionRequest&, Promotion& promotion, const std::stop_token&) {
    return buildLocalQuestionSurvey(promotion);
  }));
}

bool CKxQuestionSurvey::startWorker(GetPromotion get) {
  delivery_ = std::make_shared<PromotionDelivery>();
  const PromotionRequest request{
      .baseUrl = iniText(iniPath_, kSurveySection, L"QuestionSurveyBaseUrl", kServer),
      .body = getRequestBody(),
      .notifyId = readNotifyId()};
  const auto work = [get, request, delivery = delivery_](const std::stop_token& stop) {
    runQuestionSurvey(get, request, delivery, kdsw_kstxMainWnd, stop);
  };
  if (!worker_.start(work)) return false;
  CVrSystem::instance()->vrMessageFilters()->add(preTranslateMsg);
  return true;
}

// A balloon that the user has closed keeps others away for a while.
bool CKxQuestionSurvey::checkOpenTime() const {
  if (GetPrivateProfileIntW(kSurveySection, L"QuestionSurveyEnable", 0, iniPath_) == 0) return traced(false);
  std::string bytes;
  std::int64_t openTime = 0;
  if (readReg(L"OpenTime", bytes) && bytes.size() == sizeof openTime)
    std::memcpy(&openTime, bytes.data(), sizeof openTime);
  return traced(_time64(nullptr) >= openTime);
}

bool CKxQuestionSurvey::getLanguage() {
  const CVrAppInfo* info = hostAppInfo();
  const KxArray<KxString> parts = kxutSplitString(info ? info->uiLanguage() : nullptr, L'-');
  if (parts.length() != 2) return traced(false);
  language_ = parts[0].view();
  country_ = parts[1].view();
  return traced(true);
}

bool CKxQuestionSurvey::getProductInfo() {
  const CVrAppInfo* info = hostAppInfo();
  clientVersion_ = KxString(info ? info->clientVersion() : nullptr).view();
  if (clientVersion_.empty()) return traced(false);
  clientType_ = iniText(iniPath_, kSurveySection, L"ProductType", L"Kestrix2D");
  return traced(true);
}

std::wstring CKxQuestionSurvey::getRequestBody() {
  if (!getLanguage() || !getProductInfo()) return L"";
  return surveyRequestBody({country_, language_, clientType_, clientVersion_});
}

// Other windows have messages of this number too, for purposes of their own.
bool CKxQuestionSurvey::preTranslateMsg(MSG* message) {
  const bool isOurs = message->message == kPromotionMessage && message->wParam == 0 &&
                      message->hwnd == kdsw_kstxMainWnd() && questionSurvey &&
                      questionSurvey->delivery_->isDelivered;
  if (!isOurs) return false;
  CVrSystem::instance()->vrMessageFilters()->remove(preTranslateMsg);
  if (message->lParam != 0) {
    kxDocManagerPtr()->addReactor(questionSurvey);
    questionSurvey->showWithDocument();
  }
  return true;
}

// A document is told of before it is the current one.
void CKxQuestionSurvey::documentCreated(KxApDocument*) { showWithDocument(); }
void CKxQuestionSurvey::documentActivated(KxApDocument*) { showWithDocument(); }

void CKxQuestionSurvey::showWithDocument() {
  if (!kxDocManagerPtr()->currentDocument()) return;
  kxDocManagerPtr()->removeReactor(this);
  showTrayAndBubble();
}

bool CKxQuestionSurvey::genImageHandle(const std::string& bytes) {
  const HBITMAP bitmap = LoadImageBytes(bytes.data(), bytes.size());
  if (!bitmap) return traced(false);
  const ICONINFO info{.hbmMask = bitmap, .hbmColor = bitmap};
  icon_ = CreateIconIndirect(&info);
  DeleteObject(bitmap);
  return traced(icon_ != nullptr);
}

bool CKxQuestionSurvey::showTrayAndBubble() {
  const Promotion& promotion = delivery_->promotion;
  KxApStatusBar* bar = kxedGetApplicationStatusBar();
  if (!bar || !genImageHandle(promotion.image)) return traced(false);
  trayItem_ = new KxTrayItem;
  trayItem_->SetIcon(icon_);
  trayItem_->SetToolTipText(L"");
  bar->insert(bar->itemCount(), trayItem_, true);
  return traced(trayItem_->ShowBubbleWindow({.iconType = 1,
                                             .title = promotion.title,
                                             .text = promotion.text,
                                             .linkText = promotion.linkText,
                                             .link = getTargetLink(),
                                             .callback = bubbleWindowCallback}));
}

std::wstring CKxQuestionSurvey::getTargetLink() const {
  const Promotion& promotion = delivery_->promotion;
  const std::wstring key =
      surveyClientKey({country_, language_, clientType_, clientVersion_}, promotion.promotionId);
  return key.empty() ? promotion.targetUrl : promotion.targetUrl + L"?client_key=" + key;
}

void CKxQuestionSurvey::bubbleWindowCallback(void*, int result) {
  if (!questionSurvey) return;
  if (result == KxTrayItemBubbleWindowControl::kLinkFollowed) {
    const std::wstring& id = questionSurvey->delivery_->promotion.promotionId;
    writeReg(L"NotifyID", REG_SZ, id.c_str(), static_cast<DWORD>((id.size() + 1) * sizeof(wchar_t)));
  }
  if (result == KxTrayItemBubbleWindowControl::kClosed) {
    const auto ignored = static_cast<std::int32_t>(
        GetPrivateProfileIntW(kSurveySection, L"IgnoreTime", 86400, questionSurvey->iniPath_));
    const std::int64_t openTime = _time64(nullptr) + ignored;
    writeReg(L"OpenTime", REG_QWORD, &openTime, sizeof openTime);
  }
  questionSurvey->removeTrayItem();
}

// Removing it closes its balloon, which comes back here.
void CKxQuestionSurvey::removeTrayItem() {
  KxTrayItem* item = std::exchange(trayItem_, nullptr);
  if (!item) return;
  if (KxApStatusBar* bar = kxedGetApplicationStatusBar()) bar->remove(item, true);
  delete item;
}

void startQuestionSurvey() {
  questionSurvey = new CKxQuestionSurvey;
  questionSurvey->showQuestionSurvey();
}

void stopQuestionSurvey() {
  delete questionSurvey;
  questionSurvey = nullptr;
}

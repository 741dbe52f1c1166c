#pragma once

#include "kxcore/documents.h"
#include "kxcore/tray_item.h"
#include "online/promotion.h"
#include "online/worker.h"
#include "win/messages.h"

// Shows one promotion of the maker's as a balloon on a tray item, at most once in the module's life.
class CKxQuestionSurvey : public KxApDocManagerReactor {
 public:
  CKxQuestionSurvey();
  ~CKxQuestionSurvey() override;

  void showQuestionSurvey();
  // From now on nothing comes from the worker.
  void stop() { worker_.stop(); }

  void documentCreated(KxApDocument* document) override;
  void documentActivated(KxApDocument* document) override;

 private:
  void showQuestionSurveyDefault();
  bool showQuestionSurveyNoCheck();
  bool showQuestionSurveyLocalData();
  bool startWorker(GetPromotion get);
  bool checkOpenTime() const;
  bool getLanguage();
  bool getProductInfo();
  std::wstring getRequestBody();

  static bool preTranslateMsg(MSG* message);
  void showWithDocument();
  bool genImageHandle(const std::string& bytes);
  bool showTrayAndBubble();
  std::wstring getTargetLink() const;
  static void bubbleWindowCallback(void* data, int result);
  void removeTrayItem();

  Worker worker_;
  std::shared_ptr<PromotionDelivery> delivery_;
  KxString iniPath_;
  std::wstring language_;
  std::wstring country_;
  std::wstring clientType_;
  std::wstring clientVersion_;
  KxTrayItem* trayItem_ = nullptr;
  HICON icon_ = nullptr;
};

void startQuestionSurvey();
// Ends the worker without a word to anybody, then what it has brought.
void stopQuestionSurvey();

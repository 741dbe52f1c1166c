#pragma once

#include <memory>

#include "kstx/dialog.h"
#include "online/picture_control.h"
#include "online/push_worker.h"

// A text that asks not to be reminded soon. It floats over the advertisement, whose window owns it.
class CPushInfoStatic : public CButton {
 public:
  ~CPushInfoStatic() override;

 protected:
  BOOL OnEraseBkgnd(CDC* context);
  void OnLButtonDown(UINT keys, CPoint at);
  void OnPaint();

  DECLARE_MESSAGE_MAP()
};

// The advertisement in the corner of the main window.
class CPushInformation : public CKxUiDialog {
 public:
  explicit CPushInformation(std::shared_ptr<AdDelivery> delivery) : delivery_(std::move(delivery)) {}
  ~CPushInformation() override;

  static constexpr UINT kTemplate = 43401;

  BOOL PreTranslateMessage(MSG* message) override;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  void OnCancel() override;
  void PostNcDestroy() override;
  LRESULT OnShow(WPARAM, LPARAM);
  void OnPaint();
  void OnMove(int x, int y);

  DECLARE_MESSAGE_MAP()

 private:
  RECT textButtonPlace() const;
  void makeTextButton();
  bool isOverPicture() const;
  void drawPicture();

  std::shared_ptr<AdDelivery> delivery_;
  CPushInfoStatic textButton_;
  CPictureEx picture_;
};

// Whether enough time has passed since the last advertisement. Notes when this one is shown.
bool pushInformationGate();
// Makes that the last one that the user has closed.
void keepPushInformationTime();
void setPushInformationWanted(bool soon);

// The host's callback: looks for an advertisement, and shows it when there is one. Answers 0.
int startPushInformation();
// Nothing is left of it then, and nothing is kept of it.
void stopPushInformation();

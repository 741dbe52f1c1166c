#pragma once

#include <initializer_list>

#include "dialogs/control_tips.h"
#include "kstx/tab_dialog.h"

constexpr int kApplyOptions = 42006, kProfileLabel = 42001;

// A page of the options. It writes all of its values, and only when the user has changed something on it.
class COptionsPageBase : public Explained<CKxUiTabChildDialog> {
 public:
  BOOL OnTabChanging() override;
  void OnMainDialogOK() override;
  void OnMainDialogApply() override;

  // From the host into the members.
  virtual void loadSettings() = 0;
  // Explains the controls and prepares them.
  virtual void initHelpTexts() {}
  // From the members to the host.
  virtual void saveSettings() {}

  void setModified();
  void clearModified() { modified_ = FALSE; }

 protected:
  BOOL OnInitDialog() override;
  BOOL isModified() const { return modified_; }

  // Has controls follow the size of the page, by the same part of the change.
  static constexpr int kMovesRight = 1, kMovesDown = 2, kWidens = 16, kHeightens = 32;
  void letFollow(int kind, int percent, std::initializer_list<int> controls);

 private:
  BOOL modified_ = FALSE;
};

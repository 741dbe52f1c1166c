#pragma once

#include <array>
#include <memory>

#include "kstx/tab_dialog.h"
#include "kxbase/string.h"
#include "options/long_text_static.h"

class COptionsPageBase;
class COptionsPagePath;

// Where users set up the application. The pages show what the host has; nothing else is kept here but the
// tab.
class COptionsDlg : public CKxUiTabMainDialog {
 public:
  static constexpr int kStoredTab = -1;

  // With a name, the place of files that has it is selected on the first page.
  explicit COptionsDlg(int tab = kStoredTab, const wchar_t* filesNode = L"");
  ~COptionsDlg() override;

  // Shows on all pages what the host has now. After another profile was taken, the interface follows it.
  void reloadPages(bool appliesProfile);
  void showProfileName();

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnCancel() override;
  BOOL OnApply();
  BOOL OnHelp();

  DECLARE_MESSAGE_MAP()

 private:
  void addTabs();
  int firstTab() const;

  const int requestedTab_;
  const KxString filesNode_;
  CKdUiTab tabs_;
  CLongTextStatic profileName_;
  CLongTextStatic drawingName_;
  COptionsPagePath* files_;
  std::array<std::unique_ptr<COptionsPageBase>, 8> pages_;  // in the order of their tabs
};

#pragma once

#include "afx/controls.h"
#include "kxbase/string.h"
#include "options/options_page.h"

class COptionsDlg;

// The user's profiles. What is done with them holds at once.
class COptionsPageProfile : public COptionsPageBase {
 public:
  explicit COptionsPageProfile(COptionsDlg& dialog) : dialog_(dialog) {}

  void loadSettings() override;
  void initHelpTexts() override;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL showDescription();
  BOOL makeCurrent();
  BOOL addProfile();
  BOOL modifyProfile();
  BOOL deleteProfile();
  BOOL exportProfile();
  BOOL importProfile();
  BOOL resetProfile();

  DECLARE_MESSAGE_MAP()

 private:
  KxString selected() const;  // empty without a selection
  void select(const KxString& name);
  void reloadAndSelect(const KxString& name);
  // Whether the user lets a profile of that name go, if there is one.
  bool mayReplace(const KxString& name);
  void rename(const KxString& name, const KxString& oldName, const KxString& description);
  BOOL tellFailure(const KxString& name);

  COptionsDlg& dialog_;
  CListBox list_;
};

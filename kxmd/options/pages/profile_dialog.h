#pragma once

#include "dialogs/control_tips.h"
#include "kstx/dialog.h"

// What the user ticked at the last import, and has again at the next.
extern int profileImportOption;

// Asks for the name and the description of a profile.
class CProfileInfoDialog : public Explained<CKxUiDialog> {
 public:
  CProfileInfoDialog(const KxString& title, const KxString& name, const KxString& description,
                     bool showsImportOption);

  KxString name() const { return static_cast<const wchar_t*>(name_); }
  KxString description() const { return static_cast<const wchar_t*>(description_); }

 protected:
  BOOL OnInitDialog() override;
  void DoDataExchange(CDataExchange* exchange) override;
  void OnOK() override;
  BOOL OnNameLeft();
  BOOL OnDescriptionEntered();

  DECLARE_MESSAGE_MAP()

 private:
  // Tells the user what is wrong with it.
  bool validateName();

  const KxString title_;
  CString name_;
  CString description_;
  bool nameLeft_ = false;
  const bool showsImportOption_;
};

#pragma once

#include "kstx/dialog.h"

class InplaceSession;

// The window in which the user looks for text while he edits. It stays open beside the edit, and what was
// looked for last stands in it the next time.
class CFindReplaceDlg : public CKxUiDialog {
 public:
  explicit CFindReplaceDlg(InplaceSession& session);

  // Shows it, with what is selected as the text to find.
  void open();

 protected:
  void OnFindNext();
  void OnReplace();
  void OnReplaceAll();
  void OnFindTextChanged();
  void OnWildcards();
  void OnCancel() override;

  DECLARE_MESSAGE_MAP()

 private:
  unsigned options() const;
  // Takes over what is typed. A search for something else begins anew.
  bool takeTexts(bool withReplacement);

  InplaceSession& session_;
};

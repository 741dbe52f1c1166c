#pragma once

#include "dialogs/explained_dialog.h"
#include "dialogs/image_list_box.h"
#include "dialogs/length_field.h"
#include "kstx/controls.h"
#include "text/editor/options.h"

class TextEditorStack;

// The texts of a stack, how they stand, and what is stacked by itself.
class CStackDlg : public CExplainedDialog {
 public:
  // The position on the line (0 top, 1 centre, 2 bottom) is that of all stacks of the text.
  CStackDlg(TextEditorStack& stack, int& position, bool hasOtherStacks, InplaceOptions& options);

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnPosition();
  void OnAutoStack();

  DECLARE_MESSAGE_MAP()

 private:
  TextEditorStack& stack_;
  int& position_;
  const bool hasOtherStacks_;
  int shownPosition_;
  LengthField size_;
  InplaceOptions& options_;
  CImageListComboBox styles_, positions_;
  CKxUiComboBox sizes_;
};

#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "afx/rich_edit.h"
#include "kxbase/string.h"

class CVrFdUiFieldDialog;
class FieldNode;

// An expression with fields in it. Each field stands there as its value, shaded, and can only be selected,
// replaced or deleted as a whole.
class CFieldEditCtrl : public CRichEditCtrl {
 public:
  ~CFieldEditCtrl() override;

  // Whose children the fields are. They only grow in number: the expression names those that it needs.
  FieldNode* rootNode = nullptr;
  CVrFdUiFieldDialog* fieldDialog = nullptr;  // that the control stands in
  // The expression with a placeholder for each field; always what the control shows.
  KxString codeText;

  // Shows the code text.
  void loadText();
  // Puts a text in the place of the selection, as if it was typed.
  void insertText(const KxString& text) { ReplaceSel(text, TRUE); }

  BOOL PreTranslateMessage(MSG* message) override;

 protected:
  // --- commands
  void OnUndo() { moveThroughSteps(true); }
  void OnRedo() { moveThroughSteps(false); }
  void OnCut();
  void OnCopy() { Copy(); }
  void OnPaste();
  void OnDelete() { Clear(); }
  void OnSelectAll() { SetSel(0, -1); }
  void OnInsertField();
  void OnEditField();
  void OnUpdateField();
  void OnConvertFieldToText();

  void OnContextMenu(CWnd* window, CPoint point);
  BOOL OnSetCursor(CWnd* window, UINT area, UINT message);
  void OnLButtonUp(UINT flags, CPoint point);
  void OnLButtonDblClk(UINT flags, CPoint point);
  BOOL OnChanged();
  BOOL OnProtected(ENPROTECTED* notice, LRESULT* refuses);

  DECLARE_MESSAGE_MAP()

 private:
  // A field as it stands in the text.
  struct FieldRun {
    int start;
    int end;
    std::size_t child;  // of the root node
  };

  CHARRANGE selection() const;
  std::wstring shownText() const;  // with one character for each break
  // The field to which the character behind a place belongs.
  const FieldRun* findFieldRun(int position) const;
  // The number of the first that ends behind a place.
  std::size_t firstRunFrom(int position) const;
  // The field with which the selection begins; null without a selection.
  const FieldRun* selectedRun() const;
  void selectWholeRuns();

  void syncCodeText();
  bool convertTypedFieldCodes();
  std::unique_ptr<FieldNode> makeTypedField(std::wstring_view text, int start, int end) const;
  KxString valueOf(std::size_t child) const;
  // The new text is selected then. It stands for a child of the root node, or for itself.
  void replaceSelected(const KxString& text, std::optional<std::size_t> child);
  void showField(std::size_t child);
  void convertSelectionToText();
  // Lets the user choose a field, beginning with the given one, and shows it in the place of the selection.
  bool chooseField(std::unique_ptr<FieldNode> node);

  void moveThroughSteps(bool isUndo);
  bool passRun(int key);

  std::vector<FieldRun> runs_;       // in their order
  std::vector<std::size_t> marked_;  // the children by the marks on their characters, from 1 on
  bool isSelecting_ = false;         // with the keys
  int anchor_ = 0;                   // where that began
  bool isQuiet_ = false;             // while the control changes its text itself
  bool isMenuOpen_ = false;
};

#pragma once

#include "afx/rich_edit.h"
#include "text/editor/foreign_text.h"

// Never seen. One of its controls writes the selected text for other programs, the other one reads theirs.
class CPasteWnd final : public CWnd {
 public:
  explicit CPasteWnd(CWnd* owner);
  ~CPasteWnd() override;

  // Puts the selected text on the clipboard, as rich and as plain text. False when that didn't take it. The
  // mark of a dimension's value reads as the text given for it.
  bool copySelection(const TextEditor& model, const KxString& measurement);

  // What the clipboard holds, where characters of no format of their own look as given. The source is that of
  // its rich text, or empty.
  ForeignText readClipboard(const TextEditor& model, const TextEditorCharAttributes& look,
                            std::string_view richSource);
  // The text of a file, rich or plain; none when the file can't be read.
  std::optional<ForeignText> importFile(const KxString& path, const TextEditor& model,
                                        const TextEditorCharAttributes& look);

 private:
  void prepare(CRichEditCtrl& control, const TextEditorCharAttributes& look);
  ForeignText richEditToFragments(const TextEditor& model, const TextEditorCharAttributes& look,
                                  std::string_view richSource);

  CRichEditCtrl copyControl_;
  CRichEditCtrl pasteControl_;
  CHARFORMAT2W defaultFormat_;
};

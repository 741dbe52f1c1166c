#pragma once

#include "platform/controls/control.h"
#include "platform/controls/rich_text.h"

// Formatted text, which the clipboard and files get and give as rich or as plain text.
class RichEdit : public Control {
 public:
  explicit RichEdit(Window& window);

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override;
  std::wstring look() const override { return L"\"" + text_.text() + L"\""; }

 private:
  void select(const CHARRANGE& range);
  void replaceSelection(const RichText& with);
  void replaceSelection(std::wstring_view with);
  RichText plain(std::wstring_view text, const CHARFORMAT2W& format) const;
  const CHARFORMAT2W& typingFormat() const;
  DWORD getFormat(int scope, CHARFORMAT2W& format) const;
  void setFormat(int scope, const CHARFORMAT2W& format);
  LRESULT streamIn(int format, EDITSTREAM& stream);
  void copy() const;
  void paste();
  // With the breaks of paragraphs as others know them.
  std::wstring publicText(std::wstring_view text) const;

  RichText text_;
  CHARFORMAT2W default_;
  std::size_t start_ = 0;  // of the selection
  std::size_t end_ = 0;
  std::size_t limit_ = 32767;
  DWORD languageOptions_ = IMF_AUTOFONT;
};

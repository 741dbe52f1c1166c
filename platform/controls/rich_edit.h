#pragma once

#include <optional>
#include <vector>

#include "platform/controls/control.h"
#include "platform/controls/rich_text.h"

// Formatted text, which the clipboard and files get and give as rich or as plain text.
class RichEdit : public Control {
 public:
  explicit RichEdit(Window& window);

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override;
  // "!set ID text" types it in place of all, "!dblclick ID x y" and "!rclick ID" are done with the mouse.
  std::function<void()> action(std::wstring_view verb, const std::wstring& argument) override;
  // Text with a background of its own stands between « and ».
  std::wstring look() const override;

 private:
  // What one thing did to the text.
  struct Step {
    struct Edit {
      std::size_t from;
      RichText before, after;
    };
    UNDONAMEID name;
    CHARRANGE selection;  // before it
    std::vector<Edit> edits = {};
  };
  // What is going to change the text.
  struct Cause {
    UNDONAMEID name;
    UINT message;
    WPARAM wParam = 0;
    LPARAM lParam = 0;
    int reach = 0;  // to the character that goes when nothing is selected
  };

  std::optional<LRESULT> handleText(UINT message, WPARAM wParam, LPARAM lParam);
  std::optional<LRESULT> handleFormat(UINT message, WPARAM wParam, LPARAM lParam);
  std::optional<LRESULT> handleSelecting(UINT message, WPARAM wParam, LPARAM lParam);
  std::optional<LRESULT> handleEditing(UINT message, WPARAM wParam, LPARAM lParam);
  std::optional<LRESULT> handleSteps(UINT message);

  // --- selection
  std::size_t start() const { return std::min(anchor_, caret_); }
  std::size_t end() const { return std::max(anchor_, caret_); }
  bool hasSelection() const { return anchor_ != caret_; }
  CHARRANGE selection() const { return {static_cast<LONG>(anchor_), static_cast<LONG>(caret_)}; }
  void select(const CHARRANGE& range);
  void moveCaret(std::size_t to, bool selects);
  std::size_t placeAt(const POINT& point) const;
  std::size_t lineStart(std::size_t place) const;
  std::size_t lineEnd(std::size_t place) const;
  std::size_t placeBesideLine(int step) const;
  bool pressKey(int key);

  // --- text and formats
  RichText plain(std::wstring_view text, const CHARFORMAT2W& format) const;
  const CHARFORMAT2W& typingFormat() const;
  DWORD getFormat(int scope, CHARFORMAT2W& format) const;
  void setFormat(int scope, const CHARFORMAT2W& format);
  void setText(RichText text);
  LRESULT streamIn(int format, EDITSTREAM& stream);
  LRESULT getRange(const TEXTRANGEW& range) const;
  // With the breaks of paragraphs as others know them.
  std::wstring publicText(std::wstring_view text) const;

  // --- the user's and the owner's changes
  void type(wchar_t character);
  void copy() const;
  void paste(const Cause& cause, bool mayBeRich);
  // Asks the owner about protected text first. Null deletes the selection.
  void replaceSelection(const Cause& cause, const std::function<RichText()>& with = nullptr);
  bool mayChange(const Cause& cause);
  void put(std::size_t from, std::size_t end, const RichText& with);
  bool goBack();
  bool goForward();
  void tellOfChange();

  RichText text_;
  CHARFORMAT2W default_;
  std::optional<CHARFORMAT2W> chosen_;  // for what is typed next
  std::size_t anchor_ = 0;              // where the selection began
  std::size_t caret_ = 0;
  std::size_t limit_ = 32767;
  DWORD languageOptions_ = IMF_AUTOFONT;
  DWORD events_ = 0;
  bool isAsking_ = false;
  std::optional<Step> open_;
  std::vector<Step> done_, undone_;
};

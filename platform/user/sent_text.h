#pragma once

#include <deque>
#include <optional>
#include <string>
#include <string_view>

// What programs type for the user. Prompts take it before they ask him; nothing else does. Texts are taken in
// the order in which they were sent.
class SentText {
 public:
  // A line break ends a line, and so does the end of the text; none follows a text that ends with a blank.
  void add(std::wstring_view text, bool waitsForCommandPrompt = false);
  // In its turn, a cancel ends what runs then; at the command prompt it does nothing.
  void addCancel() { texts_.push_back({.text = {}, .isCancel = true}); }

  bool isCancelling() const { return !texts_.empty() && texts_.front().isCancel; }

  std::optional<std::wstring> takeLine(bool atCommandPrompt);
  // Gives back what the last taker left of its line; nothing when only the text's end followed.
  void keepRest(std::wstring_view rest);
  // Of the text that was begun.
  void dropRest();
  void clear();

 private:
  struct Text {
    std::wstring text;
    bool isCancel = false;
    bool waitsForCommandPrompt = false;
  };

  void dropCancels();

  std::deque<Text> texts_;
  bool isBegun_ = false;       // the first one
  bool endedByBreak_ = false;  // the line that was taken last
};

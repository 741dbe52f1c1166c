/*
 * Gives out queued texts line by line, shortening the front one as it goes. isBegun_ says that the
 * front text has already lost a part, which lets its rest be continued, extended or dropped.
 */
#include "platform/user/sent_text.h"

#include <algorithm>

void SentText::add(std::wstring_view text, bool waitsForCommandPrompt) {
  if (!text.empty())
    texts_.push_back({.text = std::wstring(text), .waitsForCommandPrompt = waitsForCommandPrompt});
}

void SentText::dropCancels() {
  while (isCancelling()) texts_.pop_front();
}

std::optional<std::wstring> SentText::takeLine(bool atCommandPrompt) {
  if (atCommandPrompt) dropCancels();
  if (texts_.empty() || isCancelling()) return std::nullopt;
  Text& next = texts_.front();
  // Only the first line of a text waits for the prompt; once begun, it goes on anywhere.
  if (next.waitsForCommandPrompt && !isBegun_ && !atCommandPrompt) return std::nullopt;
  const std::size_t end = std::min(next.text.find(L'\n'), next.text.size());
  const std::wstring line = next.text.substr(0, end);
  endedByBreak_ = end < next.text.size();
  next.text.erase(0, end + 1);
  isBegun_ = !next.text.empty();
  if (!isBegun_) texts_.pop_front();
  return line;
}

void SentText::keepRest(std::wstring_view rest) {
  if (rest.empty() && !endedByBreak_) return;
  // After the last line of a text that text is gone, so a new one has to hold the rest.
  if (!isBegun_) texts_.emplace_front();
  texts_.front().text.insert(0, std::wstring(rest) + (endedByBreak_ ? L"\n" : L""));
  isBegun_ = true;
}

void SentText::dropRest() {
  if (isBegun_) texts_.pop_front();
  isBegun_ = false;
}

void SentText::clear() {
  texts_.clear();
  isBegun_ = false;
}

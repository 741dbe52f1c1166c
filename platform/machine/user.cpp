/*
 * Translates between typed lines and steps, and hands the steps out: queued lines come first, then
 * those that the callback supplies. The end is noted when both have none.
 */
#include "platform/machine/user.h"

#include "text/characters.h"

Step Step::parse(std::wstring_view line) {
  if (line.empty()) return {L"enter", L""};
  if (line.front() != L'!') return {L"text", std::wstring(line)};
  line.remove_prefix(1);
  const std::size_t blank = line.find(L' ');
  if (blank == std::wstring_view::npos) return {std::wstring(line), L""};
  // The first blank parts the verb from the rest: "!click  OK" gives "click" and "OK".
  return {std::wstring(line.substr(0, blank)), std::wstring(text::trim(line.substr(blank)))};
}

std::wstring Step::line() const {
  if (verb == L"enter") return L"";
  if (verb == L"text") return argument;
  return L"!" + verb + (argument.empty() ? L"" : L" " + argument);
}

std::optional<Step> User::next() {
  ended_ = false;
  if (!lines_.empty()) {
    const Step step = Step::parse(lines_.front());
    lines_.pop_front();
    return step;
  }
  if (more)
    if (const auto line = more()) return Step::parse(*line);
  ended_ = true;
  return std::nullopt;
}

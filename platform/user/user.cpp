#include "platform/user/user.h"

#include <algorithm>
#include <utility>

#include "strings/characters.h"

Step Step::parse(std::wstring_view line) {
  if (!line.starts_with(L'!')) return typed(line);
  line.remove_prefix(1);
  const std::size_t blank = line.find(L' ');
  if (blank == std::wstring_view::npos) return {std::wstring(line), L""};
  return {std::wstring(line.substr(0, blank)), std::wstring(text::trim(line.substr(blank)))};
}

Step Step::typed(std::wstring_view line) {
  if (line.empty()) return {L"enter", L""};
  return {L"text", std::wstring(line)};
}

std::wstring Step::line() const {
  if (verb == L"enter") return L"";
  if (verb == L"text") return argument;
  return L"!" + verb + (argument.empty() ? L"" : L" " + argument);
}

std::optional<std::wstring> Lines::take() {
  if (rest) return std::exchange(rest, std::nullopt);
  if (all.empty()) return std::nullopt;
  std::wstring line = std::move(all.front());
  all.pop_front();
  return line;
}

void User::doesNext(std::wstring_view line) {
  putFirst_ = std::min(putFirst_, own_.all.size());
  own_.all.emplace(own_.all.begin() + static_cast<std::ptrdiff_t>(putFirst_++), line);
}

std::optional<Step> User::next(bool takesScript) {
  lastByScript_ = false;
  ended_ = hasLeft && hasLeft();
  if (ended_) {
    script.reset();
    own_ = {};
    return std::nullopt;
  }
  if (hasInterrupted && hasInterrupted()) {
    script.reset();
    dropRest();
    return Step{L"esc", L""};
  }
  if (takesScript && script) {
    if (const auto line = script->take()) {
      lastByScript_ = true;
      Step step = Step::typed(*line);
      step.byScript = true;
      return step;
    }
    script.reset();
  }
  if (!own_.rest && putFirst_ > 0) --putFirst_;
  if (const auto line = own_.take()) return Step::parse(*line);
  if (more)
    if (const auto line = more()) return Step::parse(*line);
  ended_ = true;
  return std::nullopt;
}

void User::keepRest(std::wstring_view rest) { (lastByScript_ && script ? *script : own_).rest = rest; }

void User::dropRest() {
  own_.rest.reset();
  if (script) script->rest.reset();
}

bool User::breaks() {
  if (hasInterrupted && hasInterrupted()) return true;
  if (own_.rest || own_.all.empty() || own_.all.front() != L"!esc") return false;
  own_.all.pop_front();
  if (putFirst_ > 0) --putFirst_;
  return true;
}

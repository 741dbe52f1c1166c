#include "platform/user/user.h"

#include <utility>

#include "platform/user/step_names.h"
#include "strings/characters.h"

Step Step::parse(std::wstring_view line) {
  if (!line.starts_with(L'!')) return typed(line);
  const std::wstring written(line);
  line.remove_prefix(1);
  const std::size_t blank = line.find(L' ');
  const std::wstring verb(line.substr(0, blank));
  const std::wstring_view argument = blank == line.npos ? L"" : line.substr(blank + 1);
  const bool isExact = verb == L"type" || verb == L"paste" || verb == L"text";
  Step step{verb, std::wstring(isExact ? argument : text::trim(argument))};
  step.written = written;
  return step;
}

Step Step::typed(std::wstring_view line) {
  if (line.empty()) return {L"enter", L""};
  return {L"text", std::wstring(line)};
}

std::wstring Step::line() const {
  if (verb == L"enter" && argument.empty()) return L"";
  if (verb == L"text") return argument;
  return L"!" + verb + (argument.empty() ? L"" : L" " + argument);
}

Step Step::asText() const { return typed(written.empty() ? line() : written); }

bool Step::isKnown() const { return isStep(verb, argument); }

bool Step::isComment() const { return verb == L"text" && beginsLine && argument.starts_with(L';'); }

std::optional<std::wstring> Lines::take() {
  if (rest) return last_ = std::exchange(rest, std::nullopt);
  if (all.empty()) return std::nullopt;
  last_ = std::move(all.front());
  all.pop_front();
  if (takenSince_) takenSince_->push_back(*last_);
  return last_;
}

void Lines::beginCommand() {
  restAtCommand_ = rest;
  takenSince_.emplace();
}

void Lines::goBackToCommand() {
  if (takenSince_) all.insert(all.begin(), takenSince_->begin(), takenSince_->end());
  takenSince_.reset();
  rest = restAtCommand_;
}

void Lines::giveBack() { rest = std::exchange(last_, std::nullopt); }

std::optional<Step> User::next(Takes takes) {
  last_ = Source::Own;
  ended_ = hasLeft && hasLeft();
  if (ended_) {
    script.reset();
    sent.clear();
    own_ = {};
    return std::nullopt;
  }
  if (hasInterrupted && hasInterrupted()) {
    script.reset();
    sent.clear();
    dropRest();
    return Step{L"esc", L""};
  }
  if (takes != Takes::OwnSteps && script) {
    const bool beginsLine = !script->rest;
    if (takes == Takes::Commands) script->beginCommand();
    if (const auto line = script->take()) {
      last_ = Source::Script;
      Step step = Step::typed(*line);
      step.byScript = true;
      step.beginsLine = beginsLine;
      return step;
    }
    script.reset();
  }
  if (takes != Takes::OwnSteps && !own_.rest)
    if (const auto line = sent.takeLine(takes == Takes::Commands)) {
      last_ = Source::Sent;
      return Step::typed(*line);
    }
  const bool beginsLine = !own_.rest;
  auto line = own_.take();
  if (!line && more) line = more();
  if (line) {
    Step step = Step::parse(*line);
    step.beginsLine = beginsLine;
    return step;
  }
  ended_ = true;
  return std::nullopt;
}

void User::keepRest(std::wstring_view rest) {
  if (last_ == Source::Sent) return sent.keepRest(rest);
  (last_ == Source::Script && script ? *script : own_).rest = rest;
}

void User::dropRest() {
  own_.rest.reset();
  sent.dropRest();
  if (script) script->rest.reset();
}

bool User::stop() {
  sent.clear();
  const Lines dropped = std::exchange(own_, {});
  return dropped.rest || !dropped.all.empty();
}

bool User::breaks() {
  if (hasInterrupted && hasInterrupted()) return true;
  if (own_.rest || own_.all.empty() || own_.all.front() != L"!esc") return false;
  own_.all.pop_front();
  return true;
}

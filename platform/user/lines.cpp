/*
 * Hands out lines one at a time and can undo that, by the last one or back to the start of a
 * command. Each take() notes what the two ways back need.
 */
#include "platform/user/lines.h"

#include <algorithm>
#include <utility>

#include "platform/user/step.h"
#include "strings/characters.h"

bool saysSomething(std::wstring_view line) {
  constexpr std::wstring_view kBlanks = L" \u3000\t\r";
  const std::wstring_view said = text::trim(line, kBlanks);
  return !said.starts_with(L';') && !Step::parse(said).isEnter();
}

std::optional<std::wstring> Lines::take() {
  wasRest_ = rest.has_value();
  if (wasRest_) return last_ = std::exchange(rest, std::nullopt);
  if (all.empty()) return std::nullopt;
  last_ = std::move(all.front());
  all.pop_front();
  // Whole lines only; the rest of a line is kept apart in restAtCommand_.
  if (takenSince_) takenSince_->push_back(*last_);
  return last_;
}

bool Lines::hasWork(const std::function<bool(std::wstring_view line)>& isWork) const {
  return (rest && isWork(*rest)) || std::any_of(all.begin(), all.end(), isWork);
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

void Lines::giveBack() {
  if (!last_) return;
  // A whole line returns to the front of the queue, so the part of it still in rest must go, or it
  // would be done twice.
  rest = wasRest_ ? last_ : std::nullopt;
  if (!wasRest_) all.push_front(*last_);
  if (!wasRest_ && takenSince_) takenSince_->pop_back();
  last_.reset();
}

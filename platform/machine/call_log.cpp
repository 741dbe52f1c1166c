/*
 * Hands out the answers set for a call in their order, and counts the calls written down under a
 * name, all under one lock.
 */
#include "platform/machine/call_log.h"

#include <algorithm>

long long CallLog::answer(std::wstring_view name, long long otherwise) {
  const std::lock_guard lock(lock_);
  const auto found = answers_.find(name);
  if (found == answers_.end()) return otherwise;
  const long long next = found->second.front();
  // The last answer is never removed, so front() always finds one. With 1 and 2 set, the calls get
  // 1, 2, 2 and so on.
  if (found->second.size() > 1) found->second.pop_front();
  return next;
}

void CallLog::setAnswer(std::wstring_view name, long long answer) {
  const std::lock_guard lock(lock_);
  answers_[std::wstring(name)].push_back(answer);
}

std::size_t CallLog::count(std::wstring_view name) const {
  // The parenthesis ends the name, so a longer name with the same start isn't counted.
  const std::wstring start = std::wstring(name) + L"(";
  const std::lock_guard lock(lock_);
  return static_cast<std::size_t>(std::count_if(calls_.begin(), calls_.end(),
                                                [&](const std::wstring& c) { return c.starts_with(start); }));
}

void CallLog::clear() {
  const std::lock_guard lock(lock_);
  // The answers that were set stay.
  calls_.clear();
}

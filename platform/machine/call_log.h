#pragma once

#include <deque>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "strings/format.h"

// Calls whose only effect lies outside this process, written down; what they answer can be set beforehand.
// Every thread may write; what was written is read while no other thread does. Of a long day only the last
// ones stay.
class CallLog {
 public:
  static constexpr int kMost = 10'000;

  // Writes "name(arguments)" down, the arguments formatted.
  template <typename... Args>
  void add(std::wstring_view name, std::wstring_view format = L"", const Args&... arguments) {
    std::wstring call = std::wstring(name) + L"(" + text::format(format, arguments...) + L")";
    const std::lock_guard lock(lock_);
    if (calls_.size() == kMost) calls_.erase(calls_.begin(), calls_.begin() + kMost / 2);
    calls_.push_back(std::move(call));
  }

  // The next answer set for the call, or what it gives without one. The last answer set stays.
  long long answer(std::wstring_view name, long long otherwise);
  void setAnswer(std::wstring_view name, long long answer);

  const std::vector<std::wstring>& calls() const { return calls_; }
  std::size_t count(std::wstring_view name) const;
  void clear();

 private:
  mutable std::mutex lock_;
  std::vector<std::wstring> calls_;
  std::map<std::wstring, std::deque<long long>, std::less<>> answers_;
};

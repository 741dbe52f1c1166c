#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// What must never happen and was seen all the same: a wait that nobody answered, an object left open.
class Faults {
 public:
  void add(std::wstring_view text);

  const std::vector<std::wstring>& all() const { return faults_; }
  // Takes the first fault that holds the text off the list, when it was expected.
  bool take(std::wstring_view part);

  std::function<void(const std::wstring&)> listener;

 private:
  std::vector<std::wstring> faults_;
};

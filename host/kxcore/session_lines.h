#pragma once

#include <string>
#include <string_view>

// What was typed and answered last on the command line.
class SessionLines {
 public:
  void add(std::wstring_view text);
  const std::wstring& all() const { return all_; }

 private:
  static constexpr std::size_t kMost = 200'000;  // characters, which are some thousand lines

  std::wstring all_;
};

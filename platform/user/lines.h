#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Whether a line is more than a comment or an Enter.
bool saysSomething(std::wstring_view line);

// Lines still to be done. The rest of a line of which the first word was taken comes before them.
struct Lines {
  std::optional<std::wstring> rest;
  std::deque<std::wstring> all;
  bool hasFailed = false;  // so that its file may have been mended before it goes on

  std::optional<std::wstring> take();
  // Whether any of them says something, or what is asked for.
  bool hasWork(const std::function<bool(std::wstring_view line)>& isWork = saysSomething) const;
  // What is taken from now on belongs to the next command, which can be begun again.
  void beginCommand();
  void goBackToCommand();
  // What was taken last is there again, with what followed it on its line.
  void giveBack();

 private:
  std::optional<std::wstring> restAtCommand_;
  std::optional<std::vector<std::wstring>> takenSince_;  // whole lines; none where no command was begun
  std::optional<std::wstring> last_;
  bool wasRest_ = false;  // that
};

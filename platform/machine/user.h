#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// One thing that the user does. The verb "text" types a line, "enter" an empty one; every other verb is
// written
// "!verb argument".
struct Step {
  std::wstring verb;
  std::wstring argument;

  static Step parse(std::wstring_view line);
  std::wstring line() const;
};

// The one ordered input that everything that waits takes its next step from.
class User {
 public:
  void does(std::wstring_view line) { lines_.emplace_back(line); }
  // Comes before all that is still to be done.
  void doesFirst(std::wstring_view line) { lines_.emplace_front(line); }
  std::optional<Step> next();
  // Whether the input has come to its end.
  bool ended() const { return ended_; }

  // Whether a step that doesn't fit is only refused, as for a person who types, instead of cancelling what
  // waits.
  bool mayTryAgain = false;

  // Asked for a further line when none is left; answers none at the end of the input.
  std::function<std::optional<std::wstring>()> more;

 private:
  std::deque<std::wstring> lines_;
  bool ended_ = false;
};

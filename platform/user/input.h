#pragma once

#include <bitset>
#include <deque>
#include <optional>
#include <string>

#include "platform/user/user.h"
#include "win/keys.h"

class Machine;

// Keyboard and mouse. An event turns into a message only when its turn comes, for whoever has the capture or
// the focus then.
class Input {
 public:
  explicit Input(Machine& machine) : machine_(machine) {}

  // Takes "!key ctrl+HOME", "!keydown shift", "!press 10 20" and their like; answers false to any other step.
  bool take(const Step& step);
  // A key pressed and released.
  void key(int code);

  std::optional<MSG> first() const;
  void removeFirst();

  bool isDown(int code) const { return down_[static_cast<std::size_t>(code & 255)]; }
  POINT cursor() const { return cursor_; }

 private:
  struct Event {
    UINT message;
    int code;      // of the key; for the wheel, how far it turned
    POINT cursor;  // on the screen
  };
  using Keys = std::bitset<256>;

  bool mouse(std::wstring_view verb, std::wstring_view where);
  HWND target(const Event& event) const;
  static void apply(const Event& event, Keys& down);

  Machine& machine_;
  std::deque<Event> events_;
  Keys down_;
  POINT cursor_;
};

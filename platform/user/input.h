#pragma once

#include <bitset>
#include <deque>
#include <functional>
#include <optional>
#include <string>

#include "platform/user/user.h"
#include "win/keys.h"

class Machine;

// Keyboard and mouse. An event turns into a message only when its turn comes: one of the mouse for the window
// that has captured it or is under it then, one of the keyboard for the window with the focus.
class Input {
 public:
  explicit Input(Machine& machine) : machine_(machine) {}

  // Takes "!key ctrl+HOME", "!keydown shift", "!type text", "!press 10 20", "!drag 10 20 30 40" and their
  // like; answers false to any other step.
  bool take(const Step& step);
  // Takes what a user does at the keyboard alone: a line that he types, Enter or Esc.
  bool takeTyped(const Step& step);
  // The left button pressed and released at a point of the screen.
  void click(const POINT& at);
  // A key pressed and released.
  void key(int code);
  // The keys that give the text. A character that is on no key comes with one that stands for all of them.
  void type(std::wstring_view text);

  // Has the window told once the mouse has rested over it for so long.
  void awaitRest(HWND window, std::int64_t milliseconds);
  std::optional<MSG> rest() const;
  void forgetRest() { resting_.reset(); }

  std::size_t waiting() const { return events_.size(); }
  std::optional<MSG> first();
  void removeFirst();
  // The first of them all that is wanted, as it will come.
  std::optional<MSG> look(const std::function<bool(const MSG& message)>& isWanted) const;

  bool isDown(int code) const { return down_[static_cast<std::size_t>(code & 255)]; }
  POINT cursor() const { return cursor_; }
  // Where "300 200" lies, in pixels of the view, or "40,12", a point of what it shows; takes the words off
  // the text. None when it isn't there.
  std::optional<POINT> takePlace(std::wstring_view& where) const;
  std::function<std::optional<POINT>(std::wstring_view point)> pixelOf;  // of what the view shows

  // Where a click lies that the user does in a control by its name.
  void putCursor(const POINT& at) { cursor_ = at; }

 private:
  struct Event {
    UINT message;
    int code;      // of the key, or the character; for the wheel, how far it turned
    POINT cursor;  // on the screen
    bool isSecondClick = false;
  };
  using Keys = std::bitset<256>;

  bool mouse(std::wstring_view verb, std::wstring_view where);
  POINT lastCursor() const;  // where the events leave it
  void push(UINT message, int code = 0, bool isSecondClick = false);
  void moveTo(const POINT& at);
  HWND target(const Event& event) const;
  // With the keys that are down then.
  MSG messageOf(const Event& event, HWND window, const Keys& down) const;
  static void apply(const Event& event, Keys& down);

  Machine& machine_;
  std::deque<Event> events_;
  Keys down_;
  POINT cursor_;
  HWND clicked_ = nullptr;  // where a double click goes, whatever opens above it meanwhile
  struct Resting {
    HWND window;
    std::int64_t due;
  };
  std::optional<Resting> resting_;
};

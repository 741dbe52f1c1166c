#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/machine/windows.h"
#include "platform/user/user.h"

// What a window of one of the system's own classes is beyond any window.
class Control {
 public:
  explicit Control(Window& window) : window_(window) {}
  virtual ~Control();

  virtual LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam);
  // What the user's step does to the control; none when it can't be done.
  virtual std::function<void()> action(std::wstring_view verb, const std::wstring& argument);
  // What the user sees.
  virtual std::wstring look() const;

 protected:
  void notify(UINT code);

  Window& window_;
};

std::shared_ptr<Control> makeButton(Window& window);
std::shared_ptr<Control> makeEdit(Window& window);
std::shared_ptr<Control> makeListBox(Window& window);

// The radio buttons of which one at a time is checked: from a control that starts a group to the next such.
std::vector<HWND> radioGroup(HWND member);

// None when the class is none of the system's own.
std::shared_ptr<Control> makeControl(Window& window);

#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/machine/windows.h"
#include "platform/user/user.h"
#include "win/controls.h"
#include "win/keys.h"
#include "win/painting.h"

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
  // Whether the user sees other controls in it.
  virtual bool holdsControls() const { return false; }

 protected:
  virtual void paint(HDC context);
  // The message in which its parent is asked for its colours; 0 for a control that has its own.
  virtual UINT colorMessage() const { return WM_CTLCOLORSTATIC; }
  void redraw() { InvalidateRect(window_.handle, nullptr, TRUE); }
  // Lets the parent draw an entry, or the whole control.
  void drawByOwner(DRAWITEMSTRUCT item) const;

  // In a WM_COMMAND, and in a WM_NOTIFY with whatever the header begins.
  void notify(UINT code);
  LRESULT notify(NMHDR& header, UINT code);

  Window& window_;
};

// How far a key moves the selection of a list.
constexpr int stepOf(WPARAM key) { return (key == VK_DOWN) - (key == VK_UP); }

// The control of a window that must have one of this kind. Otherwise that is a fault, and then one that
// nobody sees.
template <typename T>
T& controlBehind(HWND handle);

std::shared_ptr<Control> makeButton(Window& window);
std::shared_ptr<Control> makeComboBox(Window& window);
std::shared_ptr<Control> makeEdit(Window& window);
std::shared_ptr<Control> makeListBox(Window& window);

// The radio buttons of which one at a time is checked: from a control that starts a group to the next such.
std::vector<HWND> radioGroup(HWND member);

// None when the class is none of the system's own.
std::shared_ptr<Control> makeControl(Window& window);

std::shared_ptr<Control> findControl(HWND handle);
void reportMissingControl();

template <typename T>
T& controlBehind(HWND handle) {
  const auto control = findControl(handle);
  if (const auto found = dynamic_cast<T*>(control.get())) return *found;
  reportMissingControl();
  static Window noWindow;
  static std::unique_ptr<T> unseen;
  unseen = std::make_unique<T>(noWindow);
  return *unseen;
}

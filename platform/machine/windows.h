#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "win/cursor.h"
#include "win/gdi.h"
#include "win/window.h"

class Control;
class CWnd;

// What a window does before anyone else is asked: as a control of the system's own, or as a plain window.
LRESULT classProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

// The window itself or, for a child, the one that all around it stands in.
HWND topLevelOf(HWND window);

constexpr DWORD kThisProcess = 1000;

struct Window {
  HWND handle = nullptr;
  HWND parent = nullptr;            // the owner of a window that is no child
  std::vector<HWND> children = {};  // and owned windows, the front one first; also the order of Tab
  DWORD style = 0;
  DWORD extendedStyle = 0;
  int id = 0;
  std::wstring text = {};
  RECT place = {};  // within the parent, or on the screen for a window that is no child
  std::wstring className = {};
  WNDPROC procedure = classProcedure;
  std::shared_ptr<Control> control = {};
  CWnd* object = nullptr;                // the class library's object for the window
  std::shared_ptr<HDC__> picture = {};   // what was painted last
  HFONT font = nullptr;                  // the one it was given
  std::shared_ptr<CWnd> temporary = {};  // the one lent out while it has none of its own
  bool isSeen = false;                   // whether the user was shown what it looks like
  bool isGoing = false;
  DWORD process = kThisProcess;
};

// All windows. They are state and messages; nothing is drawn.
class Windows {
 public:
  // The number given is the next free one; the parent learns of its new child.
  HWND create(Window window);
  // A window that is destroyed while it handles a message lives on for whoever still holds it.
  std::shared_ptr<Window> find(HWND window) const;
  void forget(HWND window);
  // What handles its messages from now on may belong to another program than the one that made it.
  void takeOver(const Window& window);
  // Those that are no children, the front one first.
  std::vector<HWND> topLevel() const;
  // The one that the mouse is over at a point of the screen: in front, visible and enabled.
  HWND at(const POINT& point) const;

  HWND main = nullptr;   // where input goes when no window has the focus
  HWND stage = nullptr;  // from whose corner the user counts when he points; the main one without it
  HWND focus = nullptr;
  HWND capture = nullptr;
  HCURSOR cursor = nullptr;
  std::set<HWND> unpainted;  // since something about them has changed
  MSG current;               // the message that a class library's object handles

 private:
  HWND within(const Window& window, const POINT& point) const;

  std::map<HWND, std::shared_ptr<Window>> windows_;
  std::uintptr_t lastHandle_ = 0x10000;
};

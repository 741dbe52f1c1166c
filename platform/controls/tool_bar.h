#pragma once

#include "platform/controls/control.h"
#include "win/tool_bar.h"

class ToolBar : public Control {
 public:
  struct Button : TBBUTTON {
    std::wstring text = {};
  };

  using Control::Control;

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override;
  std::wstring look() const override;
  bool holdsControls() const override { return true; }

  Button* find(UINT id);
  std::wstring tipOf(const Button& button);
  RECT placeOf(std::size_t index) const;

  std::vector<Button> buttons;
  SIZE buttonSize{23, 22};

 private:
  void press(const POINT& at);
  void release(const POINT& at);
  void check(Button& button);
  std::size_t indexAt(const POINT& at) const;

  std::size_t pressed_ = 0;
};

// What "click", "open" or "tip" does to a button of one of a window's toolbars; none when there is no such
// button.
std::function<void()> toolBarAction(HWND window, std::wstring_view verb, int id);

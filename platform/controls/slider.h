#pragma once

#include "platform/controls/control.h"

// A number that the user moves within a range.
class Slider : public Control {
 public:
  using Control::Control;

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override;
  std::function<void()> action(std::wstring_view verb, const std::wstring& argument) override;
  std::wstring look() const override;

  virtual void setPosition(int to);

  int lowest = 0;
  int highest = 100;
  int position = 0;
  int step = 1;

 protected:
  // As the user does it: the parent learns of it in a scroll message.
  virtual void moveTo(int to, UINT scrollMessage);

 private:
  virtual UINT scrollMessage() const;
};

// Two arrows that change a number, and often the text of the edit beside them.
class SpinButton : public Slider {
 public:
  using Slider::Slider;

  std::function<void()> action(std::wstring_view verb, const std::wstring& argument) override;

  void setPosition(int to) override;
  int currentPosition() const;

  HWND buddy = nullptr;

 protected:
  void moveTo(int to, UINT scrollMessage) override;

 private:
  UINT scrollMessage() const override;
};

#pragma once

#include <span>

#include "afx/common_controls.h"

// What the user reads about a control.
struct ControlTip {
  int control;
  std::uint32_t message;
  const wchar_t* text;
};

// The tips for the controls of a window, which must relay its messages.
class ControlTips {
 public:
  void explain(CWnd& window, std::span<const ControlTip> tips);
  void explain(CWnd& control, const wchar_t* text) { tips_.UpdateTipText(text, &control); }
  void relay(MSG* message);

 private:
  CToolTipCtrl tips_;
};

// A dialog, or a page of one, whose controls are explained.
template <typename Dialog>
class Explained : public Dialog {
 public:
  using Dialog::Dialog;

  BOOL PreTranslateMessage(MSG* message) override {
    tips_.relay(message);
    return Dialog::PreTranslateMessage(message);
  }

 protected:
  void explainControls(std::span<const ControlTip> tips) { tips_.explain(*this, tips); }
  // Otherwise than before.
  void explainControl(CWnd& control, const wchar_t* text) { tips_.explain(control, text); }

 private:
  ControlTips tips_;
};

#include "platform/dialogs/template.h"

#include "platform/machine/machine.h"
#include "win/controls.h"

namespace {

struct Kind {
  const wchar_t* className;
  DWORD style;
};

Kind kindOf(ControlKind kind) {
  switch (kind) {
    case ControlKind::Label:
      return {L"Static", 0};
    case ControlKind::Edit:
      return {L"Edit", WS_TABSTOP};
    case ControlKind::Push:
      return {L"Button", WS_TABSTOP | BS_PUSHBUTTON};
    case ControlKind::DefaultPush:
      return {L"Button", WS_TABSTOP | BS_DEFPUSHBUTTON};
    case ControlKind::Check:
      return {L"Button", WS_TABSTOP | BS_AUTOCHECKBOX};
    case ControlKind::Radio:
      return {L"Button", WS_TABSTOP | BS_AUTORADIOBUTTON};
    case ControlKind::Group:
      return {L"Button", BS_GROUPBOX};
    case ControlKind::List:
      return {L"ListBox", WS_TABSTOP | LBS_NOTIFY};
  }
  return {};
}

// One below the other.
RECT placeOfLine(int line) {
  constexpr int kMargin = 7, kWidth = 200, kHeight = 14, kStep = 20;
  return {kMargin, kMargin + line * kStep, kMargin + kWidth, kMargin + line * kStep + kHeight};
}

}  // namespace

void addControls(HWND dialog, const DialogTemplate& from) {
  int line = 0;
  for (const ControlLine& control : from.controls) {
    const Kind kind = kindOf(control.kind);
    Machine::current().windows.create({.parent = dialog,
                                       .style = (WS_CHILD | WS_VISIBLE | kind.style) ^ control.style,
                                       .id = control.id,
                                       .text = control.text,
                                       .place = placeOfLine(line++),
                                       .className = kind.className});
  }
}

#pragma once

#include <vector>

#include "platform/machine/transcript.h"
#include "win/window.h"

enum class ControlKind {
  Label,
  Picture,  // that can be clicked
  Edit,
  Push,
  DefaultPush,
  CommandLink,
  Check,
  Radio,
  Group,
  List,    // a plain list box
  Choice,  // a list that drops down
  TypeIn,  // the same where other texts may be typed
  Rows,    // a list with columns, where several rows may be selected
  Tree,
  Tabs,
  Slider,
  Spin,
  RichEdit,  // text with formats
};

constexpr int kNoId = -1;  // of a control that nobody asks for

struct ControlLine {
  int id;
  ControlKind kind;
  const wchar_t* text = L"";
  DWORD style = 0;  // the styles in which it differs from its kind: WS_VISIBLE makes it a hidden one
  RECT place = {};  // below the control before it when none is given
};

// A dialog as a table, a line a control in the order of Tab.
struct DialogTemplate {
  const wchar_t* caption = L"";
  std::vector<ControlLine> controls = {};
  Channel channel = Channel::Dialog;  // where the user sees it
  DWORD style = WS_VISIBLE;           // WS_CHILD for a page inside a dialog
};

// What the system writes on a button with one of its own ids.
const wchar_t* buttonText(int id);

constexpr const wchar_t* kDialogClass = L"#32770";

// Makes the controls and gives the dialog room for them.
void addControls(HWND dialog, const DialogTemplate& from);

// Puts a window into the order of Tab after another child of its parent.
void placeBehind(HWND window, HWND sibling);

// The outermost dialog around a page; a dialog that is in no other is its own.
HWND wholeDialog(HWND dialog);

// The controls of a dialog, and in the place of each page the controls of that, in the order of Tab.
std::vector<HWND> controlsOf(HWND dialog);
// One that is visible when several pages have the same number.
HWND controlOf(HWND dialog, int id);

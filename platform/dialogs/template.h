#pragma once

#include <vector>

#include "platform/machine/transcript.h"
#include "win/window.h"

enum class ControlKind { Label, Edit, Push, DefaultPush, Check, Radio, Group, List };

constexpr int kNoId = -1;  // of a control that nobody asks for

struct ControlLine {
  int id;
  ControlKind kind;
  const wchar_t* text = L"";
  DWORD style = 0;  // the styles in which it differs from its kind: WS_VISIBLE makes it a hidden one
};

// A dialog as a table, a line a control in the order of Tab.
struct DialogTemplate {
  const wchar_t* caption = L"";
  std::vector<ControlLine> controls = {};
  Channel channel = Channel::Dialog;  // where the user sees it
};

void addControls(HWND dialog, const DialogTemplate& from);

#pragma once

#include "win/messages.h"

constexpr BYTE FVIRTKEY = 0x01;  // the key is a key, not a character
constexpr BYTE FSHIFT = 0x04;
constexpr BYTE FCONTROL = 0x08;
constexpr BYTE FALT = 0x10;

struct ACCEL {
  BYTE fVirt;
  WORD key;
  WORD cmd;
};

struct HACCEL__;
using HACCEL = HACCEL__*;

HACCEL LoadAcceleratorsW(HINSTANCE module, UINT id);
BOOL DestroyAcceleratorTable(HACCEL table);
// Sends the window the command of a key that the table holds.
int TranslateAcceleratorW(HWND window, HACCEL table, MSG* message);

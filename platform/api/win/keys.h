/*
 * Gives numbers to keys and mouse buttons and asks for their present state. The VK_ values are
 * codes for one key each, as GetKeyState takes them.
 */
#pragma once

#include "win/messages.h"

constexpr int VK_LBUTTON = 0x01;
constexpr int VK_RBUTTON = 0x02;
constexpr int VK_MBUTTON = 0x04;
constexpr int VK_BACK = 0x08;
constexpr int VK_TAB = 0x09;
constexpr int VK_RETURN = 0x0D;
constexpr int VK_SHIFT = 0x10;
constexpr int VK_CONTROL = 0x11;
constexpr int VK_MENU = 0x12;
constexpr int VK_ESCAPE = 0x1B;
constexpr int VK_SPACE = 0x20;
constexpr int VK_PRIOR = 0x21;
constexpr int VK_NEXT = 0x22;
constexpr int VK_END = 0x23;
constexpr int VK_HOME = 0x24;
constexpr int VK_LEFT = 0x25;
constexpr int VK_UP = 0x26;
constexpr int VK_RIGHT = 0x27;
constexpr int VK_DOWN = 0x28;
constexpr int VK_INSERT = 0x2D;
constexpr int VK_DELETE = 0x2E;
constexpr int VK_NUMPAD0 = 0x60;
constexpr int VK_NUMPAD9 = 0x69;
constexpr int VK_F1 = 0x70;
constexpr int VK_F2 = 0x71;

// Bits that a mouse message can carry together, unlike the VK_ codes: 0x04 is MK_SHIFT here but
// VK_MBUTTON there, so one set can't stand in for the other.
constexpr WPARAM MK_LBUTTON = 0x01;
constexpr WPARAM MK_RBUTTON = 0x02;
constexpr WPARAM MK_SHIFT = 0x04;
constexpr WPARAM MK_CONTROL = 0x08;
constexpr WPARAM MK_MBUTTON = 0x10;
// One notch of the wheel.
constexpr int WHEEL_DELTA = 120;

// Negative while the key or mouse button is held.
std::int16_t GetKeyState(int key);
std::int16_t GetAsyncKeyState(int key);
BOOL GetCursorPos(POINT* point);

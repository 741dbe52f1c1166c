#pragma once

#include <tuple>
#include <type_traits>

#include "afx/geometry.h"
#include "win/controls.h"
#include "win/drop_files.h"
#include "win/messages.h"

class CWnd;
using CScrollBar = CWnd;  // whatever scrolls: a slider or a spin button too
CWnd* afxWindow(HWND window);

// A message on its way to its handler.
struct AfxMessage {
  UINT message;
  WPARAM wParam = 0;
  LPARAM lParam = 0;
  LRESULT result = 0;
};

// What a handler is given of a message follows from the types of its parameters.
template <typename... Parameters>
struct AfxParameters {};

inline std::tuple<> afxDecode(AfxParameters<>, AfxMessage&) { return {}; }

// A number or a handle. A pointer to a structure comes in the second parameter.
template <typename T>
std::tuple<T> afxDecode(AfxParameters<T>, AfxMessage& m) {
  if constexpr (std::is_pointer_v<T>)
    return reinterpret_cast<T>(m.lParam);
  else
    return static_cast<T>(m.wParam);
}

inline std::tuple<WPARAM, LPARAM> afxDecode(AfxParameters<WPARAM, LPARAM>, AfxMessage& m) {
  return {m.wParam, m.lParam};
}

inline std::tuple<CWnd*> afxDecode(AfxParameters<CWnd*>, AfxMessage& m) {  // focus
  return afxWindow(reinterpret_cast<HWND>(m.wParam));
}

inline CPoint afxPoint(const AfxMessage& m) { return {GET_X_LPARAM(m.lParam), GET_Y_LPARAM(m.lParam)}; }

inline std::tuple<CPoint> afxDecode(AfxParameters<CPoint>, AfxMessage& m) { return afxPoint(m); }

inline std::tuple<UINT, CPoint> afxDecode(AfxParameters<UINT, CPoint>, AfxMessage& m) {  // mouse
  return {static_cast<UINT>(m.wParam), afxPoint(m)};
}

inline std::tuple<UINT, short, CPoint> afxDecode(AfxParameters<UINT, short, CPoint>,
                                                 AfxMessage& m) {  // wheel
  return {LOWORD(m.wParam), static_cast<short>(HIWORD(m.wParam)), afxPoint(m)};
}

inline std::tuple<CWnd*, CPoint> afxDecode(AfxParameters<CWnd*, CPoint>, AfxMessage& m) {  // context menu
  return {afxWindow(reinterpret_cast<HWND>(m.wParam)), afxPoint(m)};
}

inline std::tuple<UINT, int, int> afxDecode(AfxParameters<UINT, int, int>, AfxMessage& m) {  // size
  return {static_cast<UINT>(m.wParam), afxPoint(m).x, afxPoint(m).y};
}

inline std::tuple<int, int> afxDecode(AfxParameters<int, int>, AfxMessage& m) {  // place
  return {afxPoint(m).x, afxPoint(m).y};
}

inline std::tuple<UINT, UINT, UINT> afxDecode(AfxParameters<UINT, UINT, UINT>, AfxMessage& m) {  // key
  const auto state = static_cast<WPARAM>(m.lParam);
  return {static_cast<UINT>(m.wParam), LOWORD(state), HIWORD(state)};
}

inline std::tuple<UINT, UINT, CScrollBar*> afxDecode(AfxParameters<UINT, UINT, CScrollBar*>, AfxMessage& m) {
  return {LOWORD(m.wParam), HIWORD(m.wParam), afxWindow(reinterpret_cast<HWND>(m.lParam))};
}

inline std::tuple<HDROP> afxDecode(AfxParameters<HDROP>, AfxMessage& m) {  // dropped files
  return reinterpret_cast<HDROP>(m.wParam);
}

inline std::tuple<CWnd*, UINT, UINT> afxDecode(AfxParameters<CWnd*, UINT, UINT>, AfxMessage& m) {  // cursor
  const auto state = static_cast<WPARAM>(m.lParam);
  return {afxWindow(reinterpret_cast<HWND>(m.wParam)), LOWORD(state), HIWORD(state)};
}

// What a control tells of itself, and what the handler answers to it.
template <typename Notice>
std::tuple<Notice*, LRESULT*> afxDecode(AfxParameters<Notice*, LRESULT*>, AfxMessage& m) {
  return {reinterpret_cast<Notice*>(m.lParam), &m.result};
}
template <typename Notice>
std::tuple<UINT, Notice*, LRESULT*> afxDecode(AfxParameters<UINT, Notice*, LRESULT*>, AfxMessage& m) {
  return {static_cast<UINT>(m.wParam), reinterpret_cast<Notice*>(m.lParam), &m.result};
}

// A control's number with a structure.
template <typename Item>
std::tuple<int, Item*> afxDecode(AfxParameters<int, Item*>, AfxMessage& m) {
  return {static_cast<int>(m.wParam), reinterpret_cast<Item*>(m.lParam)};
}

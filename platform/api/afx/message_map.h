/*
 * Routes a message to a member function through tables built at compile time. The macros between
 * BEGIN_MESSAGE_MAP and END_MESSAGE_MAP fill a class's table with entries, each holding a plain
 * function that wraps one method. That function is afxCall, which unpacks the message by the
 * method's parameter types, calls the method and turns its answer into a result or into handled or
 * not. Each table also names its base class's table, so a search can go on from a class to its
 * ancestors.
 */
#pragma once

#include "afx/message_parameters.h"
#include "afx/object.h"

// Answers whether the message was handled.
using AFX_HANDLER = bool (*)(CCmdTarget* target, AfxMessage& message);

// Entries for plain messages leave code, id and lastId at 0; those for commands and notices give a
// code and a range of ids.
struct AFX_MSGMAP_ENTRY {
  UINT message;
  UINT code;  // what happened to the control
  UINT id;
  UINT lastId;
  AFX_HANDLER handler;
};

struct AFX_MSGMAP {
  // A function and not a pointer to the map, because each map is a static local that exists only
  // once its function has run.
  const AFX_MSGMAP* (*base)();
  const AFX_MSGMAP_ENTRY* entries;  // up to one without a handler
};

// Calls a member function with what its parameters ask for. What it answers is the message's result; to a
// command or a notice, whether it was handled.
template <typename T, typename Result, typename... Parameters>
bool afxCall(CCmdTarget* target, AfxMessage& message, Result (T::*method)(Parameters...)) {
  // The cast is unchecked, so the target must really be a T. For an inherited method T is the
  // class that declares it, not the one whose map names it.
  const auto run = [&](Parameters... values) { return (static_cast<T*>(target)->*method)(values...); };
  // The parameter list picks the overload of afxDecode, so a method with (UINT, CPoint) gets
  // wParam and the point in lParam. An LRESULT* parameter points at message.result itself.
  const auto values = afxDecode(AfxParameters<Parameters...>(), message);
  if constexpr (std::is_void_v<Result>) {
    std::apply(run, values);
    return true;
  } else {
    const auto result = (LRESULT)std::apply(run, values);  // a number or a handle
    // Without the reflection bit, a reflected command or notice follows the same rule as one that
    // reaches the parent.
    const UINT kind = message.message & ~WM_REFLECT_BASE;
    // Leaves message.result alone, since a notice's handler may have written its answer there
    // through its LRESULT* parameter.
    if (kind == WM_COMMAND || kind == WM_NOTIFY) return result != 0;
    message.result = result;
    return true;
  }
}

// A plain function for an entry of a map.
#define AFX_CALL(method) \
  [](CCmdTarget* afxTarget, AfxMessage& afxMessage) { return afxCall(afxTarget, afxMessage, method); }

// Leaves the access at protected, so members declared after it need a label of their own.
#define DECLARE_MESSAGE_MAP()                   \
 protected:                                     \
  static const AFX_MSGMAP* GetThisMessageMap(); \
  const AFX_MSGMAP* GetMessageMap() const override;

// Opens a function and an array that END_MESSAGE_MAP closes, so only entries may stand between.
// Being inside a member function lets them name protected handlers, through ThisClass.
#define BEGIN_MESSAGE_MAP(Class, Base)                                           \
  const AFX_MSGMAP* Class::GetMessageMap() const { return GetThisMessageMap(); } \
  const AFX_MSGMAP* Class::GetThisMessageMap() {                                 \
    using ThisClass [[maybe_unused]] = Class;                                    \
    constexpr auto base = &Base::GetThisMessageMap;                              \
    static const AFX_MSGMAP_ENTRY entries[] = {
// The row with the null handler ends the table. Both table and map are static, so the returned
// pointer stays valid.
#define END_MESSAGE_MAP()                        \
  { 0, 0, 0, 0, nullptr }                        \
  }                                              \
  ;                                              \
  static const AFX_MSGMAP map = {base, entries}; \
  return &map;                                   \
  }

#define ON_MESSAGE(message, method) {message, 0, 0, 0, AFX_CALL(method)},

// A single control is a range of one: ON_COMMAND(7, m) becomes WM_COMMAND with code 0 and ids 7 to
// 7.
#define ON_CONTROL_RANGE(code, id, lastId, method) {WM_COMMAND, code, id, lastId, AFX_CALL(method)},
#define ON_CONTROL(code, id, method) ON_CONTROL_RANGE(code, id, id, method)
#define ON_COMMAND_RANGE(id, lastId, method) ON_CONTROL_RANGE(0, id, lastId, method)
#define ON_COMMAND(id, method) ON_CONTROL(0, id, method)
#define ON_NOTIFY_RANGE(code, id, lastId, method) {WM_NOTIFY, code, id, lastId, AFX_CALL(method)},
#define ON_NOTIFY(code, id, method) ON_NOTIFY_RANGE(code, id, id, method)

// What a control told its parent, offered to the control's own object first.
#define ON_CONTROL_REFLECT(code, method) {WM_REFLECT_BASE | WM_COMMAND, code, 0, 0, AFX_CALL(method)},
#define ON_NOTIFY_REFLECT(code, method) {WM_REFLECT_BASE | WM_NOTIFY, code, 0, 0, AFX_CALL(method)},
// What the system asked the parent about a control, where the parent had no answer.
#define ON_MESSAGE_REFLECT(message, method) ON_MESSAGE(WM_REFLECT_BASE | message, method)

#define ON_BN_CLICKED(id, method) ON_CONTROL(BN_CLICKED, id, method)
#define ON_STN_CLICKED(id, method) ON_CONTROL(STN_CLICKED, id, method)
#define ON_EN_CHANGE(id, method) ON_CONTROL(EN_CHANGE, id, method)
#define ON_EN_SETFOCUS(id, method) ON_CONTROL(EN_SETFOCUS, id, method)
#define ON_EN_KILLFOCUS(id, method) ON_CONTROL(EN_KILLFOCUS, id, method)
#define ON_CBN_CLOSEUP(id, method) ON_CONTROL(CBN_CLOSEUP, id, method)
#define ON_CBN_EDITCHANGE(id, method) ON_CONTROL(CBN_EDITCHANGE, id, method)
#define ON_CBN_KILLFOCUS(id, method) ON_CONTROL(CBN_KILLFOCUS, id, method)
#define ON_CBN_SELCHANGE(id, method) ON_CONTROL(CBN_SELCHANGE, id, method)
#define ON_LBN_SELCHANGE(id, method) ON_CONTROL(LBN_SELCHANGE, id, method)
#define ON_LBN_DBLCLK(id, method) ON_CONTROL(LBN_DBLCLK, id, method)

// These take no arguments: the class must have, or inherit, a method of the fixed name, and its
// signature decides what it is given.
#define ON_WM_CHAR() ON_MESSAGE(WM_CHAR, &ThisClass::OnChar)
#define ON_WM_CLOSE() ON_MESSAGE(WM_CLOSE, &ThisClass::OnClose)
#define ON_WM_CTLCOLOR() ON_MESSAGE(WM_CTLCOLOR, &ThisClass::OnCtlColor)
#define ON_WM_DESTROY() ON_MESSAGE(WM_DESTROY, &ThisClass::OnDestroy)
#define ON_WM_DROPFILES() ON_MESSAGE(WM_DROPFILES, &ThisClass::OnDropFiles)
#define ON_WM_ERASEBKGND() ON_MESSAGE(WM_ERASEBKGND, &ThisClass::OnEraseBkgnd)
#define ON_WM_HSCROLL() ON_MESSAGE(WM_HSCROLL, &ThisClass::OnHScroll)
#define ON_WM_KEYDOWN() ON_MESSAGE(WM_KEYDOWN, &ThisClass::OnKeyDown)
#define ON_WM_KILLFOCUS() ON_MESSAGE(WM_KILLFOCUS, &ThisClass::OnKillFocus)
#define ON_WM_LBUTTONDBLCLK() ON_MESSAGE(WM_LBUTTONDBLCLK, &ThisClass::OnLButtonDblClk)
#define ON_WM_LBUTTONDOWN() ON_MESSAGE(WM_LBUTTONDOWN, &ThisClass::OnLButtonDown)
#define ON_WM_LBUTTONUP() ON_MESSAGE(WM_LBUTTONUP, &ThisClass::OnLButtonUp)
#define ON_WM_MOUSELEAVE() ON_MESSAGE(WM_MOUSELEAVE, &ThisClass::OnMouseLeave)
#define ON_WM_MOUSEMOVE() ON_MESSAGE(WM_MOUSEMOVE, &ThisClass::OnMouseMove)
// The wheel's turn is the signed high word of wParam: 0xFF880000 gives keys 0 and a turn of -120.
#define ON_WM_MOUSEWHEEL() ON_MESSAGE(WM_MOUSEWHEEL, &ThisClass::OnMouseWheel)
#define ON_WM_MOVE() ON_MESSAGE(WM_MOVE, &ThisClass::OnMove)
#define ON_WM_NCHITTEST() ON_MESSAGE(WM_NCHITTEST, &ThisClass::OnNcHitTest)
#define ON_WM_PAINT() ON_MESSAGE(WM_PAINT, &ThisClass::OnPaint)
#define ON_WM_RBUTTONDOWN() ON_MESSAGE(WM_RBUTTONDOWN, &ThisClass::OnRButtonDown)
#define ON_WM_RBUTTONUP() ON_MESSAGE(WM_RBUTTONUP, &ThisClass::OnRButtonUp)
#define ON_WM_SETCURSOR() ON_MESSAGE(WM_SETCURSOR, &ThisClass::OnSetCursor)
#define ON_WM_SETFOCUS() ON_MESSAGE(WM_SETFOCUS, &ThisClass::OnSetFocus)
#define ON_WM_SIZE() ON_MESSAGE(WM_SIZE, &ThisClass::OnSize)
#define ON_WM_TIMER() ON_MESSAGE(WM_TIMER, &ThisClass::OnTimer)
// A wParam of 0x00320005 arrives as code 5 and position 50, with the control taken from lParam.
#define ON_WM_VSCROLL() ON_MESSAGE(WM_VSCROLL, &ThisClass::OnVScroll)

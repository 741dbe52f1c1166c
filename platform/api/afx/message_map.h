#pragma once

#include <type_traits>

#include "win/controls.h"
#include "win/messages.h"

class CObject {
 public:
  CObject() = default;
  CObject(const CObject&) = delete;
  CObject& operator=(const CObject&) = delete;
  virtual ~CObject();
};

struct AFX_MSGMAP;

// The root of what takes messages and commands.
class CCmdTarget : public CObject {
 public:
  ~CCmdTarget() override;

 protected:
  static const AFX_MSGMAP* GetThisMessageMap();
  virtual const AFX_MSGMAP* GetMessageMap() const;
};

using AFX_HANDLER = LRESULT (*)(CCmdTarget* target, WPARAM wParam, LPARAM lParam);

struct AFX_MSGMAP_ENTRY {
  UINT message;
  UINT code;  // of a WM_COMMAND: what happened to the control
  UINT id;
  AFX_HANDLER handler;
};

struct AFX_MSGMAP {
  const AFX_MSGMAP* (*base)();
  const AFX_MSGMAP_ENTRY* entries;  // up to one without a handler
};

// Makes a plain function of a member function, which gets of the message what it takes.
template <auto Method>
struct AfxMethod;

template <typename T, typename Result, typename... Args, Result (T::*Method)(Args...)>
struct AfxMethod<Method> {
  static LRESULT call(CCmdTarget* target, WPARAM wParam, LPARAM lParam) {
    if constexpr (std::is_void_v<Result>) {
      pass(*static_cast<T*>(target), wParam, lParam);
      return 0;
    } else {
      return static_cast<LRESULT>(pass(*static_cast<T*>(target), wParam, lParam));
    }
  }

 private:
  static Result pass(T& target, WPARAM wParam, LPARAM lParam) {
    if constexpr (sizeof...(Args) == 0)
      return (target.*Method)();
    else if constexpr (sizeof...(Args) == 1)
      return (target.*Method)(static_cast<Args>(wParam)...);
    else
      return (target.*Method)(wParam, lParam);
  }
};

#define DECLARE_MESSAGE_MAP()                   \
 protected:                                     \
  static const AFX_MSGMAP* GetThisMessageMap(); \
  const AFX_MSGMAP* GetMessageMap() const override;

#define BEGIN_MESSAGE_MAP(Class, Base)                                           \
  const AFX_MSGMAP* Class::GetMessageMap() const { return GetThisMessageMap(); } \
  const AFX_MSGMAP* Class::GetThisMessageMap() {                                 \
    using ThisClass [[maybe_unused]] = Class;                                    \
    constexpr auto base = &Base::GetThisMessageMap;                              \
    static const AFX_MSGMAP_ENTRY entries[] = {
#define END_MESSAGE_MAP()                        \
  { 0, 0, 0, nullptr }                           \
  }                                              \
  ;                                              \
  static const AFX_MSGMAP map = {base, entries}; \
  return &map;                                   \
  }

#define ON_MESSAGE(message, method) {message, 0, 0, &AfxMethod<method>::call},
#define ON_CONTROL(code, id, method) {WM_COMMAND, code, id, &AfxMethod<method>::call},
#define ON_COMMAND(id, method) ON_CONTROL(0, id, method)
#define ON_BN_CLICKED(id, method) ON_CONTROL(BN_CLICKED, id, method)
#define ON_EN_CHANGE(id, method) ON_CONTROL(EN_CHANGE, id, method)
#define ON_EN_KILLFOCUS(id, method) ON_CONTROL(EN_KILLFOCUS, id, method)
#define ON_LBN_SELCHANGE(id, method) ON_CONTROL(LBN_SELCHANGE, id, method)
#define ON_LBN_DBLCLK(id, method) ON_CONTROL(LBN_DBLCLK, id, method)
#define ON_WM_DESTROY() ON_MESSAGE(WM_DESTROY, &ThisClass::OnDestroy)
#define ON_WM_TIMER() ON_MESSAGE(WM_TIMER, &ThisClass::OnTimer)

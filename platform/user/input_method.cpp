/*
 * Feeds a composition or an accepted text to the window with the focus, in two halves. A step
 * stores the text and posts WM_IME messages; the window, when it gets to them, fetches the text
 * with ImmGetCompositionStringW. Since the messages are posted and not sent, it reads whatever is
 * stored by then, which a later step may have changed.
 */
#include "platform/user/input_method.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "win/window.h"

namespace {

constexpr const wchar_t* kContext = L"input context";

InputMethod& inputMethod() { return Machine::current().inputMethod; }
void post(UINT message, DWORD changes = 0) { PostMessageW(GetFocus(), message, 0, changes); }

}  // namespace

// The exchange lets the start go out once for a composition, however often its text changes before
// the end.
void InputMethod::begin() {
  if (!std::exchange(isOpen_, true)) post(WM_IME_STARTCOMPOSITION);
}

void InputMethod::end() {
  if (std::exchange(isOpen_, false)) post(WM_IME_ENDCOMPOSITION);
}

bool InputMethod::take(const Step& step) {
  if (step.verb == L"compose") {
    composition = step.argument;
    if (composition.empty() && !isOpen_) return true;
    begin();
    post(WM_IME_COMPOSITION, composition.empty() ? 0 : GCS_COMPSTR | GCS_CURSORPOS);
    if (composition.empty()) end();
    return true;
  }
  if (step.verb != L"accept") return false;
  // Text that is accepted with nothing composed before still gets its start message, so that start
  // and end stay paired.
  begin();
  result = step.argument;
  composition.clear();
  post(WM_IME_COMPOSITION, GCS_RESULTSTR);
  end();
  return true;
}

HIMC ImmGetContext(HWND window) {
  if (!IsWindow(window) || inputMethod().isMissing) return nullptr;
  Machine::current().ledger.take(kContext);
  return reinterpret_cast<HIMC>(&inputMethod());
}

BOOL ImmReleaseContext(HWND, HIMC context) {
  if (context) Machine::current().ledger.give(kContext);
  return context != nullptr;
}

LONG ImmGetCompositionStringW(HIMC context, DWORD kind, void* buffer, DWORD size) {
  if (!context) return -1;
  const std::wstring& text = kind == GCS_RESULTSTR ? inputMethod().result : inputMethod().composition;
  const std::size_t length = text.size() * sizeof(wchar_t);
  // Copies no more than size bytes and adds no terminating null. The answer is the full length in
  // bytes even then, so a null buffer asks for the size.
  if (buffer) std::memcpy(buffer, text.data(), std::min<std::size_t>(length, size));
  return static_cast<LONG>(length);
}

BOOL ImmSetCandidateWindow(HIMC context, CANDIDATEFORM* place) {
  if (!context) return FALSE;
  Machine::current().calls.add(L"ImmSetCandidateWindow", L"%d, %d", place->ptCurrentPos.x,
                               place->ptCurrentPos.y);
  return TRUE;
}

HKL GetKeyboardLayout(DWORD) { return inputMethod().layout; }
HKL ActivateKeyboardLayout(HKL layout, UINT) { return std::exchange(inputMethod().layout, layout); }

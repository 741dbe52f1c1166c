#include <algorithm>
#include <iterator>

#include "kxcore/input_state.h"
#include "text/editor/input/keyboard.h"
#include "text/editor/session.h"
#include "text/editor/undo_scope.h"
#include "win/keys.h"

// Letters that came faster than the text is laid out: all of them are laid out together.

namespace {

constexpr WPARAM kFirstSign = 0xBA, kLastSign = 0xC0, kFirstBracket = 0xDB, kLastBracket = 0xDF;
constexpr WPARAM kWithoutKey = 0xE7;  // for characters that have none

constexpr struct {
  WPARAM first;
  WPARAM last;
} kTypingKeys[] = {{VK_BACK, VK_BACK},
                   {VK_RETURN, VK_RETURN},
                   {VK_SPACE, VK_SPACE},
                   {VK_DELETE, VK_DELETE},
                   {'0', '9'},
                   {'A', 'Z'},
                   {kFirstSign, kLastSign},
                   {kFirstBracket, kLastBracket},
                   {kWithoutKey, kWithoutKey}};

bool isTypingKey(WPARAM key) {
  return std::any_of(std::begin(kTypingKeys), std::end(kTypingKeys),
                     [&](const auto& keys) { return key >= keys.first && key <= keys.last; });
}

}  // namespace

bool InplaceKeyboard::isTypedAhead() const {
  MSG next;
  return session_.kind != InplaceSession::Dimension &&
         PeekMessageW(&next, nullptr, WM_KEYDOWN, WM_KEYDOWN, PM_NOREMOVE) &&
         next.hwnd == session_.drawingView && (isTypingKey(next.wParam) || next.wParam == VK_SHIFT);
}

bool InplaceKeyboard::isOfTyping(const MSG& message) const {
  if (message.hwnd != session_.drawingView) return false;
  if (message.message == WM_CHAR) return true;
  const bool isPressed = message.message == WM_KEYDOWN;
  if (message.message == WM_KEYUP || (isPressed && message.wParam == VK_SHIFT)) return isTypedAhead();
  return isPressed && isTypingKey(message.wParam) && !vredIsPressCtrl() && !vredIsPressAlt();
}

void InplaceKeyboard::catchUpBefore(const MSG& message) {
  if (session_.model && session_.model->awaitsLayout() && !isOfTyping(message)) catchUp();
}

void InplaceKeyboard::catchUp() {
  if (!session_.model || !session_.model->awaitsLayout()) return;
  TextEditor& model = *session_.model;
  const int typingState = model.typingState;  // which holds until something else is typed
  {
    const InplaceUndoScope scope(session_, InplaceUndoScope::FromEnd);
    model.commitContents();
  }
  model.typingState = typingState;
}

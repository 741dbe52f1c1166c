/*
 * Turns key presses into caret moves, edits and ways out of the edit. onKeyDown notes the key for
 * the host, collects digits typed with Alt held, and hands the key to its handler; true means the
 * key is used up, false leaves it to the caller. onKeyUp makes one character of the digits
 * collected. What Tab, Enter and Escape do depends on the session: a table cell, a list or a
 * running format copy comes before plain typing.
 */
#include "text/editor/input/keyboard.h"

#include <cwctype>

#include "kxcore/help.h"
#include "kxcore/input_state.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/table_cell.h"
#include "text/editor/text_lines.h"
#include "text/model/codes.h"
#include "win/keys.h"

namespace {

// What the codes 128 to 159 mean on the numeric pad.
constexpr wchar_t kAltCodes[] = {0x20AC, 0,      0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,
                                 0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0,      0x017D, 0,
                                 0,      0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,
                                 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0,      0x017E, 0x0178};

wchar_t characterOfAltCode(int code) {
  // This range goes through the table, so 130 takes entry 2, which is 0x201A. Zero, from a gap in
  // the table or a control code, means that nothing is typed.
  if (code >= 128 && code < 160) return kAltCodes[code - 128];
  return code < 32 || code == 127 ? L'\0' : static_cast<wchar_t>(code);
}

}  // namespace

bool InplaceKeyboard::onKeyDown(int key) {
  session_.editor.setExitKey(key);
  // The digit is only collected; the switch below still answers false for it.
  if (vredIsPressAlt() && key >= VK_NUMPAD0 && key <= VK_NUMPAD9)
    altCodeDigits_ += std::wstring(1, static_cast<wchar_t>(L'0' + key - VK_NUMPAD0));
  switch (key) {
    case VK_BACK:
      pressBackspace();
      return true;
    case VK_TAB:
      return pressTab();
    case VK_RETURN:
      return pressEnter();
    case VK_ESCAPE:
      return pressEscape();
    case VK_SPACE:
      return pressSpace();
    case VK_PRIOR:
    case VK_NEXT:
      movePage(key == VK_PRIOR ? CaretWay::Back : CaretWay::On);
      return true;
    case VK_HOME:
    case VK_END:
      moveToLineEnd(key == VK_HOME ? CaretWay::Back : CaretWay::On);
      return true;
    case VK_LEFT:
    case VK_RIGHT:
      moveCharacter(key == VK_LEFT ? CaretWay::Back : CaretWay::On);
      return true;
    case VK_UP:
    case VK_DOWN:
      moveLine(key == VK_UP ? CaretWay::Back : CaretWay::On);
      return true;
    case VK_INSERT:
      if (vredIsPressCtrl() || vredIsPressShift()) return false;
      isOverwriting_ = !isOverwriting_;
      return true;
    case VK_DELETE:
      return pressDelete();
    case VK_F1:
      kxedFunHelp(L"");
      return true;
    default:
      return false;
  }
}

bool InplaceKeyboard::onKeyUp() {
  // The digits are taken out at once, so the next code starts empty whichever way this one ends.
  std::wstring digits(std::exchange(altCodeDigits_, KxString()).view());
  if (digits.empty()) return false;
  // Leading zeros don't count: 0065 becomes 65 and types A. All zeros leave an empty string, which
  // reads as 0 and types nothing. More than three digits become 999, which the limit of 255
  // refuses, so a long number is never parsed.
  digits.erase(0, digits.find_first_not_of(L'0'));
  const int code = digits.size() > 3 ? 999 : static_cast<int>(std::wcstol(digits.c_str(), nullptr, 10));
  if (code > 255) return false;
  if (const wchar_t character = characterOfAltCode(code)) insertText(std::wstring(1, character));
  return true;
}

void InplaceKeyboard::typeBlank(const wchar_t* blank) {
  // The blank goes in first, because autoListAfterSeparator looks for a label before the blank
  // typed last.
  insertText(blank);
  session_.model->rememberParagraphFormat(blank);
  autoListAfterSeparator();
}

bool InplaceKeyboard::pressTab() {
  if (session_.isInTable()) {
    moveToOtherCell(session_, VK_TAB);
    return true;
  }
  if (session_.lines)
    session_.lines->switchText(vredIsPressShift() ? CaretWay::Back : CaretWay::On,
                               InplaceTextLines::CaretAt::Everywhere);
  if (session_.kind != InplaceSession::Multiline) return true;
  const bool hasLists = session_.numbering && !session_.editor.options.numberingDisabled;
  if (hasLists && session_.numbering->canShiftLevelOnTab()) {
    endFormatCopy(session_);
    session_.undoStack->push(InplaceUndo::List);
    session_.numbering->shiftLevelOnTab(!vredIsPressShift());
    session_.notifyObservers(kListChanged);
    return true;
  }
  typeBlank(L"\t");
  return true;
}

bool InplaceKeyboard::pressEnter() {
  // In a cell Enter moves on and Alt+Enter breaks the paragraph; elsewhere Alt+Enter is left to
  // the caller, as Ctrl+Enter is everywhere it gets this far.
  if (session_.isInTable() && !vredIsPressAlt()) {
    moveToOtherCell(session_, VK_RETURN);
    return true;
  }
  if (vredIsPressCtrl() || (vredIsPressAlt() && !session_.isInTable())) return false;
  newParagraph();
  return true;
}

bool InplaceKeyboard::pressEscape() {
  // The first Escape only ends the format copy, and the edit stays open.
  if (isCopyingFormat(session_)) {
    endFormatCopy(session_);
    return !vredIsPressCtrl() && !vredIsPressShift();
  }
  session_.leaveEdit(InplaceSession::kLeftWithEscape);
  return true;
}

bool InplaceKeyboard::pressSpace() {
  const bool isHard = vredIsPressCtrl() && vredIsPressShift() && !vredIsPressAlt();
  if (isHard) {
    if (session_.isMultilineKind()) insertText(kHardSpace);
    return true;
  }
  if (vredIsPressCtrl() || vredIsPressAlt()) return false;
  typeBlank(L" ");
  return true;
}

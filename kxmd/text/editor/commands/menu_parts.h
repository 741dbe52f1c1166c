/*
 * Supplies ready-made rows and the functions behind them, from which the menu tables of the other
 * files are put together. A state function gets the menu state and the command number and returns
 * Windows menu flags; a visibility function gets the state alone and returns whether the row
 * appears. As the rows are constexpr, a table can copy them or alter a copy at compile time.
 */
#pragma once

#include "access/variables.h"
#include "text/editor/command_numbers.h"
#include "text/editor/commands/menu_state.h"

// Rows that several menus have, and states that many of their rows share.

namespace InplaceMenuParts {

using namespace TextCommand;
using State = InplaceMenuState;

constexpr InplaceMenuRow separator(InplaceMenuRow::Test isShown = nullptr) {
  return InplaceMenuRow::separator(isShown);
}

inline UINT needsSelection(const State& state, unsigned) { return greyedIf(!state.hasSelection); }
inline UINT needsClipboard(const State& state, unsigned) { return greyedIf(!state.hasClipboardText); }
inline UINT spelling(const State& state, unsigned) { return checkedIf(!state.options().spellingDisabled); }

// Both conditions must hold to grey the row: with spelling off, a session of another kind than
// Multiline keeps it enabled.
inline UINT spellingOptions(const State& state, unsigned) {
  return greyedIf(state.options().spellingDisabled && state.session.kind == InplaceSession::Multiline);
}

inline bool isForText(const State& state) { return state.isForText; }
inline bool isField(const State& state) { return state.isField; }
inline bool isNoField(const State& state) { return !state.isField; }

constexpr InplaceMenuRow kSelectAll{32944, L"全部选择\tCtrl+A", SelectAll};
constexpr InplaceMenuRow kCut{32945, L"剪切\tCtrl+X", Cut, needsSelection};
constexpr InplaceMenuRow kCopy{32946, L"复制\tCtrl+C", Copy, needsSelection};
constexpr InplaceMenuRow kPaste{32947, L"粘贴\tCtrl+P", Paste, needsClipboard};

// isNoField and isField are opposites, so a menu with these four rows shows either the insert row
// or the three rows for an existing field.
constexpr InplaceMenuRow kInsertField{32952, L"插入字段(&L)...\tCtrl+F", InsertField, nullptr, isNoField};
constexpr InplaceMenuRow kEditField{32953, L"编辑字段(&E)...\tCtrl+F", EditField, nullptr, isField};
constexpr InplaceMenuRow kUpdateField{32954, L"更新字段(&D)", UpdateField, nullptr, isField};
constexpr InplaceMenuRow kFieldToText{32955, L"将字段转化为文字(&V)", FieldToText, nullptr, isField};

constexpr InplaceMenuRow kFind{32964, L"查找和替换...\tCtrl+R", FindAndReplace};
constexpr InplaceMenuRow kHelp{33043, L"Help\tF1", ShowHelp};
constexpr InplaceMenuRow kCancel{32980, L"取消", Cancel};
constexpr InplaceMenuRow kCheckSpelling{33009, L"Check Spelling", ToggleSpelling, spelling};

// The row is taken by value, so the shared constant keeps its own visibility. A test the row
// already had is replaced, not combined.
constexpr InplaceMenuRow shownForText(InplaceMenuRow row) {
  row.isShown = isForText;
  return row;
}

constexpr InplaceMenuRow kCases[] = {
    {32926, L"大写(&U)\tCtrl+Shift+U", UpperCase, needsSelection},
    {32927, L"小写(&L)\tCtrl+Shift+L", LowerCase, needsSelection},
};
constexpr InplaceMenuRow kCase = popup(32928, L"改变大小写(&H)", kCases);

// Checked for 0 alone; toggleDisplayMode writes 0 or 2.
inline UINT displayMode(const State&, unsigned) { return checkedIf(integerVariable(L"MTEXTFIXED") == 0); }
constexpr InplaceMenuRow kDisplayMode{32973, L"始终显示为 WYSIWYG", ToggleDisplayMode, displayMode};

}  // namespace InplaceMenuParts

#pragma once

#include "afx/menu.h"
#include "kxdb/mtext.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/model/tolerance.h"

unsigned listTypeAtSelection(const InplaceSession& session);
// None when the selected paragraphs are in lists of several types.
unsigned commonListType(const InplaceSession& session);

// What the items of a context menu depend on.
struct InplaceMenuState {
  InplaceMenuState(InplaceSession& edited, bool fromRightButton);

  const KxDbMText& text() const { return *session.model->mtext(); }
  const InplaceOptions& options() const { return session.editor.options; }
  bool hasColumns() const { return text().getColumnType() != KxDbMText::kNoColumns; }

  InplaceSession& session;
  const bool isForText;  // opened over it, with the right button
  const bool hasSelection;
  const bool hasClipboardText;
  const bool isField;        // is selected, and nothing else
  const bool isMeasurement;  // the mark of a dimension's value is
  const bool canStack;
  const bool isStack;
  const unsigned listType;
  const bool isListTypeCommon;  // to all selected paragraphs
};

// An item of a menu, which may lead to a menu of its own.
struct InplaceMenuRow {
  using State = UINT (*)(const InplaceMenuState& state, unsigned command);
  using Test = bool (*)(const InplaceMenuState& state);

  unsigned caption;  // of the host's texts; 0 where the default is all there is
  const wchar_t* defaultCaption;
  unsigned command = 0;
  State state = nullptr;        // the menu's flags, none when not given
  Test isShown = nullptr;       // always when not given
  const wchar_t* ending = L"";  // behind the caption
  const InplaceMenuRow* rows = nullptr;
  int rowCount = 0;
};

template <int count>
constexpr InplaceMenuRow popup(unsigned caption, const wchar_t* text, const InplaceMenuRow (&rows)[count],
                               InplaceMenuRow::State state = nullptr,
                               InplaceMenuRow::Test isShown = nullptr) {
  return {caption, text, 0, state, isShown, L"", rows, count};
}
constexpr InplaceMenuRow separator(InplaceMenuRow::Test isShown = nullptr) {
  return {0, nullptr, 0, nullptr, isShown};
}

struct InplaceMenu {
  constexpr InplaceMenu(const InplaceMenuRow* table, int length) : rows(table), count(length) {}
  template <int length>
  constexpr InplaceMenu(const InplaceMenuRow (&table)[length]) : InplaceMenu(table, length) {}

  const InplaceMenuRow* rows;
  int count;
};

// --- by what they are for
extern const InplaceMenu kTextMenu, kDimensionMenu, kLineMenu, kShortLineMenu;
extern const InplaceMenu kFrameMenu, kDimensionFrameMenu, kStackMenu, kListMenu, kPlainParagraphMenu,
    kStoppedListsMenu;
// --- of the panel's buttons
extern const InplaceMenu kColumnsMenu, kAttachmentMenu, kLineSpacingMenu, kNumberingMenu, kSymbolMenu;

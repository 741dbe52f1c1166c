#pragma once

#include "dialogs/menu_row.h"
#include "tables/editor/table_editor.h"

// What the entries of the menus depend on: the selected cells of the edited table.
struct TableMenuState {
  explicit TableMenuState(KxEdTableInplaceEditor& edited);

  KxEdTableInplaceEditor& editor;
  const KxDbObjectPointer<KxDbTable> table;  // may be missing
  const TableCellRange range;
  const bool isContentLocked, isFormatLocked;  // all of it, or a table that can't be read
  const bool isOneCell;                        // or one merged block
  const int contentCount;                      // of the first cell
};

using TableMenuRow = MenuRow<TableMenuState>;
using TableMenu = MenuRows<TableMenuState>;

extern const TableMenu kCellMenu, kRowHeaderMenu, kColumnHeaderMenu;
extern const TableMenu kAlignmentMenu, kMergeMenu, kLockingMenu, kFormulaMenu, kDataFormatMenu;

// Mark what the selected cells have in common.
void markAlignment(CMenu& menu, const TableMenuState& state);
void markLocks(CMenu& menu, const TableMenuState& state);
void markDataFormat(CMenu& menu, const TableMenuState& state);

// --- entries that follow from the drawing
constexpr bool isAmong(unsigned command, unsigned first, int count) {
  return command >= first && static_cast<int>(command - first) < count;
}
void addObjectMenuExtensions(CMenu& menu, const TableMenuState& state);
// Answers whether the command is one of theirs, which is then carried out.
bool runObjectMenuCommand(KxDbObjectId table, unsigned command);
void addDataLinkItems(CMenu& menu, const TableMenuState& state);
void addContentItems(CMenu& menu, const TableMenuState& state);

// The text before its first dot.
KxString upToDot(const KxString& text);

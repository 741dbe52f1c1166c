/*
 * Describes the shortcut menus for cells, row headers and column headers as constant lists of
 * rows. A row has a caption number, an English text and a command, and may point to functions that
 * work out its grey state, add items or set a mark. These functions get a TableMenuState, which
 * gathers the table, the range, the locks and the number of contents once for the whole menu. The
 * marks are found by counting on from the first command of a group, so they depend on the order of
 * the command numbers.
 */
#include "tables/copying/cell_paste.h"
#include "tables/editor/cell_formats.h"
#include "tables/editor/command_numbers.h"
#include "tables/editor/menu_state.h"

// The menus for selected cells and for whole rows and columns.

namespace {

using namespace TableCommand;
using State = TableMenuState;
using Row = TableMenuRow;

constexpr Row separator = Row::separator();

// The state functions share one signature so that any row can point to any of them. Those that
// serve a single purpose leave the command unnamed.
UINT unlessContentLocked(const State& state, unsigned) { return greyedIf(state.isContentLocked); }
UINT unlessFormatLocked(const State& state, unsigned) { return greyedIf(state.isFormatLocked); }
UINT ifPasteable(const State&, unsigned) { return greyedIf(!canPasteIntoCells()); }
UINT ifOneCell(const State& state, unsigned) { return greyedIf(!state.isOneCell); }
// Picking out one content only makes sense from two on, and the count is that of a single cell.
UINT ifSeveralContents(const State& state, unsigned) {
  return greyedIf(!state.isOneCell || state.contentCount < 2 || state.isContentLocked);
}
UINT ifManageable(const State& state, unsigned) { return greyedIf(!state.editor.canManageContent()); }
UINT ifMergeable(const State& state, unsigned) { return greyedIf(!state.editor.canMergeCells()); }
UINT ifUnmergeable(const State& state, unsigned) { return greyedIf(!state.editor.canUnmergeCells()); }

// Shared by all rows that insert, delete or size lines; the command tells which question to put to
// the editor. A new command that points here needs its own case, or it is treated like
// SizeRowsEqually.
UINT ifChangeable(const State& state, unsigned command) {
  const KxEdTableInplaceEditor& editor = state.editor;
  switch (command) {
    case InsertColumnsLeft:
    case InsertColumnsRight:
      return greyedIf(!editor.canInsert(TableLines::Columns, command == InsertColumnsLeft));
    case DeleteColumns:
      return greyedIf(!editor.canDelete(TableLines::Columns));
    // Within a single column there is nothing to make equal.
    case SizeColumnsEqually:
      return greyedIf(!state.table || state.range.leftColumn == state.range.rightColumn);
    case InsertRowsAbove:
    case InsertRowsBelow:
      return greyedIf(!editor.canInsert(TableLines::Rows, command == InsertRowsAbove));
    case DeleteRows:
      return greyedIf(!editor.canDelete(TableLines::Rows));
    // SizeRowsEqually ends up here, and is grey when the range is only one row high.
    default:
      return greyedIf(!state.table || state.range.topRow == state.range.bottomRow);
  }
}

constexpr Row kAlignments[] = {
    {45108, L"Top Left", AlignTopLeft},         {45109, L"Top Center", AlignTopCentre},
    {45110, L"Top Right", AlignTopRight},       separator,
    {45111, L"Middle Left", AlignMiddleLeft},   {45112, L"Middle Center", AlignMiddleCentre},
    {45113, L"Middle Right", AlignMiddleRight}, separator,
    {45114, L"Bottom Left", AlignBottomLeft},   {45115, L"Bottom Center", AlignBottomCentre},
    {45116, L"Bottom Right", AlignBottomRight},
};

constexpr Row kMerges[] = {
    {45105, L"Merge All", MergeAll},
    {45106, L"Merge By Row", MergeByRow},
    {45107, L"Merge By Column", MergeByColumn},
};

constexpr Row kLocks[] = {
    {45117, L"Unlocked", Unlock},
    {45118, L"Content Locked", LockContent},
    {45119, L"Format Locked", LockFormat},
    {45120, L"Content and Format Locked", LockContentAndFormat},
};

constexpr Row kFormulas[] = {
    {45209, L"Sum", InsertSum},        {45210, L"Average", InsertAverage},   {45211, L"Count", InsertCount},
    {45212, L"Cell", InsertCellValue}, {45213, L"Equation", InsertEquation},
};

// Without the separator these are ten rows, counted from 0 to 9. The last is the custom format, in
// line with kCustomFormat.
constexpr Row kDataFormats[] = {
    {45121, L"Angle", FormatAngle},
    {45122, L"Currency", FormatCurrency},
    {45123, L"Date", FormatDate},
    {45124, L"Decimal Number", FormatDecimal},
    {45125, L"General", FormatGeneral},
    {45126, L"Percentage", FormatPercentage},
    {45127, L"Point", FormatPoint},
    {45128, L"Text", FormatText},
    {45129, L"Whole Number", FormatWholeNumber},
    separator,
    {45130, L"Custom Table Cell Format ...", FormatCustom},
};

constexpr Row kColumns[] = {
    {45170, L"Insert Left", InsertColumnsLeft, ifChangeable},
    {45171, L"Insert Right", InsertColumnsRight, ifChangeable},
    {45172, L"Delete", DeleteColumns, ifChangeable},
    {45173, L"Size Equally", SizeColumnsEqually, ifChangeable},
};

constexpr Row kRows[] = {
    {45175, L"Insert Above", InsertRowsAbove, ifChangeable},
    {45176, L"Insert Below", InsertRowsBelow, ifChangeable},
    {45177, L"Delete", DeleteRows, ifChangeable},
    {45178, L"Size Equally", SizeRowsEqually, ifChangeable},
};

// The array is taken by reference so that its length comes from the type and can't disagree with
// the rows. The command is 0 because the row only opens a submenu.
template <int count>
constexpr Row marked(unsigned caption, const wchar_t* text, const Row (&rows)[count], Row::Flags state,
                     Row::Items mark) {
  return {caption, text, 0, state, nullptr, L"", rows, count, mark};
}

// A field is edited in its own dialog; formulas only make sense in a single cell.
void addFieldItems(CMenu& menu, const State& state) {
  const TableCellRange& range = state.range;
  // A content count above 0 also means that the table is open, since contentCountOf gives 0
  // without one. The table may therefore be used in the last condition.
  const bool isField = state.isOneCell && state.contentCount > 0 &&
                       state.table->contentType(range.topRow, range.leftColumn) == KxDb::kCellContentField;
  KxString text = isField ? messageText(45145, L"Edit Field") : messageText(45164, L"Field...");
  // For several cells the text is cut at its first dot, so that "Field..." becomes "Field". For
  // one cell a text without a dot gets three, and "Edit Field" becomes "Edit Field...".
  if (!state.isOneCell)
    text = upToDot(text);
  else if (text.view().find(L'.') == std::wstring_view::npos)
    text = text + L"...";
  menu.AppendMenu(greyedIf(!state.isOneCell), EditField, text);
  // With several cells selected, the grey field item is the only one added.
  if (!state.isOneCell) return;
  CMenu formulas;
  formulas.CreatePopupMenu();
  fill(formulas, kFormulaMenu, state);
  // Detach hands the popup over to the menu, which destroys it along with itself. Without it, the
  // destructor of formulas would destroy the popup at the end of this function, while the menu
  // still refers to it.
  menu.AppendMenu(MF_POPUP | greyedIf(state.isContentLocked),
                  reinterpret_cast<std::uintptr_t>(formulas.Detach()), messageText(45217, L"Formula"));
}

constexpr Row kInsertions[] = {
    {45163, L"Block...", InsertBlock},
};

// A row without caption and command, there only for the function that puts items in its place.
constexpr Row items(Row::Items add) { return {0, nullptr, 0, nullptr, nullptr, L"", nullptr, 0, add}; }

// The three menus share this row and differ only in the function, which passes on whether cells,
// rows or columns get the style.
constexpr Row styles(Row::Items add) {
  return {45153, L"Cell Styles", 0, unlessFormatLocked, nullptr, L"", nullptr, 0, add};
}

void addRecentInputs(CMenu& menu, const State& state) { state.editor.fillRecentInputMenu(menu); }
bool hasRecentInputs(const State&) { return recentInputCount() > 0; }
constexpr Row kRecentInputs = popup(45233, L"Recent Input", addRecentInputs, hasRecentInputs);

void addCellStyles(CMenu& menu, const State& state) {
  state.editor.fillCellStyleMenu(menu, StyleTarget::Cells);
}
void addRowStyles(CMenu& menu, const State& state) {
  state.editor.fillCellStyleMenu(menu, StyleTarget::Rows);
}
void addColumnStyles(CMenu& menu, const State& state) {
  state.editor.fillCellStyleMenu(menu, StyleTarget::Columns);
}

// Copy and Locking have no state function: copying leaves the cells as they are, and locked cells
// could not be unlocked here if the locks greyed that submenu. Rows that change content or format
// are tied to the matching lock.
constexpr Row kCells[] = {
    items(addObjectMenuExtensions),
    {45214, L"Cut", Cut, unlessContentLocked},
    {45215, L"Copy", Copy},
    {45216, L"Paste", Paste, ifPasteable},
    kRecentInputs,
    separator,
    styles(addCellStyles),
    {45148, L"Background fill", EditBackground, unlessFormatLocked},
    marked(45149, L"Alignment", kAlignments, unlessFormatLocked, markAlignment),
    {45218, L"Borders...", EditBorders, unlessFormatLocked},
    marked(45150, L"Locking", kLocks, nullptr, markLocks),
    {45219, L"Data Format...", EditDataFormat, unlessFormatLocked},
    {45220, L"Match Cell", MatchCell, ifOneCell},
    {45160, L"Remove All Property Overrides", ClearOverrides, unlessFormatLocked},
    separator,
    items(addDataLinkItems),
    separator,
    marked(45162, L"Insert", kInsertions, unlessContentLocked, addFieldItems),
    {45165, L"Edit Text", EditText, unlessContentLocked},
    {45166, L"Manage Content...", ManageContent, ifManageable},
    {45222, L"Delete Content", 0, ifSeveralContents, nullptr, L"", nullptr, 0, addContentItems},
    {45168, L"Delete All Contents", DeleteAllContents, unlessContentLocked},
    separator,
    popup(45169, L"Columns", kColumns),
    popup(45174, L"Rows", kRows),
    separator,
    popup(45179, L"Merge", kMerges, ifMergeable),
    {45180, L"Unmerge", Unmerge, ifUnmergeable},
    separator,
    {45223, L"Properties(&S)", ShowProperties},
    {45255, L"Quick Properties", ShowQuickProperties},
};

// The commands and checks are those of the Rows submenu for cells; only the captions are longer,
// as no submenu title says what is meant.
constexpr Row kRowHeader[] = {
    items(addObjectMenuExtensions),
    {45195, L"Insert Row Above", InsertRowsAbove, ifChangeable},
    {45196, L"Insert Row Below", InsertRowsBelow, ifChangeable},
    {45197, L"Delete Row", DeleteRows, ifChangeable},
    kRecentInputs,
    separator,
    styles(addRowStyles),
};

constexpr Row kColumnHeader[] = {
    items(addObjectMenuExtensions),
    {45198, L"Insert Column Left", InsertColumnsLeft, ifChangeable},
    {45199, L"Insert Column Right", InsertColumnsRight, ifChangeable},
    {45200, L"Delete Column", DeleteColumns, ifChangeable},
    kRecentInputs,
    separator,
    styles(addColumnStyles),
};

// Marks one command of the group and takes the mark off the others from first to last, so the
// group's numbers must form one run without foreign commands in it.
void mark(CMenu& menu, unsigned first, unsigned last, unsigned marked) {
  menu.CheckMenuRadioItem(first, last, marked, MF_BYCOMMAND);
}

// Asks has first because the range may lie outside the table, or there may be no table; both count
// as no contents.
int contentCountOf(const KxDbTable* table, const TableCellRange& range) {
  return table && table->has(range.topRow, range.leftColumn)
             ? table->numContents(range.topRow, range.leftColumn)
             : 0;
}

}  // namespace

// addFieldItems already uses kFormulaMenu further up, so its declaration has to come from a
// header.
const TableMenu kCellMenu = kCells, kRowHeaderMenu = kRowHeader, kColumnHeaderMenu = kColumnHeader;
const TableMenu kAlignmentMenu = kAlignments, kMergeMenu = kMerges, kLockingMenu = kLocks,
                kFormulaMenu = kFormulas, kDataFormatMenu = kDataFormats;

// isOneCell and contentCount are worked out from table and range. Members are initialized in the
// order the class declares them, so these two must be declared ahead of the others. A merged block
// counts as one cell if the range covers it exactly: rows 2 and 3 of a column, merged and both
// selected, are one cell.
TableMenuState::TableMenuState(KxEdTableInplaceEditor& edited)
    : editor(edited),
      table(edited.tableId()),
      range(edited.getRange()),
      isContentLocked(edited.isContentLocked()),
      isFormatLocked(edited.isFormatLocked()),
      isOneCell(table && table->has(range.topRow, range.leftColumn) &&
                blockAt(*table, range.topRow, range.leftColumn) == range),
      contentCount(contentCountOf(table.get(), range)) {}

// Without a dot, find gives npos and the whole text comes back.
KxString upToDot(const KxString& text) {
  const std::wstring_view whole = text.view();
  return std::wstring(whole.substr(0, whole.find(L'.')));
}

void markAlignment(CMenu& menu, const TableMenuState& state) {
  // Cells that are aligned differently leave the whole group without a mark. Past this check, the
  // first cell speaks for all.
  if (!state.table || isRangeAlignmentMixed(*state.table, state.range)) return;
  const int alignment = state.table->alignment(state.range.topRow, state.range.leftColumn);
  // Alignments count from 1 and the commands from AlignTopLeft: 1 marks that one itself, 5 the
  // command four further on.
  mark(menu, AlignTopLeft, AlignBottomRight, AlignTopLeft + static_cast<unsigned>(alignment - 1));
}

void markLocks(CMenu& menu, const TableMenuState& state) {
  if (!state.table || isRangeCellStateMixed(*state.table, state.range)) return;
  const KxDb::CellState locks = state.editor.cellState();
  const unsigned isContent = (locks & KxDb::kCellContentLocked) != 0,
                 isFormat = (locks & KxDb::kCellFormatLocked) != 0;
  // The content lock counts 1 and the format lock 2, which fits the order of the four commands.
  // Only format locked gives Unlock + 2, both give Unlock + 3, which is LockContentAndFormat.
  mark(menu, Unlock, LockContentAndFormat, Unlock + isContent + 2 * isFormat);
}

void markDataFormat(CMenu& menu, const TableMenuState& state) {
  std::optional<std::pair<int, int>> common;
  bool isMixed = !state.table;
  if (state.table)
    forEachRangeBlock(*state.table, state.range, [&](const TableCellRange& block) {
      // Each block is compared with the one before it, and false asks the walk to stop at the
      // first difference. Going on would be wrong: with the types A, B, B the third block equals
      // the second and would set isMixed back to false.
      std::pair<int, int> type;
      state.table->getDataType(block.topRow, block.leftColumn, type.first, type.second);
      isMixed = common && *common != type;
      common = type;
      return !isMixed;
    });
  // Stays empty when there is no table, when the types differ, or when the common type has no
  // place in the menu. No format is marked then.
  const auto format = common && !isMixed ? menuIndexOfType(common->first, common->second) : std::nullopt;
  if (format) mark(menu, FormatAngle, FormatCustom, FormatAngle + static_cast<unsigned>(*format));
}

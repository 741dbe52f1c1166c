#include "tables/copying/cell_paste.h"
#include "tables/editor/cell_formats.h"
#include "tables/editor/menu_state.h"

// The menus for selected cells and for whole rows and columns.

namespace {

using State = TableMenuState;
using Row = TableMenuRow;

constexpr Row separator = Row::separator();

UINT unlessContentLocked(const State& state, unsigned) { return greyedIf(state.isContentLocked); }
UINT unlessFormatLocked(const State& state, unsigned) { return greyedIf(state.isFormatLocked); }
UINT ifPasteable(const State&, unsigned) { return greyedIf(!canPasteIntoCells()); }
UINT ifOneCell(const State& state, unsigned) { return greyedIf(!state.isOneCell); }
UINT ifSeveralContents(const State& state, unsigned) {
  return greyedIf(!state.isOneCell || state.contentCount < 2 || state.isContentLocked);
}
UINT ifManageable(const State& state, unsigned) { return greyedIf(!state.editor.canManageContent()); }
UINT ifMergeable(const State& state, unsigned) { return greyedIf(!state.editor.canMergeCells()); }
UINT ifUnmergeable(const State& state, unsigned) { return greyedIf(!state.editor.canUnmergeCells()); }

// The commands for columns come before those for rows, each with the same four.
enum Lines : unsigned {
  ColumnsLeft = 65240,
  ColumnsRight,
  DeleteColumns,
  SizeColumns,
  RowsAbove,
  RowsBelow,
  DeleteRows,
  SizeRows
};

UINT ifChangeable(const State& state, unsigned command) {
  const KxEdTableInplaceEditor& editor = state.editor;
  switch (command) {
    case ColumnsLeft:
    case ColumnsRight:
      return greyedIf(!editor.canInsertColumns(command == ColumnsLeft));
    case DeleteColumns:
      return greyedIf(!editor.canDeleteColumns());
    case SizeColumns:
      return greyedIf(!state.table || state.range.leftColumn == state.range.rightColumn);
    case RowsAbove:
    case RowsBelow:
      return greyedIf(!editor.canInsertRows(command == RowsAbove));
    case DeleteRows:
      return greyedIf(!editor.canDeleteRows());
    default:
      return greyedIf(!state.table || state.range.topRow == state.range.bottomRow);
  }
}

constexpr Row kAlignments[] = {
    {45108, L"Top Left", 65205},     {45109, L"Top Center", 65206},
    {45110, L"Top Right", 65207},    separator,
    {45111, L"Middle Left", 65208},  {45112, L"Middle Center", 65209},
    {45113, L"Middle Right", 65210}, separator,
    {45114, L"Bottom Left", 65211},  {45115, L"Bottom Center", 65212},
    {45116, L"Bottom Right", 65213},
};

constexpr Row kMerges[] = {
    {45105, L"Merge All", 65201},
    {45106, L"Merge By Row", 65202},
    {45107, L"Merge By Column", 65203},
};

constexpr Row kLocks[] = {
    {45117, L"Unlocked", 65214},
    {45118, L"Content Locked", 65215},
    {45119, L"Format Locked", 65216},
    {45120, L"Content and Format Locked", 65217},
};

constexpr Row kFormulas[] = {
    {45209, L"Sum", 65228},  {45210, L"Average", 65229},  {45211, L"Count", 65230},
    {45212, L"Cell", 65231}, {45213, L"Equation", 65232},
};

constexpr Row kDataFormats[] = {
    {45121, L"Angle", 65218},
    {45122, L"Currency", 65219},
    {45123, L"Date", 65220},
    {45124, L"Decimal Number", 65221},
    {45125, L"General", 65222},
    {45126, L"Percentage", 65223},
    {45127, L"Point", 65224},
    {45128, L"Text", 65225},
    {45129, L"Whole Number", 65226},
    separator,
    {45130, L"Custom Table Cell Format ...", 65227},
};

constexpr Row kColumns[] = {
    {45170, L"Insert Left", ColumnsLeft, ifChangeable},
    {45171, L"Insert Right", ColumnsRight, ifChangeable},
    {45172, L"Delete", DeleteColumns, ifChangeable},
    {45173, L"Size Equally", SizeColumns, ifChangeable},
};

constexpr Row kRows[] = {
    {45175, L"Insert Above", RowsAbove, ifChangeable},
    {45176, L"Insert Below", RowsBelow, ifChangeable},
    {45177, L"Delete", DeleteRows, ifChangeable},
    {45178, L"Size Equally", SizeRows, ifChangeable},
};

template <int count>
constexpr Row marked(unsigned caption, const wchar_t* text, const Row (&rows)[count], Row::Flags state,
                     Row::Items mark) {
  return {caption, text, 0, state, nullptr, L"", rows, count, mark};
}

// A field is edited in its own dialog; formulas only make sense in a single cell.
void addFieldItems(CMenu& menu, const State& state) {
  const TableCellRange& range = state.range;
  const bool isField = state.isOneCell && state.contentCount > 0 &&
                       state.table->contentType(range.topRow, range.leftColumn) == KxDb::kCellContentField;
  KxString text = isField ? messageText(45145, L"Edit Field") : messageText(45164, L"Field...");
  if (!state.isOneCell)
    text = upToDot(text);
  else if (text.view().find(L'.') == std::wstring_view::npos)
    text = text + L"...";
  menu.AppendMenu(greyedIf(!state.isOneCell), 65236, text);
  if (!state.isOneCell) return;
  CMenu formulas;
  formulas.CreatePopupMenu();
  fill(formulas, kFormulaMenu, state);
  menu.AppendMenu(MF_POPUP | greyedIf(state.isContentLocked),
                  reinterpret_cast<std::uintptr_t>(formulas.Detach()), messageText(45217, L"Formula"));
}

constexpr Row kInsertions[] = {
    {45163, L"Block...", 65235},
};

constexpr Row items(Row::Items add) { return {0, nullptr, 0, nullptr, nullptr, L"", nullptr, 0, add}; }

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

constexpr Row kCells[] = {
    items(addObjectMenuExtensions),
    {45214, L"Cut", 65249, unlessContentLocked},
    {45215, L"Copy", 65250},
    {45216, L"Paste", 65251, ifPasteable},
    kRecentInputs,
    separator,
    styles(addCellStyles),
    {45148, L"Background fill", 65233, unlessFormatLocked},
    marked(45149, L"Alignment", kAlignments, unlessFormatLocked, markAlignment),
    {45218, L"Borders...", 65253, unlessFormatLocked},
    marked(45150, L"Locking", kLocks, nullptr, markLocks),
    {45219, L"Data Format...", 65254, unlessFormatLocked},
    {45220, L"Match Cell", 65255, ifOneCell},
    {45160, L"Remove All Property Overrides", 65234, unlessFormatLocked},
    separator,
    items(addDataLinkItems),
    separator,
    marked(45162, L"Insert", kInsertions, unlessContentLocked, addFieldItems),
    {45165, L"Edit Text", 65248, unlessContentLocked},
    {45166, L"Manage Content...", 65237, ifManageable},
    {45222, L"Delete Content", 0, ifSeveralContents, nullptr, L"", nullptr, 0, addContentItems},
    {45168, L"Delete All Contents", 65239, unlessContentLocked},
    separator,
    popup(45169, L"Columns", kColumns),
    popup(45174, L"Rows", kRows),
    separator,
    popup(45179, L"Merge", kMerges, ifMergeable),
    {45180, L"Unmerge", 65204, ifUnmergeable},
    separator,
    {45223, L"Properties(&S)", 65256},
    {45255, L"Quick Properties", 65263},
};

constexpr Row kRowHeader[] = {
    items(addObjectMenuExtensions),
    {45195, L"Insert Row Above", RowsAbove, ifChangeable},
    {45196, L"Insert Row Below", RowsBelow, ifChangeable},
    {45197, L"Delete Row", DeleteRows, ifChangeable},
    kRecentInputs,
    separator,
    styles(addRowStyles),
};

constexpr Row kColumnHeader[] = {
    items(addObjectMenuExtensions),
    {45198, L"Insert Column Left", ColumnsLeft, ifChangeable},
    {45199, L"Insert Column Right", ColumnsRight, ifChangeable},
    {45200, L"Delete Column", DeleteColumns, ifChangeable},
    kRecentInputs,
    separator,
    styles(addColumnStyles),
};

void mark(CMenu& menu, unsigned first, unsigned last, unsigned marked) {
  menu.CheckMenuRadioItem(first, last, marked, MF_BYCOMMAND);
}

int contentCountOf(const KxDbTable* table, const TableCellRange& range) {
  return table && table->has(range.topRow, range.leftColumn)
             ? table->numContents(range.topRow, range.leftColumn)
             : 0;
}

}  // namespace

const TableMenu kCellMenu = kCells, kRowHeaderMenu = kRowHeader, kColumnHeaderMenu = kColumnHeader;
const TableMenu kAlignmentMenu = kAlignments, kMergeMenu = kMerges, kLockingMenu = kLocks,
                kFormulaMenu = kFormulas, kDataFormatMenu = kDataFormats;

TableMenuState::TableMenuState(KxEdTableInplaceEditor& edited)
    : editor(edited),
      table(edited.tableId()),
      range(edited.getRange()),
      isContentLocked(edited.isContentLocked()),
      isFormatLocked(edited.isFormatLocked()),
      isOneCell(table && table->has(range.topRow, range.leftColumn) &&
                blockAt(*table, range.topRow, range.leftColumn) == range),
      contentCount(contentCountOf(table.get(), range)) {}

KxString upToDot(const KxString& text) {
  const std::wstring_view whole = text.view();
  return std::wstring(whole.substr(0, whole.find(L'.')));
}

void markAlignment(CMenu& menu, const TableMenuState& state) {
  if (!state.table || isRangeAlignmentMixed(*state.table, state.range)) return;
  const int alignment = state.table->alignment(state.range.topRow, state.range.leftColumn);
  mark(menu, 65205, 65213, static_cast<unsigned>(65204 + alignment));
}

void markLocks(CMenu& menu, const TableMenuState& state) {
  if (!state.table || isRangeCellStateMixed(*state.table, state.range)) return;
  const KxDb::CellState locks = state.editor.cellState();
  const unsigned isContent = (locks & KxDb::kCellContentLocked) != 0,
                 isFormat = (locks & KxDb::kCellFormatLocked) != 0;
  mark(menu, 65214, 65217, 65214 + isContent + 2 * isFormat);
}

void markDataFormat(CMenu& menu, const TableMenuState& state) {
  std::optional<std::pair<int, int>> common;
  bool isMixed = !state.table;
  if (state.table)
    forEachRangeBlock(*state.table, state.range, [&](const TableCellRange& block) {
      std::pair<int, int> type;
      state.table->getDataType(block.topRow, block.leftColumn, type.first, type.second);
      isMixed = common && *common != type;
      common = type;
      return !isMixed;
    });
  const auto format = common && !isMixed ? menuIndexOfType(common->first, common->second) : std::nullopt;
  if (format) mark(menu, 65218, 65227, static_cast<unsigned>(65218 + *format));
}

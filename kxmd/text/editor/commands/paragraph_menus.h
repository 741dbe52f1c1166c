/*
 * Holds the alignment, list and column tables that the menu of multiline texts nests as popups,
 * with the functions that compute their flags. The list and column tables also serve as menus of
 * their own. State functions compare the selection or the text with the value a row stands for,
 * and list rows pass through lists(), which replaces their state with grey while numbering is
 * disabled.
 */
#pragma once

#include "text/editor/commands/commands.h"
#include "text/editor/commands/menu_parts.h"

// What the menu of a multiline text has for its paragraphs and columns.

namespace InplaceMenuParts {

// The selection may have no common alignment; then no row is checked. Otherwise the command's
// distance from AlignLeft plus 1 must match, so the second command is checked for alignment 2.
inline UINT alignment(const State& s, unsigned command) {
  const auto common = s.session.model->activeSelectionBase()->getAlignment();
  return checkedIf(common && *common == static_cast<int>(command - AlignLeft) + 1);
}
constexpr InplaceMenuRow kAlignments[] = {
    {32957, L"左对齐", AlignLeft, alignment},      {32958, L"居中", AlignCentre, alignment},
    {32959, L"右对齐", AlignRight, alignment},     {32960, L"对正", AlignJustified, alignment},
    {32961, L"分布", AlignDistributed, alignment},
};

// Grey replaces the given state, so a check mark disappears with it.
inline UINT lists(const State& s, UINT state) { return s.options().numberingDisabled ? MF_GRAYED : state; }
// The type is a template argument because a row's state function receives just the state and the
// command. A selection with mixed list types checks no row.
template <unsigned type>
UINT ofListType(const State& s, unsigned) {
  return lists(s, checkedIf(s.isListTypeCommon && s.listType == type));
}
inline UINT anyList(const State& s, unsigned) { return lists(s, 0); }

constexpr InplaceMenuRow kLetters[] = {
    {33024, L"Lowercase", ListLowerLetters, ofListType<kLowerLetters>},
    {33025, L"Uppercase", ListUpperLetters, ofListType<kUpperLetters>},
};
// The last row avoids lists() on purpose: it stays enabled while numbering is disabled, as it is
// the one that turns lists back on.
constexpr InplaceMenuRow kLists[] = {
    {33023, L"Off", NoList,
     [](const State& s, unsigned command) {
       // Shown grey and still checked, since with numbering disabled "Off" is what applies;
       // lists() would drop the check.
       return s.options().numberingDisabled ? MF_GRAYED | MF_CHECKED : ofListType<kNotNumbered>(s, command);
     }},
    popup(33026, L"Lettered", kLetters,
          [](const State& s, unsigned command) {
            // The popup is checked if either kind of letter is. With numbering disabled both calls
            // return MF_GRAYED, and combining them changes nothing.
            return ofListType<kLowerLetters>(s, command) | ofListType<kUpperLetters>(s, command);
          }),
    {33027, L"Numbered", ListNumbers, ofListType<kDecimal>},
    {33028, L"Bulleted", ListBullets, ofListType<kBullet>},
    separator(),
    {33029, L"Start", RestartList, anyList},
    {33030, L"Continue", ContinueList, anyList},
    separator(),
    {33031, L"Allow Auto Bullets and Numbering", ToggleAutolist,
     [](const State& s, unsigned) { return lists(s, checkedIf(!s.options().autolistDisabled)); }},
    {33032, L"Allow Bullets and Lists", ToggleLists,
     [](const State& s, unsigned) { return checkedIf(!s.options().numberingDisabled); }},
};

inline UINT needsWidth(const State& s, unsigned) { return isZero(s.text().width()) ? MF_DISABLED : 0; }
inline bool isDynamic(const State& s) { return s.text().getColumnType() == KxDbMText::kDynamicColumns; }
inline bool isStatic(const State& s) { return s.text().getColumnType() == KxDbMText::kStaticColumns; }

// These two rows exclude each other, and both are unchecked unless the columns are dynamic.
constexpr InplaceMenuRow kDynamicColumns[] = {
    {33014, L"自动高度", DynamicColumns,
     [](const State& s, unsigned) { return checkedIf(isDynamic(s) && s.text().getColumnAutoHeight()); }},
    {33015, L"手动高度", DynamicColumnsOfOwnHeights,
     [](const State& s, unsigned) { return checkedIf(isDynamic(s) && !s.text().getColumnAutoHeight()); }},
};
// The column type is tested too, so a dynamic text with three columns doesn't check "3" among the
// static ones.
inline UINT columnCount(const State& s, unsigned command) {
  return checkedIf(isStatic(s) && s.text().getColumnCount() == InplaceCommands::columnsOfCommand(command));
}
constexpr InplaceMenuRow kStaticColumns[] = {
    {0, L"2", TwoColumns, columnCount},  {0, L"3", ThreeColumns, columnCount},
    {0, L"4", FourColumns, columnCount}, {0, L"5", FiveColumns, columnCount},
    {0, L"6", SixColumns, columnCount},  {33017, L"其它...", MoreColumns},
};
// A text has one column type, so at most one of the first three rows is checked. The column break
// needs existing columns and is disabled without them.
constexpr InplaceMenuRow kColumns[] = {
    {33013, L"不分栏", NoColumns, [](const State& s, unsigned) { return checkedIf(!s.hasColumns()); }},
    popup(33016, L"动态栏", kDynamicColumns,
          [](const State& s, unsigned) { return checkedIf(isDynamic(s)); }),
    popup(33018, L"静态栏", kStaticColumns, [](const State& s, unsigned) { return checkedIf(isStatic(s)); }),
    separator(),
    {33019, L"插入分栏符\tAlt+Enter", InsertColumnBreak,
     [](const State& s, unsigned) { return s.hasColumns() ? 0 : MF_DISABLED; }},
    {33020, L"分栏设置", EditColumns},
};

}  // namespace InplaceMenuParts

#pragma once

#include "text/editor/commands/menu_parts.h"

// What the menu of a multiline text has for its paragraphs and columns.

namespace InplaceMenuParts {

inline UINT alignment(const State& s, unsigned command) {
  const auto common = s.session.model->activeSelectionBase()->getAlignment();
  return checkedIf(common && 64522 + *common == static_cast<int>(command));
}
constexpr InplaceMenuRow kAlignments[] = {
    {32957, L"左对齐", 64523, alignment}, {32958, L"居中", 64524, alignment},
    {32959, L"右对齐", 64525, alignment}, {32960, L"对正", 64526, alignment},
    {32961, L"分布", 64527, alignment},
};

inline UINT lists(const State& s, UINT state) { return s.options().numberingDisabled ? MF_GRAYED : state; }
template <unsigned type>
UINT ofListType(const State& s, unsigned) {
  return lists(s, checkedIf(s.isListTypeCommon && s.listType == type));
}
inline UINT anyList(const State& s, unsigned) { return lists(s, 0); }

constexpr InplaceMenuRow kLetters[] = {
    {33024, L"Lowercase", 64552, ofListType<kLowerLetters>},
    {33025, L"Uppercase", 64553, ofListType<kUpperLetters>},
};
constexpr InplaceMenuRow kLists[] = {
    {33023, L"Off", 64551,
     [](const State& s, unsigned command) {
       return s.options().numberingDisabled ? MF_GRAYED | MF_CHECKED : ofListType<kNotNumbered>(s, command);
     }},
    popup(33026, L"Lettered", kLetters,
          [](const State& s, unsigned command) {
            return ofListType<kLowerLetters>(s, command) | ofListType<kUpperLetters>(s, command);
          }),
    {33027, L"Numbered", 64554, ofListType<kDecimal>},
    {33028, L"Bulleted", 64555, ofListType<kBullet>},
    separator(),
    {33029, L"Start", 64556, anyList},
    {33030, L"Continue", 64557, anyList},
    separator(),
    {33031, L"Allow Auto Bullets and Numbering", 64558,
     [](const State& s, unsigned) { return lists(s, checkedIf(!s.options().autolistDisabled)); }},
    {33032, L"Allow Bullets and Lists", 64559,
     [](const State& s, unsigned) { return checkedIf(!s.options().numberingDisabled); }},
};

inline UINT needsWidth(const State& s, unsigned) { return isZero(s.text().width()) ? MF_DISABLED : 0; }
inline bool isDynamic(const State& s) { return s.text().getColumnType() == KxDbMText::kDynamicColumns; }
inline bool isStatic(const State& s) { return s.text().getColumnType() == KxDbMText::kStaticColumns; }

constexpr InplaceMenuRow kDynamicColumns[] = {
    {33014, L"自动高度", 64442,
     [](const State& s, unsigned) { return checkedIf(isDynamic(s) && s.text().getColumnAutoHeight()); }},
    {33015, L"手动高度", 64443,
     [](const State& s, unsigned) { return checkedIf(isDynamic(s) && !s.text().getColumnAutoHeight()); }},
};
inline UINT columnCount(const State& s, unsigned command) {
  return checkedIf(isStatic(s) && s.text().getColumnCount() + 64442 == static_cast<int>(command));
}
constexpr InplaceMenuRow kStaticColumns[] = {
    {0, L"2", 64444, columnCount}, {0, L"3", 64445, columnCount}, {0, L"4", 64446, columnCount},
    {0, L"5", 64447, columnCount}, {0, L"6", 64448, columnCount}, {33017, L"其它...", 64449},
};
constexpr InplaceMenuRow kColumns[] = {
    {33013, L"不分栏", 64441, [](const State& s, unsigned) { return checkedIf(!s.hasColumns()); }},
    popup(33016, L"动态栏", kDynamicColumns,
          [](const State& s, unsigned) { return checkedIf(isDynamic(s)); }),
    popup(33018, L"静态栏", kStaticColumns, [](const State& s, unsigned) { return checkedIf(isStatic(s)); }),
    separator(),
    {33019, L"插入分栏符\tAlt+Enter", 64450,
     [](const State& s, unsigned) { return s.hasColumns() ? 0 : MF_DISABLED; }},
    {33020, L"分栏设置", 64451},
};

}  // namespace InplaceMenuParts

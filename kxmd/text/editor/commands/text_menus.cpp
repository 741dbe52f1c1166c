/*
 * Assembles the two large context menus, one for multiline texts and one for dimension texts, from
 * shared rows, nested popups and rows of its own. Visibility tests adapt one table to several
 * situations: a table cell loses the paragraph and column rows, and a menu not opened over the
 * text loses the clipboard rows. The popups for columns, lists and symbols are also published as
 * separate menus, so an edit to one of those tables shows in both places.
 */
#include "text/editor/commands/commands.h"
#include "text/editor/commands/paragraph_menus.h"
#include "text/view/panel.h"

// The menus of multiline and dimension texts.

using namespace InplaceMenuParts;

namespace {

bool isMeasurement(const State& s) { return s.isMeasurement; }
// Table cells are edited with the same menu as multiline texts; this test hides what isn't offered
// in a cell.
bool isNoCell(const State& s) { return !s.session.isTableCell; }

// Whether something can be done with stacks.
bool isStackable(const State& s) { return s.canStack || s.isStack; }

// One function serves all character sets, as the command number tells it which row is asking.
UINT charset(const State& s, unsigned command) {
  return checkedIf(s.session.model->activeSelectionBase()->getCharset() ==
                   InplaceCommands::charsetOfCommand(command));
}
UINT autoCaps(const State& s, unsigned) { return checkedIf(s.session.model->autoCaps); }

// Without state functions, these rows look the same wherever the table is used: in the multiline
// menu, the dimension menu and the separate symbol menu.
constexpr InplaceMenuRow kSymbols[] = {
    {32903, L"度数(&D)\t%%d", InsertDegree},
    {32904, L"正/负(&P)\t%%p", InsertPlusMinus},
    {32905, L"直径(&I)\t%%c", InsertDiameter},
    separator(),
    {32906, L"几乎相等\t\\U+2248", InsertAlmostEqual},
    {32907, L"角度\t\\U+2220", InsertAngle},
    {32908, L"边界线\t\\U+E100", InsertBoundaryLine},
    {32909, L"中心线\t\\U+2104", InsertCentreLine},
    {32910, L"差值\t\\U+0394", InsertDelta},
    {32911, L"电相角\t\\U+0278", InsertElectricalPhase},
    {32912, L"流线\t\\U+E101", InsertFlowLine},
    {32913, L"恒等于\t\\U+2261", InsertIdentity},
    {32914, L"初始长度\t\\U+E200", InsertInitialLength},
    {32915, L"界碑线\t\\U+E102", InsertMonumentLine},
    {32916, L"不相等\t\\U+2260", InsertNotEqual},
    {32917, L"欧姆\t\\U+2126", InsertOhm},
    {32918, L"欧米加\t\\U+03A9", InsertOmega},
    {32919, L"地界线\t\\U+214A", InsertPropertyLine},
    {32920, L"下标 2\t\\U+2082", InsertSubscriptTwo},
    {32921, L"平方\t\\U+00B2", InsertSquared},
    {32922, L"立方\t\\U+00B3", InsertCubed},
    separator(),
    {32923, L"不间断空格(&S)\tCtrl+Shift+Space", InsertHardSpace},
    separator(),
    {32924, L"其它(&O)...", ShowCharacterMap},
};

constexpr InplaceMenuRow kCharsets[] = {
    {32929, L"中欧字符", CharsetCentralEuropean, charset},
    {32930, L"西里尔文", CharsetCyrillic, charset},
    {32931, L"希伯来语", CharsetHebrew, charset},
    {32932, L"阿拉伯语", CharsetArabic, charset},
    {32933, L"波罗的语", CharsetBaltic, charset},
    {32934, L"希腊语", CharsetGreek, charset},
    {32935, L"土耳其语", CharsetTurkish, charset},
    {32936, L"越南语", CharsetVietnamese, charset},
    {32937, L"日语", CharsetJapanese, charset},
    {32938, L"韩文", CharsetKorean, charset},
    {32939, L"简体中文(GB2312)", CharsetSimplifiedChinese, charset},
    {32940, L"繁体中文(BIG5)", CharsetTraditionalChinese, charset},
    {32941, L"西文", CharsetWestern, charset},
    {32942, L"泰语", CharsetThai, charset},
};

// In a table cell the first row alone remains.
constexpr InplaceMenuRow kPasteVariants[] = {
    {32948, L"无字符格式粘贴", PasteWithoutCharacterFormat, needsClipboard},
    {32949, L"无段落格式粘贴(&W)", PasteWithoutParagraphFormat, needsClipboard, isNoCell},
    {32950, L"无任何格式粘贴", PasteWithoutFormat, needsClipboard, isNoCell},
};
// Has the label of the first row above but runs PasteWithoutFormat, the command of the third.
constexpr InplaceMenuRow kDimensionPasteVariants[] = {
    {32948, L"无字符格式粘贴", PasteWithoutFormat, needsClipboard}};

// kDimensionRemovals picks its row by index 0, so the row for character format must stay first.
constexpr InplaceMenuRow kRemovals[] = {
    {32966, L"删除字符格式\tCtrl+Delete", RemoveCharacterFormat, needsSelection},
    {32967, L"删除段落格式", RemoveParagraphFormat, needsSelection, isNoCell},
    {32968, L"删除所有格式", RemoveAllFormat, needsSelection, isNoCell},
};
constexpr InplaceMenuRow kDimensionRemovals[] = {kRemovals[0]};

// Both large menus nest this table. The ruler row restricts itself to Multiline sessions outside
// table cells, so a dimension text in a session of another kind doesn't show it.
constexpr InplaceMenuRow kSettings[] = {
    kDisplayMode,
    {32974, L"显示工具栏", ToggleToolbar,
     [](const State&, unsigned) { return checkedIf(isInplaceToolbarVisible()); }},
    {32975, L"显示选项", ToggleOptionsRow,
     [](const State& s, unsigned) {
       // The flags are combined: while the toolbar is hidden the row is grey but still shows
       // whether the option is set.
       return greyedIf(!isInplaceToolbarVisible()) | checkedIf(!s.options().hideOptions);
     }},
    {32976, L"显示标尺", ToggleRuler,
     [](const State& s, unsigned) { return checkedIf(!s.options().hideRuler); },
     [](const State& s) { return s.session.kind == InplaceSession::Multiline && isNoCell(s); }},
    separator(),
    kCheckSpelling,
    {33010, L"Check Spelling Settings...", EditSpellingSettings, spellingOptions},
    {33011, L"Dictionaries...", EditDictionaries, spellingOptions},
    separator(),
    {32977, L"改变样式时显示提示", TogglePromptTextStyle,
     [](const State& s, unsigned) { return checkedIf(s.options().promptTextStyle); }},
    {32978, L"退出时显示保存修改提示", TogglePromptSave,
     [](const State& s, unsigned) { return checkedIf(s.options().promptSave); }},
};

// Stack and Unstack run the same command and differ in label and visibility. If the selection can
// be stacked, Stack appears, even if it is a stack already; Unstack appears for a stack that can't
// be stacked further. The two therefore never show together, while the properties row depends on
// isStack alone.
constexpr InplaceMenuRow kStack{32971, L"Stack", ToggleStack, nullptr,
                                [](const State& s) { return s.canStack; }};
constexpr InplaceMenuRow kUnstack{33044, L"Unstack", ToggleStack, nullptr,
                                  [](const State& s) { return s.isStack && !s.canStack; }};
constexpr InplaceMenuRow kStackProperties{32972, L"堆叠特性...", EditStack, nullptr,
                                          [](const State& s) { return s.isStack; }};

// Compared with the multiline table, this one has no alignment, list, column or background rows,
// and adds the row that turns the measurement into text, shown when exactly that mark is selected.
// The separators with a test carry the same condition as the group they belong to, so that no
// stray line is left when the group is hidden.
constexpr InplaceMenuRow kDimensionRows[] = {
    shownForText(kSelectAll),
    shownForText(kCut),
    shownForText(kCopy),
    shownForText(kPaste),
    popup(32951, L"选择性粘贴", kDimensionPasteVariants, nullptr, isForText),
    separator(isForText),
    kInsertField,
    kEditField,
    kUpdateField,
    kFieldToText,
    {32981, L"将标注转化为文字", MeasurementToText, nullptr, isMeasurement},
    popup(32925, L"符号(&S)", kSymbols),
    {32956, L"输入文字(&I)...", ImportText},
    separator(),
    kFind,
    kCase,
    {32965, L"自动大写", ToggleAutoCaps, autoCaps},
    popup(32943, L"字符集", kCharsets),
    separator(),
    {33022, L"合并段落", CombineParagraphs, needsSelection},
    popup(32969, L"删除格式", kDimensionRemovals, needsSelection),
    separator(isStackable),
    kStack,
    kUnstack,
    kStackProperties,
    separator(),
    popup(32979, L"编辑器设置", kSettings),
    kHelp,
    separator(),
    kCancel,
};

// The lists popup also needs session.numbering, without which the list commands return at once.
// The columns popup stays visible but is disabled for a text of zero width. The alignment,
// paragraph, list, column and background rows disappear in a table cell, together with the
// separators around the columns.
constexpr InplaceMenuRow kRows[] = {
    shownForText(kSelectAll),
    shownForText(kCut),
    shownForText(kCopy),
    {32947, L"粘贴\tCtrl+V", Paste, needsClipboard, isForText},
    popup(32951, L"选择性粘贴", kPasteVariants, nullptr, isForText),
    separator(isForText),
    kInsertField,
    kEditField,
    kUpdateField,
    kFieldToText,
    popup(32925, L"符号(&S)", kSymbols),
    {32956, L"输入文字(&I)...", ImportText},
    separator(),
    popup(32962, L"段落对齐", kAlignments, nullptr, isNoCell),
    {32963, L"段落...", EditParagraphs, nullptr, isNoCell},
    popup(33033, L"Bullets and Lists", kLists, nullptr,
          [](const State& s) { return isNoCell(s) && s.session.numbering; }),
    separator(isNoCell),
    popup(33012, L"分栏", kColumns, needsWidth, isNoCell),
    separator(isNoCell),
    kFind,
    kCase,
    {32965, L"自动大写", ToggleAutoCaps, autoCaps},
    popup(32943, L"字符集", kCharsets),
    separator(),
    {33022, L"合并段落", CombineParagraphs, needsSelection},
    popup(32969, L"删除格式", kRemovals, needsSelection),
    {32970, L"背景遮罩(&B)...", EditBackground, nullptr, isNoCell},
    separator(isStackable),
    kStack,
    kUnstack,
    kStackProperties,
    separator(),
    popup(32979, L"编辑器设置", kSettings),
    kHelp,
    separator(),
    kCancel,
};

}  // namespace

const InplaceMenu kTextMenu = kRows;
const InplaceMenu kDimensionMenu = kDimensionRows;
// These three reuse the popup tables as they are. Opened on their own they lack the tests of the
// popup row, such as needsWidth for the columns, and rely on the states of their own rows.
const InplaceMenu kColumnsMenu = kColumns;
const InplaceMenu kNumberingMenu = kLists;
const InplaceMenu kSymbolMenu = kSymbols;

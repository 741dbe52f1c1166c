/*
 * Builds the menus for the width and height of a text, the kind of a selected stack, and the list
 * actions of a marked paragraph. Small functions read the session to decide which rows are
 * disabled or checked. The list rows share anyList, which greys them while numbering is disabled.
 */
#include "text/editor/commands/paragraph_menus.h"
#include "text/editor/stacks.h"

// The menus of what stands around a text: its frame with the ruler, and the marks for lists and stacks.

using namespace InplaceMenuParts;

namespace {

// A text without columns gives false here, so its width row stays enabled; a count of 0 is treated
// like 1.
bool hasOneColumn(const State& s) { return s.hasColumns() && s.session.model->columns().count() <= 1; }

constexpr InplaceMenuRow kSetWidth{
    32992,     L"设置多行文字宽度",
    EditWidth, [](const State& s, unsigned) { return hasOneColumn(s) ? MF_DISABLED : 0; },
    nullptr,   L"..."};
constexpr InplaceMenuRow kSetHeight{32994,
                                    L"设置多行文字高度",
                                    EditHeight,
                                    [](const State& s, unsigned) {
                                      // With columns, the row is disabled just for dynamic ones
                                      // whose automatic height is off; static columns leave it
                                      // enabled. Without columns, a zero width disables it.
                                      const bool hasOwnHeight =
                                          s.hasColumns() ? isDynamic(s) && !s.text().getColumnAutoHeight()
                                                         : isZero(s.text().width());
                                      return hasOwnHeight ? MF_DISABLED : 0;
                                    },
                                    nullptr,
                                    L"..."};

constexpr InplaceMenuRow kDimensionFrameRows[] = {kSetWidth};
constexpr InplaceMenuRow kFrameRows[] = {
    {32963, L"段落...", EditParagraphs, needsWidth}, kSetWidth, kSetHeight};

// The L'\0' for "no stack" equals neither L'#' nor L'/', so both kind rows are then unchecked.
wchar_t separatorOfStack(const State& s) {
  const TextEditorStack* stack = selectedStack(s.session);
  return stack ? stack->separator() : L'\0';
}

constexpr InplaceMenuRow kStackRows[] = {
    {46009, L"Diagonal", StackDiagonally,
     [](const State& s, unsigned) { return checkedIf(separatorOfStack(s) == L'#'); }},
    {32602, L"Horizontal", StackHorizontally,
     [](const State& s, unsigned) { return checkedIf(separatorOfStack(s) == L'/'); }},
    separator(),
    {33044, L"Unstack", ToggleStack},
    {32972, L"Stack Properties", EditStack},
};

constexpr InplaceMenuRow kStop{33040, L"Stop Auto Bullets or Numbering", StopAutolists, anyList};
constexpr InplaceMenuRow kListRows[] = {
    {33037, L"Start", RestartListAtMark, anyList},
    {33038, L"Continue", ContinueListAtMark, anyList},
    {33039, L"Remove Bullets or Numbering", RemoveLabel, anyList},
    kStop,
};
constexpr InplaceMenuRow kPlainParagraphRows[] = {
    {33041, L"Redo Bullets or Numbering", RestoreLabel, anyList}, kStop};
constexpr InplaceMenuRow kStoppedListsRows[] = {
    {33042, L"Enable Auto Bullets or Numbering", AllowAutolists, anyList}};

}  // namespace

// A const at namespace scope is private to its source file unless declared extern before, so these
// definitions need the declarations of menu_state.h, which arrive through paragraph_menus.h.
const InplaceMenu kDimensionFrameMenu = kDimensionFrameRows;
const InplaceMenu kFrameMenu = kFrameRows;
const InplaceMenu kStackMenu = kStackRows;
const InplaceMenu kListMenu = kListRows;
const InplaceMenu kPlainParagraphMenu = kPlainParagraphRows;
const InplaceMenu kStoppedListsMenu = kStoppedListsRows;

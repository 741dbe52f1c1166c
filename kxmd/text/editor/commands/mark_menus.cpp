#include "text/editor/commands/paragraph_menus.h"
#include "text/editor/stacks.h"

// The menus of what stands around a text: its frame with the ruler, and the marks for lists and stacks.

using namespace InplaceMenuParts;

namespace {

bool hasOneColumn(const State& s) { return s.hasColumns() && s.session.model->columns().count() <= 1; }

constexpr InplaceMenuRow kSetWidth{
    32992,   L"设置多行文字宽度",
    64543,   [](const State& s, unsigned) { return hasOneColumn(s) ? MF_DISABLED : 0; },
    nullptr, L"..."};
constexpr InplaceMenuRow kSetHeight{32994,
                                    L"设置多行文字高度",
                                    64544,
                                    [](const State& s, unsigned) {
                                      const bool hasOwnHeight =
                                          s.hasColumns() ? isDynamic(s) && !s.text().getColumnAutoHeight()
                                                         : isZero(s.text().width());
                                      return hasOwnHeight ? MF_DISABLED : 0;
                                    },
                                    nullptr,
                                    L"..."};

constexpr InplaceMenuRow kDimensionFrameRows[] = {kSetWidth};
constexpr InplaceMenuRow kFrameRows[] = {{32963, L"段落...", 64488, needsWidth}, kSetWidth, kSetHeight};

wchar_t separatorOfStack(const State& s) {
  const TextEditorStack* stack = selectedStack(s.session);
  return stack ? stack->separator() : L'\0';
}

constexpr InplaceMenuRow kStackRows[] = {
    {46009, L"Diagonal", 65051,
     [](const State& s, unsigned) { return checkedIf(separatorOfStack(s) == L'#'); }},
    {32602, L"Horizontal", 65052,
     [](const State& s, unsigned) { return checkedIf(separatorOfStack(s) == L'/'); }},
    separator(),
    {33044, L"Unstack", 64652},
    {32972, L"Stack Properties", 64519},
};

constexpr InplaceMenuRow kStop{33040, L"Stop Auto Bullets or Numbering", 64563, anyList};
constexpr InplaceMenuRow kListRows[] = {
    {33037, L"Start", 64560, anyList},
    {33038, L"Continue", 64561, anyList},
    {33039, L"Remove Bullets or Numbering", 64562, anyList},
    kStop,
};
constexpr InplaceMenuRow kPlainParagraphRows[] = {{33041, L"Redo Bullets or Numbering", 64564, anyList},
                                                  kStop};
constexpr InplaceMenuRow kStoppedListsRows[] = {{33042, L"Enable Auto Bullets or Numbering", 64565, anyList}};

}  // namespace

const InplaceMenu kDimensionFrameMenu = kDimensionFrameRows;
const InplaceMenu kFrameMenu = kFrameRows;
const InplaceMenu kStackMenu = kStackRows;
const InplaceMenu kListMenu = kListRows;
const InplaceMenu kPlainParagraphMenu = kPlainParagraphRows;
const InplaceMenu kStoppedListsMenu = kStoppedListsRows;

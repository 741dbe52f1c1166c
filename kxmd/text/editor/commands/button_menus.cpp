#include "text/editor/commands/menu_parts.h"

// The menus of the panel's buttons that no other menu has.

using namespace InplaceMenuParts;

namespace {

UINT attachment(const State& s, unsigned command) {
  return checkedIf(64527 + s.text().attachment() == static_cast<int>(command));
}

constexpr InplaceMenuRow kAttachments[] = {
    {32734, L"左上\tTL", 64528, attachment}, {32735, L"中上\tTC", 64529, attachment},
    {32736, L"右上\tTR", 64530, attachment}, {32737, L"左中\tML", 64531, attachment},
    {32738, L"正中\tMC", 64532, attachment}, {32739, L"右中\tMR", 64533, attachment},
    {32740, L"左下\tBL", 64534, attachment}, {32741, L"中下\tBC", 64535, attachment},
    {32742, L"右下\tBR", 64536, attachment},
};

UINT spacing(const State& s, unsigned command) {
  constexpr int kMultiple = 3;
  const auto common = s.session.model->activeSelectionBase()->getLineSpacing();
  return checkedIf(common && common->style == kMultiple && isSame(common->factor, (command - 64535) * 0.5));
}

constexpr InplaceMenuRow kLineSpacings[] = {
    {0, L"1.0x", 64537, spacing}, {0, L"1.5x", 64538, spacing}, {0, L"2.0x", 64539, spacing},
    {0, L"2.5x", 64540, spacing}, {32743, L"其它...", 64541},   separator(),
    {32744, L"清除行距", 64542},
};

}  // namespace

const InplaceMenu kAttachmentMenu = kAttachments;
const InplaceMenu kLineSpacingMenu = kLineSpacings;

/*
 * Describes the two button menus for the attachment of the text and for its line spacing. A row
 * names a message, its text, the command it sends and, where it shows a state, the function that
 * decides on its check mark.
 */
#include "text/editor/commands/commands.h"
#include "text/editor/commands/menu_parts.h"

// The menus of the panel's buttons that no other menu has.

using namespace InplaceMenuParts;

namespace {

UINT attachment(const State& s, unsigned command) {
  // Attachments count from 1, so the first command stands for 1 and the ninth for 9. This holds
  // only while the command ids follow one another in the order of the rows below.
  return checkedIf(s.text().attachment() == static_cast<int>(command - AttachTopLeft) + 1);
}

constexpr InplaceMenuRow kAttachments[] = {
    {32734, L"左上\tTL", AttachTopLeft, attachment},
    {32735, L"中上\tTC", AttachTopCentre, attachment},
    {32736, L"右上\tTR", AttachTopRight, attachment},
    {32737, L"左中\tML", AttachMiddleLeft, attachment},
    {32738, L"正中\tMC", AttachMiddleCentre, attachment},
    {32739, L"右中\tMR", AttachMiddleRight, attachment},
    {32740, L"左下\tBL", AttachBottomLeft, attachment},
    {32741, L"中下\tBC", AttachBottomCentre, attachment},
    {32742, L"右下\tBR", AttachBottomRight, attachment},
};

UINT spacing(const State& s, unsigned command) {
  constexpr int kMultiple = 3;
  const auto common = s.session.model->activeSelectionBase()->getLineSpacing();
  // No factor is checked when getLineSpacing has no answer, or when the spacing isn't a multiple.
  // Factors are compared with isSame because they are floating-point numbers.
  return checkedIf(common && common->style == kMultiple &&
                   isSame(common->factor, InplaceCommands::spacingOfCommand(command)));
}

constexpr InplaceMenuRow kLineSpacings[] = {
    {0, L"1.0x", SingleSpacing, spacing}, {0, L"1.5x", OneAndHalfSpacing, spacing},
    {0, L"2.0x", DoubleSpacing, spacing}, {0, L"2.5x", TwoAndHalfSpacing, spacing},
    {32743, L"其它...", EditSpacing},     separator(),
    {32744, L"清除行距", ClearSpacing},
};

}  // namespace

// A const at namespace scope stays local to its file unless an extern declaration comes before it,
// so other files can use these menus only through such a declaration.
const InplaceMenu kAttachmentMenu = kAttachments;
const InplaceMenu kLineSpacingMenu = kLineSpacings;

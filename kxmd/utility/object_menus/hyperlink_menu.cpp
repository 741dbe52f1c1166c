#include "utility/object_menus/hyperlink_menu.h"

#include "dialogs/menu_row.h"
#include "kxcore/menu_macro.h"
#include "utility/object_menus/hyperlink_copies.h"

namespace {

enum Command : unsigned { kOpen = 100, kCopy, kKeep, kEdit };

// A link that isn't the object's own can only be followed.
bool isOwn(const KxEdHyperlink& link) { return link.nesting == 0 && link.isOwn == 1; }

void addOpening(CMenu& menu, const KxEdHyperlink& link) {
  menu.AppendMenu(MF_STRING, kOpen,
                  KxString().format(messageText(33605, L"打开 \"%s\" (&O)"), link.description));
}

using Row = MenuRow<KxEdHyperlink>;
constexpr Row kOpening = {0, nullptr, 0, nullptr, nullptr, L"", nullptr, 0, addOpening};
constexpr Row kEntries[] = {
    kOpening,
    Row::separator(isOwn),
    {33600, L"复制超链接(&C)", kCopy, nullptr, isOwn},
    {33601, L"添加到收藏夹(&A)...", kKeep, nullptr, isOwn},
    {33602, L"编辑超链接(&E)...", kEdit, nullptr, isOwn},
};
constexpr Row kMenu[] = {popup(33603, L"超链接", kEntries)};

}  // namespace

HMENU KxEdHyperlinkUiContext::getMenuContext(const KxRxClass*, const KxArray<KxDbObjectId>& objects) {
  if (objects.length() != 1 || !kxedGetHyperlink(objects[0], link_)) return nullptr;
  menu_.DestroyMenu();
  menu_.CreatePopupMenu();
  fill<KxEdHyperlink>(menu_, kMenu, link_);
  return menu_.m_hMenu;
}

void KxEdHyperlinkUiContext::onCommand(UINT id) {
  if (id == kOpen) kxedOpenHyperlink(link_.target, link_.subLocation);
  if (id == kCopy) copyHyperlink(link_);
  if (id == kKeep) addToFavourites(link_);
  if (id == kEdit) kxedMenuMacro(L"^C^C_hyperlink", false, true);
}

#include "utility/object_menus/object_menus.h"

#include <memory>

#include "kxdb/ole_frame.h"
#include "kxdb/table.h"
#include "utility/object_menus/hyperlink_menu.h"
#include "utility/object_menus/ole_menu.h"
#include "utility/object_menus/table_menu.h"

namespace {
std::unique_ptr<KxEdHyperlinkUiContext> hyperlinkMenu;
std::unique_ptr<KxEdOleUiContext> oleMenu;
std::unique_ptr<KxEdTableUiContext> tableMenu;
}  // namespace

void registerObjectContextMenus() {
  if (!hyperlinkMenu) {
    hyperlinkMenu = std::make_unique<KxEdHyperlinkUiContext>();
    kxedAddObjectContextMenu2(KxDbEntity::desc(), hyperlinkMenu.get(), nullptr);
  }
  if (!oleMenu) {
    oleMenu = std::make_unique<KxEdOleUiContext>();
    kxedAddObjectContextMenu(KxDbOle2Frame::desc(), oleMenu.get(), nullptr);
  }
  if (!tableMenu) {
    tableMenu = std::make_unique<KxEdTableUiContext>();
    kxedAddObjectContextMenu(KxDbTable::desc(), tableMenu.get(), nullptr);
  }
}

void withdrawObjectContextMenus() {
  if (hyperlinkMenu) kxedRemoveObjectContextMenu2(KxDbEntity::desc(), hyperlinkMenu.get());
  hyperlinkMenu.reset();
  if (oleMenu) kxedRemoveObjectContextMenu(KxDbOle2Frame::desc(), oleMenu.get());
  oleMenu.reset();
  if (tableMenu) kxedRemoveObjectContextMenu(KxDbTable::desc(), tableMenu.get());
  tableMenu.reset();
}

#include "utility/object_menus/ole_menu.h"

#include "dialogs/menu_row.h"
#include "kxcore/menu_macro.h"

namespace {

using Objects = KxArray<KxDbObjectId>;

constexpr struct {
  unsigned id;
  const wchar_t* command;
} kCommands[] = {{120, L"OLEOPEN"}, {121, L"OLERESET"}, {122, L"OLESCALE"}, {123, L"OLECONVERT"}};

// They work on one object.
UINT disabledForSeveral(const Objects& objects, unsigned) {
  return objects.length() > 1 ? MF_DISABLED : MF_ENABLED;
}

using Row = MenuRow<Objects>;
constexpr Row kEntries[] = {
    {33610, L"打开(&O)", 120, disabledForSeveral},
    Row::separator(),
    {33611, L"重置(&R)", 121, disabledForSeveral},
    {33612, L"文字大小(&T)...", 122, disabledForSeveral},
    Row::separator(),
    {33613, L"转化(&C)...", 123, disabledForSeveral},
};
constexpr Row kMenu[] = {popup(33614, L"OLE(&O)", kEntries)};

}  // namespace

HMENU KxEdOleUiContext::getMenuContext(const KxRxClass*, const Objects& objects) {
  menu_.DestroyMenu();
  menu_.CreatePopupMenu();
  fill<Objects>(menu_, kMenu, objects);
  return menu_.m_hMenu;
}

void KxEdOleUiContext::onCommand(UINT id) {
  for (const auto& known : kCommands)
    if (known.id == id) kxedMenuMacro(known.command, false, true);
}

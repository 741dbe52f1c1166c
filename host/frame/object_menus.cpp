/*
 * Builds the shortcut menu for the chosen objects out of menus that extensions supply. The kxed
 * functions at the end register extensions for a type in ObjectMenus. Its show method takes the
 * current selection, finds a type for all of it, asks each fitting extension for a menu and joins
 * the answers into one popup, whose chosen number leads back to the extension and its own id.
 * Extensions are held as bare pointers, so each must be removed before it is destroyed.
 */
#include "host/frame/object_menus.h"

#include <algorithm>

#include "afx/menu.h"
#include "host/host.h"
#include "host/kxcore/variables.h"
#include "kxcore/frame_services.h"
#include "kxcore/menu_macro.h"
#include "kxcore/selection_sets.h"
#include "kxcore/system.h"
#include "kxdb/entity.h"
#include "kxdb/entity_name.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

KXRX_DEFINE_ABSTRACT(KxEdUIContext, KxRxObject)

CVrObjectMenus::~CVrObjectMenus() = default;

namespace {

constexpr const wchar_t* kExtension = L"object menu";

// Several extensions may use the same ids, so the menu that the user sees numbers its entries itself.
class JoinedMenu {
 public:
  JoinedMenu() { menu_.CreatePopupMenu(); }

  void add(HMENU entries, KxEdUIContext* extension) {
    // Separates this extension's entries from earlier ones; the first menu gets no line above it.
    if (!choices_.empty()) menu_.AppendMenu(MF_SEPARATOR);
    copy(entries, menu_, extension);
  }
  bool isEmpty() const { return choices_.empty(); }

  void ask(int x, int y) const {
    const int chosen = CVrSystem::instance()->vrFrameServices()->trackPopupMenu(menu_.m_hMenu, x, y, 0, 0);
    if (chosen <= 0) return;
    // Numbers run on across extensions. If the first brought 3 entries and the second 2, number 4
    // is choices_[3], the second one's first entry.
    const Choice& choice = choices_[static_cast<std::size_t>(chosen - 1)];
    choice.extension->onCommand(choice.id);
  }

 private:
  struct Choice {
    KxEdUIContext* extension;
    UINT id;
  };

  // Rebuilds the entries in a menu of our own, going down into submenus, and leaves the
  // extension's menu unchanged.
  void copy(HMENU from, CMenu& to, KxEdUIContext* extension) {
    constexpr UINT kLook = MF_GRAYED | MF_DISABLED | MF_CHECKED;
    for (int i = 0; i < GetMenuItemCount(from); ++i) {
      const UINT position = static_cast<UINT>(i), state = GetMenuState(from, position, MF_BYPOSITION);
      // The first call only measures the text. The second gets one more than the length, because
      // its limit includes the closing null, for which a wstring has room.
      std::wstring text(static_cast<std::size_t>(GetMenuStringW(from, position, nullptr, 0, MF_BYPOSITION)),
                        L'\0');
      GetMenuStringW(from, position, text.data(), static_cast<int>(text.size()) + 1, MF_BYPOSITION);
      // Has to be asked before MF_SEPARATOR: for a submenu, GetMenuState puts the number of its
      // entries into the high byte, so 8 entries would look like a separator.
      if (const HMENU inner = GetSubMenu(from, i)) {
        CMenu submenu;
        submenu.CreatePopupMenu();
        copy(inner, submenu, extension);
        // Detach leaves the submenu to its parent menu; otherwise the local CMenu would destroy it
        // at the end of this block.
        to.AppendMenu(MF_POPUP | (state & kLook), reinterpret_cast<std::uintptr_t>(submenu.Detach()),
                      text.c_str());
      } else if (state & MF_SEPARATOR) {
        to.AppendMenu(MF_SEPARATOR);
      } else {
        // Stored before the entry is appended, so that the size is already its number. Counting
        // from 1 keeps 0 free for no choice.
        choices_.push_back({extension, GetMenuItemID(from, i)});
        to.AppendMenu(state & kLook, choices_.size(), text.c_str());
      }
    }
  }

  CMenu menu_;
  std::vector<Choice> choices_;  // by the numbers of their entries, from 1 on
};

// Turns the selection set into object ids. Members without a name or an id are left out, so the
// result can be shorter than the set, or empty.
KxArray<KxDbObjectId> chosenObjects() {
  KxArray<KxDbObjectId> objects;
  KxResBuf* chosen = nullptr;
  if (kxedSSGetFirst(nullptr, &chosen) != RTNORM || !chosen) return objects;
  int count = 0;
  kxedSSLength(chosen->name, count);
  for (int i = 0; i < count; ++i) {
    KxGdsName name;
    KxDbObjectId id;
    if (kxedSSName(chosen->name, i, name) == RTNORM && kxdbGetObjectId(id, name) == Kstx::eOk)
      objects.append(id);
  }
  kxedSSFree(chosen->name);
  kxutRelRb(chosen);
  return objects;
}

// Needs at least one object. Objects of a single class give that class; a mixture gives KxDbEntity
// at once, even if the classes share a closer base.
const KxRxClass* commonType(const KxArray<KxDbObjectId>& objects) {
  const KxRxClass* type = objects[0].objectClass();
  const bool isCommon =
      std::all_of(objects.begin(), objects.end(), [&](KxDbObjectId id) { return id.objectClass() == type; });
  return isCommon ? type : KxDbEntity::desc();
}

}  // namespace

// Goes through the entries twice, first for the ordinary ones and then for the last ones, each
// time in the order of registration. An entry without a type fits every type.
KxArray<KxEdUIContext*> ObjectMenus::extensionsFor(const KxRxClass* type) const {
  KxArray<KxEdUIContext*> fitting;
  for (const bool isLast : {false, true})
    for (const Entry& entry : entries_)
      if (entry.isLast == isLast && (!entry.type || type->isDerivedFrom(entry.type)))
        fitting.append(entry.extension);
  return fitting;
}

// Only an exact repetition is refused: the same extension may stand here for several types, or
// both as an ordinary and as a last one, with a ledger entry each time.
bool ObjectMenus::add(const Entry& entry) {
  if (!entry.extension || std::find(entries_.begin(), entries_.end(), entry) != entries_.end()) return false;
  entries_.push_back(entry);
  Machine::current().ledger.take(kExtension, entry.extension);
  return true;
}

bool ObjectMenus::remove(const Entry& entry) {
  // add lets no equal entries in, so at most one goes and a single give balances the ledger.
  if (std::erase(entries_, entry) == 0) return false;
  Machine::current().ledger.give(kExtension, entry.extension);
  return true;
}

void ObjectMenus::show(int x, int y) const {
  const KxArray<KxDbObjectId> objects = chosenObjects();
  if (objects.isEmpty()) return;
  constexpr int kForChosenObjects = 2;  // of SHORTCUTMENU; otherwise the button is the Enter key
  // Tests one bit of the variable: 11 contains 2 and brings the menu, 9 doesn't and sends Enter.
  if (!(Host::current().variables.integer(L"SHORTCUTMENU") & kForChosenObjects)) {
    kxedSendCommand(L"\n");
    return;
  }
  // Safe from an empty list only because of the return above.
  const KxRxClass* type = commonType(objects);
  JoinedMenu menu;
  for (KxEdUIContext* extension : extensionsFor(type))
    if (const HMENU entries = extension->getMenuContext(type, objects)) menu.add(entries, extension);
  if (!menu.isEmpty()) menu.ask(x, y);
}

bool kxedAddObjectContextMenu(KxRxClass* type, KxEdUIContext* extension, const void*) {
  return Host::current().part<ObjectMenus>().add({type, extension, false});
}
bool kxedRemoveObjectContextMenu(KxRxClass* type, KxEdUIContext* extension) {
  return Host::current().part<ObjectMenus>().remove({type, extension, false});
}
// Differs from kxedAddObjectContextMenu only in isLast. As that is part of the comparison, an
// entry has to be removed by the function that matches the one that added it.
bool kxedAddObjectContextMenu2(KxRxClass* type, KxEdUIContext* extension, const void*) {
  return Host::current().part<ObjectMenus>().add({type, extension, true});
}
bool kxedRemoveObjectContextMenu2(KxRxClass* type, KxEdUIContext* extension) {
  return Host::current().part<ObjectMenus>().remove({type, extension, true});
}

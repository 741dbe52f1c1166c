/*
 * Keeps menus as lists of items by handle, and lets the user choose from one as text. A submenu is
 * an item whose id is the handle of another menu, so searching, showing and destroying go down
 * recursively. The menu functions of Windows find the current machine's Menus and work on a Place,
 * which names a list and an index in it. TrackPopupMenu shows the menu through a MenuWait and has
 * the pump wait until an entry is chosen or the menu is closed.
 */
#include "platform/machine/menus.h"

#include <algorithm>
#include <string>

#include "platform/machine/call_log.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "platform/strings/whole_number.h"
#include "platform/user/wait.h"
#include "strings/characters.h"
#include "strings/format.h"
#include "win/system_menu.h"

namespace {

constexpr const wchar_t* kMenu = L"menu";

// The id is a handle only when MF_POPUP is set; otherwise it is the number of a command.
HMENU submenu(const MenuItem& item) {
  return item.flags & MF_POPUP ? reinterpret_cast<HMENU>(item.id) : nullptr;
}

constexpr UINT kLook = MF_GRAYED | MF_DISABLED | MF_CHECKED;

Menus::Place findItem(HMENU menu, UINT item, UINT flags) {
  return Machine::current().menus.find(menu, item, flags);
}

MenuItem makeItem(UINT flags, std::uintptr_t id, LPCWSTR text) {
  // MF_BYPOSITION tells how an item is looked for and is no state of the item, so it isn't stored.
  return {flags & ~MF_BYPOSITION, id, text ? text : L""};
}

// Sets some of the states that an item can have, and answers them as they were.
int change(HMENU menu, UINT item, UINT flags, UINT states) {
  const Menus::Place found = findItem(menu, item, flags);
  if (!found) return -1;
  const UINT before = found->flags & states;
  // Bits outside states stay as they are, so checking an entry doesn't enable a grey one.
  found->flags = (found->flags & ~states) | (flags & states);
  return static_cast<int>(before);
}

// The user chooses an item by its number or by its text.
class MenuWait : public Wait {
 public:
  // The look is taken once, so name() tells what was shown even if the menu changes during the
  // wait.
  explicit MenuWait(HMENU menu) : menu_(menu), look_(Machine::current().menus.look(menu)) {
    Machine::current().transcript.show(Channel::Dialog, look_);
  }

  int chosen() const { return static_cast<int>(chosen_); }

  std::wstring name() const override { return L"the menu\n" + look_; }
  bool isOver() const override { return isOver_; }
  void show() override {
    if (Machine::current().user.typist == Typist::Person)
      Machine::current().transcript.show(Channel::Prompt,
                                         L"Menu (the text or number of an entry, Esc = close): ");
  }

  Taken take(const Step& given) override {
    const Step step = asAnswer(given);
    if (step.verb == L"esc") {
      isOver_ = true;
      return Taken::Yes;
    }
    if (step.verb != L"click" && step.verb != L"text")
      return step.verb == L"enter" || step.verb == L"key" || step.verb == L"type" ? Taken::Refused
                                                                                  : Taken::No;
    // Only entries that can be chosen are found, so a grey one is treated like one that isn't
    // there.
    const std::vector<std::uintptr_t> found = Machine::current().menus.named(menu_, step.argument);
    if (found.size() == 1) {
      chosen_ = found.front();
      isOver_ = true;
      return Taken::Yes;
    }
    if (found.empty()) return step.verb == L"text" ? Taken::Refused : Taken::No;
    std::wstring numbers;
    // Lists the numbers of all entries that match, since a number can still tell them apart.
    for (const std::uintptr_t id : found) numbers += (numbers.empty() ? L"" : L", ") + std::to_wstring(id);
    Machine::current().transcript.show(
        Channel::Alert, text::format(L"\"%s\" stands there more than once: %s.\n", step.argument, numbers));
    return Taken::Refused;
  }

 private:
  const HMENU menu_;
  const std::wstring look_;
  // Stays 0 when the menu is closed without a choice. No entry can be mistaken for that, as
  // named() doesn't find the id 0.
  std::uintptr_t chosen_ = 0;
  bool isOver_ = false;
};

// Without the mark of its key and the keys that do the same.
std::wstring plainText(const std::wstring& text) {
  // Cuts at whichever comes first; where neither is found, npos keeps the whole text.
  // "&Open...\tCtrl+O" becomes "&Open...", then "Open...", then "Open". "Name(&N)..." becomes
  // "Name" at once.
  std::wstring plain = text.substr(0, std::min(text.find(L'\t'), text.find(L"(&")));
  std::erase(plain, L'&');
  for (const std::wstring_view dots : {L"...", L"…"})
    if (plain.ends_with(dots)) plain.resize(plain.size() - dots.size());
  return std::wstring(text::trim(plain));
}

}  // namespace

HMENU Menus::create() {
  const HMENU menu = reinterpret_cast<HMENU>(++lastHandle_);
  // Naming the key is enough to enter an empty list, by which find() knows the menu from now on.
  menus_[menu];
  Machine::current().ledger.take(kMenu);
  return menu;
}

std::vector<MenuItem>* Menus::find(HMENU menu) {
  const auto found = menus_.find(menu);
  return found == menus_.end() ? nullptr : &found->second;
}

Menus::Place Menus::find(HMENU menu, UINT item, UINT flags) {
  std::vector<MenuItem>* items = find(menu);
  if (!items) return {};
  // A position counts in this menu alone; submenus are searched only for ids.
  if (flags & MF_BYPOSITION) return item < items->size() ? Place{items, item} : Place();
  for (std::size_t i = 0; i < items->size(); ++i) {
    const MenuItem& known = (*items)[i];
    if (known.flags & MF_POPUP) {
      // Goes depth first in the order of the items. The submenu's own id is a handle and isn't
      // compared with the number wanted.
      if (const Place inner = find(submenu(known), item, flags)) return inner;
    } else if (known.id == item && !(known.flags & MF_SEPARATOR)) {
      return {items, i};
    }
  }
  return {};
}

bool Menus::destroy(HMENU menu) {
  // Taken out before its submenus are destroyed, so even a menu that contains itself comes to an
  // end. For an item without a submenu the handle is null, nothing is extracted and the call just
  // answers false.
  const auto found = menus_.extract(menu);
  if (!found) return false;
  for (const MenuItem& item : found.mapped()) destroy(submenu(item));
  Machine::current().ledger.give(kMenu);
  return true;
}

HMENU Menus::systemMenuOf(HWND window) {
  // Enters a null handle for a window that is asked about for the first time, and the menu is then
  // made in its place.
  HMENU& menu = systemMenus_[window];
  if (!menu) {
    menu = create();
    AppendMenuW(menu, 0, SC_CLOSE, L"Close");
  }
  return menu;
}

bool Menus::canClose(HWND window) {
  const auto found = systemMenus_.find(window);
  // A window whose system menu nobody has asked for can be closed. Otherwise Close must still be
  // there and not be greyed or disabled.
  return found == systemMenus_.end() || offers(found->second, SC_CLOSE);
}

void Menus::forgetWindow(HWND window) {
  if (const auto found = systemMenus_.extract(window)) destroy(found.mapped());
}

std::wstring Menus::look(HMENU menu, std::wstring_view indent) {
  std::wstring look;
  // The menu has to exist, here as in offers() and named().
  for (const MenuItem& item : *find(menu)) {
    // The order matters: CheckMenuRadioItem sets MF_CHECKED along with isMarked, so the mark must
    // be tested before the check.
    const wchar_t* state = item.flags & MF_GRAYED    ? L" (disabled)"
                           : item.isMarked           ? L" (marked)"
                           : item.flags & MF_CHECKED ? L" (checked)"
                                                     : L"";
    if (item.flags & MF_SEPARATOR)
      look += text::format(L"%s  --\n", indent);
    else if (find(submenu(item)))
      look += text::format(L"%s  %s%s:\n%s", indent, item.text, state,
                           this->look(submenu(item), std::wstring(indent) + L"  "));
    else
      look += text::format(L"%s  %d: %s%s\n", indent, item.id, item.text, state);
  }
  return look;
}

bool Menus::offers(HMENU menu, std::uintptr_t id) {
  for (const MenuItem& item : *find(menu)) {
    // A disabled submenu is passed over with everything in it.
    if (item.flags & (MF_GRAYED | MF_DISABLED | MF_SEPARATOR)) continue;
    // An id of 0 is not offered, as 0 stands for no choice.
    if (find(submenu(item)) ? offers(submenu(item), id) : id && item.id == id) return true;
  }
  return false;
}

std::vector<std::uintptr_t> Menus::named(HMENU menu, std::wstring_view name) {
  name = text::trim(name);
  // A whole number is always taken as an id. It counts only if the menu offers it, and the texts
  // aren't searched then.
  if (const auto id = text::wholeNumber(name)) {
    const auto number = static_cast<std::uintptr_t>(*id);
    return offers(menu, number) ? std::vector{number} : std::vector<std::uintptr_t>();
  }
  // Both sides are made plain, so "open" finds "&Open...\tCtrl+O".
  const std::wstring wanted = plainText(std::wstring(name));
  std::vector<std::uintptr_t> found;
  for (const MenuItem& item : *find(menu)) {
    if (item.flags & (MF_GRAYED | MF_DISABLED | MF_SEPARATOR)) continue;
    if (find(submenu(item))) {
      const std::vector<std::uintptr_t> inner = named(submenu(item), name);
      // The same text in two submenus gives both ids, and the caller has to deal with that.
      found.insert(found.end(), inner.begin(), inner.end());
    } else if (item.id && text::equalNoCase(plainText(item.text), wanted)) {
      found.push_back(item.id);
    }
  }
  return found;
}

HMENU CreatePopupMenu() { return Machine::current().menus.create(); }

BOOL AppendMenuW(HMENU menu, UINT flags, std::uintptr_t id, LPCWSTR text) {
  // No list is as long as the greatest UINT, so InsertMenuW finds no such position and puts the
  // item at the end.
  return InsertMenuW(menu, ~0u, flags | MF_BYPOSITION, id, text);
}

// Behind all others when there aren't so many.
BOOL InsertMenuW(HMENU menu, UINT before, UINT flags, std::uintptr_t id, LPCWSTR text) {
  std::vector<MenuItem>* items = Machine::current().menus.find(menu);
  if (!items) return FALSE;
  Menus::Place place = findItem(menu, before, flags);
  if (!place) {
    // Only a position that is too high means the end; an id that isn't found is an error.
    if (!(flags & MF_BYPOSITION)) return FALSE;
    place = {items, items->size()};
  }
  // Goes into the list where the item was found. Looked for by id, that may be a submenu's list
  // and not the one of the menu given.
  place.items->insert(place.items->begin() + static_cast<std::ptrdiff_t>(place.at),
                      makeItem(flags, id, text));
  return TRUE;
}

BOOL ModifyMenuW(HMENU menu, UINT item, UINT flags, std::uintptr_t id, LPCWSTR text) {
  const Menus::Place place = findItem(menu, item, flags);
  if (!place) return FALSE;
  // Must be read before the item is overwritten, since the item holds the only handle at hand.
  const HMENU before = submenu(*place);
  *place = makeItem(flags, id, text);
  // A submenu that the new item still refers to has to survive; just one that was replaced goes.
  if (before != submenu(*place)) Machine::current().menus.destroy(before);
  return TRUE;
}

BOOL RemoveMenu(HMENU menu, UINT item, UINT flags) {
  const Menus::Place place = findItem(menu, item, flags);
  if (!place) return FALSE;
  // The item goes, but a submenu it led to lives on, and whoever removes it has to destroy it or
  // use it elsewhere. DeleteMenu destroys it as well.
  place.items->erase(place.items->begin() + static_cast<std::ptrdiff_t>(place.at));
  return TRUE;
}

BOOL DeleteMenu(HMENU menu, UINT item, UINT flags) {
  const Menus::Place place = findItem(menu, item, flags);
  if (!place) return FALSE;
  // Read first, because the item that holds the handle is gone after RemoveMenu.
  const HMENU inner = submenu(*place);
  RemoveMenu(menu, item, flags);
  Machine::current().menus.destroy(inner);
  return TRUE;
}

int EnableMenuItem(HMENU menu, UINT item, UINT flags) {
  // Both states are replaced together, so flags with neither of them make the entry available
  // again.
  return change(menu, item, flags, MF_GRAYED | MF_DISABLED);
}

int CheckMenuItem(HMENU menu, UINT item, UINT flags) {
  const int before = change(menu, item, flags, MF_CHECKED);
  // An ordinary check takes the place of a radio mark, which look() would otherwise go on showing.
  // The item is sure to be found, as change() has just found it.
  if (before >= 0) findItem(menu, item, flags)->isMarked = false;
  return before;
}

BOOL CheckMenuRadioItem(HMENU menu, UINT first, UINT last, UINT marked, UINT flags) {
  // The entry to be marked must exist before any other loses its mark. Gaps elsewhere in the range
  // are passed over.
  if (marked < first || marked > last || !findItem(menu, marked, flags)) return FALSE;
  for (UINT item = first; item <= last; ++item) {
    const Menus::Place place = findItem(menu, item, flags);
    if (!place) continue;
    place->isMarked = item == marked;
    place->flags = (place->flags & ~MF_CHECKED) | (item == marked ? MF_CHECKED : 0);
  }
  return TRUE;
}

BOOL SetMenuItemBitmaps(HMENU menu, UINT item, UINT flags, HGDIOBJ__* unchecked, HGDIOBJ__* checked) {
  if (!findItem(menu, item, flags)) return FALSE;
  // The pictures aren't kept with the item; the log just notes for each whether one was given.
  Machine::current().calls.add(L"SetMenuItemBitmaps", L"%d, %d, %d", item, unchecked != nullptr,
                               checked != nullptr);
  return TRUE;
}

int GetMenuItemCount(HMENU menu) {
  const std::vector<MenuItem>* items = Machine::current().menus.find(menu);
  return items ? static_cast<int>(items->size()) : -1;
}

HMENU GetSubMenu(HMENU menu, int position) {
  const Menus::Place place = findItem(menu, static_cast<UINT>(position), MF_BYPOSITION);
  return place ? submenu(*place) : nullptr;
}

UINT GetMenuItemID(HMENU menu, int position) {
  const Menus::Place place = findItem(menu, static_cast<UINT>(position), MF_BYPOSITION);
  // A submenu has no number of its own and gets the same answer as a missing item.
  return !place || submenu(*place) ? ~0u : static_cast<UINT>(place->id);
}

// For a submenu also how many items it has.
UINT GetMenuState(HMENU menu, UINT item, UINT flags) {
  const Menus::Place place = findItem(menu, item, flags);
  if (!place) return ~0u;
  const HMENU inner = submenu(*place);
  // The number of items stands above the lowest eight bits: a plain submenu with three items gives
  // 3 << 8 | MF_POPUP, which is 768 + 16 = 784. Other flags are masked out so that they don't mix
  // with the number.
  return inner ? (place->flags & (kLook | MF_POPUP)) | static_cast<UINT>(GetMenuItemCount(inner)) << 8
               : place->flags;
}

int GetMenuStringW(HMENU menu, UINT item, LPWSTR text, int room, UINT flags) {
  const Menus::Place place = findItem(menu, item, flags);
  if (!place) return 0;
  const std::wstring& all = place->text;
  // Without a buffer this tells the length of the text, not counting the closing zero.
  if (!text || room <= 0) return static_cast<int>(all.size());
  // One place is kept for the zero: with room for 5, "Close" is cut to the 4 letters "Clos".
  const std::size_t length = std::min(all.size(), static_cast<std::size_t>(room - 1));
  text[all.copy(text, length)] = L'\0';
  return static_cast<int>(length);
}

BOOL DestroyMenu(HMENU menu) { return Machine::current().menus.destroy(menu); }

int TrackPopupMenu(HMENU menu, int, int) {
  Machine& machine = Machine::current();
  // Must come before the wait is made, whose constructor reads the menu at once.
  if (!machine.menus.find(menu)) return 0;
  // What was looked for to grey an entry was refused to nobody.
  machine.clipboard.hasRefused = machine.clipboard.hadRefused;
  MenuWait wait(menu);
  // Returns to the caller only when the wait is over, and chosen() is then the entry's id or 0.
  machine.pump.await(wait);
  return wait.chosen();
}

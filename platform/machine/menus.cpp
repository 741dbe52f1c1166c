#include "platform/machine/menus.h"

#include "afx/menu.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "strings/format.h"

namespace {

constexpr const wchar_t* kMenu = L"menu";

HMENU submenu(const MenuItem& item) {
  return item.flags & MF_POPUP ? reinterpret_cast<HMENU>(item.id) : nullptr;
}

std::uintptr_t idOf(const Step& step) {
  return step.verb == L"click" ? std::wcstoul(step.argument.c_str(), nullptr, 10) : 0;
}

}  // namespace

HMENU Menus::create() {
  const HMENU menu = reinterpret_cast<HMENU>(++lastHandle_);
  menus_[menu];
  Machine::current().ledger.take(kMenu);
  return menu;
}

std::vector<MenuItem>* Menus::find(HMENU menu) {
  const auto found = menus_.find(menu);
  return found == menus_.end() ? nullptr : &found->second;
}

bool Menus::destroy(HMENU menu) {
  const auto found = menus_.extract(menu);
  if (!found) return false;
  for (const MenuItem& item : found.mapped()) destroy(submenu(item));
  Machine::current().ledger.give(kMenu);
  return true;
}

std::wstring Menus::look(HMENU menu, std::wstring_view indent) {
  std::wstring look;
  for (const MenuItem& item : *find(menu)) {
    const wchar_t* state = item.flags & MF_GRAYED    ? L" (disabled)"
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
    if (item.flags & (MF_GRAYED | MF_DISABLED | MF_SEPARATOR)) continue;
    if (find(submenu(item)) ? offers(submenu(item), id) : id && item.id == id) return true;
  }
  return false;
}

HMENU CreatePopupMenu() { return Machine::current().menus.create(); }

BOOL AppendMenuW(HMENU menu, UINT flags, std::uintptr_t id, LPCWSTR text) {
  std::vector<MenuItem>* items = Machine::current().menus.find(menu);
  if (items) items->push_back({flags, id, text ? text : L""});
  return items != nullptr;
}

BOOL DestroyMenu(HMENU menu) { return Machine::current().menus.destroy(menu); }

int TrackPopupMenu(HMENU menu, int, int) {
  Machine& machine = Machine::current();
  if (!machine.menus.find(menu)) return 0;
  const std::wstring look = machine.menus.look(menu);
  machine.transcript.show(Channel::Dialog, look);
  const auto accepts = [&](const Step& step) {
    return step.verb == L"esc" || machine.menus.offers(menu, idOf(step));
  };
  const auto step = machine.pump.next({L"the menu\n" + look, accepts});
  return step ? static_cast<int>(idOf(*step)) : 0;
}

/*
 * Runs the popup list of a combo box on entries that belong to the box. Messages that only read
 * entries are answered here, those that change them are not passed to the entries, and a click
 * hands the index to the choose function given to create.
 */
#include "platform/controls/drop_list.h"

#include "platform/machine/machine.h"
#include "win/drop_list.h"

HWND DropList::create(HWND box, Entries& entries, std::function<void(int)> choose) {
  Windows& windows = Machine::current().windows;
  const HWND handle = windows.create({.parent = box, .style = WS_POPUP, .id = -1, .className = L"ComboLBox"});
  const auto window = windows.find(handle);
  // The list keeps a reference to the entries, so they must outlive it.
  const auto list = std::make_shared<DropList>(*window, entries);
  list->choose_ = std::move(choose);
  window->control = list;
  return handle;
}

// Nobody has to be told of it who has opened it.
void DropList::show(HWND list, HWND box, int boxHeight, int height) {
  const auto window = Machine::current().windows.find(list);
  if (!window) return;
  RECT place;
  GetWindowRect(box, &place);
  // With a box at top 20 and a boxHeight of 22 the list starts at 42, as wide as the box.
  MoveWindow(list, place.left, place.top + boxHeight, place.right - place.left, height, FALSE);
  window->isSeen = true;
  ShowWindow(list, SW_SHOWNOACTIVATE);
}

int DropList::entryAt(int y) const {
  const int entry = y / entries_.height;
  // The sign of y is tested too, because -5 / 16 is 0 and would hit the first entry.
  return y >= 0 && entries_.has(entry) ? entry : LB_ERR;
}

LRESULT DropList::handle(UINT message, WPARAM wParam, LPARAM lParam) {
  if (!changesEntries(message))
    if (const auto answer = entries_.handle(message, wParam, lParam, false)) return *answer;
  switch (message) {
    case LB_GETITEMRECT: {
      const int entry = static_cast<int>(wParam);
      RECT& place = *reinterpret_cast<RECT*>(lParam);
      GetClientRect(window_.handle, &place);
      place.top = entry * entries_.height;
      place.bottom = place.top + entries_.height;
      return entries_.has(entry) ? 0 : LB_ERR;
    }
    case WM_LBUTTONDOWN:
      if (const int entry = entryAt(GET_Y_LPARAM(lParam)); entry != LB_ERR) choose_(entry);
      return 0;
    default:
      return Control::handle(message, wParam, lParam);
  }
}

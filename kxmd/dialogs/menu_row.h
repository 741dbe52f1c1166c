#pragma once

#include <span>

#include "access/local_message.h"
#include "afx/menu.h"

constexpr UINT checkedIf(bool on) { return on ? MF_CHECKED : 0; }
constexpr UINT greyedIf(bool on) { return on ? MF_GRAYED : 0; }

// An item of a menu, which may lead to a menu of its own. How it looks depends on what the menu is for.
template <typename State>
struct MenuRow {
  using Flags = UINT (*)(const State& state, unsigned command);
  using Test = bool (*)(const State& state);
  using Items = void (*)(CMenu& menu, const State& state);

  unsigned caption;               // of the host's texts; 0 where the default is all there is
  const wchar_t* defaultCaption;  // none for a line between two groups
  unsigned command = 0;
  Flags state = nullptr;        // the menu's flags, none when not given
  Test isShown = nullptr;       // always when not given
  const wchar_t* ending = L"";  // behind the caption
  const MenuRow* rows = nullptr;
  int rowCount = 0;
  // Adds items that no table holds: to the row's own menu, or in its place when it has no caption.
  Items items = nullptr;

  static constexpr MenuRow separator(Test isShown = nullptr) { return {0, nullptr, 0, nullptr, isShown}; }
};

template <typename State, int count>
constexpr MenuRow<State> popup(unsigned caption, const wchar_t* text, const MenuRow<State> (&rows)[count],
                               typename MenuRow<State>::Flags state = nullptr,
                               typename MenuRow<State>::Test isShown = nullptr) {
  return {caption, text, 0, state, isShown, L"", rows, count};
}

// With no other items than those that the function adds.
template <typename State>
constexpr MenuRow<State> popup(unsigned caption, const wchar_t* text, void (*items)(CMenu&, const State&),
                               typename MenuRow<State>::Test isShown = nullptr) {
  return {caption, text, 0, nullptr, isShown, L"", nullptr, 0, items};
}

template <typename State>
using MenuRows = std::span<const MenuRow<State>>;

template <typename State>
void fill(CMenu& menu, std::type_identity_t<MenuRows<State>> rows, const State& state) {
  for (const MenuRow<State>& row : rows) {
    if (row.isShown && !row.isShown(state)) continue;
    const UINT flags = row.state ? row.state(state, row.command) : 0;
    const auto caption = [&] {
      return (row.caption ? messageText(row.caption, row.defaultCaption) : KxString(row.defaultCaption)) +
             row.ending;
    };
    if (!row.defaultCaption) {
      row.items ? row.items(menu, state) : void(menu.AppendMenu(MF_SEPARATOR));
    } else if (row.rows || row.items) {
      CMenu submenu;
      submenu.CreatePopupMenu();
      fill(submenu, {row.rows, static_cast<std::size_t>(row.rowCount)}, state);
      if (row.items) row.items(submenu, state);
      menu.AppendMenu(MF_POPUP | flags, reinterpret_cast<std::uintptr_t>(submenu.Detach()), caption());
    } else {
      menu.AppendMenu(MF_STRING | flags, row.command, caption());
    }
  }
}

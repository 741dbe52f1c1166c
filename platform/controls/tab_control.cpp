/*
 * Changes the selected tab by arrow keys or by a named action. Both end in turnTo, which asks the
 * parent before the change and tells it afterwards.
 */
#include "platform/controls/tab_control.h"

#include <algorithm>

#include "platform/controls/plain_caption.h"
#include "strings/characters.h"
#include "win/controls.h"
#include "win/keys.h"

LRESULT TabControl::handle(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case TCM_GETCURSEL:
      return selected;
    case TCM_GETITEMCOUNT:
      return static_cast<LRESULT>(tabs.size());
    case WM_KEYDOWN:
      // Other keys name the present tab, and a step past either end names none; turnTo ignores
      // both.
      turnTo(selected + (wParam == VK_RIGHT) - (wParam == VK_LEFT));
      return 0;
    default:
      return Control::handle(message, wParam, lParam);
  }
}

void TabControl::turnTo(int tab) {
  if (tab == selected || !has(tab)) return;
  NMHDR notice;
  if (notify(notice, TCN_SELCHANGING)) return;
  // Set between the two notices, so a parent that asks for the selection gets the old tab in the
  // first and the new one in the second.
  selected = tab;
  notify(notice, TCN_SELCHANGE);
}

std::function<void()> TabControl::action(std::wstring_view verb, const std::wstring& argument) {
  const auto named = std::find_if(tabs.begin(), tabs.end(), [&](const std::wstring& tab) {
    return text::equalNoCase(plainCaption(tab), plainCaption(argument));
  });
  // "#2" means index 1. A caption that isn't found gives the number of tabs, which has() rejects.
  const int tab = argument.starts_with(L'#')
                      ? static_cast<int>(std::wcstol(argument.c_str() + 1, nullptr, 10)) - 1
                      : static_cast<int>(named - tabs.begin());
  if (verb != L"set" || !has(tab)) return nullptr;
  return [this, tab] { turnTo(tab); };
}

std::wstring TabControl::look() const {
  std::wstring all;
  for (int i = 0; has(i); ++i) {
    const std::wstring& tab = tabs[static_cast<std::size_t>(i)];
    all += (i ? L" | " : L"") + (i == selected ? L"[" + tab + L"]" : tab);
  }
  return all;
}

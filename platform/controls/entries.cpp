/*
 * Keeps the entries of a list and answers the LB_ messages about them, for the control that owns
 * the list. An empty answer tells that control to treat the message itself. Inserting and removing
 * keep the selected index on the same entry; drawing and telling the parent are left to the
 * caller.
 */
#include "platform/controls/entries.h"

#include <algorithm>
#include <cwchar>

#include "strings/characters.h"

std::optional<LRESULT> Entries::handle(UINT message, WPARAM wParam, LPARAM lParam, bool isSorted) {
  const auto at = static_cast<int>(wParam);
  const auto text = [&] { return reinterpret_cast<LPCWSTR>(lParam); };
  switch (message) {
    case LB_ADDSTRING:
      return insert(isSorted ? placeFor(text()) : count(), text());
    case LB_INSERTSTRING:
      // A negative place means the end; one equal to the count also appends.
      return at > count() ? LB_ERR : insert(at < 0 ? count() : at, text());
    case LB_DELETESTRING:
      return remove(at);
    case LB_RESETCONTENT:
      all_.clear();
      selected = LB_ERR;
      return 0;
    case LB_SETCURSEL:
      return selected = has(at) ? at : LB_ERR;
    case LB_GETCURSEL:
      return selected;
    case LB_GETCOUNT:
      return count();
    case LB_FINDSTRING:
    case LB_FINDSTRINGEXACT:
      return find(text(), at, message == LB_FINDSTRINGEXACT);
    case LB_SELECTSTRING:
      if (const int found = find(text(), at, false); found != LB_ERR) return selected = found;
      return LB_ERR;
    case LB_GETTEXT:
      // After copying, this falls through to answer with the length. The buffer must have room for
      // the text and its closing zero.
      if (has(at)) std::wcscpy(reinterpret_cast<LPWSTR>(lParam), this->text(at).c_str());
      [[fallthrough]];
    case LB_GETTEXTLEN:
      return has(at) ? static_cast<LRESULT>(this->text(at).size()) : LB_ERR;
    case LB_GETITEMDATA:
      return has(at) ? all_[wParam].data : LB_ERR;
    case LB_SETITEMDATA:
      if (!has(at)) return LB_ERR;
      all_[wParam].data = lParam;
      return 0;
    case LB_GETCHECK:
      return has(at) ? all_[wParam].check : 0;
    case LB_SETCHECK:
      if (has(at)) all_[wParam].check = static_cast<int>(lParam);
      return 0;
    default:
      return std::nullopt;
  }
}

int Entries::find(std::wstring_view text, int after, bool isWhole) const {
  for (int i = 1; i <= count(); ++i) {
    // The search starts behind the given entry and tries that one last: with three entries and
    // after = 1 the order is 2, 0, 1. LB_ERR is -1 and so starts at 0.
    const int at = (std::max(after, -1) + i) % count();
    const std::wstring_view entry = this->text(at);
    if (text::equalNoCase(isWhole ? entry : entry.substr(0, text.size()), text)) return at;
  }
  return LB_ERR;
}

int Entries::placeFor(std::wstring_view text) const {
  const auto isBefore = [](std::wstring_view typed, const Entry& entry) {
    return text::compareNoCase(typed, entry.text) < 0;
  };
  // Needs entries that are already in order. An equal text goes behind those already there.
  return static_cast<int>(std::upper_bound(all_.begin(), all_.end(), text, isBefore) - all_.begin());
}

int Entries::insert(int at, LPCWSTR text) {
  all_.insert(all_.begin() + at, {text});
  // With nothing selected the index is -1, which is below any place and stays.
  if (selected >= at) ++selected;
  return at;
}

int Entries::remove(int at) {
  if (!has(at)) return LB_ERR;
  all_.erase(all_.begin() + at);
  // Removing entry 1 while 3 is selected leaves 2 selected; removing the selected one leaves none.
  if (selected == at) selected = LB_ERR;
  if (selected > at) --selected;
  return count();
}

void Entries::draw(DRAWITEMSTRUCT item, const std::function<void(const DRAWITEMSTRUCT&)>& byOwner) const {
  // The caller gives the rectangle of the first entry, and its height becomes the step for the
  // others.
  const LONG step = item.rcItem.bottom - item.rcItem.top;
  for (int i = 0; i < count(); ++i) {
    item.itemID = static_cast<UINT>(i);
    item.itemData = static_cast<std::uintptr_t>(all_[item.itemID].data);
    item.itemState = i == selected ? ODS_SELECTED : 0;
    byOwner(item);
    item.rcItem.top += step;
    item.rcItem.bottom += step;
  }
}

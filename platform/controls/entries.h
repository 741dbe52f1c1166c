#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "win/painting.h"

constexpr int kEntryHeight = 16;

constexpr bool changesEntries(UINT message) {
  return message == LB_ADDSTRING || message == LB_INSERTSTRING || message == LB_DELETESTRING ||
         message == LB_RESETCONTENT || message == LB_SETCURSEL || message == LB_SELECTSTRING;
}

// The entries of a list box or of a combo box's list. One of them may be selected.
class Entries {
 public:
  struct Entry {
    std::wstring text;
    LPARAM data = 0;
    int check = 0;
  };

  // Handles the messages of a list box that are about its entries; none when it isn't one of them.
  std::optional<LRESULT> handle(UINT message, WPARAM wParam, LPARAM lParam, bool isSorted);

  int count() const { return static_cast<int>(all_.size()); }
  bool has(int at) const { return at >= 0 && at < count(); }
  bool isChecked(int at) const { return all_[static_cast<std::size_t>(at)].check != 0; }
  void turnCheck(int at) { all_[static_cast<std::size_t>(at)].check = !isChecked(at); }
  const std::wstring& text(int at) const { return all_[static_cast<std::size_t>(at)].text; }
  // The next entry after the given one that is, or that begins with, a text in any case; from the top again
  // at the end.
  int find(std::wstring_view text, int after, bool isWhole) const;

  // Lets the owner of a control draw each entry, below the others from the given height on.
  void draw(DRAWITEMSTRUCT item, const std::function<void(const DRAWITEMSTRUCT&)>& byOwner) const;

  int selected = LB_ERR;
  int height = kEntryHeight;  // of each

 private:
  int placeFor(std::wstring_view text) const;
  int insert(int at, LPCWSTR text);
  int remove(int at);

  std::vector<Entry> all_;
};

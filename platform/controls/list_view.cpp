/*
 * Implements the list of rows and columns, with selection, focus, check boxes and editing of the
 * first column. The mouse, the keys and the user's steps change rows through select and turnCheck,
 * and both rely on setState, which keeps focus and single selection unique and sends
 * LVN_ITEMCHANGED. Nearly all notices go through notifyOf, which adds the row's own data. As the
 * parent may change the list while it handles a notice, the order of changing and telling matters.
 */
#include "platform/controls/list_view.h"

#include <algorithm>
#include <set>
#include <utility>

#include "platform/controls/shown_rows.h"
#include "strings/characters.h"
#include "strings/format.h"

const std::wstring& ListView::text(int row, int column) const {
  // A reference is returned, so the empty text has to outlive the call.
  static const std::wstring none;
  if (!has(row) || column < 0) return none;
  const auto& texts = rows[static_cast<std::size_t>(row)].texts;
  return static_cast<std::size_t>(column) < texts.size() ? texts[static_cast<std::size_t>(column)] : none;
}

int ListView::insert(int at, const Row& row) {
  at = std::clamp(at, 0, count());
  if (window_.style & (LVS_SORTASCENDING | LVS_SORTDESCENDING)) {
    const bool rises = window_.style & LVS_SORTASCENDING;
    const auto isBefore = [&](const Row& first, const Row& second) {
      const int order = text::compareNoCase(first.texts[0], second.texts[0]);
      return rises ? order < 0 : order > 0;
    };
    // A sorted list ignores the wanted place. Rows are compared by their first text, which must
    // exist, and an equal one goes behind those already there.
    at = static_cast<int>(std::upper_bound(rows.begin(), rows.end(), row, isBefore) - rows.begin());
  }
  rows.insert(rows.begin() + at, row);
  redraw();
  if (extendedStyle_ & LVS_EX_CHECKBOXES) this->row(at).state |= kUnchecked;
  return at;
}

DWORD ListView::setExtendedStyle(DWORD style) {
  const DWORD before = std::exchange(extendedStyle_, style);
  // Only when the style is newly switched on do all rows start unchecked; setting it again keeps
  // their checks.
  if (style & ~before & LVS_EX_CHECKBOXES) setState(-1, kUnchecked, LVIS_STATEIMAGEMASK);
  return before;
}

void ListView::turnCheck(int at) {
  const bool isChecked = (row(at).state & LVIS_STATEIMAGEMASK) == kChecked;
  setState(at, isChecked ? kUnchecked : kChecked, LVIS_STATEIMAGEMASK);
}

bool ListView::remove(int at) {
  if (!has(at)) return false;
  // The parent hears of the lost selection and focus first, then of the deletion. The row is
  // erased last, so that both notices can still carry its data.
  setState(at, 0, LVIS_SELECTED | LVIS_FOCUSED);
  notifyOf(LVN_DELETEITEM, at);
  rows.erase(rows.begin() + at);
  redraw();
  return true;
}

void ListView::clear() {
  setState(-1, 0, LVIS_SELECTED | LVIS_FOCUSED);
  // One notice with -1 stands for all rows; there is no LVN_DELETEITEM for each.
  notifyOf(LVN_DELETEALLITEMS, -1);
  rows.clear();
  redraw();
}

void ListView::setText(int at, int column, const std::wstring& text) {
  if (!has(at) || column < 0) return;
  auto& texts = row(at).texts;
  // Missing columns are filled with empty texts: a row with one text that gets column 3 ends up
  // with four. The larger size is taken so that later columns aren't cut off.
  texts.resize(std::max(texts.size(), static_cast<std::size_t>(column) + 1));
  texts[static_cast<std::size_t>(column)] = text;
  redraw();
  notifyOf(LVN_ITEMCHANGED, at, LVIF_TEXT);
}

// Changes the bits in the mask to those in the state and leaves the others; a negative row means
// all rows. The parent is told only if something changed.
void ListView::setState(int at, UINT state, UINT mask) {
  if (at < 0) {
    for (int i = 0; i < count(); ++i) setState(i, state, mask);
    return;
  }
  if (!has(at)) return;
  // Only one row has the focus, and only one is selected where no more may be.
  UINT single = state & mask & LVIS_FOCUSED;
  if (window_.style & LVS_SINGLESEL) single |= state & mask & LVIS_SELECTED;
  // The other rows lose the bit before this one gets it. These inner calls set no bits, so they
  // don't go through the rows again.
  for (int i = 0; single && i < count(); ++i)
    if (i != at) setState(i, 0, single);
  // The notices of the other rows may have led the parent to remove this one.
  if (!has(at)) return;
  const UINT before = row(at).state, after = (before & ~mask) | (state & mask);
  if (before == after) return;
  row(at).state = after;
  redraw();
  notifyOf(LVN_ITEMCHANGED, at, LVIF_STATE, after, before);
}

// Finds the next row that has all the given bits, without starting over at the top; -1 as the
// start includes row 0.
int ListView::next(int after, UINT state) const {
  for (int i = std::max(after, -1) + 1; i < count(); ++i)
    if ((rows[static_cast<std::size_t>(i)].state & state) == state) return i;
  return -1;
}

RECT ListView::rectOf(int row) const {
  LONG width = 0;
  for (const Column& column : columns) width += column.width;
  return {0, row * rowHeight, width, (row + 1) * rowHeight};
}

RECT ListView::rectOf(int row, int column) const {
  RECT rect = rectOf(row);
  rect.right = 0;
  // With widths of 100 and 50, column 1 spans 100 to 150. A column past the last gives the last
  // one's place.
  for (int i = 0; i <= column && i < static_cast<int>(columns.size()); ++i) {
    rect.left = rect.right;
    rect.right += columns[static_cast<std::size_t>(i)].width;
  }
  return rect;
}

int ListView::rowAt(POINT point) const {
  // A negative height is caught first, as the division would round it to row 0.
  const int at = point.y < 0 ? -1 : point.y / rowHeight;
  return has(at) ? at : -1;
}

LRESULT ListView::notifyOf(UINT code, int at, UINT changed, UINT newState, UINT oldState) {
  NMLISTVIEW notice{};
  notice.iItem = at;
  notice.uChanged = changed;
  notice.uNewState = newState;
  notice.uOldState = oldState;
  if (has(at)) notice.lParam = static_cast<LPARAM>(row(at).data);
  return notify(notice.hdr, code);
}

void ListView::select(const std::vector<int>& chosen) {
  // Rows that stay selected aren't switched off and on again, so the parent gets no notices about
  // them.
  const std::set<int> stay(chosen.begin(), chosen.end());
  for (int i = 0; i < count(); ++i)
    if (!stay.contains(i)) setState(i, 0, LVIS_SELECTED);
  for (const int at : chosen) {
    // The last of the chosen rows gets the focus. With none chosen the loop doesn't run, and the
    // focus stays where it was.
    const UINT state = at == chosen.back() ? LVIS_SELECTED | LVIS_FOCUSED : LVIS_SELECTED;
    setState(at, state, state);
  }
}

void ListView::pressKey(WPARAM key) {
  NMLVKEYDOWN notice{};
  notice.wVKey = static_cast<WORD>(key);
  notify(notice.hdr, LVN_KEYDOWN);
  // Looked up after the notice, since the parent may have moved the focus. Without a focused row,
  // Down goes from -1 to row 0.
  const int focused = next(-1, LVIS_FOCUSED), to = focused + stepOf(key);
  if (to != focused && has(to)) select({to});
  if (key == VK_SPACE && extendedStyle_ & LVS_EX_CHECKBOXES && has(focused)) turnCheck(focused);
}

LRESULT ListView::handle(UINT message, WPARAM wParam, LPARAM lParam) {
  const POINT point{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
  switch (message) {
    case WM_KEYDOWN:
      pressKey(wParam);
      return 0;
    case WM_LBUTTONDOWN:
    case WM_RBUTTONDOWN:
    case WM_LBUTTONDBLCLK: {
      const int at = rowAt(point);
      // A click beside the rows clears the selection, and its notice carries -1. The row is
      // selected before the parent hears of the click.
      select(at < 0 ? std::vector<int>() : std::vector{at});
      notifyOf(message == WM_LBUTTONDOWN ? NM_CLICK : message == WM_RBUTTONDOWN ? NM_RCLICK : NM_DBLCLK, at);
      return 0;
    }
    case LVM_EDITLABEL:
      return reinterpret_cast<LRESULT>(editLabel(static_cast<int>(wParam)));
    default:
      return Control::handle(message, wParam, lParam);
  }
}

// The rows that the user names: by their first text or as "#2", several with ";" between them.
bool ListView::chosenRows(std::wstring_view argument, std::vector<int>& chosen) const {
  // "alpha; #3" gives the row whose first text is "alpha" in any case, and row index 2. One name
  // without a row makes the whole argument fail.
  while (!argument.empty()) {
    const std::size_t end = std::min(argument.find(L';'), argument.size());
    const std::wstring name(text::trim(argument.substr(0, end)));
    argument.remove_prefix(std::min(end + 1, argument.size()));
    // "#" without a number becomes -1 and so no row. A name starts at 0 and is searched for from
    // there.
    int at = name.starts_with(L'#') ? static_cast<int>(std::wcstol(name.c_str() + 1, nullptr, 10)) - 1 : 0;
    while (!name.starts_with(L'#') && has(at) && !text::equalNoCase(text(at, 0), name)) ++at;
    if (!has(at)) return false;
    chosen.push_back(at);
  }
  return chosen.size() < 2 || !(window_.style & LVS_SINGLESEL);
}

std::function<void()> ListView::action(std::wstring_view verb, const std::wstring& argument) {
  constexpr struct {
    const wchar_t* verb;
    UINT notice;
  } kClicks[] = {{L"set", NM_CLICK}, {L"dblclick", NM_DBLCLK}, {L"rclick", NM_RCLICK}};
  std::vector<int> chosen;
  if (verb == L"check") {
    if (!(extendedStyle_ & LVS_EX_CHECKBOXES) || !chosenRows(argument, chosen)) return nullptr;
    return [this, chosen] {
      for (const int at : chosen) turnCheck(at);
    };
  }
  for (const auto& click : kClicks) {
    if (click.verb != verb) continue;
    if (!chosenRows(argument, chosen)) return nullptr;
    // A click on rows that are selected already leaves them so.
    if (chosen.empty() && verb != L"set")
      for (int at = next(-1, LVIS_SELECTED); at >= 0; at = next(at, LVIS_SELECTED)) chosen.push_back(at);
    // An empty "set" clears the selection, while the other clicks without an argument act on the
    // rows selected when the step was looked up.
    return [this, chosen, notice = click.notice] {
      select(chosen);
      notifyOf(notice, chosen.empty() ? -1 : chosen.back());
    };
  }
  return nullptr;
}

HWND ListView::editLabel(int at) {
  if (!(window_.style & LVS_EDITLABELS) || !has(at)) return nullptr;
  // Must come before editedRow_ is set, because ending an earlier edit resets it to -1. What was
  // typed there is dropped.
  endEdit(false);
  NMLVDISPINFOW notice{};
  notice.item.iItem = at;
  // The parent refuses the edit with an answer other than 0.
  if (notify(notice.hdr, LVN_BEGINLABELEDIT)) return nullptr;
  editedRow_ = at;
  return openEdit(text(at, 0), rectOf(at, 0));
}

void ListView::takeLabel(std::wstring* typed) {
  const int at = std::exchange(editedRow_, -1);
  NMLVDISPINFOW notice{};
  notice.item.iItem = at;
  notice.item.pszText = typed ? typed->data() : nullptr;
  // The parent has the last word: the text is stored only if it answers other than 0. When the
  // user gave up it gets a null text, and the row stays as it was.
  if (notify(notice.hdr, LVN_ENDLABELEDIT) && typed) setText(at, 0, *typed);
}

void ListView::paint(HDC context) {
  if (!(window_.style & LVS_OWNERDRAWFIXED)) return;
  MEASUREITEMSTRUCT measure{.CtlType = ODT_LISTVIEW,
                            .CtlID = static_cast<UINT>(window_.id),
                            .itemHeight = static_cast<UINT>(rowHeight)};
  SendMessageW(window_.parent, WM_MEASUREITEM, measure.CtlID, reinterpret_cast<LPARAM>(&measure));
  // The height that the parent filled in also serves rowAt and rectOf. It is at least 1, because
  // rowAt divides by it.
  rowHeight = std::max(static_cast<int>(measure.itemHeight), 1);
  for (int i = 0; i < count(); ++i)
    drawByOwner({.CtlType = ODT_LISTVIEW,
                 .itemID = static_cast<UINT>(i),
                 .itemState = (row(i).state & LVIS_SELECTED ? ODS_SELECTED : 0) |
                              (row(i).state & LVIS_FOCUSED ? ODS_FOCUS : 0),
                 .hDC = context,
                 .rcItem = rectOf(i),
                 .itemData = row(i).data});
}

std::wstring ListView::look() const {
  std::wstring titles;
  for (const Column& column : columns) titles += (titles.empty() ? L"" : L" | ") + column.text;
  const auto state = [this](int at) { return rows[static_cast<std::size_t>(at)].state; };
  const auto line = [&](int at) {
    std::wstring all;
    if (extendedStyle_ & LVS_EX_CHECKBOXES)
      all = (state(at) & LVIS_STATEIMAGEMASK) == kChecked ? L"[x] " : L"[ ] ";
    // The row being edited shows in quotes what stands in the edit so far, not its stored text.
    all += at == editedRow_ ? L"\"" + edited() + L"\"" : text(at, 0);
    for (int column = 1; column < static_cast<int>(columns.size()); ++column)
      all += L" | " + text(at, column);
    return all;
  };
  return titles + shownRows(
                      count(), [&](int at) { return (state(at) & LVIS_SELECTED) != 0; }, line);
}

#include "platform/controls/tree_view.h"

#include <algorithm>
#include <utility>

#include "platform/controls/shown_rows.h"
#include "platform/machine/machine.h"
#include "platform/user/input.h"
#include "strings/characters.h"
#include "strings/format.h"

namespace {

bool isBelow(const TreeItem* item, const TreeItem* ancestor) {
  for (; item; item = item->parent)
    if (item == ancestor) return true;
  return false;
}

void addShown(const TreeItem& parent, std::vector<HTREEITEM>& all) {
  for (const auto& child : parent.children) {
    all.push_back(child.get());
    if (child->state & TVIS_EXPANDED) addShown(*child, all);
  }
}

int stateOf(const TreeItem* item) { return static_cast<int>((item->state & TVIS_STATEIMAGEMASK) >> 12); }

int depthOf(const TreeItem* item) { return item->parent->parent ? depthOf(item->parent) + 1 : 0; }

// The item that "parent/child" names, in any case; also one whose own text holds the "/".
HTREEITEM find(const TreeItem& parent, std::wstring_view path) {
  for (const auto& child : parent.children) {
    if (text::equalNoCase(child->text, path)) return child.get();
    const std::size_t length = child->text.size();
    if (path.size() > length && path[length] == L'/' &&
        text::equalNoCase(path.substr(0, length), child->text))
      if (const HTREEITEM found = find(*child, path.substr(length + 1))) return found;
  }
  return nullptr;
}

}  // namespace

HTREEITEM TreeView::insert(std::unique_ptr<TreeItem> item, HTREEITEM after) {
  if (!item->parent || item->parent == TVI_ROOT) item->parent = &root;
  if (window_.style & TVS_CHECKBOXES) item->state |= kUnchecked;
  auto& siblings = item->parent->children;
  auto at = siblings.end();
  if (after == TVI_FIRST) at = siblings.begin();
  if (after == TVI_SORT)
    at = std::find_if(siblings.begin(), siblings.end(),
                      [&](const auto& other) { return text::compareNoCase(other->text, item->text) > 0; });
  if (has(after) && after->parent == item->parent) at = std::next(after->place);
  at = siblings.insert(at, std::move(item));
  (*at)->place = at;
  items_.insert(at->get());
  return at->get();
}

void TreeView::forget(const TreeItem& item) {
  items_.erase(&item);
  for (const auto& child : item.children) forget(*child);
}

bool TreeView::remove(HTREEITEM item) {
  if (item == TVI_ROOT || !item) {
    endEdit(false);
    select(nullptr);
    items_.clear();
    root.children.clear();
    return true;
  }
  if (!has(item)) return false;
  if (isBelow(edited_, item)) endEdit(false);
  // The selection goes to what stands in its place.
  if (isBelow(selected, item)) {
    const HTREEITEM near = next(item) ? next(item) : previous(item);
    select(near ? near : item->parent == &root ? nullptr : item->parent);
  }
  forget(*item);
  item->parent->children.erase(item->place);
  return true;
}

HTREEITEM TreeView::next(HTREEITEM item) const {
  const auto after = std::next(item->place);
  return after == item->parent->children.end() ? nullptr : after->get();
}

HTREEITEM TreeView::previous(HTREEITEM item) const {
  return item->place == item->parent->children.begin() ? nullptr : std::prev(item->place)->get();
}

LRESULT TreeView::notifyOf(UINT code, HTREEITEM before, HTREEITEM item, UINT what) {
  NMTREEVIEW notice{};
  notice.action = what;
  for (auto [told, of] : {std::pair(&notice.itemOld, before), std::pair(&notice.itemNew, item)})
    if (of) *told = {of, of->state, nullptr, static_cast<LPARAM>(of->data)};
  return notify(notice.hdr, code);
}

void TreeView::select(HTREEITEM item) {
  if (item == selected || notifyOf(TVN_SELCHANGING, selected, item)) return;
  const HTREEITEM before = std::exchange(selected, item);
  if (before) before->state &= ~TVIS_SELECTED;
  for (HTREEITEM at = item; at && at != &root; at = at->parent)
    if (at != item) at->state |= TVIS_EXPANDED;
  if (item) item->state |= TVIS_SELECTED;
  notifyOf(TVN_SELCHANGED, before, item);
}

void TreeView::expand(HTREEITEM item, UINT how) {
  const bool isOpen = item->state & TVIS_EXPANDED;
  const bool opens = how == TVE_EXPAND || (how == TVE_TOGGLE && !isOpen);
  if (opens == isOpen || item->children.empty()) return;
  const UINT what = opens ? TVE_EXPAND : TVE_COLLAPSE;
  if (notifyOf(TVN_ITEMEXPANDING, nullptr, item, what)) return;
  item->state ^= TVIS_EXPANDED;
  if (!opens && selected != item && isBelow(selected, item)) select(item);
  notifyOf(TVN_ITEMEXPANDED, nullptr, item, what);
}

void TreeView::turnCheck(HTREEITEM item) {
  const int next = stateOf(item) % states + 1;
  item->state = (item->state & ~TVIS_STATEIMAGEMASK) | INDEXTOSTATEIMAGEMASK(next);
}

std::vector<HTREEITEM> TreeView::shown() const {
  std::vector<HTREEITEM> all;
  addShown(root, all);
  return all;
}

RECT TreeView::rectOf(HTREEITEM item) const {
  const std::vector<HTREEITEM> all = shown();
  const auto at = std::find(all.begin(), all.end(), item);
  if (at == all.end()) return {};
  const LONG top = static_cast<LONG>(at - all.begin()) * kItemHeight, left = (depthOf(item) + 1) * kIndent;
  return {left, top, left + 200, top + kItemHeight};
}

HTREEITEM TreeView::itemAt(POINT point) const {
  const std::vector<HTREEITEM> all = shown();
  const std::size_t at = static_cast<std::size_t>(point.y / kItemHeight);
  return point.y >= 0 && at < all.size() ? all[at] : nullptr;
}

bool TreeView::isOnCheck(HTREEITEM item, POINT point) const {
  const LONG left = rectOf(item).left;
  return window_.style & TVS_CHECKBOXES && point.x >= left - kIndent && point.x < left;
}

HWND TreeView::editLabel(HTREEITEM item) {
  if (!(window_.style & TVS_EDITLABELS) || !has(item)) return nullptr;
  endEdit(false);
  NMTVDISPINFOW notice{};
  notice.item = {item, item->state, item->text.data(), static_cast<LPARAM>(item->data)};
  if (notify(notice.hdr, TVN_BEGINLABELEDIT)) return nullptr;
  edited_ = item;
  return openEdit(item->text, rectOf(item));
}

void TreeView::takeLabel(std::wstring* typed) {
  const HTREEITEM item = std::exchange(edited_, nullptr);
  NMTVDISPINFOW notice{};
  notice.item = {item, item->state, typed ? typed->data() : nullptr, static_cast<LPARAM>(item->data)};
  if (notify(notice.hdr, TVN_ENDLABELEDIT) && typed && has(item)) item->text = *typed;
}

void TreeView::pressKey(WPARAM key) {
  NMTVKEYDOWN notice{};
  notice.wVKey = static_cast<WORD>(key);
  notify(notice.hdr, TVN_KEYDOWN);
  const std::vector<HTREEITEM> all = shown();
  const auto at = std::find(all.begin(), all.end(), selected) - all.begin() + stepOf(key);
  if (stepOf(key) && at >= 0 && at < static_cast<std::ptrdiff_t>(all.size()))
    select(all[static_cast<std::size_t>(at)]);
  if (selected && (key == VK_RIGHT || key == VK_LEFT))
    expand(selected, key == VK_RIGHT ? TVE_EXPAND : TVE_COLLAPSE);
  if (selected && key == VK_SPACE && window_.style & TVS_CHECKBOXES) turnCheck(selected);
}

LRESULT TreeView::handle(UINT message, WPARAM wParam, LPARAM lParam) {
  const POINT at{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
  const HTREEITEM item = itemAt(at);
  NMHDR notice;
  switch (message) {
    case WM_KEYDOWN:
      pressKey(wParam);
      return 0;
    case WM_LBUTTONDOWN:
      if (item && isOnCheck(item, at)) {
        if (!notify(notice, NM_CLICK) && has(item)) turnCheck(item);
        return 0;
      }
      if (item) select(item);
      notify(notice, NM_CLICK);
      return 0;
    case WM_RBUTTONDOWN:
      notify(notice, NM_RCLICK);
      return 0;
    case WM_LBUTTONDBLCLK:
      if (!notify(notice, NM_DBLCLK) && item) expand(item, TVE_TOGGLE);
      return 0;
    default:
      return Control::handle(message, wParam, lParam);
  }
}

HTREEITEM TreeView::named(std::wstring_view path) const {
  if (const HTREEITEM found = find(root, path)) return found;
  for (const HTREEITEM item : shown())
    if (text::equalNoCase(item->text, path)) return item;
  return nullptr;
}

// So far from the beginning of its text.
void TreeView::press(HTREEITEM item, int x, UINT message, WPARAM keys) {
  for (HTREEITEM at = item->parent; at != &root; at = at->parent) expand(at, TVE_EXPAND);
  const RECT rect = rectOf(item);
  POINT at{rect.left + x, rect.top + 1};
  const LPARAM where = MAKELPARAM(at.x, at.y);
  ClientToScreen(window_.handle, &at);
  Machine::current().input.putCursor(at);
  SendMessageW(window_.handle, message, keys, where);
}

// The user clicks with the mouse, so that a class of its own sees him do it. Items are named as
// "parent/child", several with ";" between them, and the further ones are clicked with Ctrl. A Shift key that
// is held down counts.
std::function<void()> TreeView::action(std::wstring_view verb, const std::wstring& argument) {
  std::vector<HTREEITEM> items;
  for (std::size_t from = 0; from < argument.size();) {
    const std::size_t to = std::min(argument.find(L';', from), argument.size());
    items.push_back(named(text::trim(std::wstring_view(argument).substr(from, to - from))));
    if (!items.back()) return nullptr;
    from = to + 1;
  }
  if (items.empty()) return nullptr;
  if (verb == L"expand" || verb == L"collapse")
    return
        [this, item = items[0], how = verb == L"expand" ? TVE_EXPAND : TVE_COLLAPSE] { expand(item, how); };
  if (verb == L"check" && window_.style & TVS_CHECKBOXES)
    return [this, items] {
      for (const HTREEITEM item : items) press(item, -kIndent / 2, WM_LBUTTONDOWN, MK_LBUTTON);
    };
  const UINT message = verb == L"set"        ? WM_LBUTTONDOWN
                       : verb == L"dblclick" ? WM_LBUTTONDBLCLK
                                             : WM_RBUTTONDOWN;
  if (verb != L"set" && verb != L"dblclick" && verb != L"rclick") return nullptr;
  return [this, items, message] {
    for (HTREEITEM item : items) {
      const WPARAM keys =
          MK_LBUTTON | (item == items[0] ? 0 : MK_CONTROL) | (GetKeyState(VK_SHIFT) < 0 ? MK_SHIFT : 0);
      press(item, 1, message, keys);
    }
  };
}

std::wstring TreeView::look() const {
  constexpr const wchar_t* kChecks[] = {L"[ ] ", L"[x] ", L"[-] "};
  const std::vector<HTREEITEM> all = shown();
  const auto item = [&](int at) { return all[static_cast<std::size_t>(at)]; };
  const auto line = [&](int at) {
    std::wstring text(static_cast<std::size_t>(depthOf(item(at))) * 2, L' ');
    if (!item(at)->children.empty()) text += item(at)->state & TVIS_EXPANDED ? L"(-) " : L"(+) ";
    if (window_.style & TVS_CHECKBOXES) text += kChecks[std::clamp(stateOf(item(at)), 1, 3) - 1];
    return text + (item(at) == edited_ ? L"\"" + edited() + L"\"" : item(at)->text);
  };
  return text::format(L"%d items", count()) +
         shownRows(
             static_cast<int>(all.size()), [&](int at) { return (item(at)->state & TVIS_SELECTED) != 0; },
             line);
}

/*
 * Implements a combo box on top of the entries that a list box has too: list messages are
 * translated by a table and handed to entries_, the rest is handled here. The selection lives in
 * entries_.selected, and the window's text follows it until the user types something, which clears
 * the selection. Mouse, keys and scripted actions run through open, pick, close, select and type,
 * which change the state first and then notify the owner. Whether the list is open is tracked even
 * while no window exists for it.
 */
#include <algorithm>
#include <set>
#include <utility>

#include "platform/controls/drop_list.h"
#include "platform/machine/device_context.h"
#include "strings/characters.h"
#include "strings/format.h"
#include "win/dialog.h"
#include "win/drop_list.h"
#include "win/keys.h"

namespace {

// The messages that mean to the list of a combo box what their partners mean to a list box.
constexpr struct {
  UINT combo;
  UINT list;
} kListMessages[] = {
    {CB_ADDSTRING, LB_ADDSTRING},       {CB_DELETESTRING, LB_DELETESTRING},
    {CB_FINDSTRING, LB_FINDSTRING},     {CB_FINDSTRINGEXACT, LB_FINDSTRINGEXACT},
    {CB_GETCOUNT, LB_GETCOUNT},         {CB_GETCURSEL, LB_GETCURSEL},
    {CB_GETITEMDATA, LB_GETITEMDATA},   {CB_GETLBTEXT, LB_GETTEXT},
    {CB_GETLBTEXTLEN, LB_GETTEXTLEN},   {CB_INSERTSTRING, LB_INSERTSTRING},
    {CB_RESETCONTENT, LB_RESETCONTENT}, {CB_SELECTSTRING, LB_SELECTSTRING},
    {CB_SETCURSEL, LB_SETCURSEL},       {CB_SETITEMDATA, LB_SETITEMDATA},
};

// A list that drops down, with the selected entry or what the user typed above it.
class ComboBox : public Control {
 public:
  using Control::Control;

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override {
    for (const auto& known : kListMessages) {
      if (known.combo != message) continue;
      // The answer is used without a check, so a message may only join the table if entries_
      // handles its partner.
      const LRESULT answer = *entries_.handle(known.list, wParam, lParam, window_.style & CBS_SORT);
      const bool selects = message == CB_SETCURSEL || (message == CB_SELECTSTRING && answer >= 0);
      if (changesEntries(known.list)) redraw();
      // Adding or deleting entries leaves typed text alone, and so does CB_SELECTSTRING when it
      // finds nothing. Where typing isn't allowed, the text is refreshed after each of these
      // messages, since it has to match the selection.
      if (selects || message == CB_RESETCONTENT || !mayType()) showSelected();
      return answer;
    }
    switch (message) {
      case WM_SETTEXT:
        // Without typing the text only mirrors the selection, so it can't be set by itself.
        return mayType() ? Control::handle(message, wParam, lParam) : CB_ERR;
      case WM_SETFOCUS:
        notify(CBN_SETFOCUS);
        return 0;
      case WM_KILLFOCUS:
        // Closes first, so the owner hears of the end of the list before it hears of the lost
        // focus.
        close(CBN_SELENDCANCEL);
        notify(CBN_KILLFOCUS);
        return 0;
      case WM_LBUTTONDOWN:
        SetFocus(window_.handle);
        isOpen_ ? close(CBN_SELENDCANCEL) : open();
        return 0;
      case WM_KEYDOWN:
        pressKey(wParam);
        return 0;
      case WM_GETDLGCODE:
        // While the list is open, Return and Escape belong to it; otherwise the dialog would take
        // them for its default and cancel buttons.
        return DLGC_WANTCHARS | (isOpen_ && closesList(wParam) ? DLGC_WANTALLKEYS : 0);
      case CB_SHOWDROPDOWN:
        wParam ? open() : close(CBN_SELENDCANCEL);
        return TRUE;
      case CB_GETCOMBOBOXINFO:
        // Made at the first request and kept, so later requests get the same window.
        if (!list_) list_ = DropList::create(window_.handle, entries_, [this](int entry) { pick(entry); });
        reinterpret_cast<COMBOBOXINFO*>(lParam)->hwndCombo = window_.handle;
        reinterpret_cast<COMBOBOXINFO*>(lParam)->hwndList = list_;
        return TRUE;
      case CB_GETDROPPEDSTATE:
        return isOpen_;
      case WM_CHAR:
        typeCharacter(static_cast<wchar_t>(wParam));
        return 0;
      case CB_SETITEMHEIGHT:
        // heightOf answers a reference: with -1 this sets the height of the box, with any other
        // number the one height that all entries share.
        heightOf(wParam) = static_cast<int>(lParam);
        redraw();
        return 0;
      case CB_GETITEMHEIGHT:
        return heightOf(wParam);
      case CB_LIMITTEXT:
        // 0 brings the default of 30,000 back. The limit is for typed text; a chosen entry is not
        // cut.
        limit_ = wParam ? wParam : kNoLimit;
        return TRUE;
      default:
        return Control::handle(message, wParam, lParam);
    }
  }

  // "!set ID entry" chooses an entry, or types what is none where that is allowed.
  std::function<void()> action(std::wstring_view verb, const std::wstring& argument) override {
    if (verb != L"set" && verb != L"type") return nullptr;
    // Looked up now and kept as a number, so the entries should not change before the action runs.
    const int chosen = entries_.find(argument, CB_ERR, true);
    if (chosen == CB_ERR && !mayType()) return nullptr;
    return [this, chosen, argument] {
      if (chosen == CB_ERR) return type(argument.substr(0, limit_));
      // Opening first gives the owner the order of a choice by hand: CBN_DROPDOWN, CBN_SELENDOK,
      // CBN_SELCHANGE if the entry is another one, CBN_CLOSEUP.
      open();
      pick(chosen);
    };
  }

  std::wstring look() const override {
    constexpr int kMostShown = 20;
    std::wstring all;
    const std::set<int> lines = linesBetweenEntries();
    for (int i = 0; i < std::min(entries_.count(), kMostShown); ++i)
      all += (i ? L", " : L"") + (lines.contains(i) ? L"---" : entries_.text(i));
    // The number is that of all entries, not of those left out: 25 entries show 20 and then "...
    // 25 entries".
    if (entries_.count() > kMostShown) all += text::format(L", ... %d entries", entries_.count());
    return text::format(L"\"%s\" of [%s]", window_.text, all);
  }

 protected:
  UINT colorMessage() const override { return WM_CTLCOLOREDIT; }

  void paint(HDC context) override {
    if (!(window_.style & CBS_OWNERDRAWFIXED)) return Control::paint(context);
    DRAWITEMSTRUCT item{.CtlType = ODT_COMBOBOX, .hDC = context};
    GetClientRect(window_.handle, &item.rcItem);
    item.rcItem.bottom = boxHeight_;
    entries_.draw(item, [this](const DRAWITEMSTRUCT& entry) { drawByOwner(entry); });
  }

 private:
  static constexpr std::size_t kNoLimit = 30'000;

  // Entries that their owner draws as a mere line, whatever their text is.
  std::set<int> linesBetweenEntries() const {
    // Has the owner draw into a context in memory and looks at the shapes recorded there, so
    // merely describing the box makes the owner draw.
    std::set<int> lines;
    if (!(window_.style & CBS_OWNERDRAWFIXED)) return lines;
    const HDC context = CreateCompatibleDC(nullptr);
    const DRAWITEMSTRUCT item{
        .CtlType = ODT_COMBOBOX, .hDC = context, .rcItem = {0, 0, kEntryHeight, kEntryHeight}};
    entries_.draw(item, [&](const DRAWITEMSTRUCT& entry) {
      // Otherwise the shapes of the entry before would count for this one.
      context->drawn.clear();
      drawByOwner(entry);
      const auto isLine = [](const Drawn& drawn) { return drawn.shape == Drawn::Line; };
      // all_of is true for no shapes at all, so an entry for which nothing was drawn has to be
      // ruled out by itself.
      if (!context->drawn.empty() && std::ranges::all_of(context->drawn, isLine))
        lines.insert(static_cast<int>(entry.itemID));
    });
    DeleteDC(context);
    return lines;
  }

  // CBS_DROPDOWNLIST (3) includes the bit of CBS_DROPDOWN (2), so a test for any common bit would
  // take an editable box for a fixed one.
  bool mayType() const { return (window_.style & CBS_DROPDOWNLIST) != CBS_DROPDOWNLIST; }
  void showSelected() {
    redraw();
    window_.text = entries_.selected == CB_ERR ? L"" : entries_.text(entries_.selected);
  }

  static bool closesList(WPARAM key) { return key == VK_RETURN || key == VK_ESCAPE; }

  // Changes the state without telling the owner; the callers notify. The list gets room for all
  // entries: 5 of height 16 make 80.
  void setOpen(bool isOpen) {
    isOpen_ = isOpen;
    if (list_ && isOpen)
      DropList::show(list_, window_.handle, boxHeight_, entries_.count() * entries_.height);
    if (list_ && !isOpen) DropList::hide(list_);
  }
  void open() {
    if (isOpen_) return;
    setOpen(true);
    // Kept for Escape. As an open list returns above, a second call can't overwrite it with an
    // entry that was only marked.
    selectedBefore_ = entries_.selected;
    notify(CBN_DROPDOWN);
  }
  // Takes the notification that says how the choice ended and sends it before CBN_CLOSEUP. The
  // marked entry stays selected even when cancelled; only Escape puts the old one back, in
  // pressKey.
  void close(UINT how) {
    if (!isOpen_) return;
    setOpen(false);
    notify(how);
    notify(CBN_CLOSEUP);
  }

  // In the open list.
  void pick(int entry) {
    // Closed before the notifications, so an owner who asks during them is told that the list is
    // no longer open.
    setOpen(false);
    select(entry);
    notify(CBN_CLOSEUP);
  }

  // In the open list the arrows only mark an entry.
  void pressKey(WPARAM key) {
    if (isOpen_ && key == VK_ESCAPE && entries_.has(selectedBefore_)) mark(selectedBefore_);
    if (isOpen_ && closesList(key)) return close(key == VK_RETURN ? CBN_SELENDOK : CBN_SELENDCANCEL);
    const int to = entries_.selected + stepOf(key);
    // A key that doesn't move the selection, or would move it past either end, does nothing and
    // notifies nobody.
    if (to == entries_.selected || !entries_.has(to)) return;
    // In a closed box an arrow key is a finished choice, with CBN_SELENDOK; in an open one that
    // waits for Return.
    if (!isOpen_) return select(to);
    mark(to);
    notify(CBN_SELCHANGE);
  }
  void mark(int at) {
    entries_.selected = at;
    showSelected();
  }

  void select(int at) {
    // Stores the new entry and compares it with the old one in one step. Choosing the same entry
    // again still sends CBN_SELENDOK, but no CBN_SELCHANGE.
    const bool changes = std::exchange(entries_.selected, at) != at;
    showSelected();
    notify(CBN_SELENDOK);
    if (changes) notify(CBN_SELCHANGE);
  }

  void type(const std::wstring& text) {
    // Typed text belongs to no entry, even if it reads like one.
    entries_.selected = CB_ERR;
    window_.text = text;
    notify(CBN_EDITUPDATE);
    notify(CBN_EDITCHANGE);
  }

  void typeCharacter(wchar_t character) {
    if (!mayType()) return;
    // Works on a copy, so that a key without effect is noticed below and not notified. With a
    // limit of 3 and "abc", a "d" changes nothing and a backspace leaves "ab"; other control
    // characters are ignored.
    std::wstring text = window_.text;
    if (character == L'\b' && !text.empty())
      text.pop_back();
    else if (character >= L' ' && text.size() < limit_)
      text += character;
    if (text != window_.text) type(text);
  }

  // Of the entries, or of what is selected, above them.
  int& heightOf(WPARAM entry) { return static_cast<int>(entry) == -1 ? boxHeight_ : entries_.height; }

  Entries entries_;
  int boxHeight_ = kEntryHeight;
  HWND list_ = nullptr;  // made for whoever asks for it
  bool isOpen_ = false;
  int selectedBefore_ = CB_ERR;  // the list opened
  std::size_t limit_ = kNoLimit;
};

}  // namespace

std::shared_ptr<Control> makeComboBox(Window& window) { return std::make_shared<ComboBox>(window); }

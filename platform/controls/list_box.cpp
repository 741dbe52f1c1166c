/*
 * Implements the list box on top of Entries, which gets each message first; what it leaves
 * unanswered is handled here or by the base control. Arrow keys and the user's steps go through
 * select, which tells the parent of a changed selection, whereas LB_ messages that change the
 * selection only redraw.
 */
#include <utility>

#include "platform/controls/control.h"
#include "platform/controls/entries.h"
#include "platform/controls/shown_rows.h"
#include "strings/format.h"

namespace {

class ListBox : public Control {
 public:
  using Control::Control;

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (const auto answer = entries_.handle(message, wParam, lParam, window_.style & LBS_SORT)) {
      if (changesEntries(message)) redraw();
      return *answer;
    }
    switch (message) {
      case LB_SETHORIZONTALEXTENT:
        extent_ = static_cast<int>(wParam);
        return 0;
      case LB_GETHORIZONTALEXTENT:
        return extent_;
      case LB_SETITEMHEIGHT:
        itemHeight_ = static_cast<int>(lParam);
        return 0;
      case LB_GETITEMHEIGHT:
        return itemHeight_;
      case WM_KEYDOWN:
        // Other keys give a step of 0 and change nothing. With nothing selected, Down goes from -1
        // to 0, while Up gives -2, which is no entry.
        if (const int to = entries_.selected + stepOf(wParam); to != entries_.selected && entries_.has(to))
          select(to);
        return 0;
      default:
        return Control::handle(message, wParam, lParam);
    }
  }

  // "!set ID entry" chooses an entry; "!dblclick ID entry" opens it, without an entry the chosen one.
  std::function<void()> action(std::wstring_view verb, const std::wstring& argument) override {
    if (verb == L"check") return checkingAction(argument);
    const bool isDouble = verb == L"dblclick";
    const int chosen =
        isDouble && argument.empty() ? entries_.selected : entries_.find(argument, LB_ERR, true);
    if ((verb != L"set" && !isDouble) || chosen == LB_ERR) return nullptr;
    // The index is fixed when the step is looked up, so the entries must not change before it is
    // carried out.
    return [this, chosen, isDouble] {
      select(chosen);
      if (isDouble) notifyIfAsked(LBN_DBLCLK);
    };
  }

  std::wstring look() const override {
    return text::format(L"%d entries", entries_.count()) +
           shownRows(
               entries_.count(), [this](int at) { return at == entries_.selected; },
               [this](int at) { return checkMark(at) + entries_.text(at); });
  }

 protected:
  UINT colorMessage() const override { return WM_CTLCOLORLISTBOX; }

  void paint(HDC context) override {
    if (!(window_.style & LBS_OWNERDRAWFIXED)) return Control::paint(context);
    DRAWITEMSTRUCT item{.CtlType = ODT_LISTBOX, .hDC = context};
    GetClientRect(window_.handle, &item.rcItem);
    // The client rectangle is cut down to the first entry; draw moves it on from there.
    item.rcItem.bottom = itemHeight_;
    entries_.draw(item, [this](const DRAWITEMSTRUCT& entry) { drawByOwner(entry); });
  }

 private:
  std::wstring checkMark(int at) const {
    return !(window_.style & LBS_CHECKBOXES) ? L"" : entries_.isChecked(at) ? L"[x] " : L"[ ] ";
  }
  std::function<void()> checkingAction(const std::wstring& argument) {
    const int at = entries_.find(argument, LB_ERR, true);
    // Without LBS_CHECKBOXES there is nothing to check, even if the entry exists.
    if (at == LB_ERR || !(window_.style & LBS_CHECKBOXES)) return nullptr;
    return [this, at] {
      select(at);
      entries_.turnCheck(at);
      // Sent whether or not the box has LBS_NOTIFY, unlike the news of selection and double click.
      notify(CLBN_CHKCHANGE);
    };
  }
  void select(int at) {
    redraw();
    // The new index is stored before the parent is told, so LB_GETCURSEL already gives it the new
    // entry. Choosing the selected entry again sends nothing.
    if (std::exchange(entries_.selected, at) != at) notifyIfAsked(LBN_SELCHANGE);
  }
  void notifyIfAsked(UINT code) {
    if (window_.style & LBS_NOTIFY) notify(code);
  }

  Entries entries_;
  int extent_ = 0;
  int itemHeight_ = kEntryHeight;
};

}  // namespace

std::shared_ptr<Control> makeListBox(Window& window) { return std::make_shared<ListBox>(window); }

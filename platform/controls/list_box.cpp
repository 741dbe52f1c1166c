#include <algorithm>
#include <utility>
#include <vector>

#include "platform/controls/control.h"
#include "strings/characters.h"
#include "strings/format.h"
#include "win/controls.h"

namespace {

class ListBox : public Control {
 public:
  using Control::Control;

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override {
    const auto at = static_cast<int>(wParam);
    const auto text = [&] { return reinterpret_cast<LPCWSTR>(lParam); };
    switch (message) {
      case LB_ADDSTRING:
        return insert(window_.style & LBS_SORT ? placeFor(text()) : count(), text());
      case LB_INSERTSTRING:
        return at > count() ? LB_ERR : insert(at < 0 ? count() : at, text());
      case LB_DELETESTRING:
        return remove(at);
      case LB_RESETCONTENT:
        items_.clear();
        selected_ = LB_ERR;
        return 0;
      case LB_SETCURSEL:
        selected_ = has(at) ? at : LB_ERR;
        return selected_;
      case LB_GETCURSEL:
        return selected_;
      case LB_GETCOUNT:
        return count();
      case LB_FINDSTRINGEXACT:
        return find(text(), at);
      case LB_GETTEXT:
      case LB_GETTEXTLEN:
      case LB_GETITEMDATA:
      case LB_SETITEMDATA:
        return has(at) ? item(message, items_[static_cast<std::size_t>(at)], lParam) : LB_ERR;
      default:
        return Control::handle(message, wParam, lParam);
    }
  }

  // "!set ID entry" chooses an entry; "!dblclick ID entry" opens it, without an entry the chosen one.
  std::function<void()> action(std::wstring_view verb, const std::wstring& argument) override {
    const bool isDouble = verb == L"dblclick";
    const int chosen = isDouble && argument.empty() ? selected_ : find(argument.c_str(), LB_ERR);
    if ((verb != L"set" && !isDouble) || chosen == LB_ERR) return nullptr;
    return [this, chosen, isDouble] {
      if (std::exchange(selected_, chosen) != chosen) notifyIfAsked(LBN_SELCHANGE);
      if (isDouble) notifyIfAsked(LBN_DBLCLK);
    };
  }

  std::wstring look() const override {
    std::wstring all = text::format(L"%d entries", count());
    for (int i = 0; i < count(); ++i)
      all += (i == selected_ ? L"\n    > " : L"\n    - ") + items_[static_cast<std::size_t>(i)].text;
    return all;
  }

 private:
  struct Item {
    std::wstring text;
    LPARAM data = 0;
  };

  int count() const { return static_cast<int>(items_.size()); }
  bool has(int at) const { return at >= 0 && at < count(); }
  void notifyIfAsked(UINT code) {
    if (window_.style & LBS_NOTIFY) notify(code);
  }

  int placeFor(std::wstring_view text) const {
    const auto after = std::find_if(items_.begin(), items_.end(), [&](const Item& item) {
      return text::compareNoCase(item.text, text) > 0;
    });
    return static_cast<int>(after - items_.begin());
  }

  int insert(int at, LPCWSTR text) {
    items_.insert(items_.begin() + at, {text, 0});
    if (selected_ >= at) ++selected_;
    return at;
  }

  int remove(int at) {
    if (!has(at)) return LB_ERR;
    items_.erase(items_.begin() + at);
    if (selected_ == at) selected_ = LB_ERR;
    if (selected_ > at) --selected_;
    return count();
  }

  // The next entry after the given one, in any case, from the top again at the end.
  int find(std::wstring_view text, int after) const {
    for (int i = 1; i <= count(); ++i)
      if (const int at = (std::max(after, -1) + i) % count();
          text::equalNoCase(items_[static_cast<std::size_t>(at)].text, text))
        return at;
    return LB_ERR;
  }

  static LRESULT item(UINT message, Item& item, LPARAM lParam) {
    if (message == LB_GETITEMDATA) return item.data;
    if (message == LB_SETITEMDATA) return item.data = lParam, 0;
    if (message == LB_GETTEXT)
      std::wmemcpy(reinterpret_cast<LPWSTR>(lParam), item.text.c_str(), item.text.size() + 1);
    return static_cast<LRESULT>(item.text.size());
  }

  std::vector<Item> items_;
  int selected_ = LB_ERR;
};

}  // namespace

std::shared_ptr<Control> makeListBox(Window& window) { return std::make_shared<ListBox>(window); }

/*
 * Implements the text field: the text itself lives in the window, while the control keeps the
 * selection and the length limit. Typed characters, EM_REPLACESEL and the user's steps all end in
 * replace, which changes the text, moves the caret, redraws and sends EN_CHANGE. A caret is a
 * selection whose start and end are equal.
 */
#include <algorithm>

#include "platform/controls/control.h"
#include "strings/characters.h"
#include "win/controls.h"
#include "win/dialog.h"
#include "win/keys.h"

namespace {

class Edit : public Control {
 public:
  using Control::Control;

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override {
    switch (message) {
      case WM_SETTEXT:
        Control::handle(message, wParam, lParam);
        // The old selection may lie beyond the end of the new text.
        start_ = end_ = 0;
        if (!has(ES_MULTILINE)) notify(EN_CHANGE);
        return TRUE;
      case WM_SETFOCUS:
        notify(EN_SETFOCUS);
        return 0;
      case WM_KILLFOCUS:
        notify(EN_KILLFOCUS);
        return 0;
      case WM_LBUTTONDOWN:
        SetFocus(window_.handle);
        return 0;
      case WM_CHAR:
        type(static_cast<wchar_t>(wParam));
        return 0;
      case WM_GETDLGCODE:
        // For a dialog wParam is the key in question: with ES_WANTRETURN Enter comes to the edit
        // instead of pressing the default button.
        return DLGC_HASSETSEL | DLGC_WANTCHARS |
               (has(ES_WANTRETURN) && wParam == VK_RETURN ? DLGC_WANTALLKEYS : 0);
      case EM_SETSEL:
        select(static_cast<int>(wParam), static_cast<int>(lParam));
        return 0;
      case EM_GETSEL:
        return MAKELPARAM(static_cast<int>(start_), static_cast<int>(end_));
      case EM_REPLACESEL:
        replace(reinterpret_cast<LPCWSTR>(lParam));
        return 0;
      case EM_LIMITTEXT:
        // A limit of 0 means the default limit, not that nothing may be typed.
        limit_ = wParam ? wParam : kNoLimit;
        return 0;
      case EM_SETREADONLY:
        window_.style = wParam ? window_.style | ES_READONLY : window_.style & ~ES_READONLY;
        return TRUE;
      default:
        return Control::handle(message, wParam, lParam);
    }
  }

  std::function<void()> action(std::wstring_view verb, const std::wstring& argument) override {
    if ((verb != L"set" && verb != L"type") || !mayType(argument)) return nullptr;
    return [this, argument] {
      // Selecting everything first makes the argument take the place of the whole text, cut to the
      // limit.
      select(0, -1);
      replace(argument.substr(0, limit_));
    };
  }

  std::wstring look() const override { return L"\"" + window_.text + L"\""; }

 protected:
  UINT colorMessage() const override { return has(ES_READONLY) ? WM_CTLCOLORSTATIC : WM_CTLCOLOREDIT; }

 private:
  static constexpr std::size_t kNoLimit = 30'000;

  bool has(DWORD style) const { return window_.style & style; }
  bool mayType(std::wstring_view typed) const {
    return !has(ES_READONLY) && (!has(ES_NUMBER) || std::all_of(typed.begin(), typed.end(), text::isDigit));
  }

  // A negative end means the end of the text, a negative start drops the selection and leaves the
  // caret at its end. In "hello", (0, -1) selects 0 to 5, and (4, 2) is turned into 2 to 4.
  void select(int from, int to) {
    const auto bounded = [&](int at) {
      return at < 0 ? window_.text.size()
                    : std::min<std::size_t>(static_cast<std::size_t>(at), window_.text.size());
    };
    start_ = from < 0 ? end_ : bounded(from);
    end_ = from < 0 ? end_ : bounded(to);
    if (start_ > end_) std::swap(start_, end_);
  }

  void replace(std::wstring_view with) {
    start_ = std::min(start_, window_.text.size());
    // Replacing 1 to 3 of "hello" with "a" gives "halo" and a caret at 2. The parent is told last,
    // so that it finds the new text when it asks.
    window_.text.replace(start_, end_ - start_, with);
    start_ = end_ = start_ + with.size();
    redraw();
    notify(EN_CHANGE);
  }

  void type(wchar_t character) {
    if (has(ES_READONLY)) return;
    if (character == L'\b') {
      if (start_ == end_ && start_ == 0) return;
      // Backspace without a selection selects the character before the caret, which the
      // replacement by nothing then removes.
      if (start_ == end_) --start_;
      replace(L"");
    } else if (character == L'\r' && has(ES_MULTILINE)) {
      replace(L"\r\n");
    } else if (character >= L' ' && mayType({&character, 1}) &&
               window_.text.size() - (end_ - start_) < limit_) {
      replace({&character, 1});
    }
  }

  std::size_t start_ = 0;  // of the selection
  std::size_t end_ = 0;
  std::size_t limit_ = kNoLimit;
};

}  // namespace

std::shared_ptr<Control> makeEdit(Window& window) { return std::make_shared<Edit>(window); }

/*
 * Implements push buttons, check boxes, radio buttons and group boxes as one control, which tells
 * them apart by the type bits in the window's style. The space key and the scripted actions end in
 * the same click, which changes the check mark where the type has one and then notifies the owner.
 * Radio buttons find their neighbours through radioGroup and clear them by message.
 */
#include "platform/controls/control.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "win/controls.h"
#include "win/dialog.h"

namespace {

class Button : public Control {
 public:
  using Control::Control;

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override {
    switch (message) {
      case BM_GETCHECK:
        return check_;
      case BM_SETCHECK:
        // Setting the mark by message notifies nobody; only a click does.
        check_ = static_cast<int>(wParam);
        redraw();
        return 0;
      case WM_CHAR:
        if (wParam == L' ') click();
        return 0;
      case WM_GETDLGCODE:
        return type() == BS_DEFPUSHBUTTON ? DLGC_DEFPUSHBUTTON : isPush() ? DLGC_UNDEFPUSHBUTTON : 0;
      default:
        return Control::handle(message, wParam, lParam);
    }
  }

  std::function<void()> action(std::wstring_view verb, const std::wstring& argument) override {
    if (type() == BS_GROUPBOX) return nullptr;
    if (verb == L"click" && argument.empty()) return [this] { click(); };
    if (verb != L"set" || type() != BS_AUTOCHECKBOX || (argument != L"0" && argument != L"1")) return nullptr;
    // Settled when the action is asked for, not when it runs. Setting a box to the state it has
    // gives an action that does nothing, while null means that the button can't do it.
    const bool changes = (argument == L"1") != (check_ == BST_CHECKED);
    return [this, changes] {
      if (changes) click();
    };
  }

  std::wstring look() const override {
    // A checked box with the text "Save" reads "[x] Save"; push buttons and group boxes show their
    // text alone.
    const wchar_t* mark = isPush() || type() == BS_GROUPBOX ? L"" : check_ == BST_CHECKED ? L"[x] " : L"[ ] ";
    return mark + window_.text;
  }

 protected:
  UINT colorMessage() const override { return isPush() ? WM_CTLCOLORBTN : WM_CTLCOLORSTATIC; }

  void paint(HDC context) override {
    if (type() != BS_OWNERDRAW) return Control::paint(context);
    DRAWITEMSTRUCT item{.CtlType = ODT_BUTTON, .hDC = context};
    GetClientRect(window_.handle, &item.rcItem);
    if (GetFocus() == window_.handle) item.itemState |= ODS_FOCUS;
    drawByOwner(item);
  }

 private:
  // The types are numbers within the mask, not single flags, so they have to be compared as a
  // whole.
  DWORD type() const { return window_.style & BS_TYPEMASK; }
  bool isPush() const {
    return type() == BS_PUSHBUTTON || type() == BS_DEFPUSHBUTTON || type() == BS_OWNERDRAW ||
           type() == BS_COMMANDLINK;
  }

  void click() {
    if (type() == BS_AUTOCHECKBOX) check_ = check_ == BST_CHECKED ? BST_UNCHECKED : BST_CHECKED;
    if (type() == BS_AUTORADIOBUTTON) {
      // The group includes this button too, so its own mark can only be set after the loop.
      for (const HWND other : radioGroup(window_.handle)) SendMessageW(other, BM_SETCHECK, BST_UNCHECKED, 0);
      check_ = BST_CHECKED;
    }
    // Comes last, so that an owner who asks for the mark meanwhile gets the new one.
    notify(BN_CLICKED);
  }

  int check_ = BST_UNCHECKED;
};

bool isRadio(const Window& window) {
  // The class is checked first because other controls use the same style bits for other things.
  return dynamic_cast<const Button*>(window.control.get()) &&
         (window.style & BS_TYPEMASK) == BS_AUTORADIOBUTTON;
}

}  // namespace

// Walks the siblings in order; WS_GROUP on a control of whatever kind starts a new group. With
// radio buttons A, B, C, D and the style on A and C, asking for D gathers A and B, drops them at C
// and answers C and D; asking for B stops at C and answers A and B. Without a parent the answer is
// empty.
std::vector<HWND> radioGroup(HWND member) {
  const Windows& windows = Machine::current().windows;
  const auto parent = windows.find(GetParent(member));
  std::vector<HWND> group;
  bool isInside = false;
  for (const HWND sibling : parent ? parent->children : std::vector<HWND>()) {
    const auto window = windows.find(sibling);
    if (window->style & WS_GROUP) {
      if (isInside) break;
      group.clear();
    }
    if (isRadio(*window)) group.push_back(sibling);
    isInside = isInside || sibling == member;
  }
  return group;
}

std::shared_ptr<Control> makeButton(Window& window) { return std::make_shared<Button>(window); }

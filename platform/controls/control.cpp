/*
 * Gives a window of a built-in class its behaviour: makeControl picks the object by the window's
 * class name, and findControl gets it back from a handle. The base handler paints on WM_PAINT and
 * leaves the rest to DefWindowProcW; derived controls can override handle, paint and action and
 * fall back on it. What happens to a control reaches its parent through the two notify methods, as
 * a WM_COMMAND or a WM_NOTIFY.
 */
#include "platform/controls/control.h"

#include "platform/controls/list_view.h"
#include "platform/controls/rich_edit.h"
#include "platform/controls/slider.h"
#include "platform/controls/tab_control.h"
#include "platform/controls/tool_bar.h"
#include "platform/controls/tool_tips.h"
#include "platform/controls/tree_view.h"
#include "platform/machine/faults.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "strings/characters.h"

namespace {

template <typename T>
std::shared_ptr<Control> make(Window& window) {
  return std::make_shared<T>(window);
}

// A text or a picture. With the style for it, it tells of clicks.
class Static : public Control {
 public:
  using Control::Control;

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_LBUTTONUP && window_.style & SS_NOTIFY) notify(STN_CLICKED);
    return Control::handle(message, wParam, lParam);
  }
  std::function<void()> action(std::wstring_view verb, const std::wstring&) override {
    // Without SS_NOTIFY the parent would hear nothing of a click, so the step counts as one that
    // can't be done.
    if (verb != L"click" || !(window_.style & SS_NOTIFY)) return nullptr;
    return [this] { notify(STN_CLICKED); };
  }
};

// make<T> has the same signature as makeButton and its like, so that one table can hold both
// kinds.
constexpr struct {
  const wchar_t* className;
  std::shared_ptr<Control> (*make)(Window&);
} kClasses[] = {
    {L"Button", makeButton},
    {L"ComboBox", makeComboBox},
    {L"Edit", makeEdit},
    {L"ListBox", makeListBox},
    {L"RichEdit20W", make<RichEdit>},
    {L"Static", make<Static>},
    {L"SysListView32", make<ListView>},
    {L"SysTabControl32", make<TabControl>},
    {L"SysTreeView32", make<TreeView>},
    {L"ToolbarWindow32", make<ToolBar>},
    {L"msctls_trackbar32", make<Slider>},
    {L"msctls_updown32", make<SpinButton>},
    {L"tooltips_class32", make<ToolTips>},
};

}  // namespace

Control::~Control() = default;

LRESULT Control::handle(UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_PAINT) {
    PAINTSTRUCT area;
    // paint is virtual: a derived control replaces the drawing alone, and BeginPaint and EndPaint
    // stay paired around it.
    paint(BeginPaint(window_.handle, &area));
    EndPaint(window_.handle, &area);
    return 0;
  }
  return DefWindowProcW(window_.handle, message, wParam, lParam);
}

void Control::paint(HDC context) {
  RECT rect;
  GetClientRect(window_.handle, &rect);
  const auto [first, second] =
      std::pair(reinterpret_cast<WPARAM>(context), reinterpret_cast<LPARAM>(window_.handle));
  // The parent is asked before anything is drawn, because while answering it can also set the text
  // colours of the context. An answer of 0 leaves the background unfilled.
  const LRESULT brush = colorMessage() ? SendMessageW(window_.parent, colorMessage(), first, second) : 0;
  if (brush) FillRect(context, &rect, reinterpret_cast<HBRUSH>(brush));
  if (window_.font) SelectObject(context, window_.font);
  if (!window_.text.empty()) DrawTextW(context, window_.text.c_str(), -1, &rect, DT_WORDBREAK);
}

// The item is a copy, so the caller's stays as it was. State bits that the caller has set are
// kept.
void Control::drawByOwner(DRAWITEMSTRUCT item) const {
  item.CtlID = static_cast<UINT>(window_.id);
  item.hwndItem = window_.handle;
  if (!IsWindowEnabled(window_.handle)) item.itemState |= ODS_DISABLED;
  SendMessageW(window_.parent, WM_DRAWITEM, item.CtlID, reinterpret_cast<LPARAM>(&item));
}

std::function<void()> Control::action(std::wstring_view, const std::wstring&) { return nullptr; }

std::wstring Control::look() const { return window_.text; }

void Control::notify(UINT code) {
  SendMessageW(window_.parent, WM_COMMAND, MAKEWPARAM(window_.id, static_cast<int>(code)),
               reinterpret_cast<LPARAM>(window_.handle));
}

LRESULT Control::notify(NMHDR& header, UINT code) {
  // The header must be the first member of the larger structure, since the parent gets its address
  // and casts that to the whole.
  header = {window_.handle, static_cast<std::uintptr_t>(window_.id), code};
  return SendMessageW(window_.parent, WM_NOTIFY, header.idFrom, reinterpret_cast<LPARAM>(&header));
}

std::shared_ptr<Control> findControl(HWND handle) {
  const auto window = Machine::current().windows.find(handle);
  // Null both for a handle without a window and for a window that has no control.
  return window ? window->control : nullptr;
}

void reportMissingControl() { Machine::current().faults.add(L"a control was used that has no window"); }

std::shared_ptr<Control> makeControl(Window& window) {
  // Case doesn't matter: "EDIT" finds the entry "Edit".
  for (const auto& known : kClasses)
    if (text::equalNoCase(known.className, window.className)) return known.make(window);
  return nullptr;
}

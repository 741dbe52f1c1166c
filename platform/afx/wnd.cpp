/*
 * Ties window handles to CWnd objects and carries messages to them. procedure finds a window's
 * object and calls WindowProc, which tries OnCommand, OnNotify or the message maps; what stays
 * unhandled goes to DefWindowProc, which offers some messages to the control they concern and then
 * calls the former procedure. The link lives in the machine's Window record, set by Create or
 * SubclassWindow and cleared at WM_NCDESTROY. UpdateData shares isExchanging_ with OnCommand to
 * silence controls while they are filled.
 */
#include "afx/wnd.h"

#include <utility>

#include "afx/data_exchange.h"
#include "platform/afx/pre_translate.h"
#include "platform/machine/faults.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"

namespace {

// Without a machine no handle has a window, so an object destroyed after it finds nothing to do.
std::shared_ptr<Window> window(HWND handle) {
  return Machine::find() ? Machine::current().windows.find(handle) : nullptr;
}

bool isColorMessage(UINT message) { return message >= WM_CTLCOLORMSGBOX && message <= WM_CTLCOLORSTATIC; }

// The colours of all kinds of controls have one entry in a message map.
UINT entryMessage(UINT message) {
  // A reflected message keeps its base: WM_REFLECT_BASE plus WM_CTLCOLORSTATIC becomes WM_CTLCOLOR
  // with the base still set.
  const UINT reflected = message >= WM_REFLECT_BASE ? WM_REFLECT_BASE : 0;
  return isColorMessage(message - reflected) ? WM_CTLCOLOR | reflected : message;
}

// The control about which the system asks its parent.
HWND controlAskedAbout(HWND parent, UINT message, LPARAM lParam) {
  if (message == WM_DRAWITEM) return reinterpret_cast<const DRAWITEMSTRUCT*>(lParam)->hwndItem;
  // WM_MEASUREITEM carries only an id and no window handle, so the control is looked up by it.
  if (message == WM_MEASUREITEM)
    return GetDlgItem(parent, static_cast<int>(reinterpret_cast<const MEASUREITEMSTRUCT*>(lParam)->CtlID));
  const bool isAbout = isColorMessage(message) || message == WM_HSCROLL || message == WM_VSCROLL;
  // A window's own scroll bars send a null lParam, so nothing is reflected for them.
  return isAbout ? reinterpret_cast<HWND>(lParam) : nullptr;
}

BOOL changeStyle(DWORD& style, DWORD remove, DWORD add) {
  // add is applied last, so a bit in both masks ends up set.
  return std::exchange(style, (style & ~remove) | add) != style;
}

}  // namespace

CWnd* afxWindow(HWND window) { return CWnd::FromHandle(window); }

bool preTranslateMessage(MSG* message) {
  // Asks the message's own window first and then its parents, so a dialog sees the keys typed into
  // its controls. Disabled windows and those without an object are passed over, but their parents
  // are still asked.
  for (HWND at = message->hwnd; at; at = GetParent(at))
    if (CWnd* object = CWnd::FromHandlePermanent(at); object && IsWindowEnabled(at))
      if (object->PreTranslateMessage(message)) return true;
  return false;
}

BEGIN_MESSAGE_MAP(CWnd, CCmdTarget)
END_MESSAGE_MAP()

CWnd::~CWnd() {
  // A temporary object from FromHandle has a handle too but does not own the window; the
  // comparison keeps its end from destroying it.
  if (FromHandlePermanent(m_hWnd) == this) ::DestroyWindow(m_hWnd);
}

CWnd* CWnd::FromHandlePermanent(HWND handle) {
  const auto found = window(handle);
  return found ? found->object : nullptr;
}

CWnd* CWnd::FromHandle(HWND handle) {
  const auto found = window(handle);
  if (!found || found->object) return found ? found->object : nullptr;
  // The wrapper is kept in the window's record, so repeated calls give the same pointer.
  if (!found->temporary) {
    found->temporary = std::make_shared<CWnd>();
    found->temporary->m_hWnd = handle;
  }
  return found->temporary.get();
}

BOOL CWnd::Create(LPCWSTR className, LPCWSTR text, DWORD style, const RECT& place, CWnd* parent, UINT id) {
  // Set before the window is made, since creation already sends messages, and the unhandled ones
  // end in former_.
  former_ = classProcedure;
  const HWND handle = Machine::current().windows.create({.parent = parent ? parent->m_hWnd : nullptr,
                                                         .style = style,
                                                         .id = static_cast<int>(id),
                                                         .text = text ? text : L"",
                                                         .place = place,
                                                         .className = className ? className : L"",
                                                         .procedure = procedure,
                                                         .object = this});
  // A handler may destroy the window during creation, so the handle is tested first. m_hWnd is not
  // set here but by procedure, with the first message.
  if (IsWindow(handle)) PreSubclassWindow();
  return IsWindow(handle);
}

BOOL CWnd::DestroyWindow() { return ::DestroyWindow(m_hWnd); }

BOOL CWnd::SubclassWindow(HWND handle) {
  const auto found = window(handle);
  if (!found || found->object) return FALSE;
  m_hWnd = handle;
  // The handle is set but the procedure not yet swapped, so an override can use the window while
  // its messages still go to the old procedure.
  PreSubclassWindow();
  former_ = std::exchange(found->procedure, procedure);
  found->object = this;
  Machine::current().windows.takeOver(*found);
  return TRUE;
}

BOOL CWnd::SubclassDlgItem(UINT id, CWnd* parent) {
  return SubclassWindow(::GetDlgItem(parent->m_hWnd, static_cast<int>(id)));
}

CWnd* CWnd::GetDescendantWindow(int id) const {
  if (CWnd* child = GetDlgItem(id)) return child;
  for (const HWND child : Machine::current().windows.find(m_hWnd)->children)
    if (CWnd* found = ::IsChild(m_hWnd, child) ? FromHandle(child)->GetDescendantWindow(id) : nullptr)
      return found;
  return nullptr;
}

CWnd* CWnd::GetDlgItem(int id) const {
  CWnd* control = FromHandle(::GetDlgItem(m_hWnd, id));
  if (!control) {
    CString caption;
    GetWindowText(caption);
    Machine::current().faults.add(text::format(L"\"%s\" has no control %d", caption, id));
  }
  return control;
}

void CWnd::GetWindowText(CString& text) const {
  std::wstring buffer(static_cast<std::size_t>(GetWindowTextLengthW(m_hWnd)), L'\0');
  // The size passed counts the terminator, which falls on the one that std::wstring keeps behind
  // its last character.
  GetWindowTextW(m_hWnd, buffer.data(), static_cast<int>(buffer.size()) + 1);
  text = std::wstring_view(buffer);
}

CFont* CWnd::GetFont() const {
  const auto font = reinterpret_cast<HFONT>(SendMessage(WM_GETFONT));
  return CFont::FromHandle(font ? font : GetStockObject(DEFAULT_GUI_FONT));
}

void CWnd::ClientToScreen(RECT* rect) const {
  POINT origin;
  ::ClientToScreen(m_hWnd, &origin);
  *rect = {rect->left + origin.x, rect->top + origin.y, rect->right + origin.x, rect->bottom + origin.y};
}

void CWnd::ScreenToClient(RECT* rect) const {
  POINT origin;
  ::ScreenToClient(m_hWnd, &origin);
  *rect = {rect->left + origin.x, rect->top + origin.y, rect->right + origin.x, rect->bottom + origin.y};
}

void CWnd::CenterWindow() {
  CRect owner, own;
  ::GetWindowRect(::GetParent(m_hWnd), &owner);
  GetWindowRect(&own);
  const CPoint middle = owner.CenterPoint();
  own.OffsetRect(middle.x - own.CenterPoint().x, middle.y - own.CenterPoint().y);
  MoveWindow(own);
}

void CWnd::CheckRadioButton(int first, int last, int checked) {
  // The ids must be consecutive; a checked id outside the range clears them all.
  for (int id = first; id <= last; ++id)
    ::SendMessageW(::GetDlgItem(m_hWnd, id), BM_SETCHECK, id == checked ? BST_CHECKED : BST_UNCHECKED, 0);
}

int CWnd::GetCheckedRadioButton(int first, int last) const {
  for (int id = first; id <= last; ++id)
    if (::SendMessageW(::GetDlgItem(m_hWnd, id), BM_GETCHECK, 0, 0) == BST_CHECKED) return id;
  return 0;
}

DWORD CWnd::GetStyle() const {
  const auto found = window(m_hWnd);
  return found ? found->style : 0;
}

BOOL CWnd::ModifyStyle(DWORD remove, DWORD add) {
  const auto found = window(m_hWnd);
  return found && changeStyle(found->style, remove, add);
}

BOOL CWnd::ModifyStyleEx(DWORD remove, DWORD add) {
  const auto found = window(m_hWnd);
  return found && changeStyle(found->extendedStyle, remove, add);
}

BOOL CWnd::UpdateData(BOOL saveAndValidate) {
  CDataExchange exchange(this, saveAndValidate);
  // The old value is put back later, so an exchange inside another does not end the outer one's
  // silence.
  const bool before = std::exchange(isExchanging_, true);
  BOOL accepted = TRUE;
  try {
    DoDataExchange(&exchange);
  } catch (const CUserException&) {
    // DoDataExchange refuses input by throwing CUserException; CDialog::OnOK then keeps the dialog
    // open.
    accepted = FALSE;
  }
  isExchanging_ = before;
  return accepted;
}

BOOL CWnd::PreTranslateMessage(MSG*) { return FALSE; }
void CWnd::DoDataExchange(CDataExchange*) {}
void CWnd::PostNcDestroy() {}
void CWnd::PreSubclassWindow() {}

LRESULT CWnd::procedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  // The shared pointer keeps the record alive when a handler destroys the window, since it is used
  // again below.
  const auto found = window(handle);
  CWnd* object = found->object;
  if (!object) return DefWindowProcW(handle, message, wParam, lParam);
  object->m_hWnd = handle;
  MSG& current = Machine::current().windows.current;
  // Messages nest, so the outer one is put back afterwards; Default reads it to pass on the
  // message being handled.
  const MSG before = std::exchange(current, MSG{handle, message, wParam, lParam, 0, {}});
  const LRESULT result = object->WindowProc(message, wParam, lParam);
  current = before;
  if (message == WM_NCDESTROY) {
    // The link is cut before PostNcDestroy, whose override may delete the object; nothing touches
    // the object after that call.
    found->object = nullptr;
    object->m_hWnd = nullptr;
    object->PostNcDestroy();
  }
  return result;
}

bool CWnd::handle(AfxMessage& message, UINT code, UINT id) {
  const UINT wanted = entryMessage(message.message);
  // Goes from the most derived class to its bases. A handler that answers false does not end the
  // search, so a later entry or a base can still take the message.
  for (const AFX_MSGMAP* map = GetMessageMap(); map; map = map->base ? map->base() : nullptr)
    for (const AFX_MSGMAP_ENTRY* entry = map->entries; entry->handler; ++entry)
      if (entry->message == wanted && entry->code == code && entry->id <= id && id <= entry->lastId &&
          entry->handler(this, message))
        return true;
  return false;
}

LRESULT CWnd::WindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  // The last value is the starting result: 1 for a command, so its sender learns that it was
  // handled even if the handler sets none.
  AfxMessage current{message, wParam, lParam, message == WM_COMMAND};
  const bool isHandled = message == WM_COMMAND  ? OnCommand(wParam, lParam)
                         : message == WM_NOTIFY ? OnNotify(wParam, lParam, &current.result)
                                                : handle(current);
  return isHandled ? current.result : DefWindowProc(message, wParam, lParam);
}

LRESULT CWnd::DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) {
  AfxMessage reflected{WM_REFLECT_BASE | message, wParam, lParam};
  CWnd* control = FromHandlePermanent(controlAskedAbout(m_hWnd, message, lParam));
  // handle is called directly, so a reflection that the control refuses is not passed to its
  // defaults; the former procedure of this window gets the message instead.
  if (control && control != this && control->handle(reflected)) return reflected.result;
  return CallWindowProcW(former_, m_hWnd, message, wParam, lParam);
}

LRESULT CWnd::Default() {
  const MSG message = Machine::current().windows.current;
  return DefWindowProc(message.message, message.wParam, message.lParam);
}

BOOL CWnd::OnCommand(WPARAM wParam, LPARAM lParam) {
  if (isExchanging_ && lParam) return TRUE;  // the members are being filled, and their controls with them
  // A menu or an accelerator names no control, and its upper half says only which of the two it was.
  const UINT code = lParam ? HIWORD(wParam) : 0;
  AfxMessage reflected{WM_REFLECT_BASE | WM_COMMAND, wParam, lParam};
  // The control gets its own notice first; if it takes it, this window's map is not asked.
  CWnd* control = FromHandlePermanent(reinterpret_cast<HWND>(lParam));
  if (control && control->handle(reflected, code)) return TRUE;
  AfxMessage command{WM_COMMAND, LOWORD(wParam), lParam};
  return handle(command, code, LOWORD(wParam));
}

BOOL CWnd::OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) {
  const auto header = reinterpret_cast<const NMHDR*>(lParam);
  AfxMessage notice{WM_REFLECT_BASE | WM_NOTIFY, wParam, lParam};
  CWnd* control = FromHandlePermanent(header->hwndFrom);
  bool isHandled = control && control->handle(notice, header->code);
  if (!isHandled) {
    // A fresh message also drops any result left by a control that declined.
    notice = {WM_NOTIFY, wParam, lParam};
    isHandled = handle(notice, header->code, static_cast<UINT>(header->idFrom));
  }
  *result = notice.result;
  return isHandled;
}

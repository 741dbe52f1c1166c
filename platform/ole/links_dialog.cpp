/*
 * Shows the dialog of links and joins it to the class library's objects. LinksDialog makes the
 * window, runs its loop and turns commands into calls on the caller's IOleUILinkContainerW; after
 * each action it reads the list again from the container, where the state of the links is kept.
 * keys_ ties the rows to link numbers. COleUILinkInfo answers such calls for the one selected
 * item. PreModal and PostModal go around the run, so that DialogProcedure, called as the hook, can
 * attach the new window to the waiting object.
 */
#include <algorithm>
#include <utility>

#include "afx/ole_dialogs.h"
#include "platform/dialogs/modal_owner.h"
#include "platform/dialogs/template.h"
#include "platform/machine/device_context.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/machine/windows.h"
#include "platform/ole/item_record.h"
#include "platform/user/steps.h"
#include "win/dialog.h"
#include "win/painting.h"

namespace {

enum Control { kAutomatic = 210, kManual, kUpdate, kOpen, kSource, kChange, kBreak };

const wchar_t* caption(const wchar_t* text) { return Machine::current().modules.caption(text); }

constexpr int kHeadingWidth = 150;

const DialogTemplate& linksTemplate() {
  using enum ControlKind;
  static DialogTemplate from;
  from = {
      .caption = L"链接",
      .controls = {{IDC_EL_COL1, Label, L"链接(&L):", 0, {7, 7, 7 + 2 * kHeadingWidth, 27}},
                   {IDC_EL_COL2, Label, L"类型", 0, {7 + 2 * kHeadingWidth, 7, 7 + 3 * kHeadingWidth, 27}},
                   {IDC_EL_COL3, Label, L"更新", 0, {7 + 3 * kHeadingWidth, 7, 7 + 4 * kHeadingWidth, 27}},
                   {IDC_EL_LINKSLISTBOX, List, L"", LBS_OWNERDRAWFIXED, {7, 30, 7 + 4 * kHeadingWidth, 110}},
                   {kAutomatic, Radio, L"自动(&A)"},
                   {kManual, Radio, L"手动(&M)"},
                   {kUpdate, Push, L"立即更新(&U)"},
                   {kOpen, Push, L"打开源(&O)"},
                   {kSource, Edit},
                   {kChange, Push, L"更改源(&N)"},
                   {kBreak, Push, L"断开链接(&B)"},
                   {IDCANCEL, DefaultPush, L"关闭"},
                   {IDC_OLEUIHELP, Push, L"帮助"}}};
  Machine::current().modules.translate(from);
  return from;
}

// The system's dialog while it is open. It has no object of the class library unless a hook gives it one.
class LinksDialog {
 public:
  // open_ is the innermost dialog and below_ the one it covers. The destructor puts that back, so
  // dialogs must end in the reverse order of their start.
  explicit LinksDialog(OLEUIEDITLINKSW& setup) : setup_(setup), below_(std::exchange(open_, this)) {}
  ~LinksDialog() { open_ = below_; }
  LinksDialog(const LinksDialog&) = delete;
  LinksDialog& operator=(const LinksDialog&) = delete;

  UINT run() {
    const DialogTemplate& from = linksTemplate();
    const HWND owner = topLevelOf(setup_.hWndOwner ? setup_.hWndOwner : Machine::current().windows.main);
    const ModalOwner whileOpen(owner);
    // Messages sent during creation find window_ still null and get the default treatment.
    window_ =
        Machine::current().windows.create({.parent = owner,
                                           .style = from.style,
                                           .text = setup_.lpszCaption ? setup_.lpszCaption : from.caption,
                                           .className = kDialogClass,
                                           .procedure = procedure});
    addControls(window_, from);
    SetFocus(window_);
    // Sent by hand once window_ is set and the controls exist, as list fills them at once.
    SendMessageW(window_, WM_INITDIALOG, 0, 0);
    useDialog(window_, from.channel, [&] { return isOver_ || !IsWindow(window_); });
    DestroyWindow(window_);
    return OLEUI_SUCCESS;
  }

 private:
  static LRESULT procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // While a second dialog is open, messages for the one below it go to DefWindowProcW.
    return open_ && open_->window_ == window ? open_->handle(window, message, wParam, lParam)
                                             : DefWindowProcW(window, message, wParam, lParam);
  }

  LRESULT handle(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    // The hook sees each message first and a nonzero answer ends it there. WM_INITDIALOG goes on
    // regardless, because without it the list would stay empty.
    if (setup_.lpfnHook && setup_.lpfnHook(window, message, wParam, lParam) && message != WM_INITDIALOG)
      return 1;
    switch (message) {
      case WM_INITDIALOG:
        list(0);
        return 1;
      case WM_COMMAND:
        command(LOWORD(wParam), HIWORD(wParam));
        return 0;
      case WM_CLOSE:
        isOver_ = true;
        return 0;
      case WM_DRAWITEM:
        draw(*reinterpret_cast<const DRAWITEMSTRUCT*>(lParam));
        return 1;
      default:
        return DefWindowProcW(window, message, wParam, lParam);
    }
  }

  HWND control(int id) const { return GetDlgItem(window_, id); }
  LRESULT ask(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
    return SendMessageW(control(IDC_EL_LINKSLISTBOX), message, wParam, lParam);
  }

  // What the three columns show.
  std::vector<std::wstring> columns(DWORD link) const {
    IOleUILinkContainerW& links = *setup_.lpOleUILinkContainer;
    OleLinkSource source;
    DWORD options = 0;
    // An empty answer tells list to leave the link out, and draw to paint nothing.
    if (links.GetLinkSource(link, &source) != S_OK) return {};
    links.GetLinkUpdateOptions(link, &options);
    const wchar_t* update = !source.isAvailable ? L"不可用" : options == OLEUPDATE_ALWAYS ? L"自动" : L"手动";
    return {source.name, caption(source.type.c_str()), caption(update)};
  }

  // Those that have a source.
  void list(std::size_t chosen) {
    IOleUILinkContainerW& links = *setup_.lpOleUILinkContainer;
    ask(LB_RESETCONTENT);
    keys_.clear();
    for (DWORD link = links.GetNextLink(0); link; link = links.GetNextLink(link)) {
      const std::vector<std::wstring> texts = columns(link);
      if (texts.empty()) continue;
      // Row n belongs to keys_[n]. The key goes in before the row, so that a row painted at once
      // finds its link.
      keys_.push_back(link);
      const std::wstring row = texts[0] + L"\t" + texts[1] + L"\t" + texts[2];
      ask(LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(row.c_str()));
    }
    // Keeps the position as far as it can: breaking the last of 3 links leaves 2, and min(2, 1)
    // chooses row 1.
    if (!keys_.empty()) ask(LB_SETCURSEL, std::min(chosen, keys_.size() - 1));
    // LB_SETCURSEL sends no LBN_SELCHANGE, so the fields are brought up to date here.
    showChosen();
  }

  void showChosen() const {
    const DWORD link = chosen();
    DWORD options = 0;
    OleLinkSource source;
    const bool isLink = link && setup_.lpOleUILinkContainer->GetLinkUpdateOptions(link, &options) == S_OK;
    if (isLink) setup_.lpOleUILinkContainer->GetLinkSource(link, &source);
    const auto check = [&](int id, bool isOn) {
      SendMessageW(control(id), BM_SETCHECK, isOn ? BST_CHECKED : BST_UNCHECKED, 0);
    };
    check(kAutomatic, isLink && options == OLEUPDATE_ALWAYS);
    check(kManual, isLink && options != OLEUPDATE_ALWAYS);
    SetWindowTextW(control(kSource), source.name.c_str());
    // With no link chosen, the controls that act on one are switched off; the close button isn't
    // among them.
    for (const int id : {kAutomatic, kManual, kUpdate, kOpen, kSource, kChange, kBreak})
      EnableWindow(control(id), isLink);
  }

  DWORD chosen() const {
    // LB_ERR becomes the largest size_t and so fails the test, also when the list is empty. 0
    // means no link.
    const auto at = static_cast<std::size_t>(ask(LB_GETCURSEL));
    return at < keys_.size() ? keys_[at] : 0;
  }

  void command(int id, UINT code) {
    if (id == IDOK || id == IDCANCEL) isOver_ = true;
    if (id == IDC_EL_LINKSLISTBOX && code == LBN_SELCHANGE) return showChosen();
    const DWORD link = chosen();
    if (!link) return;
    IOleUILinkContainerW& links = *setup_.lpOleUILinkContainer;
    switch (id) {
      case kAutomatic:
        links.SetLinkUpdateOptions(link, OLEUPDATE_ALWAYS);
        break;
      case kManual:
        links.SetLinkUpdateOptions(link, OLEUPDATE_ONCALL);
        break;
      case kUpdate:
        links.UpdateLink(link, TRUE);
        break;
      case kOpen:
        links.OpenLinkSource(link);
        break;
      case kChange:
        changeSource(link);
        break;
      case kBreak:
        links.CancelLink(link);
        break;
      default:
        return;
    }
    // The action may have changed or removed links, so all rows are read anew. The selection is
    // asked for before list clears the box.
    list(static_cast<std::size_t>(ask(LB_GETCURSEL)));
  }

  void changeSource(DWORD link) {
    std::wstring name(static_cast<std::size_t>(GetWindowTextLengthW(control(kSource))), L'\0');
    // The + 1 makes room for the closing 0, which falls on the string's own terminator; without it
    // the last character would be cut.
    GetWindowTextW(control(kSource), name.data(), static_cast<int>(name.size()) + 1);
    setup_.lpOleUILinkContainer->SetLinkSource(link, name.c_str());
  }

  void draw(const DRAWITEMSTRUCT& item) const {
    // An empty list box can ask for its focus to be drawn with itemID -1, which as a UINT is
    // beyond any row.
    if (item.itemID >= keys_.size()) return;
    LONG x = item.rcItem.left;
    for (const std::wstring& text : columns(keys_[item.itemID])) {
      TextOutW(item.hDC, x, item.rcItem.top, text.c_str(), static_cast<int>(text.size()));
      x += kHeadingWidth;
    }
  }

  static inline LinksDialog* open_ = nullptr;

  OLEUIEDITLINKSW& setup_;
  LinksDialog* below_;
  HWND window_ = nullptr;
  std::vector<DWORD> keys_;
  bool isOver_ = false;
};

COleDialog* expectsWindow = nullptr;

}  // namespace

UINT OleUIEditLinksW(OLEUIEDITLINKSW* setup) { return LinksDialog(*setup).run(); }

HWND COleDialog::PreModal() {
  // Keeps the object that was waiting before, so dialogs can be nested if each PostModal follows
  // its PreModal in reverse order.
  before_ = std::exchange(expectsWindow, this);
  return topLevelOf(Machine::current().windows.main);
}

void COleDialog::PostModal() { expectsWindow = before_; }

UINT COleDialog::DialogProcedure(HWND dialog, UINT message, WPARAM, LPARAM) {
  // Attaches once, at WM_INITDIALOG, and only if the object has no window yet. Other messages get
  // 0, so the dialog handles them itself.
  return message == WM_INITDIALOG && expectsWindow && !expectsWindow->m_hWnd &&
         expectsWindow->SubclassWindow(dialog);
}

namespace {
HRESULT answer(BOOL isDone) { return isDone ? S_OK : E_FAIL; }
}  // namespace

HRESULT COleUILinkInfo::SetLinkUpdateOptions(DWORD, DWORD options) {
  // The link number is ignored: the selected item is the one meant, and anything but a link is
  // refused.
  if (!m_pSelectedItem || m_pSelectedItem->GetType() != OT_LINK) return E_FAIL;
  m_pSelectedItem->SetLinkUpdateOptions(options);
  return S_OK;
}

HRESULT COleUILinkInfo::GetLinkUpdateOptions(DWORD, DWORD* options) {
  if (!m_pSelectedItem || m_pSelectedItem->GetType() != OT_LINK) return E_FAIL;
  *options = m_pSelectedItem->GetLinkUpdateOptions();
  return S_OK;
}

HRESULT COleUILinkInfo::SetLinkSource(DWORD, LPCWSTR name) {
  return answer(m_pSelectedItem && m_pSelectedItem->SetLinkSource(name));
}

HRESULT COleUILinkInfo::GetLinkSource(DWORD, OleLinkSource* source) {
  if (!m_pSelectedItem || m_pSelectedItem->GetType() != OT_LINK) return E_FAIL;
  const std::wstring& name = m_pSelectedItem->GetLinkSource();
  *source = {name, m_pSelectedItem->GetUserType(), Machine::current().files.exists(name)};
  return S_OK;
}

HRESULT COleUILinkInfo::OpenLinkSource(DWORD) {
  if (!m_pSelectedItem) return E_FAIL;
  m_pSelectedItem->DoVerb(OLEIVERB_OPEN, nullptr);
  return S_OK;
}

HRESULT COleUILinkInfo::UpdateLink(DWORD, BOOL) {
  return answer(m_pSelectedItem && m_pSelectedItem->UpdateLink());
}
// Frozen, the item is OT_STATIC, so GetLinkSource fails from then on and the dialog drops the row.
HRESULT COleUILinkInfo::CancelLink(DWORD) { return answer(m_pSelectedItem && m_pSelectedItem->FreezeLink()); }

/*
 * Runs the dialogs for inserting and converting objects. Each fills its class list at the start
 * and, on OK, copies the choices from the controls into its members, because the controls can't be
 * asked once the window is gone. CreateItem then works from those members alone, so it has to come
 * after OnOK. The list holds translated captions, while the members keep the untranslated class
 * name.
 */
#include <utility>

#include "afx/ole_dialogs.h"
#include "platform/dialogs/template.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/ole/object_classes.h"

namespace {

enum Control { kNew = 101, kFromFile, kClasses, kFile, kLink, kAsIcon };

const wchar_t* caption(const wchar_t* text) { return Machine::current().modules.caption(text); }

const DialogTemplate& insertTemplate() {
  // One template serves all calls and is filled anew each time, so that translate starts from the
  // original captions. A later call overwrites what an earlier reference shows.
  static DialogTemplate from;
  from = {.caption = L"插入对象",
          .controls = {{kNew, ControlKind::Radio, L"新建(&N)"},
                       {kFromFile, ControlKind::Radio, L"由文件创建(&F)"},
                       {kNoId, ControlKind::Label, L"对象类型(&T):"},
                       {kClasses, ControlKind::List},
                       {kNoId, ControlKind::Label, L"文件(&E):"},
                       {kFile, ControlKind::Edit},
                       {kLink, ControlKind::Check, L"链接(&L)"},
                       {kAsIcon, ControlKind::Check, L"显示为图标(&D)"},
                       {IDOK, ControlKind::DefaultPush, L"确定"},
                       {IDCANCEL, ControlKind::Push, L"取消"}}};
  Machine::current().modules.translate(from);
  return from;
}

const DialogTemplate& convertTemplate() {
  static DialogTemplate from;
  from = {.caption = L"转换",
          .controls = {{kNoId, ControlKind::Label, L"转换为(&T):"},
                       {kClasses, ControlKind::List},
                       {IDOK, ControlKind::DefaultPush, L"确定"},
                       {IDCANCEL, ControlKind::Push, L"取消"}}};
  Machine::current().modules.translate(from);
  return from;
}

void listClasses(CWnd& dialog, const GUID& excluded) {
  const CWnd* list = dialog.GetDlgItem(kClasses);
  for (const ObjectClass& known : objectClasses())
    if (known.id != excluded)
      list->SendMessage(LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(caption(known.name)));
  list->SendMessage(LB_SETCURSEL, 0);
}

const ObjectClass* chosenClass(const CWnd& dialog) {
  const CWnd* list = dialog.GetDlgItem(kClasses);
  const auto chosen = static_cast<int>(list->SendMessage(LB_GETCURSEL));
  if (chosen == LB_ERR) return nullptr;
  // LB_GETTEXTLEN leaves out the closing 0 but LB_GETTEXT writes it: for 4 characters it stores 5,
  // the last over the string's own terminator.
  std::wstring name(static_cast<std::size_t>(list->SendMessage(LB_GETTEXTLEN, static_cast<WPARAM>(chosen))),
                    L' ');
  list->SendMessage(LB_GETTEXT, static_cast<WPARAM>(chosen), reinterpret_cast<LPARAM>(name.data()));
  // The rows carry no key, so the class is found by its caption, translated as in listClasses. Of
  // two classes with the same caption the first would win.
  for (const ObjectClass& known : objectClasses())
    if (name == caption(known.name)) return &known;
  return nullptr;
}

}  // namespace

BEGIN_MESSAGE_MAP(COleInsertDialog, CDialog)
ON_BN_CLICKED(kNew, &COleInsertDialog::OnKindChange)
ON_BN_CLICKED(kFromFile, &COleInsertDialog::OnKindChange)
END_MESSAGE_MAP()

COleInsertDialog::COleInsertDialog(DWORD flags, CWnd* parent)
    : CDialog(insertTemplate(), parent), flags_(flags) {}

BOOL COleInsertDialog::OnInitDialog() {
  listClasses(*this, excluded_);
  CheckRadioButton(kNew, kFromFile, flags_ & IOF_SELECTCREATENEW ? kNew : kFromFile);
  // Checking a button in code sends no BN_CLICKED, so the fields are switched to match by hand.
  OnKindChange();
  return CDialog::OnInitDialog();
}

void COleInsertDialog::OnKindChange() {
  const bool isNew = GetCheckedRadioButton(kNew, kFromFile) == kNew;
  GetDlgItem(kClasses)->EnableWindow(isNew);
  GetDlgItem(kFile)->EnableWindow(!isNew);
  GetDlgItem(kLink)->EnableWindow(!isNew);
}

void COleInsertDialog::OnOK() {
  const bool isNew = GetCheckedRadioButton(kNew, kFromFile) == kNew;
  // The link box counts only for a file: left checked under a new object, it still gives
  // createNewItem.
  selection_ = isNew ? createNewItem : IsDlgButtonChecked(kLink) ? linkToFile : createFromFile;
  GetDlgItemText(kFile, path_);
  // Without a chosen row the class members keep their former values.
  if (const ObjectClass* chosen = isNew ? chosenClass(*this) : nullptr) {
    classId_ = chosen->id;
    className_ = chosen->name;
  }
  if (IsDlgButtonChecked(kAsIcon)) flags_ |= IOF_CHECKDISPLAYASICON;
  CDialog::OnOK();
}

BOOL COleInsertDialog::CreateItem(COleClientItem* item) {
  switch (selection_) {
    case createNewItem:
      return item->CreateNewItem(className_);
    case createFromFile:
      return item->CreateFromFile(path_);
    default:
      return item->CreateLinkFromFile(path_);
  }
}

COleConvertDialog::COleConvertDialog(COleClientItem*, DWORD, CWnd* parent)
    : CDialog(convertTemplate(), parent) {}

BOOL COleConvertDialog::OnInitDialog() {
  listClasses(*this, {});
  return CDialog::OnInitDialog();
}

void COleConvertDialog::OnOK() {
  // With no row chosen, className_ stays as it was and the dialog closes all the same.
  if (const ObjectClass* chosen = chosenClass(*this)) className_ = chosen->name;
  CDialog::OnOK();
}

// Whoever switches the dialog off has to switch it on again.
void COleMessageFilter::EnableNotRespondingDialog(BOOL enable) {
  constexpr const wchar_t* kOff = L"dialog of slow applications switched off";
  Ledger& ledger = Machine::current().ledger;
  enable ? ledger.give(kOff) : ledger.take(kOff);
}

COleMessageFilter* AfxOleGetMessageFilter() {
  // Made at the first call and shared by all later ones, so callers don't own it.
  static COleMessageFilter filter;
  return &filter;
}

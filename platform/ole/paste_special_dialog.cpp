/*
 * Lets the user choose in which of the clipboard's formats to paste, or to link instead. Callers
 * first register formats through AddFormat; the dialog then lists those that the clipboard has.
 * The member shown_ maps rows of the list to indices in entries_, so the two must be refilled
 * together. After OK, GetSelectionType combines flags_ with the selected entry, and CreateItem
 * makes the item that fits the answer.
 */
#include "afx/ole_paste_special.h"

#include <algorithm>

#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/ole/object_descriptor.h"

namespace {

enum Control { kPaste = 500, kPasteLink, kSource = IDC_PS_SOURCETEXT, kFormats, kAsIcon, kResults };

constexpr const wchar_t* kObjectFormat = L"Embedded Object";

const wchar_t* caption(const wchar_t* text) { return Machine::current().modules.caption(text); }

const DialogTemplate& pasteTemplate() {
  static DialogTemplate from;
  // Filled anew at each call, so that translate starts from these captions and not from ones it
  // has already changed.
  from = {.caption = L"选择性粘贴",
          .controls = {{kNoId, ControlKind::Label, L"来源:"},
                       {kSource, ControlKind::Label},
                       {kPaste, ControlKind::Radio, L"粘贴(&P)"},
                       {kPasteLink, ControlKind::Radio, L"粘贴链接(&L)"},
                       {kNoId, ControlKind::Label, L"作为(&A):"},
                       {kFormats, ControlKind::List},
                       {kResults, ControlKind::Label},
                       {kAsIcon, ControlKind::Check, L"显示为图标(&D)"},
                       {IDOK, ControlKind::DefaultPush, L"确定"},
                       {IDCANCEL, ControlKind::Push, L"取消"}}};
  Machine::current().modules.translate(from);
  return from;
}

bool isOnClipboard(const wchar_t* format) {
  // Registering a name again gives the number it already has, so asking repeatedly does no harm.
  return COleDataObject().IsDataAvailable(RegisterClipboardFormatW(format));
}

}  // namespace

BEGIN_MESSAGE_MAP(COlePasteSpecialDialog, CDialog)
ON_BN_CLICKED(kPaste, &COlePasteSpecialDialog::OnWayChange)
ON_BN_CLICKED(kPasteLink, &COlePasteSpecialDialog::OnWayChange)
END_MESSAGE_MAP()

COlePasteSpecialDialog::COlePasteSpecialDialog(DWORD flags, CWnd* parent)
    : CDialog(pasteTemplate(), parent), flags_(flags) {}

void COlePasteSpecialDialog::AddFormat(UINT format, LPCWSTR name, LPCWSTR result, DWORD flags) {
  entries_.push_back({format, name, result, flags});
}

void COlePasteSpecialDialog::AddFormat(UINT format, UINT nameId, DWORD flags) {
  // An id other than the first two gets the bitmap's name.
  const wchar_t* name = nameId == AFX_IDS_METAFILE_FORMAT ? L"图片（图元文件）"
                        : nameId == AFX_IDS_DIB_FORMAT    ? L"与设备无关的位图"
                                                          : L"位图";
  // The result repeats the name, as showResults lists only entries in which they differ.
  AddFormat(format, caption(name), caption(name), flags);
}

void COlePasteSpecialDialog::AddStandardFormats(BOOL enableLink) {
  const wchar_t* object = caption(L"嵌入的对象");
  // Only this entry can be linked, and only with enableLink; isOffered drops the pictures below
  // once linking is chosen.
  AddFormat(RegisterClipboardFormatW(kObjectFormat), object, object,
            OLEUIPASTE_PASTE | OLEUIPASTE_ENABLEICON | (enableLink ? OLEUIPASTE_LINKANYTYPE : 0));
  AddFormat(CF_METAFILEPICT, AFX_IDS_METAFILE_FORMAT, OLEUIPASTE_PASTEONLY);
  AddFormat(CF_DIB, AFX_IDS_DIB_FORMAT, OLEUIPASTE_PASTEONLY);
  AddFormat(CF_BITMAP, AFX_IDS_BITMAP_FORMAT, OLEUIPASTE_PASTEONLY);
}

COlePasteSpecialDialog::Selection COlePasteSpecialDialog::GetSelectionType() const {
  // Linking is decided before the selected entry is looked at, whatever its format.
  if (flags_ & PSF_SELECTPASTELINK) return pasteLink;
  switch (const UINT format = GetSelectedEntry().format) {
    case CF_METAFILEPICT:
    case CF_DIB:
    case CF_BITMAP:
      return pasteStatic;
    default:
      // The number of a registered format is known only at run time, so it can't be a case label.
      return format == RegisterClipboardFormatW(kObjectFormat) ? pasteNormal : pasteOther;
  }
}

BOOL COlePasteSpecialDialog::CreateItem(COleClientItem* item) {
  switch (GetSelectionType()) {
    case pasteLink:
      return item->CreateLinkFromClipboard();
    case pasteNormal:
      return item->CreateFromClipboard();
    case pasteStatic:
      return item->CreateStaticFromClipboard();
    default:
      return FALSE;
  }
}

bool COlePasteSpecialDialog::isOffered(const Entry& entry) const {
  // The clipboard is asked each time, so an entry counts only while its data is there. Linking
  // also needs an entry that permits it.
  return COleDataObject().IsDataAvailable(entry.format) &&
         (!(flags_ & PSF_SELECTPASTELINK) || entry.flags & OLEUIPASTE_LINKANYTYPE);
}

BOOL COlePasteSpecialDialog::OnInitDialog() {
  const auto descriptor = COleDataObject().GetData(RegisterClipboardFormatW(L"Object Descriptor"));
  // The string from sourceIn lives until the whole call ends, so its pointer may be passed on
  // here.
  SetDlgItemText(kSource, descriptor ? sourceIn(*descriptor).c_str() : L"");
  GetDlgItem(kPasteLink)->EnableWindow(isOnClipboard(L"ObjectLink") || isOnClipboard(L"Link Source"));
  // Must come before OnWayChange, which reads the buttons back to set flags_ and fill the list.
  CheckRadioButton(kPaste, kPasteLink, flags_ & PSF_SELECTPASTELINK ? kPasteLink : kPaste);
  OnWayChange();
  return CDialog::OnInitDialog();
}

void COlePasteSpecialDialog::OnWayChange() {
  const bool isLink = GetCheckedRadioButton(kPaste, kPasteLink) == kPasteLink;
  flags_ &= ~(PSF_SELECTPASTE | PSF_SELECTPASTELINK);
  flags_ |= isLink ? PSF_SELECTPASTELINK : PSF_SELECTPASTE;
  const CWnd* list = GetDlgItem(kFormats);
  // With no row selected the answer is -1, which as an unsigned number lies beyond every row, so
  // chosen becomes -1.
  const auto row = static_cast<std::size_t>(list->SendMessage(LB_GETCURSEL));
  // Remembered as an index in entries_, since rows shift. If entries 0, 2 and 3 are shown, row 1
  // means entry 2; should only entry 2 remain, it is found again as row 0.
  const int chosen = row < shown_.size() ? shown_[row] : -1;
  list->SendMessage(LB_RESETCONTENT);
  shown_.clear();
  for (std::size_t i = 0; i < entries_.size(); ++i) {
    if (!isOffered(entries_[i])) continue;
    shown_.push_back(static_cast<int>(i));
    list->SendMessage(LB_ADDSTRING, 0,
                      reinterpret_cast<LPARAM>(static_cast<const wchar_t*>(entries_[i].name)));
  }
  const auto kept = std::find(shown_.begin(), shown_.end(), chosen);
  // Falls back to the first row when the earlier choice is gone or there was none, as -1 is never
  // in shown_.
  list->SendMessage(LB_SETCURSEL, kept == shown_.end() ? 0 : static_cast<WPARAM>(kept - shown_.begin()));
  showResults();
}

// Of the formats whose names don't say what they give.
void COlePasteSpecialDialog::showResults() {
  std::wstring results;
  for (const int place : shown_) {
    const Entry& entry = entries_[static_cast<std::size_t>(place)];
    if (entry.result != entry.name)
      results +=
          (results.empty() ? L"" : L", ") + std::wstring(entry.name) + L" = " + std::wstring(entry.result);
  }
  SetDlgItemText(kResults, results.c_str());
}

void COlePasteSpecialDialog::OnOK() {
  const auto chosen = static_cast<std::size_t>(GetDlgItem(kFormats)->SendMessage(LB_GETCURSEL));
  // Read before CDialog::OnOK ends the dialog, and stored as an index in entries_, or -1 without a
  // selection.
  selected_ = chosen < shown_.size() ? shown_[chosen] : -1;
  if (IsDlgButtonChecked(kAsIcon)) flags_ |= PSF_CHECKDISPLAYASICON;
  CDialog::OnOK();
}

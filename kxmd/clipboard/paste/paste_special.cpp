/*
 * Shows the paste special dialog and makes an entity from the chosen entry. pasteSpecial checks
 * the choice in order: drawings of the data manager, its texts, spreadsheets as tables, a metafile
 * as lines and texts, and last an OLE object. The order matters, since a spreadsheet that gives no
 * table falls through to the later cases. A data link is made before its table and held by the
 * caller's NewDataLink, so that it can go when no table takes it.
 */
#include "clipboard/paste/paste_special.h"

#include "access/local_message.h"
#include "afx/ole_paste_special.h"
#include "afx/wait_cursor.h"
#include "clipboard/clip_manager.h"
#include "clipboard/paste/new_reference.h"
#include "clipboard/paste/paste_clipboard_command.h"
#include "clipboard/paste/picture_conversion.h"
#include "clipboard/paste/sheet_link.h"
#include "clipboard/paste/text_and_objects.h"
#include "clipboard/spreadsheet/sheet_import.h"
#include "tables/links/link_updates_off.h"
#include "win/clipboard_formats.h"
#include "win/metafiles.h"

namespace {

// Also keeps what the dialog said of the copy's source.
class CKstxOlePasteSpecialDialog : public COlePasteSpecialDialog {
 public:
  using COlePasteSpecialDialog::COlePasteSpecialDialog;

  bool showsIcon() const { return GetFlags() & PSF_CHECKDISPLAYASICON; }
  DWORD aspect() const { return showsIcon() ? DVASPECT_ICON : DVASPECT_CONTENT; }

  KxString sourceText;

 protected:
  // The text has to be read before the base class closes the window.
  void OnOK() override {
    CString shown;
    if (GetDlgItem(IDC_PS_SOURCETEXT)) GetDlgItemText(IDC_PS_SOURCETEXT, shown);
    if (!shown.IsEmpty()) sourceText = static_cast<const wchar_t*>(shown);
    COlePasteSpecialDialog::OnOK();
  }
};

KxString drawingEntryName() { return messageText(32061, L"KSTX 图元"); }

void addFormat(CKstxOlePasteSpecialDialog& dialog, UINT format, bool isSpreadsheet) {
  constexpr struct {
    UINT format;
    std::uint32_t nameId;
    const wchar_t* name;
    std::uint32_t resultId;
    const wchar_t* result;
  } kKnown[] = {
      {CF_TEXT, 32055, L"文字", 32055, L"文字"},
      {CF_OEMTEXT, 32057, L"OEM 文字", 32057, L"OEM 文字"},
      {CF_UNICODETEXT, 32056, L"Unicode 文字", 32056, L"Unicode 文字"},
      {CF_ENHMETAFILE, 32058, L"图片（增强的图元文件）", 32059, L"一张图片"},
  };
  // Known formats are paste only and end here; the rest can only be offered as drawing entries.
  for (const auto& known : kKnown)
    if (known.format == format)
      return dialog.AddFormat(format, messageText(known.nameId, known.name),
                              messageText(known.resultId, known.result), OLEUIPASTE_PASTEONLY);
  const bool isPicture = format == CF_METAFILEPICT;
  // A metafile is offered for conversion just when the clipboard has no drawing; other formats
  // have to be drawings of the data manager.
  if (isPicture ? hasClipboardDrawing() : !dataManagerHasFormat(DataManager::kDrawings, format)) return;
  const KxString result = isPicture && isSpreadsheet ? messageText(35123, L"表格") : drawingEntryName();
  // In this function only a spreadsheet's entry allows a link.
  dialog.AddFormat(
      format, drawingEntryName(), result,
      isPicture && isSpreadsheet ? OLEUIPASTE_PASTE | OLEUIPASTE_LINKANYTYPE : OLEUIPASTE_PASTEONLY);
}

void addFormats(CKstxOlePasteSpecialDialog& dialog, bool isSpreadsheet) {
  // Leaves out AddStandardFormats, which would also offer the copy as an embedded object.
  if (hasClipboardDrawing()) {
    dialog.AddFormat(CF_METAFILEPICT, AFX_IDS_METAFILE_FORMAT, OLEUIPASTE_PASTEONLY);
    dialog.AddFormat(CF_DIB, AFX_IDS_DIB_FORMAT, OLEUIPASTE_PASTEONLY);
    dialog.AddFormat(CF_BITMAP, AFX_IDS_BITMAP_FORMAT, OLEUIPASTE_PASTEONLY);
  } else {
    dialog.AddStandardFormats();
  }
  if (const ClipManager* manager = getClipManager())
    for (const UINT format : manager->offeredFormats()) addFormat(dialog, format, isSpreadsheet);
}

// The user is answered with nothing when another program fails.
bool createChosenItem(CKstxOlePasteSpecialDialog& dialog, COleClientItem& item) {
  try {
    const UINT format = dialog.GetSelectedEntry().format;
    // An enhanced metafile is made by hand with its icon; CreateItem does the other formats.
    if (format != CF_ENHMETAFILE) return dialog.CreateItem(&item);
    const CWaitCursor wait;
    if (!item.CreateStaticFromData(COleDataObject(), format)) return false;
    return !dialog.showsIcon() || item.SetIconicMetafile();
  } catch (const COleException&) {
    return false;
  }
}

std::unique_ptr<KxDbEntity> pasteChosenItem(const CPasteClipboardCommand& paste,
                                            CKstxOlePasteSpecialDialog& dialog) {
  COleDocument container;
  COleClientItem item(&container);
  if (!createChosenItem(dialog, item)) return nullptr;
  // Set before pasteOleObject, which copies the aspect to the frame's own item.
  item.SetDrawAspect(dialog.aspect());
  return pasteOleObject(paste, &item);
}

// Its lines and texts as a reference to a new block; null when there are none.
std::unique_ptr<KxDbEntity> pasteMetafilePicture(KxDbDatabase& drawing) {
  const auto data = COleDataObject().GetData(CF_METAFILEPICT);
  // The bits follow a METAFILEPICT header; with the header alone there is nothing to convert.
  if (!data || data->size() <= sizeof(METAFILEPICT)) return nullptr;
  const KxDbObjectId block = convertPicture(drawing, {data->begin() + sizeof(METAFILEPICT), data->end()});
  return block.isNull() ? nullptr : makeBlockReference(drawing, block, KxGePoint3d());
}

// Null when there is no table; the link is gone then.
std::unique_ptr<KxDbTable> pasteSheet(const CPasteClipboardCommand& paste, NewDataLink& link) {
  const HiddenLines hidden = link.id.isNull() ? HiddenLines::LeaveOut : HiddenLines::Keep;
  std::unique_ptr<KxDbTable> table = paste.linkedExcelSheet ? importSheetAsTable(paste.database, hidden)
                                                            : importWpsSheetAsTable(paste.database);
  if (table && !link.id.isNull()) {
    const LinkUpdatesOff quiet;
    // The ends are inclusive: a table of 5 rows and 3 columns gives {0, 0, 4, 2}.
    const KxCellRange whole{0, 0, table->numRows() - 1, table->numColumns() - 1};
    if (table->setDataLink(whole, link.id, true) == Kstx::eOk) return table;
  }
  // Reached without a table, without a link or when setting it failed. In the last case the table
  // is still pasted, unlinked.
  link.drop();
  return table;
}

}  // namespace

std::unique_ptr<KxDbEntity> pasteSpecial(CPasteClipboardCommand& paste, NewDataLink& link) {
  const bool isSpreadsheet = paste.linkedExcelSheet || paste.wpsSpreadsheet;
  CKstxOlePasteSpecialDialog dialog(PSF_SELECTPASTE);
  addFormats(dialog, isSpreadsheet);
  if (dialog.DoModal() != IDOK) return nullptr;
  if (dialog.GetSelectedIndex() < 0) {
    tellNothingToPaste();
    return nullptr;
  }

  const UINT format = dialog.GetSelectedEntry().format;
  if (dataManagerHasFormat(DataManager::kDrawings, format)) {
    auto pasted = paste.pasteClipboardDrawing(PasteAs::Chosen, false);
    if (!pasted && !paste.drawingRefused) tellNothingToPaste();
    return pasted;
  }
  if (dataManagerHasFormat(DataManager::kTexts, format)) return pasteClipboardText(paste);

  const KxString name = static_cast<const wchar_t*>(dialog.GetSelectedEntry().name);
  // The format is not enough: CF_METAFILEPICT can stand in the list both as a picture and as a
  // drawing entry.
  const bool isDrawingEntry = name.compareNoCase(drawingEntryName().view()) == 0;
  const bool isLink = dialog.GetSelectionType() == COlePasteSpecialDialog::pasteLink;
  if (isSpreadsheet && isDrawingEntry) {
    if (isLink) {
      link.id = pasteHtmlDataLink(paste, dialog.sourceText);
      // Nothing is pasted when the link can't be made.
      if (!link.id.isValid()) return nullptr;
    }
    // Without a table pasteSheet has dropped the link, and a metafile entry is still converted
    // below.
    if (std::unique_ptr<KxDbTable> table = pasteSheet(paste, link)) return table;
  } else if (isSpreadsheet && !isLink && !dialog.showsIcon() && dialog.GetSelectedIndex() == 0) {
    // The first entry without icon or link is pasted straight from the clipboard, as
    // pasteTextOrObject does it.
    return pasteOleObject(paste, nullptr);
  }
  if (format == CF_METAFILEPICT && isDrawingEntry) return pasteMetafilePicture(paste.database);
  std::unique_ptr<KxDbEntity> pasted = pasteChosenItem(paste, dialog);
  if (!pasted) tellNothingToPaste();
  return pasted;
}

bool dataManagerHasFormat(DataManager::Kind kind, UINT format) {
  const auto* manager =
      dynamic_cast<DataManager*>(CVrSystem::instance()->vrNamedCallbacks()->object(kDataManagerName));
  // A cast that fails gives null, so without a data manager no format counts.
  return manager && manager->formats(kind).contains(format);
}

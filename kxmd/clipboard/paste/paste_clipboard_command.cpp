/*
 * Carries a paste from the clipboard into the current space. run first finds out which spreadsheet
 * program the data comes from, then gets an entity that is in no drawing, lets the user place it
 * unless it keeps its original position, and appends it. A block reference is afterwards kept with
 * its attributes or exploded, depending on the mode. When drawingRefused is set, getObject tries
 * no other contents and stays silent.
 */
#include "clipboard/paste/paste_clipboard_command.h"

#include "access/clipboard_access.h"
#include "access/complain.h"
#include "access/current_space.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/named_service.h"
#include "access/object_access.h"
#include "clipboard/clip_manager.h"
#include "clipboard/ole/ole_frames.h"
#include "clipboard/ole/text_scaling.h"
#include "clipboard/paste/new_reference.h"
#include "clipboard/paste/paste_jigs.h"
#include "clipboard/paste/paste_special.h"
#include "clipboard/paste/text_and_objects.h"
#include "kxcore/file_drop.h"
#include "kxcore/profile_values.h"
#include "kxdb/table.h"
#include "strings/characters.h"
#include "tables/links/data_links.h"

bool dropClipboardFiles() {
  const auto files = ClipboardAccess(nullptr).read(CF_HDROP);
  if (!files) return false;
  if (auto* host = namedService<CVrFileDropHandler>(CVrFileDropHandler::kName)) host->dropFiles(*files);
  // Also true without a host service, so that files never fall through to the other formats.
  return true;
}

void tellNothingToPaste() { complain(L"%s", messageText(35124, L"\n剪贴板上没有可以粘贴的内容。\n")); }

bool CPasteClipboardCommand::run(PasteAs mode) {
  probeSpreadsheets();
  // Lives to the end of run, so that the link is judged only after its table was appended or
  // thrown away.
  NewDataLink link;
  std::unique_ptr<KxDbEntity> entity = mode == PasteAs::Chosen ? pasteSpecial(*this, link) : getObject(mode);
  if (!entity) return false;
  if (mode != PasteAs::Original && !place(*entity)) {
    // The reference goes before eraseNewBlock is called for the block.
    entity.reset();
    eraseNewBlock();
    return false;
  }
  if (auto* frame = KxDbOle2Frame::cast(entity.get())) scaleObject(*frame, mode);
  // Asked before the entity is moved away. isA wants the exact class, so derived ones are not
  // exploded.
  const bool isReference = entity->isA() == KxDbBlockReference::desc();
  const KxDbObjectId placed = appendToCurrentSpace(std::move(entity));
  if (placed.isNull()) return false;
  if (mode == PasteAs::Block) {
    appendAttributesFromDefinitions(placed);
    promptPastedAttributes(placed, true);
  } else if (isReference) {
    explode(placed);
  }
  return true;
}

// Whose link the clipboard has, or the format of another program's spreadsheets.
void CPasteClipboardCommand::probeSpreadsheets() {
  linkedExcelSheet = wpsSpreadsheet = false;
  const ClipboardAccess clipboard(nullptr);
  if (!clipboard) return;
  wpsSpreadsheet = clipboard.read(RegisterClipboardFormatW(L"WPS Spreadsheets 6.0 Format")).has_value();
  // So linkedExcelSheet stays false for such data.
  if (wpsSpreadsheet) return;
  auto source = clipboard.readText(RegisterClipboardFormatW(L"ObjectLink"));
  if (!source) source = clipboard.readText(RegisterClipboardFormatW(L"OwnerLink"));
  const std::wstring name = text::fromAnsi(source.value_or(""));
  // Excel.Sheet.12 cut to 12 characters equals the first entry, whatever version follows. Without
  // a link the name is empty and fits none.
  for (const std::wstring_view spreadsheet :
       {L"Excel.Sheet.", L"Excel.SheetMacroEnabled.", L"Excel.SheetBinaryMacroEnabled."})
    linkedExcelSheet |= text::equalNoCase(std::wstring_view(name).substr(0, spreadsheet.size()), spreadsheet);
}

std::unique_ptr<KxDbEntity> CPasteClipboardCommand::getObject(PasteAs mode) {
  if (mode == PasteAs::Objects && dropClipboardFiles()) return nullptr;
  std::unique_ptr<KxDbEntity> entity = pasteClipboardDrawing(mode, false);
  // Reads and clears the flag, so that the check further down answers for pasteEmbeddedDrawing
  // alone.
  if (std::exchange(drawingRefused, false) || entity) return entity;
  if (mode != PasteAs::Objects && !hasClipboardDrawing()) {
    complain(L"%s", messageText(35142, L"\nPASTEBLOCK 和 PASTEORIG 只粘贴复制的对象，剪贴板上没有。\n"));
    return nullptr;
  }
  if (mode == PasteAs::Objects) entity = hasClipboardDrawing() ? pasteEmbeddedDrawing() : pasteTextOrObject();
  // Block and Original get here with null if the clipboard has a drawing that gave no entity.
  if (!std::exchange(drawingRefused, false) && !entity) tellNothingToPaste();
  return entity;
}

std::unique_ptr<KxDbEntity> CPasteClipboardCommand::pasteTextOrObject() const {
  if (auto object = pasteOleObject(*this, nullptr)) return object;
  return pasteClipboardText(*this);
}

// The text of an object is as high as that of the one before, unless the user wants to be asked.
void CPasteClipboardCommand::scaleObject(KxDbOle2Frame& frame, PasteAs mode) const {
  int isWanted = -1;
  const CVrProfileValues* profile = hostProfileValues();
  // With no profile or no such value, scaling is on.
  if (!profile || !profile->readInt(L"Config", L"OLEBOXCHECK", isWanted)) isWanted = 1;
  COleClientItem* item = frame.getOleClientItem();
  if (item && isWanted == 1) scaleOleText(frame, *item, false, linkedExcelSheet && mode == PasteAs::Objects);
  oleFrameService()->refresh(&frame, true);
}

bool CPasteClipboardCommand::place(KxDbEntity& entity) const {
  if (auto* reference = KxDbBlockReference::cast(&entity)) return CPasteBlockInsertPointJig(*reference).run();
  CPasteInsertPointJig jig(entity);
  jig.setDispPrompt(messageText(32051, L"指定插入点: "));
  return jig.drag() != KxEdJig::kCancel;
}

void CPasteClipboardCommand::explode(KxDbObjectId id) const {
  KxArray<KxDbObjectId> parts;
  // A reference that is still there needs its block, so nothing is dropped.
  if (!explodeReference(id, parts)) return;
  updateTablesFromDataLinks(parts);
  dropPastedBlockDefinition(newBlock);
  for (const KxDbObjectId& part : parts)
    if (part.objectClass() == KxDbTable::desc())
      if (const auto table = openObjectSafe<KxDbTable>(part, KxDb::kForWrite); table) table->recompute(true);
}

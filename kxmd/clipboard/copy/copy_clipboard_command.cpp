/*
 * Puts a drawing file on the clipboard by way of a small record with its path, along with pictures
 * of the objects. writeToClipboard() gets a path, writes either a copy of the objects or the whole
 * drawing there, and lets offer() fill and set the clipboard. The file is written first because
 * the record points to it.
 */
#include "clipboard/copy/copy_clipboard_command.h"

#include <algorithm>

#include "access/clipboard_access.h"
#include "access/host_access.h"
#include "afx/ole_item.h"
#include "clipboard/clip_manager.h"
#include "clipboard/copy/copied_drawing.h"
#include "kxcore/clipboard_drawing.h"
#include "kxcore/drawing_operations.h"
#include "kxcore/host_ui.h"
#include "kxcore/main_frame.h"
#include "kxdb/ole_frame.h"
#include "kxdb/open.h"
#include "strings/utf16.h"
#include "tables/copying/copy_record.h"
#include "win/files.h"
#include "win/process.h"

namespace {

// A path that is too long for the clipboard can't be used.
KxString newDrawingPath() {
  ClipManager* manager = getClipManager();
  const KxString path = manager ? manager->newDrawingPath() : KxString();
  // The length is counted in UTF-16 units, as the record stores them, and one unit has to remain
  // behind the name. An array of 260 would take 259 at most.
  return text::toUtf16(path.view()).size() < std::size(ClipboardDrawingRecord().path) ? path : KxString();
}

std::vector<BYTE> recordOf(const KxString& path, const KxGePoint3d& basePoint) {
  ClipboardDrawingRecord record;
  const std::u16string name = text::toUtf16(path.view());
  std::copy(name.begin(), name.end(), record.path);
  record.basePoint[0] = basePoint.x;
  record.basePoint[1] = basePoint.y;
  record.basePoint[2] = basePoint.z;
  record.sourceView = reinterpret_cast<std::uintptr_t>(kxedGetKstxDwgView());
  record.threadId = GetCurrentThreadId();
  // The clipboard gets the record byte for byte as it lies in memory.
  const auto* bytes = reinterpret_cast<const BYTE*>(&record);
  return {bytes, bytes + sizeof record};
}

// An object of another application is copied as such.
bool copySingleObject(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbOle2Frame> frame(id);
  COleClientItem* item = frame ? frame->getOleClientItem() : nullptr;
  if (item) item->CopyToClipboard();
  return item != nullptr;
}

bool usesEarlierFormat() {
  const CVrHostUi* ui = getHostUiObject();
  return ui && ui->exchangeSettings().drawingVersion == 0;
}

}  // namespace

bool CCopyClipboardCommand::writeToClipboard(const KxArray<KxDbObjectId>& ids, const KxGePoint3d& basePoint,
                                             KxString& path, bool onlyObjects) {
  // Without objects there is no path either, and the clipboard isn't touched.
  path = ids.isEmpty() ? KxString() : newDrawingPath();
  if (path.isEmpty()) return false;
  removeLeftReplaceDrawings();
  // When the whole drawing is written, the ids serve only for the pictures.
  const auto copied = onlyObjects ? makeCopiedDrawing(database, ids, basePoint) : nullptr;
  if (onlyObjects && !copied) return false;
  try {
    if (kxedWriteDrawing(copied ? *copied : database, path) == Kstx::eOk) {
      offer(ids, basePoint, path);
      return true;
    }
  } catch (const COleException&) {  // another program has the clipboard
  }
  // Reached when writing fails as well as when the clipboard is taken, so no file stays behind
  // that nobody can paste.
  DeleteFileW(path);
  tellNothingCopied();
  return false;
}

// Throws a COleException when the clipboard can't be had.
void CCopyClipboardCommand::offer(const KxArray<KxDbObjectId>& ids, const KxGePoint3d& basePoint,
                                  const KxString& path) {
  // Such an object fills the clipboard itself, so neither pictures nor the record follow.
  if (ids.length() == 1 && copySingleObject(ids[0])) return;
  // Sets the flags that the lines below ask.
  choosePictures(ids);
  COleDataSource data;
  SIZE size{};
  const auto cache = [&](UINT format, std::vector<BYTE> picture) {
    // A format whose picture is empty isn't offered at all.
    if (!picture.empty()) data.CacheData(format, std::move(picture));
  };
  if (metafilePicture) cache(CF_METAFILEPICT, renderMetafilePicture(ids));
  if (enhancedMetafile) cache(CF_ENHMETAFILE, renderEnhMetafile(ids, size));
  // Comes after the enhanced metafile, which can switch the bitmap on when the objects are too
  // small for it.
  if (bitmap) renderBitmap(data, ids);
  // The answer serves as an index: 1 for the earlier format, 0 otherwise.
  data.CacheData(RegisterClipboardFormatW(kClipboardDrawingFormats[usesEarlierFormat()]),
                 recordOf(path, basePoint));
  data.SetClipboard();
}

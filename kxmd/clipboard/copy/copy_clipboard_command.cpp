#include "clipboard/copy/copy_clipboard_command.h"

#include <algorithm>

#include "access/host_access.h"
#include "afx/ole_data.h"
#include "clipboard/clip_manager.h"
#include "clipboard/copy/copied_drawing.h"
#include "kxcore/clipboard_drawing.h"
#include "kxcore/drawing_operations.h"
#include "kxcore/host_ui.h"
#include "kxcore/main_frame.h"
#include "strings/utf16.h"
#include "win/files.h"
#include "win/process.h"

namespace {

// A path that is too long for the clipboard can't be used.
KxString newDrawingPath() {
  ClipManager* manager = getClipManager();
  const KxString path = manager ? manager->newDrawingPath() : KxString();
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
  const auto* bytes = reinterpret_cast<const BYTE*>(&record);
  return {bytes, bytes + sizeof record};
}

bool usesEarlierFormat() {
  const CVrHostUi* ui = getHostUiObject();
  return ui && ui->exchangeSettings().drawingVersion == 0;
}

}  // namespace

bool CCopyClipboardCommand::writeToClipboard(const KxArray<KxDbObjectId>& ids, const KxGePoint3d& basePoint,
                                             KxString& path, bool onlyObjects) {
  path = ids.isEmpty() ? KxString() : newDrawingPath();
  if (path.isEmpty()) return false;
  const auto copied = onlyObjects ? makeCopiedDrawing(database, ids, basePoint) : nullptr;
  if (onlyObjects && !copied) return false;
  if (kxedWriteDrawing(copied ? *copied : database, path) == Kstx::eOk && offer(ids, basePoint, path))
    return true;
  DeleteFileW(path);
  return false;
}

bool CCopyClipboardCommand::offer(const KxArray<KxDbObjectId>&, const KxGePoint3d& basePoint,
                                  const KxString& path) {
  COleDataSource data;
  data.CacheData(RegisterClipboardFormatW(kClipboardDrawingFormats[usesEarlierFormat()]),
                 recordOf(path, basePoint));
  try {
    data.SetClipboard();
  } catch (const COleException&) {
    return false;
  }
  return true;
}

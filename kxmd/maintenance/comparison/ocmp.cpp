/*
 * Runs the command from the dialog to the report. The choices made in the dialog decide where the
 * two sets of objects come from, selections or files, and where the result goes; in between, the
 * comparison turns both sets into parts that the writing functions take over. Leaving the dialog
 * or the prompt, or a file that can't be read, ends the command before anything is drawn.
 */
#include "maintenance/comparison/ocmp.h"

#include "access/complain.h"
#include "access/current_document.h"
#include "access/local_message.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/documents.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/database.h"
#include "maintenance/comparison/comparison_dialog.h"
#include "maintenance/comparison/drawing_files.h"
#include "maintenance/comparison/output.h"

namespace {

std::unique_ptr<KxDbDatabase> readOrReport(const KxString& path, ComparedObjects& objects) {
  auto drawing = readComparisonDrawing(path, objects);
  if (!drawing) complain(messageText(35134, L"\nCannot read %s."), path);
  return drawing;
}

// By the names that lists of objects have, such as "2 RAY, 1 SPLINE".
void reportLeftOut(const ComparedObjects& base, const ComparedObjects& compared) {
  // Adds up both sides by kind: 1 RAY here with 1 RAY and 1 SPLINE there gives "2 RAY, 1 SPLINE".
  std::map<std::wstring, int> all = base.leftOut;
  for (const auto& [kind, count] : compared.leftOut) all[kind] += count;
  std::wstring kinds;
  for (const auto& [kind, count] : all)
    kinds += text::format(L"%s%d %s", kinds.empty() ? L"" : L", ", count, kind);
  if (!kinds.empty()) kxutPrintf(messageText(35133, L"\n未比较的对象: %s\n"), kinds);
}

}  // namespace

void cmdOcmp() {
  KxApDocument* document = currentDocument();
  KxDbDatabase* database = document ? document->documentDatabase() : nullptr;
  if (!database) return;
  OcmpSettings settings(*database);
  COverlapCmpDlg dialog(settings);
  if (dialog.DoModal() != IDOK) return;

  KxGePoint3d insertion;
  // Asked before any file is read, so that cancelling costs no wait. The point comes in user
  // coordinates, while the parts are moved in world coordinates.
  if (!dialog.toNewDrawing) {
    const KxString prompt = messageText(45091, L"\nSpecify the insertion point: ");
    if (kxedGetPoint(nullptr, prompt, insertion) != RTNORM) return;
    insertion = kxdbUcs2Wcs(insertion);
  }
  // Declared out here because the ids in dialog.base and dialog.compared refer to objects in these
  // databases, which must still exist during the comparison.
  std::unique_ptr<KxDbDatabase> baseDrawing, comparedDrawing;
  if (dialog.comparesFiles) {
    dialog.base = dialog.compared = ComparedObjects();
    baseDrawing = readOrReport(dialog.baseFile, dialog.base);
    // Not tried after the base has failed, so the user gets one message.
    comparedDrawing = baseDrawing ? readOrReport(dialog.comparedFile, dialog.compared) : nullptr;
    if (!comparedDrawing) return;
  }
  ComparedParts parts = compareEntitySets(dialog.base, dialog.compared);
  const bool isWritten = dialog.toNewDrawing ? writeComparisonToNewDrawing(settings, parts, dialog.outputPath)
                                             : writeComparisonInPlace(settings, parts, insertion);
  if (!isWritten)
    complain(messageText(35135, L"\nCannot write %s."),
             dialog.toNewDrawing ? dialog.outputPath : KxString(document->documentTitle()));
  else if (dialog.toNewDrawing)
    kxutPrintf(messageText(35136, L"\nThe result is in %s."), dialog.outputPath);
  reportLeftOut(dialog.base, dialog.compared);
}

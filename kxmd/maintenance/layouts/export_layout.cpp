/*
 * Exports the current layout to a separate drawing. The command collects the layout's data in a
 * job, asks for a file name, and hands the job through the steps that copy the paper's objects,
 * add the outlines, flatten the viewports and save. Each step builds on what the earlier ones left
 * in the job, so their order is fixed. The view of the new drawing is set last before saving, so
 * that it is stored with it.
 */
#include "maintenance/layouts/export_layout.h"

#include <algorithm>

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/open_file.h"
#include "access/working_drawing.h"
#include "kxcore/documents.h"
#include "kxcore/files.h"
#include "kxcore/general_services.h"
#include "kxcore/paths.h"
#include "kxdb/dictionary.h"
#include "kxdb/layout.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"
#include "kxdb/viewport_data.h"
#include "kxdb/visual_style.h"
#include "maintenance/layouts/file_name_prompt.h"
#include "maintenance/layouts/flatten_viewports.h"
#include "maintenance/layouts/paper_objects.h"
#include "maintenance/layouts/save_export.h"

namespace {

// The drawing's name with the layout's behind it.
KxString proposedName(const KxString& layout) {
  constexpr std::size_t kMostCharacters = 254;
  KxApDocument* document = vrDocumentServices()->currentDocument();
  KxString name = document ? document->documentName() : L"", folder, file;
  kxutSplitPath(name, folder, file);
  KxString documents;
  // A drawing without an existing folder, such as one never saved, is proposed in the user's
  // documents folder.
  if ((folder.isEmpty() || !kxutPathExists(folder)) && kxutGetUserDocumentDir(documents))
    kxutCombinePath(documents, file, name);
  kxutPathRenameExtension(name, L"");
  name += L"_";
  const std::size_t used = name.view().size();
  // The limit counts the whole path with the underscore. With 250 characters used, 4 of the
  // layout's name fit; from 254 on, one is still added so that the name doesn't end in the
  // underscore.
  const std::size_t left = used < kMostCharacters ? kMostCharacters - used : 1;
  name += layout.view().substr(0, left);
  return name;
}

bool chooseFile(const KxString& layout, KxString& path) {
  const KxString title = messageText(34001, L"将布局输出到模型空间图形");
  const KxString drawings = messageText(34002, L"图形");
  const KxString proposed = proposedName(layout);
  const FileNameRequest request{.creatingFile = true,
                                .prompt = title,
                                .extension = L".dwg",
                                .filterDescription = drawings,
                                .initialFile = proposed,
                                .caption = title,
                                .dialogName = L"ExportLayoutDlg"};
  // Repeats until the chosen file isn't open, or the user cancels the prompt.
  while (promptForFileName(request, path)) {
    if (!isOpenFile(path)) return true;
    refuseOpenFile(title, MB_OKCANCEL);
  }
  return false;
}

// Finds the visual style by name and creates it in the drawing's dictionary only if it is missing.
// A null id means that it could do neither, and the caller then leaves the view's style alone.
KxDbObjectId planeWires(KxDbDatabase& drawing) {
  constexpr const wchar_t* kName = L"2dWireframe";
  const KxDbObjectId known = kxgiVisualStyleId(&drawing, kName);
  if (known.isValid()) return known;
  const KxDbObjectPointer<KxDbDictionary> styles(drawing.visualStyleDictionaryId(), KxDb::kForWrite);
  if (!styles) return {};
  KxDbObjectPointer<KxDbVisualStyle> style(new KxDbVisualStyle);
  style->setType(4);
  style->setIsInternal(false);
  return styles->setAt(kName, style.get()) == Kstx::eOk ? style->objectId() : KxDbObjectId();
}

// The new drawing opens with the sheet in view.
void showSheet(const ExportLayoutJob& job) {
  KxDbViewportTable* table = nullptr;
  if (job.targetDb->getSymbolTable(table) != Kstx::eOk) return;
  const KxDbObjectId active = hostGeneralServices()->activeRecord(table);
  // A raw pointer has nothing to close it at the end of the scope, so the table is closed by hand
  // as soon as the active record's id is known.
  table->close();
  const KxDbObjectPointer<KxDbViewportTableRecord> record(active, KxDb::kForWrite);
  const KxDbObjectPointer<KxDbViewport> paper(job.overallViewportId);
  const auto* protocol = record ? KxDbAbstractViewportData::cast(record.get()) : nullptr;
  if (!protocol || !paper) return;
  protocol->setView(record.get(), paper.get());
  if (const KxDbObjectId style = planeWires(*job.targetDb); style.isValid()) record->setVisualStyle(style);
}

}  // namespace

void cmdExportLayout() {
  KxDbDatabase* drawing = workingDrawing();
  // With tilemode on, model space is current and there is no layout to export.
  if (!drawing || drawing->tilemode()) return;
  KxDbObjectPointer<KxDbLayout> layout(hostGeneralServices()->currentLayout(drawing));
  if (!layout) return;
  ExportLayoutJob job{.paperId = layout->blockTableRecordId(),
                      .sourceDb = *drawing,
                      .overallViewportId = layout->overallViewport(),
                      .fromLisp = isLispActive()};
  // The overall viewport stands for the sheet itself, so only the others are left to be flattened.
  for (const KxDbObjectId& id : layout->getViewportArray())
    if (id != job.overallViewportId) job.viewportIds.append(id);
  // Read while the layout is still open, because the file prompt needs it after the close.
  const KxString name = layout->layoutName();
  layout.close();  // the user's place on it changes meanwhile
  // Cancelling the prompt or failing to copy ends the command before anything is saved. The steps
  // below rely on the copy, and showSheet uses targetDb without checking it.
  if (!chooseFile(name, job.fileName) || !copyPaperObjects(job)) return;
  addViewportOutlines(job);
  flattenViewports(job);
  showSheet(job);
  saveExportedDrawing(job);
}

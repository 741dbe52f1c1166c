/*
 * Lists the other drawings that the current one refers to, each with its state and missing files,
 * then offers to reload some by name. The list of changed references is fetched once at the start
 * and serves both to see whether there are any and to tell their state.
 */
#include "host/commands/external_references_command.h"

#include "host/commands/own_commands.h"
#include "host/commands/typed_names.h"
#include "host/host.h"
#include "host/kxdb/references/shown_drawings.h"
#include "host/kxdb/references/xref_service.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/block.h"
#include "kxdb/services.h"

namespace {

const wchar_t* stateOf(const KxDbBlockTableRecord& block, bool isComplete,
                       const KxArray<KxDbObjectId>& changed) {
  // The first case that fits wins, so a change is mentioned only for a reference that can be read
  // and is complete.
  const ShownDrawing::State state = drawingShownBy(block).state;
  if (state == ShownDrawing::LeadsBack) return L"leads back to this drawing";
  if (state == ShownDrawing::Missing) return L"can't be read";
  if (!isComplete) return L"not complete";
  return changed.contains(block.objectId()) ? L"has changed" : L"up to date";
}

void externalReferences() {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  KxArray<KxDbObjectId> changed;
  if (!drawing) return;
  if (!kxdbGetXrefNeedReloadList(drawing, changed)) {
    kxutPrintf(L"The drawing shows no others.\n");
    return;
  }
  const std::vector<KxDbObjectId> blocks = externalBlocks(*drawing);
  for (const KxDbObjectId& id : blocks) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
    const KxDbDatabase* shown = block->xrefDatabase(true);
    const KxArray<KxString> missing = missingFilesOf(id);
    // Stands in the line when no drawing is loaded: the first missing file, or the path kept in
    // the block if none is missing. The list of missing files below is therefore left to loaded
    // drawings.
    const KxString wanted = missing.isEmpty() ? block->pathName() : missing[0];
    kxutPrintf(L"%s: %s, %s\n", block->getName(), shown ? shown->getFilename() : wanted,
               stateOf(*block, missing.isEmpty(), changed));
    for (const KxString& file : missing)
      if (shown) kxutPrintf(L"  missing or damaged: %s\n", file);
  }
  KxString names;
  // Enter alone gives an empty text and reloads nothing.
  if (kxedGetString(true, L"Enter names of references to reload, or * for all <none>: ", names) != RTNORM ||
      names.isEmpty())
    return;
  KxArray<KxDbObjectId> all, chosen;
  for (const KxDbObjectId& id : blocks) all.append(id);
  for (const KxDbObjectId& id : findListed(names, all, L"reference")) chosen.append(id);
  Host::current().part<XrefService>().reload(chosen);
}

}  // namespace

void addExternalReferencesCommand(Commands& commands) {
  addOwnCommands(commands, {{L"EXTERNALREFERENCES", externalReferences}});
}

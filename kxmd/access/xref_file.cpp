/*
 * Finds the file of an external reference with the host's search, and falls back on the path that
 * the block has stored.
 */
#include "access/xref_file.h"

#include "kxcore/paths.h"
#include "kxdb/database.h"
#include "kxdb/external_references.h"
#include "kxdb/services.h"

KxString xrefFile(const KxDbBlockTableRecord& block) {
  KxString found;
  auto* services = kxdbHostApplicationServices();
  services->findFile(found, block.pathName(), services->workingDatabase(), kKxDbFindXrefDrawing);
  if (found.isEmpty()) return block.pathName();
  // A relative path depends on a folder, so the name that the referenced drawing itself has goes
  // first if there is such a drawing.
  const KxDbDatabase* drawing = kxutPathIsRelative(found) ? block.xrefDatabase(true) : nullptr;
  return drawing ? drawing->originalFileName() : found;
}

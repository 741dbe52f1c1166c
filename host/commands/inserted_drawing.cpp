#include "host/commands/inserted_drawing.h"

#include "host/commands/block_commands.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/free_name.h"
#include "host/kxdb/kept_parts.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/references/external_files.h"
#include "host/kxdb/references/inserted_file.h"
#include "host/kxdb/used_objects.h"
#include "kxbase/status.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxdb/block.h"

KxString blockNameOf(const std::wstring& file) {
  KxString name = fileNameOf(file);
  kxutPathRenameExtension(name, L"");
  return name;
}

namespace {

bool showsSame(const KxDbBlockTableRecord& block, const KxDbBlockTableRecord& brought) {
  const std::wstring file = fileShownBy(block), broughtFile = fileShownBy(brought);
  return isSameFile(file, broughtFile) && (!file.empty() || showTheSame(block, brought));
}

// With the point by which others hold it, as blocks have theirs.
const KxDbBlockTableRecord& contentsOf(const KxDbDatabase& source) {
  const KxDbObjectPointer<KxDbBlockTableRecord> contents(source.modelSpaceId(), KxDb::kForWrite);
  contents->setOrigin(source.insbase());
  return *liveObject<KxDbBlockTableRecord>(source.modelSpaceId());
}

// The first of the blocks with the name, and numbers behind it, that shows the same; null when there is none.
KxDbObjectId firstLike(const KxDbBlockTableRecord& contents, const KxString& name,
                       const KxDbDatabase& drawing) {
  KxDbObjectId block;
  const auto isOther = [&](const KxString& wanted) {
    block = findBlock(drawing, wanted);
    return !block.isNull() && !showsSame(*liveObject<KxDbBlockTableRecord>(block), contents);
  };
  if (isOther(name)) freeName(name, isOther);
  return block;
}

// Whether a block is just an earlier state of what the file brings now, and nothing leads to it any more.
bool isOutdated(KxDbObjectId id, const KxString& file) {
  const auto* block = liveObject<KxDbBlockTableRecord>(id);
  return block && insertedFileOf(*block).compareNoCase(file.view()) == 0 &&
         !objectsInReach(*id.database(), {}).contains(id);
}

// Unused blocks of other contents leave their names to what comes. They stay under other names where OOPS may
// still want them, or the user has made them.
void makeRoom(const KxDbDatabase& drawing, const KxString& name, const KxDbBlockTableRecord& brought,
              const KxString& file, const IdSet& shown) {
  const auto erase = [](KxDbObjectId block) {
    KxDbObjectPointer<KxDbBlockTableRecord>(block, KxDb::kForWrite)->erase();
  };
  const KxDbObjectId id = findBlock(drawing, name);
  const auto* own = liveObject<KxDbBlockTableRecord>(id);
  if (!own || shown.contains(id) || showsSame(*own, brought)) return;
  if (isOutdated(id, file)) return erase(id);
  const KxString other = freeName(name, [&](const KxString& wanted) {
    const KxDbObjectId present = recordNamed(drawing, KxDbBlockTable::desc(), wanted);
    return (!present.isNull() && !isOutdated(present, file)) ||
           !recordNamed(*brought.database(), KxDbBlockTable::desc(), wanted).isNull();
  });
  if (const KxDbObjectId older = findBlock(drawing, other); !older.isNull()) erase(older);
  KxDbObjectPointer<KxDbBlockTableRecord>(id, KxDb::kForWrite)->setName(other);
  kxutPrintf(L"The drawing's unused block %s is called %s now.\n", name, other);
}

}  // namespace

KxDbObjectId blockLike(const KxDbDatabase& source, const KxDbDatabase& drawing) {
  return firstLike(contentsOf(source), blockNameOf(std::wstring(source.getFilename().view())), drawing);
}

KxDbObjectId insertDrawing(KxDbDatabase& source, KxDbDatabase& drawing) {
  const IdSet shown = shownObjects(drawing), brought = shownObjects(source);
  const KxString name = blockNameOf(std::wstring(source.getFilename().view()));
  makeRoom(drawing, name, contentsOf(source), name, shown);
  for (const KxDbObjectId& id : plainBlocks(source))
    if (const auto* block = liveObject<KxDbBlockTableRecord>(id);
        brought.contains(id) && !block->getName().view().starts_with(L'*'))
      makeRoom(drawing, block->getName(), *block, name, shown);
  const std::vector<KxDbObjectId> before = plainBlocks(drawing);
  const IdSet present(before.begin(), before.end());
  const auto isTaken = [&](const KxString& wanted) {
    return !recordNamed(drawing, KxDbBlockTable::desc(), wanted).isNull();
  };
  const KxString own = isTaken(name) ? freeName(name, isTaken) : name;
  KxDbObjectId block;
  if (drawing.insert(block, own, &source) != Kstx::eOk) return block;
  for (const KxDbObjectId& id : plainBlocks(drawing))
    if (!present.contains(id)) noteInsertedFile(id, name);
  // One that shows blocks of the drawing in place of those that it had in the file came so before.
  const KxDbObjectId first = firstLike(*liveObject<KxDbBlockTableRecord>(block), name, drawing);
  if (first != block)
    KxDbObjectPointer<KxDbBlockTableRecord>(block, KxDb::kForWrite)->erase();
  else if (!(own == name))
    kxutPrintf(L"The drawing shows another block %s. The file's is called %s.\n", name, own);
  return first;
}

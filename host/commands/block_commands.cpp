/*
 * Looks up blocks that can be inserted, and brings blocks or other drawing files into the working
 * drawing. A file that is inserted is read into a side database and copied from there, while an
 * attached one gets a block that only holds its path. Both commands ask for the place before they
 * copy the drawing or make a block, so that giving up there leaves no unused block behind. The
 * lists of external blocks, taken before and after, show which drawings an inserted block has
 * brought along.
 */
#include "host/commands/block_commands.h"

#include <algorithm>

#include "host/commands/inserted_drawing.h"
#include "host/commands/new_reference.h"
#include "host/commands/own_commands.h"
#include "host/commands/typed_names.h"
#include "host/files/file_choice.h"
#include "host/files/named_file.h"
#include "host/files/opening.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/scripts.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/free_name.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/new_layers.h"
#include "host/kxdb/references/chosen_files.h"
#include "host/kxdb/references/shown_drawings.h"
#include "kxbase/status.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/database.h"
#include "kxdb/external_references.h"
#include "kxdb/services.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

KxDbObjectId findBlock(const KxDbDatabase& drawing, const KxString& name) {
  const KxDbObjectId id = recordNamed(drawing, KxDbBlockTable::desc(), name);
  const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
  // The pointer is tested first, because a name that isn't found gives a null id with no record to
  // ask for its layout.
  return block && block->getLayoutId().isNull() ? id : KxDbObjectId();
}

namespace {

// What is seen now of other drawings, and wasn't before.
std::vector<KxDbObjectId> attachedSince(const std::vector<KxDbObjectId>& before,
                                        const KxDbDatabase& drawing) {
  // Compares by id, so the caller has to take the earlier list before the reference is drawn.
  std::vector<KxDbObjectId> blocks = externalBlocks(drawing);
  std::erase_if(blocks, [&](const KxDbObjectId& id) {
    return std::find(before.begin(), before.end(), id) != before.end();
  });
  return blocks;
}

// A block of the drawing, or a drawing file that becomes one.
void insert() {
  KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  if (!drawing) return;
  Variables& variables = Host::current().variables;
  auto last = std::get<std::wstring>(*variables.get(L"INSNAME"));
  // The last name is offered only while it still leads to a block or a file. Otherwise an empty
  // answer ends the command.
  if (findBlock(*drawing, last).isNull() && findNamedFile(last, L".dwg").empty()) last.clear();
  const std::wstring proposed = last.empty() ? L"" : L" <" + last + L">";
  KxString name;
  if (kxedGetString(1, (L"Enter block name or drawing file" + proposed + L": ").c_str(), name) != RTNORM)
    return;
  // The name is tried as typed first, since a block's own name may have blanks around it. An
  // answer of nothing but blanks then becomes empty and falls back to the last name.
  if (findBlock(*drawing, name).isNull()) name = withoutOuterBlanks(name);
  if (name.isEmpty()) name = last;
  if (name.isEmpty()) return;
  KxDbObjectId block = findBlock(*drawing, name);
  // A block of the drawing goes before a file of the same name, which is looked for only when
  // there is no such block.
  const std::wstring path = block.isNull() ? findNamedFile(name.view(), L".dwg") : L"";
  if (block.isNull() && path.empty()) {
    kxutComplain(L"There is neither a block nor a drawing of this name.\n");
    return stopTyping(GoesOn::WithTheCommand, Failure::OfDrawing);
  }
  // Has to live until insertDrawing is through, because the block may belong to it until then.
  KxDbDatabase source(false);
  if (!path.empty()) {
    if (const Kstx::ErrorStatus status = source.readDwgFile(path); status != Kstx::eOk)
      return refuseToOpen(path, status);
    tellOfReset(source);
    block = blockLike(source, *drawing);
    // The model space stands for the whole file while the place is asked.
    if (block.isNull()) block = source.modelSpaceId();
  }
  // Set before the place is asked, so the name is offered next time even if the user gives up now.
  variables.set(L"INSNAME", std::wstring(name.view()));
  const auto place = askReferencePlace(block);
  if (!place) return;
  // The id's database decides: a block of the file must first be copied, one of the drawing can be
  // referred to at once.
  if (block.database() == &source) {
    drawReference(insertDrawing(source, *drawing), *place);
    return;
  }
  const std::vector<KxDbObjectId> seen = externalBlocks(*drawing);
  drawReference(block, *place);
  tellOfMissingFiles(attachedSince(seen, *drawing));
}

// Null when none of the blocks shows the file. It is meant now, also where it only stood in for another one.
KxDbObjectId blockShowing(const std::vector<KxDbObjectId>& blocks, const std::wstring& file,
                          bool mustStandIn) {
  const auto isSame = Machine::current().files.sameAs(file);
  for (const KxDbObjectId& id : blocks) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(id, KxDb::kForWrite);
    if (!isSame(fileShownBy(*block))) continue;
    const bool standsIn = drawingShownBy(*block).state == ShownDrawing::StandsIn;
    // Blocks that show the file as their own are passed over here, so that one further on can
    // still be found.
    if (mustStandIn && !standsIn) continue;
    if (standsIn) chooseForGood(*block, file);
    return id;
  }
  return {};
}

// Whoever attaches the file that a reference shows in place of a missing one has chosen it for that.
bool takeForGood(const KxDbDatabase& drawing, const std::wstring& file) {
  const KxDbObjectId id = blockShowing(externalBlocks(drawing), file, true);
  if (!id.isNull())
    kxutPrintf(L"%s shows %s for good now. Attach it again for a further one.\n",
               KxDbObjectPointer<KxDbBlockTableRecord>(id)->getName(), file);
  return !id.isNull();
}

// The block that shows the file already, or a new one with a name that is free.
KxDbObjectId xrefBlock(const KxDbDatabase& drawing, const std::wstring& file) {
  if (const KxDbObjectId present = blockShowing(attachedBlocks(drawing), file, false); !present.isNull())
    return present;
  KxString name = blockNameOf(file);
  const auto isTaken = [&](const KxString& wanted) {
    // Asks the table itself and not findBlock, which hides the names of the model and the sheets
    // although they are taken too.
    return !recordNamed(drawing, KxDbBlockTable::desc(), wanted).isNull();
  };
  if (isTaken(name)) name = freeName(name, isTaken);
  const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()),
                                                 KxDb::kForWrite);
  const KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
  block->setName(name);
  block->setPathName(file);
  // A table that can't be opened or doesn't take the block gives null, and attachXref then draws
  // nothing.
  return blocks && blocks->add(block.get()) == Kstx::eOk ? block->objectId() : KxDbObjectId();
}

void attachXref() {
  KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  FileQuestion question{.caption = L"Select reference file", .extension = L".dwg"};
  const auto file = drawing ? chooseFile(question) : std::nullopt;
  if (!file) return;
  const std::wstring whole = Machine::current().files.fullName(*file);
  if (isItself(*drawing, whole)) {
    kxutComplain(L"A drawing can't be attached to itself.\n");
    return;
  }
  {
    // A trial reading, so that a file that can't be read is refused before anything changes. The
    // braces end the side database before the reference is made.
    KxDbDatabase source(false);
    if (const Kstx::ErrorStatus status = source.readDwgFile(*file); status != Kstx::eOk)
      return refuseToOpen(*file, status);
    tellOfReset(source);
  }
  const bool isAlone = Host::current().commandLine.commandsInProgress() == 1;  // others want a further one
  if (isAlone && takeForGood(*drawing, whole)) return;
  const auto place = askReferencePlace({});  // attributes stay in their own drawing
  // The block is made only once there is a place. Without one the id stays null and the command
  // ends.
  const KxDbObjectId block = place ? xrefBlock(*drawing, whole) : KxDbObjectId();
  if (block.isNull()) return;
  drawReference(block, *place);
  if (needsReload(block)) kxdbReloadXrefs({block}, true);  // it was attached before
  tellOfMissingFiles({block});
  tellOfNewLayers(drawing, LayerOccasion::Reloading);
}

}  // namespace

void addBlockCommands(Commands& commands) {
  addOwnCommands(commands, {{L"INSERT", insert}, {L"-INSERT", insert}, {L"XATTACH", attachXref}});
}

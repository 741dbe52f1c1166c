/*
 * Lets the user pick one object, makes its properties current and starts the command that draws
 * its kind. A selection made beforehand is tried first, and prompting goes on until a supported
 * object is found or the user cancels. The settings guard and the highlight are locals of
 * cmdAddSelected, so they last exactly as long as the creation, which is why runCreationCommand
 * returns only when the started command is over.
 */
#include "maintenance/add_selected/add_selected.h"

#include "access/complain.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/preselection.h"
#include "access/selected_objects.h"
#include "access/working_drawing.h"
#include "kxbase/status.h"
#include "kxcore/command_call.h"
#include "kxcore/command_line.h"
#include "kxcore/documents.h"
#include "kxcore/init_dialog.h"
#include "kxdb/viewport.h"
#include "maintenance/add_selected/creation_command.h"
#include "maintenance/add_selected/ent_property.h"

namespace {

// A viewport comes with the boundary that cuts it.
void dropClipBoundaries(KxArray<KxDbObjectId>& ids) {
  // Collected first and removed afterwards, because removing inside the loop would change the
  // array being walked.
  KxArray<KxDbObjectId> boundaries;
  for (const KxDbObjectId& id : ids) {
    const KxDbObjectPointer<KxDbViewport> viewport(id);
    if (viewport && viewport->isA() == KxDbViewport::desc() && viewport->isNonRectClipOn())
      boundaries.append(viewport->nonRectClipEntityId());
  }
  for (const KxDbObjectId& id : boundaries) ids.remove(id);
}

KxDbObjectId singleObjectFromSelection(const KxGdsName& set) {
  int length = 0;
  // Two objects are let through only for a viewport and its boundary: those 2 ids become 1 below.
  // Two lines stay 2 and end in the complaint.
  if (kxedSSLength(set, length) == RTNORM && (length == 1 || length == 2)) {
    KxArray<KxDbObjectId> ids = objectsOf(set);
    dropClipBoundaries(ids);
    if (ids.length() == 1) return ids[0];
  }
  complain(messageText(34201, L"\nMultiple object selection not supported."));
  return {};
}

// Tells the user when it isn't.
bool isSupported(const KxDbEntity& entity) {
  if (!creationCommandForEntity(entity).isEmpty()) return true;
  const wchar_t* name = entity.isA()->dxfName();
  // A class can lack a DXF name, and its class name is shown then.
  complain(messageText(34202, L"\n%s not supported."), name ? name : entity.isA()->name());
  return false;
}

KxDbObjectId pickSupportedObject() {
  KxDbObjectId candidate;
  // Passes the same checks as a prompted one. If it fails, the candidate stays null and the loop
  // goes on to the prompt.
  if (const SelectionSet chosen = chosenBefore(); !chosen.name.isNull())
    candidate = singleObjectFromSelection(chosen.name);
  for (;;) {
    if (const KxDbObjectPointer<KxDbEntity> entity(candidate); entity) {
      if (isSupported(*entity)) return candidate;
      // Without this, a prompt that yields nothing would bring the same complaint about the same
      // object again.
      candidate.setNull();
    }
    SelectionSet set;
    const int status = kxedSSGet(L"_-C-W-M:S:L:C:P", nullptr, nullptr, nullptr, set.name);
    // Only cancelling ends the loop without an object; any other failure prompts again.
    if (status == RTCAN) return {};
    if (status == RTNORM) candidate = singleObjectFromSelection(set.name);
  }
}

class HighlightedEntity {
 public:
  explicit HighlightedEntity(KxDbObjectId id) : id_(id) {
    // The object is open only for this call, so it isn't held open while the creation command
    // runs.
    if (const KxDbObjectPointer<KxDbEntity> entity(id_); entity) entity->highlight(kNullSubent, false);
  }
  ~HighlightedEntity() {
    if (const KxDbObjectPointer<KxDbEntity> entity(id_); entity) entity->unhighlight(kNullSubent, false);
  }
  HighlightedEntity(const HighlightedEntity&) = delete;
  HighlightedEntity& operator=(const HighlightedEntity&) = delete;

 private:
  const KxDbObjectId id_;
};

int commandsInProgress() {
  CVrDocContext* context = documentViewContext();
  const CVrCommandLine* commandLine = context ? context->commandLineOf() : nullptr;
  // Without a document or a command line the count is 0.
  return commandLine ? commandLine->commandsInProgress() : 0;
}

// Other commands may wait below this one, and still do when the creation is over.
void runCreationCommand(const KxResBuf* line) {
  const int before = commandsInProgress();
  kxedCommandS(line);
  const ResultBuffers pause(kxutBuildList(RTSTR, L"\\"));
  // Each backslash hands one prompt to the user. If 1 command was in progress before, pauses go on
  // while the count is 2 or more, and stop when it is back to 1. A call that fails ends the loop
  // too.
  while (commandsInProgress() > before && kxedCommandS(pause.get()) == RTNORM) {
  }
}

}  // namespace

void cmdAddSelected() {
  KxDbDatabase* database = workingDrawing();
  const KxDbObjectId id = database ? pickSupportedObject() : KxDbObjectId();
  KxDbObjectPointer<KxDbEntity> entity(id);
  // Also the way out after a cancel or without a drawing, as a null id opens nothing.
  if (!entity) return;
  CurrentPropertyGuard settings(database);
  // Declared after the guard and so destroyed before it: the highlight goes first, then the
  // settings.
  const HighlightedEntity highlighted(id);
  settings.makeEntPropertyFor(*entity);
  const ResultBuffers line = creationCommandLine(*entity);
  // Must come before the command starts, since it asks for the dialog of the command to come.
  if (wantsCreationDialog(*entity)) kxedInitDialog(true);
  // The line and the settings already hold what the creation needs, so the object is closed before
  // another command runs.
  entity.close();
  runCreationCommand(line.get());
}

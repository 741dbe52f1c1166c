/*
 * Gathers the objects for a copy, by asking the user or by taking all of the current space, and
 * hands them with a base point to writeToClipboard(). Chosen objects are put into the order of the
 * space first. A cut erases them only after they are on the clipboard.
 */
#include <set>

#include "access/local_message.h"
#include "access/owned.h"
#include "access/selected_objects.h"
#include "access/variables.h"
#include "access/viewport_outlines.h"
#include "clipboard/copy/base_point.h"
#include "clipboard/copy/copy_clipboard_command.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/prompts.h"
#include "kxdb/block.h"

namespace {

// What gives a dynamic block its shape, and makes no sense anywhere else.
constexpr const wchar_t* kBlockEditorTypes =
    L"ALIGNEDCONSTRAINTPARAMETERENTITY,HORIZONTALCONSTRAINTPARAMETERENTITY,"
    L"VERTICALCONSTRAINTPARAMETERENTITY,RADIUSCONSTRAINTPARAMETERENTITY,DIAMETRICCONSTRAINTPARAMETERENTITY,"
    L"ANGULARCONSTRAINTPARAMETERENTITY,ALIGNMENTPARAMETERENTITY,BASEPOINTPARAMETERENTITY,"
    L"FLIPPARAMETERENTITY,LINEARPARAMETERENTITY,LOOKUPPARAMETERENTITY,POINTPARAMETERENTITY,"
    L"POLARPARAMETERENTITY,ROTATIONPARAMETERENTITY,VISIBILITYPARAMETERENTITY,XYPARAMETERENTITY,"
    L"PROPERTIESTABLEENTITY,ALIGNMENTGRIPENTITY,FLIPGRIPENTITY,LINEARGRIPENTITY,LOOKUPGRIPENTITY,"
    L"POLARGRIPENTITY,ROTATIONGRIPENTITY,VISIBILITYGRIPENTITY,XYGRIPENTITY,ARRAYACTIONENTITY,"
    L"FLIPACTIONENTITY,LOOKUPACTIONENTITY,MOVEACTIONENTITY,POLARSTRETCHACTIONENTITY,ROTATEACTIONENTITY,"
    L"SCALEACTIONENTITY,STRETCHACTIONENTITY";

constexpr int kGroup = -4, kType = 0;

KxArray<KxDbObjectId> entitiesOf(KxDbObjectId space) {
  const KxDbObjectPointer<KxDbBlockTableRecord> record(space);
  return record ? record->entityIds() : KxArray<KxDbObjectId>();
}

// In the order in which they lie above each other.
KxArray<KxDbObjectId> askObjects(const KxDbDatabase& drawing, CopyKind kind) {
  ResultBuffers filter;
  // The pair of groups turns the list of types around: everything passes but these. Outside the
  // block editor there is no filter.
  if (integerVariable(L"BLOCKEDITOR") == 1)
    filter.reset(kxutBuildList(kGroup, L"<NOT", kType, kBlockEditorTypes, kGroup, L"NOT>"));
  SelectionSet set;
  if (kxedSSGet(L"_:L:C:P", nullptr, nullptr, filter.get(), set.name) != RTNORM)
    return KxArray<KxDbObjectId>();
  KxArray<KxDbObjectId> chosen = objectsOf(set.name);
  // Otherwise a cut would leave the outline behind without its viewport.
  if (kind == CopyKind::Cut) chosen = withTheirOutlines(chosen);
  const std::set<KxDbObjectId> members(chosen.begin(), chosen.end());
  KxArray<KxDbObjectId> ordered;
  // Going through the space and not the choice gives the order: if A, B and C lie there and C and
  // A were chosen, the result is A, C. What isn't in the current space drops out.
  for (const KxDbObjectId& id : entitiesOf(drawing.currentSpaceId()))
    if (members.contains(id)) ordered.append(id);
  return ordered;
}

}  // namespace

bool CCopyClipboardCommand::copySelection(CopyKind kind) {
  KxGePoint3d basePoint;
  if (kind == CopyKind::WithBasePoint) {
    // Enter alone isn't taken for a point. This holds for the prompt that follows, so nothing may
    // come between.
    kxedInitGet(RSG_NONULL, nullptr);
    if (kxedGetPoint(nullptr, messageText(32131, L"指定基点:"), basePoint) != RTNORM) return false;
  }
  const KxArray<KxDbObjectId> ids = askObjects(database, kind);
  if (ids.isEmpty()) return false;
  // The lower left corner stands in when the user wasn't asked. It can only be found now, as it
  // depends on the chosen objects.
  if (kind != CopyKind::WithBasePoint) basePoint = selectionBasePoint(&database, ids, false);
  KxString path;
  if (!writeToClipboard(ids, basePoint, path, true)) return false;
  if (kind != CopyKind::Cut) return true;
  // From the topmost object down. One that can't be opened for writing stays in the drawing,
  // though it is on the clipboard too.
  for (int i = ids.length() - 1; i >= 0; --i)
    if (const KxDbObjectPointer<KxDbEntity> entity(ids[i], KxDb::kForWrite); entity) entity->erase();
  return true;
}

bool CCopyClipboardCommand::copyCurrentSpace() {
  // Makes the pictures show the current layout when the drawing isn't on its model tab.
  wholeSpace = true;
  const KxArray<KxDbObjectId> ids = entitiesOf(database.currentSpaceId());
  // A drawing as a whole has the model in the coordinates of the world.
  KxGeMatrix3d ucsToWorld;
  // The file may hold the whole drawing only if the current space is the model and the user's
  // system is that of the world. Otherwise the objects are copied into user coordinates first.
  const bool isAsSeen = database.currentSpaceId() == database.modelSpaceId() &&
                        kxdbUcsMatrix(ucsToWorld, &database) && ucsToWorld == KxGeMatrix3d();
  KxString path;
  // An empty space counts as done and leaves the clipboard as it was. The insertion base is turned
  // into user coordinates because writeToClipboard() expects them.
  return ids.isEmpty() || writeToClipboard(ids, kxdbWcs2Ucs(database.insbase()), path, !isAsSeen);
}

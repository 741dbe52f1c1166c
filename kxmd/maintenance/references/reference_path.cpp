#include "maintenance/references/reference_path.h"

#include <cmath>

#include "access/complain.h"
#include "access/fuzzy_equal.h"
#include "access/local_message.h"
#include "access/owned.h"
#include "access/preselection.h"
#include "access/selected_objects.h"
#include "kxbase/status.h"
#include "kxcore/entity_picking.h"
#include "kxcore/prompts.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "maintenance/references/reference_contents.h"

namespace {

bool isExactReference(KxDbObjectId id) {
  const KxRxClass* kind = id.objectClass();
  return kind == KxDbBlockReference::desc() || kind == KxDbMInsertBlock::desc();
}

KxDbObjectId referenceOfAttribute(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbAttribute> attribute(id);
  const KxDbObjectId owner = attribute ? attribute->ownerId() : KxDbObjectId();
  return !owner.isNull() && owner.objectClass() == KxDbBlockReference::desc() ? owner : KxDbObjectId();
}

bool refuseScale() {
  complain(messageText(42913, L"** 无法 REFEDIT 非统一比例缩放的块 **\n"));
  return false;
}

bool hasEvenScale(const KxGeVector3d& scale) {
  constexpr double kTolerance = 1e-11;
  return fuzzyEqual(std::abs(scale.x), std::abs(scale.y), kTolerance) &&
         fuzzyEqual(std::abs(scale.y), std::abs(scale.z), kTolerance);
}

KxDbObjectId onlyObjectChosenBefore() {
  const KxArray<KxDbObjectId> objects = objectsOf(chosenBefore().name);
  return objects.length() == 1 ? objects[0] : KxDbObjectId();
}

// The containers of the pick that are references follow it, from the inside out.
void appendContainers(const KxResBuf* containers, ReferencePath& path) {
  for (const KxResBuf* container = containers; container; container = container->next) {
    KxDbObjectId id;
    const bool isKnown = kxdbGetObjectId(id, container->name) == Kstx::eOk && isExactReference(id);
    if (isKnown && (path.isEmpty() || path.last() != id)) path.append(id);
  }
}

}  // namespace

bool checkEditableReference(KxDbObjectId& id, bool skipScaleCheck, bool quiet) {
  const KxDbObjectId found = isExactReference(id) ? id : referenceOfAttribute(id);
  const KxDbObjectPointer<KxDbBlockReference> reference(found);
  if (!reference) {
    if (!quiet) complain(L"%s", messageText(42912, L"对象不是有效参照\n"));
    return false;
  }
  id = found;
  if (!skipScaleCheck && !hasEvenScale(reference->scaleFactors())) return refuseScale();
  return bool(KxDbObjectPointer<KxDbBlockTableRecord>(definitionOf(*reference)));
}

bool selectReferencePath(ReferencePath& path) {
  path.removeAll();
  if (KxDbObjectId chosen = onlyObjectChosenBefore();
      !chosen.isNull() && checkEditableReference(chosen, true, false)) {
    path.append(chosen);
    return true;
  }
  for (;;) {
    KxGdsName name;
    KxGePoint3d point;
    KxGeMatrix3d toWorld;
    KxResBuf* found = nullptr;
    kxedInitGet(RSG_NONULL, nullptr);
    const int status = kxedNEntSelP(messageText(42916, L"\n选择参照: "), name, point, false, toWorld, found,
                                    KxDbBlockReference::desc());
    const ResultBuffers containers(found);
    if (status == RTCAN) return false;
    if (status != RTNORM) {
      complain(messageText(42917, L"未找到参照。\n"));
      continue;
    }
    path.removeAll();
    KxDbObjectId picked;
    kxdbGetObjectId(picked, name);
    if (checkEditableReference(picked, true, true)) path.append(picked);
    appendContainers(containers.get(), path);
    if (path.isEmpty()) complain(messageText(42917, L"未找到参照。\n"));
    if (!path.isEmpty() && checkEditableReference(path[0], true, false)) return true;
  }
}

bool checkUniformNesting(const ReferencePath& path) {
  KxGeMatrix3d whole;
  for (const KxDbObjectId& id : path)
    if (const KxDbObjectPointer<KxDbBlockReference> reference(id); reference)
      whole = reference->blockTransform() * whole;
  return whole.isUniScaledOrtho() || refuseScale();
}

ReferencePath pathFrom(const ReferencePath& path, int first) {
  ReferencePath part;
  for (int i = first; i < path.length(); ++i) part.append(path[i]);
  return part;
}

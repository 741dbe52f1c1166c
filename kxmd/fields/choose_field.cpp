/*
 * Runs the field dialog modally on a node tree loaded from the present field, or on an empty one,
 * and commits that tree when the user confirms an edit.
 */
#include "fields/choose_field.h"

#include "access/resource_scope.h"
#include "access/variables.h"
#include "fields/field_dialog.h"
#include "kxcore/edited_block.h"

KxDbObjectPointer<KxDbField> chooseField(const KxDbField* present, const FieldPlace& place) {
  auto node = std::make_unique<FieldNode>();
  if (present && !node->loadFromField(present)) return {};
  const ResourceModuleScope resources;
  CVrFdUiFieldDialog dialog(std::move(node));
  dialog.hostTableId = place.table;
  dialog.blockEditorRequested = place.isInBlock;
  if (place.isInBlock && integerVariable(L"BLOCKEDITOR").value_or(0) != 0)
    dialog.blockEditorBlockId = kxedEditedBlock();
  // OK without an edit counts as a cancel, so nothing is committed.
  const bool isChosen = dialog.DoModal() == IDOK && dialog.isEdited;
  return isChosen ? dialog.rootFieldNode->commit() : KxDbObjectPointer<KxDbField>();
}

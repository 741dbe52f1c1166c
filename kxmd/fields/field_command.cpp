#include "fields/field_command.h"

#include "access/resource_scope.h"
#include "fields/field_dialog.h"
#include "fields/field_jig.h"
#include "kxcore/main_frame.h"

void cmdField() {
  const ResourceModuleScope resources;
  CVrFdUiFieldDialog dialog(nullptr, kxedGetKstxFrame());
  if (dialog.DoModal() != IDOK) return;
  CVrCmdField(*dialog.rootFieldNode).run();
}

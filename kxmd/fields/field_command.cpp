/*
 * Shows the field dialog for a new field, lets the jig make a text from the confirmed root node,
 * then attaches the hyperlink.
 */
#include "fields/field_command.h"

#include "access/named_service.h"
#include "access/resource_scope.h"
#include "fields/field_dialog.h"
#include "fields/field_jig.h"
#include "kxcore/edit_services.h"
#include "kxcore/main_frame.h"

void cmdField() {
  const ResourceModuleScope resources;
  CVrFdUiFieldDialog dialog(nullptr, kxedGetKstxFrame());
  if (dialog.DoModal() != IDOK) return;
  const KxDbObjectId text = CVrCmdField(*dialog.rootFieldNode).run();
  auto* service = namedService<CVrEditInteractive>(CVrEditInteractive::kName);
  // Skipped when no text was made or no display text was given.
  if (service && !text.isNull() && !dialog.displayText.isEmpty())
    service->setHyperlink(dialog.displayText, dialog.url, text);
}

/*
 * Settles what stays visible, from an earlier selection or from a prompt, and hides the rest.
 */
#include "view/dview/preview_set.h"

#include "access/local_message.h"
#include "access/preselection.h"
#include "kxbase/status.h"
#include "view/dview/dview_block.h"
#include "view/dview/dview_impl.h"

namespace {

int choose(SelectionSet& set) {
  if (integerVariable(L"PICKFIRST") == 1) {
    // An empty earlier selection leads on to the prompt.
    set = chosenBefore();
    if (!set.name.isNull()) return RTNORM;
  }
  return kxedSSGet(L":$", messageText(34006, L"\nSelect objects or <use DVIEWBLOCK>: "), set.name);
}

}  // namespace

bool selectPreviewObjects(CDViewImpl& dview) {
  const int status = choose(dview.previewSet);
  if (status == RTNORM || status == RTERROR) dview.others.hideAllBut(dview.previewSet.name);
  // RTERROR means that nothing was chosen. The block is inserted after the hiding, so that it
  // stays visible.
  if (status == RTERROR) dview.dviewBlockReferenceId = insertDviewBlockReference();
  return status != RTCAN;
}

/*
 * Announces a view command to the input object and turns on four switches of the view, which the
 * destructor turns off again.
 */
#include "view/dview/dview_filter.h"

#include "access/host_access.h"
#include "kxcore/documents.h"

bool CGsDviewMsgFilter::onStart() {
  if (CVrDocContext* context = currentViewContext()) context->inputObject()->beginViewCommand();
  switchView(true);
  return true;
}

void CGsDviewMsgFilter::switchView(bool on) {
  view->setViewSwitch1(on);
  view->setViewSwitch2(on);
  view->setViewSwitch3(on);
  view->setViewSwitch4(on);
}

#pragma once

#include "access/host_view.h"
#include "view/dview/dview_impl.h"

// Lets an option change the view; it is taken back when the option answers that the user has cancelled.
template <typename Option>
void changeView(CDViewImpl& dview, Option option) {
  KxGsView* view = currentGraphicsView();
  if (!view) return;
  dview.pushView(*view);
  if (!option(*view)) dview.popView();
}

/*
 * Passes a size change on to the tree once no label edit is open.
 */
#include "options/pages/tree_list.h"

BEGIN_MESSAGE_MAP(COptionsTreeList, CTreeCtrl)
ON_WM_SIZE()
END_MESSAGE_MAP()

void COptionsTreeList::OnSize(UINT, int, int) {
  if (!GetEditControl() || EndEditLabelNow(FALSE)) Default();
}

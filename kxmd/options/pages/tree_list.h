#pragma once

#include "afx/tree_ctrl.h"

// A tree in which a label that is edited is taken over before the tree changes its size.
class COptionsTreeList : public CTreeCtrl {
 protected:
  void OnSize(UINT, int, int);

  DECLARE_MESSAGE_MAP()
};

#pragma once

#include "afx/common_controls.h"
#include "afx/controls.h"
#include "afx/list_ctrl.h"

// The host's own controls, which look like its windows and otherwise work as any others.
class CKdUiListBox : public CListBox {
 public:
  ~CKdUiListBox() override;
};

class CKdUiListCtrl : public CListCtrl {
 public:
  ~CKdUiListCtrl() override;
};

class CKdUiComboBox : public CComboBox {
 public:
  ~CKdUiComboBox() override;
};

class CKxUiComboBox : public CKdUiComboBox {
 public:
  ~CKxUiComboBox() override;
};

class CKdToolTipCtrl : public CToolTipCtrl {
 public:
  ~CKdToolTipCtrl() override;
};

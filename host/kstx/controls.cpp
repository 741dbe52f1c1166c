#include "kstx/controls.h"

CKdUiListBox::~CKdUiListBox() = default;
CKdUiListCtrl::~CKdUiListCtrl() = default;
CKdUiComboBox::~CKdUiComboBox() = default;
CKxUiComboBox::~CKxUiComboBox() = default;
CKdToolTipCtrl::~CKdToolTipCtrl() = default;

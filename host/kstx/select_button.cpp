#include "kstx/select_button.h"

CKdUiOwnerDrawButton::~CKdUiOwnerDrawButton() = default;
CKxUiSelectButton::~CKxUiSelectButton() = default;

BOOL CKdUiOwnerDrawButton::AutoLoad(UINT id, CWnd* dialog) { return SubclassDlgItem(id, dialog); }

#pragma once

#include "afx/controls.h"

// Lists the text styles of the working drawing, as soon as it has its window.
class CTextStyleComboBox : public CComboBox {
 protected:
  LRESULT OnCreate(WPARAM, LPARAM);

  DECLARE_MESSAGE_MAP()
};

#pragma once

#include "kstx/controls.h"
#include "kxdb/object_id.h"

// Lists the linetypes of the working drawing, as soon as it has its window. An entry's cargo is the
// linetype's id.
class CKxUiLineTypeComboBox : public CKxUiComboBox {
 public:
  ~CKxUiLineTypeComboBox() override;

  // Answers the entry, or -1.
  int FindItemByCargo(const KxDbObjectId& id) const;
  // Null for an entry that there isn't.
  KxDbObjectId GetItemCargo(int item) const;

 protected:
  void PreSubclassWindow() override;
};

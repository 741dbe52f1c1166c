#include "kstx/linetype_box.h"

#include "kxdb/database.h"
#include "kxdb/linetype.h"
#include "kxdb/services.h"

CKxUiLineTypeComboBox::~CKxUiLineTypeComboBox() = default;

void CKxUiLineTypeComboBox::PreSubclassWindow() {
  CKxUiComboBox::PreSubclassWindow();
  ResetContent();
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  const KxDbObjectPointer<KxDbLinetypeTable> table(drawing ? drawing->symbolTableId(KxDbLinetypeTable::desc())
                                                           : KxDbObjectId());
  if (!table) return;
  for (const KxDbObjectId& id : table->recordIds())
    SetItemData(AddString(KxDbObjectPointer<KxDbLinetypeTableRecord>(id)->getName()), id.number());
}

int CKxUiLineTypeComboBox::FindItemByCargo(const KxDbObjectId& id) const {
  for (int item = 0; item < GetCount(); ++item)
    if (GetItemCargo(item) == id) return item;
  return -1;
}

KxDbObjectId CKxUiLineTypeComboBox::GetItemCargo(int item) const {
  return item < 0 || item >= GetCount() ? KxDbObjectId() : KxDbObjectId(GetItemData(item));
}

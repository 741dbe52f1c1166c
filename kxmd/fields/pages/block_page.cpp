/*
 * Offers the properties of the block open in the block editor, written so that they apply to a
 * reference through a placeholder. The block comes from the host dialog instead of being picked,
 * and without one the list is disabled and only shows a message.
 */
#include "fields/pages/block_page.h"

#include "access/local_message.h"
#include "fields/field_dialog.h"

namespace {
constexpr int kNameLabel = 40081, kSelect = 40082, kName = 40083, kPropertyLabel = 40084;
}

BOOL CVrFdUiFieldFormatBlockPHDialog::OnInitDialog() {
  CVrFdUiFieldFormatObjPropDialog::OnInitDialog();
  SetDlgItemText(kNameLabel, messageText(31830, L"块名(&O):"));
  SetDlgItemText(kPropertyLabel, messageText(31831, L"块参照特征(&R):"));
  // Nothing is picked here; the name gets the room.
  CRect name, button;
  GetDlgItem(kName)->GetWindowRect(&name);
  GetDlgItem(kSelect)->GetWindowRect(&button);
  name.right = button.right;
  // GetWindowRect gives screen coordinates, while MoveWindow expects those of the dialog.
  ScreenToClient(&name);
  GetDlgItem(kName)->MoveWindow(name);
  GetDlgItem(kSelect)->ShowWindow(SW_HIDE);
  return TRUE;
}

void CVrFdUiFieldFormatBlockPHDialog::loadFirstObject() {
  const CVrFdUiFieldDialog& dialog = hostFieldDialog();
  if (dialog.blockEditorBlockId.isNull()) {
    propertyList_.EnableWindow(FALSE);
    propertyList_.AddString(messageText(31832, L"仅可以在块编辑器中访问"));
    refreshPreview();
  } else {
    loadObjectProperties(dialog.blockEditorBlockId,
                         dialog.isExisting(pageKind()) ? dialog.existingExpression : KxString());
  }
}

// The id isn't needed, as the placeholder takes its place: Layer becomes
// Object(?BlockRefId,1).Layer.
KxString CVrFdUiFieldFormatBlockPHDialog::propertyExpression(const KxString& name, KxDbObjectId) const {
  return KxString(L"Object(?BlockRefId,1).") + name.view();
}

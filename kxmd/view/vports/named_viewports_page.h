#pragma once

#include "dialogs/control_tips.h"
#include "kstx/controls.h"
#include "kstx/tab_dialog.h"
#include "view/vports/configurations.h"
#include "view/vports/preview_ctrl.h"

// The saved configurations. What the user renames or deletes here only changes in the set; whoever opened the
// dialog writes it into the drawing.
class CVrVportsNamedDialog : public Explained<CKxUiTabChildDialog> {
 public:
  // Both stay when the dialog is gone. The name is empty for the active configuration.
  KxString selectedName;
  VportsConfigurationSet configurations;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  HBRUSH OnCtlColor(CDC* context, CWnd* control, UINT kind);
  void OnRowChanged(NMHDR*, LRESULT* result);
  void OnBeginLabelEdit(NMHDR*, LRESULT* result) { *result = selectedRow() <= 0; }
  void OnEndLabelEdit(NMLVDISPINFOW* notice, LRESULT* result);
  void OnKey(NMLVKEYDOWN* notice, LRESULT* result);
  void showNamedContextMenu(NMHDR*, LRESULT* result);
  void renameSelectedNamed();
  void deleteSelectedNamed();

  DECLARE_MESSAGE_MAP()

 private:
  void fillNamedList(int rowToSelect);
  void onNamedSelectionChanged();
  void onNamedLabelEdited(int row, const KxString& label);
  int selectedRow() const;  // -1 when there is none
  KxString textAt(int row) const;
  // By the name that the user sees. Null when there is none, and for a deleted one.
  VportsConfiguration* find(const KxString& displayName);

  CStatic nameLabel_;
  CKdUiListCtrl list_;
  CVrPreviewCtrl preview_;
  int lastRow_ = -1;  // that the preview shows
};

#pragma once

#include "dialogs/control_tips.h"
#include "kstx/controls.h"
#include "kstx/tab_dialog.h"
#include "view/vports/preview_ctrl.h"
#include "view/vports/standard_layouts.h"

// Where the user puts a configuration together from one that the dialog offers.
class CVrVportsNewDialog : public Explained<CKxUiTabChildDialog> {
 public:
  CVrVportsNewDialog();

  BOOL OnTabChanging() override { return validateNewConfigurationName(); }
  // Tells the user what is wrong with the name when that is so.
  bool validateNewConfigurationName();
  // Keeps what the dialog remembers, and answers the name.
  KxString storeSettings();

  // What the user has chosen. It stays when the dialog is gone.
  int selectedRow = 0;
  bool appliesToCurrentViewport = false;
  bool setup3D = false;
  KxArray<VportsStandardLayout> rows;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  HBRUSH OnCtlColor(CDC* context, CWnd* control, UINT kind);
  void OnVScroll(UINT code, UINT position, CScrollBar* bar);
  void OnRowChanged(NMHDR*, LRESULT*) { onStandardRowSelected(false); }
  void OnApplyToChanged() { appliesToCurrentViewport = applyToList_.GetCurSel() > 0; }
  void onSetupChanged();
  void onViewChosen();
  void onVisualStyleChosen();
  void checkSpacingText();

  DECLARE_MESSAGE_MAP()

 private:
  void showControlsOfSpace();
  void fillConfigurationList();
  void fillSetupList();
  void fillViewList(int rowToSelect);
  void fillVisualStyleList();
  void onStandardRowSelected(bool forced);
  void onTileChosen(int tile);
  void showTile(int tile);
  void selectViewListRow(std::uint32_t kind, KxDbObjectId namedView);
  void selectVisualStyleListRow(KxDbObjectId style);
  // That of the preview's chosen tile; null when the row has no such tile.
  VportsTile* chosenTile();
  void preview(int highlightedTile);

  const bool isModelSpace_;
  CKdUiListCtrl configurationList_;
  CStatic applyToLabel_, nameLabel_, currentName_;
  CEdit nameEdit_, spacingEdit_;
  CSpinButtonCtrl spacingSpin_;
  CComboBox applyToList_, viewList_, setupList_, visualStyleList_;
  CVrPreviewCtrl preview_;
};

/*
 * Shows two trees, what the engine finds purgeable and what it keeps, and runs purges on the
 * first. A selection change there updates the controls, while one in the kept tree shows why that
 * item stays. The option flags steer the purge calls, and engine_ holds the lists that both trees
 * are filled from.
 */
#pragma once

#include <memory>

#include "afx/controls.h"
#include "dialogs/explained_dialog.h"
#include "maintenance/purge/mul_sel_tree_ctrl.h"
#include "maintenance/purge/purge_engine.h"

// Shows what can be purged and what can't, and purges what the user chooses.
class KstxPurgeDlg : public CExplainedDialog {
 public:
  KstxPurgeDlg();

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  BOOL PreTranslateMessage(MSG* message) override;
  void OnOK() override;
  void OnDestroy();

  void OnView(UINT id);
  void OnOption(UINT id);
  void OnPurge();
  void OnPurgeAll();
  void OnSelectionChanged(NMHDR*, LRESULT*) { updateControls(); }
  void OnKeptChanged(NMHDR*, LRESULT*) { showReason(); }
  void OnRightClick(NMHDR*, LRESULT*);
  LRESULT OnContextMenu(WPARAM, LPARAM);

  DECLARE_MESSAGE_MAP()

 private:
  struct Choice {
    KxString keyword;
    KxString name;
    bool isWhole;  // the category, not one of its objects
  };

  void loadImages();
  void anchorControls();
  void fill(KstxMulSelTreeCtrl& tree, const std::vector<PurgeItem>& items);
  void refresh();
  void updateControls();
  bool canPurgeSelection() const;
  void focusFirstEnabled(std::initializer_list<int> controls);
  void showReason();
  std::vector<Choice> choices() const;
  // Both answer false when the user has cancelled.
  bool purgeChoices(const std::vector<Choice>& chosen);
  bool purgeEverything();

  std::unique_ptr<PurgeEngine> engine_;
  // Declared before the trees, so they are destroyed after the trees that show their images.
  CImageList purgeableImages_, keptImages_;
  KstxMulSelTreeCtrl purgeableTree_, keptTree_;
  CEdit reason_;
  bool showsPurgeable_ = true;
  // Copied at the start of each purge, so switching the questions off there lasts for that run
  // only.
  bool confirm_ = true;
  bool nested_ = false;
  bool emptyObjects_ = false;
  bool orphaned_ = false;
};

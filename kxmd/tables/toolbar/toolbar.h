#pragma once

#include "afx/common_controls.h"
#include "afx/image_list.h"
#include "dialogs/floating_toolbar.h"
#include "dialogs/toolbar_buttons.h"
#include "tables/toolbar/background_box.h"
#include "tables/toolbar/cell_style_list.h"
#include "tables/toolbar/style_box.h"

class KxEdTableInplaceEditor;

// Floats above the selected cells with what the user does to them most. Each of its controls makes one step
// of undo.
class tableInplacePanel final : public FloatingToolbar {
 public:
  // Sent to have the chosen style applied.
  static constexpr UINT kStyleMessage = WM_USER + 101;
  // Posted by whoever wants the toolbar to do something when it has time.
  static constexpr UINT kDeferredMessage = WM_USER + 104;
  enum Deferred : WPARAM { kInsertBlock = 0, kManageContent = 1 };

  tableInplacePanel();
  ~tableInplacePanel() override;

  // Hidden; false when it can't be made.
  bool create(KxEdTableInplaceEditor& editor);
  // Brings the controls up to date. The list of styles only changes when it is to be filled again.
  void refresh(bool refillStyles);

 protected:
  BOOL PreTranslateMessage(MSG* message) override;

  void OnButton(UINT id);
  void OnTimer(std::uintptr_t id) { KillTimer(id); }
  void OnKillFocus(CWnd* window);
  void OnListClosed(UINT) { SetFocus(); }
  BOOL OnDropDown(NMTOOLBAR* notice, LRESULT* result);
  BOOL OnNeedText(UINT id, NMTTDISPINFO* notice, LRESULT* result);
  void applyBackgroundColor();
  void applyCellStyle();
  LRESULT onDeferredCommand(WPARAM what, LPARAM);

  DECLARE_MESSAGE_MAP()

 private:
  void createControls();
  void fitToDisplay(CComboBox& box);
  void fillCellStyleList();
  void enable(UINT id, bool on) { CToolCmdUI(bar_, id).Enable(on); }
  void showPossibleChanges();
  void showAlignment();
  int backgroundEntry();
  void insertBlock();
  void linkCell();
  // Answers whether the key was for the list, which is open.
  bool pressInList(CComboBox& box, WPARAM key, void (tableInplacePanel::*apply)());

  KxEdTableInplaceEditor* editor_ = nullptr;
  CToolBar bar_;
  CImageList pictures_;
  CKxUiTableTrueColorComboBox backgroundBox_;
  CCellStyleComboBoxEx styleBox_;
  CellStyleList styles_{styleBox_};
  CToolTipCtrl tips_;
  int alignment_ = 1;
};

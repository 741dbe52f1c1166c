/*
 * Declares the dialog that cmdGraphicsconfig opens; its three flags hold the settings found on
 * opening, against which OnOK finds out what the user has changed.
 */
#pragma once

#include "dialogs/explained_dialog.h"
#include "utility/tray/icon_static.h"

// How the views are drawn.
class CPerformanceSettings : public CExplainedDialog {
 public:
  CPerformanceSettings();

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnHelp();
  HBRUSH OnCtlColor(CDC* context, CWnd* control, UINT kind);

  DECLARE_MESSAGE_MAP()

 private:
  void showAcceleration();
  void showObstacle(int reason);

  KxIconStatic helpIcon_{L"HELP_ICON"};
  bool smoothsLines_ = false;
  bool isAccelerated_ = false;
  bool drawsFinely_ = false;
};

void cmdGraphicsconfig();

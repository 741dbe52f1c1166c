/*
 * Holds the user's choices for cmdOcmp, which runs the dialog modally and reads the public fields
 * once it ends with IDOK: two files or two selections, and a new drawing or the current one.
 */
#pragma once

#include "kstx/controls.h"
#include "kstx/dialog.h"
#include "maintenance/comparison/compared_sets.h"

// Asks what is compared with what, and where the result goes.
class COverlapCmpDlg : public CKxUiDialog {
 public:
  explicit COverlapCmpDlg(OcmpSettings& settings);

  bool comparesFiles = false;
  KxString baseFile;
  KxString comparedFile;
  ComparedObjects base;
  ComparedObjects compared;
  bool toNewDrawing = false;
  KxString outputPath;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOK() override;
  void onSourceChosen();
  void onOutputChosen();
  void onBrowseBase();
  void onBrowseCompared();
  void onBrowseOutput();
  void onSettings();
  void onSelectBase();
  void onSelectCompared();

  DECLARE_MESSAGE_MAP()

 private:
  void updateControls();
  KxString browse(int field);
  void select(ComparedObjects& objects);
  bool takeFiles();
  bool takeOutput();
  void offerOutput(const KxString& path);
  bool isChecked(int id) const;

  // A reference to the settings of the caller, which must outlive the dialog.
  OcmpSettings& settings_;
  CComboBox outputs_;
};

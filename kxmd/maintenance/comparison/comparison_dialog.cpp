/*
 * Runs the dialog that asks what to compare, two files or two selections of objects, and whether
 * the result goes to a new drawing or the current one. Clicks on the radio buttons go into members
 * at once, and updateControls then brings the controls in line with them. File names stay in their
 * fields until OK, which checks those that the choices call for and closes the dialog only if they
 * pass. Accepted output names are kept in a list of the module for the next dialog.
 */
#include "maintenance/comparison/comparison_dialog.h"

#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "kstx/message_box.h"
#include "kxbase/status.h"
#include "kxcore/files.h"
#include "kxcore/paths.h"
#include "maintenance/comparison/drawing_files.h"
#include "maintenance/comparison/selection.h"
#include "maintenance/comparison/settings_dialog.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 45053;
constexpr int kFiles = 45054, kSelections = 45055;
constexpr int kBaseFile = 45057, kBrowseBase = 45058, kComparedFile = 45060, kBrowseCompared = 45061;
// updateControls switches this whole run of numbers in one loop and uses each control untested, so
// every number in it must exist in the template and belong to the files.
constexpr int kFirstOfFiles = 45056, kLastOfFiles = 45061;
constexpr int kSelectBase = 45062, kBaseMissing = 45063, kBaseCount = 45064;
constexpr int kSelectCompared = 45065, kComparedMissing = 45066, kComparedCount = 45067;
constexpr int kNewDrawing = 45068, kCurrentDrawing = 45069, kSettings = 45070;
constexpr int kOutputLabel = 45071, kOutput = 45072, kBrowseOutput = 45073;

// The latest output files, for as long as the module is loaded.
constexpr int kMostOutputs = 7;
// Read when a dialog opens and rebuilt by takeOutput.
KxArray<KxString> latestOutputs;

void complain(std::uint32_t id, const wchar_t* text) {
  KxUiMessageBox(messageText(id, text), nullptr, MB_ICONEXCLAMATION);
}

KxString textOf(const CWnd& control) {
  CString text;
  control.GetWindowText(text);
  return KxString(std::wstring(text));
}

}  // namespace

BEGIN_MESSAGE_MAP(COverlapCmpDlg, CKxUiDialog)
ON_BN_CLICKED(kFiles, &COverlapCmpDlg::onSourceChosen)
ON_BN_CLICKED(kSelections, &COverlapCmpDlg::onSourceChosen)
ON_BN_CLICKED(kNewDrawing, &COverlapCmpDlg::onOutputChosen)
ON_BN_CLICKED(kCurrentDrawing, &COverlapCmpDlg::onOutputChosen)
ON_BN_CLICKED(kBrowseBase, &COverlapCmpDlg::onBrowseBase)
ON_BN_CLICKED(kBrowseCompared, &COverlapCmpDlg::onBrowseCompared)
ON_BN_CLICKED(kBrowseOutput, &COverlapCmpDlg::onBrowseOutput)
ON_BN_CLICKED(kSettings, &COverlapCmpDlg::onSettings)
ON_BN_CLICKED(kSelectBase, &COverlapCmpDlg::onSelectBase)
ON_BN_CLICKED(kSelectCompared, &COverlapCmpDlg::onSelectCompared)
END_MESSAGE_MAP()

COverlapCmpDlg::COverlapCmpDlg(OcmpSettings& settings) : CKxUiDialog(kTemplate), settings_(settings) {}

void COverlapCmpDlg::DoDataExchange(CDataExchange* exchange) {
  CKxUiDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kOutput, outputs_);
}

BOOL COverlapCmpDlg::OnInitDialog() {
  // The base class runs DoDataExchange, which ties outputs_ to its control, so the list can be
  // filled only after this.
  CKxUiDialog::OnInitDialog();
  for (const KxString& path : latestOutputs) outputs_.AddString(path);
  KxString folder;
  kxutGetUserDocumentDir(folder);
  kxutCombinePath(folder, L"ocmp.dwg", outputPath);
  // The default goes into the list as well, unless it is among the latest outputs.
  offerOutput(outputPath);
  outputs_.SetWindowText(outputPath);
  CheckRadioButton(kFiles, kSelections, comparesFiles ? kFiles : kSelections);
  CheckRadioButton(kNewDrawing, kCurrentDrawing, toNewDrawing ? kNewDrawing : kCurrentDrawing);
  updateControls();
  return TRUE;
}

// Has to run after every change of the two choices or the selected objects, as the controls don't
// follow the members by themselves.
void COverlapCmpDlg::updateControls() {
  for (int id = kFirstOfFiles; id <= kLastOfFiles; ++id) GetDlgItem(id)->EnableWindow(comparesFiles);
  for (const int id : {kSelectBase, kBaseCount, kSelectCompared, kComparedCount})
    GetDlgItem(id)->EnableWindow(!comparesFiles);
  for (const int id : {kOutputLabel, kOutput, kBrowseOutput}) GetDlgItem(id)->EnableWindow(toNewDrawing);
  const auto showCount = [&](const ComparedObjects& objects, int countId, int missingId) {
    const int count = objects.ids.length();
    const KxString some = messageText(45094, L"%d objects selected"),
                   none = messageText(45093, L"No object selected");
    GetDlgItem(countId)->SetWindowText(count ? KxString(text::format(some.view(), count)) : none);
    // The warning about an empty selection shows only while selections are compared.
    GetDlgItem(missingId)->ShowWindow(!comparesFiles && count == 0 ? SW_SHOW : SW_HIDE);
  };
  showCount(base, kBaseCount, kBaseMissing);
  showCount(compared, kComparedCount, kComparedMissing);
}

bool COverlapCmpDlg::isChecked(int id) const { return IsDlgButtonChecked(id) != 0; }

// Both buttons of the pair lead here, and asking one of them settles the other.
void COverlapCmpDlg::onSourceChosen() {
  comparesFiles = isChecked(kFiles);
  updateControls();
}

void COverlapCmpDlg::onOutputChosen() {
  toNewDrawing = isChecked(kNewDrawing);
  updateControls();
}

// A cancelled choice leaves the field as it was and returns an empty path, which offerOutput
// ignores.
KxString COverlapCmpDlg::browse(int field) {
  CWnd& control = *GetDlgItem(field);
  const KxString chosen = browseForDrawingFile(textOf(control), field == kOutput);
  if (!chosen.isEmpty()) control.SetWindowText(chosen);
  return chosen;
}

void COverlapCmpDlg::onBrowseBase() { browse(kBaseFile); }
void COverlapCmpDlg::onBrowseCompared() { browse(kComparedFile); }
void COverlapCmpDlg::onBrowseOutput() { offerOutput(browse(kOutput)); }

void COverlapCmpDlg::offerOutput(const KxString& path) {
  // The search from -1 covers the whole list and ignores case, so a path that differs only in that
  // isn't added again.
  if (path.isEmpty() || outputs_.FindStringExact(-1, path) >= 0) return;
  outputs_.InsertString(0, path);
}

void COverlapCmpDlg::onSettings() { COverlapSettingDlg(settings_, this).DoModal(); }

// The dialog gives way to the drawing while objects are picked, and each way out has to end the
// editor command, by cancelling or completing it. The selection goes into a local object first, so
// the earlier one survives unless the new one succeeds.
void COverlapCmpDlg::select(ComparedObjects& objects) {
  BeginEditorCommand();
  ComparedObjects chosen;
  const int status = selectComparisonObjects(chosen);
  if (status == RTCAN) {
    CancelEditorCommand();
    return;
  }
  if (status == RTNORM) {
    objects = chosen;
    updateControls();
  }
  CompleteEditorCommand(TRUE);
}

void COverlapCmpDlg::onSelectBase() { select(base); }
void COverlapCmpDlg::onSelectCompared() { select(compared); }

// Both names are taken over together, and only after both have passed; a failure at the second
// leaves the members as they were.
bool COverlapCmpDlg::takeFiles() {
  KxString first = textOf(*GetDlgItem(kBaseFile)), second = textOf(*GetDlgItem(kComparedFile));
  if (first.isEmpty()) {
    complain(45095, L"Please input base file.");
    return false;
  }
  if (!validateDrawingPath(first, false)) return false;
  if (second.isEmpty()) {
    complain(45096, L"Please input compare file.");
    return false;
  }
  if (!validateDrawingPath(second, false)) return false;
  baseFile = first;
  comparedFile = second;
  return true;
}

bool COverlapCmpDlg::takeOutput() {
  KxString path = withDrawingExtension(textOf(outputs_));
  if (!validateDrawingPath(path, true)) return false;
  outputPath = path;
  offerOutput(path);
  latestOutputs.removeAll();
  // Keeps the top of the list: when a new path goes in above seven others, the last of the eight
  // drops out. A path that was in the list before keeps its place, and the ones that were only
  // browsed for are kept too.
  for (int i = 0; i < std::min(outputs_.GetCount(), kMostOutputs); ++i) {
    CString text;
    outputs_.GetLBText(i, text);
    latestOutputs.append(KxString(std::wstring(text)));
  }
  return true;
}

void COverlapCmpDlg::OnOK() {
  const bool isAnyMissing = base.ids.isEmpty() || compared.ids.isEmpty();
  if (!comparesFiles && isAnyMissing) {
    complain(45093, L"No object selected");
    return;
  }
  // The output is looked at only after the files have passed, so a bad file name changes neither
  // outputPath nor the list of latest outputs. Returning without the base class's OnOK keeps the
  // dialog open.
  if ((comparesFiles && !takeFiles()) || (toNewDrawing && !takeOutput())) return;
  CKxUiDialog::OnOK();
}

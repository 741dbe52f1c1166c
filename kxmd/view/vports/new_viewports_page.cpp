/*
 * Sets up the page on which a new arrangement of viewports is chosen, and reads its fields when
 * the dialog is confirmed. TILEMODE is read once at construction and decides between two faces of
 * the page: model space has a name and a target, a layout has a spacing. OnInitDialog builds the
 * configurations, then the lists, and finally selects a row, which brings lists and preview
 * together. The spacing and the 2D or 3D setup are taken from vportsDialogSettings and put back by
 * storeSettings, so they are there for the next dialog.
 */
#include "view/vports/new_viewports_page.h"

#include "access/local_message.h"
#include "access/variables.h"
#include "afx/data_exchange.h"
#include "dialogs/control_text.h"
#include "kxbase/status.h"
#include "kxdb/symbol_names.h"
#include "view/vports/name_messages.h"
#include "view/vports/vports_settings.h"

namespace {

constexpr int kNameLabel = 40451, kApplyToLabel = 40453, kCurrentName = 40457, kName = 40458,
              kConfigurations = 40459, kPreview = 40461, kSpacing = 40462, kSpacingSpin = 40463,
              kApplyTo = 40464, kSetup = 40465, kView = 40466, kVisualStyle = 40467;
constexpr int kHighestSpacing = 2031;

constexpr ControlTip kTips[] = {
    {kName, 32561,
     L"Specifies a name for the new model space viewport configuration. If you do not enter a name,the "
     L"viewport configuration is applied but not saved. If a viewport configuration is not saved, it cannot "
     L"be used in a layout."},
    {kConfigurations, 32562,
     L"Lists and sets the standard viewport configuarations, including CURRENT, witch is the current "
     L"configuration."},
    {kPreview, 32563,
     L"Display a preview of the viewport configuration you select and the default views assigned to each "
     L"individual viewport in the configuration."},
    {kApplyTo, 32564,
     L"Applies the model space viewport configuration to the entire display or to the current viewport."},
    {kSetup, 32565,
     L"Specifies either a 2D or a 3D setup. When you select 2D, the new viewport configuration is initially "
     L"created with the current view in all of the viewports. When tou selected 3D, a set of standard "
     L"orthogonal 3D views is applied to the viewports in the configuration."},
    {kView, 32566,
     L"Replaces the view in the selected viewport with the view you select from the list. You can choose a "
     L"named view, or if you have selected 3D setup, you can select form the list of standard views. Use the "
     L"Preview area to see the choices."},
    {kVisualStyle, 32567,
     L"Applies a visual style to the viewport. All available visual styles are displayed."},
    {kSpacing, 32568,
     L"Specifies the spacing you want to apply between the layout viewports you are configuring."}};

}  // namespace

BEGIN_MESSAGE_MAP(CVrVportsNewDialog, CKxUiTabChildDialog)
ON_NOTIFY(LVN_ITEMCHANGED, kConfigurations, &CVrVportsNewDialog::OnRowChanged)
ON_CBN_SELCHANGE(kApplyTo, &CVrVportsNewDialog::OnApplyToChanged)
ON_CBN_SELCHANGE(kSetup, &CVrVportsNewDialog::onSetupChanged)
ON_CBN_SELCHANGE(kView, &CVrVportsNewDialog::onViewChosen)
ON_CBN_SELCHANGE(kVisualStyle, &CVrVportsNewDialog::onVisualStyleChosen)
ON_EN_KILLFOCUS(kSpacing, &CVrVportsNewDialog::checkSpacingText)
ON_WM_VSCROLL()
ON_WM_CTLCOLOR()
END_MESSAGE_MAP()

CVrVportsNewDialog::CVrVportsNewDialog() : isModelSpace_(integerVariable(L"TILEMODE").value_or(1) != 0) {}

void CVrVportsNewDialog::DoDataExchange(CDataExchange* exchange) {
  CKxUiTabChildDialog::DoDataExchange(exchange);
  // Pairs each control's number with its member; a new control needs only a line here.
  const struct {
    int id;
    CWnd& control;
  } controls[] = {{kConfigurations, configurationList_},
                  {kApplyToLabel, applyToLabel_},
                  {kNameLabel, nameLabel_},
                  {kCurrentName, currentName_},
                  {kName, nameEdit_},
                  {kSpacing, spacingEdit_},
                  {kSpacingSpin, spacingSpin_},
                  {kApplyTo, applyToList_},
                  {kView, viewList_},
                  {kSetup, setupList_},
                  {kVisualStyle, visualStyleList_}};
  for (const auto& [id, control] : controls) DDX_Control(exchange, id, control);
}

BOOL CVrVportsNewDialog::OnInitDialog() {
  CKxUiTabChildDialog::OnInitDialog();
  // Without the preview nothing else is filled, because the later steps draw into it.
  if (!preview_.SubclassDlgItem(kPreview, this)) return TRUE;
  // The preview reports a clicked tile through this callback rather than through the message map.
  preview_.onTileChosen = [this](int tile) { onTileChosen(tile); };
  explainControls(kTips);
  // Must precede fillConfigurationList, which reads the names from rows.
  buildStandardConfigurations(rows);
  showControlsOfSpace();
  fillConfigurationList();
  // Must precede fillViewList, which takes the setup from this list to decide how many views to
  // offer.
  fillSetupList();
  fillViewList(0);
  fillVisualStyleList();
  // Comes last, as it reads the selections of the other lists. It is forced because selectedRow
  // may already equal the selected row, and then the tile and preview would never be shown.
  onStandardRowSelected(true);
  return TRUE;
}

HBRUSH CVrVportsNewDialog::OnCtlColor(CDC* context, CWnd* control, UINT kind) {
  configurationList_.Invalidate();
  return CKxUiTabChildDialog::OnCtlColor(context, control, kind);
}

// In model space the user can give the configuration a name; in a layout its viewports have a spacing.
void CVrVportsNewDialog::showControlsOfSpace() {
  // The name field and the current name exclude each other, as do the target list and the spacing.
  const int inModel = isModelSpace_ ? SW_SHOW : SW_HIDE, inLayout = isModelSpace_ ? SW_HIDE : SW_SHOW;
  nameEdit_.ShowWindow(inModel);
  applyToList_.ShowWindow(inModel);
  currentName_.ShowWindow(inLayout);
  currentName_.EnableWindow(!isModelSpace_);
  spacingEdit_.ShowWindow(inLayout);
  spacingSpin_.ShowWindow(inLayout);
  if (isModelSpace_) {
    applyToList_.ResetContent();
    // The order matters: row 0 is the whole display, and a row above 0 is read as the current
    // viewport.
    applyToList_.AddString(messageText(30018, L"显示"));
    applyToList_.AddString(messageText(30019, L"当前视口"));
    applyToList_.SetCurSel(0);
    applyToLabel_.SetWindowText(messageText(30017, L"应用于(&A):"));
  } else {
    // The label of the name field is reused for the name of the chosen configuration.
    nameLabel_.SetWindowText(messageText(30016, L"当前名称:"));
    spacingSpin_.SetRange(0, kHighestSpacing);
    // OnVScroll reaches the edit field through this link.
    spacingSpin_.SetBuddy(&spacingEdit_);
    spacingEdit_.SetWindowText(vportsDialogSettings.spacing);
  }
}

void CVrVportsNewDialog::fillConfigurationList() {
  // A layout offers only the leading kLayoutRows rows; model space shows all that were built.
  const int count = isModelSpace_ ? rows.length() : kLayoutRows;
  configurationList_.DeleteAllItems();
  for (int i = 0; i < count; ++i) configurationList_.InsertItem(i, rows[i].name);
  constexpr UINT kChosen = LVIS_SELECTED | LVIS_FOCUSED;
  // Selecting a row may notify the page before the other lists are filled, so OnInitDialog selects
  // again at its end.
  configurationList_.SetItemState(0, kChosen, kChosen);
}

void CVrVportsNewDialog::fillSetupList() {
  setupList_.ResetContent();
  setupList_.AddString(messageText(30020, L"二维"));
  setupList_.AddString(messageText(30021, L"三维"));
  // Any stored value but 0 means 3D.
  setupList_.SetCurSel(vportsDialogSettings.setup != 0 ? 1 : 0);
}

void CVrVportsNewDialog::checkSpacingText() {
  // Runs when the field loses the focus, so the user sees the value that will be used.
  // storeSettings checks again, because the dialog may be confirmed without that event.
  spacingEdit_.SetWindowText(validSpacing(controlText(spacingEdit_)));
}

void CVrVportsNewDialog::OnVScroll(UINT code, UINT position, CScrollBar* bar) {
  // The closing notification of a scroll is ignored, so the text from the last step stays.
  // Position 7 is written as "7.00", replacing any fraction that was typed.
  if (bar && bar->GetDlgCtrlID() == kSpacingSpin && code != SB_ENDSCROLL)
    spacingSpin_.GetBuddy()->SetWindowText(KxString().format(L"%.2f", static_cast<double>(position)));
}

bool CVrVportsNewDialog::validateNewConfigurationName() {
  constexpr std::size_t kTooLong = 256;
  const KxString typed = isModelSpace_ ? controlText(nameEdit_) : KxString();
  // A name is optional, and a layout has none, so both cases pass.
  if (typed.isEmpty()) return true;
  const std::wstring_view name = text::trim(typed.view());
  // The trimmed name is tested, just as storeSettings returns it.
  if (!name.empty() && kxdbSNValid(KxString(name), 0) == RTNORM) return true;
  // The length only picks the message: a refused name of 255 characters is said to have
  // unsupported characters, one of 256 to be too long. Blanks alone have the length 0 and get the
  // first message.
  name.size() < kTooLong ? showUnsupportedCharacters() : showNameTooLong();
  // The whole text is selected, so that typing replaces the refused name.
  nameEdit_.SetFocus();
  nameEdit_.SetSel(0, -1);
  return false;
}

// Returns the trimmed name, or an empty string for a layout or when none was typed. It doesn't
// test the name, so validateNewConfigurationName has to succeed first.
KxString CVrVportsNewDialog::storeSettings() {
  // In model space the spacing field is hidden and never filled, so reading it would overwrite the
  // stored spacing.
  if (!isModelSpace_) vportsDialogSettings.spacing = validSpacing(controlText(spacingEdit_));
  vportsDialogSettings.setup = setupList_.GetCurSel();
  return isModelSpace_ ? KxString(text::trim(controlText(nameEdit_).view())) : KxString();
}

/*
 * Lets the user choose the kind of plot style, the default table and the default styles for new
 * drawings. policy_ and styleSheet_ steer the rest: the policy filters the tables, and the table
 * supplies the names for both style lists. A change of either therefore refills whatever depends
 * on it, tables before styles. Nothing is stored until OnOK writes the two fields and the styles
 * selected in the lists.
 */
#include "options/pages/plot_style_dialog.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/named_service.h"
#include "access/variables.h"
#include "dialogs/control_text.h"
#include "kxcore/paths.h"
#include "kxcore/plotting.h"
#include "kxcore/profile_values.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 43090;
constexpr int kManager = 43094, kLayerZero = 43095, kNewObjects = 43096, kByColorButton = 43097,
              kNamedButton = 43098, kTable = 43099;
constexpr const wchar_t *kGeneral = L"General", *kStyleSheet = L"NewStyleSheet", *kByColor = L"ByColor",
                        *kByLayer = L"ByLayer", *kByBlock = L"ByBlock";

constexpr ControlTip kTips[] = {
    {kByColorButton, 34090,
     L"Uses color-dependent plot styles, which are kept in .ctb tables, in new drawings."},
    {kNamedButton, 34091, L"Uses named plot styles, which are kept in .stb tables, in new drawings."},
    {kManager, 34092,
     L"Displays the Plot Style Manager (a Windows Explorer window), where you can create or edit plot style "
     L"tables."},
    {kTable, 34093,
     L"Specifies the default plot style table to attach to new drawings. A plot style table is a file with a "
     L".ctb or an .stb extension that includes and defines plot styles. If you are using color-dependent "
     L"plot styles, this option lists all color dependent plot style tables found in the search path as well "
     L"as the value of None. If you are using named plot styles, this option lists all named plot styles "
     L"tables."},
    {kLayerZero, 34094,
     L"Sets the default plot style of layer 0 in new drawings. (DEFLPLSTYLE system variable)"},
    {kNewObjects, 34095,
     L"Sets the default plot style that is assigned when you create new objects. The list displays BYLAYER, "
     L"BYBLOCK, and Normal styles, and any plot styles defined in the currently loaded plot style table. "
     L"(DEFPLSTYLE system variable)"}};

KxString noTable() { return messageText(34097, L"None"); }
KxString normalStyle() { return messageText(34098, L"Normal"); }

}  // namespace

BEGIN_MESSAGE_MAP(CPlotStyleTableDlg, Explained<CKxUiDialog>)
ON_BN_CLICKED(kByColorButton, &CPlotStyleTableDlg::OnByColor)
ON_BN_CLICKED(kNamedButton, &CPlotStyleTableDlg::OnNamed)
ON_BN_CLICKED(kManager, &CPlotStyleTableDlg::OnManager)
ON_CBN_SELCHANGE(kTable, &CPlotStyleTableDlg::OnTable)
ON_BN_CLICKED(IDHELP, &CKdUiDialog::DoDialogHelp)
END_MESSAGE_MAP()

CPlotStyleTableDlg::CPlotStyleTableDlg() : Explained<CKxUiDialog>(kTemplate) {}

BOOL CPlotStyleTableDlg::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  tables_.SubclassDlgItem(kTable, this);
  layerZeroStyles_.SubclassDlgItem(kLayerZero, this);
  newObjectStyles_.SubclassDlgItem(kNewObjects, this);
  // A variable that can't be read counts as 0, named styles. The fields have to be set before the
  // lists are filled, since filling selects the entries that match them.
  policy_ = integerVariable(L"PSTYLEPOLICY").value_or(0);
  layerZeroStyle_ = textVariable(L"DEFLPLSTYLE").value_or(L"");
  newObjectStyle_ = textVariable(L"DEFPLSTYLE").value_or(L"");
  hostProfileValues()->readString(kGeneral, kStyleSheet, styleSheet_);
  CheckRadioButton(kByColorButton, kNamedButton, policy_ ? kByColorButton : kNamedButton);
  // Has to come before the style lists: it empties styleSheet_ if that table isn't offered, and
  // readStyleNames goes by styleSheet_.
  fillTableList();
  fillLayerZeroList();
  fillNewObjectList();
  explainControls(kTips);
  return TRUE;
}

void CPlotStyleTableDlg::fillTableList() {
  tables_.ResetContent();
  int chosen = tables_.AddString(noTable());
  CVrPlotStyleTables* all = kxedPlotStyleTables();
  all->refresh();
  for (int i = 0; i < all->count(); ++i) {
    const KxString path = all->path(i);
    const std::size_t end = path.view().rfind(L'\\');
    // Policy 1 drops .stb files and policy 0 drops .ctb files.
    const bool isOfOtherKind = kxutPathFindExtension(path).compareNoCase(policy_ ? L".stb" : L".ctb") == 0;
    // A path needs a folder in front of the name. C:\Styles\fine.ctb has its last backslash at 9,
    // so the name starts at 10 and fine.ctb is listed.
    if (isOfOtherKind || end == std::wstring_view::npos || end == 0) continue;
    const KxString name = path.view().substr(end + 1);
    const int at = tables_.AddString(name);
    if (name.compareNoCase(styleSheet_.view()) == 0) chosen = at;
  }
  // Without a match chosen keeps the 0 of the entry for no table, and the field has to agree with
  // what the list shows.
  if (chosen == 0) styleSheet_.setEmpty();
  tables_.SetCurSel(chosen);
}

// Gives no names if no table is chosen or it can't be opened; fillStyleList then offers the normal
// style instead.
KxArray<KxString> CPlotStyleTableDlg::readStyleNames() const {
  KxArray<KxString> names;
  if (styleSheet_.isEmpty()) return names;
  if (const auto table = kxedPlotStyleTables()->open(styleSheet_))
    for (int i = 0; i < table->styleCount(); ++i) names.append(table->styleName(i));
  return names;
}

void CPlotStyleTableDlg::fillLayerZeroList() { fillStyleList(layerZeroStyles_, layerZeroStyle_, {}); }

void CPlotStyleTableDlg::fillNewObjectList() {
  fillStyleList(newObjectStyles_, newObjectStyle_, {kByLayer, kByBlock});
}

// By colour there is one entry, and the list is disabled. By name, new objects without a table get
// ByLayer, ByBlock and Normal, while layer 0 gets Normal alone. If wanted isn't among the entries,
// the first is selected. It is the style read when the dialog opened, so a refill looks for that
// one again.
void CPlotStyleTableDlg::fillStyleList(CComboBox& list, const KxString& wanted,
                                       std::initializer_list<const wchar_t*> first) const {
  int chosen = 0;
  const auto add = [&](const KxString& name) {
    const int at = list.AddString(name);
    if (name.compareNoCase(wanted.view()) == 0) chosen = at;
  };
  list.ResetContent();
  if (policy_) {
    add(kByColor);
  } else {
    for (const wchar_t* name : first) add(name);
    const KxArray<KxString> names = readStyleNames();
    for (const KxString& name : names) add(name);
    if (names.isEmpty()) add(normalStyle());
  }
  list.SetCurSel(chosen);
  list.EnableWindow(!policy_);
}

// A table of one kind is filtered out under the other, so the switch starts again from no table.
BOOL CPlotStyleTableDlg::changePolicy(int policy) {
  policy_ = policy;
  styleSheet_.setEmpty();
  fillTableList();
  fillLayerZeroList();
  fillNewObjectList();
  return TRUE;
}

BOOL CPlotStyleTableDlg::OnTable() {
  styleSheet_ = chosenText(tables_);
  // The entry for no table is a translated word, which must not be stored as a file name.
  if (styleSheet_.compareNoCase(noTable().view()) == 0) styleSheet_.setEmpty();
  fillLayerZeroList();
  fillNewObjectList();
  return TRUE;
}

BOOL CPlotStyleTableDlg::OnManager() {
  CVrPlotSvr* plotting = namedService<CVrPlotSvr>(CVrPlotSvr::kName);
  if (!plotting) return TRUE;
  plotting->showPlotStyleManager();
  // Tables may have been added or removed in the manager, so the list is read afresh; styleSheet_
  // brings the selection back if its table is still there.
  fillTableList();
  return TRUE;
}

// By colour both styles are written as ByColor, as the disabled lists still hold that entry.
void CPlotStyleTableDlg::OnOK() {
  setIntegerVariable(L"PSTYLEPOLICY", policy_);
  hostProfileValues()->writeString(kGeneral, kStyleSheet, styleSheet_);
  setTextVariable(L"DEFLPLSTYLE", chosenText(layerZeroStyles_));
  setTextVariable(L"DEFPLSTYLE", chosenText(newObjectStyles_));
  CKxUiDialog::OnOK();
}

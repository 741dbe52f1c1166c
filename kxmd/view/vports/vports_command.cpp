#include "view/vports/vports_command.h"

#include "access/command_call.h"
#include "access/complain.h"
#include "access/local_message.h"
#include "access/transaction.h"
#include "access/variables.h"
#include "access/working_drawing.h"
#include "kxbase/error.h"
#include "kxbase/status.h"
#include "kxcore/init_dialog.h"
#include "kxcore/menu_macro.h"
#include "kxcore/prompts.h"
#include "kxcore/spaces.h"
#include "kxcore/variables.h"
#include "view/vports/applying.h"
#include "view/vports/layout_viewports.h"
#include "view/vports/saving.h"
#include "view/vports/storing.h"
#include "view/vports/vports_dialog.h"
#include "view/vports/vports_model.h"
#include "view/vports/vports_settings.h"

namespace {

bool isInLayout() { return integerVariable(L"TILEMODE") == 0; }

void leaveMaximisedViewport() {
  KxResBuf state;
  if (kxedGetVarEx(L"VPMAXIMIZEDSTATE", &state, workingDrawing()) != RTNORM || state.integer != 1) return;
  kxedSetVarVpMax(false);
  kxedPspace();
}

void useNamedConfiguration(const KxString& name) {
  if (isInLayout()) {
    CVrDiaVportsSpace(0, 0, 0, name, false, VportsTiles()).run();
  } else {
    VportsConfigurationSet set;
    collectConfigurations(set, workingDrawing());
    if (!restoreConfiguration(set, name)) complain(messageText(35102, L"\n未恢复视口配置“%s”。"), name);
  }
  refreshCurrentView(false);
}

// The drawing has other viewports now, under the new name too.
void saveNewConfiguration(const VportsConfigurationSet& before, const KxString& name) {
  if (name.isEmpty() || !confirmReplaceConfiguration(before, name).value_or(false)) return;
  VportsConfigurationSet now;
  collectConfigurations(now, workingDrawing());
  saveUnderName(now, name);
}

void buildConfiguration(const CVrVportsNewDialog& page, const KxString& name) {
  const VportsStandardLayout& row = page.rows[page.selectedRow];
  const int count = viewportCountOf(page.rows, page.selectedRow);
  if (isInLayout()) {
    const double gap = spacingFromText(vportsDialogSettings.spacing).value_or(0);
    CVrDiaVportsSpace(count, row.arrangement, gap, KxString(), page.setup3D, row.tiles).run();
    refreshCurrentView(false);
    return;
  }
  VportsConfigurationSet set;
  collectConfigurations(set, workingDrawing());
  const VportsDivision division{.viewportCount = count,
                                .arrangement = row.arrangement,
                                .onlyCurrentViewport = page.appliesToCurrentViewport};
  if (applyConfiguration(set, division, page.setup3D, row.tiles) || count == 0)
    saveNewConfiguration(set, name);
  else
    printTooSmallToDivide();
  refreshCurrentView(set.visualStyleChanged);
}

void runVportsDialog() {
  CVrVportsDialog dialog(vportsDialogSettings.tab);
  if (dialog.DoModal() != IDOK) return;
  DrawingTransaction changes(workingDrawing());
  leaveMaximisedViewport();
  if (!commitConfigurationEdits(dialog.namedPage.configurations)) {
    complain(messageText(35103, L"\n未更改视口配置的名称。"));
    return;
  }
  if (dialog.activeTab == 0)
    buildConfiguration(dialog.newPage, dialog.newName);
  else
    useNamedConfiguration(dialog.namedPage.selectedName);
  vportsDialogSettings.tab = dialog.activeTab;
  changes.keep();
}

}  // namespace

void cmdVportsCommandLine() {
  if (isInLayout()) return runHostCommand(L"MVIEW");
  DrawingTransaction changes(workingDrawing());
  try {
    CVrCmdVportsModel().run();
    changes.keep();
  } catch (const KxError&) {
    // Ends as a cancel does, with everything as it was.
  }
}

void cmdVports() {
  if (!kxedIsDialogInteractive()) return cmdVportsCommandLine();
  try {
    runVportsDialog();
  } catch (const KxError&) {
    // As there.
  }
}

void cmdVportsTab() {
  kxedInitDialog(true);
  short tab = 0;
  kxedInitGet(RSG_NONEG, nullptr);
  const int status = kxedGetShort(messageText(30044, L"\n选项卡索引 <0>: "), tab);
  if (status != RTNORM && status != RTNONE) return;
  if (tab <= 1) vportsDialogSettings.tab = tab;
  runHostCommand(L"VPORTS");
}

#include "session/vba/vba_commands.h"

#include <algorithm>

#include "access/complain.h"
#include "access/host_access.h"
#include "access/host_view.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "session/vba/macros.h"
#include "session/vba/macros_dialog.h"
#include "session/vba/manager_dialog.h"
#include "session/vba/project_file.h"
#include "session/vba/projects.h"

namespace {

// Empty unless the user gave a whole answer.
KxString ask(int allowSpaces, const KxString& prompt) {
  wchar_t typed[260];
  return getStringBuf260(allowSpaces, prompt, typed) == RTNORM ? KxString(text::trim(typed)) : KxString();
}

bool runMacro(const KxString& name) {
  CVrApp* application = name.isEmpty() || !vbaAvailable() ? nullptr : gVrApp();
  return application && SUCCEEDED(application->runMacro(name));
}

void runMacroCommandLine() {
  if (!vbaAvailable()) return;
  const KxString typed = ask(0, messageText(61108, L"\n宏名称: "));
  if (typed.isEmpty() || runMacro(resolveMacroName(typed))) return;
  if (loadedProjects().isEmpty())
    complain(messageText(61110, L"执行错误"));
  else
    complain(messageText(61109, L"\n未找到宏。"));
}

}  // namespace

void cmdVbaman() { showVbaManagerDialog(false); }

void cmdVbarun() {
  const CVrInputCenter* view = drawingViewOf(currentViewContext());
  if (view && view->prefersCommandLine())
    runMacroCommandLine();
  else
    showVbaMacrosDialog(false);
}

void cmdVbarunCli() { runMacroCommandLine(); }
void cmdVbaload() { loadVbaProjectCommand(false); }
void cmdVbaloadCli() { loadVbaProjectCommand(true); }
void cmdVbaide() { showVbaIde(); }
void cmdVbanew() { makeVbaProject(); }

void cmdVbaunload() {
  if (!vbaAvailable()) return;
  KxString path = ask(1, messageText(61105, L"\n卸载 VBA 工程: "));
  if (path.isEmpty()) return;
  wchar_t found[260];
  if (findFileBuf260(path, found) == RTNORM) path = found;
  if (vbaUnloadProjectHook(path)) return;
  // One that is still there has changes that the user doesn't want to lose.
  const KxArray<CVrVBAProject*> projects = loadedProjects();
  const bool isKept = std::any_of(projects.begin(), projects.end(), [&](const CVrVBAProject* project) {
    return locationOf(*project).compareNoCase(path.view()) == 0;
  });
  if (!isKept) complain(messageText(61106, L"\n文件名无效。"));
}

void cmdVbastmt() {
  if (!vbaAvailable()) return;
  const KxString statement = ask(1, messageText(61007, L"\n表达式: "));
  if (statement.isEmpty()) return;
  const KxArray<CVrVBAProject*> projects = loadedProjects();
  CVrVBAProject* project = projects.isEmpty() ? makeVbaProject() : projects[0];
  const auto code = project ? codeOf(*project) : CodeObject<IVbaProject>();
  if (code && FAILED(code->executeStatement(statement))) complain(messageText(61112, L"\n语法错误"));
}

void showVbaIde() {
  CVrApp* application = vbaAvailable() ? gVrApp() : nullptr;
  if (!application) return;
  CVrVBAPrjMgr* manager = kxedGetVBAProjMngImpl();
  LONG count = 0;
  if (manager && SUCCEEDED(manager->projectCount(&count)) && count == 0) makeVbaProject();
  application->showVbaEditor();
}

void cmdVbacompatible() {
  if (!vbaAvailable()) return;
  KxArray<KxString> paths;
  int status = RTNORM;
  while (status == RTNORM) {
    wchar_t typed[260];
    status = getStringBuf260(1, messageText(35113, L"\nInput the VBI file path:"), typed);
    if (status != RTNORM && status != RTCUT) return;
    const KxString path = text::trim(typed);
    if (path.isEmpty()) break;
    paths.append(path);
  }
  for (int i = 0; i < paths.length(); ++i) {
    // What was cut may name another file.
    const bool isCut = status == RTCUT && i + 1 == paths.length();
    const bool isDone = !isCut && VbaCompatible(paths[i], 0) == 0;
    if (isDone)
      kxutPrintf(messageText(35114, L"\n%s: convert succeed!"), paths[i]);
    else
      complain(messageText(35115, L"\n%s: convert failed!"), paths[i]);
  }
}

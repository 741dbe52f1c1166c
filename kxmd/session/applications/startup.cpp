#include "session/applications/startup.h"

#include "access/host_access.h"
#include "access/host_view.h"
#include "kxcore/applications.h"
#include "kxcore/drawing_view.h"
#include "kxcore/frame_services.h"
#include "kxcore/menu_macro.h"
#include "kxcore/system.h"
#include "session/applications/file_types.h"
#include "session/applications/path_lists.h"

namespace {

template <typename Test>
void loadFromSuite(Test isWanted) {
  KxArray<KxString> suite, wanted;
  readStartupSuite(suite);
  for (const KxString& path : suite)
    if (isWanted(path)) wanted.append(path);
  if (CVrFrameServices* frame = hostFrameServices()) frame->loadApplications(wanted);
}

void loadStartupBinaries() {
  loadFromSuite([](const KxString& path) {
    return !hasExtension(path, {L".lsp", L".ile", L".tx", L".drx", L".vlx", L".fas", L".py", L".vbi"});
  });
}

// The interpreter starts its files by a command, which the user's typing mustn't reach meanwhile.
void runLispStartup() {
  CVrInputCenter* view = drawingViewOf(currentViewContext());
  if (view) view->setInputSwitch(false);
  kxedMenuMacro(L"^P_LSPINNERLOAD;^P", false, true);
  if (view) view->setInputSwitch(true);
}

void loadStartupLisp() {
  if (!CVrSystem::instance()->vrLispEngine()) return;
  loadFromSuite([](const KxString& path) { return hasExtension(path, {L".lsp", L".vlx", L".fas"}); });
  if (CVrLispEngine* lisp = CVrSystem::instance()->vrLispEngine()) lisp->setStartupEntry(L";S::STARTUP");
  runLispStartup();
}

void loadStartupPython() {
  loadFromSuite([](const KxString& path) { return hasExtension(path, {L".py"}); });
}

void loadStartupVba() {
  loadFromSuite([](const KxString& path) { return hasExtension(path, {L".vbi"}); });
}

}  // namespace

void installStartupLoaders() {
  CVrStartupLoaders* loaders = CVrSystem::instance()->vrStartupLoaders();
  if (!loaders) return;
  loaders->add(loadStartupBinaries, loadStartupLisp, 0);
  loaders->add(loadStartupBinaries, loadStartupPython, 1);
  loaders->add(loadStartupBinaries, loadStartupVba, 2);
}

void withdrawStartupLoaders() {
  if (CVrStartupLoaders* loaders = CVrSystem::instance()->vrStartupLoaders()) loaders->clear();
}

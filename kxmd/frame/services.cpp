/*
 * Hooks the module's parts into the host and takes them out again. Installing is one list, while
 * withdrawing has three stages that unloadModule calls in turn: withdrawServices,
 * withdrawLastServices after the commands are gone, and stopOnlineServices at the end. Much of the
 * shared state lives in the host's named objects and callbacks, so the name used to add an entry
 * must also be the one used to remove it.
 */
#include "frame/services.h"

#include "afx/ole_data.h"
#include "clipboard/drop/view_monitor.h"
#include "clipboard/ole/insert_object.h"
#include "clipboard/ole/ole_commands.h"
#include "frame/reactors.h"
#include "kxcore/frame_services.h"
#include "kxcore/idle.h"
#include "maintenance/associativity/driver.h"
#include "online/push_information.h"
#include "online/question_survey.h"
#include "options/options_service.h"
#include "session/applications/startup.h"
#include "session/html_help.h"
#include "session/magnifier.h"
#include "session/vba/project_file.h"
#include "slide/slide_service.h"
#include "tables/editor/installation.h"
#include "tables/editor/message_filter.h"
#include "text/commands/attribute_edit.h"
#include "text/commands/service/editor_service.h"
#include "text/editor/inplace_editor.h"
#include "text/model/word_breaker.h"
#include "utility/nudge.h"
#include "utility/object_menus/object_menus.h"
#include "utility/text_modify_reactor.h"
#include "utility/tray/bubble_mgr.h"

namespace {

constexpr const wchar_t* kLayerNotify = L"key_LayerNotify";

void withdrawNamedObject(const wchar_t* name) {
  CVrNamedObjects* objects = CVrSystem::instance()->vrNamedObjects();
  // Fetched before the removal, since the name leads nowhere afterwards. The module made the
  // object and deletes it here; for CUcsMonitor this also runs the destructor that takes it off
  // the editor.
  CVrUnknown* object = objects->get(name);
  objects->remove(name);
  delete object;
}

void installOleFileDrop() {
  CVrSystem::instance()->vrNamedObjects()->add(CVrOleDropFile::kName, new CVrOleDropFile);
}

void installFrameQuery() {
  // Answers 0 to every query.
  CVrSystem::instance()->vrFrameServices()->setFrameQueryCallback([] { return 0; });
}

void installPushInformation() {
  CVrSystem::instance()->vrFrameServices()->setPushInformationCallback(startPushInformation);
}

void withdrawFrameCallbacks() {
  CVrFrameServices* frame = CVrSystem::instance()->vrFrameServices();
  frame->resetFrameCallback(nullptr);
  // The frame can't start push information after this, so stopPushInformation later has nothing
  // new to chase.
  frame->setPushInformationCallback(nullptr);
}

void installTrayNotices() {
  kxedRegisterOnIdleWinMsg(trayNotifyOnIdle);
  CVrSystem::instance()->vrNamedCallbacks()->setFunction(kLayerNotify, layerNotifyCallback);
}

void withdrawTrayNotices() {
  // The manager can be null and is asked for anew at each use. Only its items go here; the manager
  // itself lives until deleteTrayManager in withdrawLastServices.
  if (CBubbleMgr* tray = trayManager()) {
    tray->removeXrefTrayItem();
    tray->removeDataLinkTrayItem();
  }
  // The host must not keep a pointer to a function of this module once it is unloaded.
  kxedRemoveOnIdleWinMsg(trayNotifyOnIdle);
  if (CBubbleMgr* tray = trayManager()) tray->removePerformanceItem();
  CVrNamedCallbacks* callbacks = CVrSystem::instance()->vrNamedCallbacks();
  if (callbacks->contains(kLayerNotify)) callbacks->remove(kLayerNotify);
}

void installOptionPageCount() {
  CVrSystem::instance()->vrNamedCallbacks()->setInteger(L"option pages number", 8);
}

}  // namespace

void installServices() {
  installTextModifyReactor();
  assocWatchers().install();
  installViewMonitor();
  CKxTableMsgFilter::install();
  installTrayManager();
  // Called for its effect, as the result isn't kept. KxEdInplaceTextEditor::withdraw is its
  // counterpart.
  KxEdInplaceTextEditor::instance();
  installTableEditor();
  installNudgeMessageHook();
  installSlideService();
  installOptions();
  installOleFileDrop();
  // Goes to the named objects, so it has no withdraw function of its own; withdrawNamedObject
  // takes it back by the same name.
  installUcsMonitor();
  installFrameQuery();
  installPushInformation();
  installStartupLoaders();
  registerObjectContextMenus();
  installDoubleClickOle();
  installTrayNotices();
  installVbaHooks();
  installWordBreaker();
  installOptionPageCount();
  installDoubleClickReactor();
  installTextEditorService();
  // Its counterpart is in withdrawLastServices, so it still hears of changes while the commands
  // are being removed.
  installSystemVariableReactor();
  startQuestionSurvey();
}

void stopOnlineServices() {
  stopPushInformation();
  stopQuestionSurvey();
}

void withdrawServices() {
  // Comes first: OLE renders the data that the module still offers on the clipboard, so it can be
  // pasted after the module's own source is gone.
  COleDataSource::FlushClipboard();
  withdrawWordBreaker();
  withdrawVbaHooks();
  withdrawTrayNotices();
  withdrawDoubleClickOle();
  withdrawObjectContextMenus();
  withdrawDoubleClickReactor();
  withdrawFrameCallbacks();
  withdrawStartupLoaders();
  withdrawNamedObject(L"CUcsMonitor");
  withdrawNamedObject(CVrOptions::kName);
  withdrawNamedObject(CVrOleDropFile::kName);
  withdrawNamedObject(L"CVrSlide");
  // Only the first half. The service object is deleted at the very end of withdrawLastServices,
  // after the commands are removed.
  withdrawTextEditorService();
  KxEdInplaceTextEditor::withdraw();
  withdrawNudgeMessageHook();
  withdrawTableEditor();
  withdrawMagnifierHook();
  releaseHtmlHelp();
}

// Call this only after removeCommands; what ends here stays available to commands until then.
void withdrawLastServices() {
  deleteTrayManager();
  CKxTableMsgFilter::withdraw();
  withdrawViewMonitor();
  assocWatchers().withdraw();
  withdrawTextModifyReactor();
  withdrawSystemVariableReactor();
  deleteTextEditorService();
}

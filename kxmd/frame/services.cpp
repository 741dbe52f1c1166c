#include "frame/services.h"

#include "afx/ole_data.h"
#include "clipboard/drop/view_monitor.h"
#include "clipboard/ole/insert_object.h"
#include "clipboard/ole/ole_commands.h"
#include "frame/reactors.h"
#include "kxcore/frame_services.h"
#include "maintenance/associativity/driver.h"
#include "online/push_information.h"
#include "online/question_survey.h"
#include "session/applications/startup.h"
#include "session/html_help.h"
#include "session/magnifier.h"
#include "session/vba/project_file.h"
#include "slide/slide_service.h"
#include "text/commands/attribute_edit.h"
#include "text/commands/editor_service.h"
#include "text/editor/inplace_editor.h"
#include "text/model/word_breaker.h"
#include "utility/nudge.h"
#include "utility/text_modify_reactor.h"

namespace {

void withdrawNamedObject(const wchar_t* name) {
  CVrNamedObjects* objects = CVrSystem::instance()->vrNamedObjects();
  CVrUnknown* object = objects->get(name);
  objects->remove(name);
  delete object;
}

void installOleFileDrop() {
  CVrSystem::instance()->vrNamedObjects()->add(CVrOleDropFile::kName, new CVrOleDropFile);
}

void installFrameQuery() {
  CVrSystem::instance()->vrFrameServices()->setFrameQueryCallback([] { return 0; });
}

void installPushInformation() {
  CVrSystem::instance()->vrFrameServices()->setPushInformationCallback(startPushInformation);
}

void withdrawFrameCallbacks() {
  CVrFrameServices* frame = CVrSystem::instance()->vrFrameServices();
  frame->resetFrameCallback(nullptr);
  frame->setPushInformationCallback(nullptr);
}

void installOptionPageCount() {
  CVrSystem::instance()->vrNamedCallbacks()->setInteger(L"option pages number", 8);
}

}  // namespace

void installServices() {
  installTextModifyReactor();
  assocWatchers().install();
  installViewMonitor();
  KxEdInplaceTextEditor::instance();
  installNudgeMessageHook();
  installSlideService();
  installOleFileDrop();
  installUcsMonitor();
  installFrameQuery();
  installPushInformation();
  installStartupLoaders();
  installDoubleClickOle();
  installVbaHooks();
  installWordBreaker();
  installOptionPageCount();
  installDoubleClickReactor();
  installTextEditorService();
  installSystemVariableReactor();
  startQuestionSurvey();
}

void stopOnlineServices() {
  stopPushInformation();
  stopQuestionSurvey();
}

void withdrawServices() {
  COleDataSource::FlushClipboard();
  withdrawWordBreaker();
  withdrawVbaHooks();
  withdrawDoubleClickOle();
  withdrawDoubleClickReactor();
  withdrawFrameCallbacks();
  withdrawStartupLoaders();
  withdrawNamedObject(L"CUcsMonitor");
  withdrawNamedObject(CVrOleDropFile::kName);
  withdrawNamedObject(L"CVrSlide");
  withdrawTextEditorService();
  KxEdInplaceTextEditor::withdraw();
  withdrawNudgeMessageHook();
  withdrawMagnifierHook();
  releaseHtmlHelp();
}

void withdrawLastServices() {
  withdrawViewMonitor();
  assocWatchers().withdraw();
  withdrawTextModifyReactor();
  withdrawSystemVariableReactor();
  deleteTextEditorService();
}

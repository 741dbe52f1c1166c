#include "access/host_access.h"

#include "access/current_document.h"
#include "access/variables.h"
#include "kxbase/registry.h"
#include "kxcore/documents.h"
#include "kxcore/general_services.h"
#include "kxcore/system.h"

KxApDocManager* vrDocumentServices() {
  CVrSystem* system = CVrSystem::instance();
  return system ? system->vrDocumentServices() : nullptr;
}

CVrDocContext* defaultViewContext() {
  KxApDocManager* documents = vrDocumentServices();
  return documents ? documents->applicationContext() : nullptr;
}

CVrDocContext* documentViewContext() {
  KxApDocument* document = currentDocument();
  return document ? document->documentViewContextOf() : nullptr;
}

CVrDocContext* currentViewContext() {
  CVrDocContext* context = documentViewContext();
  return context ? context : defaultViewContext();
}

CVrHostUi* getHostUiObject() {
  CVrSystem* system = CVrSystem::instance();
  return system ? system->hostUi() : nullptr;
}

CVrAppInfo* hostAppInfo() {
  CVrSystem* system = CVrSystem::instance();
  return system ? system->vrAppInfo() : nullptr;
}

CVrFrameServices* hostFrameServices() {
  CVrSystem* system = CVrSystem::instance();
  return system ? system->vrFrameServices() : nullptr;
}

CVrProfileValues* hostProfileValues() {
  CVrSystem* system = CVrSystem::instance();
  return system ? system->vrProfileValues() : nullptr;
}

KxEdGeneralServices* hostGeneralServices() {
  return KxEdGeneralServices::cast(kxrxGetService(KxEdGeneralServices::kNumber));
}

CVrScriptRunner* defaultViewChild() { return defaultViewContext()->scriptRunner(); }

namespace {

constexpr int kInsideAnother = 0x2, kScript = 0x4, kLisp = 0x20, kApplication = 0x40;

bool isCommandActiveAs(int kinds) { return (integerVariable(L"CMDACTIVE").value_or(0) & kinds) != 0; }

}  // namespace

bool isScriptOrAppCommandActive() { return isCommandActiveAs(kScript | kLisp | kApplication); }
bool isLispActive() { return isCommandActiveAs(kLisp); }
bool runsInsideACommand() { return isCommandActiveAs(kInsideAnother); }

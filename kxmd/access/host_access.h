#pragma once

#include "kxbase/string.h"

class CVrAppInfo;
class CVrDocContext;
class CVrFrameServices;
class CVrHostUi;
class CVrProfileValues;
class CVrScriptRunner;
class KxApDocManager;
class KxEdGeneralServices;

// Ways to the host's objects. Each answers null where one on the way is missing.
KxApDocManager* vrDocumentServices();
CVrDocContext* defaultViewContext();   // the one for the time when no document is active
CVrDocContext* documentViewContext();  // the active document's
CVrDocContext* currentViewContext();   // the active document's, else the default one
CVrHostUi* getHostUiObject();
CVrAppInfo* hostAppInfo();
CVrFrameServices* hostFrameServices();
CVrProfileValues* hostProfileValues();
KxEdGeneralServices* hostGeneralServices();

// The host always has this one while it runs commands.
CVrScriptRunner* defaultViewChild();

// Whether a script, a program or another command drives the user's side, so that a dialog would be in its
// way.
bool isScriptOrAppCommandActive();
bool isLispActive();
// Whether the running command was called while another one waits.
bool runsInsideACommand();

// What a getter of the host fills, as a text of the caller's own; null when the getter fails.
template <typename Object, typename Getter>
wchar_t* copyStringFromGetter(Object& object, Getter getter) {
  KxString text;
  return (object.*getter)(text) == 0 ? kxutNewString(text) : nullptr;
}

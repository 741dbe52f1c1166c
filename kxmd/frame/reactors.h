#pragma once

#include <functional>

#include "kxcore/editor.h"
#include "kxcore/system.h"

// The host's editor as the system registry has it, or null.
KxEditor* hostEditor();

// Tells each of the editor's reactors on the main thread, except those that another one removes meanwhile.
void notifyEditorReactors(const std::function<void(KxEditorReactor&)>& notify);

// Forgets the last text object when the user's coordinate system changes, since it was aligned to the old
// one.
class CUcsMonitor : public CVrUnknown, public KxEditorReactor {
 public:
  ~CUcsMonitor() override;
  void systemVariableChanged(const wchar_t* name, bool success) override;
};

void installUcsMonitor();  // registered by name, and withdrawn by it

// Keeps the alternate font of the host's font table in step with FONTALT.
class CSysVarReactor : public KxEditorReactor {
 public:
  void systemVariableChanged(const wchar_t* name, bool success) override;
};

void installSystemVariableReactor();
void withdrawSystemVariableReactor();

#pragma once

#include "kxcore/editor.h"
#include "kxcore/system.h"

// Forgets the last text object when the user's coordinate system changes, since it was aligned to the old
// one.
class CUcsMonitor : public CVrUnknown, public KxEditorReactor {
 public:
  ~CUcsMonitor() override;
  void systemVariableChanged(const wchar_t* name, bool success) override;
};

void installUcsMonitor();  // registered by name, and withdrawn by it

// Keeps the alternate font of the host's font table in step with FONTALT, and MTEXTAUTOSTACK for later
// sessions.
class CSysVarReactor : public KxEditorReactor {
 public:
  void systemVariableChanged(const wchar_t* name, bool success) override;
};

void installSystemVariableReactor();
void withdrawSystemVariableReactor();

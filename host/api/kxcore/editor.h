#pragma once

#include "kxbase/rx_object.h"

// Hears what happens in the editor. Every notification does nothing unless it is overridden.
class KxEditorReactor : public KxRxObject {
  KXRX_DECLARE(KxEditorReactor)

 public:
  virtual void systemVariableChanged(const wchar_t* /*name*/, bool /*success*/) {}
};

// The host's editor, which the system registry holds as "KxEditor".
class KxEditor : public KxRxObject {
  KXRX_DECLARE(KxEditor)

 public:
  virtual void addReactor(KxEditorReactor* reactor) = 0;
  virtual void removeReactor(KxEditorReactor* reactor) = 0;
};

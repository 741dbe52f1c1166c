#pragma once

#include "kxcore/editor.h"

// Edits a text of a block reference in place.
void cmdAttipedit();

// Starts that command when the user clicks such a text twice with Ctrl.
class CDoubleClickReactor : public KxEditorReactor {
 public:
  void beginDoubleClick(const KxGePoint3d& point) override;
};

void installDoubleClickReactor();
void withdrawDoubleClickReactor();

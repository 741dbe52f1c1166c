/*
 * Holds the reactors behind the editor interface. The list is public so that host code can walk it
 * directly, as UndoController::setUndoControl does.
 */
#pragma once

#include "kxcore/editor.h"
#include "platform/machine/walk_list.h"

class HostEditor : public KxEditor {
 public:
  void addReactor(KxEditorReactor* reactor) override;
  void removeReactor(KxEditorReactor* reactor) override;

  KxArray<KxEditorReactor*> reactorList() const override;
  KxMutex& reactorLock() override { return lock_; }

  WalkList<KxEditorReactor*> reactors;

 private:
  KxMutex lock_;
};

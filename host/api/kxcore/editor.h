#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxbase/mutex.h"
#include "kxbase/rx_object.h"

class KxDbIdMapping;

// Hears what happens in the editor. Every notification does nothing unless it is overridden.
class KxEditorReactor : public KxRxObject {
  KXRX_DECLARE(KxEditorReactor)

 public:
  virtual void systemVariableChanged(const wchar_t* /*name*/, bool /*success*/) {}

  // In a drawing view, at a point in world coordinates.
  virtual void beginDoubleClick(const KxGePoint3d& /*point*/) {}

  // Each start is followed by one end, cancel or failure. It comes while CMDACTIVE still shows what ran
  // before; what is changed at the end still belongs to the command's undo step.
  virtual void onCommandStart(const wchar_t* /*command*/) {}
  virtual void onCommandEnd(const wchar_t* /*command*/) {}
  virtual void onCommandCancel(const wchar_t* /*command*/) {}
  virtual void onCommandFail(const wchar_t* /*command*/) {}

  // The same for each LISP expression, and for a function of another program that the user calls by its name.
  virtual void onLispStart() {}
  virtual void onLispEnd() {}
  virtual void onLispCancel() {}
  virtual void onFunctionStart(const wchar_t* /*function*/) {}
  virtual void onFunctionEnd(const wchar_t* /*function*/) {}

  // Which objects the user has chosen before a command.
  virtual void selectionChanged() {}

  // Copies stand in their place, but nobody has worked with them yet.
  virtual void onDeepCloneEnd(KxDbIdMapping& /*mapping*/) {}

  // Of the view that the user works in.
  virtual void onViewChanged() {}

  // What the user asked of undo and redo.
  virtual void undoAutoChanged(int /*activity*/, bool /*on*/) {}
  virtual void undoControlChanged(int /*activity*/, int /*control*/) {}
  virtual void undoGroupBegun(int /*activity*/) {}
  virtual void undoGroupEnded(int /*activity*/) {}
  virtual void undoMarkPlaced(int /*activity*/) {}
  virtual void undoBackRequested(int /*activity*/) {}
  virtual void undoStepsRequested(int /*activity*/, int /*count*/) {}
  virtual void redoStepsRequested(int /*activity*/, int /*count*/) {}
};

// The host's editor, which the system registry holds as "KxEditor".
class KxEditor : public KxRxObject {
  KXRX_DECLARE(KxEditor)

 public:
  virtual void addReactor(KxEditorReactor* reactor) = 0;
  virtual void removeReactor(KxEditorReactor* reactor) = 0;
  // To be read while the lock is held.
  virtual KxArray<KxEditorReactor*> reactorList() const = 0;
  virtual KxMutex& reactorLock() = 0;
};

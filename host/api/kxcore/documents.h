#pragma once

#include "kxbase/status.h"
#include "kxdb/object_id.h"
#include "win/types.h"

class CVrCommandLine;
class CVrCommandRepeater;
class CVrInputCenter;
class CVrInputObject;
class CVrScriptRunner;
class KxDbDatabase;

// Values that commands remember by name for as long as a document is open.
class CVrNamedData {
 public:
  virtual ~CVrNamedData();
  virtual bool getObjectId(const wchar_t* name, KxDbObjectId& id) const = 0;
  virtual void setObjectId(const wchar_t* name, const KxDbObjectId& id) = 0;
};

// Shows the drawing a second time.
class CVrSecondaryView {
 public:
  virtual ~CVrSecondaryView();
  virtual void afterRegen() = 0;
};

// What belongs to one document besides its drawing.
class CVrDocContext {
 public:
  virtual ~CVrDocContext();
  virtual CVrNamedData* namedData() = 0;  // null where none is kept
  virtual CVrScriptRunner* scriptRunner() = 0;
  // Null where nothing is shown.
  virtual CVrInputCenter* drawingView(bool make) = 0;
  virtual CVrInputObject* inputObject() = 0;
  virtual CVrSecondaryView* secondaryView() = 0;  // null as a rule
  // Whether the user drags an object by one of its grips.
  virtual bool isGripEditing() const = 0;
  virtual CVrCommandLine* commandLineOf() = 0;
  virtual CVrCommandRepeater* commandRepeaterOf() = 0;
  // Asks the next command that could show a dialog to ask on the command line.
  virtual bool forceCommandLine() const = 0;
  virtual void setForceCommandLine(bool force) = 0;
};

class KxApDocument {
 public:
  virtual ~KxApDocument();
  virtual const wchar_t* documentName() const = 0;
  virtual KxDbDatabase* documentDatabase() = 0;
  virtual CVrDocContext* documentViewContextOf() = 0;
};

class KxApDocManager {
 public:
  virtual ~KxApDocManager();
  virtual KxApDocument* currentDocument() = 0;
  virtual int documentCount() const = 0;
  // Before a document is changed outside of its own commands; 4 is the mode for writing. What is locked must
  // be unlocked.
  virtual Kstx::ErrorStatus lockDocument(KxApDocument* document, int mode, const wchar_t* globalCommand,
                                         const wchar_t* localCommand, bool prompt) = 0;
  virtual Kstx::ErrorStatus unlockDocument(KxApDocument* document) = 0;
  // The context for the time when no document is active.
  virtual CVrDocContext* applicationContext() = 0;
  // The library in which resources are looked for first, until it is taken back.
  virtual void pushResourceInstance(HINSTANCE library) = 0;
  virtual void popResourceInstance() = 0;
};

KxApDocManager* kxDocManagerPtr();

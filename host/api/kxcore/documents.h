#pragma once

#include <memory>

#include "afx/document.h"
#include "kxbase/rx_object.h"
#include "kxbase/status.h"
#include "kxdb/object_id.h"
#include "win/types.h"

class CVrCommandLine;
class CVrCommandRepeater;
class CVrGripSelection;
class CVrInputCenter;
class CVrInputHistory;
class CVrInputObject;
class CVrScriptRunner;
class KxDbDatabase;

// Values that commands remember by name for as long as a document is open.
class CVrNamedData {
 public:
  virtual ~CVrNamedData();
  virtual bool getObjectId(const wchar_t* name, KxDbObjectId& id) const = 0;
  virtual void setObjectId(const wchar_t* name, const KxDbObjectId& id) = 0;
  virtual void setText(const wchar_t* name, const wchar_t* value) = 0;
  virtual bool getReal(const wchar_t* name, double& value) const = 0;
  virtual void setReal(const wchar_t* name, double value) = 0;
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
  // Whether commands may edit the object, which only some may while a block is edited in its place.
  virtual bool isInWorkingSet(KxDbObjectId id) const = 0;
  // Whether the user drags an object by one of its grips.
  virtual bool isGripEditing() const = 0;
  virtual CVrGripSelection* gripSelection() = 0;
  virtual CVrInputHistory* inputHistory() = 0;
  virtual CVrCommandLine* commandLineOf() = 0;
  virtual CVrCommandRepeater* commandRepeaterOf() = 0;
  // Asks the next command that could show a dialog to ask on the command line.
  virtual bool forceCommandLine() const = 0;
  virtual void setForceCommandLine(bool force) = 0;
};

class KxApDocument {
 public:
  virtual ~KxApDocument();
  // The whole name of its file, or only a name while it has none.
  virtual const wchar_t* documentName() const = 0;
  // What its window shows; never empty.
  virtual const wchar_t* documentTitle() const = 0;
  virtual CDocument* frameworkDocument() = 0;
  virtual KxDbDatabase* documentDatabase() = 0;
  virtual CVrDocContext* documentViewContextOf() = 0;
  virtual bool isReadOnly() const = 0;
};

// Walks the documents that were open when it was made, without those that were closed since.
class KxApDocumentIterator {
 public:
  virtual ~KxApDocumentIterator();
  virtual bool done() const = 0;
  virtual void next() = 0;
  virtual KxApDocument* document() const = 0;
};

// Hears of the documents. Every notification does nothing unless it is overridden.
class KxApDocManagerReactor : public KxRxObject {
  KXRX_DECLARE(KxApDocManagerReactor)

 public:
  virtual void documentCreated(KxApDocument* /*document*/) {}
  virtual void documentToBeDestroyed(KxApDocument* /*document*/) {}
  virtual void documentDestroyed(const wchar_t* /*name*/) {}
  virtual void documentToBeDeactivated(KxApDocument* /*document*/) {}
  virtual void documentActivated(KxApDocument* /*document*/) {}
};

namespace KxAp {
enum SaveMode { kQuickSave = 1, kSave = 2, kSaveAs = 3, kDxfOut = 5 };
enum OpenMode { kRecover = 3, kDxfIn = 4 };
// A bit of the state word: several documents are being closed.
constexpr int kClosingSeveral = 2;
}  // namespace KxAp

// All open drawings. Operations that fail have told the user why; eUserCancelled also stands for his cancel.
class KxApDocManager {
 public:
  using Callback = void (*)(void*);

  virtual ~KxApDocManager();
  virtual KxApDocument* currentDocument() = 0;
  virtual int documentCount() const = 0;
  // Whether something runs during which no edit may begin.
  virtual bool isBusy() const = 0;
  // Before a document is changed outside of its own commands; 4 is the mode for writing. What is locked must
  // be unlocked.
  virtual Kstx::ErrorStatus lockDocument(KxApDocument* document, int mode, const wchar_t* globalCommand,
                                         const wchar_t* localCommand, bool prompt) = 0;
  virtual Kstx::ErrorStatus unlockDocument(KxApDocument* document) = 0;
  virtual std::unique_ptr<KxApDocumentIterator> documentIterator() const = 0;
  // The context for the time when no document is active.
  virtual CVrDocContext* applicationContext() = 0;

  virtual Kstx::ErrorStatus newDocument() = 0;
  virtual Kstx::ErrorStatus newDocumentFromTemplate(const wchar_t* path) = 0;
  // Asks for the file.
  virtual Kstx::ErrorStatus openDocument() = 0;
  virtual Kstx::ErrorStatus openByMode(int mode, const wchar_t* initialName) = 0;
  // Activates the document when the file is open already.
  virtual Kstx::ErrorStatus openDocumentFile(const wchar_t* path) = 0;
  // Reads the file again when it is open already.
  virtual Kstx::ErrorStatus openNamedDocument(const wchar_t* path, int options, bool readOnly, bool flag) = 0;

  // Unless it succeeds, the file on the disk is the old one.
  virtual Kstx::ErrorStatus saveDocument(KxApDocument* document, int mode) = 0;

  // Asks whether to save changes, and leaves the document open when the user cancels or the saving fails.
  virtual Kstx::ErrorStatus closeDocument(KxApDocument* document) = 0;
  // The same, and leaves the application with the last document.
  virtual Kstx::ErrorStatus endDocument(KxApDocument* document) = 0;
  // Together they close a document without a question.
  virtual void beforeDocumentClose(KxApDocument* document, bool flag) = 0;
  virtual void appContextCloseDocument(KxApDocument* document) = 0;

  virtual void activateDocument(KxApDocument* document, bool flagA, bool flagB) = 0;
  // Has called back when it returns.
  virtual void runInApplicationContext(Callback callback, void* data) = 0;

  virtual int stateFlags() const = 0;
  virtual void setStateFlags(int bits) = 0;
  virtual void clearStateFlags(int bits) = 0;

  // The library in which resources are looked for first, until it is taken back.
  virtual void pushResourceInstance(HINSTANCE library) = 0;
  virtual void popResourceInstance() = 0;

  virtual void addReactor(KxApDocManagerReactor* reactor) = 0;
  virtual void removeReactor(KxApDocManagerReactor* reactor) = 0;
};

KxApDocManager* kxDocManagerPtr();

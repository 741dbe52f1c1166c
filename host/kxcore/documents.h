#pragma once

#include <memory>
#include <string>
#include <vector>

#include "kxcore/documents.h"
#include "kxdb/database.h"
#include "platform/machine/walk_list.h"
#include "strings/format.h"

class DocContext;
class DrawingView;
class KeptDrawing;
class ReferenceEditManager;
class ScriptRunner;

// A drawing that is open. It only declares its parts: who uses one includes that part's header.
class Document : public KxApDocument {
 public:
  Document(std::wstring documentName, std::unique_ptr<KxDbDatabase> drawing, CVrScriptRunner& scripts);
  ~Document() override;

  const wchar_t* documentName() const override { return name.c_str(); }
  const wchar_t* documentTitle() const override;
  CDocument* frameworkDocument() override;
  KxDbDatabase* documentDatabase() override { return database.get(); }
  CVrDocContext* documentViewContextOf() override { return contextPart; }
  bool isReadOnly() const override { return readOnly; }

  bool isModified() const { return kxdbGetDbmod(database.get()) != 0; }

  std::wstring name;
  std::unique_ptr<KxDbDatabase> database;
  bool readOnly = false;

 private:
  struct Parts;
  const std::unique_ptr<Parts> parts_;

 public:
  KeptDrawing& kept;
  KeptDrawing& keptReference;  // the attached drawing that is being edited here
  DocContext& context;
  DrawingView& view;
  ReferenceEditManager& referenceEdits;
  CVrDocContext* contextPart;

 private:
  std::wstring firstName_;
  CDocument frameworkPart_;
};

class Documents : public KxApDocManager {
 public:
  Documents();
  ~Documents() override;

  KxApDocument* currentDocument() override { return current_; }
  int documentCount() const override { return static_cast<int>(documents_.size()); }
  bool isBusy() const override { return busy; }
  Kstx::ErrorStatus lockDocument(KxApDocument* document, int mode, const wchar_t* globalCommand,
                                 const wchar_t* localCommand, bool prompt) override;
  Kstx::ErrorStatus unlockDocument(KxApDocument* document) override;
  std::unique_ptr<KxApDocumentIterator> documentIterator() const override;
  CVrDocContext* applicationContext() override;

  Kstx::ErrorStatus newDocument() override;
  Kstx::ErrorStatus newDocumentFromTemplate(const wchar_t* path) override;
  Kstx::ErrorStatus openDocument() override;
  Kstx::ErrorStatus openByMode(int mode, const wchar_t* initialName) override;
  Kstx::ErrorStatus openDocumentFile(const wchar_t* path) override;
  Kstx::ErrorStatus openNamedDocument(const wchar_t* path, int options, bool readOnly, bool flag) override;
  Kstx::ErrorStatus saveDocument(KxApDocument* document, int mode) override;
  // Asks when an attached drawing is being edited in it, whose changes are lost.
  bool givesUpReferenceEdit(const KxApDocument* document) const;
  // Whether a drawing may close without a question, since a job has only looked at it. An answer that the job
  // has for the question is going to be taken by it.
  bool givesUpView(const KxApDocument* document) const;
  bool agreeToCloseAll(const KxApDocument* kept, bool endsApplication);
  Kstx::ErrorStatus closeDocument(KxApDocument* document) override;
  Kstx::ErrorStatus endDocument(KxApDocument* document) override;
  void beforeDocumentClose(KxApDocument* document, bool flag) override;
  void appContextCloseDocument(KxApDocument* document) override;
  void activateDocument(KxApDocument* document, bool flagA, bool flagB) override;
  void runInApplicationContext(Callback callback, void* data) override { callback(data); }

  int stateFlags() const override { return stateFlags_; }
  void setStateFlags(int bits) override { stateFlags_ |= bits; }
  void clearStateFlags(int bits) override;
  void pushResourceInstance(HINSTANCE library) override;
  void popResourceInstance() override;
  void addReactor(KxApDocManagerReactor* reactor) override;
  void removeReactor(KxApDocManagerReactor* reactor) override;

  bool busy = false;

  // A new drawing, or one that was read, is the current one.
  Document& create();
  Document& add(std::wstring name, std::unique_ptr<KxDbDatabase> database);
  // The name of the next new drawing.
  std::wstring newName() { return text::format(L"Drawing%d.dwg", ++created_); }
  // Without a question.
  void close(Document& document);
  void activate(Document* document);

  Document* current() const { return current_; }
  // Of the current document, or of the application when none is open.
  DocContext& context() { return current_ ? current_->context : *applicationContext_; }
  CVrInputObject& input();
  // Tells the user which drawing he works on, when it is another one than he was told last.
  void showCurrent();
  // Each answers none when there is no such open document.
  Document* find(const KxApDocument* document) const;
  Document* find(const KxDbDatabase* database) const;
  Document* findFile(std::wstring_view path) const;
  const std::vector<std::unique_ptr<Document>>& all() const { return documents_; }

 private:
  Kstx::ErrorStatus open(const std::wstring& path, bool readOnly);
  Kstx::ErrorStatus recover(const std::wstring& path, bool readOnly);
  // Asks whether to save changes, and does so.
  Kstx::ErrorStatus agreeToClose(Document& document);
  template <typename Matches>
  Document* findIf(Matches matches) const;

  const std::unique_ptr<ScriptRunner> scripts_;
  const std::unique_ptr<DocContext> applicationContext_;
  std::vector<std::unique_ptr<Document>> documents_;
  Document* current_ = nullptr;
  std::wstring shown_;  // the name of the drawing that the user knows to be the current one
  int created_ = 0;
  int stateFlags_ = 0;
  std::vector<const Document*> agreed_;  // nothing more is asked before they are closed
  std::vector<HINSTANCE> resources_;
  WalkList<KxApDocManagerReactor*> reactors_;
};

#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "host/files/kept_drawing.h"
#include "host/kxcore/choice.h"
#include "host/kxcore/input_state.h"
#include "host/kxcore/reference_edit_task.h"
#include "host/kxcore/scripts.h"
#include "host/kxcore/view_context_parts.h"
#include "host/kxdb/user_axes.h"
#include "host/view/drawing_view.h"
#include "kxcore/documents.h"
#include "kxdb/database.h"
#include "platform/machine/walk_list.h"

class NamedData : public CVrNamedData {
 public:
  bool getObjectId(const wchar_t* name, KxDbObjectId& id) const override;
  void setObjectId(const wchar_t* name, const KxDbObjectId& id) override { ids_[name] = id; }
  void setText(const wchar_t* name, const wchar_t* value) override { texts[name] = value; }

  bool getReal(const wchar_t* name, double& value) const override;
  void setReal(const wchar_t* name, double value) override { reals[name] = value; }

  std::map<std::wstring, std::wstring> texts;
  std::map<std::wstring, double> reals;

 private:
  std::map<std::wstring, KxDbObjectId> ids_;
};

class DocContext : public CVrDocContext {
 public:
  explicit DocContext(CVrScriptRunner& scripts) : scripts_(scripts) {}

  CVrNamedData* namedData() override { return &data_; }
  std::map<std::wstring, std::wstring>& namedTexts() { return data_.texts; }
  CVrScriptRunner* scriptRunner() override { return &scripts_; }
  CVrInputCenter* drawingView(bool) override { return viewPart; }
  CVrInputObject* inputObject() override { return &input_; }
  CVrSecondaryView* secondaryView() override { return secondPart; }
  bool isInWorkingSet(KxDbObjectId id) const override;
  bool isGripEditing() const override { return gripEditing; }
  CVrGripSelection* gripSelection() override { return &choice; }
  CVrInputHistory* inputHistory() override { return &typed; }
  CVrCommandLine* commandLineOf() override;
  CVrCommandRepeater* commandRepeaterOf() override;
  bool forceCommandLine() const override { return forceCommandLine_; }
  void setForceCommandLine(bool force) override { forceCommandLine_ = force; }

  CVrInputCenter* viewPart = nullptr;
  CVrSecondaryView* secondPart = nullptr;
  bool gripEditing = false;
  Choice choice{gripEditing};
  InputHistory typed;

 private:
  CVrScriptRunner& scripts_;
  NamedData data_;
  bool forceCommandLine_ = false;
  InputObject input_;
};

class Document : public KxApDocument {
 public:
  Document(std::wstring documentName, std::unique_ptr<KxDbDatabase> drawing, CVrScriptRunner& scripts);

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
  KeptDrawing kept;
  KeptDrawing keptReference;         // the attached drawing that is being edited here
  std::vector<UserAxes> earlierUcs;  // that the user can go back to
  DocContext context;
  DrawingView view{*this};
  ReferenceEditManager referenceEdits{*this};
  CVrDocContext* contextPart = &context;

 private:
  std::wstring firstName_;
  CDocument frameworkPart_;
};

class Documents : public KxApDocManager {
 public:
  KxApDocument* currentDocument() override { return current_; }
  int documentCount() const override { return static_cast<int>(documents_.size()); }
  bool isBusy() const override { return busy; }
  Kstx::ErrorStatus lockDocument(KxApDocument* document, int mode, const wchar_t* globalCommand,
                                 const wchar_t* localCommand, bool prompt) override;
  Kstx::ErrorStatus unlockDocument(KxApDocument* document) override;
  std::unique_ptr<KxApDocumentIterator> documentIterator() const override;
  CVrDocContext* applicationContext() override { return &applicationContext_; }

  Kstx::ErrorStatus newDocument() override;
  Kstx::ErrorStatus newDocumentFromTemplate(const wchar_t* path) override;
  Kstx::ErrorStatus openDocument() override;
  Kstx::ErrorStatus openByMode(int mode, const wchar_t* initialName) override;
  Kstx::ErrorStatus openDocumentFile(const wchar_t* path) override;
  Kstx::ErrorStatus openNamedDocument(const wchar_t* path, int options, bool readOnly, bool flag) override;
  Kstx::ErrorStatus saveDocument(KxApDocument* document, int mode) override;
  Kstx::ErrorStatus closeDocument(KxApDocument* document) override;
  Kstx::ErrorStatus endDocument(KxApDocument* document) override;
  void beforeDocumentClose(KxApDocument* document, bool flag) override;
  void appContextCloseDocument(KxApDocument* document) override;
  void activateDocument(KxApDocument* document, bool flagA, bool flagB) override;
  void runInApplicationContext(Callback callback, void* data) override { callback(data); }

  int stateFlags() const override { return stateFlags_; }
  void setStateFlags(int bits) override { stateFlags_ |= bits; }
  void clearStateFlags(int bits) override { stateFlags_ &= ~bits; }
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
  DocContext& context() { return current_ ? current_->context : applicationContext_; }
  CVrInputObject& input() { return *context().inputObject(); }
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
  template <typename Matches>
  Document* findIf(Matches matches) const;

  ScriptRunner scripts_;
  DocContext applicationContext_{scripts_};
  std::vector<std::unique_ptr<Document>> documents_;
  Document* current_ = nullptr;
  std::wstring shown_;  // the name of the drawing that the user knows to be the current one
  int created_ = 0;
  int stateFlags_ = 0;
  std::vector<HINSTANCE> resources_;
  WalkList<KxApDocManagerReactor*> reactors_;
};

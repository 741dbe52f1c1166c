#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "host/kxcore/drawing_view.h"
#include "host/kxcore/input_state.h"
#include "host/kxcore/scripts.h"
#include "kxcore/documents.h"
#include "kxdb/database.h"

class NamedData : public CVrNamedData {
 public:
  bool getObjectId(const wchar_t* name, KxDbObjectId& id) const override;
  void setObjectId(const wchar_t* name, const KxDbObjectId& id) override { ids_[name] = id; }

 private:
  std::map<std::wstring, KxDbObjectId> ids_;
};

class DocContext : public CVrDocContext {
 public:
  explicit DocContext(CVrScriptRunner& scripts) : scripts_(scripts) {}

  CVrNamedData* namedData() override { return &data_; }
  CVrScriptRunner* scriptRunner() override { return &scripts_; }
  CVrInputCenter* drawingView(bool) override { return viewPart; }
  CVrInputObject* inputObject() override { return &input_; }
  CVrSecondaryView* secondaryView() override { return secondPart; }
  bool isGripEditing() const override { return gripEditing; }
  CVrCommandLine* commandLineOf() override;
  CVrCommandRepeater* commandRepeaterOf() override;
  bool forceCommandLine() const override { return forceCommandLine_; }
  void setForceCommandLine(bool force) override { forceCommandLine_ = force; }

  CVrInputCenter* viewPart = nullptr;
  CVrSecondaryView* secondPart = nullptr;
  bool gripEditing = false;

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
  KxDbDatabase* documentDatabase() override { return database.get(); }
  CVrDocContext* documentViewContextOf() override { return contextPart; }

  std::wstring name;
  std::unique_ptr<KxDbDatabase> database;
  DocContext context;
  DrawingView view{*this};
  CVrDocContext* contextPart = &context;
};

// All open drawings and which of them is current.
class Documents : public KxApDocManager {
 public:
  KxApDocument* currentDocument() override { return current_; }
  int documentCount() const override { return static_cast<int>(documents_.size()); }
  Kstx::ErrorStatus lockDocument(KxApDocument* document, int mode, const wchar_t* globalCommand,
                                 const wchar_t* localCommand, bool prompt) override;
  Kstx::ErrorStatus unlockDocument(KxApDocument* document) override;
  CVrDocContext* applicationContext() override { return &applicationContext_; }

  void pushResourceInstance(HINSTANCE library) override;
  void popResourceInstance() override;

  // A new drawing, or one that was read, is the current one.
  Document& create();
  Document& add(std::wstring name, std::unique_ptr<KxDbDatabase> database);
  void close(Document& document);
  void activate(Document* document);

  Document* current() { return current_; }
  // The open document of a drawing.
  Document* find(const KxDbDatabase* database) const;
  const std::vector<std::unique_ptr<Document>>& all() const { return documents_; }

 private:
  ScriptRunner scripts_;
  DocContext applicationContext_{scripts_};
  std::vector<std::unique_ptr<Document>> documents_;
  Document* current_ = nullptr;
  std::vector<HINSTANCE> resources_;
  int created_ = 0;
};

/*
 * Keeps the open documents and knows which one is current. A new document is put in the list,
 * announced to the reactors and then activated, which moves the working database, the machine's
 * stage and the focus along with it. Closing takes a document out of the list before destroying it
 * and then turns to the last one left. Locks, resource instances and reactors are entered in the
 * machine's ledger when taken and when given back.
 */
#include "host/kxcore/documents.h"

#include <algorithm>
#include <deque>

#include "host/files/kept_drawing.h"
#include "host/host.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/reference_edit_task.h"
#include "host/kxcore/scripts.h"
#include "host/kxcore/system.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/layouts.h"
#include "host/view/drawing_view.h"
#include "kxcore/print.h"
#include "kxdb/layout.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"

KxApDocument::~KxApDocument() = default;
KxApDocumentIterator::~KxApDocumentIterator() = default;
KxApDocManager::~KxApDocManager() = default;

KXRX_DEFINE(KxApDocManagerReactor, KxRxObject, nullptr)

namespace {
constexpr const wchar_t* kLock = L"document lock";
}

KxApDocManager* kxDocManagerPtr() { return &Host::current().documents; }

// The initializers of Document take its context, view and other parts from here, so this has to be
// made before them. Members are destroyed in reverse order: the view goes while the context still
// stands.
struct Document::Parts {
  Parts(Document& document, CVrScriptRunner& scripts)
      : context(scripts), view(document), referenceEdits(document) {}

  KeptDrawing kept;
  KeptDrawing keptReference;
  DocContext context;
  DrawingView view;
  ReferenceEditManager referenceEdits;
};

Document::Document(std::wstring documentName, std::unique_ptr<KxDbDatabase> drawing, CVrScriptRunner& scripts)
    : name(std::move(documentName)),
      database(std::move(drawing)),
      parts_(std::make_unique<Parts>(*this, scripts)),
      kept(parts_->kept),
      keptReference(parts_->keptReference),
      context(parts_->context),
      view(parts_->view),
      referenceEdits(parts_->referenceEdits),
      contextPart(&context),
      firstName_(name) {
  // The context is made before the view and can learn of it only now.
  context.viewPart = &view;
}

Document::~Document() = default;

const wchar_t* Document::documentTitle() const {
  const std::wstring& shown = name.empty() ? firstName_ : name;
  // "work/plan.dwg" is shown as "plan.dwg". Without a separator the search gives npos, and adding
  // 1 leads back to the start. The pointer leads into the document's own string and is good only
  // until that changes.
  return shown.c_str() + (shown.find_last_of(L"\\/") + 1);
}

CDocument* Document::frameworkDocument() {
  // Set at each call, since the name may have changed since the last one.
  frameworkPart_.SetTitle(documentTitle());
  return &frameworkPart_;
}

Documents::Documents()
    : scripts_(std::make_unique<ScriptRunner>()),
      applicationContext_(std::make_unique<DocContext>(*scripts_)) {}

Documents::~Documents() = default;

CVrDocContext* Documents::applicationContext() { return applicationContext_.get(); }

CVrInputObject& Documents::input() { return *context().inputObject(); }

Kstx::ErrorStatus Documents::lockDocument(KxApDocument* document, int, const wchar_t*, const wchar_t*, bool) {
  if (!document) return Kstx::eNoDocument;
  Machine& machine = Machine::current();
  const auto status = static_cast<Kstx::ErrorStatus>(machine.calls.answer(L"lockDocument", Kstx::eOk));
  // A refused lock isn't entered in the ledger, as nobody has to unlock it.
  if (status == Kstx::eOk) machine.ledger.take(kLock);
  return status;
}

Kstx::ErrorStatus Documents::unlockDocument(KxApDocument* document) {
  if (!document) return Kstx::eNoDocument;
  Machine::current().ledger.give(kLock);
  return Kstx::eOk;
}

namespace {

constexpr const wchar_t* kDocumentReactor = L"document reactor";

// Walks over a copy of the list made at the start, so documents may be opened or closed meanwhile.
// Those opened later aren't visited.
class DocumentWalk : public KxApDocumentIterator {
 public:
  explicit DocumentWalk(const Documents& documents) : documents_(documents) {
    for (const auto& document : documents.all()) waiting_.push_back(document.get());
  }

  bool done() const override { return !document(); }
  // Asking for the document first drops the closed ones in front, so that the one removed is the
  // one last shown. Past the end nothing happens.
  void next() override {
    if (document()) waiting_.pop_front();
  }
  // Pointers are only compared with the list of open documents here, which is possible even after
  // a document is gone.
  KxApDocument* document() const override {
    while (!waiting_.empty() && !documents_.find(waiting_.front())) waiting_.pop_front();
    return waiting_.empty() ? nullptr : waiting_.front();
  }

 private:
  const Documents& documents_;
  mutable std::deque<KxApDocument*> waiting_;  // those that were closed leave when their turn comes
};

}  // namespace

std::unique_ptr<KxApDocumentIterator> Documents::documentIterator() const {
  return std::make_unique<DocumentWalk>(*this);
}

Document& Documents::create() { return add(newName(), std::make_unique<KxDbDatabase>()); }

Document& Documents::add(std::wstring name, std::unique_ptr<KxDbDatabase> database) {
  documents_.push_back(std::make_unique<Document>(std::move(name), std::move(database), *scripts_));
  Document* document = documents_.back().get();
  // The document is in the list by now, so a reactor can find it. It hears of the creation before
  // the activation.
  reactors_.walk([&](KxApDocManagerReactor* reactor) { reactor->documentCreated(document); });
  activate(document);
  return *document;
}

void Documents::activate(Document* document) {
  if (document == current_) return;
  // Reactors hear of the deactivation while the old document is still current, and of the
  // activation only once database, stage and focus have moved to the new one.
  if (current_)
    reactors_.walk([&](KxApDocManagerReactor* reactor) { reactor->documentToBeDeactivated(current_); });
  current_ = document;
  kxdbHostApplicationServices()->setWorkingDatabase(document ? document->database.get() : nullptr);
  Machine::current().windows.stage = document ? document->view.viewWindow() : nullptr;
  if (!document) return;
  BringWindowToTop(document->view.viewWindow());
  SetFocus(document->view.viewWindow());
  reactors_.walk([&](KxApDocManagerReactor* reactor) { reactor->documentActivated(document); });
}

// What was drawn in the model isn't found there.
static std::wstring sheetOf(const KxDbDatabase& drawing) {
  // In the model, where tilemode is on, there is no sheet to tell of and the text stays empty.
  const KxDbLayout* sheet = drawing.tilemode() ? nullptr : layoutOf(drawing);
  return sheet ? text::format(L" on its sheet %s. MODEL leads to the model", sheet->layoutName()) : L"";
}

void Documents::showCurrent() {
  const std::wstring name = current_ ? current_->name : L"";
  // The exchange stores the new name and returns the old one, so nothing is printed twice in a row
  // for the same name.
  if (std::exchange(shown_, name) == name) return;
  if (name.empty())
    kxutPrintf(L"No drawing is open.\n");
  else if (current_->database->getFilename().isEmpty())
    kxutPrintf(L"The drawing is %s, which has no file yet.\n", name);
  else
    kxutPrintf(L"The drawing is %s%s.\n", Host::current().machine.files.shown(name),
               sheetOf(*current_->database));
}

void Documents::close(Document& document) {
  reactors_.walk([&](KxApDocManagerReactor* reactor) { reactor->documentToBeDestroyed(&document); });
  // Done before the document is destroyed, so that neither the working database nor the stage is
  // left pointing into it.
  if (current_ == &document) activate(nullptr);
  // A copy, because the last notice needs the name after the document is gone. The caller's
  // reference is dead by then too.
  const std::wstring name = document.name;
  const auto open = std::find_if(documents_.begin(), documents_.end(),
                                 [&](const auto& other) { return other.get() == &document; });
  std::unique_ptr<Document> going = std::move(*open);
  documents_.erase(open);
  going->kept.remove();
  going->keptReference.remove();
  going.reset();  // out of the list, since its window still gets messages
  reactors_.walk([&](KxApDocManagerReactor* reactor) { reactor->documentDestroyed(name.c_str()); });
  // A reactor may have activated another document during the notices; that choice is kept.
  if (!current_ && !documents_.empty()) activate(documents_.back().get());
}

void Documents::beforeDocumentClose(KxApDocument*, bool) {}

void Documents::appContextCloseDocument(KxApDocument* document) {
  Document* open = find(document);
  // The current document stays open while modal input runs, and the request is dropped without a
  // word.
  const bool isInUse = open == current_ && Host::current().system.frameServices.hasModalInput();
  if (open && !isInUse) close(*open);
}

void Documents::activateDocument(KxApDocument* document, bool, bool) {
  // A pointer to a document that is no longer open is ignored.
  if (Document* open = find(document)) activate(open);
}

template <typename Matches>
Document* Documents::findIf(Matches matches) const {
  const auto found = std::find_if(documents_.begin(), documents_.end(),
                                  [&](const auto& document) { return matches(*document); });
  return found == documents_.end() ? nullptr : found->get();
}

Document* Documents::find(const KxApDocument* document) const {
  return findIf([&](const Document& open) { return &open == document; });
}

Document* Documents::find(const KxDbDatabase* database) const {
  return findIf([&](const Document& open) { return open.database.get() == database; });
}

Document* Documents::findFile(std::wstring_view path) const {
  // The comparison is prepared once for the path and then used on the file name of each open
  // drawing.
  const auto isSame = Machine::current().files.sameAs(path);
  return findIf([&](const Document& open) { return isSame(open.database->getFilename().view()); });
}

void Documents::pushResourceInstance(HINSTANCE library) {
  resources_.push_back(library);
  Host::current().machine.ledger.take(L"resource instance");
}

void Documents::popResourceInstance() {
  // A pop without a push leaves the ledger alone too, so that its entries still match.
  if (resources_.empty()) return;
  resources_.pop_back();
  Host::current().machine.ledger.give(L"resource instance");
}

void Documents::addReactor(KxApDocManagerReactor* reactor) {
  // Adding a reactor twice has no effect, so one removal is enough and the ledger holds it once.
  if (!reactor || reactors_.contains(reactor)) return;
  reactors_.add(reactor);
  Machine::current().ledger.take(kDocumentReactor, reactor);
}

void Documents::removeReactor(KxApDocManagerReactor* reactor) {
  // Given back only if it was in the list.
  if (reactors_.remove(reactor)) Machine::current().ledger.give(kDocumentReactor, reactor);
}
